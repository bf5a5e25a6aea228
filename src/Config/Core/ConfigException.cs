namespace Vantry.Config;

/// <summary>A table that can't be used. It names the file, the row and the column with the mistake.</summary>
public sealed class ConfigException(string message, string file = "", string row = "", string column = "") : Exception(message)
{
    public string File { get; internal set; } = file;

    /// <summary>The row's number, counted from 1, and the value of its first column.</summary>
    public string Row { get; internal set; } = row;

    /// <summary>The column, with those that contain it, such as "CombosObj2.Para".</summary>
    public string Column { get; private set; } = column;

    public override string Message =>
        $"Configuration table {File}{(Row == "" ? "" : $", row {Row}")}{(Column == "" ? "" : $", column {Column}")}: {base.Message}";

    internal void PrependColumn(string column)
    {
        if (column != "" && column != Column)
        {
            Column = Column == "" ? column : $"{column}.{Column}";
        }
    }
}
