namespace Vantry.Game;

/// <summary>A map of an area with its destinations. The chosen one is kept for the journey.</summary>
public sealed class TravelAddressForm : UGuiForm
{
    private const float c_SheetHeight = 480;
    private const float c_MapWidth = 690;
    private const float c_MapHeight = 776;
    private const float c_MapMiddleY = 5;
    private const float c_MapScaleY = 0.79f;
    private const int c_MinElves = 2;
    private const int c_ShownElfIndex = 4;

    private readonly List<int> m_RewardIds = [];
    private readonly UIEntityAnchoring anchor_MiJing = new() { Name = "anchor_MiJing" };
    private readonly RoundButton m_BtnMap = new("MainUI/Function/Travel", "", Theme.Calm, 78) { Name = "BtnMap" };
    private ScenePage m_Page = null!;
    private Surface m_Paper = null!;
    private TravelMapWindow m_Window = null!;
    private UINode m_Map = null!;
    private UINode m_AreaRedDotParent = null!;
    private Badge m_PostCardName = null!;
    private LinearBox m_Group = null!;
    private Image m_Anchoring = null!;
    private Text m_AddressName = null!;
    private Text desc = null!;
    private Text m_Progress = null!;
    private PaoMaDengText m_Wanted = null!;
    private Bar ProgressText = null!;
    private DRTravelArea? currentArea;

    private static TravelMgr Travel => TravelMgr.Instance;
    private static Tables Tables => GameEntry.ConfigTable.Tables;
    private static bool IsSpecial => Travel.CurrentTravelEnum == TravelEnum.SpecialTravel;

    protected override UINode Build()
    {
        m_Page = new ScenePage("...", Scenery.Study, c_SheetHeight, SheetStyle.Awning, Theme.Calm) { Close = Close };
        m_Window = m_Page
            .Scene.Add(Ui.Panel(false).FromTopLeft(18, 74, 714, 800))
            .Add(new TravelMapWindow(c_MapWidth, c_MapHeight).Stretched(12, 12, 12, 12));
        m_Window.MoveContainer.Add(new Surface("TravelMap", TravelSurfaces.Map, 20).As(out m_Paper).Stretched());
        m_Map = m_Window.MoveContainer.Add(Ui.Box().Named("Map").Stretched());
        m_Page
            .Scene.Add(new Surface("Pill", PageSurfaces.Pill).FromTopLeft(34, 92, 330, 44))
            .Add(Ui.Text("", Role.Note, 0.5f).As(out m_Progress).Stretched(10, 0, 10));
        var info = Ui.Row(
                new Image()
                    .As(out m_Anchoring)
                    .Sized(240, 160)
                    .With(new Badge("", Theme.Title).As(out m_PostCardName).Sized(220, 34).AtAnchor(0.5f, 0, 0, -4)),
                Ui.Column(
                        Ui.Text("", Role.Heading).As(out m_AddressName),
                        Ui.Paragraph("", Role.Note).As(out desc).Sized(0, 62),
                        new Bar(Theme.Buy).As(out ProgressText).Sized(0, 30)
                    )
                    .Flexible()
            )
            .Sized(0, 164);
        info.Gap = 20;
        var finds = Ui.Row(Ui.Text(Texts.Get("UI/Travel/MayBring"), Role.Soft).Sized(126, 30), Ui.Row().As(out m_Group).Flexible())
            .Sized(0, 88);
        m_Group.Gap = 10;
        var inside = Ui.Column(info, finds).Named("YunYouData");
        inside.Gap = 12;
        m_Page.SetContent(inside);
        var area = new RoundButton("HUD/letter", "", Theme.Buy, 78).Named("BtnArea");
        area.Clicked += OnOpenArea;
        m_AreaRedDotParent = area.Add(Ui.Box(26, 26).AtAnchor(1, 1));
        m_BtnMap.Clicked += OnBtnMap;
        m_Page.SetButtons(
            Ui.Button(Texts.Get("UI/Travel/WhoComes"), Theme.Go, OnBtnSelectItems).Named("BtnSelectItems"),
            m_BtnMap.WithRedDot(0, 0, TravelMgr.RedDot, TravelMgr.AreaRedDot.Name),
            area
        );
        m_Wanted = m_Page
            .Scene.Add(new Surface("Pill", PageSurfaces.Pill).FromTopLeft(376, 92, 340, 44))
            .Add(new PaoMaDengText("", Role.Note).Stretched(16, 0, 16));
        m_Window.MoveContainer.Add(anchor_MiJing.Sized(150));
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        Travel.GetSpecialDesList();
        if (Tables.DTTravelArea.GetOrDefault(Travel.CurrentTravelArea) is { } area)
        {
            currentArea = area;
            m_Progress.Value = $"{area.Name} · {Texts.Get("UI/Travel/Explored")}{Travel.GetAreaProgress(area.ID) * 100:0.00}%";
        }

        m_Page.Sign.SetTitle(Texts.Get(IsSpecial ? "UI/Travel/ChooseRoom" : "UI/Travel/ChoosePlace"));
        m_Progress.Parent!.ActiveSelf = !IsSpecial;
        if (Travel.listDes.Count == 0)
        {
            Travel.UpdatePostCardToSelectDes();
        }

        var places = IsSpecial ? Travel.dRTravelSpecialDestinations : Travel.listDes;
        m_Paper.Color = TravelLooks.ColorOf(TravelLooks.CountryOf(places.FirstOrDefault()));
        WhileOpen.Subscribe<TravelSelectedEventArgs>(e => Choose(e.AddressId));
        WhileOpen.OnEnd(anchor_MiJing.Clear);
        if (!IsSpecial)
        {
            WhileOpen.OpenUISubView(
                UISubViewId.CommonRedDotUI,
                new CommonRedDotUIParam(m_AreaRedDotParent, $"{Travel.CurrentTravelArea}") { StartNode = TravelMgr.AreaRedDot }
            );
        }

        // Special places aren't on the map.
        m_BtnMap.ActiveSelf = !IsSpecial;
        Choose(Travel.CurrentSelectAddressId);
        m_Window.CenterOn(
            places.Find(static place => place.ID == Travel.CurrentSelectAddressId) is { } chosen
                ? PointOf(chosen)
                : m_Window.MoveContainer.Size / 2
        );
        WhileOpen.Delay(TravelLooks.AtRest, static () => GuideManager.Instance.CheckGuide(GuideID.ModelGuide_TravelEnterTheMap));
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        ClearRewards();
        m_Map.DestroyChildren();
        base.OnClose(isShutdown, userData);
    }

