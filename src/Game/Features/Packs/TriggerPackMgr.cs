using Pack;

namespace Vantry.Game;

/// <summary>A pack that is offered after something has happened.</summary>
/// <param name="CloseTime">When the offer ends; 0 for never.</param>
public sealed record TriggerPackInfo(DRTriggerPack DRTriggerPackInfo, int CloseTime, float Price);

/// <summary>Packs that are offered when something happens.</summary>
public sealed class TriggerPackMgr : MonoSingLeton<TriggerPackMgr>
{
    private readonly PackConditionWatcher m_Watch;

    public TriggerPackMgr() =>
        m_Watch = new PackConditionWatcher(GameFunctionType.TriggerPacks, pack => NotifyServer(TriggerPackQuery.ConditionMet, pack, null));

    /// <summary>All packs that are offered, in their order.</summary>
    public List<TriggerPackInfo> TriggerPackInfos { get; private set; } = [];

    /// <summary>The offers of each type. The first is the one that ends first.</summary>
    public Dictionary<int, List<TriggerPackInfo>> TriggerPackInfosTypeDics { get; } = [];

    private static DTTriggerPack Rows => GameEntry.ConfigTable.Tables.DTTriggerPack;

    public override void Init()
    {
        Scope.Subscribe<GameTimerTickingEventArgs>(_ =>
            Remove(static pack => pack.CloseTime > 0 && !TimeUtility.JudgeTime(pack.CloseTime))
        );
        Scope.Subscribe<PaymentSuccessResourceEventArgs>(args => Remove(pack => pack.DRTriggerPackInfo.ID == args.Clean.ProductId));
        // Packs whose suit the player has got elsewhere aren't offered any more.
        Scope.Subscribe<GainsAppliedEventArgs>(args =>
            Remove(pack => args.Gains.AddUserDress.Any(dress => dress.ItemId == pack.DRTriggerPackInfo.ClothID))
        );
        Scope.Subscribe<MapLoadingStatusEventArgs>(args =>
        {
            if (args.IsLoadingComplete)
            {
                m_Watch.VerifyAll();
            }
        });
    }

    public void Initialization(Action onComplete) => Scope.KeepUpToDate(Read, onComplete);

    public void RequestSyncAll() => NotifyServer(TriggerPackQuery.All, 0, null);

    public void VerifyTask(Condition kind) => m_Watch.Verify(kind);

    public void VerifyTaskByServer(int packId) => m_Watch.AskForPack(packId);

    /// <summary>Removes a pack that was bought or whose time is over.</summary>
    public void TriggerPackRemove(TriggerPackInfo pack)
    {
        TriggerPackInfos.RemoveAll(each => each.DRTriggerPackInfo == pack.DRTriggerPackInfo);
        AddToTriggerPackInfosTypeDics();
        GameEntry.Event.Fire(this, TriggerPackTimeOutUpdateEventArgs.Create(pack));
    }

    /// <summary>Notes that the player has seen the pack, so that it isn't shown before it is offered again.</summary>
    public static void SaveTriggerPackShowStatus(TriggerPackInfo pack, DRTriggerPack row)
    {
        if (!row.RepeatEnble || pack.CloseTime > 0)
        {
            PackPopUps.HideUntil(GetSaveKey($"TRIGGERPACK{row.ID}"), row.RepeatEnble ? pack.CloseTime + row.IntervalTime : 0);
        }
    }

    public static bool CheckCanShowTriggerPackById(int packId) =>
        Rows.GetOrDefault(packId) is { TimeLimit: < 1, RepeatEnble: true } || PackPopUps.MayShow(GetSaveKey($"TRIGGERPACK{packId}"));

    public static string GetSaveKey(string key) => $"{AccountCtrl.Instance.Account}+{key}";

    private void Read(Action onComplete) => NotifyServer(TriggerPackQuery.All, 0, onComplete);

    private void NotifyServer(int type, int packId, Action? then) =>
        Scope.Ask(
            new C_PACK_GET_TRIGGER_PACK_INFO { Type = type, PackId = packId },
            (S_PACK_GET_TRIGGER_PACK_INFO reply) =>
            {
                OnPACK_GET_TRIGGER_PACK_INFO(reply, packId);
                then?.Invoke();
            },
            () =>
            {
                m_Watch.AllowRetry(packId);
                then?.Invoke();
            }
        );

    private void OnPACK_GET_TRIGGER_PACK_INFO(S_PACK_GET_TRIGGER_PACK_INFO reply, int requestedPack)
    {
        var known = TriggerPackInfos.Select(static pack => pack.DRTriggerPackInfo).ToHashSet();
        TriggerPackInfos =
        [
            .. reply
                .PackList.Where(static pack => Rows.GetOrDefault(pack.ProductId) != null)
                .Select(static pack => new TriggerPackInfo(Rows[pack.ProductId], pack.CloseTime, pack.Price))
                .OrderBy(static pack => pack.DRTriggerPackInfo.Priority),
        ];
        m_Watch.SetPacks(
            Rows.DataList.Where(row => !TriggerPackInfos.Exists(pack => pack.DRTriggerPackInfo == row))
                .Select(static row => (row.ID, row.TriggerScript)),
            requestedPack
        );
        AddToTriggerPackInfosTypeDics();
        if (reply.Type == TriggerPackQuery.ConditionMet)
        {
            TriggerPackInfos
                .Select(static pack => pack.DRTriggerPackInfo)
                .Where(row => !known.Contains(row))
                .ToList()
                .ForEach(TryAddPopupTriggerPackShow);
            FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.TriggerPacks, isUnlockEntrance: false);
        }
        else
        {
            TryAddPopupTriggerPackShow();
        }
    }

    // Once a day, the pack that ends first is shown.
    private void TryAddPopupTriggerPackShow()
    {
        if (
            PackPopUps.IsAnotherDay(SettingManager.GetTriggerPackPopTimestamp())
            && TriggerPackInfos.MinBy(static pack => pack.CloseTime > 0 ? pack.CloseTime : int.MaxValue) is { } next
        )
        {
            TryAddPopupTriggerPackShow(next.DRTriggerPackInfo);
            SettingManager.SetTriggerPackPopTimestamp();
        }
    }

    private void TryAddPopupTriggerPackShow(DRTriggerPack row)
    {
        PackPopUps.TryAdd(
            new UIPopupParams(UIFormId.TriggerPackForm, row.PackType, (int)(row.MapType ?? 0))
            {
                IsStillNeeded = () => TriggerPackInfosTypeDics.ContainsKey(row.PackType),
            },
            row.PackType
        );
        ThinkingAnalyticsMgr.TriggerPackGet(row.ID);
    }

    private void AddToTriggerPackInfosTypeDics()
    {
        TriggerPackInfosTypeDics.Clear();
        foreach (
            var type in TriggerPackInfos.OrderBy(static pack => pack.CloseTime).GroupBy(static pack => pack.DRTriggerPackInfo.PackType)
        )
        {
            TriggerPackInfosTypeDics.Add(type.Key, [.. type]);
        }
    }

    private void Remove(Predicate<TriggerPackInfo> isGone)
    {
        if (TriggerPackInfos.Exists(isGone))
        {
            TriggerPackInfos.FindAll(isGone).ForEach(TriggerPackRemove);
        }
    }
}
