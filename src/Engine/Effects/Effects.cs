using System.Numerics;

namespace Vantry.Engine;

/// <summary>Particle effects by name, on the map and in forms. One that ends takes its node away and tells whoever waits.</summary>
public static class Effects
{
    private static readonly Dictionary<string, EffectData> s_All = [];

    public static IEnumerable<string> Names => s_All.Keys;

    public static void Register(params ReadOnlySpan<EffectData> effects)
    {
        foreach (var effect in effects)
        {
            s_All[effect.Name] = effect;
        }
    }

    public static EffectData? Find(string name) => s_All.GetValueOrDefault(name);

    /// <summary>Plays at a point of the parent's space.</summary>
    public static EffectNode? Play(string name, Node parent, Vector3 place = default, Action? over = null)
    {
        if (Find(name) is not { } data)
        {
            Log.Warning($"There is no effect '{name}'.");
            return null;
        }
        return parent.Add(new EffectNode(data) { LocalPosition = place, Over = over, Layer = SortingLayers.Effect });
    }

    /// <summary>Plays in a form, at a point from the parent's middle.</summary>
    public static EffectView? PlayInForm(string name, UINode parent, Vector2 place = default, Action? over = null)
    {
        if (Find(name) is not { } data)
        {
            Log.Warning($"There is no effect '{name}'.");
            return null;
        }
        return parent.Add(new EffectView(data) { IsFree = true, AnchoredPosition = place, Over = over });
    }
}

/// <summary>Particles on the map.</summary>
public sealed class EffectNode(EffectData data) : Drawable(data.Name)
{
    private Owned? m_Update;

    public Particles Particles { get; } = new(data);
    public Action? Over { get; set; }

    public override SKRect LocalBounds
    {
        get
        {
            float reach = MathF.Max(data.Width, data.Height) / 2 + data.Speed * data.Life * 1.5f + 40;
            return WorldRenderer.ToUnits(new SKRect(-reach, -reach, reach, reach + data.Gravity * data.Life * data.Life));
        }
    }

    internal override void Emit(QuadBatch batch) =>
        Particles.Each((batch, WorldRenderer.PixelsToUnits() * World), static (target, sprite, matrix, color) => target.batch.Add(sprite, matrix * target.Item2, color));

    protected override void OnEnable()
    {
        base.OnEnable();
        m_Update = Scope.EachFrame(Update);
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        m_Update?.End();
    }

    private void Update()
    {
        Particles.Update(Clock.Delta);
        Change();
        if (Particles.IsOver)
        {
            Destroy();
            Over?.Invoke();
        }
    }
}

/// <summary>Particles in a form.</summary>
public sealed class EffectView(EffectData data) : UINode(data.Name)
{
    [ThreadStatic] private static SKPaint? t_Paint;

    private Owned? m_Update;

    public Particles Particles { get; } = new(data);
    public Action? Over { get; set; }

    protected override void OnEnable() => m_Update = Scope.EachFrame(Update);
    protected override void OnDisable() => m_Update?.End();

    protected override void OnDraw(SKCanvas canvas, float alpha) => Particles.Each((canvas, alpha), static (target, sprite, matrix, color) =>
    {
        t_Paint ??= new SKPaint();
        t_Paint.Color = SKColors.White.Fade(target.alpha * color.Alpha / 255f);
        t_Paint.ColorFilter = color.WithAlpha(255) == SKColors.White ? null : TintOf(color.WithAlpha(255));
        target.canvas.Save();
        target.canvas.Concat(new SKMatrix(matrix.M11, matrix.M21, matrix.M31, matrix.M12, matrix.M22, matrix.M32, 0, 0, 1));
        sprite.Draw(target.canvas, 0, 0, 1, t_Paint);
        target.canvas.Restore();
    });

    private static readonly Dictionary<SKColor, SKColorFilter> s_Tints = [];

    private static SKColorFilter TintOf(SKColor color)
    {
        if (!s_Tints.TryGetValue(color, out var tint))
        {
            s_Tints.Add(color, tint = SKColorFilter.CreateBlendMode(color, SKBlendMode.Modulate));
        }
        return tint;
    }

    private void Update()
    {
        Particles.Update(Clock.Delta);
        if (Particles.IsOver)
        {
            Destroy();
            Over?.Invoke();
        }
    }
}
