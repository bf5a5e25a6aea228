namespace Vantry.Game;

/// <param name="Parent">The node of the speaker.</param>
/// <param name="AnchoredPos">The position of the bubble's middle, from the middle of that node.</param>
/// <param name="Factor">The scale of the bubble.</param>
public sealed record CommonUIElfEmojiParam(string EmojiName, UINode Parent, Vector2 AnchoredPos, float Factor)
{
    public Action<CommonUIElfEmoji>? OnOpen { get; init; }
    public Action<CommonUIElfEmoji>? OnClose { get; init; }
}

/// <summary>An emoji in a speech bubble, which is visible for a moment.</summary>
public sealed class CommonUIElfEmoji : UISubViewLogic
{
    private const float c_Size = 170;
    private const float c_GrowTime = 0.25f;
    private const float c_StayTime = 1.6f;
    private const float c_ShrinkTime = 0.2f;

    private readonly Image m_ImageEmoji;
    private CommonUIElfEmojiParam m_Param = null!;

    public CommonUIElfEmoji()
    {
        SizeDelta = Preferred = new Vector2(c_Size, c_Size);
        Add(new Surface("Bubble", Paint, 4).Stretched());
        m_ImageEmoji = Add(new Image().Stretched(32, 42, 32, 22));
    }

    protected internal override void OnOpen(object? userData)
    {
        m_Param = (CommonUIElfEmojiParam)userData!;
        m_ImageEmoji.Sprite = Sprites.Get(UIExtension.GetElfExpressionSpritePath(m_Param.EmojiName));
        AttachToParent(m_Param.Parent);
        AnchorMin = AnchorMax = Pivot = new Vector2(0.5f);
        AnchoredPosition = m_Param.AnchoredPos;
        LocalScale = Vector3.Zero;
        WhileOpen
            .Sequence()
            .Append(this.ScaleTo(m_Param.Factor, c_GrowTime).SetEase(Eases.OutBack))
            .AppendInterval(c_StayTime)
            .Append(this.ScaleTo(0, c_ShrinkTime))
            .OnComplete(() => GameEntry.UISubView.TryCloseUISubView(SerialId));
        m_Param.OnOpen?.Invoke(this);
    }

    protected internal override void OnClose(bool isShutdown, object? userData)
    {
        if (!isShutdown)
        {
            m_Param.OnClose?.Invoke(this);
        }
    }

    private static void Paint(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        using var tail = Pen.RoundedPolygon(5, 66, 132, 84, 167, 104, 132);
        canvas.DrawShaded(tail, Theme.Cream, 5, 0);
        canvas.DrawShaded(Pen.Box(3, 3, c_Size - 6, c_Size - 30, 46), Theme.Cream, 5, 5);
    }
}