    private static Vector2 PointOf(DRTravelDestination place) =>
        new(c_MapWidth / 2 + place.MapPos.X, c_MapHeight / 2 - (place.MapPos.Y - c_MapMiddleY) * c_MapScaleY);

    private void Choose(int id)
    {
        var places = IsSpecial ? Travel.dRTravelSpecialDestinations : Travel.listDes;
        m_Map.DestroyChildren();
        if (!IsSpecial && places.Count > 1)
        {
            m_Map.Add(new ProgressPath([.. places.Select(PointOf)]) { IsDotted = true }.Stretched());
        }

        foreach (var place in places)
        {
            m_Map.Add(
                new TravelAddressDes(place, place.ID == id, Travel.CurrentPostCardNum, IsSpecial).CenteredAt(
                    PointOf(place).X,
                    PointOf(place).Y
                )
            );
        }

        if (places.Find(place => place.ID == id) is { } chosen)
        {
            OnInitAddressData(chosen);
        }
    }

    private void OnInitAddressData(DRTravelDestination place)
    {
        m_AddressName.Value = place.Name;
        desc.Value = place.Desc;
        int group = Tables.DTPostcardProbability.GetOrDefault(place.PostCardReward)?.PostCardGroup ?? 0;
        var set = Tables.DTPostcardGroup.GetOrDefault(group);
        m_PostCardName.Label.Value = set == null ? "" : Texts.Get(set.Name);
        m_PostCardName.ActiveSelf = set != null;
        m_Anchoring.Sprite = set == null ? null : Sprites.Get("Travel/PostCard/" + set.PostCardGroupIcon);
        var cards = Travel.PostcardBookItemDataDic.Values.Where(card => card.Postcard.PostCardGroup == group).ToList();
        int owned = cards.Count(static card => card.IsUnlock);
        ProgressText.FillAmount = cards.Count > 0 ? (float)owned / cards.Count : 0;
        ProgressText.Caption = Texts.Get("UI/Travel/PostcardsOf", owned, cards.Count);
        ClearRewards();
        foreach (string reward in place.RewardList.Split('|', StringSplitOptions.RemoveEmptyEntries))
        {
            if (int.TryParse(reward, CultureInfo.InvariantCulture, out int configId))
            {
                m_RewardIds.Add(
                    GameEntry.UISubView.OpenUISubView(
                        UISubViewId.CommonEntityUIItem,
                        new CommonEntityUIItemParams
                        {
                            ConfigId = configId,
                            Parent = m_Group,
                            ItemTransfDeltaSize = new Vector2(86, 84),
                            IsShowQualityBg = true,
                            IsNotPlayAnim = true,
                            IsClickable = true,
                        }
                    )
                );
            }
        }

        ShowWanted(place);
    }

