using Vantry.Config;

namespace Vantry.Tests.Config;

/// <summary>The rules of Cloudrow, with the tables of the game.</summary>
public sealed class HomeRulesTest
{
    private static readonly Tables s_Tables = Content.Tables;

    [Theory]
    // How many guests were served today, and what a guest pays then instead of 101.
    [InlineData(0, 101)]
    [InlineData(19, 101)]
    [InlineData(20, 91)]
    [InlineData(30, 81)]
    [InlineData(44, 81)]
    [InlineData(45, 61)]
    [InlineData(200, 61)]
    public void Guests_pay_less_after_a_busy_day(int served, int price) =>
        Assert.Equal(price, HomeRules.OrderPrice(101, HomeRules.ReductionOf(s_Tables, served)));

    [Theory]
    [InlineData(0, 1, 0)]
    [InlineData(4, 1, 0)]
    [InlineData(5, 1.1, 1)]
    [InlineData(14, 1.2, 1)]
    [InlineData(15, 1.35, 2)]
    [InlineData(30, 2, 4)]
    public void A_tide_pays_more_the_longer_it_was(int served, float multiplier, int gifts)
    {
        var rewards = HomeRules.TideRewards(s_Tables, served);
        Assert.Equal((multiplier, gifts), (rewards.Multiplier, rewards.Gifts.Count));
    }

    [Theory]
    // One more comes every 100 seconds, up to 3. The values are the count and the time of the next before, and both at the time 1000.
    [InlineData(1, 1001, 1, 1001)]
    [InlineData(1, 1000, 2, 1100)]
    [InlineData(0, 801, 2, 1001)]
    [InlineData(1, 901, 2, 1001)]
    [InlineData(1, 900, 3, 1100)]
    [InlineData(0, 700, 3, 0)]
    [InlineData(2, 1, 3, 0)]
    [InlineData(5, 0, 5, 0)]
    public void What_was_used_up_comes_back_one_by_one(int count, int nextAt, int expected, int expectedNext) =>
        Assert.Equal((expected, expectedNext), HomeRules.Recover(count, nextAt, 100, 3, 1000));

    [Fact]
    public void Coins_grow_by_the_hour_and_work_that_is_hurried_is_never_over_before_now()
    {
        Assert.Equal(
            [7, 27, 50, 0],
            new[]
            {
                HomeRules.MoneyTreeCoins(7, 20, 0, 50),
                HomeRules.MoneyTreeCoins(7, 20, 3600, 50),
                HomeRules.MoneyTreeCoins(7, 20, 36000, 50),
                HomeRules.MoneyTreeCoins(7, 20, 3600, 0),
            }
        );
        Assert.Equal(
            [50, 30, 30],
            new[]
            {
                HomeRules.SecondsAfterSpeedUp(60, 10, 30),
                HomeRules.SecondsAfterSpeedUp(60, 30, 30),
                HomeRules.SecondsAfterSpeedUp(60, 60, 30),
            }
        );
    }
}
