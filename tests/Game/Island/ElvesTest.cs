/*
 * Plays the game through a client and a server that share this process, and checks what elves do
 * on the island, in their list and in the forms about them. A test first edits the server's player
 * inside EnterIslandAfter, then acts through Hand, Input or the managers, polls with WaitFor, and
 * asserts on the client's singletons or, through ActOnServer, on the server's record. Sleep and
 * day changes come from WallClock.Skip, not from waiting. Because the managers are shared
 * singletons that every map entry fills anew, ids are kept across a change of map and entities are
 * looked up again. Out, Pointing and Bubble are live queries, so a test that follows one elf must
 * hold on to it.
 */
using System.Diagnostics;
using System.Numerics;
using Google.Protobuf;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>Elves come out of their homes, work, sleep, and become more by merging.</summary>
public sealed class ElvesTest : PlayTest
{
    /// <summary>
    /// Key into DTTaskDef. The building test jumps to this task while a site already has its elf,
    /// to see that the jump sends no second one.
    /// </summary>
    private const int c_Build = 250004;
    /// <summary>
    /// Granted on the server before the waking test begins. Its effect is asserted there as a
    /// NeedSleepCompleteTime of 270, which is 300 less a tenth.
    /// </summary>
    private const int c_TenPercentLessSleep = 170001;
    /// <summary>
    /// Item that the list merges into elves: 20 of them become 8, as five become two and 20 / 5 * 2
    /// = 8.
    /// </summary>
    private const int c_MysteryEgg = 400001;

    protected override bool HasElves => true;

    /// <summary>
    /// Looked up anew at each use, and null while no bubble entity exists. Tests that write Bubble!
    /// have waited for one just before, so keep that wait when steps are moved.
    /// </summary>
    private static ItemBubbleEntity? Bubble => GameEntry.Entity.All.OfType<ItemBubbleEntity>().FirstOrDefault();

    /// <summary>
    /// Filters lazily, so a lambda that calls Any() sees the hands of that moment. An entity that
    /// is hidden, or shown without pointing, doesn't count.
    /// </summary>
    private static IEnumerable<UIEntityGuideEntity> Pointing =>
        GameEntry.Entity.All.OfType<UIEntityGuideEntity>().Where(static each => each is { Available: true, IsPointing: true });
    /// <summary>
    /// Maps all known elf ids to entities and lets OfType drop the nulls, so elves that sleep,
    /// travel or stay at home are missing although AllElfDic still has them. It is evaluated at
    /// each use: two calls of Out.First() may give different elves.
    /// </summary>
    private static IEnumerable<ElfEntity> Out => ElfMgr.Instance.AllElfDic.Keys.Select(ElfMgr.Instance.GetElfEntity).OfType<ElfEntity>();

    /// <summary>
    /// Follows one elf from work to exhaustion, sleep and waking, and with it the pointing hand, of
    /// which one home at a time may be the owner.
    /// </summary>
    [Fact]
    public void The_first_elves_come_out_and_bring_coins_until_they_are_tired()
    {
        EnterIslandAfter(static player =>
        {
            Clear(player);
            player.Island.Create(ThingId.ElfHouse, new CommonMap.COORD { X = -14, Y = 12 });
            player.Island.Create(ThingId.ElfHouse, new CommonMap.COORD { X = -16, Y = 12 });
            player.Island.Create(ThingId.Shell, new CommonMap.COORD { X = -12, Y = 12 });
            // With a capacity of 1 a single job leaves an elf at zero, so one harvest is enough to
            // produce a sleeper. The three indices rely on the three elves that a new player
            // starts with.
            player.Data.Elfs[0].Capacity = player.Data.Elfs[1].Capacity = player.Data.Elfs[2].Capacity = 1;
        });
        Hand.WaitFor("three elves", static () => Out.Count() == 3);
        Assert.Equal(30, UserDataManager.Instance.GetElfPower());

        // A second tap sends one of them.
        TapMap(ScreenPointOf(-12, 12));
        TapMap(ScreenPointOf(-12, 12));
        Hand.WaitFor("a coin", static () => ItemMgr.Instance.GetItemCount(ThingId.Coin) > 0);
        Hand.WaitFor("a tired elf", static () => ItemMgr.Instance.ElfHouseItemDic.Values.Any(static home => home.Info.ElfSleepCount > 0));
        var home = ItemMgr.Instance.ElfHouseItemDic.Values.First(static home => home.Info.ElfSleepCount > 0);
        // Kept now, because the home names this elf only as the one it waits for. Its entity is
        // gone while it sleeps, so the id is the way to find it again after the time has been
        // skipped.
        string sleeper = home.Info.ElfHouseWaitWakeUpElfId;
        // One home at a time points at its sleepers, whatever happens at the others.
        ((ElfHouseEntity)home.Entity!).CheckGuideShowUI_ElfHouse("", 0, isIgnore: true);
        // Refreshes the home that isn't guiding. If that update cleared the shared flag, the
        // assertion after it would fail though the first home still has its sleeper.
        ItemMgr.Instance.ElfHouseItemDic.Values.First(other => other != home).Entity!.UpdateInfo(false);
        Assert.True(ElfMgr.Instance.isElfHouseGuiding);
        // It comes again if another hand has taken its place.
        Hand.WaitFor("the hand", static () => Pointing.Any());
        // Hiding the speaker must also reset isElfHouseGuiding. If the flag stayed set, the home
        // would count as guiding without a hand, and the second request below couldn't bring one.
        UIEntityGuideEntity.HideSpeaker();
        Assert.False(ElfMgr.Instance.isElfHouseGuiding);
        ((ElfHouseEntity)home.Entity!).CheckGuideShowUI_ElfHouse("", 0, isIgnore: true);
        Hand.WaitFor("the hand again", static () => Pointing.Any());
        Assert.Null(ElfMgr.Instance.GetElfEntity(sleeper));
        Assert.Empty(Errors);
        WallClock.Skip(TimeSpan.FromMinutes(10));
        // The elf went to bed with nothing left and must be back at 10. The record is asked
        // instead of the entity, since a rested elf need not have come out yet.
        Hand.WaitFor("its waking", () => ElfMgr.Instance.GetElf(sleeper)!.ElfWorkCapacityLeft == 10);
        Hand.WaitFor("no hand where nobody sleeps", static () => !Pointing.Any());
    }

    /// <summary>
    /// Four elves sleep in one home and wake one after the other, about 300 seconds apart, while
    /// the player is on the street, on a neighbour's island, in a stage and finally logged out.
    /// After each part the client and the server must agree on how many are awake: 0, 1, 2, 3, 4.
    /// </summary>
    [Fact]
    public void Elves_sleep_and_wake_wherever_the_player_is_and_come_out_there()
    {
        EnterIslandAfter(static player =>
        {
            Clear(player);
            // The level and the open flag are both set so that the trip into a stage further down
            // is possible at all.
            player.Data.Level = Levels.Of(GameFunctionType.Stage);
            player.Get<Vantry.Server.StagesData>().IsOpen = true;
            player.Island.Create(ThingId.ElfHouse, new CommonMap.COORD { X = -14, Y = 12 });
            // Makes a fourth elf, so that there is one waking for each of the four places. All of
            // them are then set to zero, the new one included, which is why the loop comes after
            // it.
            Vantry.Server.Elves.Add(player, Elf.Petalpip, new CommonMap.RESOURCE());
            foreach (var elf in player.Data.Elfs)
            {
                elf.Capacity = 0;
            }
        });
        Expect(0);
        Hand.GoTo(Map.Cloudrow);
        Expect(0);
        // Ten seconds more than one sleep takes, so the first waking is surely due while the
        // second is still far off. The later skips of 300 keep that margin.
        WallClock.Skip(TimeSpan.FromSeconds(310));
        Hand.WaitFor("the first on the street", static () => Out.Count() == 1);
        Expect(1);
        FriendManager.Instance.VisitFriendMap(900001, []);
        Hand.WaitFor("a neighbour's island", static () => GameEntry.UI.HasUIForm(UIFormId.FriendMapForm));
        WallClock.Skip(TimeSpan.FromSeconds(300));
        // The clock has jumped in one step, and the game needs some running time to notice it.
        // Here that happens on the neighbour's island, before the player goes home.
        Hand.Wait(8);
        FriendManager.Instance.BackSelfMap();
        Hand.WaitFor("the street", static () => !MapMgr.Instance.isFriendMap && MapMgr.Instance.MapDataLoadComplete && Out.Count() == 2);
        Expect(2);
        Hand.GoTo(Map.Island);
        Expect(2);
        // Four elves less the two awake. It shows that the home's own count was kept up although
        // the player was elsewhere when the second one woke.
        Assert.Equal(2, ItemAt(-14, 12)!.Info.ElfSleepCount);
        StageChapterMgr.Instance.C_STAGE_MAP(101);
        new Vantry.Workbench.StagePlayer(Hand).WaitForBoard();
        WallClock.Skip(TimeSpan.FromSeconds(300));
        Hand.Wait(8);
        StageMapMgr.BackMergeMap();
        Hand.WaitForIsland();
        Expect(3);
        // The client is stopped before the clock moves, so this last waking can't come from
        // anything it does while running. It must learn of it on entering.
        StopGame();
        WallClock.Skip(TimeSpan.FromSeconds(300));
        EnterIsland();
        Expect(4);
        Assert.Equal(0, ItemAt(-14, 12)!.Info.ElfSleepCount);
        Assert.Empty(Errors);

        // The player sees what the server has.
        void Expect(int awake)
        {
            // Lets pending answers arrive first. Otherwise the server could be a step ahead of the
            // client, and the comparison would fail by chance.
            WaitForAnswers();
            int real = 0;
            // Assigns to a captured local that the next line reads, so this relies on ActOnServer
            // having run the action by the time it returns.
            ActOnServer(player => real = player.Data.Elfs.Count(static elf => elf.Capacity > 0));
            // Comparing pairs puts both numbers in the failure message: (1, 1) against (1, 0)
            // tells that the server woke the elf and the client missed it.
            Assert.Equal((awake, awake), (real, ElfMgr.Instance.AllElfDic.Values.Count(static elf => elf.ElfWorkCapacityLeft > 0)));
        }
    }

    /// <summary>
    /// Two ways of becoming free are checked on the street: an elf whose sleep ended while there
    /// was no connection, and one that is released from its house.
    /// </summary>
    [Fact]
    public void Whoever_slept_while_the_connection_was_gone_or_works_no_longer_comes_out()
    {
        EnterIslandAfter(static player =>
        {
            LateGame.PrepareStreet(player, 1);
            // Follows PrepareStreet, so that what that call may have put on the island is cleared
            // as well. The other way round it could stay.
            Clear(player);
            player.Island.Create(ThingId.ElfHouse, new CommonMap.COORD { X = -14, Y = 12 });
            string worker = Vantry.Server.House.All(player).First(static house => house.Row.BuildID == HouseId.Patch).Data.ElfId;
            // Leaves two elves: the first, which will sleep, and the one that works at the Patch
            // house. Out can then be counted exactly. ToArray copies the selection, because Remove
            // changes the list that is being read.
            foreach (var elf in player.Data.Elfs.Skip(1).Where(elf => elf.ElfId != worker).ToArray())
            {
                Vantry.Server.Elves.Remove(player, elf, new CommonMap.RESOURCE());
            }

            player.Data.Elfs[0].Capacity = 0;
        });
        Hand.GoTo(Map.Cloudrow);
        // The client is told that the connection is gone before the clock jumps, and that it is
        // back afterwards. The end of the sleep falls between the two, so it has to be caught up
        // on reconnecting.
        GameEntry.WebSocket.ChangeConnected(false);
        WallClock.Skip(TimeSpan.FromMinutes(10));
        GameEntry.WebSocket.OnConnected();
        Hand.WaitFor("the sleeper", static () => Out.Count() == 1);
        Hand.Wait(5);
        // An empty id takes the worker off the house. Until then it wasn't counted in Out, so its
        // release raises the number from one to two.
        BuildingMgr.Instance.GetBuild(HouseId.Patch)!.ChangeWorkElf("");
        Hand.WaitFor("the worker", static () => Out.Count() == 2);
        Assert.Empty(Errors);
    }

