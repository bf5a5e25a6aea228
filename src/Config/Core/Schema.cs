using System.Reflection;

namespace Vantry.Config;

/// <summary>The tables and their columns as data, for code that checks, fills or shows any table.</summary>
public static class Schema
{
    private static readonly Lazy<Dictionary<string, RowSchema>> s_Rows = new(() =>
        SchemaReader.Rows(Text("beans")).Concat(SchemaReader.Rows(Text("rows"))).ToDictionary(row => row.Name)
    );

    private static readonly Lazy<List<TableSchema>> s_Tables = new(() => SchemaReader.Tables(Text("tables")));

    public static IReadOnlyList<TableSchema> Tables => s_Tables.Value;

    public static RowSchema Row(string name) => s_Rows.Value[name];

    public static bool HasRow(string name) => s_Rows.Value.ContainsKey(name);

    private static string Text(string name)
    {
        using var reader = new StreamReader(Assembly.GetExecutingAssembly().GetManifestResourceStream(name)!);
        return reader.ReadToEnd();
    }
}
