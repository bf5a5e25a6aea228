/*
 * Scans a table's raw JSON text with a regular expression and writes one constant for each row
 * that matches, without parsing the JSON.
 */
using System;
using System.Globalization;
using System.Linq;
using System.Text;
using System.Text.RegularExpressions;
using Vantry.Config;

namespace Vantry.Generator;

/// <summary>Writes a class with the ids of a table's rows that have a name.</summary>
internal static class NameWriter
{
    public static string Write(NameSchema names, string table)
    {
        var code = new StringBuilder(
            $"namespace Vantry.Config;\n\n/// <summary>Rows of {names.Table}.</summary>\npublic static class {names.ClassName}\n{{\n"
        );
        // The id must stand directly before the key column, with this exact spacing. With the key
        // "Name", the text "ID": 1001, "Name": "merge-three" gives MergeThree = 1001; rows with an
        // empty name don't match.
        foreach (Match row in Regex.Matches(table, $"\"\\w+\": (\\d+), \"{names.Key}\": \"([\\w-]+)\""))
        {
            string id = row.Groups[1].Value;
            string constant = names.AreTexts
                ? $"string {Pascal(row.Groups[2].Value)} = \"{id}\""
                : $"int {Pascal(row.Groups[2].Value)} = {id}";
            code.Append($"    public const {constant};\n");
        }

        return code.Append("}\n").ToString();
    }

    // "merge-three" is MergeThree.
    private static string Pascal(string name) =>
        string.Concat(
            name.Split(new[] { '-' }, StringSplitOptions.RemoveEmptyEntries)
                .Select(word => char.ToUpper(word[0], CultureInfo.InvariantCulture) + word.Substring(1))
        );
}
