using CommonMap;
using GameExpand;

namespace Vantry.Game;

// Friend requests, sent and received.
public sealed partial class FriendManager
{
    private const int c_MaxApplications = 20;
    private const int c_CountingSeconds = 30;
    private const int c_PauseSeconds = 10;
    private const int c_MinReloadSeconds = 60;

    private readonly List<USER_LIST_PROFILE_INFO> _applyList = [];
    private Owned? m_Expiry;
    private bool m_IsPaused;

    /// <summary>The received requests, the oldest first.</summary>
    public IReadOnlyList<USER_LIST_PROFILE_INFO> ApplyList => _applyList;

    /// <summary>How many requests the player has sent within half a minute.</summary>
    public int AddFriendCount { get; private set; }

    /// <param name="action">Called when the request was sent.</param>
    public void C_FRIEND_APPLY(string userId, Action? action = null)
    {
        if (m_IsPaused || AddFriendCount >= c_MaxApplications)
        {
            Log.Error("加好友太过频繁 请等待");
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.AskedTooOften);
            if (!m_IsPaused)
            {
                m_IsPaused = true;
                Scope.Delay(c_PauseSeconds, () => m_IsPaused = false);
            }

            return;
        }

        Scope.Claim(
            new C_FRIEND_APPLY { FriendUserId = userId },
            (S_FRIEND_APPLY reply) =>
            {
                if (AddFriendCount++ == 0)
                {
                    Scope.Delay(c_CountingSeconds, () => AddFriendCount = 0);
                }

                if (reply.FriendUserId <= 0)
                {
                    return;
                }

                GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.AlreadyAsked);
                foreach (var each in _recommendList.Concat(_searchList).Where(each => each.UserId == reply.FriendUserId))
                {
                    each.IsApplyFriend = true;
                }

                action?.Invoke();
                GameEntry.Event.Fire(this, FriendApplyEventArgs.Create(reply.FriendUserId));
            }
        );
    }

    public void C_FRIEND_APPLY_LIST(Action? action = null) =>
        Scope.Ask(
            new C_FRIEND_APPLY_LIST(),
            (S_FRIEND_APPLY_LIST reply) =>
            {
                _applyList.Clear();
                _applyList.AddRange(
                    reply
                        .UserList.OrderBy(static each => each.FriendApplyTime)
                        .TakeLast(GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.FriendMax)
                );
                MarkApplications(_applyList.Count);
                action?.Invoke();
                m_Expiry?.End();
                if (_applyList is [var first, ..])
                {
                    // The list is loaded again when its first request expires. The minimum delay prevents endless requests if that time has
                    // already passed.
                    long left = first.FriendApplyTime + FriendRules.ApplicationSeconds - TimeUtility.GetClientEpochTimestamp();
                    m_Expiry = Scope.Delay(Math.Max(c_MinReloadSeconds, left), () => C_FRIEND_APPLY_LIST());
                }
            }
        );

    /// <summary>Answers a friend request.</summary>
    /// <param name="userId">The sender; 0 for all requests.</param>
    /// <param name="type">The answer: see <see cref="FriendRules"/>.</param>
    /// <param name="action">Called with the number of new friends.</param>
    public void C_FRIEND_APPLY_AUTH(int userId, int type, Action<int> action) =>
        Scope.Claim(
            new C_FRIEND_APPLY_AUTH { FriendUserId = userId, Type = type },
            (S_FRIEND_APPLY_AUTH reply) =>
            {
                action(reply.FriendUserIds.Count);
                foreach (int friend in reply.FriendUserIds)
                {
                    ThinkingAnalyticsMgr.FriendResult("accept", friend);
                }

                ReadFriendLists();
            }
        );
}
