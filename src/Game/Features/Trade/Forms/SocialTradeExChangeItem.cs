/*
 * Draws the goods that can be bought with the market's currency, several to a row.
 * SocialTradeExchangeGroupHolder makes a fixed set of items once and refills them through
 * UpdataData whenever its row gets another model. Each item passes its product to the base class,
 * which calls Send with the ID and count to buy, and Send forwards them to SocialTradeMgr.
 */
using Activity;

namespace Vantry.Game;

/// <summary>A product on the exchange table. Some need a higher level of the stall.</summary>
public sealed class SocialTradeExChangeItem : ExChangeItemBase
{
    public void Init(ACTIVITY_SOCIAL_MERCHANT_EXCHANGE_PRODUCT goods)
    {
        // The stall's level must reach the product's level: at level 2 a product of level 3 hides
        // its name and is locked with the level it needs.
        bool isOpen = SocialTradeMgr.Instance.Level >= goods.Level;
        Init(
            isOpen ? GameResourceMgr.GetResourceName(goods.ConfigId) : Texts.Get("Common/NotOpenYet"),
            goods.ConfigId,
            goods.Limit,
            goods.BuyCount,
            goods.Price,
            goods.Id,
            (int)CurrencyType.YuanBao,
            goods.Count,
            !isOpen
        );
        if (!isOpen)
        {
            Lock(Texts.Get("UI/SocialTrade/StallLevel", goods.Level));
        }
    }

    protected override void Send(int id, int count) =>
        SocialTradeMgr.Instance.C_ACTIVITY_SOCIAL_MERCHANT_EXCHANGE_BUY(
            id,
            count,
            static (sold, bought) =>
                ThinkingAnalyticsMgr.SocialTradeBuy(
                    sold,
                    bought,
                    (SocialTradeMgr.Instance.CurProductList.Find(goods => goods.Id == sold)?.Price ?? 0) * bought
                )
        );
}

/// <summary>A row of products.</summary>
internal sealed class SocialTradeExchangeGroupHolder : UINode
{
    private readonly SocialTradeExChangeItem[] m_Items =
    [
        .. Enumerable.Range(0, SocialTradeMgr.c_GoodsPerRow).Select(static _ => new SocialTradeExChangeItem()),
    ];

    public SocialTradeExchangeGroupHolder()
        : base(nameof(SocialTradeExchangeGroupHolder))
    {
        Add(StoreItemGrideHolder.Board(StoreItemGrideHolder.c_Places));
        var row = Ui.Row(m_Items);
        row.Gap = 40;
        row.MainAlign = Align.Center;
        Add(row.Stretched());
    }

    public void UpdataData(SocialTradeExchangeGroupModel model)
    {
        for (int i = 0; i < m_Items.Length; i++)
        {
            // Rows are reused, so leftover places must be hidden. With 2 models the items from
            // index 2 on are switched off, and the check also keeps the index within the list.
            m_Items[i].ActiveSelf = i < model.models.Count;
            if (i < model.models.Count)
            {
                m_Items[i].Init(model.models[i]);
            }
        }
    }
}
