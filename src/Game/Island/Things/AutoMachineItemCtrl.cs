using MergeItem;

namespace Vantry.Game;

/// <summary>A machine that works by itself, on the thing that is put into it.</summary>
public sealed class AutoMachineItemCtrl(ItemInfo info) : MergeItemCtrl(info)
{
    public bool IsWeatherMachine => Info.DefCustomFunction == Categories.TianQiJi;

    /// <summary>What it makes; 0 for nothing.</summary>
    public int SpawnEntityId => 0;

    /// <summary>How many of them wait in it.</summary>
    public int SpawnEntityCount => 0;

    /// <summary>What it works on.</summary>
    public DRItemDef? MainItem => GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(Info.AutoMachineMainItemId);

    /// <summary>The part of its present round that is over.</summary>
    public float GetSpawnCDAmount() => 0;

    /// <summary>It could work on this.</summary>
    public bool CanfillingAutoMachine(DRItemDef item) => false;

    /// <summary>Puts a thing of the board into it.</summary>
    public void NotifyServerSetMainEntity(string itemId) => Entity?.BackToMetaTile();

    /// <summary>Takes things out of it, onto places that are kept for them.</summary>
    public void NotifyServerCreateCheck(uint type, List<C_AUTO_ITEM_GET_BREED_ITEMS> items, List<MetaTile> metaTiles, Action? action) =>
        metaTiles.ForEach(static place => place.UnsubscribeMetaTile());
}
