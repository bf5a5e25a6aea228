namespace Vantry.Game;

/// <summary>
/// The form of a kitchen: its recipes, their ingredients, and the cooking level. A recipe that the player hasn't mastered is cooked in a small game, one
/// portion at a time.
/// </summary>
public sealed partial class KitchenForm : BuildForm
{
    private const float c_Height = 640;
    private const float c_EntranceStep = 124;

    // The entrances to other forms.
    private static readonly GameFunctionType[] s_Entrances = [GameFunctionType.CookBook, GameFunctionType.Restaurant];

    private readonly Dictionary<CookbookType, KitchenFormCellModel?> m_SelectedCookBooks = [];
    private readonly List<RequiredItem> m_Materials = [];
    private KitchenBuildItemCtrl m_KitchenBuildCtrl = null!;
    private CookbookType m_CurrCookbookType;
    private int m_SelectNum;
    private int m_MaxSelectNum;

    private Backdrop m_Room = null!;
    private UINode m_ElfEntityAnchoring = null!;
    private UINode m_DishesUIEntityParent = null!;
    private UINode m_EffectParent = null!;
    private UINode m_EntranceBtnParent = null!;
    private UINode m_Details = null!;
    private LinearBox m_MaterialParent = null!;
    private LinearBox m_ImgFlavour = null!;
    private LinearBox m_SelectNumObj = null!;
    private LinearBox m_BtnSwitchCookbookTypes = null!;
    private RoundButton m_BtnCookingLevelUp = null!;
    private Bar m_ImgCookingExpProgress = null!;
    private Bar m_NotMasteryState = null!;
    private Text m_TxtDishesName = null!;
    private Text m_TxtExistingNum = null!;
    private Text m_MasteryState = null!;
    private Text m_TxtSelectNum = null!;
    private TextButton m_BtnCooking = null!;
    private TextButton m_BtnDevelopment = null!;
    private Button m_BtnAdd = null!;
    private Button m_BtnSubtract = null!;
    private Slider m_SliderSelectNum = null!;
    private KitchenFormAdapter m_Adapter = null!;

    private KitchenFormCellModel? Selected => m_SelectedCookBooks.GetValueOrDefault(m_CurrCookbookType);

    protected override UINode Build()
    {
        var page = CreatePage(c_Height, default, SheetStyle.Wood, hasLevel: false);
        BuildRoom(page);
        BuildRecipes(page);
        BuildButtons(page);
        return page;
    }

    // The inside of the kitchen above the counter, with the entrances on the right.
    private void BuildRoom(ScenePage page)
    {
        m_Room = page.Add(Backdrops.Country("house", 1.38f).Stretched());
        m_Room.SiblingIndex = 1;
        m_BtnChangeElf!.AtAnchor(0, 0, 30, c_Height + 300);
        page.Scene.Add(new Surface("Shelf", PageSurfaces.Shelf, 16).Sized(300, 20).CenteredAt(455, 415));
        foreach (
            var (jar, x) in ((string, float)[])
                [("HomeItem/703004", 350), ("HomeItem/713007", 420), ("HomeItem/701012", 494), ("HomeItem/712007", 564)]
        )
        {
            page.Scene.Add(Ui.Picture(jar, 76).CenteredAt(x, 369));
        }

        page.Scene.Add(Ui.Box().As(out m_ElfEntityAnchoring).FromTopLeft(0, 0));
        page.Scene.Add(new UINode("Worktop", Screen.DesignSize.X, 30) { IsWindowWide = true }.AtAnchor(0.5f, 1, 0, -662))
            .Add(new Surface("Shelf", PageSurfaces.Shelf, 16).Stretched(-5, 0, -5));
        page.Scene.Add(new Surface("Dish", PageSurfaces.Dish).Sized(300, 112).CenteredAt(485, 633));
        page.Scene.Add(Ui.Box().As(out m_DishesUIEntityParent).CenteredAt(485, 585));
        page.Scene.Add(Ui.Box(10, 10).As(out m_EffectParent).CenteredAt(485, 500));
        page.Overlay.Add(new RoundButton("TechTree/72", "", Theme.Buy).As(out m_BtnCookingLevelUp).FromTopLeft(636, 130));
        m_BtnCookingLevelUp.Clicked += OnBtnCookingLevelUp;
        page.Overlay.Add(new Bar(Theme.Go).As(out m_ImgCookingExpProgress).FromTopLeft(618, 250, 120, 24));
        page.Overlay.Add(new UINode("Entrances").As(out m_EntranceBtnParent).FromTopLeft(636, 302, 84, 240));
    }

