namespace Vantry.Game;

/// <summary>A sleeper, rolled up. It waits above the cot, or rolls about in it; what was closed is used again.</summary>
public sealed class SyntheticBigWatermelonFormFruits : Button
{
    private const float c_PopTime = 0.2f, c_Still = 20, c_StillTurn = 5;

    private readonly Image m_ImgIcon;

    public SyntheticBigWatermelonFormFruits(Action<SyntheticBigWatermelonFormFruits> onClick) : base("Sleeper")
    {
        // Only a pin takes one out.
        (Sound, IsTarget) = (0, false);
        m_ImgIcon = Add(new Image().Over());
        this.At(0.5f, 0.5f);
        Clicked += () =>
        {
            if (Body is { IsHeld: false })
            {
                onClick(this);
            }
        };
    }

    /// <summary>None while it is closed.</summary>
    public DRElevenBall? DRElevenBall { get; private set; }
    public PhysicsBoard.PhysicsBody? Body { get; private set; }

    public bool IsColliderMoving => Body is { IsHeld: false } body && (body.Speed > c_Still || body.Spin > c_StillTurn);

    // Round, so that a small one beside a large one can be reached; whoever still waits can't.
    protected override bool Hits(Vector2 local) => Body is { IsHeld: false } && local.Length() * 2 <= Size.X;

    /// <param name="isHeld">Waits above the cot.</param>
    /// <param name="isPopping">Grows to its size.</param>
    public void OnOpen(PhysicsBoard board, DRElevenBall row, Vector2 place, bool isHeld, bool isPopping)
    {
        DRElevenBall = row;
        Body = board.AddBall(place, row.Radius, row.Mass, new Vector2(row.Offset.X, row.Offset.Y));
        Body.IsHeld = isHeld;
        this.Sized(row.Radius * 2);
        m_ImgIcon.Sprite = Sprites.Get($"Activity/MatchSuperEleven/Small/{row.Icon}");
        Motions.EndAll(this);
        LocalScale = new Vector3(isPopping ? 0 : 1);
        if (isPopping)
        {
            this.ScaleTo(1, c_PopTime).SetEase(Eases.OutBack);
        }
        ActiveSelf = true;
        Follow();
    }

    public void Follow()
    {
        AnchoredPosition = Body!.Place;
        this.Turned(Body.Degrees);
    }

    public void OnClose(PhysicsBoard board)
    {
        Motions.EndAll(this);
        board.Remove(Body!);
        (DRElevenBall, Body, ActiveSelf) = (null, null, false);
    }
}
