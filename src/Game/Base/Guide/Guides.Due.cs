namespace Vantry.Game;

// Which guides the player still needs.
public partial class Guides
{
    protected float m_TimeElapsed { get; set; }

    /// <summary>The guide that <see cref="CheckGuide"/> would start now.</summary>
    public GuideID JustCheckGuide(GuideID guide, GuideID ignored = GuideID.None) =>
        closeGuide || ignored != GuideID.None && IsGuideRunning && currentGuideId != ignored ? GuideID.None : Resolve(guide);

    /// <summary>Whether the player has the level for a guide and hasn't finished it.</summary>
    public bool IsDue(GuideID guide) => !closeGuide && !IsGuidePlayed(guide) && IsLevelInRange(guide);

    public static GuideConfig? GetConfig(GuideID guide) => GameEntry.ConfigTable.Tables.DTGuide.GetOrDefault(guide);

    /// <summary>Called at each input. It restarts the time after which an idle player is shown what to do next.</summary>
    public void RestInterval()
    {
        m_TimeElapsed = 0;
        // Fired at once, because a quick tap may be over before the next frame.
        GameEntry.Event.FireNow(this, ScreenInputEventArgs.Create());
    }

    protected static bool IsLevelInRange(GuideID guide)
    {
        if (GetConfig(guide) is not { } config)
        {
            return false;
        }

        int level = UserDataManager.Instance.GetLevel();
        return level >= config.level && level < config.overLevel;
    }

    // A guide that points at a node of a form can start only while the form is open. Such guides are started by the form itself.
    private static bool IsFormOpen(GuideConfig config) =>
        config.steps is not [{ isFinger: true } first, ..]
        || !Enum.TryParse(first.ListenBtnTag.Split('/')[0], out UIFormId form)
        || GameEntry.UI.IsOpenOrLoading(form);

    private static bool IsFunctionUnlocked(GuideStepConfig step) =>
        step.FunctionType == 0 || FunctionUnlockMgr.Instance.IsUnlocked(step.FunctionType);

    // The first unfinished guide of a chain; none if its form isn't open, or if it needs a function that is locked.
    protected GuideID Resolve(GuideID guide)
    {
        HashSet<GuideID> visited = [];
        while (guide != GuideID.None && visited.Add(guide) && GetConfig(guide) is { } config)
        {
            if (!IsGuidePlayed(guide))
            {
                bool canStart = IsFormOpen(config) && config.steps.TrueForAll(IsFunctionUnlocked);
                return canStart ? guide : GuideID.None;
            }

            guide = config.NextID;
        }

        return GuideID.None;
    }
}
