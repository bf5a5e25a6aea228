using GameExpand;

namespace Vantry.Game;

/// <summary>Stores for what draws leave behind: enough of it, and the player chooses.</summary>
public sealed class ExChangeStoreForm : UGuiForm
{
    /// <summary>Of these stores among all that exchange.</summary>
    public const int Type = 1;

    private UINode m_Tabs = null!;
    private Text m_Time = null!;
    private ListView m_Goods = null!;
    private S_GET_STORE_SHOP_INFO? m_Shop;

    private static List<S_GET_STORE_SHOP_INFO> ShopInfo => ExchangeMgr.Instance.ShopInfo.GetValueOrDefault(Type) ?? [];
    private static Tables Tables => GameEntry.ConfigTable.Tables;

    protected override UINode Build()
    {
        var place = new Place(Texts.Get("UI/DrawCard/ExChangeStore/Title"), Backdrops.Picture("DrawCards/Place/Drawer"), 860) { Least = 680, Nearest = 1.12f, Close = Close };
        place.Stage.With(Ui.Hero(new ElfView("1005", ElfBody.Cute, 270), 2, 230).Stand(430, 470), Ui.Speech(Texts.Say("差一点，也算一点。"), 250, 96).Put(80, 200));
        place.Lay(Ui.Column(new UINode("Tabs").As(out m_Tabs).Sized(0, 64), Ui.Text("", Role.Soft, 0.5f).As(out m_Time).Sized(0, 30),
            new ListView(static () => new ExChangeItemBase(), Bind)
            {
                Columns = 4, Cell = new Vector2(ExChangeItemBase.c_Width, ExChangeItemBase.c_Height), Gap = 9, Inner = new Padding(4, 10, 4, 6)
            }.As(out m_Goods).Growing()));
        return place;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Shop = ShopInfo.Find(static shop => shop.ShopId == DrawCardManager.GetPool(DrawCardManager.Instance.CurrentPoolId)?.ShopID);
        InitTog();
        WhileOpen.Subscribe<GameTimerTickingEventArgs>(_ => SetTimer());
        WhileOpen.Subscribe<DrawCardTimeUpdateEntityEventArgs>(_ => Refill());
    }

    // The store that was open stays so, if it is still there.
    private void InitTog()
    {
        if (!Available)
        {
            return;
        }
        var shops = ShopInfo;
        int chosen = Math.Max(0, shops.FindIndex(shop => shop.ShopId == m_Shop?.ShopId));
        m_Tabs.DestroyChildren();
        var tabs = m_Tabs.Add(Ui.Tabs(i => OnSelectTog(shops[i]), [.. shops.Select(static shop => Texts.Get(Tables.DTStoreLabel[shop.ShopId].KeyName))]).Over());
        if (chosen < shops.Count)
        {
            tabs.Children.OfType<Toggle>().ElementAt(chosen).SetSilently(true);
            OnSelectTog(shops[chosen]);
        }
    }

    private void OnSelectTog(S_GET_STORE_SHOP_INFO shop)
    {
        m_Shop = shop;
        SetCurrencyDisplay(Tables.DTStoreLabel[shop.ShopId].CurrencyDisplay, new Vector2(0, 1), new Vector2(0, 1), new Vector2(100, 0));
        m_Goods.SetCount(shop.GoodsList.Count);
        SetTimer();
    }

    // Whoever waits for new goods sees them come.
    private void SetTimer()
    {
        int end = m_Shop == null ? 0 : m_Shop.EndAt > 0 ? m_Shop.EndAt : m_Shop.RefreshAt;
        m_Time.Value = end > 0 ? Texts.Get(m_Shop!.EndAt > 0 ? "Common/RemainTime" : "Common/RefreshTime") + TimeUtility.FormatNowLeftTime_DayCh(end) : "";
        if (end > 0 && !TimeUtility.JudgeTime(end) || ShopInfo.Exists(static shop => shop.EndAt > 0 && !TimeUtility.JudgeTime(shop.EndAt)))
        {
            Refill();
        }
    }

    private void Refill() => ExchangeMgr.Instance.C_GET_STORE_SHOP(Type, InitTog);

    private void Bind(UINode cell, int index)
    {
        var goods = m_Shop!.GoodsList[index];
        if (Tables.DTStoreProduct.GetOrDefault(goods.GoodsId) is { } row)
        {
            ((ExChangeItemBase)cell).Init(row, goods.PurchaseQuantity);
        }
    }
}
