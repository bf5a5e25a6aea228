/*
 * Builds the market's page, the rows of its shop and the form that sells packs. The constructor
 * lays out the lasting nodes once, OnOpen fills in what depends on the week and starts following
 * events, and RefreshView renews products and offers. A purchase goes from an item to
 * WeeklyRoutineActivity, whose reply changes the shared rows and raises the event that leads back
 * to RefreshView. The two skins differ in the number they pass, which selects the title.
 */
using Activity;
using CommonMap;

namespace Vantry.Game;

/// <summary>The page of the weekly market: three special offers, and a shop with the other products.</summary>
public abstract class WeeklyRoutineView : ActivityUISubView
{
    private const float c_SheetHeight = 910;
    private const float c_TreasureHeight = 262;

    private readonly UINode m_Behind;
    private readonly UINode m_Words;
    private readonly UINode CurrencyParent;
    private readonly WeeklyRoutineSpecialItem[] specialItems = [new(), new(), new()];
    private readonly Shelves ExchangeAdapter;
    private readonly RoundButton m_Shop;
    /// <summary>
    /// The sorted products that the shelves read by position. Replace the list and call SetCount
    /// together, or the shelves may ask for a position that the list doesn't have.
    /// </summary>
    private List<ACTIVITY_WEEK_NORMAL_SHOP> m_Wares = [];

    protected WeeklyRoutineView(int skin)
    {
        var page = Add(
            new ScenePage(
                Texts.Get($"Function/WeeklyNormalActivity_{skin}"),
                new UINode("Behind").As(out m_Behind).Stretched(),
                c_SheetHeight
            )
            {
                Close = CloseForm,
            }
        );
        page.Add(TimeLeft().FromTopLeft(18, 24));
        page.Add(new UINode("CurrencyParent").As(out CurrencyParent).FromTopLeft(24, 78, 144, 38));
        page.Scene.Add(new UINode("Words").As(out m_Words).FromTopLeft(0, 0, 750, 420));
        page.Overlay.With(
            new RoundButton("Activity/Icon/WeeklyNormalActivity", Texts.Get("Function/ItemShop"), Theme.Buy)
                .As(out m_Shop)
                .Named("BtnShop")
                .OnClicked(OpenShopForm)
                .FromTopLeft(640, 116),
            new RoundButton("HUD/help", Texts.Get("Common/Btn/How"), Theme.Calm)
                .Named("BtnHelp")
                .OnClicked(OpenHelpForm)
                .FromTopLeft(26, 136)
        );
        for (int i = 0; i < specialItems.Length; i++)
        {
            // The offers start at 34, 264 and 494. With a width of 222 they leave gaps of 8, and
            // the last one ends at 716, level with the right edge of the shelves (34 + 682).
            page.Sheet.Add(specialItems[i].FromTopLeft(34 + i * 230, 22, 222, c_TreasureHeight));
        }

        ExchangeAdapter = new Shelves(
            static () => new WeeklyRoutineExchangeItem(),
            (ware, i) => ((WeeklyRoutineExchangeItem)ware).Init(m_Wares[i], (int)Activity.ActivityInfo!.currency)
        );
        // The shelves start at 292, which is 30 below the height of the offers, and are 612 - Foot
        // high. They therefore end at 904 - Foot, 6 short of the sheet's height less Foot.
        page.Sheet.Add(ExchangeAdapter.FromTopLeft(34, 30 + c_TreasureHeight, 682, c_SheetHeight - Foot - c_TreasureHeight - 36));
    }

    private static WeeklyRoutineActivity Activity => ActivityMgr.Instance.Get<WeeklyRoutineActivity>();

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var info = Activity.ActivityInfo!;
        // The node outlives a closing of the page, so the old picture is removed first; otherwise
        // pictures would pile up with each opening. The same holds for the words below.
        m_Behind.DestroyChildren();
        m_Behind.Add(EventScenes.Above($"ZarIrIzezaZov/week{info.Scene}", c_SheetHeight));
        m_Words.DestroyChildren();
        m_Words.Add(Ui.Card().FromTopLeft(36, 296, 678, 118).With(Ui.BalancedText(info.text, 630, Role.Note).AtAnchor(0.5f, 0.5f)));
        WhileOpen.OpenUISubView(
            UISubViewId.CommonCurrencyOrPropsColumn,
            new CommonCurrencyOrPropsColumnParam(info.currency, CurrencyParent, new Vector2(0.5f), new Vector2(0.5f), default)
        );
        WhileOpen.OpenUISubView(
            UISubViewId.CommonRedDotUI,
            new CommonRedDotUIParam(m_Shop, "Shop") { StartNode = Activity.RedDot, Corner = new Vector2(4, 4) }
        );
        for (int i = 0; i < specialItems.Length; i++)
        {
            // With two offers, the third item gets null and hides itself. Offers beyond the third
            // aren't shown.
            specialItems[i].OnOpen((int)info.currency, info.greatRewardList.ElementAtOrDefault(i), OnExchangeItem);
        }

