/*
 * Holds the state of one piece of furniture and its lifecycle. Create takes a pooled
 * RenovateItemCtrl, gives it a RenovateItemInfo and calls Init. The controller owns that record
 * from then on and releases it in Clear. Instances made directly with new have no record and serve
 * GridMetaTile as placeholders.
 */
namespace Vantry.Game;

/// <summary>The record of a piece of furniture.</summary>
public sealed class RenovateItemInfo : IReference
{
    /// <summary>The coordinate of furniture that stands nowhere.</summary>
    public const int Nowhere = int.MaxValue;

    public string ItemId { get; set; } = "";
    public int CoordX { get; set; } = Nowhere;
    public int CoordY { get; set; } = Nowhere;
    public (int X, int Y) Coord => (CoordX, CoordY);
    public Vector3 Pos { get; set; }
    public Vector3 Scale { get; set; } = Vector3.One;
    public bool IsFlip { get; set; }
    public DRInnItemDef? ItemDef { get; set; }

    public void Release() => ReferencePool.Release(this);

    /// <summary>
    /// Restores the same values as the initialisers, so a reused record looks new. A property added
    /// above needs its reset here.
    /// </summary>
    public void Clear()
    {
        ItemId = "";
        CoordX = Nowhere;
        CoordY = Nowhere;
        Pos = Vector3.Zero;
        Scale = Vector3.One;
        IsFlip = false;
        ItemDef = null;
    }
}

/// <summary>Manages a piece of furniture. An instance without a record only reserves cells.</summary>
public class RenovateItemCtrl : IReference
{
    public RenovateItemInfo? Info { get; private set; }
    public RenovateItemEntity? Entity { get; private set; }
    public int EntityId { get; private set; }
    /// <summary>
    /// X and Y come from here and not from the record's coordinates, so assigning another rectangle
    /// leaves the record unchanged.
    /// </summary>
    public GridMetaTile? MetaTile { get; set; }
    public int X => MetaTile?.CoordXLowerLeft ?? RenovateItemInfo.Nowhere;
    public int Y => MetaTile?.CoordYLowerLeft ?? RenovateItemInfo.Nowhere;
    /// <summary>
    /// True between Init and Clear. Placeholders never run Init, so it stays false for them.
    /// </summary>
    public bool Available { get; private set; }

    public Action? OnEntityShow { get; set; }
    public Action? OnEntityHide { get; set; }
    public Action? OnClick { get; set; }

    public static RenovateItemCtrl Create(RenovateItemInfo info)
    {
        var item = ReferencePool.Acquire<RenovateItemCtrl>();
        item.Info = info;
        // Runs after Info is set, so that an override can read the record.
        item.Init();
        return item;
    }

    public virtual void Init() => Available = true;

    /// <summary>Does nothing yet, as there is no furniture to show.</summary>
    public virtual void ShowEntity(bool isInit, Action<RenovateItemEntity>? onComplete) { }

    public virtual void Clear()
    {
        Available = false;
        // Comes before the callbacks are dropped, or OnEntityHide would no longer be called.
        HideEntity();
        OnEntityShow = null;
        OnEntityHide = null;
        OnClick = null;
        MetaTile = null;
        Info?.Release();
        Info = null;
    }

    public virtual void HideEntity()
    {
        // Called while Entity and EntityId still have their values, so a listener can read them.
        // It is also called when no entity was shown.
        OnEntityHide?.Invoke();
        GameEntry.Entity.TryHideEntity(EntityId);
        EntityId = 0;
        Entity = null;
    }

    public void Release() => ReferencePool.Release(this);

    public override string ToString() => Info == null ? "placeholder" : $"{Info.ItemId} [{X}, {Y}]";
}
