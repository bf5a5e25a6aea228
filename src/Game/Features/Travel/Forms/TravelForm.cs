namespace Vantry.Game;

/// <summary>The harbour, where journeys begin. The player can raise the travel level here, or return to the current journey.</summary>
public sealed class TravelForm : UGuiForm
{
    private const int c_AdvertReward = 29000002;
    private const float c_SheetHeight = 310;

    private readonly TurtleView m_Turtle = new();
    private Backdrop m_House = null!;
    private ScenePage m_Page = null!;
    private Text m_TxtTravelRestrictionDesc = null!;
    private Text m_TxtTickets = null!;
    private Image m_Ticket = null!;
    private Toggle OrdinaryTog = null!;
    private Toggle SpecialTog = null!;
    private TextButton m_OrdinaryBtnSelectElf = null!;
    private TextButton m_BtnBackTravel = null!;
    private UINode m_TravelingTip = null!;
    private UINode m_LevelUpRedTip = null!;
    private UINode m_PostcardRedDotParent = null!;
    private UINode m_AreaRedDotParent = null!;
    private UINode m_BtnAds = null!;
    private UINode m_Hero = null!;

    private static TravelMgr Travel => TravelMgr.Instance;

    protected override UINode Build()
    {
        m_Page = new ScenePage(
            Texts.Get("Function/Travel"),
            Ui.Stack(Backdrops.Picture("PackageBigImg1/harbour"), Backdrops.Country("house", 2.1f, -60).As(out m_House)).Stretched(),
            c_SheetHeight,
            SheetStyle.Wood
        )
        {
            Close = Close,
        };
        m_Hero = m_Page.Scene.Add(Ui.Box(Screen.DesignSize.X, Screen.DesignSize.Y).FromTopLeft(0, 0));
        // The first traveller already sits on the turtle's back.
        m_Hero.Add(new ElfView(Species.Petalpip, ElfBody.Idle, 300).StandingAt(300, 752));
        m_Hero.Add(m_Turtle.StandingAt(290, 941));
        m_Hero.Add(new SpriteView(Sprites.Get("Journey/bundle/kerchief"), 1.2f).CenteredAt(205, 742));
        m_Hero.Add(Ui.SpeechBubble(Texts.Get("UI/Travel/Packed"), 350, 92).CenteredAt(300, 396));
        m_Page.Scene.Add(new SpriteView(Sprites.Get("Journey/sign/2"), 1.5f).CenteredAt(560, 929));
        m_Page.Scene.Add(new Image(Sprites.Get("Travel/PostCard/821303")).Sized(168, 112).CenteredAt(563, 719));
        m_TravelingTip = m_Page.Scene.Add(Ui.SpeechBubble(Texts.Get("UI/Travel/Away"), 350, 92).CenteredAt(255, 560));
        var tabs = Ui.Tabs(OnValueChageTog, Texts.Get("UI/Travel/Anywhere"), Texts.Get("UI/Travel/SecretPlaces"));
        OrdinaryTog = (Toggle)tabs.Children[0];
        SpecialTog = (Toggle)tabs.Children[1];
        OrdinaryTog.Name = nameof(OrdinaryTog);
        SpecialTog.Name = nameof(SpecialTog);
        var inside = Ui.Column(
            tabs,
            Ui.Row(
                    Ui.Text("", Role.Soft).As(out m_TxtTravelRestrictionDesc),
                    Ui.Spacer(),
                    new Image().As(out m_Ticket).Sized(44),
                    Ui.Text("0", Role.Heading).As(out m_TxtTickets).Sized(70, 40)
                )
                .Sized(0, 46)
        );
        inside.Gap = 20;
        m_Page.SetContent(inside);
        var main = m_Page.SetButtons(Ui.Stack());
        main.Add(
            Ui.Button(Texts.Get("UI/Travel/WhereTo"), Theme.Go, static () => GameEntry.UI.OpenUIForm(UIFormId.TravelAddressForm))
                .As(out m_OrdinaryBtnSelectElf)
                .Stretched()
        );
        main.Add(Ui.Button(Texts.Get("UI/Travel/Visit"), Theme.Calm, OnBtnBackTravel).As(out m_BtnBackTravel).Stretched());
        m_AreaRedDotParent = m_OrdinaryBtnSelectElf.Add(Ui.Box(26, 26).AtAnchor(1, 1, 4, 4));
        var cards = m_Page
            .Overlay.Add(new RoundButton("HUD/letter", Texts.Get("UI/Travel/Postcards"), Theme.Buy, 92).AtAnchor(0, 0, 34, 370))
            .Named("BtnPostcard");
        cards.Clicked += static () =>
            Travel.USER_TRAVEL_CARD_INFO(static () => GameEntry.UI.OpenUIForm(UIFormId.PostCardBookForm, nameof(Travel)));
        m_PostcardRedDotParent = cards.Add(Ui.Box(26, 26).AtAnchor(1, 1));
        AddRound(
            "BtnOpenTravelLog",
            "UserInfo/help",
            "UI/Travel/Diary",
            Theme.Calm,
            1,
            370,
            static () => GameEntry.UI.OpenUIForm(UIFormId.TravelLogForm)
        );
        m_BtnAds = AddRound("BtnAds", CurrencyType.TravelTicket.Picture, "UI/Travel/Advert", Theme.Go, 1, 510, OnClickAds);
        m_BtnAds.Add(Ui.Picture(AdMgr.Sign, 40).AtAnchor(1, 1, 6, 6));
        m_Page
            .Add(
                new RoundButton("HUD/packUp", Texts.Get("UI/Travel/LevelUp"), Theme.Buy, 76)
                    .AtAnchor(0, 1, 34, -70)
                    .Named("BtnLevelUp")
                    .With(new RedDot().As(out m_LevelUpRedTip).AtAnchor(1, 1))
            )
            .Clicked += static () => GameEntry.UI.OpenUIForm(UIFormId.TravelLevelUpForm);
        m_Page.Add(HelpButton.To(nameof(Travel)).AtAnchor(0, 1, 132, -78));
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_BtnAds.ActiveSelf = GameEntry.AdMgr.CanPlayVideoByType(AdvertPurpose.Journeys);
        Travel.CountMaterials();
        RefreshLevel();
        Follow<GainsAppliedEventArgs>(Travel.CountMaterials);
        WhileOpen.Subscribe<TravelLevelUpdateEventArgs>(_ =>
        {
            RefreshLevel();
            Travel.CountMaterials();
            // The new level may have opened another region.
            OnValueChageTog((int)Travel.CurrentTravelEnum);
        });
        WhileOpen.Subscribe<TravelRestoredEventArgs>(_ => RefreshTravelingTip());
        Follow<GameResourceUpdateEventArgs>(() =>
        {
            RefreshLevel();
            RefreshTickets();
        });
        WhileOpen.OpenUISubView(
            UISubViewId.CommonRedDotUI,
            new CommonRedDotUIParam(m_PostcardRedDotParent, TravelMgr.PostcardRedDot.Name) { StartNode = TravelMgr.RedDot }
        );
        WhileOpen.OpenUISubView(
            UISubViewId.CommonRedDotUI,
            new CommonRedDotUIParam(m_AreaRedDotParent, TravelMgr.AreaRedDot.Name) { StartNode = TravelMgr.RedDot }
        );
        OrdinaryTog.SetSilently(true);
        OnValueChageTog((int)TravelEnum.OrdinaryTravel);
        // Steam would hide what is said.
        Effects.PlayInForm("Travel/UITravelBackground", m_Page.Scene)?.SiblingIndex = 0;
        WhileOpen.EachFrame(m_Turtle.Advance);
        TravelMgr.HideDailyRedDot();
    }

