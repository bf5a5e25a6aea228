/*
 * Checks how the coins for the plot are found and spent. Play reports a long row of deeds to the
 * player, and the tests then compare the balance with what C_PLOT_INFO and C_PLOT_UNLOCK answer.
 * Coins are found only from the plot's level on, up to 50 a day, and only while there is something
 * left to unlock.
 */
using GameExpand;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>The main plot: what finds its coins, and what they buy.</summary>
public sealed class StoriesTest() : PlayerTest(GameFunctionType.MainPlot)
{
    private const int c_Deeds = 2000;

    [Fact]
    public void Merges_and_harvests_find_coins_until_the_day_has_given_all()
    {
        m_Player.Data.Level = 5;
        Play();
        Assert.Equal(0, m_Player[CurrencyType.MainPlotCoin]);
        m_Player.Data.Level = Levels.Of(GameFunctionType.MainPlot);
        for (int day = 1; day <= 2; day++)
        {
            Play();
            Assert.Equal((50, 50 * day), (Ask<S_PLOT_INFO>(new C_PLOT_INFO()).DayCurrencyCount, m_Player[CurrencyType.MainPlotCoin]));
            // Coins from other sources are added to the day's number too, but don't reduce how many can be found.
            m_Player.Give((int)CurrencyType.MainPlotCoin, 7, new CommonMap.RESOURCE());
            Assert.Equal(57, Ask<S_PLOT_INFO>(new C_PLOT_INFO()).DayCurrencyCount);
            // Takes the extra coins away again, so that the balance stays at 50 for each day.
            m_Player[CurrencyType.MainPlotCoin] -= 7;
            World.ClockOffset += World.Day;
        }

        Assert.Equal(0, Ask<S_PLOT_INFO>(new C_PLOT_INFO()).DayCurrencyCount);
    }

    [Fact]
    public void The_plot_is_sold_in_its_order_and_a_chapter_pays_with_its_last_part()
    {
        var parts = World.Tables.DTMainPlot.DataList;
        AssertRefused(new C_PLOT_UNLOCK());
        // Exactly enough for the whole plot, so a part that costs too much would make a later one
        // fail.
        m_Player[CurrencyType.MainPlotCoin] = parts.Sum(static part => part.Cost);
        foreach (var part in parts)
        {
            int coins = m_Player[CurrencyType.MainPlotCoin];
            Assert.Equal(part.ID, Ask<S_PLOT_INFO>(new C_PLOT_INFO()).PlotId);
            var bought = Ask<S_PLOT_UNLOCK>(new C_PLOT_UNLOCK());
            Assert.Equal((part.NextID, part.Cost), (bought.PlotId, coins - m_Player[CurrencyType.MainPlotCoin]));
            // Only the last part of each chapter may bring goods.
            Assert.Equal(part == parts.Last(each => each.Chapter == part.Chapter), TravelEvents.Gains(bought.Resource).Any());
        }

        m_Player[CurrencyType.MainPlotCoin] = 100;
        AssertRefused(new C_PLOT_UNLOCK());
        // When the whole plot is unlocked, no more coins are found.
        Play();
        Assert.Equal(100, m_Player[CurrencyType.MainPlotCoin]);
    }

    /// <summary>
    /// Alternates merges and harvests, often enough to reach the daily limit although not every
    /// deed finds a coin.
    /// </summary>
    private void Play()
    {
        for (int i = 0; i < c_Deeds; i++)
        {
            m_Player.ReportDeed(i % 2 == 0 ? Condition.Match : Condition.HarvestFrom);
        }
    }
}
