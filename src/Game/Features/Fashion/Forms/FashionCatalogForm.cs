namespace Vantry.Game;

/// <summary>The catalogue of clothes: the player's and the elves', each in two ways, and what every find is worth.</summary>
public sealed partial class FashionCatalogForm : UGuiForm
{
    private const float c_ListTop = 246;

    private static readonly Quality[] s_Qualities = [Quality.SS, Quality.S, Quality.A, Quality.B, Quality.C];
    private static readonly string[] s_Filters = [FashionCatalogManager.All, FashionCatalogManager.IsCollect, FashionCatalogManager.UnCollect];

    private readonly UIEntityAnchoring m_Hero = new();
    private LinearBox m_Books = null!, m_Tabs = null!, m_Parts = null!, m_Chips = null!;
    private ListView m_Series = null!, m_Grid = null!;
    private Button itemTemp = null!;
    private Text CollectName = null!, TxtProgress = null!, ListNull = null!;
    private Image CanGetBg = null!;
    private Bar Collectprogress = null!, m_Progress = null!;
    private InputField m_InputField = null!;
    private FaceButton XiaLa = null!;
    private int m_TabRedDot0, m_TabRedDot1;
    private List<DRClothbookSeries> listSeris = [];
    private List<int> m_CurrentItemList = [];
    private List<DRElfConfig> ElfConfigList = [];

    private static FashionCatalogManager Book => FashionCatalogManager.Instance;
    private static Tables Tables => GameEntry.ConfigTable.Tables;
    private static bool IsRole => Book.Ctype == ClothType_Local.LeftCloth;
    private static ClothbookType Side => IsRole ? ClothbookType.Role : ClothbookType.Elf;
    private static bool IsSeries => IsRole == (Book.CurrentSelectItemIndex == 0);

    /// <summary>The filter of the side that shows.</summary>
    private static string Filter
    {
        get => IsRole ? Book.CurrentRoleIsCollect : Book.CurrentElfIsCollect;
        set => _ = IsRole ? Book.CurrentRoleIsCollect = value : Book.CurrentElfIsCollect = value;
    }

    protected override UINode Build()
    {
        var place = new Place(Texts.Get("Function/ClothBook"), Scenery.Wardrobe with { Depth = 260 }, 830) { Least = 300, Close = Close };
        place.Stage.With(Ui.Glow(440).Mid(375, 270), Ui.Hero(m_Hero.Sized(300, 300), 4, 260).Stand(375, 448));
        itemTemp = place.Float.Add(new Button().As(out itemTemp).OnClicked(static () => GameEntry.UI.OpenUIForm(UIFormId.FashionCollectForm)).Put(18, 128, 166, 206));
        itemTemp.With(Ui.Card().Over(), new Image().As(out CanGetBg).Put(31, 8, 104, 104), Ui.Text("", Role.Note, 0.5f).As(out CollectName).Put(6, 116, 154, 32),
            new Bar(Theme.Buy).As(out Collectprogress).Put(12, 156, 142, 32));
        m_Books = place.Tabs(0, book => ShowBook((ClothType_Local)(book + 1)), ("MainUI/Function/RoleDress", Texts.Get("UI/ClothBook/Label/1")),
            ("MainUI/Function/ElfDress", Texts.Get("UI/ClothBook/Label/2")));
        var sheet = place.Sheet;
        m_Tabs = sheet.Add(Ui.Tabs(ShowTab, "", "").Put(40, 34, 670, 60));
        sheet.With(Ui.Text("", Role.Heading).As(out TxtProgress).Put(42, 104, 116, 48), new Bar(Theme.Go).As(out m_Progress).Put(160, 114, 130, 28),
            new InputField(Texts.Get("UI/ClothBook/Search")).As(out m_InputField).Put(302, 102, 226, 56),
            Ui.Button(" ", Theme.Calm, NextFilter).As(out XiaLa).Put(538, 102, 174, 56));
        m_InputField.Submitted += _ => BtnSearch();
        m_Chips = sheet.Add(Ui.Tabs(OnValueChangeQuality, [Texts.Say("全部"), .. s_Qualities.Select(static quality => quality.ToString())]).Put(40, 172, 670, 56));
        var parts = new Toggle[DressRules.Types];
        for (int i = 0; i < parts.Length; i++)
        {
            parts[i] = new Tab(Texts.Get($"Cloth/Type/{i + 1}")) { Grow = 1, Preferred = new Vector2(1, 58) };
        }
        m_Parts = sheet.Add(Ui.Choices(0, OnBtnClickType_Part, parts).Put(40, 172, 670, 56));
        m_Series = sheet.Add(new ListView(static () => new FashionSeriesRow(), (row, i) => ((FashionSeriesRow)row).Show(listSeris[i])) { Cell = new Vector2(0, 246), Gap = 6,
            Recycled = static row => ((FashionSeriesRow)row).Clear() });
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
        m_Hero.Clear();
        m_Series.SetCount(0);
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
        if (IsRole)
        {
            m_Hero.Show(Tables.DTGlobalConstant.Data.PlayerRoleId,
                static role => RoleMgr.Instance.UpdateUIPlayerRole(role, [.. UserDataManager.Instance.UserCurrentPartTypeIdDicts.Values], true));
        }
        else
        {
            // The finest that the player has, or else what there is to look forward to.
            m_Hero.Show(Book.m_HandbookElfDressCollectedConfigIds.Count > 0 ? Book.m_HandbookElfDressCollectedConfigIds.MaxBy(Tables.GetItemQuality)
                : Tables.DTElfCloth.DataList[0].ElfClothID);
        }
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
        m_Chips.ActiveSelf = tab == 0;
        m_Parts.ActiveSelf = IsRole && tab == 1;
        // Elves are found by their quality alone.
        XiaLa.ActiveSelf = IsRole || tab == 1;
        float top = m_Chips.ActiveSelf || m_Parts.ActiveSelf ? c_ListTop : c_ListTop - 68;
        (m_Series.ActiveSelf, m_Grid.ActiveSelf) = (IsSeries, !IsSeries);
        m_Series.Put(28, top, 694, 800 - top);
        m_Grid.Put(28, top, 694, 800 - top);
        ((Toggle)m_Chips.Children[0]).SetSilently(true);
        Refresh();
    }

