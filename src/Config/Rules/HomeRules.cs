namespace Vantry.Config;

/// <summary>What client and server both reckon with on Cloudrow.</summary>
public static class HomeRules
{
    /// <summary>Where a thing is: on the street, waiting for a place, or a ruin.</summary>
    public const int OnStreet = 1, Waiting = 4, Repairing = 7;

    /// <summary>The vegetable patch, where a guide shows how things are made and gives the first speed-up away.</summary>
    public const int Patch = 600009;

    /// <summary>How much the cupboard holds.</summary>
    /// <param name="attributes">The player's, with the values that are stored for them.</param>
    /// <param name="work">What the elf that works there adds.</param>
    /// <param name="rightTo">What the player's rights add to an attribute: places, or percents.</param>
    public static int Capacity(Tables tables, IEnumerable<(DRAttributeDef? Row, float Stored)> attributes, IEnumerable<AttrNumGroup>? work, Func<int, int> rightTo)
    {
        const int percentRight = 1000, addedRight = 1001;
        var (more, share) = SumOf(AttrType.WarehouseCapacity, attributes, work);
        return (int)Math.Ceiling((tables.DTGlobalConstant.Data.HomeWarehouseStorage + rightTo(addedRight) + more) * (100 + rightTo(percentRight) + 100 * share) / 100);
    }

    /// <summary>How long a study takes.</summary>
    /// <param name="attributes">The player's, with the values that are stored for them.</param>
    /// <param name="work">What the elf that works in the school adds.</param>
    public static int StudySeconds(int seconds, IEnumerable<(DRAttributeDef? Row, float Stored)> attributes, IEnumerable<AttrNumGroup>? work)
    {
        var (less, share) = SumOf(AttrType.TechTreeWaitTime, attributes, work);
        return Math.Max(0, (int)Math.Ceiling((seconds - less) * (100 - 100 * share) / 100));
    }

    /// <summary>What a house can make at a level, in the order in which its levels brought it, and how many at a time.</summary>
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

    /// <summary>What one more place for a batch costs; none when there is no more.</summary>
    public static ItemNumGroup? NextSlot(DRBuildDef house, int slots) => slots < house.MaxQueue ? house.QueueCost.ElementAtOrDefault(slots - house.InitQueue) : null;

    /// <summary>Whether a house has a table, or a track, with this number. They open one after the other.</summary>
    public static bool IsSlotOpen(Tables tables, int buildId, int slot, int level) =>
        tables.DTOrderBlock.Get(buildId, slot) is { } row && row.UnlockCondition <= level;

    /// <summary>How much faster a house makes something: 0.2 saves a fifth of the time.</summary>
    /// <param name="attributes">The player's, with the values that are stored for them.</param>
    /// <param name="work">What the elf that works there adds.</param>
    public static float Productivity(IEnumerable<(DRAttributeDef? Row, float Stored)> attributes, IEnumerable<AttrNumGroup>? work, int buildId, int product) =>
        attributes.Sum(each => each.Row is { AttrType: AttrType.Productivity } row && row.ConfigID == buildId ? row.Value(each.Stored) : 0)
            + (work ?? []).Sum(each => each.Attr_Ref is { } row && (row.AttrType == AttrType.Productivity && row.ConfigID == buildId
                || row.AttrType == AttrType.XXProductivity && row.ConfigID == product) ? row.Value(each.Num) : 0);

    /// <summary>How many more of something come with each batch.</summary>
    public static int MoreOf(int product, IEnumerable<(DRAttributeDef? Row, float Stored)> attributes) =>
        attributes.Sum(each => each.Row is { AttrType: AttrType.XXProductionAdd } row && row.ConfigID == product ? (int)row.Value(each.Stored) : 0);

    /// <summary>How long a batch takes.</summary>
    public static int BatchSeconds(int seconds, float productivity) => Math.Max(0, (int)Math.Round(seconds - productivity * seconds));

