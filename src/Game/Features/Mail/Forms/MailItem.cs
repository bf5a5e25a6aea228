using GameExpand;

namespace Vantry.Game;

/// <summary>A letter in the list, with its first attachment.</summary>
internal sealed class MailItem : Button
{
    public const float c_Height = 122;
    private const float c_GiftSize = 84;

    private readonly Surface m_Envelope;
    private readonly Image m_ReadImg;
    private readonly Text m_MailTitle;
    private readonly Text m_SendTime;
    private readonly Text m_RemainTime;
    private readonly UINode m_HaveRewardImg;
    private readonly UINode m_GotRewardImg;
    private readonly UINode m_RedPointObj;
    private Action? m_OnClickMail;

    public MailItem()
        : base("Letter")
    {
        Clicked += () => m_OnClickMail?.Invoke();
        this.With(
            new Surface("Envelope", SocialSurfaces.Envelope).As(out m_Envelope).Stretched(),
            new Image().As(out m_ReadImg).Sized(70).AtAnchor(0, 1, 22, -22),
            Ui.Text().As(out m_MailTitle).Stretched(116, 62, 120, 18),
            Ui.Text("", Role.Soft).As(out m_SendTime).Sized(170, 30).AtAnchor(0, 0, 116, 28),
            Ui.Text("", Role.Soft).As(out m_RemainTime).Sized(250, 30).AtAnchor(0, 0, 296, 28),
            new UINode("HaveReward", c_GiftSize, c_GiftSize).As(out m_HaveRewardImg).AtAnchor(1, 0.5f, -20, 4),
            Ui.Tick().As(out m_GotRewardImg).Sized(36).AtAnchor(1, 0.5f, -44, 4),
            new RedDot().As(out m_RedPointObj).Sized(26).AtAnchor(1, 1, 6, 6)
        );
    }

    public void Show(MAIL_INFO mail, Action clicked)
    {
        bool isRead = MailManager.IsRead(mail);
        bool hasGifts = MailManager.HasGifts(mail);
        m_OnClickMail = clicked;
        m_Envelope.Variant = isRead ? 1 : 0;
        m_ReadImg.Sprite = Sprites.Get(isRead ? CurrencyType.MainPlotCoin.Picture : "HUD/letter");
        m_MailTitle.Value = Markup.Escape(mail.Title);
        m_SendTime.Value = TimeUtility.FormatDate(mail.Timed, "yyyy-MM-dd");
        m_RemainTime.Value = mail.ExpiryAt > 0 ? LeftTime(-TimeUtility.GetPastTimeToNow(mail.ExpiryAt)) : "";
        m_HaveRewardImg.DestroyChildren();
        if (hasGifts)
        {
            // A tap on the gift opens the letter, which shows all of them.
            m_HaveRewardImg
                .Add(
                    UIExtension
                        .Gift(new CommonRewardInfo(mail.Reward[0].ConfigId, mail.Reward[0].Quantity), c_GiftSize, showsOne: false)
                        .Stretched()
                )
                .GetInChildren<Slot>()!
                .IsPressTarget = false;
        }

        m_GotRewardImg.ActiveSelf = mail.Reward.Count > 0 && !hasGifts;
        m_RedPointObj.ActiveSelf = !isRead;
    }

    private static string LeftTime(TimeSpan left) =>
        left switch
        {
            { Days: >= 1 } => Texts.Get("UI/Mail/LeftDay", left.Days),
            { Hours: >= 2 } => Texts.Get("UI/Mail/LeftHour", left.Hours),
            _ => left > TimeSpan.Zero ? Texts.Get("UI/Mail/LeftTime") : "",
        };
}
