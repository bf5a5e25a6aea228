/*
 * Keeps what a player knows of recipes in KitchensData, together with the points and level of the
 * handbook. Copies of recipes are ordinary goods: DiscoverRecipe needs one to enter the recipe
 * with its first star, and StarUp spends copies and currency on further stars. Both add points
 * through AddPoints, and RaiseHandbook turns enough points into levels and their rewards. Describe
 * and the measure for FoodDevelop go by OwnedBy, so they also count copies that weren't discovered
 * yet.
 */
using HomeBuild;

namespace Vantry.Server;

/// <summary>Recipes: how players find and discover them, and the handbook that lists them.</summary>
internal sealed class Recipes : Feature
{
    public Recipes()
    {
        OnQuery<C_HOME_BOOK_INFO, S_HOME_BOOK_INFO>(Describe);
        OnCommand<C_HOME_BOOK_RB, S_HOME_BOOK_RB>(DiscoverRecipe);
        OnCommand<C_HOME_BOOK_STAR_UP, S_HOME_BOOK_STAR_UP>(StarUp);
        OnCommand<C_HOME_BOOK_HANDBOOK_LEVEL_REWARD, S_HOME_BOOK_HANDBOOK_LEVEL_REWARD>(RaiseHandbook);
        // A condition that names a recipe gets 1 or 0, and one that names none gets the number of
        // different recipes. Several copies of one recipe count once, because OwnedBy is a union
        // of IDs.
        Conditions.AddMeasure(
            Condition.FoodDevelop,
            static (player, asked) =>
            {
                if (asked.A is { } recipe)
                {
                    return OwnedBy(player).Contains(recipe) ? 1 : 0;
                }

                return OwnedBy(player).Count();
            }
        );
    }

    /// <summary>For tests and demonstrations: the player knows all recipes up to a level.</summary>
    public static void DiscoverAllRecipes(Player player, int level)
    {
        foreach (var recipe in World.Tables.DTCookbook.DataList.Where(recipe => recipe.Level <= level))
        {
            // TryAdd leaves a recipe that is known already as it is, so its stars aren't set back
            // to 1.
            player.Get<KitchensData>().Recipes.TryAdd(recipe.CookbookID, new RecipeData { Stars = 1 });
        }

        foreach (var kitchen in House.All(player).Where(static house => KitchenRules.FoodTypesOf(house.Row.BuildType).Length > 0))
        {
            // Unlike the recipes, the skill of a kitchen is replaced, even if it was higher. The
            // experience comes from the row of the level before, or is 0 if there is no such row.
            player.Get<KitchensData>().Skills[kitchen.Row.BuildID] = new SkillData
            {
                Level = level,
                Experience = KitchenRules.LevelOf(World.Tables, kitchen.Row.BuildType, level - 1)?.KitchenExp ?? 0,
            };
        }
    }

    // All known recipes, and those of which there are copies. A recipe stays known when all its copies were used for a star.
    private static IEnumerable<int> OwnedBy(Player player) =>
        player
            .Get<KitchensData>()
            .Recipes.Keys.Union(player.Get<HomeData>().Goods.Keys.Where(static id => World.Tables.DTCookbook.GetByCookbookID(id) != null));

    /// <summary>
    /// A recipe that the player only has copies of is sent with its ID alone, so its stars and
    /// experience stay 0.
    /// </summary>
    private static S_HOME_BOOK_INFO Describe(Player player, C_HOME_BOOK_INFO request)
    {
        var data = player.Get<KitchensData>();
        return new S_HOME_BOOK_INFO
        {
            BookHandbookPoint = data.HandbookPoints,
            BookLevel = data.HandbookLevel,
            BookInfo =
            {
                OwnedBy(player)
                    .Select(id =>
                        data.Recipes.TryGetValue(id, out var recipe)
                            ? new BOOK_INFO
                            {
                                BookId = id,
                                Star = recipe.Stars,
                                Exp = recipe.Experience,
                            }
                            : new BOOK_INFO { BookId = id }
                    ),
            },
        };
    }

