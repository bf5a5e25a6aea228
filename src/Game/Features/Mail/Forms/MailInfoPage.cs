/*
 * Shows one letter over the mailbox, with its gifts in a row and a single button that either
 * claims them or closes the page. OpenInfoPage fills in the text, sizes the row of gifts and makes
 * the page visible. ShowGifts draws the part that changes; MailForm also calls it after each
 * update of its list. A claim therefore comes back in a circle: OnButton sends the request, the
 * callback updates the list, and that calls ShowGifts, which turns the button into one for
 * closing.
 */
using GameExpand;

namespace Vantry.Game;

/// <summary>One letter with its attachments.</summary>
internal sealed class MailInfoPage : UINode
{
    private const float c_GiftSize = 104;
    private const float c_Gap = 14;
    private const float c_MaxGiftsWidth = 592;
    private const float c_TickMargin = 8;
    /// <summary>
    /// Five gifts fill the greatest width exactly: 5 * (104 + 14) - 14 + 2 * 8 = 592. If the size,
    /// gap or margin changes, this count and c_MaxGiftsWidth must be adapted.
    /// </summary>
    private const int c_VisibleGifts = 5;

    private readonly Text m_infoTitle;
    private readonly Text m_infoTime;
    private readonly Text m_infoContent;
    private readonly ScrollView m_infoScroll;
    private readonly ScrollView m_rewardContent;
    private readonly UINode m_rewardText;
    private readonly UINode m_pocket;
    private readonly TextButton m_getBtnObj;
    /// <summary>
    /// Starts as an empty letter instead of null, because MailForm calls ShowGifts before any
    /// letter was opened.
    /// </summary>
    private MAIL_INFO m_mailInfo = new();
    private Action? m_getRewardCallback;

    public MailInfoPage()
        : base("MailInfoPage")
    {
        IsPressTarget = true;
        ActiveSelf = false;
        var letter = new Surface("Letter", SocialSurfaces.Letter, 24) { IsPressTarget = true }.FromTopLeft(56, 160, 638, 880);
        letter.With(
            new Surface("Stamp", SocialSurfaces.Stamp, 8) { Color = Theme.Sea }
                .FromTopLeft(478, 30, 128, 140)
                .With(new Portrait($"Elf/{Species.Lilybell}").Stretched(16, 18, 16, 26)),
            Ui.Paragraph("", Role.Heading).As(out m_infoTitle).FromTopLeft(44, 36, 400, 84),
            new Surface("Postmark", SocialSurfaces.Postmark, 4) { Color = Theme.Dusk }.FromTopLeft(300, 112, 210, 92),
            Ui.Text("", Role.Soft).As(out m_infoTime).FromTopLeft(44, 128, 240, 32),
            Ui.Scroll(Ui.Paragraph().As(out m_infoContent)).As(out m_infoScroll).FromTopLeft(44, 216, 550, 320),
            Ui.Text(Texts.Get("UI/Mail/InEnvelope"), Role.Soft, 0.5f).As(out m_rewardText).FromTopLeft(44, 548, 550, 30),
            new ScrollView(false).As(out m_rewardContent),
            new CloseButton().OnClicked(CloseOnClick).AtAnchor(1, 1, 24, 24)
        );
        // The padding leaves room for ticks, which reach over the corners of the gifts.
        var gifts = (LinearBox)m_rewardContent.Content;
        gifts.Gap = c_Gap;
        gifts.Padding = new Padding(c_TickMargin);
        Add(
            new Surface("Veil", static (canvas, rect, _) => canvas.DrawRect(rect, Pen.Fill(Theme.Veil.Fade(0.6f))), 0).StretchedOverWindow()
        );
        Add(
            new UINode("Cover", Screen.DesignSize.X, Screen.DesignSize.Y)
                .AtAnchor(0.5f, 0)
                .With(
                    letter,
                    new Surface("Pocket", SocialSurfaces.Pocket, 24)
                        .As(out m_pocket)
                        .FromTopLeft(28, 900, 694, 280)
                        .With(Ui.Button("", Theme.Buy, OnButton).As(out m_getBtnObj).FromTopLeft(137, 146, 420, 96))
                )
        );
    }

