/*
 * Leads through one story's lines: OnOpen loads them and shows the first after a short delay, then
 * each tap that reaches OnContinue shows the next or closes the form. The mode is read at opening
 * and fixes speaker size, background and roles for the whole story.
 */
namespace Vantry.Game;

/// <summary>Tells a story in a single text box for all speakers. In mode 1 it lies over the map, else over a picture.</summary>
public sealed class PlotStoryFormForGuide : StoryForm
{
    private const float c_EntranceDelay = 0.05f;
    private const float c_ApproachTime = 1;

    private List<DRPlot> m_Lines = [];
    private int m_Line;
    private bool m_IsOverMap;

    protected override bool IsLastLine => m_Line == m_Lines.Count - 1;

    protected override UINode Build() => BuildStory([], [], []);

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Line = 0;
        m_Lines = Param == null ? [] : PlotStoryManager.GetPlotStoryDic(Param.StoryId);
        if (m_Lines.Count == 0)
        {
            WhileOpen.Delay(0, Close);
            return;
        }

        m_IsOverMap = Param!.Mode == PlotStoryMode.OverMap;
        SpeakerScale = m_IsOverMap ? c_SmallSpeakerScale : 1;
        m_ImageDialogBg.ActiveSelf = !m_IsOverMap;
        ShowBehindDialog("");
        WhileOpen.Delay(
            c_EntranceDelay,
            () =>
            {
                m_ImagePlotMask.ActiveSelf = false;
                m_Stage.ActiveSelf = m_ObjDialogBox.ActiveSelf = true;
                // The skip button waits for the box, and stays hidden for a story of one line,
                // where index 0 is already the last.
                ShowDialog(m_Lines[0], !m_IsOverMap, m_IsOverMap ? 0 : c_ApproachTime, () => m_ObjSkipBtn.ActiveSelf = !IsLastLine);
            }
        );
    }

    protected override void OnContinue()
    {
        // Without lines IsLastLine is false, as 0 differs from -1, so the count is tested too.
        if (m_Lines.Count == 0 || IsLastLine)
        {
            Close();
            return;
        }

        m_Line++;
        EndTalking();
        ShowDialog(m_Lines[m_Line], !m_IsOverMap, 0);
    }
}
