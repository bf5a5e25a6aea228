/*
 * Plays out a merge once the server has answered, or takes it back when no answer comes.
 * OnMAP_MERGE_ITEM finds the plan by its operation code, gives the products their server records
 * and starts Replay. For each step Replay lets Lift clear the inputs off their tiles, then Settle
 * create the products and move what stays. OnItemMergeFailure is the other way out; whichever
 * comes first removes the plan from m_Plans, and that decides which one counts.
 */
using Merge;

namespace Vantry.Game;

public partial class ItemMgr
{
    private void OnMAP_MERGE_ITEM(S_MAP_MERGE_ITEM reply)
    {
        var plan = GameEntry.Operation.Take<ItemMergeInfo>(reply.OperationCode);
        // Gains count at once: whatever happens to the board meanwhile, they aren't lost.
        AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource,
            new OperationResourceParams { ItemStartPos = plan?.MetaTile.Center, UnoccupiedItemSearchAnchor = plan?.MetaTile });
        // Remove tests and closes the plan in one go, so a failure callback that comes later finds
        // nothing to undo.
        if (plan == null || !m_Plans.Remove(plan))
        {
            // The merge was taken back before the answer came, but the server has merged.
            MapMgr.Instance.ReloadMap();
            return;
        }
        // Products are recognised by the coordinates that the request gave them, a missing
        // coordinate counting as 0. Two items on the same coordinates would make ToDictionary
        // throw.
        var added = reply.AddItems.ToDictionary(static add => (add.X ?? 0, add.Y ?? 0), static add => add.Item);
        foreach (var product in plan.MergeProcess.SelectMany(static step => step.Products)
            .Where(static product => product is { NeedsPlace: true, IsBubble: false }))
        {
            // The kind must match as well. A product without a record keeps a null Item, and
            // Settle passes over it.
            if (added.TryGetValue((product.CoordX, product.CoordY), out var item) && item.ConfigId == product.ConfigId)
            {
                product.Item = item;
            }
            else
            {
                Log.Error($"从服务器传过来的数据中，地块[{product.CoordX},{product.CoordY}]上没有物品 {product.ConfigId}");
            }
        }
        // They stop counting now, though they are still seen and still hold their tiles until Lift
        // reaches their step.
        foreach (var input in plan.Inputs.Where(static input => input.Leaves))
        {
            m_Items.Remove(input.Item.Info.ItemId);
        }
        m_Replays.Run(Replay(plan, reply));
    }

    private IEnumerator<Wait> Replay(ItemMergeInfo plan, S_MAP_MERGE_ITEM reply)
    {
        try
        {
            // The answer may come before the things have moved together, so the opening is allowed
            // to finish first.
            yield return Wait.For(plan.StarSequence!);
            for (int k = 0; k < plan.MergeProcess.Count; k++)
            {
                var step = plan.MergeProcess[k];
                ItemMergePartnerInfo[] inputs = k == 0 ? [plan.Initiator, .. step.Partners] : [.. step.Partners];
                if (k > 0)
                {
                    // The first step's inputs were moved by the opening; those of later steps
                    // start moving only when their turn comes.
                    foreach (var input in inputs)
                    {
                        input.Item.Entity?.MoveOver(plan.MetaTile.Center, 0.1f);
                    }
                    yield return Wait.Seconds(0.12f);
                    Effects.Play("ChainMergeEff", MapMgr.Instance.Root, plan.MetaTile.Center);
                    PlayMergeSound(20003, k, 6);
                }
                // Must come before Settle: CreateItem returns null on occupied land, and that
                // would reload the map.
                Lift(inputs);
                yield return Wait.Seconds(0.05f);
                Settle(plan, step, inputs);
                yield return Wait.Seconds(0.2f);
            }
            BubbleMgr.Instance.CreateBubble(reply.AddBubble, new BubbleStart(plan.MetaTile.Center));
            UpdateItem(reply.ChangeItems);
        }
        finally
        {
            // Cut short, it leaves nothing behind that is used up.
            foreach (var input in plan.Inputs.Where(static input => input.Leaves))
            {
                // After a full replay Lift has released these already, so Release is called on
                // them a second time here.
                input.Item.Release();
            }
        }
    }

    // Merging on dead land brings it back to life. What is used up goes, what stays makes room.
    private void Lift(ItemMergePartnerInfo[] inputs)
    {
        foreach (var input in inputs)
        {
            // Done before the thing leaves its tile, since the tile to heal is reached through it.
            if (input.Item.Info.Dead)
            {
                input.Item.MetaTile?.ImmediateHealingDeath();
                input.Item.Revive();
            }
            if (input.Leaves)
            {
                input.Item.Release();
                TellCount(input.Item);
            }
            else
            {
                input.Item.VacateMetaTile();
            }
        }
    }

    private void Settle(ItemMergeInfo plan, ItemMergeProcessInfo step, ItemMergePartnerInfo[] inputs)
    {
        foreach (var product in step.Products.Where(static product => product.Item != null))
        {
            // The record was found under these coordinates, so they can stand in when it has none
            // of its own. CreateItem takes the place from the record.
            product.Item!.Coord ??= new CommonMap.COORD { X = product.CoordX, Y = product.CoordY };
            if (CreateItem(product.Item, plan.MetaTile.Center) == null)
            {
                MapMgr.Instance.ReloadMap();
            }
        }
        if (step.Products.Find(static product => product.IsParticipateChainMerge) is { } passing)
        {
            ShowPassing(passing, plan.MetaTile.Center);
        }
        foreach (var input in inputs.Where(static input => !input.Leaves))
        {
            // What stays is free for other merges again, and moves to the place that FindPlaces
            // reserved for it.
            input.Item.IsMerging = false;
            input.Item.OccupyAndMoveToTargetTile(input.NewCoordX, input.NewCoordY);
            input.Item.Entity?.Refresh();
        }
        // The reservations last until the final step, so that nothing else takes land that a later
        // step still needs.
        if (step == plan.MergeProcess[^1])
        {
            plan.SubscribeMetaTiles.ForEach(static place => place.UnsubscribeMetaTile());
        }
    }

    // It is used up before it ever stands anywhere.
    private static void ShowPassing(ItemMergeProductInfo product, Vector3 place)
    {
        var shown = MapMgr.Instance.Root.Add(new SpriteNode(Sprites.Get(UIExtension.GetUIEntityAssetName(product.ConfigId)))
        {
            Layer = SortingLayers.Default, LocalPosition = place, LocalScale = new Vector3(0.6f, 0.6f, 1)
        });
        shown.ScaleTo(1, 0.2f).SetEase(Eases.OutBack);
        shown.Scope.Delay(0.3f, shown.Destroy);
    }

    /// <summary>Nobody answered: everything goes back to where it was.</summary>
    private void OnItemMergeFailure(ItemMergeInfo plan)
    {
        // The plan is gone if it was answered or the board was reset; its inputs must then be left
        // as they are.
        if (!m_Plans.Remove(plan))
        {
            return;
        }
        // Ended first, or it could still hide the inputs that are being put back.
        plan.StarSequence?.End();
        plan.SubscribeMetaTiles.ForEach(static place => place.UnsubscribeMetaTile());
        foreach (var input in plan.Inputs)
        {
            input.Item.IsMerging = false;
            // The opening may already have hidden what was to be used up; that is shown anew from
            // the merge place, the others go back from where they are.
            if (input.Item.Entity == null)
            {
                input.Item.ShowEntity(plan.MetaTile.Center);
            }
            else
            {
                input.Item.Entity.BackToMetaTile();
            }
        }
    }
}
