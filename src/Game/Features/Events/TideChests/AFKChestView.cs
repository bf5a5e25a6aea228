/*
 * Builds the chest page once in its constructor and then refills it from the activity's info,
 * which holds the number of chests, the start of the wait and today's openings. OnOpen starts the
 * countdown tick and follows the event for new chests, and RefreshView decides which of the three
 * buttons shows. Both opening buttons share the canClick cooldown and end in ClaimChest, the
 * advert one only after the video. The reply runs GetRewardHandle, which plays the opening or, if
 * that is skipped or the page is no longer available, shows the contents at once.
 */
using CommonMap;

namespace Vantry.Game;

/// <summary>The beach with the chests: their possible contents, their number, and when the next one arrives.</summary>
public sealed class AFKChestView : ActivityUISubView
{
    private const float c_CoolDown = 1;
    /// <summary>
    /// Longer than the 1.1 that Open takes in DriftboxBody, so the chest stands open for a while
    /// before its contents are shown.
    /// </summary>
    private const float c_OpeningTime = 3;
    private const float c_ShrinkTime = 0.3f;
    private const float c_StepX = 140;

    private readonly Figure m_Chest = DriftboxBody.Create();
    /// <summary>
    /// What shrinks away while the chest opens: the floating contents and the panel with the
    /// buttons. The chest, the boat and the elves stay.
    /// </summary>
    private readonly UINode[] scaleObjs;
    private readonly UINode effParent;
    private readonly Surface m_Count;
    private readonly Text countDownTxt;
    private readonly Text m_TxtFree;
    private readonly Check jumpAnima;
    private readonly TextButton getRewardBtn;
    private readonly TextButton adBtn;
    private readonly TextButton noTimesBtn;
    /// <summary>
    /// Shared by both opening buttons, so a tap on one also blocks the other until the cooldown
    /// ends.
    /// </summary>
    private bool canClick = true;

