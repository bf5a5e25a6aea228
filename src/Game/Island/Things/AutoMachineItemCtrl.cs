using CommonMap;
using MergeItem;

namespace Vantry.Game;

/// <summary>
/// A machine that works by itself, on the item inside it or on the weather. Between the server's updates the client counts the products
/// itself.
/// </summary>
public sealed class AutoMachineItemCtrl(ItemInfo info) : MergeItemCtrl(info)
{
    private AutoMachineForm? m_AutoMachineForm;
    private int m_Rounds;
    private bool m_Flag_AUTO_ITEM_GET_BREED;

    public new AutoMachineEntity? Entity => base.Entity as AutoMachineEntity;
    public bool IsWeatherMachine => Info.DefCustomFunction == Categories.TianQiJi;

    /// <summary>The kind of item that the machine makes; 0 for none.</summary>
    public int SpawnEntityId { get; private set; }

    /// <summary>The number of products in the machine.</summary>
    public int SpawnEntityCount { get; private set; }

    /// <summary>The kind of item that the machine works on; null while it is empty. Weather machines have none.</summary>
    public DRItemDef? MainItem { get; private set; }

    private static Tables Tables => GameEntry.ConfigTable.Tables;

    public override void Update(int now)
    {
        base.Update(now);
        if (MapMgr.Instance.isFriendMap || !IsWeatherMachine && MainItem == null || SpawnEntityCount >= Info.AutoMachineCapacity)
        {
            return;
        }

        // Compared by number, because this method may be called late.
        int rounds = (now - Info.AutoMachineStartTime) / Math.Max(1, Info.AutoMachineSpawnCD);
        bool isRoundOver = rounds > m_Rounds;
        m_Rounds = rounds;
        if (!isRoundOver)
        {
            return;
        }

        if (IsWeatherMachine)
        {
            NotifyServerWeatherAddSpawnCheck();
        }
        else
        {
            UpdateSetData();
            m_AutoMachineForm?.UpdateShowUI();
        }

        ShowState();
    }

    public override void UpdateInfo(ITEM? server)
    {
        base.UpdateInfo(server);
        UpdateInfo();
    }

    /// <summary>Sets the form that shows the machine, so that it is updated.</summary>
    public void SetFormRecord(AutoMachineForm? form) => m_AutoMachineForm = form;

    /// <summary>Takes all products out of the machine, and puts them onto free land near it.</summary>
    public void CreateAll()
    {
        int[] products = IsWeatherMachine
            ? [.. Info.AutoMachinePreviousSpawnConfigIds]
            : [.. Enumerable.Repeat(SpawnEntityId, SpawnEntityCount)];
        List<C_AUTO_ITEM_GET_BREED_ITEMS> items = [];
        List<MetaTile> places = [];
        foreach (int id in products)
        {
            var (w, h) = ItemMgr.GetSizeByConfigId(id);
            if (FindPlace(w, h) is { } place)
            {
                // Kept free, so that the next product gets another place.
                place.SubscribeMetaTile();
                places.Add(place);
                items.Add(
                    new C_AUTO_ITEM_GET_BREED_ITEMS
                    {
                        ItemConfigId = id,
                        X = place.CoordXLowerLeft,
                        Y = place.CoordYLowerLeft,
                    }
                );
            }
        }

        NotifyServerCreateCheck(MachineTaking.AllProducts, items, places, null);
    }

    /// <summary>Takes products out of the machine.</summary>
    /// <param name="type">One of <see cref="MachineTaking"/>. With <see cref="MachineTaking.AllMerged"/> the server merges and places the
    /// products.</param>
    /// <param name="breedItemsList">The products, with their places.</param>
    /// <param name="nearbyEmptyMetaTiles">The places that are kept free until the server has replied; null if the server chooses
    /// them.</param>
    /// <param name="action">Called when the products are out.</param>
    public void NotifyServerCreateCheck(
        int type,
        List<C_AUTO_ITEM_GET_BREED_ITEMS>? breedItemsList,
        List<MetaTile>? nearbyEmptyMetaTiles,
        Action? action
    )
    {
        if (m_Flag_AUTO_ITEM_GET_BREED || SpawnEntityCount == 0)
        {
            nearbyEmptyMetaTiles?.ForEach(static place => place.UnsubscribeMetaTile());
            if (SpawnEntityCount == 0)
            {
                TipsForm.ShowMessage(Texts.Get("UITips/1202050"));
            }

            return;
        }

        m_Flag_AUTO_ITEM_GET_BREED = true;
        var request = new C_AUTO_ITEM_GET_BREED { AutoItemId = ItemId, Type = type };
        request.BreedItemsList.AddRange(breedItemsList ?? []);
        var hints =
            type == MachineTaking.AllMerged && Entity != null
                ? new OperationResourceParams { UnoccupiedItemSearchAnchor = MetaTile }
                : null;
        ItemMgr.Instance.WhileUp.Ask(
            request,
            (S_AUTO_ITEM_GET_BREED reply) =>
            {
                Free();
                AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource, hints);
                action?.Invoke();
            },
            Free
        );

