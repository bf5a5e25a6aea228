namespace Vantry.Game;

/// <summary>The catalogue of clothes, for the player and for elves. Each side has two tabs.</summary>
public sealed class FashionCatalogForm : FashionShelfForm
{
    private const float c_Top = 102;

    private LinearBox m_Books = null!, m_Tabs = null!, m_Parts = null!;
    private ListView m_Grid = null!;
    private Button itemTemp = null!;
    private Text CollectName = null!, ListNull = null!;
    private Image CanGetBg = null!;
    private Bar Collectprogress = null!;
    private int m_TabRedDot0, m_TabRedDot1;
    private List<int> m_CurrentItemList = [];
    private List<DRElfConfig> ElfConfigList = [];

    private static bool IsSeries => IsRole == (Book.CurrentSelectItemIndex == 0);

    protected override UINode Build()
    {
        var place = new Place(Texts.Get("Function/ClothBook"), Scenery.Wardrobe with { Depth = 260 }, 830) { Least = 300, Close = Close };
        place.Stage.With(Ui.Glow(440).Mid(375, 270), Ui.Hero(m_Hero.Sized(300, 300), 4, 260).Stand(375, 448));
        itemTemp = place.Float.Add(new Button().As(out itemTemp).OnClicked(static () => GameEntry.UI.OpenUIForm(UIFormId.FashionCollectForm)).Put(18, 128, 166, 206));
        itemTemp.With(Ui.Card().Over(), new Image().As(out CanGetBg).Put(31, 8, 104, 104), Ui.Text("", Role.Note, 0.5f).As(out CollectName).Put(6, 116, 154, 32),
            new Bar(Theme.Buy).As(out Collectprogress).Put(12, 156, 142, 32));
        m_Books = BuildBooks(place, ShowBook);
        var sheet = place.Sheet;
        m_Tabs = sheet.Add(Ui.Tabs(ShowTab, "", "").Put(40, 34, 596, 60));
        sheet.Add(new RoundButton("ClothBook/Find", "", Theme.Calm, 60).OnClicked(OnBtnSearch).Named("BtnOpenSearch").Put(650, 32));
        BuildShelves(place, 566);
        m_Parts = sheet.Add(Ui.Tabs(OnBtnClickType_Part, [.. Enumerable.Range(1, DressRules.Types).Select(static part => Texts.Get($"Cloth/Type/{part}"))]));
        m_Grid = sheet.Add(WardrobeCell.List(BindCell));
        sheet.Add(Ui.Paragraph(Texts.Get("UI/ClothBook/NoCloth"), Role.Soft, 0.5f).As(out ListNull).Put(110, 440, 530, 100));
        return place;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        WhileOpen.Subscribe<FashionScoreUpdateEventArgs>(_ => ShowLevel());
        WhileOpen.Subscribe<HandDressUnLockRewardEventArgs>(_ => OnItemUpdate());
        OpenRedDot(itemTemp, "Collect", 4, 4);
        foreach (var side in (ReadOnlySpan<ClothType_Local>)[ClothType_Local.LeftCloth, ClothType_Local.RightCloth])
        {
            OpenRedDot(m_Books.Children[(int)side - 1], $"{OpenViewEnum.Main}.{side}", 2, 2);
        }
        for (int i = 0; i < DressRules.Types; i++)
        {
            OpenRedDot(m_Parts.Children[i], $"{OpenViewEnum.Suit}.{ClothType_Local.RightCloth}.1.{i + 1}", 0, 4);
        }
        Book.GetAllRoleDic();
        Book.GetAllClothItem();
        Book.GetElfAllList();
        ((Toggle)m_Books.Children[0]).SetSilently(true);
        ShowBook(ClothType_Local.LeftCloth);
        Follow<GainsTakenEventArgs>(Refresh, static e => e.Gains.AddUserDress.Count + e.Gains.AddElfDress.Count > 0);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Grid.SetCount(0);
        GameEntry.UISubView.TryCloseUISubView(m_TabRedDot0);
        GameEntry.UISubView.TryCloseUISubView(m_TabRedDot1);
        Book.openViewEnum = OpenViewEnum.Main;
        base.OnClose(isShutdown, userData);
    }

