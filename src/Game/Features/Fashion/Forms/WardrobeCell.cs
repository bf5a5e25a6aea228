namespace Vantry.Game;

/// <summary>A cell with a piece of clothing, or with a figure that wears it. Cells are reused while their list scrolls.</summary>
public sealed class WardrobeCell : UINode
{
    public const float Breadth = 160;
    public const float Length = 196;

    private const int c_Columns = 4;
    private const float c_Gap = 11;
    private const float c_Side = 8;
    private const float c_Top = 14;

    private readonly Surface m_Bg;
    private readonly Image m_View;
    private readonly UINode m_Item;
    private readonly Button m_Press;
    private readonly Text m_Name;
    private readonly Text m_Count;
    private readonly TextButton m_Act;
    private Action? m_OnClick;
    private int m_RedDotId;

    public WardrobeCell()
        : base(nameof(WardrobeCell), Breadth, Length)
    {
        m_Press = Add(new Button("Bg").OnClicked(() => m_OnClick?.Invoke()).Stretched());
        m_Bg = m_Press.Add(new Surface("Niche", PageSurfaces.Niche, 12).Stretched(0, 32));
        m_View = m_Press.Add(new Image().Stretched(8, 40, 8, 8));
        m_Item = m_Press.Add(new UINode("Item").Stretched(12, 40, 12, 30));
        Sign = m_Press.Add(Ui.Tick(40).Named("Sign").AtAnchor(1, 1, 4, 4));
        Lock = m_Press.Add(Ui.Padlock(40).AtAnchor(1, 0, -4, 36));
        m_Name = m_Press.Add(Ui.Text("", Role.Note, 0.5f).Named("Name").Stretched(0, 0, 0, Length - 32));
        m_Count = m_Press.Add(Ui.Text("", Role.Label, 1).Named("Count").Stretched(10, 36, 12, Length - 66));
        m_Act = m_Press.Add(Ui.Button("", Theme.Go, () => m_OnClick?.Invoke()).Named("Btn").Sized(150, 46).AtAnchor(0.5f, 0));
    }

    /// <summary>The sign that the piece is worn.</summary>
    public UINode Sign { get; }
    public UINode Lock { get; }

    /// <summary>The sound of a tap, until something else is shown.</summary>
    public int Sound
    {
        set => m_Press.Sound = value;
    }

    /// <param name="quality">The quality that the frame shows; a negative number for no frame.</param>
    /// <param name="isLit">Whether the cell is selected.</param>
    public WardrobeCell Show(UINode? item, int quality, bool isLit, string name, Action onClick)
    {
        m_Item.DestroyChildren();
        if (item != null)
        {
            m_Item.Add(item);
        }

        m_View.Sprite = null;
        Sound = SoundId.Tap;
        m_Bg.Color =
            isLit ? Theme.Lamp
            : quality < 0 ? Theme.Off
            : Theme.Quality[quality];
        m_Name.Value = name;
        m_Count.Value = "";
        m_OnClick = onClick;
        Sign.ActiveSelf = Lock.ActiveSelf = m_Act.ActiveSelf = false;
        return this;
    }

    /// <summary>Sets the background picture.</summary>
    public WardrobeCell WithBackground(string view)
    {
        m_View.Sprite = Sprites.Get("Role/" + view);
        return this;
    }

    /// <summary>Shows a button instead of the name.</summary>
    public WardrobeCell WithButton(string action, SKColor color)
    {
        m_Act.Label = action;
        m_Act.Color = color;
        m_Act.ActiveSelf = true;
        return this;
    }

    public WardrobeCell Count(string count)
    {
        m_Count.Value = count;
        return this;
    }

    /// <summary>Shows a red dot.</summary>
    /// <param name="root">The function whose red dot is the root of the path.</param>
    public void ShowRedDot(GameFunctionType root, string path)
    {
        GameEntry.UISubView.TryCloseUISubView(m_RedDotId);
        m_RedDotId = GameEntry.UISubView.OpenUISubView(
            UISubViewId.CommonRedDotUI,
            new CommonRedDotUIParam(m_Press, path) { StartNode = GameEntry.RedDot.GetOrAddNode(root.ToString()), Corner = new Vector2(4) }
        );
    }

    public void Clear()
    {
        GameEntry.UISubView.TryCloseUISubView(m_RedDotId);
        m_RedDotId = 0;
        m_Item.DestroyChildren();
    }

    /// <summary>Creates a list of cells with four columns.</summary>
    public static ListView List(Action<WardrobeCell, int> bind) =>
        new(static () => new WardrobeCell(), (cell, i) => bind((WardrobeCell)cell, i))
        {
            Columns = c_Columns,
            CellSize = new Vector2(Breadth, Length),
            Gap = c_Gap,
            ContentPadding = new Padding(c_Side, c_Top),
            Recycled = static cell => ((WardrobeCell)cell).Clear(),
        };

    /// <summary>Sets the number of cells. A few are centred.</summary>
    public static void SetCellCount(ListView list, int count, bool keepsPlace = false)
    {
        list.ContentPadding = new Padding(c_Side + Math.Max(0, c_Columns - count) * (Breadth + c_Gap) / 2, c_Top, c_Side, c_Top);
        list.SetCount(count, keepsPlace);
    }

    /// <summary>Shows a figure without an animation.</summary>
    public static FigureView CreateStillFigure(Figure figure)
    {
        figure.TimeScale = 0;
        return new FigureView(figure).Stretched();
    }

    /// <summary>Shows an elf, with or without a dress.</summary>
    public static FigureView Elf(string species) => CreateStillFigure(ElfBody.Create(species));
}
