using System.Text;

namespace Vantry.Game;

/// <summary>What shines at night by itself: lamps and windows, dew, stars and gold.</summary>
/// <param name="Height">From its foot up, in units.</param>
/// <param name="Radius">How far its light goes.</param>
internal sealed record Glow(float Height, float Radius, SKColor Color)
{
    private const float c_Shimmer = 5.4f;

    private static readonly Lazy<(string Name, Glow Glow)[]> s_All = new(ReadAll);

    /// <summary>By the name of its picture; none for what stays dark.</summary>
    public static Glow? Of(string picture) => Array.Find(s_All.Value, each => picture.StartsWith(each.Name, StringComparison.Ordinal)).Glow;

    /// <summary>Whoever walks the island can be seen at night.</summary>
    public static Light Shimmer(float height) => new Glow(height, c_Shimmer, Theme.Lamp).ToLight();

    public Light ToLight() => new() { Offset = new Vector2(0, Height), Radius = Radius, Color = Color };

    private static (string, Glow)[] ReadAll() =>
    [
        .. from line in Encoding.UTF8.GetString(GameEntry.Resource.Read("Pictures/glows.tsv") ?? []).Split('\n')
           where line.Contains('/')
           let row = line.Split('\t')
           select (row[0], new Glow(Number(row[1]), Number(row[2]), Colors.Parse(row[3].Trim()) ?? Theme.Lamp))
    ];

    private static float Number(string text) => float.Parse(text, CultureInfo.InvariantCulture);
}
