using Activity;

namespace Vantry.Game;

/// <param name="Channel">What the banner links to.</param>
/// <param name="isUnlock">Whether the linked function is unlocked.</param>
public sealed record PopItemGrideModel(POP_UP_BANNER_LIST model, DRChannelList Channel, bool isUnlock);

/// <summary>The board with this week's activities, which opens by itself after each login.</summary>
public sealed class PopUpEventMgr : MonoSingLeton<PopUpEventMgr>
{
    private const string c_Timer = nameof(PopUpEventMgr);
    private const int c_RetrySeconds = 10;

    /// <summary>Fired when a banner was added or removed.</summary>
    public event Action? Changed;

    public S_ACTIVITY_POP_UP? ACTIVITY_POP_UP { get; private set; }
    public List<PopItemGrideModel> PopItemGrideModelList { get; } = [];

    /// <summary>The functions that the player has read of on the board since the login.</summary>
    public HashSet<GameFunctionType> SeenFunctions { get; } = [];

    public override void Init() =>
        Scope.Subscribe<GameFunctionLockStateUpdateEventArgs>(e => OnGameFunctionLockStateUpdate(e.FunctionType, e.IsUnlock));

    public override void Dispose()
    {
        GameEntry.SyncServerTimeMgr.RemoveTimer(c_Timer);
        base.Dispose();
    }

    public static GameFunctionType FunctionOf(DRChannelList channel) => (GameFunctionType)(channel.UnlockCondition?.C ?? 0);

    /// <summary>Calls back when the board is loaded or has failed to load.</summary>
    public void Initialization(Action onComplete) =>
        FunctionUnlockMgr.Instance.BeginWhenMet(GameFunctionType.ThemedActivity, C_ACTIVITY_POP_UP, onComplete);

    /// <summary>
    /// Called when the board has expired. Requests the next one repeatedly until it arrives, since the computer may have been asleep or
    /// offline.
    /// </summary>
    public void LockPopUpEvent()
    {
        GameEntry.SyncServerTimeMgr.RemoveTimer(c_Timer);
        FunctionUnlockMgr.Instance.LockFunction(GameFunctionType.ThemedActivity, isLockEntrance: true, forcedLock: true);
        GameEntry.UI.CloseUIForm(UIFormId.PopUpEventForm);
        C_ACTIVITY_POP_UP(() =>
        {
            if (ACTIVITY_POP_UP is { EndAt: > 0 } board && !TimeUtility.JudgeTime(board.EndAt))
            {
                GameEntry.SyncServerTimeMgr.AddTimer(
                    new TimerData(c_Timer, (int)TimeUtility.GetClientEpochTimestamp() + c_RetrySeconds, LockPopUpEvent)
                );
            }
        });
    }

    private void C_ACTIVITY_POP_UP(Action onComplete) =>
        Scope.Ask(
            new C_ACTIVITY_POP_UP(),
            (S_ACTIVITY_POP_UP reply) =>
            {
                // An exception in the board's data must not stop the login.
                Guard.Run(() => ON_S_ACTIVITY_POP_UP(reply), nameof(PopUpEventMgr));
                onComplete();
            },
            onComplete
        );

    /// <summary>Takes over the board from the server.</summary>
    public void ON_S_ACTIVITY_POP_UP(S_ACTIVITY_POP_UP board)
    {
        ACTIVITY_POP_UP = board;
        PopItemGrideModelList.Clear();
        foreach (var banner in board.PopUpBannerList)
        {
            if (
                int.TryParse(banner.PopUpBannerInterfaceId, CultureInfo.InvariantCulture, out int id)
                && GameEntry.ConfigTable.Tables.DTChannelList.GetOrDefault(id) is { } channel
            )
            {
                PopItemGrideModelList.Add(
                    new PopItemGrideModel(banner, channel, FunctionUnlockMgr.Instance.IsUnlocked(FunctionOf(channel)))
                );
            }
            else
            {
                Log.Warning($"Banner {banner.PopUpBannerId} leads to channel {banner.PopUpBannerInterfaceId}, which isn't in the tables.");
            }
        }

        if (PopItemGrideModelList.Count > 0 && !TimeUtility.JudgeTime(board.EndAt))
        {
            PopItemGrideModelList.Clear();
        }

        if (PopItemGrideModelList.Count > 0)
        {
            FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.ThemedActivity);
            GameEntry.SyncServerTimeMgr.RemoveTimer(c_Timer);
            GameEntry.SyncServerTimeMgr.AddTimer(new TimerData(c_Timer, board.EndAt, LockPopUpEvent));
            GameEntry.UIPopupMgr.AddPopup(
                new UIPopupParams(UIFormId.PopUpEventForm) { IsStillNeeded = () => TimeUtility.JudgeTime(board.EndAt) }
            );
        }
    }

    private void OnGameFunctionLockStateUpdate(GameFunctionType function, bool isUnlock)
    {
        for (int i = 0; i < PopItemGrideModelList.Count; i++)
        {
            if (FunctionOf(PopItemGrideModelList[i].Channel) == function)
            {
                PopItemGrideModelList[i] = PopItemGrideModelList[i] with { isUnlock = isUnlock };
                Changed?.Invoke();
            }
        }
    }
}

internal sealed class BoardFeature : Feature
{
    public BoardFeature() => OnLogin(nameof(PopUpEventMgr), static done => PopUpEventMgr.Instance.Initialization(done));
}
