using System.Globalization;
using System.Text;

namespace Vantry.Engine;

/// <summary>Baked sprites as files: pages of pictures, and a list that tells what lies where.</summary>
public static class SpriteFile
{
    public const string Index = "Pictures/index.tsv";

    private static byte[] s_Known = [];

    /// <summary>Writes a sheet's pages to files that begin with the name, and returns its part of the list.</summary>
    public static string Write(SpriteSheet sheet, string name, Action<string, byte[]> write)
    {
        var list = new StringBuilder();
        for (int i = 0; i < sheet.Pages.Count; i++)
        {
            var page = sheet.Pages[i];
            string file = $"{name}-{i}.webp";
            write(file, page.Encode());
            list.Append(file).Append('\n');
            foreach (var sprite in sheet.Sprites.Where(sprite => sprite.Page == page))
            {
                SKRect s = sprite.Source, b = sprite.Bounds;
                list.Append(CultureInfo.InvariantCulture,
                    $"\t{sprite.Name}\t{s.Left}\t{s.Top}\t{s.Width}\t{s.Height}\t{b.Left}\t{b.Top}\t{b.Width}\t{b.Height}\n");
            }
        }
        return list.ToString();
    }

    /// <summary>
    /// Makes all pictures of the list known. Their pages are read when the first of them is asked for, and stay when the same list comes again.
    /// </summary>
    public static void Read(ReadOnlySpan<byte> list, Func<string, byte[]?> read)
    {
        if (list.SequenceEqual(s_Known))
        {
            return;
        }
        s_Known = list.ToArray();
        SpritePage? page = null;
        Span<float> numbers = stackalloc float[8];
        foreach (var line in Encoding.UTF8.GetString(list).AsSpan().EnumerateLines())
        {
            if (line.IsEmpty)
            {
                continue;
            }
            if (line[0] != '\t')
            {
                string file = line.ToString();
                page = new SpritePage(() => Decode(file, read(file)));
                continue;
            }
            var rest = line[1..];
            int end = rest.IndexOf('\t');
            string name = rest[..end].ToString();
            rest = rest[(end + 1)..];
            int i = 0;
            foreach (var part in rest.Split('\t'))
            {
                numbers[i++] = float.Parse(rest[part], CultureInfo.InvariantCulture);
            }
            Sprites.Add(new Sprite(
                name, page!, SKRect.Create(numbers[0], numbers[1], numbers[2], numbers[3]), SKRect.Create(numbers[4], numbers[5], numbers[6], numbers[7])));
        }
    }

    private static SKImage Decode(string file, byte[]? bytes)
    {
        if (bytes != null && SKImage.FromEncodedData(bytes) is { } image)
        {
            return image.ToRasterImage(true);
        }
        Log.Error($"The page {file} can't be read.");
        return SKImage.Create(new SKImageInfo(1, 1));
    }
}
