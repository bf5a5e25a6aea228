namespace Vantry.Game;

/// <summary>Builds the widgets over the map by the names of their templates.</summary>
public static class EntityUITemplates
{
    /// <summary>The units of a widget for each design pixel. With it, texts and buttons have the same size as in forms.</summary>
    internal const float Pixel = 2.2f;

    // The tip of a bubble moves in steps, so that few pictures of it are needed, and keeps clear of the corners.
    private const float c_TipStep = 8;
    private const float c_TipRoom = 40;

    private static readonly Dictionary<string, Func<UINode>> s_All = new()
    {
        ["UIProgressMeter_Common"] = UIProgressMeterCommonEntity.Build,
        ["UIProgressMeter_Dead"] = UIProgressMeterDeadEntity.Build,
        ["UIProgressMeterAutoMachine"] = UIProgressMeterAutoMachineEntity.Build,
        ["UIProgressMeterEnabledEdit"] = UIProgressMeterEnabledEditEntity.Build,
        ["UIFogUnlockSign"] = UIFogUnlockSignEntity.Build,
        ["UITimer"] = UITimerEntity.Build,
        ["UIWeatherSummonTimer"] = UIWeatherSummonTimerEntity.Build,
        ["UIInteractive"] = UIInteractiveEntity.Build,
        ["ChargeUIInteractive"] = UIChargeInteractiveEntity.Build,
        ["UIItemInteractionWheel"] = UIItemInteractionWheelEntity.Build,
        ["UsePropUIInteractive"] = UIUsePropInteractiveEntity.Build,
        ["UIStarUpInteractive"] = UIStarUpInteractiveEntity.Build,
        ["UIElfInteract"] = UIElfInteractEntity.Build,
        ["UIElfEmoji"] = UIElfEmojiEntity.Build,
        ["UINumber_Merge"] = static () => UINumberEntity.Build("TaskAndAchieve/Match", Theme.Buy.Darken(0.1f)),
        ["UINumber_Selected"] = static () => UINumberEntity.Build("TaskAndAchieve/TapCreate", Theme.Go.Darken(0.15f)),
        ["UINumber_Gold"] = static () => UINumberEntity.Build(CurrencyType.Gold.Picture, Theme.Buy.Darken(0.1f)),
        ["UINumber_Wood"] = static () => UINumberEntity.Build(CurrencyType.Wood.Picture, Theme.Buy.Darken(0.1f)),
        ["UINumber_Feast"] = static () => UINumberEntity.Build("MainUI/Function/Feast", Theme.Stop),
        ["UIFoundationText"] = UIFoundationTextEntity.Build,
        ["UIBuildRedDot"] = UIBuildRedDotEntity.Build,
        ["UICurrencyFetch"] = UICurrencyFetchEntity.Build,
        ["UISubscribeCardFetch"] = UISubscribeCardFetchEntity.Build,
        ["UIEntityGuide"] = UIEntityGuideEntity.Build,
        ["UIDialogueBubblet"] = UIDialogueBubbletEntity.Build,
        ["UIVoiceOverPlot"] = UIVoiceOverPlotEntity.Build,
        ["UIProductBubbleTip"] = UIProductBubbleTipEntity.Build,
        ["UIReataurantBuildWorkElfBubbleTip"] = UIReataurantBuildWorkElfBubbleTipEntity.Build,
        ["UITrainBuildBubbleTip"] = UITrainBuildBubbleTipEntity.Build,
        ["UIDoubleBubble"] = UIDoubleBubbleEntity.Build,
    };

    /// <summary>Adds the widget of a feature.</summary>
    public static void Add(string name, Func<UINode> build) => s_All[name] = build;

    public static WorldCanvas? Create(string name) => s_All.TryGetValue(name, out var build) ? new WorldCanvas(build()) : null;

    /// <summary>The root of a widget. Its centre is the point at which it is shown.</summary>
    public static UINode Widget(params ReadOnlySpan<UINode> parts) => Ui.Box(300, 300, parts);

    /// <summary>The root of a widget whose parts are given in design pixels.</summary>
    public static UINode DesignWidget(params ReadOnlySpan<UINode> parts) => Enlarge(Ui.Box(140, 140, parts));

