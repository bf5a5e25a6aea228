/*
 * Keeps the things on the board by their server id and brings them in line with what the server
 * says. Init ties the replies and the timer to their handlers; from then on CreateItem, UpdateItem
 * and RemoveItem change the board, its tiles and the counts that others listen for. Actions that
 * need an answer mark the thing busy, while those shown ahead go through Tell, which reloads the
 * map if nobody confirms. RemoveAllItem and Correct first drop all plans and running replays, so
 * that no old merge changes the new state.
 */
using CommonMap;
using MergeItem;

namespace Vantry.Game;

/// <summary>Everything that stands on the board.</summary>
public sealed partial class ItemMgr : MonoSingLeton<ItemMgr>
{
    /// <summary>
    /// Filled after the thing has taken its tiles, and emptied of merged things before their replay
    /// ends, so it can be behind what is seen.
    /// </summary>
    private readonly Dictionary<string, ItemCtrl> m_Items = [];

    // Merges that are being shown; they end with the board that they belong to.
    private readonly Scope m_Replays = new("Merges");

    /// <summary>
    /// A live view of the dictionary: adding or removing a thing while going through it breaks the
    /// loop.
    /// </summary>
    public IReadOnlyCollection<ItemCtrl> Items => m_Items.Values;

    /// <summary>A merge is being shown.</summary>
    public bool IsReplaying => m_Replays.Count > 0;

