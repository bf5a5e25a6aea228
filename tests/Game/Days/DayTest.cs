using Vantry.Config;
using Vantry.Game;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>A part of a day, tap by tap: what the player sees where something is done, what it changes in the frame around the island, and which marks it lights or puts out.</summary>
public abstract class DayTest : PlayTest
{
    private readonly DaySnapshot m_Diary;
    private string[] m_Before = [];

    protected DayTest() => m_Diary = new DaySnapshot(GetType().Name[..^"Test".Length], () => Hand);

    protected void AssertSameDay()
    {
        m_Diary.AssertSame();
        Assert.Empty(Errors);
    }

    // Goes there, and taps one after the other.
    protected void OpenAndTap(string title, string way, params string[] buttons)
    {
        if (Hand.Find(way) == null)
        {
            Hand.Tap("BtnSidebar");
        }

        Hand.Tap(way);
        Hand.WaitFor(way, static () => !GameEntry.UI.IsIdle(UIGroupId.Default) || !GameEntry.UI.IsIdle(UIGroupId.Dialog));
        Hand.Wait(1);
        foreach (string button in buttons)
        {
            Hand.Tap(button);
            Hand.Wait(1);
            WaitForAnswers();
            GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        }

        // It may have led to another.
        m_Diary.RecordForm(
            title,
            Enum.Parse<UIFormId>(
                (GameEntry.UI.GetUIGroup(UIGroupId.Dialog).CurrentUIForm ?? GameEntry.UI.GetUIGroup(UIGroupId.Default).CurrentUIForm!).Name
            )
        );
        RecordMapChanges(title);
    }

    protected void RecordMapChanges(string title)
    {
        WaitForAnswers();
        Hand.CloseForms();
        Hand.WaitFor(
            "the frame",
            static () =>
                GameEntry.UIPopupMgr.CanPopup
                && Hand.Find("m_ClickMask") == null
                && Hand.Find("Toast") == null
                && Hand.Find("m_InfoBarPanelTrans") == null
        );
        Hand.Wait(1);
        // Neighbours say and write things whenever they like.
        string? said = (Hand.Find("ChatPreviewInfoText") as Text)?.Value;
        string[] now =
        [
            .. FormText.Of(Hand.Find(nameof(MergeMainForm))).Split(FormText.Gap).Where(word => word != said),
            .. LitBelow(GameEntry.RedDot.Root),
        ];
        m_Diary.RecordText(
            title,
            string.Join(
                FormText.Gap,
                FormText
                    .FindAdded(now, m_Before)
                    .Select(static word => "- " + word)
                    .Concat(FormText.FindAdded(m_Before, now).Select(static word => "+ " + word))
            )
        );
        m_Before = now;
    }

    private static IEnumerable<string> LitBelow(RedDotNode node) =>
        node.Name is "Friends" or "WorldChat" ? []
        : node.ChildCount == 0
            ? node.Value > 0 ? [node.Parent?.Name == "Mail" ? "a letter" : node.FullName]
                : []
        : node.GetAllChild().SelectMany(LitBelow);
}
