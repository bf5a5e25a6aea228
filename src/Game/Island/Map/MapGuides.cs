namespace Vantry.Game;

/// <summary>What guides show on the map, and what they allow there.</summary>
public abstract class MapGuides : Guides
{
    private readonly ObstructionFader m_ObstructionFader = new();
    private ElfEntity? m_GuideElf;

    public static new MapGuides Instance => (MapGuides)Guides.Instance;

    public bool IsGuideElfAtWork => m_GuideElf is { Available: true, IsElfWorkState: true };

    protected override void OnProgressKnown() => GameEntry.InputManager.GuideUpdatesAction = true;

    public void EndStep()
    {
        if (CurrentGuideStep is not { } step)
        {
            return;
        }

        m_GuideElf?.HideGuideMask();
        CurrentGuideStep = null;
        m_StartFinger = false;
        m_GuideElf = null;
        m_FinishGuideElfAutoCollect = step.isFinishGuideElfAutoCollect;
        m_ObstructionFader.ShowAll();
        foreach (var cell in step.ScreenMaskListPos)
        {
            TileMgr.Instance.GetTile(cell.X, cell.Y)?.HideGuideBoardMask();
        }

        GameEntry.CameraManager.ProhibitZooming = false;
    }

    /// <summary>Fades out elves and the player's figure where they cover what the step shows on the map.</summary>
    public void ClearView(GuideStepConfig step)
    {
        if (m_StartFinger && m_GuideElf is not { Available: true })
        {
            // The step needs an elf, and none was on the map, or it has gone home since.
            StartFinger();
        }

        m_ObstructionFader.Fade(
            [
                .. step
                    .ScreenMaskListPos.Append(step.ScreenFingerStartPos)
                    .Append(step.ScreenFingerEndPos)
                    .Select(static cell => GameUtility.GetTileV2PosByCoord(cell.X, cell.Y)),
            ],
            m_GuideElf
        );
    }

    /// <summary>Shows the map as usual while the guide waits.</summary>
    public void ResetView()
    {
        m_ObstructionFader.ShowAll();
        m_GuideElf?.HideGuideMask();
    }

    /// <summary>Shows the finger, and selects the elf that it points at.</summary>
    public void StartFinger()
    {
        m_StartFinger = true;
        if (CurrentGuideStep is not { ScreenFingerType: GuideFinger.ElfToWork, ScreenFingerStartPos: var start } step)
        {
            return;
        }

        ElfMgr.Instance.NotifyGuideElfEnable(() =>
        {
            if (CurrentGuideStep == step)
            {
                m_GuideElf = ElfMgr.Instance.SetGuideElf(GameUtility.GetTileV3PosByCoord(start.X, start.Y, needPrecise: true));
            }
        });
    }

    /// <summary>If the player takes another elf than the finger points at, the guide continues with that one.</summary>
    internal void SwitchGuideElf(ElfEntity elf)
    {
        if (
            m_StartFinger
            && CurrentGuideStep is { ScreenFingerType: GuideFinger.ElfToWork }
            && m_GuideElf is { } other
            && other != elf
            && !other.IsElfWorkState
        )
        {
            other.HideGuideMask();
            other.ToIdle(-1);
            elf.GuidePos = other.GuidePos;
            elf.TryShowGuideMask();
            m_GuideElf = elf;
        }
    }

    /// <summary>Whether a step begins with an elf that stands on this tile.</summary>
    public static bool BeginsWithElf(GuideStepConfig step, GuideCell cell) =>
        step.ScreenFingerType == GuideFinger.ElfToWork && IsAt(step.ScreenFingerStartPos, (cell.X, cell.Y));

    /// <summary>Whether the finger points at this elf.</summary>
    public bool GuideElfCheckSelected(ElfEntity elf) => m_StartFinger && m_GuideElf == elf;

    /// <summary>Whether the guide allows these tiles as a target. Without a guide all tiles are allowed.</summary>
    public bool CheckGuideSelectEnd(MetaTile? metaTile) =>
        !IsScreenGuideFingerEnable || !m_StartFinger || metaTile?.Tiles.Any(tile => CheckGuideSelectEnd((tile.X, tile.Y))) == true;

    /// <summary>The tile onto which the guide's finger drags something; null if it shows no drag.</summary>
    public (int X, int Y)? DragGoal =>
        IsDragAwaited && m_StartFinger && CurrentGuideStep is { ScreenFingerEndPos: var goal } ? (goal.X, goal.Y) : null;

    /// <summary>Whether the guide allows this item or elf as a target.</summary>
    public bool CheckGuideSelectEntityInteractive(EntityInteractive interactive) =>
        CurrentGuideStep?.ScreenFingerType switch
        {
            GuideFinger.ElfToWork => interactive is ElfEntityInteractive,
            GuideFinger.FogSign => interactive is UIButtonEntityInteractive,
            _ => false,
        };

    /// <summary>Whether the player can still do what the finger shows.</summary>
    public static bool CanFinish(GuideStepConfig step) =>
        MapMgr.Instance is { IsInGardenMap: true, isFriendMap: false }
        && step.ScreenFingerType switch
        {
            GuideFinger.Drag => ThingAt(step.ScreenFingerStartPos) != 0,
            GuideFinger.FogSign => FogAt(step.ScreenFingerEndPos) != 0,
            _ => ThingAt(step.ScreenFingerEndPos) != 0,
        };

    protected static int ThingAt(GuideCell cell) => TileMgr.Instance.GetTile(cell.X, cell.Y)?.Occupant?.Info.ItemDef.ID ?? 0;

    protected static int FogAt(GuideCell cell) =>
        MapMgr.Instance.MapData?.Get(cell.X, cell.Y) is { } place && FogMgr.Instance.HasFogArea(place.FogAreaId) ? place.FogAreaId : 0;
}
