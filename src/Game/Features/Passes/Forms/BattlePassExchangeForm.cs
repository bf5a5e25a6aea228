using Activity;

namespace Vantry.Game;

/// <summary>Exchanges coins of the pass. The newest goods come first.</summary>
public sealed class BattlePassExchangeForm : PassStoreForm
{
    public BattlePassExchangeForm()
        : base(Texts.Get("Common/Btn/Exchange"), Species.Skeinlet) { }

    protected override int Count => Season?.Bp1ShopList.Count ?? 0;

    protected override ListView CreateGoods() =>
        new Shelves(static () => new BPExChangeItem(), static (ware, i) => ((BPExChangeItem)ware).Init(Season!.Bp1ShopList[^(i + 1)]));
}

/// <summary>A product that is exchanged for coins of the pass.</summary>
public sealed class BPExChangeItem : ExChangeItemBase
{
    public void Init(ACTIVITY_BP1_SHOP data) =>
        Init(
            GameResourceMgr.GetResourceName(data.ConfigId),
            data.ConfigId,
            data.Limit,
            data.BuyQuantity,
            data.Price,
            data.Id,
            data.PriceType,
            data.Quantity
        );

    protected override void Send(int id, int count) => BattlePassMgr.Instance.C_ACTIVITY_BP_SHOP_BUY(id, count);
}
