namespace Vantry.Game;

/// <summary>Explains a part of the game in sections. The texts decide how many there are.</summary>
public sealed class GameplayDetailsForm : UGuiForm
{
    private readonly List<int> m_ItemSerialIds = [];
    private Window m_TxtTitle = null!;
    private ScrollView m_Scroll = null!;
    private LinearBox m_Content = null!;

    protected override UINode Build() =>
        AnimatePanel(
            (m_TxtTitle = Ui.Window("", 660, 700, Ui.Scroll(Ui.Column().As(out m_Content)).As(out m_Scroll), Close))
                .FitHeight(300, 900)
                .AddBehind(new ElfView(Species.OldStarlace, ElfBody.Idle, 270), -206, 176)
                .AtAnchor(0.5f, 0.5f)
        );

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Scroll.Offset = 0;
        if (userData is not string { Length: > 0 } name)
        {
            Log.Error("传入的玩法名称为空");
            return;
        }

        m_TxtTitle.Title = Texts.Find($"UI/{name}Help") ?? Texts.Get("Common/RuleExplain");
        List<GameplayDetailsFormItemParam> sections = [];
        while (Texts.Find($"UI/{name}Help/Title{sections.Count + 1}") is { } title)
        {
            sections.Add(
                new GameplayDetailsFormItemParam(
                    title,
                    Texts.Get($"UI/{name}Help/Content{sections.Count + 1}"),
                    m_Content,
                    IsShowCuttingLine: true
                )
            );
        }

        if (sections.Count == 0)
        {
            Log.Error($"传入的玩法{name}没有说明文本多语言");
            return;
        }

        sections[^1] = sections[^1] with { IsShowCuttingLine = false };
        sections.ForEach(section => m_ItemSerialIds.Add(GameEntry.UISubView.OpenUISubView(UISubViewId.GameplayDetailsFormItem, section)));
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        if (!isShutdown)
        {
            m_ItemSerialIds.ForEach(static id => GameEntry.UISubView.TryCloseUISubView(id));
        }

        m_ItemSerialIds.Clear();
        base.OnClose(isShutdown, userData);
    }
}

public readonly record struct GameplayDetailsFormItemParam(string Title, string Content, UINode Parent, bool IsShowCuttingLine);

/// <summary>One section, with a line below it unless it is the last.</summary>
public sealed class GameplayDetailsFormItem : UISubViewLogic
{
    private readonly Text m_TxtTitle;
    private readonly Text m_TxtContent;
    private readonly UINode m_CuttingLine;
    private readonly LinearBox m_Column;

    public GameplayDetailsFormItem()
    {
        m_CuttingLine = new Surface(
            "CuttingLine",
            static (canvas, rect, _) => canvas.DrawLine(rect.Left, rect.MidY, rect.Right, rect.MidY, Pen.Line(Theme.PaperLine, 3)),
            0
        ).Sized(0, 12);
        m_Column = Add(
            Ui.Column(Ui.Text("", Role.Heading).As(out m_TxtTitle), Ui.Paragraph("", Role.Note).As(out m_TxtContent), m_CuttingLine)
                .Stretched()
        );
    }

    protected override Vector2 MeasureContent(float maxWidth) => m_Column.Measure(maxWidth);

    protected override void OnOpen(object? userData)
    {
        var param = (GameplayDetailsFormItemParam)userData!;
        m_TxtTitle.Value = param.Title;
        m_TxtContent.Value = param.Content;
        m_CuttingLine.ActiveSelf = param.IsShowCuttingLine;
        AttachToParent(param.Parent);
    }
}
