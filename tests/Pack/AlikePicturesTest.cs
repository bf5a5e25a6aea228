/*
 * Looks for currency pictures that players could mistake for each other at the size of a price.
 * The packed sprites are loaded, each is drawn on paper and shrunk to 12 by 12 pixels, and every
 * pair is compared by the colours of these pixels. A pair below c_LeastDifference fails the test
 * by name.
 */
using Vantry.Config;
using Vantry.Packing;

namespace Vantry.Tests.Packing;

public sealed class AlikePicturesTest
{
    // As small as on a price.
    private const int c_Size = 12;

    // Gold and a coin of gold with a small sign differ by 10, two coins with their own rims by 30 or more.
    private const double c_LeastDifference = 22;

    [Fact]
    public void What_players_collect_can_be_told_apart_on_a_price()
    {
        var files = new ResourceComponent(ContentFolder.Path);
        // Fills Sprites from the index, so it has to run before any name is asked for.
        SpriteFile.Read(files.Read(SpriteFile.Index), files.Read);
        var pictures = Sprites
            .Names.Where(static name => name.StartsWith("Item/Currency/", StringComparison.Ordinal))
            .Order(StringComparer.Ordinal)
            .Select(static name => (Name: name, Pixels: PixelsOf(name)))
            .ToArray();
        // With no pictures there would be no pairs, and the check below would pass without testing
        // anything.
        Assert.NotEmpty(pictures);
        // The comparison of names lets each pair through once and no picture with itself.
        Assert.Empty(
            from one in pictures
            from other in pictures
            where string.CompareOrdinal(one.Name, other.Name) < 0 && DifferenceOf(one.Pixels, other.Pixels) < c_LeastDifference
            select $"{one.Name} looks like {other.Name}"
        );
    }

    private static SKColor[] PixelsOf(string name)
    {
        // Drawn at four times the size, 48 by 48, and then scaled down with mipmaps, so that small
        // details blend into their neighbours.
        using var surface = SKSurface.Create(new SKImageInfo(c_Size * 4, c_Size * 4));
        surface.Canvas.Clear(Theme.Paper);
        Sprites.Get(name).DrawFitted(surface.Canvas, SKRect.Create(c_Size * 4, c_Size * 4));
        using var picture = surface.Snapshot();
        using var small = SKSurface.Create(new SKImageInfo(c_Size, c_Size));
        small.Canvas.DrawImage(picture, SKRect.Create(c_Size, c_Size), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        using var pixels = small.PeekPixels();
        // Goes row by row: i = 13 is the pixel at x 1, y 1. All pictures use this order, so Zip
        // pairs the same places.
        return [.. Enumerable.Range(0, c_Size * c_Size).Select(i => pixels.GetPixelColor(i % c_Size, i / c_Size))];
    }

    /// <summary>
    /// The root of the mean squared difference per channel; alpha is left out. If every pixel
    /// differed by 30 in red alone, that would be 900 / 3 = 300, and the root, about 17.3, is below
    /// the limit.
    /// </summary>
    private static double DifferenceOf(SKColor[] one, SKColor[] other) =>
        Math.Sqrt(
            one.Zip(other, static (a, b) => (Square(a.Red - b.Red) + Square(a.Green - b.Green) + Square(a.Blue - b.Blue)) / 3.0).Average()
        );

    private static int Square(int value) => value * value;
}
