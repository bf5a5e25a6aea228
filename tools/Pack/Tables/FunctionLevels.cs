using System.Text.Json.Nodes;

namespace Vantry.Packing;

/// <summary>The levels at which functions open stand in FunctionUnlock.json alone. What other tables, which come after it in tables.txt, say about them is filled in here.</summary>
internal sealed class FunctionLevels(Problems problems)
{
    // The first levels celebrate less.
    private const int c_LastEarlyLevel = 18;
    private const int c_MaxEarlyCelebrations = 2;
    private const int c_MaxCelebrations = 4;

    private readonly Dictionary<string, int> m_Levels = [];
    private readonly List<(int Level, string Function)> m_Celebrated = [];
    private readonly List<(int Level, string Guide)> m_Guides = [];

    /// <summary>Notes the level of a function, or completes a row that depends on it.</summary>
    public void ApplyLevels(string table, JsonObject row)
    {
        switch (table)
        {
            case "FunctionUnlock" when row["UnlockCondition"] is JsonArray and [var kind, _, _, var level] && (string?)kind == "Level":
                AddFunction($"{row["ID"]}", (int)level!, row);
                break;
            case "PlayerLevel":
                int reached = (int)row["PlayerLevel"]!;
                row["UnlockFunction"] = NamesAtLevel(m_Celebrated, reached);
                row["UnlockGuide"] = NamesAtLevel(m_Guides, reached);
                break;
            case "GrowthPath" when m_Levels.TryGetValue($"{row["FeatureIllustration"]}", out int opened):
                row["Count"] = opened;
                row["SortID"] = opened * 10 + (int)row["ID"]! % 10;
                break;
        }
    }

    private void AddFunction(string function, int level, JsonObject row)
    {
        m_Levels[function] = level;
        if (row.Remove("celebrated"))
        {
            m_Celebrated.Add((level, function));
            if (m_Celebrated.Count(each => each.Level == level) > (level <= c_LastEarlyLevel ? c_MaxEarlyCelebrations : c_MaxCelebrations))
            {
                problems.Add($"FunctionUnlock.json:{function}:celebrated", $"level {level} has no room for it.");
            }
        }

        if (row.Remove("guide", out var guide))
        {
            m_Guides.Add((level, $"{guide}"));
        }
    }

    private static JsonArray NamesAtLevel(List<(int Level, string Name)> all, int level) =>
        [.. all.Where(each => each.Level == level).Select(each => JsonValue.Create(each.Name))];
}
