using CommonMap;

namespace Vantry.Game;

/// <summary>One thing that goes into a merge. It is used up, or stays and makes room.</summary>
public sealed class ItemMergePartnerInfo(ItemCtrl item, bool isDestroy)
{
    public ItemCtrl Item => item;
    public bool IsDestroy => isDestroy;

    /// <summary>It stays, but there is no place for it.</summary>
    public bool IsBubble;
    public int NewCoordX, NewCoordY;

    public bool Leaves => isDestroy || IsBubble;
}

/// <summary>One thing that comes out of it.</summary>
public sealed class ItemMergeProductInfo(int configId, string extraPreParamId = "", string copyPreParamId = "")
{
    public int ConfigId => configId;

    /// <summary>The server's word for a product beyond the usual ones.</summary>
    public string ExtraPreParamId => extraPreParamId;

    /// <summary>The same for a glass pot with a copy.</summary>
    public string CopyPreParamId => copyPreParamId;
    public ConfigIdType ConfigIdType => GameEntry.ConfigTable.Tables.GetConfigIdType(configId);

    /// <summary>The next step uses it up at once.</summary>
    public bool IsParticipateChainMerge;
    public bool IsBubble;
    public int CoordX, CoordY;

    /// <summary>What the server made of it.</summary>
    public ITEM? Item;

    public bool NeedsPlace => ConfigIdType == ConfigIdType.ItemId && !IsParticipateChainMerge;
}

/// <summary>One step: the merge of the drop, or one that its product sets off.</summary>
public sealed class ItemMergeProcessInfo(DRItemDef merged, List<ItemMergePartnerInfo> partners, int productNum)
{
    public DRItemDef Merged => merged;
    public List<ItemMergePartnerInfo> Partners => partners;
    public int ProductNum => productNum;
    public int UsualNum => merged.HasCombosObj1 ? productNum : 0;

    /// <summary>The usual products, then what the server adds.</summary>
    public List<ItemMergeProductInfo> Products { get; } =
        merged.HasCombosObj1 ? [.. Enumerable.Range(0, productNum).Select(_ => new ItemMergeProductInfo(merged.CombosObj1))] : [];
}

/// <summary>The plan of a merge. The client makes it, shows it at once, and takes it back when the server doesn't agree.</summary>
public sealed class ItemMergeInfo(MetaTile metaTile, ItemMergePartnerInfo initiator)
{
    public MetaTile MetaTile => metaTile;
    public ItemMergePartnerInfo Initiator => initiator;
    public List<ItemMergeProcessInfo> MergeProcess { get; } = [];
    public List<MetaTile> SubscribeMetaTiles { get; } = [];

    /// <summary>The things come together.</summary>
    public Owned? StarSequence;

    /// <summary>Every thing that takes part.</summary>
    public IEnumerable<ItemMergePartnerInfo> Inputs => MergeProcess.SelectMany(static step => step.Partners).Prepend(initiator);
}
