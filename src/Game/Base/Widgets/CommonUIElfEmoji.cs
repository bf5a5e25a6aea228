namespace Vantry.Game;

/// <param name="Parent">Who says it; the bubble stands over its head.</param>
public sealed record CommonUIElfEmojiParam(string EmojiName, UINode Parent)
{
    public Action<CommonUIElfEmoji>? OnOpen { get; init; }
    public Action<CommonUIElfEmoji>? OnClose { get; init; }
}

/// <summary>An emoji in a bubble that pops up, stays a moment and goes.</summary>
public sealed class CommonUIElfEmoji : UISubViewLogic
{
    private const float c_Size = 64, c_Pop = 0.25f, c_Stay = 1.6f, c_Go = 0.2f;

    private readonly Image m_ImageEmoji;
    private CommonUIElfEmojiParam m_Param = null!;

    public CommonUIElfEmoji()
    {
        SizeDelta = Preferred = new Vector2(c_Size, c_Size);
        Add(new Surface("Bubble", Paint, 4).Over());
        m_ImageEmoji = Add(new Image().Over(12, 16, 12, 8));
    }

    protected internal override void OnOpen(object? userData)
    {
        m_Param = (CommonUIElfEmojiParam)userData!;
        m_ImageEmoji.Sprite = Sprites.Get(UIExtension.GetElfExpressionSpritePath(m_Param.EmojiName));
        PlaceIn(m_Param.Parent);
        AnchorMin = AnchorMax = new Vector2(0.72f, 0.9f);
        (Pivot, AnchoredPosition) = (new Vector2(0.4f, 0), Vector2.Zero);
        LocalScale = Vector3.Zero;
        WhileOpen.Sequence()
            .Append(this.ScaleTo(1, c_Pop).SetEase(Eases.OutBack))
            .AppendInterval(c_Stay)
            .Append(this.ScaleTo(0, c_Go))
            .OnComplete(() => GameEntry.UISubView.TryCloseUISubView(SerialId));
        m_Param.OnOpen?.Invoke(this);
    }

    protected internal override void OnClose(bool isShutdown, object? userData) => m_Param.OnClose?.Invoke(this);

    private static void Paint(SKCanvas canvas, SKRect rect, Baked.Key key)
    {
        using var tail = Pen.Soft(2, 18, 50, 20, 63, 34, 52);
        canvas.Toy(tail, Theme.Cream, 2.4f, 0);
        canvas.Toy(Pen.Box(1, 1, c_Size - 2, c_Size - 10, 20), Theme.Cream, 2.4f, 2);
    }
}
