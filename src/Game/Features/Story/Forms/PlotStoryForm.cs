namespace Vantry.Game;

/// <summary>
/// Tells a story line by line: a tap brings the whole line, the next one the line after it. Choices lead into side stories and back.
/// </summary>
public sealed partial class PlotStoryForm : UGuiForm
{
    private const float c_LetterTime = 0.06f;

    private readonly List<int> m_Chosen = [];
    private PlotStoryParams? m_Param;
    private List<DRPlot> m_Lines = [], m_BranchLines = [];
    private int m_Line, m_BranchLine;
    private bool m_IsInBranch;
    private List<(Text Field, string Text)> m_Typed = [];
    private Owned? m_Typing;

    private DRPlot MainLine => m_Lines[m_Line];
    private bool IsLastLine => m_Line == m_Lines.Count - 1;

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Param = userData as PlotStoryParams;
        m_Param?.OnOpenComplete?.Invoke();
        m_Lines = m_Param == null ? [] : PlotStoryManager.GetPlotStoryDic(m_Param.StoryId);
        (m_Line, m_AnimIndex, m_IsFirstBox) = (0, m_Param?.AnimIndex ?? 0, true);
        HideAll();
        if (m_Lines.Count == 0)
        {
            // Whoever waits for the story's end isn't left waiting.
            WhileOpen.Delay(0, Close);
            return;
        }
        ShowMainLine();
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        base.OnClose(isShutdown, userData);
        EndTyping();
        EndScene();
        var param = m_Param;
        m_Param = null;
        if (!isShutdown)
        {
            param?.OnCloseComplete?.Invoke();
        }
    }

    private void ClickSkipBtn() => Close();

    private void ClickContinueBtn()
    {
        if (m_Typed.Count > 0)
        {
            EndTyping();
            return;
        }
        if (!m_IsInBranch && SkipAnimation())
        {
            return;
        }
        MoveOn();
    }

    private void MoveOn()
    {
        if (m_IsInBranch && ++m_BranchLine < m_BranchLines.Count)
        {
            Show(m_BranchLines[m_BranchLine]);
        }
        else if (m_IsInBranch && MainLine.ChooseAll && m_Chosen.Count < OptionsOf(MainLine).Count)
        {
            Show(MainLine);
        }
        else if (IsLastLine)
        {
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
        (m_IsInBranch, m_BranchLine) = (true, -1);
        MoveOn();
    }

    /// <summary>The options of a line that have words, with their places and the stories that they lead to.</summary>
    private static List<(int Place, string Text, int StoryId)> OptionsOf(DRPlot line) =>
        [.. new[] { (0, line.Option1Txt, line.Option1StoryID), (1, line.Option2Txt, line.Option2StoryID), (2, line.Option3Txt, line.Option3StoryID) }
            .Where(static option => option.Item2 != "")];

    private void Type(Text field, string text) => Type([(field, text)]);

    /// <summary>Writes texts letter by letter. All of each has its place from the start, so that no word jumps to the next line.</summary>
    private void Type(List<(Text Field, string Text)> texts)
    {
        EndTyping();
        m_Typed = texts;
        int shown = 0, length = texts.Max(static each => each.Text.Length);
        ShowPart();
        m_Typing = WhileOpen.Repeat(c_LetterTime, () =>
        {
            if (shown >= length)
            {
                EndTyping();
                return;
            }
            ShowPart();
        });

        void ShowPart()
        {
            shown++;
            foreach (var (field, text) in texts)
            {
                int end = Math.Min(shown, text.Length);
                end += end < text.Length && char.IsLowSurrogate(text[end]) ? 1 : 0;
                field.Value = $"{text[..end]}<color=#00000000>{text[end..]}</color>";
            }
        }
    }

    /// <summary>What is being written stands there whole.</summary>
    private void EndTyping()
    {
        m_Typing?.End();
        if (m_Typed.Count == 0)
        {
            return;
        }
        m_Typed.ForEach(static each => each.Field.Value = each.Text);
        m_Typed = [];
        m_Talking?.Talk(false);
        UpdateContinueText();
    }
}
