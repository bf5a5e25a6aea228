/*
 * Lets the player draw the lot of the day or pay diamonds for a missed one, and shows how far the
 * number of lots has come towards the gifts. The state lives in RegularSignInMgr: the buttons only
 * send requests, and its Changed event brings the result back through RefreshUI. OnOpen subscribes
 * for as long as the form is open, draws the state once and adds a countdown to the end of the
 * period. GetProgressValue works out the bar separately from the view.
 */
namespace Vantry.Game;

/// <summary>Draws the lot of the day, and shows the rewards for the number of lots.</summary>
public sealed class RegularSignInForm : UGuiForm
{
    /// <summary>
    /// Centre points for the reward icons, filled in this order. There are eight, and further
    /// rewards are left out because Zip stops at the shorter sequence.
    /// </summary>
    private static readonly Vector2[] s_Places =
    [
        new(375, 206),
        new(222, 262),
        new(528, 262),
        new(104, 372),
        new(646, 372),
        new(84, 512),
        new(666, 512),
        new(375, 356),
    ];

    private UINode m_TransfIconRewards = null!;
    private UINode m_TransfTime = null!;
    private UINode m_ObjBtnSignIn = null!;
    private UINode m_ObjBtnFillSignIn = null!;
    private UINode m_ObjBtnAlreadySignIn = null!;
    private Text m_TxtSignInDayCount = null!;
    private GiftProgressBar m_ProgressBar = null!;

