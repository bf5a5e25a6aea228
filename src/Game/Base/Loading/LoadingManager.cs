namespace Vantry.Game;

/// <summary>The bar of the loading form.</summary>
public sealed class LoadingManager : SingLeton<LoadingManager>
{
    private int? m_LoadingResourceFormId;
    private float m_currentProgress;
    private string m_Text = "";

    private static LoadingResourceForm? Form => GameEntry.UI.GetUIForm(UIFormId.LoadingResourceForm) as LoadingResourceForm;

    /// <summary>Opens the form, if it isn't open, and goes on when it is.</summary>
    public void LoadingShow(Action? action = null)
    {
        m_currentProgress = 0;
        if (Form is { } form)
        {
            m_LoadingResourceFormId = form.SerialId;
            form.FormAction(action);
        }
        else
        {
            m_LoadingResourceFormId = GameEntry.UI.OpenUIForm(UIFormId.LoadingResourceForm, action) ?? m_LoadingResourceFormId;
        }
    }

    /// <summary>Adds to the bar; 1 fills it.</summary>
    public void SetProgress(float progress, string text) => Show(progress >= 1 ? 1 : m_currentProgress + progress, text);

    /// <summary>The bar never goes back.</summary>
    public void ShowAtLeast(float progress, string text) => Show(MathF.Max(progress, m_currentProgress), text);

    /// <summary>Also a form that is still on its way.</summary>
    public void Close()
    {
        if (m_LoadingResourceFormId is { } id)
        {
            GameEntry.UI.CloseUIForm(id);
            m_LoadingResourceFormId = null;
        }
        m_currentProgress = 0;
    }

    private void Show(float progress, string text)
    {
        if (progress != m_currentProgress || text != m_Text)
        {
            (m_currentProgress, m_Text) = (progress, text);
            Form?.SetProgress(progress, text);
        }
    }
}
