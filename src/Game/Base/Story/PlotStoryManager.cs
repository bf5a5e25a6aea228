using User;

namespace Vantry.Game;

/// <summary>The lines of the stories, and how much of the opening story the player has seen.</summary>
public sealed class PlotStoryManager : MonoSingLeton<PlotStoryManager>
{
    private const int c_SeenAnimations = 1;

    public static List<DRPlot> GetPlotStoryDic(int storyId)
    {
        if (!ConfigDataManager.Instance.PlotStoryDicts.TryGetValue(storyId, out var lines))
        {
            Log.Error($"配置StoryId{storyId}读取不到对应剧情配置");
            return [];
        }

        return [.. lines.Select(static id => GameEntry.ConfigTable.Tables.DTPlot[id])];
    }

    public void OnRECORD_EXTEND_INFO(int key) =>
        Scope.Ask(
            new C_RECORD_EXTEND_INFO { Type = c_SeenAnimations, Key = key },
            static (S_RECORD_EXTEND_INFO reply) => UserDataManager.Instance.SetVideoPlayback(reply.Key)
        );
}
