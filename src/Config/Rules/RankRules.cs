namespace Vantry.Config;

/// <summary>The rules for rankings and their prizes.</summary>
public static class RankRules
{
    private const int c_DefaultPlaces = 100;

    /// <summary>How many places a list shows.</summary>
    public static int PlaceCountOf(DRRankConfig row) => row.RankNum == 0 ? c_DefaultPlaces : row.RankNum;

    public static IEnumerable<DRRankReward> BandsOf(Tables tables, int rankId) =>
        tables.DTRankReward.DataList.Where(row => row.RankID == rankId && row.RewardItem > 0);

    /// <summary>The prize for a place. Some need a score too; a player with less gets the next prize.</summary>
    public static DRRankReward? PrizeOf(Tables tables, int rankId, int place, int score) =>
        BandsOf(tables, rankId).FirstOrDefault(row => (row.End == 0 || place <= row.End) && score >= row.NeedPoint);
}
