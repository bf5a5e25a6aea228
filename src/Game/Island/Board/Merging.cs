using System.Diagnostics.CodeAnalysis;

namespace Vantry.Game;

/// <summary>Products that the server has to draw before a merge can be planned: copies, or products beyond the usual ones.</summary>
public readonly record struct MergeDraw(bool IsCopy, int ConfigId, int Count);

/// <summary>
/// The merges of a board. They are planned here and shown at once, and the server confirms or refuses them. Each map sends its own
/// requests.
/// </summary>
public abstract partial class Merging(Board board)
{
    // Merges without an answer from the server. If one is missing here, it was taken back, or its map was left.
    private readonly HashSet<ItemMergeInfo> m_Merges = [];

    public Board Board => board;

    /// <summary>Whether a merge needs five items and gives two products; otherwise three items are enough.</summary>
    protected virtual bool IsMerge5 => SettingManager.Instance.Five_MergerSetting;

    /// <summary>Whether products merge with equal items around them.</summary>
    protected virtual bool MergesInChain => SettingManager.Instance.Continuous_MergerSetting;

    public bool IsEnough(int partners) => partners >= (IsMerge5 ? 4 : 2);

    public ItemMergeInfo PlanMerge(BoardItem initiator, IReadOnlyCollection<BoardItem> partners, MetaTile target)
    {
        var step = new ItemMergeProcessInfo(partners.First().ItemDef, partners, isInitiatorFirst: true, IsMerge5);
        var plan = new ItemMergeInfo(target, new ItemMergePartnerInfo(initiator, step.IsAllUsed)) { MergeProcess = { step } };

        // Universal items of the highest level can be merged, too, but there is no next level for a chain.
        if (
            MergesInChain
            && step.Products is [var product, ..]
            && RowOf(product.ConfigId) is { } row
            && (row.HasCombosObj1 || row.CheckExtraCombos)
        )
        {
            RecursiveFindChainMerge(plan, 0, row, MergeRules.KindAfter(partners.First().MergeKind, RowOf));
        }

        return plan;
    }

    /// <summary>Shows the first step of a merge, and asks the server for the draws that the plan needs, or for the merge itself.</summary>
    public void Start(ItemMergeInfo plan)
    {
        m_Merges.Add(plan);
        foreach (var input in plan.Inputs)
        {
            input.Item.SetIsMerging(true);
        }

        PlayItemMergeStartAnim(plan);
        MergeDraw[] draws = [.. plan.MergeProcess.SelectMany(DrawsOf)];
        if (draws.Length > 0)
        {
            AskForDraws(plan, draws);
        }
        else
        {
            NotificationServerItemMergeCheck(plan);
        }
    }

    /// <summary>Finds places for all results, and asks the server for the merge.</summary>
    public void NotificationServerItemMergeCheck(ItemMergeInfo plan)
    {
        // The merge may have been taken back while the server was drawing.
        if (m_Merges.Contains(plan))
        {
            RecursiveFindEmptyTileForItemMerge(plan, 0);
            AskForMerge(plan);
        }
    }

    /// <summary>Takes a merge back that the server hasn't answered: all items return to their places.</summary>
    public void OnItemMergeFailure(ItemMergeInfo plan)
    {
        if (!m_Merges.Remove(plan))
        {
            return;
        }

        plan.SubscribeMetaTiles.ForEach(static place => place.UnsubscribeMetaTile());
        plan.StarSequence?.End();
        foreach (var item in plan.Inputs.Select(static input => input.Item))
        {
            item.SetIsMerging(false);
            if (item.Entity is { } entity)
            {
                entity.EndFlight();
                entity.BackToMetaTile();
            }
            else
            {
                item.Pos = plan.MetaTile.Center;
                item.ShowEntity(false);
            }
        }
    }

    /// <summary>Forgets all merges, because the board is left or loaded again.</summary>
    public void Reset()
    {
        m_Merges.Clear();
        m_Replays.Restart();
    }

    /// <summary>The row of an item; null if it can't stand on this board.</summary>
    protected abstract IItemRow? RowOf(int configId);

