namespace Vantry.Game;

/// <summary>The form that is shown while the tables and the map are loaded.</summary>
public sealed class LoadingResourceForm : UGuiForm
{
    private readonly LoadingScreen m_Screen = new();

    public void SetProgress(float progress, string description)
    {
        m_Screen.SetProgress(progress, description);
        if (Texts.Find("Common/Version") != null)
        {
            m_Screen.Version = Texts.Get("Common/Version", PackageConfigurationManager.Instance.GetVer_Ex());
        }
    }

    /// <summary>Calls what was waiting for the form.</summary>
    public void FormAction(Action? action) => action?.Invoke();

    protected override UINode Build() => m_Screen;

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var tips = GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.LoadingTips;
        m_Screen.Tip = Texts.Get(tips[Random.Shared.Next(tips.Count)]);
        SetProgress(0, Texts.Get("UI/Loading/GoesOn"));
        GameEntry.BuiltinData.GetGameEntranceForm().ActiveSelf = false;
        Effects.PlayInForm("Login/LoadingEff2", m_Screen.ProgressBlock, new Vector2(0, 24));
        FormAction(userData as Action);
    }
}

/// <summary>Shown while a broken connection is being restored.</summary>
public sealed class LoadingForm : UGuiForm
{
    protected override UINode Build()
    {
        var bubble = Ui.Card().Sized(420, 120).AtAnchor(0.5f, 0.5f);
        bubble.Add(Ui.Text(Texts.Get("UI/Connection/Reconnecting"), Role.Heading, 0.5f).Stretched());
        return bubble;
    }
}