    // The counter: the selected recipe, and below it the book with all recipes.
    private void BuildRecipes(ScenePage page)
    {
        m_BtnSwitchCookbookTypes = page.AddTabs(
            0,
            type => OnBtnSwitchCookbookType((CookbookType)type),
            ("MainUI/Function/CookBook", Texts.Get("UI/Kitchen/Type/Normal")),
            ("MainUI/Function/Travel", Texts.Get("UI/Kitchen/Type/Travel"))
        );

        var words = Ui.Column(
                Ui.Row(Ui.Text("", Role.Heading).As(out m_TxtDishesName).Flexible(), Ui.Row().As(out m_ImgFlavour)),
                Ui.Text("", Role.Soft).As(out m_TxtExistingNum),
                new Bar(Theme.Buy).As(out m_NotMasteryState).Sized(0, 26),
                Ui.Text(Texts.Get("UI/Kitchen/Mastered"), Role.Note).As(out m_MasteryState)
            )
            .Flexible();
        words.Gap = 4;
        m_ImgFlavour.Gap = 2;
        m_Adapter = new KitchenFormAdapter(OnCookBookClick);
        var book = new Surface("Book", OpenBook.Paint, 16) { Color = Theme.Title }
            .Flexible()
            .With(m_Adapter.Stretched(18, 16, 18, 14));
        var inside = Ui.Column(Ui.Row(words, Ui.Row().As(out m_MaterialParent)).As(out m_Details).Sized(0, 112), book);
        inside.Gap = 12;
        page.SetContent(inside);
    }

    private void BuildButtons(ScenePage page)
    {
        m_SelectNumObj = Ui.Row(
            Ui.Button("−", Theme.Calm, OnBtnSubtract).As(out m_BtnSubtract).Sized(56),
            Ui.Column(Ui.Text("", Role.Note, 0.5f).As(out m_TxtSelectNum), new Slider().As(out m_SliderSelectNum).Sized(200, 40))
                .Sized(200, 76),
            Ui.Button("+", Theme.Calm, OnBtnAdd).As(out m_BtnAdd).Sized(56)
        );
        m_SliderSelectNum.Changed += _ => OnSliderValueChanged();
        page.SetButtons(
            Ui.Button(Texts.Get("UI/Kitchen/Cook"), Theme.Go, OnBtnCooking).As(out m_BtnCooking),
            m_SelectNumObj,
            Ui.Button(Texts.Get("UI/Kitchen/Develop"), Theme.Calm, OnBtnDevelopment).As(out m_BtnDevelopment).Sized(0, 90).Flexible()
        );
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_KitchenBuildCtrl = (KitchenBuildItemCtrl)m_BuildItemCtrl;
        bool hasTravel = FunctionUnlockMgr.Instance.IsMeetUnlockCondition(GameFunctionType.Travel);
        m_BtnSwitchCookbookTypes.ActiveSelf = hasTravel;
        WhileOpen.OpenUIEffect(
            m_KitchenBuildCtrl.BuildDef.BuildType == BuildType.CookieKitchen
                ? "Effect/CookieGame/CookieKitchenEff"
                : "Effect/CookieGame/KitchenEff",
            new UIEffectItemParam { parent = m_EffectParent }
        );
        BuildModels();
        ((Toggle)m_BtnSwitchCookbookTypes.Children[0]).SetSilently(true);
        OnBtnSwitchCookbookType(CookbookType.Normal);
        RefreshCookingLevel();
        RefreshElf();
        OpenEntranceBtn();
        WhileOpen.Subscribe<CookingCompleteEventArgs>(_ => OnCookingComplete());
        WhileOpen.Subscribe<KitchenCookingLevelUpdateEventArgs>(_ => RefreshKitchen());
        Follow<WebSocketConnectSuccessEventArgs>(() => CookingMgr.Instance.Initialization(RefreshKitchen));
        WhileOpen.Subscribe<CookbookDevelopmentEventArgs>(_ => RefreshModels());
        WhileOpen.Subscribe<HomePropUpdateEventArgs>(_ => RefreshStock());
        CheckBuildGuide();
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_SelectedCookBooks.Clear();
        m_Models.Clear();
        base.OnClose(isShutdown, userData);
    }

