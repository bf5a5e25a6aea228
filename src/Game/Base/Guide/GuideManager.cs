namespace Vantry.Game;

/// <summary>Leads new players by the hand. Here is what a running guide allows; how guides begin and run stands with their forms.</summary>
public sealed partial class GuideManager : MonoSingLeton<GuideManager>
{
    /// <summary>Holds 1 where guides are switched off.</summary>
    public const string ClosedKey = "closeGuide";

    private const int c_FogSign = 4;

    private bool m_CloseGuide = DataFolder.Prefs.GetInt(ClosedKey) == 1, m_FinishGuideElfAutoCollect;

    /// <summary>All guides are switched off on this device.</summary>
    public bool closeGuide
    {
        get => m_CloseGuide;
        set
        {
            m_CloseGuide = value;
            DataFolder.Prefs.Set(ClosedKey, value ? 1 : 0);
        }
    }

    public bool IsGuideRunning { get; private set; }
    public GuideID currentGuideId { get; private set; }

    /// <summary>What the player is being shown right now.</summary>
    public GuideStepConfig? CurrentGuideStep { get; private set; }

    /// <summary>The finger shows the way on the map.</summary>
    public bool m_StartFinger { get; set; }

    /// <summary>Merges of three in a row, and how often the player was told of five.</summary>
    public int mergeTimes { get; set; }
    public int mergeTipTimes { get; set; }

    /// <summary>A guide darkens the map, which then stays where it is.</summary>
    public bool IsScreenGuideEnable => CurrentGuideStep is { isScreenMask: true };

    /// <summary>A guide points at something on the map, and nothing else may be touched.</summary>
    public bool IsScreenGuideFingerEnable => CurrentGuideStep is { isScreenMask: true, isScreenFinger: true } && currentGuideId != GuideID.Trigger_MainTask;

    /// <summary>A guide insists on a way into a function.</summary>
    public bool HasMoudleGuide => IsGuideRunning && CurrentGuideStep is { FingerForced: true };

    /// <summary>False while a guide holds the elves' own work back, or the opening does: the first guide needs the things as they lie.</summary>
    public bool ElfGuideCheck() => !m_FinishGuideElfAutoCollect && (m_HasOpened || closeGuide || UserDataManager.Instance.GetLevel() > 1) && !(IsScreenGuideFingerEnable && CurrentGuideStep!.ElfAutoCollectLimit);

    /// <summary>Whether the guide's finger points at the sign of an area in fog.</summary>
    public bool CheckGuideSelectFogUnlockEnd() => m_StartFinger && CurrentGuideStep?.ScreenFingerType == c_FogSign;

    /// <summary>Whether the finger begins or ends on this tile; without one everything may be touched.</summary>
    public bool CheckGuideSelectEnd((int X, int Y) coord) =>
        !IsScreenGuideFingerEnable || m_StartFinger && (IsAt(CurrentGuideStep!.ScreenFingerStartPos, coord) || IsAt(CurrentGuideStep.ScreenFingerEndPos, coord));

    /// <summary>Whether a press on this tile counts while the finger shows.</summary>
    public bool CheckGuideInputSelect(int x, int y) => !IsScreenGuideFingerEnable || m_StartFinger
        && CurrentGuideStep is { ScreenFingerStartPos: var from, ScreenFingerStartPosSize: var size }
        && x >= from.X && x < from.X + size.X && y >= from.Y && y < from.Y + size.Y;

    /// <summary>The player tapped or dragged to where the finger points.</summary>
    public void FingerCheckGuideNext(int fingerType, (int X, int Y) coord)
    {
        if (m_StartFinger && CurrentGuideStep is { } step && step.ScreenFingerType == fingerType && IsAt(step.ScreenFingerEndPos, coord))
        {
            FingerCheckGuideSuccess();
        }
    }

    private static bool IsAt(GuideCell cell, (int X, int Y) coord) => (cell.X, cell.Y) == coord;
}
