/*
 * Handles a merge of decorations on the street in a single request. Merge first checks the kind,
 * state and planned products of the items, then turns the plan into the island's message so that
 * Merging can check it with the shared rules. Only after that does it change the board: inputs are
 * lifted, products created, the inputs settled, and the comfort counted last.
 */
using Home;
using Merge;

namespace Vantry.Server;

/// <summary>Decorations of Cloudrow merge like items of the island, but each product needs a place at once.</summary>
internal sealed class StreetMerging : Feature
{
    private const uint c_ProductThing = 1;

    public StreetMerging() => OnCommand<C_HOME_MERGE_ITEM, S_HOME_MERGE_ITEM>(Merge);

    private static S_HOME_MERGE_ITEM Merge(Player player, C_HOME_MERGE_ITEM request)
    {
        Refused.Unless(
            request.Process.Count == 1 && request.Process[0].HomeItems.Count > 0,
            Refusal.Mismatch,
            "A merge on the street has one step, which names at least one item."
        );
        var plan = request.Process[0];
        var street = player.Street;
        // The first item sets the kind. The others must have the same ConfigId, lie on the land
        // and be unlocked.
        ITEM[] inputs = [.. plan.HomeItems.Select(each => street.Get(each.ItemId))];
        var row = World.ItemDefOf(inputs[0].ConfigId);
        Refused.Unless(
            MergeRules.IsMergable(row, 0, Sky.WeatherOf(player)?.DayNight)
                && inputs.All(input => input.ConfigId == row.ID && input is { Location: ItemLocation.OnLand, Lock: not true }),
            Refusal.Mismatch,
            $"{row.ID} can't be merged now, or some items are locked or of another kind."
        );
        // ConvertToIslandMerge marks every result as Placed whatever its type was, so other types
        // and foreign products have to be refused before it.
        Refused.Unless(
            plan.HomeItems.All(static each => each.Type is MergeInput.Used or MergeInput.Moved)
                && plan.HomeResult.All(result => result.Type == c_ProductThing && result.ConfigId == row.CombosObj1),
            Refusal.Mismatch,
            $"A merge of {row.ID} on the street only brings {row.CombosObj1}, and packs nothing into bubbles."
        );
        // With exactly one step in the request, no earlier step can have made inputs for it, hence
        // hasPrevious is false.
        var step = ConvertToIslandMerge(plan);
        Merging.Check(step, inputs, row, request.IsMerge5 ?? false, hasPrevious: false);
        Merging.ReportMerge(player, row.ID, inputs.Length, request.IsMerge5 ?? false);
        // Lifting the inputs before creating the products lets a product take a place where an
        // input lay.
        Array.ForEach(inputs, street.Lift);
        var reply = new S_HOME_MERGE_ITEM { OperationCode = request.OperationCode, Resource = new RESOURCE() };
        foreach (var result in plan.HomeResult)
        {
            var item = street.Create((int)result.ConfigId, new COORD { X = result.X, Y = result.Y });
            reply.AddItems.Add(
                new S_MAP_HOME_ITEM_ADD
                {
                    X = result.X,
                    Y = result.Y,
                    Item = item,
                }
            );
            player.ReportDeed(Condition.Create, (int)result.ConfigId);
        }

        // Uses the same inputs and step that were checked. The comfort is refreshed afterwards,
        // when both the products and the fate of the inputs are settled.
        Merging.ApplyInputs(street, step, inputs, []);
        Street.RefreshComfort(player, reply.Resource);
        return reply;
    }

    // Merges on the street have messages of their own, but the same rules.
    private static C_MAP_MERGE_ITEM_PROCESS ConvertToIslandMerge(C_HOME_HOME_ITEM_PROCESS plan) =>
        new()
        {
            MergeItems =
            {
                plan.HomeItems.Select(static item => new C_MAP_MERGE_ITEM_PROCESS_ORIGINAL
                {
                    ItemId = item.ItemId,
                    Type = item.Type,
                    NewX = item.NewX,
                    NewY = item.NewY,
                }),
            },
            MergeResult =
            {
                plan.HomeResult.Select(static result => new C_MAP_MERGE_PROCESS_RESULT
                {
                    ConfigId = result.ConfigId,
                    Type = MergeProduct.Placed,
                    X = result.X,
                    Y = result.Y,
                }),
            },
        };
}
