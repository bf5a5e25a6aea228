/*
 * Shows one drum at a time, with a tab for each gear, its prizes at the sides and the draw button
 * below. OnOpen builds the tabs from the current data, OnSelectedBtn sets out the prizes of the
 * chosen drum, and RefreshView updates texts, bar and buttons. They share m_SelectedIndex, which
 * picks the gear. A draw goes from OnCanClickBtn to the activity, whose reply starts PlayEffect,
 * and m_IsTurning holds back RefreshView until the prize has been dealt with.
 */
using Activity;

namespace Vantry.Game;

/// <summary>Two lottery drums at different prices, with their prizes and the progress to the next draw.</summary>
public sealed class CumulativeRechargeView : ActivityUISubView
{
    private const float c_SheetHeight = 460;
    private const float c_GiftSize = 108;
    /// <summary>
    /// Taken off the pause after each flash, in seconds. c_Flashes times this has to stay below
    /// c_FirstDelay: 20 * 0.02 = 0.4 leaves a last pause of 0.1, while more than 25 flashes would
    /// make pauses negative.
    /// </summary>
    private const float c_DelayDecrease = 0.02f;
    private const float c_FirstDelay = 0.5f;
    private const float c_LandingDelay = 0.5f;
    private const int c_Flashes = 20;
    private const int c_Landings = 3;

    private readonly Figure m_Drum = PrizeFigures.Drum();
    private readonly UINode m_Rewards;
    private readonly UINode m_Final;
    private readonly UINode m_Tabs;
    private readonly Text m_RechargeTxt;
    private readonly Text m_BtnDescTxt;
    private readonly Text m_RechargeDescTxt;
    private readonly Bar m_BtnDescTxt2;
    private readonly TextButton m_BtnCanClick;
    private readonly TextButton m_BtnJump;
    private readonly TextButton m_BtnNotClick;
    /// <summary>
    /// Index into LotteryInfo and, since the order is the same, into ActivityPoolDetails.
    /// </summary>
    private int m_SelectedIndex;
    /// <summary>
    /// Set by PlayEffect and cleared by the callback in OnCanClickBtn. While it is true, no second
    /// draw starts and RefreshView does nothing.
    /// </summary>
    private bool m_IsTurning;

    public CumulativeRechargeView()
    {
        var page = Add(
            new ScenePage(
                Texts.Get("Function/CumulativeRecharge"),
                Scenery.Evening with
                {
                    Sky = Colors.Rgb(0x4A4F9E),
                    LowerSky = Colors.Rgb(0xF2A9B4),
                    HorizonHeight = 300,
                    Moon = -1,
                },
                c_SheetHeight
            )
            {
                Close = CloseForm,
            }
        );
        page.Add(TimeLeft().FromTopLeft(18, 24));
        page.Scene.With(
            ActivitySurfaces.WashingLine(130),
            new Rays(Theme.Lamp).FromTopLeft(45, 130, 660),
            new FigureView(m_Drum, 400, 400) { FigureHeight = 408 }.StandingAt(375, 770),
            new ElfView(Species.Sootsel, ElfBody.Gather, 190).StandingAt(100, 800),
            new ElfView(Species.Skeinlet, ElfBody.Cute, 190).StandingAt(656, 800),
            new UINode("Rewards").As(out m_Rewards).Stretched(),
            new UINode("Final").As(out m_Final).Stretched()
        );
        page.Overlay.Add(new UINode("Tabs").As(out m_Tabs).AtAnchor(0, 0, 56, c_SheetHeight - 6));
        // The three buttons share one rectangle, so RefreshView has to leave exactly one of them
        // active.
        page.Sheet.With(
            Ui.Text("", Role.Heading, 0.5f).As(out m_RechargeTxt).FromTopLeft(40, 30, 670, 40),
            Ui.Text("", Role.Soft, 0.5f).As(out m_RechargeDescTxt).FromTopLeft(40, 70, 670, 30),
            new Bar(Theme.Buy).As(out m_BtnDescTxt2).FromTopLeft(95, 108, 560, 34),
            Ui.Text("", Role.Soft).As(out m_BtnDescTxt).FromTopLeft(95, 150, 300, 32),
            new TextUnderline(Texts.Get("UI/CuRechargeOdds"), Ui.StyleOf(Role.Note) with { Color = Theme.Title })
                .Named("BtnOdds")
                .OnClicked(OpenTipsView)
                .FromTopLeft(575, 150, 80, 32),
            Ui.Button(Texts.Get("UI/CuRecharge/TurnDrum"), Theme.Buy, OnCanClickBtn)
                .Named("BtnDraw")
                .As(out m_BtnCanClick)
                .FromTopLeft(185, 196, 380, 82),
            Ui.Button(Texts.Get("UI/CuRecharge/ToShop"), Theme.Go, OnJumpBtn)
                .Named("BtnJump")
                .As(out m_BtnJump)
                .FromTopLeft(185, 196, 380, 82),
            Ui.Button(Texts.Get("UI/CuRecharge/EmptyToday"), Theme.Off, NotClickBtn)
                .Named("BtnNotClick")
                .As(out m_BtnNotClick)
                .FromTopLeft(185, 196, 380, 82)
        );
    }

