namespace Vantry.Game;

/// <summary>A technology on the board, with the chalk line to the next one.</summary>
internal sealed class TechTreeFormCell : UINode
{
    public const float Breadth = 220;
    public const float Length = 182;
    public const float Way = 18;
    private const float c_DiscSize = 100;
    private const int c_SolidLine = 1;

    private readonly Surface m_Line1;
    private readonly Surface m_Line2;
    private readonly UINode m_Content;
    private TechTreeFormCellModel? m_Model;
    private Action<TechTreeNode>? m_OnClick;
    private RoundButton m_Button = null!;
    private Text m_TxtName = null!;
    private Text m_TxtLevel = null!;
    private Text m_TxtStudyStatus = null!;
    private Bar m_ImgStudyProgress = null!;
    private RedDot m_Done = null!;
    private int m_CommonRedDotUIId;

    public TechTreeFormCell(string name)
        : base(name, Breadth, Length)
    {
        m_Line1 = Add(ChalkLine().FromTopLeft(Breadth / 2 - 5, Length - Way, 10, Way));
        m_Line2 = Add(ChalkLine().FromTopLeft(Breadth / 2 - 5, 0, 10, Length - Way));
        m_Content = Add(new UINode("Content").Stretched());
    }

    private TechTreeNode? Node => m_Model?.TechTreeNode;

    public void OnOpen(TechTreeFormCellModel model, Action<TechTreeNode> onClick)
    {
        OnClose();
        m_Model = model;
        m_OnClick = onClick;
        m_Line1.ActiveSelf = !model.IsNotShowLine;
        m_Line2.ActiveSelf = model is { IsNotShowLine: false, TechTreeNode: null };
        if (Node is not { } node)
        {
            return;
        }

        var tech = node.TechDef;
        m_Button = m_Content.Add(
            new RoundButton(tech.Icon, "", Theme.Off, c_DiscSize).Named($"Tech{tech.TechID}").FromTopLeft(Breadth / 2 - c_DiscSize / 2, 6)
        );
        m_Button.Clicked += OnBtnClick;
        m_ImgStudyProgress = m_Content.Add(new Bar(Theme.Buy).FromTopLeft(Breadth / 2 - 66, 84, 132, 26));
        m_Done = m_Button.Add(new RedDot().AtAnchor(1, 1, 2, 2));
        m_TxtName = m_Content.Add(
            new Text(tech.Name) { Style = new TextStyle(22, SKColors.White) { Align = 0.5f } }.FromTopLeft(4, 110, Breadth - 8, 30)
        );
        var status = m_Content.Add(
            Ui.Row(
                    new Text { Style = new TextStyle(20, Theme.Lamp) }.As(out m_TxtLevel),
                    new Text { Style = new TextStyle(20, SKColors.White) }.As(out m_TxtStudyStatus)
                )
                .FromTopLeft(0, 138, Breadth, 26)
        );
        status.MainAlign = Align.Center;
        status.Gap = 8;
        m_CommonRedDotUIId = GameEntry.UISubView.OpenUISubView(
            UISubViewId.CommonRedDotUI,
            new CommonRedDotUIParam(m_Button, $"{GameFunctionType.TechTree}.{tech.TechID}") { Corner = new Vector2(2, 2) }
        );
        Refresh();
    }

    public void Refresh()
    {
        if (Node is not { } node)
        {
            return;
        }

        bool isKnown = node.Level > 0;
        // A technology that can be studied is drawn as bright as one that has a level.
        bool isOpen = isKnown || node.IsMeetLvUpCondition;
        m_Button.Color =
            node.TargetDRTechTree == null || node.StudyEndTime > 0 ? Theme.Buy
            : isKnown ? Theme.Go
            : isOpen ? Theme.Calm
            : Theme.Off;
        m_Button.Picture.Alpha = isOpen ? 1 : 0.5f;
        m_TxtName.Alpha = m_TxtLevel.Alpha = isOpen ? 1 : 0.65f;
        m_TxtLevel.Value = $"{node.Level}/{node.TechDef.MaxLevel}";
        m_Line1.Variant = isKnown ? c_SolidLine : 0;
        m_ImgStudyProgress.ActiveSelf = m_TxtStudyStatus.ActiveSelf = node.StudyEndTime > 0;
        m_ImgStudyProgress.Color = node.IsStudyEnd ? Theme.Go : Theme.Buy;
        m_Done.ActiveSelf = node.IsStudyEnd;
        m_TxtStudyStatus.Value = Texts.Get(node.IsStudyEnd ? "UI/TechDef/Btn/HaveALook" : "UI/TechDef/Btn/Studying");
        Tick();
    }

    /// <summary>Updates the progress of the study.</summary>
    public void Tick()
    {
        if (Node is { StudyEndTime: > 0 } node)
        {
            m_ImgStudyProgress.FillAmount =
                1 - (float)(node.StudyEndTime - TimeUtility.GetClientEpochTimestamp()) / Math.Max(1, node.StudyWaitTime);
            m_ImgStudyProgress.Caption = node.IsStudyEnd ? "" : TimeUtility.FormatNowLeftTime_DayCh(node.StudyEndTime);
        }
    }

    public void OnClose()
    {
        GameEntry.UISubView.TryCloseUISubView(m_CommonRedDotUIId);
        m_Content.DestroyChildren();
        m_Model = null;
        m_OnClick = null;
        m_CommonRedDotUIId = 0;
    }

    private void OnBtnClick()
    {
        if (Node is { } node)
        {
            m_OnClick?.Invoke(node);
        }
    }

    /// <summary>A line to the next technology, dotted until this one has a level.</summary>
    private static Surface ChalkLine() =>
        new(
            "ChalkLine",
            static (canvas, rect, key) =>
            {
                float top = rect.Top + 4;
                if (key.Variant == c_SolidLine)
                {
                    canvas.DrawLine(rect.MidX, top, rect.MidX, rect.Bottom, Pen.Line(SKColors.White.Fade(0.85f), 6));
                    return;
                }

                using var dots = Pen.Dashed(SKColors.White.Fade(0.45f), 5, 3, 7);
                canvas.DrawLine(rect.MidX, top, rect.MidX, rect.Bottom, dots);
            }
        );
}
