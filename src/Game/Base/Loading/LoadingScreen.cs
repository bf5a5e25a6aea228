namespace Vantry.Game;

/// <summary>The picture and the progress bar that the first screen and the loading form share.</summary>
internal sealed class LoadingScreen : UINode
{
    private const float c_BarWidth = 560;

    private static readonly (string Thing, float X, float Y, float Size)[] s_Village =
    [
        ("FirTree", -190, -26, 1.2f),
        ("PinkTree", 170, -30, 1.3f),
        ("AppleTree", -110, -34, 1.2f),
        ("Mill", 84, -14, 1.5f),
        ("Cottage", -30, 14, 1.7f),
        ("Bush", 200, 18, 1.2f),
        ("Flowers", -160, 30, 1.3f),
        ("Flowers", 110, 44, 1.2f),
        ("Rocks", -236, 20, 1),
        ("BirdHouse", 148, 22, 1.1f),
        ("Boat", 270, 130, 1.5f),
    ];

    private static readonly (string Thing, float X, float Y, float Size)[] s_Lighthouse =
    [
        ("FirTree", -150, -28, 1.5f),
        ("FirTree", 130, -30, 1.3f),
        ("Lighthouse", 20, 4, 2),
        ("FirTree", -90, 8, 1.2f),
        ("Bush", 170, 20, 1.4f),
        ("Rocks", -210, 24, 1.2f),
    ];

    private static readonly (string Thing, float X, float Y, float Size)[] s_Mill =
    [
        ("Mill", -70, 0, 2),
        ("PinkTree", 110, 4, 1.9f),
        ("Bush", -190, 18, 1.4f),
        ("Flowers", 10, 42, 1.5f),
        ("Boat", 270, 130, 1.5f),
    ];

    private readonly Bar m_Progress;
    private readonly Text m_Description;
    private readonly Text m_Tip;
    private readonly Text m_Version;
    private readonly Image m_SignPart;

    public LoadingScreen()
        : base("LoadingScreen")
    {
        IsPressTarget = true;
        Stretch();
        var logo = new TextStyle(110, SKColors.White) { Outline = Theme.Title.Darken(0.45f), Align = 0.5f };
        Add(
            new Text("Vantry") { Style = logo }
                .Named("Logo")
                .AtAnchor(0.5f, 0.5f, 0, 430)
                .Sized(640, 150)
        );
        var tip = Ui.StyleOf(Role.Body) with { Align = 0.5f, Wraps = true, Color = SKColors.White, Outline = Theme.SeaDeep.Darken(0.45f) };
        m_Tip = Add(
            new Text { Style = tip }
                .Named("Tip")
                .AtAnchor(0.5f, 0, 0, 300)
                .Sized(620, 80)
        );
        ProgressBlock = Add(Ui.Box().Named("ProgressBlock").AtAnchor(0.5f, 0, 0, 130).Sized(640, 120));
        m_Progress = ProgressBlock.Add(new Bar(Theme.Go).Named("Progress").AtAnchor(0.5f, 0.5f, 0, 24).Sized(c_BarWidth, 30));
        m_SignPart = ProgressBlock.Add(new Image(Sprites.Find("Thing/Boat")).Named("SignPart").AtAnchor(0.5f, 0.5f).Sized(60, 70));
        m_Description = ProgressBlock.Add(Ui.Text("", Role.Label, 0.5f).Named("Description").AtAnchor(0.5f, 0.5f, 0, -30).Sized(640, 40));
        m_Version = Add(Ui.Text("", Role.Label, 1).Named("Version").AtAnchor(1, 0, -24, 24).Sized(300, 30));
        m_Version.FontSize = Theme.TinySize;
    }

    public string Tip
    {
        get => m_Tip.Value;
        set => m_Tip.Value = value;
    }

    public string Version
    {
        set => m_Version.Value = value;
    }

    /// <summary>The progress bar with its texts.</summary>
    public UINode ProgressBlock { get; }

