namespace Vantry.Game;

/// <summary>A progress bar with a text, for loading files when the first screen is closed.</summary>
public class UpdateResourceForm : UINode
{
    private readonly Bar m_ProgressSlider = new(Theme.Go);
    private readonly Text m_DescriptionText = Ui.Text("", Role.Label, 0.5f);

    public UpdateResourceForm() =>
        Add(Ui.Column(m_DescriptionText.Sized(640, 40), m_ProgressSlider.Sized(560, 30)).AtAnchor(0.5f, 0, 0, 130));

    /// <param name="progress">From 0 to 1.</param>
    public void SetProgress(float progress, string description)
    {
        m_ProgressSlider.FillAmount = progress;
        m_DescriptionText.Value = description;
    }
}

/// <summary>A progress bar for files from the server.</summary>
public sealed class CDNResourceForm : UpdateResourceForm;
