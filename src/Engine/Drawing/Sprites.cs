namespace Vantry.Engine;

/// <summary>All pictures by name: those that the build baked, and those that are drawn once at run time.</summary>
public static class Sprites
{
    /// <summary>Pixels on a page for each design pixel.</summary>
    public const float Scale = 2;

    private static readonly SpriteSheet s_Drawn = new(SpritePage.Small);
    private static readonly Dictionary<string, Sprite> s_Loaded = [];
    private static readonly HashSet<string> s_Missing = [];

    /// <summary>Makes a baked picture known.</summary>
    public static void Add(Sprite sprite) => s_Loaded[sprite.Name] = sprite;

    public static IEnumerable<string> Names => s_Loaded.Keys;

    public static Sprite? Find(string name)
    {
        if (!s_Loaded.TryGetValue(name, out var sprite))
        {
            return s_Drawn.Find(name);
        }
        sprite.Page.Prepare();
        return sprite;
    }

    /// <summary>Begins to read the pages of all pictures whose names begin so: they are about to be seen together.</summary>
    public static void Prepare(params ReadOnlySpan<string> beginnings)
    {
        foreach (var (name, sprite) in s_Loaded)
        {
            foreach (string beginning in beginnings)
            {
                if (name.StartsWith(beginning, StringComparison.Ordinal))
                {
                    sprite.Page.Prepare();
                }
            }
        }
    }

    /// <summary>The picture of this name; a visible placeholder, and one log line, when there is none.</summary>
    public static Sprite Get(string name)
    {
        if (Find(name) is { } sprite)
        {
            return sprite;
        }
        if (s_Missing.Add(name))
        {
            Log.Warning($"There is no picture '{name}'.");
        }
        return Bake("missing", new SKRect(-30, -30, 30, 30), static canvas =>
        {
            canvas.DrawRoundRect(-28, -28, 56, 56, 12, 12, Pen.Fill(Theme.Alarm.Fade(0.35f)));
            canvas.DrawRoundRect(-28, -28, 56, 56, 12, 12, Pen.Line(Theme.Alarm, 3));
            canvas.DrawLine(-12, -12, 12, 12, Pen.Line(Theme.Alarm, 5));
            canvas.DrawLine(-12, 12, 12, -12, Pen.Line(Theme.Alarm, 5));
        });
    }

    /// <summary>Draws a picture once; from then on it is only copied. The area is in design pixels about the picture's origin.</summary>
    public static Sprite Bake(string name, SKRect area, Action<SKCanvas> draw) => s_Drawn.Bake(name, area, draw);
}
