using MergeItem;

namespace Vantry.Game;

// What an item produces: with a stored tap, with an elf that plays with it, or by itself on the land around it. Times are those of the
// server; 0 means never.
public partial class MergeItemEntity
{
    private const float c_ProductScale = 0.3f;

    /// <summary>When the next tap, or the next product of an elf's play, is ready.</summary>
    public int m_NextAddClickNumTime { get; set; }
    public int m_NextNearbyGenerationTime { get; private set; }

    /// <summary>Whether the server hasn't answered the last tap yet.</summary>
    public bool IsClickGenerating { get; set; }

    private static int Now => (int)TimeUtility.GetClientEpochTimestamp();

    private bool HasTapsLeft => ItemDef.TapMaxCount <= 0 || Info.RemainingClickNum >= 1;
    private bool StoresTaps => ItemDef is { ClickableGeneration: true, TapRechargeCD: >= 1, TapStorageCount: >= 1 } && HasTapsLeft;
    private bool IsFull =>
        Info.ClickableNum >= ItemDef.TapStorageCount || ItemDef.TapMaxCount > 0 && Info.ClickableNum >= Info.RemainingClickNum;
    private bool StoresProducts => ItemDef is { HaveInteractiveProduce: true, InteractTime: > 0, InteractStorageCount: > 0 };
    private bool HasNoStoredTaps => StoresTaps && Info.ClickableNum < 1;
    private int TapPeriod => Math.Max(1, ItemDef.TapRechargeCDTime);
    private int NearbyPeriod => Math.Max(1, ItemDef.NearbyCreateCDTime);

    private bool MayGenerateNearby =>
        !MapMgr.Instance.isFriendMap
        && ItemDef.CanNearbyGeneration
        && (ItemDef.NearbyMaxCount <= 0 || Info.RemainingNearbyGenerationNum >= 1);

    public override void UpdateInfo(bool isInit)
    {
        m_Look.Refresh(Info);
        UpdateSelectedNumber();
        if (!isInit)
        {
            UpdateClickGenerationInfo();
            UpdateNearbyGenerationInfo();
        }
    }

    /// <summary>Adds taps and products that have become ready.</summary>
    /// <param name="late">The seconds since then. Further ones may have become ready in that time.</param>
    public void AddClickableNum(int late)
    {
        if (StoresProducts && Info.RemainingInteractStorageCount < ItemDef.InteractStorageCount)
        {
            Info.RemainingInteractStorageCount = Math.Min(
                ItemDef.InteractStorageCount,
                Info.RemainingInteractStorageCount + 1 + late / ItemDef.InteractTime
            );
            SetMountProductNum(Info.RemainingInteractStorageCount, ItemDef.InteractCreate);
            m_NextAddClickNumTime = Now + ItemDef.InteractTime - late % ItemDef.InteractTime;
        }

        if (!StoresTaps || IsFull)
        {
            return;
        }

        int maxTaps = ItemDef.TapMaxCount > 0 ? Math.Min(ItemDef.TapStorageCount, Info.RemainingClickNum) : ItemDef.TapStorageCount;
        Info.ClickableNum = Math.Min(maxTaps, Info.ClickableNum + 1 + late / TapPeriod);
        ShowStoredTaps();
        m_NextAddClickNumTime = IsFull ? 0 : Now + TapPeriod - late % TapPeriod;
        GameEntry.Event.Fire(this, ItemUpdateEventArgs.Create(Ctrl!));
    }

    /// <param name="isDoubleClick">Whether this is a second tap. Some items react only to that, all others only to the first.</param>
    /// <param name="isCanContinue">Whether the player has confirmed that the product can't be used at present.</param>
    public virtual void TryClickGeneration(bool isDoubleClick, bool isCanContinue)
    {
        EndClickInteractiveShowUI(false);
        if (!AvailableForGeneralUse || isDoubleClick != ItemDef.TapDouble)
        {
            return;
        }

        // The products of an elf stay when the elf has gone.
        if (InteractiveProduceWorker is { Available: true } || Info.RemainingInteractStorageCount > 0)
        {
            CollectInteractiveProduct();
            return;
        }

        if (!ItemDef.ClickableGeneration)
        {
            return;
        }

        if (
            !HasTapsLeft
            || Info.ClickableNum < 1
            || ItemDef.IsLastTap(Info.RemainingClickNum) && !EnsureCanUseUp()
            || !EnsureRoomFor(ItemDef.TapCreate)
        )
        {
            // The tap had no effect, so the next one counts as a first tap again.
            InteractiveComponent?.IgnoreThisSelectNum();
            return;
        }

        if (!isCanContinue && FindWasteWarning() is { } waste)
        {
            ConfirmWaste(waste.Term, waste.Remember, () => TryClickGeneration(isDoubleClick, isCanContinue: true));
            return;
        }

        Generate();
    }

