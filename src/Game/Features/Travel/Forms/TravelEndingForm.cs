namespace Vantry.Game;

/// <summary>The travellers return: the final attributes, the rewards, and sometimes a postcard.</summary>
public sealed class TravelEndingForm : UGuiForm
{
    private const float c_ElfSize = 170;
    private const float Posduration = 0.5f;
    private const int c_MaxStars = 5;

    private readonly List<UIEntityAnchoring> m_Elves = [];
    private readonly TravelResult[] m_Results = [.. TravelLooks.Attributes.Select(static type => new TravelResult(type))];
    private TravelParallaxBackground m_Country = null!;
    private readonly TurtleView m_Turtle = new();
    private ScenePage m_Page = null!;
    private UINode endToHome = null!;
    private UINode Reward = null!;
    private UINode Xiangzi = null!;
    private UINode m_PostCard = null!;
    private UINode m_OpenPostCard = null!;
    private UINode Img_IsNew = null!;
    private UINode m_Envelope = null!;
    private CommonEntityUIItemGridAdapter m_Adapter = null!;
    private Image Img_PostCardIcon = null!;
    private Text m_Mail = null!;
    private Text Text_PostCardName = null!;
    private Text Text_PostCardPs = null!;
    private LinearBox starList = null!;

    private static TravelMgr Travel => TravelMgr.Instance;

    protected override UINode Build()
    {
        m_Country = new TravelParallaxBackground().Stretched(0, 600);
        m_Page = new ScenePage("...", m_Country, 620, SheetStyle.Awning, Theme.Go);
        m_Page.CloseButton.ActiveSelf = false;
        // The turtle has brought the elves and rests behind them.
        m_Country.Party.Add(m_Turtle.StandingAt(375, TravelParallaxBackground.RoadY - 30));
        endToHome = m_Page.Sheet.Add(Ui.Box().Named("endToHome").Stretched());
        for (int i = 0; i < m_Results.Length; i++)
        {
            endToHome.Add(m_Results[i].FromTopLeft(40 + i * 226, 126, 218, 290));
        }

        endToHome.Add(
            Ui.Button(Texts.Get("UI/Travel/Unpack"), Theme.Go, OnBtnNext).Named("BtnNext").OnEscape().FromTopLeft(165, 488, 420, 90)
        );
        Reward = m_Page.Sheet.Add(Ui.Box().Named("Reward").Stretched()).Hidden();
        Reward.With(
            Ui.Text(Texts.Get("UI/Travel/Brought"), Role.Heading, 0.5f).FromTopLeft(60, 76, 630, 44),
            new CommonEntityUIItemGridAdapter { ContentPadding = new Padding(6, 6) }
                .As(out m_Adapter)
                .FromTopLeft(45, 130, 660, 340)
        );
        // A tap anywhere opens the chest.
        Xiangzi = m_Page.Overlay.Add(new Button("Xiangzi").OnClicked(OnClickOpenReward).OnEscape().Stretched()).Hidden();
        Xiangzi.With(
            Ui.Glow(560).CenteredAt(375, 700),
            Ui.Chest(RewardState.Open, Theme.Go, 300).CenteredAt(375, 700).Swinging(2, 0.5f),
            Ui.OutlinedText(Texts.Get("UI/Travel/OpenChest"), 40, Theme.Ink).Sized(640, 60).CenteredAt(375, 940)
        );
        m_PostCard = m_Page.Add(new Button("PostCard").OnClicked(OnBtnOpenPostCard).OnEscape().Stretched()).Hidden();
        m_PostCard.With(
            new Surface("Veil", static (canvas, rect, _) => canvas.DrawRect(rect, Pen.Fill(Theme.Plum.Fade(0.55f)))).Stretched(
                -900,
                0,
                -900
            ),
            new Rays(Theme.Lamp, 1100).AtAnchor(0.5f, 0.5f, 0, 60),
            Ui.Picture("HUD/letter", 330).As(out m_Envelope).AtAnchor(0.5f, 0.5f, 0, 60),
            Ui.OutlinedText("", 40, Theme.Ink).As(out m_Mail).AtAnchor(0.5f, 0.5f, 0, -190).Sized(640, 60)
        );
        m_OpenPostCard = m_Page.Add(new Button("OpenPostCard").OnClicked(OnCloseOpenPostCard).OnEscape().Stretched()).Hidden();
        m_OpenPostCard.Add(
            new Surface("Veil", static (canvas, rect, _) => canvas.DrawRect(rect, Pen.Fill(Theme.Plum.Fade(0.55f)))).Stretched(
                -900,
                0,
                -900
            )
        );
        var card = m_OpenPostCard.Add(Ui.Panel(false).Named("Card").Sized(690, 800).AtAnchor(0.5f, 0.5f, 0, 20));
        card.With(
            new Image().As(out Img_PostCardIcon).FromTopLeft(45, 46, 600, 400),
            Ui.Text("", Role.Heading, 0.5f).As(out Text_PostCardName).FromTopLeft(45, 468, 600, 46),
            Ui.Row().As(out starList).FromTopLeft(45, 520, 600, 46),
            Ui.Paragraph("", Role.Body, 0.5f).As(out Text_PostCardPs).FromTopLeft(60, 576, 570, 180),
            new Badge(Texts.Get("UI/Travel/New"), Theme.Stop).As(out Img_IsNew).Sized(120, 54).AtAnchor(1, 1, 14, 16)
        );
        starList.MainAlign = Align.Center;
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var place = TravelLooks.DestinationOf(Travel.DestinationId);
        m_Page.Sign.SetTitle(place?.Name ?? "");
        m_Country.SetCountry(TravelLooks.CountryOf(place));
        m_Country.StopMovement();
        WhileOpen.EachFrame(() =>
        {
            m_Country.Advance(Clock.Delta);
            m_Turtle.Advance();
        });
        Array.ForEach(m_Results, static result => result.Refresh());
        endToHome.ActiveSelf = true;
        Reward.ActiveSelf = Xiangzi.ActiveSelf = m_PostCard.ActiveSelf = m_OpenPostCard.ActiveSelf = false;
        ShowElves([.. Travel.TravelIngElfIds.Select(ElfMgr.Instance.GetElf).OfType<ElfInfo>()]);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Elves.ForEach(static elf => elf.Clear());
        m_Adapter.SetItems([]);
        if (!isShutdown)
        {
            Travel.FinishTravel();
        }

        base.OnClose(isShutdown, userData);
    }