    public void SetProgress(float progress, string description)
    {
        m_Progress.FillAmount = progress;
        // A boat shows the progress.
        m_SignPart.AnchoredPosition = new Vector2((Math.Clamp(progress, 0, 1) - 0.5f) * (c_BarWidth - 40), 62);
        m_Description.Value = description;
    }

    protected override bool HitTest(Vector2 local) => true;

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        var rect = Screen.WidenToWindow(Rect);
        PaintCache.Draw(canvas, rect, new PaintCache.Key("LoadingScreen", rect.Width, rect.Height), 0, Paint, alpha);
    }

    private static void Paint(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        float horizon = rect.MidY + 40;
        canvas.DrawRect(
            rect,
            Pen.VerticalGradient(new SKRect(0, rect.Top, 0, horizon), Theme.Calm, Theme.Calm.Lighten(0.45f), Theme.Cream)
        );
        var sun = Pen.RadialGradient(rect.MidX, horizon - 160, 260, Theme.Lamp.Fade(0.9f), Theme.Lamp.Fade(0));
        canvas.DrawCircle(rect.MidX, horizon - 160, 260, sun);
        var sea = Pen.VerticalGradient(new SKRect(0, horizon, 0, rect.Bottom), Theme.Sea.Lighten(0.35f), Theme.Sea, Theme.SeaDeep);
        canvas.DrawRect(rect.Left, horizon, rect.Width, rect.Bottom - horizon, sea);
        var random = new Random(3);
        for (int i = 0; i < rect.Width / 11; i++)
        {
            float x = rect.Left + random.Next((int)rect.Width);
            float y = horizon + 20 + random.Next((int)(rect.Bottom - horizon));
            float length = random.Next(14, 40);
            canvas.DrawLine(x, y, x + length, y, Pen.Line(Theme.Foam.Fade(0.4f), 2.5f));
        }

        foreach (var (x, y, size) in (ReadOnlySpan<(float, float, float)>)[(-250, -330, 1.15f), (230, -250, 0.9f), (-60, -470, 0.7f)])
        {
            Sprites.Find("Cloud/cloud")?.Draw(canvas, rect.MidX + x, horizon + y, size);
        }

        // A wide window shows more clouds and islands at the sides.
        for (float x = 560; x < rect.Width / 2 + 100; x += 330)
        {
            Sprites.Find("Cloud/cloud")?.Draw(canvas, rect.MidX + x, horizon - 300 - x * 7 % 230, 0.75f + x % 0.4f);
            Sprites.Find("Cloud/cloud")?.Draw(canvas, rect.MidX - x, horizon - 260 - x * 11 % 250, 0.9f);
        }

        PaintIsland(canvas, new Vector2(rect.MidX - 790, horizon + 18), 0.42f, s_Lighthouse);
        PaintIsland(canvas, new Vector2(rect.MidX + 860, horizon + 30), 0.5f, s_Mill);
        PaintIsland(canvas, new Vector2(rect.MidX, horizon + 40), 1, s_Village);
    }

    private static void PaintIsland(SKCanvas canvas, Vector2 at, float scale, (string Thing, float X, float Y, float Size)[] things)
    {
        canvas.Save();
        canvas.Translate(at.X, at.Y);
        canvas.Scale(scale);
        canvas.DrawPath(Pen.Oval(0, 62, 330, 70), Pen.Fill(Theme.Foam.Fade(0.75f)));
        canvas.DrawShaded(Pen.Oval(0, 40, 300, 76), Theme.Soil, 4, 6);
        canvas.DrawShaded(Pen.Oval(0, 12, 306, 72), Theme.Green, 4, 6);
        canvas.DrawPath(Pen.Oval(0, 6, 280, 56), Pen.Fill(Theme.GrassB));
        foreach (var (thing, x, y, size) in things)
        {
            Sprites.Find("Thing/" + thing)?.Draw(canvas, x, y, size);
        }

        canvas.Restore();
    }
}
