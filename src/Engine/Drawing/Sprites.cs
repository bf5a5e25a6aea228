namespace Vantry.Engine;

/// <summary>All pictures by name: those that the build baked, and those that are drawn once at run time.</summary>
public static class Sprites
{
    /// <summary>Pixels on a page for each design pixel.</summary>
    public const float Scale = 2;

    private const int c_MostOpen = 1;

    private static readonly SpriteSheet s_Drawn = new(SpritePage.Small);
    private static readonly Dictionary<string, Sprite> s_Loaded = [];
    private static readonly HashSet<string> s_Missing = [];

    // They take what is read next.
    private static readonly List<SpritePage> s_Open = [];

    // Those that were read alone and lie with others.
    private static readonly HashSet<Sprite> s_Placed = [];

    /// <summary>Makes a baked picture known.</summary>
    public static void Add(Sprite sprite) => s_Loaded[sprite.Name] = sprite;

    public static IEnumerable<string> Names => s_Loaded.Keys;

    public static Sprite? Find(string name)
    {
        if (!s_Loaded.TryGetValue(name, out var sprite))
        {
            return Aside.IsHere ? null : s_Drawn.Find(name);
        }
        if (!Aside.IsHere)
        {
            sprite.Prepare();
        }
        return sprite;
    }

    /// <summary>Begins to read all pictures whose names begin so: they are about to be seen together.</summary>
    public static void Prepare(params ReadOnlySpan<string> beginnings)
    {
        foreach (var (name, sprite) in s_Loaded)
        {
            foreach (string beginning in beginnings)
            {
                if (name.StartsWith(beginning, StringComparison.Ordinal))
                {
                    sprite.Prepare();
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
        Aside.Refuse();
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

    /// <summary>Counts how often pictures have moved to other pages. Whoever remembers where they lay looks again.</summary>
    internal static int Moves { get; private set; }

    /// <summary>Puts a picture that was read onto a page with others.</summary>
    internal static void Place(Sprite sprite, SKImage picture)
    {
        SKRect place, whole = picture.Info.Rect;
        if (picture.Width > SpritePage.Small / 2 || picture.Height > SpritePage.Small / 2)
        {
            var own = new SpritePage(SpritePage.RoomFor(whole.Width), SpritePage.RoomFor(whole.Height), true);
            own.TryPlace(picture, whole, out place);
            own.Close();
            sprite.MoveTo(own, place);
            return;
        }
        s_Placed.Add(sprite);
        s_Open.RemoveAll(static page => page.IsLost);
        foreach (var page in s_Open)
        {
            if (page.TryPlace(picture, whole, out place))
            {
                sprite.MoveTo(page, place);
                return;
            }
        }
        if (s_Open.Count == c_MostOpen)
        {
            s_Open[0].Close();
            s_Open.RemoveAt(0);
        }
        // Each page takes a call of its own wherever its pictures lie among others; a larger one would take too long to reach the graphics card.
        var next = new SpritePage(SpritePage.Small, SpritePage.Large, true);
        next.TryPlace(picture, whole, out place);
        s_Open.Add(next);
        sprite.MoveTo(next, place);
    }

    /// <summary>Brings the pictures closer together that were read one by one, and left gaps on many pages: a page in each frame.</summary>
    public static IEnumerator<Wait> Gather()
    {
        s_Placed.RemoveWhere(static sprite => !sprite.IsSettled);
        s_Open.Clear();
        var pages = s_Placed.Select(static sprite => sprite.Page).ToHashSet();
        var left = s_Placed.OrderByDescending(static sprite => sprite.Source.Height).ToList();
        while (left.Count > 0)
        {
            new SpritePage(SpritePage.Large, SpritePage.Large, true).TakeOver(left);
            Moves++;
            yield return Wait.Frame;
        }
        foreach (var page in pages)
        {
            page.Dispose();
        }
    }

    /// <summary>Draws a picture once; from then on it is only copied. The area is in design pixels about the picture's origin.</summary>
    public static Sprite Bake(string name, SKRect area, Action<SKCanvas> draw)
    {
        Aside.Refuse();
        return s_Drawn.Bake(name, area, draw);
    }
}
