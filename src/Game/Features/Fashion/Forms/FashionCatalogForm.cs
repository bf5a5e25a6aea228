/*
 * Shows the catalogue in two layers: a main page with books and cards, and behind each card a list
 * with tabs, filters and a search. The page, side, tab and filters are kept in Book, not in the
 * form. Handlers change them there, switch the panels, and then call Refresh, which picks the rows
 * that fit. ShowLists decides the order of the rows, while OnItemUpdate only binds the cells again
 * after a claim or a gain.
 */
namespace Vantry.Game;

/// <summary>
/// The catalogue of clothes. It opens with two books, for the player's clothes and for the elves'. Each has two cards, which lead to its
/// two lists.
/// </summary>
public sealed class FashionCatalogForm : FashionShelfForm
{
    private const float c_Top = 102;
    private const int c_Samples = 4;
    private const float c_CardHeight = 720;
    /// <summary>
    /// A card shows its four samples in two columns, so they take 2 × 146 = 292 in width and 2 ×
    /// 212 = 424 in height, before any gaps.
    /// </summary>
    private static readonly Vector2 s_SampleSize = new(146, 212);

    private ScenePage m_Page = null!;
    private LinearBox m_Cards = null!;
    private RoundButton m_BtnOpenSearch = null!;
    private LinearBox m_Books = null!;
    private LinearBox m_Tabs = null!;
    private LinearBox m_Parts = null!;
    private ListView m_Grid = null!;
    private Button itemTemp = null!;
    private Text CollectName = null!;
    private Text ListNull = null!;
    private Image CanGetBg = null!;
    private Bar Collectprogress = null!;
    /// <summary>
    /// The cards are built anew by ShowCards, so the ids of their red dots are collected here for
    /// CloseCards to close.
    /// </summary>
    private readonly List<int> m_CardRedDots = [];
    /// <summary>
    /// The tabs stay while the page changes between Suit and Series, but the paths of their dots
    /// contain the page, so OnClickBtn replaces both dots.
    /// </summary>
    private int m_TabRedDot0;
    private int m_TabRedDot1;
    /// <summary>
    /// Refresh fills at most one of these two lists, which is why BindCell can use the index of a
    /// cell directly in either of them.
    /// </summary>
    private List<int> m_CurrentItemList = [];
    private List<DRElfConfig> ElfConfigList = [];

