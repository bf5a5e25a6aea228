/*
 * Lists the season's packs in a grid of three columns and passes purchases on to BattlePassMgr.
 * Count and Bind read the same pack list, so an index given to Bind has to be below Count.
 */
namespace Vantry.Game;

/// <summary>The shop of the season's pass.</summary>
public sealed class BattlePassShopForm : PassStoreForm
{
    public BattlePassShopForm()
        : base(Texts.Get("Function/ItemShop"), Species.Honeybop) { }

    protected override int Count => Season?.Bp1PackList.Count ?? 0;

    protected override ListView CreateGoods() =>
        new(static () => new BattlePassShopItem(), Bind)
        {
            Columns = 3,
            CellSize = new Vector2(ShopBaseItem.c_Width, ShopBaseItem.c_Height),
            Gap = 9,
            ContentPadding = new Padding(10, 10, 4, 6),
        };

    /// <summary>
    /// Cells are filled by index with fresh pack data. Without a season Count is 0, which leaves no
    /// index to bind and makes the null-forgiving access below hold.
    /// </summary>
    private static void Bind(UINode cell, int index)
    {
        var pack = Season!.Bp1PackList[index];
        ((BattlePassShopItem)cell).OnInit(
            "BPShopAds",
            new SeverShopData(pack.Id, pack.BuyCount) { Image = pack.Image },
            BattlePassMgr.Instance.StartNode_BP
        );
    }
}

/// <summary>A pack in the season's shop.</summary>
public sealed class BattlePassShopItem : ShopBaseItem
{
    protected override void CallBuyHandle(SeverShopData pack, int count) => BattlePassMgr.Instance.BPShopCallBuyPack(pack.Id, count);
}
