using System.Globalization;
using System.Text;

namespace Vantry.Packing;

/// <summary>The pictures of stages: items, grounds and decoration.</summary>
internal static class StagePictures
{
    private const string c_StagePrefix = "Stage";
    private const float c_Density = 1.25f;
    private const int c_PieceSize = 400;

    private static readonly SKRect s_Area = new(-240, -240, 240, 110);

    // By the names that the tables use.
    private static readonly Dictionary<string, Dictionary<string, Action<SKCanvas>>> s_Trees = new()
    {
        ["Picnic"] = new()
        {
            ["Popcorn"] = PicnicThings.Popcorn,
            ["Broccoli"] = PicnicThings.Broccoli,
            ["LunchBox"] = PicnicThings.LunchBox,
        },
        ["Railway"] = new() { ["Cobweb"] = RailwayThings.Cobweb, ["Basket"] = RailwayThings.WasteBasket },
        ["Theatre"] = new()
        {
            ["Roll"] = TheatreThings.Roll,
            ["Cannon"] = TheatreThings.Cannon,
            ["Costumes"] = TheatreThings.Costumes,
        },
    };

    public static IEnumerable<Album> Albums(string content)
    {
        foreach (string chapter in StageGround.Chapters.Keys)
        {
            yield return Album.Of("stage-" + chapter, [], PicturesOf(chapter));
            yield return new Album(
                "around-" + chapter,
                "",
                sheet => sheet.Paint($"Ground/{chapter}", StageGround.Around, c_Density, canvas => StageGround.DrawAround(canvas, chapter))
            )
            {
                IsBackground = true,
            };
        }

        foreach (string file in Maps(content))
        {
            string name = Path.GetFileNameWithoutExtension(file);
            var (chapter, ground) = GroundOf(file);
            yield return new Album(name, ground.ToString(), sheet => BakeGround(sheet, ground, $"Ground/{name}")) { IsBackground = true };
        }
    }

    /// <summary>The decoration around each stage, as a list like that of the island.</summary>
    public static IEnumerable<(string File, byte[] List)> Sceneries(string content)
    {
        foreach (string file in Maps(content))
        {
            var (chapter, ground) = GroundOf(file);
            var list = new StringBuilder();
            foreach (var (thing, x, y, size) in StageScenery.Of(chapter, ground.Tiles).OrderBy(thing => thing.Y))
            {
                list.Append(CultureInfo.InvariantCulture, $"{chapter}/{thing}\t{x / 20:0.##}\t{-y / 20:0.##}\t{size:0.##}\n");
            }

            yield return ($"Pictures/{Path.GetFileNameWithoutExtension(file)}.tsv", Encoding.UTF8.GetBytes(list.ToString()));
        }
    }

    private static IEnumerable<string> Maps(string content) =>
        Directory.EnumerateFiles(Path.Combine(content, "Tables/Maps"), c_StagePrefix + "*.txt").Order(StringComparer.Ordinal);

    // The first digit of a stage's number is its chapter.
    private static (string Chapter, StageGround Ground) GroundOf(string file)
    {
        string chapter = StageGround.Chapters.Keys.ElementAt(Path.GetFileNameWithoutExtension(file)[c_StagePrefix.Length] - '1');
        var tiles = MapDrawing
            .ReadRows(file, new Problems())
            .Where(row => row["IsPierced"] == null && row["Cloud"] == null)
            .Select(row => ((int)row["CoordX"]!, (int)row["CoordY"]!));
        return (chapter, new StageGround(chapter, tiles));
    }

    private static IEnumerable<Picture> PicturesOf(string chapter)
    {
        yield return new Picture($"Tile/{chapter}/light", s_Area, canvas => StageGround.Tile(canvas, chapter, isDark: false));
        yield return new Picture($"Tile/{chapter}/dark", s_Area, canvas => StageGround.Tile(canvas, chapter, isDark: true));
        yield return new Picture($"Tile/{chapter}/outline", s_Area, canvas => StageMarks.Outline(canvas, 0, 0));
        yield return new Picture($"Tile/{chapter}/gate", s_Area, StageGates.All[chapter]);
        foreach (var (name, draw) in StageFog.Of(chapter))
        {
            yield return new Picture(name, s_Area, draw);
        }

        foreach (var (name, draw) in s_Trees[chapter])
        {
            yield return new Picture($"Item/Stage/{name}", s_Area, draw);
        }

        foreach (string thing in StageScenery.ThingsOf(chapter))
        {
            yield return new Picture($"{chapter}/{thing}", s_Area, Paintings.Find(thing)!);
        }
    }

    private static void BakeGround(SpriteSheet sheet, StageGround ground, string name)
    {
        int number = 0;
        using var picture = SheetPainting.Paint(ground.Area, c_Density, ground.DrawField);
        float size = c_PieceSize / c_Density;
        for (float y = ground.Area.Top; y < ground.Area.Bottom; y += size)
        {
            for (float x = ground.Area.Left; x < ground.Area.Right; x += size)
            {
                var place = new SKRect(x, y, Math.Min(x + size, ground.Area.Right), Math.Min(y + size, ground.Area.Bottom));
                sheet.Cut($"{name}/{number++}", picture, ground.Area, place, c_Density);
            }
        }
    }
}