    public AFKChestView()
    {
        var page = Add(
            new ScenePage(Texts.Get("Function/AFKChest"), Scenery.Shore with { HorizonHeight = 520 }, Foot) { Close = CloseForm }
        );
        page.Scene.With(
            new SpriteView(Sprites.Get("Thing/Boat"), 1.3f).FromTopLeft(628, 536),
            new Rays(Theme.Lamp).FromTopLeft(135, 340, 480),
            new FigureView(m_Chest, 400, 520).StandingAt(375, 806),
            new UINode("Effect", 1, 1).As(out effParent).CenteredAt(375, 640),
            new ElfView(Species.Shellaby, ElfBody.Gather, 220).StandingAt(104, 800),
            new ElfView(Species.Finnikin, ElfBody.Cute, 220).StandingAt(652, 800)
        );
        List<UINode> items = [];
        var rows = GameEntry.ConfigTable.Tables.DTAFKChest.DataList;
        for (int i = 0; i < rows.Count; i++)
        {
            // Only the first reward of a group gets a bubble, so a row's group must hold at least
            // one.
            var gift = RewardInfoManager.GetRewardInfoByRewardGroupId(rows[i].Reward)[0];
            // The contents float in two arcs above the chest.
            bool isUpper = i < rows.Count / 2;
            int at = isUpper ? i : i - rows.Count / 2;
            int all = isUpper ? rows.Count / 2 : rows.Count - rows.Count / 2;
            // Centres an arc on x = 375. With 7 rows the upper arc holds 3 bubbles at 235, 375 and
            // 515, and the lower one holds 4 at 165, 305, 445 and 585.
            float x = 375 + (at - (all - 1) / 2f) * c_StepX;
            // Distance from the middle in steps. Its square pushes the outer bubbles down: 14 at
            // one step, 31.5 at one and a half.
            float arc = MathF.Abs(at - (all - 1) / 2f);
            var bubble = new Button("Item").With(
                new Image(Sprites.Get("Map/bubble")).Stretched(),
                UIExtension.ItemPicture(gift.configId, 66).AtAnchor(0.5f, 0.5f, 0, 4),
                Ui.OutlinedText(GameResourceMgr.GetResourceNumText(gift.configId, gift.Count), 22, Theme.Ink)
                    .Sized(90, 28)
                    .AtAnchor(0.5f, 0, 0, 2)
            );
            // The variable gift is declared inside the loop, so each handler keeps the item of its
            // own bubble.
            bubble.Clicked += () => GameEntry.UI.OpenItemAccessForm(gift.configId);
            items.Add(page.Scene.Add(bubble.FromTopLeft(x - 56, (isUpper ? 150 : 282) + arc * arc * 14, 112).Bobbing(8, 1.4f + i * 0.2f)));
        }

        scaleObjs =
        [
            .. items,
            page.Scene.Add(
                new UINode("Below")
                    .FromTopLeft(75, 826, 600, 330)
                    .With(
                        Ui.Pill("Activity/Icon/AFKChest", "", 54).As(out m_Count).FromTopLeft(200, 0, 200, 54),
                        Ui.Text("", Role.Note, 0.5f).As(out countDownTxt).FromTopLeft(0, 62, 600, 32),
                        // The advert's button has a place of its own, so that quick taps can't start an advert.
                        Ui.Button(Texts.Get("Common/Btn/OpenIt"), Theme.Buy, GetRewardOnClick)
                            .As(out getRewardBtn)
                            .FromTopLeft(0, 108, 290, 96),
                        Ui.Button(Texts.Get("UI/AFKChest/OpenForAdvert"), Theme.Calm, ADOnClick, AdMgr.Sign)
                            .As(out adBtn)
                            .FromTopLeft(310, 108, 290, 96),
                        Ui.Text("", Role.Body, 0.5f).As(out m_TxtFree),
                        Ui.Button(Texts.Get("UI/AFKChest/WaitForTide"), Theme.Stone, OverTimesOnClick)
                            .As(out noTimesBtn)
                            .FromTopLeft(110, 108, 380, 96),
                        new Check(Texts.Get("UI/AFKChest/SkipOpening")).As(out jumpAnima).AtAnchor(0.5f, 0, 0, 76)
                    )
            ),
        ];
        foreach (var node in scaleObjs)
        {
            // The objects shrink and grow around their centres.
            node.Pivot = new Vector2(0.5f);
            // Makes up for the new pivot, so that nothing moves on screen: the panel of 600 by 330
            // shifts by (300, -165).
            node.AnchoredPosition = node.AnchoredPosition + node.SizeDelta / 2 * new Vector2(1, -1);
        }

        page.Add(Help("AFKChest"));
        jumpAnima.Changed += static isOn => SettingManager.AFKChestAnima = isOn;
    }

