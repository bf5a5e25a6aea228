namespace Vantry.Game;

/// <summary>The scenes of the weeks, above a sheet.</summary>
public static class EventScenes
{
    // On which each ends; it goes on beside the sheet.
    private static readonly SKColor[] s_Grounds =
    [
        Colors.Rgb(0x4B7F78), Colors.Rgb(0x9C7478), Colors.Rgb(0x3BA9CC), Colors.Rgb(0x8F5F48), Colors.Rgb(0x5E4A80), Colors.Rgb(0x3BA9CC), Colors.Rgb(0x8CC06A), Colors.Rgb(0xB98C6A)
    ];

    /// <param name="name">As the server names it, with the number of its week at the end.</param>
    public static Backdrop Above(string name, float sheet) => Backdrops.Above(name, sheet, s_Grounds[Math.Clamp(name.Length > 0 ? name[^1] - '1' : 0, 0, s_Grounds.Length - 1)]);
}
