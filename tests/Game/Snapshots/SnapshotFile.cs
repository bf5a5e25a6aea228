using System.Runtime.CompilerServices;

namespace Vantry.Tests.Game;

/// <summary>What a player saw when somebody last looked at it and found it right, page by page, one thing a line, in a file beside this one.</summary>
internal sealed class SnapshotFile(string name)
{
    private const string c_Indent = "    ";

    private readonly string m_File = Path.Combine(Folder(), name + ".txt");
    private readonly Dictionary<string, string[]> m_Pages = [];
    private Dictionary<string, string[]>? m_Known;

    /// <summary>Pages that look another way each time.</summary>
    public string[] Varied { get; init; } = [];

    private Dictionary<string, string[]> Known => m_Known ??= Read(m_File);

    public void Add(string title, string seen)
    {
        if (!Varied.Contains(title))
        {
            m_Pages.Add(title, LinesOf(seen));
        }
    }

    public bool Has(string title, string seen) => Varied.Contains(title) || IsKnown(title, LinesOf(seen));

    /// <summary>Tells what is seen otherwise now. Whoever meant it so takes over the new file.</summary>
    public void AssertSame()
    {
        string now = Path.Combine(AppContext.BaseDirectory, name + ".txt");
        Directory.CreateDirectory(Path.GetDirectoryName(now)!);
        File.WriteAllLines(
            now,
            m_Pages.SelectMany(page => InKnownOrder(page.Key, page.Value).Select(static line => c_Indent + line).Prepend(page.Key))
        );
        string[] changes =
        [
            .. m_Pages
                .Where(page => !IsKnown(page.Key, page.Value))
                .Select(page => Compare(page.Key, Known.GetValueOrDefault(page.Key, []), page.Value)),
            .. Known.Keys.Except(m_Pages.Keys).Select(static title => $"{title} is gone"),
        ];
        Assert.True(changes.Length == 0, $"{string.Join('\n', changes)}\nIf all of this is meant to be so: cp {now} {m_File}");
    }

    // What sways may pass what stands beside it.
    private bool IsKnown(string title, string[] page) =>
        Known.GetValueOrDefault(title) is { } known && known.Order().SequenceEqual(page.Order());

    // So that a difference shows only what is new.
    private List<string> InKnownOrder(string title, string[] page)
    {
        List<string> added = [.. page];
        List<string> lines = [.. Known.GetValueOrDefault(title, []).Where(added.Remove)];
        added.ForEach(line => lines.Insert(Math.Min(Array.LastIndexOf(page, line), lines.Count), line));
        return lines;
    }

    private static string[] LinesOf(string seen) =>
        [.. seen.ReplaceLineEndings(" ").Split(FormText.Gap).Select(static part => part.Trim()).Where(static part => part != "")];

    private static Dictionary<string, string[]> Read(string file)
    {
        Dictionary<string, List<string>> pages = [];
        List<string> page = [];
        foreach (string line in File.Exists(file) ? File.ReadAllLines(file) : [])
        {
            if (line.StartsWith(c_Indent))
            {
                page.Add(line[c_Indent.Length..]);
            }
            else
            {
                pages.Add(line, page = []);
            }
        }

        return pages.ToDictionary(static each => each.Key, static each => each.Value.ToArray());
    }

    private static string Compare(string title, string[] before, string[] after) =>
        $"{title} shows \"{string.Join(FormText.Gap, FormText.FindAdded(before, after))}\" in place of \"{string.Join(FormText.Gap, FormText.FindAdded(after, before))}\"";

    private static string Folder([CallerFilePath] string file = "") => Path.GetDirectoryName(file)!;
}
