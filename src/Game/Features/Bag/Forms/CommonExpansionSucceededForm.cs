namespace Vantry.Game;

/// <summary>How much more something holds now.</summary>
public sealed class CommonExpansionSucceededForm : UGuiForm
{
    private Window m_Window = null!;
    private Text m_TxtDesc = null!, m_TxtBefore = null!, m_TxtAfter = null!;

    protected override UINode Build() => PopUp(m_Window = Ui.Window(" ", 520, 380, Ui.Column(
        Ui.Text("", Role.Heading, 0.5f).As(out m_TxtDesc).Sized(0, 60),
        Ui.Row(Ui.Spacer(), Ui.Shout("", 54, Theme.Calm).As(out m_TxtBefore).Sized(130, 90), Ui.Picture("HUD/layRight", 56),
            Ui.Shout("", 74, Theme.Go).As(out m_TxtAfter).Sized(150, 100), Ui.Spacer()).Growing(),
        OkButton().Sized(0, 72)), Close).At(0.5f, 0.5f));

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var param = (CommonExpansionSucceededFormParams)userData!;
        m_Window.Title = param.ExpansionTitle;
        (m_TxtDesc.Value, m_TxtBefore.Value, m_TxtAfter.Value) = (param.ExpansionDesc, param.ExpansionBefore, param.ExpansionAfter);
    }
}
