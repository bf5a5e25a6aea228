/*
 * Shows one month card with its gifts and takes the daily reward for it. A tap on the button, on a
 * gift or, while the reward is open, on the mask ends in OnBtnReceiveAward, which plays the stamp
 * and sends the request after a delay. The answer arrives as an event: it marks the gifts as
 * claimed and shows the reward, with Close as the callback. The handlers rely on m_SubscribeCard
 * and m_Stamp, which OnOpen fills. Because m_IsReceiving is reset only there, one opening sends at
 * most one request.
 */
using CommonMap;

namespace Vantry.Game;

/// <summary>The daily reward of a month card, which the player takes with a stamp.</summary>
public sealed class MonthCardForm : UGuiForm
{
    private const float c_Height = 400;
    private const float c_StampTime = 1.5f;
    /// <summary>
    /// Counted from the tap and not from the request, so the 1.5 seconds of the stamp are part of
    /// it and about 8.5 remain for the answer.
    /// </summary>
    private const float c_TimeoutSeconds = 10;

    private ScenePage m_Page = null!;
    private UINode m_Card = null!;
    private UINode m_StampParent = null!;
    private LinearBox m_Gifts = null!;
    private Text m_TxtTime = null!;
    private TextButton m_BtnReceive = null!;
    private Figure? m_Stamp;
    private SUBSCRIBE_CARD? m_SubscribeCard;
    private double m_ReceivingSince;
    /// <summary>
    /// Stays true after the answer too, so that RefreshCard doesn't close the form under the
    /// reward.
    /// </summary>
    private bool m_IsReceiving;

    protected override UINode Build()
    {
        m_Page = new ScenePage(" ", Scenery.Study with { HorizonHeight = 300 }, c_Height) { Close = UIMaskClose };
        m_Page.Scene.With(
            new Rays(Theme.Lamp).FromTopLeft(35, 110, 680),
            new UINode("Card", 1, 1).As(out m_Card).CenteredAt(375, 480),
            new UINode("StampParent").As(out m_StampParent).FromTopLeft(440, 500, 260, 360)
        );
        m_Page.SetContent(Ui.Column(Ui.Row().As(out m_Gifts).Sized(0, 130), Ui.Text("", Role.Soft, 0.5f).As(out m_TxtTime).Sized(0, 32)));
        m_Gifts.MainAlign = Align.Center;
        m_Page.SetButtons(Ui.Button("", Theme.Buy, OnBtnReceiveAward).As(out m_BtnReceive).Named("BtnReceive"));
        return m_Page;
    }

    /// <summary>The form can't be closed before the reward was taken, unless the server refuses it or doesn't answer in time.</summary>
    public override void UIMaskClose()
    {
        // With an open reward, the first tap claims it. A tap 4 seconds later gets into
        // OnBtnReceiveAward again, which returns at once, so nothing happens. A tap after 11
        // seconds closes the form.
        if (m_SubscribeCard is { IsCanGetDailyReward: true } && !(m_IsReceiving && Clock.RealNow - m_ReceivingSince > c_TimeoutSeconds))
        {
            OnBtnReceiveAward();
        }
        else
        {
            Close();
        }
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // The caller must pass the card itself; the form has no fallback for a missing one.
        m_SubscribeCard = (SUBSCRIBE_CARD)userData!;
        m_IsReceiving = false;
        var row = GameEntry.ConfigTable.Tables.DTSubscribe[m_SubscribeCard.Type];
        m_Page.Sign.SetTitle(Texts.Get(row.KeyName));
        m_Card.DestroyChildren();
        m_Card.Add(PackParts.CreateCardPicture(m_SubscribeCard.Type, 560).AtAnchor(0.5f, 0.5f));
        ShowGifts(RewardState.Claimable);
        ShowTime();
        m_StampParent.DestroyChildren();
        var stamp = PackFigures.Create("MonthCard/UIMonthCardGetEff");
        m_Stamp = m_StampParent.Add(stamp.Stretched()).Figure;
        m_Stamp.SetAnimation("Idle2", loops: true, 0);
        WhileOpen.Subscribe<MonthCardUpdateEventArgs>(_ => RefreshCard());
        WhileOpen.Subscribe<SubscribeCardReceiveDailyRewardEventArgs>(e =>
        {
            // The event can concern another card, so its type is compared first.
            if (e.SubscribeId == m_SubscribeCard.Type)
            {
                ShowGifts(RewardState.Claimed);
                RewardInfoManager.Show(e.Resource, Close);
            }
        });
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        base.OnClose(isShutdown, userData);
        if (!isShutdown)
        {
            MonthCardMgr.Instance.TryOpenSubscribeCardForm();
        }
    }

    // The card may have a new reward after midnight, or it may have expired.
    private void RefreshCard()
    {
        // If the manager no longer has the card, the last known one stays, so that its type and
        // end can still be read.
        m_SubscribeCard = MonthCardMgr.Instance.GetSubscribeCard(m_SubscribeCard!.Type) ?? m_SubscribeCard;
        ShowTime();
        // While a request runs, the flag may already be off before the reward was shown. Closing
        // is then left to the callback of the reward.
        if (!m_SubscribeCard.IsCanGetDailyReward && !m_IsReceiving)
        {
            Close();
        }
    }

    private void ShowTime() =>
        m_TxtTime.Value = Texts.Get("UI/MonthCard/RemainingTime") + TimeUtility.FormatNowLeftTime_Day_Ultra(m_SubscribeCard!.EndAt);

    private void ShowGifts(RewardState progress)
    {
        m_BtnReceive.IsEnabled = progress == RewardState.Claimable;
        m_BtnReceive.Label = Texts.Get(m_BtnReceive.IsEnabled ? "Common/Btn/Receive" : "Common/Btn/Received");
        m_Gifts.DestroyChildren();
        foreach (
            var gift in RewardInfoManager.GetRewardInfoByRewardGroupIdList(
                GameEntry.ConfigTable.Tables.DTSubscribe[m_SubscribeCard!.Type].DailyReward
            )
        )
        {
            m_Gifts.Add(new GiftTap(gift, 124, progress, OnBtnReceiveAward));
        }
    }

    private void OnBtnReceiveAward()
    {
        // The pattern also covers a card that is null. m_IsReceiving is set before the delay, so a
        // second tap during the stamp sends nothing.
        if (m_IsReceiving || m_SubscribeCard is not { IsCanGetDailyReward: true })
        {
            return;
        }

        m_IsReceiving = true;
        m_ReceivingSince = Clock.RealNow;
        m_Stamp!.SetAnimation("Effect", loops: false, 0);
        // Added and not set, because setting it would replace the Effect that has just begun.
        m_Stamp.AddAnimation("Idle1", loops: true, 0);
        // If the request fails, the form closes. It opens again after the next connection if the reward is still available.
        WhileOpen.Delay(c_StampTime, () => MonthCardMgr.Instance.GET_MONTH_CARD_DAILY_REWARD(m_SubscribeCard.Type, Close));
    }
}
