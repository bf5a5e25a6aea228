/*
 * Builds a chapter's picture once, in the constructor, from the table entry for the chapter's
 * first icon. The layers are added from back to front: foot, back of the dome, ground tiles,
 * decoration and front of the dome. Their order decides what covers what, so it must be kept.
 * Sizes and positions follow from the width, so the same table serves a picture of any size.
 */
namespace Vantry.Game;

/// <summary>A chapter as a small world: a piece of its ground with some decoration.</summary>
public sealed class StageWorld : UINode
{
    // The decoration of each world: its position from the middle of the ground, and its size.
    private static readonly Dictionary<string, (SKColor Foot, (string Thing, float X, float Y, float Zoom)[] Things)> s_All = new()
    {
        ["Picnic"] = (
            Theme.GrassB,
            [
                ("Picnic/AppleTree", -112, -50, 2.7f),
                ("Item/Stage/Broccoli", 112, -56, 2.1f),
                ("Picnic/Bush", 10, -72, 1.7f),
                ("Picnic/ForTwo", 0, 2, 0.62f),
                ("elf1001", -112, 34, 0.8f),
                ("elf1005", 92, 40, 0.8f),
                ("Picnic/Basket", 172, 18, 0.8f),
                ("Picnic/Hen", -184, 22, 0.72f),
                ("Picnic/Jam", -10, 62, 0.7f),
                ("Picnic/Flowers", 46, 72, 0.9f),
            ]
        ),
        ["Railway"] = (
            Colors.Rgb(0xB5A9C4),
            [
                ("Railway/Tunnel", -70, -44, 1.25f),
                ("Railway/Broom", 120, -60, 1.5f),
                ("Railway/Slipper", 96, 4, 0.8f),
                ("elf1010", 30, 30, 0.8f),
                ("Railway/DustBunny", -150, 30, 1),
                ("Railway/Dominoes", -46, 58, 0.8f),
                ("Railway/Marbles", 92, 62, 0.8f),
            ]
        ),
        ["Theatre"] = (
            Colors.Rgb(0x6A5AA8),
            [
                ("Theatre/Sunset", 0, -64, 1.05f),
                ("Theatre/PaperTree", -150, -22, 1.3f),
                ("Theatre/PaperTree", 152, -20, 1.2f),
                ("elf1014", -44, 24, 0.8f),
                ("elf1013", 52, 28, 0.8f),
                ("Theatre/Drum", 140, 34, 0.8f),
                ("Theatre/Footlight", -104, 58, 0.7f),
                ("Theatre/Clapper", 34, 72, 0.7f),
            ]
        ),
    };

    /// <param name="hasDome">Whether the world is under glass.</param>
    public StageWorld(DRChapterList chapter, float width, bool hasDome)
        : base("World", width, width * 1.2f)
    {
        // Serves as key of the table and as folder of the ground tiles. A chapter whose first icon
        // has no entry in the table throws here.
        string name = chapter.Icon[0];
        var (foot, things) = s_All[name];
        // The table's numbers are meant for a width of 520. At a width of 260, k is 0.5, and a
        // thing at -112 stands 56 left of the middle.
        float k = width / 520;
        Add(
            new Surface("Foot" + name, StageSurfaces.Foot, 40) { Color = foot }
                .Sized(width, 190 * k)
                .FromCenter(0, width * 0.5f)
        );
        if (hasDome)
        {
            Add(
                new Surface("DomeBack", StageSurfaces.Dome, 40) { Variant = 1 }
                    .Sized(width - 40 * k, width * 0.98f)
                    .FromCenter(0, width * 0.03f)
            );
        }

        for (int i = 0; i < 25; i++)
        {
            int x = i % 5 - 2;
            int y = i / 5 - 2;
            // The index runs through a grid of 5 by 5 with 0,0 in the middle. Only the four
            // corners reach a sum of 4, so 21 tiles remain and the ground looks rounded.
            if (Math.Abs(x) + Math.Abs(y) < 4)
            {
                // A step in x goes right and down, a step in y left and down, which turns the grid
                // into a diamond. Tile 1,0 lies 41.5 right and 20.7 below the middle, times k. An
                // odd negative sum has the remainder -1, which isn't 0 and so still gives a dark
                // tile.
                Add(
                    new SpriteView(Sprites.Get($"Tile/{name}/{((x + y) % 2 == 0 ? "light" : "dark")}"), 0.72f * k).FromCenter(
                        (x - y) * 41.5f * k,
                        width * 0.49f + (x + y) * 20.7f * k
                    )
                );
            }
        }

        foreach (var (thing, x, y, zoom) in things)
        {
            // An elf's name is cut after the prefix, so "elf1001" becomes "1001". Its centre is
            // raised by 94 times its zoom, so that y marks a place near its feet: with y 34 and
            // zoom 0.8 the centre lies at -41.2. Other things are centred on y itself.
            Add<UINode>(
                thing.StartsWith("elf", StringComparison.Ordinal)
                    ? new ElfView(thing[3..], ElfBody.Cute, zoom * k * 200).FromCenter(x * k, width * 0.49f + (y - 94 * zoom) * k)
                    : new SpriteView(Sprites.Get(thing), zoom * k).FromCenter(x * k, width * 0.49f + y * k)
            );
        }

        // Comes last, with the size and place of the back, so that the glass encloses the
        // decoration.
        if (hasDome)
        {
            Add(new Surface("Dome", StageSurfaces.Dome, 40).Sized(width - 40 * k, width * 0.98f).FromCenter(0, width * 0.03f));
        }
    }
}
