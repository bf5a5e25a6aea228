namespace Vantry.Game;

/// <summary>A list of goods on shelves, four on each.</summary>
public sealed class Shelves : ListView
{
    // A store has at least this many shelves, even if some are empty.
    private const int c_MinShelves = 3;
    private const float c_EmptyShelfHeight = 150;

    private readonly Stock m_Stock;

    /// <param name="bind">Fills a place with the product of the given index.</param>
    public Shelves(Func<Ware> create, Action<Ware, int> bind)
        : this(create, bind, new Stock()) { }

    private Shelves(Func<Ware> create, Action<Ware, int> bind, Stock stock)
        : base(() => new StoreItemGrideHolder(create), (row, i) => ((StoreItemGrideHolder)row).UpdataData(i, stock.Count, bind))
    {
        m_Stock = stock;
        CellSize = new Vector2(0, Ware.c_Height);
        Gap = 0;
        ContentPadding = new Padding(0, 8, 0, 8);
        // The last shelf needs no room for prices if it is empty.
        HeightOf = line =>
            line == c_MinShelves - 1 && stock.Count <= line * StoreItemGrideHolder.c_Places ? c_EmptyShelfHeight : Ware.c_Height;
    }

    /// <param name="count">The number of goods.</param>
    public override void SetCount(int count, bool keepsPlace = false)
    {
        m_Stock.Count = count;
        base.SetCount(
            count == 0 ? 0 : Math.Max(c_MinShelves, (count + StoreItemGrideHolder.c_Places - 1) / StoreItemGrideHolder.c_Places),
            keepsPlace
        );
    }

    /// <summary>Shows a product once, as <see cref="ListView.ShowRow"/> does with its shelf.</summary>
    public void ShowProduct(int index) => ShowRow(index / StoreItemGrideHolder.c_Places);

    private sealed class Stock
    {
        public int Count { get; set; }
    }
}

/// <summary>A shelf with room for four.</summary>
public sealed class StoreItemGrideHolder : UINode
{
    public const int c_Places = 4;

    private readonly Ware[] list_trans;

    public StoreItemGrideHolder(Func<Ware> create)
        : base("Shelf")
    {
        Add(Board(c_Places));
        list_trans =
        [
            .. Enumerable.Range(0, c_Places).Select(i => Add(create().AtAnchor(0.5f, 1, (i - (c_Places - 1) / 2f) * Ware.c_Width))),
        ];
    }

    /// <summary>The board of a shelf.</summary>
    public static UINode Board(int places) =>
        new Surface("Board", PageSurfaces.Shelf, 24).Sized(places * Ware.c_Width, 36).AtAnchor(0.5f, 1, 0, -110);

    /// <param name="line">The index of the shelf.</param>
    /// <param name="count">The number of all goods.</param>
    public void UpdataData(int line, int count, Action<Ware, int> bind)
    {
        for (int i = 0; i < c_Places; i++)
        {
            int goods = line * c_Places + i;
            list_trans[i].ActiveSelf = goods < count;
            if (goods < count)
            {
                bind(list_trans[i], goods);
            }
        }
    }
}
