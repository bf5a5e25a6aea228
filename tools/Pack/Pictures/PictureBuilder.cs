using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Vantry.Packing;

/// <summary>Draws every picture of the game onto atlas pages, several pages at a time.</summary>
internal static class PictureBuilder
{
    private const string c_Recipe = "Pictures/recipe", c_Map = "GardenMap";

    private static readonly SKRect s_ItemArea = new(-75, -125, 75, 30), s_PartArea = new(-110, -170, 110, 130), s_MapArea = new(-160, -140, 160, 110), s_IconArea = new(-90, -90, 90, 90);

    /// <summary>Returns the names of all pictures. They are only drawn again when their lists or the code that draws them changed.</summary>
    public static HashSet<string> Build(string content, Output output)
    {
        string folder = Path.Combine(content, "Pictures");
        string map = Path.Combine(content, "Tables/Maps", c_Map + ".txt");
        byte[] recipe = Recipe(folder, map);
        if (!output.Keep("Pictures/") || !output.Read(c_Recipe).AsSpan().SequenceEqual(recipe))
        {
            Draw(folder, output);
            output.Write($"Pictures/{c_Map}.webp", GroundPicture.Paint([.. MapDrawing.Rows(map, new Problems()).Select(row => ((int)row["CoordX"]!, (int)row["CoordY"]!))]));
            output.Write(c_Recipe, recipe);
        }
        return [.. Encoding.UTF8.GetString(output.Read(SpriteFile.Index)).Split('\n').Where(line => line.StartsWith('\t')).Select(line => line.Split('\t')[1])];
    }

    private static byte[] Recipe(string folder, string map)
    {
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        foreach (string file in Directory.GetFiles(folder).Order(StringComparer.Ordinal).Append(map))
        {
            hash.AppendData(File.ReadAllBytes(file));
        }
        var code = typeof(PictureBuilder).Assembly;
        foreach (string file in code.GetManifestResourceNames().Order(StringComparer.Ordinal))
        {
            using var stream = code.GetManifestResourceStream(file)!;
            hash.AppendData(SHA256.HashData(stream));
        }
        return hash.GetHashAndReset();
    }

    private static void Draw(string folder, Output output)
    {
        List<Picture[]> groups = [];
        // Some pages are filled with what is shown together, and none holds so much that it would run over.
        groups.AddRange(Items(folder).Chunk(105));
        groups.AddRange(Elves(folder).Chunk(13 * 6));
        groups.AddRange(Interface(folder).Chunk(170));
        groups.Add([.. MapPictures.All().Select(each => new Picture(each.Name, s_MapArea, each.Draw))
            .Concat(ThingPictures.All.Select(each => new Picture($"Thing/{each.Key}", s_MapArea, each.Value)))
            .Concat(UiPictures.Particles().Select(each => new Picture(each.Name, s_MapArea, each.Draw)))]);
        var sheets = new SpriteSheet[groups.Count];
        Parallel.For(0, groups.Count, i =>
        {
            sheets[i] = new SpriteSheet();
            foreach (var picture in groups[i])
            {
                sheets[i].Bake(picture.Name, picture.Area, picture.Draw);
            }
        });
        output.Write(SpriteFile.Index, SpriteFile.Write(sheets, output.Write));
    }

    private static IEnumerable<Picture> Items(string folder) =>
        from row in Tsv.Read(Path.Combine(folder, "items.tsv"))
        let rank = int.Parse(row["rank"], CultureInfo.InvariantCulture)
        select new Picture($"Item/{row["name"]}", s_ItemArea, canvas => ItemPictures.Draw(canvas, row["picture"], ColorOf(row), rank));

    private static IEnumerable<Picture> Elves(string folder) =>
        from row in Tsv.Read(Path.Combine(folder, "elves.tsv"))
        let dress = ElfDress.Parse(row["look"])
        from bone in ElfParts.Bones
        from face in ElfParts.FacesOf(bone)
        select new Picture($"Elf/{row["name"]}/{bone}{(face == "" ? "" : "/" + face)}", s_PartArea, canvas => ElfParts.Draw(canvas, bone, face, dress));

    private static IEnumerable<Picture> Interface(string folder) =>
        from row in Tsv.Read(Path.Combine(folder, "ui.tsv"))
        let size = float.Parse(row["size"], CultureInfo.InvariantCulture)
        select new Picture(row["name"], s_IconArea, canvas => UiPictures.Draw(canvas, row["kind"], row["picture"], ColorOf(row), size));

    private static SKColor ColorOf(TsvRow row) => Colors.Parse(row["tint"]) ?? throw new InvalidDataException($"{row.File}, line {row.Line}: '{row["tint"]}' is no colour.");

    private sealed record Picture(string Name, SKRect Area, Action<SKCanvas> Draw);
}
