/*
 * Shows a card for each donation and lets the member pay for it with a currency or by watching an
 * advert. The opener passes the list of donations, from which Show builds the cards; after a
 * reconnection the list is requested again and the cards are rebuilt. A click goes from the card
 * to ItemOnClick, which checks the remaining times and the price, and then to Donate. The reply's
 * count goes back to the card through RefreshTimes, which derives everything that changes on it.
 */
using Club;

namespace Vantry.Game;

/// <summary>The donations that a member can make to the club today.</summary>
public sealed class SocialClubDevoteForm : UGuiForm
{
    /// <summary>
    /// Names the advert both to the advert manager and in the analytics, so the two stay in step.
    /// </summary>
    private const string c_Advert = "SocialClubDevote";

    /// <summary>
    /// The same cards that m_Cards holds as children, kept with their type so that Donate can find
    /// one by its id.
    /// </summary>
    private readonly List<SocialClubDevoteItem> m_Items = [];
    private LinearBox m_Cards = null!;

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("UI/Guild/Give"), SocialPlaces.Lawn.Stretched(0, 420), 490) { Close = Close };
        page.Scene.With(
            Ui.Hero(new ElfView(Species.Ladlekin, ElfBody.Cute, 380), 3, 300).StandingAt(400, 812),
            Ui.SpeechBubble(Texts.Get("UI/Guild/KnittedToo"), 220, 84, 1).FromTopLeft(60, 330)
        );
        m_Cards = new LinearBox(true)
        {
            Name = "Items",
            Gap = 12,
            MainAlign = Align.Center,
        };
        page.SetContent(Ui.Column(Ui.Paragraph(Texts.Get("UI/GuildHelp/Content2"), Role.Soft, 0.5f), m_Cards.Sized(0, 310)));
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // The list must have been loaded before the form opens, since the cards are built from it
        // straight away.
        Show((List<S_CLUB_DONATE_LIST_INFO>)userData!);
        Follow<WebSocketConnectSuccessEventArgs>(() => SocialClubMgr.Instance.C_CLUB_DONATE_LIST(Show));
        // The limits of all donations are reset.
        WhileOpen.Subscribe<GameTimerNewDayEventArgs>(_ => Close());
    }

    private void Show(List<S_CLUB_DONATE_LIST_INFO> donations)
    {
        // The cards and m_Items are emptied together; otherwise Donate could refresh a card that
        // is no longer shown.
        m_Cards.DestroyChildren();
        m_Items.Clear();
        foreach (var each in donations)
        {
            // A donation that has no row in the table is left out, as its rewards and limit would
            // be unknown.
            if (GameEntry.ConfigTable.Tables.DTGuildDonate.GetOrDefault(each.DonateId) is { } row)
            {
                m_Items.Add(m_Cards.Add(new SocialClubDevoteItem(row, each.Count, ItemOnClick)));
            }
        }
    }

    private void ItemOnClick(SocialClubDevoteItem item)
    {
        // Comes before the advert and the price, so a used-up donation neither plays a video nor
        // asks for currency.
        if (item.Times < 1)
        {
            TipsForm.ShowMessage(Texts.Get("UI/Guild/Donate/NoTimesTips"));
        }
        else if (item.Row.IsAD)
        {
            GameEntry.AdMgr.ShowRewardedVideo(
                c_Advert,
                isSeen =>
                {
                    // Reported whether or not the video was seen to its end, while the donation is
                    // made only if it was.
                    ThinkingAnalyticsMgr.PlayAds(c_Advert, item.Row.ID, isSeen);
                    if (isSeen)
                    {
                        Donate(item);
                    }
                }
            );
        }
        else if (item.Row.DonateCost is { } cost && UserDataManager.Instance.GetCurrencyOrProps(cost.ID) < cost.Num)
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.TooFew, false, "", GameResourceMgr.GetResourceName(cost.ID));
        }
        else
        {
            Donate(item);
        }
    }

    private void Donate(SocialClubDevoteItem item) =>
        SocialClubMgr.Instance.C_CLUB_DONATE(
            item.Row.ID,
            (donateId, count) =>
            {
                // The reply may come after the form has closed. The card is looked up by id
                // because Show may have replaced the clicked one in the meantime.
                if (Available)
                {
                    m_Items.Find(each => each.Row.ID == donateId)?.RefreshTimes(count);
                }
            }
        );
}

/// <summary>A donation, which can be made a number of times a day.</summary>
internal sealed class SocialClubDevoteItem : UINode
{
    /// <summary>
    /// Used in turn by id, which must start at 1: ids 1, 2 and 3 take the three pictures and id 4
    /// takes the first again. Id 0 would give index -1 and throw.
    /// </summary>
    private static readonly string[] s_Pictures = ["Friends/Gift/1", "Friends/Gift/3", "Friends/Gift/5"];

    private readonly Text timesTxt;
    private readonly TextButton m_Button;

    public SocialClubDevoteItem(DRGuildDonate row, int count, Action<SocialClubDevoteItem> clicked)
        : base(nameof(SocialClubDevoteItem), 220, 300)
    {
        Row = row;
        Preferred = SizeDelta;
        // The order in the table matters: points come first and coins second, and both entries
        // must exist.
        var points = row.DonateReward[0];
        var coins = row.DonateReward[1];
        this.With(
            Ui.Card().Stretched(),
            Ui.Picture(s_Pictures[(row.ID - 1) % s_Pictures.Length], 96).AtAnchor(0.5f, 1, 0, -12),
            Ui.Row(
                    Ui.Pill(UIExtension.GetUIEntityAssetName(points.ID), $"+{points.Num}", 38),
                    Ui.Pill(UIExtension.GetUIEntityAssetName(coins.ID), $"+{coins.Num}", 38)
                )
                .AtAnchor(0.5f, 1, 0, -118),
            Ui.Text("", Role.Tiny, 0.5f).As(out timesTxt).Sized(204, 28).AtAnchor(0.5f, 0, 0, 84),
            Ui.Button("", Theme.Buy, () => clicked(this))
                .Costly()
                .WithoutDoubleClick()
                .As(out m_Button)
                .Sized(184, 60)
                .AtAnchor(0.5f, 0, 0, 16)
        );
        RefreshTimes(count);
    }

    public DRGuildDonate Row { get; }

    /// <summary>How often the donation can still be made today.</summary>
    public int Times { get; private set; }

    /// <summary>
    /// Takes the number of donations already made today, not the number left.
    /// </summary>
    public void RefreshTimes(int count)
    {
        // With a limit of 3 and a count of 1, 2 times are left and the text gets 2 and 3.
        Times = Row.DonateLimit - count;
        timesTxt.Value = Texts.Get("UI/Guild/Donate/Times1", Times, Row.DonateLimit);
        // The colour does not block the click; ItemOnClick answers it with a tip when no times are
        // left.
        m_Button.Color = Times > 0 ? Theme.Buy : Theme.Off;
        if (Times < 1)
        {
            m_Button.ShowWord(Texts.Get("Common/MoreTomorrow"));
        }
        else if (Row.IsAD || Row.DonateCost is not { } cost)
        {
            m_Button.ShowWord(Texts.Get("Common/Btn/WatchADs"), Sprites.Get(AdMgr.Sign));
        }
        else
        {
            m_Button.ShowPrice(cost.ID, cost.Num);
        }
    }
}
