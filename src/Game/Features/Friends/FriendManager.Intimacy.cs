using GameExpand;

namespace Vantry.Game;

// How close two friends are.
public sealed partial class FriendManager
{
    private void OnIntimacyLevelUp(S_FRIEND_INTIMACY_LEVEL_UP_PUSH push)
    {
        int friend = push.TriggerUserId == UserDataManager.Instance.GetUserId() ? push.FriendUserId : push.TriggerUserId;
        _friendsList.Find(each => each.UserId == friend)?.IntimacyLevel = push.IntimacyLevel;
        CheckIntimacyLevelRedDot();
        GameEntry.Event.Fire(this, IntimacyLevelUpEventArgs.Create(friend, push.IntimacyLevel));
    }
}
