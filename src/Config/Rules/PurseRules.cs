namespace Vantry.Config;

/// <summary>How much gold and wood a player has room for. Other currencies know no limit.</summary>
public static class PurseRules
{
    /// <summary>Without storehouses, rights and attributes.</summary>
    public static int SmallestRoom(CurrencyType type) => type == CurrencyType.Gold ? 3000 : 1500;

    /// <summary>Without what rights and attributes add.</summary>
    /// <param name="things">What stands on living land: storehouses make room for more.</param>
    public static int BaseOf(Tables tables, CurrencyType type, IEnumerable<int> things)
    {
        var storehouse = type == CurrencyType.Gold ? Categories.ZhenZhuHouse : Categories.SongMuHouse;
        return SmallestRoom(type) + things.Select(tables.DTItemDef.GetOrDefault)
            .Sum(row => row?.CustomFunction == storehouse ? ParameterText.Number(row.CustomParameter) : 0);
    }

    public static AttrType AttributeOf(CurrencyType type) => type == CurrencyType.Gold ? AttrType.GoldCapacity : AttrType.WoodCapacity;

    /// <summary>The attributes to which rights add: amounts, and percents.</summary>
    public static (int Added, int Percent) RightsOf(CurrencyType type) => type == CurrencyType.Gold ? (5, 6) : (7, 8);

    /// <summary>In 32-bit floats, on both sides: 1689, not 1690.</summary>
    /// <param name="added">What rights and attributes add.</param>
    /// <param name="percent">What they add to a hundred percent.</param>
    public static int Capacity(int baseRoom, int added, float percent)
    {
        float factor = (percent + 100) / 100;
        return (int)(factor * (added + baseRoom));
    }

    /// <summary>What a step costs whose price is a group of rewards.</summary>
    public static List<ItemNumGroup> PriceOf(Tables tables, int group) =>
        [.. (tables.DTRewardGroup.GetOrDefault(group)?.RewardList ?? []).Select(static part => new ItemNumGroup(part[0].ID, part[0].Num))];
}
