using System.Numerics;

namespace Vantry.Engine;

/// <summary>A picture on the map. Its origin is at the node's.</summary>
public class SpriteNode : Drawable
{
    private const int c_OutlineSteps = 12;
    private const float c_OutlineWidth = 3.5f;

    private Sprite? m_Sprite;
    private SKColor m_Color = SKColors.White;
    private SKColor m_OutlineColor;
    private float m_Desaturation;
    private bool m_FlipX;
    private bool m_IsSilhouette;
    private Matrix3x2 m_Pose = Matrix3x2.Identity;
    private Owned? m_Update;

    public SpriteNode(Sprite? sprite = null, string name = "Sprite")
        : base(name) => m_Sprite = sprite;

    public Sprite? Sprite
    {
        get => m_Sprite;
        set => Set(ref m_Sprite, value);
    }

    /// <summary>A tint with alpha.</summary>
    public SKColor Color
    {
        get => m_Color;
        set => Set(ref m_Color, value);
    }

    /// <summary>From 0 (as painted) to 1 (without any colour).</summary>
    public float Desaturation
    {
        get => m_Desaturation;
        set => Set(ref m_Desaturation, value);
    }

    /// <summary>Whether only the picture's outline is shown, filled with the colour.</summary>
    public bool IsSilhouette
    {
        get => m_IsSilhouette;
        set => Set(ref m_IsSilhouette, value);
    }

    /// <summary>The colour of a line around the picture: white if it is selected, gold if it is carried. Transparent means none.</summary>
    public SKColor OutlineColor
    {
        get => m_OutlineColor;
        set => Set(ref m_OutlineColor, value);
    }

    public bool FlipX
    {
        get => m_FlipX;
        set => Set(ref m_FlipX, value);
    }

    /// <summary>A figure without pictures. Its first bone moves this one, which stands on it with its lower edge.</summary>
    public Figure? Mover { get; init; }

    /// <summary>The area of the resting picture, so that what hangs on it stays in its place.</summary>
    public override SKRect LocalBounds => m_Sprite == null ? default : WorldRenderer.ToUnits(m_Sprite.Bounds, m_FlipX);

    /// <summary>Whether the picture has paint at a place on the map.</summary>
    public bool IsPaintedAt(Vector2 world)
    {
        if (m_Color.Alpha == 0 || !HasExtent)
        {
            return false;
        }

        Matrix3x2.Invert(m_Pose * WorldRenderer.PixelsToUnits(m_FlipX), out var toPicture);
        var place = Vector2.Transform(ToLocal(world), toPicture);
        return m_Sprite!.Bounds.Contains(place.X, place.Y) && m_Sprite.IsPaintedAt(place);
    }

    internal override void AddToBatch(QuadBatch batch)
    {
        if (m_Sprite == null || m_Color.Alpha == 0)
        {
            return;
        }

        var matrix = m_Pose * WorldRenderer.PixelsToUnits(m_FlipX) * WorldTransform;
        for (int i = 0; i < c_OutlineSteps && m_OutlineColor.Alpha > 0; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / c_OutlineSteps);
            batch.Add(
                m_Sprite,
                Matrix3x2.CreateTranslation(cos * c_OutlineWidth, sin * c_OutlineWidth) * matrix,
                m_OutlineColor,
                Tone.Silhouette
            );
        }

        batch.Add(m_Sprite, matrix, m_Color, m_IsSilhouette ? Tone.Silhouette : Tone.Of(m_Desaturation));
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        m_Update = Mover == null ? null : Scope.EachFrame(Move);
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        m_Update?.End();
    }

    private void Move()
    {
        Mover!.Update(Clock.Delta);
        float foot = m_Sprite?.Bounds.Bottom ?? 0;
        // Most figures rest, and then nothing is drawn anew.
        Set(ref m_Pose, Matrix3x2.CreateTranslation(0, -foot) * Mover.GetFirstJoint() * Matrix3x2.CreateTranslation(0, foot));
    }
}
