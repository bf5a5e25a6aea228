using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;

namespace Vantry.Tests.Game;

/// <summary>References in the client go one way: Shell, Features, Island, Base; and of another feature only what lies directly in its folder counts.</summary>
public partial class FoldersTest
{
    private static readonly string[] s_Order = ["Base", "Island", "Features", "Shell"];

    // They still look the other way. This list only shrinks.
    private static readonly string[] s_LookingUp = File.ReadAllLines(Path.Combine(Folder(), "LookingUp.txt"));

    [Fact]
    public void References_go_one_way()
    {
        string root = Path.GetFullPath(Path.Combine(Folder(), "../../src/Game"));
        var sources = Directory.EnumerateFiles(root, "*.cs", SearchOption.AllDirectories)
            .Select(file => (Path: Path.GetRelativePath(root, file).Replace('\\', '/'), Text: Comments().Replace(File.ReadAllText(file), "")))
            .Where(static source => !source.Path.StartsWith("obj/", StringComparison.Ordinal) && !source.Path.StartsWith("bin/", StringComparison.Ordinal))
            .ToArray();
        Assert.All(sources, static source => Assert.Contains(source.Path.Split('/')[0], s_Order));
        // A type in several files belongs to the lowest, and there to the one nearest to everybody.
        var homes = sources.SelectMany(static source => Declarations().Matches(source.Text).Select(match => (Name: match.Groups[1].Value, source.Path)))
            .GroupBy(static each => each.Name).ToDictionary(static each => each.Key, static each => each.Select(static one => one.Path).MinBy(static path => (LevelOf(path), path.Count('/')))!);
        homes.Remove("GameEntry");
        homes.Remove("GameOptions");
        var wrong = sources.Select(source => (source.Path, Names: Names().Matches(source.Text).Select(static match => match.Value).Distinct()
            .Where(name => homes.TryGetValue(name, out string? home) && !MayName(source.Path, home)).ToArray()))
            .Where(static source => source.Names.Length > 0).ToDictionary(static source => source.Path, static source => source.Names);
        Assert.True(wrong.Keys.All(s_LookingUp.Contains), "These look up, or into another feature: "
            + string.Join("; ", wrong.Where(static each => !s_LookingUp.Contains(each.Key)).Select(static each => $"{each.Key}: {string.Join(", ", each.Value)}")));
        Assert.True(s_LookingUp.All(wrong.ContainsKey), "These can leave the list now: " + string.Join(", ", s_LookingUp.Where(path => !wrong.ContainsKey(path))));
    }

    private static int LevelOf(string path) => Array.IndexOf(s_Order, path.Split('/')[0]);

    private static bool MayName(string asker, string home)
    {
        string[] from = asker.Split('/'), to = home.Split('/');
        bool isInside = to.Length > 3 && to[0] == "Features" && (from[0] != "Features" || from[1] != to[1]);
        return LevelOf(asker) >= LevelOf(home) && !isInside;
    }

    private static string Folder([CallerFilePath] string file = "") => Path.GetDirectoryName(file)!;

    [GeneratedRegex(@"^\s*//.*$|/// .*$", RegexOptions.Multiline)]
    private static partial Regex Comments();

    [GeneratedRegex(@"^(?:public |internal |abstract |sealed |static |partial |readonly )*(?:class|interface|enum|record(?: struct)?|struct|delegate [\w<>?]+) (\w+)", RegexOptions.Multiline)]
    private static partial Regex Declarations();

    // Beside a slash stands the name of a picture or a text.
    [GeneratedRegex(@"(?<![./\w])[A-Z]\w+\b(?!/)")]
    private static partial Regex Names();
}
