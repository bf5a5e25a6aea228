using System.Globalization;

namespace Vantry.Config;

/// <summary>What friends give each other, and how much closer it brings them.</summary>
public static class GiftRules
{
    /// <summary>Bought on the spot, or something that the giver had.</summary>
    public const int Bought = 1, Own = 2;

    /// <summary>The first level of closeness that brings something.</summary>
    public const int FirstReward = 2;

    /// <summary>How many things of one's own a friend may be given in a day.</summary>
    /// <param name="level">How close the two are.</param>
    public static int ADay(Tables tables, int level) =>
        tables.DTGlobalConstant.Data.GiftTimesLimit + (tables.DTIntimacyLevel.GetOrDefault(level)?.GiveGiftAdd ?? 0);

    /// <summary>How much closer one of them brings two friends; 0 for what is no gift.</summary>
    public static int ClosenessOf(DRItemDef? thing) => thing?.CustomFunction == Categories.FriendGifts
        && int.TryParse(thing.CustomParameter, NumberStyles.Integer, CultureInfo.InvariantCulture, out int closeness) ? closeness : 0;
}
