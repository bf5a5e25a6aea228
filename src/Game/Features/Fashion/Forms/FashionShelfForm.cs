namespace Vantry.Game;

/// <summary>The base of the catalogue's forms: rows of clothes, with filters and a search.</summary>
public abstract class FashionShelfForm : UGuiForm
{
    private const float c_RowHeight = 68;
    private const float c_RailHeight = 246;
    private const float c_Gap = 6;

    private static readonly string[] s_Filters =
    [
        FashionCatalogManager.All,
        FashionCatalogManager.IsCollect,
        FashionCatalogManager.UnCollect,
    ];

    private Text TxtProgress = null!;
    private Text m_FilterName = null!;
    private Bar m_Progress = null!;

    protected List<DRClothbookSeries> listSeris { get; set; } = [];
    protected ListView m_Series { get; private set; } = null!;
    protected UIEntityAnchoring m_Hero { get; } = new();

    protected LinearBox Bottom { get; private set; } = null!;

    /// <summary>The row with the search field and the filter for collected clothes.</summary>
    protected LinearBox m_Search { get; private set; } = null!;
    protected TextButton XiaLa { get; private set; } = null!;
    protected InputField m_InputField { get; private set; } = null!;

    protected static FashionCatalogManager Book => FashionCatalogManager.Instance;
    protected static Tables Tables => GameEntry.ConfigTable.Tables;
    protected static bool IsRole => Book.Ctype == ClothType_Local.LeftCloth;

    private static ClothbookType Side => IsRole ? ClothbookType.Role : ClothbookType.Elf;

