namespace Vantry.Config;

/// <summary>A level of cooking. Each kitchen has its own.</summary>
/// <param name="KitchenExp">What it takes to leave it, counted from the first dish on.</param>
/// <param name="Reward">What came with it.</param>
public sealed record CookingLevel(
    int Level, int KitchenExp, List<ConditionParam> LvUpCondition, ItemNumGroup? ConsumedCurrency, List<ItemNumGroup> ConsumedItem, List<int> Reward, AttrNumGroup? Attr);

/// <summary>What client and server both reckon with in kitchens.</summary>
public static class KitchenRules
{
    public static FoodType[] FoodTypesOf(BuildType kitchen) => kitchen switch
    {
        BuildType.Kitchen => [FoodType.Dishes],
        BuildType.CookieKitchen => [FoodType.Cookies, FoodType.Drinks],
        _ => []
    };

    /// <summary>None where the table ends.</summary>
    public static CookingLevel? LevelOf(Tables tables, BuildType kitchen, int level) => kitchen == BuildType.CookieKitchen
        ? tables.DTKitchenLevel1.GetOrDefault(level) is { } tea
            ? new CookingLevel(level, tea.KitchenExp, tea.LvUpCondition, tea.ConsumedCurrency, tea.ConsumedItem, tea.Reward, tea.Attr) : null
        : tables.DTKitchenLevel.GetOrDefault(level) is { } row
            ? new CookingLevel(level, row.KitchenExp, row.LvUpCondition, row.ConsumedCurrency, row.ConsumedItem, row.Reward, row.Attr) : null;

    /// <summary>How many portions there is enough for.</summary>
    public static int MostPortions(DRHomeItemDef recipe, Func<int, int> count) =>
        recipe.ProductNeeded.Select(need => need.Num > 0 ? count(need.ID) / need.Num : 0).DefaultIfEmpty(int.MaxValue).Min();

    /// <summary>One place more than there are portions has to be free: a lucky cook gets two for one.</summary>
    public static bool IsRoomFor(DRHomeItemDef dish, int portions, int room) => !dish.TakeUpSpace || portions < room;

    /// <summary>Whether a recipe can have its next star.</summary>
    public static bool CanStarUp(DRCookbookStarUp? row, int stars, Func<int, int> count) => row is { ConsumedBook: not 0 } && stars >= 1
        && (row.ConsumedCurrency is not { } price || count(price.ID) >= price.Num) && count(row.HomeItemID) >= row.ConsumedBook;

    /// <summary>Whether the handbook can have its next level.</summary>
    public static bool CanRaiseHandbook(Tables tables, int level, int points) =>
        tables.DTFoodBookLevel.GetOrDefault(level + 1) != null && tables.DTFoodBookLevel.GetOrDefault(level) is { } row && points >= row.Point;
}
