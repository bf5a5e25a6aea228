namespace Vantry.Game;

/// <summary>A text on the map that is read line by line. A tap shows the next line, and after the last one the text disappears.</summary>
public abstract class UIStoryEntity : EntityUI
{
    private readonly Typewriter m_Typewriter = new();
    private List<DRPlot> m_DRPlotLists = [];
    private int m_CurrentConversationIndex;

    /// <summary>The speech bubble for the text.</summary>
    protected static UINode Sheet(float height, params ReadOnlySpan<UINode> parts) =>
        EntityUITemplates.SteadyWidget(
            EntityUITemplates
                .Bubble()
                .Named("Bg")
                .Sized(380, height)
                .AtAnchor(0.5f, 0.5f, 0, height / 2)
                .With(Ui.Paragraph("", Role.Body, 0.5f).Named("Words").Stretched(24, 22, 24, 30))
                .With(parts)
        );

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        AddButton(Find<UINode>("Bg"));
    }

    public override void OnClick()
    {
        if (m_CurrentConversationIndex + 1 >= m_DRPlotLists.Count)
        {
            HideSelf();
            return;
        }

        m_CurrentConversationIndex++;
        SetStory();
    }

    protected void StartStory(int storyId)
    {
        m_DRPlotLists = PlotStoryManager.GetPlotStoryDic(storyId);
        m_CurrentConversationIndex = 0;
        if (m_DRPlotLists.Count > 0)
        {
            SetStory();
        }
        else
        {
            // Without a text nothing is shown.
            WhileShown.Delay(0, HideSelf);
        }
    }

    protected virtual void ShowLine(DRPlot line) { }

    private void SetStory()
    {
        var line = m_DRPlotLists[m_CurrentConversationIndex];
        m_Typewriter.Type(WhileShown, Find<Text>("Bg/Words"), line.Dialogue == "" ? "" : Texts.Get(line.Dialogue));
        ShowLine(line);
    }
}
