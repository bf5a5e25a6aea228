using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;

namespace Vantry.Tests.Game;

/// <summary>Of another feature only what lies directly in its folder counts. The order of the layers isn't tested, because the compiler watches over it.</summary>
public partial class FoldersTest
{
    [Fact]
    public void Features_keep_their_inside_to_themselves()
    {
        string root = Path.GetFullPath(Path.Combine(Folder(), "../../src/Game"));
        var sources = new[] { "Features", "Shell" }
            .SelectMany(layer => Directory.EnumerateFiles(Path.Combine(root, layer), "*.cs", SearchOption.AllDirectories))
            .Select(file =>
                (Path: Path.GetRelativePath(root, file).Replace('\\', '/'), Text: Comments().Replace(File.ReadAllText(file), ""))
            )
            .Where(static source => source.Path.Split('/')[1] != "obj")
            .ToArray();
        // A type in several files belongs to the one nearest to everybody.
        var homes = sources
            .SelectMany(static source => Declarations().Matches(source.Text).Select(match => (Name: match.Groups[1].Value, source.Path)))
            .GroupBy(static type => type.Name, static type => type.Path)
            .ToDictionary(static type => type.Key, static type => type.MinBy(static path => path.Count('/'))!);
        var wrong = sources.SelectMany(source =>
            Names()
                .Matches(source.Text)
                .Select(static match => match.Value)
                .Distinct()
                .Where(name => homes.TryGetValue(name, out string? home) && !MayName(source.Path, home))
                .Select(name => $"{source.Path}: {name}")
        );
        Assert.True(!wrong.Any(), "These look into another feature: " + string.Join("; ", wrong));
    }

    private static bool MayName(string asker, string home) =>
        home.Split('/') is not ["Features", var feature, _, _, ..] || asker.StartsWith($"Features/{feature}/", StringComparison.Ordinal);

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
}