    private static bool IsMain => Book.openViewEnum == OpenViewEnum.Main;
    /// <summary>
    /// True when the tab shows shelves of series instead of the grid. For the player that is tab 0
    /// (true == true), for the elves tab 1 (false == false).
    /// </summary>
    private static bool IsSeries => IsRole == (Book.CurrentSelectItemIndex == 0);

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("Function/ClothBook"), Scenery.Wardrobe with { HorizonHeight = 260 }, 830)
        {
            MinHeight = 300,
            Close = Close,
        };
        m_Page = page;
        page.Scene.With(Ui.Glow(440).CenteredAt(375, 270), Ui.Hero(m_Hero.Sized(300, 300), 4, 260).StandingAt(375, 448));
        itemTemp = page.Overlay.Add(
            new Button()
                .As(out itemTemp)
                .OnClicked(static () => GameEntry.UI.OpenUIForm(UIFormId.FashionCollectForm))
                .FromTopLeft(18, 128, 166, 206)
        );
        itemTemp.With(
            Ui.Card().Stretched(),
            new Image().As(out CanGetBg).FromTopLeft(31, 8, 104, 104),
            Ui.Text("", Role.Note, 0.5f).As(out CollectName).FromTopLeft(6, 116, 154, 32),
            new Bar(Theme.Buy).As(out Collectprogress).FromTopLeft(12, 156, 142, 32)
        );
        m_Books = BuildBooks(page, ShowMain);
        var sheet = page.Sheet;
        m_Cards = sheet.Add(Ui.Row().Named(nameof(m_Cards)).FromTopLeft(40, 44, 670, c_CardHeight));
        // The labels stay empty until OnClickBtn sets them, because they differ between the
        // player's clothes and the elves'.
        m_Tabs = sheet.Add(Ui.Tabs(ShowTab, "", "").FromTopLeft(40, 34, 596, 60));
        sheet.Add(
            new RoundButton("ClothBook/Find", "", Theme.Calm, 60)
                .As(out m_BtnOpenSearch)
                .OnClicked(OnBtnSearch)
                .Named("BtnOpenSearch")
                .FromTopLeft(650, 32)
        );
        BuildShelves(page, 566);
        // The texts count the types from 1, the tabs from 0. That is why Refresh and BtnSearch add
        // 1 to the selected index.
        m_Parts = sheet.Add(
            Ui.Tabs(
                OnBtnClickType_Part,
                [.. Enumerable.Range(1, DressRules.TypeCount).Select(static part => Texts.Get($"Cloth/Type/{part}"))]
            )
        );
        m_Grid = sheet.Add(WardrobeCell.List(BindCell));
        sheet.Add(Ui.Paragraph(Texts.Get("UI/ClothBook/NoCloth"), Role.Soft, 0.5f).As(out ListNull).FromTopLeft(110, 440, 530, 100));
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        WhileOpen.Subscribe<FashionScoreUpdateEventArgs>(_ => ShowLevel());
        WhileOpen.Subscribe<HandDressUnLockRewardEventArgs>(_ => OnItemUpdate());
        OpenRedDot(itemTemp, "Collect", 4, 4);
        foreach (var side in (ReadOnlySpan<ClothType_Local>)[ClothType_Local.LeftCloth, ClothType_Local.RightCloth])
        {
            // The sides are numbered from 1, the children from 0: LeftCloth = 1 marks the book at
            // index 0.
            OpenRedDot(m_Books.Children[(int)side - 1], $"{OpenViewEnum.Main}.{side}", 2, 2);
        }

        for (int i = 0; i < DressRules.TypeCount; i++)
        {
            // Tab 0 watches the path that ends in 1.1, the node of clothes type 1, under which
            // OnUpdateClothItemRedPoint puts each piece.
            OpenRedDot(m_Parts.Children[i], $"{OpenViewEnum.Suit}.{ClothType_Local.RightCloth}.1.{i + 1}", 0, 4);
        }

        Book.GetAllRoleDic();
        Book.GetAllClothItem();
        Book.GetElfAllList();
        ((Toggle)m_Books.Children[0]).SetSilently(true);
        // The first book was switched on silently, so the side and the cards have to be set by
        // this call.
        ShowMain(ClothType_Local.LeftCloth);
        Follow<GainsAppliedEventArgs>(OnGains, static e => e.Gains.AddUserDress.Count + e.Gains.AddElfDress.Count > 0);
    }

    /// <summary>Leads from a list back to its book, and from there out of the catalogue.</summary>
    public override void Close()
    {
        if (IsMain)
        {
            base.Close();
        }
        else
        {
            // Book.Ctype still holds the side, so this returns to the book that the list was
            // opened from. ShowMain also sets the page to Main, so the next Close leaves the form.
            RestSearch();
            ShowMain(Book.Ctype);
        }
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Grid.SetCount(0);
        CloseCards();
        GameEntry.UISubView.TryCloseUISubView(m_TabRedDot0);
        GameEntry.UISubView.TryCloseUISubView(m_TabRedDot1);
        // Book outlives the form, so the page would otherwise stay at the list that was open last.
        Book.SelectPage(OpenViewEnum.Main);
        base.OnClose(isShutdown, userData);
    }

    /// <summary>
    /// The path is relative to the ClothBook node and must match what the catalogue manager writes,
    /// or the dot watches a node that nobody lights. For example, "Collect" is the node above the
    /// "Collect.{level}" nodes of OnUpdateCollectRedPoint.
    /// </summary>
    private int OpenRedDot(Node parent, string path, float x, float y) =>
        WhileOpen.OpenUISubView(
            UISubViewId.CommonRedDotUI,
            new CommonRedDotUIParam((UINode)parent, path)
            {
                StartNode = GameEntry.RedDot.GetOrAddNode(nameof(GameFunctionType.ClothBook)),
                Corner = new Vector2(x, y),
            }
        );

    private void ShowLevel()
    {
        // A level without a row in the table is shown as level 1.
        int level = Tables.DTClothbookLevel.GetOrDefault(Book.userDressHandbookLevel) == null ? 1 : Book.userDressHandbookLevel;
        int score = UserDataManager.Instance.GetDressHandbookPoint();
        int goal = FashionCatalogManager.GetPoint(level);
        CanGetBg.Sprite = Sprites.Get(FashionCatalogManager.GetIcon(level));
        CollectName.Value = FashionCatalogManager.GetLevelName(level);
        // A goal of 0 gives a full bar instead of a division by zero. With a goal of 120, a score
        // of 30 fills 0.25; a score of 150 is capped at 1, while the caption still reads 150/120.
        Collectprogress.FillAmount = goal > 0 ? Math.Min(1, (float)score / goal) : 1;
        Collectprogress.Caption = $"{score}/{goal}";
    }

    private void ShowMain(ClothType_Local book)
    {
        // The side and the page come first, because ShowPanels and Refresh read them from Book.
        Book.SelectSide(book);
        Book.SelectPage(OpenViewEnum.Main);
        m_Page.Sign.SetTitle(Texts.Get("Function/ClothBook"));
        ShowHero();
        ShowPanels();
        Refresh();
    }

    private void ShowPanels()
    {
        m_Page.CloseButton.LeadsBack = !IsMain;
        m_Books.ActiveSelf = m_Cards.ActiveSelf = IsMain;
        m_Tabs.ActiveSelf = m_BtnOpenSearch.ActiveSelf = !IsMain;
        // Only the main page is settled here, by hiding all parts of a list. On the other pages
        // ShowTab decides which of them its tab needs, and ShowLists decides about ListNull.
        if (IsMain)
        {
            m_Series.ActiveSelf =
                m_Grid.ActiveSelf =
                m_Search.ActiveSelf =
                Bottom.ActiveSelf =
                m_Parts.ActiveSelf =
                ListNull.ActiveSelf =
                    false;
        }
    }

    private void ShowCards()
    {
        // Refresh can run many times while the main page is open, so the former cards and their
        // dots go first.
        CloseCards();
        for (int i = 0; i < m_Tabs.Children.Count; i++)
        {
            // The click comes after the loop has ended, when i is already past the last card. The
            // copy keeps each card's own number.
            int card = i;
            var samples = Ui.Grid(s_SampleSize.X, s_SampleSize.Y, [.. Samples(card)]);
            samples.Columns = 2;
            samples.MainAlign = Align.Center;
            var (first, second) = LabelOf(card);
            var button = m_Cards.Add(new Button($"Card{card}").OnClicked(() => OnClickBtn(card)).Sized(0, c_CardHeight).Flexible());
            button.With(
                Ui.Card().Stretched(),
                samples.Stretched(12, 210, 12, 36),
                Ui.Text(first.Trim(), Role.Heading, 0.5f).Sized(300, 46).AtAnchor(0.5f, 0, 0, 140),
                Ui.Text(second, Role.Heading, 0.5f).Sized(300, 46).AtAnchor(0.5f, 0, 0, 98),
                Ui.Text(
                        Texts.Get("UI/ClothBook/Collected") + $"{Book.GetPercentage(IsRole ? ClothbookType.Role : ClothbookType.Elf)}%",
                        Role.Soft,
                        0.5f
                    )
                    .Sized(300, 46)
                    .AtAnchor(0.5f, 0, 0, 40)
            );
            // The last part is 0 for suits and elves, and 1 for single pieces and elves' dresses,
            // which is how the manager builds its paths below Main.
            m_CardRedDots.Add(OpenRedDot(button, $"{OpenViewEnum.Main}.{Book.Ctype}.{card}", 2, 2));
        }
    }

    private void CloseCards()
    {
        // The ids are closed and forgotten before the cards that carry the dots are destroyed.
        m_CardRedDots.ForEach(static id => GameEntry.UISubView.TryCloseUISubView(id));
        m_CardRedDots.Clear();
        m_Cards.DestroyChildren();
    }

    // Clothes that the player has come first.
    private static IEnumerable<UINode> Samples(int card) =>
        (IsRole, card) switch
        {
            (true, 0) => Tables
                .DTClothSuit.DataList.Where(static row => row.ClothbookShow)
                .Select(static row => row.SuitID)
                .OrderByDescending(Book.m_HandbookAllCollectedConfigIds.Contains)
                .Take(c_Samples)
                .Select(static suit => Sample(AvatarBody.Create(AvatarBody.PartsOf(suit)))),
            (true, _) => Tables
                .DTClothItem.DataList.Where(static row => row.ClothbookShow)
                .OrderByDescending(static row => FashionCatalogManager.IsOwned(row.ItemID))
                .DistinctBy(static row => row.ClothType)
                .TakeLast(c_Samples)
                .Select(static row => Ui.Picture("ClothItem/" + row.Icon, 130)),
            (_, 0) => Book
                .ElfDic.GetValueOrDefault(FashionCatalogManager.All, [])
                .Take(c_Samples)
                .Select(static elf => Sample(ElfBody.Create(elf.Prefab))),
            _ => Tables
                .DTElfCloth.DataList.Where(static row => row.ClothbookShow)
                .OrderByDescending(static row => Book.m_HandbookAllCollectedConfigIds.Contains(row.ElfClothID))
                .Take(c_Samples)
                .Select(static row => Sample(ElfBody.Create(row.Prefab))),
        };

    // The margin at the side makes room for things that the figure holds.
    private static UINode Sample(Figure figure) =>
        Ui.Box(s_SampleSize.X, s_SampleSize.Y, WardrobeCell.CreateStillFigure(figure).Stretched(16, 12, 0, 12));

    private static (string, string) LabelOf(int tab)
    {
        // The player's labels are 3 and 4, the elves' 5 and 6. Tab 1 of the elves thus reads
        // Label/6/1 and Label/6/2. Cards show the halves on two lines; tabs join them.
        int label = (IsRole ? 3 : 5) + tab;
        return (Texts.Get($"UI/ClothBook/Label/{label}/1"), Texts.Get($"UI/ClothBook/Label/{label}/2"));
    }

    private void OnClickBtn(int card)
    {
        // This has to be the first step: MarkTab puts the page into its paths, and ShowPanels
        // checks whether the main page is still open.
        Book.SelectPage(IsRole ? OpenViewEnum.Suit : OpenViewEnum.Series);
        m_Page.Sign.SetTitle(
            Texts.Get(
                (IsRole, card) switch
                {
                    (true, 0) => "UI/ClothBook/Label/1",
                    (true, _) => "UI/ClothBook/Title3",
                    (_, 0) => "UI/ClothBook/Label/2",
                    _ => "UI/ClothBook/Title4",
                }
            )
        );
        for (int i = 0; i < m_Tabs.Children.Count; i++)
        {
            var (first, second) = LabelOf(i);
            ((Tab)m_Tabs.Children[i]).Label = first + second;
        }

        GameEntry.UISubView.TryCloseUISubView(m_TabRedDot0);
        GameEntry.UISubView.TryCloseUISubView(m_TabRedDot1);
        m_TabRedDot0 = MarkTab(0, ClothType_Local.LeftCloth);
        m_TabRedDot1 = MarkTab(1, ClothType_Local.RightCloth);
        ShowPanels();
        ((Toggle)m_Tabs.Children[card]).SetSilently(true);
        // The toggle was set silently, so the list is filled by this call, whichever card was
        // clicked.
        ShowTab(card);
    }

    /// <summary>
    /// On a list's page the side stands for the tab, not for the owner of the clothes. With the
    /// elves open, tab 1 watches Series.RightCloth, where the dots of their dresses are.
    /// </summary>
    private int MarkTab(int tab, ClothType_Local side) => OpenRedDot(m_Tabs.Children[tab], $"{Book.openViewEnum}.{side}", 0, 6);

    private void ShowTab(int tab)
    {
        // Comes before the rest because IsSeries depends on the tab. It also selects type 0, which
        // the silent toggle of m_Parts below has to match.
        Book.SelectTab(tab);
        RestSearch();
        Bottom.ActiveSelf = tab == 0;
        m_Parts.ActiveSelf = IsRole && tab == 1;
        ((Toggle)m_Parts.Children[0]).SetSilently(true);
        // The list of elves has no filter except their quality.
        XiaLa.ActiveSelf = IsRole || tab == 1;
        m_Series.ActiveSelf = IsSeries;
        m_Grid.ActiveSelf = !IsSeries;
        m_Search.ActiveSelf = false;
        Arrange();
        Refresh();
    }

    private void Arrange()
    {
        // StackRows returns the height at which the rows end. Both lists get the same place and
        // end at 800, so a top of 230 leaves them 570.
        float top = StackRows(c_Top, m_Search, Bottom, m_Parts);
        m_Series.FromTopLeft(28, top, 694, 800 - top);
        m_Grid.FromTopLeft(28, top, 694, 800 - top);
    }

    // Shows or hides the search field. The list takes its place while it is hidden.
    private void OnBtnSearch()
    {
        m_Search.ActiveSelf = !m_Search.ActiveSelf;
        Arrange();
        // Opening the field changes no filter, so only hiding it needs a refresh, which brings
        // back the full list.
        if (!m_Search.ActiveSelf)
        {
            RestSearch();
            Refresh();
        }
    }

    private void RestSearch()
    {
        // This only resets the values. The list still shows the old result until the caller
        // refreshes it, as all callers here do.
        Book.ResetFilters();
        m_InputField.Value = "";
    }

    protected override void Refresh()
    {
        ShowFilters();
        ShowLevel();
        if (IsMain)
        {
            ShowCards();
            return;
        }

        // Just one of the three sources applies to a tab: series for suits and elves' dresses,
        // pieces for the player's second tab, elves for the elves' first. The others are passed as
        // empty lists.
        ShowLists(
            IsSeries ? FilterSeries() : [],
            IsRole && !IsSeries ? Book.GetClothTypeList_Series(Book.m_CurrentSelectPartTypeIndex + 1) : [],
            IsRole || IsSeries ? [] : Book.GetQualityElfList()
        );
    }

    protected override void BtnSearch()
    {
        string name = m_InputField.Value;
        // The search covers only the kind of entry that the open tab shows. Without a match the
        // present list stays, and only a message appears.
        var series = IsSeries ? SearchSeries(name) : [];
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
        m_CurrentItemList =
        [
            .. pieces
                .Where(FashionCatalogManager.IsShown)
                .OrderByDescending(Book.HasUnclaimedReward)
                .ThenByDescending(Tables.GetItemQuality),
        ];
        // The sort is stable, so elves of equal quality keep the order in which Book returned
        // them.
        ElfConfigList = [.. elves.OrderByDescending(static elf => elf.Quality)];
        ShowShelves(series);
        WardrobeCell.SetCellCount(m_Grid, m_CurrentItemList.Count + ElfConfigList.Count);
        // Counts what is left after the filter above. A search that finds only pieces that aren't
        // shown yet therefore ends in this note, not in the message of BtnSearch.
        ListNull.ActiveSelf = listSeris.Count + m_CurrentItemList.Count + ElfConfigList.Count == 0;
    }

    // The filter and the search are reset when another type is selected.
    private void OnBtnClickType_Part(int index)
    {
        Book.SelectPartType(index);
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

        // The red dot is the node of the elf's chain. OnUpdateElfListRedPoint lights nodes one
        // level deeper, one for each dress, so KeyChain has to agree with the ElfChainID used
        // there.
        var elf = ElfConfigList[index];
        cell.Show(
                WardrobeCell.Elf(elf.Prefab),
                (int)elf.Quality,
                isLit: false,
                elf.Name,
                () => GameEntry.UI.OpenUIForm(UIFormId.FashionStoryForm, new StoryPar(elf.ID, elf.KeyChain))
            )
            .ShowRedDot(GameFunctionType.ClothBook, $"{OpenViewEnum.Series}.{ClothType_Local.LeftCloth}.0.{elf.KeyChain}");
    }

    private static void BindPiece(WardrobeCell cell, int piece)
    {
        // Needs a row for the piece. Two checks then shape the cell: a piece that isn't owned is
        // faded and locked, one with a due reward is lit and shows its points, such as +10, and
        // one that is owned with nothing due gets the sign.
        var row = Tables.DTClothItem[piece];
        bool isOwned = FashionCatalogManager.IsOwned(piece);
        bool isDue = Book.HasUnclaimedReward(piece);
        cell.Show(
            new Image(Sprites.Get("ClothItem/" + row.Icon)) { Alpha = isOwned ? 1 : 0.35f }.Stretched(8, 8, 8, 8),
            (int)row.Quality,
            isDue,
            Texts.Get(row.KeyName),
            () => OnPiece(piece)
        );
        cell.Lock.ActiveSelf = !isOwned;
        cell.Sign.ActiveSelf = isOwned && !isDue;
        cell.Count(isDue ? $"+{row.ClothbookPoint}" : "")
            .ShowRedDot(GameFunctionType.ClothBook, $"{OpenViewEnum.Suit}.{ClothType_Local.RightCloth}.1.{row.ClothType}.{piece}");
    }

    private static void OnPiece(int piece)
    {
        if (Book.HasUnclaimedReward(piece))
        {
            // Nothing is redrawn here. The reply fires HandDressUnLockRewardEventArgs, and
            // OnItemUpdate then binds the cells with the new state.
            Book.C_GET_HANDBOOK_UNLOCK_REWARD("1", [piece]);
        }
        else
        {
            GameEntry.UI.OpenItemAccessForm(piece);
        }
    }

    // The lists are only sorted when they open, so that everything stays where it is.
    private void OnGains()
    {
        if (IsMain)
        {
            // The cards have to be built again, since their samples and percentages depend on what
            // is collected.
            Refresh();
        }
        else
        {
            ShowFilters();
            OnItemUpdate();
        }
    }

    private void OnItemUpdate()
    {
        // The cells check ownership and rewards anew, but m_CurrentItemList is left alone. A piece
        // whose reward was just taken loses its points and keeps its index, although a new sort
        // would move it down.
        m_Series.Rebind();
        m_Grid.Rebind();
        ShowLevel();
    }
}
