namespace Vantry.Game;

/// <summary>Leads new players by the hand.</summary>
public sealed class GuideManager : SingLeton<GuideManager>
{
    public const string ClosedKey = "closeGuide";

    private bool m_CloseGuide = DataFolder.Prefs.GetInt(ClosedKey) == 1;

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

    public bool IsGuideRunning => false;
    public GuideID currentGuideId => GuideID.None;

    /// <summary>The frame of the map, which guides show and hide.</summary>
    public MainForm? m_MainForm { get; set; }

    /// <summary>Begins a guide, unless another one than the ignored is in the way.</summary>
    public void CheckGuide(GuideID guide, GuideID ignored = GuideID.None)
    {
    }

    /// <summary>Ends the running guide.</summary>
    /// <param name="needNext">Lets the next pop-up come.</param>
    /// <param name="doNotDone">It may come again.</param>
    public void CutDone(bool needNext, bool doNotDone)
    {
    }

    /// <summary>A new player has seen what there was to get.</summary>
    public void CheckNewUserGuide_CloseRewardInfoForm()
    {
    }

    /// <summary>Begins what a new player is shown first, or lets the frame of the map come in.</summary>
    public void CheckNewUserGuide_FirstOpenMainForm(MainForm mainForm, Action done) => done();

    /// <summary>Merges of three in a row, and how often the player was told of five.</summary>
    public int mergeTimes { get; set; }
    public int mergeTipTimes { get; set; }

    /// <summary>A guide darkens the map, which then stays where it is.</summary>
    public bool IsScreenGuideEnable => false;

    /// <summary>A guide points at something on the map, and nothing else may be touched.</summary>
    public bool IsScreenGuideFingerEnable => false;

    /// <summary>Whether the guide's finger points at one of these tiles; without a guide everything may be touched.</summary>
    public bool CheckGuideSelectEnd(MetaTile? metaTile) => true;

    /// <summary>Whether the guide's finger points at the sign of an area in fog.</summary>
    public bool CheckGuideSelectFogUnlockEnd() => true;

    public bool CheckGuideSelectEnd((int X, int Y) coord) => true;

    /// <summary>Whether a press on this tile counts while the finger shows.</summary>
    public bool CheckGuideInputSelect(int x, int y) => true;

    /// <summary>The same for a thing that has a place of its own.</summary>
    public bool CheckGuideSelectEntityInteractive(EntityInteractive interactive) => true;

    /// <summary>The finger points at this elf.</summary>
    public bool GuideElfCheckSelected(ElfEntity elf) => false;

    public void GuideHideFinger()
    {
    }

    /// <summary>The player tapped or dragged to where the finger points.</summary>
    public void FingerCheckGuideNext(int fingerType, (int X, int Y) coord)
    {
    }

    /// <summary>The player is busy: whoever rests for a while may be shown what to do next.</summary>
    public void RestInterval()
    {
    }

    public void Update()
    {
    }

    /// <summary>The player did what the finger showed.</summary>
    public void FingerCheckGuideSuccess()
    {
    }

    /// <summary>False while a guide holds the elves' own work back.</summary>
    public bool ElfGuideCheck() => true;

    public void ShowGuide(GuideID guideID)
    {
    }

    /// <summary>The guide that would begin now, or none.</summary>
    public GuideID JustCheckGuide(GuideID guideID) => GuideID.None;

    /// <summary>Hands over the guides that wait for a quiet moment.</summary>
    public IReadOnlyList<GuideID> ResetWaitGuide() => [];

    /// <summary>Looks for guides that belong to the map that is up.</summary>
    public void CheckWaitChangeMap()
    {
    }
}
