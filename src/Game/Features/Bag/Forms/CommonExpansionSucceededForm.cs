namespace Vantry.Game;

/// <summary>How much more something holds now.</summary>
public sealed class CommonExpansionSucceededForm : UGuiForm
{
    private Window m_Window = null!;
    private Text m_TxtDesc = null!;
    private UINode m_Step = null!;

    protected override UINode Build()
    {
        var inside = Ui.Column(Ui.Text("", Role.Heading, 0.5f).As(out m_TxtDesc), Ui.Box(0, 100).As(out m_Step), OkButton().Sized(0, 76));
        m_Window = Ui.Window(" ", 540, 380, inside, Close).Fit(300);
        return PopUp(m_Window.Behind(Ui.Picture("MainUI/Function/Backpack", 200), 0, 142).At(0.5f, 0.5f));
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var param = (CommonExpansionSucceededFormParams)userData!;
        m_Window.Title = param.ExpansionTitle;
        m_TxtDesc.Value = param.ExpansionDesc;
        m_Step.DestroyChildren();
        m_Step.Add(Ui.Becomes(param.ExpansionBefore, param.ExpansionAfter, 60).At(0.5f, 0.5f));
    }
}
