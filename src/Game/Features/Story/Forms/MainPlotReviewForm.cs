namespace Vantry.Game;

/// <summary>The chapters that the player has reached. A tap unfolds a chapter, and its sessions can be played again.</summary>
public sealed class MainPlotReviewForm : UGuiForm
{
    private const float c_RowHeight = 84;
    private const float c_UnfoldTime = 0.4f;
    private const float c_FoldTime = 0.25f;

    private ScrollView m_ScrollContent = null!;
    private Text m_Nothing = null!;
    private Surface? m_Mark;
    private UINode? m_SessionContent;
    private int m_OpenChapter;
    private bool m_IsFolding;

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("UI/Story/LookBack"), Backdrops.Picture("PackageBigImg1/workshop"), 860)
        {
            MinHeight = 300,
            Close = Close,
        };
        page.Scene.Add(new ElfView(Species.Petalpip, ElfBody.Idle, 330).StandingAt(375, 462));
        m_ScrollContent = page.SetContent(Ui.Scroll());
        page.Sheet.Add(Ui.Text(Texts.Get("UI/Story/NoneYet"), Role.Heading, 0.5f).As(out m_Nothing).FromTopLeft(40, 120, 670, 60));
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_ScrollContent.Content.DestroyChildren();
        m_SessionContent = null;
        m_Mark = null;
        m_OpenChapter = 0;
        m_IsFolding = false;
        var plot = MainPlotMgr.Instance;
        foreach (int chapter in plot.MainPlotDic.Keys.Where(chapter => plot.CurChapterId == 0 || chapter <= plot.CurChapterId))
        {
            var row = GameEntry.ConfigTable.Tables.DTMainChapter[chapter];
            var box = m_ScrollContent.Content.Add(Ui.Column());
            var mark = Ui.FoldArrow(isOpen: false, 46);
            box.Add(
                Ui.Button(
                        Texts.Get("UI/Story/Chapter", chapter, Texts.Get(row.KeyName)),
                        Theme.Title,
                        () => ChapterOnClick(chapter, box, mark)
                    )
                    .Sized(0, 92)
                    .With(mark.AtAnchor(1, 0.5f, -24, 3))
            );
        }

        m_Nothing.ActiveSelf = m_ScrollContent.Content.ChildCount == 0;
    }

    private void ChapterOnClick(int chapter, UINode box, Surface mark)
    {
        if (m_IsFolding)
        {
            return;
        }

        bool isOpen = m_OpenChapter == chapter;
        m_OpenChapter = isOpen ? 0 : chapter;
        if (m_Mark != null)
        {
            m_Mark.Variant = 0;
        }

        m_Mark = mark;
        mark.Variant = isOpen ? 0 : 1;
        if (m_SessionContent is { } former)
        {
            AnimateHeight(former, 0, c_FoldTime, former.Destroy);
        }

        m_SessionContent = null;
        if (isOpen)
        {
            return;
        }

        var sessions = Ui.Column([.. MainPlotMgr.Instance.MainPlotDic[chapter].Select(session => SessionOf(chapter, session))]);
        m_SessionContent = box.Add(new UINode("Sessions") { ClipsChildren = true }.With(sessions.Stretched()));
        AnimateHeight(
            m_SessionContent,
            sessions.ChildCount * (c_RowHeight + sessions.Gap),
            c_UnfoldTime,
            null,
            () => m_ScrollContent.BringIntoSight(box, seconds: 0)
        );
    }

    private void AnimateHeight(UINode node, float height, float seconds, Action? done, Action? changed = null)
    {
        m_IsFolding = true;
        float from = MathF.Max(node.Preferred.Y, 1);
        node.Preferred = new Vector2(0, from);
        WhileOpen
            .Tween(
                from,
                MathF.Max(height, 1),
                seconds,
                y =>
                {
                    node.Preferred = new Vector2(0, y);
                    changed?.Invoke();
                }
            )
            .SetEase(Eases.OutCubic)
            .OnComplete(() =>
            {
                m_IsFolding = false;
                done?.Invoke();
            });
    }

    private static Surface SessionOf(int chapter, int sessionId)
    {
        var plot = MainPlotMgr.Instance;
        var row = GameEntry.ConfigTable.Tables.DTMainPlot[sessionId];
        bool isTold = plot.CurChapterId == 0 || chapter < plot.CurChapterId || sessionId < plot.CurPlotID;
        bool isNext = sessionId == plot.CurPlotID;
        string color =
            isTold ? "A07F68"
            : isNext ? "FF8976"
            : "8F8F8F";
        string title = Texts.Get("UI/Story/NumberedPart", plot.GetSessionIndex(sessionId, chapter), Texts.Get(row.KeyName));
        var card = Ui.CardRow(c_RowHeight, Ui.Text($"<color=#{color}>{title}</color>").Flexible());
        if (isTold)
        {
            card.Children[0].Add(Ui.Button(Texts.Get("UI/Story/Play"), Theme.Calm, () => PlotOnClick(row)).Sized(140, 58));
        }

        return card;
    }

    private static void PlotOnClick(DRMainPlot session)
    {
        Log.Info("播放剧情");
        GameEntry.UI.OpenUIForm(UIFormId.PlotStoryForm, new PlotStoryParams(PlotStoryMode.OnItsOwn, session.Plot));
    }
}
