using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Vantry.Packing;

/// <summary>Draws every picture of the game onto atlas pages, several albums at a time, and each only when it changed.</summary>
internal static class PictureBuilder
{
    private const string c_Map = "GardenMap";

    private static readonly SKRect
        s_ItemArea = new(-75, -125, 75, 30), s_PartArea = new(-110, -170, 110, 130), s_MapArea = new(-160, -165, 160, 110), s_IconArea = new(-90, -90, 90, 90);

    /// <summary>Returns the names of all pictures.</summary>
    public static HashSet<string> Build(string content, Output output)
    {
        // What is wrong with the map is told with the tables.
        var tiles = MapDrawing.Rows(Path.Combine(content, "Tables/Maps", c_Map + ".txt"), new Problems())
            .Where(row => row["IsPierced"] == null).Select(row => ((int)row["CoordX"]!, (int)row["CoordY"]!));
        var scenery = new Scenery(Path.Combine(content, "Pictures", c_Map + ".tsv"), tiles);
        output.Write($"Pictures/{c_Map}.tsv", scenery.List());
        string code = HashOfCode(), former = output.Keep(SpriteFile.Index) ? Encoding.UTF8.GetString(output.Read(SpriteFile.Index)) : "";
        Album[] albums = [.. Albums(content, scenery)];
        string[] lists = new string[albums.Length];
        Parallel.For(0, albums.Length, i =>
        {
            string name = $"Pictures/{albums[i].Name}-{Hash(code + albums[i].Recipe)[..10]}";
            lists[i] = output.Keep(name) ? Album.ListOf(former, name) : albums[i].Bake(name, output);
        });
        string all = string.Concat(lists);
        output.Write(SpriteFile.Index, Encoding.UTF8.GetBytes(all));
        return [.. all.Split('\n').Where(line => line.StartsWith('\t')).Select(line => line.Split('\t')[1])];
    }

    private static IEnumerable<Album> Albums(string content, Scenery scenery)
    {
        string pictures = Path.Combine(content, "Pictures");
        TsvRow[] elves = [.. Tsv.Read(Path.Combine(pictures, "elves.tsv"))], icons = [.. Tsv.Read(Path.Combine(pictures, "ui.tsv"))];
        var ui = new UiPictures(elves.ToDictionary(row => row["name"], row => ElfDress.Parse(row["look"])));
        foreach (var folder in icons.GroupBy(row => row["name"].Split('/')[0]))
        {
            var looks = folder.Any(row => row["kind"] == "elf") ? elves : [];
            yield return Album.Of(folder.Key, [.. folder, .. looks], folder.Select(row => new Picture(row["name"], s_IconArea, canvas => ui.Draw(canvas, row))));
        }
        yield return Album.Of("Particle", [], ParticlePictures.All().Select(each => new Picture(each.Name, s_MapArea, each.Draw)));
        yield return new Album(c_Map, scenery.Island.ToString(), sheet => GroundPainter.Draw(scenery.Island, $"Ground/{c_Map}", sheet));
        yield return Album.Of("things", [], ThingPictures.All.Select(each => new Picture(each.Key, s_MapArea, each.Value)));
        yield return Album.Of("entrances", [], EntrancePictures.All.Select(each => new Picture(each.Key, s_MapArea, each.Value)));
        yield return Album.Of("stories", [], StoryPictures.All.Select(each => new Picture(each.Key, StoryPictures.Area, each.Value)));
        yield return Album.Of("map", [], MapPictures.All().Select(each => new Picture(each.Name, s_MapArea, each.Draw)));
        // A young board shows things of low rank, so the pages of the others needn't be there yet.
        foreach (var rank in Tsv.Read(Path.Combine(pictures, "items.tsv")).GroupBy(row => row["rank"]).OrderBy(group => group.Key, StringComparer.Ordinal))
        {
            int number = int.Parse(rank.Key, CultureInfo.InvariantCulture);
            yield return Album.Of($"items{number}", rank, rank.Select(row => new Picture(
                $"Item/{row["name"]}", s_ItemArea, canvas => ItemPictures.Draw(canvas, row["picture"], row.Color("tint"), number))));
        }
        foreach (var elf in elves)
        {
            yield return Album.Of("elf" + elf["name"], [elf], Parts(elf));
        }
    }

    private static IEnumerable<Picture> Parts(TsvRow elf) =>
        from dress in (ElfDress[])[ElfDress.Parse(elf["look"])]
        from bone in ElfParts.Bones
        from face in ElfParts.FacesOf(bone)
        select new Picture($"Elf/{elf["name"]}/{bone}{(face == "" ? "" : "/" + face)}", s_PartArea, canvas => ElfParts.Draw(canvas, bone, face, dress));

    private static string HashOfCode()
    {
        var assembly = typeof(PictureBuilder).Assembly;
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        foreach (string file in assembly.GetManifestResourceNames().Order(StringComparer.Ordinal))
        {
            using var stream = assembly.GetManifestResourceStream(file)!;
            hash.AppendData(SHA256.HashData(stream));
        }
        return Convert.ToHexStringLower(hash.GetHashAndReset());
    }

    private static string Hash(string text) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(text)));
}