        // The view shows what the player can pay for.
        WhileOpen.Follow<CurrencyUpdateEventArgs>(RefreshView);
        // A purchase changes the rows in place, so this event is what makes the page read them
        // again.
        WhileOpen.Follow<WeeklyRoutineExchangeUpdatePureEventArgs>(RefreshView);
        // The shelves get their first count here; until then only the special offers are filled.
        RefreshView();
    }

    protected override void RefreshView()
    {
        if (Activity.ActivityInfo is { } info)
        {
            // Sorts into a new list, so the order of the activity's own list stays as it is.
            m_Wares = [.. info.shopList.OrderBy(static ware => ware.IndexId)];
            ExchangeAdapter.SetCount(m_Wares.Count, keepsPlace: true);
            // Zip stops at the shorter side, so items without an offer are left alone. Refresh
            // doesn't touch the figure, which lets a running purchase animation go on.
            foreach (var (item, great) in specialItems.Zip(info.greatRewardList))
            {
                item.Refresh(great);
            }
        }
    }

    /// <summary>
    /// The gains wait for c_ExchangeTime, so that the reward appears when the cover's animation is
    /// over. RewardInfo is set, since only an item that was given an offer is shown and can be
    /// pressed.
    /// </summary>
    private void OnExchangeItem(WeeklyRoutineSpecialItem item) =>
        Activity.C_ACTIVITY_WEEK_NORMAL_GREAT(
            item.RewardInfo!.IndexId,
            gains =>
            {
                item.PlayExchangeAnima();
                ShowAfter(WeeklyRoutineSpecialItem.c_ExchangeTime, gains);
            }
        );

    private static void OpenShopForm()
    {
        if (TimeUtility.JudgeTime(Activity.ActivityInfo?.EndTime ?? 0))
        {
            GameEntry.UI.OpenUIForm(UIFormId.WeeklyRoutineShopForm);
        }
    }

    /// <summary>
    /// The help text follows the skin sent by the server: a ReskinType of 2 opens
    /// "WeeklyActivity_2".
    /// </summary>
    private static void OpenHelpForm() =>
        GameEntry.UI.OpenUIForm(UIFormId.GameplayDetailsForm, $"WeeklyActivity_{Activity.ActivityInfo?.ReskinType}");
}

/// <summary>The market at night, with lanterns.</summary>
public sealed class WeeklyNormalActivityView_1() : WeeklyRoutineView(1);

/// <summary>The market by day, on the lawn.</summary>
public sealed class WeeklyNormalActivityView_2() : WeeklyRoutineView(2);

/// <summary>A product in the market's shop.</summary>
public sealed class WeeklyRoutineExchangeItem : ExChangeItemBase
{
    /// <summary>
    /// IndexId identifies the row in the purchase request, while ConfigId says what is sold and
    /// also supplies the name.
    /// </summary>
    public void Init(ACTIVITY_WEEK_NORMAL_SHOP data, int currency) =>
        Init(
            GameResourceMgr.GetResourceName(data.ConfigId),
            data.ConfigId,
            data.Limit,
            data.BuyCount,
            data.NeedQuantity,
            data.IndexId,
            currency,
            data.Quantity
        );

    protected override void Send(int id, int count) =>
        ActivityMgr.Instance.Get<WeeklyRoutineActivity>().C_ACTIVITY_WEEK_NORMAL_SHOP_BUY(id, count);
}

/// <summary>
/// Sells the activity's packs; the products of shopList are bought on the page itself.
/// </summary>
public sealed class WeeklyRoutineShopForm()
    : ActivityShopForm(
        Texts.Get("Function/ItemShop"),
        Scenery.Evening,
        Species.Skeinlet,
        Texts.Get("UI/WeeklyActivity/NotForGrass"),
        "WeeklyRoutineShopAds"
    )
{
    protected override ActivityBase Activity => ActivityMgr.Instance.Get<WeeklyRoutineActivity>();
    protected override ActivityPacks Packs => ActivityMgr.Instance.Get<WeeklyRoutineActivity>().Packs;
}
