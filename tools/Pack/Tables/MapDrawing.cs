using System.Globalization;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Vantry.Packing;

/// <summary>
/// Reads a map that is drawn in a text file. Each cell has two characters: the fog area that covers it ("." for none, then 1 to 9, A to Z) and a sign.
/// Lines such as "sign g { columns }" explain the signs. "cell x y { columns }" adds to a single cell, "item id x,y x,y" puts an item onto some,
/// "place x y { columns }" is a cell beyond the tiles, and "corner x y" is the lower left cell.
/// </summary>
internal static class MapDrawing
{
    private const string c_AreaSigns = ".123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ";

    public static IEnumerable<JsonObject> ReadRows(string file, Problems problems)
    {
        var signs = new Dictionary<char, JsonObject>();
        var cells = new Dictionary<(int, int), List<JsonObject>>();
        List<JsonObject> places = [];
        List<string> drawing = [];
        int left = 0;
        int bottom = 0;
        int firstArea = 0;
        int number = 0;
        foreach (string line in File.ReadLines(file))
        {
            number++;
            string[] words = line.Split(' ', 4, StringSplitOptions.RemoveEmptyEntries);
            try
            {
                switch (words.FirstOrDefault())
                {
                    case null or ['#', ..]:
                        break;
                    case "corner":
                        left = ParseNumber(words[1]);
                        bottom = ParseNumber(words[2]);
                        break;
                    case "areas":
                        firstArea = ParseNumber(words[1]) - 1;
                        break;
                    case "sign":
                        signs[words[1][0]] = Columns(line);
                        break;
                    case "cell":
                        Cell(ParseNumber(words[1]), ParseNumber(words[2])).Add(Columns(line));
                        break;
                    case "place":
                        var beyond = Columns(line);
                        beyond["CoordX"] = ParseNumber(words[1]);
                        beyond["CoordY"] = ParseNumber(words[2]);
                        beyond["IsPierced"] = true;
                        places.Add(beyond);
                        break;
                    case "item":
                        foreach (
                            string[] place in line.Split(' ', StringSplitOptions.RemoveEmptyEntries).Skip(2).Select(each => each.Split(','))
                        )
                        {
                            Cell(ParseNumber(place[0]), ParseNumber(place[1])).Add(new JsonObject { ["ItemId"] = ParseNumber(words[1]) });
                        }

                        break;
                    default:
                        drawing.Add(line);
                        break;
                }
            }
            catch (Exception error) when (error is FormatException or IndexOutOfRangeException or ArgumentException or JsonException)
            {
                problems.Add($"{Path.GetFileName(file)}:line {number}", $"'{line}' can't be read.");
            }
        }

        for (int y = 0; y < drawing.Count; y++)
        {
            string line = drawing[drawing.Count - 1 - y];
            for (int x = 0; x + 1 < line.Length; x += 2)
            {
                if (line[x + 1] == ' ')
                {
                    continue;
                }

                int area = c_AreaSigns.IndexOf(line[x]);
                int cellX = left + x / 2;
                int cellY = bottom + y;
                if (area < 0 || !signs.TryGetValue(line[x + 1], out var sign))
                {
                    problems.Add($"{Path.GetFileName(file)}:{cellX},{cellY}", $"'{line[x..(x + 2)]}' has no meaning.");
                    continue;
                }

                var row = new JsonObject { ["CoordX"] = cellX, ["CoordY"] = cellY };
                if (area > 0)
                {
                    row["FogAreaId"] = firstArea + area;
                    row["Fog"] = $"fog{(uint)(cellX * 73856093 ^ cellY * 19349663) * 2654435761 >> 29}";
                }

                foreach (var (column, value) in sign.Concat(cells.Remove((cellX, cellY), out var own) ? own.SelectMany(each => each) : []))
                {
                    row[column] = value?.DeepClone();
                }

                yield return row;
            }
        }

        foreach (var beyond in places)
        {
            yield return beyond;
        }

        foreach (var (x, y) in cells.Keys)
        {
            problems.Add($"{Path.GetFileName(file)}:{x},{y}", "something lies here, but there is no ground.");
        }

        List<JsonObject> Cell(int x, int y) => cells.TryGetValue((x, y), out var columns) ? columns : cells[(x, y)] = [];
    }

    private static JsonObject Columns(string line) => JsonNode.Parse(line[line.IndexOf('{')..])!.AsObject();

    private static int ParseNumber(string text) => int.Parse(text, CultureInfo.InvariantCulture);
}
