using Merge;

namespace Vantry.Game;

public partial class ItemMgr
{
    private void OnMAP_MERGE_ITEM(S_MAP_MERGE_ITEM reply)
    {
        if (GameEntry.Operation.Take<ItemMergeInfo>(reply.OperationCode) is not { } plan)
        {
            return;
        }
        if (!m_Plans.Remove(plan))
        {
            Reconcile(plan, reply);
            return;
        }
        var added = reply.AddItems.ToDictionary(static add => (add.X ?? 0, add.Y ?? 0), static add => add.Item);
        foreach (var product in plan.MergeProcess.SelectMany(static step => step.Products).Where(static product => product is { NeedsPlace: true, IsBubble: false }))
        {
            if (added.TryGetValue((product.CoordX, product.CoordY), out var item) && item.ConfigId == product.ConfigId)
            {
                product.Item = item;
            }
            else
            {
                Log.Error($"从服务器传过来的数据中，地块[{product.CoordX},{product.CoordY}]上没有物品 {product.ConfigId}");
            }
        }
        foreach (var input in plan.Inputs.Where(static input => input.Leaves))
        {
            m_Items.Remove(input.Item.Info.ItemId);
        }
        Scope.Run(Replay(plan, reply));
    }

    private IEnumerator<Wait> Replay(ItemMergeInfo plan, S_MAP_MERGE_ITEM reply)
    {
        while (Clock.Now < plan.StartedUntil)
        {
            yield return Wait.Frame;
        }
        var center = plan.MetaTile.Center;
        for (int k = 0; k < plan.MergeProcess.Count; k++)
        {
            var step = plan.MergeProcess[k];
            ItemMergePartnerInfo[] inputs = k == 0 ? [plan.Initiator, .. step.Partners] : [.. step.Partners];
            foreach (var input in inputs.Where(static input => input.Item.Info.Dead))
            {
                // Merging on dead land brings it back to life.
                input.Item.MetaTile?.ImmediateHealingDeath();
                input.Item.Revive();
            }
            if (k > 0)
            {
                foreach (var input in inputs)
                {
                    input.Item.Entity?.MoveOver(center, 0.1f);
                }
                yield return Wait.Seconds(0.12f);
                Effects.Play("ChainMergeEff", MapMgr.Instance.Root, center);
                PlayMergeSound(20003, k, 6);
            }
            foreach (var input in inputs.Where(static input => input.Leaves))
            {
                Release(input.Item);
            }
            foreach (var input in inputs.Where(static input => !input.Leaves))
            {
                input.Item.VacateMetaTile();
            }
            yield return Wait.Seconds(0.05f);
            plan.SubscribeMetaTiles.ForEach(static place => place.UnsubscribeMetaTile());
            foreach (var product in step.Products.Where(static product => product.Item != null))
            {
                product.Item!.Coord ??= new CommonMap.COORD { X = product.CoordX, Y = product.CoordY };
                CreateItem(product.Item, center);
            }
            foreach (var input in inputs.Where(static input => !input.Leaves))
            {
                input.Item.IsMerging = false;
                input.Item.OccupyAndMoveToTargetTile(input.NewCoordX, input.NewCoordY);
                input.Item.Entity?.Refresh();
            }
            yield return Wait.Seconds(0.2f);
        }
        BubbleMgr.Instance.CreateBubble(reply.AddBubble, new BubbleStart(center));
        UpdateItem(reply.ChangeItems);
        AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource);
    }

    /// <summary>Nobody answered: everything goes back to where it was.</summary>
    private void OnItemMergeFailure(ItemMergeInfo plan)
    {
        if (!m_Plans.Remove(plan))
        {
            return;
        }
        plan.SubscribeMetaTiles.ForEach(static place => place.UnsubscribeMetaTile());
        foreach (var input in plan.Inputs)
        {
            input.Item.IsMerging = false;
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

    // The answer came after the merge was taken back. The server has merged, so the board is read anew.
    private static void Reconcile(ItemMergeInfo plan, S_MAP_MERGE_ITEM reply)
    {
        Log.Warning($"A merge at {plan.MetaTile} was answered too late, with {reply.AddItems.Count} things.");
        if (MapMgr.Instance.IsInGardenMap)
        {
            MapMgr.Instance.ReloadMap();
        }
    }
}
