/*
 * Checks that a worksheet turns into text without its first row and with line breaks in cells
 * escaped, and that a table creates the cells it is asked for.
 */
using Vantry.Config;

namespace Vantry.Tests.Config;

public sealed class ExcelTableTest
{
    [Theory]
    [InlineData("a b|c d|e f", "c,Type,d,\ne,Text,f")]
    [InlineData("a|b\nc|", "b\\nc,\nType,Text,")]
    [InlineData("", "")]
    public void Sheets_become_text(string cells, string text)
    {
        // Split would turn an empty text into one row with one empty cell, so the sheet without
        // rows needs its own case.
        string[][] rows = cells == "" ? [] : [.. cells.Split('|').Select(row => row.Split(' '))];
        Assert.Equal(
            text,
            ExcelTable.ExcelToText(
                new Worksheet("Sheet", rows.Length, rows.Length == 0 ? 0 : rows[0].Length, (row, column) => rows[row - 1][column - 1])
            )
        );
    }

    [Fact]
    public void Cells_appear_when_they_are_asked_for()
    {
        var table = new ExcelTable();
        Assert.Equal("", table.GetValue(5, 7));
        Assert.Equal((5, 7), (table.NumberOfRows, table.NumberOfColumns));
        var cell = table.GetCell(5, 7)!;
        cell.Type = ExcelTableCellType.Label;
        // SetValue without a type keeps the one set before.
        Assert.Same(cell, table.SetValue(5, 7, "x"));
        Assert.Equal(("x", ExcelTableCellType.Label), (cell.Value, cell.Type));
    }
}
