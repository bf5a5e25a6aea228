using System.Collections.Generic;
using System.Text;

namespace Vantry.Generator;

internal static class EnumWriter
{
    public static string Write(List<KeyValuePair<string, List<KeyValuePair<string, int>>>> enums)
    {
        var code = new StringBuilder("namespace Vantry.Config;\n");
        foreach (var each in enums)
        {
            code.Append($"\npublic enum {each.Key}\n{{\n");
            foreach (var member in each.Value)
            {
                code.Append($"    {member.Key} = {member.Value},\n");
            }

            code.Append("}\n");
        }

        return code.ToString();
    }
}
