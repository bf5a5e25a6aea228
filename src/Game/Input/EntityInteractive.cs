namespace Vantry.Game;

/// <summary>
/// What a press, a tap and a drag do to a thing of the map. It sits on the thing's node; a thing is found under the finger by its collider, and what
/// stands on tiles by its tile.
/// </summary>
public abstract class EntityInteractive : Behaviour
{
    /// <summary>Taps on it since it was selected.</summary>
    protected int SelectedNum { get; set; }

    public bool IsSelectedStatus => SelectedNum != 0;

    public virtual bool IsInASelectableState => true;
    public virtual bool IsInADraggableState => false;

    /// <summary>It stays selected after the tap, and whatever was selected before no longer is.</summary>
    public virtual bool IsCanShowSelectedState => false;

    public virtual void Init(Entity owner)
    {
    }

    public virtual void SelectStart(Vector2 worldPos)
    {
    }

    /// <summary>The press is over, or has become a drag.</summary>
    public virtual void SelectStartFinish()
    {
    }

    /// <summary>The finger left it without dragging.</summary>
    public virtual void SelectOver(float selectTime)
    {
    }

    public virtual void DragStart(Vector2 worldPos)
    {
    }

    public virtual void Drag(Vector2 worldPos)
    {
    }

    public virtual void DragOver(Vector2 worldPos)
    {
    }

    public void DeSelect()
    {
        SelectedNum = 0;
        OnDeSelect();
    }

    protected virtual void OnDeSelect()
    {
    }

    protected override void OnDisable() => GameEntry.GameEntityMoverManager.Forget(this);
}
