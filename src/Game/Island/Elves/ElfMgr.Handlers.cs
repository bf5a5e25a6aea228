using CommonMap;
using GameExpand;
using MergeElf;
using MergeItem;

namespace Vantry.Game;

// The server's replies about the work, the sleep and the merges of elves.
public partial class ElfMgr
{
    // Merges that the player hasn't seen to the end yet. Their gains are added after that.
    private readonly Queue<(ElfMergeFormParam Shown, RESOURCE Gains)> m_WaitingMerges = [];

    public void AddSocketProtoListener()
    {
        m_Listeners.Restart();
        m_Listeners.Handle<S_ELF_SLEEP>(OnELF_SLEEP);
    }

    public void RemoveSocketProtoListener() => m_Listeners.End();

    /// <summary>Sent again if no reply comes, because the elf would wait outside its house for ever.</summary>
    public void NotifyServerElfSleep(string elfId) =>
        GameEntry.WebSocket.SendAsync(new C_ELF_SLEEP { ElfId = elfId }, ProtoCheckType.Retry);

    internal void NotifyServerElfHarvest(string elfId, string itemId, int action) =>
        m_Listeners.Ask<S_ELF_HARVEST>(
            new C_ELF_HARVEST
            {
                ItemId = itemId,
                ElfId = elfId,
                Action = action.ToString(CultureInfo.InvariantCulture),
            },
            OnELF_HARVEST
        );

    internal void NotifyServerElfConstruct(string elfId, string itemId, int action) =>
        m_Listeners.Ask<S_ELF_CONSTRUCT>(
            new C_ELF_CONSTRUCT
            {
                ItemId = itemId,
                ElfId = elfId,
                Action = action.ToString(CultureInfo.InvariantCulture),
            },
            OnELF_CONSTRUCT
        );

