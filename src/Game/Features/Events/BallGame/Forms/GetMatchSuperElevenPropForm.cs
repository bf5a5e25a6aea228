/*
 * Offers one kind of ball game item, chosen by the currency that the opener passes. OnOpen stores
 * it in m_PropType and fills the title and icon, and ShowAdvert sets the advert part, again after
 * each change of the activity. A watched advert is reported to the activity under that currency,
 * while the other button leads to the packs.
 */
namespace Vantry.Game;

/// <summary>Offers energy or tools for the ball game: one for an advert each day, more in packs.</summary>
public sealed class GetMatchSuperElevenPropForm : UGuiForm
{
    private Window m_Window = null!;
    private Image m_Icon = null!;
    private TextButton m_BtnAd = null!;
    private TextButton m_BtnNotAd = null!;
    private Text m_TxtAdNum = null!;
    private CurrencyType m_PropType;

    private static MatchSuperElevenActivity Activity => ActivityMgr.Instance.Get<MatchSuperElevenActivity>();

    protected override UINode Build()
    {
        m_Window = Ui.Window(
            "",
            600,
            560,
            Ui.Column(
                Ui.Row(Ui.Spacer(), new Image().As(out m_Icon).Sized(170), Ui.Spacer()),
                Ui.Text("", Role.Soft, 0.5f).As(out m_TxtAdNum).Sized(0, 34),
                Ui.Stack(
                        Ui.Button(Texts.Get("UI/MatchSuperEleven/WatchAdvert"), Theme.Buy, OnBtnAd, AdMgr.Sign).As(out m_BtnAd).Stretched(),
                        Ui.Button(Texts.Get("Common/MoreTomorrow"), Theme.Stone).As(out m_BtnNotAd).Stretched()
                    )
                    .Sized(0, 88),
                Ui.Button(Texts.Get("UI/MatchSuperEleven/SeePacks"), Theme.Calm, OnBtnPack).Named("BtnPack").Sized(0, 88)
            ),
            Close
        );
        // This button only tells the player to come back tomorrow. It lies in the same place as
        // the advert button, and ShowAdvert swaps the two.
        m_BtnNotAd.IsEnabled = false;
        return AnimatePanel(m_Window.FitHeight(300).AtAnchor(0.5f, 0.5f));
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // The opener must pass a CurrencyType: null or another type makes this unboxing throw.
        m_PropType = (CurrencyType)userData!;
        m_Window.Title = GameResourceMgr.GetResourceName((int)m_PropType);
        m_Icon.Sprite = Sprites.Get(UIExtension.GetUIEntityAssetName((int)m_PropType));
        ShowAdvert();
        WhileOpen.Follow(static it => Activity.Changed += it, static it => Activity.Changed -= it, ShowAdvert);
    }

    private void ShowAdvert()
    {
        // An advert number below 1 counts as 1, so a currency for which AdvertOf gives 0 shares
        // the daily advert 1. The text then shows 1 of 1 before that advert is seen, and 0 of 1
        // after.
        bool isSeen = Activity.ViewedAds.Contains(Math.Max(1, BallRules.AdvertOf(m_PropType)));
        m_BtnAd.ActiveSelf = !isSeen;
        m_BtnNotAd.ActiveSelf = isSeen;
        m_TxtAdNum.Value = Texts.Get("UI/MatchSuperEleven/EverydayOneTimes", isSeen ? 0 : 1, 1);
    }

    private void OnBtnAd()
    {
        // The callback runs after the advert, so it uses the currency from the moment of the tap,
        // even if m_PropType has changed by then.
        var type = m_PropType;
        string tag = $"MatchSuperElevenProp_{m_PropType}";
        GameEntry.AdMgr.ShowRewardedVideo(
            tag,
            isWatched =>
            {
                // Both outcomes are counted, but only a watched advert gives the item and closes
                // the form. After a broken-off one the form stays open for another try.
                ThinkingAnalyticsMgr.PlayAds(tag, 0, isWatched);
                if (isWatched)
                {
                    Activity.WatchAd(type);
                    Close();
                }
            }
        );
    }

    private static void OnBtnPack() => Activity.OpenPacks(Texts.Get("UI/MatchSuperEleven/ItemChooseTitle"));
}
