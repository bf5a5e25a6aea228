using Vantry.Config;

namespace Vantry.Packing;

/// <summary>A value in the edited files: its row, its path in the row, the class that owns the column, and the column.</summary>
internal readonly record struct Cell(string Row, string Path, string Owner, ColumnSchema Column)
{
    public string Place => $"{Row}:{Path}";
}
