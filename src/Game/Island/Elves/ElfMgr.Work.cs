namespace Vantry.Game;

// Which elf works at which item.
public partial class ElfMgr
{
    internal const string NoRoomToPick = "发生自动采集行为因为气泡达到上限所以拒绝采集";

    // The present reasons why elves don't harvest by themselves. Each is logged once.
    private readonly HashSet<string> m_Refusals = [];

    // The work to which the player had sent elves when the island was left.
    private readonly List<(string ElfId, string ItemId, bool IsPlayerClick)> m_InterruptedWork = [];

    /// <summary>The kind of work that elves do at an item.</summary>
    public ElfWorkType GetElfWorkTypeByItem(ItemEntity item) =>
        item.ItemDef switch
        {
            { CanBuild: true } when item.Info.MapId == Map.Island => ElfWorkType.Build,
            { CanHarvest: true } when item.Info.MapId == Map.Island => ElfWorkType.Harvest,
            { CanCultivate: true } when item.Info.MapId == Map.Island => ElfWorkType.Cultivate,
            { CanProduceInteractive: true } => ElfWorkType.ProductInteractive,
            _ => ElfWorkType.None,
        };

    /// <summary>Sends an elf to an item.</summary>
    /// <param name="item">The item.</param>
    /// <param name="isPlayerClick">Whether the player has tapped it. Only then a message tells that no elf can come.</param>
    public void ClickTryAssignedElfGoWork(ItemEntity item, bool isPlayerClick = true)
    {
        if (MapMgr.Instance.isFriendMap)
        {
            return;
        }

        switch (GetElfWorkTypeByItem(item))
        {
            case ElfWorkType.Harvest:
                FindElfGoWork_Harvest(item, isPlayerClick);
                break;
            case ElfWorkType.Build:
                FindElfGoWork_Build(item, isPlayerClick);
                break;
            case ElfWorkType.ProductInteractive:
                FindElfGoWork_ProductInteractive(item, isPlayerClick);
                break;
            case ElfWorkType.Cultivate:
                FindElfGoWork_Cultivate(item, isPlayerClick);
                break;
        }
    }

    public void FindElfGoWork_Harvest(ItemEntity target, bool isPlayerClick)
    {
        bool isHandled = FindElfGoWork(
            target,
            isPlayerClick,
            elf => elf.CheckElfCanHarvest(target.ItemDef) && target.Info.CanHarvest && elf.DRElf.CanMatchHarvest(target.ItemDef)
        );
        if (!isHandled)
        {
            GameEntry.Event.Fire(this, TryTriggerGuideEventArgs.Create(GuideID.Trigger_ElfHouse_NoElf));
        }
    }

    /// <summary>Whether an elf is awake that can harvest the item.</summary>
    public bool HasAwakeHarvester(DRItemDef item) =>
        m_AllElfDic.Values.Any(elf => elf.CanOutHouseToPlay && elf.CheckElfCanHarvest(item) && elf.DRElf.CanMatchHarvest(item));

    /// <summary>The elf outside that can work, stays there and is nearest to a place.</summary>
    public ElfEntity? FindNearestFree(Vector2 place) =>
        m_PlayerElfDic
            .Values.Where(elf => elf.CheckCanGoWork() && elf.ElfInfo.CanOutHouseToPlay && !GoHomeElfDic.Contains(elf.ElfInfo.ElfServerId))
            .MinBy(elf => Vector2.Distance(elf.Node.Position.ToVector2(), place));

    public void FindElfGoWork_Build(ItemEntity target, bool isPlayerClick) => FindElfGoWork(target, isPlayerClick, static _ => true);

    public void FindElfGoWork_ProductInteractive(ItemEntity target, bool isPlayerClick) =>
        FindElfGoWork(
            target,
            isPlayerClick,
            elf => target.Info.CanProduceInteractive && elf.DRElf.CanMatchProduceInteractive(target.ItemDef)
        );

    public void FindElfGoWork_Cultivate(ItemEntity target, bool isPlayerClick) =>
        FindElfGoWork(target, isPlayerClick, elf => target.Info.CanCultivate && elf.DRElf.CanMatchCultivate(target.ItemDef));

    /// <summary>Sends an elf to the kind of item that the player wants harvested. Returns false if it can't work there.</summary>
    public bool TrySelectCollectionTargetToWorkByElf(ElfEntity elf) =>
        ItemMgr.Instance.GetItems(SelectCollectionManager.Instance.FOCUS_ConfigId) is { } items
        && items.Exists(item =>
            item.Entity is MergeItemEntity { Available: true } target
            && elf.CheckInteractiveAction(target, ElfWorkingMode.Assign, isManualClick: false)
        );

