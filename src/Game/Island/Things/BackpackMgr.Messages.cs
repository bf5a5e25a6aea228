/*
 * Loads the travelling bag from the server, moves items between it and the map, buys room, opens
 * chests and keeps the red dots for chests current. Init registers the handlers, Initialization
 * runs the first load once the Backpack function may begin, and Refresh repeats the load. Each
 * successful load rebuilds both item dictionaries and sets RedDot, so a RedDot that isn't null
 * also means that the bag has been loaded. Taking an item out changes the dictionaries before the
 * server answers, and a failed request is undone by loading again. Putting one in waits for the
 * server's message.
 */
using GameExpand;
using MergeItem;

namespace Vantry.Game;

// The requests of the bag, and the chests among the player's currencies.
public sealed partial class BackpackMgr
{
    /// <summary>
    /// Seconds that the item stays on the map after its put-in animation has started.
    /// </summary>
    private const float c_PutInTime = 0.2f;

    /// <summary>Shows that chests can be opened; null until the bag is loaded.</summary>
    public RedDotNode? RedDot { get; private set; }

    public bool SortByQuality
    {
        get => SettingManager.SortByQuality;
        set => SettingManager.SortByQuality = value;
    }

    public override void Init()
    {
        Scope.Handle<S_MAP_ITEM_ADD_PACK>(OnMAP_ITEM_ADD_PACK);
        Scope.Subscribe<CurrencyUpdateEventArgs>(OnCurrencyUpdate);
        // An item may have been put in or taken out by a request whose answer was lost.
        Scope.Subscribe<WebSocketConnectSuccessEventArgs>(_ =>
        {
            // Before the first load there is nothing to bring up to date, so a connection made
            // earlier doesn't send a request from here.
            if (RedDot != null)
            {
                Refresh();
            }
        });
    }

