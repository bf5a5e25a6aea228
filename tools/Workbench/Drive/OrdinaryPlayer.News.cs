using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

// Lists what the player meets for the first time, to tell how the days differ.
public sealed partial class OrdinaryPlayer
{
    private readonly HashSet<(string Kind, string Name)> m_Known = [];

    private void UpdateAreaCount() =>
        m_Areas =
            MapMgr.Instance.MapId != Map.Island
                ? m_Areas
                : Rows.DTFogArea.DataList.Count(static area => area.UnlockCondition == Condition.Power) - FogMgr.Instance.FogAreaDic.Count;

    /// <summary>Returns what has become known since the last call, grouped by kind.</summary>
    private string DescribeNewDiscoveries() =>
        string.Join(
            "; ",
            ListDiscoveries()
                .Where(m_Known.Add)
                .GroupBy(static news => news.Kind, static news => news.Name)
                .Select(static kind => $"{kind.Count()} {kind.Key} ({string.Join(", ", kind.Take(c_MaxTold))})")
        );

    private IEnumerable<(string Kind, string Name)> ListDiscoveries()
    {
        var player = UserDataManager.Instance;
        Func<int, string> names = GameResourceMgr.GetResourceName;
        return
        [
            .. IllustratedManager.Instance.m_HandbookCollectedConfigIds.Select(id =>
                (Rows.DTElfConfig.GetOrDefault(id) == null ? "things" : "elves", names(id))
            ),
            .. TravelMgr
                .Instance.PostcardBookItemDataDic.Where(static card => card.Value.IsUnlock)
                .Select(static card => ("postcards", Texts.Get(card.Value.Postcard.PostCardName))),
            .. player.UserCurrentHavePartTypeDicts.Values.SelectMany(static parts => parts).Select(id => ("clothes", names(id))),
            .. player.eLF_DRESS_INFOs.Select(dress => ("dresses", names(dress.ItemId))),
            .. Enum.GetValues<UserPersonalityType>()
                .SelectMany(player.GetUnlockedUserPersonalityConfigIds)
                .Select(id => ("frames and titles", names(id))),
            .. CookingMgr
                .Instance.Cookbooks.Values.Where(static book => book.IsDevelopment)
                .Select(book => ("recipes", names(book.CookbookDef.FoodID))),
            .. Rows.DTStageList.DataList.Where(StageChapterMgr.Instance.CheckLevelPassed).Select(static stage => ("stages", $"{stage.ID}")),
            .. Rows
                .DTMainPlot.DataList.TakeWhile(static session => session.ID != MainPlotMgr.Instance.CurPlotID)
                .Select(static session => ("letters", $"{session.ID}")),
            .. Rows.DTFogArea.DataList.Take(m_Areas).Select(static area => ("areas", $"{area.Id}")),
            .. m_Forms.Select(static form => ("pages", form)),
        ];
    }
}
