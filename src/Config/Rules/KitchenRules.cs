using System.Diagnostics.CodeAnalysis;

namespace Vantry.Config;

/// <summary>A level of a kitchen's skill. Each type of kitchen has its own levels.</summary>
/// <param name="KitchenExp">The experience that is needed for the next level, counted from the first dish on.</param>
/// <param name="Reward">What the player got when the kitchen reached this level.</param>
public sealed record CookingLevel(
    int Level,
    int KitchenExp,
    List<ConditionParam> LvUpCondition,
    ItemNumGroup? ConsumedCurrency,
    List<ItemNumGroup> ConsumedItem,
    List<int> Reward,
    AttrNumGroup? Attr
);

/// <summary>The rules of kitchens, for client and server.</summary>
public static class KitchenRules
{
    public static FoodType[] FoodTypesOf(BuildType kitchen) =>
        kitchen switch
        {
            BuildType.Kitchen => [FoodType.Dishes],
            BuildType.CookieKitchen => [FoodType.Cookies, FoodType.Drinks],
            _ => [],
        };

    /// <summary>The row of a level; null if there is none.</summary>
    public static CookingLevel? LevelOf(Tables tables, BuildType kitchen, int level)
    {
        if (kitchen == BuildType.CookieKitchen)
        {
            return tables.DTKitchenLevel1.GetOrDefault(level) is { } cookies
                ? new CookingLevel(
                    level,
                    cookies.KitchenExp,
                    cookies.LvUpCondition,
                    cookies.ConsumedCurrency,
                    cookies.ConsumedItem,
                    cookies.Reward,
                    cookies.Attr
                )
                : null;
        }

        return tables.DTKitchenLevel.GetOrDefault(level) is { } row
            ? new CookingLevel(level, row.KitchenExp, row.LvUpCondition, row.ConsumedCurrency, row.ConsumedItem, row.Reward, row.Attr)
            : null;
    }

    /// <summary>For how many portions there are enough ingredients.</summary>
    public static int MaxPortions(DRHomeItemDef recipe, Func<int, int> count) =>
        recipe.ProductNeeded.Select(need => need.Num > 0 ? count(need.ID) / need.Num : 0).DefaultIfEmpty(int.MaxValue).Min();

    /// <summary>Whether the cupboard has room for a dish. One place more than the portions must be free, because a lucky cook makes one more.</summary>
    public static bool HasRoomFor(DRHomeItemDef dish, int portions, int room) => !dish.TakeUpSpace || portions < room;

    /// <summary>Whether copies of a recipe bring it another star.</summary>
    public static bool TakesCopies([NotNullWhen(true)] DRCookbookStarUp? row) => row is { ConsumedBook: not 0 };

    /// <summary>For what a good is sold; 0 if nobody buys it. Copies of a recipe can be sold when it has all its stars.</summary>
    /// <param name="stars">The stars of the recipe, if it is one.</param>
    public static int PriceOf(Tables tables, DRHomeItemDef good, int stars) =>
        good.HomeItemType == HomeItemType.Cookbook && (stars < 1 || TakesCopies(tables.DTCookbookStarUp.Get(good.ID, stars)))
            ? 0
            : good.WareHousePrice;

    /// <summary>Whether a recipe can have its next star.</summary>
    public static bool CanStarUp(DRCookbookStarUp? row, int stars, Func<int, int> count) =>
        TakesCopies(row)
        && stars >= 1
        && (row.ConsumedCurrency is not { } price || count(price.ID) >= price.Num)
        && count(row.HomeItemID) >= row.ConsumedBook;

    /// <summary>Whether the handbook can have its next level.</summary>
    public static bool CanRaiseHandbook(Tables tables, int level, int points) =>
        tables.DTFoodBookLevel.GetOrDefault(level + 1) != null
        && tables.DTFoodBookLevel.GetOrDefault(level) is { } row
        && points >= row.Point;
}
