/*
 * Lets conditions about friends and the player's own tree read their current value from
 * FriendManager, whatever the condition parameter says.
 */
namespace Vantry.Game;

/// <summary>The number of the player's friends.</summary>
public sealed class FriendConditionItem : ConditionItemBase
{
    /// <summary>
    /// FriendManager updates FriendsCount before it fires this event, so the check sees the new
    /// number.
    /// </summary>
    public FriendConditionItem()
        : base(Condition.Friend) => CheckOnEvent<GameTaskEventArgs>();

    public override int GetConditionCurrValue(ConditionParam conditionParam) => FriendManager.Instance.FriendsCount;
}

/// <summary>The level of the friendship tree.</summary>
public sealed class FriendLevelConditionItem() : ConditionItemBase(Condition.FriendLevel)
{
    /// <summary>
    /// 0 until the data of the player's own tree has arrived.
    /// </summary>
    public override int GetConditionCurrValue(ConditionParam conditionParam) => FriendManager.Instance.friendTreeLevel;
}

public sealed class WaterConditionItem() : ConditionItemBase(Condition.WateredCount)
{
    public override int GetConditionCurrValue(ConditionParam conditionParam) => FriendManager.Instance.waterTimes;
}
