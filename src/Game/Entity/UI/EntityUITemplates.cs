namespace Vantry.Game;

/// <summary>How the widgets over the map are built, by the names under which they are shown.</summary>
internal static class EntityUITemplates
{
    /// <summary>Units of a widget for each design pixel of the interface: with it texts and buttons read as they do in forms.</summary>
    public const float Pixel = 2.2f;

    private static readonly Dictionary<string, Func<UINode>> s_All = new()
    {
        ["UIInteractive"] = UIInteractiveEntity.Build,
        ["ChargeUIInteractive"] = UIChargeInteractiveEntity.Build,
        ["UIItemInteractionWheel"] = UIItemInteractionWheelEntity.Build
    };

    public static WorldCanvas? Create(string name) => s_All.TryGetValue(name, out var build) ? new WorldCanvas(build()) : null;

    /// <summary>The whole of a widget, about the point at which it floats.</summary>
    public static UINode Widget(params ReadOnlySpan<UINode> parts) => Ui.Box(300, 300, parts);

    /// <summary>A part that is laid out in design pixels.</summary>
    public static UINode Part(string name, params ReadOnlySpan<UINode> children)
    {
        var part = Ui.Box(0, 0, children).Named(name);
        part.LocalScale = new Vector3(Pixel, Pixel, 1);
        return part;
    }

    /// <summary>A dark plate as wide as what stands on it.</summary>
    public static LinearBox Plate(params ReadOnlySpan<UINode> content)
    {
        var plate = Ui.Row(new Surface("Purse", Surfaces.Purse).Over());
        (plate.Padding, plate.Gap) = (new Padding(18, 6), 6);
        return plate.With(content);
    }

    /// <summary>A sheet of paper with a tip that points down at what it belongs to; lit, when something waits there.</summary>
    public static Surface Bubble(bool isLit = false) => new("Bubble", PaintBubble, 14) { Variant = isLit ? 1 : 0 };

    private static void PaintBubble(SKCanvas canvas, SKRect rect, Baked.Key key)
    {
        var color = key.Variant == 1 ? Theme.Buy : Theme.Frame;
        using var sheet = Pen.Box(rect.Left, rect.Top, rect.Width, rect.Height - 8, 20);
        using var tip = Pen.Soft(4, rect.MidX - 16, rect.Bottom - 14, rect.MidX + 16, rect.Bottom - 14, rect.MidX, rect.Bottom + 6);
        foreach (var (width, shade) in (ReadOnlySpan<(float, SKColor)>)[(10, Theme.FrameDark), (6, color)])
        {
            canvas.DrawPath(sheet, Pen.Line(shade, width));
            canvas.DrawPath(tip, Pen.Line(shade, width));
        }
        canvas.DrawPath(tip, Pen.Fill(Theme.PaperDeep));
        canvas.DrawPath(sheet, Pen.Down(rect, Theme.Paper, key.Variant == 1 ? Theme.Lamp.Light(0.5f) : Theme.PaperDeep));
    }
}