    private static CumulativeRechargeActivity Activity => ActivityMgr.Instance.Get<CumulativeRechargeActivity>();

    /// <summary>
    /// Looked up anew at each use, because a push replaces ActivityInfo as a whole and a stored
    /// gear would go stale. It throws if there is no info or the index is past the end, which
    /// RefreshView checks beforehand.
    /// </summary>
    private RECHARGE_LOTTERY_INFO m_Info => Activity.ActivityInfo!.LotteryInfo[m_SelectedIndex];

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        Activity.SetSeen();
        // Cleared here so that a turn cut short by closing the page can't block the next visit.
        m_IsTurning = false;
        m_Drum.SetAnimation(PrizeFigures.Idle, loops: true, 0);
        var gears = Activity.ActivityInfo!.LotteryInfo;
        m_Tabs.DestroyChildren();
        // The icon number grows by two with each tab: Diamonds2 for the first, Diamonds4 for the
        // second.
        var tabs = m_Tabs.Add(
            Ui.SheetTabs(
                    0,
                    OnSelectedBtn,
                    [
                        .. gears.Select(
                            static (gear, i) => ($"Shop/Diamonds{i * 2 + 2}", Texts.Get("Common/YuanCount", gear.SingleDrawPrice))
                        ),
                    ]
                )
                .AtAnchor(0, 0)
        );
        // Tabs and gears are paired by position, so the toggles have to stand in the order in
        // which the gears were passed in.
        foreach (var (tab, gear) in tabs.Children.OfType<Toggle>().Zip(gears))
        {
            WhileOpen.OpenUISubView(
                UISubViewId.CommonRedDotUI,
                new CommonRedDotUIParam(tab, $"{gear.GearId}") { StartNode = Activity.RedDot, Corner = new Vector2(2, 2) }
            );
        }

