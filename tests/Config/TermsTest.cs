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
        string[] said =
        [
            .. new[] { "src/Config", "src/Game" }
                .SelectMany(folder => Directory.EnumerateFiles(Path.Combine(root, folder), "*.cs", SearchOption.AllDirectories))
                .SelectMany(static file => Saying().Matches(File.ReadAllText(file)))
                .SelectMany(static call => call.Groups["term"].Captures)
                .Select(static term => term.Value),
        ];
        Assert.Contains("Common/Tips", said);
        Assert.DoesNotContain(said, term => !terms.Contains(term));
    }

    // All whole terms in the first argument, such as both of "isNew ? ... : ...". What is put together isn't checked.
    [GeneratedRegex(
        """
            \b(?:Texts\.Get|ConfigEnv\.Text)\(\s*
            (?:
                "(?<term>\w+/[^"\\]+)"(?=\s*[,):])
                | \$?"(?:[^"\\]|\\.)*"
                | [^",()]
                | \((?>[^()"]+|"(?:[^"\\]|\\.)*"|(?<open>\()|(?<-open>\)))*(?(open)(?!))\)
            )*
            """,
        RegexOptions.IgnorePatternWhitespace
    )]
    private static partial Regex Saying();
}
