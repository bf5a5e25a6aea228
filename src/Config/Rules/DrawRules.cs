namespace Vantry.Config;

/// <summary>What both sides reckon with when something is drawn from a prize pool.</summary>
public static class DrawRules
{
    /// <summary>How a draw is paid, as its request says.</summary>
    public const int Free = 1, Paid = 2;

    /// <summary>So many at once, or one.</summary>
    public const int Many = 10;

    /// <summary>When the next single draw costs nothing; none for today when all of them are used.</summary>
    public static int? FreeAt(DRPrizePool pool, int used, int lastAt) => used < pool.FreeDrawCount ? lastAt + pool.FreeInterval : null;

    public static bool MayDraw(DRPrizePool pool, int today, int count) => pool.DayLimit < 1 || today + count <= pool.DayLimit;

    /// <summary>Every prize of a pool with its chance, in percent. What is certain after many draws comes on top.</summary>
    public static IEnumerable<(DRPrizeList Prize, float Chance)> OddsOf(Tables tables, DRPrizePool pool)
    {
        float all = pool.RewardWeightGroup.Sum(static group => group.Chance);
        return pool.RewardWeightGroup.SelectMany(group =>
        {
            var prizes = PrizesOf(tables, group.GroupID);
            float weights = prizes.Sum(static prize => prize.ItemWeight);
            return prizes.Select(prize => (prize, group.Chance / all * (prize.ItemWeight / weights) * 100));
        });
    }

    public static DRPrizeList[] PrizesOf(Tables tables, int group) => [.. tables.DTPrizeList.DataList.Where(prize => prize.WeightGroup == group)];
}
