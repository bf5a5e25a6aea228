namespace Vantry.Config;

/// <summary>The rules for drawing from prize pools, for client and server.</summary>
public static class DrawRules
{
    /// <summary>How a draw is paid, as the request names it.</summary>
    public const int Free = 1;
    public const int Paid = 2;

    /// <summary>The number of prizes in a large draw.</summary>
    public const int LargeDrawCount = 10;

    /// <summary>When the next single draw is free; null if today's free draws are used up.</summary>
    public static int? FreeAt(DRPrizePool pool, int used, int lastAt) => used < pool.FreeDrawCount ? lastAt + pool.FreeInterval : null;

    public static bool MayDraw(DRPrizePool pool, int today, int count) => pool.DayLimit < 1 || today + count <= pool.DayLimit;

    /// <summary>All prizes of a pool with their chances in percent. Guaranteed prizes aren't included in the chances.</summary>
    public static IEnumerable<(DRPrizeList Prize, float Chance)> OddsOf(Tables tables, DRPrizePool pool)
    {
        float totalChance = pool.RewardWeightGroup.Sum(static group => group.Chance);
        return pool.RewardWeightGroup.SelectMany(group =>
        {
            var prizes = PrizesOf(tables, group.GroupID);
            float totalWeight = prizes.Sum(static prize => prize.ItemWeight);
            return prizes.Select(prize => (prize, group.Chance / totalChance * (prize.ItemWeight / totalWeight) * 100));
        });
    }

    public static DRPrizeList[] PrizesOf(Tables tables, int group) =>
        [.. tables.DTPrizeList.DataList.Where(prize => prize.WeightGroup == group)];
}
