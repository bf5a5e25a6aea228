/*
 * Reads tab-separated text lazily: the first line that is neither empty nor a note names the
 * columns, and each later one becomes a TsvRow that finds its cells by these names.
 */
namespace Vantry.Packing;

/// <summary>Tables of text with a line of column names, edited by people. Lines that begin with "#" are notes.</summary>
internal static class Tsv
{
    public static IEnumerable<TsvRow> Read(string file)
    {
        string[]? columns = null;
        int number = 0;
        foreach (string line in File.ReadLines(file))
        {
            // Counts notes and empty lines too, so the number matches the one in an editor.
            number++;
            if (line.Length == 0 || line[0] == '#')
            {
                continue;
            }

            string[] cells = line.Split('\t');
            if (columns == null)
            {
                columns = cells;
                continue;
            }

            yield return new TsvRow(Path.GetFileName(file), number, columns, cells);
        }
    }
}

internal sealed record TsvRow(string File, int Line, string[] Columns, string[] Cells)
{
    public SKColor Color(string column) =>
        Colors.Parse(this[column]) ?? throw new InvalidDataException($"{File}, line {Line}: '{this[column]}' is no colour.");

    /// <summary>
    /// An unknown column and a line that ends too early both give "", so callers can't tell them
    /// from an empty cell.
    /// </summary>
    public string this[string column]
    {
        get
        {
            int i = Array.IndexOf(Columns, column);
            return i >= 0 && i < Cells.Length ? Cells[i] : "";
        }
    }
}
