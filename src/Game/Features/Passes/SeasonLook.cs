namespace Vantry.Game;

/// <summary>The pictures and colours of a season, by the name that the server sends.</summary>
internal static class SeasonLook
{
    // The colour that continues each picture in wider windows.
    private static readonly Dictionary<string, SKColor> s_GroundColors = new()
    {
        ["1"] = Theme.Green.Lighten(0.1f),
        ["2"] = Colors.Rgb(0x524F92),
    };

    /// <summary>The backdrop of a season.</summary>
    public static Backdrop Create(string? season) =>
        Backdrops
            .Picture(
                "Pass/Place/" + season,
                s_GroundColors.GetValueOrDefault(season ?? ""),
                season == "1" ? Foregrounds.Meadow : Foregrounds.Planks
            )
            .Stretched(0, 520, 0, -390);

    public static int IdOf(string text) => int.TryParse(text, CultureInfo.InvariantCulture, out int id) ? id : 0;
}