    /// <summary>Produces items on the land around this one, if there is room for all of them.</summary>
    public void TryNearbyGeneration()
    {
        if (!MayGenerateNearby || Now < m_NextNearbyGenerationTime)
        {
            return;
        }

        List<MetaTile> places = [];
        while (
            places.Count < ItemDef.NearbyCreationNum
            && TileMgr.Instance.GetNearbyEmptyMetaTile(Ctrl!.MetaTile, ItemDef.NearbyCreateRadius, 1, 1) is { } place
        )
        {
            place.SubscribeMetaTile();
            places.Add(place);
        }

        if (places.Count < ItemDef.NearbyCreationNum)
        {
            places.ForEach(static place => place.UnsubscribeMetaTile());
            m_NextNearbyGenerationTime = Now + NearbyPeriod;
            return;
        }

        m_NextNearbyGenerationTime = 0;
        if (ItemDef.NearbyMaxCount > 0)
        {
            Info.RemainingNearbyGenerationNum--;
        }

        ItemMgr.Instance.AddItemNearbyCreateInfo(ItemId, places);
    }

    // The next moment that is a whole number of periods after the start.
    private static int NextMoment(int start, int period) => Now + period - (Now - start) % period;

    private void InitClickGeneration()
    {
        if (Info.MapId != Map.Stage)
        {
            UpdateClickGenerationInfo();
        }
    }

    private void UpdateClickGenerationInfo()
    {
        m_NextAddClickNumTime = 0;
        if (StoresProducts)
        {
            bool isWorkedOn = Info.CurInteractElfId != "";
            if (!isWorkedOn)
            {
                RemoveProductInteractiveWorker(false);
            }

            if (isWorkedOn && Info.RemainingInteractStorageCount < ItemDef.InteractStorageCount)
            {
                // What has become ready since then is added at once.
                m_NextAddClickNumTime = Info.CurInteractStartTime + ItemDef.InteractTime;
            }

            if (!Dead)
            {
                SetMountProductNum(Info.RemainingInteractStorageCount, ItemDef.InteractCreate);
            }
        }

        if (StoresTaps)
        {
            m_NextAddClickNumTime = IsFull ? 0 : NextMoment(Info.LastClickTime, TapPeriod);
            ShowStoredTaps();
        }
    }

    private void ShowStoredTaps()
    {
        if (Dead)
        {
            return;
        }

        m_Look.SetEmpty(HasNoStoredTaps);
        if (!ItemDef.TapDouble)
        {
            SetMountProductNum(Info.ClickableNum, ItemDef.TapCreate);
        }
    }

    private void InitNearbyGeneration()
    {
        if (Info.MapId != Map.Stage && MayGenerateNearby)
        {
            UpdateNearbyGenerationInfo();
            if (!Dead)
            {
                TryNearbyGeneration();
            }
        }
    }

    private void UpdateNearbyGenerationInfo()
    {
        if (MayGenerateNearby)
        {
            m_NextNearbyGenerationTime = Info.LastNearbyGenerationTime + NearbyPeriod;
        }
    }

    private void CollectInteractiveProduct()
    {
        if (!ItemDef.HaveInteractiveProduce || ItemDef.InteractStorageCount >= 1 && Info.RemainingInteractStorageCount < 1)
        {
            return;
        }

        (InteractiveComponent as BoardItemInteractive)?.OnUsed();
        AnimComponent.PlayClickAnim();
        Info.RemainingInteractStorageCount--;
        Info.PendingCollections++;
        if (Info.RemainingInteractStorageCount > 0)
        {
            InteractiveComponent?.IgnoreThisSelectNum();
        }

        ItemMgr.Instance.NotifyServerELF_INTERACT_GET_ITEM(ItemId);
    }

