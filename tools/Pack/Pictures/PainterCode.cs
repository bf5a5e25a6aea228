using System.Security.Cryptography;
using System.Text;
using System.Text.RegularExpressions;

namespace Vantry.Packing;

/// <summary>
/// Finds the code that draws an album: the source file that creates it, every file whose types or extensions that one names, and so on. The album is only
/// drawn again if one of these files changes, or the font for emoji does. A missing file would leave old pictures behind, so any matching word counts as a
/// reference.
/// </summary>
internal static partial class PainterCode
{
    private static readonly Dictionary<string, string> s_Files = Read();
    private static readonly Dictionary<string, string[]> s_ReferencedFiles = FindNamed();

    /// <param name="file">The name of the file, without its extension.</param>
    public static string HashFor(string file) =>
        Hash(
            $"{typeof(SKCanvas).Assembly.FullName}{string.Concat(FilesOf(file).Order(StringComparer.Ordinal).Select(static each => s_Files[each]))}"
        );

    /// <summary>Also changes with the font for emoji, and when it gets those that the text names.</summary>
    public static string Hash(string text) =>
        Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(text + Fonts.Emoji.Name + Emojis.MissingIn(text))));

    public static HashSet<string> FilesOf(string file)
    {
        HashSet<string> found = [file];
        var open = new Stack<string>(found);
        while (open.TryPop(out string? next))
        {
            foreach (string other in s_ReferencedFiles[next].Where(found.Add))
            {
                open.Push(other);
            }
        }

        return found;
    }

    private static Dictionary<string, string[]> FindNamed()
    {
        var code = s_Files.Select(static file => (File: file.Key, Text: Comment().Replace(file.Value, ""))).ToArray();
        var declared = code.SelectMany(static file =>
                Declared().Matches(file.Text).Select(word => (Word: word.Groups["name"].Value, file.File))
            )
            .ToLookup(static each => each.Word, static each => each.File);
        return code.AsParallel()
            .ToDictionary(
                static file => file.File,
                file =>
                    Word()
                        .Matches(file.Text)
                        .Select(static word => word.Value)
                        .Distinct()
                        .SelectMany(word => declared[word])
                        .Distinct()
                        .ToArray()
            );
    }

    private static Dictionary<string, string> Read()
    {
        var assembly = typeof(PainterCode).Assembly;
        return assembly
            .GetManifestResourceNames()
            .ToDictionary(
                static name => name,
                name =>
                {
                    using var reader = new StreamReader(assembly.GetManifestResourceStream(name)!);
                    return reader.ReadToEnd();
                }
            );
    }

    [GeneratedRegex(@"^\s*//.*", RegexOptions.Multiline)]
    private static partial Regex Comment();

    // Private types can only be used in their own file.
    [GeneratedRegex(
        """
            private[^(;{\n]*\b(?:record|class|struct|enum)\b | \b(?:record\s+struct|record|class|struct|enum|interface)\s+(?<name>\w+) |
            \b(?<name>\w+)(?:<[^>(]*>)?\(\s*this\s+\w
            """,
        RegexOptions.IgnorePatternWhitespace
    )]
    private static partial Regex Declared();

    [GeneratedRegex(@"\w+")]
    private static partial Regex Word();
}
