/*
 * Generates the table classes and the part of Tables that creates and exposes them. The public
 * Write pairs each table with the schema of its row and lets the private Write choose the base
 * class by the table's kind. It then writes the list of entries and one typed property for each
 * table. The properties find their table by position, so entries and properties must follow the
 * same order.
 */
using System.Collections.Generic;
using System.Linq;
using System.Text;
using Vantry.Config;

namespace Vantry.Generator;

/// <summary>Writes the table classes and the registry that holds one of each.</summary>
internal static class TableWriter
{
    public static string Write(List<TableSchema> tables, List<RowSchema> rows)
    {
        // Row names must be unique, and each table's row must be among them; otherwise the
        // generation throws.
        var byName = rows.ToDictionary(row => row.Name);
        var code = new StringBuilder(
            "#nullable enable\nusing System;\nusing System.Collections.Generic;\nusing System.Numerics;\n\nnamespace Vantry.Config;\n"
        );
        foreach (var table in tables)
        {
            Write(code, table, byName[table.Row]);
        }

        code.Append("\npublic sealed partial class Tables\n{\n    private static readonly TableEntry[] s_Entries =\n    [\n");
        foreach (var table in tables)
        {
            string name = table.ClassName;
            code.Append($"        new(\"{table.File}\", static (json, onDRLoaded) => new {name}(json, onDRLoaded)),\n");
        }

        code.Append("    ];\n\n");
        // Each property casts the slot of m_Tables with its own number: the third table reads
        // m_Tables[2]. Sorting or filtering only one of the two loops would make the casts fail at
        // run time.
        for (int i = 0; i < tables.Count; i++)
        {
            code.Append($"    public {tables[i].ClassName} {tables[i].ClassName} => ({tables[i].ClassName})m_Tables[{i}]!;\n");
        }

        code.Append("}\n");
        return code.ToString();
    }

    private static void Write(StringBuilder code, TableSchema table, RowSchema row)
    {
        string name = table.ClassName;
        string rowName = row.Name;
        // The declared type without the "?" of an optional column; throws if the row has no such
        // field.
        string Type(string field) => row.Columns.First(column => column.Field == field).Type;
        string parameters = "(ReadOnlyMemory<byte> json, Action<BeanBase>? onDRLoaded)";
        switch (table.Kind)
        {
            case "map":
            case "named":
                // The key is the row's first column, so the order of columns in the schema matters
                // for these two kinds.
                string key = row.Columns[0].Field;
                string kind = table.Kind == "map" ? "MapTable" : "NamedTable";
                code.Append(
                    $"\npublic sealed partial class {name}{parameters} : {kind}<{Type(key)}, {rowName}>(\"{table.File}\", json, static row => row.{key}, onDRLoaded);\n"
                );
                break;
            // Two columns form the key together. For the keys Area and Level, the class gets
            // Get(int Area, int Level), which looks up the pair (Area, Level). Both parameters are
            // written as int whatever the columns' types.
            case "union":
                string a = table.Keys[0];
                string b = table.Keys[1];
                code.Append(
                    $"\npublic sealed partial class {name}{parameters} : UnionTable<{rowName}>(\"{table.File}\", json, static row => (row.{a}, row.{b}), \"{a}, {b}\", onDRLoaded)\n{{\n"
                );
                code.Append($"    public {rowName}? Get(int {a}, int {b}) => Find(({a}, {b}));\n}}\n");
                break;
            // Each key gets its own dictionary and its own GetBy method, which returns null for an
            // unknown key.
            case "index":
                code.Append($"\npublic sealed partial class {name} : IndexTable<{rowName}>\n{{\n");
                foreach (string index in table.Keys)
                {
                    code.Append($"    private readonly Dictionary<{Type(index)}, {rowName}> m_{index};\n");
                }

                code.Append($"\n    public {name}{parameters} : base(\"{table.File}\", json, onDRLoaded)\n    {{\n");
                foreach (string index in table.Keys)
                {
                    // Written into the constructor's body, so the indexes are built after the base
                    // constructor has run.
                    code.Append($"        m_{index} = Index(static row => row.{index}, \"{index}\");\n");
                }

                code.Append("    }\n\n");
                foreach (string index in table.Keys)
                {
                    code.Append($"    public {rowName}? GetBy{index}({Type(index)} {index}) => m_{index}.GetValueOrDefault({index});\n");
                }

                code.Append("}\n");
                break;
            // Any other kind ends here. The table stands for one row, and each column is passed
            // through as a property that reads Data.
            default:
                code.Append(
                    $"\npublic sealed partial class {name}{parameters} : SingleTable<{rowName}>(\"{table.File}\", json, onDRLoaded)\n{{\n"
                );
                foreach (var column in row.Columns)
                {
                    code.Append($"    public {column.Type}{(column.IsOptional ? "?" : "")} {column.Field} => Data.{column.Field};\n");
                }

                code.Append("}\n");
                break;
        }
    }
}
