namespace Vantry.Config;

/// <summary>How much gold and wood a player can have. Other currencies have no limit.</summary>
public static class PurseRules
{
    /// <summary>The limit without storehouses, rights and attributes.</summary>
    public static int InitialCapacity(CurrencyType type) => type == CurrencyType.Gold ? 5000 : 1500;

    /// <summary>The limit without rights and attributes.</summary>
    /// <param name="things">The items on living land. Storehouses raise the limit.</param>
    public static int BaseCapacity(Tables tables, CurrencyType type, IEnumerable<int> things)
    {
        var storehouse = type == CurrencyType.Gold ? Categories.ZhenZhuHouse : Categories.SongMuHouse;
        return InitialCapacity(type)
            + things
                .Select(tables.DTItemDef.GetOrDefault)
                .Sum(row => row?.CustomFunction == storehouse ? ParameterText.Number(row.CustomParameter) : 0);
    }

    /// <summary>The limit. Client and server must both calculate with floats, or the results would differ: 1689 instead of 1690.</summary>
    public static int Capacity(CurrencyType type, int baseRoom, Bonuses bonuses)
    {
        var bonus =
            type == CurrencyType.Gold
                ? bonuses.WithRights(AttrType.GoldCapacity, AttributeId.GoldRoom, AttributeId.GoldShare)
                : bonuses.WithRights(AttrType.WoodCapacity, AttributeId.WoodRoom, AttributeId.WoodShare);
        return (int)((float)(1 + bonus.ExactShare) * (baseRoom + (int)bonus.Amount));
    }

    /// <summary>The price that a group of rewards stands for.</summary>
    public static List<ItemNumGroup> PriceOf(Tables tables, int group) =>
        [.. (tables.DTRewardGroup.GetOrDefault(group)?.RewardList ?? []).Select(static part => new ItemNumGroup(part[0].ID, part[0].Num))];
}
