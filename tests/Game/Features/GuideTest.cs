/*
 * Plays the guides, from a new player's first merge to the hints that a full purse or a minute's
 * rest brings, and checks when each begins, ends, counts as played or comes again. Tests of the
 * first lessons come in through EnterAsNew, which returns with the finger showing; many of the
 * others use EnterWithGuides and then begin the guide they need with ShowGuide or CheckGuide. What
 * they read is the state of the one GuideManager: the current guide and step, whether a guide is
 * running, and which ones were played. Positions in a step are places on the board and become
 * points on the screen through ScreenPointOf.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class GuideTest : PlayTest
{
    private static GuideManager Guides => GuideManager.Instance;

    protected override bool HasSamples => true;

    [Fact]
    public void A_new_player_is_led_to_the_first_merge_again_after_a_restart_and_then_no_more()
    {
        EnterAsNew();
        Hand.Wait(1);
        // The game is started a second time before the lesson was done, so it has to begin anew
        // with its finger.
        EnterAsNew();
        var step = Guides.CurrentGuideStep!;
        // Both points are taken while the step is current, since the step changes once the merge
        // is done.
        var from = ScreenPointOf(step.ScreenFingerStartPos.X, step.ScreenFingerStartPos.Y);
        var to = ScreenPointOf(step.ScreenFingerEndPos.X, step.ScreenFingerEndPos.Y);
        var shell = ItemAt(step.ScreenFingerStartPos.X, step.ScreenFingerStartPos.Y)!;
        // Nothing else can be moved, and the shell nowhere else.
        string board = DescribeBoard();
        // First the right shell to a wrong place, then another thing to the right place. Neither
        // may change the board.
        Hand.Drag(from, ScreenPointOf(-15, 18));
        Hand.Drag(ScreenPointOf(-13, 14), to);
        Hand.Wait(1);
        Assert.Equal(board, DescribeBoard());
        Hand.Drag(from, to);
        Hand.WaitFor("the guide's end", static () => Guides.IsGuidePlayed(GuideID.NewUser_1) && Guides.currentGuideId != GuideID.NewUser_1);
        // Something else than a shell of the same kind has to lie there now, which shows that the
        // pieces merged and the shell was not just moved.
        Assert.NotEqual(shell.Info.ItemDef.ID, ItemAt(step.ScreenFingerEndPos.X, step.ScreenFingerEndPos.Y)?.Info.ItemDef.ID);
        // The server has to know that the lesson is over before the game starts again, or the
        // restart would prove nothing.
        WaitForAnswers();
        StartGame();
        PassOpening();
        Hand.WaitForIsland();
        Assert.NotEqual(GuideID.NewUser_1, Guides.currentGuideId);
        Assert.Empty(Errors);
    }

    [Theory]
    [InlineData(-14, 14)]
    [InlineData(-13, 14)]
    public void A_shell_that_is_dropped_on_another_one_merges_where_the_lesson_shows_it(int x, int y)
    {
        EnterAsNew();
        var step = Guides.CurrentGuideStep!;
        // The shell goes to the place given by the test data and not to the one that the finger
        // shows.
        Hand.Drag(ScreenPointOf(step.ScreenFingerStartPos.X, step.ScreenFingerStartPos.Y), ScreenPointOf(x, y));
        Hand.WaitFor("the lesson's end", static () => Guides.currentGuideId != GuideID.NewUser_1);
        WaitForAnswers();
        // The oyster still has to appear at the finger's end position, where later steps can count
        // on it.
        Assert.Equal(ThingId.Oyster, ItemAt(step.ScreenFingerEndPos.X, step.ScreenFingerEndPos.Y)?.Info.DefId);
    }

    [Fact]
    public void The_next_lesson_waits_until_the_server_has_confirmed_a_merge()
    {
        EnterAsNew();
        using var proxy = ConnectThroughProxy();
        var step = Guides.CurrentGuideStep!;
        // The client has merged already, but the server's answer is held back. Two seconds later
        // the first lesson still has to be the current one.
        proxy.KeepsAnswers = true;
        Hand.Drag(
            ScreenPointOf(step.ScreenFingerStartPos.X, step.ScreenFingerStartPos.Y),
            ScreenPointOf(step.ScreenFingerEndPos.X, step.ScreenFingerEndPos.Y)
        );
        Hand.Wait(2);
        Assert.Equal((GuideID.NewUser_1, true), (Guides.currentGuideId, Guides.IsGuideRunning));
        proxy.KeepsAnswers = false;
        // Guide ids are compared by their number, so any later lesson will do, as long as its
        // finger is out.
        Hand.WaitFor("the next lesson", static () => Guides is { currentGuideId: > GuideID.NewUser_1, m_StartFinger: true });
    }

    [Fact]
    public void The_buttons_around_the_map_do_not_flash_between_two_lessons()
    {
        EnterAsNew();
        // As one lesson leads to the next.
        Scope.Program.Delay(0, static () => Guides.ShowGuide(GuideID.NewUser_2));
        for (int i = 0; i < 5; i++)
        {
            // One frame at a time, because a flash may last a single frame and would be missed by
            // a longer wait.
            RunFrames(1);
            Assert.False(Guides.m_MainForm!.Active);
        }
    }

    [Fact]
    public void What_cannot_be_done_any_more_is_given_up()
    {
        EnterAsNew();
        var start = Guides.CurrentGuideStep!.ScreenFingerStartPos;
        // Takes away the very piece that the finger wants to have dragged, so the step can no
        // longer be done.
        ItemMgr.Instance.RemoveItem(ItemAt(start.X, start.Y)!.Info.ItemId, default);
        Hand.WaitFor("the guide's end", static () => Guides.currentGuideId != GuideID.NewUser_1);
        Hand.WaitForIsland();
        // The guide must not go on holding the screen, and the check for elves has to be free
        // again.
        Assert.Equal((false, true), (Guides.IsScreenGuideEnable, Guides.ElfGuideCheck()));
    }

    [Fact]
    public void A_tap_takes_nothing_that_a_lesson_needs()
    {
        EnterAsNew();
        Guides.ShowGuide(GuideID.NewUser_3);
        Hand.WaitFor("the finger", static () => Guides.m_StartFinger);
        var step = Guides.CurrentGuideStep!;
        var coin = ScreenPointOf(step.ScreenFingerStartPos.X, step.ScreenFingerStartPos.Y);
        string board = DescribeBoard();
        for (int i = 0; i < 3; i++)
        {
            // The taps are a second apart, so that each has time to take effect. The coin has to
            // lie there after all three.
            Hand.TapAt(coin);
            Hand.Wait(1);
        }

        Assert.Equal((board, GuideID.NewUser_3), (DescribeBoard(), Guides.currentGuideId));
        // The taps must not have spoilt the lesson either: the drag that it shows still completes
        // it.
        Hand.Drag(coin, ScreenPointOf(step.ScreenFingerEndPos.X, step.ScreenFingerEndPos.Y));
        Hand.WaitFor("the next lesson", static () => Guides.currentGuideId == GuideID.NewUser_4);
    }

    [Theory]
    [InlineData(-12, 10, true)]
    [InlineData(-11, 11, false)]
    [InlineData(-11, 12, true)]
    public void Any_equal_coin_will_do_that_merges_there(int x, int y, bool merges)
    {
        EnterAsNew();
        Guides.ShowGuide(GuideID.NewUser_3);
        Hand.WaitFor("the finger", static () => Guides.m_StartFinger);
        var from = Guides.CurrentGuideStep!.ScreenFingerStartPos;
        var to = Guides.CurrentGuideStep.ScreenFingerEndPos;
        string board = DescribeBoard();
        // The coin at x, y is dragged instead of the one that the finger shows. At -11, 11 there
        // is one that does not merge at the target, so nothing may move, and the drag that was
        // shown has to work afterwards.
        Hand.Drag(ScreenPointOf(x, y), ScreenPointOf(to.X, to.Y));
        if (!merges)
        {
            Hand.Wait(3);
            Assert.Equal((board, GuideID.NewUser_3), (DescribeBoard(), Guides.currentGuideId));
            Hand.Drag(ScreenPointOf(from.X, from.Y), ScreenPointOf(to.X, to.Y));
        }

        Hand.WaitFor("the next lesson", static () => Guides.currentGuideId == GuideID.NewUser_4);
    }

    /// <summary>Most of these names are those of the form's private fields.</summary>
    [Fact]
    public void Every_path_of_a_lesson_names_a_node_of_its_form()
    {
        EnterIsland();
        List<string> lost = [];
        // Collects the distinct paths from all steps and groups them by their first part, the id
        // of the form. So each form is opened once for all its paths.
        foreach (
            var form in GameEntry
                .ConfigTable.Tables.DTGuide.DataList.SelectMany(static guide => guide.steps)
                .SelectMany(static step => new[] { step.GuideGameObjct, step.ListenBtnTag })
                .Where(static path => path.Contains('/'))
                .Distinct()
                .GroupBy(static path => Enum.Parse<UIFormId>(path.Split('/')[0]))
        )
        {
            // The main form is already there on the island, the others have to be opened.
            var node = form.Key == UIFormId.MergeMainForm ? Hand.WaitForNode(nameof(UIFormId.MergeMainForm)) : Hand.Open(form.Key);
            Hand.Wait(1);
            List<UINode> nodes = [];
            // Hidden nodes count too, because many buttons are shown only in certain states.
            node.GetAllInChildren(nodes, alsoInactive: true);
            var names = nodes.Select(static each => each.Name).ToHashSet();
            // A path is good if each part after the form is the name of some node in it, wherever
            // that node sits. For ProductForm/m_BtnReap only m_BtnReap is looked up.
            lost.AddRange(form.Where(path => !path.Split('/').Skip(1).All(names.Contains)));
            GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
        }

        // These only come with something that is being made.
        Assert.Equal("ProductForm/m_BtnAccelerate ProductForm/m_BtnReap", string.Join(' ', lost.Order()));
    }

    [Fact]
    public void What_opens_over_the_map_comes_first()
    {
        EnterAsNew();
        var form = Hand.Open(UIFormId.DialogForm);
        Hand.Wait(1);
        // The tap has to reach the dialog although a lesson is running, and three seconds later
        // the lesson is still the current one.
        Hand.Tap("BtnConfirm");
        Hand.WaitFor("the answer", () => !form.Active);
        Hand.Wait(3);
        Assert.Equal(GuideID.NewUser_1, Guides.currentGuideId);
    }

    [Fact]
    public void A_button_is_still_taught_when_the_connection_is_back()
    {
        EnterWithGuides();
        Guides.ShowGuide(GuideID.MainTaskGuide_16);
        Hand.Wait(1);
        // The place is remembered before the loading form covers the button, so that the same
        // point can be tapped with the form over it and without it.
        var button = Hand.ScreenPointOf("m_Bottom_MainTaskButton_Jump");
        Hand.Open(UIFormId.LoadingForm);
        Hand.Wait(3);
        Hand.TapAt(button);
        Hand.Wait(1);
        GameEntry.UI.CloseUIForm(UIFormId.LoadingForm);
        Hand.Wait(3);
        // The tap on the covered button must not have counted as the lesson's press.
        Assert.Equal(GuideID.MainTaskGuide_16, Guides.currentGuideId);
        Hand.TapAt(button);
        Hand.WaitFor("the lesson's end", static () => Guides.currentGuideId != GuideID.MainTaskGuide_16);
    }

    [Fact]
    public async Task Whoever_learns_when_the_game_closes_reads_why_and_learns_on_afterwards()
    {
        Game.IsGuided = true;
        // Each round ends at the login, from where the next one passes the opening again.
        StartGame();
        // While the finger shows what to do, and before it does.
        foreach (var isMoment in (Func<bool>[])[static () => Guides.m_StartFinger, static () => Guides.IsGuideRunning])
        {
            PassOpening();
            Hand.WaitFor("the lesson", isMoment);
            // What follows the word close is the reason that the player has to be able to read.
            await Server.RunCommand("close Back at noon.");
            Hand.WaitForNode("DialogForm");
            Hand.Wait(0.7f);
            Hand.Tap("BtnConfirm");
            Hand.WaitForNode("Back at noon.");
            await Server.RunCommand("open");
            Hand.Wait(1);
            Hand.Tap("BtnClose");
            // The main form is gone once the player is back at the login, and only then may the
            // next round begin.
            Hand.WaitFor("another login", static () => !GameEntry.UI.HasUIForm(UIFormId.MergeMainForm));
        }

        PassOpening();
        Hand.WaitFor("the lesson", static () => Guides.m_StartFinger);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void Whatever_a_new_player_does_the_way_out_stays_open(int seed)
    {
        EnterAsNew();
        // With a fixed seed a failing run can be repeated exactly.
        var random = new Random(seed);
        for (int i = 0; i < 60; i++)
        {
            System.Numerics.Vector2 from = new(random.Next(750), random.Next(1334));
            System.Numerics.Vector2 to = new(random.Next(750), random.Next(1334));
            // Every third action is a tap and the others are drags: 20 taps and 40 drags in 60
            // rounds.
            if (i % 3 == 0)
            {
                Hand.TapAt(from);
            }
            else
            {
                Hand.Drag(from, to, 0.15f);
            }

            Hand.Wait(random.NextSingle());
        }

        // Done as soon as no guide is running and the sidebar's button can be found. The limit of
        // 40 rounds turns a player who is stuck into a failed check below instead of an endless
        // loop.
        for (int i = 0; i < 40 && (Guides.IsGuideRunning || Hand.Find("BtnSidebar") == null); i++)
        {
            GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
            // Does what the present lesson asks for. If there is nothing to follow, a tap in the
            // middle of the screen gets past what only waits for a tap.
            if (!new Vantry.Workbench.GuideFollower(Hand).Follow())
            {
                Hand.TapAt(new(375, 640));
            }

            Hand.Wait(1.5f);
        }

        Assert.Equal((false, GuideID.None), (Guides.IsGuideRunning, Guides.currentGuideId));
        Hand.WaitForIsland();
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_finger_leaves_everything_free_and_any_press_ends_it()
    {
        EnterWithGuides();
        // CheckGuide answers the id of the guide that it began, or None if it began none. The
        // second call below gets None because the guide counts as played by then.
        Assert.Equal(GuideID.ModelGuide_DrawCard, Guides.CheckGuide(GuideID.ModelGuide_DrawCard));
        Hand.WaitForNode("m_Finger");
        // Not what the finger points at. The tap has to do its usual work and end the guide in the
        // same moment.
        Hand.Tap("BtnSidebar");
        Hand.WaitForNode("m_RightMenu_Sidebar");
        Assert.False(Guides.IsGuideRunning);
        Assert.True(Guides.IsGuidePlayed(GuideID.ModelGuide_DrawCard));
        Assert.Equal(GuideID.None, Guides.CheckGuide(GuideID.ModelGuide_DrawCard));
        // Nothing of it keeps the player on the island either.
        Hand.Wait(1);
        Hand.Press(Key.Escape);
        Hand.Wait(1);
        Hand.Press(Key.Escape);
        Hand.WaitForNode("DialogForm");
    }

    [Fact]
    public void Escape_sends_a_pointing_hand_away_too()
    {
        EnterWithGuides();
        Assert.Equal(GuideID.ModelGuide_DrawCard, Guides.CheckGuide(GuideID.ModelGuide_DrawCard));
        Hand.WaitForNode("m_Finger");
        Hand.Press(Key.Escape);
        Hand.WaitFor("its end", static () => !Guides.IsGuideRunning);
    }

    [Fact]
    public void Whoever_is_led_to_Cloudrow_is_greeted_there_and_not_sent_back()
    {
        EnterWithGuides();
        Assert.Equal(GuideID.ModelGuide_OperateMap, Guides.CheckGuide(GuideID.ModelGuide_OperateMap));
        Hand.WaitForNode("m_Finger");
        Hand.Tap(Texts.Get("Function/OperateMap"));
        // A story is shown on arrival as well, so the helper for the opening serves here too.
        PassOpening();
        // Both are asked for together: the player has to be on the street, and the guide that
        // follows on the first one has to run there.
        Hand.WaitFor(
            "the greeting",
            static () => MapMgr.Instance.IsInHomeMap && Guides.currentGuideId == GuideID.ModelGuide_OperateMap_Plot
        );
    }

    [Fact]
    public void Skipping_who_explains_a_form_leaves_the_form_even_if_the_tap_comes_too_late()
    {
        EnterWithGuides();
        Hand.CloseForms();
        Hand.Open(UIFormId.StoreForm);
        Hand.Wait(1);
        Guides.ShowGuide(GuideID.ModelGuide_ItemShop_Plot);
        // The button's place is taken while the speech is still there, because later there may be
        // no button to ask.
        var place = Hand.ScreenPointOf(Hand.WaitForNode("m_ObjSkipBtn"));
        // Long enough for the speech to be over when the tap comes. The tap then lands on whatever
        // lies at that place, and the store has to stay open nevertheless.
        Hand.Wait(8);
        Hand.TapAt(place);
        Hand.WaitFor("the end of the speech", static () => !GameEntry.UI.IsOpenOrLoading(UIFormId.PlotStoryForm));
        Hand.Wait(1);
        Assert.True(GameEntry.UI.HasUIForm(UIFormId.StoreForm));
    }

    [Theory]
    [InlineData(GuideID.BuildGuide_HuaPu3)]
    [InlineData(GuideID.ModelGuide_Shop_Plot)]
    public void One_tap_closes_a_form_and_the_hint_that_lies_over_its_X(GuideID hint)
    {
        EnterWithGuides();
        Hand.CloseForms();
        Hand.Tap("BtnUserInfo");
        Hand.WaitForNode(nameof(UIFormId.UserInfoForm));
        Hand.Wait(1);
        // Taken before the hint covers the button, so the tap goes to the X whatever lies over it.
        var place = Hand.ScreenPointOf("BtnClose");
        Guides.ShowGuide(hint);
        // A tap before its last letter only shows the rest.
        Hand.Wait(5);
        Hand.TapAt(place);
        // A single tap has to do both: end the guide and leave no form open in the default group.
        Hand.WaitFor("the island alone", static () => !Guides.IsGuideRunning && GameEntry.UI.IsIdle(UIGroupId.Default));
    }

    [Fact]
    public void Whose_sidebar_is_out_is_pointed_into_it()
    {
        EnterWithGuides();
        Hand.Tap("BtnSidebar");
        Hand.WaitFor("the sidebar", static () => Guides.m_MainForm!.IsSidebarOut);
        Guides.ShowGuide(GuideID.ModelGuide_Friends);
        // The sidebar is out already, so the guide has to get on to the step that points at the
        // friends' button in it, and must not push the sidebar back.
        Hand.WaitFor("the next step", static () => Guides.CurrentGuideStep?.FunctionType == GameFunctionType.Friends);
        Hand.WaitForNode("m_Finger");
        Assert.True(Guides.m_MainForm!.IsSidebarOut);
    }

    [Fact]
    public void Who_has_no_friends_yet_is_shown_the_neighbours()
    {
        EnterWithGuides();
        GameEntry.UI.OpenUIForm(UIFormId.FriendsForm);
        // A story comes first, and asks for the player's name.
        for (var button = Hand.WaitForNode("BtnMeet"); !Hand.IsTappable(button); Hand.Wait(0.5f))
        {
            // Two numbers name a place instead of a node. The taps carry the story forward until
            // nothing covers the button any more.
            Hand.Tap("0.5,0.5");
            GameEntry.UI.CloseUIForm(UIFormId.ModifyNickNameForm);
        }

        Guides.ShowGuide(GuideID.ModelGuide_Friends_Finger);
        Hand.WaitForNode("m_Finger");
        Hand.Tap("BtnMeet");
        Hand.WaitFor("no finger", static () => Hand.Find("m_Finger") == null);
    }

    [Fact]
    public void Whoever_found_the_way_alone_is_never_led_there()
    {
        EnterWithGuides();
        GameEntry.UI.OpenUIForm(UIFormId.IllustratedForm);
        Hand.WaitFor("its story", static () => Guides.IsGuidePlayed(GuideID.ModelGuide_Illustrated_Plot));
        // The server has to have the mark before the game is entered anew, because the check looks
        // at what was loaded then.
        WaitForAnswers();
        EnterIsland();
        // Only the story of the form was seen, but the guide that points to the form counts as
        // played with it.
        Assert.True(Guides.IsGuidePlayed(GuideID.ModelGuide_Illustrated));
    }

    /// <summary>It leads through two forms. Whoever taps elsewhere is free, and finds it where it begins.</summary>
    [Fact]
    public void The_lesson_of_favours_comes_again_until_it_was_taken()
    {
        EnterWithGuides();
        Hand.Give(100501, 1);
        var list = OpenList();
        // A place that the lesson does not point at, which sets the player free without finishing
        // it.
        Hand.TapAt(new(700, 1180));
        Hand.WaitFor("no lesson", static () => !Guides.IsGuideRunning);
        GameEntry.UI.CloseUIForm(UIFormId.ElfListForm);
        Hand.WaitFor("the map", () => !list.Active);
        // Watches for ten seconds in steps of half a second. With the list closed, the lesson must
        // not begin by itself on the map.
        for (int i = 0; i < 20; i++)
        {
            Hand.Wait(0.5f);
            Assert.NotEqual(GuideID.ModelGuide_Favor_1, Guides.currentGuideId);
        }

        Assert.False(Guides.IsGuidePlayed(GuideID.ModelGuide_Favor_1));
        // Other things may have opened during those ten seconds and would lie over the list.
        GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
        OpenList();
        Hand.Tap("m_BtnDetail");
        Hand.WaitFor("its second part", static () => Guides.currentGuideId == GuideID.ModelGuide_Favor_2);
        Hand.Wait(1);
        Hand.Tap("m_ToggleGroups1");
        // Both parts have to be marked at the end. After the first attempt, which broke off, the
        // first part was not.
        Hand.WaitFor(
            "its end",
            static () => Guides.IsGuidePlayed(GuideID.ModelGuide_Favor_1) && Guides.IsGuidePlayed(GuideID.ModelGuide_Favor_2)
        );

        // Waits until the lesson runs and hands back the form, so that the caller can tell when
        // the list has closed.
        UINode OpenList()
        {
            var form = Hand.Open(UIFormId.ElfListForm);
            Hand.WaitFor("the lesson", static () => Guides.currentGuideId == GuideID.ModelGuide_Favor_1);
            Hand.Wait(1);
            return form;
        }
    }

    [Fact]
    public void The_first_elf_that_hatches_is_shown_and_the_next_is_not()
    {
        // Six eggs make two merges of three: the one at -15, 11 goes to the pair at -12, 13 and
        // -12, 14, and the one at -15, 12 to the pair at -13, 16 and -12, 16.
        EnterIslandWith(
            (ThingId.PetalpipEgg, -15, 11),
            (ThingId.PetalpipEgg, -12, 13),
            (ThingId.PetalpipEgg, -12, 14),
            (ThingId.PetalpipEgg, -15, 12),
            (ThingId.PetalpipEgg, -13, 16),
            (ThingId.PetalpipEgg, -12, 16)
        );
        // Set after the entry and before the first merge, so that the guide about the purses can
        // follow the first elf.
        Guides.closeGuide = false;
        Hand.Drag(ScreenPointOf(-15, 11), ScreenPointOf(-12, 13));
        Hand.WaitForNode(nameof(UIFormId.RewardInfoForm));
        Hand.Wait(2);
        Hand.Tap("0.5,0.9");
        Hand.WaitFor("what is in the purses", static () => Guides.currentGuideId == GuideID.NewUser_11);
        Hand.Wait(2);
        Hand.TapAt(new(375, 900));
        Hand.WaitFor("its end", static () => !Guides.IsGuideRunning);
        Hand.Drag(ScreenPointOf(-15, 12), ScreenPointOf(-13, 16));
        Hand.WaitFor("the next", static () => ElfMgr.Instance.GetTotalElfsCount() == 2);
        // Looks again and again for four seconds, because a form that opens late or only briefly
        // would escape a single check.
        for (int i = 0; i < 20; i++)
        {
            Hand.Wait(0.2f);
            Assert.False(GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm) || GameEntry.UI.HasUIForm(UIFormId.DiscoverNewElfForm));
        }
    }

    [Fact]
    public void The_first_Go_is_pressed_in_its_light()
    {
        EnterWithGuides();
        Guides.ShowGuide(GuideID.MainTaskGuide_16);
        Hand.WaitFor("the guide", static () => Hand.Find("m_Finger") != null);
        Hand.Tap("m_Bottom_MainTaskButton_Jump");
        // The press has to lead on by itself: some piece on the island is pointed at, and the
        // guide is over.
        Hand.WaitFor(
            "what it leads to",
            static () => ItemMgr.Instance.ItemDic.Values.Any(static item => item.Entity?.AsMergeItem is { IsPointedAt: true })
        );
        Assert.False(Guides.IsGuideRunning);
    }

    [Fact]
    public void A_step_that_insists_ends_with_its_target()
    {
        EnterWithGuides();
        Hand.Open(UIFormId.ItemAccessForm);
        Guides.ShowGuide(GuideID.Trigger_GoldOverflow_1);
        Hand.Wait(1);
        // The target goes away together with its form, and a step that lets nothing else through
        // would otherwise hold the player for good.
        GameEntry.UI.CloseUIForm(UIFormId.ItemAccessForm);
        Hand.WaitFor("the guide's end", static () => Guides.currentGuideId != GuideID.Trigger_GoldOverflow_1);
    }

    [Theory]
    [InlineData(CurrencyType.Gold, GuideID.Trigger_GoldOverflow, GuideID.Trigger_GoldOverflow_1, GuideID.Trigger_GoldOverflow_2)]
    [InlineData(CurrencyType.Wood, GuideID.Trigger_WoodOverflow, GuideID.Trigger_WoodOverflow_1, GuideID.Trigger_WoodOverflow_2)]
    public void Whoever_has_no_room_is_led_to_what_makes_some(CurrencyType currency, GuideID first, GuideID second, GuideID last)
    {
        HasSamples = true;
        EnterWithGuides();
        // More than the purse has room for, which is what brings the first of the three guides.
        UserDataManager.Instance.SetCurrencyOrProps((int)currency, 9000);
        Hand.WaitFor("the guide", () => Guides.currentGuideId == first);
        Hand.Wait(1);
        // The currency's name is also the name of the node, as in Gold/BtnCurrency, so one test
        // serves both.
        Hand.Tap($"{currency}/BtnCurrency");
        Hand.WaitFor("its second part", () => Guides.currentGuideId == second);
        Hand.Wait(1);
        // The finger leaves the words above the button legible.
        Assert.True(Hand.ScreenPointOf("m_Finger").Y < Hand.ScreenPointOf("BtnJumpCurrencyMax").Y);
        Hand.Tap("BtnJumpCurrencyMax");
        Hand.WaitFor("the market", static () => GameEntry.UI.HasUIForm(UIFormId.StoreForm));
        Hand.WaitFor("its end", () => Guides.currentGuideId == last);
    }

    [Fact]
    public void Nobody_hears_of_a_full_purse_that_has_room_again()
    {
        EnterWithGuides();
        // The open form holds the guide back while the purse fills and empties again beneath it.
        Hand.Open(UIFormId.SettingForm);
        UserDataManager.Instance.SetGold(9000);
        UserDataManager.Instance.SetGold(10);
        GameEntry.UI.CloseUIForm(UIFormId.SettingForm);
        // Only when something may pop up does the absence of the guide mean anything.
        Hand.WaitFor("a quiet island", static () => GameEntry.UIPopupMgr.CanPopup);
        Hand.Wait(2);
        Assert.NotEqual(GuideID.Trigger_GoldOverflow, Guides.currentGuideId);
        // Whoever taps elsewhere isn't asked again, until it fills the next time.
        for (int i = 0; i < 2; i++)
        {
            UserDataManager.Instance.SetGold(9000);
            Hand.WaitFor("the guide", static () => Guides is { IsGuideRunning: true, currentGuideId: GuideID.Trigger_GoldOverflow });
            Hand.Wait(1);
            Hand.TapAt(new(700, 400));
            Hand.WaitFor("its end", static () => !Guides.IsGuideRunning);
            // From 9000 to 8900 the purse does not become roomy enough to count as filled anew, so
            // the guide has to stay away. Only the drop to 10 lets the next 9000 bring it again,
            // as the second round shows.
            UserDataManager.Instance.SetGold(8900);
            Hand.Wait(3);
            Assert.NotEqual(GuideID.Trigger_GoldOverflow, Guides.currentGuideId);
            UserDataManager.Instance.SetGold(10);
        }
    }

    [Fact]
    public void Nobody_hears_of_full_land_that_has_room_again()
    {
        EnterWithGuides();
        // Stays open to the end, so that what is queued is not taken out before it can be checked.
        Hand.Open(UIFormId.SettingForm);
        var board = TileMgr.Instance;
        // Copied first, because the board's own list of empty tiles changes while they are being
        // occupied.
        BoardTile[] free = [.. board.EmptyLivingTiles];
        var thing = ItemMgr.Instance.ItemDic.Values.First();
        Array.ForEach(free, tile => board.OccupyTile(tile, thing));
        // With the last tile taken, the hint about full land is due. It has to leave the queue
        // again as soon as there is room.
        Assert.True(GameEntry.UIPopupMgr.HasNext);
        Array.ForEach(free, board.ClearTileOccupant);
        Assert.False(GameEntry.UIPopupMgr.HasNext);
    }

    [Fact]
    public void What_a_house_teaches_takes_over_from_what_it_taught_before()
    {
        EnterWithGuides();
        Guides.ShowGuide(GuideID.BuildGuide_HuaPu3);
        Hand.WaitFor("the guide", static () => Guides.IsGuideRunning);
        // One lesson of a house is running, and another one may replace it at once.
        Assert.Equal(GuideID.BuildGuide_HuaPu5, Guides.CheckGuide(GuideID.BuildGuide_HuaPu5));
        // Nothing takes over from a new player's first steps.
        Guides.ShowGuide(GuideID.NewUser_1);
        Assert.Equal(GuideID.None, Guides.CheckGuide(GuideID.BuildGuide_HuaPu6));
    }

    [Fact]
    public void A_lesson_whose_button_is_on_the_island_waits_for_the_island()
    {
        EnterIslandAfter(static player => player.Data.Level = 13);
        Hand.GoTo(Map.Cloudrow);
        Guides.closeGuide = false;
        // Counts the attempts to begin the guide by the log messages that name it.
        int tries = 0;
        void Count(LogLevel level, string message) => tries += message.Contains(nameof(GuideID.ModelGuide_Illustrated)) ? 1 : 0;
        Log.Written += Count;
        GameEntry.UIPopupMgr.AddPopup(GuideID.ModelGuide_Illustrated);
        // Each form that closes gives the queue another chance. In three rounds the guide may be
        // tried once only, since its button cannot appear on the street.
        for (int i = 0; i < 3; i++)
        {
            Hand.Open(UIFormId.SettingForm);
            GameEntry.UI.CloseUIForm(UIFormId.SettingForm);
            Hand.Wait(5);
        }

        // The log outlives the test, so the handler has to be taken off again.
        Log.Written -= Count;
        Assert.Equal(1, tries);
        MapMgr.Instance.ChangeMap(Map.Island);
        Hand.WaitFor(
            "the lesson",
            static () =>
            {
                // Others begin with a story.
                GameEntry.UI.CloseUIForm(UIFormId.PlotStoryForm);
                return Guides is { IsGuideRunning: true, currentGuideId: GuideID.ModelGuide_Illustrated };
            }
        );
    }

    [Fact]
    public void Whoever_goes_on_playing_isnt_shown_the_way_again()
    {
        EnterWithGuides();
        Assert.Equal(GuideID.ModelGuide_DrawCard, Guides.CheckGuide(GuideID.ModelGuide_DrawCard));
        Hand.Wait(2);
        Hand.TapAt(new System.Numerics.Vector2(700, 400));
        Hand.Wait(1);
        // A press elsewhere ends the pointing and counts as played, so it is not offered a second
        // time.
        Assert.True(Guides.IsGuidePlayed(GuideID.ModelGuide_DrawCard));
    }

    [Fact]
    public void The_first_bubble_is_explained_where_it_floats()
    {
        EnterWithGuides();
        var place = TileMgr.Instance.GetTile(-16, 14)!.Pos;
        // An elf carries this one.
        BubbleMgr.Instance.CreateBubble(
            BubbleMgr.Instance.AnalysisServerBubbleData(new CommonMap.BUBBLE { BubbleId = "carried" }, place),
            isHarvest: true
        );
        Hand.Wait(2);
        // The bubble that is being harvested moves with its elf and must not use up the
        // explanation.
        Assert.False(Guides.IsGuidePlayed(GuideID.Trigger_Bubble));
        BubbleMgr.Instance.CreateBubble(new CommonMap.BUBBLE { BubbleId = "first" }, place);
        // The player has moved on until it can begin.
        GameEntry.CameraManager.SetCamera(default);
        Hand.WaitFor("the guide", static () => Guides.IsGuidePlayed(GuideID.Trigger_Bubble));
        // The guide has to bring the view back to the bubble, not just start wherever the player
        // is looking.
        Hand.WaitFor("the view", () => GameEntry.CameraManager.IsAt(place.ToVector2()));
    }

    [Fact]
    public void A_bubble_is_explained_where_it_floats_although_the_view_was_on_its_way()
    {
        EnterWithGuides();
        var place = TileMgr.Instance.GetTile(-16, 14)!.Pos;
        BubbleMgr.Instance.CreateBubble(
            BubbleMgr.Instance.AnalysisServerBubbleData(new CommonMap.BUBBLE { BubbleId = "carried" }, place),
            isHarvest: true
        );
        Hand.Wait(2);
        // This movement is still under way when the guide begins. The guide's own movement has to
        // win, or the view would end up elsewhere.
        GameEntry.CameraManager.SetCameraMove(default, 0.5f);
        Guides.ShowGuide(GuideID.Trigger_Bubble);
        Hand.WaitFor("the view", () => GameEntry.CameraManager.IsAt(place.ToVector2()));
    }

    [Fact]
    public void What_is_new_on_the_island_speaks_at_once_and_in_view_until_its_guide_begins()
    {
        const int reed = 210501;
        EnterWithGuides();
        GMManager.Startup();
        // Moves the view far to the side, so that what is given next lies out of sight and the
        // view has to come to it.
        GameEntry.CameraManager.SetCenterAt(GameEntry.CameraManager.Position2D + new System.Numerics.Vector2(60, 0));
        Hand.Wait(0.5f);
        Hand.Give(ThingId.SandBucket, 1);
        Hand.WaitFor("a word", static () => VisibleSpeech().Length == 1);
        string first = VisibleSpeech()[0];
        Hand.Wait(1);
        var seen = Camera.Main.WorldToScreen(Place(ThingId.SandBucket));
        Assert.True(seen is { X: > 0, Y: > 0 } && seen.X < Screen.Width && seen.Y < Screen.Height, $"{seen}");
        // In sight nothing moves: whoever taps a thing again and again would hit what is beside it.
        var view = GameEntry.CameraManager.Position2D;
        Hand.Give(reed, 1);
        // Exactly one speech may be visible, and it has to be that of the newer thing.
        Hand.WaitFor("the other alone", () => VisibleSpeech() is [var next] && next != first);
        Hand.Wait(1);
        Assert.Equal(view, GameEntry.CameraManager.Position2D);
        // As if it was touched.
        Guides.CheckGuide(GuideID.Trigger_Item_YaoChi);
        // Its guide has been called for by now, so another bucket has nothing left to say.
        Hand.Give(ThingId.SandBucket, 1);
        Hand.Wait(1);
        Assert.DoesNotContain(first, VisibleSpeech());

        // Takes the first thing of the kind, which has to be on the board and have its entity
        // already.
        static System.Numerics.Vector2 Place(int kind) => ItemMgr.Instance.GetItems(kind)![0].Entity!.Node.Position.ToVector2();
    }

    [Fact]
    public void What_the_server_never_heard_of_is_told_again_and_the_game_begins()
    {
        const GuideID untold = GuideID.ModelGuide_Backpack;
        EnterIsland();
        using (var proxy = ConnectThroughProxy())
        {
            proxy.SwallowsRequests = true;
            // Marked as played on the client while the proxy keeps the message from the server.
            Guides.GuideSave(untold, GuideID.None);
            Hand.Wait(1);
            EnterIsland();
        }

        // What the server has not confirmed is kept in the preferences, one entry for each user.
        // An empty entry means that nothing is left to be told.
        Assert.Equal("", Vantry.Engine.DataFolder.Preferences.GetString($"GuideCacheKey{UserDataManager.Instance.GetUserId()}"));
        // With the entry empty, a mark that is still there after this start can only have come
        // from the server.
        EnterIsland();
        Assert.True(Guides.IsGuidePlayed(untold));
        // A guide that nobody played has to stay unplayed, so the marks are not simply set for
        // all.
        Assert.False(Guides.IsGuidePlayed(GuideID.ModelGuide_Course));
    }

    /// <summary>The lesson about the first fog is due, too, but the fog has gone.</summary>
    [Fact]
    public void A_label_comes_again_until_it_was_read_and_after_it_come_the_pages()
    {
        const int afterTheFirstChapter = 250009;
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 4;
            player.Island.OpenArea(1, []);
            player.Get<Vantry.Server.StoryData>().Seen = 3;
            player.Get<Vantry.Server.ChapterTasksData>().Island = new Vantry.Server.TaskData { TaskId = afterTheFirstChapter };
            player
                .Get<Vantry.Server.GuideData>()
                .Done.AddRange(
                    new[] { GuideID.MainTaskGuide_18, GuideID.NewUser_6, GuideID.MainTaskGuide_17 }.Select(static id => (int)id)
                );
        });
        Game.IsGuided = true;
        Guides.closeGuide = false;
        // The label is shown but never closed in either round, so the second start has to bring it
        // again.
        for (int i = 0; i < 2; i++)
        {
            StartGame();
            Hand.WaitFor(
                "the label",
                static () => Guides.currentGuideId == GuideID.MainTaskGuide_1 && GameEntry.UI.HasUIForm(UIFormId.PlotStoryForm)
            );
            WaitForAnswers();
        }

        bool isNext = false;
        // A probe in the queue: IsStillNeeded is called when its turn comes, and notes that while
        // answering true. So isNext tells that the queue moves on once the label was read.
        GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(UIFormId.SettingForm) { IsStillNeeded = () => isNext = true });
        GameEntry.UI.CloseUIForm(UIFormId.PlotStoryForm);
        Hand.WaitFor("a page", () => isNext);
        Assert.True(Guides.IsGuidePlayed(GuideID.MainTaskGuide_1));
    }

    [Fact]
    public void Whoever_rests_for_a_minute_is_shown_what_to_do_next()
    {
        EnterWithGuides();
        // Together the two rests last 70 seconds, but the tap between them starts the count again.
        // After the second one only 35 have passed, so no guide may be there yet.
        Hand.Wait(35);
        Hand.TapAt(new System.Numerics.Vector2(700, 400));
        Hand.Wait(35);
        Assert.Equal(GuideID.None, Guides.currentGuideId);
        Hand.WaitFor("the finger", static () => Guides.currentGuideId == GuideID.Trigger_MainTask);
        // Any other guide comes first, and this one comes again another time.
        Assert.Equal(GuideID.ModelGuide_DrawCard, Guides.CheckGuide(GuideID.ModelGuide_DrawCard));
        Assert.False(Guides.IsGuidePlayed(GuideID.Trigger_MainTask));
    }

    /// <summary>
    /// Guides are let in only after the entry, so that they do not get in its way and a test can
    /// begin the one it is about.
    /// </summary>
    private void EnterWithGuides()
    {
        EnterIslandAfter(static player => player.Data.Level = 13);
        Guides.closeGuide = false;
        Hand.Wait(1);
    }

    /// <summary>
    /// IsGuided has to be set before the start. The method returns only when the finger is out, so
    /// callers can rely on a current step, and it may be called again to restart the game.
    /// </summary>
    private void EnterAsNew()
    {
        Game.IsGuided = true;
        StartGame();
        PassOpening();
        Hand.WaitFor("the finger", static () => Guides.m_StartFinger);
    }

    /// <summary>
    /// Closes the story instead of tapping through it. It has to appear first, or there would be
    /// nothing to close and it would cover the game later.
    /// </summary>
    private void PassOpening()
    {
        Hand.WaitForNode("PlotStoryForm");
        GameEntry.UI.CloseUIForm(UIFormId.PlotStoryForm);
    }
}
