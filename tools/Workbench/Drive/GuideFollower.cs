using System.Numerics;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

/// <summary>Follows stories and guides, and does nothing else.</summary>
public sealed class GuideFollower(Hand hand)
{
    private const int c_Drag = 1;
    private const int c_DoubleTap = 2;
    private const int c_FogSign = 4;
    private const int c_ElfToWork = 5;

    /// <summary>The guides that were shown, in their order.</summary>
    public List<GuideID> Followed { get; } = [];

    /// <summary>Does what the guide shows at present. Returns false if there is nothing.</summary>
    public bool Follow()
    {
        // A form may have opened over the story. It goes on when that one is closed.
        bool isCovered =
            GameEntry.UI.GetUIGroup(UIGroupId.Default).CurrentUIForm is { Name: not "PlotStoryForm" }
            && GameEntry.UI.HasUIForm(UIFormId.PlotStoryForm);
        if (!isCovered && Hand.Find("PlotStoryForm") != null)
        {
            hand.TapAt(
                Hand.Find("m_SelectedPlot")?.Children.OfType<TextButton>().FirstOrDefault(static option => option.IsEnabled) is { } option
                    ? Hand.ScreenPointOf(option)
                    : new Vector2(Screen.Width / 2f, Screen.Height / 2f)
            );
            return true;
        }

        var guides = GuideManager.Instance;
        if (!guides.IsGuideRunning || guides.CurrentGuideStep is not { } step || Hand.Find("m_Mask") == null)
        {
            return guides.IsGuideRunning && !isCovered;
        }

        if (Followed.LastOrDefault() != guides.currentGuideId)
        {
            Followed.Add(guides.currentGuideId);
        }

        if (step.isScreenMask)
        {
            if (guides.m_StartFinger)
            {
                DoMapStep(step);
            }
        }
        else if (Hand.Find("m_Finger") is { } finger)
        {
            // The tip of the finger moves a little above its target.
            hand.TapAt(Screen.FromUI(finger.ToWorld(new Vector2(0, finger.LocalScale.Y * -8))));
        }
        else if (!step.Forced)
        {
            hand.TapAt(new Vector2(Screen.Width / 2f, Screen.Height * 0.5f));
        }

        return true;
    }

    private void DoMapStep(GuideStepConfig step)
    {
        Vector2 from = ScreenPointOf(step.ScreenFingerStartPos, default);
        Vector2 to = ScreenPointOf(step.ScreenFingerEndPos, default);
        switch (step.ScreenFingerType)
        {
            case c_Drag:
                hand.Drag(from, to);
                break;
            case c_ElfToWork:
                // The finger points at the elf's feet.
                hand.Drag(ScreenPointOf(step.ScreenFingerStartPos, Vector2.UnitY / 2), to);
                break;
            case c_DoubleTap:
                hand.TapAt(to);
                hand.TapAt(to);
                break;
            case c_FogSign:
                hand.TapAt(ScreenPointOf(step.ScreenFingerEndPos, step.ScreenFingerOffsetPos));
                break;
        }
    }

    private static Vector2 ScreenPointOf(GuideCell cell, Vector2 offset) =>
        Camera.Main.WorldToScreen(GameUtility.GetTileV2PosByCoord(cell.X, cell.Y) + offset);
}
