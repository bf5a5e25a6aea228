namespace Vantry.Game;

/// <summary>
/// The landscape behind the travellers: endless strips that scroll past, the nearer the faster. The travellers and their encounters stand
/// on the road, and only the nearest strip is drawn in front of them.
/// </summary>
public sealed class TravelParallaxBackground : UINode
{
    /// <summary>The height of the painted strips, and the position of the road on them.</summary>
    public const float PaintedHeight = 620;
    public const float RoadY = 540;

    private const float c_RoadSpeed = 90;

    private static readonly (string Name, float Speed)[] s_Layers =
    [
        ("wall", 6),
        ("light", 0),
        ("far", 18),
        ("middle", 42),
        ("road", c_RoadSpeed),
        ("front", 150),
    ];

    private readonly BackgroundLayer[] layers = [.. s_Layers.Select(static layer => new BackgroundLayer(layer.Speed))];
    private float globalSpeedMultiplier = 1;

    public TravelParallaxBackground()
        : base("ParallaxBackground")
    {
        foreach (var layer in layers[..^1])
        {
            Add(layer.Stretched());
        }

        // Positions on the road are measured from the upper left corner of the painted strips.
        Road = Add(new UINode("Road", Screen.DesignSize.X, PaintedHeight).AtAnchor(0.5f, 1));
        Party = Road.Add(new UINode("Party").Stretched());
        Party.Pivot = new Vector2(0.5f, 1 - RoadY / PaintedHeight);
        Add(layers[^1].Stretched());
    }

    /// <summary>The parent of things that stand at the road and stay behind.</summary>
    public UINode Road { get; }

    /// <summary>The parent of the travellers. It is scaled so that all of them fit side by side.</summary>
    public UINode Party { get; }

    // Paper covers the area behind the strips, and below them to the end of the screen.
    protected override SKRect OpaqueArea
    {
        get
        {
            var rect = Screen.WidenToWindow(Rect);
            return new SKRect(rect.Left, rect.Top, rect.Right, rect.Bottom + Screen.UISize.Y);
        }
    }

    private float Zoom => Height / PaintedHeight;

    /// <summary>The distance that the road has scrolled.</summary>
    public float Travelled { get; private set; }

    /// <summary>Changes to another country, such as "bath" or "drawer".</summary>
    public void SetCountry(string country)
    {
        for (int i = 0; i < layers.Length; i++)
        {
            layers[i].Sprite = Sprites.Get($"Journey/{country}/{s_Layers[i].Name}");
        }
    }

    protected override void OnDraw(SKCanvas canvas, float alpha) => canvas.DrawRect(OpaqueArea, Pen.Fill(Theme.Paper.Fade(alpha)));

    public void Accelerate(float multiplier) => globalSpeedMultiplier = multiplier;

    public void StopMovement() => globalSpeedMultiplier = 0;

    public void ResetSpeed() => globalSpeedMultiplier = 1;

    /// <summary>The distance that the road scrolls in the given time at this speed.</summary>
    public static float DistanceOf(float seconds, float multiplier) => c_RoadSpeed * seconds * multiplier;

    /// <summary>Converts a position on the screen into one on the road.</summary>
    public float ScreenToRoad(float x) => (x - Screen.DesignSize.X / 2) / MathF.Max(1, Zoom) + Screen.DesignSize.X / 2;

    public void Advance(float seconds)
    {
        Road.LocalScale = new Vector3(Zoom, Zoom, 1);
        Party.LocalScale = new Vector3(1 / MathF.Max(1, Zoom));
        Travelled += DistanceOf(seconds, globalSpeedMultiplier);
        foreach (var layer in layers)
        {
            layer.Place += layer.Speed * globalSpeedMultiplier * seconds;
        }
    }

    private sealed class BackgroundLayer(float speed) : UINode("Layer")
    {
        public float Speed => speed;
        public float Place { get; set; }
        public Sprite? Sprite { get; set; }

        protected override void OnDraw(SKCanvas canvas, float alpha)
        {
            if (Sprite == null)
            {
                return;
            }

            var rect = Screen.WidenToWindow(Rect);
            float zoom = Rect.Height / PaintedHeight;
            float width = Sprite.Bounds.Width * zoom;
            // The middle of the screen looks the same in windows of any width.
            Backdrops.DrawStrip(canvas, Sprite, rect, Rect.Left - Place * zoom % width, zoom, speed == 0);
        }
    }
}
