/*
 * Plays stages in a running client and checks what the client shows as well as what the server
 * keeps. Many tests begin with EnterStage or EnterStageWith, which prepare the player on the
 * server, request the stage and return a StagePlayer once the board is there; others start on the
 * island and go through the forms. Things reach the board either in that preparation or later
 * through Hand.Give. Results are read from the stage managers, after waits for the server's
 * answers and for animations.
 */
using System.Numerics;
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>Stages, played by hand from the door to the reward.</summary>
public sealed class StagesTest : PlayTest
{
    /// <summary>
    /// The config id of a thing that several tests lay out, hand out or merge.
    /// </summary>
    private const int c_Berry = 1200201;
    /// <summary>
    /// Seconds between the taps of somebody who buys one thing after another. It must stay longer
    /// than the time for which the store ignores a second tap as part of a double click.
    /// </summary>
    private const float c_QuickTaps = 0.45f;

    /// <summary>
    /// The player begins with elves. A test in which they could stand before the things it taps
    /// clears player.Data.Elfs in its own preparation.
    /// </summary>
    protected override bool HasElves => true;

    [Fact]
    public void A_stage_is_played_from_its_door_to_its_reward()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = Levels.Of(GameFunctionType.Stage);
            // The player holds the keys but hasn't opened the door, so the way to the chapters
            // leads through the door first.
            player.Get<StagesData>().Keys.AddRange(StageRules.Keys);
            player.Data.Amounts[(int)CurrencyType.StageTicket] = 1;
        });
        Hand.WaitFor("how far the player is", static () => StageChapterMgr.Instance.IsUnlocked);
        FormOpeners.Open(UIFormId.StageChapterSelectForm, null, static (form, data) => GameEntry.UI.OpenUIForm(form, data));
        Hand.Wait(1);
        Hand.Tap("unlockBtnObj");
        Hand.WaitFor("the reward of the keys", static () => GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Hand.WaitFor("the chapters", static () => GameEntry.UI.HasUIForm(UIFormId.StageChapterSelectForm));
        Hand.Wait(1);
        // The next one waits for this.
        Hand.Tap("m_NextBtn");
        // Chapter reads the number from the first character of the title, '2' - '0' = 2, and the
        // state from the colour of the play button. The second chapter can be looked at, but its
        // button is off.
        Assert.Equal((2, Theme.Off), Chapter());
        Hand.Tap("m_BtnPlay");
        Hand.WaitForNode(Texts.Get("Error/550001"));
        Hand.Tap("m_LastBtn");
        Assert.Equal((1, Theme.Go), Chapter());
        Hand.Tap("m_BtnPlay");
        // Stage 101 isn't won yet, so 102 answers with a message instead of opening.
        Hand.Tap("Level102");
        Hand.WaitForNode(Texts.Get("Error/550002"));
        Hand.Tap("BtnPlay");
        Hand.Wait(1);
        // ToArray settles on two elves before the first tap. Otherwise the query would go on
        // running while the taps change the state it asks about.
        foreach (var elf in ElfMgr.Instance.AllElfDic.Values.Where(static elf => elf.CanGoStageLevel).Take(2).ToArray())
        {
            Hand.Tap("Elf" + elf.ElfServerId);
            Hand.Wait(0.5f);
        }

        // Read just before the start and not taken from the one ticket set above, as the amount
        // may have changed on the way through the door. Two elves come along, at one ticket each.
        int tickets = UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.StageTicket);
        Hand.Tap("m_BtnConfirm");
        var game = new StagePlayer(Hand);
        game.WaitForBoard();
        Assert.Equal(tickets - 2, UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.StageTicket));
        Assert.Equal(2, ElfMgr.Instance.AllElfDic.Count);

        // The description of the board is the message of the assertion, so a failure shows where
        // the play got stuck.
        Assert.True(game.PlayToEnd(), StagePlayer.Describe());
        Hand.Wait(1);
        // The stage behind the reward asks for nothing more.
        Assert.Null(Hand.Find("Task"));
        Hand.Tap("BtnTake");
        // Stories for which the play left no pause come first.
        Hand.WaitFor(
            "the way home",
            static () =>
            {
                GameEntry.UI.CloseUIForm(UIFormId.PlotStoryForm);
                return StageMapMgr.Instance.Stage == null;
            }
        );
        Hand.WaitForIsland();
        // What the fog gave is in the purse too.
        int diamonds = 0;
        // The closure brings the server's number out, so that the client's purse is compared with
        // what the server has stored.
        ActOnServer(player => diamonds = player[CurrencyType.Diamond]);
        Assert.Equal(diamonds, UserDataManager.Instance.GetDiamond());
        Assert.True(StageChapterMgr.Instance.CheckLevelPassed(GameEntry.ConfigTable.Tables.DTStageList[101]));
        Assert.False(StageElves.HaveStageElf);
        // Winning 101 has made 102 the current stage.
        Assert.Equal(102, StageChapterMgr.Instance.CurStageLevel?.ID);
        Assert.Empty(Errors);

        // Its number, and whether it is open.
        (int, SKColor) Chapter() =>
            (((Text)Hand.WaitForNode("m_ChapterTitle")).Value[0] - '0', ((TextButton)Hand.WaitForNode("m_BtnPlay")).Color);
    }

    [Fact]
    public void Each_chapter_tells_of_itself_and_a_finished_one_can_be_looked_at()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 18;
            player.Get<StagesData>().IsOpen = true;
            // These are the four stages of the first chapter, so it counts as finished and the
            // form opens at the second one.
            player.Get<StagesData>().Won.AddRange([101, 102, 103, 104]);
        });
        Hand.WaitFor("how far the player is", static () => StageChapterMgr.Instance.IsItemStageUnlock);
        GameEntry.UI.OpenUIForm(UIFormId.StageChapterSelectForm);
        Hand.Wait(1);
        Look(2, "0/4", hasNext: true);
        Hand.Tap("m_NextBtn");
        Look(3, "0/1", hasNext: false);
        Hand.WaitForNode(Texts.Get("Stage/Chapter/Closed"));
        // Two steps back lead from the third chapter to the first.
        Hand.Tap("m_LastBtn");
        Hand.Tap("m_LastBtn");
        Look(1, Texts.Get("Common/AllDone"), hasNext: true);
        Assert.Null(Hand.Find(Texts.Get("Stage/Chapter/Closed")));
        Hand.Tap("m_BtnPlay");
        Hand.WaitForNode("Level104");
        // A finished chapter still shows its stages, but offers nothing to play.
        Assert.Null(Hand.Find("BtnPlay"));
        Assert.Empty(Errors);

        // Checks the description, the progress and the two arrows of a chapter. The arrow back is
        // missing only in the first one, which follows from the number, while the caller has to
        // say whether another chapter comes after.
        void Look(int chapter, string progress, bool hasNext)
        {
            Hand.WaitForNode(Texts.Get($"Stage/Chapter{chapter}/Desc"));
            Assert.Equal(Texts.Get("Stage/WonCount", progress), ((Bar)Hand.WaitForNode("m_ChapterProgress")).Caption);
            Assert.Equal((chapter > 1, hasNext), (Hand.Find("m_LastBtn") != null, Hand.Find("m_NextBtn") != null));
        }
    }

    [Fact]
    public void The_view_goes_to_fog_that_can_be_lifted()
    {
        const int fork = 1200102;
        const int plate = 1200103;
        EnterStage(101);
        var area = StageFogMgr.Instance.CanShowUnlockUIFogAreas.First();
        // The view is moved away first, so that finding it at the sign later proves that it went
        // there by itself.
        GameEntry.CameraManager.SetCamera(Vector2.Zero);
        Hand.Give(fork, 1);
        Hand.Give(plate, 1);
        Hand.WaitFor("enough stars", area.FitsUnlockCondition);
        // Each try closes a story that may have opened, as it could hold up the glide to the sign.
        Hand.WaitFor(
            "the sign",
            () =>
            {
                GameEntry.UI.CloseUIForm(UIFormId.PlotStoryForm);
                return GameEntry.CameraManager.IsAt(PlaceOfSign());
            }
        );
        // Whoever has gone on finds the way back.
        GameEntry.CameraManager.SetCamera(Vector2.Zero);
        Assert.Equal(Texts.Get("UI/Fog/CanOpen"), Hand.WaitForNode("Purse").GetInChildren<Bar>()!.Caption);
        Hand.Tap("m_BtnFog");
        // After the button the view is compared with the position stored for the area, and after
        // the first glide with the node of the sign itself.
        Hand.WaitFor("the sign again", () => GameEntry.CameraManager.IsAt(area.UIFogUnlockSignPos!.Value.ToVector2()));
        Hand.TapAt(Camera.Main.WorldToScreen(PlaceOfSign()));
        Hand.WaitFor("open land", () => !StageFogMgr.Instance.HasFogArea(area.Id));
        Assert.Empty(Errors);

        Vector2 PlaceOfSign() => area.Sign!.InteractiveComponent.Node.Position.ToVector2();
    }

    [Fact]
    public void The_next_key_is_shown_though_the_fog_over_the_first_lifted_early()
    {
        // One level below the stages, so that the fog can be lifted before the keys matter.
        EnterIslandAfter(static player => player.Data.Level = Levels.Of(GameFunctionType.Stage) - 1);
        // Ordered by the key that lies below, so areas[0] is the fog over the first key. The test
        // needs at least one more, whose key can be shown next.
        int[] areas =
        [
            .. GameEntry
                .Entity.All.OfType<FogEntity>()
                .Where(static fog => fog.Available && StageRules.Keys.Contains(fog.ItemId))
                .OrderBy(static fog => fog.ItemId)
                .Select(static fog => fog.FogAreaId),
        ];
        Assert.True(areas.Length > 1);
        FogMgr.Instance.TryUnlockFogArea(areas[0], NonGM: true);
        Hand.WaitFor(
            "land without fog",
            () => !GameEntry.Entity.All.OfType<FogEntity>().Any(fog => fog.Available && fog.FogAreaId == areas[0])
        );
        // No push is sent here, so the level is raised on both sides by hand: first on the server,
        // then in the client.
        ActOnServer(static player => player.Data.Level = Levels.Of(GameFunctionType.Stage));
        UserDataManager.Instance.SetLevel(Levels.Of(GameFunctionType.Stage));
        Hand.WaitFor("the next key", static () => GameEntry.Entity.All.OfType<UIStageKeyEntity>().Any(static key => key.Available));
    }

    [Fact]
    public void A_key_that_is_used_goes_into_the_door()
    {
        // Elves and things are removed so that nothing but the key lies on the island and nobody
        // stands before it. Then the taps at (-14, 12) can only mean the key.
        EnterIslandAfter(static player =>
        {
            player.Data.Level = Levels.Of(GameFunctionType.Stage);
            player.Data.Elfs.Clear();
            // ToArray makes a copy, since Remove changes the collection that the loop would
            // otherwise be walking through.
            foreach (var item in player.Island.Items.ToArray())
            {
                player.Island.Remove(item);
            }

            player.Island.Create(ThingId.YellowKey, new CommonMap.COORD { X = -14, Y = 12 });
        });
        Hand.WaitFor("the way to the door", static () => Hand.Find("StageUnlockEnter") is { ActiveSelf: true });
        // The first tap selects the key and the second one uses it.
        TapMap(ScreenPointOf(-14, 12));
        TapMap(ScreenPointOf(-14, 12));
        Hand.WaitFor("the door", static () => GameEntry.UI.HasUIForm(UIFormId.GameLevelUnlockForm));
        // The reward may not even be loading yet, as the key has to turn in the door first.
        Assert.False(GameEntry.UI.IsOpenOrLoading(UIFormId.RewardInfoForm));
        Hand.WaitForNode("???");
        RunFrames(20);
        // It still turns.
        Assert.Null(Hand.Find(GameResourceMgr.GetResourceName(ThingId.YellowKey)));
        // Whoever doesn't watch it gets the reward, too.
        Hand.TapAt(Hand.ScreenPointOf(Hand.WaitForNode(nameof(UIFormId.GameLevelUnlockForm)).GetInChildren<CloseButton>()!));
        Hand.WaitFor("its reward", static () => GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Assert.True(StageChapterMgr.Instance.isGetUnlockItem(ThingId.YellowKey));
        Assert.Null(ItemAt(-14, 12));
        // The key hangs below the entrance as a node named after its id, so finding that path
        // shows that the entrance on the map has it too.
        Hand.WaitFor(
            "the key in its keyhole",
            () => MapMgr.Instance.GetEntrance(GameFunctionType.Stage)?.Node.Find($"AnimTarget/Keys/{ThingId.YellowKey}") != null
        );

        // The answer that opened the door was lost with the connection.
        GameEntry.UI.CloseUIForm(UIFormId.GameLevelUnlockForm);
        Hand.WaitFor("the way to the door again", static () => Hand.Find("StageUnlockEnter") is { ActiveSelf: true });
        // Only the server knows that the door is open, as no push follows. The client still shows
        // the way to the door and asks for it to be opened, and the answer must bring it up to
        // date.
        ActOnServer(static player => player.Get<StagesData>().IsOpen = true);
        StageChapterMgr.Instance.UnlockStage();
        Hand.WaitFor("no way to an open door", static () => Hand.Find("StageUnlockEnter") is not { ActiveSelf: true });
        Assert.Empty(Errors);
    }

    [Fact]
    public void Behind_the_door_waits_the_first_chapter()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = Levels.Of(GameFunctionType.Stage);
            player.Get<StagesData>().Keys.AddRange(StageRules.Keys);
        });
        // The keys were put in on the server, so the client has to know of as many before the door
        // is opened.
        Hand.WaitFor("the keys", static () => StageChapterMgr.Instance.ItemStageGetConfigIds.Count == StageRules.Keys.Length);
        GameEntry.UI.OpenUIForm(UIFormId.GameLevelUnlockForm);
        // With the keys collected, the door shows each of them by its name.
        Array.ForEach(StageRules.Keys, key => Hand.WaitForNode(GameResourceMgr.GetResourceName(key)));
        Hand.Wait(1);
        Hand.Tap(Texts.Get("Stage/Door/Open"));
        Hand.WaitFor("its reward", static () => GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
        // The chapters follow, whether or not the player takes the reward away.
        Assert.StartsWith("1 ", ((Text)Hand.WaitForNode("m_ChapterTitle")).Value, StringComparison.Ordinal);
        Assert.Empty(Errors);
    }

    [Fact]
    public void The_door_that_keys_have_opened_stays_open_at_any_level()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 12;
            player.Get<StagesData>().Keys.AddRange(StageRules.Keys);
        });
        Hand.WaitFor("the keys", static () => StageChapterMgr.Instance.ItemStageGetConfigIds.Count == StageRules.Keys.Length);
        // At level 12 the entrance refuses as long as the door is closed. The same call must
        // succeed in the loop below, although the level hasn't changed.
        Assert.False(EntranceMgr.Instance.OpenUIForm(GameFunctionType.Stage));
        StageChapterMgr.Instance.Open(static () => { });
        Hand.WaitFor("its reward", static () => GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        // The first visit follows the opening directly. For the second one the island has been
        // entered again, so the open door must also be known from what the server stored.
        for (int visit = 0; visit < 2; visit++)
        {
            Hand.WaitFor("the open door", static () => StageChapterMgr.Instance is { IsUnlocked: true, IsItemStageUnlock: true });
            Assert.True(EntranceMgr.Instance.OpenUIForm(GameFunctionType.Stage));
            Hand.WaitForNode(nameof(UIFormId.StageChapterSelectForm));
            EnterIsland();
        }

        Assert.Empty(Errors);
    }

    /// <summary>The largest one, with everything that the others have.</summary>
    [Fact]
    public void The_last_stage_can_be_won()
    {
        const int bottledSky = 1220201;
        var game = EnterStage(301);
        // It leaves something else by day and by night, but always something.
        Assert.True(GameEntry.ConfigTable.Tables.DTStageItemDef[bottledSky].CheckExtraCombos);
        Assert.True(game.PlayToEnd(), StagePlayer.Describe());
        Assert.Empty(Errors);
    }

    [Fact]
    public void Whoever_plays_a_stage_takes_things_and_not_the_elves_before_them()
    {
        const int spoon = 1200101;
        // There are only two ways to merge them: the first onto the last, or the last onto the first.
        var game = EnterStageWith((c_Berry, 1, 1), (c_Berry, 2, 1), (c_Berry, 2, 2), (spoon, 1, 2));
        // The elf stands two units below the first berry and so before it. The player still has to
        // get hold of the berry and not of the elf.
        PutElfBefore(StageTileMgr.Instance.GetTile(1, 1)!, 2);
        // Berries vanish when the three are merged into something else. The loop stops as soon as
        // none is left, and four moves are the limit, so a player that keeps grasping the elf
        // fails at the count below instead of running on.
        for (int i = 0; i < 4 && StageItemMgr.Instance.GetItemCount(c_Berry) > 0; i++)
        {
            game.DoNextMove();
        }

        Assert.Equal(0, StageItemMgr.Instance.GetItemCount(c_Berry));
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_thing_that_an_elf_hides_completely_is_taken_when_the_elf_has_gone()
    {
        const int plate = 1200103;
        // Only its middle can be touched between them.
        (int X, int Y)[] before = [(1, 1), (1, 2), (2, 1), (0, 1), (1, 0), (0, 0), (0, 2), (2, 0)];
        // The berry lies at (2, 2) and the plates on the other eight places from (0, 0) to (2, 2),
        // so that its neighbours cover its edges.
        EnterStageWith([(c_Berry, 2, 2), .. before.Select(static place => (plate, place.X, place.Y))]);
        var berry = StageItemMgr.Instance.ItemDic.Values.Single(static item => item.ItemDef.ID == c_Berry);
        // Elves walk on, so the elf is put back in each try, until the point of the berry belongs
        // to another node.
        Hand.WaitFor(
            "an elf before it",
            () =>
            {
                PutElfBefore(berry.MetaTile!.Tiles.First(), 1);
                return EntityUnder(Hand.ScreenPointOf(berry))?.Node != berry.Entity!.Node;
            }
        );
        // WaitForTouchPoint has to give a point at which the berry itself is hit again, and the
        // lookup at that point confirms it.
        Assert.Equal(berry.Entity!.Node, EntityUnder(Hand.WaitForTouchPoint(berry))?.Node);
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_stage_goes_on_where_the_player_left_it_also_after_the_program_was_killed()
    {
        var game = EnterStage(102);
        // Eight moves make the board differ from a fresh one. Otherwise a stage that began anew
        // would pass the comparison too.
        for (int i = 0; i < 8; i++)
        {
            game.DoNextMove();
        }

        // Everything has come down.
        Hand.Wait(1);
        // The board is kept as text, because the objects that describe it are gone once the stage
        // is left.
        string board = StagePlayer.Describe();
        StageMapMgr.BackMergeMap();
        Hand.WaitForIsland();
        // Leaving must empty the client's items, so the board that is seen later can't be a
        // leftover.
        Assert.Empty(StageItemMgr.Instance.ItemDic);
        RestartAfterKill();
        Hand.WaitFor("how far the player is", static () => StageChapterMgr.Instance.IsUnlocked);
        // The elves that went in still count as being in the stage after the restart, which is why
        // no choice of elves follows the tap on the stage.
        Assert.True(StageElves.HaveStageElf);
        // Whoever is still inside needs nobody else.
        GameEntry.UI.OpenUIForm(UIFormId.LevelSelectionForm);
        Hand.Tap("Level102");
        new StagePlayer(Hand).WaitForBoard();
        Assert.Equal(board, StagePlayer.Describe());
        Assert.Empty(Errors);
    }

    [Fact]
    public void What_finds_no_room_waits_in_a_bubble_also_while_the_player_is_away()
    {
        EnterStage(101);
        // Forty are more than the board has room for, so some must end in bubbles.
        Hand.Give(c_Berry, 40);
        Hand.WaitFor("a bubble", static () => BubbleMgr.Instance.BubbleCount > 0);
        int bubbles = BubbleMgr.Instance.BubbleCount;
        StageMapMgr.BackMergeMap();
        Hand.WaitForIsland();
        // No elves are named this time, as those of the first entry are still inside.
        StageChapterMgr.Instance.C_STAGE_MAP(101);
        var game = new StagePlayer(Hand);
        game.WaitForBoard();
        Assert.Equal(bubbles, BubbleMgr.Instance.BubbleCount);
        // The bubbles must not keep the stage from being won.
        Assert.True(game.PlayToEnd(), StagePlayer.Describe());
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_story_that_found_no_pause_is_told_at_the_next_visit()
    {
        const int plate = 1200103;
        EnterStage(101);
        // Without waiting for forms, which would be the pause.
        GMManager.Startup();
        // Asks for the plate directly, where other tests use Hand.Give.
        GMManager.C_GM_Reward(plate, 1, GMManager.Add);
        // A tap each second keeps the player busy. The place is chosen anew in each round from the
        // tiles that are free just then, so that the tap touches no thing.
        for (int i = 0; i < 22; i++)
        {
            Hand.TapAt(
                Camera.Main.WorldToScreen(
                    StageTileMgr.Instance.All.First(static tile => tile is { IsFree: true, IsLiving: true }).Pos.ToVector2()
                )
            );
            Hand.Wait(1);
            Assert.Null(Hand.Find(nameof(PlotStoryForm)));
        }

        // Nor may the story come in the quiet seconds after the last tap.
        Hand.Wait(5);
        Assert.Null(Hand.Find(nameof(PlotStoryForm)));
        Hand.CloseForms();
        Hand.Tap("BtnBackHome");
        Hand.Tap("BtnConfirm");
        // The assertion is inside the condition, so it is checked at each look along the way and
        // not only on arrival.
        Hand.WaitFor(
            "the island",
            static () =>
            {
                Assert.Null(Hand.Find(nameof(PlotStoryForm)));
                return MapMgr.Instance.IsInGardenMap;
            }
        );
        Hand.WaitForIsland();
        // What came on the island has nothing to do with the stage.
        GameEntry.UI.OpenUIForm(UIFormId.UserInfoForm);
        Hand.CloseForms();
        // Another one is due at the same time.
        ActOnServer(static player => StageLevel.Of(player).Data.Missions.Clear());
        StageChapterMgr.Instance.C_STAGE_MAP(101);
        for (int told = 1; told <= 2; told++)
        {
            Hand.WaitForNode(nameof(PlotStoryForm));
            Hand.Wait(1);
            // The server has recorded the story while its form is still open, so the count is one
            // in the first round and two in the second.
            ActOnServer(player => Assert.Equal(told, StageLevel.Of(player).Data.Missions.Count));
            GameEntry.UI.CloseUIForm(UIFormId.PlotStoryForm);
            Hand.Wait(0.5f);
        }

        Assert.Empty(Errors);
    }

    [Fact]
    public void What_is_selected_goes_into_the_outline_that_is_tapped()
    {
        const int plate = 1200103;
        const int itsStory = 1012;
        EnterStage(
            101,
            static player =>
            {
                // The stage counts as entered and the story of the plate as told. Otherwise that
                // story would open over the board when the plate is given.
                player.Get<StagesData>().Entered = 101;
                StageLevel.Of(player).Data.Missions.Add(itsStory);
                // Nobody stands before it.
                player.Data.Elfs.Clear();
            }
        );
        // Nobody learns what waits under the fog.
        var camera = GameEntry.CameraManager.Position2D;
        // Takes a place under fog whose outline is for something other than the plate, so its text
        // can't be mistaken for the one that is asked for later.
        var hidden = StageTileMgr.Instance.All.First(static tile =>
            tile is { OutlineDef: not null and not { ID: plate }, InteractiveComponent: StageTileEntityInteractive, Fogged: true }
        );
        GameEntry.CameraManager.SetCamera(hidden.Pos.ToVector2());
        Hand.Wait(0.5f);
        Hand.TapAt(Camera.Main.WorldToScreen(hidden.Pos.ToVector2()));
        Hand.Wait(0.5f);
        Assert.Null(Hand.Find(Texts.Get("Stage/Wanted", hidden.OutlineDef!.Name, hidden.OutlineDef.Level)));
        // The view returns to where it was, as the visible outline and the things beside it are
        // tapped next.
        GameEntry.CameraManager.SetCamera(camera);
        Hand.Wait(0.5f);
        // An outline in sight tells what belongs there, whatever else is selected.
        var row = GameEntry.ConfigTable.Tables.DTStageItemDef[plate];
        string asked = Texts.Get("Stage/Wanted", row.Name, row.Level);
        var outline = StageTileMgr.Instance.All.Single(static tile => tile is { OutlineDef.ID: plate, IsHidden: false });
        // The nearest thing of a single tile that can be moved. Being close, it can be tapped
        // without moving the view away from the outline.
        var other = StageItemMgr
            .Instance.ItemDic.Values.Where(static item => item is { W: 1, H: 1, Entity.IsInADraggableState: true })
            .MinBy(item => Vector2.Distance(item.MetaTile!.Center.ToVector2(), outline.Pos.ToVector2()))!;
        Hand.TapAt(Hand.ScreenPointOf(other));
        Hand.Wait(0.5f);
        // Makes sure that the other thing is really selected before the outline is tapped.
        // Otherwise the text would prove nothing about a selection.
        Assert.Same(other.Entity, (GameEntry.GameEntityMoverManager.PreviousObject as BoardItemInteractive)?.Owner);
        Hand.TapAt(Camera.Main.WorldToScreen(outline.Pos.ToVector2()));
        Hand.WaitForNode(asked);
        Hand.Give(plate, 1);
        // A thing is in the dictionary before it can be used, so this waits for its entity to be
        // ready as well.
        Hand.WaitFor(
            "the plate",
            static () =>
                StageItemMgr.Instance.ItemDic.Values.Any(static item => item is { ItemDef.ID: plate, Entity.AvailableForGeneralUse: true })
        );
        Hand.TapAt(Hand.ScreenPointOf(StageItemMgr.Instance.ItemDic.Values.Single(static item => item.ItemDef.ID == plate)));
        Hand.Wait(0.5f);
        // The same tap that only told what is wanted now moves the plate, as this time the right
        // thing is selected.
        Hand.TapAt(Camera.Main.WorldToScreen(outline.Pos.ToVector2()));
        Hand.WaitFor("the plate in its place", () => !outline.CanFill);
        // What fills an outline is no longer counted as a thing on the board.
        Assert.Equal(0, StageItemMgr.Instance.GetItemCount(plate));
        Hand.TapAt(Camera.Main.WorldToScreen(outline.Pos.ToVector2()));
        Hand.WaitForNode(Texts.Get("Stage/Filled"));
        Assert.Empty(Errors);
    }

    [Fact]
    public void An_outline_reaches_as_far_as_it_is_painted()
    {
        const int rails = 1210203;
        EnterStage(
            203,
            static player =>
            {
                player.Get<StagesData>().Entered = 203;
                var board = StageLevel.Of(player).Board;
                // ToList copies the items first, because Remove changes the collection while it is
                // gone through.
                board.Items.ToList().ForEach(board.Remove);
                board.Create(rails, new CommonMap.COORD { X = 1, Y = 1 });
                board.Create(rails, new CommonMap.COORD { X = 5, Y = 4 });
                // Nobody stands before it.
                player.Data.Elfs.Clear();
            }
        );
        // Its upper half is before a waste basket, and another one stands beside it.
        var outline = StageTileMgr.Instance.GetMetaTile(1, 4, 2, 1)!;
        // An offset from the centre of the outline in units of the world. It leads to the painted
        // part that rises above the tiles.
        var upperHalf = new Vector2(1.4f, 2.6f);
        var row = GameEntry.ConfigTable.Tables.DTStageItemDef[rails];
        Hand.TapAt(ToScreen(outline, upperHalf));
        Hand.WaitForNode(Texts.Get("Stage/Wanted", row.Name, row.Level));
        // An offset of default is (0, 0), so this hits the centre of the first of the rails and
        // selects it.
        Hand.TapAt(ToScreen(Rails()[0].MetaTile!, default));
        Hand.Wait(0.5f);
        // The tap goes to the second tile while the check asks the first one, so the outline must
        // be filled as a whole.
        Hand.TapAt(Camera.Main.WorldToScreen(outline.Tiles[1].Pos.ToVector2()));
        Hand.WaitFor("the first in its place", () => Rails().Length == 1 && !((StageTileCtrl)outline.Tiles[0]).CanFill);

        // The other one hides a part of its outline. Whoever takes it by its upper half and lets go over the outline holds it too low.
        outline = StageTileMgr.Instance.GetMetaTile(6, 5, 2, 1)!;
        // The thing is taken 1.4 to the right of and 2.6 above its centre and let go at the centre
        // of the outline. If it keeps its place under the finger, its own centre ends 1.4 to the
        // left and 2.6 below, and it must still find its place.
        Hand.Drag(ToScreen(Rails()[0].MetaTile!, upperHalf), ToScreen(outline, default));
        Hand.WaitFor("the second in its place", () => Rails().Length == 0 && !((StageTileCtrl)outline.Tiles[0]).CanFill);
        Assert.Empty(Errors);

        // The items are asked again at each call, so the length falls from 2 to 1 to 0 as outlines
        // are filled, and [0] is one that is still left.
        static StageItemCtrl[] Rails() => [.. StageItemMgr.Instance.ItemDic.Values.Where(static item => item.ItemDef.ID == rails)];
        static Vector2 ToScreen(MetaTile place, Vector2 offset) => Camera.Main.WorldToScreen(place.Center.ToVector2() + offset);
    }

    [Fact]
    public void The_panel_of_a_tree_follows_the_harvests()
    {
        EnterStage(
            101,
            static player =>
            {
                // One elf with a capacity of 2 remains, so exactly two harvests are possible and
                // the third attempt must fail.
                while (player.Data.Elfs.Count > 1)
                {
                    player.Data.Elfs.RemoveAt(0);
                }

                player.Data.Elfs[0].Capacity = 2;
            }
        );
        var tree = StageTileMgr.Instance.GetTile(3, 3)!.TreeCtrl!;
        var foot = Camera.Main.WorldToScreen(tree.MetaTile!.Center.ToVector2());
        // The first tap on the tree opens its panel, and the next one on the tree starts a
        // harvest.
        TapMap(foot);
        Hand.WaitFor("four harvests", static () => Left() == 4);
        Hand.Wait(0.5f);
        // It hides a sign that would say what is missing.
        var panel = GameEntry.Entity.All.OfType<StageTreeUIEntity>().Single().Node.Children[0].Find<UINode>("Collect")!;
        var bar = EntityUI.GetScreenRect(panel.GetInChildren<TwinkleProgress>()!);
        // A tap on the middle of the bar has to end there. If it went through, it would either
        // bring up the message of the sign behind it or start a harvest.
        Hand.TapAt(new Vector2(bar.MidX, bar.MidY));
        Hand.Wait(0.5f);
        Assert.Null(Hand.Find("Toast"));
        Assert.Equal(4, Left());
        // What it covers of the tree itself still takes the second tap.
        var place = EntityUI.GetScreenRect(panel);
        // Two units inside the edge of the panel, where the crown of the tree lies behind it.
        var crown = new Vector2(place.MidX, place.Top + 2);
        // Checks the ground for the next tap: if the tree weren't painted at this point, the tap
        // couldn't show that it passes through the panel.
        Assert.True(Picking.IsPainted(tree.Entity!.AnimComponent.AnimTarget, Camera.Main.ScreenToWorld(crown)));
        Hand.TapAt(crown);
        Hand.WaitFor("a harvest", () => tree.Info.HarvestCount == 1);
        // The tree is tapped again to see the panel after the first harvest, which must have left
        // three of four.
        TapMap(foot);
        Hand.WaitFor("three harvests", static () => Left() == 3);
        // This harvest is started without a tap, so the open panel has to follow by itself, from
        // three to two.
        StageElves.ClickTryAssignedElfGoWork((StageTreeItemEntity)tree.Entity!);
        Hand.WaitFor("another harvest", () => tree.Info.HarvestCount == 2);
        Assert.Equal(2, Left());
        // Nobody has the strength for another one, and says so unasked.
        Hand.WaitForNode(Texts.Get("Stage/Tired"));
        Assert.Empty(Errors);

        // Counts the pieces of the bar that are lit. Without a panel there is no bar and the
        // result is 0, and a second panel would make SingleOrDefault throw.
        static int Left()
        {
            List<TwinkleProgress> bars = [];
            GameEntry.Entity.All.OfType<StageTreeUIEntity>().SingleOrDefault()?.Node.GetAllInChildren(bars);
            return bars.SelectMany(static bar => bar.Children).OfType<Surface>().Count(static piece => piece.ActiveSelf);
        }
    }

    [Fact]
    public void Bubbles_of_one_tree_lie_side_by_side()
    {
        EnterStage(101);
        Hand.Give(c_Berry, 40);
        Hand.WaitFor("no land left", static () => BubbleMgr.Instance.BubbleCount > 0);
        Hand.Wait(1);
        // Remembers the bubbles that came from the gift, so that Except can leave only those of
        // the tree at the end.
        BubbleEntity[] others = [.. BubbleMgr.Instance.All];
        var tree = StageTileMgr.Instance.GetTile(3, 3)!.TreeCtrl!;
        // Each try clears away a story and sends an elf to work if the tree is there and ready.
        // With no land left, two harvests must add at least two bubbles to the earlier ones.
        Hand.WaitFor(
            "two harvests",
            () =>
            {
                GameEntry.UI.CloseUIForm(UIFormId.PlotStoryForm);
                if (tree.Entity is StageTreeItemEntity { Available: true } shown)
                {
                    StageElves.ClickTryAssignedElfGoWork(shown);
                }

                return BubbleMgr.Instance.BubbleCount >= others.Length + 2;
            }
        );
        Hand.Wait(1);
        // Two bubbles at the same position would hide each other, and Distinct fails on the first
        // such pair.
        Assert.Distinct(BubbleMgr.Instance.All.Except(others).Select(static bubble => bubble.Node.LocalPosition));
        Assert.Empty(Errors);
    }

    [Fact]
    public void An_elf_leaves_its_work_to_come_along()
    {
        EnterIslandAfter(static player =>
        {
            LateGame.PrepareStreet(player, 1);
            player.Get<StagesData>().IsOpen = true;
            player.Data.Amounts[(int)CurrencyType.StageTicket] = 4;
        });
        Hand.WaitFor("how far the player is", static () => StageChapterMgr.Instance.IsUnlocked);
        // Needs an elf that is at work and still has strength, as only such a one can show that it
        // leaves its work. First throws if the preparation gave none.
        var elf = ElfMgr.Instance.AllElfDic.Values.First(static elf =>
            elf is { ActionStatusValue: ElfAction.Working, ElfWorkCapacityLeft: > 0 }
        );
        GameEntry.UI.OpenUIForm(UIFormId.LevelElfSelectionForm, GameEntry.ConfigTable.Tables.DTStageList[101]);
        Hand.Wait(1);
        // Only those of one kind are looked at.
        foreach (var quality in (Quality[])[Quality.SS, Quality.S, Quality.A, Quality.B, Quality.C])
        {
            Hand.Tap($"{quality}");
            List<Button> cells = [];
            GameEntry.UI.GetUIForm(UIFormId.LevelElfSelectionForm)!.GetAllInChildren(cells);
            // Compares the names of the cells with those of the elves of this quality. Both sides
            // are sorted, since the order in the form isn't the matter here, and the prefix leaves
            // out the other buttons.
            Assert.Equal(
                ElfMgr
                    .Instance.AllElfDic.Values.Where(each => each.DRElf.Quality == quality)
                    .Select(static each => "Elf" + each.ElfServerId)
                    .Order(),
                cells.Select(static cell => cell.Name).Where(static name => name.StartsWith("Elf", StringComparison.Ordinal)).Order()
            );
        }

        Hand.Tap($"{elf.DRElf.Quality}");
        Hand.Tap(Texts.Get("Common/All"));
        Hand.Wait(0.5f);
        // Where the other cells are before anything is chosen. The chosen elf is left out, as its
        // own cell may change.
        var places = Places().Where(each => each.Key != "Elf" + elf.ElfServerId).ToList();
        // Two empty lists would be equal too, so there must be others to watch.
        Assert.NotEmpty(places);
        // It was chosen by mistake, and then after all.
        for (int i = 0; i < 2; i++)
        {
            // The first round chooses the elf and takes it back by its place among the chosen. The
            // second one chooses it again and leaves it so.
            Pointers.Click(Hand.Find("Elf" + elf.ElfServerId)!);
            Hand.Wait(0.5f);
            // Nobody moves up below the hand.
            Assert.Equal(places, Places().Where(each => each.Key != "Elf" + elf.ElfServerId));
            if (i == 0)
            {
                Hand.Tap("Chosen0");
                Hand.Wait(0.5f);
            }
        }

        Hand.Tap("m_BtnConfirm");
        new StagePlayer(Hand).WaitForBoard();
        // Exactly this elf is in the stage: one that stayed at work, or one that was chosen twice,
        // would show in the list.
        Assert.Equal(
            [elf.ElfServerId],
            ElfMgr.Instance.AllElfDic.Values.Where(static elf => elf.IsInStage).Select(static elf => elf.ElfServerId)
        );
        Assert.Empty(Errors);

        // Gives the name of each elf's cell with its index among the children of its parent. If
        // the cells behind a chosen one moved up, their indexes would change.
        static IEnumerable<KeyValuePair<string, int>> Places()
        {
            List<Button> cells = [];
            GameEntry.UI.GetUIForm(UIFormId.LevelElfSelectionForm)!.GetAllInChildren(cells);
            return cells
                .Where(static cell => cell.Name.StartsWith("Elf", StringComparison.Ordinal))
                .Select(static cell => KeyValuePair.Create(cell.Name, cell.Parent!.Children.ToList().IndexOf(cell)));
        }
    }

    [Fact]
    public void Clouds_go_for_whoever_brings_their_key()
    {
        const int key = 1200601;
        const int letter = 1200503;
        const int clouds = 1;
        var game = EnterStage(103);
        var sign = StageCloudMgr.Instance.GetCloudArea(clouds)!.Sign!;
        // Moves the view to the sign before tapping, because the sign may be out of sight. The
        // point on the screen is worked out after the view has come to rest, as an earlier one
        // would be wrong by then.
        void TapSign()
        {
            Hand.Wait(0.5f);
            GameEntry.CameraManager.SetCamera(sign.Node.LocalPosition.ToVector2());
            Hand.Wait(0.5f);
            TapMap(Camera.Main.WorldToScreen(sign.InteractiveComponent.Node.ToWorld(Vector2.Zero)));
            Hand.Wait(0.5f);
        }

        // Without a key the tap must leave the clouds where they are.
        TapSign();
        Assert.True(StageCloudMgr.Instance.HasCloudArea(clouds));
        Hand.Give(key, 1);
        Hand.WaitFor("the key", static () => StageItemMgr.Instance.GetItemCount(key) == 1);
        // A moment later the view glides to the sign, unless that is in sight. On a busy machine the key may only have come now.
        Hand.Wait(2);
        var found = StageItemMgr.Instance.ItemDic.Values.Single(static item => item.ItemDef.ID == key);
        // The key may lie out of sight, so the view goes to it before it is tapped.
        GameEntry.CameraManager.SetCamera(found.MetaTile!.Center.ToVector2());
        Hand.Wait(0.5f);
        TapMap(Hand.ScreenPointOf(found));
        // The info bar of a selected thing takes the place of the bag button, so the missing
        // button shows that the key is selected.
        Hand.WaitFor("the info bar", static () => Hand.Find("BtnBag") == null);
        TapSign();
        Hand.WaitFor(
            "what lay there",
            static () => !StageCloudMgr.Instance.HasCloudArea(clouds) && StageItemMgr.Instance.GetItemCount(letter) == 3
        );
        Hand.Wait(2);
        // The key is used up and nothing is selected any more, which brings the bag button back.
        Hand.WaitForNode("BtnBag");
        Assert.Equal(0, StageItemMgr.Instance.GetItemCount(key));
        Assert.False(StageCloudMgr.Instance.HasCloud(15, 16));
        // Plays on until the three letters have been merged. The moves in between may be about
        // other things, but each must find something to do.
        while (StageItemMgr.Instance.GetItemCount(letter) == 3)
        {
            Assert.True(game.DoNextMove());
        }

        // What three letters become waits on the island.
        Hand.WaitForNode(GameResourceMgr.GetResourceName(GameEntry.ConfigTable.Tables.DTStageItemDef[letter].CombosObj1));

        // Elves come along when the player goes for good.
        Hand.Tap("BtnBackHome");
        // This is the answer with which the elves leave too. With BtnConfirm they stay in the
        // stage, and HaveStageElf remains true.
        Hand.Tap("BtnOther");
        Hand.WaitFor("the small world", static () => GameEntry.UI.HasUIForm(UIFormId.LevelLeaveForm));
        Hand.WaitForIsland();
        Assert.False(StageElves.HaveStageElf);
        Assert.Empty(Errors);
    }

    [Fact]
    public void The_copy_in_a_jar_can_be_bought()
    {
        const int jar = 300401;
        const int basket = 1200203;
        EnterStage(
            101,
            static player =>
            {
                player.Get<StagesData>().Entered = 101;
                var board = StageLevel.Of(player).Board;
                // Goes through a copy, as Remove changes the board's own collection.
                foreach (var item in board.Items.ToArray())
                {
                    board.Remove(item);
                }

                // ItemConfigId says what is in the jar. Both jars hold the same thing: one is
                // bought and the other is left until its time is up.
                board.Create(jar, new CommonMap.COORD { X = 1, Y = 1 }).ItemConfigId = basket;
                board.Create(jar, new CommonMap.COORD { X = 1, Y = 3 }).ItemConfigId = basket;
                player.Data.Amounts[(int)CurrencyType.Diamond] = 50;
                // Nobody stands before it.
                player.Data.Elfs.Clear();
            }
        );
        int diamonds = UserDataManager.Instance.GetDiamond();
        // The jars are told apart by their row, and this is the one at Y = 1. The board holds
        // nothing else, so Single is enough.
        var place = Camera.Main.WorldToScreen(
            StageItemMgr.Instance.ItemDic.Values.Single(static item => item.Y == 1).MetaTile!.Center.ToVector2()
        );
        Hand.TapAt(place);
        Hand.Wait(1);
        Hand.Tap("m_BtnOpen");
        Hand.Wait(1);
        Hand.Tap("m_BtnBuy");
        Hand.WaitFor("the copy", static () => StageItemMgr.Instance.GetItemCount(basket) == 1);
        // The jar that was bought has gone and only the other one is left.
        Assert.Equal(1, StageItemMgr.Instance.GetItemCount(jar));
        Hand.WaitFor("its price", () => UserDataManager.Instance.GetDiamond() < diamonds);

        // It goes into the bag and comes out again.
        Hand.Wait(1);
        Hand.TapAt(
            Camera.Main.WorldToScreen(
                StageItemMgr.Instance.ItemDic.Values.Single(static item => item.ItemDef.ID == basket).MetaTile!.Center.ToVector2()
            )
        );
        Hand.Tap("m_BtnPack");
        // Both counts are asked together, so the basket can be neither lost nor doubled on its way
        // into the bag.
        Hand.WaitFor(
            "it in the bag",
            static () => StageBackpackMgr.Instance.CountOf(basket) == 1 && StageItemMgr.Instance.GetItemCount(basket) == 0
        );
        Hand.Tap("BtnBag");
        Hand.Tap($"Packed{basket}");
        Hand.WaitFor(
            "it on the board",
            static () => StageBackpackMgr.Instance.CountOf(basket) == 0 && StageItemMgr.Instance.GetItemCount(basket) == 1
        );
        // What nobody buys in time is gone.
        WallClock.Skip(TimeSpan.FromSeconds(GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.StageCopyJarTime));
        // The clock was moved on by the time that a jar lasts, and the jar that is still closed
        // must vanish without a tap.
        Hand.WaitFor("the other jar gone", static () => StageItemMgr.Instance.GetItemCount(jar) == 0);
        Assert.Empty(Errors);
    }

    [Fact]
    public void Two_quick_taps_in_the_store_buy_one_thing()
    {
        // Enters the first stage whose store has a chain of things to sell.
        EnterStage(
            World.Tables.DTStageList.DataList.First(static row => row.StoreItemChain.Count > 0).ID,
            static player =>
            {
                // There is plenty of each currency, so a purchase that doesn't happen can't be put
                // down to the price.
                foreach (var money in new[] { CurrencyType.Gold, CurrencyType.Wood, CurrencyType.Diamond })
                {
                    player.Data.Amounts[(int)money] = 100_000;
                }
            }
        );
        Hand.WaitFor("the store", static () => StageStoreMgr.Instance.IsGetDataComplete);
        var item = StageStoreMgr.Things.First();
        int count = StageItemMgr.Instance.GetItemCount(item.ID);
        GameEntry.UI.OpenUIForm(UIFormId.StageStoreForm);
        Hand.WaitForNode(Texts.Get("Stage/Store/Left", item.ValueACount));
        // The second call follows in the same frame, before the first can have been answered. Only
        // one thing may be sold, so the number left falls by one and not by two.
        StageStoreMgr.Instance.Buy(StageWareKind.Thing, item);
        StageStoreMgr.Instance.Buy(StageWareKind.Thing, item);
        Hand.WaitFor("the thing", () => StageItemMgr.Instance.GetItemCount(item.ID) > count);
        Hand.WaitForNode(Texts.Get("Stage/Store/Left", item.ValueACount - 1));
        Hand.Wait(1);
        Assert.Equal(
            (count + 1, 1),
            (StageItemMgr.Instance.GetItemCount(item.ID), StageStoreMgr.Instance.SoldOf(StageWareKind.Thing, item))
        );

        // Nor does a double click buy two, however soon the first is answered.
        var price = Hand.ScreenPointOf($"Goods{item.ID}/BtnBuy");
        // The second purchase is waited for first, so the tap after it can't be refused just
        // because a request is still on its way. It must be ignored for coming too soon.
        Hand.TapAt(price);
        Hand.WaitFor("the second one", () => StageStoreMgr.Instance.SoldOf(StageWareKind.Thing, item) == 2);
        Hand.TapImmediately(price);
        // Gives a third purchase the time to happen, since its absence can only be seen after a
        // while.
        Hand.Wait(1);
        Assert.Equal(2, StageStoreMgr.Instance.SoldOf(StageWareKind.Thing, item));

        // Whoever goes on buying isn't held up.
        for (int sold = 3; sold <= item.ValueACount; sold++)
        {
            // Two are sold already, so the loop goes from the third to the last in stock. The
            // pause is as short as a quick player's, and each tap must count.
            Hand.Wait(c_QuickTaps);
            Hand.TapImmediately(price);
            Hand.WaitFor("the next one", () => StageStoreMgr.Instance.SoldOf(StageWareKind.Thing, item) == sold);
        }

        Assert.Empty(Errors);
    }

    [Fact]
    public void What_the_counter_sells_stands_on_the_board_or_in_the_bag_and_the_book_knows_it()
    {
        const int tangerine = 1200203;
        const int scrap = 1200501;
        const int cucumber = 1200302;
        const int cherries = 1200202;
        EnterStage(
            102,
            static player =>
            {
                // The sums are chosen so that each purchase can be followed in the purse: 1000
                // gold and 10 diamonds are the start of the sums below.
                player[CurrencyType.Gold] = 1000;
                player[CurrencyType.Wood] = 18;
                player[CurrencyType.Diamond] = 10;
                player.Get<StagesData>().Entered = 102;
                var data = StageLevel.Of(player).Data;
                // There is one left at the first price.
                data.ShopFilledAt = World.Now;
                // With two counted as sold, one more can be had for gold. After that the price is
                // in diamonds.
                data.SoldThings[tangerine] = 2;
                // Nobody stands before it.
                player.Data.Elfs.Clear();
            }
        );
        Hand.WaitFor("the store", static () => StageStoreMgr.Instance.IsGetDataComplete);
        Hand.Tap("BtnShop");
        Hand.WaitForNode(Texts.Get("Stage/Store/Left", 1));
        // 1000 - 72 leaves 928 gold, and the diamonds stay at 10.
        Buy(tangerine, "72");
        Hand.WaitFor("the first", static () => StageItemMgr.Instance.GetItemCount(tangerine) == 1);
        Assert.Equal((928, 10), Purse());
        Buy(tangerine, "2");
        // The price has changed below the finger.
        Assert.Equal((928, 10), Purse());
        // The purse is untouched until the player has agreed to the new price. Then 2 of the 10
        // diamonds go.
        Hand.Tap("BtnConfirm");
        Hand.WaitFor("the second", static () => StageItemMgr.Instance.GetItemCount(tangerine) == 2);
        Assert.Equal((928, 8), Purse());
        Buy(scrap, "12");
        Hand.Tap(Texts.Get("Stage/Store/FromBag"));
        Buy(tangerine, "72");
        Hand.WaitFor("one in the bag", static () => StageBackpackMgr.Instance.CountOf(tangerine) == 1);
        // Two purchases have come off the 928 gold: 12 for the scrap and 72 for the one in the
        // bag, which leaves 844.
        Assert.Equal((844, 8), Purse());
        // The goods for the bag have a count of their own, so the two sold beforehand and the two
        // bought for the board don't lessen it.
        Hand.WaitForNode(Texts.Get("Stage/Store/Left", 2));
        Hand.Tap("BtnClose");
        Hand.WaitFor("the board", static () => Hand.Find(nameof(StageStoreForm)) == null);

        // The first of its kind brings stars, and is known from now on.
        Hand.Tap("BtnBook");
        // Two kinds have been found so far, the tangerine and the scrap. Having several of one
        // kind adds nothing to the book.
        Hand.WaitForNode("2/12");
        // This one hasn't been found yet, so its slot answers with a message and no description.
        TapSlot(1200202);
        Hand.WaitForNode(Texts.Get("Error/550007"));
        TapSlot(tangerine);
        Assert.Equal(GameEntry.ConfigTable.Tables.DTStageItemDef[tangerine].Name, ((Text)Hand.WaitForNode("m_DefNameTxt")).Value);
        Hand.Tap("BtnClose");
        Hand.WaitFor("the board", static () => Hand.Find(nameof(LevelIllustratedForm)) == null);

        // What is selected can be sold.
        Hand.Wait(1);
        Hand.TapAt(
            Camera.Main.WorldToScreen(
                StageItemMgr.Instance.ItemDic.Values.First(static item => item.ItemDef.ID == scrap).MetaTile!.Center.ToVector2()
            )
        );
        // The price stands at the end of the label, and the blank before the 4 keeps a price such
        // as 14 from passing.
        Hand.WaitFor(
            "its price",
            static () => Hand.Find("m_BtnSell") is TextButton { Label: var label } && label.EndsWith(" 4", StringComparison.Ordinal)
        );
        int scraps = StageItemMgr.Instance.GetItemCount(scrap);
        Hand.Tap("m_BtnSell");
        Hand.WaitFor("the sale", () => StageItemMgr.Instance.GetItemCount(scrap) == scraps - 1);
        Hand.WaitFor("what it brought", static () => GameEntry.Entity.All.OfType<UICurrencyFetchEntity>().Any());
        // 844 + 4 makes 848. The purse follows later than the sale, so it is waited for and not
        // asserted.
        Hand.WaitFor("the gold", static () => Purse() == (848, 8));
        // What is used up leads back to the counter.
        Hand.Tap("BtnBag");
        using var proxy = ConnectThroughProxy();
        // The next request arrives spoilt, so the server refuses it. The thing must then stay in
        // the bag, and nothing may appear on the board.
        proxy.GarblesNextRequest = true;
        Hand.Tap($"Packed{tangerine}");
        // The flag falls once a request has been garbled. With no request pending either, the
        // refusal has come back.
        Hand.WaitFor("the refusal", () => !proxy.GarblesNextRequest && !Request.IsAnyPending);
        Hand.Wait(0.2f);
        GameEntry.UI.CloseUIForm(UIGroupId.Dialog);
        Assert.Equal((1, 2), (StageBackpackMgr.Instance.CountOf(tangerine), StageItemMgr.Instance.GetItemCount(tangerine)));
        // The same tap again, this time with a sound request, shows that the refusal has left
        // nothing blocked.
        Hand.Tap($"Packed{tangerine}");
        Hand.WaitFor("the third", static () => StageItemMgr.Instance.GetItemCount(tangerine) == 3);
        // What is on its way into the bag can't be used otherwise.
        GameEntry.UI.CloseUIForm(UIFormId.StageBackpackForm);
        Hand.Wait(1);
        var packed = StageItemMgr.Instance.ItemDic.Values.First(static item => item.ItemDef.ID == tangerine);
        // With the answers held back, the request to pack the thing stays open for as long as the
        // test needs.
        proxy.KeepsAnswers = true;
        StageBackpackMgr.Instance.NotifySTAGE_MAP_ITEM_ADD_PACK(packed.ItemId);
        Hand.TapAt(Hand.ScreenPointOf(packed));
        Hand.Wait(0.5f);
        // The thing is still on the board, but it may not be selected, so the button for packing
        // must not appear.
        Assert.Null(Hand.Find("m_BtnPack"));
        proxy.KeepsAnswers = false;
        Hand.WaitFor("it in the bag", static () => StageBackpackMgr.Instance.CountOf(tangerine) == 1);
        Hand.Tap("BtnBag");
        Hand.Tap($"Packed{tangerine}");
        Hand.WaitFor("it back", static () => StageItemMgr.Instance.GetItemCount(tangerine) == 3);
        // The bag holds none any more, so the tap on the empty entry opens the store, which still
        // has two of them.
        Hand.Tap($"Packed{tangerine}");
        Hand.WaitForNode(nameof(StageStoreForm));
        Hand.WaitForNode(Texts.Get("Stage/Store/Left", 2));
        // With the next delivery there is as much as ever.
        WallClock.Skip(TimeSpan.FromSeconds(GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.StageStoreRefreshCD));
        // The clock has been moved on by one delivery period, so the reduced number must give way
        // in the open form, without it being opened again.
        Hand.WaitFor("the next delivery", static () => Hand.Find(Texts.Get("Stage/Store/Left", 2)) == null);
        Hand.WaitFor(
            "when the one after that comes",
            static () =>
                Hand.Find(Texts.Get("Common/RefreshTime") + TimeUtility.FormatNowLeftTime_DayCh(StageStoreMgr.Instance.RefreshTime)) != null
        );
        // Some firsts have a story, which is told once.
        Hand.Tap(Texts.Get("UI/Backpack/Things"));
        Buy(cucumber, "18");
        Hand.Wait(2);
        // The story has to wait while the store is open, and comes as soon as it is closed.
        Assert.Null(Hand.Find(nameof(PlotStoryForm)));
        Hand.Tap("BtnClose");
        Hand.WaitForNode(nameof(PlotStoryForm));
        GameEntry.UI.CloseUIForm(UIFormId.PlotStoryForm);
        StageMapMgr.BackMergeMap();
        Hand.WaitForIsland();
        // The stage is entered anew, so that the second purchase is made after a fresh load of
        // what was found and told.
        StageChapterMgr.Instance.C_STAGE_MAP(102);
        new StagePlayer(Hand).WaitForBoard();
        Hand.Tap("BtnShop");
        Buy(cherries, "30");
        Hand.WaitFor("the cherries", static () => StageLevelIllustratedMgr.Instance.IsFound(cherries));
        Hand.Wait(1);
        Assert.Null(Hand.Find(nameof(PlotStoryForm)));
        Assert.Empty(Errors);

        // Reads the client's purse, so a comparison with it also proves that the client has heard
        // of the change.
        static (int Gold, int Diamonds) Purse() =>
            (UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.Gold), UserDataManager.Instance.GetDiamond());

        // Waits until the goods bear the expected price, because the price may change with the
        // purchase before. A wrong price therefore fails here and not later in the sums. The pause
        // at the end keeps the next purchase from being taken for a double click.
        void Buy(int item, string price)
        {
            Hand.WaitFor($"{item} for {price}", () => Hand.Find($"Goods{item}")?.GetInChildren<TextButton>()?.Label == price);
            Hand.TryTap(Hand.Find($"Goods{item}")!.GetInChildren<TextButton>()!);
            Hand.Wait(0.7f);
        }

        // Slots are found by the name of their picture, as they have no names of their own to go
        // by here. One without a sprite is passed over.
        void TapSlot(int item)
        {
            List<Slot> slots = [];
            Hand.WaitForNode(nameof(LevelIllustratedForm)).GetAllInChildren(slots);
            Hand.TryTap(slots.First(slot => slot.Picture.Sprite?.Name == $"Item/{item}"));
            Hand.Wait(0.7f);
        }
    }

    [Fact]
    public void A_stage_that_is_left_waits_under_its_glass()
    {
        EnterStage(101);
        // Nothing falls from the hand.
        var place = Hand.ScreenPointOf(
            StageItemMgr.Instance.ItemDic.Values.First(static item => item.Entity is { AvailableForGeneralUse: true })
        );
        // The thing is held in mid-drag while Escape is pressed. The key must neither let it go
        // nor leave the stage.
        Hand.DragAndHold(place, place + new Vector2(80, 40));
        Hand.Press(Key.Escape);
        Assert.True(GameEntry.GameEntityMoverManager.IsDraggingObject);
        Input.Release(0, place);
        Hand.Wait(1);
        // Nothing is held or selected now, so Escape asks whether to leave.
        GameEntry.GameEntityMoverManager.DeSelect();
        Hand.Press(Key.Escape);
        Hand.Wait(1);
        Hand.Tap("BtnConfirm");
        Hand.WaitFor("the small world", static () => GameEntry.UI.HasUIForm(UIFormId.LevelLeaveForm));
        Hand.WaitForIsland();
        // Leaving with BtnConfirm keeps the elves inside, so that the stage can be continued.
        Assert.True(StageElves.HaveStageElf);
        Assert.Empty(Errors);
    }

    [Fact]
    public void The_next_stage_shows_nothing_of_the_last_one()
    {
        // Both have them in their books.
        const int plate = 1200103;
        EnterStage(103, static player => (player[CurrencyType.Gold], player[CurrencyType.Wood]) = (1000, 100));
        Hand.Give(plate, 1);
        // The book and the bag of this stage now hold something that could wrongly show up in the
        // next one.
        Hand.WaitFor("the plate in the book", static () => StageLevelIllustratedMgr.Instance.IsFound(plate));
        var item = StageStoreMgr.Props.First(StageStoreMgr.Instance.IsUnlocked);
        StageStoreMgr.Instance.Buy(StageWareKind.Packed, item);
        Hand.WaitFor("something in the bag", () => StageBackpackMgr.Instance.CountOf(item.ID) == 1);
        // The server must take 103 as won before it lets the player into 104. Playing it to the
        // end isn't needed for this test.
        ActOnServer(static player => player.Get<StagesData>().Won.Add(103));
        StageMapMgr.BackMergeMap();
        Hand.WaitForIsland();
        // The first look comes directly after the other stage. The second follows a new entry to
        // the island and serves as the measure: if the managers had kept anything of 103, the
        // texts would differ.
        string seen = LookAround();
        EnterIsland();
        Assert.Equal(LookAround(), seen);
        Assert.Empty(Errors);

        // Enters stage 104 and joins the texts of its main form and of the book, store and bag
        // into one string, always in the same order, so that two visits can be compared at once.
        string LookAround()
        {
            StageChapterMgr.Instance.C_STAGE_MAP(104);
            new StagePlayer(Hand).WaitForBoard();
            // A story would lie over the buttons that are tapped next.
            GameEntry.UI.CloseUIForm(UIFormId.PlotStoryForm);
            List<string> seen = [FormText.Of(Hand.WaitForNode(nameof(StageMainForm)))];
            foreach (
                var (button, form) in ((string, UIFormId)[])
                    [
                        ("BtnBook", UIFormId.LevelIllustratedForm),
                        ("BtnShop", UIFormId.StageStoreForm),
                        ("BtnBag", UIFormId.StageBackpackForm),
                    ]
            )
            {
                Hand.Tap(button);
                Hand.Wait(1);
                seen.Add(FormText.Of(Hand.WaitForNode($"{form}")));
                GameEntry.UI.CloseUIForm(form);
                Hand.Wait(1);
            }

            return string.Join('\n', seen);
        }
    }

    [Fact]
    public void Whoever_has_no_tickets_goes_in_alone()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = Levels.Of(GameFunctionType.Stage);
            player.Get<StagesData>().IsOpen = true;
            // Time is counted from now and the amount is zero, so the player has no ticket to
            // spend when the stage is opened.
            player.Get<StagesData>().TicketAt = World.Now;
            player.Data.Amounts[(int)CurrencyType.StageTicket] = 0;
        });
        Hand.WaitFor("how far the player is", static () => StageChapterMgr.Instance.IsUnlocked);
        GameEntry.UI.OpenUIForm(UIFormId.LevelElfSelectionForm, GameEntry.ConfigTable.Tables.DTStageList[101]);
        Hand.Wait(1);
        // Confirms with no elf chosen, which must be enough to get in.
        Hand.Tap("m_BtnConfirm");
        new StagePlayer(Hand).WaitForBoard();
        Assert.False(StageElves.HaveStageElf);
        // Nobody has to be asked about, either.
        Hand.Tap("BtnBackHome");
        Hand.WaitForNode(Texts.Get("Stage/HomeAlone"));
        // The second answer is about the elves that are inside, so it is missing when nobody came
        // along.
        Assert.Null(Hand.Find("BtnOther"));
        Assert.Empty(Errors);
    }

    // As if the player had just put it down there.
    private static void PutElfBefore(BoardTile tile, float distance)
    {
        // GetElfEntity may give null for an elf that has no entity, so the first one that has one
        // is taken. First throws if there is none.
        var elf = ElfMgr.Instance.AllElfDic.Keys.Select(ElfMgr.Instance.GetElfEntity).First(static elf => elf != null)!;
        // A smaller Y is nearer to the viewer, so the elf covers the tile from below. CheckPos has
        // to come after the move, to take in the new place, and then the elf is set idle.
        elf.Node.LocalPosition = tile.Pos - new Vector3(0, distance, 0);
        elf.CheckPos();
        elf.ToIdle(-1);
    }

    /// <summary>The first stage, where only these things lie.</summary>
    private StagePlayer EnterStageWith(params (int ConfigId, int X, int Y)[] things) =>
        EnterStage(
            101,
            player =>
            {
                // Marks the stage as already entered, so that the board laid out here is the one
                // the player finds.
                player.Get<StagesData>().Entered = 101;
                var board = StageLevel.Of(player).Board;
                // The copy made by ToList is needed, as Remove changes the items while they are
                // gone through.
                board.Items.ToList().ForEach(board.Remove);
                foreach (var (configId, x, y) in things)
                {
                    board.Create(configId, new CommonMap.COORD { X = x, Y = y });
                }
            }
        );

    /// <summary>All stages before it are won, and as many elves come along as may.</summary>
    private StagePlayer EnterStage(int stage, Action<Player>? prepare = null)
    {
        EnterIslandAfter(player =>
        {
            player.Data.Level = Levels.Of(GameFunctionType.Stage);
            var data = player.Get<StagesData>();
            data.IsOpen = true;
            // Relies on the ids rising in the order of play: for stage 103 the ones below it, 101
            // and 102 among them, are won, and 103 itself isn't.
            data.Won.AddRange(World.Tables.DTStageList.DataList.Select(static row => row.ID).Where(id => id < stage));
            player.Data.Amounts[(int)CurrencyType.StageTicket] = 4;
            Elves.Add(player, Elf.Petalpip, new CommonMap.RESOURCE());
            // Runs last, so a test can overrule what was set before, for instance by clearing the
            // elves or changing the currencies. Anything placed after it would escape that.
            prepare?.Invoke(player);
        });
        Hand.WaitFor("how far the player is", static () => StageChapterMgr.Instance.IsUnlocked);
        var row = GameEntry.ConfigTable.Tables.DTStageList[stage];
        // Take gives fewer than ElfCount if the player has fewer, and an empty list if the
        // preparation cleared them, so the request is then made without elves.
        StageChapterMgr.Instance.C_STAGE_MAP(stage, ElfMgr.Instance.AllElfDic.Keys.Take(row.ElfCount).ToArray());
        var game = new StagePlayer(Hand);
        // The board is built only after the answer, and the tests work on it as soon as they get
        // the player back.
        game.WaitForBoard();
        return game;
    }
}