    protected override void OnReveal()
    {
        base.OnReveal();
        RefreshTravelingTip();
    }

    private RoundButton AddRound(string name, string picture, string term, SKColor color, float side, float y, Action clicked)
    {
        var button = m_Page
            .Overlay.Add(new RoundButton(picture, Texts.Get(term), color, 92).AtAnchor(side, 0, side == 0 ? 34 : -34, y))
            .Named(name);
        button.Clicked += clicked;
        return button;
    }

    private void OnValueChageTog(int kind)
    {
        Travel.SelectKind((TravelEnum)kind);
        m_House.ActiveSelf = Travel.CurrentTravelEnum == TravelEnum.SpecialTravel;
        RefreshTickets();
        RefreshTravelingTip();
    }

    private void RefreshLevel()
    {
        m_Page.Sign.SetTitle(Texts.Get("Function/Travel"), Travel.Level);
        m_LevelUpRedTip.ActiveSelf = Travel.CanLevelUp();
        m_TxtTravelRestrictionDesc.Value =
            Travel.MaxDestinationStarLevel >= 2
                ? Texts.Get("UI/Travel/CanGo1Destination", Travel.MaxDestinationStarLevel)
                : Texts.Get("UI/Travel/CanGo2Destination");
    }

    private void RefreshTickets()
    {
        var ticket = Travel.CurrentTravelEnum == TravelEnum.OrdinaryTravel ? CurrencyType.TravelTicket : CurrencyType.TravelDirectTicket;
        m_Ticket.Sprite = Sprites.Get(ticket.Picture);
        m_TxtTickets.Value = UserDataManager.Instance.GetCurrencyOrProps((int)ticket).ToString(CultureInfo.InvariantCulture);
    }

    // The elf and the turtle are hidden during a journey.
    private void RefreshTravelingTip()
    {
        bool isAway = Travel.DestinationId != 0;
        m_BtnBackTravel.ActiveSelf = m_TravelingTip.ActiveSelf = isAway;
        m_OrdinaryBtnSelectElf.ActiveSelf = m_Hero.ActiveSelf = !isAway;
    }

    // Something may have called the player away before the travellers had unpacked.
    private static void OnBtnBackTravel() =>
        GameEntry.UI.OpenUIForm(Travel.State == JourneyState.Unpacking ? UIFormId.TravelEndingForm : UIFormId.TravelingForm);

    private void OnClickAds() =>
        GameEntry.AdMgr.ShowRewardedVideo(
            "TravelAds",
            isSeen =>
            {
                ThinkingAnalyticsMgr.PlayAds("TravelAds", c_AdvertReward, isSeen);
                if (isSeen)
                {
                    GameEntry.AdMgr.NotifyGET_ADV_REWARD(AdvertPurpose.Journeys);
                    m_BtnAds.ActiveSelf = false;
                }
            }
        );
}
