namespace Vantry.Game;

/// <summary>The place in which a season plays.</summary>
internal static class SeasonScene
{
    // On which each picture ends, in a window wider than it.
    private static readonly Dictionary<string, SKColor> s_Grounds = new() { ["1"] = Theme.Green.Light(0.1f), ["2"] = Colors.Rgb(0x524F92) };

    public static Backdrop Create(string? season) =>
        Backdrops.Picture("Pass/Place/" + season, s_Grounds.GetValueOrDefault(season ?? "")).Over(0, 520, 0, -390);
}
