using System.Globalization;
using Vantry.Config;

namespace Vantry.Packing;

/// <summary>Checks the content that only the server reads, and writes it beside the files for clients, never among them.</summary>
internal static class ServerBuilder
{
    public static void Build(
        string folder,
        TextBuilder gameTexts,
        RowChecks checks,
        IReadOnlySet<string> assets,
        Output output,
        Problems problems
    )
    {
        var texts = new TextBuilder(Path.Combine(folder, "Texts"), problems);
        texts.Write(output);
        List<(string Place, NamesAttribute Names, object Value)> named = [];
        Dictionary<string, HashSet<string>> ids = [];
        var reader = new ServerRows(
            (place, message) => problems.Add("Server/" + place, message),
            (place, names, value) => named.Add((place, names, value))
        );
        foreach (var type in ServerRows.Types)
        {
            string name = ServerRows.FileOf(type);
            string file = Path.Combine(folder, name + ".json");
            ids[name] = [.. reader.Read(type, File.ReadAllText(file)).Select(row => $"{type.GetProperty("ID")?.GetValue(row)}")];
            output.Write(name + ".json", File.ReadAllBytes(file));
        }

        foreach (
            string name in Directory
                .GetFiles(folder, "*.json")
                .Select(static file => Path.GetFileNameWithoutExtension(file))
                .Where(name => !ids.ContainsKey(name))
        )
        {
            problems.Add($"Server/{name}.json", "nobody reads it: it has no record in src/Config/Server.");
        }

        foreach (var (place, names, value) in named)
        {
            string name = string.Format(CultureInfo.InvariantCulture, names.Pattern, value);
            bool isThere = names.What switch
            {
                "thing" => checks.IsThing((int)value),
                "text" => texts.Has(name) || gameTexts.Has(name),
                "picture" => assets.Contains(name),
                var other => ids.TryGetValue(other, out var rows) ? rows.Contains(name) : checks.HasRow(other, name),
            };
            if (!isThere)
            {
                problems.Add("Server/" + place, $"there is no {names.What} '{name}'.");
            }
        }
    }
}