    protected override void OnReveal()
    {
        base.OnReveal();
        if (IsReadyToBake)
        {
            GuideManager.Instance.CheckGuide(GuideID.BuildGuide_ChaGaoFang3, GuideID.None);
        }
    }

    /// <summary>Moves the camera up to the building, then shows its inside.</summary>
    protected override void PlayOpenAnim()
    {
        base.PlayOpenAnim();
        m_Room.Alpha = 0;
        WhileOpen.Tween(0, 1, 0.45f, alpha => m_Room.Alpha = alpha);
    }

    protected override void OnBuildWorkElfUpdate()
    {
        base.OnBuildWorkElfUpdate();
        RefreshElf();
    }

    protected override void CheckBuildGuide()
    {
        if (IsReadyToBake && GuideManager.Instance.JustCheckGuide(GuideID.BuildGuide_ChaGaoFang3) != GuideID.None)
        {
            GuideManager.Instance.CheckGuide(GuideID.BuildGuide_ChaGaoFang3, GuideID.None);
            return;
        }

        base.CheckBuildGuide();
    }

    private bool IsReadyToBake => m_KitchenBuildCtrl.BuildDef.BuildType == BuildType.CookieKitchen && m_BtnCooking.Active;

    private void RefreshDetails()
    {
        var selected = Selected;
        m_DishesUIEntityParent.DestroyChildren();
        m_ImgFlavour.DestroyChildren();
        m_BtnCooking.ActiveSelf = selected?.Status == KitchenFormCellModel.Known;
        m_BtnDevelopment.ActiveSelf = selected?.Status == KitchenFormCellModel.Undeveloped;
        m_Details.ActiveSelf = selected != null;
        m_SelectNumObj.ActiveSelf = false;
        m_MaxSelectNum = 0;
        if (selected == null)
        {
            return;
        }

        var row = selected.CookbookDef;
        m_TxtDishesName.Value = row.FoodID_Ref!.Name;
        foreach (var tag in row.Tag)
        {
            m_ImgFlavour.Add(Ui.Picture(UIExtension.GetDishesTagIcon(tag), 32).Explained("UI/Kitchen/Taste"));
        }

        m_DishesUIEntityParent.Add(new SpriteView(Sprites.Get(UIExtension.GetUIEntityAssetName(row.FoodID)), 2.4f));
        RefreshMastery();
        m_MaxSelectNum = MaxPortionsOf(selected);
    }

    private void RefreshMastery()
    {
        var row = Selected!.CookbookDef;
        var cookbook = Selected.CookbookCtrl;
        bool isMastery = cookbook is { IsDevelopment: true, IsMastery: true };
        m_TxtExistingNum.Value = Texts.Get("UI/Kitchen/Existing", BuildingMgr.Instance.WarehouseInfo?.GetPropCount(row.FoodID) ?? 0);
        m_NotMasteryState.ActiveSelf = !isMastery;
        m_MasteryState.ActiveSelf = isMastery;
        m_SelectNumObj.ActiveSelf = isMastery;
        int exp = cookbook is { IsDevelopment: true } ? cookbook.Exp : 0;
        m_NotMasteryState.FillAmount = (float)exp / row.ProficiencyNeeded;
        m_NotMasteryState.Caption = Texts.Get("UI/Kitchen/Practice", exp, row.ProficiencyNeeded);
    }

