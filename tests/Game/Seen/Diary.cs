using User;
using Vantry.Config;
using Vantry.Engine;
using Vantry.Game;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>What a player sees step by step, as somebody found it right: words, numbers, dots, what is grey, and the order of lists. Each has a file in Days.</summary>
/// <param name="hand">After a new login there is another one.</param>
internal sealed class Diary(string name, Func<Hand> hand)
{
    private const float c_Look = 0.4f;
    private const int c_Looks = 20;

    private readonly Album m_Album = new("Days/" + name);

    /// <summary>Writes down a form as soon as it has come to rest.</summary>
    /// <param name="restless">Parts that change by themselves, and aren't looked at.</param>
    public void Look(string when, UIFormId form, params string[] restless)
    {
        // What has happened on the server arrives before this answer.
        Roots.UI.Scope.Ask(new C_USER_HEARTBEAT { GameAt = (int)TimeUtility.GetClientEpochTimestamp() }, static (S_USER_HEARTBEAT _) => { });
        string seen = "";
        string before = " ";
        for (int i = 0; i < c_Looks && (seen != before || Request.AreAsked); i++)
        {
            before = seen;
            hand().Wait(c_Look);
            seen = Read(hand().Get(form.ToString()), restless);
        }

        m_Album.Add($"{when}, {form}", seen);
    }

    public void Note(string when, string seen) => m_Album.Add(when, seen);

    public void AssertSame() => m_Album.AssertSame();

    private static string Read(UINode form, string[] restless)
    {
        List<ListView> lists = [];
        form.GetAllBelow(lists);
        List<string> seen = [.. Seen.In(form).Split(Seen.Gap), .. TicksIn(form)];
        foreach (string part in restless.Select(Hand.Find).SelectMany(static node => Seen.In(node).Split(Seen.Gap)))
        {
            seen.Remove(part);
        }

        return string.Join(Seen.Gap, seen.Concat(lists.Where(static list => list is { Active: true, Cells.Count: > 1 })
            .Select(static list => string.Join(" > ", list.Cells.OrderBy(static cell => cell.Key).Select(static cell => Headline(cell.Value)).Where(static word => word != "")))
            .Where(static order => order != "").Select(static order => "in order " + Seen.WithoutTimes(order))));
    }

    private static string Headline(UINode cell)
    {
        List<Text> texts = [];
        cell.GetAllBelow(texts);
        return string.Join(" ", TicksIn(cell).Prepend(texts.Find(static text => text.Active && text.Value.Any(char.IsLetter))?.Value ?? "")).Trim();
    }

    // What is done, taken or worn.
    private static IEnumerable<string> TicksIn(UINode node)
    {
        List<Surface> surfaces = [];
        node.GetAllBelow(surfaces);
        return surfaces.Where(static surface => surface is { Active: true, Kind: "Check", Variant: 1 }).Select(static _ => "✓");
    }
}
