/*
 * Cooks dishes in two types of kitchen and raises the cooking skill of each. A kitchen's skill is
 * kept in KitchensData by BuildID and is separate from the house level, which Houses raises. Cook
 * checks everything, pays the ingredients, draws the lucky extras and adds experience to both the
 * recipe and the skill. That experience raises no level by itself: the player asks for it through
 * Raise, which pays and then hands out the new level's rewards.
 */
using Home;
using HomeBuild;

namespace Vantry.Server;

/// <summary>Kitchens, where the player's elves cook dishes.</summary>
internal sealed class Kitchens : Facility
{
    /// <summary>
    /// The GameStatus that counts as a won game; any other value counts as not won.
    /// </summary>
    private const int c_Perfect = 1;
    private const int c_TripleFactor = 3;

    /// <summary>
    /// The base constructor registers this one object for both types, so methods must take the type
    /// from the house they are given.
    /// </summary>
    public Kitchens()
        : base(BuildType.Kitchen, BuildType.CookieKitchen)
    {
        OnCommand<C_HOME_KITCHEN_COOKBOOK, S_HOME_KITCHEN_COOKBOOK>(Cook);
        OnCommand<C_HOME_CULINARY_LEVEL_UP, S_HOME_CULINARY_LEVEL_UP>(Raise);
        Conditions.AddMeasure(Condition.KitchenLevel, static (player, _) => SkillOf(player, BuildType.Kitchen));
        Conditions.AddMeasure(Condition.KitchenLevel1, static (player, _) => SkillOf(player, BuildType.CookieKitchen));
    }

    /// <summary>All recipes that the player knows.</summary>
    public static IEnumerable<DRCookbook> RecipesOf(Player player) =>
        player.Get<KitchensData>().Recipes.Keys.Select(World.Tables.DTCookbook.GetByCookbookID).OfType<DRCookbook>();

    /// <summary>Whether any of the player's kitchens is good enough for a recipe.</summary>
    public static bool CanCook(Player player, DRCookbook recipe) => House.All(player).Any(house => CanCook(house, recipe));

    /// <summary>
    /// Kitchens are added to a list, one entry each, since a street can have both types. The level
    /// sent is the cooking skill, not the house level.
    /// </summary>
    public override void Describe(House house, BUILD_INFO info) =>
        info.KitchenCookingData.Add(
            new KITCHEN_COOKING_DATA
            {
                BuildItemId = house.Item.ItemId,
                ConfigId = house.Row.BuildID,
                Location = house.Item.Location,
                ElfId = house.Data.ElfId,
                Level = SkillOf(house).Level,
                Exp = SkillOf(house).Experience,
            }
        );

    /// <summary>
    /// A kitchen starts with skill level 1, and its rewards are due on repair, since Raise only
    /// gives those of later levels.
    /// </summary>
    public override void OnRepaired(House house, RESOURCE resource) => GiveSkillRewards(house, resource);

    /// <summary>
    /// Creates the skill at level 1 on first use, even when a query asks. The stored object itself
    /// is returned, so changes made to it are kept.
    /// </summary>
    private static SkillData SkillOf(House house)
    {
        var skills = house.Player.Get<KitchensData>().Skills;
        if (!skills.TryGetValue(house.Row.BuildID, out var skill))
        {
            skill = new SkillData { Level = 1 };
            skills.Add(house.Row.BuildID, skill);
        }

        return skill;
    }

    /// <summary>
    /// The best skill among the player's houses of this type, or 0 without such a house. A ruin
    /// counts with its stored skill.
    /// </summary>
    private static int SkillOf(Player player, BuildType kind) =>
        House.All(player).Where(house => house.Row.BuildType == kind).Select(static house => SkillOf(house).Level).DefaultIfEmpty().Max();

    private static bool CanCook(House house, DRCookbook recipe) =>
        !house.IsRuin && KitchenRules.FoodTypesOf(house.Row.BuildType).Contains(recipe.FoodType) && SkillOf(house).Level >= recipe.Level;

