/*
 * Builds lists of sign-in rewards from config tables and the player's state on the server, and
 * tracks which can be taken. A subclass supplies the reply type, calls the two config readers when
 * it parses a reply, and hands claim replies to the two OnReceive methods. Those swap in a changed
 * copy of the info record and call OnChanged. The red dots and the CanReceive checks read the item
 * states in that record.
 */
using CommonMap;
using Google.Protobuf;

namespace Vantry.Game;

/// <summary>The reward of a day, or of a number of days.</summary>
/// <param name="Id">The id of its row, which the server uses too.</param>
/// <param name="State">0: not reached, 1: can be taken, 2: taken.</param>
public sealed record SignInActivityItemInfo(int Id, int DayNum, int State, List<CommonRewardInfo> RewardInfos)
{
    /// <summary>
    /// A state other than 0 and 1 counts as claimed, so an unexpected 3 would show as claimed, not
    /// fail.
    /// </summary>
    public RewardState Progress =>
        State switch
        {
            0 => RewardState.Open,
            1 => RewardState.Claimable,
            _ => RewardState.Claimed,
        };
}

/// <param name="DaysTotal">The rewards for a total number of days.</param>
/// <param name="SignInTotal">The number of days on which the player has signed in.</param>
public sealed record SignInActivityInfo(List<SignInActivityItemInfo> Days, List<SignInActivityItemInfo> DaysTotal, int SignInTotal)
    : ActivityInfoBase(0, 0);

/// <summary>A reward for each day on which the player signs in. One tap takes all rewards that are ready.</summary>
public abstract class SignInActivityBase<TReply>(GameFunctionType type, Func<IMessage> ask)
    : ActivityBase<SignInActivityInfo, TReply>(type, ask)
    where TReply : IMessage<TReply>, new()
{
    private const int c_Any = -1;

    /// <param name="index">The index of the day; -1 for any.</param>
    public bool CanReceiveDaysReward(int index = c_Any) => CanReceive(ActivityInfo?.Days, index);

    /// <summary>
    /// The index is a place in the list, not a number of days: with totals for 5 and 10 days, index
    /// 1 is the one for 10.
    /// </summary>
    public bool CanReceiveDaysTotalReward(int index = c_Any) => CanReceive(ActivityInfo?.DaysTotal, index);

    public string GetDaysRedDotRelativePath(int id) => $"Days.{id}";

    public string GetDaysTotalRedDotRelativePath(int id) => $"DaysTotal.{id}";

    /// <summary>
    /// Needs ActivityInfo to be set, as it is read here without a null check.
    /// </summary>
    protected override void RefreshRedDot()
    {
        ActivityInfo!.Days.ForEach(day => SetRedDot(GetDaysRedDotRelativePath(day.Id), day));
        ActivityInfo.DaysTotal.ForEach(total => SetRedDot(GetDaysTotalRedDotRelativePath(total.Id), total));
    }

    /// <summary>
    /// A row without a server state still gets an item, as not reached. The states are searched
    /// anew for each row, so pass a collection that can be enumerated repeatedly.
    /// </summary>
    protected List<SignInActivityItemInfo> GetSignInDaysConfigInfo(IEnumerable<USER_SIGN_INFO> states) =>
        [
            .. GameEntry
                .ConfigTable.Tables.DTDaysSignIn.DataList.Where(row => row.SignInID == (int)ActivityType)
                .OrderBy(static row => row.DayNum)
                .Select(row => Read(row.ID, row.DayNum, row.RewardItem, states)),
        ];

    protected List<SignInActivityItemInfo> GetSignInDaysTotalConfigInfo(IEnumerable<USER_SIGN_INFO> states) =>
        [
            .. GameEntry
                .ConfigTable.Tables.DTSignInDaysTotal.DataList.Where(row => row.SignInID == (int)ActivityType)
                .OrderBy(static row => row.DaysCount)
                .Select(row => Read(row.ID, row.DaysCount, row.TotalRewardItem, states)),
        ];

    /// <summary>
    /// Replaces only the daily list; the totals and the day count stay as the last info reply gave
    /// them.
    /// </summary>
    protected void OnReceiveDaysReward(IEnumerable<USER_SIGN_REWARD_CONFIG_DATA> taken) =>
        SetActivityInfo(ActivityInfo! with { Days = MarkAsTaken(ActivityInfo.Days, taken) });

    protected void OnReceiveDaysTotalReward(IEnumerable<USER_SIGN_REWARD_CONFIG_DATA> taken) =>
        SetActivityInfo(ActivityInfo! with { DaysTotal = MarkAsTaken(ActivityInfo.DaysTotal, taken) });

    /// <summary>
    /// A missing list or an index past its end gives false, so callers need no check of their own.
    /// </summary>
    private static bool CanReceive(List<SignInActivityItemInfo>? items, int index) =>
        index < 0
            ? items?.Exists(static item => item.State == DaysGiftState.Ready) == true
            : items?.ElementAtOrDefault(index)?.State == DaysGiftState.Ready;

    private static SignInActivityItemInfo Read(int id, int dayNum, List<int> rewards, IEnumerable<USER_SIGN_INFO> states)
    {
        // The unlock status is tested first: a locked row gives 0 even if its receive status is 1.
        // Unlocked with receive status 0 is ready, and unlocked with 1 is taken.
        int state = states.FirstOrDefault(each => each.ConfigId == id) switch
        {
            null or { UnlockStatus: 0 } => 0,
            { ReceiveStatus: 0 } => DaysGiftState.Ready,
            _ => DaysGiftState.Taken,
        };
        return new SignInActivityItemInfo(id, dayNum, state, RewardInfoManager.GetRewardInfoByRewardGroupIdList(rewards));
    }

    /// <summary>
    /// Returns a new list in which only the matching items are copies. Ids in the reply that fit no
    /// item are ignored.
    /// </summary>
    private static List<SignInActivityItemInfo> MarkAsTaken(
        List<SignInActivityItemInfo> items,
        IEnumerable<USER_SIGN_REWARD_CONFIG_DATA> taken
    ) => [.. items.Select(item => taken.Any(each => each.ConfigId == item.Id) ? item with { State = DaysGiftState.Taken } : item)];

    private void SetActivityInfo(SignInActivityInfo info)
    {
        // Must come before OnChanged, so that whatever reacts to the change reads the new states.
        ActivityInfo = info;
        OnChanged();
    }

    private void SetRedDot(string path, SignInActivityItemInfo item) =>
        GameEntry.RedDot.GetOrAddNode(path, RedDot).ChangeValue(item.State == DaysGiftState.Ready ? 1 : 0);
}
