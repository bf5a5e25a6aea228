using Activity;

namespace Vantry.Game;

/// <param name="Channel">What the banner links to.</param>
/// <param name="isUnlock">Whether the linked function is unlocked.</param>
public sealed record PopItemGrideModel(POP_UP_BANNER_LIST model, DRChannelList Channel, bool isUnlock);

/// <summary>The board with this week's activities. It opens by itself after the first login of a day, but not into play.</summary>
public sealed class PopUpEventMgr : MonoSingLeton<PopUpEventMgr>
{
    private const string c_Timer = nameof(PopUpEventMgr);
    private const int c_RetrySeconds = 10;

    private double m_LoginAt;

    /// <summary>Fired when banners may have changed.</summary>
    public event Action? Changed;

    public S_ACTIVITY_POP_UP? ACTIVITY_POP_UP { get; private set; }
    public List<PopItemGrideModel> PopItemGrideModelList { get; } = [];

    /// <summary>Whether the player has touched the map since the last login. Then news doesn't come by itself until the next one.</summary>
    public bool IsPlaying => GameEntry.InputManager.LastTouchedAt >= m_LoginAt;

    private static bool IsSeenToday => SettingManager.BoardSeenUntil == TimeUtility.GetNextDayZeroTimeStamp();

    public override void Init() =>
        Scope.Subscribe<GameFunctionLockStateUpdateEventArgs>(e => OnGameFunctionLockStateUpdate(e.FunctionType, e.IsUnlock));

    public override void Dispose()
    {
        GameEntry.SyncServerTimeMgr.RemoveTimer(c_Timer);
        base.Dispose();
    }

    /// <summary>Whether the player has read of this function on the board today.</summary>
    public static bool HasTold(GameFunctionType function) =>
        IsSeenToday && SettingManager.BoardFunctions.Split('|').Contains($"{function}");

    public static GameFunctionType FunctionOf(DRChannelList channel) => (GameFunctionType)(channel.UnlockCondition?.C ?? 0);

    /// <summary>Calls back when the board is loaded or has failed to load.</summary>
    public void Initialization(Action onComplete)
    {
        m_LoginAt = Clock.Now;
        Scope.KeepUpToDate(C_ACTIVITY_POP_UP, onComplete, GameFunctionType.ThemedActivity, isDaily: true);
    }

    /// <summary>Notes what the player reads on the board, so that nothing tells him again today.</summary>
    public void SetSeen()
    {
        SettingManager.BoardFunctions = string.Join(
            '|',
            PopItemGrideModelList.Where(static banner => banner.isUnlock).Select(static banner => FunctionOf(banner.Channel))
        );
        SettingManager.BoardSeenUntil = (int)TimeUtility.GetNextDayZeroTimeStamp();
    }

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
                new UIPopupParams(UIFormId.PopUpEventForm)
                {
                    IsStillNeeded = () => TimeUtility.JudgeTime(board.EndAt) && !IsSeenToday && !IsPlaying,
                }
            );
        }

        Changed?.Invoke();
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
