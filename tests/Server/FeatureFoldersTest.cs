/*
 * Reads the C# sources below the server's Features folder and fails if two features use each
 * other's types. The first folder below the root is a file's feature. Declared type names are
 * mapped to their feature, then the names used elsewhere are grouped by asking feature and home
 * feature. A group is wrong if the group for the opposite direction exists too.
 */
using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;

namespace Vantry.Tests.Server;

/// <summary>On the server, too, features that need each other don't grow into one: what several need lies in Base or Island.</summary>
public partial class FeatureFoldersTest
{
    [Fact]
    public void No_two_features_name_each_other()
    {
        string root = Path.GetFullPath(Path.Combine(Folder(), "../../src/Server/Features"));
        // Lines that hold just a comment are blanked, so a type mentioned there doesn't count as
        // used.
        var sources = Directory
            .EnumerateFiles(root, "*.cs", SearchOption.AllDirectories)
            .Select(file =>
                (
                    Feature: Path.GetRelativePath(root, file).Split(Path.DirectorySeparatorChar)[0],
                    Text: Comments().Replace(File.ReadAllText(file), "")
                )
            )
            .ToArray();
        // Distinct lets a partial type span several files of one feature. The same name declared
        // in two features makes ToDictionary throw.
        var homes = sources
            .SelectMany(static source => Declarations().Matches(source.Text).Select(match => (Name: match.Groups[1].Value, source.Feature)))
            .Distinct()
            .ToDictionary(static type => type.Name, static type => type.Feature);
        var named = sources
            .SelectMany(source => Names().Matches(source.Text).Select(match => (Asker: source.Feature, Name: match.Value)))
            .Distinct()
            .Where(each => homes.TryGetValue(each.Name, out string? home) && home != each.Asker)
            .ToLookup(each => (each.Asker, Home: homes[each.Name]), static each => each.Name);
        string[] wrong =
        [
            .. named
                .Where(names => named.Contains((names.Key.Home, names.Key.Asker)))
                .Select(static names => $"{names.Key.Asker} names {string.Join(", ", names)} of {names.Key.Home}"),
        ];
        Assert.True(wrong.Length == 0, string.Join("; ", wrong));
    }

    private static string Folder([CallerFilePath] string file = "") => Path.GetDirectoryName(file)!;

    [GeneratedRegex(@"^\s*//.*$", RegexOptions.Multiline)]
    private static partial Regex Comments();

    /// <summary>
    /// The match starts at the first column, so indented nested types aren't collected.
    /// </summary>
    [GeneratedRegex(@"^(?:\w+ )*(?:class|interface|enum|record|struct) (\w+)", RegexOptions.Multiline)]
    private static partial Regex Declarations();

    // Beside a slash stands the name of a text or a picture.
    [GeneratedRegex(@"(?<![./\w])[A-Z]\w+\b(?!/)")]
    private static partial Regex Names();
}
