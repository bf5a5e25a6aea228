using System.Globalization;

namespace Vantry.Config;

/// <summary>The rules for gifts between friends.</summary>
public static class GiftRules
{
    /// <summary>The types of gifts: bought for a friend, or something that the giver had.</summary>
    public const int Bought = 1;
    public const int Own = 2;

    /// <summary>The lowest level of closeness with a reward.</summary>
    public const int FirstRewardLevel = 2;

    /// <summary>How many of their own things players can give to a friend in a day.</summary>
    /// <param name="level">The level of closeness of the two.</param>
    public static int DailyLimit(Tables tables, int level) =>
        tables.DTGlobalConstant.Data.GiftTimesLimit + (tables.DTIntimacyLevel.GetOrDefault(level)?.GiveGiftAdd ?? 0);

    /// <summary>By how much a gift raises the closeness; 0 if the thing can't be given.</summary>
    public static int ClosenessOf(DRItemDef? thing) =>
        thing?.CustomFunction == Categories.FriendGifts
        && int.TryParse(thing.CustomParameter, NumberStyles.Integer, CultureInfo.InvariantCulture, out int closeness)
            ? closeness
            : 0;
}
