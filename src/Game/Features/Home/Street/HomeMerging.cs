/*
 * Sends a merge to the server and completes it when the answer arrives. AskForMerge either refuses
 * the plan or stores it under an operation code and sends it. OnHOME_MERGE_ITEM takes the plan
 * back by that code, matches it with what the server added and carries on with the merge. The two
 * Describe methods turn inputs and products into entries of the message.
 */
using Home;

namespace Vantry.Game;

/// <summary>Merges items on the home island. There are no chain merges, and nothing can float in a bubble: without room there is no merge.</summary>
public sealed class HomeMerging() : Merging(TileMgr.Instance)
{
    private const uint c_InputUsed = 1;
    private const uint c_InputMoved = 3;
    private const uint c_ProductThing = 1;
    private const uint c_ProductElf = 4;

    protected override Node Root => MapMgr.Instance.Root;
    protected override bool MergesInChain => false;

    public void OnHOME_MERGE_ITEM(S_HOME_MERGE_ITEM reply)
    {
        var plan = GameEntry.Operation.Take<ItemMergeInfo>(reply.OperationCode);
        // This comes before the plan is confirmed, so the resources are also synced for a merge
        // that the client has taken back.
        AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource, null as int?, GameActionType.Merge);
        if (!Confirm(plan))
        {
            // The client has taken the merge back before the answer came, but the server has carried it out.
            MapMgr.Instance.ReloadMap();
            return;
        }

        // Added items are looked up by their coordinates, and a missing coordinate counts as 0.
        // Two items with the same pair would make ToDictionary throw.
        ItemMerging.Match(
            plan,
            reply.AddItems.ToDictionary(static add => (add.X ?? 0, add.Y ?? 0), static add => add.Item),
            [.. reply.AddElf]
        );
        ItemMerge(plan, () => ItemMgr.Instance.UpdateItem(reply.ChangeItems));
    }

    protected override DRItemDef? RowOf(int configId) => GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(configId);

    // Merges on the home island have no random results, so nothing has to be drawn first.
    protected override void AskForDraws(ItemMergeInfo plan, IReadOnlyList<MergeDraw> draws) => NotificationServerItemMergeCheck(plan);

    protected override void AskForMerge(ItemMergeInfo plan)
    {
        // Only the first step is checked and sent, which fits MergesInChain being false.
        var step = plan.MergeProcess[0];
        if (plan.Inputs.Any(static input => input.IsBubble) || step.Products.Exists(static product => product.IsBubble))
        {
            TipsForm.ShowMessage(Texts.Get("Tips/NoEmptyTile"));
            OnItemMergeFailure(plan);
            return;
        }

        // The plan is stored while the message is being built, so the message carries the code
        // under which the reply finds it.
        ItemMgr.SendOptimistic(
            new C_HOME_MERGE_ITEM
            {
                IsMerge5 = IsMerge5,
                OperationCode = GameEntry.Operation.Store(plan),
                Process =
                {
                    new C_HOME_HOME_ITEM_PROCESS
                    {
                        HomeItems = { plan.InputsOf(0).Select(Describe) },
                        HomeResult = { step.Products.Select(Describe) },
                    },
                },
            },
            () => OnItemMergeFailure(plan)
        );
    }

    private static C_HOME_HOME_ITEM_PROCESS_ORIGINAL Describe(ItemMergePartnerInfo input)
    {
        var original = new C_HOME_HOME_ITEM_PROCESS_ORIGINAL
        {
            ItemId = input.Item.ItemId,
            Type = input.IsDestroy ? c_InputUsed : c_InputMoved,
        };
        // An input that is used up has no new place, so only a moved one carries coordinates.
        if (!input.IsDestroy)
        {
            original.NewX = input.NewCoordX;
            original.NewY = input.NewCoordY;
        }

        return original;
    }

    private static C_HOME_HOME_ITEM_PROCESS_RESULT Describe(ItemMergeProductInfo product)
    {
        var result = new C_HOME_HOME_ITEM_PROCESS_RESULT { ConfigId = (uint)product.ConfigId };
        // A board item is sent with its tile, an elf with its type only. Any other product keeps
        // the default Type and carries just its ConfigId.
        if (product.IsBoardItem)
        {
            result.Type = c_ProductThing;
            result.X = product.CoordX;
            result.Y = product.CoordY;
        }
        else if (GameEntry.ConfigTable.Tables.GetConfigIdType(product.ConfigId) == ConfigIdType.ElfId)
        {
            result.Type = c_ProductElf;
        }

        return result;
    }
}
