using Activity;
using Pack;

namespace Vantry.Game;

/// <param name="index">The pack that is shown first.</param>
public sealed record TimeLimitPackFormParam(int activityId, int index = 0);

/// <summary>Packs that are offered for a few days.</summary>
public sealed class TimeLimitPackMgr : MonoSingLeton<TimeLimitPackMgr>
{
    public List<TIME_LIMIT_PACK_INFO> TimeLimitPackInfos { get; } = [];

    public override void Init()
    {
        Scope.Subscribe<PaymentSuccessResourceEventArgs>(args => OnPaymentSuccess(args.Clean));
        // Packs whose dress the player has got elsewhere aren't offered any more.
        Scope.Subscribe<GainsAppliedEventArgs>(args =>
        {
            if (args.Gains.AddUserDress.Count + args.Gains.AddElfDress.Count > 0)
            {
                RequestSync();
            }
        });
        Scope.Subscribe<MapLoadingStatusEventArgs>(args =>
        {
            if (args.IsLoadingComplete)
            {
                RequestSync();
            }
        });
    }

    public void Initialization(Action onComplete) =>
        Scope.KeepUpToDate(ReadPacks, onComplete, GameFunctionType.TimeLimitPack, isDaily: true);

    /// <summary>Asks the server for the packs.</summary>
    public void RequestSync()
    {
        if (FunctionUnlockMgr.Instance.IsMeetUnlockCondition(GameFunctionType.TimeLimitPack))
        {
            ReadPacks(null);
        }
    }

    public TIME_LIMIT_PACK_INFO? GetTimeLimitPackInfo(int activityId) => TimeLimitPackInfos.Find(info => info.ActivityId == activityId);

    /// <summary>Whether the pack has begun, hasn't ended, and can still be bought at least in part.</summary>
    public bool PackIsOpen(int activityId)
    {
        long now = TimeUtility.GetClientEpochTimestamp();
        var info = GetTimeLimitPackInfo(activityId);
        return info != null && info.StartAt <= now && now < info.EndAt && info.TlpPackList.Any(CanBuy);
    }

    public static bool CanBuy(TIME_LIMIT_PACK_LIST pack) =>
        GameEntry.ConfigTable.Tables.DTProduct.GetOrDefault(pack.Id) is { } product
        && (product.BuyLimit < 1 || pack.BuyCount < product.BuyLimit);

    /// <summary>Notes that the player has seen the pack, so that it isn't shown again this week.</summary>
    public void SaveTriggerPackShowStatus(TIME_LIMIT_PACK_INFO info) =>
        PackPopUps.HideUntil(GetSaveKey($"TIMELIMITPACK{info.ActivityId}"), TimeUtility.GetNextMondayZeroTimeStamp());

    public bool CheckCanShowTriggerPackById(int activityId) => PackPopUps.MayShow(GetSaveKey($"TIMELIMITPACK{activityId}"));

    public static string GetSaveKey(string key) => $"{AccountCtrl.Instance.Account}+{key}";

    private void ReadPacks(Action? then) =>
        Scope.Ask(
            new C_ACTIVITY_TIME_LIMIT_PACK_INFO(),
            (S_ACTIVITY_TIME_LIMIT_PACK_INFO reply) =>
            {
                TimeLimitPackInfos.Clear();
                TimeLimitPackInfos.AddRange(reply.TlpList.OrderBy(static info => info.ActivityId));
                TryAddPopupTimeLimitPackShow();
                FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.TimeLimitPack, isUnlockEntrance: false);
                then?.Invoke();
            },
            then
        );

    // Once a day, the pack that ends first is shown.
    private void TryAddPopupTimeLimitPackShow()
    {
        if (
            PackPopUps.IsAnotherDay(SettingManager.GetTimeLimitPackPopTimestamp())
            && TimeLimitPackInfos
                .Where(info => info.TimeLimitPackAutoShow == 1 && PackIsOpen(info.ActivityId))
                .MinBy(static info => info.EndAt)
                is { } next
        )
        {
            PackPopUps.TryAdd(
                new UIPopupParams(UIFormId.TimeLimitPackForm) { IsStillNeeded = () => PackIsOpen(next.ActivityId) },
                new TimeLimitPackFormParam(next.ActivityId)
            );
            SettingManager.SetTimeLimitPackPopTimestamp();
        }
    }

    private void OnPaymentSuccess(S_PACK_ORDER_DELIVER delivery)
    {
        foreach (var info in TimeLimitPackInfos)
        {
            if (info.TlpPackList.FirstOrDefault(pack => pack.Id == delivery.ProductId) is { } pack)
            {
                pack.BuyCount = delivery.BuyCount;
                GameEntry.Event.Fire(this, TimeLimitPackTimeOutUpdateEventArgs.Create(info));
            }
        }
    }
}
