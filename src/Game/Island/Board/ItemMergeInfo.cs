namespace Vantry.Game;

/// <summary>The plan of a merge. The client makes it, shows it at once, and takes it back when the server doesn't agree.</summary>
public sealed class ItemMergeInfo(MetaTile metaTile, ItemMergePartnerInfo initiator)
{
    public MetaTile MetaTile => metaTile;
    public ItemMergePartnerInfo Initiator => initiator;

    /// <summary>The merge of the drop, then those that its products set off.</summary>
    public List<ItemMergeProcessInfo> MergeProcess { get; } = [];
    public List<BubbleInfo> BubbleInfos { get; } = [];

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
    public ItemMergeProcessInfo(DRItemDef merged, IEnumerable<ItemCtrl> partners, bool isInitiatorFirst)
    {
        ItemCtrl[] items = [.. partners];
        var (fives, threes) = MergeRules.TallyMergeOutputs(items.Length + 1, SettingManager.Instance.Five_MergerSetting);
        int used = fives * 5 + threes * 3;
        // A product of the step before is used up first; the dragged thing only if nothing is left over.
        Partners = [.. items.Select((item, i) => new ItemMergePartnerInfo(item, isInitiatorFirst ? i < used : i + 1 < used))];
        (Merged, ProductNum, IsAllUsed) = (merged, threes + fives * 2, used == items.Length + 1);
        ProductConfigIdType =
            GameEntry.ConfigTable.Tables.GetConfigIdType(merged.HasCombosObj1 ? merged.CombosObj1 : merged.GetNormalCombo2);
        if (merged.HasCombosObj1)
        {
            Products.AddRange(Enumerable.Range(0, ProductNum).Select(_ => new ItemMergeProductInfo(merged.CombosObj1)));
        }
    }

    public DRItemDef Merged { get; }
    public List<ItemMergePartnerInfo> Partners { get; }
    public int ProductNum { get; }
    public bool IsAllUsed { get; }
    public ConfigIdType ProductConfigIdType { get; }
    public List<ItemMergeProductInfo> Products { get; } = [];

    /// <summary>What the server draws by chance.</summary>
    public List<ItemMergeExtraProductInfo> ExtraProducts { get; } = [];
    public List<GlassPotInfo> GlassPots { get; } = [];

    public IEnumerable<ItemMergeResultInfo> Results => [.. Products, .. ExtraProducts, .. GlassPots];
}

/// <summary>One thing that goes into a merge. It is used up, or stays and makes room.</summary>
public sealed class ItemMergePartnerInfo(ItemCtrl item, bool isDestroy)
{
    public ItemCtrl Item => item;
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
    public ConfigIdType ConfigIdType => GameEntry.ConfigTable.Tables.GetConfigIdType(configId);
    public bool IsBubble { get; set; }
    public int CoordX { get; set; }
    public int CoordY { get; set; }

    /// <summary>What the server made of it.</summary>
    public ItemInfo? ItemInfo { get; set; }
    public ElfInfo? ElfInfo { get; set; }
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
