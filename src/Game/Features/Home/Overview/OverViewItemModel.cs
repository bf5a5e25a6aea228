namespace Vantry.Game;

public enum OverViewSort : byte
{
    Merge,
    Mock,
}

/// <summary>One row of the overview: its kind, and the machine or building that it is about.</summary>
internal sealed record OverViewItemModel(
    ProductionOverViewForm.SubItemType SubItemType,
    AutoMachineItemCtrl? AutoMachine = null,
    ProductBuildItemCtrl? BuildCtrl = null
)
{
    /// <summary>Whether the row shows what the building can make.</summary>
    public bool IsExpand { get; set; }
}

/// <summary>The content of a row. Only as many exist as are visible, and each is reused.</summary>
internal abstract class ProductionOverViewFormSubItem() : UINode("SubItem")
{
    protected Scope WhileShown { get; } = new(nameof(ProductionOverViewFormSubItem));

    public OverViewItemModel? Model { get; private set; }

    /// <summary>Called when the content becomes visible for a row.</summary>
    public void Open(OverViewItemModel model)
    {
        Model = model;
        ActiveSelf = true;
        OnOpen(model);
    }

    /// <summary>Called when the row is removed or scrolled out of sight.</summary>
    public void Close()
    {
        WhileShown.Restart();
        OnClose();
        ActiveSelf = false;
        Model = null;
    }

    /// <summary>Runs once a second.</summary>
    public virtual void Refresh(int now) { }

    protected abstract void OnOpen(OverViewItemModel model);

    protected virtual void OnClose() { }

    protected override void OnDestroy()
    {
        WhileShown.End();
        base.OnDestroy();
    }
}
