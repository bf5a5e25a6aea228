namespace Vantry.Game;

/// <summary>How high the friends' tree has grown.</summary>
public sealed class FriendLevelConditionItem() : ConditionItemBase(Condition.FriendLevel)
{
    public override int GetConditionCurrValue(ConditionParam conditionParam) => FriendManager.Instance.friendTreeLevel;
}

public sealed class WaterConditionItem() : ConditionItemBase(Condition.WateredCount)
{
    public override int GetConditionCurrValue(ConditionParam conditionParam) => FriendManager.Instance.waterTimes;
}