    private static RegularSignInMgr Lots => RegularSignInMgr.Instance;
    /// <summary>
    /// Read from the config at each use, so the label, the button's price and the balance check
    /// share one source.
    /// </summary>
    private static int MissedDayPrice => GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.ReSignInPrize;

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("UI/DailyLot/Title"), Scenery.Hollow with { HorizonHeight = 240 }, 452) { Close = Close };
        page.Scene.With(
            new Rays(Theme.Lamp).FromTopLeft(75, 250, 600),
            new ElfView(Species.Honeybop, ElfBody.Cute, 220).StandingAt(112, 884),
            new ElfView(Species.Finnikin, ElfBody.Cute, 220).StandingAt(640, 884),
            new SpriteView(Sprites.Get("Event/Hat"), 2.9f).FromTopLeft(375, 862),
            new UINode("Rewards").As(out m_TransfIconRewards).Stretched()
        );
        page.Add(new UINode("Time").As(out m_TransfTime).FromTopLeft(215, 92, 320, 40));
        var help = page.Add(new RoundButton("UserInfo/help", "", Theme.PaperLine, 56) { Name = "BtnTips" }.AtAnchor(0, 1, 22, -26));
        help.Clicked += static () => GameEntry.UI.OpenUIForm(UIFormId.PrizePoolDetailsForm);
        page.Sheet.With(
            Ui.Text("", Role.Heading, 0.5f).As(out m_TxtSignInDayCount).FromTopLeft(40, 32, 670, 42),
            new GiftProgressBar(610).As(out m_ProgressBar).FromTopLeft(58, 84),
            Ui.Text(Texts.Get("UI/DailyLot/OneADay", MissedDayPrice), Role.Soft, 0.5f).FromTopLeft(40, 258, 670, 32)
        );
        page.SetButtons(
            Ui.Box(
                420,
                90,
                Ui.Button(Texts.Get("UI/DailyLot/DrawToday"), Theme.Buy, OnBtnSignIn).As(out m_ObjBtnSignIn).Stretched(),
                Ui.Button("", Theme.Buy, OnBtnFillSignIn)
                    .ShowPrice($"{MissedDayPrice}{Texts.Get("Common/Btn/ReSignIn")}", (int)CurrencyType.Diamond, MissedDayPrice)
                    .As(out m_ObjBtnFillSignIn)
                    .Stretched(),
                Ui.Text(Texts.Get("UI/DailyLot/DrawnToday"), Role.Heading, 0.5f).As(out m_ObjBtnAlreadySignIn).Stretched()
            )
        );
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        RegularSignInMgr.SetSeen();
        // Stays null until the countdown view is handed over in the callback below, so a change
        // that comes earlier skips the countdown and only refreshes the rest.
        CommonTimeView? countdown = null;
        WhileOpen.Follow(
            static it => Lots.Changed += it,
            static it => Lots.Changed -= it,
            () =>
            {
                if (Lots.m_FunctionIsUnlocked)
                {
                    // The next period may have begun.
                    countdown?.UpdateTimeStamp(Lots.SignInOverTime, Texts.Get("Common/RefreshTime"));
                    RefreshUI();
                }
                else
                {
                    // The function can become locked while the form is open; there is then nothing
                    // left to draw.
                    Close();
                }
            }
        );
        RefreshUI();
        WhileOpen.OpenUISubView(
            UISubViewId.CommonTimeView,
            new CommonTimeViewParam(
                Lots.SignInOverTime,
                view => (countdown = view).AttachToParent(m_TransfTime),
                Texts.Get("Common/RefreshTime")
            )
        );
    }

    /// <summary>How far the bar is filled. Each step between two numbers has the same length.</summary>
    public static float GetProgressValue(int signInCount, IReadOnlyList<int> node)
    {
        // The numbers must be in ascending order, because the count of reached ones is also used
        // as the index of the next. With 3, 7, 14 and 5 lots, one is reached and 2 of the 4 lots
        // to the next are done: (1 + 2 / 4) / 3 = 0.5.
        int reached = node.Count(days => days <= signInCount);
        int last = reached > 0 ? node[reached - 1] : 0;
        // Handled first because node[reached] would be past the end. An empty list also lands here
        // and gives an empty bar.
        if (reached == node.Count)
        {
            return node.Count == 0 ? 0 : 1;
        }

        return (reached + (float)(signInCount - last) / (node[reached] - last)) / node.Count;
    }

    private static void OnBtnSignIn() => Lots.Notify_ACTIVITY_ROUTINE_SIGN_DRAW_LOTS(DailyLotKind.Today);

    private static void OnBtnFillSignIn()
    {
        // A balance that exactly equals the price is enough. Checking here gives the player a tip
        // instead of sending a request that can't be paid.
        if (UserDataManager.Instance.GetDiamond() < MissedDayPrice)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/YuBiInsufficient"));
        }
        else
        {
            Lots.Notify_ACTIVITY_ROUTINE_SIGN_DRAW_LOTS(DailyLotKind.Missed);
        }
    }

    private void RefreshUI()
    {
        m_TransfIconRewards.DestroyChildren();
        foreach (var (id, place) in Lots.ShowSignInRewardIDList.Zip(s_Places))
        {
            // Both places on the centre line, at heights 206 and 356, get the larger icon. The
            // exact comparison works because the value comes straight from s_Places.
            float size = place.X == 375 ? 124 : 106;
            // The second Bobbing value depends on the height, 1.606 at 206 and 1.912 at 512, so
            // icons at different heights don't move in step.
            m_TransfIconRewards.Add(
                UIExtension
                    .Gift(new CommonRewardInfo(id, 1), size, showsOne: false)
                    .CenteredAt(place.X, place.Y)
                    .Bobbing(9, 1.4f + place.Y * 0.001f)
            );
        }

        int drawn = Lots.SignInDayList.Count;
        m_TxtSignInDayCount.Value = Texts.Get("UI/DailyLot/DrawnSoFar", drawn);
        // The day number is compared as counted from 0: at 4, five lots are possible, so four
        // drawn means one was missed.
        bool isMissed = drawn < Lots.CurSignInDayNum + 1;
        // Exactly one of the three is active. Today's lot comes first, so a missed one can be
        // bought only after it has been drawn.
        m_ObjBtnSignIn.ActiveSelf = !Lots.IsTodayDrawn;
        m_ObjBtnFillSignIn.ActiveSelf = Lots.IsTodayDrawn && isMissed;
        m_ObjBtnAlreadySignIn.ActiveSelf = Lots.IsTodayDrawn && !isMissed;
        var gifts = Lots.SignInDayRewardRecevieData;
        // Gift i sits at (i + 1) / Count, so three gifts stand at 1/3, 2/3 and 1. That matches the
        // equal steps of GetProgressValue; change both together or the bar no longer meets its
        // gifts.
        m_ProgressBar.Show(
            GetProgressValue(drawn, [.. gifts.Select(static gift => gift.DayNum)]),
            gifts.Select(
                (gift, i) =>
                    (
                        (i + 1f) / gifts.Count,
                        gift.DayNum,
                        new CommonRewardInfo(gift.RewardItemId, gift.RewardItemQuantity),
                        gift.Status switch
                        {
                            0 => RewardState.Open,
                            1 => RewardState.Claimable,
                            _ => RewardState.Claimed,
                        },
                        (Action)(() => Lots.Notify_ACTIVITY_ROUTINE_SIGN_CUMULATIVE_REWARD(gift.DayNum))
                    )
            )
        );
    }
}
