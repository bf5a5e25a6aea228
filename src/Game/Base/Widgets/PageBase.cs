namespace Vantry.Game;

/// <summary>The position, the scale and the drawing order of a page in a carousel.</summary>
public readonly record struct ItemPosData(float X, float ScareTimes, int Order);

/// <summary>A page of a carousel. Derived classes add its content.</summary>
public abstract class PageBase : UINode
{
    private const float c_TurnTime = 1;

    private Action<float>? MoveAction;
    private float offX;

    protected PageBase(string name, float width, float height)
        : base(name, width, height) => IsPressTarget = true;

    /// <summary>The index of the page's place in the carousel.</summary>
    public int Index { get; set; }

    /// <summary>Whether a drag over the page turns the carousel.</summary>
    public bool IsDrag { get; set; } = true;

    protected override bool HandlesClick => IsDrag;

    /// <summary>Called when the page comes to the front, or leaves it.</summary>
    public abstract void SetSelectPool(bool isSelected);

    /// <summary>Sets what is called with the horizontal distance of each drag.</summary>
    public void AddEventlistenr(Action<float> move) => MoveAction = move;

    /// <summary>Moves the page to a place with an animation.</summary>
    public void SetPositon(ItemPosData posData)
    {
        Motions.EndAll(this);
        this.MoveTo(new Vector3(posData.X, 0, 0), c_TurnTime).SetTarget(this);
        this.ScaleTo(posData.ScareTimes, c_TurnTime).SetTarget(this);
    }

    /// <summary>Moves the page to a place at once.</summary>
    public void SetPositon02(ItemPosData posData)
    {
        Motions.EndAll(this);
        LocalPosition = new Vector3(posData.X, 0, 0);
        LocalScale = new Vector3(posData.ScareTimes, posData.ScareTimes, 1);
    }

    protected override void OnPress(PointerEvent e) => ShowPressLight(isPressed: true);

    protected override void OnRelease(PointerEvent e) => ShowPressLight(isPressed: false);

    // A tap on a page at the side brings it to the front, where it may be going already.
    protected override void OnClick(PointerEvent e)
    {
        if (Index != 0 && LocalPosition.X != 0)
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
