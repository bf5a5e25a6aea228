namespace Vantry.Game;

/// <summary>A booth on the fair.</summary>
/// <param name="ChildActivityId">Tells booths of one activity apart; 0 where it has but one.</param>
/// <param name="RedDotPath">Marks that count together.</param>
public sealed record ActivityContainerFormItemModel(
    GameFunctionType ActivityType, int ChildActivityId, string ActivityName, string ImagePath, string[] RedDotPath)
{
    public ActivityBase? Activity => ActivityMgr.Instance.GetActivity(ActivityType);
    public bool HasRedDot => RedDotPath.Any(static path => GameEntry.RedDot.GetValue(path) > 0);

    public bool HasPage => Activity?.NeedActivityContainerFormItemClickAction(ChildActivityId) != true;

    /// <summary>Comes and goes, in place of being there always.</summary>
    public bool IsTimeLimited => Activity?.DRActivity?.ActivityType == 2;

    /// <summary>How long it still goes on; nothing for what stays, or hasn't begun.</summary>
    public string TimeTxt
    {
        get
        {
            int end = Activity?.GetActivityInfoEndTime(ChildActivityId) ?? 0, now = (int)TimeUtility.GetClientEpochTimestamp();
            return Activity?.GetActivityInfoStartTime(ChildActivityId) <= now && now < end ? TimeUtility.FormatNowLeftTime_DayCh(end) : "";
        }
    }

    public bool Is(GameFunctionType type, int childActivityId) => ActivityType == type && (childActivityId == 0 || ChildActivityId == childActivityId);
}

/// <summary>Where the fair opens. Without it one looks around first.</summary>
public sealed record ActivityBaseViewParam(GameFunctionType ActivityType, int ChildActivityId = 0);
