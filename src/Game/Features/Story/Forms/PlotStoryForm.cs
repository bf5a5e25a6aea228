namespace Vantry.Game;

/// <summary>
/// Tells a story line by line. A tap completes the line, and the next one goes on. Choices lead into side stories and back.
/// </summary>
public sealed partial class PlotStoryForm : StoryForm
{
    private readonly List<int> m_Chosen = [];
    private List<DRPlot> m_Lines = [];
    private List<DRPlot> m_BranchLines = [];
    private int m_Line;
    private int m_BranchLine;
    private bool m_IsInBranch;

    protected override bool IsLastLine => m_Line == m_Lines.Count - 1;
    private DRPlot MainLine => m_Lines[m_Line];

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Lines = Param == null ? [] : PlotStoryManager.GetPlotStoryDic(Param.StoryId);
        m_Line = 0;
        m_AnimIndex = Param?.AnimIndex ?? 0;
        ShowOnly(false, m_ImagePlotMask);
        if (m_Lines.Count == 0)
        {
            // The form closes even if the story doesn't exist, because the caller waits for its end.
            WhileOpen.Delay(0, Close);
            return;
        }

        ShowMainLine();
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        EndAnimation();
        foreach (var place in (UINode[])[InnermonologuePlot, AnimPlot, m_SelectedPlot])
        {
            place.DestroyChildren();
        }

        base.OnClose(isShutdown, userData);
    }

    protected override void OnContinue()
    {
        if (m_IsInBranch || !SkipAnimation())
        {
            ShowNextLine();
        }
    }

    private void ShowNextLine()
    {
        if (m_IsInBranch)
        {
            m_BranchLine++;
        }

        if (m_IsInBranch && m_BranchLine < m_BranchLines.Count)
        {
            Show(m_BranchLines[m_BranchLine]);
        }
        else if (m_IsInBranch && MainLine.ChooseAll && m_Chosen.Count < OptionsOf(MainLine).Count)
        {
            Show(MainLine);
        }
        else if (IsLastLine)
        {
            // The opening counts as seen only here. If the player leaves during the lines after the last animation, they are shown again.
            RequestRecord(m_Lines[0].AnimaCount);
            Close();
        }
        else
        {
            m_Line++;
            ShowMainLine();
        }
    }

    private void ShowMainLine()
    {
        m_IsInBranch = false;
        m_Chosen.Clear();
        Show(MainLine);
    }

    private void OnOptionSelected(int option, int storyId)
    {
        m_Chosen.Add(option);
        m_BranchLines = storyId == 0 ? [] : PlotStoryManager.GetPlotStoryDic(storyId);
        m_IsInBranch = true;
        m_BranchLine = -1;
        ShowNextLine();
    }

    /// <summary>The options of a line that have a text, with their positions and the stories to which they lead.</summary>
    private static List<(int Place, string Text, int StoryId)> OptionsOf(DRPlot line) =>
        [
            .. new (string Text, int StoryId)[]
            {
                (line.Option1Txt, line.Option1StoryID),
                (line.Option2Txt, line.Option2StoryID),
                (line.Option3Txt, line.Option3StoryID),
            }
                .Where(static option => option.Text != "")
                .Select(static (option, place) => (place, option.Text, option.StoryId)),
        ];
}
