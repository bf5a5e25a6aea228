/*
 * Holds the two kinds of item in the search game: the cells on the board and the targets in the
 * list. A cell only reports its tap, and the form answers by calling ShowRightChoice or
 * ShowWrongChoice. A target keeps its own counts, and setting one of them redraws its number,
 * color and tick.
 */
namespace Vantry.Game;

/// <summary>An item on the board, at a random angle. It can be chosen once.</summary>
public sealed class FindDiffMiniGameFormGridItem : Button
{
    private readonly Image m_Picture;
    private readonly UINode m_ImgChooseRight;
    private readonly UINode m_ImgChooseWrong;

    public FindDiffMiniGameFormGridItem(int configId, float rotationZ, float size, Action<FindDiffMiniGameFormGridItem> onClick)
        : base("Content")
    {
        ConfigId = configId;
        Sound = 0;
        this.Sized(size);
        Add(new Surface("Card", Surfaces.Card).Stretched());
        // Only the picture is rotated, so the card and its marks stay upright.
        m_Picture = Add(new Image(Sprites.Get(UIExtension.GetUIEntityAssetName(configId))).Sized(size * 0.82f).AtAnchor(0.5f, 0.5f))
            .Rotated(rotationZ);
        m_ImgChooseRight = Add(Ui.Tick(size * 0.42f).AtAnchor(1, 0, 2, -2).Hidden());
        m_ImgChooseWrong = Add(GameHouseSurfaces.Wrong(size * 0.42f).AtAnchor(1, 0, 2, -2).Hidden());
        Clicked += () =>
        {
            // The visible marks are the cell's only record of having been chosen. Once one is
            // shown, further taps never reach the form.
            if (!IsChooseRight && !IsChooseWrong)
            {
                onClick(this);
            }
        };
    }

    public int ConfigId { get; }
    public bool IsChooseRight => m_ImgChooseRight.ActiveSelf;
    public bool IsChooseWrong => m_ImgChooseWrong.ActiveSelf;

    public void ShowRightChoice()
    {
        m_ImgChooseRight.ActiveSelf = true;
        // Two loops of 0.18 seconds go up and back, so the picture has its old size again before
        // the fade begins at 0.5 seconds.
        m_Picture.ScaleTo(1.25f, 0.18f).SetLoops(2, LoopType.Yoyo);
        Effects.PlayInForm("MiniGame/FindDiffMiniGameEff", this);
        Scope.Delay(0.5f, () => this.FadeTo(0.5f, 0.3f));
    }

    public void ShowWrongChoice()
    {
        m_ImgChooseWrong.ActiveSelf = true;
        float x = m_Picture.AnchoredPosition.X;
        // A shake of about four swings (25 / 2π), at most 7 wide. The factor 1 - t shrinks it to
        // nothing, so the picture ends exactly at x.
        Scope.Tween(
            0,
            1,
            0.4f,
            t => m_Picture.AnchoredPosition = new Vector2(x + MathF.Sin(t * 25) * 7 * (1 - t), m_Picture.AnchoredPosition.Y)
        );
    }
}

/// <summary>A wanted item, and how many of it were found.</summary>
public sealed class FindDiffMiniGameFormListItem : UINode
{
    private static readonly SKColor s_Complete = new(194, 255, 138);
    private static readonly SKColor s_Open = new(255, 246, 199);

    private readonly UINode m_ImgCompleteState;
    private readonly Text m_TxtNum;
    private int m_FindNum;
    private int m_NeedNum;

    public FindDiffMiniGameFormListItem(int configId, int needNum)
        : base("Target", 124, 136)
    {
        ConfigId = configId;
        Add(
            new Surface("Dish", PageSurfaces.Dish) { Color = Theme.Cream }
                .Sized(120, 100)
                .AtAnchor(0.5f, 1)
        );
        Add(new Image(Sprites.Get(UIExtension.GetUIEntityAssetName(configId))).Sized(88).AtAnchor(0.5f, 1));
        m_TxtNum = Add(Ui.OutlinedText("", 28, Theme.Ink)).Sized(120, 36).AtAnchor(0.5f, 0);
        m_ImgCompleteState = Add(Ui.Tick(38).AtAnchor(1, 1, 2, 2));
        // Must come last, because the setter calls Refresh, which uses the text and the tick
        // created above.
        NeedNum = needNum;
    }

    public int ConfigId { get; }
    public bool IsComplete => m_FindNum >= m_NeedNum;

    public int FindNum
    {
        get => m_FindNum;
        set
        {
            m_FindNum = value;
            Refresh();
            // Finds can follow each other quickly. Without the reset a new pulse would start from
            // a half-grown size and return to that size.
            Motions.EndAll(this);
            LocalScale = Vector3.One;
            this.ScaleTo(1.15f, 0.12f).SetLoops(2, LoopType.Yoyo);
        }
    }

    public int NeedNum
    {
        get => m_NeedNum;
        set
        {
            // There is no pulse here, since the need changes only while the list is being set up.
            m_NeedNum = value;
            Refresh();
        }
    }

    private void Refresh()
    {
        m_ImgCompleteState.ActiveSelf = IsComplete;
        m_TxtNum.Value = $"{m_FindNum}/{m_NeedNum}";
        m_TxtNum.Color = IsComplete ? s_Complete : s_Open;
    }
}
