namespace Vantry.Game;

public enum OverViewSort : byte
{
    Merge,
    Mock
}

/// <summary>One row of the overview: of which kind it is, and the machine or house that it is about.</summary>
internal sealed record OverViewItemModel(ProductionOverViewForm.SubItemType SubItemType, AutoMachineItemCtrl? AutoMachine = null, ProductBuildItemCtrl? BuildCtrl = null)
{
    /// <summary>It shows what the house can make.</summary>
    public bool IsExpand { get; set; }
}

/// <summary>What a row looks like. There are as many as are in sight, and each is used again.</summary>
internal abstract class ProductionOverViewFormSubItem() : UINode("SubItem")
{
    protected Scope WhileShown { get; } = new(nameof(ProductionOverViewFormSubItem));

    public OverViewItemModel? Model { get; private set; }

    /// <summary>It comes into sight for a row.</summary>
    public void Open(OverViewItemModel model)
    {
        Model = model;
        ActiveSelf = true;
        OnOpen(model);
    }

    /// <summary>Its row is gone, or out of sight.</summary>
    public void Close()
    {
        WhileShown.Restart();
        OnClose();
        ActiveSelf = false;
        Model = null;
    }

    /// <summary>Once a second.</summary>
    public virtual void Refresh(int now)
    {
    }

    protected abstract void OnOpen(OverViewItemModel model);

    protected virtual void OnClose()
    {
    }

    protected override void OnDestroy()
    {
        WhileShown.End();
        base.OnDestroy();
    }
}