    private static AFKChestActivity Activity => ActivityMgr.Instance.Get<AFKChestActivity>();

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // A cooldown cut short by closing the page must not leave the buttons dead when it opens
        // again.
        canClick = true;
        jumpAnima.SetSilently(SettingManager.AFKChestAnima);
        m_Chest.SetAnimation(DriftboxBody.Idle, loops: true, 0);
        WhileOpen.Repeat(1, CountDownTimer);
        WhileOpen.Follow<AFKChestReRefreshEventArgs>(RefreshView);
        RefreshView();
    }

    protected override void RefreshView()
    {
        // The activity's info must have been loaded before the page is refreshed.
        var info = Activity.ActivityInfo!;
        var constants = GameEntry.ConfigTable.Tables.DTGlobalConstant.Data;
        m_Count.GetInChildren<Text>()!.Value = $"{info.Count}/{constants.AFKChestMax}";
        bool isThere = info.Count > 0;
        // With a limit of 3, the openings are free while TodayCount is 0 to 2; from 3 on the
        // advert button takes over.
        bool isFree = info.TodayCount < constants.AFKChestAdsCount;
        noTimesBtn.ActiveSelf = !isThere;
        getRewardBtn.ActiveSelf = isThere && isFree;
        adBtn.ActiveSelf = isThere && !isFree;
        m_TxtFree.ActiveSelf = isThere;
        m_TxtFree.Value = Texts.Get(
            "UI/Overview/MagnetTips1",
            Math.Max(0, constants.AFKChestAdsCount - info.TodayCount),
            constants.AFKChestAdsCount
        );
        // The text fills the half of the row that the visible button leaves empty: the right one
        // beside the free button, the left one beside the advert's.
        m_TxtFree.FromTopLeft(isFree ? 310 : 0, 108, 290, 96);
        CountDownTimer();
    }

    private void CountDownTimer()
    {
        // Covers both missing info and a StartAt of 0, which means that no chest is on its way.
        if (Activity.ActivityInfo is not { StartAt: > 0 } info)
        {
            countDownTxt.Value = "";
            return;
        }

        int arrival = info.StartAt + GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.AFKChestTime;
        countDownTxt.Value = Texts.Get("UI/AFKChest/Tips1", TimeUtility.FormatNowLeftTime_DayCh(arrival));
    }

    private void GetRewardOnClick()
    {
        if (TryStartCooldown())
        {
            ClaimChest(false);
        }
    }

    private void ADOnClick()
    {
        if (TryStartCooldown())
        {
            // The cooldown is already running here. If isSeen is false, nothing is claimed and the
            // chest stays.
            GameEntry.AdMgr.ShowRewardedVideo(
                "AFKChest",
                isSeen =>
                {
                    if (isSeen)
                    {
                        ClaimChest(true);
                    }
                }
            );
        }
    }

    private void OverTimesOnClick() => GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.NoChestYet);

    private bool TryStartCooldown()
    {
        if (!canClick)
        {
            return false;
        }

        canClick = false;
        WhileOpen.Delay(c_CoolDown, () => canClick = true);
        return true;
    }

    private void ClaimChest(bool isForAdvert) =>
        Activity.C_ACTIVITY_AFK_CHEST_GET_REWARD(
            isForAdvert,
            resource =>
            {
                // The result is logged as 2 for an advert and 1 for a free opening.
                ThinkingAnalyticsMgr.AFKChestResult(isForAdvert ? 2 : 1);
                GetRewardHandle(resource);
            }
        );

    private void GetRewardHandle(RESOURCE resource)
    {
        // The reply can come after the page was left, and then there is nothing to animate, but
        // the player must still see the contents.
        if (!Available || jumpAnima.IsOn)
        {
            RewardInfoManager.Show(resource, null);
            return;
        }

        // Kept in a local, so that Show gives back the same form that was masked here.
        var form = m_ViewParam.ActivityContainerForm;
        form.SetUIOut();
        form.SetMask(true);
        Scale(0);
        m_Chest.SetAnimation(DriftboxBody.Open, loops: false, 0);
        UGuiForm.PlayUISound(SoundId.Chest);
        WhileOpen.OpenUIEffect("Effect/AFKChest/AFKChestOpenEff", new UIEffectItemParam { parent = effParent });
        // Show is registered twice, for the end of the page and for the end of the delay. The flag
        // lets only the first call through; without it, closing the page after the animation would
        // show the contents again.
        bool isShown = false;
        // If the player leaves the page during the animation, the contents are shown at once.
        WhileOpen.OnEnd(Show);
        WhileOpen.Delay(c_OpeningTime, Show);

        void Show()
        {
            if (!isShown)
            {
                isShown = true;
                // Undoes each step taken before the animation, so a change to one side needs its
                // counterpart here.
                m_Chest.SetAnimation(DriftboxBody.Idle, loops: true, 0);
                Scale(1);
                form.SetUIIn();
                form.SetMask(false);
                RewardInfoManager.Show(resource, null);
            }
        }
    }

    private void Scale(float scale)
    {
        foreach (var node in scaleObjs)
        {
            node.ScaleTo(scale, c_ShrinkTime);
        }
    }
}
