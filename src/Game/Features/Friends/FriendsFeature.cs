namespace Vantry.Game;

internal sealed class FriendsFeature : Feature
{
    public FriendsFeature()
    {
        AtLogin(nameof(FriendManager), static _ => FriendManager.Instance.Initialization());
        Measures(static () => new FriendConditionItem(), static () => new FriendLevelConditionItem(), static () => new WaterConditionItem());
        Opens(UIFormId.FriendTreeForm, OpenFriendTree);
        Builds(FriendTreeBody.Entrance, static _ => FriendTreeBody.CreateEntrance());
        RoleMgr.VisitedFriend = static () => FriendManager.Instance.curFriendID;
        FlotageMgr.CaughtAtFriend = static count => FriendManager.Instance.SetCurFriendFlotageCount(count);
    }

    private static bool OpenFriendTree(object? data, Action<UIFormId, object?> open)
    {
        var friends = FriendManager.Instance;
        if (!MapMgr.Instance.isFriendMap)
        {
            friends.C_FRIEND_FESTIVE_INFO(reply => open(UIFormId.FriendTreeForm, reply.FriendFestiveInfo));
            return true;
        }

        int level = Math.Min(friends.FriendUserData?.Level ?? 0, UserDataManager.Instance.GetLevel());
        if (!FunctionUnlockMgr.IsMeetUnlockCondition(GameFunctionType.FriendTree, level, friends.FriendUserData?.PowerAll ?? 0))
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.TreeClosed);
            return false;
        }

        open(UIFormId.FriendTreeFriendForm, friends.FriendFestiveInfo);
        return true;
    }
}
