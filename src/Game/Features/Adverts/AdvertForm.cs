namespace Vantry.Game;

/// <summary>A short play where an advert would run. Whoever stays to its end is paid.</summary>
public sealed class AdvertForm : UGuiForm
{
    private const float c_Ground = 1050, c_Elf = 330, c_Enters = 1.2f, c_Answers = 2.8f, c_Ends = 5.4f;

    private static readonly Play[] s_Plays =
    [
        new("Shade", Scenery.Shore with { Depth = 560 }, "1005", "1200"),
        new("Scarf", Scenery.Parlour with { Depth = 470 }, "1009", "1003"),
        new("Lantern", Scenery.Evening with { Depth = 560, Moon = 0.5f }, "1017", "1014")
    ];

    private UINode m_Stage = null!;
    private Text m_TxtLeft = null!;
    private FaceButton m_BtnSkip = null!, m_BtnBack = null!;
    private AdvertFormParam? m_Param;
    private int m_Next, m_Left;

    protected override UINode Build() => Ui.Stack(
        new UINode("Stage").As(out m_Stage).Over(),
        Ui.Box(710, 96, Ui.Card().Over(), Ui.Paragraph(Texts.Get("Advert/StandIn"), Role.Note).Over(24, 8, 210, 8),
            Ui.Text("", Role.Heading, 0.5f).As(out m_TxtLeft).Sized(180, 60).At(1, 0.5f, -14)).At(0.5f, 1, 0, -90),
        Ui.Button(Texts.Get("Advert/Skip"), Theme.Mist, Close).As(out m_BtnSkip).Sized(380, 70).At(0.5f, 0, 0, 60),
        Ui.Button(Texts.Get("Advert/Back"), Theme.Go, Close).As(out m_BtnBack).Sized(420, 90).At(0.5f, 0, 0, 50)).Over();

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
        m_Stage.DestroyChildren();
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
        (m_BtnSkip.ActiveSelf, m_BtnBack.ActiveSelf) = (!isOver, isOver);
    }

    // One has a trouble, and another comes along who sells something against it.
    private void Perform(Play play)
    {
        var place = m_Stage.Add(new Place("", play.Scenery));
        var buyer = place.Stage.Add(new ElfView(play.Buyer, ElfBody.Idle, c_Elf).Stand(210, c_Ground));
        var seller = place.Stage.Add(new ElfView(play.Seller, ElfBody.Walk, c_Elf, true).Stand(950, c_Ground));
        WhileOpen.Delay(0.3f, () => Speak("Asks", 50, 0));
        WhileOpen.Tween(() => seller.AnchoredPosition.X, x => seller.AnchoredPosition = seller.AnchoredPosition with { X = x }, 540 - c_Elf / 2, c_Answers - c_Enters)
            .SetDelay(c_Enters);
        WhileOpen.Delay(c_Answers, () =>
        {
            seller.Figure.SetAnimation(ElfBody.Cute, true);
            Speak("Sells", 330, 1);
        });
        WhileOpen.Delay(c_Ends, () =>
        {
            buyer.Figure.SetAnimation(ElfBody.Cute, true);
            var slogan = place.Float.Add(Ui.Ribbon(Texts.Get($"Advert/{play.Name}/Slogan"), 700, 34).At(0.5f, 1, 0, -250));
            Effects.PlayInForm("Common/CongratEff", slogan);
            PlayUISound(10005);
        });

        void Speak(string line, float x, int tail) =>
            place.Float.Add(Ui.Speech(Texts.Get($"Advert/{play.Name}/{line}"), 370, 120, tail, Role.Body).Put(x, tail == 0 ? 500 : 360));
    }

    private sealed record Play(string Name, Scenery Scenery, string Buyer, string Seller);
}
