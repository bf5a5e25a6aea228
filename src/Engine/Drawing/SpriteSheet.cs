namespace Vantry.Engine;

/// <summary>Sprites that are drawn once onto shared pages. The build bakes the game's pictures with it, the program what it draws itself.</summary>
public sealed class SpriteSheet : IDisposable
{
    private readonly Dictionary<string, Sprite> m_Sprites = [];
    private readonly List<SpritePage> m_Pages = [];

    public IReadOnlyCollection<Sprite> Sprites => m_Sprites.Values;
    public IReadOnlyList<SpritePage> Pages => m_Pages;

    public Sprite? Find(string name) => m_Sprites.GetValueOrDefault(name);

    /// <summary>Draws a picture unless it is there already. Empty margins are trimmed away.</summary>
    public Sprite Bake(string name, SKRect area, Action<SKCanvas> draw)
    {
        if (m_Sprites.TryGetValue(name, out var ready))
        {
            return ready;
        }
        const float scale = Engine.Sprites.Scale;
        using var sheet = SKSurface.Create(new SKImageInfo((int)MathF.Ceiling(area.Width * scale), (int)MathF.Ceiling(area.Height * scale)));
        sheet.Canvas.Scale(scale);
        sheet.Canvas.Translate(-area.Left, -area.Top);
        draw(sheet.Canvas);
        var used = UsedPart(sheet);
        using var picture = sheet.Snapshot();
        var (page, place) = Place(name, picture, used);
        var bounds = SKRect.Create(area.Left + used.Left / scale, area.Top + used.Top / scale, used.Width / scale, used.Height / scale);
        return m_Sprites[name] = new Sprite(name, page, place, bounds);
    }

    /// <summary>Takes over a part of a picture as it is. The border around it keeps parts that lie side by side from showing where they meet.</summary>
    public Sprite Add(string name, SKImage picture, SKRect part, SKRect bounds, int border)
    {
        var (page, place) = Place(name, picture, new SKRect(part.Left - border, part.Top - border, part.Right + border, part.Bottom + border));
        return m_Sprites[name] = new Sprite(name, page, SKRect.Create(place.Left + border, place.Top + border, part.Width, part.Height), bounds);
    }

    public void Dispose()
    {
        m_Pages.ForEach(page => page.Dispose());
        m_Pages.Clear();
        m_Sprites.Clear();
    }

    private (SpritePage Page, SKRect Place) Place(string name, SKImage picture, SKRect part)
    {
        foreach (var page in m_Pages)
        {
            if (page.TryPlace(picture, part, out var place))
            {
                return (page, place);
            }
        }
        var next = new SpritePage();
        m_Pages.Add(next);
        return next.TryPlace(picture, part, out var first)
            ? (next, first)
            : throw new ArgumentException($"The picture '{name}' is larger than an atlas page.");
    }

    private static SKRect UsedPart(SKSurface sheet)
    {
        using var pixels = sheet.PeekPixels();
        var span = pixels.GetPixelSpan<uint>();
        int width = pixels.Width, left = width, top = pixels.Height, right = 0, bottom = 0;
        for (int y = 0; y < pixels.Height; y++)
        {
            var row = span.Slice(y * width, width);
            int first = row.IndexOfAnyExcept(0u);
            if (first < 0)
            {
                continue;
            }
            (left, right) = (Math.Min(left, first), Math.Max(right, row.LastIndexOfAnyExcept(0u) + 1));
            (top, bottom) = (Math.Min(top, y), y + 1);
        }
        return right > left ? new SKRect(left, top, right, bottom) : new SKRect(0, 0, 1, 1);
    }
}
