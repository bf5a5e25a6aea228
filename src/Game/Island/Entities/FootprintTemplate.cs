using System.Text.RegularExpressions;

namespace Vantry.Game;

/// <summary>
/// Draws the tiles that an item covers ("Tile/TileViewGrid2x1Entity", "Tile/Foundation2x1") and the ring around an elf, all in white.
/// </summary>
internal static partial class FootprintTemplate
{
    private const string c_ElfFootprint = "Tile/SelectedElfEntity";

    // Half the width and half the height of a tile, and the width of the outline, in pixels.
    private const float c_HalfTileWidth = 57.6f;
    private const float c_HalfTileHeight = 28.8f;
    private const float c_OutlineWidth = 5;

    public static SpriteNode? Create(string name)
    {
        if (name == c_ElfFootprint)
        {
            return new SpriteNode(
                Sprites.Bake(name, new SKRect(-50, -30, 50, 30), static canvas => DrawFootprint(canvas, Pen.Oval(0, 0, 40, 21)))
            );
        }

        if (NamePattern().Match(name) is not { Success: true } match)
        {
            return null;
        }

        int w = int.Parse(match.Groups[1].ValueSpan, CultureInfo.InvariantCulture);
        int h = int.Parse(match.Groups[2].ValueSpan, CultureInfo.InvariantCulture);
        float right = (w + h) * c_HalfTileWidth / 2;
        float down = (w + h) * c_HalfTileHeight / 2;
        return new SpriteNode(
            Sprites.Bake(name, new SKRect(-right, -down, right, down), canvas => DrawFootprint(canvas, CreateOutline(w, h)))
        );
    }

    // The width of an item goes up to the right, its height up to the left.
    private static SKPath CreateOutline(int w, int h)
    {
        float x = (w - h) * c_HalfTileWidth / 2;
        float y = -(w - h) * c_HalfTileHeight / 2;
        float right = (w + h) * c_HalfTileWidth / 2 - c_OutlineWidth * 2;
        float down = (w + h) * c_HalfTileHeight / 2 - c_OutlineWidth;
        return Pen.RoundedPolygon(14, -right, -y, x, -down, right, y, -x, down);
    }

    private static void DrawFootprint(SKCanvas canvas, SKPath land)
    {
        canvas.DrawPath(land, Pen.Fill(SKColors.White.Fade(0.6f)));
        canvas.DrawPath(land, Pen.Line(SKColors.White, c_OutlineWidth));
        land.Dispose();
    }

    [GeneratedRegex("^Tile/(?:TileViewGrid|Foundation)([0-9]+)x([0-9]+)(?:Entity)?$")]
    private static partial Regex NamePattern();
}
