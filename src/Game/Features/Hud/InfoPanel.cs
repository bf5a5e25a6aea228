namespace Vantry.Game;

/// <summary>
/// The panel of the selected item or elf: its picture, and two rows with what is told of it and its buttons. It is as low as the
/// entrances along the bottom, in whose place it comes, so that nothing above has to make room for it.
/// </summary>
public sealed class InfoPanel : Surface
{
    /// <summary>How much of the bottom of the screen the panel covers, and the entrances too.</summary>
    public const float Top = 130;

    public const float RowHeight = 46;

    private const float c_SmallestType = 18;

    // Still ten pixels high in a window of 1280 x 720.
    private const float c_SmallestTypeWithJoke = 19;
    private const float c_Width = 790;
    private const float c_Height = 200;
    private const float c_SideMargin = 42;
    private const float c_SlotSize = 92;
    private const float c_Left = c_SideMargin + c_SlotSize + 14;
    private const float c_MoveSeconds = 0.3f;
    private const float c_ShownY = Top - c_Height;
    private const float c_HiddenY = c_ShownY - Top - 20;

    private readonly Image m_InfoBarPanel_EntityLevel;
    private readonly Text m_InfoBarPanel_EntityName;
    private readonly Text m_InfoBarPanel_EntityInfoDesc;

    /// <param name="picture">The parent of the picture.</param>
    /// <param name="above">What is to the right of the name.</param>
    /// <param name="below">What is to the right of the description.</param>
    public InfoPanel(UINode picture, ReadOnlySpan<UINode> above, ReadOnlySpan<UINode> below)
        : base("Panel", Surfaces.Panel, 36)
    {
        IsPressTarget = true;
        // The selection knows the panel by this name, so that a tap on its buttons doesn't end the selection.
        this.Named("InfoBarPanel");
        this.Sized(c_Width, c_Height)
            .AtAnchor(0.5f, 0, 0, c_HiddenY)
            .With(
                Slot.Sized(c_SlotSize, c_SlotSize).AtAnchor(0, 1, c_SideMargin, -24).With(picture.Stretched(10, 10, 10, 9)),
                Row(
                        new Image().As(out m_InfoBarPanel_EntityLevel).Sized(40, 29).Explained("Tips/Quality"),
                        Ui.Text().As(out m_InfoBarPanel_EntityName).Flexible()
                    )
                    .With(above)
                    .AtAnchor(0, 1, c_Left, -20),
                Row(Ui.Paragraph("", Role.Soft).As(out m_InfoBarPanel_EntityInfoDesc).Flexible())
                    .With(below)
                    .AtAnchor(0, 1, c_Left, -30 - RowHeight)
            );
        // Two lines fit, the longest ones in the smallest type.
        m_InfoBarPanel_EntityInfoDesc.Style = m_InfoBarPanel_EntityInfoDesc.Style with
        {
            LineSpacing = 1.2f,
            MinScale = c_SmallestType / Theme.NoteSize,
        };
        m_InfoBarPanel_EntityInfoDesc.MinSizeWithRest = c_SmallestTypeWithJoke;

        static LinearBox Row(params ReadOnlySpan<UINode> nodes)
        {
            var row = Ui.Row(nodes).Sized(c_Width - c_Left - c_SideMargin, RowHeight);
            row.Gap = 8;
            return row;
        }
    }

    public Slot Slot { get; } = new();

    /// <summary>A square button with a picture.</summary>
    public static TextButton Square(string icon, Action clicked) => Ui.Button("", Theme.Calm, clicked, icon).Sized(54, RowHeight);

    /// <param name="isLast">Whether it has no next level.</param>
    public void Fill(string name, int level, Quality quality, string desc, bool isLast = false)
    {
        m_InfoBarPanel_EntityName.Value = level > 0 ? $"{name} {Texts.Get(isLast ? "Common/LastLevel" : "Common/Level1", level)}" : name;
        m_InfoBarPanel_EntityLevel.Sprite = Sprites.Get(UIExtension.GetQualitypjSpritePath((int)quality));
        m_InfoBarPanel_EntityInfoDesc.Value = desc;
        Slot.Quality = (int)quality;
    }

    public void SlideIn() => Move(c_ShownY, Eases.OutCubic);

    public void SlideOut(Action? gone = null) => Move(c_HiddenY, Eases.InCubic).OnComplete(() => gone?.Invoke());

    /// <summary>Hides the panel at once.</summary>
    public void HideAtOnce()
    {
        Motions.EndAll(this);
        Place(c_HiddenY);
    }

    private Tween Move(float height, Ease ease)
    {
        Motions.EndAll(this);
        return Scope.Tween(() => AnchoredPosition.Y, Place, height, c_MoveSeconds).SetTarget(this).SetEase(ease);
    }

    private void Place(float y) => AnchoredPosition = AnchoredPosition with { Y = y };
}
