namespace Vantry.Game;

public partial class TileMgr
{
    /// <summary>
    /// Keeps land free for everything that a merge leaves on the board, step by step, each as near to the merge as it gets. While a
    /// step looks, what goes into it and into the steps before is off the board. What finds no room comes in a bubble.
    /// </summary>
    public void RecursiveFindEmptyTileForItemMerge(ItemMergeInfo itemMergeInfo, int processIndex, List<MetaTile> subscribeMetaTiles)
    {
        if (processIndex == itemMergeInfo.MergeProcess.Count)
        {
            return;
        }
        var step = itemMergeInfo.MergeProcess[processIndex];
        ItemMergePartnerInfo[] inputs = [.. itemMergeInfo.InputsOf(processIndex)];
        foreach (var input in inputs)
        {
            input.Item.MetaTile?.Vacate(input.Item);
        }
        Place(step.Products.Where(static product => !product.IsParticipateChainMerge));
        foreach (var input in inputs.Where(static input => !input.IsDestroy))
        {
            (input.IsBubble, input.NewCoordX, input.NewCoordY) = Reserve(input.Item.Info.W, input.Item.Info.H);
        }
        Place(step.ExtraProducts);
        Place(step.GlassPots);
        // A copy that finds no room isn't made.
        step.GlassPots.RemoveAll(static pot => pot.IsBubble);
        RecursiveFindEmptyTileForItemMerge(itemMergeInfo, processIndex + 1, subscribeMetaTiles);
        foreach (var input in inputs)
        {
            input.Item.MetaTile?.OccupyTile(input.Item);
        }

        void Place(IEnumerable<ItemMergeResultInfo> results)
        {
            foreach (var result in results.Where(static result => result.ConfigIdType == ConfigIdType.ItemId))
            {
                var row = GameEntry.ConfigTable.Tables.DTItemDef[result.ConfigId];
                (result.IsBubble, result.CoordX, result.CoordY) = Reserve(row.W, row.H);
            }
        }

        (bool IsBubble, int X, int Y) Reserve(int width, int height)
        {
            if (GetNearbyEmptyMetaTile(itemMergeInfo.MetaTile, -1, width, height) is not { } place)
            {
                return (true, 0, 0);
            }
            place.SubscribeMetaTile();
            subscribeMetaTiles.Add(place);
            return (false, place.CoordXLowerLeft, place.CoordYLowerLeft);
        }
    }
}
