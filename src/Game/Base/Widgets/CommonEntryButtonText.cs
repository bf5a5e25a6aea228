namespace Vantry.Game;

/// <param name="Parent">A node for texts, whose layout is the same as that of the buttons.</param>
public sealed record CommonEntryButtonTextParam(UINode Parent, string Name)
{
    public int SiblingIndex { get; init; }
    public bool IsShowOutline { get; init; } = true;

    /// <summary>The size of the button.</summary>
    public Vector2 Size { get; init; }
    public Vector2 Pos { get; init; }
    public Vector2 TextSize { get; init; }
    public int FontSize { get; init; }
    public float LineSpacing { get; init; } = 1;
    public Action<CommonEntryButtonText>? OnOpen { get; init; }
}

/// <summary>The name of an entry button, for lists that show all names in a layer of their own.</summary>
public sealed class CommonEntryButtonText : UISubViewLogic
{
    private readonly Text m_CurrText;
    private CommonEntryButtonTextParam m_TextParam = null!;

    public CommonEntryButtonText() => m_CurrText = Add(new Text().AtAnchor(0.5f, 0));

    protected internal override void OnOpen(object? userData)
    {
        var param = (CommonEntryButtonTextParam)userData!;
        m_TextParam = param;
        AttachToParent(param.Parent);
        SiblingIndex = param.SiblingIndex;
        SizeDelta = Preferred = param.Size;
        m_CurrText.SizeDelta = param.TextSize;
        m_CurrText.AnchoredPosition = param.Pos;
        m_CurrText.Style = new TextStyle(param.FontSize, SKColors.White)
        {
            Align = 0.5f,
            LineSpacing = param.LineSpacing,
            Wraps = true,
        };
        SetText(param.Name);
        param.OnOpen?.Invoke(this);
    }

    public void SetText(string text) => m_CurrText.Value = text;

    public void SetTextColor(SKColor color, SKColor outline) =>
        m_CurrText.Style = m_CurrText.Style with { Color = color, Outline = m_TextParam.IsShowOutline ? outline : default };
}
