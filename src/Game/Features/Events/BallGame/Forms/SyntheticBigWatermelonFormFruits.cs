namespace Vantry.Game;

/// <summary>A sleeping elf, held above the cot or rolling about in it. Closed instances are reused.</summary>
public sealed class SyntheticBigWatermelonFormFruits : Button
{
    private const float c_PopTime = 0.2f;
    private const float c_MaxRestSpeed = 20;
    private const float c_MaxRestSpin = 5;

    private readonly Image m_ImgIcon;

    public SyntheticBigWatermelonFormFruits(Action<SyntheticBigWatermelonFormFruits> onClick)
        : base("Sleeper")
    {
        // Taps count only while the player uses a pin, which removes an elf.
        Sound = 0;
        IsPressTarget = false;
        m_ImgIcon = Add(new Image().AtAnchor(0.5f, 0.5f));
        this.AtAnchor(0.5f, 0.5f);
        Clicked += () =>
        {
            if (Body is { IsKinematic: false })
            {
                onClick(this);
            }
        };
    }

    /// <summary>The row of the elf; null while this instance is closed.</summary>
    public DRElevenBall? DRElevenBall { get; private set; }
    public PhysicsBoard.PhysicsBody? Body { get; private set; }

    public bool IsColliderMoving =>
        Body is { IsKinematic: false } body && (body.Speed > c_MaxRestSpeed || body.AngularSpeed > c_MaxRestSpin);

    // Only the circle reacts to taps, so that a small elf beside a large one can be hit. The one held above the cot doesn't react.
    protected override bool HitTest(Vector2 local) => Body is { IsKinematic: false } && local.Length() * 2 <= Size.X;

    /// <param name="isHeld">Whether the elf is held above the cot.</param>
    /// <param name="isPopping">Whether the elf grows to its size in an animation.</param>
    public void OnOpen(PhysicsBoard board, DRElevenBall row, Vector2 place, bool isHeld, bool isPopping)
    {
        DRElevenBall = row;
        Body = board.AddBall(place, row.Radius, row.Mass, new Vector2(row.Offset.X, row.Offset.Y));
        Body.IsKinematic = isHeld;
        this.Sized(row.Radius * 2);
        var icon = Sprites.Get($"Activity/MatchSuperEleven/Small/{row.Icon}");
        m_ImgIcon.Sprite = icon;
        m_ImgIcon.Sized(icon.Bounds.Width * row.Scale, icon.Bounds.Height * row.Scale);
        Motions.EndAll(this);
        LocalScale = new Vector3(isPopping ? 0 : 1);
        if (isPopping)
        {
            this.ScaleTo(1, c_PopTime).SetEase(Eases.OutBack);
        }

        ActiveSelf = true;
        SyncWithBody();
    }

    public void SyncWithBody()
    {
        AnchoredPosition = Body!.Place;
        this.Rotated(Body.Degrees);
    }

    public void OnClose(PhysicsBoard board)
    {
        Motions.EndAll(this);
        board.Remove(Body!);
        DRElevenBall = null;
        Body = null;
        ActiveSelf = false;
    }
}
