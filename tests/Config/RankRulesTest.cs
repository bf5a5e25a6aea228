/*
 * Checks that the places of prizes in rankings and in the ball game follow one another without a
 * gap or an overlap.
 */
using Vantry.Config;

namespace Vantry.Tests.Config;

/// <summary>The prizes of rankings, as the tables have them.</summary>
public sealed class RankRulesTest
{
    /// <summary>
    /// Bands 1-1, 2-3 and 4-10 must begin at 1 and then at the ends plus one, 2 and 4. A list
    /// without bands fails, as the 1 is expected anyway. The key is on both sides so that a failure
    /// names the list.
    /// </summary>
    [Fact]
    public void No_place_between_two_prizes_goes_without_or_has_both()
    {
        var tables = Content.Tables;
        var lists = tables.DTRankConfig.DataList.ToDictionary(
            static row => $"ranking {row.RankID}",
            row => RankRules.BandsOf(tables, row.RankID).Select(static band => (band.Start, band.End)).ToArray()
        );
        lists.Add("ball game", [.. tables.DTElevenMatchRank.DataList.Select(static row => ((int)row.Rank.X, (int)row.Rank.Y))]);
        // Each begins where the last one has ended.
        Assert.All(
            lists,
            static list =>
                Assert.Equal(
                    (list.Key, string.Join(' ', list.Value.Select(static band => band.End + 1).SkipLast(1).Prepend(1))),
                    (list.Key, string.Join(' ', list.Value.Select(static band => band.Start)))
                )
        );
    }
}
