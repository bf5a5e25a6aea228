using System.Globalization;
using System.Text;

namespace Vantry.Packing;

/// <summary>
/// The decoration around a map's tiles: what its list names, and trees and flowers wherever there is still room. A "room" in the list keeps a place free
/// for entities of the game.
/// </summary>
internal sealed class Scenery
{
    private const float c_Density = 0.2f;

    /// <summary>Groups of plants that stand together. Where they would hide tiles, only low plants are used.</summary>
    private static readonly string[][] s_Groves =
    [
        ["AppleTree", "AppleTree", "Bush", "Flowers"],
        ["FirTree", "FirTree", "FirTree", "Rocks"],
        ["PinkTree", "PinkTree", "Flowers", "Bush"],
        ["Bush", "Flowers", "AppleTree", "Rocks"],
    ];
    private static readonly string[] s_LowPlants = ["Bush", "Flowers", "Flowers", "Rocks", "Bush"];

    private static readonly int[] s_Waves = [14, 20, 28];

    private readonly List<(string Thing, float X, float Y, float Size)> m_Things = [];
    private readonly (string Thing, float X, float Y, float Size)[] m_Listed;
    private readonly Island m_Island;

    public Scenery(string file, IEnumerable<(int X, int Y)> tiles)
    {
        List<Island.Patch> patches = [];
        List<(string, float, float, float)> rooms = [];
        foreach (var row in Tsv.Read(file))
        {
            float Number(string column) => float.Parse(row[column], CultureInfo.InvariantCulture);
            var place = Island.PlaceOf(Number("x"), Number("y"));
            if (row["what"] is "land" or "sand")
            {
                patches.Add(new Island.Patch(row["what"] == "sand", place.X, place.Y, Number("size") * MapPictures.HalfWidth));
            }
            else if (row["what"] == "room")
            {
                rooms.Add(("", place.X, place.Y, Number("size")));
            }
            else if (!ThingPictures.All.ContainsKey("Thing/" + row["what"]))
            {
                throw new InvalidDataException($"{row.File}, line {row.Line}: there is no picture 'Thing/{row["what"]}'.");
            }
            else
            {
                m_Things.Add(("Thing/" + row["what"], place.X, place.Y, Number("size")));
            }
        }

        m_Listed = [.. m_Things.Where(thing => thing.Thing != "Thing/Hill"), .. rooms];
        m_Island = new Island(tiles, patches);
        using var land = SKBitmap.FromImage(m_Island.Land(c_Density));
        Plant(land);
        using var beach = SKBitmap.FromImage(m_Island.Beach(c_Density));
        Ripple(land, beach);
    }

    public Island Island => m_Island;

    /// <summary>The list of the decoration, one thing per line: the picture, its position in world units, and its size.</summary>
    public byte[] List()
    {
        var list = new StringBuilder();
        foreach (var (thing, x, y, size) in m_Things.OrderBy(thing => thing.Y))
        {
            list.Append(CultureInfo.InvariantCulture, $"{thing}\t{x / 20:0.##}\t{-y / 20:0.##}\t{size:0.##}\n");
        }

        return Encoding.UTF8.GetBytes(list.ToString());
    }

    private void Plant(SKBitmap land)
    {
        var random = new Random(11);
        var area = m_Island.Area;
        for (float y = area.Top; y < area.Bottom; y += 34)
        {
            for (float x = area.Left + random.Next(40); x < area.Right; x += 78)
            {
                float atX = x + random.Next(-16, 17);
                float atY = y + random.Next(-9, 10);
                bool isOnLand = IsOn(land, atX, atY) && IsOn(land, atX - 26, atY) && IsOn(land, atX + 26, atY) && IsOn(land, atX, atY + 12);
                if (isOnLand && !IsNearTile(atX, atY, 16) && HasRoom(atX, atY))
                {
                    bool hides = m_Island.Tiles.Any(tile => Math.Abs(tile.X - atX) < 80 && tile.Y < atY && tile.Y > atY - 125);
                    string[] grove = hides
                        ? s_LowPlants
                        : s_Groves[(int)(MathF.Abs(MathF.Sin(atX / 310) + MathF.Cos(atY / 170)) * 2) % s_Groves.Length];
                    m_Things.Add(("Thing/" + grove[random.Next(grove.Length)], atX, atY, 0.85f + random.NextSingle() * 0.3f));
                }
            }
        }
    }

    // Adds small waves on the open sea.
    private void Ripple(SKBitmap land, SKBitmap beach)
    {
        var random = new Random(7);
        var area = m_Island.Area.Inset(-260);
        for (int i = 0; i < area.Width * area.Height / 26000; i++)
        {
            float x = area.Left + random.NextSingle() * area.Width;
            float y = area.Top + random.NextSingle() * area.Height;
            bool isNearLand = false;
            for (int k = 0; k < 8 && !isNearLand; k++)
            {
                var (sin, cos) = MathF.SinCos(k * MathF.Tau / 8);
                isNearLand = IsOn(land, x + cos * 130, y + sin * 80 - 40) || IsOn(beach, x + cos * 60, y + sin * 40);
            }

            if (!isNearLand)
            {
                m_Things.Add(($"Sea/wave{s_Waves[random.Next(s_Waves.Length)]}", x, y, 1));
            }
        }
    }

    private bool IsOn(SKBitmap land, float x, float y)
    {
        int column = (int)((x - m_Island.Area.Left) * c_Density);
        int row = (int)((y - m_Island.Area.Top) * c_Density);
        return column >= 0 && row >= 0 && column < land.Width && row < land.Height && land.GetPixel(column, row).Alpha > 200;
    }

    private bool IsNearTile(float x, float y, float distance)
    {
        float halfWidth = MapPictures.HalfWidth + distance;
        float halfHeight = MapPictures.HalfHeight + distance / 2;
        return m_Island.Tiles.Any(tile => Math.Abs(tile.X - x) / halfWidth + Math.Abs(tile.Y - y) / halfHeight < 1);
    }

    // Whether a plant here wouldn't hide a thing of the list.
    private bool HasRoom(float x, float y) =>
        !m_Listed.Any(thing => Math.Abs(thing.X - x) < 84 * thing.Size && y > thing.Y - 30 && y < thing.Y + 90);
}
