/*
 * Lists the rights of one card, either as lost or as an advantage, depending on the
 * MonthCardExpirationFormParam it is opened with. IsLose sets the wording and leaves out rights
 * that other valid cards still give; IsShowAdBtn sets the title, shows the advert button and
 * decides whether the expiry is marked as seen. The price and the buy button refer to
 * Product.WindowSeat, whichever card is listed, and are updated while the form is open. Closing it
 * lets MonthCardMgr queue the next card.
 */
namespace Vantry.Game;

/// <summary>Shows what the player has lost with an expired card, or, before an advert, what a card would bring.</summary>
public sealed class MonthCardExpirationForm : UGuiForm
{
    private Window m_Window = null!;
    private Text m_TxtTitle = null!;
    private Text m_TxtPrice = null!;
    private UINode m_Elf = null!;
    private LinearBox m_Rights = null!;
    private TextButton m_BtnBuyMonthCard = null!;
    private TextButton m_BtnRenewal = null!;
    private TextButton m_BtnAd = null!;
    private MonthCardExpirationFormParam? m_Param;

    private static Tables Tables => GameEntry.ConfigTable.Tables;

    protected override UINode Build()
    {
        m_Window = Ui.Window(
            " ",
            640,
            980,
            Ui.Column(
                Ui.Box(0, 190, Ui.Glow(260).AtAnchor(0.5f, 0.5f), new ElfView(Species.Glimmerly, ElfBody.Idle, 190).AtAnchor(0.5f, 0))
                    .As(out m_Elf),
                Ui.Text("", Role.Heading, 0.5f).As(out m_TxtTitle).Sized(0, 40),
                Ui.Column().As(out m_Rights),
                Ui.Text("", Role.Soft, 0.5f).As(out m_TxtPrice).Sized(0, 30),
                Ui.Button("", Theme.Buy, OnBtnBuyMonthCard).As(out m_BtnBuyMonthCard).Sized(0, 74),
                Ui.Row(
                        Ui.Button(Texts.Get("Common/Btn/WatchADs"), Theme.Go, OnBtnAd, AdMgr.Sign).As(out m_BtnAd).Flexible(),
                        Ui.Button("", Theme.Calm, OnBtnRenewal).As(out m_BtnRenewal).Flexible()
                    )
                    .Sized(0, 64)
            ),
            Close
        );
        m_Rights.Gap = 4;
        return AnimatePanel(m_Window.FitHeight(300).AtAnchor(0.5f, 0.5f));
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // The form has to be opened with this type; another one fails at the cast.
        m_Param = (MonthCardExpirationFormParam)userData!;
        // Without a row in the table there are no rights to list, so the form stops here, before
        // it subscribes to updates or marks the card as read.
        if (Tables.DTSubscribe.GetOrDefault(m_Param.SubscribeCardType) is not { } row)
        {
            Log.Error($"订阅表不存在id为 {m_Param.SubscribeCardType} 数据表行");
            return;
        }

        m_Window.Title = m_Param.IsShowAdBtn ? Texts.Get("UI/NoAdsTitle") : Texts.Get(row.KeyName) + Texts.Get("UI/MonthCard/Expire");
        m_TxtTitle.Value = Texts.Get(m_Param.IsLose ? "UI/MonthCard/LostPrivilege" : "UI/Ads/MothCardRights");
        m_BtnAd.ActiveSelf = m_Param.IsShowAdBtn;
        m_BtnRenewal.Label = Texts.Get(m_Param.IsShowAdBtn ? "UI/Ads/BuyMothCard" : "UI/MonthCard/Renew");
        m_Rights.DestroyChildren();
        // Rights the player still has through other cards that haven't ended. If the expired card
        // gave 1, 2 and 3 and a valid one gives 2, only 1 and 3 are listed as lost. When nothing
        // is lost, the list stays empty and all rights are shown.
        int[] kept = !m_Param.IsLose
            ? []
            :
            [
                .. Tables
                    .DTSubscribe.DataList.Where(card =>
                        card != row && TimeUtility.JudgeTime(MonthCardMgr.Instance.GetSubscribeEndTime(card.ID))
                    )
                    .SelectMany(static card => card.SubscribeRights),
            ];
        // The heading is hidden if other cards cover each right, since no rows would follow it.
        m_TxtTitle.ActiveSelf = row.SubscribeRights.Except(kept).Any();
        foreach (var right in row.SubscribeRights_Ref.OfType<DRRightsTotal>().Where(right => !kept.Contains(right.ID)))
        {
            var tick = Ui.Tick(28);
            tick.Alpha = m_Param.IsLose ? 0.5f : 1;
            m_Rights.Add(Ui.Row(tick, Ui.Text(right.Name, m_Param.IsLose ? Role.Soft : Role.Note).Flexible()).Sized(0, 34));
        }

        ShowPrice();
        // A card update can change the price or the first-purchase state, so the texts are set
        // again while the form is open.
        WhileOpen.Subscribe<MonthCardUpdateEventArgs>(_ => ShowPrice());
        // Only the expiry counts as seen, not the offer before an advert. Marking it now keeps the
        // same card from being queued again on closing.
        if (!m_Param.IsShowAdBtn)
        {
            MonthCardMgr.Instance.MONTH_CARD_READ_PAST(m_Param.SubscribeCardType);
            Effects.PlayInForm("MonthCard/UITianlinglingCryEff", m_Elf);
        }
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        base.OnClose(isShutdown, userData);
        // On a shutdown no further popup is queued.
        if (!isShutdown)
        {
            MonthCardMgr.Instance.TryOpenSubscribeCardForm();
        }
    }

    private void ShowPrice()
    {
        var card = MonthCardMgr.Instance.GetProductDetails(Product.WindowSeat);
        var row = Tables.DTSubscribePack[Product.WindowSeat];
        var product = Tables.DTProduct[Product.WindowSeat];
        // The first-purchase price needs both a card that is still marked as first and a prize
        // above 0 in the table. If the card isn't known, the ordinary texts are used.
        bool isFirst = card is { IsFirst: true } && row.FirstPrize > 0;
        string name = Texts.Get(product.KeyName);
        m_TxtPrice.Value = isFirst
            ? Texts.Get("UI/MonthCard/LaterPrice", name, Texts.Get(row.Subtitles[^1]), Texts.Get("Common/YuanCount", product.Count))
            : name;
        // The card's own price goes before the one in the table, which serves only when the card
        // isn't known. For a first purchase the first subtitle and two spaces stand before the
        // price.
        m_BtnBuyMonthCard.Label =
            (isFirst ? Texts.Get(row.Subtitles[0]) + "  " : "") + Texts.Get("Common/YuanCount", card?.Price ?? product.Count);
    }

    private void OnBtnBuyMonthCard() =>
        PaymentManager.Instance.C_PACK_CREATE_ORDER(
            Product.WindowSeat,
            isBought =>
            {
                // A failed purchase leaves the form open, so the player can try again or choose
                // another button.
                if (isBought)
                {
                    Close();
                }
            }
        );

    /// <summary>
    /// Leads to the month cards instead of buying directly. The same button is labelled as buying
    /// or renewing, depending on IsShowAdBtn.
    /// </summary>
    private void OnBtnRenewal()
    {
        Close();
        ChannelListManager.Instance.JumpUIForm(Way.MonthCards, 0, 0);
    }

    private void OnBtnAd()
    {
        Close();
        // The parameter is still set after Close, because OnClose doesn't reset it. Without an
        // action the button only closes the form.
        m_Param!.AdBtnClickAction?.Invoke();
    }
}