        OnSelectedBtn(0);
    }

    private void OnSelectedBtn(int index)
    {
        // This has to come first, since m_Info below reads the gear through it.
        m_SelectedIndex = index;
        m_Rewards.DestroyChildren();
        m_Final.DestroyChildren();
        var prizes = m_Info.RewardData;
        for (int i = 0; i < prizes.Count; i++)
        {
            // Children are added in the order of RewardData, which lets PlayEffect find a prize's
            // node by its slot. Slot 0 stands at (78, 200), slot 1 at (672, 200) and slot 7 at
            // (672, 560).
            m_Rewards.Add(
                UIExtension
                    .Gift(new CommonRewardInfo(prizes[i].ItemId, prizes[i].ItemCount), c_GiftSize)
                    .CenteredAt(PlaceOf(i).X, PlaceOf(i).Y)
            );
        }

        int grand = m_Info.GrandPrizeId;
        m_Final.With(
            Ui.Hero(
                    UIExtension.Gift(new CommonRewardInfo(grand, 1), 120, showsOne: false).Bobbing(6, 1.8f),
                    (int)GameEntry.ConfigTable.Tables.GetItemQuality(grand),
                    170
                )
                .StandingAt(375, 300),
            Ui.Pill("", GameResourceMgr.GetResourceName(grand), 44).CenteredAt(375, 330)
        );
        RefreshView();
    }

    // Four prizes stand on each side, the best ones on top.
    private static Vector2 PlaceOf(int slot) => new(slot % 2 == 0 ? 78 : 672, 200 + slot / 2 * 120);

    protected override void RefreshView()
    {
        // The counts have already changed when the drum starts to turn, and showing them early
        // would run ahead of the animation. The last test covers a push with fewer gears than the
        // selected index needs.
        if (m_IsTurning || Activity.ActivityInfo is not { } info || info.LotteryInfo.Count <= m_SelectedIndex)
        {
            return;
        }

        var gear = m_Info;
        // Remaining draws come first. Without any, UsageCount decides: 5 of 5 used shows the
        // button for an empty day, 3 of 5 used shows the way to the shop.
        m_BtnCanClick.ActiveSelf = gear.RemainingAttempts > 0;
        m_BtnNotClick.ActiveSelf = gear.RemainingAttempts < 1 && gear.UsageCount >= gear.DrawCount;
        m_BtnJump.ActiveSelf = gear.RemainingAttempts < 1 && gear.UsageCount < gear.DrawCount;
        m_RechargeTxt.Value = Texts.Get(m_SelectedIndex == 0 ? "UI/CuRecharge/Note1" : "UI/CuRecharge/Note3", gear.GrandPrizeCount);
        m_RechargeDescTxt.Value = Texts.Get("UI/CuRecharge/SubTitle", gear.SingleDrawPrice);
        m_BtnDescTxt.Value = Texts.Get("UI/CuRecharge/Note4", gear.UsageCount, gear.DrawCount);
        // The part of today's purchases that counts towards the next draw. With a total of 70 and
        // a price of 30, paid is 10, the bar is a third full and 20 are missing. A price of 0
        // would throw here.
        int paid = info.TodayRechargeTotal % gear.SingleDrawPrice;
        m_BtnDescTxt2.FillAmount = (float)paid / gear.SingleDrawPrice;
        m_BtnDescTxt2.Caption = Texts.Get("UI/CuRecharge/Note2", gear.SingleDrawPrice - paid);
        // The bar disappears once the purchases cover all draws of the day: at a price of 30 and 5
        // draws, from 150 on.
        m_BtnDescTxt2.ActiveSelf = info.TodayRechargeTotal / gear.SingleDrawPrice < gear.DrawCount;
    }

    private void OnCanClickBtn()
    {
        if (!m_IsTurning)
        {
            // PlayEffect starts at once and returns its length, which ShowAfter gets as the delay.
            // If the page is no longer available when the reply arrives, the animation is skipped
            // and the delay is 0. RewardId counts from 1, slots from 0.
            Activity.C_ACTIVITY_RECHARGE_LOTTERY_LOTTERY(
                m_Info.GearId,
                reply =>
                    ShowAfter(
                        Available ? PlayEffect(reply.RewardId - 1) : 0,
                        reply.Resource,
                        () =>
                        {
                            // This has to precede RefreshView, which would otherwise return
                            // without updating anything.
                            m_IsTurning = false;
                            if (Available)
                            {
                                m_Drum.SetAnimation(PrizeFigures.Idle, loops: true, 0);
                                RefreshView();
                            }
                        }
                    )
            );
        }
    }

    // A light runs over the prizes, faster and faster, until it stops at the one that was drawn.
    private float PlayEffect(int won)
    {
        m_IsTurning = true;
        m_Drum.SetAnimation(PrizeFigures.Spin, loops: true, 0);
        float at = 0;
        float delay = c_FirstDelay;
        // All flashes are scheduled up front, with at as the time from now. The pauses shrink from
        // 0.48 to 0.1 seconds, so the 20 random flashes take 5.8 seconds, and the landings follow
        // at 5.8, 6.3 and 6.8.
        for (int i = 0; i < c_Flashes + c_Landings; i++)
        {
            // Declared inside the loop so that each delayed call keeps its own slot. The landings
            // all use the drawn prize, which therefore lights up three times.
            int slot = i < c_Flashes ? Random.Shared.Next(m_Info.RewardData.Count) : won;
            WhileOpen.Delay(
                at,
                () => WhileOpen.OpenUIEffect(GetEffectPath(slot), new UIEffectItemParam { parent = (UINode)m_Rewards.Children[slot] })
            );
            if (i < c_Flashes)
            {
                delay -= c_DelayDecrease;
                at += delay;
            }
            else
            {
                at += c_LandingDelay;
            }
        }

        // With the values above, at is 7.3 here, and the extra half second makes 7.8, one second
        // after the last landing.
        return at + c_LandingDelay;
    }

    /// <summary>
    /// Slots 0 and 1, the top pair, get a different ring from the rest. Any index but 0 uses the
    /// rings of the second drum, so index 1 with slot 5 gives RingSliverSmall.
    /// </summary>
    private string GetEffectPath(int slot) =>
        "Effect/CuRechargeEff/"
        + (m_SelectedIndex, slot) switch
        {
            (0, < 2) => "RingSliver",
            (0, _) => "RingBronze",
            (_, < 2) => "RingGold",
            _ => "RingSliverSmall",
        };

    private void OpenTipsView() => GameEntry.UI.OpenUIForm(UIFormId.DrawCardPoolDetailsForm, Activity.ActivityPoolDetails[m_SelectedIndex]);

    private static void OnJumpBtn() => ChannelListManager.Instance.JumpUIForm(UIFormId.ShopForm);

    private static void NotClickBtn() => TipsForm.ShowMessage(Texts.Get("UI/CuRecharge/Tips1"));
}