    // If a special place accepts only one kind of elf, this text says which.
    private void ShowWanted(DRTravelDestination place)
    {
        string wanted = ConditionDescriptionHelper.GetRequirementsDescription(place.GoCondition);
        m_Wanted.Value = wanted;
        m_Wanted.Parent!.ActiveSelf = wanted != "";
        anchor_MiJing.Clear();
        int chain = IsSpecial ? place.GoCondition.FirstOrDefault()?.ID ?? 0 : 0;
        if (chain != 0 && ConfigDataManager.Instance.ChainElfDefDicts.GetValueOrDefault(chain) is { Count: > 0 } elves)
        {
            anchor_MiJing.StandingAt(PointOf(place).X + 100, PointOf(place).Y + 110);
            anchor_MiJing.Show(elves[Math.Min(c_ShownElfIndex, elves.Count - 1)].ID);
        }
    }

    private void ClearRewards()
    {
        m_RewardIds.ForEach(static id => GameEntry.UISubView.TryCloseUISubView(id));
        m_RewardIds.Clear();
    }

    // During the guide of the first journey, the server refreshes tired elves if fewer than needed can travel.
    private void OnBtnSelectItems()
    {
        if (GuideManager.Instance.JustCheckGuide(GuideID.ModelGuide_TravelChoiceElf, GuideID.ModelGuide_TravelEnterTheMap) != GuideID.None)
        {
            // Elves that work elsewhere or never travel can't come, even if they are awake.
            ElfInfo[] able =
            [
                .. ElfMgr.Instance.AllElfDic.Values.Where(static elf =>
                    TravelRules.CanSetOut(elf.DRElf, 1, TravelElfSelectionForm.IsBusy(elf))
                ),
            ];
            List<string> tired =
            [
                .. able.Where(static elf => elf.ElfWorkCapacityLeft <= 0)
                    .OrderByDescending(static elf => elf.DRElf.Level)
                    .ThenByDescending(static elf => elf.DRElf.Quality)
                    .Select(static elf => elf.ElfServerId),
            ];
            int missing = c_MinElves - (able.Length - tired.Count);
            if (missing > 0 && tired.Count > 0)
            {
                ElfMgr.Instance.USER_TRAVEL_GUIDE_ELF_CAPACITY([.. tired.Take(missing)], OpenElfSelection);
                return;
            }
        }

        OpenElfSelection();
    }

    private void OpenElfSelection()
    {
        GameEntry.UI.CloseUIForm(this);
        GameEntry.UI.OpenUIForm(UIFormId.TravelElfSelectionForm);
    }

    private void OnBtnMap()
    {
        GameEntry.UI.CloseUIForm(this);
        GameEntry.UI.OpenUIForm(UIFormId.TravelMapForm);
    }

    private void OnOpenArea()
    {
        if (currentArea != null)
        {
            GameEntry.UI.OpenUIForm(UIFormId.TravelPostCardAddressForm, currentArea);
        }
    }
}

/// <summary>A destination on the map. If it is closed, it shows its condition.</summary>
public sealed class TravelAddressDes : UINode
{
    /// <param name="isSecret">Whether name and picture are hidden while the destination is closed.</param>
    public TravelAddressDes(DRTravelDestination place, bool isChosen, int postcards, bool isSecret)
        : base($"{place.ID}", 170, 170)
    {
        bool isOpen = TravelRules.IsOpen(place, postcards);
        if (isChosen && isOpen)
        {
            Add(new Rays(Theme.Lamp.Lighten(0.5f), 380).Named("Select").AtAnchor(0.5f, 0.5f));
        }

        var picture = Add(new Button("BtnBG").Sized(isChosen && isOpen ? 178 : 132).AtAnchor(0.5f, 0.5f));
        var icon = picture.Add(
            new Image(Sprites.Get("Travel/Destination/Icon/" + place.IconPath)) { Name = "Icon", IsGray = !isOpen }.Stretched()
        );
        picture.Add(Ui.Text(isSecret && !isOpen ? "???" : place.Name, Role.Label, 0.5f).Sized(230, 32).AtAnchor(0.5f, 0, 0, -30));
        if (isOpen)
        {
            picture.Clicked += () => TravelMgr.Instance.SelectDestination(place.ID);
            return;
        }

        if (isSecret)
        {
            icon.IsSilhouette = true;
            icon.Color = Ui.UnknownColor;
        }
        else
        {
            picture.Add(
                Ui.Pill("Common/qrhd_ts_lock", $"{postcards}/{place.PostCardCondition[0].C}", 42).Named("UnLockViews").AtAnchor(0.5f, 0.5f)
            );
        }

        picture.Clicked += () => TipsForm.ShowMessage(Texts.Get("UI/Travel/NeedsPostcards", place.PostCardCondition[0].C));
    }
}
