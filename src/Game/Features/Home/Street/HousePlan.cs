using System.Text;

namespace Vantry.Game;

/// <summary>Where the parts of a building's picture are, in units from the centre of its tiles.</summary>
/// <param name="Size">The length of each side in tiles.</param>
/// <param name="Top">The place of the star that marks the ninth level.</param>
/// <param name="Elf">The place of the elf that works there.</param>
/// <param name="Lights">The places and radii of windows and fires.</param>
/// <param name="Moves">The pictures that move, with their places and kinds of movement.</param>
/// <param name="Touch">The part of the picture's height, from below, that can be tapped.</param>
internal sealed record HousePlan(
    int Size,
    Vector2 Top,
    Vector2 Elf,
    (Vector2 Place, float Radius)[] Lights,
    (string Picture, Vector2 Place, string Motion)[] Moves,
    Vector2 Touch
)
{
    private const float c_PixelsPerUnit = 20;
    private static readonly Vector2 s_DefaultTouch = new(0.62f, 0.7f);

    private static readonly Lazy<Dictionary<string, HousePlan>> s_All = new(ReadAll);

    /// <summary>The plan of a building; null for anything else.</summary>
    public static HousePlan? Of(string house) => s_All.Value.GetValueOrDefault(house);

    private static Dictionary<string, HousePlan> ReadAll() =>
        Encoding
            .UTF8.GetString(GameEntry.Resource.Read("Pictures/houses.tsv")!)
            .Split(['\r', '\n'], StringSplitOptions.RemoveEmptyEntries)
            .Where(static line => char.IsDigit(line[0]))
            .Select(static line => line.Split('\t'))
            .ToDictionary(static columns => columns[0], Parse);

    private static HousePlan Parse(string[] columns) =>
        new(
            Size: int.Parse(columns[1], CultureInfo.InvariantCulture),
            Top: PlaceOf(columns[2]),
            Elf: PlaceOf(columns[3]),
            Lights: [.. Parts(columns[4]).Select(static light => (PlaceOf(light), Number(light.Split(',')[2])))],
            Moves: [.. Parts(columns[5]).Select(ParseMove)],
            Touch: columns.ElementAtOrDefault(6)?.Split(',') is [var width, var height]
                ? new Vector2(Number(width), Number(height))
                : s_DefaultTouch
        );

    // The text is like "picture@x,y:motion", where the motion may be missing.
    private static (string Picture, Vector2 Place, string Motion) ParseMove(string text)
    {
        string[] parts = text.Split('@', ':');
        return (parts[0], PlaceOf(parts[1]), parts.ElementAtOrDefault(2) ?? "");
    }

    private static string[] Parts(string column) => column.Split(' ', StringSplitOptions.RemoveEmptyEntries);

    // The texts are in pixels, with y pointing down.
    private static Vector2 PlaceOf(string pixels) =>
        pixels.Split(',') is [var x, var y, ..] ? new Vector2(Number(x), -Number(y)) / c_PixelsPerUnit : default;

    private static float Number(string text) => float.Parse(text, CultureInfo.InvariantCulture);
}
