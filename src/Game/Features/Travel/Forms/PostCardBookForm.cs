namespace Vantry.Game;

/// <summary>The book of postcards: a page for each area, with its sets.</summary>
public sealed class PostCardBookForm : UGuiForm
{
    private readonly List<PostCardTravelAreaGrideModel> m_Areas = [];
    private LinearBox group = null!;
    private Text txtNum = null!;
    private ListView m_Adapter = null!;
    private UINode m_OrdinaryRedDotParent = null!;
    private UINode m_SpecialRedDotParent = null!;

    private static TravelMgr Travel => TravelMgr.Instance;

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("UI/Travel/Postcards"), TravelLooks.Library, 1200) { MinHeight = 620, Close = Close };
        group = Ui.Tabs(RefreshUI, Texts.Get("UI/Travel/Anywhere"), Texts.Get("UI/Travel/SecretPlaces"));
        m_OrdinaryRedDotParent = group.Children[0] is UINode ordinary ? ordinary.Add(Ui.Box(26, 26).AtAnchor(1, 1)) : group;
        m_SpecialRedDotParent = group.Children[1] is UINode special ? special.Add(Ui.Box(26, 26).AtAnchor(1, 1)) : group;
        m_Adapter = new ListView(
            static () => new PostCardBookItemGrideHolder(),
            (row, index) => ((PostCardBookItemGrideHolder)row).UpdataData(m_Areas[index])
        )
        {
            HeightOf = index => PostCardBookItemGrideHolder.HeightOf(m_Areas[index]),
            Gap = 4,
            EmptyState = Ui.EmptyState(Ui.Picture("HUD/letter", 150), Texts.Get("Tips/NothingOpen")),
            Recycled = static row => ((PostCardBookItemGrideHolder)row).Clear(),
        };
        var count = Ui.Pill("HUD/letter", "000/000", 52);
        txtNum = count.GetInChildren<Text>()!;
        page.SetContent(Ui.Column(Ui.Row(group.Flexible(), count, HelpButton.To("Travel/PostCard")).Sized(0, 64), m_Adapter.Flexible()));
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        OpenRedDot(m_OrdinaryRedDotParent, TravelEnum.OrdinaryTravel);
        OpenRedDot(m_SpecialRedDotParent, TravelEnum.SpecialTravel);

        ((Toggle)group.Children[0]).SetSilently(true);
        RefreshUI(0);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Adapter.SetCount(0);
        base.OnClose(isShutdown, userData);
    }

    private void OpenRedDot(UINode parent, TravelEnum kind) =>
        WhileOpen.OpenUISubView(
            UISubViewId.CommonRedDotUI,
            new CommonRedDotUIParam(parent, kind.ToString()) { StartNode = TravelMgr.PostcardRedDot }
        );

    private void RefreshUI(int tab)
    {
        m_Areas.Clear();
        m_Areas.AddRange(tab == 0 ? Travel.ListOrdinaryTravelArea : Travel.ListSpecialTravelArea);
        m_Adapter.SetCount(m_Areas.Count);
        var cards = m_Areas.SelectMany(static area => area.model).SelectMany(static set => set.model).ToList();
        txtNum.Value = $"{cards.Count(static card => card.IsUnlock)}/{cards.Count}";
    }
}

/// <summary>The page of an area.</summary>
public sealed class PostCardBookItemGrideHolder : UINode
{
    private const int c_Columns = 3;
    private const float c_Width = 222;
    private const float c_Height = 264;
    private const float c_RowHeight = 272;
    private const float c_HeaderHeight = 77;

    private readonly Text mapName;
    private readonly UINode parent;
    private readonly Scope m_WhileShown = new(nameof(PostCardBookItemGrideHolder));

    public PostCardBookItemGrideHolder()
        : base("Area")
    {
        mapName = Add(Ui.Ribbon("...", 420, 30).AtAnchor(0.5f, 1, 0, -8)).GetInChildren<Text>()!;
        parent = Add(Ui.Box().Named("PostCardItemGrop").Stretched());
    }

    public static float HeightOf(PostCardTravelAreaGrideModel area) => c_HeaderHeight + c_RowHeight * CountRows(area);

    public void UpdataData(PostCardTravelAreaGrideModel area)
    {
        Clear();
        mapName.Value = GameEntry.ConfigTable.Tables.DTTravelArea.GetOrDefault(area.TravelAreaID)?.Name ?? "";
        int places = CountRows(area) * c_Columns;
        for (int i = 0; i < places; i++)
        {
            var at = (X: 4 + i % c_Columns * (c_Width + 8), Y: c_HeaderHeight + i / c_Columns * c_RowHeight);
            parent
                .Add<UINode>(i < area.model.Count ? SetOf(area, area.model[i]) : new Surface("Free", Surfaces.Card) { Alpha = 0.4f })
                .FromTopLeft(at.X, at.Y, c_Width, c_Height);
        }
    }

    public void Clear()
    {
        m_WhileShown.Restart();
        parent.DestroyChildren();
    }

    private static int CountRows(PostCardTravelAreaGrideModel area) => (area.model.Count + c_Columns - 1) / c_Columns;

    private Button SetOf(PostCardTravelAreaGrideModel area, PostCardBookItemGrideModel set)
    {
        var row = GameEntry.ConfigTable.Tables.DTPostcardGroup.GetOrDefault(set.PostCardGroupID);
        if (row == null)
        {
            Log.Error($"PostcardGroupData== null{set.PostCardGroupID}");
        }

        int owned = set.model.Count(static card => card.IsUnlock);
        var button = new Button($"Set{set.PostCardGroupID}").OnClicked(() => GameEntry.UI.OpenUIForm(UIFormId.PostCardRewardForm, set));
        button.Add(Ui.Card(owned == set.model.Count).Stretched());
        // Up to two more cards lie behind the first.
        for (int i = Math.Min(owned, 3) - 1; i > 0; i--)
        {
            button.Add(
                new Surface(
                    "Behind",
                    static (canvas, r, _) => canvas.DrawShaded(Pen.Box(r.Left, r.Top, r.Width, r.Height, 6), Theme.Cream, 2),
                    6
                )
                    .Sized(186, 124)
                    .AtAnchor(0.5f, 1, 0, -20)
                    .Rotated(i * (i % 2 == 0 ? 5 : -5))
            );
        }

        var picture = button.Add(
            new Image(row == null ? null : Sprites.Get("Travel/PostCard/" + row.PostCardGroupIcon)) { Name = "img_icon" }
                .Sized(192, 128)
                .AtAnchor(0.5f, 1, 0, -18)
        );
        if (owned == 0)
        {
            picture.IsGray = true;
            picture.Alpha = 0.5f;
        }

        button.Add(Ui.Text(Texts.Get(row?.Name), Role.Note, 0.5f).Named("text_Name").AtAnchor(0.5f, 0, 0, 58).Sized(204, 34));
        var bar = new Bar(owned == set.model.Count ? Theme.Buy : Theme.Go)
        {
            FillAmount = (float)owned / set.model.Count,
            Caption = $"{owned}/{set.model.Count}",
        };
        button.Add(bar.Sized(180, 28).AtAnchor(0.5f, 0, 0, 22));
        m_WhileShown.OpenUISubView(
            UISubViewId.CommonRedDotUI,
            new CommonRedDotUIParam(
                button.Add(Ui.Box(26, 26).AtAnchor(1, 1, -2, -2)),
                $"{TravelMgr.KindOf(area.TravelAreaID)}.{set.PostCardGroupID}"
            )
            {
                StartNode = TravelMgr.PostcardRedDot,
            }
        );
        return button;
    }
}