    /// <summary>
    /// A map that arrives while an elf carries a bubble must bring that bubble back once: neither
    /// lost, nor doubled, nor already turned into its coin.
    /// </summary>
    [Fact]
    public void What_an_elf_carries_while_the_map_is_built_anew_floats_there_for_the_player()
    {
        EnterWithBubble();
        // Read before the elf picks the bubble up, so the message still lists it. Played back
        // below, it stands for a server that hasn't heard of the harvest.
        var map = ReadMap();
        Out.First().GoPutHarvest(Bubble!);
        // As when fog has lifted that still lies here.
        typeof(MapMgr).GetProperty(nameof(MapMgr.MapDataLoadComplete))!.SetValue(MapMgr.Instance, value: false);
        // The flag was lowered by hand just before, so the wait that follows can't be satisfied by
        // the earlier load. It ends when this message has been worked through.
        MapMgr.Instance.OnMERGE_MAP_INFO(map);
        Hand.WaitFor("the map", static () => MapMgr.Instance.MapDataLoadComplete && Bubble != null);
        WaitForAnswers();
        // One bubble and no coin on a tile. A count of two would mean that the carried one
        // survived beside the one from the map.
        Assert.Equal((1, 0), (BubbleMgr.Instance.BubbleCount, ItemMgr.Instance.GetItemCount(ThingId.Coin)));
        Bubble!.OpenBubble(null, isNeedTipJudge: true);
        Hand.WaitFor("the coin", static () => ItemMgr.Instance.GetItemCount(ThingId.Coin) == 1 && BubbleMgr.Instance.BubbleCount == 0);
        Assert.Empty(Errors);
    }

    /// <summary>
    /// The counterpart to the test before: here the map is removed and loaded again for real, so
    /// what was being carried has to arrive as a coin on a tile and leave no bubble behind.
    /// </summary>
    [Fact]
    public void What_an_elf_puts_down_as_the_player_leaves_lies_there_at_once_when_the_map_is_back()
    {
        EnterWithBubble();
        Out.First().GoPutHarvest(Bubble!);
        MapMgr.Instance.RemoveMap(false);
        MapMgr.Instance.LoadMap(null, null);
        Hand.WaitFor("the coin", static () => MapMgr.Instance.MapDataLoadComplete && ItemMgr.Instance.GetItemCount(ThingId.Coin) == 1);
        Assert.Equal(0, BubbleMgr.Instance.BubbleCount);
        Assert.Empty(Errors);
    }

    /// <summary>
    /// Follows a building site from its info text over the work to the finished house, and then
    /// touches the site once more although it no longer exists.
    /// </summary>
    [Fact]
    public void An_elf_builds_the_house_that_a_site_is_for()
    {
        EnterIslandAfter(static player =>
        {
            Clear(player);
            player.Island.Create(ThingId.ElfHouse, new CommonMap.COORD { X = -14, Y = 12 });
            // The plot's ItemConfigId says what it turns into. With ElfHouse here, the info text
            // names the Mushroom Nook and the tile ends up with a second home.
            player.Island.Create(ThingId.BuildingPlot, new CommonMap.COORD { X = -12, Y = 12 }).ItemConfigId = ThingId.ElfHouse;
        });
        Hand.WaitFor("an elf", static () => Out.Any());
        var site = ItemAt(-12, 12)!;
        TapMap(ScreenPointOf(-12, 12));
        string told = ((Text)Hand.WaitForNode("m_InfoBarPanel_EntityInfoDesc")).Value;
        Assert.StartsWith("Carry an elf over to build: Mushroom Nook.", told, StringComparison.Ordinal);
        ElfMgr.Instance.ClickTryAssignedElfGoWork(site.Entity!);
        // Nobody is asked for a second one.
        GameTaskMgr.Instance.TaskJump(GameEntry.ConfigTable.Tables.DTTaskDef[c_Build]);
        // The list pattern matches when exactly one speech is visible, so a second elf or another
        // bubble of words would keep this waiting until it fails.
        Hand.WaitFor("a word", static () => VisibleSpeech() is ["An elf is building me. Just a moment."]);
        Hand.WaitFor(
            "how far it is",
            static () =>
                GameEntry
                    .Entity.All.OfType<UIProgressMeterCommonEntity>()
                    .Any(static meter => FormText.Of(((WorldCanvas)meter.Node).Content).Contains("2/5", StringComparison.Ordinal))
        );
        // The tile may be empty for a moment while the plot is exchanged for the house, hence the
        // null-conditional access inside the polling lambda.
        Hand.WaitFor("the house", static () => ItemAt(-12, 12)?.Info.DefId == ThingId.ElfHouse);
        // Whoever only now agrees to sell the site sells nothing.
        int refused = 0;
        GameEntry.WebSocket.Refused += () => refused++;
        // The variable still holds the controller of the plot that has been replaced. Selling it
        // must send nothing that the server would refuse, which the counter attached above would
        // notice.
        ItemMgr.SellItem(site);
        WaitForAnswers();
        Assert.Equal(0, refused);
        // Who lived crowded moves there.
        Hand.WaitFor(
            "its elves",
            static () => ElfMgr.Instance.AllElfDic.Values.Select(static elf => elf.ElfHouseId).Distinct().Count() == 2
        );
        Assert.Empty(Errors);
    }

    /// <summary>
    /// An elf keeps its order while the player is away, both for the site it was first sent to and
    /// for one it was moved to later. The item id is compared too, since merely working somewhere
    /// would not prove it.
    /// </summary>
    [Fact]
    public void Who_was_sent_to_work_goes_on_after_the_player_has_been_on_Cloudrow()
    {
        EnterIslandAfter(static player =>
        {
            Clear(player);
            player.Data.Level = 12;
            // Automatic harvesting is off so that nobody starts work unasked. Out.Single below
            // throws as soon as a second elf is working.
            player.Data.Setting.IsAutoHarvest = 0;
            player.Island.Create(ThingId.ElfHouse, new CommonMap.COORD { X = -14, Y = 12 });
            player.Island.Create(ThingId.BuildingPlot, new CommonMap.COORD { X = -12, Y = 12 }).ItemConfigId = ThingId.ElfHouse;
            player.Island.Create(ThingId.BuildingPlot, new CommonMap.COORD { X = -16, Y = 12 }).ItemConfigId = ThingId.ElfHouse;
        });
        Hand.WaitFor("an elf", static () => Out.Any());
        ElfMgr.Instance.ClickTryAssignedElfGoWork(ItemAt(-16, 12)!.Entity!);
        string worker = Out.Single(static elf => elf.IsWorking).ElfInfo.ElfServerId;
        // The second time the player has carried it to another site.
        foreach (int x in (int[])[-16, -12])
        {
            ElfMgr
                .Instance.GetElfEntity(worker)!
                .CheckInteractiveAction(ItemAt(x, 12)!.Entity, ElfWorkingMode.Manual, isManualClick: false);
            // Remembered before the two journeys, because the map is built anew and the item's
            // objects with it. The server's id stays the same and can be compared afterwards.
            string site = ItemAt(x, 12)!.Info.ItemId;
            Hand.GoTo(Map.Cloudrow);
            Hand.GoTo(Map.Island);
            Hand.WaitFor("the same elf", () => ElfMgr.Instance.GetElfEntity(worker) is { IsWorking: true });
            Assert.Equal(site, ElfMgr.Instance.GetElfEntity(worker)!.OrderedWork?.ItemId);
        }

        Hand.WaitFor("the house", static () => ItemAt(-12, 12)?.Info.DefId == ThingId.ElfHouse);
        Assert.Empty(Errors);
    }

    /// <summary>
    /// With all tiles taken a harvest needs a free place among the bubbles. One place is enough for
    /// an elf to be sent; with none, both the automatic search and a direct offer are turned down,
    /// and quietly.
    /// </summary>
    [Fact]
    public void On_a_full_island_elves_pick_what_they_are_sent_to_and_where_no_bubble_is_left_nothing()
    {
        EnterIsland();
        // The first entry above is needed because LivingTiles can be read only once a map is
        // loaded. This one enters again with a shell on each of those tiles, except for the home
        // at (-14, 12).
        EnterIslandWith(
            TileMgr
                .Instance.LivingTiles.Select(static tile =>
                    ((tile.X, tile.Y) == (-14, 12) ? ThingId.ElfHouse : ThingId.Shell, tile.X, tile.Y)
                )
                .ToArray()
        );
        int most = GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.BubbleLimit;
        // Fills the island's bubbles right up to the limit in the table, with ids b0, b1 and so
        // on. The known name b0 lets the test free one place and occupy it again.
        EnterIslandAfter(player =>
            player.Island.Bubbles.AddRange(
                Enumerable.Range(0, most).Select(static i => new Vantry.Server.BubbleData { BubbleId = $"b{i}", Healing = 1 })
            )
        );
        Hand.WaitFor("an elf", static () => Out.Any());
        var elf = Out.First();
        // Whoever steps aside stays there, though something may stand there by then.
        elf.ToMove_PutHarvest(ItemAt(-13, 12)!.MetaTile);
        // CanChangeState answers false for the state an elf is already in, so the negation means
        // that it has come to rest. The drag test below reads it in the same way.
        Hand.WaitFor("its rest", () => !elf.CanChangeState<ElfIdleState>());
        // Gives back one place on the client alone, just long enough for the assertion that an elf
        // sent by hand accepts the job.
        BubbleMgr.Instance.RemoveBubble("b0");
        Assert.True(elf.CheckInteractiveAction(ItemAt(-13, 12)!.Entity, ElfWorkingMode.Manual, isManualClick: false));
        BubbleMgr.Instance.AddBubbleInfo(new BubbleInfo("b0", BubbleType.HealingBubble, default));
        int said = 0;
        Log.Written += Hear;
        // A hundred rounds of two refusals each stand for an elf that looks for work again and
        // again. All 200 together may write one warning, or the log would fill up on a full
        // island.
        for (int i = 0; i < 100; i++)
        {
            Assert.False(ElfMgr.Instance.TryGetRandomCanWorkEntityAutoWorkByElf(elf));
            Assert.False(elf.CheckInteractiveAction(ItemAt(-12, 12)!.Entity, ElfWorkingMode.Auto, isManualClick: false));
        }

        // Stops counting before the total is compared, so the handler doesn't outlive the loop it
        // is meant for.
        Log.Written -= Hear;
        Assert.Equal(1, said);
        Assert.Empty(Errors);

        void Hear(LogLevel level, string message) => said += level == LogLevel.Warning ? 1 : 0;
    }

