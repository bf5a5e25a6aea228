namespace Vantry.Game;

internal sealed class FriendsFeature : Feature
{
    public FriendsFeature()
    {
        OnLogin(nameof(FriendManager), static _ => FriendManager.Instance.Initialization());
        AddConditions(
            static () => new FriendConditionItem(),
            static () => new FriendLevelConditionItem(),
            static () => new WaterConditionItem()
        );
        AddFormOpener(UIFormId.FriendTreeForm, OpenFriendTree);
        AddEntityTemplate(FriendTreeBody.Entrance, static _ => FriendTreeBody.CreateEntrance());
        RoleMgr.GetVisitedFriend = static () => FriendManager.Instance.curFriendID;
        FlotageMgr.OnCollectedAtFriend = static count => FriendManager.Instance.SetCurFriendFlotageCount(count);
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