    /// <summary>Sends all idle elves there, and then calls others out of their houses, one after another.</summary>
    public void TrySelectCollectionTargetToWorkByAllElf(bool isOnlyTrySelectHome)
    {
        if (!isOnlyTrySelectHome)
        {
            ElfEntity[] idle =
            [
                .. m_PlayerElfDic.Values.Where(static elf => elf is { Available: true, IsWorking: false, ElfInfo.CanOutHouseToPlay: true }),
            ];
            foreach (var elf in idle)
            {
                TrySelectCollectionTargetToWorkByElf(elf);
            }
        }

        if (IsOverWorkerElf(needIgnoreGoHome: false, 0))
        {
            return;
        }

        var atHome = m_AllElfDic.Values.FirstOrDefault(elf =>
            elf.CanOutHouseToPlay
            && !m_PlayerElfDic.ContainsKey(elf.ElfServerId)
            && elf.DRElf.CanMatchHarvest(SelectCollectionManager.Instance.FOCUS_ConfigId)
        );
        if (atHome == null || GetElfHouse(atHome) is not { } house)
        {
            return;
        }

        atHome.Pos = house.Node.LocalPosition;
        CreateElfByHome(
            atHome,
            elf =>
            {
                if (elf is { Available: true } && TrySelectCollectionTargetToWorkByElf(elf))
                {
                    TrySelectCollectionTargetToWorkByAllElf(true);
                }
            }
        );
    }

    public void TryStopDispatchByAllElf() { }

    /// <summary>
    /// Chooses what an elf does after its last state. Returns false if it was walking, and should go on to another place.
    /// </summary>
    public bool SetElfNextState(ElfEntity elf, ElfState current)
    {
        var next = GetNextElfState(current);
        if (next == ElfState.Work)
        {
            if (TryGetRandomCanWorkEntityAutoWorkByElf(elf))
            {
                return true;
            }

            // Work isn't chosen again, because there is none.
            current = ElfState.Work;
            next = GetNextElfState(ElfState.Work, mayWork: false);
        }

        switch (next)
        {
            case ElfState.Walk when current == ElfState.Walk:
                return false;
            case ElfState.Walk:
                elf.ToMove_Wander();
                break;
            case ElfState.Cute:
                elf.ToIdle(-1);
                break;
            default:
                elf.ToIdle(2);
                break;
        }

        return true;
    }

    public static ElfState GetNextElfState(ElfState current, bool mayWork = true)
    {
        if (GameEntry.ConfigTable.Tables.DTElfState.GetOrDefault(current) is not { } row)
        {
            return ElfState.Walk;
        }

        List<KeyValuePair<ElfState, float>> weights =
        [
            new(ElfState.Idle, row.Idle),
            new(ElfState.Walk, row.Walk),
            new(ElfState.Cute, row.Cute),
        ];
        if (mayWork && !MapMgr.Instance.IsInStageMap)
        {
            weights.Add(new(ElfState.Work, row.Work));
        }

        return RandomUtility.RandomElementWeighted(weights);
    }

    /// <summary>Sends an elf to work of its own choice. Returns false if there is none.</summary>
    public bool TryGetRandomCanWorkEntityAutoWorkByElf(ElfEntity elf)
    {
        if (MapMgr.Instance.isFriendMap || !SettingManager.Instance.Elf_AutoCollect)
        {
            return false;
        }

        if (Random.Shared.Next(2) == 0 && ItemMgr.Instance.ConstructionSiteItemDic.Count > 0)
        {
            return TryGetRandomCanWorkEntityAutoWorkByElf(elf, ItemMgr.Instance.GetAllCanBuildItems());
        }

        return ItemMgr.Instance.GetAllHarvestableItems() is { Count: > 0 } items && TryGetRandomCanWorkEntityAutoWorkByElf(elf, items);
    }

    /// <summary>Returns <c>isPossible</c>. If elves can't harvest by themselves, the reason is logged once, until they can again.</summary>
    internal bool CheckAutoHarvest(bool isPossible, string refusal)
    {
        if (isPossible)
        {
            m_Refusals.Remove(refusal);
        }
        else if (m_Refusals.Add(refusal))
        {
            Log.Warning(refusal);
        }

        return isPossible;
    }

    public static bool TryGetRandomCanWorkEntityAutoWorkByElf(ElfEntity elf, List<ItemCtrl> items)
    {
        for (int left = items.Count; left > 0; left--)
        {
            int i = Random.Shared.Next(left);
            if (items[i].Entity is MergeItemEntity target && elf.CheckInteractiveAction(target, ElfWorkingMode.Auto, isManualClick: false))
            {
                return true;
            }

            items[i] = items[left - 1];
        }

        return false;
    }

