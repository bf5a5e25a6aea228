namespace Vantry.Game;

/// <summary>The background pictures of the weekly activities and rankings.</summary>
public static class EventScenes
{
    /// <summary>The stage on which the winners of rankings stand.</summary>
    public const string Stage = "Activity/RankList/Big/rvst_zzpm_bg_2";

    // The colour at the lower edge of each picture, and what continues it beside the sheet.
    private static readonly Ground[] s_Grounds =
    [
        new(Colors.Rgb(0x4B7F78), Foregrounds.Meadow),
        new(Colors.Rgb(0x9C7478), Foregrounds.Planks),
        new(Colors.Rgb(0x3BA9CC), Foregrounds.Water),
        new(Colors.Rgb(0x8F5F48), Foregrounds.Planks),
        new(Colors.Rgb(0x5E4A80), Foregrounds.Planks),
        new(Colors.Rgb(0x3BA9CC), Foregrounds.Water),
        new(Colors.Rgb(0x8CC06A), Foregrounds.Meadow),
        new(Colors.Rgb(0xB98C6A), Foregrounds.Planks),
    ];

    private static readonly Ground s_StageGround = new(Colors.Rgb(0x7E5670), Foregrounds.Planks);

    /// <param name="name">The name that the server sends. That of a week's picture ends with its number.</param>
    public static Backdrop Above(string name, float sheet) =>
        Backdrops.PictureAbove(name, sheet, GroundOf(name).Color, GroundOf(name).Foreground);

    /// <summary>The same picture in a node that already ends at the sheet.</summary>
    public static Backdrop Filling(string name) => Backdrops.Picture(name, GroundOf(name).Color, GroundOf(name).Foreground).Stretched();

    private static Ground GroundOf(string name) =>
        name == Stage ? s_StageGround : s_Grounds[Math.Clamp(name.Length > 0 ? name[^1] - '1' : 0, 0, s_Grounds.Length - 1)];

    private sealed record Ground(SKColor Color, Action<SKCanvas, SKRect, SKColor> Foreground);
}
