namespace Vantry.Game;

/// <summary>The data of a booth on the fair.</summary>
/// <param name="ChildActivityId">The event within the activity; 0 if the activity has only one booth.</param>
/// <param name="RedDotPath">The red dots that the booth shows together.</param>
public sealed record ActivityContainerFormItemModel(
    GameFunctionType ActivityType,
    int ChildActivityId,
    string ActivityName,
    string ImagePath,
    string[] RedDotPath
)
{
    public ActivityBase? Activity => ActivityMgr.Instance.GetActivity(ActivityType);

    public bool HasRedDot => RedDotPath.Any(static path => GameEntry.RedDot.GetValue(path) > 0);

    public bool HasPage => Activity?.NeedActivityContainerFormItemClickAction(ChildActivityId) != true;

    /// <summary>Whether the activity is open only for a while.</summary>
    public bool IsTimeLimited => Activity?.DRActivity?.ActivityType == 2;

    /// <summary>The remaining time, or that it is over; "" for permanent activities and those that haven't begun.</summary>
    public string TimeTxt
    {
        get
        {
            if (Activity?.IsOver(ChildActivityId) == true)
            {
                return Texts.Get("UI/Fair/Over");
            }

            int end = Activity?.GetActivityInfoEndTime(ChildActivityId) ?? 0;
            int now = (int)TimeUtility.GetClientEpochTimestamp();
            return Activity?.GetActivityInfoStartTime(ChildActivityId) <= now && now < end ? TimeUtility.FormatNowLeftTime_DayCh(end) : "";
        }
    }

    public bool Matches(GameFunctionType type, int childActivityId) =>
        ActivityType == type && (childActivityId == 0 || ChildActivityId == childActivityId);
}

/// <summary>The page with which the fair opens. Without this parameter, all booths are shown.</summary>
public sealed record ActivityBaseViewParam(GameFunctionType ActivityType, int ChildActivityId = 0);
