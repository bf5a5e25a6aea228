using static Vantry.Engine.Colors;

namespace Vantry.Engine;

/// <summary>The named colours and sizes of the look. Everything that is used in two places has its name here.</summary>
public static class Theme
{
    public static readonly SKColor Plum = Rgb(0x4A2440);
    public static readonly SKColor White = SKColors.White;

    // Paper and ink, for forms, bars and labels.
    public static readonly SKColor Ink = Rgb(0x6A4531);
    public static readonly SKColor InkSoft = Rgb(0x80604A);
    public static readonly SKColor InkPale = Rgb(0xCDB197);
    public static readonly SKColor Cream = Rgb(0xFFF9E1);
    public static readonly SKColor Paper = Rgb(0xFFF7E6);
    public static readonly SKColor PaperDeep = Rgb(0xFBE8C6);
    public static readonly SKColor PaperLine = Rgb(0xF0D3A2);
    public static readonly SKColor Frame = Rgb(0xE7A75B);
    public static readonly SKColor FrameDark = Rgb(0x9A5F36);

    // What a button or mark means: do it, claim or pay, look or cancel, leave or delete, not now.
    public static readonly SKColor Go = Rgb(0x8CCB4A);
    public static readonly SKColor Buy = Rgb(0xFFBE3D);
    public static readonly SKColor Calm = Rgb(0x6CC3E6);
    public static readonly SKColor Stop = Rgb(0xFF7F6C);
    public static readonly SKColor Off = Rgb(0xC9BEB2);
    public static readonly SKColor Title = Rgb(0x3FB8A4);
    public static readonly SKColor Alarm = Rgb(0xF4473C);

    // Colours of the map.
    public static readonly SKColor GrassA = Rgb(0xB4DE6C);
    public static readonly SKColor GrassB = Rgb(0xA3D35D);
    public static readonly SKColor MapMargin = Rgb(0x8BC552);
    public static readonly SKColor Green = Rgb(0x6DB644);
    public static readonly SKColor Pine = Rgb(0x4FA873);
    public static readonly SKColor Soil = Rgb(0xC08552);
    public static readonly SKColor SoilDeep = Rgb(0x7C4C34);
    public static readonly SKColor Sea = Rgb(0x4FC3D0);
    public static readonly SKColor SeaDeep = Rgb(0x2C9CC4);
    public static readonly SKColor Foam = Rgb(0xE9FFFA);
    public static readonly SKColor Wood = Rgb(0xC98E55);
    public static readonly SKColor Stone = Rgb(0xE3D9C8);
    public static readonly SKColor Wall = Rgb(0xFFF0D2);
    public static readonly SKColor Gold = Rgb(0xFFCB45);
    public static readonly SKColor Lamp = Rgb(0xFFD98A);
    public static readonly SKColor Glow = Rgb(0xAFFFBC);
    public static readonly SKColor Mist = Rgb(0xCFCBF3);
    public static readonly SKColor Veil = Rgb(0x3A2140);
    public static readonly SKColor Dusk = Rgb(0x5A69BC);

    /// <summary>By quality: C, B, A, S, SS.</summary>
    public static readonly SKColor[] Quality = [Rgb(0xA9C4A0), Rgb(0x6DB9EC), Rgb(0xB48BEE), Rgb(0xFFB432), Rgb(0xFF6F91)];

    // Font sizes in design pixels.
    public const float BannerSize = 36;
    public const float HeadingSize = 30;
    public const float BodySize = 26;
    public const float NoteSize = 22;
    public const float TinySize = 20;
}
