namespace Vantry.Game;

/// <summary>What an area of fog on the merge map costs, and where to get it.</summary>
public sealed class UnlockMergeFogForm : UGuiForm
{
    private Bar m_ImgProgress = null!;
    private LinearBox m_ItemChannels = null!;

    protected override UINode Build() =>
        AnimatePanel(
            Ui.Window(
                    Texts.Get("UI/Fog/Title"),
                    620,
                    480,
                    Ui.Column(
                        Ui.Row(Ui.Picture(CurrencyType.Power.Picture, 90), Ui.Paragraph(Texts.Get("UI/Fog/NeedPower")).Flexible())
                            .Sized(0, 100),
                        Ui.Bar(Theme.Go, 0, 34).As(out m_ImgProgress),
                        Ui.Text(Texts.Get("UI/Fog/Sources"), Role.Note, 0.5f),
                        Ui.Column().As(out m_ItemChannels).Flexible()
                    ),
                    Close
                )
                .FitHeight(220)
                .AtAnchor(0.5f, 0.5f)
        );

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        if (userData is not int id || FogMgr.Instance.GetFogArea(id) is not { } area)
        {
            // The fog was cleared before the form opened.
            Close();
            return;
        }

        ShowPower(area.DefConditionParam);
        Follow<ElfPowerUpdateEventArgs>(() => ShowPower(area.DefConditionParam));
        FogChannels.Fill(
            m_ItemChannels,
            CurrencyType.Power,
            static (channel, _) => ChannelListManager.Instance.JumpUIForm(channel.ID, 0, 0)
        );
    }

    private void ShowPower(int needed)
    {
        int power = UserDataManager.Instance.GetElfPower();
        m_ImgProgress.FillAmount = power / (float)needed;
        m_ImgProgress.Caption = $"{power}/{needed}";
    }
}
