/*
 * Generates a class for each bean or row of the schema, as text. The constructor of RowWriter
 * indexes the beans and tables first, because a column's type alone doesn't tell a record from an
 * enumeration. For each class, TypeOf gives the field types, Read the call that fills each field,
 * and Resolve the line that links it to other tables. Generated objects are thus used in two
 * steps: deserialized first, then linked by ResolveRef once the tables exist.
 */
using System.Collections.Generic;
using System.Linq;
using System.Text;
using Vantry.Config;

namespace Vantry.Generator;

/// <summary>Writes the classes of rows and of the records inside them: fields, straight-line reading, references.</summary>
internal sealed class RowWriter
{
    /// <summary>
    /// A type name found here is read as a record; other names that Read doesn't list are taken for
    /// enumerations.
    /// </summary>
    private readonly HashSet<string> m_Beans;
    /// <summary>
    /// Leads from a table's class name, as used in a column's reference, to the class of its rows.
    /// </summary>
    private readonly Dictionary<string, string> m_RowOfTable;

    public RowWriter(List<RowSchema> beans, List<TableSchema> tables)
    {
        m_Beans = new HashSet<string>(beans.Select(bean => bean.Name));
        m_RowOfTable = tables.ToDictionary(table => table.ClassName, table => table.Row);
    }

    public string Write(List<RowSchema> rows)
    {
        var code = new StringBuilder(
            "#nullable enable\nusing System.Collections.Generic;\nusing System.Numerics;\n\nnamespace Vantry.Config;\n"
        );
        foreach (var row in rows)
        {
            Write(code, row);
        }

        return code.ToString();
    }

    private void Write(StringBuilder code, RowSchema row)
    {
        // The type id is a constant computed here from the class name, so renaming a class changes
        // its id.
        code.Append(
            $"\npublic sealed partial class {row.Name} : BeanBase, IRecord<{row.Name}>\n{{\n    public const int __ID__ = {Hash(row.Name)};\n"
        );
        foreach (var column in row.Columns)
        {
            code.Append($"    public readonly {TypeOf(column)} {column.Field};\n");
            if (column.Reference != null)
            {
                // Throws if the reference names a table that the schema doesn't list, which stops
                // the generation.
                string target = m_RowOfTable[column.Reference];
                // An int column refers to one row; a column of another type is treated as a list
                // of ids and gets a list of rows. The setters are private because ResolveRef fills
                // these after construction.
                code.Append(
                    column.Type == "int"
                        ? $"    public {target}? {column.Field}_Ref {{ get; private set; }}\n"
                        : $"    public List<{target}?> {column.Field}_Ref {{ get; private set; }} = null!;\n"
                );
            }
        }

        code.Append($"\n    private {row.Name}(ref RecordReader json)\n    {{\n        json.Begin();\n");
        // Fields are read in the order of the schema's columns, between Begin and End.
        foreach (var column in row.Columns)
        {
            code.Append($"        {column.Field} = {Read(column)};\n");
        }

        code.Append("        json.End();\n    }\n\n");
        code.Append($"    public static {row.Name} Deserialize{row.Name}(ref RecordReader json) => new(ref json);\n");
        code.Append($"    static {row.Name} IRecord<{row.Name}>.Deserialize(ref RecordReader json) => new(ref json);\n");
        code.Append("    public override int GetTypeId() => __ID__;\n");
        // Resolve returns an empty text for columns with nothing to link. If all are empty, no
        // override is written and the empty method of BeanBase applies.
        var references = row.Columns.Select(Resolve).Where(line => line.Length > 0).ToList();
        if (references.Count > 0)
        {
            code.Append($"\n    public override void ResolveRef(Tables tables)\n    {{\n{string.Concat(references)}    }}\n");
        }

        code.Append("}\n");
    }

    private static string TypeOf(ColumnSchema column) => column.Type + (column.IsOptional ? "?" : "");

