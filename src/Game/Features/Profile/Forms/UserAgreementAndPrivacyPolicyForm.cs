/*
 * Holds both legal texts in one scrolling column and shows the one that the opener asked for.
 * Build creates all the texts; OnOpen hides those that do not belong to the mode, then fits the
 * window to what is left and scrolls to the top.
 */
namespace Vantry.Game;

/// <summary>Shows the user agreement or the privacy policy.</summary>
public sealed class UserAgreementAndPrivacyPolicyForm : UGuiForm
{
    private const int c_Parts = 3;
    private const float c_Width = 660;
    private const float c_FrameHeight = 130;
    private const float c_MaxHeight = 1100;

    /// <summary>
    /// Reads the entries Content1 to Content3, in that order.
    /// </summary>
    private readonly Text[] m_TxtUserAgreementContent =
    [
        .. Enumerable.Range(1, c_Parts).Select(static part => Ui.Paragraph(Texts.Get($"UI/Agreement/Content{part}"), Role.Note)),
    ];
    private Window m_Window = null!;
    private ScrollView m_ScrollRect = null!;
    private LinearBox m_Content = null!;
    private Text m_TxtUserAgreementTitle = null!;
    private Text m_TxtPrivacyPolicyTitle = null!;
    private Text m_TxtPrivacyPolicyContent = null!;

    protected override UINode Build()
    {
        m_Content = Ui.Column(Ui.Text(Texts.Get("UI/Agreement/Title"), Role.Heading, 0.5f).As(out m_TxtUserAgreementTitle));
        m_Content
            .With(m_TxtUserAgreementContent)
            .With(
                Ui.Text(Texts.Get("UI/Privacy/Title"), Role.Heading, 0.5f).As(out m_TxtPrivacyPolicyTitle),
                Ui.Paragraph(Texts.Get("UI/Privacy/Content"), Role.Note).As(out m_TxtPrivacyPolicyContent)
            );
        m_Window = Ui.Window(
            Texts.Get("UI/Agreement/WorthReading"),
            c_Width,
            c_MaxHeight,
            Ui.Scroll(m_Content).As(out m_ScrollRect),
            Close
        );
        return AnimatePanel(m_Window.AtAnchor(0.5f, 0.5f));
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // The opener must pass a parameter object, since opening without one fails here.
        int mode = ((UserAgreementAndPrivacyPolicyFormParam)userData!).Mode;
        bool isAgreement = mode == UserAgreementAndPrivacyPolicyFormParam.UserAgreement;
        foreach (var text in (Text[])[m_TxtUserAgreementTitle, .. m_TxtUserAgreementContent])
        {
            text.ActiveSelf = isAgreement;
        }

        // Tested separately from the agreement, so a mode that is neither of the two shows no
        // text.
        bool isPolicy = mode == UserAgreementAndPrivacyPolicyFormParam.PrivacyPolicy;
        m_TxtPrivacyPolicyTitle.ActiveSelf = m_TxtPrivacyPolicyContent.ActiveSelf = isPolicy;
        // Comes after the texts are switched, so that the new choice is measured. The text wraps
        // at 660 - 76 = 584. A content height of 700 gives a window of 830, while 1000 would give
        // 1130 and is cut to 1100, with the rest reached by scrolling.
        m_Window.SizeDelta = new Vector2(c_Width, MathF.Min(c_MaxHeight, m_Content.Measure(c_Width - 76).Y + c_FrameHeight));
        LayoutBox.Refresh(m_Content);
        m_ScrollRect.Offset = 0;
    }
}
