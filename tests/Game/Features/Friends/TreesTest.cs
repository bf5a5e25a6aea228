/*
 * Plays the friend tree on the Cloudrow street, at home and at a neighbour's, together with the
 * gifts that bring two friends closer. A test sets the player's level, tree, task or bag on the
 * server, walks to the street or visits the neighbour, and then waits for the map, the camera or
 * an answer before it taps. TapTree and TreeOnScreen turn the tree's place in the world into a
 * touch on the screen. Two tests go through a proxy that loses an answer, and check that the
 * client still learns what the server has done.
 */
using System.Numerics;
using GameExpand;
using Vantry.Config;
using Vantry.Engine;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>The player waters trees, writes on them and sees them grow.</summary>
public sealed class TreesTest : PlayTest
{
    /// <summary>
    /// A neighbour who has a tree on Cloudrow. Some tests visit as a stranger, others become
    /// friends first by asking, which this one accepts.
    /// </summary>
    private const int c_Neighbour = 900001;
    private const int c_WaterTask = 251260;
    /// <summary>
    /// More than come in one page, so the list has to ask for further ones.
    /// </summary>
    private const int c_Notes = 55;

    private static FriendManager Friends => FriendManager.Instance;

    [Fact]
    public void Whoever_has_watered_a_neighbours_tree_for_a_task_finds_it_done_at_home()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 14;
            player.Get<ChapterTasksData>().Island = new TaskData { TaskId = c_WaterTask };
        });
        // No map is named, so the visit begins on the neighbour's island. The pointing hand then
        // leads by way of the home button to the street, where the tree is.
        Friends.VisitFriendMap(c_Neighbour, []);
        Hand.WaitFor("the other island", static () => MapMgr.Instance is { isFriendMap: true, MapDataLoadComplete: true });
        Hand.WaitForNode("SwichFriendMap_Home/PointingHand");
        Hand.Tap("SwichFriendMap_Home");
        Hand.WaitFor(
            "the other street",
            static () => MapMgr.Instance is { isFriendMap: true, MapDataLoadComplete: true, MapId: Map.Cloudrow }
        );
        // The street is long, and there are other trees.
        Hand.WaitFor(
            "its tree",
            static () =>
                MapMgr.Instance.GetEntrance(GameFunctionType.FriendTree) is { } tree
                && GameEntry.CameraManager.IsWellInView(tree.Node.Position.ToVector2())
        );
        // The hand stays until that is done, whatever is looked at before.
        Hand.WaitFor("the hand", IsPointedAt);
        // Opens the tree and closes it again without watering. The hand must outlast that, as only
        // the watering does the task.
        Hand.Wait(1);
        Hand.TapAt(TreeOnScreen(10));
        Hand.WaitForNode(nameof(FriendTreeFriendForm));
        GameEntry.UI.CloseUIForm(UIFormId.FriendTreeFriendForm);
        Hand.Wait(3);
        Assert.True(IsPointedAt());
        // Waters through the manager without a form, so the hand has to go because of the answer
        // and not because of a tap.
        Friends.C_FRIEND_FESTIVE_WATERING(c_Neighbour, static _ => { });
        Hand.WaitFor("no hand", static () => !IsPointedAt());
        Hand.Tap("BackSelfMap");
        Hand.WaitFor(
            "the way home",
            static () => MapMgr.Instance is { isFriendMap: false, MapDataLoadComplete: true } && !Friends.isFriendVisiting
        );
        // Back home the task shows as complete although the watering happened on another map.
        Hand.WaitForNode("m_Bottom_MainTaskCompleteObj");

        // True when a guide hand is shown and pointing, wherever it points.
        static bool IsPointedAt() =>
            GameEntry.Entity.All.OfType<UIEntityGuideEntity>().Any(static each => each is { Available: true, IsPointing: true });
    }

    [Fact]
    public void A_task_leads_to_the_list_that_tells_which_friends_have_a_tree()
    {
        // This one has no Cloudrow yet, while c_Neighbour does. The list must tell the two apart.
        const int without = 900007;
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 14;
            player.Get<ChapterTasksData>().Island = new TaskData { TaskId = c_WaterTask };
        });
        foreach (int friend in (int[])[without, c_Neighbour])
        {
            // The next request is sent only after the answer to this one, so both are friends
            // before the task's button opens the list.
            Friends.C_FRIEND_APPLY($"{friend}");
            Hand.WaitFor("the answer", () => Friends.isFriend(friend));
        }

        Hand.Tap("m_Bottom_MainTaskButton_Jump");
        Hand.WaitForNode(nameof(FriendsForm));
        Hand.Wait(1);
        List<FriendItemViewsHolder> rows = [];
        Hand.WaitForNode(nameof(FriendsForm)).GetAllInChildren(rows);
        Assert.Equal(2, rows.Count);
        // Both friends are listed, but exactly one row carries the remark.
        Assert.Single(rows, static row => FormText.Of(row).Contains("no Cloudrow yet", StringComparison.Ordinal));
        Assert.Empty(Errors);
    }

    [Fact]
    public void Whoever_comes_to_Cloudrow_is_led_to_the_tree_until_he_has_opened_it()
    {
        EnterIslandAfter(static player => player.Data.Level = 14);
        Hand.GoTo(Map.Cloudrow);
        // The guide is switched on only once the game would let a popup through. Before that the
        // missing hand would prove nothing.
        Hand.WaitFor("the whole frame", static () => GameEntry.UIPopupMgr.CanPopup);
        GuideManager.Instance.closeGuide = false;
        // Nothing points at it behind an open menu.
        Hand.Open(UIFormId.MockDevelopEntranceForm);
        // Asks for the guide while a menu is open. Three seconds without a hand show that it waits
        // for the menu to close.
        GuideManager.Instance.CheckWaitChangeMap();
        Hand.Wait(3);
        Assert.False(IsShown());
        GameEntry.UI.CloseUIForm(UIFormId.MockDevelopEntranceForm);
        Hand.WaitFor("a hand", IsShown);
        // He may do something else first.
        DoSomethingElse();
        Hand.WaitFor("the hand again", IsShown);
        TapTree();
        // Opening the tree counts the guide as played. From here on the same distraction that
        // brought the hand back before must not bring it back.
        Hand.WaitFor("its story", static () => GuideManager.Instance.IsGuidePlayed(GuideID.ModelGuide_FriendTree_Plot));
        Hand.CloseForms();
        Assert.False(IsShown());
        DoSomethingElse();
        Hand.Wait(3);
        Assert.False(IsShown());

        // Touches the street beside the tree, waits until the hand is gone, then opens and closes
        // a form, which is the moment the hand may return. Once the guide has been played there is
        // no hand to wait for, and the wait ends at once.
        void DoSomethingElse()
        {
            Hand.CloseForms();
            // The quickest finger is up again in the next frame.
            Input.Press(0, new Vector2(30, 350));
            Hand.RunFrame();
            Input.Release(0, new Vector2(30, 350));
            Hand.WaitFor("the street", static () => !IsShown());
            Hand.Open(UIFormId.ElfListForm);
            GameEntry.UI.CloseUIForm(UIFormId.ElfListForm);
        }

        // Counts only a hand less than 1 from the foot of the tree, so one that points at
        // something else doesn't pass. The entrance is read only when some hand is pointing.
        static bool IsShown() =>
            GameEntry
                .Entity.All.OfType<UIEntityGuideEntity>()
                .Any(static each =>
                    each is { Available: true, IsPointing: true }
                    && Vector2.Distance(
                        each.Node.Position.ToVector2(),
                        MapMgr.Instance.GetEntrance(GameFunctionType.FriendTree)!.Node.Position.ToVector2()
                    ) < 1
                );
    }

    [Theory]
    [InlineData(1920, 1080, true)]
    [InlineData(750, 1334, false)]
    public void The_view_goes_to_the_tree_unless_a_wide_window_shows_it(int width, int height, bool stays)
    {
        // Resized before the island is entered, so the camera is set up for this window from the
        // start.
        Screen.Resize(width, height);
        EnterIslandAfter(static player => player.Data.Level = 14);
        Hand.GoTo(Map.Cloudrow);
        Hand.WaitFor("a free view", static () => !GameEntry.CameraManager.IsLocked);
        // Read after the camera is free and before guides are allowed, so a later difference comes
        // from the guide.
        var before = GameEntry.CameraManager.Position2D;
        GuideManager.Instance.closeGuide = false;
        GuideManager.Instance.CheckWaitChangeMap();
        Hand.WaitFor(
            "a hand",
            static () =>
                GameEntry.Entity.All.OfType<UIEntityGuideEntity>().Any(static each => each is { Available: true, IsPointing: true })
        );
        Hand.Wait(5);
        // At 1920 by 1080 the tree is already in view and the camera must stay. At 750 by 1334 it
        // must have moved. In both cases the tree has to be well in view afterwards.
        Assert.Equal(stays, GameEntry.CameraManager.IsAt(before));
        Assert.True(
            GameEntry.CameraManager.IsWellInView(MapMgr.Instance.GetEntrance(GameFunctionType.FriendTree)!.Node.Position.ToVector2())
        );
    }

    [Fact]
    public void On_Cloudrow_only_what_also_lacks_on_the_island_is_offered_for_the_tree()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 14;
            player.Get<TreeData>().Level = 2;
            player.Get<TreeData>().Waterings = 100;
            // The price is spread into single pieces and the last is left out. With parts of 2 and
            // 1 that makes three pieces, of which two are put on the island, so exactly one is
            // lacking.
            foreach (
                int thing in TreeRules
                    .PriceOf(World.Tables, World.Tables.DTFriendFlower[2])
                    .SelectMany(static part => Enumerable.Repeat(part.ID, part.Num))
                    .SkipLast(1)
            )
            {
                player.Island.Create(thing);
            }
        });
        Hand.GoTo(Map.Cloudrow);
        GameEntry.UI.OpenUIForm(UIFormId.FriendTreeLevelForm);
        Hand.Wait(2);
        Hand.Tap("BtnLevelUp");
        // The player stands on Cloudrow while the pieces lie on the island. The 1 shows that those
        // were counted; otherwise the number would be higher.
        Assert.Equal(1, Hand.WaitForNode(nameof(ItemAccessForm)).GetInChildren<CommonChannelItem>()!.itemNeedCount);
    }

    [Fact]
    public void A_tree_on_Cloudrow_grows_by_what_the_player_and_somebody_else_do()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 14;
            player.Get<TreeData>().Level = 2;
            // Two waterings short of what the test needs: the player's own makes it 24, and
            // somebody else's fills the bar.
            player.Get<TreeData>().Waterings = 23;
            player
                .Get<TreeData>()
                .Notes.Add(
                    Enumerable
                        .Range(1, c_Notes)
                        .Select(static id => new TreeNoteData
                        {
                            Id = id,
                            UserId = c_Neighbour,
                            Tag = 1,
                            Text = $"{id}",
                        })
                );
            // The whole price this time, piece by piece into the bag, each with a new id of its
            // own. The upgrade can then be paid for on Cloudrow.
            foreach (
                int thing in TreeRules
                    .PriceOf(World.Tables, World.Tables.DTFriendFlower[2])
                    .SelectMany(static part => Enumerable.Repeat(part.ID, part.Num))
            )
            {
                player
                    .Get<BagData>()
                    .Things.Add(
                        new PackedData
                        {
                            Item = new CommonMap.ITEM { ItemId = player.NewId(), ConfigId = (uint)thing },
                        }
                    );
            }
        });
        Hand.GoTo(Map.Cloudrow);
        TapTree();
        Hand.WaitForNode(nameof(FriendTreeForm));
        Hand.Wait(1);
        Hand.Tap("waterObj");
        Hand.WaitFor("the water", static () => Friends.waterTimes == 24);
        WaitForSound(SoundId.Water);
        // The can goes with the page.
        Assert.True(IsPouring());
        GameEntry.UI.CloseUIForm(UIFormId.FriendTreeForm);
        TapTree();
        Hand.WaitForNode(nameof(FriendTreeForm));
        Assert.False(IsPouring());
        // A second client with its own connection to the same server. The login comes first
        // because it provides the UserId, then the level is raised, and only then does it connect
        // and water the first player's tree.
        using var other = new TestPlayer(Game.ServerUrl, "somebody else");
        WaitForTask(other.Login());
        WaitForTask(Server.People.RunTransaction(other.UserId, static player => player.Data.Level = 14));
        WaitForTask(other.Connect());
        WaitForTask(
            other.Ask<S_FRIEND_FESTIVE_WATERING>(new C_FRIEND_FESTIVE_WATERING { FriendUserId = UserDataManager.Instance.GetUserId() })
        );
        // Nobody touches the first client here, so the open page must have been told of the other
        // one's watering by the server.
        Hand.WaitFor("the other one's water", () => Hand.WaitForNode(nameof(FriendTreeForm)).GetInChildren<Bar>()!.Caption == "17/17");
        Hand.Wait(2);
        Hand.Tap("m_Upgrade");
        Hand.Wait(1);
        Hand.Tap("BtnLevelUp");
        // It looks different now, also on the street.
        Hand.WaitFor(
            "the new look",
            static () => Friends.friendTreeLevel == 3 && GameEntry.UI.GetUIForm(UIFormId.FriendTreeLevelForm) == null
        );
        WaitForSound(SoundId.TreeGrows);
        Hand.Wait(4);
        Hand.WaitForNode("alreadyWaterObj");
        // The notes come page by page, each once.
        Hand.Tap("All notes");
        var list = Hand.WaitForNode(nameof(FriendTreeForm)).GetInChildren<ListView>()!;
        Hand.WaitFor(
            "the last page",
            () =>
            {
                // Scrolls to the end on each check of the wait. When another page has come the end
                // is further down, so the next check asks for more until 55 are there.
                list.Offset = float.MaxValue;
                return list.Count >= c_Notes;
            }
        );
        Hand.Wait(1);
        // The wait above ends at 55 or more. After another second the count must be exactly 55, so
        // a page that was added twice would show.
        Assert.Equal(c_Notes, list.Count);
        Assert.Equal(
            "Idle2",
            MapMgr.Instance.GetEntrance(GameFunctionType.FriendTree)!.Node.GetInChildren<FigureNode>()!.Figure.Current!.Name
        );
        Assert.Empty(Errors);

        // Searches the whole game for a figure that plays "Pour", not just the open form, so a can
        // that outlived its page is found as well.
        static bool IsPouring() =>
            Workbench.MiniGamePlayer.FindNodes<FigureView>().Exists(static view => view.Figure.Current?.Name == "Pour");
    }

    [Fact]
    public void At_a_friends_tree_the_player_is_paid_and_leaves_a_note()
    {
        EnterIslandAfter(static player => player.Data.Level = 14);
        GMManager.Startup();
        // Jumps to the watering task with a GM command, and waits for it below, because the visit
        // is meant to be led by the task.
        GMManager.C_GM_JUMP_CHAPTER_TASK((int)MapType.Merge, c_WaterTask);
        Hand.WaitFor("the task", static () => MainTaskMgr.Instance.GetTaskInfo()?.TaskDef.ID == c_WaterTask);
        Friends.VisitFriendMap(c_Neighbour, [], Map.Cloudrow);
        Hand.WaitFor(
            "the street",
            static () =>
                MapMgr.Instance is { isFriendMap: true, MapDataLoadComplete: true }
                && GameEntry.UI.GetUIForm(UIFormId.FriendMapForm) is { ActiveSelf: true }
                && !GameEntry.UI.HasUIForm(UIFormId.ChangeTransitionForm)
        );
        // The task leads the eye there, and whoever sees the tree can touch it as soon as he can.
        Hand.WaitFor("the tree", () => Vector2.Distance(TreeOnScreen(), new Vector2(375, 667)) < 200);
        Hand.Wait(0.3f);
        Hand.TapAt(TreeOnScreen(10));
        Hand.WaitForNode(nameof(FriendTreeFriendForm));
        Hand.Wait(1);
        // Strangers leave no notes.
        Assert.Null(Hand.Find("commentObj"));
        Friends.C_FRIEND_APPLY($"{c_Neighbour}");
        Hand.WaitFor("the answer", static () => Friends.isFriend(c_Neighbour));
        // Its slips open the notes.
        Hand.Tap(nameof(FriendTreeTag));
        Hand.Tap("0.02,0.5");
        // Remembered before anything is written. Later the total must still be this after an empty
        // note, and one more after the real one.
        int notes = Friends.FriendFestiveInfo!.MessageData.Total;
        Hand.Tap("waterObj");
        Hand.WaitFor("the coins", static () => UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.FriendsCoin) > 0);
        Hand.Wait(3);
        Hand.TapAt(new Vector2(375, 1190));
        Hand.WaitFor("the tree", static () => !GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
        Hand.Wait(1);
        Hand.Tap("commentObj");
        Hand.Wait(0.5f);
        // Nothing has been written, so this must not add a note.
        Hand.Tap("SendOnClick");
        Hand.Wait(0.5f);
        Assert.Equal(notes, Friends.FriendFestiveInfo.MessageData.Total);
        // Each picture brings its own words, and leaves those alone that the player has written.
        var words = (InputField)Hand.WaitForNode("commentInput");
        foreach (int tag in (int[])[2, 7])
        {
            Hand.Tap(FriendManager.FriendTreeTag(tag));
            // The field holds only words that came from a picture, so the next picture replaces
            // them: first those of 2, then those of 7.
            Assert.Equal(FriendManager.FriendTreeTag(tag), words.Value);
        }

        words.Value = "Idiot";
        Hand.Tap("SendOnClick");
        Hand.WaitForNode("That can't stand there. Try other letters or words.");
        // The field is emptied and then typed into by touch, so that the words count as the
        // player's own. Pictures 1 and 7 must then leave them as they are.
        words.Value = "";
        Hand.Tap("commentInput");
        Hand.Type("What about a straw one?");
        Hand.Tap(FriendManager.FriendTreeTag(1));
        Hand.Tap(FriendManager.FriendTreeTag(7));
        Assert.Equal("What about a straw one?", words.Value);
        Hand.Tap("SendOnClick");
        Hand.WaitFor("the note", () => Friends.FriendFestiveInfo.MessageData.Total == notes + 1);
        Assert.Empty(Errors);
    }

    [Fact]
    public void Water_whose_answer_was_lost_is_seen_once_the_connection_is_back()
    {
        EnterIslandAfter(static player => player.Data.Level = 14);
        using var proxy = ConnectThroughProxy();
        Friends.VisitFriendMap(c_Neighbour, [], Map.Cloudrow);
        Hand.WaitFor(
            "the street",
            static () =>
                MapMgr.Instance is { isFriendMap: true, MapDataLoadComplete: true }
                && GameEntry.UI.GetUIForm(UIFormId.FriendMapForm) is { ActiveSelf: true }
                && !GameEntry.UI.HasUIForm(UIFormId.ChangeTransitionForm)
        );
        GameEntry.UI.OpenUIForm(UIFormId.FriendTreeFriendForm, Friends.FriendFestiveInfo);
        Hand.Wait(1);
        // The tap is made while the proxy loses the answer. The server has watered the tree but
        // the client isn't told, so the page can only change through what it learns after
        // reconnecting.
        LoseAnswer(proxy, () => Hand.Tap("waterObj"));
        Hand.WaitForNode("alreadyWaterObj");
        // It is thirsty again the next day, also for whoever has stayed.
        GameEntry.UI.CloseUIForm(UIFormId.FriendTreeFriendForm);
        WallClock.Skip(TimeSpan.FromDays(1));
        // The form is closed but the player is still on the neighbour's street. The status must go
        // back to 0 there without a new visit.
        Hand.WaitFor("the next day", static () => Friends.FriendFestiveInfo!.WateringTodayStatus == 0);
    }

    [Fact]
    public void Whoever_cant_be_closer_takes_no_more_gifts()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 14;
            player[CurrencyType.Diamond] = 100;
            player
                .Get<BagData>()
                .Things.Add(
                    new PackedData
                    {
                        Item = new CommonMap.ITEM { ItemId = player.NewId(), ConfigId = ThingId.WarmHello },
                    }
                );
            player.Get<FriendsData>().Ties[c_Neighbour] = new TieData
            {
                Since = World.Now,
                Closeness = World.Tables.DTIntimacyLevel.DataList[^1].IntimacyCount - 1,
            };
        });
        Friends.OpenGifts(c_Neighbour);
        // Nobody pays for more than is missing.
        Hand.Tap("Buy one");
        Hand.Wait(1);
        Hand.Tap("Buy2");
        Hand.Wait(1);
        // One piece already fills what is missing, so the amount can't be raised above it.
        Assert.False(((TextButton)Hand.WaitForNode("m_BtnAdd")).IsEnabled);
        Hand.Tap("BtnExchangeBuy");
        // The player began with 100, so the single piece has cost 8. The page is closed only after
        // that has arrived.
        Hand.WaitFor("the present", static () => UserDataManager.Instance.GetDiamond() == 92);
        Hand.CloseForms();
        Friends.OpenGifts(c_Neighbour);
        Hand.WaitForNode(Texts.Get("UI/Friends/Closest"));
        // The WarmHello from the start is still in the bag, but at the highest level no gift is
        // offered for giving.
        Assert.Null(Hand.Find("Gift"));
        Hand.Tap("Buy one");
        Hand.Wait(1);
        Hand.Tap("Buy2");
        Hand.Wait(1);
        // The tap on an offer must no longer open the form that asks how many.
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.ItemInterfaceForm));
    }

    [Fact]
    public void Gifts_bring_two_closer_and_that_brings_something()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 14;
            // Four separate things of the same kind, one for each of the four taps on "Gift"
            // below.
            for (int i = 0; i < 4; i++)
            {
                player
                    .Get<BagData>()
                    .Things.Add(
                        new PackedData
                        {
                            Item = new CommonMap.ITEM { ItemId = player.NewId(), ConfigId = ThingId.WarmHello },
                        }
                    );
            }
        });
        Friends.C_FRIEND_APPLY($"{c_Neighbour}");
        Hand.WaitFor("the answer", static () => Friends.isFriend(c_Neighbour));
        Friends.OpenGifts(c_Neighbour);
        Hand.WaitForNode(nameof(FriendGiftForm));
        Hand.Wait(1);
        // The taps only choose what to give. Nothing is sent before m_Submit, so the four go
        // together.
        for (int i = 0; i < 4; i++)
        {
            Hand.Tap("Gift");
            Hand.Wait(0.2f);
        }

        Hand.Tap("m_Submit");
        Hand.WaitFor("the new level", static () => Friends.FriendsList[0].IntimacyLevel == 2);
        WaitForSound(SoundId.Gift);
        Hand.WaitForNode(nameof(FriendIntimacyLevelUpForm));
        Hand.Wait(2);
        Hand.Tap("BtnConfirm");
        Hand.WaitFor("the gifts", static () => !GameEntry.UI.HasUIForm(UIFormId.FriendIntimacyLevelUpForm));
        int most = GiftRules.DailyLimit(GameEntry.ConfigTable.Tables, 2);
        // The limit is read from the table for level 2, the one just reached. Each of the four
        // gifts counts, so most less 4 are left for the day.
        Hand.WaitForNode($"{Texts.Get("UI/Friend/GiveTimes")}  {most - 4}/{most}");
        Hand.Wait(0.5f);
        Hand.Tap("Closeness");
        Hand.Wait(0.5f);
        Hand.Tap("Reward2");
        Hand.WaitFor("the reward", static () => UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.FriendsCoin) == 10);
        // The fetched reward is noted on the friend by its level, and the dot for unfetched ones
        // goes out.
        Assert.Equal([2], Friends.FriendsList[0].IntimacyLevelReward);
        Assert.Equal(0, Friends.StartNode.GetOrAddChild("IntimacyLevel").Value);
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_tree_whose_answer_was_lost_has_had_its_water_all_the_same()
    {
        EnterIslandAfter(static player => player.Data.Level = 14);
        using var proxy = ConnectThroughProxy();
        // The tree arrives after the entry, and the form below is opened with it, so it must be
        // there first.
        Hand.WaitFor("the tree", static () => Friends.OwnTree != null);
        GameEntry.UI.OpenUIForm(UIFormId.FriendTreeForm, Friends.OwnTree);
        Hand.Wait(1);
        LoseAnswer(proxy, () => Hand.Tap("waterObj"));
        // Exactly 1: the watering whose answer was lost has counted, and coming back has not
        // counted it a second time.
        Hand.WaitFor("how it is", static () => Friends.waterTimes == 1);
        Hand.WaitForNode("alreadyWaterObj");
    }

    private void TapTree()
    {
        // Forms in both groups would take the touch or hold the camera's view, so they go first.
        // The camera then moves to the tree within 0.1, and the wait lets it settle, because the
        // screen position is worked out only at the tap.
        GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
        Hand.Wait(0.5f);
        GameEntry.CameraManager.SetCameraMove(MapMgr.Instance.GetEntrance(GameFunctionType.FriendTree)!.Node.Position.ToVector2(), 0.1f);
        Hand.Wait(1);
        Hand.TapAt(TreeOnScreen(10));
    }

    /// <summary>
    /// The shift is made in the world before the conversion, so it follows the camera. With 10 the
    /// touch lands on the tree above its foot, while the default 1 stays close to the ground. It
    /// needs the entrance to exist, so the map must be loaded.
    /// </summary>
    private static Vector2 TreeOnScreen(float above = 1) =>
        Camera.Main.WorldToScreen(
            MapMgr.Instance.GetEntrance(GameFunctionType.FriendTree)!.Node.Position.ToVector2() + new Vector2(0, above)
        );
}
