namespace Vantry.Game;

/// <summary>Shows a short play instead of an advert. The player gets the reward only if it runs to its end.</summary>
public sealed class AdvertForm : UGuiForm
{
    private const float c_Height = 264;
    private const float c_Ground = 1022;
    private const float c_ElfHeight = 400;
    private const float c_EntranceDelay = 0.6f;
    private const float c_AnswerDelay = 2;
    private const float c_SloganDelay = 4.2f;

    private static readonly Play[] s_Plays =
    [
        new("Shade", Scenery.Shore with { HorizonHeight = 330 }, Species.Petalpip, Species.Sunnikin),
        new("Scarf", Scenery.Parlour with { HorizonHeight = 300 }, Species.Ladlekin, Species.Skeinlet),
        new("Lantern", Scenery.Evening with { HorizonHeight = 330, Moon = 0.5f }, Species.Moonpip, Species.Glimmerly),
    ];

    private ScenePage m_Page = null!;
    private UINode m_Behind = null!;
    private UINode m_Stage = null!;
    private UINode m_Words = null!;
    private Text m_TxtLeft = null!;
    private TextButton m_BtnSkip = null!;
    private TextButton m_BtnBack = null!;
    private AdvertFormParam? m_Param;
    private int m_Next;
    private int m_Left;

    protected override UINode Build()
    {
        m_Page = new ScenePage(Texts.Get("Advert/Title"), new UINode("Behind").As(out m_Behind).Stretched(0, c_Height - 70), c_Height);
        m_Page.CloseButton.ActiveSelf = false;
        m_Page.Scene.Add(new UINode("Elves").As(out m_Stage).Stretched());
        m_Page.Overlay.Add(new UINode("Words").As(out m_Words).Stretched());
        var time = m_Page.Add(Ui.Pill(CurrencyType.SpeedUpTime.Picture, "", 48).Named("Time").Sized(156, 48).FromTopLeft(20, 34));
        m_TxtLeft = time.GetInChildren<Text>()!;
        m_Page.SetContent(Ui.Box(0, 70, Ui.BalancedText(Texts.Get("Advert/StandIn"), 640, Role.Note).AtAnchor(0.5f, 0.5f)));
        m_Page.SetButtons(
            Ui.Row(
                Ui.Button(Texts.Get("Advert/Skip"), Theme.Calm, Close).As(out m_BtnSkip).Flexible(),
                Ui.Button(Texts.Get("Advert/Back"), Theme.Go, Close).As(out m_BtnBack).Flexible()
            )
        );
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Param = (AdvertFormParam)userData!;
        m_Left = m_Param.Seconds;
        ShowLeft();
        WhileOpen.Repeat(
            1,
            () =>
            {
                m_Left--;
                ShowLeft();
            },
            m_Left
        );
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
        m_TxtLeft.Value = isOver ? Texts.Get("Advert/Over") : Texts.Get("Time/Seconds", m_Left);
        m_BtnSkip.ActiveSelf = !isOver;
        m_BtnBack.ActiveSelf = isOver;
    }

    // One elf has a problem, and another one sells a solution.
    private void Perform(Play play)
    {
        m_Behind.Add(new Backdrop(play.Scenery).Stretched());
        var buyer = m_Stage.Add(new ElfView(play.Buyer, ElfBody.Idle, c_ElfHeight).StandingAt(206, c_Ground));
        var seller = m_Stage.Add(new ElfView(play.Seller, ElfBody.Walk, c_ElfHeight, isTurned: true).StandingAt(950, c_Ground));
        WhileOpen.Delay(0.3f, () => Speak("Asks", 50, 0));
        WhileOpen
            .Tween(
                () => seller.AnchoredPosition.X,
                x => seller.AnchoredPosition = seller.AnchoredPosition with { X = x },
                540 - c_ElfHeight / 2,
                c_AnswerDelay - c_EntranceDelay
            )
            .SetDelay(c_EntranceDelay);
        WhileOpen.Delay(
            c_AnswerDelay,
            () =>
            {
                seller.Figure.SetAnimation(ElfBody.Cute, loops: true);
                Speak("Sells", 330, 1);
            }
        );
        WhileOpen.Delay(
            c_SloganDelay,
            () =>
            {
                buyer.Figure.SetAnimation(ElfBody.Cute, loops: true);
                var slogan = m_Words.Add(Ui.Ribbon(Texts.Get($"Advert/{play.Name}/Slogan"), 700, 34).AtAnchor(0.5f, 1, 0, -150));
                Effects.PlayInForm("Common/CongratEff", slogan);
                PlayUISound(SoundId.LevelUp);
            }
        );

        void Speak(string line, float x, int tail) =>
            m_Words.Add(
                Ui.SpeechBubble(Texts.Get($"Advert/{play.Name}/{line}"), 370, 120, tail, Role.Body).FromTopLeft(x, tail == 0 ? 470 : 320)
            );
    }

    private sealed record Play(string Name, Scenery Scenery, string Buyer, string Seller);
}
