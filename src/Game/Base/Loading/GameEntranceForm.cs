namespace Vantry.Game;

/// <summary>The first screen, which is shown before anything is loaded.</summary>
public sealed class GameEntranceForm : UINode
{
    private readonly LoadingScreen m_Screen;
    private UINode? m_Problem;

    public GameEntranceForm()
        : base("GameEntranceForm")
    {
        Stretch();
        m_Screen = Add(new LoadingScreen());
        SetProgress(0, Texts.Get("UI/Loading/ComeInAgain"));
    }

    /// <param name="tip">Longer words above the progress.</param>
    public void SetProgress(float progress, string description, string tip = "")
    {
        m_Screen.SetProgress(progress, description);
        m_Screen.Tip = tip;
        m_Screen.Version = Texts.Get("UI/Loading/Version", PackageConfigurationManager.Instance.GetVer_Ex());
        OnlyShowNormalStatus(true);
    }

    /// <summary>Shows the screen at once, or hides it after a second.</summary>
    public void OnLoadingActive(bool active)
    {
        if (active)
        {
            SetProgress(0, Texts.Get("UI/Loading/Begins"));
            ActiveSelf = true;
        }
        else if (ActiveSelf)
        {
            Scope.Delay(1, () => ActiveSelf = false);
        }
    }

    public void OnlyShowNormalStatus(bool show) => m_Screen.ProgressBlock.ActiveSelf = show;

    /// <summary>Shows why the game can't start, with a button to try again.</summary>
    public void ShowProblem(string message, Action retry) =>
        ShowNotice(Texts.Get("UI/Loading/CantStart"), message, Texts.Get("Common/Btn/TryAgain"), retry);

    /// <summary>Shows something that the player must know before the game goes on.</summary>
    public void ShowNotice(string title, string message, string next, Action goOn)
    {
        ActiveSelf = true;
        m_Problem?.Destroy();
        var content = Ui.Column(
            Ui.Scroll(Ui.Paragraph(Markup.Escape(message), Role.Note)).Flexible(),
            Ui.Row(
                    Ui.Button(Texts.Get("Common/Btn/Quit"), Theme.Calm, static () => GameEntry.Shutdown(ShutdownType.Quit)).Flexible(),
                    Ui.Button(next, Theme.Go, GoOn).Named("BtnRetry").Flexible()
                )
                .Sized(0, 72)
        );
        m_Problem = Add(Ui.Window(title, 660, 460, content).AtAnchor(0.5f, 0.5f));

        void GoOn()
        {
            m_Problem?.Destroy();
            m_Problem = null;
            goOn();
        }
    }
}
