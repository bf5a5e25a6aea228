namespace Vantry.Game;

/// <summary>Shows a short play instead of an advert. The player gets the reward only if it runs to its end.</summary>
public sealed class AdvertForm : UGuiForm
{
    private const float c_Height = 264;
    private const float c_Ground = 1022;
    private const float c_Elf = 400;
    private const float c_Enters = 0.6f;
    private const float c_Answers = 2.4f;
    private const float c_Ends = 5.2f;

    private static readonly Play[] s_Plays =
    [
        new("Shade", Scenery.Shore with { Depth = 330 }, "1005", "1200"),
        new("Scarf", Scenery.Parlour with { Depth = 300 }, "1009", "1003"),
        new("Lantern", Scenery.Evening with { Depth = 330, Moon = 0.5f }, "1017", "1014")
    ];

    private Place m_Place = null!;
    private UINode m_Behind = null!;
    private UINode m_Stage = null!;
    private UINode m_Words = null!;
    private Text m_TxtLeft = null!;
    private FaceButton m_BtnSkip = null!;
    private FaceButton m_BtnBack = null!;
    private AdvertFormParam? m_Param;
    private int m_Next;
    private int m_Left;

    protected override UINode Build()
    {
        m_Place = new Place(Texts.Say("广告"), new UINode("Behind").As(out m_Behind).Over(0, c_Height - 70), c_Height);
        m_Place.CloseButton.ActiveSelf = false;
        m_Place.Stage.Add(new UINode("Elves").As(out m_Stage).Over());
        m_Place.Float.Add(new UINode("Words").As(out m_Words).Over());
        var time = m_Place.Add(Ui.Pill("Item/Currency/53", "", 48).Named("Time").Sized(156, 48).Put(20, 34));
        m_TxtLeft = time.GetBelow<Text>()!;
        m_Place.Lay(Ui.Box(0, 70, Ui.Verse(Texts.Get("Advert/StandIn"), 640, Role.Note).At(0.5f, 0.5f)));
        m_Place.Act(Ui.Row(Ui.Button(Texts.Get("Advert/Skip"), Theme.Calm, Close).As(out m_BtnSkip).Growing(),
            Ui.Button(Texts.Get("Advert/Back"), Theme.Go, Close).As(out m_BtnBack).Growing()));
        return m_Place;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Param = (AdvertFormParam)userData!;
        m_Left = m_Param.Seconds;
        ShowLeft();
        WhileOpen.Repeat(1, () =>
        {
            m_Left--;
            ShowLeft();
        }, m_Left);
        Perform(s_Plays[m_Next++ % s_Plays.Length]);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        base.OnClose(isShutdown, userData);
        foreach (var part in (ReadOnlySpan<UINode>)[m_Behind, m_Stage, m_Words])
        {
            part.DestroyChildren();
        }

        if (!isShutdown)
        {
            m_Param?.OnLeft(m_Left <= 0);
        }

        m_Param = null;
    }

    private void ShowLeft()
    {
        bool isOver = m_Left <= 0;
        m_TxtLeft.Value = isOver ? Texts.Get("Advert/Over") : Texts.Get("Advert/Left", m_Left);
        m_BtnSkip.ActiveSelf = !isOver;
        m_BtnBack.ActiveSelf = isOver;
    }

    // One elf has a problem, and another one sells a solution.
    private void Perform(Play play)
    {
        m_Behind.Add(new Backdrop(play.Scenery).Over());
        var buyer = m_Stage.Add(new ElfView(play.Buyer, ElfBody.Idle, c_Elf).Stand(206, c_Ground));
        var seller = m_Stage.Add(new ElfView(play.Seller, ElfBody.Walk, c_Elf, isTurned: true).Stand(950, c_Ground));
        WhileOpen.Delay(0.3f, () => Speak("Asks", 50, 0));
        WhileOpen.Tween(() => seller.AnchoredPosition.X, x => seller.AnchoredPosition = seller.AnchoredPosition with { X = x }, 540 - c_Elf / 2, c_Answers - c_Enters)
            .SetDelay(c_Enters);
        WhileOpen.Delay(c_Answers, () =>
        {
            seller.Figure.SetAnimation(ElfBody.Cute, loops: true);
            Speak("Sells", 330, 1);
        });
        WhileOpen.Delay(c_Ends, () =>
        {
            buyer.Figure.SetAnimation(ElfBody.Cute, loops: true);
            var slogan = m_Words.Add(Ui.Ribbon(Texts.Get($"Advert/{play.Name}/Slogan"), 700, 34).At(0.5f, 1, 0, -150));
            Effects.PlayInForm("Common/CongratEff", slogan);
            PlayUISound(SoundId.LevelUp);
        });

        void Speak(string line, float x, int tail) =>
            m_Words.Add(Ui.Speech(Texts.Get($"Advert/{play.Name}/{line}"), 370, 120, tail, Role.Body).Put(x, tail == 0 ? 470 : 320));
    }

    private sealed record Play(string Name, Scenery Scenery, string Buyer, string Seller);
}
