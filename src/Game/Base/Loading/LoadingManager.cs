namespace Vantry.Game;

/// <summary>Controls the loading form and its progress bar.</summary>
public sealed class LoadingManager : SingLeton<LoadingManager>
{
    private int? m_LoadingResourceFormId;
    private float m_currentProgress;
    private string m_Text = "";

    private static LoadingResourceForm? Form => GameEntry.UI.GetUIForm(UIFormId.LoadingResourceForm) as LoadingResourceForm;

    /// <summary>Opens the loading form, unless it is open, and then calls <c>action</c>.</summary>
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

    /// <summary>Adds to the progress; 1 fills the bar.</summary>
    public void SetProgress(float progress, string text) => Show(progress >= 1 ? 1 : m_currentProgress + progress, text);

    /// <summary>Sets the progress, unless it is higher already.</summary>
    public void ShowAtLeast(float progress, string text) => Show(MathF.Max(progress, m_currentProgress), text);

    /// <summary>Closes the form, even if it is still loading.</summary>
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
            m_currentProgress = progress;
            m_Text = text;
            Form?.SetProgress(progress, text);
        }
    }
}
