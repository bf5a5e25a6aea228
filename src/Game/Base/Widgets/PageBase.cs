namespace Vantry.Game;

/// <summary>Where a page of a carousel stands, how large, and how far in front.</summary>
public readonly record struct ItemPosData(float X, float ScareTimes, int Order);

/// <summary>One page of a carousel. What it shows, the carousel doesn't know.</summary>
public abstract class PageBase : UINode
{
    private const float c_Turn = 1;

    private Action<float>? MoveAction;
    private float offX;

    protected PageBase(string name, float width, float height) : base(name, width, height) => IsTarget = true;

    /// <summary>Its place in the ring.</summary>
    public int Index { get; set; }

    /// <summary>A drag over the page turns the carousel.</summary>
    public bool IsDrag { get; set; } = true;

    /// <summary>The page in front is the one that is chosen.</summary>
    public abstract void SetSelectPool(bool isSelected);

    /// <summary>Called with the width of each drag.</summary>
    public void AddEventlistenr(Action<float> move) => MoveAction = move;

    /// <summary>Glides to a place.</summary>
    public void SetPositon(ItemPosData posData)
    {
        Motions.EndAll(this);
        this.MoveTo(new Vector3(posData.X, 0, 0), c_Turn).SetTarget(this);
        this.ScaleTo(posData.ScareTimes, c_Turn).SetTarget(this);
    }

    /// <summary>Stands there at once.</summary>
    public void SetPositon02(ItemPosData posData)
    {
        Motions.EndAll(this);
        LocalPosition = new Vector3(posData.X, 0, 0);
        LocalScale = new Vector3(posData.ScareTimes, posData.ScareTimes, 1);
    }

    protected override bool HandlesClick => IsDrag;

    // One at the side comes to the front.
    protected override void OnClick(PointerEvent e)
    {
        if (LocalPosition.X != 0)
        {
            MoveAction?.Invoke(-LocalPosition.X);
        }
    }

    protected override bool HandlesDrag(PointerEvent e) => IsDrag && e.IsHorizontal;
    protected override void OnDrag(PointerEvent e) => offX += e.Delta.X;

    protected override void OnDragEnd(PointerEvent e)
    {
        float moved = offX;
        offX = 0;
        MoveAction?.Invoke(moved);
    }
}
