namespace Vantry.Game;

/// <summary>The background pictures of the weekly activities.</summary>
public static class EventScenes
{
    // The colour at the lower edge of each picture, which continues beside the sheet.
    private static readonly SKColor[] s_Grounds =
    [
        Colors.Rgb(0x4B7F78), Colors.Rgb(0x9C7478), Colors.Rgb(0x3BA9CC), Colors.Rgb(0x8F5F48), Colors.Rgb(0x5E4A80), Colors.Rgb(0x3BA9CC), Colors.Rgb(0x8CC06A), Colors.Rgb(0xB98C6A)
    ];

    /// <param name="name">The name that the server sends. It ends with the number of the week.</param>
    public static Backdrop Above(string name, float sheet) => Backdrops.Above(name, sheet, GroundOf(name));

    /// <summary>The same picture in a node that already ends at the sheet.</summary>
    public static Backdrop Filling(string name) => Backdrops.Picture(name, GroundOf(name)).Over();

    private static SKColor GroundOf(string name) => s_Grounds[Math.Clamp(name.Length > 0 ? name[^1] - '1' : 0, 0, s_Grounds.Length - 1)];
}