    /// <summary>
    /// One tile is left free, at (-12, 12), so there is exactly one place where a harvest can be
    /// put down. The test also pins down which modes respect a padlock.
    /// </summary>
    [Fact]
    public void Elves_pick_by_themselves_until_the_last_tile_is_taken()
    {
        EnterIsland();
        EnterIslandWith(
            TileMgr
                .Instance.LivingTiles.Where(static tile => (tile.X, tile.Y) != (-12, 12))
                .Select(static tile => ((tile.X, tile.Y) == (-14, 12) ? ThingId.ElfHouse : ThingId.Shell, tile.X, tile.Y))
                .ToArray()
        );
        // Sets both properties through one tuple assignment: the shell is locked and has one
        // harvest left. Either alone wouldn't be the case in question, the last harvest of
        // something the player has locked.
        EnterIslandAfter(static player =>
            (player.Island.ItemAt(-13, 12)!.Lock, player.Island.ItemAt(-13, 12)!.HarvestResidueCount) = (true, 1)
        );
        Hand.WaitFor("an elf", static () => Out.Any());
        // They leave the last of what has a padlock, unless the player has chosen that all pick it.
        Assert.False(Out.First().CheckInteractiveAction(ItemAt(-13, 12)!.Entity, ElfWorkingMode.Auto, isManualClick: false));
        // Same elf and same shell as in the refusal just before. Only the mode differs, which
        // shows that the padlock holds back Auto and not Assign.
        Assert.True(Out.First().CheckInteractiveAction(ItemAt(-13, 12)!.Entity, ElfWorkingMode.Assign, isManualClick: false));
        Assert.True(ElfMgr.Instance.TryGetRandomCanWorkEntityAutoWorkByElf(Out.First()));
        // Something appears on the one tile that was empty. As all others were filled on entering,
        // this is where the harvest must land.
        Hand.WaitFor("its harvest", static () => ItemAt(-12, 12) != null);
        Assert.Empty(Errors);
    }

    /// <summary>
    /// Thirteen elves share three places outside. The test lowers the limit, puts a chosen elf in
    /// front of the others, and then changes the choice through the form.
    /// </summary>
    [Fact]
    public void As_many_are_out_as_the_player_wants_and_first_of_all_the_chosen_ones()
    {
        EnterIslandAfter(static player =>
        {
            Clear(player);
            player.Data.Level = 7;
            player.Island.Create(ThingId.ElfHouse, new CommonMap.COORD { X = -14, Y = 12 });
            for (int i = 0; i < 10; i++)
            {
                Vantry.Server.Elves.Add(player, Elf.Petalpip, new CommonMap.RESOURCE());
            }
        });
        Hand.WaitFor("three elves", static () => Out.Count() == 3);
        // Nobody comes after them.
        Hand.Wait(4);
        Assert.Equal(3, Out.Count());
        // A setting of 0 doesn't mean nobody: two elves stay out. The setter alone isn't relied
        // on; the check called next applies it to those already outside.
        SettingManager.Elf_LimitCountSetting = 0;
        ElfMgr.Instance.ElfWorkerLimitCheck();
        Hand.WaitFor("two elves", static () => Out.Count() == 2);
        // Takes an elf that has no entity now, so that its appearance can be due to the choice
        // alone and not to its having been out before.
        string chosen = ElfMgr.Instance.AllElfDic.Keys.Last(static id => ElfMgr.Instance.GetElfEntity(id) == null);
        ElfMgr.Instance.NotifyELF_SET_PRIORITY_DISPLAY([], [new CommonMap.ELF_SORT_LIST { ElfId = chosen, SortId = 1 }]);
        Hand.WaitFor("the chosen one", () => Out.Any(elf => elf.ElfInfo.ElfServerId == chosen));
        // A range, because the exchange isn't done in one step: the chosen one may be out before
        // another has gone in, or the other way round.
        Assert.InRange(Out.Count(), 1, 3);

        // The form shows who was chosen, lets them go, and takes others.
        Hand.Open(UIFormId.PrioritySpawnElfSelectForm);
        Hand.Wait(1);
        Hand.Tap("BtnUnselect0");
        Hand.Tap("BtnSelect");
        GameEntry.UI.GetUIForm(UIFormId.PrioritySpawnElfSelectForm)!.UIMaskClose();
        // Matches a list of exactly one id that differs from the earlier choice. This proves both
        // that the first was let go and that closing the form passed the new selection on.
        Hand.WaitFor("another one", () => ElfMgr.Instance.PrioritySpawnElfIds is [var other] && other != chosen);
        Assert.Empty(Errors);
    }

    /// <summary>
    /// Hatching may exceed the usual number of three. The surplus goes home only after the player
    /// could see the newcomers, one by one, and never out of the player's hand.
    /// </summary>
    [Fact]
    public void Who_hatches_stays_until_the_player_has_seen_it_and_then_one_after_the_other_goes_home()
    {
        EnterIslandAfter(static player =>
        {
            Clear(player);
            player.Data.Setting.IsAutoHarvest = 0;
            player.Island.Create(ThingId.ElfHouse, new CommonMap.COORD { X = -14, Y = 12 });
            // Four eggs lie together around (-12, 12) and the fifth at a distance. Dragging the
            // fifth onto them makes a merge of five, which yields two elves: 3 + 2 = 5 outside.
            foreach (var (x, y) in ((int, int)[])[(-13, 12), (-12, 11), (-12, 12), (-12, 13), (-10, 12)])
            {
                player.Island.Create(ThingId.PetalpipEgg, new CommonMap.COORD { X = x, Y = y });
            }
        });
        Hand.WaitFor("three elves", static () => Out.Count() == 3);
        // The ids are copied into an array at once. Kept as a query, it would later contain the
        // hatched elves too, and no newcomer could be told apart.
        string[] old = [.. Out.Select(static elf => elf.ElfInfo.ElfServerId)];
        Hand.Drag(ScreenPointOf(-10, 12), ScreenPointOf(-12, 12));
        Hand.WaitFor("two more", static () => Out.Count() == 5);
        Hand.Open(UIFormId.SettingForm);
        // A form covers the island for this long wait, and the time must not count as having been
        // seen. Even ten more after closing leave all five outside.
        Hand.Wait(30);
        Assert.Equal(5, Out.Count());
        Hand.CloseForms();
        Hand.Wait(10);
        Assert.Equal(5, Out.Count());
        // Whoever is in the player's hand stays there.
        var held = Out.First(elf => !old.Contains(elf.ElfInfo.ElfServerId));
        held.ToDrag();
        Hand.Wait(60);
        // One of the two surplus elves has gone and the other is the one being held, so four
        // remain. Letting go of it afterwards brings the number down to three.
        Assert.Equal(4, Out.Count());
        Assert.True(held.Available);
        held.ToIdle(1);
        Hand.WaitFor("the usual number", static () => Out.Count() == 3);
        Assert.Empty(Errors);
    }

    /// <summary>
    /// Two elves are outside but have no strength, and the third is at home because of the limit. A
    /// tap must fetch the third, and must do so again after its entity was removed.
    /// </summary>
    [Fact]
    public void Who_is_at_home_comes_whenever_nobody_else_can()
    {
        EnterIslandAfter(static player =>
        {
            Clear(player);
            player.Data.Setting.IsAutoHarvest = 0;
            player.Island.Create(ThingId.ElfHouse, new CommonMap.COORD { X = -14, Y = 12 });
            player.Island.Create(ThingId.Shell, new CommonMap.COORD { X = -12, Y = 12 });
        });
        Hand.WaitFor("three elves", static () => Out.Count() == 3);
        SettingManager.Elf_LimitCountSetting = 0;
        ElfMgr.Instance.ElfWorkerLimitCheck();
        Hand.WaitFor("two elves", static () => Out.Count() == 2);
        // Keeps both idle and empties them on the client. With any strength left, one of them
        // could take the job and the third would have no reason to appear.
        foreach (var elf in Out)
        {
            elf.ToIdle(60);
            elf.ElfInfo.ElfWorkCapacityLeft = 0;
        }

        // Single checks the setup as well: of the three starting elves exactly one may be without
        // an entity.
        string last = ElfMgr.Instance.AllElfDic.Keys.Single(static id => ElfMgr.Instance.GetElfEntity(id) == null);
        // The first round leaves the elf without an entity while it still has its order, as
        // happens on a change of clothes. The second shows that it can be fetched and set to work
        // from there.
        for (int i = 0; i < 2; i++)
        {
            ElfMgr.Instance.ClickTryAssignedElfGoWork(ItemAt(-12, 12)!.Entity!);
            Hand.Wait(1);
            Assert.True(ElfMgr.Instance.GetElfEntity(last) is { IsWorking: true });
            // It goes in to change.
            ElfMgr.Instance.SetElfEntityDelToChangeSkin(last);
        }

        Assert.Empty(Errors);
    }

    /// <summary>
    /// A stronger elf would be the natural choice for this job but lacks the capacity. The order
    /// has to pass to one of the others instead of stopping at the best match.
    /// </summary>
    [Fact]
    public void Whoever_is_rested_is_sent_before_somebody_strong_who_is_too_tired()
    {
        const int lobster = 210105;
        const int strong = 100502;
        EnterIslandAfter(static player =>
        {
            Clear(player);
            player.Data.Setting.IsAutoHarvest = 0;
            player.Island.Create(ThingId.ElfHouse, new CommonMap.COORD { X = -14, Y = 12 });
            player.Island.Create(lobster, new CommonMap.COORD { X = -12, Y = 13 });
            player.Give(strong, 1, new CommonMap.RESOURCE());
        });
        Hand.WaitFor("the strong one", static () => Out.Any(static elf => elf.ElfInfo.DRElf.ID == strong));
        // Changed on the client after the elf has come out, so it is there to be considered and
        // fails for its tiredness, not for its absence.
        Out.First(static elf => elf.ElfInfo.DRElf.ID == strong).ElfInfo.ElfWorkCapacityLeft = 1;
        ElfMgr.Instance.ClickTryAssignedElfGoWork(ItemAt(-12, 13)!.Entity!);
        // The pattern wants a working elf with any other config id than the strong one. Had the
        // strong one been sent, nothing would match and the wait would fail.
        Hand.WaitFor("work", static () => Out.Any(static elf => elf is { IsElfWorkState: true, ElfInfo.DRElf.ID: not strong }));
    }

    /// <summary>
    /// The target is moved while an elf is already busy with it. The elf must finish beside the new
    /// tile and not where the shell used to be.
    /// </summary>
    [Fact]
    public void An_elf_comes_after_what_the_player_puts_elsewhere()
    {
        EnterIslandAfter(static player =>
        {
            Clear(player);
            player.Island.Create(ThingId.ElfHouse, new CommonMap.COORD { X = -14, Y = 12 });
            player.Island.Create(ThingId.Shell, new CommonMap.COORD { X = -12, Y = 13 });
        });
        Hand.WaitFor("an elf", static () => Out.Any());
        var shell = ItemAt(-12, 13)!;
        ElfMgr.Instance.ClickTryAssignedElfGoWork(shell.Entity!);
        Hand.WaitFor("work", static () => Out.Any(static elf => elf.IsElfWorkState));
        var worker = Out.First(static elf => elf.IsElfWorkState);
        // Four tiles to the left, from -12 to -16. That is far enough for the distance check below
        // to tell the old place from the new one.
        shell.ClickTargetTile(TileMgr.Instance.GetMetaTile(-16, 13, 1, 1));
        // The harvest may be seen as a bubble or already as a coin, depending on the moment, so
        // either ends the wait.
        Hand.WaitFor("the harvest", static () => Bubble != null || ItemMgr.Instance.GetItemCount(ThingId.Coin) > 0);
        // MetaTile is read after the move and gives the new centre. Six units leave room for
        // standing beside the shell rather than on it.
        Assert.InRange((worker.Node.LocalPosition - shell.MetaTile!.Center).Length(), 0, 6);
        Assert.Empty(Errors);
    }

