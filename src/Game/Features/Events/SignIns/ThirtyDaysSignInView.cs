/*
 * Builds the page once in the constructor and fills it from the monthly sign-in activity. OnOpen
 * calls RefreshView, which writes the day total, the progress bar, one card for each day and the
 * state of the bottom button. Taps on the cards, the bar and the button end in the claim methods
 * of the activity, which check for themselves whether something is ready.
 */
namespace Vantry.Game;

/// <summary>The page of the monthly sign-in: small rewards for each day, larger ones for the total number of days.</summary>
public sealed class ThirtyDaysSignInView : ActivityUISubView
{
    private const float c_SheetHeight = 818 + Foot;
    private const float c_Width = 110;
    private const float c_Height = 104;
    private const int c_Columns = 6;

    private readonly Text m_TxtDayTotal;
    private readonly GiftProgressBar m_DaysTotalItems;
    private readonly GridBox m_DaysItemContainer;
    /// <summary>
    /// Lies in the same box as m_BtnSignedIn; RefreshView shows exactly one of the two.
    /// </summary>
    private readonly UINode m_BtnSignIn;
    private readonly UINode m_BtnSignedIn;

    public ThirtyDaysSignInView()
    {
        var page = Add(
            new ScenePage(Texts.Get("Function/ThirtyDaysSignIn"), Scenery.Garden with { HorizonHeight = 120 }, c_SheetHeight)
            {
                Close = CloseForm,
            }
        );
        page.Scene.With(
            Ui.Glow(300, Theme.Lamp.Lighten(0.4f)).CenteredAt(375, 250),
            Ui.Picture("Activity/Icon/ThirtyDaysSignIn", 190).CenteredAt(375, 240).Bobbing(6, 1.9f),
            new ElfView(Species.Petalpip, ElfBody.Cute, 170).StandingAt(170, 360),
            new ElfView(Species.Sootsel, ElfBody.Cute, 170).StandingAt(580, 360)
        );
        page.Sheet.With(
            Ui.Text("", Role.Heading, 0.5f).As(out m_TxtDayTotal).FromTopLeft(30, 26, 690, 38),
            new GiftProgressBar(610).As(out m_DaysTotalItems).FromTopLeft(58, 58),
            Ui.Grid(c_Width, c_Height).As(out m_DaysItemContainer).FromTopLeft(37, 190, 676, 540),
            Ui.Box(
                    420,
                    72,
                    Ui.Button(Texts.Get("Common/Btn/Receive"), Theme.Buy, OnBtnReceiveDaysAward).As(out m_BtnSignIn).Stretched(),
                    Ui.Text(Texts.Get("UI/SignIn/TakenToday"), Role.Soft, 0.5f).As(out m_BtnSignedIn).Stretched()
                )
                .FromTopLeft(165, 736, 420, 72)
        );
        // Six cards of 110 and five gaps of 3 take 675 of the 676 units of width, so a wider card
        // or gap needs a new layout.
        m_DaysItemContainer.Columns = c_Columns;
        m_DaysItemContainer.Gap = 3;
    }

    private static ThirtyDaysSignInActivity Activity => ActivityMgr.Instance.Get<ThirtyDaysSignInActivity>();

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        RefreshView();
    }

    /// <summary>
    /// Serves the button and the day cards alike. The tapped day is not passed on, because one
    /// request covers the rewards that are ready.
    /// </summary>
    private static void OnBtnReceiveDaysAward() => Activity.ReceiveDaysReward();

    protected override void RefreshView()
    {
        if (Activity.ActivityInfo is not { } info)
        {
            return;
        }

        m_TxtDayTotal.Value = Texts.Get("UI/SignIn/DaysThisMonth", info.SignInTotal);
        // The totals are sorted by days, so the last one is the full length of the bar; 1 avoids a
        // division by zero when there are none. It is a float because 7 / 28 in integers would
        // give 0, not 0.25.
        float all = info.DaysTotal.Count > 0 ? info.DaysTotal[^1].DayNum : 1;
        // The fill is capped at 1 for a player with more days than the last total. Each total
        // needs at least one reward, since the first one is shown.
        m_DaysTotalItems.Show(
            Math.Min(1, info.SignInTotal / all),
            info.DaysTotal.Select(total =>
                (total.DayNum / all, total.DayNum, total.RewardInfos[0], total.Progress, (Action)Activity.ReceiveDaysTotalReward)
            )
        );
        // Without this, each refresh would add a second set of cards below the old one.
        m_DaysItemContainer.DestroyChildren();
        foreach (var day in info.Days)
        {
            m_DaysItemContainer.Add(
                new UINode($"Day{day.DayNum}").With(
                    Ui.Card(day.Progress == RewardState.Claimable).Stretched(0, 2, 0, 2),
                    new GiftTap(day.RewardInfos[0], 74, day.Progress, OnBtnReceiveDaysAward).FromTopLeft(29, 22),
                    Ui.Text($"{day.DayNum}", Role.Tiny).FromTopLeft(9, 6, 30, 24)
                )
            );
        }

        // Looks at the daily rewards only; a total that is ready is taken by a tap on the bar.
        m_BtnSignIn.ActiveSelf = Activity.CanReceiveDaysReward();
        m_BtnSignedIn.ActiveSelf = !m_BtnSignIn.ActiveSelf;
    }
}
