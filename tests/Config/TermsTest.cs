/*
 * Searches the program's source for the keys of texts and compares them with the TSV files, where
 * a key is the file's name, a slash and the key column. Whole finds keys given complete to a call,
 * which must exist exactly. Begun finds the beginnings of keys in any string, up to a brace or
 * backslash, and needs one key that starts so.
 */
using System.Text.RegularExpressions;
using Vantry.Config;
using Vantry.Packing;

namespace Vantry.Tests.Config;

public sealed partial class TermsTest
{
    /// <summary>A term without a text would leave its place empty.</summary>
    [Fact]
    public void Whatever_the_program_says_has_a_text()
    {
        string root = Path.Combine(ContentFolder.Path, "../..");
        var terms = Directory
            .EnumerateFiles(Path.Combine(root, "content/Texts"), "*.tsv")
            .SelectMany(static file => Tsv.Read(file).Select(row => $"{Path.GetFileNameWithoutExtension(file)}/{row["key"]}"))
            .ToHashSet();
        string[] code =
        [
            .. new[] { "src/Config", "src/Game" }
                .SelectMany(folder => Directory.EnumerateFiles(Path.Combine(root, folder), "*.cs", SearchOption.AllDirectories))
                .Select(File.ReadAllText),
        ];
        Assert.DoesNotContain(Find(Whole()), term => !terms.Contains(term));
        // Some code adds the end itself.
        Assert.DoesNotContain(Find(Begun()), begun => !terms.Any(term => term.StartsWith(begun, StringComparison.Ordinal)));

        IEnumerable<string> Find(Regex saying) =>
            code.SelectMany(text => saying.Matches(text)).Select(static match => match.Groups[1].Value).Distinct();
    }

    /// <summary>
    /// The closing quote must be followed by a comma or bracket, so interpolated and joined strings
    /// do not count as whole keys.
    /// </summary>
    [GeneratedRegex("""\b(?:Texts\.Get|ConfigEnv\.Text)\(\s*"([^"\\]+)"\s*[,)]""")]
    private static partial Regex Whole();

    // Pictures and effects have other names than these.
    [GeneratedRegex(
        """
            "((?:Common/Btn|Function|Time|Tips|UI|UITips)/[A-Z][^"{\\]*)
            """
    )]
    private static partial Regex Begun();
}
