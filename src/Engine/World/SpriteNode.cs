namespace Vantry.Engine;

/// <summary>A picture on the map. It stands with its own origin on the node.</summary>
public class SpriteNode : Drawable
{
    private Sprite? m_Sprite;
    private SKColor m_Color = SKColors.White;
    private float m_DeadGray;
    private bool m_FlipX;

    public SpriteNode(Sprite? sprite = null, string name = "Sprite") : base(name) => m_Sprite = sprite;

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

    /// <summary>0 as painted, 1 without any colour.</summary>
    public float DeadGray
    {
        get => m_DeadGray;
        set => Set(ref m_DeadGray, value);
    }

    public bool FlipX
    {
        get => m_FlipX;
        set => Set(ref m_FlipX, value);
    }

    public override SKRect LocalBounds => m_Sprite == null ? default : WorldRenderer.ToUnits(m_Sprite.Bounds, m_FlipX);

    internal override void Emit(QuadBatch batch)
    {
        if (m_Sprite != null && m_Color.Alpha > 0)
        {
            batch.Add(m_Sprite, WorldRenderer.PixelsToUnits(m_FlipX) * World, m_Color, m_DeadGray);
        }
    }

    private void Set<T>(ref T field, T value)
    {
        if (!EqualityComparer<T>.Default.Equals(field, value))
        {
            field = value;
            Change();
        }
    }
}
