namespace Vantry.Game;

/// <summary>The plan of a merge. The client makes it and shows it at once, and takes it back if the server refuses.</summary>
public sealed class ItemMergeInfo(MetaTile metaTile, ItemMergePartnerInfo initiator)
{
    public MetaTile MetaTile => metaTile;
    public ItemMergePartnerInfo Initiator => initiator;

    /// <summary>The steps: the merge that the player has started, then those of its products with equal items around them.</summary>
    public List<ItemMergeProcessInfo> MergeProcess { get; } = [];

    /// <summary>The places that are kept free for the results.</summary>
    public List<MetaTile> SubscribeMetaTiles { get; } = [];

    /// <summary>The animation in which the items fly together.</summary>
    public Owned? StarSequence { get; set; }

    /// <summary>All items that take part.</summary>
    public IEnumerable<ItemMergePartnerInfo> Inputs => MergeProcess.SelectMany(static step => step.Partners).Prepend(initiator);

    /// <summary>The items on the board that go into a step. Products of an earlier step aren't among them.</summary>
    public IEnumerable<ItemMergePartnerInfo> InputsOf(int processIndex) =>
        processIndex == 0 ? MergeProcess[0].Partners.Prepend(initiator) : MergeProcess[processIndex].Partners;
}

/// <summary>One step of a merge: equal items, together with the dragged one or the product of the step before.</summary>
public sealed class ItemMergeProcessInfo
{
    public ItemMergeProcessInfo(IItemRow merged, IReadOnlyCollection<BoardItem> partners, bool isInitiatorFirst, bool isMerge5)
    {
        var (fives, threes) = MergeRules.TallyMergeOutputs(partners.Count + 1, isMerge5);
        int used = fives * 5 + threes * 3;

        // The product of the step before is always used up. The dragged item is used up only if no item is left over.
        Partners = [.. partners.Select((item, i) => new ItemMergePartnerInfo(item, isInitiatorFirst ? i < used : i + 1 < used))];
        Merged = merged;
        ProductNum = threes + fives * 2;
        IsAllUsed = used == partners.Count + 1;
        if (merged.HasCombosObj1)
        {
            Products.AddRange(Enumerable.Range(0, ProductNum).Select(_ => new ItemMergeProductInfo(merged.CombosObj1)));
        }
    }

    public IItemRow Merged { get; }
    public List<ItemMergePartnerInfo> Partners { get; }
    public int ProductNum { get; }
    internal bool IsAllUsed { get; }
    public List<ItemMergeProductInfo> Products { get; } = [];

    /// <summary>Products that the server draws at random.</summary>
    public List<ItemMergeExtraProductInfo> ExtraProducts { get; } = [];
    public List<GlassPotInfo> GlassPots { get; } = [];

    public IEnumerable<ItemMergeResultInfo> Results => [.. Products, .. ExtraProducts, .. GlassPots];
}

/// <summary>An item that goes into a merge. It is used up, or it is left over and gets another place.</summary>
public sealed class ItemMergePartnerInfo(BoardItem item, bool isDestroy)
{
    public BoardItem Item => item;
    public bool IsDestroy => isDestroy;

    /// <summary>Whether the item is left over but has no place, so that it returns in a bubble.</summary>
    public bool IsBubble { get; set; }
    public int NewCoordX { get; set; }
    public int NewCoordY { get; set; }

    internal bool LeavesBoard => isDestroy || IsBubble;
}

/// <summary>Something that a merge brings.</summary>
public abstract class ItemMergeResultInfo(int configId)
{
    public int ConfigId => configId;

    /// <summary>Whether the result stands on the board, if there is a place for it. Others, such as currencies, don't.</summary>
    public bool IsBoardItem { get; set; }
    public bool IsBubble { get; set; }
    public int CoordX { get; set; }
    public int CoordY { get; set; }

    /// <summary>Shows the result at this point of the animation; null on maps where the server's reply adds everything.</summary>
    public Action? Appear { get; set; }
}

public sealed class ItemMergeProductInfo(int configId) : ItemMergeResultInfo(configId)
{
    /// <summary>Whether the next step uses up the product at once.</summary>
    public bool IsParticipateChainMerge { get; set; }
}

/// <param name="preParamId">The id under which the server remembers the drawn product.</param>
public sealed class ItemMergeExtraProductInfo(int configId, string preParamId) : ItemMergeResultInfo(configId)
{
    public string PreParamId => preParamId;
}

/// <summary>A glass pot with a copy of a product.</summary>
public sealed class GlassPotInfo(int contentConfigId, string preParamId)
    : ItemMergeResultInfo(GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.CopyJarID)
{
    public int ContentConfigId => contentConfigId;
    public string PreParamId => preParamId;
}
