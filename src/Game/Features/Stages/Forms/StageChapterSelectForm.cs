namespace Vantry.Game;

/// <summary>The chapters of stages, each as a small world under glass.</summary>
public sealed class StageChapterSelectForm : UGuiForm
{
    private readonly List<DRChapterList> m_Chapters = GameEntry.ConfigTable.Tables.DTChapterList.DataList;
    private UINode m_Worlds = null!;
    private Text m_ChapterTitle = null!;
    private Text m_ChapterDesc = null!;
    private Text m_ChapterLockDesc = null!;
    private Bar m_ChapterProgress = null!;
    private UINode m_LastBtn = null!;
    private UINode m_NextBtn = null!;
    private TextButton m_BtnPlay = null!;
    private int m_SelectChapterIndex;

    private DRChapterList Chapter => m_Chapters[m_SelectChapterIndex];

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("Stage/Worlds"), Backdrops.Country("shelf", 2.1f, -80), 370, SheetStyle.Wood) { Close = Close };
        page.Scene.Add(new UINode().As(out m_Worlds).Stretched());
        page.Scene.With(
            PageArrow.Create(-1, TurnPage).As(out m_LastBtn).CenteredAt(59, 627),
            PageArrow.Create(1, TurnPage).As(out m_NextBtn).CenteredAt(691, 627)
        );
        var inside = Ui.Column(
            Ui.Text("", Role.Heading, 0.5f).As(out m_ChapterTitle),
            Ui.Paragraph("", Role.Note, 0.5f).As(out m_ChapterDesc),
            Ui.Text(Texts.Get("Stage/Chapter/Closed"), Role.Soft, 0.5f).As(out m_ChapterLockDesc),
            new Bar(Theme.Buy).As(out m_ChapterProgress).Sized(0, 34)
        );
        inside.Gap = 12;
        page.SetContent(inside);
        page.SetButtons(Ui.Button(Texts.Get("Stage/Lift"), Theme.Go, Event_ClickPlayBtn).As(out m_BtnPlay));
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // The last one if all are finished, and the first one behind a door that was just opened.
        m_SelectChapterIndex = Math.Max(0, m_Chapters.FindLastIndex(static chapter => StageChapterMgr.Instance.IsOpen(chapter.ID)));
        ShowChapterUI();
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Worlds.DestroyChildren();
        base.OnClose(isShutdown, userData);
    }

    private void TurnPage(int step)
    {
        m_SelectChapterIndex += step;
        ShowChapterUI();
    }

    private void ShowChapterUI()
    {
        m_LastBtn.ActiveSelf = m_SelectChapterIndex > 0;
        m_NextBtn.ActiveSelf = m_SelectChapterIndex < m_Chapters.Count - 1;
        m_Worlds.DestroyChildren();
        // The neighbouring chapters are partly visible at the sides.
        for (int side = -1; side <= 1; side += 2)
        {
            if (m_Chapters.ElementAtOrDefault(m_SelectChapterIndex + side) is { } neighbour)
            {
                m_Worlds.Add(new StageWorld(neighbour, 330, hasDome: true).CenteredAt(345 + side * 470, 677));
            }
        }

        m_Worlds.Add(new StageWorld(Chapter, 560, hasDome: true).CenteredAt(345, 567));
        var progress = StageChapterMgr.Instance;
        int all = StageChapterMgr.Instance.ChapterStageDicts[Chapter.ID].Count();
        int passed = progress.CountPassed(Chapter.ID);
        bool isOpen = progress.IsOpen(Chapter.ID);
        m_ChapterTitle.Value = $"{Chapter.ID}  {Texts.Get(Chapter.KeyName)}";
        m_ChapterDesc.Value = Texts.Get(Chapter.KeyDesc);
        m_ChapterLockDesc.ActiveSelf = !isOpen;
        m_ChapterProgress.FillAmount = (float)passed / all;
        m_ChapterProgress.Caption = Texts.Get("Stage/WonCount", passed == all ? Texts.Get("Common/AllDone") : $"{passed}/{all}");
        // On a closed chapter, a tap on the button says why.
        m_BtnPlay.Color = isOpen ? Theme.Go : Theme.Off;
    }

    private void Event_ClickPlayBtn()
    {
        if (StageChapterMgr.Instance.IsOpen(Chapter.ID))
        {
            GameEntry.UI.OpenUIForm(UIFormId.LevelSelectionForm, Chapter);
        }
        else
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.ChapterClosed);
        }
    }
}
