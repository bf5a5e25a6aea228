/*
 * Gathers the translated texts from tab-separated files and writes one file per language. The
 * constructor does the reading and checking, so Has, HasCategory and Write work on finished data.
 * A term is "category/key", with the category taken from the file's name. Rows with problems are
 * still added; the caller learns of them through problems.
 */
using System.Text;
using System.Text.RegularExpressions;

namespace Vantry.Packing;

/// <summary>Collects the texts of all languages. The name of a file is the category of its terms.</summary>
internal sealed partial class TextBuilder
{
    /// <summary>
    /// These are both the column names in the sources and the names of the written files.
    /// </summary>
    private static readonly string[] s_Languages = ["en", "zh-Hans", "zh-Hant", "ko"];

    private readonly Dictionary<string, StringBuilder> m_Files = s_Languages.ToDictionary(language => language, _ => new StringBuilder());
    private readonly HashSet<string> m_Terms = [];

    public TextBuilder(string folder, Problems problems)
    {
        // Ordinal order keeps the output the same whatever the file system or culture.
        foreach (string file in Directory.EnumerateFiles(folder, "*.tsv").Order(StringComparer.Ordinal))
        {
            string category = Path.GetFileNameWithoutExtension(file);
            foreach (var row in Tsv.Read(file))
            {
                string term = $"{category}/{row["key"]}";
                string place = $"{row.File}:{row["key"]}";
                if (!m_Terms.Add(term))
                {
                    problems.Add($"{place}:key", "another row has it already.");
                }

                // Too few cells need no test here, since a missing cell reads as "" and is
                // reported as a missing text below.
                if (row.Cells.Length > row.Columns.Length)
                {
                    problems.Add(place, "has more texts than there are languages; is there a stray tab?");
                }

                foreach (string language in s_Languages)
                {
                    string text = row[language];
                    if (text == "")
                    {
                        problems.Add($"{place}:{language}", "the text is missing.");
                    }
                    else if (!Placeholders(text).SetEquals(Placeholders(row["zh-Hans"])))
                    {
                        problems.Add($"{place}:{language}", "the placeholders are others than in Chinese.");
                    }

                    m_Files[language].Append(term).Append('\t').Append(text).Append('\n');
                }
            }
        }
    }

    public bool Has(string term) => m_Terms.Contains(term);

    /// <summary>
    /// The slash keeps "Item" from matching terms of a category "ItemInfo".
    /// </summary>
    public bool HasCategory(string category) => m_Terms.Any(term => term.StartsWith(category + "/", StringComparison.Ordinal));

    public void Write(Output output)
    {
        foreach (var (language, text) in m_Files)
        {
            output.Write($"Texts/{language}.tsv", Encoding.UTF8.GetBytes(text.ToString()));
        }
    }

    // "{0:day|days}" only chooses a word by the value of "{0}", so it counts as "{0}".
    private static HashSet<string> Placeholders(string text) =>
        [.. Placeholder().Matches(text).Select(static match => match.Value.Contains('|') ? $"{{{match.Groups[1]}}}" : match.Value)];

    /// <summary>
    /// Finds numbered placeholders only, so "{ID}" isn't compared. A format counts as part of the
    /// placeholder: "{0:N2}" differs from "{0}".
    /// </summary>
    [GeneratedRegex(@"\{(\d+)[^}]*\}")]
    private static partial Regex Placeholder();
}
