namespace Vantry.Tests.Engine;

public sealed class SpritePageTest
{
    [Fact]
    public void Pictures_fill_a_page_and_never_lie_on_each_other()
    {
        using var page = new SpritePage(512, 1024);
        using var surface = SKSurface.Create(new SKImageInfo(200, 200));
        using var picture = surface.Snapshot();
        var random = new Random(3);
        var whole = new SKRect(0, 0, 512, 1024);
        List<SKRect> places = [];
        while (page.TryPlace(picture, new SKRect(0, 0, random.Next(8, 120), random.Next(8, 120)), out var place))
        {
            Assert.True(whole.Contains(place));
            Assert.DoesNotContain(places, other => other.IntersectsWith(place));
            places.Add(place);
        }

        Assert.InRange(places.Sum(place => place.Width * place.Height), whole.Width * whole.Height * 0.7f, float.MaxValue);
    }

    [Fact]
    public void Gathered_pictures_look_as_before_and_take_fewer_pages()
    {
        var random = new Random(5);
        var sprites = Enumerable
            .Range(0, 60)
            .Select(i => Picture(random.Next(60, 500), random.Next(60, 500), new SKColor((uint)random.Next()).WithAlpha(255)))
            .ToArray();
        var part = new Sprite(sprites[7], new SKRect(10, 20, 30, 40), new SKRect(0, 0, 20, 20));
        string[] before = [.. sprites.Append(part).Select(Look)];
        int pages = sprites.Select(static sprite => sprite.Page).Distinct().Count();
        for (var left = sprites.ToList(); left.Count > 0; )
        {
            new SpritePage(SpritePage.Large).AdoptSprites(left);
            Assert.Equal(before, sprites.Append(part).Select(Look));
        }

        Assert.InRange(sprites.Select(static sprite => sprite.Page).Distinct().Count(), 1, pages / 2);
    }

    [Fact]
    public void Pictures_that_nobody_shows_are_forgotten_until_somebody_does()
    {
        int read = 0;
        Sprite[] sprites =
        [
            .. Enumerable
                .Range(0, 3)
                .Select(i => Picture(100 + i * 300, 90, new SKColor(0xFF102030 * (uint)(i + 1)).WithAlpha(255), () => read++)),
        ];
        string[] before = [.. sprites.Select(Look)];
        for (int i = 0; i < 100; i++)
        {
            Clock.Advance(0.02f);
            Assert.Equal(before[0], Look(sprites[0]));
        }

        for (var steps = Sprites.CompactPages(); steps.MoveNext(); )
        {
            Assert.Equal(before[0], Look(sprites[0]));
        }

        Assert.Equal((3, before[0]), (read, Look(sprites[0])));
        Assert.Equal(before, sprites.Select(Look));
        Assert.Equal(5, read);
    }

    [Fact]
    public void Paintings_are_forgotten_too_unless_an_open_form_may_show_them()
    {
        int read = 0;
        Sprite[] sprites =
        [
            .. Enumerable
                .Range(0, 2)
                .Select(_ => new Sprite(
                    "painting",
                    new SpritePage(
                        () =>
                        {
                            Interlocked.Increment(ref read);
                            using var surface = SKSurface.Create(new SKImageInfo(60, 40));
                            surface.Canvas.Clear(SKColors.Teal);
                            return surface.Snapshot();
                        },
                        isPainting: true
                    ),
                    SKRect.Create(60, 40),
                    SKRect.Create(60, 40)
                )),
        ];
        string[] before = [.. sprites.Select(Look)];
        for (int i = 0; i < 100; i++)
        {
            Clock.Advance(0.02f);
        }

        sprites[0].MarkUsed();
        for (var steps = Sprites.CompactPages(); steps.MoveNext(); ) { }

        Assert.Equal(before, sprites.Select(Look));
        Assert.Equal(3, read);
    }

    private static Sprite Picture(int width, int height, SKColor color, Action? read = null) =>
        new(
            "picture",
            SKRect.Create(width, height),
            () =>
            {
                read?.Invoke();
                using var surface = SKSurface.Create(new SKImageInfo(width, height));
                surface.Canvas.Clear(color);
                surface.Canvas.DrawRect(12, 22, 5, 5, new SKPaint { Color = SKColors.White });
                return surface.Snapshot();
            }
        );

    private static string Look(Sprite sprite)
    {
        using var surface = SKSurface.Create(new SKImageInfo(500, 500));
        sprite.Draw(surface.Canvas, 0, 0);
        using var picture = surface.Snapshot();
        using var pixels = picture.PeekPixels();
        return Convert.ToHexString(System.Security.Cryptography.SHA256.HashData(pixels.GetPixelSpan()));
    }
}
