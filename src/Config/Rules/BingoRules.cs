namespace Vantry.Config;

/// <summary>A card of orders with five rows of three. Orders are counted from 1, row by row.</summary>
public static class BingoRules
{
    public const int RowCount = 5;
    public const int ColumnCount = 3;
    public const int OrderCount = RowCount * ColumnCount;

    public static int RowOf(int order) => (order - 1) / ColumnCount + 1;

    public static int ColumnOf(int order) => (order - 1) % ColumnCount + 1;

    public static bool IsRowFull(int row, ICollection<int> handedIn) =>
        Enumerable.Range(1, OrderCount).Where(order => RowOf(order) == row).All(handedIn.Contains);

    public static bool IsColumnFull(int column, ICollection<int> handedIn) =>
        Enumerable.Range(1, OrderCount).Where(order => ColumnOf(order) == column).All(handedIn.Contains);

    /// <summary>Whether an order is in a row or a column that is complete.</summary>
    public static bool IsInLine(int order, ICollection<int> handedIn) =>
        IsRowFull(RowOf(order), handedIn) || IsColumnFull(ColumnOf(order), handedIn);
}
