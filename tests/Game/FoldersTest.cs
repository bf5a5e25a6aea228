using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;

namespace Vantry.Tests.Game;

/// <summary>References in the client go one way: Shell, Features, Island, Base; and of another feature only what lies directly in its folder counts.</summary>
public partial class FoldersTest
{
    private static readonly string[] s_Order = ["Base", "Island", "Features", "Shell"];

    [Fact]
    public void References_go_one_way()
    {
        string root = Path.GetFullPath(Path.Combine(Folder(), "../../src/Game"));
        var sources = Directory
            .EnumerateFiles(root, "*.cs", SearchOption.AllDirectories)
            .Select(file =>
                (Path: Path.GetRelativePath(root, file).Replace('\\', '/'), Text: Comments().Replace(File.ReadAllText(file), ""))
            )
            .Where(static source =>
                !source.Path.StartsWith("obj/", StringComparison.Ordinal) && !source.Path.StartsWith("bin/", StringComparison.Ordinal)
            )
            .ToArray();
        Assert.All(sources, static source => Assert.Contains(source.Path.Split('/')[0], s_Order));
        var types = sources
            .SelectMany(static source => Declarations().Matches(source.Text).Select(match => (Name: match.Groups[1].Value, source.Path)))
            // A service of GameEntry has this name, too.
            .Where(static each => each.Name != "Entity")
            .ToLookup(static each => each.Name, static each => each.Path);
        // A type in several files belongs to the lowest, and there to the one nearest to everybody.
        var homes = types.ToDictionary(
            static type => type.Key,
            static type => type.MinBy(static path => (LevelOf(path), path.Count('/')))!
        );
        var wrong = sources
            .SelectMany(source =>
                Names()
                    .Matches(source.Text)
                    .Select(static match => match.Value)
                    .Distinct()
                    .Where(name => homes.TryGetValue(name, out string? home) && !MayName(source.Path, home))
                    .Select(name => $"{source.Path}: {name}")
            )
            .ToList();
        // So does each of its members, as far as no other type has one of that name.
        var members = sources
            .SelectMany(static source => Members().Matches(source.Text).Select(match => (Name: match.Groups[1].Value, source.Path)))
            .ToLookup(static each => each.Name, static each => each.Path);
        var words = sources.ToDictionary(
            static source => source.Path,
            static source => Words().Matches(source.Text).Select(static match => match.Value).ToHashSet()
        );
        foreach (
            string[] parts in types
                .Select(static type => type.ToArray())
                .Where(static parts => parts.Select(LevelOf).Distinct().Count() > 1)
        )
        {
            wrong.AddRange(
                from member in members
                where member.All(parts.Contains)
                from source in words
                where
                    LevelOf(source.Key) < member.Min(LevelOf)
                    && (source.Value.Contains("." + member.Key) || parts.Contains(source.Key) && source.Value.Contains(member.Key))
                select $"{source.Key}: {member.Key}"
            );
        }

        Assert.True(wrong.Count == 0, "These look up, or into another feature: " + string.Join("; ", wrong));
    }

    private static int LevelOf(string path) => Array.IndexOf(s_Order, path.Split('/')[0]);

    private static bool MayName(string asker, string home)
    {
        string[] from = asker.Split('/');
        string[] to = home.Split('/');
        bool isInside = to.Length > 3 && to[0] == "Features" && (from[0] != "Features" || from[1] != to[1]);
        return LevelOf(asker) >= LevelOf(home) && !isInside;
    }

    private static string Folder([CallerFilePath] string file = "") => Path.GetDirectoryName(file)!;

    [GeneratedRegex(@"^\s*//.*$|/// .*$", RegexOptions.Multiline)]
    private static partial Regex Comments();

    [GeneratedRegex(
        @"^(?:public |internal |abstract |sealed |static |partial |readonly )*(?:class|interface|enum|record(?: struct)?|struct|delegate [\w<>?]+) (\w+)",
        RegexOptions.Multiline
    )]
    private static partial Regex Declarations();

    // Beside a slash stands the name of a picture or a text.
    [GeneratedRegex(@"(?<![./\w])[A-Z]\w+\b(?!/)")]
    private static partial Regex Names();

    [GeneratedRegex(
        @"^    (?:(?:public|internal|protected|private|static|override|virtual|abstract|sealed|new|async|readonly|const|required|event|partial) )+[\w<>?,.\[\]() ]+? (\w+)(?=\s*(?:<\w+>)?(?:[({;=]|$))",
        RegexOptions.Multiline
    )]
    private static partial Regex Members();

    [GeneratedRegex(@"\.?\b\w+")]
    private static partial Regex Words();
}
