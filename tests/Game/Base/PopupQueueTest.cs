/*
 * Checks when queued popups and reward forms come up, in which order they follow, and which taps
 * reach what lies before or behind them. Each test enters the island, and most wait for CanPopup
 * before they start; then they queue popups or open forms, let frames run through Hand, and look
 * at GameEntry.UI for what is open, loading or idle. Time is measured on Clock, which moves on
 * while Hand runs frames, so what a test asserts depends on the waits before it. Shortening a wait
 * can make a test pass without proving anything.
 */
using System.Numerics;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class PopupQueueTest : PlayTest
{
    /// <summary>
    /// Both points lie on one row, 60 apart, so a move from one to the other is a plain sideways
    /// drag.
    /// </summary>
    private static readonly Vector2 s_From = new(300, 700);
    private static readonly Vector2 s_To = new(360, 700);

    /// <summary>
    /// Six popups are queued out of order and four are expected: children 1 and 2, the announcement
    /// with child 0, and child 5. Child 3, which alone has a third argument, and child 4, whose
    /// reason is gone by then, must not come.
    /// </summary>
    [Fact]
    public void They_follow_one_another_by_their_rank_where_they_belong_and_while_there_is_a_reason()
    {
        EnterIsland();
        Hand.WaitFor("a quiet island", static () => GameEntry.UIPopupMgr.CanPopup);
        var queue = GameEntry.UIPopupMgr;
        bool isOver = false;
        // The queue is held while it is filled, so that the order of the calls below can't decide
        // what comes first.
        queue.SetPopupStatus(false);
        // It is added first but marked IsLast, and so it is expected after the announcement.
        queue.AddPopup(new UIPopupParams(UIFormId.GameplayDetailsForm, 5) { IsLast = true }, "Merge");
        queue.AddPopup(new UIPopupParams(UIFormId.AnnouncementForm));
        queue.AddPopup(new UIPopupParams(UIFormId.GameplayDetailsForm, 2), "Merge");
        queue.AddPopup(new UIPopupParams(UIFormId.GameplayDetailsForm, 1), "Merge");
        queue.AddPopup(new UIPopupParams(UIFormId.GameplayDetailsForm, 3, 2), "Merge");
        // The condition reads isOver when it is called, not now. It still holds while the popup is
        // added and fails once isOver is set, before the queue is let go.
        queue.AddPopup(new UIPopupParams(UIFormId.GameplayDetailsForm, 4) { IsStillNeeded = () => !isOver }, "Merge");
        // Child 2 of this form is already waiting, so it can't be added a second time.
        Assert.False(queue.CanAddPopup(new UIPopupParams(UIFormId.GameplayDetailsForm, 2)));
        isOver = true;
        queue.SetPopupStatus(true);
        queue.TryShowNextPopup();
        foreach (
            var (form, child) in ((UIFormId, int)[])
                [
                    (UIFormId.GameplayDetailsForm, 1),
                    (UIFormId.GameplayDetailsForm, 2),
                    (UIFormId.AnnouncementForm, 0),
                    (UIFormId.GameplayDetailsForm, 5),
                ]
        )
        {
            // Three of the four expected popups use the same form, so the form alone wouldn't tell
            // which of them is open; the child has to match as well.
            Hand.WaitFor($"{form} {child}", () => GameEntry.UI.HasUIForm(form) && queue.CurrentUIPopupParams?.ChildTypeId == child);
            GameEntry.UI.CloseUIForm(form);
        }

        // Children 3 and 4 would show up in these four seconds if the queue hadn't dropped them.
        Hand.Wait(4);
        Assert.True(GameEntry.UI.IsIdle(UIGroupId.Default));
        Assert.Null(queue.CurrentUIPopupParams);
    }

    /// <summary>
    /// The popup is added while a finger is down and has to wait for its release. Once it is there,
    /// a mask takes taps for a moment, and after 0.8 seconds its close button works.
    /// </summary>
    [Fact]
    public void Nothing_comes_below_a_finger_and_a_late_tap_reaches_neither_it_nor_the_map()
    {
        EnterIsland();
        Hand.WaitFor("a quiet island", static () => GameEntry.UIPopupMgr.CanPopup);
        Input.Press(0, s_From);
        // A frame runs between press and move, so that the game sees the finger go down at one
        // place before it is at another.
        Hand.RunFrame();
        Input.Move(0, s_To);
        GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(UIFormId.GameplayDetailsForm, 1), "Merge");
        Hand.Wait(2);
        Assert.True(GameEntry.UI.IsIdle(UIGroupId.Default));
        Input.Release(0, s_To);
        var form = Hand.WaitForNode(nameof(UIFormId.GameplayDetailsForm));
        // Picking at the centre of the form's first button finds the mask instead, so a tap that
        // comes now reaches neither the button nor the map behind the form.
        Assert.Equal("ClosingMask", Framework.Get<Pointers>().Pick(Hand.ScreenPointOf(form.GetInChildren<Button>()!))?.Name);
        Hand.Wait(0.8f);
        Hand.Tap("BtnClose");
        Hand.WaitFor("its end", static () => !GameEntry.UI.HasUIForm(UIFormId.GameplayDetailsForm));
    }

    /// <summary>
    /// Escape on the quiet island brings up a dialog, and a second Escape closes it. The popup that
    /// was added in between stays away for two seconds and comes after the dialog.
    /// </summary>
    [Fact]
    public void Nothing_comes_below_a_question_but_after_it()
    {
        EnterIsland();
        Hand.WaitFor("a quiet island", static () => GameEntry.UIPopupMgr.CanPopup);
        Hand.Press(Key.Escape);
        Hand.WaitForNode(nameof(UIFormId.DialogForm));
        GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(UIFormId.GameplayDetailsForm, 1), "Merge");
        Hand.Wait(2);
        Assert.True(GameEntry.UI.IsIdle(UIGroupId.Default));
        Hand.Press(Key.Escape);
        Hand.WaitForNode(nameof(UIFormId.GameplayDetailsForm));
    }

    [Fact]
    public void What_would_come_while_clouds_gather_comes_on_the_other_map()
    {
        EnterIsland();
        Hand.WaitFor("a quiet island", static () => GameEntry.UIPopupMgr.CanPopup);
        MapMgr.Instance.ChangeMap(Map.Cloudrow);
        // No frame has run since ChangeMap, so the popup is queued while the change is under way.
        // It must outlast the change and come up once the other map's main form is there.
        GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(UIFormId.GameplayDetailsForm, 1), "Merge");
        Hand.WaitFor("the street", static () => GameEntry.UI.HasUIForm(UIFormId.MockMainForm));
        Hand.WaitForNode(nameof(UIFormId.GameplayDetailsForm));
    }

    /// <summary>
    /// Two arrivals on the island are checked. In the first, an item can be dragged at once while a
    /// popup waits; in the second, a form opened early keeps the buttons around the map away until
    /// it is closed.
    /// </summary>
    [Fact]
    public void A_new_map_takes_touches_as_soon_as_its_view_stands_still_and_nothing_comes_between_them()
    {
        EnterIslandWith((210101, -16, 13));
        Hand.GoTo(Map.Cloudrow);
        // The island is left and entered with a form before it.
        GameEntry.UI.OpenUIForm(UIFormId.SettingForm);
        Hand.Wait(2);
        Arrive();
        GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(UIFormId.GameplayDetailsForm, 1), "Merge");
        // The camera is centred on the item, so that both ends of the one-tile drag are on the
        // screen.
        GameEntry.CameraManager.SetCamera(GameUtility.GetTileV2PosByCoord(-16, 13));
        Hand.Drag(ScreenPointOf(-16, 13), ScreenPointOf(-15, 13));
        Assert.NotNull(ItemAt(-15, 13));
        // The buttons come meanwhile.
        double moved = Clock.Now;
        Hand.WaitFor("what waits", static () => GameEntry.UI.IsOpenOrLoading(UIFormId.GameplayDetailsForm));
        // The popup was queued before the drag, yet it comes 1.4 to 2 seconds after the drag's
        // end: the wait counts from the last touch, not from the moment of adding.
        Assert.InRange(Clock.Now - moved, 1.4, 2);
        Hand.WaitForNode(nameof(UIFormId.GameplayDetailsForm));
        GameEntry.UI.CloseUIForm(UIFormId.GameplayDetailsForm);

        // A form that is opened before the buttons have come: they come after it.
        Hand.GoTo(Map.Cloudrow);
        Arrive();
        Hand.Open(UIFormId.SettingForm);
        // The check runs in each frame for two seconds, so that even a short appearance is caught.
        // The button may be missing or lie at or beyond the left edge, where X isn't above 0.
        for (double end = Clock.Now + 2; Clock.Now < end; )
        {
            Hand.RunFrame();
            Assert.False(Hand.Find("m_BtnHideUI") is { } eyes && Hand.ScreenPointOf(eyes).X > 0);
        }

        GameEntry.UI.CloseUIForm(UIFormId.SettingForm);
        Hand.Tap("m_BtnHideUI");

        // The 0.55 seconds count from the first frame in which the island's main form exists. They
        // end before the buttons have come, which both callers rely on.
        void Arrive()
        {
            MapMgr.Instance.ChangeMap(Map.Island);
            Hand.WaitFor("the island", static () => GameEntry.UI.HasUIForm(UIFormId.MergeMainForm));
            for (double end = Clock.Now + 0.55; Clock.Now < end; )
            {
                Hand.RunFrame();
            }
        }
    }

    /// <summary>
    /// Closing the settings brings up m_ClickMask, which keeps taps from the buttons while they
    /// return. It has to be gone within 0.35 seconds of being found.
    /// </summary>
    [Fact]
    public void The_buttons_around_the_map_take_taps_as_soon_as_they_are_back()
    {
        EnterIsland();
        Hand.WaitFor("a quiet island", static () => GameEntry.UIPopupMgr.CanPopup);
        Hand.Open(UIFormId.SettingForm);
        Hand.Wait(2);
        GameEntry.UI.CloseUIForm(UIFormId.SettingForm);
        Hand.WaitForNode("m_ClickMask");
        double begun = Clock.Now;
        Hand.WaitFor("the buttons", static () => Hand.Find("m_ClickMask") == null);
        Assert.InRange(Clock.Now - begun, 0, 0.35);
    }

    [Fact]
    public void What_waits_behind_a_form_follows_it_at_once_even_if_the_player_taps_on()
    {
        EnterIsland();
        Hand.WaitFor("a quiet island", static () => GameEntry.UIPopupMgr.CanPopup);
        Hand.Open(UIFormId.SettingForm);
        // Only when CanPopup has turned false does the popup really wait behind the settings;
        // added earlier, it could come up at once.
        Hand.WaitFor("no more news", static () => !GameEntry.UIPopupMgr.CanPopup);
        GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(UIFormId.GameplayDetailsForm, 1), "Merge");
        GameEntry.UI.CloseUIForm(UIFormId.SettingForm);
        double closed = Clock.Now;
        // Each turn taps and then lets 0.2 seconds pass, so about seven taps fit into the 1.4
        // seconds allowed. Taps that kept putting the popup off would break the limit.
        while (!GameEntry.UI.IsOpenOrLoading(UIFormId.GameplayDetailsForm))
        {
            Hand.TapImmediately(s_From);
            Hand.Wait(0.2f);
            Assert.InRange(Clock.Now - closed, 0, 1.4);
        }
    }

    /// <summary>
    /// A popup waits while touches follow each other 1.3 seconds apart, and comes within two
    /// seconds after the last one.
    /// </summary>
    [Fact]
    public void Nothing_comes_between_moves_that_follow_one_another()
    {
        EnterIsland();
        Hand.WaitFor("a quiet island", static () => GameEntry.UIPopupMgr.CanPopup);
        Input.Press(0, s_From);
        Pass(0.1f);
        GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(UIFormId.GameplayDetailsForm, 1), "Merge");
        // One turn takes 1.3 seconds without a finger and 0.1 with one, so three take 4.2 seconds.
        // That is far longer than the final wait of 2, so the popup can only stay away if each
        // touch starts its wait anew.
        for (int move = 0; move < 3; move++)
        {
            Input.Release(0, s_From);
            Pass(1.3f);
            Assert.False(GameEntry.UI.IsOpenOrLoading(UIFormId.GameplayDetailsForm));
            Input.Press(0, s_From);
            Pass(0.1f);
        }

        Input.Release(0, s_From);
        Pass(2);
        Assert.True(GameEntry.UI.IsOpenOrLoading(UIFormId.GameplayDetailsForm));

        void Pass(float seconds)
        {
            for (double end = Clock.Now + seconds; Clock.Now < end; )
            {
                Hand.RunFrame();
            }
        }
    }

    /// <summary>
    /// The gains are asked for while the story or level form is open. They must neither open nor
    /// load for two seconds, and must come by themselves once that form is closed.
    /// </summary>
    [Theory]
    [InlineData(UIFormId.PlotStoryForm)]
    [InlineData(UIFormId.PlayerLevelUpForm)]
    public void Gains_wait_until_a_story_or_a_new_level_is_read(UIFormId teller)
    {
        EnterIsland();
        Hand.Open(teller);
        RewardInfoManager.OpenRewardInfo([new CommonRewardInfo(1, 5)]);
        Hand.Wait(2);
        Assert.False(GameEntry.UI.IsOpenOrLoading(UIFormId.RewardInfoForm));
        GameEntry.UI.CloseUIForm(teller);
        Hand.WaitForNode(nameof(UIFormId.RewardInfoForm));
    }

    /// <summary>
    /// Both taps hit the item shown among the gains, 0.2 seconds apart. The group must be idle
    /// afterwards, which also rules out that a tap on the item opened another form.
    /// </summary>
    [Fact]
    public void Two_quick_taps_end_the_gains_even_on_a_thing()
    {
        EnterIsland();
        RewardInfoManager.OpenRewardInfo([new CommonRewardInfo(210101, 1)]);
        var place = Hand.ScreenPointOf(Hand.WaitForNode("Item"));
        Hand.Wait(0.4f);
        Hand.TapAt(place);
        Hand.Wait(0.2f);
        Hand.TapImmediately(place);
        Hand.Wait(1);
        Assert.True(GameEntry.UI.IsIdle(UIGroupId.Default));
    }

    [Fact]
    public void Whoever_plays_on_neednt_close_ordinary_gains_first()
    {
        EnterIslandWith((210101, -16, 13));
        GameEntry.CameraManager.SetCamera(GameUtility.GetTileV2PosByCoord(-16, 13));
        RewardInfoManager.OpenRewardInfo([new CommonRewardInfo(1, 5)]);
        Hand.WaitForNode("Item");
        Hand.Wait(0.5f);
        Hand.Drag(ScreenPointOf(-16, 13), ScreenPointOf(-15, 13));
        // Both tiles are checked: the item has to arrive at the new one and be gone from the old
        // one.
        Hand.WaitFor("the shell at its new place", static () => ItemAt(-15, 13) != null && ItemAt(-16, 13) == null);
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
    }

    /// <summary>
    /// A drag across the open letter doesn't close it; its continue button does. Right after that,
    /// a mask stops taps on the map and on the returning buttons, but a drag already moves the
    /// item.
    /// </summary>
    [Fact]
    public void Whoever_plays_on_neednt_wait_until_the_buttons_are_back_after_a_letter()
    {
        const int label = 270801;
        EnterIslandWith((210101, -16, 13));
        Hand.WaitFor("a quiet island", static () => GameEntry.UIPopupMgr.CanPopup);
        // The place is noted while the island is quiet, because the button moves when the letter
        // comes and goes.
        var button = Hand.ScreenPointOf(Hand.WaitForNode("m_BtnHideUI"));
        GameEntry.UI.OpenUIForm(UIFormId.PlotStoryForm, new PlotStoryParams(PlotStoryMode.OnItsOwn, label));
        Hand.WaitForNode(nameof(UIFormId.PlotStoryForm));
        Hand.Wait(7);
        // A drag was meant for the island.
        Hand.Drag(ScreenPointOf(-16, 13), ScreenPointOf(-15, 13));
        Assert.True(GameEntry.UI.HasUIForm(UIFormId.PlotStoryForm));
        Hand.Tap("m_BtnContinue");
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.PlotStoryForm));
        // A tap that was still meant for the letter reaches nothing, nor does one on a button that moves.
        Assert.Equal("m_ClickMask", Framework.Get<Pointers>().Pick(ScreenPointOf(-16, 13))?.Name);
        Hand.Wait(0.25f);
        Assert.Equal("m_ClickMask", Framework.Get<Pointers>().Pick(button)?.Name);
        // The mask was still picked just before, so this drag begins below it and shows that it
        // holds back taps only.
        Hand.Drag(ScreenPointOf(-16, 13), ScreenPointOf(-15, 13));
        Hand.WaitFor("the shell at its new place", static () => ItemAt(-15, 13) != null && ItemAt(-16, 13) == null);
    }

    [Fact]
    public void A_tap_beside_gains_that_have_just_come_goes_where_it_was_meant()
    {
        EnterIsland();
        Hand.Open(UIFormId.SettingForm);
        Hand.Wait(1);
        RewardInfoManager.OpenRewardInfo([new CommonRewardInfo(1, 5)]);
        // The close button is taken from the settings, which lie behind the gains. The tap on it
        // has to close the settings and leave the gains open.
        var cross = Hand.WaitForNode(nameof(UIFormId.SettingForm)).GetInChildren<CloseButton>()!;
        Hand.WaitForNode(nameof(UIFormId.RewardInfoForm));
        Hand.TapAt(Hand.ScreenPointOf(cross));
        Hand.WaitFor("the end of the settings", static () => !GameEntry.UI.HasUIForm(UIFormId.SettingForm));
        Assert.True(GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
    }

    [Fact]
    public void Ordinary_gains_make_way_for_what_comes_with_them()
    {
        EnterIsland();
        RewardInfoManager.OpenRewardInfo([new CommonRewardInfo(1, 5)]);
        Hand.WaitForNode("Item");
        Hand.Wait(1.5f);
        // The gains are still there after 1.5 seconds without a popup, so it is the popup added
        // next that makes them leave.
        Assert.True(GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
        GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(UIFormId.GameplayDetailsForm, 1), "Merge");
        Hand.WaitForNode(nameof(UIFormId.GameplayDetailsForm));
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
    }

    /// <summary>
    /// Nobody taps the gains here. The settings below them are closed, and the gains still have to
    /// end without help.
    /// </summary>
    [Fact]
    public void Ordinary_gains_leave_by_themselves_even_without_the_page_that_brought_them()
    {
        EnterIsland();
        Hand.Open(UIFormId.SettingForm);
        Hand.Wait(1);
        RewardInfoManager.OpenRewardInfo([new CommonRewardInfo(1, 5)]);
        Hand.WaitForNode(nameof(UIFormId.RewardInfoForm));
        GameEntry.UI.CloseUIForm(UIFormId.SettingForm);
        Hand.WaitFor("their end", static () => !GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
    }

    /// <summary>
    /// The second form opens from the end of the first. A tap where the skip button was must not
    /// close it, while one on its close button right afterwards must, so the place of a tap matters
    /// and not only its time.
    /// </summary>
    [Fact]
    public void A_double_click_that_ends_a_form_doesnt_reach_the_one_that_follows_but_a_quick_hand_does()
    {
        EnterIsland();
        Hand.WaitFor("a quiet island", static () => GameEntry.UIPopupMgr.CanPopup);
        GameEntry.UI.OpenUIForm(
            UIFormId.PlotStoryForm,
            new PlotStoryParams(PlotStoryMode.OnItsOwn, 270102)
            {
                OnCloseComplete = static () => GameEntry.UI.OpenUIForm(UIFormId.GameplayDetailsForm, "Merge"),
            }
        );
        // The place is noted before the tap, since the button goes away with its form.
        var place = Hand.ScreenPointOf("m_ObjSkipBtn");
        Hand.Tap("m_ObjSkipBtn");
        var form = Hand.WaitForNode(nameof(UIFormId.GameplayDetailsForm));
        Hand.TapImmediately(place);
        Assert.True(GameEntry.UI.HasUIForm(UIFormId.GameplayDetailsForm));
        Hand.TapImmediately(Hand.ScreenPointOf(form.GetInChildren<CloseButton>()!));
        Hand.WaitFor("its end", static () => !GameEntry.UI.HasUIForm(UIFormId.GameplayDetailsForm));
    }

    /// <summary>
    /// The form on top ends without a tap. A tap that follows at once on the settings' close
    /// button, now uncovered, does nothing; the same tap half a second later closes them.
    /// </summary>
    [Fact]
    public void Nor_does_the_tap_on_a_form_that_has_just_gone_reach_what_was_behind_it()
    {
        EnterIsland();
        Hand.WaitFor("a quiet island", static () => GameEntry.UIPopupMgr.CanPopup);
        var below = Hand.Open(UIFormId.SettingForm);
        Hand.Wait(1);
        // This is measured before the second form covers the settings, so that the tap can follow
        // its end without delay.
        var button = Hand.ScreenPointOf(below.GetInChildren<CloseButton>()!);
        GameEntry.UI.OpenUIForm(UIFormId.ElfMergeForm, new ElfMergeFormParam([100502], static () => { }));
        Hand.WaitForNode(nameof(UIFormId.ElfMergeForm));
        Hand.WaitFor("its end", static () => !GameEntry.UI.HasUIForm(UIFormId.ElfMergeForm));
        Hand.TapImmediately(button);
        Hand.Wait(0.5f);
        Assert.True(below.Active);
        Hand.TapAt(button);
        Hand.WaitFor("its end", () => !below.Active);
    }
}
