namespace Vantry.Game;

public sealed class UIElfEmojiEntityData(int entityId, Vector3 position, int sortingLayerID, int sortingOrder, Quaternion? rotation = null)
    : UIEntityData(entityId, position, s_OverHead, sortingLayerID, sortingOrder, rotation)
{
    // The tip of the bubble touches the elf's hair, so that its face stays visible.
    private static readonly Vector2 s_OverHead = new(0, 5.6f);

    public required string EmojiName { get; init; }
}

/// <summary>A speech bubble of an elf, which appears over its head for a moment.</summary>
public sealed class UIElfEmojiEntity : EntityUI
{
    private const float c_GrowSeconds = 0.25f;
    private const float c_StaySeconds = 1.6f;
    private const float c_ShrinkSeconds = 0.2f;

    private Image m_ImageEmoji = null!;
    private UINode m_Bubble = null!;

    internal static UINode Build() =>
        EntityUITemplates.DesignWidget(
            EntityUITemplates
                .Bubble()
                .Named("Bubble")
                .Sized(84, 88)
                .AtAnchor(0.5f, 0.5f)
                .With(new Image().Named("Emoji").Stretched(14, 12, 14, 20))
        );

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        m_Bubble = Find<UINode>("Bubble");
        m_ImageEmoji = Find<Image>("Bubble/Emoji");
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        m_ImageEmoji.Sprite = Sprites.Get(UIExtension.GetElfExpressionSpritePath(((UIElfEmojiEntityData)userData!).EmojiName));
        m_Bubble.LocalScale = Vector3.Zero;
        WhileShown
            .Sequence()
            .Append(m_Bubble.ScaleTo(1, c_GrowSeconds).SetEase(Eases.OutBack))
            .AppendInterval(c_StaySeconds)
            .Append(m_Bubble.ScaleTo(0, c_ShrinkSeconds))
            .OnComplete(HideSelf);
    }
}
