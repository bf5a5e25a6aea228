namespace Vantry.Game;

/// <summary>Guides for new players. This part says what the running guide allows.</summary>
public abstract partial class Guides : IManager
{
    /// <summary>The setting that is 1 if guides are switched off.</summary>
    public const string ClosedKey = "closeGuide";

    private bool m_CloseGuide = DataFolder.Preferences.GetInt(ClosedKey) == 1;

    /// <summary>Returns the only instance. The guide feature sets this.</summary>
    public static Func<Guides> GetInstance { private get; set; } = null!;

    public static Guides Instance => GetInstance();

    /// <summary>Whether all guides are switched off on this device.</summary>
    public bool closeGuide
    {
        get => m_CloseGuide;
        set
        {
            m_CloseGuide = value;
            DataFolder.Preferences.Set(ClosedKey, value ? 1 : 0);
        }
    }

    public bool IsGuideRunning { get; protected set; }
    public GuideID currentGuideId { get; protected set; }

    /// <summary>The present step of the running guide; null if there is none.</summary>
    public GuideStepConfig? CurrentGuideStep { get; protected set; }

    /// <summary>Whether the guide's finger is shown on the map.</summary>
    public bool m_StartFinger { get; set; }

    /// <summary>How often the player has merged three items in a row, and has been told of merges of five.</summary>
    public int mergeTimes { get; set; }
    public int mergeTipTimes { get; set; }

    protected Scope Scope { get; } = new(nameof(Guides));
    protected bool m_FinishGuideElfAutoCollect { get; set; }
    protected bool m_HasOpened { get; set; }

    /// <summary>Whether a guide darkens the map. The map can't be moved then.</summary>
    public bool IsScreenGuideEnable => CurrentGuideStep is { isScreenMask: true };

    /// <summary>Whether a guide points at something on the map, and nothing else can be touched.</summary>
    public bool IsScreenGuideFingerEnable =>
        CurrentGuideStep is { isScreenMask: true, isScreenFinger: true } && currentGuideId != GuideID.Trigger_MainTask;

    /// <summary>Whether the guide waits for a drag. A tap could use up what it needs.</summary>
    public bool IsDragAwaited => IsScreenGuideFingerEnable && CurrentGuideStep!.ScreenFingerType == GuideFinger.Drag;

    /// <summary>Whether the player has to follow the guide's finger to a function.</summary>
    public bool HasMoudleGuide => IsGuideRunning && CurrentGuideStep is { FingerForced: true };

    public abstract void Init();

    public void Dispose()
    {
        Scope.End();
        GC.SuppressFinalize(this);
    }

    /// <summary>Whether elves may look for work themselves. Not before the first guide has begun, because it needs all items in their places.</summary>
    public bool ElfGuideCheck() =>
        !(IsGuideRunning && m_FinishGuideElfAutoCollect)
        && (m_HasOpened || closeGuide || UserDataManager.Instance.GetLevel() > 1)
        && !(IsScreenGuideFingerEnable && CurrentGuideStep!.ElfAutoCollectLimit);

    /// <summary>Whether the guide's finger points at the sign of a fog area.</summary>
    public bool CheckGuideSelectFogUnlockEnd() => m_StartFinger && CurrentGuideStep?.ScreenFingerType == GuideFinger.FogSign;

    /// <summary>Whether the guide's finger starts or ends on this tile. True for all tiles if there is no finger.</summary>
    public bool CheckGuideSelectEnd((int X, int Y) coord) =>
        !IsScreenGuideFingerEnable
        || m_StartFinger && (IsAt(CurrentGuideStep!.ScreenFingerStartPos, coord) || IsAt(CurrentGuideStep.ScreenFingerEndPos, coord));

    /// <summary>Whether the guide's finger ends on this tile.</summary>
    public bool IsGoal((int X, int Y) coord) => m_StartFinger && IsAt(CurrentGuideStep!.ScreenFingerEndPos, coord);

    /// <summary>Whether the player can press this tile. True for all tiles if there is no finger.</summary>
    public bool CheckGuideInputSelect(int x, int y) =>
        !IsScreenGuideFingerEnable
        || m_StartFinger
            && CurrentGuideStep is { ScreenFingerStartPos: var from, ScreenFingerStartPosSize: var size }
            && x >= from.X
            && x < from.X + size.X
            && y >= from.Y
            && y < from.Y + size.Y;

    /// <summary>Goes on with the guide if the player has tapped the right tile, or has dragged something there.</summary>
    public void FingerCheckGuideNext(int fingerType, (int X, int Y) coord)
    {
        if (m_StartFinger && CurrentGuideStep is { } step && step.ScreenFingerType == fingerType && IsAt(step.ScreenFingerEndPos, coord))
        {
            FingerCheckGuideSuccess();
        }
    }

    // The guide feature implements these.

    /// <summary>Starts a guide, or the next one in its chain that isn't finished. A running guide prevents that, unless it is the ignored one.</summary>
    public abstract GuideID CheckGuide(GuideID guide, GuideID ignored = GuideID.None);

    /// <summary>Called when a new player has closed the form with rewards.</summary>
    public abstract void CheckNewUserGuide_CloseRewardInfoForm();

    /// <summary>Leads to an entrance on the current map whose guide waits. Called whenever pop-ups are allowed again.</summary>
    public abstract void CheckWaitChangeMap();

    /// <summary>Returns the guides that waited for a button, as soon as it is there, and forgets them.</summary>
    public abstract IReadOnlyList<GuideID> ResetWaitGuide();

    /// <summary>Called in each frame without a guide, to show an idle player what to do next.</summary>
    public abstract void Update();

    /// <summary>Called when the player has done what the finger shows.</summary>
    public abstract void FingerCheckGuideSuccess();

    /// <summary>Shows again what to do, for a player who has tried something else.</summary>
    public abstract void GuideRepeat();

    /// <summary>Hides the finger while the player follows it.</summary>
    public abstract void GuideHideFinger();

    protected static bool IsAt(GuideCell cell, (int X, int Y) coord) => (cell.X, cell.Y) == coord;
}
