/*
 * Keeps the set of power steps whose rewards are still untaken, and tells from it and the step
 * table what is taken or reached. ParseInfo fills the set from the server's list, and the reply to
 * a claim removes ids from it. The red dots are worked out from the same two tests that are public
 * here, IsReceived and IsReached. A change of elf power only raises OnChanged, because power moves
 * the reached steps but not the set.
 */
using Activity;

namespace Vantry.Game;

internal sealed class PowerGetFeature : Feature
{
    public PowerGetFeature() => AddActivity(static () => new PowerGetActivity());
}

/// <param name="powerGetRewardList">The steps whose rewards weren't taken yet.</param>
public sealed record PowerGetActivityInfo(HashSet<int> powerGetRewardList) : ActivityInfoBase(0, 0);

/// <summary>
/// Rewards for the total strength of the player's elves. When all are taken, the activity stays open for the rest of the day.
/// </summary>
public sealed class PowerGetActivity()
    : ActivityBase<PowerGetActivityInfo, S_ACTIVITY_POWER_GET_EVENT_INFO>(
        GameFunctionType.PowerGetEvent,
        static () => new C_ACTIVITY_POWER_GET_EVENT_INFO()
    )
{
    public static IReadOnlyList<DRPowerGet> Steps => GameEntry.ConfigTable.Tables.DTPowerGet.DataList;

    /// <summary>
    /// The bound is inclusive: a step with C at 500 is reached at a power of exactly 500.
    /// </summary>
    public static bool IsReached(DRPowerGet step) => step.UnlockCondition!.C <= UserDataManager.Instance.GetElfPower();

    /// <summary>
    /// The set holds untaken steps, so a missing id means taken. Without ActivityInfo the result is
    /// also true, which keeps the red dots off.
    /// </summary>
    public bool IsReceived(int id) => ActivityInfo?.powerGetRewardList.Contains(id) != true;

    /// <summary>Takes the rewards of all steps that were reached.</summary>
    public void ReceiveReward() =>
        Scope.Claim(
            new C_ACTIVITY_POWER_GET_EVENT_REWARD(),
            (S_ACTIVITY_POWER_GET_EVENT_REWARD reply) =>
            {
                var left = ActivityInfo!.powerGetRewardList;
                left.ExceptWith(reply.RewardList.Select(static each => each.Id));
                // ParseInfo tests this time later to decide whether an empty list still gives an
                // open activity.
                if (left.Count == 0)
                {
                    SettingManager.PowerGetActivityEndTime = (int)TimeUtility.GetClientEpochTimestamp();
                }

                OnChanged();
            }
        );

    protected internal override void Init() => Scope.Subscribe<ElfPowerUpdateEventArgs>(_ => OnChanged());

    protected override PowerGetActivityInfo? ParseInfo(S_ACTIVITY_POWER_GET_EVENT_INFO reply) =>
        reply.RewardList.Count > 0 || !TimeUtility.IsNewDayFromOldTime(SettingManager.PowerGetActivityEndTime)
            ? new PowerGetActivityInfo([.. reply.RewardList.Select(static each => each.Id)])
            : null;

    protected override void RefreshRedDot()
    {
        var node = RedDot!.GetOrAddChild("PowerGet");
        foreach (var step in Steps)
        {
            // Zero is written too, so that a dot lit earlier goes out.
            node.GetOrAddChild($"{step.ID}").ChangeValue(!IsReceived(step.ID) && IsReached(step) ? 1 : 0);
        }
    }
}
