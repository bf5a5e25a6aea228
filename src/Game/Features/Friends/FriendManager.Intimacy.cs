/*
 * Keeps the friends' intimacy levels and taken rewards in step with the server, which answers a
 * claim with a reply and announces a new level with a push. Both paths update the friend's record
 * first, because the red dots are computed from it, and then fire an event.
 */
using GameExpand;

namespace Vantry.Game;

// The intimacy between friends.
public sealed partial class FriendManager
{
    /// <param name="callback">Called with the level whose reward was taken.</param>
    public void C_FRIEND_INTIMACY_LEVEL_UP_REWARD(int friendUserId, int level, Action<int> callback) =>
        Scope.Claim(
            new C_FRIEND_INTIMACY_LEVEL_UP_REWARD { FriendUserId = friendUserId, IntimacyLevel = level },
            (S_FRIEND_INTIMACY_LEVEL_UP_REWARD reply) =>
            {
                foreach (
                    var friend in _friendsList.Where(each =>
                        each.UserId == reply.FriendUserId && !each.IntimacyLevelReward.Contains(reply.IntimacyLevel)
                    )
                )
                {
                    friend.IntimacyLevelReward.Add(reply.IntimacyLevel);
                }

                CheckIntimacyLevelRedDot();
                callback(reply.IntimacyLevel);
                GameEntry.Event.Fire(this, FriendGetIntimacyRewardEventArgs.Create(reply.FriendUserId, reply.IntimacyLevel));
            }
        );

    private void OnIntimacyLevelUp(S_FRIEND_INTIMACY_LEVEL_UP_PUSH push)
    {
        bool isOwnGift = push.TriggerUserId == UserDataManager.Instance.GetUserId();
        // The friend is the other side of the push: its target if the player triggered it,
        // otherwise whoever did.
        int friend = isOwnGift ? push.FriendUserId : push.TriggerUserId;
        // Someone missing from the list is skipped here, but the event and the form still follow.
        _friendsList.Find(each => each.UserId == friend)?.IntimacyLevel = push.IntimacyLevel;
        CheckIntimacyLevelRedDot();
        GameEntry.Event.Fire(this, IntimacyLevelUpEventArgs.Create(friend, push.IntimacyLevel));
        // The display starts one above the old level: a rise from 2 to 4 gives target 4 and first
        // level 3.
        var param = new FriendIntimacyLevelUpParam(
            push.IntimacyLevel,
            push.OldIntimacyLevel + 1,
            push.FriendNickName,
            [.. push.FriendDressIds.Select(static id => (int)id)]
        );
        if (isOwnGift && GameEntry.UI.GetUIForm(UIFormId.FriendGiftForm) is { Active: true })
        {
            GameEntry.UI.OpenUIForm(UIFormId.FriendIntimacyLevelUpForm, param);
        }
        else
        {
            GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(UIFormId.FriendIntimacyLevelUpForm), param);
        }
    }
}