    /// <summary>
    /// Elves sit as children on the toys they play with, so removing a toy could take its elf
    /// along. Selling, packing and a journey are tried in turn, and the elf or the toy left behind
    /// must be whole.
    /// </summary>
    [Fact]
    public void Elves_get_up_from_what_is_sold_or_packed_under_them_and_for_a_journey()
    {
        const int toy = 250201;
        EnterIslandAfter(static player =>
        {
            Clear(player);
            player.Data.Level = Levels.Of(GameFunctionType.Backpack);
            player.Island.Create(ThingId.ElfHouse, new CommonMap.COORD { X = -14, Y = 12 });
            player.Island.Create(toy, new CommonMap.COORD { X = -12, Y = 12 });
            player.Island.Create(toy, new CommonMap.COORD { X = -12, Y = 14 });
            // The link has two sides, the elf's action and the toy's InteractElfId. Both are set,
            // so the client finds an elf that is already playing when it enters.
            player.Data.Elfs[0].Action = Vantry.Server.Elves.Interacting;
            player.Island.Create(toy, new CommonMap.COORD { X = -16, Y = 12 }).InteractElfId = player.Data.Elfs[0].ElfId;
        });
        var thing = ItemAt(-12, 12)!.Entity!;
        var taken = ItemAt(-16, 12)!.Entity!;
        Hand.WaitFor("who played there before, and another", () => taken.InteractiveProduceWorker != null && Out.Count() > 1);
        // Picks an elf that isn't the one already playing. The latter is refused nothing here but
        // is needed untouched for the journey at the end.
        var elf = Out.First(each => each != taken.InteractiveProduceWorker);
        var player = taken.InteractiveProduceWorker!;
        Assert.False(elf.CheckInteractiveAction(taken, ElfWorkingMode.Manual, isManualClick: false));
        Assert.True(elf.CheckInteractiveAction(thing, ElfWorkingMode.Manual, isManualClick: false));
        Hand.WaitFor("its seat", () => thing.InteractiveProduceWorker == elf);
        ItemMgr.SellItem(thing.Ctrl);
        Hand.WaitFor("the sale", static () => ItemAt(-12, 12) == null);
        // The toy's entity is gone, but the elf that sat on it must still be in use and not have
        // been released with it.
        Assert.True(elf.Available);
        // What goes into the bag shrinks, and nobody shrinks with it.
        var packed = ItemAt(-12, 14)!.Entity!;
        // Measured before it sits down. If packing shrank the elf together with the toy, the scale
        // compared after the bag has closed would be smaller.
        var size = elf.Node.LocalScale;
        Assert.True(elf.CheckInteractiveAction(packed, ElfWorkingMode.Manual, isManualClick: false));
        Hand.WaitFor("another seat", () => packed.InteractiveProduceWorker == elf);
        ItemMgr.Instance.PutInTravellingBag(packed.ItemId, showTips: true);
        Hand.WaitFor("the bag", static () => ItemAt(-12, 14) == null);
        Assert.Equal(size, elf.Node.LocalScale);
        // The id is read first, since the journey frees the seat and may end the entity through
        // which the id is reached.
        string traveller = player.ElfInfo.ElfServerId;
        ElfMgr.Instance.SetElfToTravel(traveller);
        Assert.Null(taken.InteractiveProduceWorker);
        Assert.DoesNotContain(traveller, ElfMgr.Instance.InteractionElfDic);
        Assert.Empty(Errors);
    }

    /// <summary>
    /// Where an elf or the player's figure covers a shell, a touch low down must hit the shell and
    /// one higher up the walker. Both kinds of walker are tried against the same shell.
    /// </summary>
    [Fact]
    public void Who_stands_over_a_thing_leaves_it_to_the_finger()
    {
        EnterIslandAfter(static player =>
        {
            Clear(player);
            player.Data.Level = 5;
            player.Island.Create(ThingId.ElfHouse, new CommonMap.COORD { X = -14, Y = 12 });
            player.Island.Create(ThingId.Shell, new CommonMap.COORD { X = -12, Y = 12 });
        });
        Hand.WaitFor("an elf and the figure", static () => Out.Any() && RoleMgr.Instance.PlayerRole is { Available: true });
        var elf = Out.First();
        var role = RoleMgr.Instance.PlayerRole!;
        var shell = ItemAt(-12, 12)!.Entity!;
        elf.ToIdle(60);
        role.ToIdle(-1);
        var free = TileMgr.Instance.GetTile(-16, 14)!.Pos;
        // Each round first parks both on a free tile, then moves one onto the shell. Without that,
        // the walker of the first round would still cover the shell in the second.
        foreach (var walker in (Entity[])[elf, role])
        {
            elf.Node.LocalPosition = free;
            role.Node.LocalPosition = free;
            walker.Node.LocalPosition = shell.Node.LocalPosition;
            // Half a unit above the shell's foot is where a finger aims at the thing; three units
            // up, in the next line, is above it and belongs to the walker.
            Assert.Equal(shell, At(shell.Node.LocalPosition.ToVector2() + new Vector2(0, 0.5f)));
            Assert.Equal(walker, At(walker.Node.LocalPosition.ToVector2() + new Vector2(0, 3)));
        }

        static Entity? At(Vector2 world)
        {
            var place = Camera.Main.WorldToScreen(world);
            // The entity is read from the node that was hit, so the result can be compared with
            // either kind. Null means that nothing lies under that point.
            return GameEntry.InputManager.GetObjectUnderScreenPoint((int)place.X, (int)place.Y)?.Node.Get<Entity>();
        }
    }

    /// <summary>
    /// While one finger holds an elf over a shell, a second touch ends the drag. Lifting the first
    /// finger afterwards must no longer count as dropping the elf at work.
    /// </summary>
    [Fact]
    public void A_second_finger_lets_go_of_an_elf()
    {
        EnterIslandAfter(static player =>
        {
            Clear(player);
            player.Island.Create(ThingId.ElfHouse, new CommonMap.COORD { X = -14, Y = 12 });
            player.Island.Create(ThingId.Shell, new CommonMap.COORD { X = -12, Y = 12 });
        });
        Hand.WaitFor("an elf", static () => Out.Any());
        var elf = Out.First();
        elf.ToIdle(60);
        // Stands the elf in the middle of whatever lies at (-14, 10), or on the bare tile if
        // nothing does, so that the grab begins at a known spot away from the shell.
        elf.Node.LocalPosition = ItemAt(-14, 10)?.MetaTile?.Center ?? TileMgr.Instance.GetTile(-14, 10)!.Pos;
        Hand.Wait(0.5f);
        Hand.DragAndHold(Camera.Main.WorldToScreen(elf.GetHarvestPos().ToVector2()), ScreenPointOf(-12, 12));
        // False means that the elf is already in the drag state, as a state can't be changed to
        // itself. After the second touch the same question has to answer true.
        Assert.False(elf.CanChangeState<ElfDragState>());
        Input.Press(1, ScreenPointOf(-16, 16));
        Hand.Wait(0.2f);
        Assert.True(elf.CanChangeState<ElfDragState>());
        Assert.False(elf.IsWorking);
        Input.Release(1, ScreenPointOf(-16, 16));
        // The first finger is lifted exactly over the shell, where a drag still in progress would
        // have sent the elf to work.
        Input.Release(0, ScreenPointOf(-12, 12));
        Hand.Wait(0.2f);
        Assert.False(elf.IsWorking);
    }

