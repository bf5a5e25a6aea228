using System.Diagnostics.CodeAnalysis;

namespace Vantry.Game;

/// <summary>What the server draws by chance before a merge can be planned to its end: copies of products, or products beyond the usual ones.</summary>
public readonly record struct MergeDraw(bool IsCopy, int ConfigId, int Count);

/// <summary>
/// The way of merges on a board: planned here, shown at once, confirmed by the server, or taken back. How the server is asked, each map says.
/// </summary>
public abstract partial class Merging(Board board)
{
    // Merges that wait for their answer. One that isn't here any more was taken back, or belongs to a map that was left.
    private readonly HashSet<ItemMergeInfo> m_Merges = [];

    public Board Board => board;

    /// <summary>Five things give two; otherwise three are enough.</summary>
    protected virtual bool IsMerge5 => SettingManager.Instance.Five_MergerSetting;

    /// <summary>Products merge on with their like.</summary>
    protected virtual bool GoesOn => SettingManager.Instance.Continuous_MergerSetting;

    public bool IsEnough(int partners) => partners >= (IsMerge5 ? 4 : 2);

    public ItemMergeInfo Plan(BoardItem initiator, IReadOnlyCollection<BoardItem> partners, MetaTile target)
    {
        var step = new ItemMergeProcessInfo(partners.First().ItemDef, partners, true, IsMerge5);
        var plan = new ItemMergeInfo(target, new ItemMergePartnerInfo(initiator, step.IsAllUsed)) { MergeProcess = { step } };
        if (GoesOn && step.Products is [var product, ..] && RowOf(product.ConfigId) is { Mergable: true } row)
        {
            RecursiveFindChainMerge(plan, 0, row);
        }
        return plan;
    }

    /// <summary>Shows the start of it, and asks the server, first for the draws that it needs.</summary>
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

    /// <summary>Finds places for everything that comes out of it, and asks the server.</summary>
    public void NotificationServerItemMergeCheck(ItemMergeInfo plan)
    {
        // One that was taken back meanwhile isn't made after all.
        if (m_Merges.Contains(plan))
        {
            RecursiveFindEmptyTileForItemMerge(plan, 0);
            AskForMerge(plan);
        }
    }

    /// <summary>Nobody answered: everything goes back to where it was.</summary>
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
                entity.BackToMetaTile();
            }
            else
            {
                item.Pos = plan.MetaTile.Center;
                item.ShowEntity(false);
            }
        }
    }

    /// <summary>Another board is up, or this one is read anew.</summary>
    public void Forget()
    {
        m_Merges.Clear();
        m_Replays.Restart();
    }

    /// <summary>The row of a thing that could stand on this board.</summary>
    protected abstract IItemRow? RowOf(int configId);

    /// <summary>Asks for them, adds them to the plan, and goes on with <see cref="NotificationServerItemMergeCheck"/>.</summary>
    protected abstract void AskForDraws(ItemMergeInfo plan, IReadOnlyList<MergeDraw> draws);

    /// <summary>Asks for the merge, and goes on with <see cref="Confirm"/> and <see cref="ItemMerge"/>.</summary>
    protected abstract void AskForMerge(ItemMergeInfo plan);

    /// <summary>Whether the merge still waits for its answer, which is here now.</summary>
    protected bool Confirm([NotNullWhen(true)] ItemMergeInfo? plan) => plan != null && m_Merges.Remove(plan);

    private static IEnumerable<MergeDraw> DrawsOf(ItemMergeProcessInfo step)
    {
        if (step.Merged.CopyChance > 0)
        {
            yield return new MergeDraw(true, step.Merged.ID, step.ProductNum);
        }
        for (int i = 0; step.Merged.CheckExtraCombos && i < step.ProductNum; i++)
        {
            yield return new MergeDraw(false, step.Merged.ID, 1);
        }
    }

    // The first product merges on with its like around the place, as long as there are enough.
    private void RecursiveFindChainMerge(ItemMergeInfo plan, int lastProcessIndex, IItemRow row)
    {
        List<BoardItem> more = [];
        plan.MetaTile.RecursiveFindMergePartners(row.ID, more, null);
        if (IsEnough(more.Count) && PlaceRules.CanMeet([.. more.Select(static item => item.MetaTile!.Footprint)], row.W, row.H))
        {
            plan.MergeProcess[lastProcessIndex].Products[0].IsParticipateChainMerge = true;
            plan.MergeProcess.Add(new ItemMergeProcessInfo(row, more, false, IsMerge5));
            if (RowOf(row.CombosObj1) is { HasCombosObj1: true } next)
            {
                RecursiveFindChainMerge(plan, lastProcessIndex + 1, next);
            }
        }
        more.ForEach(static item => item.ReleaseMergeReservation());
    }

    // Keeps land free for everything that a merge leaves on the board, step by step, each as near to the merge as it gets. While a step looks,
    // what goes into it and into the steps before is off the board. What finds no room comes in a bubble.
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
        // A copy that finds no room isn't made.
        step.GlassPots.RemoveAll(static pot => !pot.IsThing || pot.IsBubble);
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
                result.IsThing = row != null;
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
