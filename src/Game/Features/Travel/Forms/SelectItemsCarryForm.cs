namespace Vantry.Game;

/// <summary>Chooses what the travellers take along: food gives energy, charms raise the attributes. The journey then begins.</summary>
public sealed class SelectItemsCarryForm : UGuiForm
{
    private const int c_Slots = 4;
    private const float c_SheetHeight = 640;

    private static readonly int[] s_FoodWays = [Way.Kitchen, Way.TeaParlour];
    private static readonly int[] s_CharmWays = [Way.CharmStall, Way.CharmsFromJourneys];

    private readonly Pocket[] m_Food = new Pocket[c_Slots];
    private readonly Pocket[] m_Charms = new Pocket[c_Slots];
    private readonly List<CommonEntityUIItemParams> m_ItemList = [];
    private readonly Text[] m_Bonus = new Text[TravelLooks.Attributes.Length];
    private readonly TravelParallaxBackground m_Country = new();
    private ScenePage m_Page = null!;
    private UINode m_TuJing = null!;
    private UINode m_Att = null!;
    private UINode m_Travellers = null!;
    private LinearBox m_parent = null!;
    private LinearBox m_Tabs = null!;
    private Text m_Tipstext = null!;
    private Text EnegryText = null!;
    private Image entity = null!;
    private CommonEntityUIItemGridAdapter m_adapter = null!;
    private TextButton BtnSelectElf = null!;
    private RoundButton m_Map = null!;
    private Scope m_Ways = new();
    private bool m_IsCharms;

    private static TravelMgr Travel => TravelMgr.Instance;
    private static Tables Tables => GameEntry.ConfigTable.Tables;
    private static bool IsSpecial => Travel.CurrentTravelEnum == TravelEnum.SpecialTravel;

    private IReadOnlyList<int> Packed => m_IsCharms ? Travel.CurrentLuckSelectId : Travel.CurrentFoodSelectId;

    protected override UINode Build()
    {
        m_Page = new ScenePage(
            Texts.Get("UI/Travel/PackBundles"),
            m_Country.Stretched(0, c_SheetHeight - 18),
            c_SheetHeight,
            SheetStyle.Wood
        )
        {
            MinHeight = 420,
            MaxZoom = 1,
            Close = Close,
        };
        m_Page.Scene.With(
            new UINode("Travellers").As(out m_Travellers).Stretched(),
            new SpriteView(Sprites.Get("Journey/bundle/kerchief"), 1.9f).CenteredAt(74, 560),
            new SpriteView(Sprites.Get("Journey/bundle/matchbox"), 1.9f).CenteredAt(684, 566)
        );
        AddPockets("FoodGroup", Texts.Get("Category/Food"), m_Food, 306);
        AddPockets("LuckGroup", Texts.Get("UI/Travel/Charms"), m_Charms, 498);
        m_Tabs = Ui.Tabs(index => OnClickTog(index == 1), Texts.Get("Category/Food"), Texts.Get("UI/Travel/Charms"));
        m_Att = Ui.Row().Named("Att").Sized(0, 40);
        ((LinearBox)m_Att).MainAlign = Align.Center;
        for (int i = 0; i < m_Bonus.Length; i++)
        {
            m_Att.Add(Ui.Picture(TravelLooks.IconOf(TravelLooks.Attributes[i]), 38));
            m_Att.Add(Ui.Text("0", Role.Heading).As(out m_Bonus[i], $"Bonus{i}").Sized(60, 38));
        }

        var inside = Ui.Column(
            m_Tabs,
            m_Att,
            new CommonEntityUIItemGridAdapter { ContentPadding = new Padding(4, 4) }
                .As(out m_adapter)
                .Flexible(),
            Ui.Column(Ui.Paragraph("", Role.Soft, 0.5f).As(out m_Tipstext), Ui.Column().As(out m_parent)).As(out m_TuJing)
        );
        inside.Gap = 10;
        m_Page.SetContent(inside);
        var map = new RoundButton("MainUI/Function/Travel", "", Theme.Calm, 78).Named("BtnMap");
        map.Clicked += OnBtnMap;
        m_Map = map;
        BtnSelectElf = Ui.Button(Texts.Get("UI/Travel/SetOut"), Theme.Go, OnBtnSelectElf).Costly().Named("BtnSelectElf");
        m_Page.SetButtons(BtnSelectElf, map, new Image().As(out entity).Sized(70));
        m_Page.Overlay.Add(Ui.Pill("Travel/boots", "0000", 54).FromTopLeft(500, 278)).Named("EnegryTrans");
        EnegryText = m_Page.Overlay.GetInChildren<Text>()!;
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        Travel.ClearBundles();
        m_Country.SetCountry(TravelLooks.CountryOf(TravelLooks.DestinationOf(Travel.CurrentSelectAddressId)));
        entity.Sprite = Sprites.Get(Ticket.Picture);
        // The map leads to ordinary places only.
        m_Map.ActiveSelf = !IsSpecial;
        ShowTravellers();
        ((Toggle)m_Tabs.Children[0]).SetSilently(true);
        OnClickTog(false);
        WhileOpen.Delay(TravelLooks.AtRest, static () => GuideManager.Instance.CheckGuide(GuideID.ModelGuide_TravelMaterialSelection));
        WhileOpen.Subscribe<GuideEventArgs>(OnGuideEvent);
        // The player can get more food while the form is open.
        Follow<GameResourceUpdateEventArgs>(() => Refresh());
        // The journey has begun, but the answer was lost.
        WhileOpen.Subscribe<TravelRestoredEventArgs>(_ =>
        {
            if (Travel.DestinationId != 0)
            {
                OpenDestinationDraw();
            }
        });
        WhileOpen.OnEnd(() => m_Ways.End());
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        foreach (var pocket in m_Food.Concat(m_Charms))
        {
            pocket.Clear();
        }

        m_adapter.SetItems([]);
        m_Travellers.DestroyChildren();
        base.OnClose(isShutdown, userData);
    }