    /// <summary>
    /// The same rule for the figure, checked by movement: once a second finger is down, the first
    /// one may wander without taking the figure along.
    /// </summary>
    [Fact]
    public void A_second_finger_lets_go_of_the_players_figure()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 5;
            player.Data.Elfs.Clear();
        });
        Hand.WaitFor("the figure", static () => RoleMgr.Instance.PlayerRole is { Available: true });
        var role = RoleMgr.Instance.PlayerRole!;
        role.ToIdle(-1);
        GameEntry.CameraManager.SetCenterAt(role.Node.Position.ToVector2());
        // Gives the new camera centre a frame to take effect before the world position is turned
        // into a screen point for the finger.
        Hand.RunFrame();
        var from = Camera.Main.WorldToScreen(role.Node.Position.ToVector2() + new Vector2(0, 2));
        Hand.DragAndHold(from, from + new Vector2(60, 0));
        Input.Press(1, from + new Vector2(200, 200));
        Hand.Wait(0.2f);
        var place = role.Node.LocalPosition;
        // From 60 to the right of the start to 60 to its left, so 120 in all. A figure still
        // attached to this finger would visibly move.
        Input.Move(0, from - new Vector2(60, 0));
        Hand.Wait(0.2f);
        Assert.Equal(place, role.Node.LocalPosition);
    }

    /// <summary>
    /// The client corrects itself when the server's data contradicts what it shows: first a toy
    /// that has no elf any more, then an elf that is somewhere else entirely.
    /// </summary>
    [Fact]
    public void An_elf_is_where_the_server_has_it()
    {
        const int toy = 250201;
        EnterIslandAfter(static player =>
        {
            Clear(player);
            player.Island.Create(ThingId.ElfHouse, new CommonMap.COORD { X = -14, Y = 12 });
            player.Data.Elfs[0].Action = Vantry.Server.Elves.Interacting;
            player.Island.Create(toy, new CommonMap.COORD { X = -16, Y = 12 }).InteractElfId = player.Data.Elfs[0].ElfId;
        });
        var thing = ItemAt(-16, 12)!.Entity!;
        Hand.WaitFor("the elf", () => thing.InteractiveProduceWorker != null);
        var elf = thing.InteractiveProduceWorker!;
        // Takes the server's own record and changes the one field, so that the update differs from
        // the present state in nothing but the missing elf.
        var record = ReadMap().Items.Single(item => item.ItemId == thing.ItemId);
        record.InteractElfId = "";
        ItemMgr.Instance.UpdateItem(record);
        Assert.Null(thing.InteractiveProduceWorker);
        // Clearing the toy's reference isn't enough. The elf's node must also leave the toy's
        // animated node, or it would keep moving with it.
        Assert.NotEqual(thing.AnimComponent.AnimTarget, elf.Node.Parent);
        // It is inside a stage, and that answer was lost as well.
        var map = ReadMap();
        var there = map.Elfs.Single(each => each.ElfId == elf.ElfInfo.ElfServerId);
        there.Position = 3;
        there.Action = ElfAction.Idle;
        MapMgr.Instance.OnMERGE_MAP_INFO(map);
        Assert.False(elf.Available);
        Assert.Empty(Errors);
    }

    /// <summary>
    /// A kind is marked in the list when it has enough to merge that is on the island and idle.
    /// Elves are marked under 1005 here and three eggs under 1001, and each mark must follow
    /// changes in either direction.
    /// </summary>
    [Fact]
    public void The_list_is_marked_for_what_merges_here_and_now()
    {
        EnterIslandAfter(static player =>
        {
            Clear(player);
            player.Data.Level = Levels.Of(GameFunctionType.Favor);
            player.Island.Create(ThingId.ElfHouse, new CommonMap.COORD { X = -14, Y = 12 });
            for (int i = 0; i < 3; i++)
            {
                player.Island.Create(ThingId.CrumbkinEgg, new CommonMap.COORD { X = -12, Y = 11 + i });
            }

            // One of three is still in a stage.
            Vantry.Server.Elves.Add(player, Elf.Petalpip, new CommonMap.RESOURCE()).Position = 3;
        });
        Assert.Equal(3, ElfMgr.Instance.GetElfsList(Elf.Petalpip).Count);
        // There are three in the list, two starting elves and the added one, but the one with
        // position 3 doesn't count. Two are too few, so the merge count is 0 and not 1.
        Assert.Equal(0, ElfListManager.Instance.GetElfMergeCount(ElfMgr.Instance.GetElfsList(Elf.Petalpip)[0]));
        Assert.Equal((0, 1), (GameEntry.RedDot.GetValue("ElfList.1005.Merge"), GameEntry.RedDot.GetValue("ElfList.1001.Merge")));
        // It comes back, and then one of them plays.
        var elf = ReadMap().Elfs.First(static elf => elf.Position == 3);
        // Back on the island and idle, it completes the three and the mark goes to 1. Playing, it
        // is missing again and the mark returns to 0, though its place hasn't changed.
        foreach (var (action, mark) in ((int, int)[])[(ElfAction.Idle, 1), (ElfAction.Interacting, 0)])
        {
            elf.Position = Map.Island;
            elf.Action = action;
            AnalysisServerMgr.SyncAnalysisServerResourceData(new CommonMap.RESOURCE { ChangeElfs = { elf } });
            Hand.WaitFor($"mark {mark}", () => GameEntry.RedDot.GetValue("ElfList.1005.Merge") == mark);
        }

        // All three eggs are sold. The mark under 1001 depended on them alone, so it must vanish
        // without the list being opened.
        ItemMgr.SellItem(ItemAt(-12, 11)!);
        ItemMgr.SellItem(ItemAt(-12, 12)!);
        ItemMgr.SellItem(ItemAt(-12, 13)!);
        Hand.WaitFor("no mark", static () => GameEntry.RedDot.GetValue("ElfList.1001.Merge") == 0);
        Assert.Empty(Errors);
    }

    [Fact]
    public void Who_hatches_counts_for_the_power_of_its_kind()
    {
        const int powerOfPetalpips = 207;
        EnterIslandAfter(static player =>
        {
            Clear(player);
            player.Data.Level = Levels.Of(GameFunctionType.Achievement);
            player.Island.Create(ThingId.ElfHouse, new CommonMap.COORD { X = -14, Y = 12 });
            player.Island.Create(ThingId.PetalpipEgg, new CommonMap.COORD { X = -12, Y = 11 });
            player.Island.Create(ThingId.PetalpipEgg, new CommonMap.COORD { X = -12, Y = 12 });
            player.Island.Create(ThingId.PetalpipEgg, new CommonMap.COORD { X = -10, Y = 12 });
        });
        // Read before the drag, so that the first wait ends when the hatched elf has been added to
        // its kind's power, whatever that power is.
        int power = ElfMgr.Instance.GetElfsPower(Elf.Petalpip);
        Hand.Drag(ScreenPointOf(-10, 12), ScreenPointOf(-12, 12));
        Hand.WaitFor("the new one", () => ElfMgr.Instance.GetElfsPower(Elf.Petalpip) > power);
        // Polls until the achievement has the same figure as the manager. The two are updated
        // separately, so comparing them right after the first wait could come too early.
        Hand.WaitFor(
            "its power",
            static () =>
                AchievementMgr.Instance.AchievementDataDicts[powerOfPetalpips].Completed == ElfMgr.Instance.GetElfsPower(Elf.Petalpip)
        );
    }

    /// <summary>
    /// Two of the starting elves and the added one are of the same kind; the Hammerbob remains
    /// alone. The test checks their order in the list, that a second tap is impossible, and that
    /// one form introduces the result.
    /// </summary>
    [Fact]
    public void Three_of_a_kind_merge_in_the_list_and_the_new_one_is_introduced()
    {
        EnterIslandAfter(static player =>
        {
            Clear(player);
            player.Island.Create(ThingId.ElfHouse, new CommonMap.COORD { X = -14, Y = 12 });
            Vantry.Server.Elves.Add(player, Elf.Petalpip, new CommonMap.RESOURCE());
        });
        Hand.Open(UIFormId.ElfListForm);
        Hand.Wait(1);
        // They stand before those who can't.
        Assert.True(Hand.ScreenPointOf("Merge 3").Y > Hand.ScreenPointOf("Hammerbob 1").Y);
        Hand.Tap("Merge 3");
        // All three had that button, and none of them merges a second time.
        List<TextButton> buttons = [];
        Hand.WaitForNode("ElfListForm").GetAllInChildren(buttons);
        // The three cards had a button each. After one tap all are still there but disabled, since
        // the request has used up the elves behind all of them.
        Assert.Equal(3, buttons.Count(static button => button is { Label: "Merge 3", IsEnabled: false }));
        // The next size has the next config id, so Petalpip + 1 is what three of them become. Its
        // description in the table is what the introduction shows.
        Hand.WaitForNode(GameEntry.ConfigTable.Tables.DTElfConfig[Elf.Petalpip + 1].Desc);
        Hand.Tap("BtnCard");
        Hand.WaitFor("the new elf", static () => ElfMgr.Instance.GetElfsList(Elf.Petalpip + 1).Count == 1);
        Assert.Empty(ElfMgr.Instance.GetElfsList(Elf.Petalpip));
        Assert.Equal(50, UserDataManager.Instance.GetElfPower());
        // One form tells both.
        GameEntry.UI.CloseUIForm(UIFormId.ElfListForm);
        // Leaves time for a second introduction to pop up after the list has closed. None may
        // come, because the merge form has already told it.
        Hand.Wait(4);
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.DiscoverNewElfForm));
        Assert.Empty(Errors);
    }

    /// <summary>
    /// The strength label has to follow the server at once in two places, beside the selected elf
    /// and in its details in the list.
    /// </summary>
    [Fact]
    public void The_strength_that_the_server_names_is_shown_at_once()
    {
        EnterIslandAfter(static player =>
        {
            // Removing the starting elves first leaves exactly one, as Out.Single below requires.
            player.Data.Elfs.Clear();
            Vantry.Server.Elves.Add(player, Elf.Petalpip, new CommonMap.RESOURCE());
        });
        Hand.CloseForms();
        Hand.WaitFor("the elf", static () => Out.Any());
        var elf = Out.Single().ElfInfo;
        GameEntry.GameEntityMoverManager.Select(Out.Single().InteractiveComponent, 0);
        Hand.WaitForNode($"{elf.ElfWorkCapacityLeft}/{elf.DRElf.WorkCapacity}");
        Tell(3);
        Hand.WaitForNode($"3/{elf.DRElf.WorkCapacity}");
        Hand.Open(UIFormId.ElfListForm);
        Hand.Wait(1);
        Hand.Tap("Info");
        Tell(2);
        Hand.WaitForNode($"2/{elf.DRElf.WorkCapacity}");
        Assert.Empty(Errors);

        void Tell(int strength)
        {
            CommonMap.ELF? told = null;
            // Works on a clone, so that lowering the strength changes what the client is told and
            // leaves the server's own record as it was.
            ActOnServer(player => told = player.Data.Elfs.Single(each => each.ElfId == elf.ElfServerId).Clone());
            told!.Capacity = strength;
            ElfMgr.Instance.UpdateELF(told);
        }
    }

    /// <summary>
    /// A strength change may rebuild the list only when the elf belongs to the chain on display. A
    /// rebuild shows in the old node being destroyed.
    /// </summary>
    [Fact]
    public void The_list_moves_only_for_those_in_it()
    {
        EnterIsland();
        Hand.Open(UIFormId.ElfListForm);
        ElfListManager.Instance.OverviewFormJump(Chain.Petalpip);
        Hand.Wait(1);
        // False sorts before true, so the elves of other chains come first and must leave the list
        // alone. Those on display come last, when a rebuild no longer disturbs the others.
        foreach (var elf in ElfMgr.Instance.AllElfDic.Values.OrderBy(static elf => elf.DRElf.KeyChain == Chain.Petalpip))
        {
            // Fetched in each round, because a node destroyed in the round before would say
            // nothing about this event.
            var shown = Hand.WaitForNode("Shelf/Info");
            GameEntry.Event.Fire(this, ElfStrengthUpdateEventArgs.Create(elf, 0));
            Hand.RunFrame();
            Assert.Equal(elf.DRElf.KeyChain == Chain.Petalpip, shown.IsDestroyed);
        }
    }

    [Fact]
    public void The_list_tells_how_many_merge()
    {
        EnterIslandAfter(static player =>
        {
            Clear(player);
            player.Island.Create(ThingId.ElfHouse, new CommonMap.COORD { X = -14, Y = 12 });
            Vantry.Server.Elves.Add(player, Elf.Petalpip, new CommonMap.RESOURCE());
        });
        Hand.Open(UIFormId.ElfListForm);
        Hand.WaitForNode("Merge 3");
        Hand.WaitForNode(Texts.Get("UI/ElfList/Note"));
        // With merging by five switched on, three elves are too few. The button has to disappear
        // and the note has to change while the form stays open.
        SettingManager.Instance.SetElfMerge5(true);
        Hand.WaitForNode(Texts.Get("UI/SetOptions/SynthesisFiveElfDetails"));
        Assert.Null(Hand.Find("Merge 3"));
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_crowd_of_equal_elves_merges_at_one_tap()
    {
        EnterIslandAfter(static player =>
        {
            Clear(player);
            player.Island.Create(ThingId.ElfHouse, new CommonMap.COORD { X = -14, Y = 12 });
            player.Data.Level = 5;
            // Tops the kind up to exactly ten whatever the start holds: with two starting ones it
            // gives eight. The label "Merge 10" depends on this number.
            player.Give(Elf.Petalpip, 10 - player.Data.Elfs.Count(static elf => elf.ConfigId == Elf.Petalpip), new CommonMap.RESOURCE());
            player.Give(ThingId.PuddlepipEgg, 3, new CommonMap.RESOURCE());
        });
        Hand.Open(UIFormId.ElfListForm);
        Hand.Wait(1);
        // However few, eggs come first.
        Assert.True(Hand.ScreenPointOf("Merge 3").Y > Hand.ScreenPointOf("Merge 10").Y);
        Hand.Tap("Merge 10");
        Hand.Tap("BtnCard");
        // Fewer than three means that what is left can't merge again, so the one tap has taken the
        // whole crowd and not just a first group.
        Hand.WaitFor(
            "the larger ones",
            static () => ElfMgr.Instance.AllElfDic.Values.Count(static elf => elf.DRElf.ID == Elf.Petalpip) < 3
        );
        Assert.Empty(Errors);
    }

    /// <summary>
    /// Introductions run beside the open list, so none may be left over for the time after it
    /// closes, even when more are requested for elves that hatched meanwhile.
    /// </summary>
    [Fact]
    public void Whoever_hatches_in_the_list_isnt_introduced_again_when_it_closes()
    {
        EnterIslandAfter(static player =>
        {
            Clear(player);
            player.Data.Level = 5;
            player.Island.Create(ThingId.ElfHouse, new CommonMap.COORD { X = -14, Y = 12 });
            player.Give(c_MysteryEgg, 20, new CommonMap.RESOURCE());
            // Whoever is known already says nothing, and the others would wait until the list closes.
            player.Data.Elfs.Clear();
            // Forgets the known species too. Removing the elves alone would leave their kinds
            // known, and nobody would be introduced.
            player.Get<Vantry.Server.ElvesData>().Species.Clear();
        });
        int elves = ElfMgr.Instance.AllElfDic.Count;
        Hand.Open(UIFormId.ElfListForm);
        Hand.Wait(1);
        ElfListManager.Instance.OverviewFormJump(ElfListManager.GetMysteryEggChainId);
        Hand.Tap("Merge 20");
        // Twenty eggs merge by fives, each five giving two: 4 * 2 = 8. The number before was read
        // after entering, so it is right even if the start isn't empty.
        Hand.WaitFor("the new ones", () => ElfMgr.Instance.AllElfDic.Count == elves + 8);
        // The first may add a word, beside the list.
        Hand.Wait(1);
        // Both null and true differ from false, so this accepts no form at all as well as one that
        // is modeless. What it rules out is an introduction that blocks the list.
        Assert.NotEqual(expected: false, (GameEntry.UI.GetUIForm(UIFormId.DiscoverNewElfForm) as DiscoverNewElfForm)?.IsModeless);
        Hand.Wait(9);
        // Its gift waits until the player goes on.
        Hand.Tap("0.5,0.02");
        Hand.Wait(4);
        // More of them hatch.
        foreach (var elf in ElfMgr.Instance.AllElfDic.Values)
        {
            // Asks for an introduction of each elf again, as further hatching would. The check
            // that follows comes while the list is open, the one after it when the list has
            // closed.
            GameEntry.UIPopupMgr.PreShowPopup(new UIPopupParams(UIFormId.DiscoverNewElfForm, elf.DRElf.ID));
        }

        Hand.Wait(0.2f);
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.DiscoverNewElfForm));
        GameEntry.UI.CloseUIForm(UIGroupId.Default);
        Hand.Wait(4);
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.DiscoverNewElfForm));
        Assert.Empty(Errors);
    }

    /// <summary>
    /// Unseen elves get a page of their own, one after the other and again after a login until
    /// acknowledged. Elves already shown by a draw share a small card, which must outlast taps,
    /// journeys and covering forms until it was in sight long enough.
    /// </summary>
    [Fact]
    public void Each_new_elf_is_seen_and_has_its_gift()
    {
        const int crumbkin = 100101;
        const int puddlepip = 100201;
        const int moonpip = 101701;
        EnterIslandAfter(static player => player.Data.Level = 20);
        // Taken before any elf has come, so the later comparison with 50 more shows that the gift
        // was paid exactly once.
        int gold = UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.Gold);
        string first = NameOf(crumbkin);
        string second = NameOf(puddlepip);
        Come(crumbkin, puddlepip);
        Hand.WaitForNode(first);
        // Whoever was seen by nobody yet has the page for itself, also at the next login.
        StartGame();
        Hand.WaitForNode(first);
        Hand.Tap("+50");
        Hand.Tap(Texts.Get("UI/Share/Keep"));
        Hand.WaitFor("its gift", () => UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.Gold) == gold + 50);
        Hand.Tap("Welcome home");
        Hand.WaitForNode(second);
        Hand.Tap("Welcome home");
        Hand.WaitFor("the island", static () => GameEntry.UI.IsIdle(UIGroupId.Default));

        // A draw has shown these. They stay though the player goes on, and until they were in sight for a while.
        ElfListManager.Instance.Shown.UnionWith([moonpip, moonpip + 1]);
        // Both ids were put into Shown beforehand, so they share a card instead of having a page
        // each. Its label is the sum of two gifts: 50 + 50 = 100.
        Come(moonpip, moonpip + 1);
        Hand.WaitForNode("+100");
        // There is time to decide.
        Hand.Wait(6);
        Hand.WaitForNode("+100");
        Hand.Tap("0.5,0.4");
        Hand.Wait(1);
        // A tap beside the card this early mustn't close it. The same tap does close it at the
        // end, when the card has been visible long enough.
        Hand.WaitForNode("+100");
        Hand.GoTo(Map.Cloudrow);
        Hand.WaitForNode("+100");
        Hand.Open(UIFormId.GameplayDetailsForm);
        // The card is covered by another form during this wait, so the time isn't enough to use it
        // up. It must still be found long after the form was closed.
        Hand.Wait(5);
        GameEntry.UI.CloseUIForm(UIFormId.GameplayDetailsForm);
        Hand.Wait(9);
        Assert.NotNull(Hand.Find("+100"));
        Hand.GoTo(Map.Island);
        Hand.WaitForNode("+100");
        Hand.Tap("0.5,0.4");
        Hand.Wait(4);
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.DiscoverNewElfForm));
        Assert.Empty(Errors);

        static string NameOf(int elf) => $"{GameEntry.ConfigTable.Tables.DTElfConfig[elf].Name} {Texts.Get("Common/Level1", 1)}";

        // Lets the server introduce the elves in the given order, which is also the order in which
        // their pages are expected.
        void Come(params int[] elves) =>
            ActOnServer(player => Array.ForEach(elves, elf => Vantry.Server.ElfFriends.Meet(player, World.Tables.DTElfConfig[elf])));
    }

    /// <summary>
    /// A house that opens on the street takes the card's place, and closing the house brings the
    /// card back with its gift unclaimed.
    /// </summary>
    [Fact]
    public void The_card_of_new_elves_makes_way_for_a_house()
    {
        const int grown = 101702;
        EnterIslandAfter(static player => LateGame.PrepareStreet(player, 1));
        Hand.GoTo(Map.Cloudrow);
        ActOnServer(static player => Vantry.Server.ElfFriends.Meet(player, World.Tables.DTElfConfig[grown]));
        Hand.WaitForNode("+50");
        BuildingMgr.Instance.GetBuild(HouseId.Halt)!.OpenBuildForm();
        Hand.WaitFor("the house", static () => GameEntry.UI.HasUIForm(UIFormId.TrainForm));
        Hand.Wait(2);
        Assert.Null(Hand.Find("+50"));
        GameEntry.UI.CloseUIForm(UIFormId.TrainForm);
        Hand.WaitForNode("+50");
        Assert.Empty(Errors);
    }

    /// <summary>
    /// Each gift is offered at two logins at most: when it is new, and once more if it was left.
    /// The pair worth 100 and the later elf worth 50 are a step apart, which shows that they are
    /// counted separately.
    /// </summary>
    [Fact]
    public void A_gift_of_new_elves_that_was_left_is_offered_once_more_after_the_next_login()
    {
        const int puddlepip = 100202;
        const int moonpip = 101702;
        EnterIslandAfter(static player => LateGame.PrepareStreet(player, 1));
        Hand.GoTo(Map.Cloudrow);
        Come(puddlepip, puddlepip + 1);
        Leave("+100");
        Hand.Open(UIFormId.GameplayDetailsForm);
        GameEntry.UI.CloseUIForm(UIFormId.GameplayDetailsForm);
        // Opening and closing another form gives a dismissed card an occasion to return. It has to
        // wait for the next login instead.
        AssertNone();

        LogIn();
        Hand.WaitForNode("+100");
        // Whoever is new comes first, and alone.
        Come(moonpip);
        // Interrupts the card of the pair with a house. When the house closes, the new elf's card
        // has the first turn, and the pair's follows after it.
        BuildingMgr.Instance.GetBuild(HouseId.Halt)!.OpenBuildForm();
        Hand.WaitFor("the house", static () => GameEntry.UI.HasUIForm(UIFormId.TrainForm));
        Hand.Wait(1);
        GameEntry.UI.CloseUIForm(UIFormId.TrainForm);
        // Order matters in these two lines. The new elf alone is worth 50 and is left by a tap on
        // its card; then the pair returns with 100 and is left for the second time.
        Leave("+50", "BtnCard");
        Leave("+100");
        AssertNone();

        // Only the 50 returns now, since the pair has had its second offer. After that is left
        // too, one more login shows nothing.
        LogIn();
        Leave("+50");
        LogIn();
        AssertNone();
        Assert.Empty(Errors);

        void LogIn()
        {
            StartGame();
            // What comes by itself each day isn't kept waiting.
            Hand.WaitFor("the first days", static () => GameEntry.UI.HasUIForm(UIFormId.NoviceSevenDaySignInForm));
            GameEntry.UI.CloseUIForm(UIFormId.NoviceSevenDaySignInForm);
        }

        void Come(params int[] elves) =>
            ActOnServer(player => Array.ForEach(elves, elf => Vantry.Server.ElfFriends.Meet(player, World.Tables.DTElfConfig[elf])));

        // Turns a card down by waiting for its label, tapping beside it or on the named node, and
        // waiting until the label is gone. Without that last wait the next step could still find
        // the old card.
        void Leave(string gift, string tapped = "0.97,0.4")
        {
            Hand.WaitForNode(gift);
            Hand.Tap(tapped);
            Hand.WaitFor($"the end of {gift}", () => Hand.Find(gift) == null);
        }

        void AssertNone()
        {
            // Waits until popups are allowed at all. Otherwise the absence checked below might
            // only mean that something else was holding them back.
            Hand.WaitFor("a quiet street", static () => GameEntry.UIPopupMgr.CanPopup);
            Hand.Wait(4);
            Assert.False(GameEntry.UI.HasUIForm(UIFormId.DiscoverNewElfForm));
        }
    }

    /// <summary>
    /// A gift counts as taken when the server knows, not when the button was tapped. A lost request
    /// must therefore lead to the same offer after the next start.
    /// </summary>
    [Fact]
    public void The_gift_of_new_elves_is_there_until_the_server_has_heard_of_it()
    {
        const int moonpip = 101701;
        EnterIslandAfter(static player => player.Data.Level = 20);
        using var proxy = ConnectThroughProxy();
        // Marks the elf as already shown, so that it comes with the small card and not with a page
        // of its own.
        ElfListManager.Instance.Shown.Add(moonpip);
        ActOnServer(static player => Vantry.Server.ElfFriends.Meet(player, World.Tables.DTElfConfig[moonpip]));
        Hand.Tap("+50");
        Hand.WaitForNode(Texts.Get("UI/Share/Keep"));
        // Whoever plays on leaves the question, and not yet the card.
        Hand.Tap("0.5,0.4");
        // A tap elsewhere closes the question about sharing, while the card stays. The next tap on
        // its label relies on that.
        Assert.Null(Hand.Find(Texts.Get("UI/Share/Keep")));
        Hand.Tap("+50");
        // From here on requests get lost on their way. The client has done its part by tapping,
        // but the server never hears of it.
        proxy.SwallowsRequests = true;
        Hand.Tap(Texts.Get("UI/Share/Keep"));
        Hand.Wait(5);
        StartGame();
        Hand.WaitForNode("+50");
    }

    /// <summary>
    /// The client believes that three elves can merge while the server has one of them at work. The
    /// refusal must leave all three in place and make the button usable again.
    /// </summary>
    [Fact]
    public void Elves_that_could_not_merge_can_be_asked_again()
    {
        EnterIslandAfter(static player =>
        {
            Clear(player);
            player.Island.Create(ThingId.ElfHouse, new CommonMap.COORD { X = -14, Y = 12 });
            Vantry.Server.Elves.Add(player, Elf.Petalpip, new CommonMap.RESOURCE());
            // Set on the server alone in the end, because the client's copies are all turned back
            // to idle right after entering. That makes the client offer a merge that the server
            // must refuse.
            player.Data.Elfs[0].Action = Vantry.Server.Elves.Working;
        });
        // The server knows better.
        ElfMgr.Instance.AllElfDic.Values.ToList().ForEach(static elf => elf.ActionStatusValue = ElfAction.Idle);
        Hand.Open(UIFormId.ElfListForm);
        Hand.Wait(1);
        Hand.Tap("Merge 3");
        Hand.Wait(1);
        Assert.Equal(3, ElfMgr.Instance.GetElfsList(Elf.Petalpip).Count);
        // Tapping disables the button until an answer comes. If a refusal didn't enable it again,
        // the player couldn't ask a second time without reopening the list.
        Assert.True(((Button)Pointers.ClickHandlerOf(Hand.WaitForNode("Merge 3"))!).IsEnabled);
    }

    /// <summary>
    /// The added elf completes three of a kind, so the task's jump has a merge to lead to. The test
    /// goes through with it until the bigger elf is there.
    /// </summary>
    [Fact]
    public void The_task_for_a_bigger_elf_leads_to_those_that_merge()
    {
        EnterIslandAfter(static player =>
        {
            Clear(player);
            player.Island.Create(ThingId.ElfHouse, new CommonMap.COORD { X = -14, Y = 12 });
            player.Give(Elf.Petalpip, 1, new CommonMap.RESOURCE());
        });
        Hand.WaitFor("elves", static () => Out.Count() > 2);
        GameTaskMgr.Instance.TaskJump(GameEntry.ConfigTable.Tables.DTTaskDef[250007]);
        Hand.Wait(1.5f);
        Hand.Tap("Merge 3");
        Hand.WaitFor("its introduction", static () => GameEntry.UI.HasUIForm(UIFormId.ElfMergeForm));
        Hand.Wait(1);
        Hand.Tap("Home");
        Hand.WaitFor("the bigger one", static () => ElfMgr.Instance.GetElfsList(Elf.Petalpip + 1).Count == 1);
        Assert.Empty(Errors);
    }

    /// <summary>
    /// Eight equal elves, two from the start and six given, are used up by two merges sent without
    /// a pause. Five give two and three give one, so three bigger ones are expected when the show
    /// is over.
    /// </summary>
    [Fact]
    public void Merges_in_quick_succession_are_shown_one_after_the_other()
    {
        EnterIslandAfter(static player =>
        {
            Clear(player);
            player.Island.Create(ThingId.ElfHouse, new CommonMap.COORD { X = -14, Y = 12 });
            player.Give(Elf.Petalpip, 6, new CommonMap.RESOURCE());
        });
        Hand.WaitFor("one of them", static () => Out.Any(static elf => elf.ElfInfo.DRElf.ID == Elf.Petalpip));
        // The id of one that is out is handed to the first merge, so that there is an entity which
        // must disappear with it.
        string merged = Out.First(static elf => elf.ElfInfo.DRElf.ID == Elf.Petalpip).ElfInfo.ElfServerId;
        ElfMgr.Instance.NotifyELF_MERGE(5, Elf.Petalpip, merged);
        ElfMgr.Instance.NotifyELF_MERGE(3, Elf.Petalpip, "");
        Hand.WaitFor("the show", static () => GameEntry.UI.HasUIForm(UIFormId.ElfMergeForm));
        // It goes nowhere any more, not even to bed.
        Assert.Null(ElfMgr.Instance.GetElfEntity(merged));
        Hand.Tap("Home");
        Hand.WaitFor("all of them", static () => ElfMgr.Instance.GetElfsList(Elf.Petalpip + 1).Count == 3);
        Assert.Empty(ElfMgr.Instance.GetElfsList(Elf.Petalpip));
        Assert.Empty(Errors);
    }

    /// <summary>
    /// The new elves reach the list only when the show ends, so their power could be counted twice
    /// or not at all if something happens in between. Leaving the map and a refresh of the user's
    /// data are the two cases.
    /// </summary>
    [Theory, InlineData(false), InlineData(true)]
    public void The_power_of_a_merge_counts_once_whatever_comes_between(bool isLeft)
    {
        EnterIslandAfter(static player =>
        {
            Clear(player);
            player.Island.Create(ThingId.ElfHouse, new CommonMap.COORD { X = -14, Y = 12 });
            player.Give(Elf.Petalpip, 6, new CommonMap.RESOURCE());
        });
        int before = UserDataManager.Instance.GetBaseElfPower();
        ElfMgr.Instance.NotifyELF_MERGE(5, Elf.Petalpip, "");
        ElfMgr.Instance.NotifyELF_MERGE(3, Elf.Petalpip, "");
        Hand.WaitFor("the show", static () => GameEntry.UI.HasUIForm(UIFormId.ElfMergeForm));
        // Both answers have to be in before the interruption. The change in power has then arrived
        // while the show is still running, which is the moment under test.
        WaitForAnswers();
        if (isLeft)
        {
            ElfMgr.Instance.RemoveAllElf();
        }
        else
        {
            // As at midnight.
            UserDataManager.Instance.TimeZeroRefreshUserInfo();
        }

        var elves = GameEntry.ConfigTable.Tables.DTElfConfig;
        // Eight small ones go and three larger ones come, two from the merge of five and one from
        // that of three. The powers are taken from the table, so the expectation survives a change
        // of balance.
        int after = before + 3 * elves[Elf.Petalpip + 1].Power - 8 * elves[Elf.Petalpip].Power;
        // Guards the test itself: were both totals equal, the last comparison would pass even if
        // the merges had never been counted.
        Assert.NotEqual(before, after);
        Hand.Tap("Home");
        // After RemoveAllElf the list of elves can't be expected to fill, so in that case the end
        // of the form is enough. Otherwise the three new ones must be there too.
        Hand.WaitFor(
            "the end of the show",
            () => !GameEntry.UI.HasUIForm(UIFormId.ElfMergeForm) && (isLeft || ElfMgr.Instance.GetElfsList(Elf.Petalpip + 1).Count == 3)
        );
        Assert.Equal(after, UserDataManager.Instance.GetBaseElfPower());
        Assert.Empty(Errors);
    }

    /// <summary>
    /// Gives two presents, then looks at the story mark, at who takes presents next, at the highest
    /// level and at the daily counters, which are changed directly on the client to reach each
    /// case.
    /// </summary>
    [Fact]
    public void A_present_brings_an_elf_closer()
    {
        EnterIslandAfter(static player =>
        {
            Clear(player);
            player.Data.Level = Levels.Of(GameFunctionType.Favor);
            player.Island.Create(ThingId.ElfHouse, new CommonMap.COORD { X = -14, Y = 12 });
            player.Island.Create(ThingId.Bow, new CommonMap.COORD { X = -12, Y = 12 });
            // Makes a second bow, takes it off the island and packs it. One present thus comes
            // from the map and one from the bag, and both sources must be empty afterwards.
            var packed = player.Island.Create(ThingId.Bow);
            player.Island.Remove(packed);
            Vantry.Server.Bag.Pack(player, packed);
        });
        List<Condition> told = [];
        Scope.Program.Subscribe<GameTaskEventArgs>(e => told.Add(e.ConditionType));
        ElfListManager.Instance.CurrentKeyID = Chain.Petalpip;
        ElfListManager.Instance.OpenDetailForm();
        Hand.Wait(1);
        Hand.Tap("Favour");
        // Each present adds 20 and raises the day's count by one, so the rounds expect 20 with 1
        // and 40 with 2. The pattern also wants the bow to be the one thing the elf is known to
        // like.
        for (int given = 1; given <= 2; given++)
        {
            Hand.Wait(1);
            Hand.Tap("Slot");
            Hand.Wait(1);
            Hand.Tap("BtnGive");
            Hand.WaitFor(
                "its thanks",
                () =>
                    ElfListManager.Instance.CurrentInfo is { Like: [ThingId.Bow] } info
                    && info.Favor == 20 * given
                    && info.GiveGiftCount == given
            );
        }

        Assert.Null(ItemAt(-12, 12));
        Assert.Empty(BackpackMgr.Instance.TravellingBagDic);
        Assert.Equal(0, BackpackMgr.Instance.GetItemCount(ThingId.Bow));
        Assert.Contains(Condition.CategoryElfFavor, told);
        // Another level of friendship has a story of its own.
        string story = $"ElfList.{Chain.Petalpip}.Form.GoodOpinion.ElfGoodOpinion.Story2";
        Assert.Equal(0, GameEntry.RedDot.GetValue(story));
        // Sets the second level directly. The mark for its story was 0 a moment ago and must be 1
        // now, without a form being opened.
        ElfListManager.Instance.SetElfFavor(Chain.Petalpip, 80, 2);
        Assert.Equal(1, GameEntry.RedDot.GetValue(story));
        // Whoever is led to presents later comes to an elf that still takes some.
        var elves = ElfListManager.Instance;
        Assert.Equal(Chain.Petalpip, elves.FindPresentTaker(Chain.Petalpip));
        // Pushes the count to the day's limit or beyond, so this elf can take nothing more. The
        // search then has to give the smallest other key; the same amount is subtracted afterwards
        // to restore the state.
        elves.CurrentInfo.GiveGiftCount += ElfListManager.DailyGiftTimesLimit;
        Assert.Equal(elves.ElfDic.Keys.Except([Chain.Petalpip]).Min(), elves.FindPresentTaker(Chain.Petalpip));
        elves.CurrentInfo.GiveGiftCount -= ElfListManager.DailyGiftTimesLimit;
        // Whoever can't be closer takes none, and no diamonds for one more.
        var closest = elves.ChainElfFavorLevelDicts[Chain.Petalpip][^1];
        // The last entry of the chain's levels is the highest. At that point the elf is skipped
        // for its full friendship, not for its daily count.
        elves.SetElfFavor(Chain.Petalpip, closest.Favor, closest.ElfFavorLevel);
        Assert.NotEqual(Chain.Petalpip, elves.FindPresentTaker(Chain.Petalpip));
        Hand.Tap("BtnAdd");
        Hand.WaitForNode(Texts.Get("UI/ElfDetail/Favor/FavorFull"));
        // Back to a level that can still rise, because the request for one more present in the
        // next line would make no sense at the highest.
        elves.SetElfFavor(Chain.Petalpip, 80, 2);
        elves.ELF_SPECIES_ADD_GIVE_GIFT_COUNT(Chain.Petalpip);
        Hand.WaitFor("one more for today", static () => ElfListManager.Instance.CurrentInfo.AddGiveGiftCount == 1);
        WallClock.Skip(TimeSpan.FromDays(1));
        // Both counters start anew with the day: the presents given and the extra one that was
        // just granted. Waiting for both together makes sure that neither is forgotten.
        Hand.WaitFor("the next day", static () => ElfListManager.Instance.CurrentInfo is { GiveGiftCount: 0, AddGiveGiftCount: 0 });
        Assert.Empty(Errors);
    }

    /// <summary>
    /// Goes through the three kinds of thanks in an elf's details: for its own story, for a friend
    /// it is introduced to, and for a story of friendship. Each may be paid once, even when the
    /// request is made twice.
    /// </summary>
    [Fact]
    public void An_elf_tells_its_stories_and_meets_a_friend()
    {
        const int honeybop = 101201;
        EnterIslandAfter(static player =>
        {
            Clear(player);
            player.Data.Level = Levels.Of(GameFunctionType.Favor);
            player.Island.Create(ThingId.ElfHouse, new CommonMap.COORD { X = -14, Y = 12 });
            Vantry.Server.Elves.Add(player, honeybop, new CommonMap.RESOURCE());
        });
        Assert.Equal(1, GameEntry.RedDot.GetValue($"ElfList.{Chain.Petalpip}.Form.Relationship.1012"));
        Hand.Open(UIFormId.ElfListForm);
        // How it came here, with a thank-you for listening.
        string story = $"ElfList.{Chain.Petalpip}.Form.Story";
        Assert.Equal(1, GameEntry.RedDot.GetValue(story));
        TapAll("m_Btnzonglan", $"Kind{Chain.Petalpip}", "m_BtnDetail", "m_ToggleGroups2", Texts.Get("Common/Btn/TakeIt"));
        Hand.WaitForNode(nameof(RewardInfoForm));
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Assert.Equal(0, GameEntry.RedDot.GetValue(story));
        // Read after the first reward was taken, so the sums below contain nothing but the
        // friend's 10 and the story's 5.
        int diamonds = UserDataManager.Instance.GetDiamond();
        TapAll("m_ToggleGroups3");
        Hand.WaitForNode("Introduce0");
        // Two quick taps, on the face or the button below it, introduce them, and leave the thanks in their letter.
        Pointers.Click(Hand.WaitForNode("Friend0"));
        // Repeats by hand what the click on the friend has just asked for. The second request must
        // neither fail with an error nor take the thanks out of the letter.
        ElfListManager.Instance.ELF_RELATIONSHIP_REWARD(Chain.Petalpip, 1);
        TapAll("Letter", "BtnReward");
        Hand.WaitFor("its thanks", () => UserDataManager.Instance.GetDiamond() == diamonds + 10);
        Assert.Equal(3, ElfListManager.Instance.ChainElfRelationshipServerData[Chain.Petalpip].TiedElf1);
        GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);

        // A story at each level of friendship: whoever has heard it is thanked.
        GameEntry.UI.OpenUIForm(UIFormId.FavorabilityLevelForm);
        Hand.Wait(1);
        Hand.Tap("BtnListen");
        Hand.WaitFor("the story", static () => GameEntry.UI.HasUIForm(UIFormId.PlotStoryForm));
        // It was told once already, and only now has the server said so: whoever hears it again takes nothing.
        bool isHeard = false;
        // Claims the reward behind the form's back while the story is being shown. The button
        // tapped afterwards is then out of date and mustn't bring a second payment.
        ElfListManager.Instance.NotifySPECIES_GET_FAVOR_LEVEL_REWARD(Chain.Petalpip, 1, () => isHeard = true);
        Hand.WaitFor("the answer", () => isHeard);
        GameEntry.UI.CloseUIForm(UIFormId.PlotStoryForm);
        Hand.Wait(1);
        Hand.Tap("BtnTake");
        // 10 from the friend and 5 from the story make 15. A second payment for the story would
        // give 20, and this wait would fail unless it caught the sum on the way.
        Hand.WaitFor("its thanks", () => UserDataManager.Instance.GetDiamond() == diamonds + 15);
        Hand.WaitFor("no mark", () => GameEntry.RedDot.GetValue($"ElfList.{Chain.Petalpip}.Form.GoodOpinion") == 0);
        Assert.Empty(Errors);
    }

    /// <summary>
    /// Wakes a sleeper ahead of time through the hand and the speed-up form, then checks what it
    /// used up, and finally that an answer from the server can assign an elf to another home.
    /// </summary>
    [Fact]
    public void A_sleeping_elf_can_be_woken()
    {
        EnterIslandAfter(static player =>
        {
            Clear(player);
            player.Island.Create(ThingId.ElfHouse, new CommonMap.COORD { X = -14, Y = 12 });
            player.Data.Elfs[0].Capacity = 0;
            Vantry.Server.Rights.Grant(player, [c_TenPercentLessSleep]);
        });
        var home = (ElfHouseEntity)ItemAt(-14, 12)!.Entity!;
        Assert.Equal(
            (1, 10, 5),
            (home.Info.ElfSleepCount, UserDataManager.Instance.ElfHouse_InitCount, UserDataManager.Instance.ElfHouse_AdvCount)
        );
        // The whole sleep is 270 seconds here, which is four and a half minutes. Just after its
        // start the fifth minute is the one that has begun, hence the cost of 5.
        Hand.Wait(1);
        // Each minute that has begun, and one more.
        Assert.Equal(5, home.GetCost());
        // The hand points at what wakes it, and a tap there is no tap on the home.
        home.CheckGuideShowUI_ElfHouse("", 0, isIgnore: true);
        Hand.WaitFor("the hand", static () => Pointing.Any() && !GameEntry.CameraManager.IsLocked);
        Hand.Wait(1);
        // Taps exactly where the hand stands, which lies over the home. The form opening proves
        // that the tap reached the hand's target and not the home beneath it.
        TapMap(Camera.Main.WorldToScreen(Pointing.Single().Node.Position.ToVector2()));
        Hand.WaitForNode("ElfHouseSpeedForm");
        Hand.Wait(1);
        Hand.Tap("Free");
        Hand.WaitFor("its waking", () => home.Info.ElfSleepCount == 0);
        // An elf woken this way has 12, where sleeping through gave 10 in the first test. Max
        // finds it without needing its id.
        Assert.Equal(12, ElfMgr.Instance.AllElfDic.Values.Max(static elf => elf.ElfWorkCapacityLeft));
        // One of the ten free wakings is gone, and the other counter keeps its 5.
        Assert.Equal((9, 5), (UserDataManager.Instance.ElfHouse_InitCount, UserDataManager.Instance.ElfHouse_AdvCount));
        Assert.Equal(270, home.NeedSleepCompleteTime);

        // It may get another home.
        var elf = ElfMgr.Instance.AllElfDic.Values.First();
        // Takes the elf off the island and empties its home, so the home id found at the end can
        // only come from the answer dispatched below.
        ElfMgr.Instance.SetElfToTravel(elf.ElfServerId);
        elf.ElfHouseId = "";
        var answer = new MergeElf.S_ELF_SLEEP
        {
            ElfId = elf.ElfServerId,
            NewHouseItemId = home.ItemId,
            Resource = new CommonMap.RESOURCE(),
        };
        // Passes the message as bytes through the dispatcher, so the route from the protocol
        // number to the handler is tested along with the handler.
        SocketDispatcher.Instance.Dispatch(Vantry.Protocol.ProtoDef.ELF_SLEEP, answer.ToByteArray());
        Assert.Equal(home.ItemId, elf.ElfHouseId);
        Assert.Empty(Errors);
    }

    /// <summary>
    /// Measures the update of 33 elves, the three starting ones and thirty more, and allows 2 ms a
    /// frame for all of them together.
    /// </summary>
    [Fact]
    public void Thirty_elves_cost_little()
    {
        EnterIslandAfter(static player =>
        {
            Clear(player);
            player.Island.Create(ThingId.ElfHouse, new CommonMap.COORD { X = -14, Y = 12 });
            player.Island.Create(ThingId.Shell, new CommonMap.COORD { X = -12, Y = 12 });
            for (int i = 0; i < 30; i++)
            {
                Vantry.Server.Elves.Add(player, Elf.Petalpip, new CommonMap.RESOURCE());
            }
        });
        // Normally three would be outside. The others are created directly, past that limit, so
        // that the measurement covers the whole crowd.
        foreach (var elf in ElfMgr.Instance.AllElfDic.Values.Where(static elf => ElfMgr.Instance.GetElfEntity(elf.ElfServerId) == null))
        {
            ElfMgr.Instance.CreateElfEntity(elf.ElfServerId, TileMgr.Instance.GetRandomWalkablePos(), null, ElfEntityData.FromHome);
        }

        Hand.WaitFor("all of them", static () => Out.Count() == 33);
        var all = Out.ToArray();
        double[] frames = new double[600];
        for (int i = 0; i < frames.Length; i++)
        {
            Hand.RunFrame();
            // Starts after the frame has run, so drawing and the rest of the game aren't measured.
            // The elves are updated once more by hand, with a step of a sixtieth of a second.
            long start = Stopwatch.GetTimestamp();
            // Goes over the array made before the loop. Enumerating Out here would add the lookups
            // in the manager to the time measured.
            Array.ForEach(all, static elf => ((Vantry.Engine.EntityLogic)elf).OnUpdate(1 / 60f, 1 / 60f));
            frames[i] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }

        // The one in the middle, for other programs may take the processor meanwhile.
        double milliseconds = frames.Order().ElementAt(frames.Length / 2);
        // Sorting 600 times and taking number 300 gives the median, so a few slow frames don't
        // matter, while elves that are slow in general push it over the limit.
        Assert.True(milliseconds < 2, $"{milliseconds} ms a frame");
    }

    private void TapAll(params string[] things)
    {
        foreach (string next in things)
        {
            // Pauses before each tap and not after it, so that a page opened by the tap before has
            // time to appear. After the last tap the caller has to wait by itself.
            Hand.Wait(1);
            Hand.Tap(next);
        }
    }

    /// <summary>
    /// Fetches the map as the server has it now, as a message that a test may alter and play back.
    /// A reload is what triggers the answer, so the client works through a map as well.
    /// </summary>
    private Merge.S_MERGE_MAP_INFO ReadMap()
    {
        Merge.S_MERGE_MAP_INFO? map = null;
        var listening = new Scope("test");
        // Registered before the reload is asked for, so the answer can't slip by. The lambda only
        // keeps the message, and the wait below ends when it has come.
        listening.Handle<Merge.S_MERGE_MAP_INFO>(info => map = info);
        MapMgr.Instance.ReloadMap();
        Hand.WaitFor("the server's map", () => map != null);
        // Ends the listening with this one answer. A later map would otherwise still be written to
        // the variable of a call that is over.
        listening.End();
        return map!;
    }

    /// <summary>
    /// Common start for the two tests about carrying: a cleared island with a home and one coin
    /// inside a bubble. It returns when both an elf and the bubble are there, so the callers may
    /// use them without a check.
    /// </summary>
    private void EnterWithBubble()
    {
        EnterIslandAfter(static player =>
        {
            Clear(player);
            player.Island.Create(ThingId.ElfHouse, new CommonMap.COORD { X = -14, Y = 12 });
            // The coin is made without a place on the map and goes straight into the bubble, so at
            // first no coin lies on any tile. Both tests rely on this when they count coins.
            player.Island.PackIntoBubble([player.Island.Create(ThingId.Coin)]);
        });
        Hand.WaitFor("an elf and the bubble", static () => Out.Any() && Bubble != null);
    }

    /// <summary>
    /// Takes everything off the player's island on the server. It has to run before a test creates
    /// its own things, since those would be removed too; elves, level and bubbles aren't touched
    /// here.
    /// </summary>
    private static void Clear(Vantry.Server.Player player)
    {
        // Copies the items first, because Remove changes the collection that would otherwise be
        // enumerated.
        foreach (var item in player.Island.Items.ToArray())
        {
            player.Island.Remove(item);
        }
    }
}
