using System.Text;

namespace Vantry.Packing;

/// <summary>One picture: its name, the room that it may take around its origin, and how it is drawn.</summary>
internal sealed record Picture(string Name, SKRect Area, Action<SKCanvas> Draw);

/// <summary>Pictures that are shown together, and so share pages. The recipe is all that they are made from beside the code.</summary>
internal sealed record Album(string Name, string Recipe, Action<SpriteSheet> Draw)
{
    public static Album Of(string name, IEnumerable<TsvRow> rows, IEnumerable<Picture> pictures)
    {
        string recipe = string.Join('\n', rows.Select(row => string.Join('\t', row.Cells)));
        return new Album(name, recipe, sheet =>
        {
            foreach (var picture in pictures)
            {
                sheet.Bake(picture.Name, picture.Area, picture.Draw);
            }
        });
    }

    /// <summary>Draws the album and returns its part of the list of pictures.</summary>
    public string Bake(string name, Output output)
    {
        using var sheet = new SpriteSheet();
        Draw(sheet);
        return SpriteFile.Write(sheet, name, output.Write);
    }

    /// <summary>The part of an earlier list that belongs to the album of this name.</summary>
    public static string ListOf(string list, string name)
    {
        var part = new StringBuilder();
        bool isIn = false;
        foreach (string line in list.Split('\n', StringSplitOptions.RemoveEmptyEntries))
        {
            isIn = line[0] == '\t' ? isIn : line.StartsWith(name, StringComparison.Ordinal);
            if (isIn)
            {
                part.Append(line).Append('\n');
            }
        }
        return part.ToString();
    }
}
