namespace Vantry.Config;

/// <summary>A table that can't be used: names the file, the row and the column, so that whoever edits it finds the place.</summary>
public sealed class ConfigException(string message, string file = "", string row = "", string column = "") : Exception(message)
{
    public string File { get; internal set; } = file;

    /// <summary>The row's number, counted from 1, and its first column.</summary>
    public string Row { get; internal set; } = row;

    public string Column => column;

    public override string Message =>
        $"Configuration table {File}{(Row == "" ? "" : $", row {Row}")}{(Column == "" ? "" : $", column {Column}")}: {base.Message}";
}
