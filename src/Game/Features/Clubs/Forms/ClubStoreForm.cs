using GameExpand;

namespace Vantry.Game;

/// <summary>A stall that takes what members earn in their club. What is sold out stands last.</summary>
public abstract class ClubStoreForm : UGuiForm
{
    // Three rows of goods.
    private const float c_Sheet = 892;

    private readonly List<STORE_SHOP_GOODS> goodsList = [];
    private ListView m_Goods = null!;
    private Text m_Time = null!;
    private S_GET_STORE_SHOP_INFO? shopInfo;

    protected abstract int shopType { get; }

    protected UINode Build(string title, Backdrop scenery, string keeper, string words)
    {
        var place = new Place(title, scenery.Over(0, c_Sheet - 70), c_Sheet) { Least = 430, Nearest = 1.12f, Close = Close };
        place.Stage.With(Ui.Hero(new ElfView(keeper, ElfBody.Cute, 260), 2, 220).Stand(440, 426), Ui.Speech(words, 230, 96).Put(110, 120));
        place.Lay(Ui.Column(Ui.Text("", Role.Soft, 0.5f).As(out m_Time).Sized(0, 30), new ListView(static () => new ExChangeItemBase(), Bind)
        {
            Columns = 4, Cell = new Vector2(ExChangeItemBase.c_Width, ExChangeItemBase.c_Height), Gap = 9, Inner = new Padding(4, 16, 4, 6)
        }.As(out m_Goods).Growing()));
        return place;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        InitPageInfo();
        SetTicking();
        WhileOpen.Subscribe<GameTimerTickingEventArgs>(_ => SetTicking());
        WhileOpen.Subscribe<ClubDeletedEventArgs>(_ => Close());
    }

    private static DRStoreProduct? RowOf(STORE_SHOP_GOODS goods) => GameEntry.ConfigTable.Tables.DTStoreProduct.GetOrDefault(goods.GoodsId);

    private void InitPageInfo()
    {
        if (!Available)
        {
            return;
        }
        shopInfo = ExchangeMgr.Instance.ShopInfo.GetValueOrDefault(shopType)?.FirstOrDefault();
        var goods = shopInfo?.GoodsList.Where(static each => RowOf(each) != null).ToLookup(static each => each.PurchaseQuantity >= RowOf(each)!.Max);
        goodsList.Clear();
        goodsList.AddRange(goods?[false].Concat(goods[true].Reverse()) ?? []);
        m_Goods.SetCount(goodsList.Count, true);
    }

    private void Bind(UINode cell, int index)
    {
        ((ExChangeItemBase)cell).Init(RowOf(goodsList[index])!, goodsList[index].PurchaseQuantity);
    }

    // Whoever waits for new goods sees them come.
    private void SetTicking()
    {
        if (shopInfo is not { } shop)
        {
            return;
        }
        int end = shop.EndAt > 0 ? shop.EndAt : shop.RefreshAt;
        m_Time.Value = end < 1 ? "" : (shop.EndAt > 0 ? "" : Texts.Get("Common/RefreshTime")) + TimeUtility.FormatNowLeftTime_DayCh(end);
        if (end < 1 || TimeUtility.JudgeTime(end))
        {
            return;
        }
        if (shop.EndAt > 0)
        {
            Close();
        }
        else
        {
            ExchangeMgr.Instance.C_GET_STORE_SHOP(shopType, InitPageInfo);
        }
    }
}

/// <summary>The club's stall, for ribbons.</summary>
public sealed class SocialClubExchangeForm : ClubStoreForm
{
    protected override int shopType => 2;

    protected override UINode Build() => Build(Texts.Say("屿社商店"), SocialPlaces.Boathouse(Theme.Buy), "1005", Texts.Say("全是手工缠的。"));
}

/// <summary>The contest's stall, for its coins.</summary>
public sealed class ClubCompeteExchangeForm : ClubStoreForm
{
    protected override int shopType => 3;

    protected override UINode Build() => Build(Texts.Say("竞赛商店"), SocialPlaces.Harbour, "1008", Texts.Say("有点湿，都是赢来的。"));
}
