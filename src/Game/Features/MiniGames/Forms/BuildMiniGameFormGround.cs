/*
 * Paints the scenery of the tower game: a sky with clouds, a rope, and a ground node with meadow,
 * plants and a stone base. Sky and Rope are static painters that fill the rectangle they are
 * given, while OnDraw works around the node's own origin. Sky and meadow both reach further in a
 * wide window, so their contents are placed from the middle outwards.
 */
namespace Vantry.Game;

/// <summary>The meadow below the tower, and what the camera passes on its way up.</summary>
public sealed class BuildMiniGameFormGround : UINode
{
    /// <summary>The position of the first crate, measured from the middle of the screen.</summary>
    public const float Base = -430;

    /// <summary>
    /// The stone reaches from -130 to 130, so a crate 140 wide in its middle leaves 60 free on each
    /// side.
    /// </summary>
    public const float BaseWidth = 260;

    private const float c_CloudGroupWidth = 860;

    /// <summary>
    /// Y counts upwards here and OnDraw negates it. Later entries are drawn over earlier ones.
    /// </summary>
    private static readonly (string Picture, float X, float Y, float Size)[] s_Plants =
    [
        ("Thing/PinkTree", -290, -70, 2.4f),
        ("Thing/AppleTree", 300, -60, 2.3f),
        ("Thing/Flowers", -180, -130, 1.8f),
        ("Thing/Flowers", 210, -150, 1.8f),
        ("Thing/Bush", -530, -110, 2.2f),
        ("Thing/FirTree", -720, -50, 2.7f),
        ("Thing/Flowers", -850, -170, 2),
        ("Thing/AppleTree", -1010, -70, 2.5f),
        ("Thing/Bush", 520, -130, 2),
        ("Thing/PinkTree", 700, -65, 2.6f),
        ("Thing/Flowers", 880, -180, 2),
        ("Thing/FirTree", 1030, -50, 2.8f),
    ];

    public BuildMiniGameFormGround()
        : base("Ground", 10, 10) { }

    /// <summary>The sky behind the tower. It is darker at the top.</summary>
    public static Backdrop Sky() =>
        new(
            "TowerSky",
            Colors.Rgb(0x9EDDE8),
            static (canvas, rect) =>
            {
                canvas.DrawRect(rect, Pen.VerticalGradient(rect, Colors.Rgb(0x7CC6EC), Colors.Rgb(0xC9F0F2), Colors.Rgb(0xEFFBE6)));
                // Extra cloud groups on each side. A window 1000 wider than the design gives 500 /
                // 860, rounded up to 1, so i runs from -7 to 13 and three groups are drawn.
                int beside = (int)MathF.Ceiling((rect.Width - Screen.DesignSize.X) / 2 / c_CloudGroupWidth);
                for (int i = -7 * beside; i < 7 * (beside + 1); i++)
                {
                    // The clouds in the middle, and others at the sides of a wide window.
                    int group = (int)MathF.Floor(i / 7f);
                    // Rounding down keeps this in 0 to 6 for a negative i too: -1 gives group -1
                    // and cloud 6.
                    int cloud = i - group * 7;
                    float x = rect.MidX + group * c_CloudGroupWidth - 330 + cloud * 283 % 700;
                    float y = rect.Top + 190 + cloud * 141 - group * group * 70;
                    canvas.DrawPath(
                        Pen.OvalUnion(x - 46, y, 44, 24, x, y - 16, 50, 38, x + 50, y, 42, 24),
                        Pen.Fill(SKColors.White.Fade(0.55f))
                    );
                }
            }
        );

    public static void Rope(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        // The wide dark line must come first, so that 2.5 of it stays visible on both sides of the
        // light one.
        canvas.DrawLine(rect.MidX, rect.Top, rect.MidX, rect.Bottom, Pen.Line(Theme.FrameDark, 9));
        canvas.DrawLine(rect.MidX, rect.Top, rect.MidX, rect.Bottom, Pen.Line(Theme.Frame.Lighten(0.3f), 4));
    }

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        // In wide windows more of the meadow is visible.
        var meadow = Screen.WidenToWindow(new SKRect(-Screen.DesignSize.X / 2, 40, Screen.DesignSize.X / 2, 900));
        canvas.DrawRect(meadow, Pen.Fill(Theme.GrassB.Fade(alpha)));
        canvas.DrawRect(meadow.Left, meadow.Top, meadow.Width, 10, Pen.Fill(Theme.GrassA.Fade(alpha)));
        foreach (var (picture, x, y, size) in s_Plants)
        {
            Sprites.Get(picture).Draw(canvas, x, -y, size, Pen.Faded(alpha));
        }

        PaintCache.Draw(
            canvas,
            SKRect.Create(-BaseWidth / 2, 0, BaseWidth, 86),
            new PaintCache.Key("TowerBase", BaseWidth, 86),
            4,
            static (c, r, _) => c.DrawShaded(Pen.Box(r.Left, r.Top, r.Width, r.Height, 10), Theme.Stone, 3, 4),
            alpha
        );
    }
}
