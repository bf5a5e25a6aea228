namespace Vantry.Game;

/// <summary>A story that is told on the map, line by line: a tap brings the next line, and after the last one it goes.</summary>
public abstract class UIStoryEntity : EntityUI
{
    private readonly Typewriter m_Typewriter = new();
    private List<DRPlot> m_DRPlotLists = [];
    private int m_CurrentConversationIndex;

    /// <summary>A sheet of paper for the words.</summary>
    protected static UINode Sheet(float height, params ReadOnlySpan<UINode> parts) => EntityUITemplates.SteadyWidget(
        EntityUITemplates.Bubble().Named("Bg").Sized(380, height).At(0.5f, 0.5f, 0, height / 2).With(Ui.Paragraph("", Role.Body, 0.5f).Named("Words").Over(24, 22, 24, 30)).With(parts));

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

    protected void Tell(int storyId)
    {
        (m_DRPlotLists, m_CurrentConversationIndex) = (PlotStoryManager.GetPlotStoryDic(storyId), 0);
        if (m_DRPlotLists.Count > 0)
        {
            SetStory();
        }
        else
        {
            // Nobody has to look at an empty sheet.
            WhileShown.Delay(0, HideSelf);
        }
    }

    protected virtual void ShowLine(DRPlot line)
    {
    }

    private void SetStory()
    {
        var line = m_DRPlotLists[m_CurrentConversationIndex];
        m_Typewriter.Type(WhileShown, Find<Text>("Bg/Words"), line.Dialogue == "" ? "" : Texts.Get(line.Dialogue));
        ShowLine(line);
    }
}
