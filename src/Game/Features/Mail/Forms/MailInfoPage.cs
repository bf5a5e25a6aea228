using GameExpand;

namespace Vantry.Game;

/// <summary>One letter with its attachments.</summary>
internal sealed class MailInfoPage : UINode
{
    private const float c_Gift = 104;
    private const float c_Gap = 14;
    private const float c_Room = 592;
    private const float c_Tick = 8;
    private const int c_InSight = 5;

    private readonly Text m_infoTitle;
    private readonly Text m_infoTime;
    private readonly Text m_infoContent;
    private readonly ScrollView m_infoScroll;
    private readonly ScrollView m_rewardContent;
    private readonly UINode m_rewardText;
    private readonly UINode m_pocket;
    private readonly FaceButton m_getBtnObj;
    private MAIL_INFO m_mailInfo = new();
    private Action? m_getRewardCallback;

    public MailInfoPage() : base("MailInfoPage")
    {
        IsTarget = true;
        ActiveSelf = false;
        var letter = new Surface("Letter", SocialSurfaces.Letter, 24) { IsTarget = true }.Put(56, 160, 638, 880);
        letter.With(new Surface("Stamp", SocialSurfaces.Stamp, 8) { Color = Theme.Sea }.Put(478, 30, 128, 140).With(new Portrait("Elf/1201").Over(16, 18, 16, 26)),
            Ui.Paragraph("", Role.Heading).As(out m_infoTitle).Put(44, 36, 400, 84), new Surface("Postmark", SocialSurfaces.Postmark, 4) { Color = Theme.Dusk }
            .Put(300, 112, 210, 92), Ui.Text("", Role.Soft).As(out m_infoTime).Put(44, 128, 240, 32),
            Ui.Scroll(Ui.Paragraph().As(out m_infoContent)).As(out m_infoScroll).Put(44, 216, 550, 320),
            Ui.Text(Texts.Say("信封里有"), Role.Soft, 0.5f).As(out m_rewardText).Put(44, 548, 550, 30), new ScrollView(false).As(out m_rewardContent),
            new CloseButton().OnClicked(CloseOnClick).At(1, 1, 24, 24));
        // Ticks stand out at the corner.
        var gifts = (LinearBox)m_rewardContent.Content;
        gifts.Gap = c_Gap;
        gifts.Padding = new Padding(c_Tick);
        Add(new Surface("Veil", static (canvas, rect, _) => canvas.DrawRect(rect, Pen.Fill(Theme.Veil.Fade(0.6f))), 0).OverWindow());
        Add(new UINode("Cover", Screen.Design.X, Screen.Design.Y).At(0.5f, 0).With(letter, new Surface("Pocket", SocialSurfaces.Pocket, 24).As(out m_pocket)
            .Put(28, 900, 694, 280).With(Ui.Button("", Theme.Buy, OnButton).As(out m_getBtnObj).Put(137, 146, 420, 96))));
    }

    protected override bool Hits(Vector2 local) => true;

    /// <param name="callback">Called when the attachments were claimed.</param>
    public void OpenInfoPage(MAIL_INFO mail, Action callback)
    {
        m_mailInfo = mail;
        m_getRewardCallback = callback;
        m_infoTitle.Value = Markup.Escape(mail.Title);
        m_infoTime.Value = TimeUtility.FormatDate(mail.Timed, "yyyy-MM-dd");
        m_infoContent.Value = Markup.Escape(mail.Content.Replace("\\n", "\n", StringComparison.Ordinal));
        m_infoScroll.Offset = m_rewardContent.Offset = 0;
        float width = MathF.Min(c_Room, mail.Reward.Count * (c_Gift + c_Gap) - c_Gap + 2 * c_Tick);
        m_rewardContent.IsScrollable = mail.Reward.Count > c_InSight;
        m_rewardContent.Put(319 - width / 2, 592 - c_Tick, width, c_Gift + 18 + c_Tick);
        ShowGifts();
        ActiveSelf = true;
    }

    public void CloseOnClick()
    {
        ActiveSelf = false;
        GameEntry.Event.Fire(this, MaskCloseEventArgs.Create());
    }

    /// <summary>Shows whether the gifts of the open letter were taken.</summary>
    public void ShowGifts()
    {
        // The list of letters may have been replaced by new data.
        m_mailInfo = MailManager.Instance.mailList.Find(mail => mail.MailId == m_mailInfo.MailId) ?? m_mailInfo;
        bool hasGifts = MailManager.HasGifts(m_mailInfo);
        m_rewardText.ActiveSelf = m_mailInfo.Reward.Count > 0;
        m_rewardContent.Content.DestroyChildren();
        foreach (var gift in m_mailInfo.Reward)
        {
            m_rewardContent.Content.Add(UIExtension.Gift(new CommonRewardInfo(gift.ConfigId, gift.Quantity), c_Gift, hasGifts ? Progress.Open : Progress.Claimed));
        }

        (m_getBtnObj.Label, m_getBtnObj.Color) = hasGifts ? (Texts.Say("收下"), Theme.Buy) : (Texts.Say("放回信封"), Theme.Calm);
    }

    private void OnButton()
    {
        if (!MailManager.HasGifts(m_mailInfo))
        {
            CloseOnClick();
            return;
        }

        MailManager.Instance.RequestMailReward(LetterScope.One, m_mailInfo.MailId, () => m_getRewardCallback?.Invoke());
    }
}
