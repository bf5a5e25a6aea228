using static Vantry.Engine.Colors;

namespace Vantry.Engine;

/// <summary>The named colours and sizes of the look. Everything that is used in two places has its name here.</summary>
public static class Theme
{
    public static readonly SKColor Plum = Rgb(0x4A2440), White = SKColors.White;

    // Paper and ink, for forms, bars and labels.
    public static readonly SKColor
        Ink = Rgb(0x6A4531), InkSoft = Rgb(0xA07F68), InkPale = Rgb(0xCDB197), Cream = Rgb(0xFFF9E1),
        Paper = Rgb(0xFFF7E6), PaperDeep = Rgb(0xFBE8C6), PaperLine = Rgb(0xF0D3A2), Frame = Rgb(0xE7A75B), FrameDark = Rgb(0x9A5F36);

    // What a button or mark means: do it, claim or pay, look or cancel, leave or delete, not now.
    public static readonly SKColor
        Go = Rgb(0x8CCB4A), Buy = Rgb(0xFFBE3D), Calm = Rgb(0x6CC3E6), Stop = Rgb(0xFF7F6C), Off = Rgb(0xC9BEB2),
        Title = Rgb(0x3FB8A4), Alarm = Rgb(0xF4473C);

    // Colours of the map.
    public static readonly SKColor
        GrassA = Rgb(0xB4DE6C), GrassB = Rgb(0xA3D35D), Margin = Rgb(0x8BC552), Green = Rgb(0x6DB644), Pine = Rgb(0x4FA873),
        Soil = Rgb(0xC08552), SoilDeep = Rgb(0x7C4C34), Sea = Rgb(0x4FC3D0), SeaDeep = Rgb(0x2C9CC4), Foam = Rgb(0xE9FFFA),
        Wood = Rgb(0xC98E55), Stone = Rgb(0xE3D9C8), Wall = Rgb(0xFFF0D2), Gold = Rgb(0xFFCB45), Lamp = Rgb(0xFFD98A),
        Glow = Rgb(0xAFFFBC), Mist = Rgb(0xCFCBF3), Veil = Rgb(0x3A2140), Dusk = Rgb(0x5A69BC);

    /// <summary>By quality: C, B, A, S, SS.</summary>
    public static readonly SKColor[] Quality = [Rgb(0xA9C4A0), Rgb(0x6DB9EC), Rgb(0xB48BEE), Rgb(0xFFB432), Rgb(0xFF6F91)];

    // Font sizes in design pixels.
    public const float Banner = 36, Heading = 30, Body = 26, Note = 22, Tiny = 18;
}