    /// <summary>
    /// The page takes touches everywhere while it is active, also outside the letter, so they don't
    /// reach the list below.
    /// </summary>
    protected override bool HitTest(Vector2 local) => true;

    /// <param name="callback">Called when the attachments were claimed.</param>
    public void OpenInfoPage(MAIL_INFO mail, Action callback)
    {
        m_mailInfo = mail;
        m_getRewardCallback = callback;
        // Escaped, so that characters with a meaning in markup appear as plain text.
        m_infoTitle.Value = Markup.Escape(mail.Title);
        m_infoTime.Value = TimeUtility.FormatDate(mail.Timed, "yyyy-MM-dd");
        // Letters can contain a backslash followed by n as two characters, which become a real
        // line break here.
        m_infoContent.Value = Markup.Escape(mail.Content.Replace("\\n", "\n", StringComparison.Ordinal));
        // The page is reused for all letters, so it would otherwise open where the last one was
        // scrolled to.
        m_infoScroll.Offset = m_rewardContent.Offset = 0;
        // Each gift takes its size and a gap, except that the last has no gap, and the margins are
        // added. Two gifts give 2 * 118 - 14 + 16 = 238; six would give 710 and are cut to 592,
        // where scrolling starts.
        float width = MathF.Min(c_MaxGiftsWidth, mail.Reward.Count * (c_GiftSize + c_Gap) - c_Gap + 2 * c_TickMargin);
        m_rewardContent.IsScrollable = mail.Reward.Count > c_VisibleGifts;
        // Centres the row at 319, half the width of the letter: two gifts start at 319 - 119 =
        // 200. The top is moved up by the margin, so that the gifts themselves begin at 592.
        m_rewardContent.FromTopLeft(319 - width / 2, 592 - c_TickMargin, width, c_GiftSize + 18 + c_TickMargin);
        ShowGifts();
        ActiveSelf = true;
    }

    public void CloseOnClick()
    {
        // The page is only hidden, and OpenInfoPage shows it again with new content.
        ActiveSelf = false;
        GameEntry.Event.Fire(this, MaskCloseEventArgs.Create());
    }

    /// <summary>Shows whether the gifts of the open letter were taken.</summary>
    public void ShowGifts()
    {
        // The list of letters may have been replaced by new data.
        m_mailInfo = MailManager.Instance.mailList.Find(mail => mail.MailId == m_mailInfo.MailId) ?? m_mailInfo;
        // Asked after the letter was looked up again, as the old object may still have its gifts.
        // If the letter is gone from the list, the last known one stays on show.
        bool hasGifts = MailManager.HasGifts(m_mailInfo);
        m_rewardText.ActiveSelf = m_mailInfo.Reward.Count > 0;
        // The gifts are built anew on every call, so the old ones must go first, or the row would
        // grow with each update.
        m_rewardContent.Content.DestroyChildren();
        foreach (var gift in m_mailInfo.Reward)
        {
            // All gifts of a letter share one state, because they are claimed together.
            m_rewardContent.Content.Add(
                UIExtension.Gift(
                    new CommonRewardInfo(gift.ConfigId, gift.Quantity),
                    c_GiftSize,
                    hasGifts ? RewardState.Open : RewardState.Claimed
                )
            );
        }

        if (hasGifts)
        {
            m_getBtnObj.Label = Texts.Get("Common/Btn/Accept");
            m_getBtnObj.Color = Theme.Buy;
        }
        else
        {
            m_getBtnObj.Label = Texts.Get("UI/Mail/PutBack");
            m_getBtnObj.Color = Theme.Calm;
        }
    }

    private void OnButton()
    {
        // The same condition as for the label in ShowGifts, so the button does what it says.
        if (!MailManager.HasGifts(m_mailInfo))
        {
            CloseOnClick();
            return;
        }

        // The page stays open after the claim. The callback is looked up when the answer arrives,
        // so it is the one from the latest OpenInfoPage.
        MailManager.Instance.RequestMailReward(LetterScope.One, m_mailInfo.MailId, () => m_getRewardCallback?.Invoke());
    }
}
