using System.Text;

namespace Vantry.Game;

/// <summary>The light of an item at night, such as lamps, windows, dew, stars and gold.</summary>
/// <param name="Height">How high the light is above the ground, in units.</param>
/// <param name="Radius">How far the light reaches.</param>
internal sealed record Glow(float Height, float Radius, SKColor Color)
{
    private const float c_ShimmerRadius = 5.4f;

    private static readonly Lazy<(string Name, Glow Glow)[]> s_All = new(ReadAll);

    /// <summary>The light for a picture; null for pictures that stay dark.</summary>
    public static Glow? Of(string picture) => Array.Find(s_All.Value, each => picture.StartsWith(each.Name, StringComparison.Ordinal)).Glow;

    /// <summary>A faint light for elves and players, so that they are visible at night.</summary>
    public static Light Shimmer(float height) => new Glow(height, c_ShimmerRadius, Theme.Lamp).ToLight();

    public Light ToLight() =>
        new()
        {
            Offset = new Vector2(0, Height),
            Radius = Radius,
            Color = Color,
        };

    private static (string, Glow)[] ReadAll() =>
        [
            .. from line in Encoding.UTF8.GetString(GameEntry.Resource.Read("Pictures/glows.tsv") ?? []).Split('\n')
            where line.Contains('/')
            let row = line.Split('\t')
            select (row[0], new Glow(ParseNumber(row[1]), ParseNumber(row[2]), Colors.Parse(row[3].Trim()) ?? Theme.Lamp)),
        ];

    private static float ParseNumber(string text) => float.Parse(text, CultureInfo.InvariantCulture);
}
