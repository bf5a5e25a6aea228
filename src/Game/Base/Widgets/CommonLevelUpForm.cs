namespace Vantry.Game;

/// <summary>A form that raises the level of something. It shows what the next level brings and costs, and has arrows to look at other levels.</summary>
public abstract class CommonLevelUpForm : UGuiForm
{
    private const float c_Height = 690;

    private readonly List<CommonConditionItem> m_ConditionItems = [];
    private readonly List<ItemNumGroup> m_NeedMaterials = [];
    private Dictionary<int, int> m_Elsewhere = [];
    private LinearBox m_ResultContainer = null!;
    private LinearBox m_ConditionContainer = null!;
    private LinearBox m_MaterialContainer = null!;
    private Button m_BtnLeftArrow = null!;
    private Button m_BtnRightArrow = null!;
    private TextButton m_CanLevelUpState = null!;
    private Text m_LevelMaxState = null!;
    private ItemNumGroup? m_NeedCurrency;

    protected ScenePage Page { get; private set; } = null!;

    /// <summary>The present level, and the highest one.</summary>
    protected int m_CurrLevel { get; set; }
    protected int m_MaxLevel { get; set; }

    /// <summary>The level from which the shown step starts.</summary>
    protected int m_CurrSelectLevel { get; private set; }

    /// <summary>Whether the button is also visible for steps after the next one, where it is disabled.</summary>
    protected virtual bool ShowsLaterSteps => false;

    /// <summary>The background of the form. By default it is empty, so that the map is visible.</summary>
    protected virtual UINode BuildScenery() => new UINode("Map").Stretched();

    protected override UINode Build()
    {
        Page = new ScenePage(" ", BuildScenery(), c_Height, SheetStyle.Awning, Theme.Buy) { Close = Close };
        m_BtnLeftArrow = Page.Overlay.Add(PageArrow.Create(-1, OnBtnArrow, 72).Named("BtnLeftArrow").AtAnchor(0, 0, 21, c_Height + 110));
        m_BtnRightArrow = Page.Overlay.Add(PageArrow.Create(1, OnBtnArrow, 72).Named("BtnRightArrow").AtAnchor(1, 0, -21, c_Height + 110));
        var content = Ui.Column(
            Ui.Text(Texts.Get("UI/LevelExplain/Gains"), Role.Heading, 0.5f),
            Ui.Row().As(out m_ResultContainer).Sized(0, 132),
            Ui.Text(Texts.Get("UI/LevelExplain/Needs"), Role.Heading, 0.5f),
            Ui.Column().As(out m_ConditionContainer),
            Ui.Row().As(out m_MaterialContainer)
        );
        content.Gap = 12;
        m_ConditionContainer.Gap = 4;
        m_MaterialContainer.Gap = 34;
        m_MaterialContainer.MainAlign = Align.Center;
        Page.SetContent(content);
        m_CanLevelUpState = Page.SetButtons(Ui.Button("", Theme.Buy, OnBtnLevelUp).Named("BtnLevelUp"));
        m_LevelMaxState = Page.Sheet.Add(Ui.Text(Texts.Get("Common/LevelMax"), Role.Heading, 0.5f).Sized(400, 60).AtAnchor(0.5f, 0, 0, 44));
        return Page;
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        CloseItem();
        base.OnClose(isShutdown, userData);
    }

    /// <summary>Shows the next step, or the last one if the highest level is reached.</summary>
    protected void RefreshToCurrLevel() => RefreshLevel(m_CurrLevel >= m_MaxLevel ? m_CurrLevel - 1 : m_CurrLevel);

    /// <summary>Shows the step from a level to the next one. Derived forms add its gains and its price.</summary>
    protected virtual void RefreshLevel(int level)
    {
        m_CurrSelectLevel = level;
        m_BtnLeftArrow.ActiveSelf = level > 1;
        m_BtnRightArrow.ActiveSelf = level + 1 < m_MaxLevel;
        CloseItem();
    }

    protected virtual void OnBtnLevelUp() { }

    /// <summary>How much the player has of a material.</summary>
    protected virtual int CountOf(int configId) => m_Elsewhere.GetValueOrDefault(configId, GameResourceMgr.GetResourceNum(configId));

    /// <param name="elsewhere">The numbers of materials on the other map, by their ids.</param>
    protected void RecountMaterials(Dictionary<int, int> elsewhere)
    {
        m_Elsewhere = elsewhere;
        if (Available)
        {
            RefreshMaterials();
        }
    }

