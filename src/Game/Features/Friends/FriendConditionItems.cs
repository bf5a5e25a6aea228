namespace Vantry.Game;

/// <summary>How many friends the player has.</summary>
public sealed class FriendConditionItem : ConditionItemBase
{
    public FriendConditionItem() : base(Condition.Friend) => CheckOn<GameTaskEventArgs>();

    public override int GetConditionCurrValue(ConditionParam conditionParam) => FriendManager.Instance.FriendsCount;
}

/// <summary>How high the friends' tree has grown.</summary>
public sealed class FriendLevelConditionItem() : ConditionItemBase(Condition.FriendLevel)
{
    public override int GetConditionCurrValue(ConditionParam conditionParam) => FriendManager.Instance.friendTreeLevel;
}

public sealed class WaterConditionItem() : ConditionItemBase(Condition.WateredCount)
{
    public override int GetConditionCurrValue(ConditionParam conditionParam) => FriendManager.Instance.waterTimes;
}
