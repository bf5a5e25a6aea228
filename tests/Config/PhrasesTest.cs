/*
 * Searches the source text for calls with a literal first argument and checks that the tables of
 * texts have what they name. Saying finds phrases that are translated, and Reading finds names of
 * the form file/key.
 */
using System.Text.RegularExpressions;
using Vantry.Config;

namespace Vantry.Tests.Config;

public sealed partial class PhrasesTest
{
    /// <summary>A text without a translation would be Chinese in all languages.</summary>
    [Fact]
    public void Whatever_the_program_says_has_translations()
    {
        string root = Path.Combine(ContentFolder.Path, "../..");
        var phrases = File.ReadLines(Path.Combine(root, "content/Texts/Phrases.tsv")).Select(line => line.Split('\t')[0]).ToHashSet();
        var said = new[] { "src/Config", "src/Game" }
            .SelectMany(folder => Directory.EnumerateFiles(Path.Combine(root, folder), "*.cs", SearchOption.AllDirectories))
            .SelectMany(file => Saying().Matches(File.ReadAllText(file)));
        Assert.DoesNotContain(said.Select(match => match.Groups[1].Value), text => !phrases.Contains(text));
    }

    [Fact]
    public void Whatever_the_program_reads_by_name_is_there()
    {
        string root = Path.Combine(ContentFolder.Path, "../..");
        // A name is the file without its ending, a slash and the first column, so a row hello in
        // Menu.tsv is Menu/hello.
        var names = Directory
            .EnumerateFiles(Path.Combine(root, "content/Texts"), "*.tsv")
            .SelectMany(static file =>
                File.ReadLines(file).Select(line => $"{Path.GetFileNameWithoutExtension(file)}/{line.Split('\t')[0]}")
            )
            .ToHashSet();
        var read = Directory
            .EnumerateFiles(Path.Combine(root, "src/Game"), "*.cs", SearchOption.AllDirectories)
            .SelectMany(static file => Reading().Matches(File.ReadAllText(file)));
        Assert.DoesNotContain(read.Select(static match => match.Groups[1].Value), name => !names.Contains(name));
    }

    /// <summary>
    /// The quote must follow the bracket, and a comma or bracket must follow the text, so joined or
    /// interpolated texts aren't found.
    /// </summary>
    [GeneratedRegex("""\bTexts\.Get\(\s*"([^"\\]+)"\s*[,)]""")]
    private static partial Regex Reading();

    /// <summary>
    /// Allows escapes and leaves them as written, so a phrase with \n must have the backslash and
    /// the n in the table, too.
    /// </summary>
    [GeneratedRegex("""\bTranslate\(\s*"((?:[^"\\]|\\.)+)"\s*[,)]""")]
    private static partial Regex Saying();
}
