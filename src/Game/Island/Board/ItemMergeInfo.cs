namespace Vantry.Game;

/// <summary>The plan of a merge. The client makes it, shows it at once, and takes it back when the server doesn't agree.</summary>
public sealed class ItemMergeInfo(MetaTile metaTile, ItemMergePartnerInfo initiator)
{
    public MetaTile MetaTile => metaTile;
    public ItemMergePartnerInfo Initiator => initiator;

    /// <summary>The merge of the drop, then those that its products set off.</summary>
    public List<ItemMergeProcessInfo> MergeProcess { get; } = [];

    /// <summary>Land that is kept free for what comes out of it.</summary>
    public List<MetaTile> SubscribeMetaTiles { get; } = [];

    /// <summary>The things come together.</summary>
    public Owned? StarSequence { get; set; }

    /// <summary>Every thing that takes part.</summary>
    public IEnumerable<ItemMergePartnerInfo> Inputs => MergeProcess.SelectMany(static step => step.Partners).Prepend(initiator);

    /// <summary>What goes into a step and stood on the board before.</summary>
    public IEnumerable<ItemMergePartnerInfo> InputsOf(int processIndex) =>
        processIndex == 0 ? MergeProcess[0].Partners.Prepend(initiator) : MergeProcess[processIndex].Partners;
}

/// <summary>One step: things of a kind, with the dragged one or the product of the step before.</summary>
public sealed class ItemMergeProcessInfo
{
    public ItemMergeProcessInfo(IItemRow merged, IReadOnlyCollection<BoardItem> partners, bool isInitiatorFirst, bool isMerge5)
    {
        var (fives, threes) = MergeRules.TallyMergeOutputs(partners.Count + 1, isMerge5);
        int used = fives * 5 + threes * 3;
        // A product of the step before is used up first; the dragged thing only if nothing is left over.
        Partners = [.. partners.Select((item, i) => new ItemMergePartnerInfo(item, isInitiatorFirst ? i < used : i + 1 < used))];
        (Merged, ProductNum, IsAllUsed) = (merged, threes + fives * 2, used == partners.Count + 1);
        if (merged.HasCombosObj1)
        {
            Products.AddRange(Enumerable.Range(0, ProductNum).Select(_ => new ItemMergeProductInfo(merged.CombosObj1)));
        }
    }

    public IItemRow Merged { get; }
    public List<ItemMergePartnerInfo> Partners { get; }
    public int ProductNum { get; }
    public bool IsAllUsed { get; }
    public List<ItemMergeProductInfo> Products { get; } = [];

    /// <summary>What the server draws by chance.</summary>
    public List<ItemMergeExtraProductInfo> ExtraProducts { get; } = [];
    public List<GlassPotInfo> GlassPots { get; } = [];

    public IEnumerable<ItemMergeResultInfo> Results => [.. Products, .. ExtraProducts, .. GlassPots];
}

/// <summary>One thing that goes into a merge. It is used up, or stays and makes room.</summary>
public sealed class ItemMergePartnerInfo(BoardItem item, bool isDestroy)
{
    public BoardItem Item => item;
    public bool IsDestroy => isDestroy;

    /// <summary>It stays, but there is no place for it.</summary>
    public bool IsBubble { get; set; }
    public int NewCoordX { get; set; }
    public int NewCoordY { get; set; }

    public bool Leaves => isDestroy || IsBubble;
}

/// <summary>One thing that comes out of it.</summary>
public abstract class ItemMergeResultInfo(int configId)
{
    public int ConfigId => configId;

    /// <summary>It stands on the board, or would if there were a place; otherwise it goes elsewhere.</summary>
    public bool IsThing { get; set; }
    public bool IsBubble { get; set; }
    public int CoordX { get; set; }
    public int CoordY { get; set; }

    /// <summary>Makes it, when the animation gets there. Maps on which the gains bring everything need none.</summary>
    public Action? Appear { get; set; }
}

public sealed class ItemMergeProductInfo(int configId) : ItemMergeResultInfo(configId)
{
    /// <summary>The next step uses it up at once.</summary>
    public bool IsParticipateChainMerge { get; set; }
}

/// <param name="preParamId">The server's word for it.</param>
public sealed class ItemMergeExtraProductInfo(int configId, string preParamId) : ItemMergeResultInfo(configId)
{
    public string PreParamId => preParamId;
}

/// <summary>A jar with a copy of the product.</summary>
public sealed class GlassPotInfo(int contentConfigId, string preParamId)
    : ItemMergeResultInfo(GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.CopyJarID)
{
    public int ContentConfigId => contentConfigId;
    public string PreParamId => preParamId;
}
