/*
 * Builds a garden with six bags on two lines and a dish for the seventh day, and redraws them
 * whenever NoviceSevenDaySignInActivity raises Changed. Build adds the items in the order of the
 * days, and Refresh gives item i the entry i of Days. A tap on a claimable day and the button both
 * go to ReceiveDaysReward.
 */
namespace Vantry.Game;

/// <summary>The sign-in of the first seven days: a bag on a washing line for each day, and a covered dish for the last one.</summary>
public sealed class NoviceSevenDaySignInForm : UGuiForm
{
    private const float c_CloseButtonDelay = 0.7f;
    private const float c_ExitTime = 0.3f;
    private const int c_DaysOnLine = 3;

    // How far the pegs reach above the line.
    private const float c_PegHeight = 14;

    private readonly List<NoviceSevenDaySignInFormItem> m_Items = [];
    private ScenePage m_Page = null!;
    private UINode m_BtnBtnReceiveAward = null!;
    private UINode m_BtnReceived = null!;
    private UINode m_AllReceived = null!;

    private static NoviceSevenDaySignInActivity Activity => ActivityMgr.Instance.Get<NoviceSevenDaySignInActivity>();

    protected override UINode Build()
    {
        m_Page = new ScenePage(Texts.Get("Function/NoviceSevenDaysSignIn"), Scenery.Garden with { HorizonHeight = 640 })
        {
            Close = OnBtnClose,
        };
        for (int line = 0; line < 2; line++)
        {
            float top = 196 + line * 330;
            m_Page.Scene.Add(ActivitySurfaces.WashingLine(top));
            for (int i = 0; i < c_DaysOnLine; i++)
            {
                // The second line's last bag has 1 * 3 + 2 = 5, counted from 0, so it is the sixth
                // day.
                var washing = PrizeFigures.SignInDay(line * c_DaysOnLine + i);
                var bag = m_Page.Scene.Add(new NoviceSevenDaySignInFormItem(washing, isLast: false, OnBtnReceiveAward).FromTopLeft(0, 0));
                // With the pivot in the middle of its upper edge, the bag hangs from its pegs. On
                // the first line y is 14 - 196 = -182, so its top is 14 above the line.
                bag.Pivot = new Vector2(0.5f, 1);
                bag.AnchoredPosition = new Vector2(138 + i * 237, c_PegHeight - top);
                m_Items.Add(bag);
            }
        }

        m_Page.Scene.With(
            new Rays(Theme.Lamp).FromTopLeft(175, 820, 400),
            new ElfView(Species.Honeybop, ElfBody.Cute, 280).StandingAt(150, 1150)
        );
        m_Items.Add(
            m_Page.Scene.Add(new NoviceSevenDaySignInFormItem(PrizeFigures.Dish(), isLast: true, OnBtnReceiveAward).FromTopLeft(230, 784))
        );
        m_Page.SetButtons(
            Ui.Box(
                420,
                90,
                Ui.Button(Texts.Get("UI/SignIn/TakeIn"), Theme.Buy, OnBtnReceiveAward).As(out m_BtnBtnReceiveAward).Stretched(),
                Ui.Pill("", Texts.Get("UI/SignIn/NextTomorrow"), 56).As(out m_BtnReceived).AtAnchor(0.5f, 0.5f),
                Ui.Pill("", Texts.Get("UI/SignIn/AllDry"), 56).As(out m_AllReceived).AtAnchor(0.5f, 0.5f)
            )
        );
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        ActivityMgr.Instance.GetActivity(GameFunctionType.NoviceSevenDaysSignIn)?.HideNewUnlockRedDot();
        // The close button is missing for the first 0.7 seconds of each opening.
        m_Page.CloseButton.ActiveSelf = false;
        WhileOpen.Delay(c_CloseButtonDelay, () => m_Page.CloseButton.ActiveSelf = true);
        WhileOpen.Follow(static it => Activity.Changed += it, static it => Activity.Changed -= it, Refresh);
        // Must come before Refresh, because Show reads this flag and clears it.
        m_Items.ForEach(static item => item.AnimateNextShow());
        Refresh();
    }

    private void Refresh()
    {
        // Without data the list is empty, so each item gets null and hides itself.
        var days = Activity.ActivityInfo?.Days ?? [];
        for (int i = 0; i < m_Items.Count; i++)
        {
            m_Items[i].Show(days.ElementAtOrDefault(i));
        }

        m_BtnBtnReceiveAward.ActiveSelf = Activity.CanReceiveDaysReward();
        m_AllReceived.ActiveSelf = days.TrueForAll(static day => day.Progress == RewardState.Claimed);
        // This pill is the remaining case, so the two states above must be set first.
        m_BtnReceived.ActiveSelf = !m_BtnBtnReceiveAward.ActiveSelf && !m_AllReceived.ActiveSelf;
    }

    private void OnBtnReceiveAward() => Activity.ReceiveDaysReward();

    private void OnBtnClose()
    {
        // Hidden at once, so a second tap can't start the exit again.
        m_Page.CloseButton.ActiveSelf = false;
        m_Items.ForEach(static item => item.CloseAnim());
        // The 0.3 seconds leave room for the gifts, which take 0.2 to shrink in CloseAnim.
        WhileOpen.Delay(c_ExitTime, Close);
    }
}
