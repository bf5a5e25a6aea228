using GameExpand;

namespace Vantry.Game;

// Conversations with the player's figure, which are offered from time to time.
public partial class UserDataManager
{
    private const string c_RoleEventTimer = "GETUSERPROTAGONISTEVENTINFO";

    /// <summary>When the next conversation is available, its id, and how many there were today.</summary>
    public int UserRoleRefreshTime { get; private set; }
    public int UserRoleExtendId { get; private set; }
    public int UserRoleAwardsReceivedNum { get; private set; }

    public bool IsRoleEventDue =>
        UserRoleExtendId != 0
        && UserRoleAwardsReceivedNum < EventLimit
        && TimeUtility.GetFutureTimeFromNow(UserRoleRefreshTime) <= TimeSpan.Zero;

    private static int EventLimit => Tables.DTGlobalConstant.Data.UserEventRewardLimit;

    public void NotifyGET_USER_PROTAGONIST_EVENT_INFO()
    {
        if (FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.UserEvent))
        {
            Scope.Ask<S_GET_USER_PROTAGONIST_EVENT_INFO>(new C_GET_USER_PROTAGONIST_EVENT_INFO(), OnGET_USER_PROTAGONIST_EVENT_INFO);
        }
    }

    /// <summary>The seconds until the next conversation.</summary>
    public static int GetNewUserRoleRefreshTime(int userRoleAwardsReceivedNum) =>
        RoleEventRules.WaitAfter(Tables, userRoleAwardsReceivedNum);

    /// <summary>Opens the conversation. Its reward is given at the end.</summary>
    public void OpenRoleEvent()
    {
        if (Tables.DTUserEventReward.GetOrDefault(UserRoleExtendId) is { } row)
        {
            GameEntry.UI.OpenUIForm(
                UIFormId.PlotStoryForm,
                new PlotStoryParams(PlotStoryMode.WithFigure, row.StoryID)
                {
                    OnCloseComplete = () => NotifyGET_USER_PROTAGONIST_EVENT_REWARD(null),
                }
            );
        }
    }

    /// <param name="completeAction">Called when the player has closed the reward.</param>
    public void NotifyGET_USER_PROTAGONIST_EVENT_REWARD(Action? completeAction)
    {
        // Prevents a second request before the answer.
        SetReceived(EventLimit);
        Scope.Claim(
            new C_GET_USER_PROTAGONIST_EVENT_REWARD(),
            (S_GET_USER_PROTAGONIST_EVENT_REWARD reply) =>
            {
                UserRoleExtendId = 0;
                SetReceived(reply.AwardsReceivedNum);
                if (reply.AwardsReceivedNum < EventLimit)
                {
                    NotifyGET_USER_PROTAGONIST_EVENT_INFO();
                }
            },
            NotifyGET_USER_PROTAGONIST_EVENT_INFO,
            completeAction,
            check: ProtoCheckType.Retry
        );
    }

    /// <summary>Loads the conversations again at midnight, when their daily count is reset.</summary>
    public void TimeZeroRefreshUserRoleEvent()
    {
        SetReceived(EventLimit);
        NotifyGET_USER_PROTAGONIST_EVENT_INFO();
    }

    private void SetReceived(int count)
    {
        UserRoleAwardsReceivedNum = count;
        RaiseRoleEventUpdate();
    }

    private void RaiseRoleEventUpdate() => GameEntry.Event.Fire(this, PlayerRoleTalkUpdateEventArgs.Create());

    private void OnGET_USER_PROTAGONIST_EVENT_INFO(S_GET_USER_PROTAGONIST_EVENT_INFO reply)
    {
        UserRoleExtendId = reply.ExtendId;
        UserRoleRefreshTime = reply.RefreshTime + GetNewUserRoleRefreshTime(reply.AwardsReceivedNum);
        SetReceived(reply.AwardsReceivedNum);
        if (reply.AwardsReceivedNum < EventLimit && TimeUtility.GetFutureTimeFromNow(UserRoleRefreshTime) > TimeSpan.Zero)
        {
            GameEntry.SyncServerTimeMgr.AddTimer(new TimerData(c_RoleEventTimer, UserRoleRefreshTime, RaiseRoleEventUpdate));
        }
    }
}
