/*
 * Shows a notice with a title, a message and a single button. Build creates an empty window and
 * keeps it and its text, so that OnOpen can fill both from a DialogParams. UIMaskClose and the
 * button lead to the same OnBtnOK, which runs the kept callback first and then closes the form.
 */
namespace Vantry.Game;

/// <summary>A notice that the player has to confirm.</summary>
public sealed class DialogTipsForm : UGuiForm
{
    private const float c_Width = 620;
    private const float c_MinHeight = 240;
    private const float c_MaxHeight = 1000;

    private Window m_Window = null!;
    private Text Content = null!;
    private Action<object?>? m_action;

    /// <summary>The notice's action runs however the player closes it, because something may be waiting for that.</summary>
    public override void UIMaskClose() => OnBtnOK();

    protected override UINode Build() =>
        AnimatePanel(
            m_Window = Ui.Window(
                    "",
                    c_Width,
                    c_MinHeight,
                    Ui.Column(
                        Ui.Box(0, 10),
                        Ui.Scroll(Ui.Paragraph("", Role.Body, 0.5f).As(out Content)).Flexible(),
                        Ui.Box(0, 8),
                        Ui.Button(Texts.Get("Common/Btn/Confirm"), Theme.Go, OnBtnOK).Named("BtnConfirm").Sized(0, 72)
                    )
                )
                .FitHeight(c_MinHeight, c_MaxHeight)
                .AtAnchor(0.5f, 0.5f)
        );

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        if (userData is DialogParams param)
        {
            m_Window.Title = param.Title;
            Content.Value = param.Message;
            // Only OnBtnClickClose is taken over, so an OnClickConfirm set alone is not called
            // here. DialogParams.OnClosed sets both.
            m_action = param.OnBtnClickClose;
        }
    }

    private void OnBtnOK()
    {
        m_action?.Invoke(this);
        Close();
    }
}