    /// <summary>The root of a widget that doesn't become larger when the camera moves away. It is larger from the start.</summary>
    internal static UINode SteadyWidget(params ReadOnlySpan<UINode> parts) => Enlarge(Ui.Box(140, 140, parts), 1.8f);

    /// <summary>A part whose children are given in design pixels.</summary>
    public static UINode Part(string name, params ReadOnlySpan<UINode> children) => Enlarge(Ui.Box(0, 0, children).Named(name));

    /// <summary>A dark background that is as wide as its content.</summary>
    public static LinearBox Plate(params ReadOnlySpan<UINode> content) => PlateOf(new Surface("Purse", Surfaces.Purse), content);

    /// <summary>A background in the given colour that is as wide as its content.</summary>
    public static LinearBox Plate(SKColor color, params ReadOnlySpan<UINode> content) =>
        PlateOf(new Surface("Pill", PaintPill) { Color = color }, content);

    private static LinearBox PlateOf(Surface surface, ReadOnlySpan<UINode> content)
    {
        var plate = Ui.Row(surface.Stretched());
        plate.Padding = new Padding(18, 6);
        plate.Gap = 6;
        return plate.With(content);
    }

    /// <summary>A speech bubble of paper with a tip at the bottom. A lit one shows that something is waiting.</summary>
    public static Surface Bubble(bool isLit = false) => new("Bubble", PaintBubble, 14) { Variant = isLit ? 1 : 0 };

    /// <summary>Lets a bubble that stands aside still point at its speaker.</summary>
    /// <param name="x">How far its tip is from its middle.</param>
    internal static void PointAside(Surface bubble, float x)
    {
        float maxOffset = MathF.Max(0, bubble.Rect.Width / 2 - c_TipRoom);
        bubble.Variant = bubble.Variant & 1 | (int)MathF.Round(Math.Clamp(x, -maxOffset, maxOffset) / c_TipStep) << 1;
    }

    private static UINode Enlarge(UINode node, float factor = 1)
    {
        node.LocalScale = new Vector3(Pixel * factor, Pixel * factor, 1);
        return node;
    }

    /// <summary>A round button with a picture.</summary>
    public static Button Round(string name, string icon, SKColor color, float x = 0, float y = 0) =>
        new Button(name)
            .Sized(84, 84)
            .AtAnchor(0.5f, 0.5f, x, y)
            .With(new Surface("Round", PaintRound) { Color = color }.Stretched(), Ui.Picture(icon, 54).AtAnchor(0.5f, 0.5f, 0, 2));

    private static void PaintRound(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        canvas.Translate(rect.MidX, rect.MidY);
        canvas.DrawShaded(Pen.Oval(0, 4, 39, 38), key.Color.Darken(0.25f), 2.5f, 0);
        canvas.DrawShaded(Pen.Oval(0, -1, 38, 37), key.Color, 0, 4);
        canvas.DrawCircle(0, -1, 31, Pen.Fill(Theme.Paper));
    }

    private static void PaintPill(SKCanvas canvas, SKRect rect, PaintCache.Key key) =>
        canvas.DrawShaded(Pen.Box(rect.Left, rect.Top, rect.Width, rect.Height, rect.Height / 2), key.Color, 2.4f, 2);

    private static void PaintBubble(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        bool isLit = (key.Variant & 1) == 1;
        var color = isLit ? Theme.Buy : Theme.Frame;
        float middle = rect.MidX + (key.Variant >> 1) * c_TipStep;
        using var sheet = Pen.Box(rect.Left, rect.Top, rect.Width, rect.Height - 8, 20);
        using var tip = Pen.RoundedPolygon(4, middle - 16, rect.Bottom - 14, middle + 16, rect.Bottom - 14, middle, rect.Bottom + 6);
        foreach (var (width, shade) in (ReadOnlySpan<(float, SKColor)>)[(10, Theme.FrameDark), (6, color)])
        {
            canvas.DrawPath(sheet, Pen.Line(shade, width));
            canvas.DrawPath(tip, Pen.Line(shade, width));
        }

        canvas.DrawPath(tip, Pen.Fill(Theme.PaperDeep));
        canvas.DrawPath(sheet, Pen.VerticalGradient(rect, Theme.Paper, isLit ? Theme.Lamp.Lighten(0.5f) : Theme.PaperDeep));
    }
}
