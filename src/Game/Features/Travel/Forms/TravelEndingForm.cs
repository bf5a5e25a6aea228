namespace Vantry.Game;

/// <summary>The travellers return: the final attributes, the rewards, and sometimes a postcard.</summary>
public sealed class TravelEndingForm : UGuiForm
{
    private const float c_ElfSize = 170;
    private const float Posduration = 0.5f;
    private const int c_MostStars = 5;

    private readonly List<UIEntityAnchoring> m_Elves = [];
    private readonly TravelResult[] m_Results = [.. TravelLooks.Attributes.Select(static type => new TravelResult(type))];
    private TravelParallaxBackground m_Country = null!;
    private readonly TurtleView m_Turtle = new();
    private Place m_Place = null!;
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
        m_Country = new TravelParallaxBackground().Over(0, 600);
        m_Place = new Place("...", m_Country, 620, Front.Awning, Theme.Go);
        m_Place.CloseButton.ActiveSelf = false;
        // The turtle has brought the elves and rests behind them.
        m_Country.Party.Add(m_Turtle.Stand(375, TravelParallaxBackground.RoadY - 30));
        endToHome = m_Place.Sheet.Add(Ui.Box().Named("endToHome").Over());
        for (int i = 0; i < m_Results.Length; i++)
        {
            endToHome.Add(m_Results[i].Put(40 + i * 226, 126, 218, 290));
        }

        endToHome.Add(Ui.Button(Texts.Get("UI/Travel/Unpack"), Theme.Go, OnBtnNext).Named("BtnNext").OnEscape().Put(165, 488, 420, 90));
        Reward = m_Place.Sheet.Add(Ui.Box().Named("Reward").Over()).Hidden();
        Reward.With(Ui.Text(Texts.Get("UI/Travel/Brought"), Role.Heading, 0.5f).Put(60, 76, 630, 44),
            new CommonEntityUIItemGridAdapter { Inner = new Padding(6, 6) }.As(out m_Adapter).Put(45, 130, 660, 340));
        // A tap anywhere opens the chest.
        Xiangzi = m_Place.Float.Add(new Button("Xiangzi").OnClicked(OnClickOpenReward).OnEscape().Over()).Hidden();
        Xiangzi.With(Ui.Glow(560).Mid(375, 700), Ui.Chest(Progress.Open, Theme.Go, 300).Mid(375, 700).Hanging(2, 0.5f),
            Ui.Shout(Texts.Get("UI/Travel/OpenChest"), 40, Theme.Ink).Sized(640, 60).Mid(375, 940));
        m_PostCard = m_Place.Add(new Button("PostCard").OnClicked(OnBtnOpenPostCard).OnEscape().Over()).Hidden();
        m_PostCard.With(new Surface("Veil", static (canvas, rect, _) => canvas.DrawRect(rect, Pen.Fill(Theme.Plum.Fade(0.55f)))).Over(-900, 0, -900),
            new Rays(Theme.Lamp, 1100).At(0.5f, 0.5f, 0, 60), Ui.Picture("HUD/letter", 330).As(out m_Envelope).At(0.5f, 0.5f, 0, 60),
            Ui.Shout("", 40, Theme.Ink).As(out m_Mail).At(0.5f, 0.5f, 0, -190).Sized(640, 60));
        m_OpenPostCard = m_Place.Add(new Button("OpenPostCard").OnClicked(OnCloseOpenPostCard).OnEscape().Over()).Hidden();
        m_OpenPostCard.Add(new Surface("Veil", static (canvas, rect, _) => canvas.DrawRect(rect, Pen.Fill(Theme.Plum.Fade(0.55f)))).Over(-900, 0, -900));
        var card = m_OpenPostCard.Add(Ui.Panel(false).Named("Card").Sized(690, 800).At(0.5f, 0.5f, 0, 20));
        card.With(new Image().As(out Img_PostCardIcon).Put(45, 46, 600, 400), Ui.Text("", Role.Heading, 0.5f).As(out Text_PostCardName).Put(45, 468, 600, 46),
            Ui.Row().As(out starList).Put(45, 520, 600, 46), Ui.Paragraph("", Role.Body, 0.5f).As(out Text_PostCardPs).Put(60, 576, 570, 180),
            new Badge(Texts.Get("UI/Travel/New"), Theme.Stop).As(out Img_IsNew).Sized(120, 54).At(1, 1, 14, 16));
        starList.Main = Align.Center;
        return m_Place;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var place = TravelLooks.PlaceOf(Travel.DestinationId);
        m_Place.Sign.Set(place?.Name ?? "");
        m_Country.Enter(TravelLooks.CountryOf(place));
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
            m_Elves[i].Stand(375 + (i - (elves.Length - 1) / 2f) * gap, TravelParallaxBackground.RoadY + 8);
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
        RewardInfoManager.OpenRewardInfo([.. Travel.EndingRewardInfo], () =>
        {
            m_Adapter.SetItems(Travel.EndingRewardInfo.Select(static reward => new CommonEntityUIItemParams
            {
                ConfigId = reward.configId, EntityNum = reward.Count, IsShowQualityBg = true, TxtEntityNumFontSize = 22, IsClickable = true
            }));
            Reward.ActiveSelf = true;
            InitPostCardEffView();
        });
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
        PlayUISound(SoundId.Letter);
        Arrive(m_Envelope);
    }

    private void OnBtnOpenPostCard()
    {
        m_PostCard.ActiveSelf = false;
        if (Travel.TRAVEL_END is not { } end || Travel.PostcardBookItemDataDic.GetValueOrDefault(end.AddCardId) is not { Postcard: var card })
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
        starList.Add(Ui.Stars(card.Star, Math.Min(card.Star, c_MostStars), 44));
        var opened = (UINode)Img_PostCardIcon.Parent!;
        Arrive(opened);
        Effects.PlayInForm("Travel3/OpenCardEffA", opened);
    }

    private static void Arrive(UINode node)
    {
        node.LocalScale = new Vector3(0.3f);
        node.ScaleTo(1, Posduration).SetEase(Eases.OutBack);
    }

    private void OnCloseOpenPostCard()
    {
        m_OpenPostCard.ActiveSelf = false;
        if (Travel.TakeStamps() is { } stamps && RewardInfoManager.GetResourceInfo(stamps).Count > 0)
        {
            RewardInfoManager.OpenRewardInfo(stamps, () => GameEntry.UI.CloseUIForm(this));
        }
        else
        {
            GameEntry.UI.CloseUIForm(this);
        }
    }
}
