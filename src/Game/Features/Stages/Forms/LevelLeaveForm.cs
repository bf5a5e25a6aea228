namespace Vantry.Game;

/// <summary>Shown when the player leaves an unfinished stage, which shrinks to a small world under glass.</summary>
public sealed class LevelLeaveForm : UGuiForm
{
    private const float c_ReadingSeconds = 2.5f;

    private UINode m_World = null!;
    private UINode m_ClickText = null!;
    private Bar m_Done = null!;
    private Action? m_OnLeft;

    protected override UINode Build()
    {
        var form = new UINode("Leave");
        form.Stretch();
        form.With(
            new Rays(Theme.Lamp, 1000).AtAnchor(0.5f, 0.5f, 0, 60),
            new UINode("World", 520, 620).As(out m_World).AtAnchor(0.5f, 0.5f, 0, 70),
            Ui.OutlinedText(Texts.Get("Stage/Leave"), 42, Theme.Title.Darken(0.55f)).Sized(700, 64).AtAnchor(0.5f, 0.5f, 0, -290),
            new Bar(Theme.Buy).As(out m_Done).Sized(420, 36).AtAnchor(0.5f, 0.5f, 0, -350),
            Ui.Text(Texts.Get("Common/ClickContinue"), Role.Label, 0.5f).As(out m_ClickText).Sized(600, 40).AtAnchor(0.5f, 0.5f, 0, -410)
        );
        return AnimatePanel(form);
    }

    /// <param name="userData">An action that follows when the form closes, or null.</param>
    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_OnLeft = userData as Action;
        // If an action follows, the form closes by itself.
        m_ClickText.ActiveSelf = m_OnLeft == null;
        var chapter = StageMapMgr.Instance.Stage?.ChapterID_Ref ?? GameEntry.ConfigTable.Tables.DTChapterList.DataList[0];
        m_World.DestroyChildren();
        var world = m_World.Add(new StageWorld(chapter, 520, hasDome: true).AtAnchor(0.5f, 0.5f));
        world.LocalScale = new Vector3(1.8f);
        world.ScaleTo(1, 0.6f).SetEase(Eases.OutBack);
        var outlines = StageTileMgr.Instance.All.Where(static tile => tile.OutlineDef != null).ToArray();
        int done = outlines.Count(static tile => !tile.CanFill);
        m_Done.FillAmount = (float)done / Math.Max(1, outlines.Length);
        m_Done.Caption = Texts.Get("Stage/Leave/Done", done, outlines.Length);
        m_Done.ActiveSelf = outlines.Length > 0;
        if (m_OnLeft != null)
        {
            WhileOpen.Delay(c_ReadingSeconds, Close);
        }
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_World.DestroyChildren();
        base.OnClose(isShutdown, userData);
        var onLeft = m_OnLeft;
        m_OnLeft = null;
        if (!isShutdown)
        {
            onLeft?.Invoke();
        }
    }
}
