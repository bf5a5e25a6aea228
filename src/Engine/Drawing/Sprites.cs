namespace Vantry.Engine;

/// <summary>All pictures by name: those that the build baked, and those that are drawn once at run time.</summary>
public static class Sprites
{
    /// <summary>Pixels on a page per design pixel.</summary>
    public const float Scale = 2;

    private const int c_MaxOpenPages = 1;

    private static readonly SpriteSheet s_Drawn = new(SpritePage.Small);
    private static readonly Dictionary<string, Sprite> s_Loaded = [];
    private static readonly HashSet<string> s_Missing = [];

    // Pages with space for the pictures that are loaded next.
    private static readonly List<SpritePage> s_OpenPages = [];

    // Pages whose pictures move to others. If that is interrupted, the next time finishes it.
    private static readonly HashSet<SpritePage> s_ObsoletePages = [];

    // Pictures with files of their own: those that share pages, and those that are too large for that.
    private static readonly HashSet<Sprite> s_SmallSprites = [];
    private static readonly HashSet<Sprite> s_LargeSprites = [];

    public static IEnumerable<string> Names => s_Loaded.Keys;

    /// <summary>Counts how often pictures have moved to other pages, so that callers know when a stored place is out of date.</summary>
    internal static int MoveCount { get; private set; }

    /// <summary>Makes a baked picture known.</summary>
    public static void Add(Sprite sprite) => s_Loaded[sprite.Name] = sprite;

    /// <summary>The picture of this name, or null if there is none. Where frames are seen, it begins to load, because it will soon be drawn.</summary>
    public static Sprite? Find(string name)
    {
        if (!s_Loaded.TryGetValue(name, out var sprite))
        {
            return PaintThread.IsCurrent ? null : s_Drawn.Find(name);
        }

        if (Display.IsRendering && !PaintThread.IsCurrent)
        {
            sprite.Preload();
        }

        return sprite;
    }

    /// <summary>Begins to load all pictures whose names begin with one of these, because they are about to be seen together.</summary>
    public static void Preload(params ReadOnlySpan<string> beginnings)
    {
        if (!Display.IsRendering)
        {
            return;
        }

        foreach (var (name, sprite) in s_Loaded)
        {
            foreach (string beginning in beginnings)
            {
                if (name.StartsWith(beginning, StringComparison.Ordinal))
                {
                    sprite.Preload();
                }
            }
        }
    }

    /// <summary>The picture of this name. If there is none, a visible placeholder, and the name is logged once.</summary>
    public static Sprite Get(string name)
    {
        if (Find(name) is { } sprite)
        {
            return sprite;
        }

        PaintThread.RequireMainThread();
        if (s_Missing.Add(name))
        {
            Log.Warning($"There is no picture '{name}'.");
        }

        return Bake(
            "missing",
            new SKRect(-30, -30, 30, 30),
            static canvas =>
            {
                canvas.DrawRoundRect(-28, -28, 56, 56, 12, 12, Pen.Fill(Theme.Alarm.Fade(0.35f)));
                canvas.DrawRoundRect(-28, -28, 56, 56, 12, 12, Pen.Line(Theme.Alarm, 3));
                canvas.DrawLine(-12, -12, 12, 12, Pen.Line(Theme.Alarm, 5));
                canvas.DrawLine(-12, 12, 12, -12, Pen.Line(Theme.Alarm, 5));
            }
        );
    }

    /// <summary>Puts a loaded picture onto a page with others.</summary>
    internal static void PlaceOnPage(Sprite sprite, SKImage picture)
    {
        SKRect place;
        SKRect whole = picture.Info.Rect;
        if (picture.Width > SpritePage.Small / 2 || picture.Height > SpritePage.Small / 2)
        {
            var own = new SpritePage(SpritePage.RoomFor(whole.Width), SpritePage.RoomFor(whole.Height), isGpuOnly: true);
            own.TryPlace(picture, whole, out place);
            own.Close();
            sprite.MoveTo(own, place);
            s_LargeSprites.Add(sprite);
            return;
        }

        s_SmallSprites.Add(sprite);
        s_OpenPages.RemoveAll(static page => page.IsLost);
        foreach (var page in s_OpenPages)
        {
            if (page.TryPlace(picture, whole, out place))
            {
                sprite.MoveTo(page, place);
                return;
            }
        }

        if (s_OpenPages.Count == c_MaxOpenPages)
        {
            s_OpenPages[0].Close();
            s_OpenPages.RemoveAt(0);
        }

        // A large page would take its frame too long. Later these are gathered on large ones, because each page needs its own draw calls.
        var next = new SpritePage(SpritePage.Small, SpritePage.Small, isGpuOnly: true);
        next.TryPlace(picture, whole, out place);
        s_OpenPages.Add(next);
        sprite.MoveTo(next, place);
    }

    /// <summary>
    /// Forgets the pictures that are no longer shown, and packs the others closer together, because loading them one by one has left gaps on many pages.
    /// Fills one page per frame.
    /// </summary>
    public static IEnumerator<Wait> CompactPages()
    {
        MarkVisibleUsed();
        SpritePage.UnloadPaintings();
        s_OpenPages.Clear();
        s_ObsoletePages.UnionWith(UnloadUnused(s_LargeSprites));
        s_ObsoletePages.UnionWith(UnloadUnused(s_SmallSprites));
        s_ObsoletePages.UnionWith(s_SmallSprites.Select(static sprite => sprite.Page));
        var left = s_SmallSprites.OrderByDescending(static sprite => sprite.Source.Height).ToList();
        MoveCount++;
        while (left.Count > 0)
        {
            new SpritePage(SpritePage.Large, SpritePage.Large, isGpuOnly: true).AdoptSprites(left);
            MoveCount++;
            yield return Wait.Frame;
        }

        foreach (var page in s_ObsoletePages)
        {
            page.Dispose();
        }

        s_ObsoletePages.Clear();
    }

    // Hidden parts of open forms and the map outside the view may be shown at any time, so their pictures are kept.
    private static void MarkVisibleUsed()
    {
        WorldRenderer.DrawHidden();
        var images = new List<Image>();
        foreach (var form in Roots.UI.Children.SelectMany(static group => group.Children).Where(static form => form.Active))
        {
            form.GetAllInChildren(images, alsoInactive: true);
        }

        images.ForEach(static image => image.Sprite?.MarkUsed());
    }

    // Returns the pages of the forgotten pictures.
    private static HashSet<SpritePage> UnloadUnused(HashSet<Sprite> sprites)
    {
        sprites.RemoveWhere(static sprite => !sprite.IsLoaded);
        Sprite[] unused = [.. sprites.Where(static sprite => sprite.IsUnused)];
        sprites.ExceptWith(unused);
        HashSet<SpritePage> pages = [.. unused.Select(static sprite => sprite.Page)];
        Array.ForEach(unused, static sprite => sprite.Unload());
        return pages;
    }

    /// <summary>Draws a picture once and keeps it under its name. The area is in design pixels about the picture's origin.</summary>
    public static Sprite Bake(string name, SKRect area, Action<SKCanvas> draw)
    {
        PaintThread.RequireMainThread();
        return s_Drawn.Bake(name, area, draw);
    }
}