    /// <summary>
    /// All refusals come before the first payment. The random draws come after them, so a refused
    /// request draws nothing.
    /// </summary>
    private static S_HOME_KITCHEN_COOKBOOK Cook(Player player, C_HOME_KITCHEN_COOKBOOK request)
    {
        var house = House.RequireRepaired(player, request.BuildItemId, BuildType.Kitchen, BuildType.CookieKitchen);
        var recipe = World.Tables.DTCookbook.GetByCookbookID(request.CookbookId);
        Refused.Unless(
            recipe != null && CanCook(house, recipe) && player.Get<KitchensData>().Recipes.ContainsKey(request.CookbookId),
            Refusal.Condition,
            $"This kitchen can't cook {request.CookbookId}, or the player doesn't know the recipe."
        );
        var known = player.Get<KitchensData>().Recipes[request.CookbookId];
        // A mastered recipe can be cooked several times at once, and then without the game for a perfect dish.
        bool isMastered = known.Experience >= recipe.ProficiencyNeeded;
        bool isGameWon = request.GameStatus == c_Perfect;
        // A mastered recipe allows any quantity from 1 but no won game; any other allows exactly
        // 1, with or without the win. So 3 portions of an unmastered recipe are refused, and so is
        // a mastered one with a won game.
        Refused.Unless(
            request.Quantity >= 1 && (isMastered ? !isGameWon : request.Quantity == 1),
            Refusal.Mismatch,
            $"{request.Quantity} portions can't be cooked: several need a mastered recipe, and are cooked without the game."
        );
        // Asks for the ingredients of all portions, because a refund is only drawn later and can't
        // be counted on.
        Refused.Unless(
            request.Quantity <= KitchenRules.MaxPortions(recipe.CookbookID_Ref!, player.CountOf),
            Refusal.NotEnough,
            $"There are too few ingredients for {request.Quantity} portions of {request.CookbookId}."
        );
        Refused.Unless(
            KitchenRules.HasRoomFor(recipe.FoodID_Ref!, request.Quantity, Warehouse.FreeSpaceOf(player)),
            Refusal.Place,
            $"The warehouse has no room for {request.Quantity} dishes."
        );
        var reply = new S_HOME_KITCHEN_COOKBOOK
        {
            Resource = new RESOURCE(),
            BuildItemId = request.BuildItemId,
            CookbookId = request.CookbookId,
            GameStatus = request.GameStatus,
            CookRefundQuantity = DrawSuccesses(request.Quantity, house.ShareOf(AttrType.CookRefund)),
        };
        // A refunded portion is simply not charged. For 5 portions with 2 refunded, an ingredient
        // needed 3 times costs 3 * (5 - 2) = 9.
        foreach (var need in recipe.CookbookID_Ref!.ProductNeeded)
        {
            player.Pay(need.ID, need.Num * (request.Quantity - reply.CookRefundQuantity), reply.Resource);
        }

        // A tripled portion already counts once in Quantity, so it adds two more: 5 portions with
        // 2 tripled make 5 + 2 * 2 = 9 dishes. A won game means a single portion, which makes 2
        // dishes, or 6 if it was tripled.
        int tripled = DrawSuccesses(request.Quantity, house.ShareOf(AttrType.TripleCookProbability));
        int dishes = request.Quantity + (c_TripleFactor - 1) * tripled;
        if (isGameWon)
        {
            dishes *= 2;
        }

        // CeaseQuantity counts the perfect dishes. They are drawn from the enlarged number and
        // replace normal ones, so the two counts add up to it. Without a row for the recipe's
        // stars, none is perfect.
        reply.CeaseQuantity = DrawSuccesses(dishes, World.Tables.DTCookbookStarUp.Get(recipe.CookbookID, known.Stars)?.PerfectPercent ?? 0);
        reply.Quantity = dishes - reply.CeaseQuantity;
        GiveDishes(player, recipe.FoodID, reply.Quantity, reply.Resource);
        GiveDishes(player, recipe.PerfectFoodID, reply.CeaseQuantity, reply.Resource);

        // Added after isMastered was read, so a recipe that becomes mastered now is treated so
        // from the next request on.
        known.Experience += request.Quantity;
        var skill = SkillOf(house);
        skill.Experience += recipe.KitchenExp * request.Quantity;
        reply.CookbookExp = known.Experience;
        reply.KitchenCookingTotalExp = skill.Experience;
        reply.KitchenCookingLevel = skill.Level;
        return reply;
    }

    /// <summary>
    /// A count of 0 gives nothing and reports no deed.
    /// </summary>
    private static void GiveDishes(Player player, int dish, int count, RESOURCE resource)
    {
        if (count > 0)
        {
            player.Give(dish, count, resource);
            player.ReportDeed(Condition.MockProduct, dish, count);
        }
    }

    /// <summary>
    /// The row of the current level holds the price and conditions; the next row must exist, too.
    /// From level 2, row 2 is checked and paid, and row 3 is rewarded. Experience isn't used up, so
    /// KitchenExp is compared with the total.
    /// </summary>
    private static S_HOME_CULINARY_LEVEL_UP Raise(Player player, C_HOME_CULINARY_LEVEL_UP request)
    {
        var house = House.RequireRepaired(player, request.BuildItemId, BuildType.Kitchen, BuildType.CookieKitchen);
        var skill = SkillOf(house);
        var row = KitchenRules.LevelOf(World.Tables, house.Row.BuildType, skill.Level);
        Refused.Unless(
            row != null && KitchenRules.LevelOf(World.Tables, house.Row.BuildType, skill.Level + 1) != null,
            Refusal.NotNow,
            $"There is no cooking skill above level {skill.Level}."
        );
        Refused.Unless(
            skill.Experience >= row!.KitchenExp && row.LvUpCondition.TrueForAll(condition => Conditions.IsMet(player, condition)),
            Refusal.Condition,
            $"Level {skill.Level + 1} needs more than {skill.Experience} experience, or another condition isn't met."
        );
        var reply = new S_HOME_CULINARY_LEVEL_UP { BuildItemId = request.BuildItemId, Resource = new RESOURCE() };
        player.Pay([row.ConsumedCurrency, .. row.ConsumedItem], reply.Resource);
        // Must come before GiveSkillRewards, which looks up the row by the stored level.
        skill.Level++;
        reply.Level = skill.Level;
        GiveSkillRewards(house, reply.Resource);
        Street.RefreshComfort(player, reply.Resource);
        return reply;
    }

    // Gives the rewards of the kitchen's new level.
    private static void GiveSkillRewards(House house, RESOURCE resource)
    {
        var row = KitchenRules.LevelOf(World.Tables, house.Row.BuildType, SkillOf(house).Level);
        foreach (int gift in row?.Reward ?? [])
        {
            house.Player.Give(gift, 1, resource);
        }

        if (row?.Attr is { } gain)
        {
            house.Player.RaiseAttributes([(gain.Attr, (float)gain.Num)], AttributeSource.Level);
        }
    }

    // Draws how many of a number of tries succeed.
    private static int DrawSuccesses(int tries, float chance)
    {
        // NextSingle is at least 0 and below 1, so a chance of 0 never succeeds and a chance of 1
        // always does.
        int lucky = 0;
        for (int i = 0; i < tries; i++)
        {
            lucky += Random.Shared.NextSingle() < chance ? 1 : 0;
        }

        return lucky;
    }
}