    /// <summary>
    /// Builds the reader call for a column: an optional int with the key "num" becomes
    /// json.OptionalInt("num"u8).
    /// </summary>
    private string Read(ColumnSchema column)
    {
        string key = $"\"{column.Key}\"u8";
        string type = column.Type;
        string optional = column.IsOptional ? "Optional" : "";
        string? inner = ElementType(type);
        switch (type)
        {
            case "int":
                return $"json.{optional}Int({key})";
            case "float":
                return $"json.Float({key})";
            case "bool":
                return $"json.Bool({key})";
            case "string":
                return $"json.{optional}String({key})";
            case "Vector2":
                return $"json.{optional}Vector2({key})";
            case "Vector3":
                return $"json.Vector3({key})";
            case "List<int>":
                return $"json.Ints({key})";
            case "List<float>":
                return $"json.Floats({key})";
            case "List<string>":
                return $"json.Strings({key})";
            case "List<Vector2>":
                return $"json.Vectors({key})";
            case "List<List<string>>":
                return $"json.StringLists({key})";
        }

        if (inner == null)
        {
            // What is neither a list, a basic type nor a bean is read as a number and cast, so a
            // column of type Quality gives (Quality)json.Int(...), and an optional one
            // (Quality?)json.OptionalInt(...).
            return m_Beans.Contains(type) ? $"json.{optional}Record<{type}>({key})" : $"({TypeOf(column)})json.{optional}Int({key})";
        }

        // Lists of lists of strings returned above, so the innermost type of any other nested list
        // is read as a record.
        if (ElementType(inner) is { } deepest)
        {
            return $"json.RecordLists<{deepest}>({key})";
        }

        return m_Beans.Contains(inner) ? $"json.Records<{inner}>({key})" : $"json.Enums<{inner}>({key})";
    }

    private string Resolve(ColumnSchema column)
    {
        string field = column.Field;
        string type = column.Type;
        // A reference is tested first, so such a column gets only its _Ref line.
        if (column.Reference != null)
        {
            string table = $"tables.{column.Reference}";
            if (type != "int")
            {
                // ConvertAll keeps the positions: the row at index i belongs to the id at index i,
                // and is null if the table has no such id.
                return $"        {field}_Ref = {field}.ConvertAll({table}.GetOrDefault);\n";
            }

            // The pattern variable carries the field's name because all these statements share one
            // method scope, where a repeated name wouldn't compile.
            return column.IsOptional
                ? $"        {field}_Ref = {field} is {{ }} id{field} ? {table}.GetOrDefault(id{field}) : null;\n"
                : $"        {field}_Ref = {table}.GetOrDefault({field});\n";
        }

        string? inner = ElementType(type);
        string? deepest = inner == null ? null : ElementType(inner);
        // Records inside a row are reached only through their owner, so the call has to be passed
        // down, also through lists and lists of lists.
        if (m_Beans.Contains(type))
        {
            return $"        {field}{(column.IsOptional ? "?" : "")}.ResolveRef(tables);\n";
        }

        if (inner != null && m_Beans.Contains(inner))
        {
            return $"        {field}.ForEach(each => each.ResolveRef(tables));\n";
        }

        return deepest != null && m_Beans.Contains(deepest)
            ? $"        {field}.ForEach(list => list.ForEach(each => each.ResolveRef(tables)));\n"
            : "";
    }

    // The type of a list's elements; null if the type isn't a list.
    private static string? ElementType(string type) => type.StartsWith("List<") ? type.Substring(5, type.Length - 6) : null;

    /// <summary>
    /// Depends only on the characters, unlike string.GetHashCode, which can differ between
    /// processes. Overflow wraps around; "AB" gives 31 * 65 + 66 = 2081.
    /// </summary>
    private static int Hash(string name)
    {
        int hash = 0;
        foreach (char c in name)
        {
            hash = unchecked((31 * hash) + c);
        }

        return hash;
    }
}
