using System.Text.Json.Nodes;

namespace Vantry.Packing;

/// <summary>The levels at which functions open stand in FunctionUnlock.json alone. What other tables, which come after it in tables.txt, say about them is filled in here.</summary>
internal sealed class FunctionLevels(Problems problems)
{
    // The first levels celebrate less.
    private const int c_First = 18;
    private const int c_RoomAtFirst = 2;
    private const int c_Room = 4;

    private readonly Dictionary<string, int> m_Levels = [];
    private readonly List<(int Level, string Function)> m_Celebrated = [];
    private readonly List<(int Level, string Guide)> m_Guides = [];

    /// <summary>Notes the level of a function, or completes a row that depends on it.</summary>
    public void Follow(string table, JsonObject row)
    {
        switch (table)
        {
            case "FunctionUnlock" when row["UnlockCondition"] is JsonArray and [var kind, _, _, var level] && (string?)kind == "Level":
                Note($"{row["ID"]}", (int)level!, row);
                break;
            case "PlayerLevel":
                int reached = (int)row["PlayerLevel"]!;
                row["UnlockFunction"] = Of(m_Celebrated, reached);
                row["UnlockGuide"] = Of(m_Guides, reached);
                break;
            case "GrowthPath" when m_Levels.TryGetValue($"{row["FeatureIllustration"]}", out int opened):
                row["Count"] = opened;
                row["SortID"] = opened * 10 + (int)row["ID"]! % 10;
                break;
        }
    }

    private void Note(string function, int level, JsonObject row)
    {
        m_Levels[function] = level;
        if (row.Remove("celebrated"))
        {
            m_Celebrated.Add((level, function));
            if (m_Celebrated.Count(each => each.Level == level) > (level <= c_First ? c_RoomAtFirst : c_Room))
            {
                problems.Add($"FunctionUnlock.json:{function}:celebrated", $"level {level} has no room for it.");
            }
        }

        if (row.Remove("guide", out var guide))
        {
            m_Guides.Add((level, $"{guide}"));
        }
    }

    private static JsonArray Of(List<(int Level, string Name)> all, int level) => [.. all.Where(each => each.Level == level).Select(each => JsonValue.Create(each.Name))];
}