    private void Generate()
    {
        IsClickGenerating = true;
        AnimComponent.PlayClickAnim();

        // The next tap counts as a first one again, so that each tap gives something. Items with double taps need two each time.
        if (Info.ClickableNum > 1 && !ItemDef.TapDouble)
        {
            InteractiveComponent?.IgnoreThisSelectNum();
        }

        if (ItemDef.TapMaxCount > 0)
        {
            Info.RemainingClickNum--;
        }

        Info.ClickableNum--;
        var start = Node.LocalPosition;
        var scale = new Vector3(c_ProductScale);
        if (GetMountProduct() is { } product)
        {
            start = product.Node.Position;
            scale = product.Node.LocalScale;
            SetMountProductNum(Info.ClickableNum, ItemDef.TapCreate);
        }

        start.Z = 0;
        m_Look.SetEmpty(HasNoStoredTaps);
        ItemMgr.SendOptimistic(
            new C_ITEM_CLICK_GENERATE
            {
                X = Ctrl!.X,
                Y = Ctrl.Y,
                OperationCode = GameEntry.Operation.Store(
                    new OperationResourceParams
                    {
                        ItemStartPos = start,
                        ElfStartPos = start,
                        ItemStartScale = scale,
                        UnoccupiedItemSearchAnchor = Ctrl.MetaTile,
                    }
                ),
            }
        );
    }

    private bool EnsureRoomFor(int product)
    {
        var tables = GameEntry.ConfigTable.Tables;
        switch (tables.GetConfigIdType(product))
        {
            case ConfigIdType.ItemId
                when tables.DTItemDef.GetOrDefault(product) is { } row
                    && TileMgr.Instance.GetNearbyEmptyMetaTile(Ctrl!.MetaTile, -1, row.W, row.H) == null
                    && BubbleMgr.Instance.BubbleNumIsReachedLimit:
                GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.NoLandLeft);
                return false;
            case ConfigIdType.CurrencyId when UserDataManager.Instance.CurrencyOrPropsCeiling(product):
                ShowPurseFull(product);
                return false;
            default:
                return true;
        }
    }

    protected static void ShowPurseFull(int currency) =>
        GameEntry.SystemPrompt.ShowSystemPrompt(
            Prompt.Full,
            false,
            "",
            GameEntry.ConfigTable.Tables.GetItemName(currency),
            UserDataManager.Instance.GetMaxCurrencyOrProps(currency),
            UserDataManager.GetCapacityTip((CurrencyType)currency)
        );

    // Dew is wasted without dead land, and moondew without an item to charge. The player is warned once a day.
    private (string Term, Action<int> Remember)? FindWasteWarning()
    {
        switch (ItemDef.KeyChain)
        {
            case Chain.Dew
                when !TileMgr.Instance.DeadLand.Any(static tile => tile.Entity?.DeathComponent is { CurrHP: > 0 })
                    && IsNotOfToday(SettingManager.DailyDeadTileCheckTime):
                return ("UI/NoNeedHeal/Desc", static time => SettingManager.DailyDeadTileCheckTime = time);
            case Chain.Moondew when !ItemMgr.Instance.HaveNeedChargeItems && IsNotOfToday(SettingManager.DailyChargeItemCheckTime):
                return ("UI/NoNeedCharging/Desc", static time => SettingManager.DailyChargeItemCheckTime = time);
            default:
                return null;
        }

        static bool IsNotOfToday(int time) => TimeUtility.IntervalDay(time, Now) >= 1;
    }

    private static void ConfirmWaste(string term, Action<int> remember, Action onSure)
    {
        bool isLastTime = false;
        GameEntry.UI.OpenDialog(
            new DialogParams
            {
                Title = Texts.Get("Common/Tips"),
                Message = Texts.Get(term),
                OnClickToggle = isOn => isLastTime = isOn,
                OnClickConfirm = _ =>
                {
                    remember(isLastTime ? Now : 0);
                    onSure();
                },
            }
        );
    }

    private void HideGeneration()
    {
        m_NextAddClickNumTime = 0;
        m_NextNearbyGenerationTime = 0;
        IsClickGenerating = false;
        RemoveAllMountProduct();
        m_Look.SetEmpty(false);
    }
}