    /// <summary>Returns whether the player can raise the level. If not, a message says what is missing.</summary>
    protected bool CheckLevelUpAndShowTip()
    {
        if (m_ConditionItems.Exists(static item => !item.IsMeetCondition))
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.Unmet);
            return false;
        }

        if (m_NeedMaterials.Find(IsMissing) is { } missing)
        {
            // Some of it may lie on the other map, so only the rest is offered.
            TipsForm.ShowMessage(Texts.Get("Common/ItemInsufficient", GameResourceMgr.GetResourceName(missing.ID)));
            GameEntry.UI.OpenItemAccessForm(missing.ID, isShowExchange: true, missing.Num - CountOf(missing.ID));
            return false;
        }

        return GameResourceMgr.SatisfyResourceNum(m_NeedCurrency, isShowTip: true, isShowItemAccess: true, isShowExchange: true);
    }

    protected void ShowLevelUpObtainedAttr(IEnumerable<AttrNumGroup> attrs)
    {
        foreach (var attr in attrs)
        {
            OpenResult(attr.Attr_Ref!.Icon, attr.Attr_Ref.GetDesc((float)attr.Num));
        }
    }

    protected void ShowLevelUpUnlockItem(IEnumerable<int> configIds)
    {
        foreach (int id in configIds)
        {
            m_ResultContainer.Add(LevelGain.CreateThing(id));
        }
    }

    protected void ShowLevelUpUnlockFunction(DRFunctionUnlock row) => m_ResultContainer.Add(LevelGain.CreateFunction(row));

    protected void ShowLevelUpUnlockOrderBlock(DROrderBlock row) => OpenResult(row.Icon, Texts.Get(row.KeyDesc));

    /// <summary>Adds something that the next level brings.</summary>
    protected void OpenResult(string picture, string text) => m_ResultContainer.Add(LevelGain.Create(picture, text));

    /// <summary>Adds a value that changes with the next level.</summary>
    protected void OpenResult(string picture, string text, string before, string now) =>
        m_ResultContainer.Add(LevelGain.Create(picture, text, before, now));

    /// <summary>Adds a condition that isn't in the tables.</summary>
    protected void ShowLevelUpCondition(CommonConditionItem condition) => m_ConditionItems.Add(m_ConditionContainer.Add(condition));

    protected void ShowLevelUpConditionMaterialsAndCurrency(
        IEnumerable<ConditionParam> conditions,
        IEnumerable<ItemNumGroup> materials,
        ItemNumGroup? currency
    )
    {
        m_NeedCurrency = currency;
        m_NeedMaterials.AddRange(materials);
        foreach (var material in m_NeedMaterials)
        {
            m_MaterialContainer.Add(NeedOf(material));
        }

        foreach (var condition in conditions)
        {
            ShowLevelUpCondition(new CommonConditionItem(condition));
        }

        RefreshBtnLevelUpStatus();
    }

    /// <summary>Shows the materials again, because the player's amounts have changed.</summary>
    protected void RefreshMaterials()
    {
        m_MaterialContainer.DestroyChildren();
        m_NeedMaterials.ForEach(material => m_MaterialContainer.Add(NeedOf(material)));
        RefreshBtnLevelUpStatus();
    }

    private bool IsMissing(ItemNumGroup material) => CountOf(material.ID) < material.Num;

    private void OnBtnArrow(int direction) => RefreshLevel(m_CurrSelectLevel + Math.Sign(direction));

    // A tap opens the form that says where to get the material.
    private RequiredItem NeedOf(ItemNumGroup material)
    {
        int have = CountOf(material.ID);
        return Needs.Create(
            material.ID,
            have,
            material.Num,
            116,
            () =>
                GameEntry.UI.OpenItemAccessForm(
                    material.ID,
                    have < material.Num && m_CurrSelectLevel == m_CurrLevel,
                    Math.Max(0, material.Num - have)
                )
        );
    }

    private void RefreshBtnLevelUpStatus()
    {
        m_LevelMaxState.ActiveSelf = m_CurrLevel >= m_MaxLevel;
        bool isNext = m_CurrSelectLevel == m_CurrLevel;
        m_CanLevelUpState.ActiveSelf = (isNext || ShowsLaterSteps && m_CurrSelectLevel > m_CurrLevel) && !m_LevelMaxState.ActiveSelf;
        m_CanLevelUpState.IsEnabled = isNext;
        m_CanLevelUpState.Color =
            isNext && m_ConditionItems.TrueForAll(static item => item.IsMeetCondition) && !m_NeedMaterials.Exists(IsMissing)
                ? Theme.Buy
                : Theme.Off;
        m_CanLevelUpState.ShowPrice(Texts.Get("Common/LevelUp"), m_NeedCurrency);
    }

    private void CloseItem()
    {
        m_ResultContainer.DestroyChildren();
        m_ConditionContainer.DestroyChildren();
        m_MaterialContainer.DestroyChildren();
        m_ConditionItems.Clear();
        m_NeedMaterials.Clear();
        m_NeedCurrency = null;
    }
}

/// <summary>A card with something that a new level brings.</summary>
public static class LevelGain
{
    private const float c_FontSize = 20;

    // The words have room for two lines, so that they are equally large on all cards.
    public static Surface Create(string picture, string text) =>
        Ui.Card(true)
            .Sized(0, 132)
            .Flexible()
            .With(
                Ui.Picture(picture, 64).AtAnchor(0.5f, 1, 0, -8),
                new Text(text) { Style = Ui.StyleOf(Role.Note) with { Size = c_FontSize, Align = 0.5f, Wraps = true } }.Stretched(
                    6,
                    4,
                    6,
                    74
                )
            );

    /// <summary>Something that can be had from now on. A tap opens its card.</summary>
    public static Surface CreateThing(int id) =>
        Create(UIExtension.GetUIEntityAssetName(id), Texts.Get("Common/Unlock1", GameResourceMgr.GetResourceName(id)))
            .With(new Button("BtnThing").OnClicked(() => GameEntry.UI.OpenItemAccessForm(id)).Stretched());

    /// <summary>A function that opens. A tap tells what it will be.</summary>
    public static Surface CreateFunction(DRFunctionUnlock row) =>
        Create(row.Icon, Texts.Get("Common/Unlock1", row.Name)).Explained(FunctionUnlockMgr.PurposeOf(row.ID));

    public static Surface Create(string picture, string text, string before, string now) =>
        Ui.Card(true)
            .Sized(0, 132)
            .Flexible()
            .With(
                Ui.Picture(picture, 56).AtAnchor(0.5f, 1, 0, -6),
                Ui.Text(text, Role.Note, 0.5f).Stretched(8, 42, 8, 62),
                Ui.ValueChange(before, now, Theme.NoteSize).AtAnchor(0.5f, 0, 0, 8)
            );
}