    /// <summary>
    /// The copy is needed but not used up here, so it can still be spent on a star later.
    /// </summary>
    private static S_HOME_BOOK_RB DiscoverRecipe(Player player, C_HOME_BOOK_RB request)
    {
        var row = World.Tables.DTCookbook.GetByCookbookID(request.BookId);
        Refused.Unless(
            row != null && player.CountOf(request.BookId) > 0 && Kitchens.CanCook(player, row),
            Refusal.Condition,
            $"The player has no copy of recipe {request.BookId}, or no kitchen that can cook it."
        );
        // TryAdd tests and enters the recipe in one step. It has to come after the check above, or
        // a refused request would leave the recipe known.
        Refused.Unless(
            player.Get<KitchensData>().Recipes.TryAdd(request.BookId, new RecipeData { Stars = 1 }),
            Refusal.NotNow,
            $"The player knows recipe {request.BookId} already."
        );
        AddPoints(player, request.BookId, 1);
        player.ReportDeed(Condition.FoodDevelop, request.BookId);
        return new S_HOME_BOOK_RB { BookId = request.BookId, Star = 1 };
    }

    /// <summary>
    /// The row of the present star names the price of the next one, and the row of the new star
    /// names the points. A recipe with 2 stars pays by row 2, rises to 3 and earns the points of
    /// row 3.
    /// </summary>
    private static S_HOME_BOOK_STAR_UP StarUp(Player player, C_HOME_BOOK_STAR_UP request)
    {
        Refused.Unless(
            player.Get<KitchensData>().Recipes.TryGetValue(request.BookId, out var recipe),
            Refusal.Mismatch,
            $"The player doesn't know recipe {request.BookId}."
        );
        var row = World.Tables.DTCookbookStarUp.Get(request.BookId, recipe!.Stars);
        // The row may be missing, for instance after the last star. This check has to refuse that
        // case, as the payment below reads the row without another test.
        Refused.Unless(
            KitchenRules.CanStarUp(row, recipe.Stars, player.CountOf),
            Refusal.NotEnough,
            $"Recipe {request.BookId} with {recipe.Stars} stars can't have another one, or too few copies are left."
        );
        var reply = new S_HOME_BOOK_STAR_UP { BookId = request.BookId, Resource = new RESOURCE() };
        player.Pay([row!.ConsumedCurrency], reply.Resource);
        player.Pay(request.BookId, row.ConsumedBook, reply.Resource);
        recipe.Stars++;
        reply.Star = recipe.Stars;
        AddPoints(player, request.BookId, recipe.Stars);
        return reply;
    }

    // One request claims all levels that are due.
    private static S_HOME_BOOK_HANDBOOK_LEVEL_REWARD RaiseHandbook(Player player, C_HOME_BOOK_HANDBOOK_LEVEL_REWARD request)
    {
        var data = player.Get<KitchensData>();
        // A local function rather than a stored result, because the loop below needs a fresh
        // answer after each level.
        bool CanRaise() => KitchenRules.CanRaiseHandbook(World.Tables, data.HandbookLevel, data.HandbookPoints);
        Refused.Unless(CanRaise(), Refusal.Condition, $"{data.HandbookPoints} points are too few for the next level of the handbook.");
        var reply = new S_HOME_BOOK_HANDBOOK_LEVEL_REWARD { Resource = new RESOURCE() };
        while (CanRaise())
        {
            // The row is read before the level rises, so it is the row of the level being left.
            // From level 3 with points for two more, rows 3 and 4 give their rewards and the
            // handbook ends at level 5.
            var row = World.Tables.DTFoodBookLevel[data.HandbookLevel];
            data.HandbookLevel++;
            if (row.RewardItem != 0)
            {
                player.Give(row.RewardItem, 1, reply.Resource);
            }

            player.RaiseAttributes(row.RewardAttr.Select(static gain => (gain.Attr, (float)gain.Num)));
        }

        reply.BookLevel = data.HandbookLevel;
        // Runs once, after the loop, when the attributes of all new levels are in place.
        Street.RefreshComfort(player, reply.Resource);
        return reply;
    }

    /// <summary>
    /// A star without a row adds no points. The star has to be the one just reached, not the one
    /// before.
    /// </summary>
    private static void AddPoints(Player player, int recipe, int star) =>
        player.Get<KitchensData>().HandbookPoints += World.Tables.DTCookbookStarUp.Get(recipe, star)?.BookPoint ?? 0;
}