    /// <summary>Tells the server that an elf in this house has slept enough.</summary>
    internal void NotifyServerElfSleepComplete(string houseId) =>
        m_Listeners.Ask(
            new C_ELF_SLEEP_RECOVER_CAPACITY { ItemId = houseId },
            (S_ELF_SLEEP_RECOVER_CAPACITY reply) =>
            {
                AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource);
                ElfWorkerLimitCheck();
            }
        );

    /// <summary>Wakes the first sleeping elf of a house.</summary>
    public void NotifyELF_HOUSE_SPEED(string itemId, int type, Action onDone, Action onRefused) =>
        m_Events.Claim(
            new C_ELF_HOUSE_SPEED { ItemId = itemId, Type = type },
            (S_ELF_HOUSE_SPEED reply) =>
            {
                UserDataManager.Instance.UpdateElfHouse_InitCount(reply.InitCount);
                UserDataManager.Instance.UpdateElfHouse_AdvCount(reply.AdvCount);
                ElfWorkerLimitCheck();
                onDone();
            },
            onRefused,
            check: type == ElfWaking.ForAdvert ? AdMgr.RetryCheck : ProtoCheckType.None
        );

    /// <summary>Merges elves or eggs of a kind. If that is refused because one of them is busy by now, the list is updated.</summary>
    /// <param name="quantity">The number of elves.</param>
    /// <param name="configId">The id of their kind, not that of a dress.</param>
    /// <param name="elfId">An elf that must take part; "" for any.</param>
    public void NotifyELF_MERGE(int quantity, int configId, string elfId) =>
        m_Events.AskOnce<S_ELF_MERGE>(
            new C_ELF_MERGE
            {
                Quantity = quantity,
                ConfigId = configId,
                ElfId = elfId,
            },
            OnELF_MERGE,
            static () => ElfListManager.Instance.ElfListFormRefresh(isNeedGetElfAllList: true, isNeedChangeQuality: false)
        );

    /// <summary>
    /// Wakes tired elves at once, so that a guide can send them on a journey. If that is refused, the guide goes on without them.
    /// </summary>
    public void USER_TRAVEL_GUIDE_ELF_CAPACITY(List<string> elfIds, Action callback) =>
        m_Events.AskOnce(
            new C_USER_TRAVEL_GUIDE_ELF_CAPACITY { ElfIds = { elfIds } },
            (S_USER_TRAVEL_GUIDE_ELF_CAPACITY reply) =>
            {
                AnalysisServerElfData(reply.Elfs);
                callback();
            },
            callback
        );

    /// <summary>
    /// Selects the strongest elf that can merge into this kind (0 for any kind), for the player to merge it. Returns false if there is
    /// none.
    /// </summary>
    public bool SelectMergableElf(int configId, float cameraTime)
    {
        var elf = m_PlayerElfDic
            .Values.Where(elf =>
                elf is { Available: true, ElfInfo.CanMerge: true }
                && (configId == 0 || elf.ElfInfo.DRElf.CombosObj1 == configId)
                && ElfListManager.Instance.GetElfMergeCount(elf.ElfInfo) > 0
            )
            .MaxBy(static elf => elf.ElfInfo.DRElf.Power);
        if (elf == null)
        {
            return false;
        }

        GameEntry.CameraManager.SetCameraMove(
            elf.Node.Position.ToVector2(),
            cameraTime,
            () =>
            {
                if (elf.Available)
                {
                    GameEntry.GameEntityMoverManager.Select(elf.InteractiveComponent, 0);
                    elf.ToIdle(c_SelectedIdleSeconds);
                }
            }
        );

        return true;
    }

    /// <summary>Runs an action as soon as an elf is shown.</summary>
    public void NotifyGuideElfEnable(Action? callback)
    {
        if (m_IsCreateElfEntityComplete)
        {
            callback?.Invoke();
        }
        else if (callback != null)
        {
            m_CreateElfEntityCompleteActions.Add(callback);
        }
    }

    public void SetCreateElfEntityComplete()
    {
        m_IsCreateElfEntityComplete = true;
        Action[] waiting = [.. m_CreateElfEntityCompleteActions];
        m_CreateElfEntityCompleteActions.Clear();
        Array.ForEach(waiting, static action => action());
    }

    /// <summary>Keeps an elf at a place, so that a guide can point at it.</summary>
    public ElfEntity? SetGuideElf(Vector3 position)
    {
        // An elf at work would leave the place to go on with it.
        var elf = m_PlayerElfDic.Values.FirstOrDefault(static elf => elf is { Available: true, IsWorking: false });
        elf?.SetGuideFromPos(position);
        return elf;
    }

    private void OnWeatherUpdate(WeatherUpdateEventArgs e)
    {
        if (e.DiurnalStatus == 0)
        {
            return;
        }

        var idle = m_PlayerElfDic.Values.Where(static elf => elf is { Available: true, Dead: false, ElfInfo.IsCommonActionStatus: true });
        foreach (var elf in idle)
        {
            if (e.DiurnalStatus == 1)
            {
                elf.PlayEmojiByDayToNight();
            }
            else
            {
                elf.PlayEmojiByNightToDay();
            }
        }
    }

    // New elves come to the map after the player has seen the merge. Merges are shown one after another.
    private void OnELF_MERGE(S_ELF_MERGE reply)
    {
        ItemEntity[] unfinished = [.. reply.Resource.DelElfIds.Select(id => GetElfEntity(id)?.OrderedWork).OfType<ItemEntity>()];

        // The merged elves leave the map now. The list keeps them until the merge was shown.
        foreach (string id in reply.Resource.DelElfIds)
        {
            SetElfToTravel(id);
        }

        // Other elves finish the work to which the player had sent the merged ones.
        Array.ForEach(unfinished, item => ClickTryAssignedElfGoWork(item, isPlayerClick: false));
        List<int> ids = [.. reply.Resource.AddElf.Select(static elf => elf.ConfigId ?? 0).Order()];
        ElfListManager.Instance.Shown.UnionWith(ids);
        m_WaitingMerges.Enqueue((new ElfMergeFormParam(ids, () => OnMergeShown(reply.Resource)), reply.Resource));
        if (m_WaitingMerges.Count == 1)
        {
            ShowMerged();
        }

        ElfListManager.Instance.UpdateData();
    }

    private void OnMergeShown(RESOURCE gains)
    {
        // If the map was left in the meantime, the next map has been loaded with the new elves.
        if (!m_WaitingMerges.TryPeek(out var merged) || merged.Gains != gains)
        {
            return;
        }

        m_WaitingMerges.Dequeue();
        AnalysisServerMgr.SyncAnalysisServerResourceData(gains, new OperationResourceParams());
        if (m_WaitingMerges.Count > 0)
        {
            m_Events.Delay(c_SecondsBetweenMerges, ShowMerged);
        }
    }

    private void ShowMerged()
    {
        // If the form can't be opened, the merge has happened all the same, and its gains are added now.
        if (m_WaitingMerges.TryPeek(out var next) && GameEntry.UI.OpenUIForm(UIFormId.ElfMergeForm, next.Shown) == null)
        {
            next.Shown.OnMergePerformFinished();
        }
    }

    // At midnight and after a reconnection the server sends the player's total power, which includes that of all merges.
    private void RemoveCountedPower()
    {
        foreach (var (_, gains) in m_WaitingMerges)
        {
            gains.ChangeCurrency = null;
        }
    }

    // When the map is left, merges that weren't shown must still add their power.
    private void AddPowerOfWaitingMerges()
    {
        int power = m_WaitingMerges.Sum(static merged => merged.Gains.ChangeCurrency?.Power ?? 0);
        m_WaitingMerges.Clear();
        UserDataManager.Instance.AddElfPower(power);
    }

    private void OnELF_CONSTRUCT(S_ELF_CONSTRUCT reply)
    {
        var elf = reply.ChangeElf == null ? null : AnalysisServerElfData(reply.ChangeElf);
        ItemMgr.Instance.UpdateItem(reply.ChangeItems);
        if (reply.AddItem == null)
        {
            if (elf is { ElfWorkCapacityLeft: < 1 } && GameEntry.UI.IsIdle(UIGroupId.Default))
            {
                // The player is told why the building doesn't continue.
                TipsForm.ShowMessage(Texts.Get("Tips/NoWorkCapacity"));
            }

            return;
        }

        ItemMgr.Instance.RemoveItem(reply.DeleteItemId, GameActionType.None);
        ItemMgr.Instance.DealwithOccupiedAddItem(reply.AddItem);
        if (elf != null && GetElfEntity(elf.ElfServerId) is { } entity)
        {
            SetElfNextState(entity, ElfState.Work);
        }
    }

    private void OnELF_HARVEST(S_ELF_HARVEST reply)
    {
        var elf = reply.ChangeElf == null ? null : AnalysisServerElfData(reply.ChangeElf);
        if (reply.AddBubble is { Items.Count: > 0 } bubble)
        {
            // If the elf is gone, the bubble appears over the item.
            var entity = elf == null ? null : GetElfEntity(elf.ElfServerId);
            string? item = reply.ChangeItems.FirstOrDefault()?.ItemId ?? reply.Resource?.DeleteItemIds.FirstOrDefault();
            var place = entity?.GetHarvestPos() ?? (item == null ? null : ItemMgr.Instance.GetItemEntity(item)?.Node.LocalPosition);
            BubbleMgr.Instance.CreateBubble(
                BubbleMgr.Instance.AnalysisServerBubbleData(bubble, place ?? Vector3.Zero),
                shown => CarryHarvest(elf, shown),
                isHarvest: true
            );
        }

        ItemMgr.Instance.UpdateItem(reply.ChangeItems);
        AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource, action: GameActionType.Harvest);
    }

    private void CarryHarvest(ElfInfo? elf, BubbleEntity bubble)
    {
        if (elf == null || GetElfEntity(elf.ElfServerId) is not { } entity)
        {
            bubble.OpenBubble(null, isNeedTipJudge: false);
            return;
        }

        var guide = MapGuides.Instance;
        if (guide.IsScreenGuideFingerEnable && guide.GuideElfCheckSelected(entity))
        {
            guide.FingerCheckGuideSuccess();
        }

        if (SpCheck(entity, isNeedGoHome: false))
        {
            entity.ToMove_GoHome();
        }
        else
        {
            entity.GoPutHarvest((ItemBubbleEntity)bubble);
        }
    }

    // The server may have given the elf another house, to which it walks now.
    private void OnELF_SLEEP(S_ELF_SLEEP reply)
    {
        AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource);
        if (reply.ElfId == "" || GetElf(reply.ElfId) is not { } elf)
        {
            return;
        }

        elf.ElfHouseId = reply.NewHouseItemId;
        if (reply.Resource.ChangeItems is [var changed, ..] && ItemMgr.Instance.GetItemEntity(changed.ItemId) is { } house)
        {
            elf.Pos = house.Node.LocalPosition;
        }

        CreateElfByHome(elf);
    }
}

/// <summary>The kinds of the new elves that a form shows, and what to call afterwards to bring them to the map.</summary>
public sealed record ElfMergeFormParam(List<int> ConfigIds, Action OnMergePerformFinished);