    public void Initialization(Action onComplete) =>
        FunctionUnlockMgr.Instance.BeginWhenMet(
            GameFunctionType.Backpack,
            done =>
                Initialization(
                    () =>
                    {
                        // Runs after a failed first load too, because Initialization passes the
                        // same callback for both results.
                        done();
                        FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.Backpack);
                    },
                    isFirst: true
                ),
            onComplete
        );

    /// <summary>Loads the bag again, after a request whose result is unknown.</summary>
    public void Refresh() => Initialization(static () => { }, isFirst: false);

    /// <summary>Puts an item from the bag onto the map, as near to the middle of the screen as there is room.</summary>
    public void TakeOutOfTravellingBag(string itemId, bool isShowTips)
    {
        // An id that isn't in the bag is ignored without a message. This also ends a second tap on
        // the same item, because the first one has already removed it below.
        if (!m_TravellingBagDic.TryGetValue(itemId, out var item))
        {
            return;
        }

        // Items of the merge map can't be placed on another map.
        bool isOnIsland = MapMgr.Instance.IsInGardenMap;
        // The place found here only proves that there is room for the item's width and height. It
        // isn't reserved, and the request carries just the item's id.
        if (!isOnIsland || UIExtension.GetScenePoint_Item(item.ItemDef.W, item.ItemDef.H) == null)
        {
            if (isShowTips)
            {
                TipsForm.ShowMessage(Texts.Get(isOnIsland ? "Tips/NoEmptyTile" : "UI/OverView/GotoMerg"));
            }

            return;
        }

        // Both dictionaries must lose the item together. This happens before the request, so that
        // the bag shows the change at once. The list of a kind is dropped with its last item: of
        // two equal items the first leaves a list of one, the second removes the key.
        m_TravellingBagDic.Remove(itemId);
        if (m_TravellingBagItemDefDic.TryGetValue(item.ItemDef, out var same) && same.Remove(item) && same.Count == 0)
        {
            m_TravellingBagItemDefDic.Remove(item.ItemDef);
        }

        GameEntry.Event.Fire(this, BackpackTravellingBagUpdateEventArgs.Create());
        GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.Have));
        // The search anchor is worked out inside the reply handler, so it is the middle of the
        // screen at the time of the answer, not at the time of the tap.
        Scope.Ask(
            new C_PACK_TACK_OUT { ItemId = itemId },
            (S_PACK_TACK_OUT reply) =>
                AnalysisServerMgr.SyncAnalysisServerResourceData(
                    reply.Resource,
                    new OperationResourceParams { UnoccupiedItemSearchAnchor = UIExtension.GetScenePoint_Item() },
                    GameActionType.BackpackTackOut
                ),
            // If the request fails, the item is still in the bag.
            Refresh
        );
    }

    /// <summary>Buys more room in the bag.</summary>
    public void Expand(Action onRefused) =>
        Scope.Claim<S_ADD_PACK_ITEM_COUNT>(new C_ADD_PACK_ITEM_COUNT(), OnADD_PACK_ITEM_COUNT, onRefused);

    /// <param name="index">The index of the reward that the player has chosen from the chest.</param>
    public void USE_CURRENCY_OPTIONAL_CHEST(int currencyId, int count, int index, Action onOpened) =>
        Scope.Claim(
            new C_USE_CURRENCY_OPTIONAL_CHEST
            {
                CurrencyId = currencyId,
                Count = count,
                OptionalIndexId = index,
            },
            (S_USE_CURRENCY_OPTIONAL_CHEST _) => onOpened()
        );

    public void USE_CURRENCY_RANDOM_CHEST(int currencyId, int count, Action onOpened) =>
        Scope.Claim(
            new C_USE_CURRENCY_RANDOM_CHEST { CurrencyId = currencyId, Count = count },
            (S_USE_CURRENCY_RANDOM_CHEST _) => onOpened()
        );

    /// <summary>
    /// Works out each map's dot anew from the currencies owned, so a dot also goes out when the
    /// last chest is used. With chests for the Merge map only, Merge gets 1 and Mock gets 0. Does
    /// nothing until a load has set RedDot.
    /// </summary>
    public void RefreshRedDot()
    {
        if (RedDot == null)
        {
            return;
        }

        // BelongsTo_Ref can be read without a check in the Select, because IsChest has already
        // dropped the rows where it is null.
        var maps = GameEntry
            .ConfigTable.Tables.DTItemCurrencyDef.DataList.Where(row =>
                IsChest(row) && UserDataManager.Instance.GetCurrencyOrProps(row.ID) > 0
            )
            .Select(static row => row.BelongsTo_Ref!.MapType)
            .ToHashSet();
        foreach (var map in (ReadOnlySpan<MapType>)[MapType.Merge, MapType.Mock])
        {
            RedDot.GetOrAddChild(map.ToString()).ChangeValue(maps.Contains(map) ? 1 : 0);
            // The warehouse shows the same chests.
            GameEntry
                .RedDot.GetNode(nameof(GameFunctionType.Warehouse))
                ?.GetOrAddChild(map.ToString())
                .ChangeValue(maps.Contains(map) ? 1 : 0);
        }
    }

    /// <summary>
    /// A chest that belongs to no map doesn't count, since there would be no dot to show it on.
    /// </summary>
    private static bool IsChest(DRItemCurrencyDef row) =>
        row.BelongsTo_Ref != null
        && (row.Categories.Contains(Categories.RandomChest) || row.Categories.Contains(Categories.OptionalChest2));

    /// <summary>
    /// Replaces the whole content of the bag with the server's list. If the request fails, the old
    /// content and RedDot stay as they are, and onComplete is still called, so that whoever waits
    /// for the load can go on.
    /// </summary>
    private void Initialization(Action onComplete, bool isFirst) =>
        Scope.Ask(
            new C_PACK_ITEM_LIST(),
            (S_PACK_ITEM_LIST reply) =>
            {
                TravellingBagItemBaseUpperLimit = reply.PackItemCountMax;
                // Both are emptied first; otherwise TryAdd below would refuse items that are
                // already known, and they would be missing from the lists by kind.
                m_TravellingBagDic.Clear();
                m_TravellingBagItemDefDic.Clear();
                // The filter does the filling: TryAdd runs as the loop pulls each item and puts it
                // into m_TravellingBagDic. Items of an unknown kind are null and fall out at
                // OfType. If the server lists an id twice, the second entry is dropped here and so
                // isn't counted in the lists either.
                foreach (
                    var item in reply
                        .PackItemList.Select(CreateItemInfo)
                        .OfType<TravellingBagItemInfo>()
                        .Where(item => m_TravellingBagDic.TryAdd(item.ItemId, item))
                )
                {
                    if (!m_TravellingBagItemDefDic.TryGetValue(item.ItemDef, out var same))
                    {
                        same = [];
                        m_TravellingBagItemDefDic.Add(item.ItemDef, same);
                    }

                    same.Add(item);
                }

                if (!isFirst)
                {
                    GameEntry.Event.Fire(this, BackpackTravellingBagUpdateEventArgs.Create());
                }

                // Must come before RefreshRedDot, which returns at once while RedDot is null.
                RedDot = GameEntry.RedDot.GetOrAddNode(nameof(GameFunctionType.Backpack));
                RefreshRedDot();
                onComplete();
            },
            onComplete
        );

    /// <summary>
    /// Gives null for a kind that the tables don't have. Callers leave such an item out of the bag.
    /// </summary>
    private static TravellingBagItemInfo? CreateItemInfo(CommonMap.PACK_ITEM item)
    {
        if (GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(item.ConfigId) is { } row)
        {
            return new TravellingBagItemInfo(item.ItemId, row, item.CreatedAt);
        }

        Log.Error($"不存在配置id为 {item.ConfigId} 的物品");
        return null;
    }

    // The item is still on the map, so that the main form can show it flying into the bag.
    private void OnMAP_ITEM_ADD_PACK(S_MAP_ITEM_ADD_PACK reply)
    {
        AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource, action: GameActionType.PutItemInBackpack);
        string id = reply.PackItem.ItemId;
        GameEntry.Event.Fire(this, PutItemInBackpackEventArgs.Create(id));
        if (ItemMgr.Instance.GetItem(id) is { } item)
        {
            // Finds the item by its id when it runs, which may be after the delay.
            void Remove() => ItemMgr.Instance.RemoveItem(id, GameActionType.PutItemInBackpack);
            // Without an available entity there is nothing to animate, so the item leaves the map
            // at once.
            if (item.Entity is { Available: true } entity)
            {
                // An elf that is playing with the item would otherwise shrink along with it.
                entity.RemoveProductInteractiveWorker(false);
                entity.AnimComponent.PlayPutInBackpack();
                Scope.Delay(c_PutInTime, Remove);
            }
            else
            {
                Remove();
            }
        }

        // Doesn't wait for the animation, so for 0.2 seconds the item can be in the bag and still
        // on the map.
        if (CreateItemInfo(reply.PackItem) is { } packed)
        {
            PutInTravellingBag(packed);
        }
    }

    private void OnADD_PACK_ITEM_COUNT(S_ADD_PACK_ITEM_COUNT reply)
    {
        TravellingBagItemBaseUpperLimit = BagRules.BaseCapacity(GameEntry.ConfigTable.Tables, reply.PackItemCountMax);
        // PackExpand replaces the amount that the player has; it isn't subtracted from it.
        UserDataManager.Instance.SetCurrencyOrProps((int)CurrencyType.BagExpansionItem, reply.PackExpand);
        GameEntry.Event.Fire(this, BackpackTravellingBagUpperLimitUpdateEventArgs.Create());
    }

    /// <summary>
    /// Looking up one row first avoids going through the whole currency table for changes that
    /// can't affect a chest.
    /// </summary>
    private void OnCurrencyUpdate(CurrencyUpdateEventArgs e)
    {
        if (GameEntry.ConfigTable.Tables.DTItemCurrencyDef.GetOrDefault((int)e.CurrencyType) is { } row && IsChest(row))
        {
            RefreshRedDot();
        }
    }
}
