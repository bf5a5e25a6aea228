namespace Vantry.Game;

/// <summary>The stories: their lines, in the order in which they are told.</summary>
public sealed class PlotStoryManager : SingLeton<PlotStoryManager>
{
    public static List<DRPlot> GetPlotStoryDic(int storyId)
    {
        if (!ConfigDataManager.Instance.PlotStoryDicts.TryGetValue(storyId, out var lines))
        {
            Log.Error($"配置StoryId{storyId}读取不到对应剧情配置");
            return [];
        }
        return [.. lines.Select(static id => GameEntry.ConfigTable.Tables.DTPlot[id])];
    }
}
