using Vantry.Config;

namespace Vantry.Packing;

/// <summary>One value in the files that people edit: the row that it stands in, the path to it, the class that has the column, and the column.</summary>
internal readonly record struct Cell(string Row, string Path, string Owner, ColumnSchema Column)
{
    public string Place => $"{Row}:{Path}";
}