    /// <summary>
    /// The handlers belong to this object's Scope, and so does the end of m_Replays. Two of the
    /// replies only put into bubbles what found no room, starting from the point kept with the
    /// request.
    /// </summary>
    public override void Init()
    {
        Scope.Handle<global::Merge.S_MERGE_ITEM_MOVE>(ProtoDef.MERGE_ITEM_MOVE, reply =>
            BubbleMgr.Instance.CreateBubble(reply.Resource?.AddBubble ?? [], GameEntry.Operation.Take<BubbleStart>(reply.OperationCode)));
        Scope.Handle<global::Merge.S_MAP_MERGE_ITEM>(ProtoDef.MAP_MERGE_ITEM, OnMAP_MERGE_ITEM);
        Scope.Handle<global::Merge.S_GET_PRE_PARAMS>(ProtoDef.GET_PRE_PARAMS, OnGET_PRE_PARAMS);
        Scope.Handle<S_ITEM_CLICK_GENERATE>(ProtoDef.ITEM_CLICK_GENERATE, OnITEM_CLICK_GENERATE);
        Scope.Handle<S_ITEM_WAIT_FOR_PLACE>(ProtoDef.ITEM_WAIT_FOR_PLACE, reply =>
            BubbleMgr.Instance.CreateBubble(reply.Bubble == null ? [] : [reply.Bubble], GameEntry.Operation.Take<BubbleStart>(reply.OperationCode)));
        Scope.Handle<S_UNLOCK_COPY_ITEM>(ProtoDef.UNLOCK_COPY_ITEM, reply =>
            AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource, reply.OperationCode));
        Scope.Handle<S_ITEM_NEARBY_CREATE>(ProtoDef.ITEM_NEARBY_CREATE, reply =>
            AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource, reply.OperationCode));
        Scope.Handle<S_ITEM_DIE_TIME>(ProtoDef.ITEM_DIE_TIME, OnITEM_DIE_TIME);
        Scope.Handle<S_ITEM_SELL>(ProtoDef.ITEM_SELL, OnITEM_SELL);
        Scope.Handle<Base.S_ERROR>(WebSocketComponent.Error, static _ => OnRefused());
        Scope.Subscribe<GameTimerTickingEventArgs>(_ => Tick());
        Scope.OnEnd(m_Replays.End);
    }

    public ItemCtrl? GetItem(string itemId) => m_Items.GetValueOrDefault(itemId);

    /// <summary>
    /// Dead things are on the board but don't count, here and in the two methods below.
    /// </summary>
    public int GetItemCount(int configId) => m_Items.Values.Count(item => item.Info.DefId == configId && !item.Info.Dead);
    public int GetItemCount(Categories category) => m_Items.Values.Count(item => item.Info.ItemDef.Categories.Contains(category) && !item.Info.Dead);
    public int GetItemTotalCount() => m_Items.Values.Count(static item => !item.Info.Dead);

    /// <summary>Puts a thing onto the tiles that its record names. It flies there from a place, or just stands there.</summary>
    public ItemCtrl? CreateItem(ITEM server, Vector3? from = null, bool isNew = true)
    {
        // Null means that nothing was put down: the kind is unknown, there is no land, or the land
        // is taken. Some callers answer that by reloading the map.
        if (GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault((int)server.ConfigId) is not { } row)
        {
            Log.Error($"物品配置表不存在配置id为 {server.ConfigId} 的配置信息");
            return null;
        }
        // An id that is already here is updated, not created twice; from and isNew then have no
        // effect, and the thing isn't moved.
        if (GetItem(server.ItemId) is { } known)
        {
            UpdateItem([server]);
            return known;
        }
        var item = new ItemCtrl(new ItemInfo(server, row));
        if (TileMgr.Instance.GetMetaTile(item.Info.CoordX, item.Info.CoordY, item.Info.W, item.Info.H) is not { } metaTile)
        {
            Log.Error($"There is no land for {item}.");
            return null;
        }
        if (metaTile.Occupied)
        {
            Log.Warning($"{item} stands where {metaTile.GetOccupants()[0]} does.");
            return null;
        }
        item.OccupyMetaTile(metaTile);
        m_Items.Add(server.ItemId, item);
        // Without isNew the thing only takes its tiles: it has no entity yet, and nobody is told.
        if (isNew)
        {
            item.ShowEntity(from);
            GameEntry.Event.Fire(this, CreatItemDefEventArgs.Create(item));
            TellCount(item);
        }
        return item;
    }

    public void UpdateItem(IEnumerable<ITEM> servers)
    {
        foreach (var server in servers)
        {
            // Ids that aren't on the board are passed over; nothing is created here.
            if (GetItem(server.ItemId) is { } item)
            {
                item.Info.UpdateInfo(server);
                // Word from the server about a thing also ends its waiting.
                item.IsBusy = false;
                item.Entity?.Refresh();
                GameEntry.Event.Fire(this, ItemUpdateEventArgs.Create(item));
            }
        }
    }

    /// <param name="effect">What is seen where it was.</param>
    public void RemoveItem(string itemId, string effect = "DisappearEff")
    {
        // Taken out first, so that TellCount reports the number without it. An unknown id does
        // nothing, so removing twice is harmless.
        if (m_Items.Remove(itemId, out var item))
        {
            // Played before Release, while the entity can still say where it stands.
            if (effect != "" && item.Entity is { } entity)
            {
                Effects.Play(effect, MapMgr.Instance.Root, entity.LocalPosition);
            }
            item.Release();
            TellCount(item);
        }
    }

    public void RemoveAllItem()
    {
        // Plans go before replays. An answer that comes later finds its plan missing and reloads
        // the map, and a late failure callback does nothing; replays that are cut short release
        // what they used up.
        m_Plans.Clear();
        m_Replays.Restart();
        foreach (var item in m_Items.Values)
        {
            item.HideEntity();
        }
        m_Items.Clear();
    }

    /// <summary>Brings the board to what the server has. What was right stays as it is.</summary>
    public void Correct(IReadOnlyCollection<ITEM> servers)
    {
        m_Plans.Clear();
        m_Replays.Restart();
        var known = servers.Select(static server => server.ItemId).ToHashSet();
        // Copied to an array because RemoveItem changes the dictionary that the keys come from.
        foreach (string id in m_Items.Keys.Where(id => !known.Contains(id)).ToArray())
        {
            RemoveItem(id, "");
        }
        // All tiles are freed before any thing is placed, so two things that have changed places
        // don't stand in each other's way.
        foreach (var item in m_Items.Values)
        {
            item.ClearMergePartners();
            item.VacateMetaTile();
            item.IsMerging = false;
        }
        foreach (var server in servers)
        {
            if (GetItem(server.ItemId) is not { } item)
            {
                CreateItem(server, GameUtility.GetTileV3PosByCoord(server.Coord.X ?? 0, server.Coord.Y ?? 0, true));
                continue;
            }
            UpdateItem([server]);
            item.OccupyAndMoveToTargetTile(server.Coord.X ?? 0, server.Coord.Y ?? 0);
            // A merge that was dropped above may have hidden it.
            if (item.Entity == null)
            {
                item.ShowEntity();
            }
        }
    }

    /// <summary>Sends what the board shows already. When nobody confirms it, the board is read anew.</summary>
    public static void Tell(int id, Google.Protobuf.IMessage message) =>
        GameEntry.WebSocket.SendAsync(id, message, ProtoCheckType.CallBackType, MapMgr.Instance.ReloadMap);

    /// <summary>There are more or fewer of its kind than before.</summary>
    public void TellCount(ItemCtrl item) =>
        GameEntry.Event.Fire(this, GameResourceUpdateEventArgs.Create(item.Info.DefId, GameResourceMgr.GetResourceNum(item.Info.DefId)));

    /// <summary>The last home of the elves, and what is locked, stays.</summary>
    public bool CanRemoveItem(ItemCtrl item)
    {
        // The count includes the thing itself, so 1 means that it is the last living one. Asking
        // also shows the player a message in that case, so this is more than a plain test.
        bool isLastHouse = item.Info.ItemDef.IsElfHouse && m_Items.Values.Count(static each => each.Info is { Dead: false, ItemDef.IsElfHouse: true }) <= 1;
        if (isLastHouse)
        {
            TipsForm.ShowMessage(Texts.Get("UITips/1203095"));
        }
        return !isLastHouse && !item.Info.IsLock && !item.IsMerging && !item.IsBusy;
    }

    public void SellItem(ItemCtrl item)
    {
        // Stays on the board until OnITEM_SELL removes it; meanwhile it can't be tapped or sold
        // again by way of CanRemoveItem. Without an answer it is simply freed.
        item.IsBusy = true;
        var request = new C_ITEM_SELL { Token = UserDataManager.Instance.GetToken(), ItemId = item.Info.ItemId };
        GameEntry.WebSocket.SendAsync(ProtoDef.ITEM_SELL, request, ProtoCheckType.CallBackType, () => item.IsBusy = false);
    }

    public static void SetLock(ItemCtrl item, bool isLocked)
    {
        // Shown before the server agrees; Tell puts it right by reloading if no confirmation
        // comes.
        item.Info.IsLock = isLocked;
        item.Entity?.Refresh();
        Tell(ProtoDef.ITEM_LOCK, new C_ITEM_LOCK { Token = UserDataManager.Instance.GetToken(), ItemId = item.Info.ItemId, Lock = isLocked });
    }

    // What it leaves behind takes its place.
    private void OnITEM_DIE_TIME(S_ITEM_DIE_TIME reply)
    {
        // Looked up before the reply is applied, while the ending thing can still be found with
        // its tile. Only the first id counts; if it is unknown, there is no anchor and no start
        // point.
        var place = reply.Resource.DeleteItemIds.Select(GetItem).FirstOrDefault()?.MetaTile;
        AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource,
            new OperationResourceParams { UnoccupiedItemSearchAnchor = place, ItemStartPos = place?.Center });
    }

    private void OnITEM_SELL(S_ITEM_SELL reply)
    {
        // Removed here, before the rest of the reply is applied, so that they go with the selling
        // effect and not with the usual one.
        foreach (string id in reply.Resource.DeleteItemIds)
        {
            RemoveItem(id, "SellEff");
        }
        AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource);
        GameEntry.Sound.PlayUISound(20007);
    }

    // A refusal names no request. If it may have been one of the board's, the board may show what never happened.
    private static void OnRefused()
    {
        // Errors that arrive while no request of the board is waiting leave the board as it is.
        if (CheckProtosManager.Instance.IsWaitingFor(MapMgr.IsOfBoard))
        {
            MapMgr.Instance.ReloadMap();
        }
    }
}