    /// <summary>
    /// Sends elves back to the work for which the player had sent them before leaving the island, and others for those who have merged
    /// since then.
    /// </summary>
    internal void ResumeWork()
    {
        if (!MapMgr.Instance.IsInGardenMap || MapMgr.Instance.isFriendMap)
        {
            return;
        }

        foreach (var (elfId, itemId, isPlayerClick) in m_InterruptedWork)
        {
            if (
                GetElf(elfId) is not { CanOutHouseToPlay: true } elf
                || ItemMgr.Instance.GetItemEntity(itemId) is not { CanAddWorker: true } target
            )
            {
                continue;
            }

            if (GetElfEntity(elfId) is not { } shown)
            {
                SendFromHouse(elf, target, isPlayerClick);
            }
            else if (shown.CheckCanGoWork())
            {
                shown.CheckInteractiveAction(target, ElfWorkingMode.Manual, isPlayerClick);
            }
        }

        foreach (var (elfId, itemId, _) in m_InterruptedWork)
        {
            if (!VerifyElf(elfId) && ItemMgr.Instance.GetItemEntity(itemId) is { CanAddWorker: true } left)
            {
                ClickTryAssignedElfGoWork(left, isPlayerClick: false);
            }
        }

        m_InterruptedWork.Clear();
    }

    private void SaveInterruptedWork() =>
        m_InterruptedWork.AddRange(
            m_PlayerElfDic
                .Values.Where(static elf => elf.OrderedWork is { Info.MapId: Map.Island })
                .Select(static elf => (elf.ElfInfo.ElfServerId, elf.OrderedWork!.ItemId, elf.m_WorkType == 2))
        );

    // Sends the strongest suitable elf that is outside, or else calls the strongest one out of its house. Returns false if the player was
    // told that none is free.
    // A tired elf is sent only if the player has tapped the item and no rested elf is suitable. When it arrives, a message tells that it is
    // too tired.
    private bool FindElfGoWork(ItemEntity target, bool isPlayerClick, Func<ElfInfo, bool> fits)
    {
        ElfInfo[] outside =
        [
            .. m_PlayerElfDic
                .Values.Where(static elf => elf.CheckCanGoWork())
                .Select(static elf => elf.ElfInfo)
                .Where(static elf => elf.CanOutHouseToPlay),
        ];

        ElfInfo[] inside =
        [
            .. m_AllElfDic.Values.Where(elf =>
                elf.CanOutHouseToPlay && !m_PlayerElfDic.ContainsKey(elf.ElfServerId) && !m_ElfGoWorkPreList.Contains(elf.ElfServerId)
            ),
        ];

        var shown = Strongest(outside);
        var atHome = Strongest(inside);
        if (shown != null && (IsRested(shown) || atHome == null || !IsRested(atHome)))
        {
            m_PlayerElfDic[shown.ElfServerId].CheckInteractiveAction(target, ElfWorkingMode.Manual, isPlayerClick);
            return true;
        }

        if (atHome != null)
        {
            SendFromHouse(atHome, target, isPlayerClick);
            return true;
        }

        if (target.CanAddWorker && isPlayerClick)
        {
            TipsForm.ShowMessage(Texts.Get(outside.Length + inside.Length > 0 ? "Tips/NotTheirWork" : "Tips/NoIdleElf"));
            return false;
        }

        return true;

        bool IsRested(ElfInfo elf) => !target.ItemDef.CanHarvest || elf.ElfWorkCapacityLeft >= target.ItemDef.HarvestCostWorkCapacity;
        ElfInfo? Strongest(IEnumerable<ElfInfo> elves) =>
            elves.Where(elf => fits(elf) && (isPlayerClick || IsRested(elf))).MaxBy(elf => (IsRested(elf), elf.DRElf.Power));
    }

    private void SendFromHouse(ElfInfo elf, ItemEntity target, bool isPlayerClick)
    {
        if (GetElfHouse(elf) is not { } house)
        {
            Log.Warning("没有精灵屋，考虑是否是特殊地图，创建的精灵位置应该放置在哪");
            return;
        }

        elf.Pos = house.Node.LocalPosition;
        m_ElfGoWorkPreList.Add(elf.ElfServerId);
        if (m_PlayerElfPreList.Contains(elf.ElfServerId))
        {
            // The elf is already coming out, so it only gets the order to work.
            m_ElfEntityDataDic.Values.First(data => data.ElfInfo == elf).onComplete += GoToWork;
        }
        else
        {
            CreateElfByHome(elf, GoToWork);
        }

        void GoToWork(ElfEntity? shown)
        {
            if (shown is { Available: true })
            {
                shown.CheckInteractiveAction(target, ElfWorkingMode.Manual, isPlayerClick);
            }

            m_ElfGoWorkPreList.Remove(elf.ElfServerId);
        }
    }
}
