using System.Collections;
using System.Reflection;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Vantry.Config;

/// <summary>A row of the file content/Server/[name].json, which only the server reads. Its parameters are the columns.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class ServerFileAttribute(string name) : Attribute
{
    public string Name => name;
}

/// <summary>What a value refers to: "thing", "text", "picture", a table such as "Product", or another server file. The build checks that it exists.</summary>
/// <param name="pattern">How the name is made from the value.</param>
[AttributeUsage(AttributeTargets.Parameter)]
public sealed class NamesAttribute(string what, string pattern = "{0}") : Attribute
{
    public string What => what;
    public string Pattern => pattern;
}

/// <summary>
/// Reads files of content/Server: an array of rows, in which "with" and "rows" share columns, or one object. A record may also be written as an
/// array of its columns: [400003, 1]. Columns that a row leaves out are empty.
/// </summary>
public sealed class ServerRows(Action<string, string>? onFault = null, Action<string, NamesAttribute, object>? onName = null)
{
    private static readonly JsonDocumentOptions s_Options = new()
    {
        CommentHandling = JsonCommentHandling.Skip,
        AllowTrailingCommas = true,
    };

    public static IEnumerable<Type> Types =>
        typeof(ServerRows).Assembly.GetTypes().Where(static type => type.IsDefined(typeof(ServerFileAttribute), inherit: false));

    public static string FileOf(Type type) => type.GetCustomAttribute<ServerFileAttribute>()!.Name;

    public List<T> Read<T>(string json) => [.. Read(typeof(T), json).Cast<T>()];

    public List<object> Read(Type type, string json)
    {
        string file = FileOf(type);
        List<object> rows = [];
        foreach (var row in Rows(JsonNode.Parse(json, null, s_Options), [], file))
        {
            string place = $"{file}.json:{row["ID"]?.ToString() ?? $"{rows.Count + 1}"}";
            if (Read(row, type, place, null) is { } read)
            {
                rows.Add(read);
            }
        }

        return rows;
    }

    private IEnumerable<JsonObject> Rows(JsonNode? node, JsonObject shared, string place)
    {
        if (node is JsonArray list)
        {
            return list.SelectMany(element => Rows(element, shared, place));
        }

        if (node is not JsonObject row)
        {
            if (onFault == null)
            {
                throw new FormatException($"{place}: {node} is no row.");
            }

            onFault(place, $"{node?.ToJsonString() ?? "null"} is no row: name its columns.");
            return [];
        }

        var inner = row["rows"] as JsonArray;
        var columns = inner != null && row["with"] is JsonObject with ? with : row;
        var merged = (JsonObject)shared.DeepClone();
        foreach (var (column, value) in columns)
        {
            merged[column] = value?.DeepClone();
        }

        // The row's name in code isn't one of its columns.
        merged.Remove("called");
        return inner != null ? Rows(inner, merged, place) : [merged];
    }

    private object? Read(JsonNode? node, Type type, string place, NamesAttribute? names)
    {
        if (Nullable.GetUnderlyingType(type) is { } optional)
        {
            // A missing number is null here, and not 0.
            return node == null ? null : Read(node, optional, place, names);
        }

        try
        {
            if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(Dictionary<,>))
            {
                return ReadMap(node, type, place, names);
            }

            if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>))
            {
                return ReadList(node, type, place, names);
            }

            if (type == typeof(string) || type.IsPrimitive || type.IsEnum)
            {
                if (node == null)
                {
                    return type == typeof(string) ? "" : Activator.CreateInstance(type);
                }

                object? value = type.IsEnum ? Enum.Parse(type, (string)node!) : node.Deserialize(type);
                if (names != null && value is not (0 or ""))
                {
                    onName?.Invoke(place, names, value!);
                }

                return value;
            }

            return node == null ? null : ReadRecord(node, type, place);
        }
        catch (Exception error)
            when (onFault != null && error is JsonException or InvalidOperationException or ArgumentException or FormatException)
        {
            onFault(place, $"{node?.ToJsonString()} is no {type.Name}.");
            return null;
        }
    }

    private IDictionary ReadMap(JsonNode? node, Type type, string place, NamesAttribute? names)
    {
        var map = (IDictionary)Activator.CreateInstance(type)!;
        foreach (var (key, value) in node as JsonObject ?? [])
        {
            map.Add(key, Read(value, type.GenericTypeArguments[1], $"{place}:{key}", names));
        }

        return map;
    }

    private IList ReadList(JsonNode? node, Type type, string place, NamesAttribute? names)
    {
        var list = (IList)Activator.CreateInstance(type)!;
        // Lists inside rows may also have groups that share columns.
        bool hasGroups = node is JsonArray rows && rows.Any(static element => element is JsonObject row && row.ContainsKey("rows"));
        IEnumerable<JsonNode?> elements = hasGroups ? Rows(node, [], place) : node?.AsArray() ?? [];
        foreach (var element in elements)
        {
            list.Add(Read(element, type.GenericTypeArguments[0], $"{place}:{list.Count + 1}", names));
        }

        return list;
    }

    private object ReadRecord(JsonNode node, Type type, string place)
    {
        var columns = type.GetConstructors().MaxBy(static constructor => constructor.GetParameters().Length)!.GetParameters();
        foreach (var (name, _) in node as JsonObject ?? [])
        {
            if (!Array.Exists(columns, column => column.Name == name))
            {
                onFault?.Invoke($"{place}:{name}", "there is no such column.");
            }
        }

        object?[] values = new object?[columns.Length];
        for (int i = 0; i < columns.Length; i++)
        {
            var column = columns[i];
            var value = node is JsonArray array ? array.ElementAtOrDefault(i) : node[column.Name!];
            values[i] =
                value == null && column.HasDefaultValue
                    ? column.DefaultValue
                    : Read(value, column.ParameterType, $"{place}:{column.Name}", column.GetCustomAttribute<NamesAttribute>());
        }

        return Activator.CreateInstance(type, values)!;
    }
}
