using System.Numerics;

namespace Vantry.Engine;

/// <summary>A picture of the map in a form, at any size. The spot on which it stands is at the node's pivot.</summary>
public class SpriteView(Sprite? sprite, float zoom = 1) : UINode("Standee")
{
    public Sprite? Sprite { get; set; } = sprite;
    public float Zoom { get; set; } = zoom;
    public bool FlipX { get; set; }

    /// <summary>Gives the picture's rotation in degrees for a time in seconds, for example for sails that turn and hammocks that swing.</summary>
    public Func<float, float>? RotationAt { get; init; }

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        if (FlipX)
        {
            canvas.Scale(-1, 1);
        }

        if (RotationAt != null)
        {
            canvas.RotateDegrees(RotationAt((float)Clock.Now));
        }

        Sprite?.Draw(canvas, 0, 0, Zoom, Pen.Faded(alpha));
    }
}

/// <summary>Puffs that rise from a chimney or a pot.</summary>
public sealed class Smoke(float zoom) : UINode("Smoke")
{
    private const int c_Puffs = 4;

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        var puff = Sprites.Get("Particle/puff");
        for (int i = 0; i < c_Puffs; i++)
        {
            float age = (float)((Clock.Now * 0.28 + (double)i / c_Puffs) % 1);
            float clear = 0.75f * (1 - age) * MathF.Min(1, age * 6);
            puff.Draw(canvas, MathF.Sin(age * 5) * 7 * zoom, -age * 80 * zoom, (0.28f + age * 0.5f) * zoom, Pen.Faded(alpha * clear));
        }
    }
}

/// <summary>Rays that turn slowly behind what the player has won or chosen.</summary>
public sealed class Rays(SKColor color, float size = 0) : UINode("Rays", size, size)
{
    private const int c_Count = 14;

    // Half of the picture's width where it fades out, and its length up to there.
    private const float c_RayHalfWidth = 16;
    private const float c_RayLength = 100;

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        var rect = Rect;
        PaintCache.Draw(canvas, rect, new PaintCache.Key("Rays", rect.Width, rect.Height, color), 0, PageSurfaces.Rays, alpha);
        var ray = Sprites.Get("Particle/ray");
        float radius = MathF.Min(rect.Width, rect.Height) / 2;
        float angle = (float)(Clock.Now * 9 % 360) * MathF.PI / 180;
        var batch = QuadBatch.Shared;
        var toShared = batch.Begin(canvas, rect);
        for (int i = 0; i < c_Count; i++)
        {
            float half = i % 2 == 0 ? 0.12f : 0.07f;
            var place =
                Matrix3x2.CreateScale(half * radius / c_RayHalfWidth, radius / c_RayLength)
                * Matrix3x2.CreateRotation(angle + i * MathF.Tau / c_Count);
            batch.Add(ray, place * Matrix3x2.CreateTranslation(rect.MidX, rect.MidY) * toShared, color.Fade(alpha));
        }

        batch.Finish(canvas);
    }
}
