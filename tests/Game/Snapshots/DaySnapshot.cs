using User;
using Vantry.Config;
using Vantry.Engine;
using Vantry.Game;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>What a player sees step by step, as somebody found it right: words, numbers, dots, what is grey, and the order of lists. Each has a file in Days.</summary>
/// <param name="hand">After a new login there is another one.</param>
internal sealed class DaySnapshot(string name, Func<Hand> hand)
{
    private const float c_LookSeconds = 0.4f;
    private const int c_MaxLooks = 20;

    private readonly SnapshotFile m_Album = new("Days/" + name);

    /// <summary>Writes down a form as soon as it has come to rest.</summary>
    /// <param name="restless">Parts that change by themselves, and aren't looked at.</param>
    public void RecordForm(string when, UIFormId form, params string[] restless)
    {
        // What has happened on the server arrives before this answer.
        Roots.UI.Scope.Ask(
            new C_USER_HEARTBEAT { GameAt = (int)TimeUtility.GetClientEpochTimestamp() },
            static (S_USER_HEARTBEAT _) => { }
        );
        string seen = "";
        string before = " ";
        for (int i = 0; i < c_MaxLooks && (seen != before || Request.IsAnyPending); i++)
        {
            before = seen;
            hand().Wait(c_LookSeconds);
            seen = Read(hand().WaitForNode(form.ToString()), restless);
        }

        m_Album.Add($"{when}, {form}", seen);
    }

    public void RecordText(string when, string seen) => m_Album.Add(when, seen);

    public void AssertSame() => m_Album.AssertSame();

    private static string Read(UINode form, string[] restless)
    {
        List<ListView> lists = [];
        form.GetAllInChildren(lists);
        List<string> seen = [.. FormText.Of(form).Split(FormText.Gap), .. TicksIn(form)];
        foreach (string part in restless.Select(Hand.Find).SelectMany(static node => FormText.Of(node).Split(FormText.Gap)))
        {
            seen.Remove(part);
        }

        return string.Join(
            FormText.Gap,
            seen.Concat(
                lists
                    .Where(static list => list is { Active: true, Cells.Count: > 1 })
                    .Select(static list =>
                        string.Join(
                            " > ",
                            list.Cells.OrderBy(static cell => cell.Key)
                                .Select(static cell => Headline(cell.Value))
                                .Where(static word => word != "")
                        )
                    )
                    .Where(static order => order != "")
                    .Select(static order => "in order " + FormText.WithoutTimes(order))
            )
        );
    }

    private static string Headline(UINode cell)
    {
        List<Text> texts = [];
        cell.GetAllInChildren(texts);
        return string.Join(" ", TicksIn(cell).Prepend(texts.Find(static text => text.Active && text.Value.Any(char.IsLetter))?.Value ?? ""))
            .Trim();
    }

    // What is done, taken or worn.
    private static IEnumerable<string> TicksIn(UINode node)
    {
        List<Surface> surfaces = [];
        node.GetAllInChildren(surfaces);
        return surfaces.Where(static surface => surface is { Active: true, Kind: "Check", Variant: 1 }).Select(static _ => "✓");
    }
}
