using System.Runtime.CompilerServices;

namespace Vantry.Tests.Game;

/// <summary>What a player saw when somebody last looked at it and found it right, page by page, in a file beside this one.</summary>
internal sealed class Album(string name)
{
    private const string c_Title = ": ";

    private readonly string m_File = Path.Combine(Folder(), name + ".txt");
    private readonly List<string> m_Pages = [];
    private Dictionary<string, string>? m_Known;

    /// <summary>Pages that look another way each time.</summary>
    public string[] Varied { get; init; } = [];

    private Dictionary<string, string> Known => m_Known ??= File.Exists(m_File) ? File.ReadAllLines(m_File).ToDictionary(TitleOf) : [];

    public void Add(string title, string seen)
    {
        if (!Varied.Contains(title))
        {
            m_Pages.Add(PageOf(title, seen));
        }
    }

    public bool Has(string title, string seen) => Varied.Contains(title) || IsKnown(PageOf(title, seen));

    /// <summary>Tells what is seen otherwise now. Whoever meant it so takes over the new file.</summary>
    public void AssertSame()
    {
        string now = Path.Combine(AppContext.BaseDirectory, name + ".txt");
        Directory.CreateDirectory(Path.GetDirectoryName(now)!);
        File.WriteAllLines(now, m_Pages);
        string[] changes = [.. m_Pages.Where(page => !IsKnown(page)).Select(page => Compare(Known.GetValueOrDefault(TitleOf(page), ""), page)),
            .. Known.Keys.Except(m_Pages.Select(TitleOf)).Select(static title => $"{title} is gone")];
        Assert.True(changes.Length == 0, $"{string.Join('\n', changes)}\nIf all of this is meant to be so: cp {now} {m_File}");
    }

    // What sways may pass what stands beside it.
    private bool IsKnown(string page) => Known.GetValueOrDefault(TitleOf(page)) is { } known && PartsOf(known).Order().SequenceEqual(PartsOf(page).Order());

    private static string[] PartsOf(string page) => page == "" ? [] : page[(TitleOf(page).Length + c_Title.Length)..].Split(Seen.Gap);

    private static string PageOf(string title, string seen) => (title + c_Title + seen).ReplaceLineEndings(" ");

    private static string TitleOf(string page) => page[..page.IndexOf(c_Title, StringComparison.Ordinal)];

    private static string Compare(string known, string page)
    {
        string[] before = PartsOf(known), after = PartsOf(page);
        return $"{TitleOf(page)} shows \"{string.Join(Seen.Gap, after.Except(before))}\" in place of \"{string.Join(Seen.Gap, before.Except(after))}\"";
    }

    private static string Folder([CallerFilePath] string file = "") => Path.GetDirectoryName(file)!;
}
