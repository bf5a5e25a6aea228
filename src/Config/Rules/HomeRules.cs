namespace Vantry.Config;

/// <summary>The rules and calculations for Cloudrow, for client and server.</summary>
public static class HomeRules
{
    /// <summary>The size of the cupboard.</summary>
    public static int WarehouseCapacity(Tables tables, Bonuses bonuses)
    {
        const int percentRight = 1000;
        const int addedRight = 1001;
        return (int)
            Math.Ceiling(
                bonuses
                    .WithRights(AttrType.WarehouseCapacity, addedRight, percentRight)
                    .ApplyTo(tables.DTGlobalConstant.Data.HomeWarehouseStorage)
            );
    }

    /// <summary>How long a study takes.</summary>
    public static int StudySeconds(int seconds, Bonuses bonuses) =>
        Math.Max(0, (int)Math.Ceiling(bonuses.Of(AttrType.TechTreeWaitTime).Shorten(seconds)));

    /// <summary>The goods that a house can make at a level, in the order in which the levels unlock them, and how many of each at a time.</summary>
    public static Dictionary<int, int> Formulas(Tables tables, DRBuildDef house, int level)
    {
        var formulas = new Dictionary<int, int>();
        for (int reached = 1; reached <= level; reached++)
        {
            foreach (int id in tables.DTBuildLevel.Get(house.BuildID, reached)?.UnlockItem ?? [])
            {
                formulas[id] = house.BuildProduct.Find(product => product.ID == id)?.Num ?? 1;
            }
        }

        return formulas;
    }

    /// <summary>The price of one more place for a batch; null if the house has the most.</summary>
    public static ItemNumGroup? NextSlotPrice(DRBuildDef house, int slots) =>
        slots < house.MaxQueue ? house.QueueCost.ElementAtOrDefault(slots - house.InitQueue) : null;

    /// <summary>Whether the house has the table or track with this number at a level.</summary>
    public static bool IsSlotOpen(Tables tables, int buildId, int slot, int level) =>
        tables.DTOrderBlock.Get(buildId, slot) is { } row && row.UnlockCondition <= level;

    /// <summary>How long a batch takes.</summary>
    public static int BatchSeconds(DRHomeItemDef product, int buildId, Bonuses bonuses)
    {
        float saved = bonuses.Of(AttrType.Productivity, buildId).Share + bonuses.Of(AttrType.XXProductivity, product.ID).Share;
        return Math.Max(0, (int)Math.Round(product.ProductTime - saved * product.ProductTime));
    }

    /// <summary>The total time of something after a speed-up. It is never less than the time that has passed.</summary>
    public static int SecondsAfterSpeedUp(int seconds, int by, int passed) => Math.Max(seconds - by, Math.Max(0, passed));

    /// <summary>How much copper the money tree grows in an hour, or how much it can hold.</summary>
    /// <param name="type">Which of the two.</param>
    public static int MoneyTreeValue(AttrType type, Bonuses bonuses) => (int)Math.Ceiling(bonuses.Of(type).ApplyTo(0));

    /// <summary>The number of coins on the money tree now.</summary>
    public static int MoneyTreeCoins(int last, int output, long seconds, int limit) =>
        (int)Math.Clamp(last + (long)Math.Ceiling(output * seconds / 3600f), 0, Math.Max(0, limit));

    /// <summary>Updates a count that rises by one after each period.</summary>
    /// <param name="nextAt">When it rises next; 0 if it doesn't.</param>
    public static (int Count, int NextAt) Recover(int count, int nextAt, int seconds, int limit, long now)
    {
        if (nextAt <= 0 || now < nextAt || seconds <= 0)
        {
            return (count, nextAt);
        }

        int added = (int)((now - nextAt) / seconds) + 1;
        return count + added > limit ? (limit, 0) : (count + added, nextAt + added * seconds);
    }

    /// <summary>The row after the one that was reached, or that one itself if it is the last.</summary>
    public static T? NextOrLast<T>(Func<int, T?> row, int reached)
        where T : class => row(reached + 1) ?? row(reached);

    /// <summary>By how much guests pay less after this number of them today; null if they don't.</summary>
    public static DROrderReduce? ReductionOf(Tables tables, int servedToday) =>
        tables.DTOrderReduce.DataList.TakeWhile(row => row.ID <= servedToday).LastOrDefault();

    /// <summary>What a guest pays after today's reduction.</summary>
    public static int OrderPrice(int price, DROrderReduce? reduction) =>
        (int)MathF.Ceiling((reduction?.ReducePercent ?? 1) * 100 / 100 * price);

    /// <summary>The rewards of a tide of guests: the factor for its copper, and the gifts for all numbers of guests that were reached.</summary>
    public static (float Multiplier, List<int> Gifts) TideRewards(Tables tables, int served)
    {
        DRGuestTideReward[] passed = [.. tables.DTGuestTideReward.DataList.TakeWhile(row => row.ID <= served)];
        return (
            passed.LastOrDefault()?.RewardMultiplier ?? 1,
            [.. passed.Select(static row => row.RandomReward).Where(static gift => gift > 0)]
        );
    }

    public static int FeastCopper(int copper, decimal bonus) => (int)Math.Ceiling(copper * (100 + 100 * bonus) / 100);
}