    /// <summary>
    /// Asks the server for the draws, adds them to the plan, and then calls <see cref="NotificationServerItemMergeCheck"/>.
    /// </summary>
    protected abstract void AskForDraws(ItemMergeInfo plan, IReadOnlyList<MergeDraw> draws);

    /// <summary>Asks the server for the merge, and then calls <see cref="Confirm"/> and <see cref="ItemMerge"/>.</summary>
    protected abstract void AskForMerge(ItemMergeInfo plan);

    /// <summary>Call it when the server has answered. Returns whether the merge was still waiting for that.</summary>
    protected bool Confirm([NotNullWhen(true)] ItemMergeInfo? plan) => plan != null && m_Merges.Remove(plan);

    private static IEnumerable<MergeDraw> DrawsOf(ItemMergeProcessInfo step)
    {
        if (step.Merged.CopyChance > 0)
        {
            yield return new MergeDraw(IsCopy: true, step.Merged.ID, step.ProductNum);
        }

        for (int i = 0; step.Merged.CheckExtraCombos && i < step.ProductNum; i++)
        {
            yield return new MergeDraw(IsCopy: false, step.Merged.ID, 1);
        }
    }

    // Adds further steps, in which the first product merges with equal items around it, as long as there are enough.
    private void RecursiveFindChainMerge(ItemMergeInfo plan, int lastProcessIndex, IItemRow row, int kind)
    {
        List<BoardItem> more = [];
        plan.MetaTile.RecursiveFindMergePartners(kind, more, null);
        if (IsEnough(more.Count) && PlaceRules.CanTouchAll([.. more.Select(static item => item.MetaTile!.Footprint)], row.W, row.H))
        {
            plan.MergeProcess[lastProcessIndex].Products[0].IsParticipateChainMerge = true;
            plan.MergeProcess.Add(new ItemMergeProcessInfo(row, more, isInitiatorFirst: false, IsMerge5));
            if (RowOf(row.CombosObj1) is { HasCombosObj1: true } next)
            {
                RecursiveFindChainMerge(plan, lastProcessIndex + 1, next, MergeRules.KindAfter(kind, RowOf));
            }
        }

        more.ForEach(static item => item.ReleaseMergeReservation());
    }

    // Reserves places for everything that the merge leaves on the board, step by step, as near to it as possible. The items of a step and
    // of those before it are taken off the board during the search. What finds no place comes in a bubble.
    private void RecursiveFindEmptyTileForItemMerge(ItemMergeInfo plan, int processIndex)
    {
        if (processIndex == plan.MergeProcess.Count)
        {
            return;
        }

        var step = plan.MergeProcess[processIndex];
        ItemMergePartnerInfo[] inputs = [.. plan.InputsOf(processIndex)];
        foreach (var input in inputs)
        {
            input.Item.MetaTile?.Vacate(input.Item);
        }

        Place(step.Products);
        foreach (var input in inputs.Where(static input => !input.IsDestroy))
        {
            (input.IsBubble, input.NewCoordX, input.NewCoordY) = Reserve(input.Item.W, input.Item.H);
        }

        Place(step.ExtraProducts);
        Place(step.GlassPots);

        // Copies without a place aren't made.
        step.GlassPots.RemoveAll(static pot => !pot.IsBoardItem || pot.IsBubble);
        RecursiveFindEmptyTileForItemMerge(plan, processIndex + 1);
        foreach (var input in inputs)
        {
            input.Item.MetaTile?.OccupyTile(input.Item);
        }

        void Place(IEnumerable<ItemMergeResultInfo> results)
        {
            foreach (var result in results)
            {
                var row = RowOf(result.ConfigId);
                result.IsBoardItem = row != null;
                if (row != null && result is not ItemMergeProductInfo { IsParticipateChainMerge: true })
                {
                    (result.IsBubble, result.CoordX, result.CoordY) = Reserve(row.W, row.H);
                }
            }
        }

        (bool IsBubble, int X, int Y) Reserve(int width, int height)
        {
            if (board.GetNearbyEmptyMetaTile(plan.MetaTile, -1, width, height) is not { } place)
            {
                return (true, 0, 0);
            }

            place.SubscribeMetaTile();
            plan.SubscribeMetaTiles.Add(place);
            return (false, place.CoordXLowerLeft, place.CoordYLowerLeft);
        }
    }
}
