/*
 * Creates the floating buttons once and adapts them to whichever pool is shown. BuildSides runs
 * from Build and gives them fixed places, and ShowSides runs from ShowPool and decides which of
 * them are visible. ShowSides also opens the preview of the main prize by itself, once for each
 * pool, and remembers that in the preferences.
 */
namespace Vantry.Game;

// The buttons at the sides: packs, the exchange shop, a daily advert, and the upgrades of the pool's main prize.
public sealed partial class DrawCardMainForm
{
    private const int c_AdvertReward = 29000003;
    private const string c_PreviewKeyPrefix = "DrawCardOpenItemStart";

    private RoundButton m_BtnAds = null!;
    private RoundButton m_BtnShop = null!;
    private RoundButton m_BtnGift = null!;
    private RoundButton m_BtnExchange = null!;
    private RoundButton m_BtnPre = null!;
    private Surface RemaingTime = null!;
    private Text m_TimeText = null!;

    private void BuildSides()
    {
        // A side of 0 means the left edge and 1 the right, each with a margin of 30 inwards. The
        // height counts from c_Height, so a y of 124 ends up at 506 + 124 = 630.
        RoundButton Add(RoundButton button, string name, float side, float y, Action clicked)
        {
            button.Clicked += clicked;
            return m_Page.Overlay.Add(button.Named(name).AtAnchor(side, 0, side == 0 ? 30 : -30, c_Height + y));
        }

        m_BtnExchange = Add(
            new RoundButton("MainUI/Function/ItemShop", Texts.Get("Common/Btn/Exchange"), Theme.Calm),
            nameof(m_BtnExchange),
            0,
            124,
            DrawCardManager.C_PRIZE_POOL_SHOP
        );
        m_BtnShop = Add(
            new RoundButton("MainUI/Function/Shop", Texts.Get("Function/Shop"), Theme.Buy),
            nameof(m_BtnShop),
            0,
            246,
            static () => ChannelListManager.Instance.JumpUIForm(Way.ParcelCart, 0, 0)
        );
        // Takes the same place as m_BtnShop. They don't collide, because ShowSides shows one for
        // special pools and the other for the rest.
        m_BtnGift = Add(
            new RoundButton("Item/230104", Texts.Get("Pack/Title"), Theme.Buy),
            nameof(m_BtnGift),
            0,
            246,
            static () => GameEntry.UI.OpenUIForm(UIFormId.DrawCardShopForm)
        );
        m_BtnAds = Add(
            new RoundButton(CurrencyType.PrizeNormalPoints.Picture, Texts.Get("Advert/Title"), Theme.Go),
            nameof(m_BtnAds),
            1,
            124,
            OnClickAds
        );
        m_BtnAds.Add(Ui.Picture(AdMgr.Sign, 40).AtAnchor(1, 1, 6, 6));
        m_BtnPre = Add(
            new RoundButton(CurrencyType.Exp.Picture, Texts.Get("UI/DrawCard/Preview"), Theme.Calm),
            nameof(m_BtnPre),
            1,
            246,
            static () => OnClickBtnPre(Pool)
        );
        RemaingTime = Ui.Pill(CurrencyType.SpeedUpTime.Picture, "", 40).Named(nameof(RemaingTime));
        m_TimeText = RemaingTime.GetInChildren<Text>()!;
        m_Page.Add(RemaingTime.Sized(150, 40).AtAnchor(1, 1, -18, -100));
    }

    private void ShowSides(DRPrizePool pool)
    {
        m_BtnExchange.ActiveSelf = pool.ShopID != 0;
        m_BtnShop.ActiveSelf = !pool.Special;
        m_BtnGift.ActiveSelf = pool.Special;
        m_BtnAds.ActiveSelf = !pool.Special && GameEntry.AdMgr.CanPlayVideoByType(AdvertPurpose.Draws);
        m_BtnPre.ActiveSelf = pool.PreviewChain != 0;
        // The dot is tied to the path of one pool, such as "2.7.Shop" for tab 2 and pool 7, so the
        // dot of the previous pool has to go first or they would pile up.
        m_BtnGift.GetInChildren<DrawCardDot>()?.Destroy();
        m_BtnGift.Add(new DrawCardDot($"{pool.Tab}.{pool.ID}.Shop").AtAnchor(1, 1));
        string key = c_PreviewKeyPrefix + pool.ID;
        // The stored mark is the ID of the form that was opened, not a plain yes or no.
        if (pool.PreviewChain != 0 && DataFolder.Preferences.GetInt(key) != (int)UIFormId.ItemStarUpDetailsForm)
        {
            // The mark is written only when the delay fires, and the delay belongs to the scope of
            // the shown pool.
            m_WhileShown.Delay(
                0.2f,
                () =>
                {
                    DataFolder.Preferences.Set(key, (int)UIFormId.ItemStarUpDetailsForm);
                    OnClickBtnPre(pool);
                }
            );
        }
    }

    /// <summary>
    /// Opens the details at the row with one star of the pool's chain. Without such a chain or row,
    /// nothing opens.
    /// </summary>
    private static void OnClickBtnPre(DRPrizePool? pool)
    {
        if (
            ConfigDataManager.Instance.ChainItemDefDicts.GetValueOrDefault(pool?.PreviewChain ?? 0)?.Find(static row => row.Star == 1) is
            { } first
        )
        {
            GameEntry.UI.OpenUIForm(UIFormId.ItemStarUpDetailsForm, first.ID);
        }
    }

    /// <summary>
    /// Both outcomes are reported to the analytics, but only an advert that was seen claims the
    /// reward and hides the button. ShowSides decides anew whether it returns.
    /// </summary>
    private void OnClickAds() =>
        GameEntry.AdMgr.ShowRewardedVideo(
            "DrawCardAds",
            isSeen =>
            {
                ThinkingAnalyticsMgr.PlayAds("DrawCardAds", c_AdvertReward, isSeen);
                if (isSeen)
                {
                    GameEntry.AdMgr.NotifyGET_ADV_REWARD(AdvertPurpose.Draws);
                    m_BtnAds.ActiveSelf = false;
                }
            }
        );
}
