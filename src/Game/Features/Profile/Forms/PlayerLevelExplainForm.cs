namespace Vantry.Game;

/// <summary>Shows the player's level, and where experience comes from.</summary>
public sealed class PlayerLevelExplainForm : UGuiForm
{
    private Text m_TxtLevel = null!;
    private Bar m_ImgProgress = null!;
    private LinearBox m_Access = null!;

    protected override UINode Build()
    {
        var window = Ui.Window(
                Texts.Get("UI/LevelExplain/Title"),
                620,
                420,
                Ui.Column(
                    Ui.Text("", Role.Heading, 0.5f).As(out m_TxtLevel),
                    Ui.Bar(Theme.Go, 0, 34).As(out m_ImgProgress),
                    Ui.Paragraph(Texts.Get("UI/LevelExplain/Sources"), Role.Note, 0.5f),
                    Ui.Column().As(out m_Access)
                ),
                Close
            )
            .FitHeight(260);
        return AnimatePanel(window.AddBehind(new ElfView(Species.Petalpip, ElfBody.Cute, 270), -190, 176).AtAnchor(0.5f, 0.5f));
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var player = UserDataManager.Instance;
        int exp = player.GetExp();
        int needed = player.UpgradeExp;
        m_TxtLevel.Value = Texts.Get("UI/LevelExplain/Level", player.GetLevel());
        m_ImgProgress.FillAmount = needed < 1 ? 1 : exp / (float)needed;
        m_ImgProgress.Caption = needed < 1 ? Texts.Get("UI/LevelExplain/LevelMax") : $"({exp}/{needed})";
        ChannelRows.Fill(WhileOpen, m_Access, (int)CurrencyType.Exp);
    }
}