    private int OpenRedDot(Node parent, string path, float x, float y) => WhileOpen.OpenUISubView(UISubViewId.CommonRedDotUI,
        new CommonRedDotUIParam((UINode)parent, path) { StartNode = GameEntry.RedDot.GetOrAddNode(nameof(GameFunctionType.ClothBook)), Corner = new Vector2(x, y) });

    private void ShowLevel()
    {
        int level = Tables.DTClothbookLevel.GetOrDefault(Book.userDressHandbookLevel) == null ? 1 : Book.userDressHandbookLevel;
        int score = UserDataManager.Instance.GetDressHandbookPoint(), goal = FashionCatalogManager.GetPoint(level);
        (CanGetBg.Sprite, CollectName.Value) = (Sprites.Get(FashionCatalogManager.GetIcon(level)), FashionCatalogManager.GetLevelName(level));
        (Collectprogress.Value, Collectprogress.Caption) = (goal > 0 ? Math.Min(1, (float)score / goal) : 1, $"{score}/{goal}");
    }

    private void ShowBook(ClothType_Local book)
    {
        Book.Ctype = book;
        Book.openViewEnum = IsRole ? OpenViewEnum.Suit : OpenViewEnum.Series;
        ShowHero();
        string[] labels = IsRole ? ["3", "4"] : ["5", "6"];
        for (int i = 0; i < labels.Length; i++)
        {
            ((Tab)m_Tabs.Children[i]).Label = Texts.Get($"UI/ClothBook/Label/{labels[i]}/1") + Texts.Get($"UI/ClothBook/Label/{labels[i]}/2");
        }
        GameEntry.UISubView.TryCloseUISubView(m_TabRedDot0);
        GameEntry.UISubView.TryCloseUISubView(m_TabRedDot1);
        (m_TabRedDot0, m_TabRedDot1) = (MarkTab(0, ClothType_Local.LeftCloth), MarkTab(1, ClothType_Local.RightCloth));
        ShowLevel();
        ((Toggle)m_Tabs.Children[0]).SetSilently(true);
        ShowTab(0);
    }

    private int MarkTab(int tab, ClothType_Local side) => OpenRedDot(m_Tabs.Children[tab], $"{Book.openViewEnum}.{side}", 0, 6);

    private void ShowTab(int tab)
    {
        Book.CurrentSelectItemIndex = tab;
        RestSearch();
        Bottom.ActiveSelf = tab == 0;
        m_Parts.ActiveSelf = IsRole && tab == 1;
        Book.m_CurrentSelectPartTypeIndex = 0;
        ((Toggle)m_Parts.Children[0]).SetSilently(true);
        // The list of elves has no filter except their quality.
        XiaLa.ActiveSelf = IsRole || tab == 1;
        (m_Series.ActiveSelf, m_Grid.ActiveSelf, m_Search.ActiveSelf) = (IsSeries, !IsSeries, false);
        Arrange();
        Refresh();
    }

    private void Arrange()
    {
        float top = Arrange(c_Top, m_Search, Bottom, m_Parts);
        m_Series.Put(28, top, 694, 800 - top);
        m_Grid.Put(28, top, 694, 800 - top);
    }

    // Shows or hides the search field. The list takes its place while it is hidden.
    private void OnBtnSearch()
    {
        m_Search.ActiveSelf = !m_Search.ActiveSelf;
        Arrange();
        if (!m_Search.ActiveSelf)
        {
            RestSearch();
            Refresh();
        }
    }

    private void RestSearch()
    {
        Book.CurrentQuality = Book.CurrentRoleIsCollect = Book.CurrentElfIsCollect = FashionCatalogManager.All;
        m_InputField.Value = "";
    }