    private static CurrencyType Ticket => IsSpecial ? CurrencyType.TravelDirectTicket : CurrencyType.TravelTicket;

    /// <summary>The food or the charms in the cupboard.</summary>
    private static IEnumerable<(DRHomeItemDef Row, int Num)> Stock(bool isCharms) =>
        (BuildingMgr.Instance.WarehouseInfo?.Props.Values.Select(static prop => (Row: prop.HomeItemDef, prop.Num)) ?? []).Where(each =>
            isCharms ? TravelRules.IsCharm(each.Row) : TravelRules.IsFood(each.Row)
        );

    private static IEnumerable<DRHomeItemDef> Rows(IEnumerable<int> ids) =>
        ids.Select(static id => Tables.DTHomeItemDef.GetOrDefault(id)).OfType<DRHomeItemDef>();

    private void AddPockets(string name, string title, Pocket[] pockets, float y)
    {
        var group = m_Page.Scene.Add(Ui.Panel(false).Named(name).FromTopLeft(105, y, 540, 170));
        group.Add(new Badge(title, Theme.Wood).AtAnchor(0, 1, 24, 18).Sized(150, 42));
        for (int i = 0; i < c_Slots; i++)
        {
            int pocket = i;
            pockets[i] = group.Add(
                new Pocket(() => Unpack(pockets == m_Charms, pocket)) { Name = $"{i}" }.FromTopLeft(26 + i * 124, 36, 116, 114)
            );
        }
    }

    // The travellers stand behind the sheet and look over its edge.
    private void ShowTravellers()
    {
        var elves = Travel.m_SelectedElfInfos;
        float step = MathF.Min(190, 540f / Math.Max(1, elves.Count));
        for (int i = 0; i < elves.Count; i++)
        {
            m_Travellers.Add(new ElfView(elves[i].Figure, ElfBody.Cute, 250).StandingAt(375 + (i - (elves.Count - 1) / 2f) * step, 366));
        }
    }

    private void OnGuideEvent(GuideEventArgs e)
    {
        if (e is { GuideMonment: GuideMonment.GuideDone, GuideID: GuideID.ModelGuide_TravelMaterialSelection })
        {
            GuideManager.Instance.CheckGuide(
                Stock(false).Any(static each => each.Row.HomeItemType == HomeItemType.Food)
                    ? GuideID.ModelGuide_TravelMaterialSelection_1
                    : GuideID.ModelGuide_TravelMaterialSelection_2
            );
        }
    }

    private void OnClickTog(bool isCharms)
    {
        bool isSame = isCharms == m_IsCharms;
        m_IsCharms = isCharms;
        Refresh(isSame);
    }

    private void Refresh(bool keepsPlace = true)
    {
        m_ItemList.Clear();
        m_ItemList.AddRange(
            Stock(m_IsCharms)
                .Select(each => new CommonEntityUIItemParams
                {
                    ConfigId = each.Row.ID,
                    EntityNum = each.Num - Packed.Count(id => id == each.Row.ID),
                    IsShowQualityBg = true,
                    IsClickable = true,
                    IsNotPlayAnim = true,
                    OnClick = _ => Pack(each.Row.ID, each.Num),
                })
        );
        m_adapter.SetItems(m_ItemList, keepsPlace);
        m_adapter.ActiveSelf = m_ItemList.Count > 0;
        m_TuJing.ActiveSelf = m_ItemList.Count == 0;
        m_Att.ActiveSelf = m_IsCharms && m_ItemList.Count > 0;
        if (m_TuJing.ActiveSelf)
        {
            ShowWays();
        }

        var limits = Travel.DRTravelLevel;
        ShowPockets(m_Food, Travel.CurrentFoodSelectId, limits?.FoodGrid ?? 0);
        ShowPockets(m_Charms, Travel.CurrentLuckSelectId, limits?.LuckyCharmGrid ?? 0);
        var charms = Rows(Travel.CurrentLuckSelectId).ToList();
        for (int i = 0; i < m_Bonus.Length; i++)
        {
            var type = TravelLooks.Attributes[i];
            var gains = charms.SelectMany(static charm => charm.AddProperty).Where(gain => gain.TravelAttributeType == type);
            m_Bonus[i].Value = $"{gains.Sum(static gain => gain.Chance)}";
        }

        EnegryText.Value = TravelRules
            .Energy(Travel.EnSum, Rows(Travel.CurrentFoodSelectId).Concat(charms))
            .ToString(CultureInfo.InvariantCulture);
    }

