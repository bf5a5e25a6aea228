using System.Text;

namespace Vantry.Config;

/// <summary>One sheet of a workbook: its size, and the value of each cell by row and column, counted from 1.</summary>
public sealed record Worksheet(string Name, int Rows, int Columns, Func<int, int, object?> Value);

public enum ExcelTableCellType
{
    None,
    TextField,
    Label,
    Popup,
}

public sealed class ExcelTableCell(int row, int column, string value)
{
    public int RowIndex => row;
    public int ColumnIndex => column;
    public string Value { get; set; } = value;

    /// <summary>The choices of a pop-up cell.</summary>
    public List<string> ValueSelected { get; set; } = [];
    public float width { get; set; } = 50;
    public ExcelTableCellType Type { get; set; } = ExcelTableCellType.TextField;
}

/// <summary>A sparse grid of text cells for editing tables. Rows and columns are counted from 1.</summary>
public sealed class ExcelTable
{
    private readonly Dictionary<int, Dictionary<int, ExcelTableCell>> m_Cells = [];

    public ExcelTable() { }

    public ExcelTable(Worksheet sheet)
    {
        TableName = sheet.Name;
        for (int row = 1; row <= sheet.Rows; row++)
        {
            for (int column = 1; column <= sheet.Columns; column++)
            {
                SetValue(row, column, sheet.Value(row, column)?.ToString() ?? "");
            }
        }
    }

    public string TableName { get; set; } = "";
    public int NumberOfRows { get; private set; }
    public int NumberOfColumns { get; private set; }

    public ExcelTableCell SetValue(int row, int column, string value)
    {
        CorrectSize(row, column);
        if (!m_Cells.TryGetValue(row, out var cells))
        {
            cells = [];
            m_Cells.Add(row, cells);
        }

        if (cells.TryGetValue(column, out var cell))
        {
            cell.Value = value;
        }
        else
        {
            cell = new ExcelTableCell(row, column, value);
            cells.Add(column, cell);
        }

        return cell;
    }

    public ExcelTableCell? GetCell(int row, int column) => m_Cells.GetValueOrDefault(row)?.GetValueOrDefault(column);

    /// <summary>The text of a cell. If there is no cell, an empty one is created.</summary>
    public string GetValue(int row, int column) => (GetCell(row, column) ?? SetValue(row, column, "")).Value;

    public void CorrectSize(int row, int column)
    {
        NumberOfRows = Math.Max(NumberOfRows, row);
        NumberOfColumns = Math.Max(NumberOfColumns, column);
    }

    public void SetCellTypeRow(int row, ExcelTableCellType type)
    {
        foreach (var cell in m_Cells.GetValueOrDefault(row)?.Values ?? Enumerable.Empty<ExcelTableCell>())
        {
            cell.Type = type;
        }
    }

    public void SetCellTypeColumn(int column, ExcelTableCellType type, List<string>? choices = null)
    {
        foreach (var cells in m_Cells.Values)
        {
            if (cells.TryGetValue(column, out var cell))
            {
                cell.Type = type;
                cell.ValueSelected = choices ?? cell.ValueSelected;
            }
        }
    }

    public void ShowLog(Action<string> log)
    {
        var text = new StringBuilder();
        for (int row = 1; row <= NumberOfRows; row++)
        {
            for (int column = 1; column <= NumberOfColumns; column++)
            {
                text.Append(GetValue(row, column)).Append(' ');
            }

            text.Append('\n');
        }

        log(text.ToString());
    }

    /// <summary>The sheet without its first row, as comma-separated text. A column is added that distinguishes the row of types from rows of text.</summary>
    public static string ExcelToText(Worksheet sheet)
    {
        var text = new StringBuilder();
        for (int row = 2; row <= sheet.Rows; row++)
        {
            for (int column = 1; column <= sheet.Columns; column++)
            {
                text.Append((sheet.Value(row, column)?.ToString() ?? "").Replace("\r\n", "\\n").Replace("\n", "\\n"));
                if (column < sheet.Columns)
                {
                    text.Append(',');
                }
                else if (row < sheet.Rows)
                {
                    text.Append(",\n");
                }

                if (column == 1)
                {
                    text.Append(row == 2 ? "Type," : "Text,");
                }
            }
        }

        return text.ToString();
    }
}
