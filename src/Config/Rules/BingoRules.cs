namespace Vantry.Config;

/// <summary>A card of orders with five rows of three. Orders are counted from 1, row by row.</summary>
public static class BingoRules
{
    public const int Rows = 5;
    public const int Columns = 3;
    public const int Orders = Rows * Columns;

    public static int RowOf(int order) => (order - 1) / Columns + 1;
    public static int ColumnOf(int order) => (order - 1) % Columns + 1;

    public static bool IsRowFull(int row, ICollection<int> handedIn) => Enumerable.Range(1, Orders).Where(order => RowOf(order) == row).All(handedIn.Contains);
    public static bool IsColumnFull(int column, ICollection<int> handedIn) => Enumerable.Range(1, Orders).Where(order => ColumnOf(order) == column).All(handedIn.Contains);

    /// <summary>Whether an order is in a row or a column that is complete.</summary>
    public static bool IsInLine(int order, ICollection<int> handedIn) => IsRowFull(RowOf(order), handedIn) || IsColumnFull(ColumnOf(order), handedIn);
}