    private void ShowWays()
    {
        m_Tipstext.Value = Texts.Get(m_IsCharms ? "UI/Travel/NoCharms" : "UI/Travel/NoFood");
        m_Ways.End();
        m_Ways = new Scope();
        m_parent.DestroyChildren();
        foreach (int id in m_IsCharms ? s_CharmWays : s_FoodWays)
        {
            if (Tables.DTChannelList.GetOrDefault(id) is { } channel)
            {
                m_Ways.OpenUISubView(
                    UISubViewId.CommonChannelItem,
                    new CommonChannelItemParam(m_parent.Add(Ui.Column().Sized(0, 66)), 0, 0, channel)
                );
            }
        }
    }

    private static void ShowPockets(Pocket[] pockets, IReadOnlyList<int> packed, int room)
    {
        for (int i = 0; i < c_Slots; i++)
        {
            pockets[i].Show(i < packed.Count ? packed[i] : 0, i >= room);
        }
    }

    private void Pack(int configId, int stock)
    {
        int room = (m_IsCharms ? Travel.DRTravelLevel?.LuckyCharmGrid : Travel.DRTravelLevel?.FoodGrid) ?? 0;
        if (Packed.Count < room && Packed.Count(id => id == configId) < stock)
        {
            Travel.Pack(configId, m_IsCharms);
            Refresh();
        }
    }

    private void Unpack(bool isCharms, int pocket)
    {
        var packed = isCharms ? Travel.CurrentLuckSelectId : Travel.CurrentFoodSelectId;
        int room = (isCharms ? Travel.DRTravelLevel?.LuckyCharmGrid : Travel.DRTravelLevel?.FoodGrid) ?? 0;
        if (pocket >= room)
        {
            TipsForm.ShowMessage(Texts.Get("UI/Travel/ChooseItem/GridTips"));
            return;
        }

        if (pocket < packed.Count)
        {
            Travel.Unpack(pocket, isCharms);
        }

        ((Toggle)m_Tabs.Children[isCharms ? 1 : 0]).SetSilently(true);
        OnClickTog(isCharms);
    }

    private void OnBtnMap()
    {
        GameEntry.UI.CloseUIForm(this);
        GameEntry.UI.OpenUIForm(UIFormId.TravelMapForm);
    }

    private void OnBtnSelectElf()
    {
        if (UserDataManager.Instance.GetCurrencyOrProps((int)Ticket) < 1)
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(IsSpecial ? Prompt.NoDirectTicket : Prompt.NoTicket);
            return;
        }

        Travel.C_USER_TRAVEL_START(
            Travel.m_SelectedElfInfos.Select(static elf => elf.ElfServerId),
            IsSpecial ? 2 : 1,
            Travel.CurrentFoodSelectId,
            Travel.CurrentLuckSelectId,
            Travel.CurrentSelectAddressId,
            OpenDestinationDraw
        );
    }

    private void OpenDestinationDraw()
    {
        GameEntry.UI.CloseUIForm(this);
        GameEntry.UI.OpenUIForm(
            UIFormId.TravelDestinationExtractionForm,
            new TravelDestinationExtractionFormParam([.. Travel.m_SelectedElfInfos])
        );
    }

    /// <summary>A slot for one thing in the bundle.</summary>
    private sealed class Pocket : Button
    {
        private readonly UIEntityAnchoring m_Entity = new() { Name = "Entity" };
        private readonly UINode jia;
        private readonly UINode suo;
        private int m_Shown;

        public Pocket(Action clicked)
        {
            Clicked += clicked;
            Add(new Surface("Card", Surfaces.Card).Stretched());
            jia = Add(new Surface("Plus", Surfaces.Plus, 4).Sized(44).AtAnchor(0.5f, 0.5f));
            suo = Add(Ui.Padlock(44).AtAnchor(0.5f, 0.5f));
            Add(m_Entity.Stretched(14, 14, 14, 14));
        }

        public void Show(int configId, bool isLocked)
        {
            jia.ActiveSelf = configId == 0 && !isLocked;
            suo.ActiveSelf = isLocked;
            if (configId != m_Shown)
            {
                Clear();
                m_Shown = configId;
                if (configId != 0)
                {
                    m_Entity.Show(configId);
                }
            }
        }

        public void Clear()
        {
            m_Shown = 0;
            m_Entity.Clear();
        }
    }
}
