namespace Vantry.Game;

public sealed class TravelConditionItem : ConditionItemBase
{
    public TravelConditionItem() : base(Condition.Travel) => CheckOn<TravelCountUpdateEventArgs>();

    public override int GetConditionCurrValue(ConditionParam conditionParam) => TravelMgr.Instance.TravelCount;
}

public sealed class TravelLevelConditionItem() : ConditionItemBase(Condition.TravelLevel)
{
    public override int GetConditionCurrValue(ConditionParam conditionParam) => TravelMgr.Instance.Level;
}

public sealed class PostCardConditionItem() : ConditionItemBase(Condition.Postcard)
{
    public override int GetConditionCurrValue(ConditionParam conditionParam) => TravelMgr.Instance.UnlockedPostcardCount;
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