    /// <summary>The filter of the side that is open.</summary>
    private static string Filter => IsRole ? Book.CurrentRoleIsCollect : Book.CurrentElfIsCollect;

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Hero.Clear();
        m_Series.SetCount(0);
        base.OnClose(isShutdown, userData);
    }

    /// <summary>Builds the tabs for the player's clothes and for the elves'.</summary>
    protected static LinearBox BuildBooks(ScenePage page, Action<ClothType_Local> chosen) =>
        page.AddTabs(
            0,
            book => chosen((ClothType_Local)(book + 1)),
            ("MainUI/Function/RoleDress", Texts.Get("UI/ClothBook/Label/1")),
            ("MainUI/Function/ElfDress", Texts.Get("UI/ClothBook/Label/2"))
        );

    /// <summary>
    /// Builds the list, the filters and the search field. The number of collected clothes stands beside the figure, at <c>countX</c>.
    /// </summary>
    protected void BuildShelves(ScenePage page, float countX)
    {
        Bottom = Ui.Tabs(
            OnValueChangeQuality,
            [Texts.Get("Common/All"), .. QualityWords.BestFirst.Select(static quality => quality.ToString())]
        );
        m_InputField = new InputField(Texts.Get("UI/ClothBook/Search"));
        m_InputField.Submitted += _ => BtnSearch();
        // The filter's name isn't the button's label, because double clicks are recognized by the label: with another label on the
        // button, the second of two quick taps would be ignored.
        XiaLa = Ui.Button("", Theme.Calm, NextFilter);
        XiaLa.Add(Ui.OutlinedText("", 26, Theme.Calm.Darken(0.58f)).As(out m_FilterName).Stretched(12, 6, 12, 0));
        m_Series = new ListView(
            static () => new FashionSeriesRow(),
            (row, i) => ((FashionSeriesRow)row).Show(listSeris.ElementAtOrDefault(i))
        )
        {
            Name = nameof(m_Series),
            CellSize = new Vector2(0, c_RailHeight),
            Gap = c_Gap,
            Recycled = static row => ((FashionSeriesRow)row).Clear(),
        };
        m_Search = Ui.Row(
            m_InputField.Flexible(),
            Ui.Button(Texts.Get("Common/Btn/Search"), Theme.Go, BtnSearch).Named("BtnSearch").Sized(130, 56),
            XiaLa.Sized(170, 56)
        );
        page.Sheet.With(m_Search, Bottom, m_Series);
        page.Overlay.Add(Ui.Card().FromTopLeft(countX, 128, 166, 96))
            .With(
                Ui.Text("", Role.Heading, 0.5f).As(out TxtProgress).FromTopLeft(10, 8, 146, 42),
                new Bar(Theme.Go).As(out m_Progress).FromTopLeft(12, 56, 142, 26)
            );
    }

    /// <summary>Places the visible rows below each other, and returns where the list begins.</summary>
    protected static float StackRows(float top, params ReadOnlySpan<UINode> rows)
    {
        foreach (var row in rows)
        {
            if (row.ActiveSelf)
            {
                row.FromTopLeft(40, top, 670, 56);
                top += c_RowHeight;
            }
        }

        return top + 6;
    }

    /// <summary>Shows the list with the current filters.</summary>
    protected abstract void Refresh();

    protected abstract void BtnSearch();

    protected static List<DRClothbookSeries> FilterSeries() => IsRole ? Book.GetQuiltyList() : Book.GetElfList();

    protected static List<DRClothbookSeries> SearchSeries(string name) =>
        IsRole ? Book.SearchRole_Name(name) : FashionCatalogManager.SearchElf_Name(name);

    // A series is shown if the catalogue shows at least one of its clothes. Empty rails fill the rest of the sheet.
    protected void ShowShelves(List<DRClothbookSeries> series)
    {
        listSeris = series.FindAll(static each => each.ClothID.Exists(FashionCatalogManager.IsShown));
        m_Series.SetCount(listSeris.Count == 0 ? 0 : Math.Max(listSeris.Count, (int)(m_Series.Height / (c_RailHeight + c_Gap))));
    }

    /// <summary>
    /// Shows the player's figure, or on the elves' side the finest dress that the player has, or else one that can still be collected.
    /// </summary>
    protected void ShowHero()
    {
        if (IsRole)
        {
            m_Hero.Show(
                Tables.DTGlobalConstant.Data.PlayerRoleId,
                static role =>
                    RoleMgr.Instance.UpdateUIPlayerRole(
                        role,
                        [.. UserDataManager.Instance.UserCurrentPartTypeIdDicts.Values],
                        isHaveBase: true
                    )
            );
        }
        else
        {
            m_Hero.Show(
                Book.m_HandbookElfDressCollectedConfigIds.Count > 0
                    ? Book.m_HandbookElfDressCollectedConfigIds.MaxBy(Tables.GetItemQuality)
                    : Tables.DTElfCloth.DataList[0].ElfClothID
            );
        }
    }

    protected void ShowFilters()
    {
        (
            (Toggle)Bottom.Children[Array.FindIndex(QualityWords.BestFirst, static each => each.ToString() == Book.CurrentQuality) + 1]
        ).SetSilently(true);
        m_FilterName.Value = Texts.Get($"UI/ClothBook/Filter/{Array.IndexOf(s_Filters, Filter)}");
        TxtProgress.Value = Book.GetProgress(Side);
        m_Progress.FillAmount = Book.LefCount(Side) / Math.Max(1f, FashionCatalogManager.RightSum(Side));
        m_Progress.Caption = $"{Book.GetPercentage(Side)}%";
    }

    private void OnValueChangeQuality(int index)
    {
        string quality = index == 0 ? FashionCatalogManager.All : QualityWords.BestFirst[index - 1].ToString();
        if (index > 0 && !(IsRole ? Book.RoleDic.ContainsKey(quality) : Book.ElfDic.ContainsKey(quality)))
        {
            TipsForm.ShowMessage(Texts.Get(IsRole ? "Tips/NoSelectQualityElfCloth" : "UI/ClothBook/NoCloth"));
            ShowFilters();
            return;
        }

        Book.FilterByQuality(quality);
        m_InputField.Value = "";
        Refresh();
    }

    private void NextFilter()
    {
        Book.FilterByCollection(s_Filters[(Array.IndexOf(s_Filters, Filter) + 1) % s_Filters.Length]);
        m_InputField.Value = "";
        Refresh();
    }
}