    private void ShowElves(ElfInfo[] elves)
    {
        while (m_Elves.Count < elves.Length)
        {
            m_Elves.Add(m_Country.Party.Add(new UIEntityAnchoring().Named($"{m_Elves.Count}").Sized(c_ElfSize)));
        }

        float gap = MathF.Min(190, 660f / Math.Max(1, elves.Length));
        for (int i = 0; i < elves.Length; i++)
        {
            m_Elves[i].StandingAt(375 + (i - (elves.Length - 1) / 2f) * gap, TravelParallaxBackground.RoadY + 8);
            m_Elves[i].Show(elves[i].GetDressIdOrConfigId(), static elf => elf.ChangeAnima(ElfBody.Cute));
        }
    }

    private void OnBtnNext()
    {
        endToHome.ActiveSelf = false;
        if (Travel.EndingRewardInfo.Count > 0)
        {
            Xiangzi.ActiveSelf = true;
        }
        else
        {
            InitPostCardEffView();
        }
    }

    private void OnClickOpenReward()
    {
        Xiangzi.ActiveSelf = false;
        RewardInfoManager.OpenRewardInfo(
            [.. Travel.EndingRewardInfo],
            () =>
            {
                m_Adapter.SetItems(
                    Travel.EndingRewardInfo.Select(static reward => new CommonEntityUIItemParams
                    {
                        ConfigId = reward.configId,
                        EntityNum = reward.Count,
                        IsShowQualityBg = true,
                        TxtEntityNumFontSize = 22,
                        IsClickable = true,
                    })
                );
                Reward.ActiveSelf = true;
                InitPostCardEffView();
            }
        );
    }

    private void InitPostCardEffView()
    {
        if (Travel.TRAVEL_END is not { AddCardId: not 0 } end)
        {
            GameEntry.UI.CloseUIForm(this);
            return;
        }

        m_Mail.Value = Texts.Get(end.CardIsRepeat ? "UI/Travel/MailAgain" : "UI/Travel/Mail");
        m_PostCard.ActiveSelf = true;
        PlayUISound(SoundId.Post);
        PopIn(m_Envelope);
    }

    private void OnBtnOpenPostCard()
    {
        m_PostCard.ActiveSelf = false;
        if (
            Travel.TRAVEL_END is not { } end
            || Travel.PostcardBookItemDataDic.GetValueOrDefault(end.AddCardId) is not { Postcard: var card }
        )
        {
            GameEntry.UI.CloseUIForm(this);
            return;
        }

        m_OpenPostCard.ActiveSelf = true;
        Img_PostCardIcon.Sprite = Sprites.Get("Travel/PostCard/" + card.PostCardGroupIcon);
        Img_IsNew.ActiveSelf = !end.CardIsRepeat;
        Text_PostCardName.Value = Texts.Get(card.PostCardName);
        Text_PostCardPs.Value = Texts.Get(card.PostCardDesc);
        starList.DestroyChildren();
        starList.Add(Ui.Stars(card.Star, Math.Min(card.Star, c_MaxStars), 44));
        var opened = (UINode)Img_PostCardIcon.Parent!;
        PopIn(opened);
        Effects.PlayInForm("Travel3/OpenCardEffA", opened);
    }

    private static void PopIn(UINode node)
    {
        node.LocalScale = new Vector3(0.3f);
        node.ScaleTo(1, Posduration).SetEase(Eases.OutBack);
    }

    private void OnCloseOpenPostCard()
    {
        m_OpenPostCard.ActiveSelf = false;
        RewardInfoManager.Show(Travel.TRAVEL_END?.Resource2, () => GameEntry.UI.CloseUIForm(this));
    }
}