    /// <summary>How long something takes that is hurried: no less than has passed.</summary>
    public static int Hurried(int seconds, int by, int passed) => Math.Max(seconds - by, Math.Max(0, passed));

    /// <summary>What the money tree makes in an hour, or holds.</summary>
    /// <param name="type">Which of the two.</param>
    /// <param name="attributes">The player's, with the values that are stored for them.</param>
    /// <param name="work">What the elf that works there adds.</param>
    public static int Yield(AttrType type, IEnumerable<(DRAttributeDef? Row, float Stored)> attributes, IEnumerable<AttrNumGroup>? work)
    {
        var (whole, share) = SumOf(type, attributes, work);
        return (int)Math.Ceiling(whole * (1 + share));
    }

    /// <summary>The coins on the money tree.</summary>
    public static int Stored(int last, int output, long seconds, int limit) =>
        (int)Math.Clamp(last + (long)Math.Ceiling(output * seconds / 3600f), 0, Math.Max(0, limit));

    /// <summary>Brings a count that grows by one from time to time up to now.</summary>
    /// <param name="nextAt">When the next one comes; 0 when none is on its way.</param>
    public static (int Count, int NextAt) Recover(int count, int nextAt, int seconds, int most, long now)
    {
        if (nextAt <= 0 || now < nextAt || seconds <= 0)
        {
            return (count, nextAt);
        }
        int more = (int)((now - nextAt) / seconds) + 1;
        return count + more > most ? (most, 0) : (count + more, nextAt + more * seconds);
    }

    /// <summary>The last row that a table has for something that grows, such as the next reward when all are taken.</summary>
    public static T? NextOrLast<T>(Func<int, T?> row, int reached) where T : class => row(reached + 1) ?? row(reached);

    /// <summary>How much less guests pay after so many of them today.</summary>
    public static DROrderReduce? ReductionOf(Tables tables, int servedToday) =>
        tables.DTOrderReduce.DataList.TakeWhile(row => row.ID <= servedToday).LastOrDefault();

    /// <summary>What a guest pays today.</summary>
    public static int OrderPrice(int price, DROrderReduce? reduction) => (int)MathF.Ceiling((reduction?.ReducePercent ?? 1) * 100 / 100 * price);

    /// <summary>What a tide of guests pays: its copper times the multiplier, and every gift that was passed.</summary>
    public static (float Multiplier, List<int> Gifts) TideRewards(Tables tables, int served)
    {
        DRGuestTideReward[] passed = [.. tables.DTGuestTideReward.DataList.TakeWhile(row => row.ID <= served)];
        return (passed.LastOrDefault()?.RewardMultiplier ?? 1, [.. passed.Select(static row => row.RandomReward).Where(static gift => gift > 0)]);
    }

    /// <summary>How much more of something a house brings, as a share.</summary>
    /// <param name="attributes">The player's, with the values that are stored for them.</param>
    /// <param name="work">What the elf that works there adds.</param>
    public static decimal ShareOf(AttrType type, IEnumerable<(DRAttributeDef? Row, float Stored)> attributes, IEnumerable<AttrNumGroup>? work) =>
        SumOf(type, attributes, work).Share;

    public static int FeastCopper(int copper, decimal bonus) => (int)Math.Ceiling(copper * (100 + 100 * bonus) / 100);

    // What attributes of a kind add up to: whole numbers, and a share.
    private static (int Fixed, decimal Share) SumOf(AttrType type, IEnumerable<(DRAttributeDef? Row, float Stored)> attributes, IEnumerable<AttrNumGroup>? work)
    {
        var sums = attributes.Concat((work ?? []).Select(static each => (Row: each.Attr_Ref, Stored: (float)each.Num)))
            .Where(each => each.Row?.AttrType == type).ToLookup(static each => each.Row!.IsFixedValue, static each => (decimal)each.Row!.Value(each.Stored));
        return (sums[true].Sum(static value => (int)value), sums[false].Sum());
    }
}
