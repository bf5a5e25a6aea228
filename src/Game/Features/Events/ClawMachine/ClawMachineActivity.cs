/*
 * Connects the claw machine event to the server and keeps its data. ParseInfo turns the info reply
 * into a ClawActivityInfo and may queue the announcement popup. The page reports tries through
 * C_ACTIVITY_ENTITY_PILLOW_LOTTERY, which stores the reply, opens the reward form for a pillow and
 * then calls back. Pushed winners are added to the same info, so the views read one shared object.
 */
using Activity;

namespace Vantry.Game;

internal sealed class ClawFeature : Feature
{
    public ClawFeature()
    {
        AddActivity(static () => new ClawMachineActivity());
        AddHudPart(static () => new ClawWinners());
    }
}

/// <param name="m_ENTITY_AWARD_LIST">The winners of pillows, in the order of their wins.</param>
public sealed record ClawActivityInfo(int StartTime, int EndTime, int ActivityId, List<ENTITY_AWARD_LIST> m_ENTITY_AWARD_LIST)
    : ActivityInfoBase(StartTime, EndTime)
{
    /// <summary>The pillow that the player has won; null for none.</summary>
    public ONESELF_AWARD_INFO? ONESELF_AWARD_INFO { get; set; }

    /// <summary>
    /// The reply to the latest accepted try; null until there is one.
    /// </summary>
    public S_ACTIVITY_ENTITY_PILLOW_LOTTERY? lottery { get; set; }
}

/// <summary>A claw machine that is open for a weekend. Only the server knows what the capsules contain.</summary>
public sealed class ClawMachineActivity()
    : ActivityBase<ClawActivityInfo, S_ACTIVITY_ENTITY_PILLOW_INFO>(
        GameFunctionType.ClawMachine,
        static () => new C_ACTIVITY_ENTITY_PILLOW_INFO()
    )
{
    /// <summary>Reports a try, which costs a coin with or without a capsule.</summary>
    /// <param name="onDone">Called with true if the server has accepted the try, and with false after a refusal or without an
    /// answer.</param>
    public void C_ACTIVITY_ENTITY_PILLOW_LOTTERY(bool isCatch, Action<bool> onDone) =>
        Scope.Claim(
            new C_ACTIVITY_ENTITY_PILLOW_LOTTERY { ActivityId = ActivityInfo?.ActivityId ?? 0, AwardStatus = isCatch ? 1 : 0 },
            (S_ACTIVITY_ENTITY_PILLOW_LOTTERY reply) =>
            {
                // The activity info may be missing when the answer arrives, so the reply is stored
                // only if there is something to hold it.
                if (ActivityInfo is { } info)
                {
                    info.lottery = reply;
                }

                // A redemption code marks a pillow. It is saved as the player's own award before
                // the form opens, so the record button can show it again later.
                if (reply.RedemptionCode != "")
                {
                    var pillow = ONESELF_AWARD_INFO(reply.RedemptionCode, reply.PillowName, reply.EndAt, reply.PillowImg);
                    GameEntry.UI.OpenUIForm(UIFormId.ClawRrewardForm, ClawRreward.Of(pillow));
                }

                // The page is released before the statistics are sent.
                onDone(true);
                // Takes the first gain with a positive count: gains of 0 and 5 report the second
                // one's id. Without such a gain the result is -1.
                int prize = RewardInfoManager.GetResourceInfo(reply.Resource).Find(static gain => gain.Count > 0)?.configId ?? 0;
                ThinkingAnalyticsMgr.ClawMachineResult(prize > 0 ? prize : -1);
            },
            () => onDone(false)
        );

    /// <summary>Adds a winner to the list.</summary>
    public void AddAward_List(string nickName, string pillowName)
    {
        // A push without loaded info is dropped.
        if (ActivityInfo is { } info)
        {
            info.m_ENTITY_AWARD_LIST.Add(new ENTITY_AWARD_LIST { NickName = nickName, PillowName = pillowName });
            OnChanged();
        }
    }

    /// <summary>
    /// Returns the award even when there is no info to store it in, so the caller can still show
    /// it.
    /// </summary>
    public ONESELF_AWARD_INFO ONESELF_AWARD_INFO(string redemptionCode, string pillowName, int endAt, string pillowImg)
    {
        var own = new ONESELF_AWARD_INFO
        {
            RedemptionCode = redemptionCode,
            PillowName = pillowName,
            EndAt = endAt,
            PillowImg = pillowImg,
        };
        if (ActivityInfo is { } info)
        {
            info.ONESELF_AWARD_INFO = own;
        }

        return own;
    }

    protected internal override void Init() =>
        Scope.Handle<S_ACTIVITY_ENTITY_PILLOW_AWARD_PUSH>(push => AddAward_List(push.NickName, push.PillowName));

    protected internal override void Close()
    {
        GameEntry.UI.CloseUIForm(UIFormId.ClawPopForm);
        base.Close();
    }

    /// <summary>
    /// Uses only the first machine of the reply; an empty list means that there is no activity.
    /// </summary>
    protected override ClawActivityInfo? ParseInfo(S_ACTIVITY_ENTITY_PILLOW_INFO reply)
    {
        if (reply.ActivityEntityPillowList.FirstOrDefault() is not { } machine)
        {
            return null;
        }

        // One time is read for both bounds. The start is inclusive and the end exclusive.
        int now = (int)TimeUtility.GetClientEpochTimestamp();
        if (
            !IsUnlock
            && machine.StartAt <= now
            && now < machine.EndAt
            && SettingManager.OpenClawPopForm != TimeUtility.GetNextDayZeroTimeStamp()
        )
        {
            // The popup may wait in a queue, so its conditions are checked again later: the event
            // must still run, must not have been announced, and the board must not be playing.
            GameEntry.UIPopupMgr.AddPopup(
                new UIPopupParams(UIFormId.ClawPopForm)
                {
                    IsStillNeeded = () =>
                        TimeUtility.GetClientEpochTimestamp() < machine.EndAt
                        && !PopUpEventMgr.HasTold(ActivityType)
                        && !PopUpEventMgr.Instance.IsPlaying,
                },
                reply
            );
        }

        // The winners are copied into a new list, so later pushes don't alter the list in the
        // reply, which the popup also receives.
        return new ClawActivityInfo(machine.StartAt, machine.EndAt, machine.ActivityId, [.. machine.EntityAwardList])
        {
            ONESELF_AWARD_INFO = machine.OneselfAwardInfo,
        };
    }
}