    private void RestSearch()
    {
        Book.CurrentQuality = Book.CurrentRoleIsCollect = Book.CurrentElfIsCollect = FashionCatalogManager.All;
        m_InputField.Value = "";
    }

    private void Refresh()
    {
        m_CurrentItemList = IsRole && !IsSeries ? Book.GetClothTypeList_Series(Book.m_CurrentSelectPartTypeIndex + 1) : [];
        ElfConfigList = IsRole || IsSeries ? [] : Book.GetQualityElfList();
        listSeris = !IsSeries ? [] : IsRole ? Book.GetQuiltyList() : Book.GetElfList();
        ShowLists(false);
        XiaLa.Label = Texts.Get($"UI/ClothBook/Filter/{Array.IndexOf(s_Filters, Filter)}");
        (TxtProgress.Value, m_Progress.Value) = (Book.GetProgress(Side), Book.LefCount(Side) / Math.Max(1f, FashionCatalogManager.RightSum(Side)));
    }

    // What is due comes first, then what is rare; what isn't in the catalogue yet doesn't show.
    private void ShowLists(bool keepsPlace)
    {
        m_CurrentItemList = [.. m_CurrentItemList.Where(FashionCatalogManager.IsShown).OrderByDescending(Book.IsDue).ThenByDescending(Tables.GetItemQuality)];
        ElfConfigList = [.. ElfConfigList.OrderByDescending(static elf => elf.Quality)];
        listSeris = listSeris.FindAll(static series => series.ClothID.Exists(FashionCatalogManager.IsShown));
        m_Series.SetCount(listSeris.Count, keepsPlace);
        m_Grid.SetCount(m_CurrentItemList.Count + ElfConfigList.Count, keepsPlace);
        ListNull.ActiveSelf = listSeris.Count + m_CurrentItemList.Count + ElfConfigList.Count == 0;
    }

    private void OnValueChangeQuality(int index)
    {
        string quality = index == 0 ? FashionCatalogManager.All : s_Qualities[index - 1].ToString();
        if (index > 0 && !(IsRole ? Book.RoleDic.ContainsKey(quality) : Book.ElfDic.ContainsKey(quality)))
        {
            TipsForm.ShowMessage(Texts.Get(IsRole ? "Tips/NoSelectQualityElfCloth" : "UI/ClothBook/NoCloth"));
            ((Toggle)m_Chips.Children[Array.FindIndex(s_Qualities, static each => each.ToString() == Book.CurrentQuality) + 1]).SetSilently(true);
            return;
        }
        Book.CurrentQuality = quality;
        Refresh();
    }

    private void OnBtnClickType_Part(int index)
    {
        Book.m_CurrentSelectPartTypeIndex = index;
        Refresh();
    }

    private void NextFilter()
    {
        Filter = s_Filters[(Array.IndexOf(s_Filters, Filter) + 1) % s_Filters.Length];
        Refresh();
    }

    private void BtnSearch()
    {
        string name = m_InputField.Value;
        var (series, pieces, elves) = (IsSeries, IsRole) switch
        {
            (true, true) => (Book.SearchRole_Name(name), new List<int>(), new List<DRElfConfig>()),
            (true, false) => (FashionCatalogManager.SearchElf_Name(name), [], []),
            (false, true) => ([], Book.SearchRoleSeries_Name(Book.m_CurrentSelectPartTypeIndex + 1, name), []),
            _ => (new List<DRClothbookSeries>(), new List<int>(), Book.SearchSeriesElfList(name))
        };
        if (series.Count + pieces.Count + elves.Count == 0)
        {
            TipsForm.ShowMessage(Texts.Get("UI/ClothBook/SearchFail"));
            return;
        }
        (listSeris, m_CurrentItemList, ElfConfigList) = (series, pieces, elves);
        ShowLists(false);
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
