namespace Vantry.Game;

/// <summary>The recipe handbook: all recipes by kind or by country. Known recipes can gain stars, which raise the handbook's level.</summary>
public sealed class CookbookIllustratedForm : UGuiForm
{
    private readonly List<int> m_SubSortRedDotUIIds = [];
    private Badge m_TxtIllustratedLevel = null!;
    private Bar m_SliderIllustratedLevelProgress = null!;
    private UINode m_BtnReward = null!;
    private UINode m_Chest = null!;
    private UINode m_SubSortToggleGroup = null!;
    private LinearBox m_BtnSwitchCookbookTypes = null!;
    private ListView m_Adapter = null!;
    private CookbookType m_CurrCookbookType;
    private int m_CurrSubSort;
    private DRCookbook[] m_CurrModels = [];

    private static CookingMgr Book => CookingMgr.Instance;

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("Function/CookBook"), Backdrops.Country("house", 1.3f, -60), 950)
        {
            MinHeight = 300,
            MaxZoom = 1,
            Close = Close,
        };
        page.Scene.Add(new ElfView(Species.Glimmerly, ElfBody.Cute, 210).StandingAt(610, 384));
        page.Overlay.Add(Ui.SpeechBubble(Texts.Get("UI/Kitchen/BookHello"), 400, 92, 1).CenteredAt(270, 200));
        m_BtnSwitchCookbookTypes = page.AddTabs(
            0,
            type => OnBtnSwitchCookbookType((CookbookType)type),
            ("MainUI/Function/CookBook", Texts.Get("UI/Kitchen/Type/Normal")),
            ("MainUI/Function/Travel", Texts.Get("UI/Kitchen/Type/Travel"))
        );
        m_Adapter = new ListView(static () => new UINode("Cell"), Bind)
        {
            Columns = 4,
            CellSize = new Vector2(162, 206),
            Gap = 10,
        };
        // The red dot is attached to the button, since the chest inside it is replaced.
        m_BtnReward = new Button("m_BtnReward").OnClicked(OnBtnReward).Sized(104, 86);
        m_BtnReward.Add(new UINode("Chest").As(out m_Chest).Stretched());
        page.SetContent(
            Ui.Column(
                Ui.Row(
                        new Badge("0", Theme.Title).As(out m_TxtIllustratedLevel).Sized(60, 48),
                        new Bar(Theme.Buy).As(out m_SliderIllustratedLevelProgress).Sized(0, 36).Flexible(),
                        m_BtnReward
                    )
                    .Sized(0, 88),
                Ui.Stack().As(out m_SubSortToggleGroup).Sized(0, 64),
                m_Adapter.Flexible()
            )
        );
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        RefreshIllustratedLevel();
        WhileOpen.OpenUISubView(
            UISubViewId.CommonRedDotUI,
            new CommonRedDotUIParam(m_BtnReward, "IllustratedLevelUp") { StartNode = Book.RedDot, Pos = new Vector2(36, 30) }
        );
        foreach (var type in Enum.GetValues<CookbookType>())
        {
            WhileOpen.OpenUISubView(
                UISubViewId.CommonRedDotUI,
                new CommonRedDotUIParam((UINode)m_BtnSwitchCookbookTypes.Children[(int)type], type.ToString())
                {
                    StartNode = Book.RedDot,
                    Pos = new Vector2(60, 30),
                }
            );
        }

        ((Toggle)m_BtnSwitchCookbookTypes.Children[0]).SetSilently(true);
        OnBtnSwitchCookbookType(CookbookType.Normal);
        WhileOpen.Subscribe<CookbookDevelopmentEventArgs>(_ => Refresh());
        WhileOpen.Subscribe<CookbookStarUpEventArgs>(_ => Refresh());
        Follow<WebSocketConnectSuccessEventArgs>(() => Book.Initialization(Refresh));
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        CloseTabs();
        base.OnClose(isShutdown, userData);
    }

    // The recipe that was just looked at has lost its red dot.
    protected override void OnReveal()
    {
        base.OnReveal();
        Refresh();
    }

    private void Refresh()
    {
        if (Available)
        {
            RefreshIllustratedLevel();
            m_Adapter.Rebind();
        }
    }

    private void RefreshIllustratedLevel()
    {
        ShowLevel(m_TxtIllustratedLevel, m_SliderIllustratedLevelProgress);
        m_Chest.DestroyChildren();
        m_Chest.Add(Ui.Chest(Book.CanIllustratedLevelUp ? RewardState.Claimable : RewardState.Open, Theme.Buy, 100).AtAnchor(0.5f, 0.5f));
    }

    /// <summary>Shows the handbook's level and the progress to the next one.</summary>
    internal static void ShowLevel(Badge level, Bar bar)
    {
        var rows = GameEntry.ConfigTable.Tables.DTFoodBookLevel;
        level.Label.Value = Book.IllustratedLevel.ToString(CultureInfo.InvariantCulture);
        int goal = rows.GetOrDefault(Book.IllustratedLevel + 1) == null ? 0 : rows[Book.IllustratedLevel].Point;
        bar.FillAmount = goal > 0 ? (float)Book.IllustratedPoint / goal : 1;
        bar.Caption = goal > 0 ? $"{Book.IllustratedPoint}/{goal}" : Texts.Get("Common/LevelMax");
    }

    private void OnBtnSwitchCookbookType(CookbookType type)
    {
        CloseTabs();
        m_CurrCookbookType = type;
        int[] sorts =
        [
            .. GameEntry
                .ConfigTable.Tables.DTCookbook.DataList.Where(row => row.CookbookType == type)
                .Select(static row => row.SubSort)
                .Distinct()
                .OrderBy(PlaceOf),
        ];
        if (sorts.Length == 0)
        {
            Show(0);
            return;
        }

        var tabs = m_SubSortToggleGroup.Add(
            Ui.Tabs(
                    tab => Show(sorts[tab]),
                    [
                        .. sorts.Select(sort =>
                            type == CookbookType.Travel
                                ? GameEntry.ConfigTable.Tables.DTTravelArea.GetOrDefault(sort)?.Name ?? ""
                                : Texts.Get($"UI/FoodType/{(FoodType)sort}")
                        ),
                    ]
                )
                .Stretched()
        );
        for (int i = 0; i < sorts.Length; i++)
        {
            m_SubSortRedDotUIIds.Add(
                GameEntry.UISubView.OpenUISubView(
                    UISubViewId.CommonRedDotUI,
                    new CommonRedDotUIParam((UINode)tabs.Children[i], $"{type}.{sorts[i]}")
                    {
                        StartNode = Book.RedDot,
                        Corner = new Vector2(4, 8),
                    }
                )
            );
        }

        Show(sorts[0]);
    }

    // The order of the tabs: drinks, pastries, dishes. Countries keep the order of their ids.
    private static int PlaceOf(int sort) =>
        (FoodType)sort switch
        {
            FoodType.Drinks => 0,
            FoodType.Cookies => 1,
            FoodType.Dishes => 2,
            _ => sort,
        };

    private void CloseTabs()
    {
        m_SubSortRedDotUIIds.ForEach(static id => GameEntry.UISubView.TryCloseUISubView(id));
        m_SubSortRedDotUIIds.Clear();
        m_SubSortToggleGroup.DestroyChildren();
    }

    private void Show(int sort)
    {
        m_CurrSubSort = sort;
        m_CurrModels =
        [
            .. GameEntry
                .ConfigTable.Tables.DTCookbook.DataList.Where(row => row.CookbookType == m_CurrCookbookType && row.SubSort == m_CurrSubSort)
                .OrderBy(static row => row.CookbookID),
        ];
        m_Adapter.SetCount(m_CurrModels.Length);
    }

    private void Bind(UINode cell, int index)
    {
        cell.DestroyChildren();
        var row = m_CurrModels[index];
        var cookbook = Book.GetCookbook(row.CookbookID) is { IsDevelopment: true } known ? known : null;
        string dish = UIExtension.GetUIEntityAssetName(row.FoodID);
        var button = cell.Add(new Button($"{row.CookbookID}").OnClicked(() => OnCookBookClick(row, cookbook)).Stretched());
        button.Add(Ui.Card().Stretched());
        button.Add(cookbook == null ? Ui.Locked(dish, 104).AtAnchor(0.5f, 1, 0, -16) : Ui.Picture(dish, 98).AtAnchor(0.5f, 1, 0, -8));
        button.Add(Ui.Paragraph(row.FoodID_Ref!.Name, Role.Note, 0.5f).Sized(146, 58).AtAnchor(0.5f, 0, 0, cookbook == null ? 10 : 40));
        if (cookbook != null)
        {
            button.Add(Ui.QualityBadge((int)cookbook.HomeItemDef.Quality, 30).AtAnchor(0, 1, 6, -6));
            button.Add(CookbookStars.Create(cookbook.Star, 28).AtAnchor(0.5f, 0, 0, 12));
            button.Add(new RedDot().Hidden(cookbook.RedDot.GetAllChild().All(static leaf => leaf.Value == 0)).AtAnchor(1, 1, 4, 4));
        }
    }

    private static void OnCookBookClick(DRCookbook row, CookbookCtrl? cookbook)
    {
        if (cookbook != null)
        {
            GameEntry.UI.OpenUIForm(UIFormId.CookbookStarUpForm, cookbook);
            return;
        }

        GameEntry.UI.OpenItemAccessForm(row.CookbookID);
        TipsForm.ShowMessage(Texts.Get("UITips/CookBookLock"));
    }

    private void OnBtnReward()
    {
        if (Book.CanIllustratedLevelUp)
        {
            Book.ReceiveIllustratedLevelReward(() =>
            {
                if (Available)
                {
                    RefreshIllustratedLevel();
                }
            });
        }
        else if (ClaimStreak.IsOver)
        {
            GameEntry.UI.OpenUIForm(UIFormId.CookbookIllustratedLevelRewardForm);
        }
    }
}
