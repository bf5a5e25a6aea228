/*
 * Makes the travel count, travel level and postcards usable as conditions. Each class names its
 * condition and the event that prompts a new check, and reads the value afresh from TravelMgr
 * without using the parameter, so nothing here can become outdated.
 */
namespace Vantry.Game;

public sealed class TravelConditionItem : ConditionItemBase
{
    public TravelConditionItem()
        : base(Condition.Travel) => CheckOnEvent<TravelCountUpdateEventArgs>();

    public override int GetConditionCurrValue(ConditionParam conditionParam) => TravelMgr.Instance.TravelCount;
}

public sealed class TravelLevelConditionItem : ConditionItemBase
{
    public TravelLevelConditionItem()
        : base(Condition.TravelLevel) => CheckOnEvent<TravelLevelUpdateEventArgs>();

    public override int GetConditionCurrValue(ConditionParam conditionParam) => TravelMgr.Instance.Level;
}

public sealed class PostCardConditionItem : ConditionItemBase
{
    public PostCardConditionItem()
        : base(Condition.Postcard) => CheckOnEvent<PostCardUpdateEventArgs>();

    public override int GetConditionCurrValue(ConditionParam conditionParam) => TravelMgr.Instance.CurrentPostCardNum;
}