        void Free()
        {
            m_Flag_AUTO_ITEM_GET_BREED = false;
            nearbyEmptyMetaTiles?.ForEach(static place => place.UnsubscribeMetaTile());
        }
    }

    /// <summary>Puts an item of the board into the machine.</summary>
    public void NotifyServerSetMainEntity(string mainEntityId)
    {
        if (ItemMgr.Instance.GetItem<MergeItemCtrl>(mainEntityId)?.TryUseUp() == true)
        {
            ItemMgr.SendOptimistic(new C_AUTO_ITEM_SET_MASTER { AutoItemId = ItemId, MasterItemId = mainEntityId });
        }
    }

    /// <summary>Takes the item out that the machine works on. That isn't possible while there are products.</summary>
    public void NotifyServerRemoveMainEntity(bool IsRoodom)
    {
        if (SpawnEntityCount > 0)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/Overview/TakeOutProduct"));
        }
        else if (MainItem is { } main && FindPlace(main.W, main.H) is { } place)
        {
            ItemMgr.SendOptimisticOnce(
                new C_AUTO_ITEM_GET_MASTER
                {
                    AutoItemId = ItemId,
                    X = place.CoordXLowerLeft,
                    Y = place.CoordYLowerLeft,
                }
            );
        }
        else if (MainItem != null)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/NoEmptyTile"));
        }
    }

    /// <summary>Takes the item out that the machine works on, or lets the player choose one if there is none.</summary>
    public void ToSelectCollectionJIQIForm()
    {
        if (IsWeatherMachine)
        {
            return;
        }

        if (MainItem != null)
        {
            if (MapMgr.Instance.IsInGardenMap)
            {
                NotifyServerRemoveMainEntity(true);
            }
            else
            {
                TipsForm.ShowMessage(Texts.Get("UI/OverView/GotoMerg"));
            }

            return;
        }

        Dictionary<DRItemDef, List<ItemCtrl>> candidates = [];
        foreach (var (row, items) in ItemMgr.Instance.ItemConfigDic)
        {
            var usable = items.FindAll(static item => item.Info is { CanActiveInteractive: true, MapId: Map.Island });
            if (usable.Count > 0 && CanfillingAutoMachine(row))
            {
                candidates.Add(row, usable);
            }
        }

        GameEntry.UI.OpenUIForm(
            UIFormId.SelectCollectionForm,
            new SelectCollectionFormParam(
                candidates,
                chosen =>
                {
                    if (chosen != null)
                    {
                        NotifyServerSetMainEntity(chosen.ItemId);
                    }
                    else
                    {
                        TipsForm.ShowMessage(Texts.Get("Tips/SelectCollection/item"));
                    }
                }
            )
        );
    }

    /// <summary>Asks the server for the product of a finished round, because it depends on the weather.</summary>
    public void NotifyServerWeatherAddSpawnCheck() => ItemMgr.SendOptimistic(new C_AUTO_ITEM_ADD_WEATHER_BREED { ItemId = ItemId });

    public void NotifyServerAddCapacity()
    {
        var type = GetExpansionType();
        if (type != CurrencyType.None)
        {
            GameEntry.UI.OpenUIForm(
                UIFormId.CommonExpansionForm,
                new CommonExpansionFormParams(
                    Info.AutoMachineCapacity,
                    type,
                    () => ItemMgr.SendOptimistic(new C_AUTO_ITEM_ADD_MAX_COUNT { ItemId = ItemId })
                )
            );
        }
    }

    /// <summary>The currency that increases the machine's capacity.</summary>
    public CurrencyType GetExpansionType() => MachineRules.ExpansionOf(Tables.DTGlobalConstant.Data, Info.DefCustomFunction).Type;

    public bool CanAddCapacity() =>
        MachineRules.ExpansionOf(Tables.DTGlobalConstant.Data, Info.DefCustomFunction) is { Type: not CurrencyType.None } widening
        && UserDataManager.Instance.GetCurrencyOrProps((int)widening.Type) >= widening.Price;

    /// <summary>The time until the machine is full, as text.</summary>
    public string GetSpawnFullTime() => TimeUtility.SecondToHHMMSS(Info.AutoMachineSpawnCD * (Info.AutoMachineCapacity - SpawnEntityCount));

    /// <summary>Which part of the present round is over, from 0 to 1.</summary>
    public float GetSpawnCDAmount()
    {
        double period = Math.Max(1, Info.AutoMachineSpawnCD);
        return SpawnEntityCount >= Info.AutoMachineCapacity
            ? 1
            : (float)(Math.Max(0, TimeUtility.GetPastTimeToNow(Info.AutoMachineStartTime).TotalSeconds) % period / period);
    }

    /// <summary>The machine's slots, with their products.</summary>
    public List<AutoMachineSpawnEntityGridItemModel> GetSpawnEntityList() =>
        [
            .. Enumerable
                .Range(0, Info.AutoMachineCapacity)
                .Select(i =>
                    i >= SpawnEntityCount
                        ? new AutoMachineSpawnEntityGridItemModel(0, null)
                        : new AutoMachineSpawnEntityGridItemModel(
                            IsWeatherMachine ? Info.AutoMachinePreviousSpawnConfigIds[i] : SpawnEntityId,
                            id => Entity?.CreateTargetOne(id, null)
                        )
                ),
        ];

    /// <summary>Whether the machine can work on this item.</summary>
    public bool CanfillingAutoMachine(ItemInfo item) => !item.Dead && CanfillingAutoMachine(item.ItemDef);

    public bool CanfillingAutoMachine(DRItemDef item) => MachineRules.Takes(Info.ItemDef, item);

    protected override void Init(bool notNew)
    {
        base.Init(notNew);
        UpdateInfo();
    }

    protected override void Clear()
    {
        m_AutoMachineForm = null;
        m_Flag_AUTO_ITEM_GET_BREED = false;
        base.Clear();
    }

    private MetaTile? FindPlace(int w, int h) =>
        Entity is { } entity
            ? TileMgr.Instance.GetNearbyEmptyMetaTile(entity.Node.LocalPosition.ToVector2(), 1, 1, -1, w, h)
            : UIExtension.GetScenePoint_Item(w, h);

    private void UpdateInfo()
    {
        if (IsWeatherMachine)
        {
            SpawnEntityCount = Info.AutoMachinePreviousSpawnConfigIds.Count;
            SpawnEntityId = Info.AutoMachineNextBreedConfigId;
        }
        else
        {
            UpdateSetData();
        }

        ShowState();
        m_AutoMachineForm?.UpdateShowUI();
    }

    // The overview also lists machines of the other map, where they have no entity.
    private void ShowState()
    {
        Entity?.UpdateUIProgressMeterAutoMachineEntity();
        GameEntry.Event.Fire(this, AutoMachineUpdateEntityEventArgs.Create(this));
    }

    private void UpdateSetData()
    {
        SpawnEntityCount = Info.AutoMachinePreviousSpawnCount;
        if (Info.AutoMachineMainItemId < 1)
        {
            MainItem = null;
            SpawnEntityId = 0;
            return;
        }

        if (Info.AutoMachineStartTime < 1)
        {
            Log.Error($"服务器给定时间AutoMachineStartTime有问题:{Info.AutoMachineStartTime}");
        }
        else
        {
            SpawnEntityCount = MachineRules.ReadyCount(
                SpawnEntityCount,
                TimeUtility.GetPastTimeToNow(Info.AutoMachineStartTime).TotalSeconds,
                Info.AutoMachineSpawnCD,
                Info.AutoMachineCapacity
            );
        }

        SpawnEntityId = GetNotWeatherSpawnEntityId(Info.DefCustomFunction, Info.AutoMachineMainItemId);
    }

    private int GetNotWeatherSpawnEntityId(Categories categories, int mainId)
    {
        MainItem = Tables.DTItemDef.GetOrDefault(mainId);
        if (MainItem == null)
        {
            Log.Error($"获取非天气产物失败：mainId{mainId}");
            return 0;
        }

        return MachineRules.ProductOf(categories, MainItem);
    }
}

/// <param name="ConfigId">The kind of the product; 0 for an empty slot.</param>
/// <param name="OnClick">Takes the product out.</param>
public sealed record AutoMachineSpawnEntityGridItemModel(int ConfigId, Action<int>? OnClick);
