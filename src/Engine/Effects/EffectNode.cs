using System.Numerics;

namespace Vantry.Engine;

/// <summary>Particles on the map. Below the camera's node they keep their size on the screen, as weather does.</summary>
public sealed class EffectNode(string name, Particles particles) : Drawable(name)
{
    private Owned? m_Update;
    private Vector2? m_Seen;

    public Particles Particles => particles;
    public Action? Ended { get; set; }

    private float Zoom => Parent is Camera camera ? camera.View.Height / (Screen.DesignSize.Y * WorldRenderer.UnitsPerPixel) : 1;

    public override SKRect LocalBounds
    {
        get
        {
            float reach = particles.Reach * Zoom;
            return WorldRenderer.ToUnits(new SKRect(-reach, -reach, reach, reach));
        }
    }

    internal override void AddToBatch(QuadBatch batch) =>
        particles.AddToBatch(batch, Matrix3x2.CreateScale(Zoom) * WorldRenderer.PixelsToUnits() * WorldTransform);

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
        particles.Update(Clock.Delta);
        FollowView();
        MarkChanged();
        if (particles.IsOver)
        {
            Destroy();
            Ended?.Invoke();
        }
    }

    // When the camera moves, weather stays in place on the map.
    private void FollowView()
    {
        if (Parent is Camera camera)
        {
            var at = new Vector2(camera.Position.X, camera.Position.Y);
            if (m_Seen is { } seen && seen != at)
            {
                particles.Shift(new Vector2(seen.X - at.X, at.Y - seen.Y) / (WorldRenderer.UnitsPerPixel * Zoom));
            }

            m_Seen = at;
        }
    }
}

/// <summary>Particles in a form.</summary>
public sealed class EffectView(string name, Particles particles) : UINode(name)
{
    private const float c_DesignHeightRatio = 1.7786666f;
    private const float c_TallWindowScale = 0.85f;
    private Owned? m_Update;

    public Particles Particles => particles;
    public Action? Ended { get; set; }

    protected override void OnEnable() => m_Update = Scope.EachFrame(Update);

    protected override void OnDisable() => m_Update?.End();

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        // In a tall window forms are narrower than they were designed, so their effects are smaller.
        float size = Screen.Height > c_DesignHeightRatio * Screen.Width ? c_TallWindowScale : 1;
        float reach = size * particles.Reach;
        var batch = QuadBatch.Shared;
        var toShared = batch.Begin(canvas, new SKRect(-reach, -reach, reach, reach));
        particles.AddToBatch(batch, Matrix3x2.CreateScale(size) * toShared, alpha);
        batch.Finish(canvas);
    }

    private void Update()
    {
        if (GetInParent<UIForm>() is { IsWarmingUp: true })
        {
            // The form is still loading its pictures, and nobody sees it yet.
            return;
        }

        particles.Update(Clock.Delta);
        if (particles.IsOver)
        {
            Destroy();
            Ended?.Invoke();
        }
    }
}