    protected override void Refresh()
    {
        ShowFilters();
        ShowLists(IsSeries ? Filtered() : [], IsRole && !IsSeries ? Book.GetClothTypeList_Series(Book.m_CurrentSelectPartTypeIndex + 1) : [],
            IsRole || IsSeries ? [] : Book.GetQualityElfList());
    }

    protected override void BtnSearch()
    {
        string name = m_InputField.Value;
        var series = IsSeries ? Named(name) : [];
        var pieces = IsRole && !IsSeries ? Book.SearchRoleSeries_Name(Book.m_CurrentSelectPartTypeIndex + 1, name) : [];
        var elves = IsRole || IsSeries ? [] : Book.SearchSeriesElfList(name);
        if (series.Count + pieces.Count + elves.Count > 0)
        {
            ShowLists(series, pieces, elves);
        }
        else
        {
            TipsForm.ShowMessage(Texts.Get("UI/ClothBook/SearchFail"));
        }
    }

    // Entries with a reward come first, then those with a higher quality. Entries that the catalogue doesn't show yet are left out.
    private void ShowLists(List<DRClothbookSeries> series, List<int> pieces, List<DRElfConfig> elves)
    {
        m_CurrentItemList = [.. pieces.Where(FashionCatalogManager.IsShown).OrderByDescending(Book.IsDue).ThenByDescending(Tables.GetItemQuality)];
        ElfConfigList = [.. elves.OrderByDescending(static elf => elf.Quality)];
        ShowShelves(series);
        WardrobeCell.Fill(m_Grid, m_CurrentItemList.Count + ElfConfigList.Count);
        ListNull.ActiveSelf = listSeris.Count + m_CurrentItemList.Count + ElfConfigList.Count == 0;
    }

    // The filter and the search are reset when another type is selected.
    private void OnBtnClickType_Part(int index)
    {
        Book.m_CurrentSelectPartTypeIndex = index;
        RestSearch();
        Refresh();
    }

    private void BindCell(WardrobeCell cell, int index)
    {
        if (IsRole)
        {
            BindPiece(cell, m_CurrentItemList[index]);
            return;
        }
        var elf = ElfConfigList[index];
        cell.Show(WardrobeCell.Elf(elf.Prefab), (int)elf.Quality, false, elf.Name,
            () => GameEntry.UI.OpenUIForm(UIFormId.FashionStoryForm, new StoryPar(elf.ID, elf.KeyChain)))
            .Mark(GameFunctionType.ClothBook, $"{OpenViewEnum.Series}.{ClothType_Local.LeftCloth}.0.{elf.KeyChain}");
    }

    private static void BindPiece(WardrobeCell cell, int piece)
    {
        var row = Tables.DTClothItem[piece];
        bool isOwned = FashionCatalogManager.IsOwned(piece), isDue = Book.IsDue(piece);
        cell.Show(new Image(Sprites.Get("ClothItem/" + row.Icon)) { Alpha = isOwned ? 1 : 0.35f }.Over(8, 8, 8, 8), (int)row.Quality,
            isDue, Texts.Get(row.KeyName), () => OnPiece(piece));
        cell.Lock.ActiveSelf = !isOwned;
        cell.Sign.ActiveSelf = isOwned && !isDue;
        cell.Count(isDue ? $"+{row.ClothbookPoint}" : "").Mark(GameFunctionType.ClothBook, $"{OpenViewEnum.Suit}.{ClothType_Local.RightCloth}.1.{row.ClothType}.{piece}");
    }

    private static void OnPiece(int piece)
    {
        if (Book.IsDue(piece))
        {
            Book.C_GET_HANDBOOK_UNLOCK_REWARD("1", [piece]);
        }
        else
        {
            GameEntry.UI.OpenItemAccessForm(piece);
        }
    }

    private void OnItemUpdate()
    {
        m_Series.Rebind();
        m_Grid.Rebind();
        ShowLevel();
    }
}