    // A recipe that isn't mastered is cooked one portion at a time, since each needs a game.
    private static int MaxPortionsOf(KitchenFormCellModel cell) =>
        cell.CookbookCtrl is { IsDevelopment: true } cookbook
            ? Math.Clamp(cookbook.GetMaxCookingNum(), 0, cookbook.IsMastery ? int.MaxValue : 1)
            : 0;

    private void RefreshMaterial()
    {
        m_MaterialParent.DestroyChildren();
        m_Materials.Clear();
        if (Selected is { CookbookCtrl.IsDevelopment: true } selected)
        {
            foreach (var material in selected.CookbookDef.CookbookID_Ref!.ProductNeeded)
            {
                m_Materials.Add(m_MaterialParent.Add(Needs.Create(material.ID, 0, 0, 92)));
            }
        }

        SetNeedNums();
    }

    private void SetNeedNums()
    {
        for (int i = 0; i < m_Materials.Count; i++)
        {
            var material = Selected!.CookbookDef.CookbookID_Ref!.ProductNeeded[i];
            m_Materials[i].Show(GameResourceMgr.GetResourceNum(material.ID), Math.Max(1, m_SelectNum) * material.Num);
        }
    }

    private void OnSliderValueChanged()
    {
        int last = m_MaxSelectNum - 1;
        int place = last < 1 ? 0 : (int)MathF.Round(m_SliderSelectNum.KnobValue * last);
        m_SelectNum = Math.Min(m_MaxSelectNum, place + 1);
        m_SliderSelectNum.SetSilently(last < 1 ? m_MaxSelectNum : (float)place / last);
        m_BtnSubtract.IsEnabled = place > 0;
        m_BtnAdd.IsEnabled = place < last;
        m_BtnSubtract.Alpha = place > 0 ? 1 : 0.5f;
        m_BtnAdd.Alpha = place < last ? 1 : 0.5f;
        m_TxtSelectNum.Value = $"{Texts.Get("UI/Kitchen/ProductionQuantity")}{m_SelectNum}";
        SetNeedNums();
    }

    private void OnBtnAdd()
    {
        if (m_SelectNum < m_MaxSelectNum)
        {
            m_SliderSelectNum.KnobValue = (float)m_SelectNum / (m_MaxSelectNum - 1);
        }
    }

    private void OnBtnSubtract()
    {
        if (m_SelectNum > 1)
        {
            m_SliderSelectNum.KnobValue = (float)(m_SelectNum - 2) / (m_MaxSelectNum - 1);
        }
    }

