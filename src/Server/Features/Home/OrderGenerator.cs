namespace Vantry.Server;

/// <summary>What guests and trains ask for. They only ask for things that the player can make.</summary>
internal static class OrderGenerator
{
    /// <summary>Draws some kinds of goods, and how many of each.</summary>
    /// <param name="isInStock">Whether to ask only for goods in the cupboard. It has no effect if there isn't enough of any.</param>
    /// <param name="missing">What the guest before wanted in vain. It is only asked for if there is nothing else.</param>
    public static IEnumerable<ORDER_ITEM_LIST> DrawItems(Player player, BuildType by, bool isInStock = false, params HashSet<int> missing)
    {
        var open = AvailableOrders(player, by);
        var stock = open.FindAll(row => player.CountOf(row.ItemID) >= row.CountRange.Min());
        isInStock &= stock.Count > 0;
        open = isInStock ? stock : open;
        var others = open.FindAll(row => !missing.Contains(row.ItemID));
        open = others.Count > 0 ? others : open;
        Refused.Unless(open.Count > 0, Refusal.NotNow, $"The player can make nothing of what {by} may ask for.");
        int kinds = DrawKindCount(player, by);
        for (int number = 1; number <= kinds && open.Count > 0; number++)
        {
            var wish = open[Chance.PickIndex(open, static row => row.Chance)];
            open.Remove(wish);
            int most = isInStock ? player.CountOf(wish.ItemID) : int.MaxValue;
            int[] counts = [.. wish.CountRange.Where(count => count <= most)];
            yield return new ORDER_ITEM_LIST
            {
                ProdId = number,
                ItemId = wish.ItemID,
                Quantity = counts[Random.Shared.Next(counts.Length)],
            };
        }
    }

    /// <summary>The orders that are possible now.</summary>
    public static List<DROrderDef> AvailableOrders(Player player, BuildType by)
    {
        var made = ProducibleItems(player);
        return
        [
            .. World.Tables.DTOrderDef.DataList.Where(row =>
                row.Type == by && made.Contains(row.ItemID) && row.UnlockCondition.All(condition => Conditions.IsMet(player, condition))
            ),
        ];
    }

    /// <summary>All goods and dishes that the player can make.</summary>
    public static HashSet<int> ProducibleItems(Player player) =>
        [.. GoodsOf(player), .. DishesOf(player).Select(static recipe => recipe.FoodID)];

    /// <summary>Dishes that the player can cook. Some recipes are discovered long before all their ingredients can be grown.</summary>
    public static DRCookbook[] DishesOf(Player player)
    {
        var goods = GoodsOf(player);
        return
        [
            .. Kitchens.RecipesOf(player).Where(recipe => recipe.CookbookID_Ref!.ProductNeeded.TrueForAll(need => goods.Contains(need.ID))),
        ];
    }

    /// <summary>How many seconds the next guest or train takes, after so many of them today.</summary>
    public static int WaitSeconds(BuildType by, int today) =>
        World.Tables.DTWaitTime.DataList.LastOrDefault(row => row.Type == by && row.Times <= today)?.Time ?? 0;

    // A product isn't possible while the house that makes one of its parts is missing.
    private static HashSet<int> GoodsOf(Player player)
    {
        HashSet<int> made = [.. Production.FormulasOf(player)];
        while (made.RemoveWhere(id => World.Tables.DTHomeItemDef[id].ProductNeeded.Exists(need => !made.Contains(need.ID))) > 0) { }

        return made;
    }

    private static int DrawKindCount(Player player, BuildType by)
    {
        var row = World.Tables.DTFieldDef.DataList.Last(row =>
            row.Type == by && row.UnlockCondition.All(condition => Conditions.IsMet(player, condition))
        );
        return 1 + Chance.PickIndex([row.Chance1, row.Chance2, row.Chance3, row.Chance4], static chance => chance);
    }
}
