namespace Vantry.Game;

/// <summary>What the server tells of a season in words.</summary>
internal static class SeasonLook
{
    // On which each picture ends, in a window wider than it.
    private static readonly Dictionary<string, SKColor> s_Grounds = new() { ["1"] = Theme.Green.Light(0.1f), ["2"] = Colors.Rgb(0x524F92) };

    /// <summary>The place in which it plays.</summary>
    public static Backdrop Create(string? season) =>
        Backdrops.Picture("Pass/Place/" + season, s_Grounds.GetValueOrDefault(season ?? "")).Over(0, 520, 0, -390);

    public static int IdOf(string text) => int.TryParse(text, CultureInfo.InvariantCulture, out int id) ? id : 0;
}
