namespace Vantry.Game;

/// <summary>The sign-in of the first seven days: a bag on a washing line for each day, and a covered dish for the last one.</summary>
public sealed class NoviceSevenDaySignInForm : UGuiForm
{
    private const float c_CloseShown = 0.7f;
    private const float c_ExitTime = 0.3f;
    private const int c_DaysOnLine = 3;

    private readonly List<NoviceSevenDaySignInFormItem> m_Items = [];
    private Place m_Place = null!;
    private UINode m_BtnBtnReceiveAward = null!;
    private UINode m_BtnReceived = null!;
    private UINode m_AllReceived = null!;

    private static NoviceSevenDaySignInActivity Activity => ActivityMgr.Instance.Get<NoviceSevenDaySignInActivity>();

    protected override UINode Build()
    {
        m_Place = new Place(Texts.Say("七日签到"), Scenery.Garden with { Depth = 640 }) { Close = OnBtnClose };
        for (int line = 0; line < 2; line++)
        {
            float top = 172 + line * 330;
            m_Place.Stage.Add(new Surface("Rope", ActivitySurfaces.Rope, 40).Put(-10, top, 770, 34));
            for (int i = 0; i < c_DaysOnLine; i++)
            {
                var washing = PrizeFigures.SignInDay(line * c_DaysOnLine + i);
                var bag = m_Place.Stage.Add(new NoviceSevenDaySignInFormItem(washing, isLast: false, OnBtnReceiveAward).Put(0, 0));
                bag.Pivot = new Vector2(0.5f, 1);
                bag.AnchoredPosition = new Vector2(138 + i * 237, -top - (i == 1 ? 30 : 24));
                m_Items.Add(bag);
            }
        }

        m_Place.Stage.With(new Rays(Theme.Lamp).Put(175, 820, 400), new ElfView("1012", ElfBody.Cute, 280).Stand(150, 1150));
        m_Items.Add(m_Place.Stage.Add(new NoviceSevenDaySignInFormItem(PrizeFigures.Dish(), isLast: true, OnBtnReceiveAward).Put(230, 784)));
        m_Place.Act(Ui.Box(420, 90, Ui.Button(Texts.Say("收进来"), Theme.Buy, OnBtnReceiveAward).As(out m_BtnBtnReceiveAward).Over(),
            Ui.Pill("", Texts.Say("下一件明天晾干"), 56).As(out m_BtnReceived).At(0.5f, 0.5f),
            Ui.Pill("", Texts.Say("全都晾干收好了"), 56).As(out m_AllReceived).At(0.5f, 0.5f)));
        return m_Place;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        ActivityMgr.Instance.GetActivity(GameFunctionType.NoviceSevenDaysSignIn)?.HideNewUnlockRedDot();
        m_Place.CloseButton.ActiveSelf = false;
        WhileOpen.Delay(c_CloseShown, () => m_Place.CloseButton.ActiveSelf = true);
        WhileOpen.Follow(static it => Activity.Changed += it, static it => Activity.Changed -= it, Refresh);
        m_Items.ForEach(static item => item.Appear());
        Refresh();
    }

    private void Refresh()
    {
        var days = Activity.ActivityInfo?.Days ?? [];
        for (int i = 0; i < m_Items.Count; i++)
        {
            m_Items[i].Show(days.ElementAtOrDefault(i));
        }

        m_BtnBtnReceiveAward.ActiveSelf = Activity.CanReceiveDaysReward();
        m_AllReceived.ActiveSelf = days.TrueForAll(static day => day.Progress == Progress.Claimed);
        m_BtnReceived.ActiveSelf = !m_BtnBtnReceiveAward.ActiveSelf && !m_AllReceived.ActiveSelf;
    }

    private void OnBtnReceiveAward() => Activity.ReceiveDaysReward();

    private void OnBtnClose()
    {
        m_Place.CloseButton.ActiveSelf = false;
        m_Items.ForEach(static item => item.CloseAnim());
        WhileOpen.Delay(c_ExitTime, Close);
    }
}
