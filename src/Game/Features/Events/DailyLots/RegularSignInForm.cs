namespace Vantry.Game;

/// <summary>Draws the lot of the day, and shows the rewards for the number of lots.</summary>
public sealed class RegularSignInForm : UGuiForm
{
    private static readonly Vector2[] s_Places =
        [new(375, 206), new(222, 262), new(528, 262), new(104, 372), new(646, 372), new(84, 512), new(666, 512), new(375, 356)];

    private UINode m_TransfIconRewards = null!;
    private UINode m_TransfTime = null!;
    private UINode m_ObjBtnSignIn = null!;
    private UINode m_ObjBtnFillSignIn = null!;
    private UINode m_ObjBtnAlreadySignIn = null!;
    private Text m_TxtSignInDayCount = null!;
    private GiftWay m_ProgressBar = null!;

    private static RegularSignInMgr Lots => RegularSignInMgr.Instance;
    private static int FillPrice => GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.ReSignInPrize;

    protected override UINode Build()
    {
        var place = new Place(Texts.Say("帽子里的签"), Scenery.Hollow with { Depth = 240 }, 452) { Close = Close };
        place.Stage.With(new Rays(Theme.Lamp).Put(75, 250, 600), new ElfView("1012", ElfBody.Cute, 220).Stand(112, 884), new ElfView("1016", ElfBody.Cute, 220).Stand(640, 884),
            new Standee(Sprites.Get("Event/Hat"), 2.9f).Put(375, 862), new UINode("Rewards").As(out m_TransfIconRewards).Over());
        place.Add(new UINode("Time").As(out m_TransfTime).Put(215, 92, 320, 40));
        var help = place.Add(new RoundButton("UserInfo/help", "", Theme.PaperLine, 56) { Name = "BtnTips" }.At(0, 1, 22, -26));
        help.Clicked += static () => GameEntry.UI.OpenUIForm(UIFormId.PrizePoolDetailsForm);
        place.Sheet.With(Ui.Text("", Role.Heading, 0.5f).As(out m_TxtSignInDayCount).Put(40, 32, 670, 42), new GiftWay(610).As(out m_ProgressBar).Put(58, 84),
            Ui.Text(Texts.Say("每天一签，漏掉的可以补，{0}玉璧一签", FillPrice), Role.Soft, 0.5f).Put(40, 258, 670, 32));
        place.Act(Ui.Box(420, 90, Ui.Button(Texts.Say("抽今天的签"), Theme.Buy, OnBtnSignIn).As(out m_ObjBtnSignIn).Over(),
            Ui.Button($"{FillPrice}{Texts.Get("Common/Btn/ReSignIn")}", Theme.Buy, OnBtnFillSignIn, UIExtension.GetUIEntityAssetName((int)CurrencyType.Diamond)).As(out m_ObjBtnFillSignIn).Over(),
            Ui.Text(Texts.Say("今天的抽过了，明天还有"), Role.Heading, 0.5f).As(out m_ObjBtnAlreadySignIn).Over()));
        return place;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        RegularSignInMgr.SetSeen();
        CommonTimeView? countdown = null;
        WhileOpen.Follow(static it => Lots.Changed += it, static it => Lots.Changed -= it, () =>
        {
            if (Lots.m_FunctionIsUnlocked)
            {
                // One period may follow the other.
                countdown?.UpdateTimeStamp(Lots.SignInOverTime, Texts.Get("Common/RefreshTime"));
                RefreshUI();
            }
            else
            {
                Close();
            }
        });
        RefreshUI();
        WhileOpen.OpenUISubView(UISubViewId.CommonTimeView,
            new CommonTimeViewParam(Lots.SignInOverTime, view => (countdown = view).PlaceIn(m_TransfTime), Texts.Get("Common/RefreshTime")));
    }

    /// <summary>How far the bar is filled. Each step between two numbers has the same length.</summary>
    public static float GetProgressValue(int signInCount, IReadOnlyList<int> node)
    {
        int reached = node.Count(days => days <= signInCount);
        int last = reached > 0 ? node[reached - 1] : 0;
        return node.Count == 0 ? 0 : reached == node.Count ? 1 : (reached + (float)(signInCount - last) / (node[reached] - last)) / node.Count;
    }

    private static void OnBtnSignIn() => Lots.Notify_ACTIVITY_ROUTINE_SIGN_DRAW_LOTS(DailyLotKind.Today);

    private static void OnBtnFillSignIn()
    {
        if (UserDataManager.Instance.GetDiamond() < FillPrice)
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
            float size = place.X == 375 ? 124 : 106;
            m_TransfIconRewards.Add(UIExtension.Gift(new CommonRewardInfo(id, 1), size, showsOne: false).Mid(place.X, place.Y).Afloat(9, 1.4f + place.Y * 0.001f));
        }

        int drawn = Lots.SignInDayList.Count;
        m_TxtSignInDayCount.Value = Texts.Say("已抽{0}签", drawn);
        bool isMissed = drawn < Lots.CurSignInDayNum + 1;
        m_ObjBtnSignIn.ActiveSelf = !Lots.IsTodayDrawn;
        m_ObjBtnFillSignIn.ActiveSelf = Lots.IsTodayDrawn && isMissed;
        m_ObjBtnAlreadySignIn.ActiveSelf = Lots.IsTodayDrawn && !isMissed;
        var gifts = Lots.SignInDayRewardRecevieData;
        m_ProgressBar.Show(GetProgressValue(drawn, [.. gifts.Select(static gift => gift.DayNum)]), gifts.Select((gift, i) => ((i + 1f) / gifts.Count, gift.DayNum,
            new CommonRewardInfo(gift.RewardItemId, gift.RewardItemQuantity), gift.Status switch { 0 => Progress.Open, 1 => Progress.Ready, _ => Progress.Claimed },
            (Action)(() => Lots.Notify_ACTIVITY_ROUTINE_SIGN_CUMULATIVE_REWARD(gift.DayNum)))));
    }
}
