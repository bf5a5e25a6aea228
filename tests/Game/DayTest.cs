using Vantry.Config;
using Vantry.Game;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>
/// A part of a day, tap by tap. A file in Seen tells what each tap changes in the form where it is done, and in the frame around the island, and which
/// marks it lights or puts out.
/// </summary>
public abstract class DayTest : PlayTest
{
    private readonly List<(string Title, string Changes)> m_Day = [];
    private string[] m_Before = [];

    protected void End(string name)
    {
        var album = new Album(name);
        m_Day.ForEach(each => album.Add(each.Title, each.Changes));
        album.AssertSame();
        Assert.Empty(Errors);
    }

    // Goes there, and taps one after the other. Whoever taps nothing reads all of it.
    protected void Do(string title, string way, params string[] buttons)
    {
        if (Hand.Find(way) == null)
        {
            Hand.Tap("BtnSidebar");
        }
        Hand.Tap(way);
        Hand.WaitFor(way, static () => GameEntry.UI.GetUIGroup(UIGroupId.Default).CurrentUIForm != null);
        Hand.Wait(1);
        string form = Form();
        string[] before = buttons.Length == 0 ? [] : Words(form);
        foreach (string button in buttons)
        {
            Hand.Tap(button);
            Hand.Wait(1);
            WaitForAnswers();
            GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        }
        Hand.Wait(1);
        // It may have led to another.
        m_Day.Add(($"{Form()}, {title}", Changes(form == Form() ? before : [], Words(Form()))));
        Look(title);
    }

    protected void Look(string title)
    {
        WaitForAnswers();
        Hand.CloseForms();
        Hand.WaitFor("the frame", static () => GameEntry.UIPopupMgr.CanPopup && Hand.Find("m_ClickMask") == null && Hand.Find("Toast") == null && Hand.Find("m_InfoBarPanelTrans") == null);
        Hand.Wait(1);
        string[] now = [.. Words(nameof(MergeMainForm)), .. LitBelow(GameEntry.RedDot.Root)];
        m_Day.Add((title, Changes(m_Before, now)));
        m_Before = now;
    }

    private static string Form() => (GameEntry.UI.GetUIGroup(UIGroupId.Dialog).CurrentUIForm ?? GameEntry.UI.GetUIGroup(UIGroupId.Default).CurrentUIForm)?.Name ?? "nothing";

    private static string[] Words(string form) => Seen.In(Hand.Find(form)).Split(Seen.Gap);

    private static string Changes(string[] before, string[] now) =>
        string.Join(Seen.Gap, Left(before, now).Select(static word => "- " + word).Concat(Left(now, before).Select(static word => "+ " + word)));

    // Each as often as it is left.
    private static List<string> Left(string[] words, string[] others)
    {
        List<string> left = [.. words];
        Array.ForEach(others, word => left.Remove(word));
        return left;
    }

    // Neighbours write whenever they like.
    private static IEnumerable<string> LitBelow(RedDotNode node) => node.Name is "Friends" or "WorldChat" ? [] : node.ChildCount == 0 ? node.Value > 0 ? [node.Parent?.Name == "Mail" ? "a letter" : node.FullName] : [] : node.GetAllChild().SelectMany(LitBelow);
}
