/*
 * Turns the parsed enumerations into one source text, keeping the order of the schema for types
 * and members.
 */
using System.Collections.Generic;
using System.Text;

namespace Vantry.Generator;

/// <summary>Writes the enumerations of the schema.</summary>
internal static class EnumWriter
{
    public static string Write(List<KeyValuePair<string, List<KeyValuePair<string, int>>>> enums)
    {
        var code = new StringBuilder("namespace Vantry.Config;\n");
        foreach (var enumeration in enums)
        {
            code.Append($"\npublic enum {enumeration.Key}\n{{\n");
            foreach (var member in enumeration.Value)
            {
                // The number is written out, so reordering members can't change their values:
                // "Rare" with 3 becomes "Rare = 3,".
                code.Append($"    {member.Key} = {member.Value},\n");
            }

            code.Append("}\n");
        }

        return code.ToString();
    }
}