    private void OnBtnCooking()
    {
        if (Selected is not { CookbookCtrl: { } cookbook } selected)
        {
            return;
        }

        if (m_SelectNum < 1)
        {
            GameResourceMgr.SatisfyResourceNum(cookbook.HomeItemDef.ProductNeeded, isShowTip: true, isShowItemAccess: true);
        }
        else if (
            !KitchenRules.HasRoomFor(
                selected.CookbookDef.FoodID_Ref!,
                m_SelectNum,
                BuildingMgr.Instance.WarehouseInfo?.SurplusCapacity ?? 0
            )
        )
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.WarehouseFull);
        }
        else if (cookbook.IsMastery)
        {
            m_KitchenBuildCtrl.Cooking(selected.CookbookDef.CookbookID, m_SelectNum, isPerfect: false);
        }
        else
        {
            var kitchen = m_KitchenBuildCtrl;
            int id = selected.CookbookDef.CookbookID;
            GameEntry.UI.OpenUIForm(
                selected.CookbookDef.FoodType switch
                {
                    FoodType.Drinks => UIFormId.TeaArtMiniGameForm,
                    FoodType.Cookies => UIFormId.MakingPastriesMiniGameForm,
                    _ => UIFormId.CookingMiniGameForm,
                },
                new CookingMiniGameFormParam(id, isPerfect => kitchen.Cooking(id, 1, isPerfect))
            );
        }
    }

    private void OnBtnDevelopment() => GameEntry.UI.OpenUIForm(UIFormId.CookbookDevelopmentForm, Selected!.CookbookDef.CookbookID);

    private void OnBtnCookingLevelUp() => OpenInstead(UIFormId.KitchenCookingLevelUpForm);

    private void OnCookingComplete()
    {
        RefreshCookingLevel();
        if (Selected != null)
        {
            RefreshMastery();
            RefreshStock();
        }
    }

    // Updates the form after a change in the warehouse.
    private void RefreshStock()
    {
        if (Selected is not { } selected)
        {
            return;
        }

        m_TxtExistingNum.Value = Texts.Get(
            "UI/Kitchen/Existing",
            BuildingMgr.Instance.WarehouseInfo?.GetPropCount(selected.CookbookDef.FoodID) ?? 0
        );
        int maxPortions = MaxPortionsOf(selected);
        if (maxPortions != m_MaxSelectNum)
        {
            if (m_MaxSelectNum < 2)
            {
                // The slider had no range, so its position doesn't tell what the player wants.
                m_SliderSelectNum.SetSilently(0);
            }
            else if (maxPortions < m_SelectNum)
            {
                m_SliderSelectNum.SetSilently(1);
            }

            m_MaxSelectNum = maxPortions;
        }

        OnSliderValueChanged();
    }

    private void RefreshKitchen()
    {
        if (Available)
        {
            RefreshCookingLevel();
            RefreshModels();
        }
    }

    private void RefreshCookingLevel()
    {
        var kitchen = m_KitchenBuildCtrl.KitchenInfo;
        m_BtnCookingLevelUp.Label.Value = Texts.Get("UI/Kitchen/Skill", kitchen.CookingSkillLevel);
        int needed = kitchen.LevelRow(kitchen.CookingSkillLevel)?.KitchenExp ?? 0;
        m_ImgCookingExpProgress.FillAmount = needed > 0 ? (float)kitchen.Exp / needed : 1;
        m_ImgCookingExpProgress.Caption = needed > 0 ? $"{kitchen.Exp}/{needed}" : $"{kitchen.Exp}";
    }

    private void RefreshElf()
    {
        m_ElfEntityAnchoring.DestroyChildren();
        if (m_KitchenBuildCtrl.WorkInBuildElfInfo is { } elf)
        {
            m_ElfEntityAnchoring.Add(
                new ElfView(elf.DRElf.KeyChain.ToString(CultureInfo.InvariantCulture), ElfBody.Gather, 300, isTurned: true).StandingAt(
                    160,
                    686
                )
            );
        }
    }

    private void OpenEntranceBtn()
    {
        m_EntranceBtnParent.DestroyChildren();
        foreach (var entrance in s_Entrances.Where(EntranceMgr.Instance.IsShown))
        {
            var row = GameEntry.ConfigTable.Tables.DTFunctionUnlock[entrance];
            var button = new RoundButton(row.IconPath, row.Name, Theme.Calm).Named($"{entrance}");
            button.Clicked += () => OnEntranceBtnClick(entrance);
            button.Picture.IsGray = !EntranceMgr.Instance.IsUnlockEntrance(entrance);
            m_EntranceBtnParent.Add(button.FromTopLeft(0, m_EntranceBtnParent.ChildCount * c_EntranceStep));
            WhileOpen.OpenUISubView(UISubViewId.CommonRedDotUI, new CommonRedDotUIParam(button, $"{entrance}") { Corner = new Vector2(4) });
        }
    }

    private void OnEntranceBtnClick(GameFunctionType function)
    {
        if (EntranceMgr.Instance.IsUnlockEntrance(function))
        {
            NotAnimClose();
        }

        EntranceMgr.Instance.OpenUIForm(function);
    }
}
