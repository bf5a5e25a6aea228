using Activity;

namespace Vantry.Game;

/// <summary>What coins of the pass are exchanged for, the newest first.</summary>
public sealed class BattlePassExchangeForm : PassStoreForm
{
    public BattlePassExchangeForm() : base(Texts.Say("兑换"), "1003", 4)
    {
    }

    protected override int Count => Season?.Bp1ShopList.Count ?? 0;
    protected override UINode CreateCell() => new BPExChangeItem();
    protected override void Bind(UINode cell, int index) => ((BPExChangeItem)cell).Init(Season!.Bp1ShopList[^(index + 1)]);
}

/// <summary>Something that coins of the pass are exchanged for.</summary>
public sealed class BPExChangeItem : ExChangeItemBase
{
    public void Init(ACTIVITY_BP1_SHOP data) => Init(GameResourceMgr.GetResourceName(data.ConfigId), data.ConfigId, data.Limit, data.BuyQuantity, data.Price, data.Id, data.PriceType, data.Quantity);

    protected override void Send(int id, int count) => BattlePassMgr.Instance.C_ACTIVITY_BP_SHOP_BUY(id, count);
}
