/*
 * Walks a player through the street of Cloudrow: houses are repaired, raised and staffed, fog is
 * lifted, decorations merge and tasks point the way. EnterStreet prepares a furnished street and
 * EnterYoungStreet one as it is first found; both change the player on the server before the
 * client goes to the map, and take a callback for what a test needs otherwise. The tests then act
 * through Hand, or call the client's managers directly, and wait for a state instead of assuming
 * it, because answers from the server and animations take frames. Some stop the server or lose its
 * answer on purpose, to see that both sides agree again afterwards.
 */
using System.Numerics;
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>Cloudrow as the player walks through it.</summary>
public sealed class CloudrowTest : PlayTest
{
    private const int c_Bakery = 600012;
    private const int c_FlatLoaf = 703003;

    protected override bool HasElves => true;

    /// <summary>
    /// Looked up anew at each use, so that after a restart or a change of map no controller from
    /// before is asked.
    /// </summary>
    private static BuildItemCtrl Bakery => BuildingMgr.Instance.GetBuild(c_Bakery)!;

    [Fact]
    public void A_ruin_is_repaired_with_a_tap_and_stands_after_a_restart()
    {
        // Place and level are changed together, so the bakery is a ruin that will be at level 1
        // once it is repaired.
        EnterStreet(static house => (house.Item.Location, house.Data.Level) = (ItemLocation.ToBeRepaired, 1));
        int copper = UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.CopperCoin);
        float zoom = GameEntry.CameraManager.OrthographicSize;
        // Each tap opens it, however it was closed before.
        for (int look = 0; look < 2; look++)
        {
            TapBakery();
            Hand.WaitForNode(nameof(BuildingRestorationForm));
            Hand.Wait(1);
            Hand.Press(Key.Escape);
            Hand.Wait(1);
        }

        TapBakery();
        Hand.WaitForNode(nameof(BuildingRestorationForm));
        Hand.Wait(1);
        Hand.Tap("BtnRestoration");
        // As to a house that has something to show.
        GameEntry.CameraManager.SetCameraMove(Bakery.BuildEntity!.Node.Position.ToVector2(), 0.1f);
        // The entity is part of the condition because the next line reads its position, and a
        // house that changes its looks may have none for a while.
        Hand.WaitFor(
            "the repair",
            static () => !Bakery.Info.IsBuildingToBeRepaired && Bakery.BuildInfo.Level == 1 && Bakery.BuildEntity != null
        );
        Assert.Equal(0, Vector3.Distance(Bakery.MetaTile!.Center, Bakery.BuildEntity!.Node.Position), 0.1f);
        Hand.WaitFor("the street", static () => GameEntry.UI.GetUIForm(UIFormId.BuildingRestorationForm) == null);
        Assert.Equal(zoom, GameEntry.CameraManager.OrthographicSize, 0.01f);
        // The price is waited for rather than asserted, since the new amount may arrive later than
        // the new house.
        Hand.WaitFor("the price", () => UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.CopperCoin) < copper);
        // The player begins where he was last.
        StartGame();
        Hand.WaitForMap();
        Assert.Equal((false, 1), (Bakery.Info.IsBuildingToBeRepaired, Bakery.BuildInfo.Level));
        Assert.Empty(Errors);
    }

    [Fact]
    public void Whoever_stands_behind_a_house_can_be_talked_to()
    {
        EnterStreet();
        Hand.WaitFor("a talk to come", static () => UserDataManager.Instance.UserRoleExtendId != 0);
        // The clock is put forward instead of letting five minutes pass in the test.
        WallClock.Skip(TimeSpan.FromSeconds(301));
        var role = RoleMgr.Instance.PlayerRole!;
        Hand.WaitFor("its button", () => role.IsBubbleShown);
        // The role is put one unit above the position of the bakery, so that the house and the
        // role compete for the same tap.
        role.ToAppearIdle(Bakery.BuildEntity!.Node.Position + new Vector3(0, 1, 0), -1);
        Hand.Wait(1.5f);
        role.CheckPos();
        GameEntry.CameraManager.SetCamera(role.Node.Position.ToVector2());
        Hand.Wait(0.5f);
        // The tap goes 6.5 units above the role's own position. The point is converted after the
        // camera has been set, as it depends on the view.
        TapMap(Camera.Main.WorldToScreen(role.Node.Position.ToVector2() + new Vector2(0, 6.5f)));
        Hand.WaitForNode(nameof(PlotStoryForm));
        Assert.Empty(Errors);
    }

    [Fact]
    public void Nothing_covers_what_the_first_lesson_of_the_restaurant_points_at()
    {
        EnterIslandAfter(static player => LateGame.PrepareStreet(player, 2));
        Hand.GoTo(Map.Cloudrow);
        var house = BuildingMgr.Instance.GetBuild(HouseId.Restaurant)!.BuildEntity!.Node;
        GameEntry.CameraManager.SetCamera(house.Position.ToVector2());
        Hand.Wait(1);
        // Lessons are let in only now, when the view already stands on the restaurant, so none can
        // start on the way there.
        GuideManager.Instance.closeGuide = false;
        // The cook, who leads to those who could work there.
        TapMap(Camera.Main.WorldToScreen(house.ToWorld(new Vector2(-6.2f, 2))));
        Hand.WaitFor("the lesson", static () => GuideManager.Instance.currentGuideId == GuideID.BuildGuide_CanTing1);
        Hand.Wait(1);
        // The form of the restaurant has to be open, while the one for sending elves, which would
        // lie over it, must not be.
        Assert.Equal(
            (true, false),
            (GameEntry.UI.HasUIForm(UIFormId.RestaurantForm), GameEntry.UI.HasUIForm(UIFormId.BuildDispatchingElfForm))
        );
    }

    [Fact]
    public void No_hand_points_on_to_a_house_whose_task_is_done()
    {
        EnterStreet();
        var carrots = MainTaskMgr.Instance.GetTaskInfo(MapType.Mock)!;
        GameTaskMgr.Instance.TaskJump(carrots.TaskDef);
        Hand.WaitFor("the hand", static () => UIEntityGuideEntity.IsAnyoneSpeaking);
        // The progress is written straight into the client's task with the value from the task's
        // own condition, so nothing has to be harvested. The hand has to go without a further tap.
        carrots.UpdateInfo(carrots.TaskDef.TaskCondition!.C);
        Hand.WaitFor("no hand", static () => !UIEntityGuideEntity.IsAnyoneSpeaking);
    }

    [Fact]
    public void Whoever_is_to_make_anything_isnt_sent_to_a_ruin()
    {
        const int anything = 251408;
        EnterIslandAfter(static player =>
        {
            LateGame.PrepareStreet(player, 3);
            // Patches and the home are spared and all other houses become ruins, which leaves the
            // patch as the goal for a task that any product would fulfil.
            foreach (
                var house in House
                    .All(player)
                    .Where(static house => house.Row.BuildID != HouseId.Patch && house.Row.BuildType != BuildType.Home)
            )
            {
                house.Item.Location = ItemLocation.ToBeRepaired;
            }
        });
        Hand.GoTo(Map.Cloudrow);
        GameTaskMgr.Instance.TaskJump(GameEntry.ConfigTable.Tables.DTTaskDef[anything]);
        UIEntityGuideEntity? hand = null;
        // The hand is kept from within the condition, as it is needed below. SingleOrDefault would
        // throw if two hands pointed at the same time.
        Hand.WaitFor(
            "the hand",
            () => (hand = GameEntry.Entity.All.OfType<UIEntityGuideEntity>().SingleOrDefault(static guide => guide.IsPointing)) != null
        );
        // The hand itself is asked only for its position, so its goal is told by the nearest house
        // that has an entity.
        Assert.Equal(
            HouseId.Patch,
            ItemMgr
                .Instance.ItemDic.Values.OfType<BuildItemCtrl>()
                .Where(static house => house.BuildEntity != null)
                .MinBy(house => Vector3.Distance(house.BuildEntity!.Node.Position, hand!.Node.Position))!
                .Info.ItemDef.ID
        );
        Assert.Empty(Errors);
    }

    [Fact]
    public void Elves_live_in_the_players_hut()
    {
        EnterStreet();
        var hut = BuildingMgr.Instance.PlayerHut!.MetaTile!.Center;
        ElfEntity? elf = null;
        // An elf is taken only when it is available and in a common action, so that the order to
        // go home doesn't meet one that is busy otherwise.
        Hand.WaitFor(
            "an elf",
            () =>
                (
                    elf = GameEntry
                        .Entity.All.OfType<ElfEntity>()
                        .FirstOrDefault(static each => each is { Available: true, ElfInfo.IsCommonActionStatus: true })
                ) != null
        );
        elf!.ToMove_GoHome();
        // An elf that is already gone counts as arrived too: it could vanish in the hut before a
        // check sees it within one unit of the centre.
        Hand.WaitFor("its way home", () => !elf.Available || Vector3.Distance(elf.Node.LocalPosition, hut) < 1);
        Hand.WaitFor("its rest", () => !elf.Available);
        Assert.Empty(Errors);
    }

    [Fact]
    public void Fog_over_the_street_lifts_after_a_while_for_whoever_lives_cosily()
    {
        const int area = 101;
        const int next = 102;
        const int price = 110;
        const int seconds = 60;
        // One coin is missing: with 109 of 110, the button to clear the fog leads to the form that
        // tells where to get more. The one coin given later makes it exactly enough.
        EnterYoungStreet(static player => (player[CurrencyType.Comfort], player[CurrencyType.CopperCoin]) = (64, price - 1));
        TapSign(area);
        Hand.WaitForNode(nameof(UnlockOperateFogForm));
        Hand.Wait(1);
        // The second area has no sign as long as the first isn't paid for; that its sign appears
        // later is the proof of payment.
        Assert.Null(FogMgr.Instance.GetFogArea(next)!.UIFogUnlockSignEntity);
        Hand.Tap(Texts.Get("UI/Fog/Clear"));
        Hand.WaitForNode(nameof(ItemAccessForm));
        GameEntry.UI.CloseUIForm(GameEntry.UI.GetUIForm(UIFormId.ItemAccessForm)!);
        Hand.Give((int)CurrencyType.CopperCoin, 1);
        // Though the answer is lost with the connection, all see that it is paid for.
        using var proxy = ConnectThroughProxy();
        LoseAnswer(proxy, static () => FogMgr.UnlockFogArea(FogMgr.Instance.GetFogArea(area)!));
        Hand.WaitFor("the next sign", static () => FogMgr.Instance.GetFogArea(next)!.UIFogUnlockSignEntity != null);
        // 110 coins less the price of 110 leave 0, so the price was taken although its answer was
        // lost.
        Assert.Equal(0, UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.CopperCoin));
        // Tasks lead to the next area only if it can be begun.
        Assert.Equal(area, FogMgr.Instance.NextOnCloudrow!.Id);
        // With a comfort of 64 the second area can't be begun, and the first stays the next goal
        // even though it is paid for. Once there is enough comfort, the goal moves on.
        Hand.Give((int)CurrencyType.Comfort, 1000);
        Hand.WaitFor("comfort", static () => FogMgr.Instance.GetFogArea(next)!.FitsUnlockCondition());
        Assert.Equal(next, FogMgr.Instance.NextOnCloudrow!.Id);
        // The time the fog takes is skipped on the clock; the land then opens with a second tap on
        // the same sign.
        WallClock.Skip(TimeSpan.FromSeconds(seconds));
        Hand.Wait(1);
        TapSign(area);
        Hand.WaitFor("open land", static () => FogMgr.Instance.IsUnlockedFogArea(area));
        Assert.Empty(Errors);

        // One unit above the sign's position, used both for the view and for the tap, so that the
        // tap lands in the middle of the view.
        static Vector2 PlaceOf(int area) => FogMgr.Instance.GetFogArea(area)!.UIFogUnlockSignPos!.Value.ToVector2() + new Vector2(0, 1);

        void TapSign(int area)
        {
            // The sign is waited for before its place is asked, since PlaceOf needs a position
            // that is set.
            Hand.WaitFor("the sign", () => FogMgr.Instance.GetFogArea(area)!.UIFogUnlockSignEntity != null);
            GameEntry.CameraManager.SetCamera(PlaceOf(area));
            Hand.Wait(0.5f);
            Hand.TapAt(Camera.Main.WorldToScreen(PlaceOf(area)));
        }
    }

    [Fact]
    public void Go_opens_a_ruin_also_while_the_view_is_on_its_way_elsewhere()
    {
        const int repairBakery = 250205;
        EnterStreet(static house => (house.Item.Location, house.Data.Level) = (ItemLocation.ToBeRepaired, 1));
        // The view is sent to the origin and no frame is waited for, so the jump to the bakery
        // starts while that movement is still pending.
        GameEntry.CameraManager.SetCameraMove(default, 1);
        GameTaskMgr.Instance.TaskJump(GameEntry.ConfigTable.Tables.DTTaskDef[repairBakery]);
        Hand.WaitForNode(nameof(BuildingRestorationForm));
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_house_rises_and_gets_another_elf_and_the_view_comes_back_to_where_it_was()
    {
        EnterStreet();
        var place = GameEntry.CameraManager.Position2D;
        // Noted before anything changes, to show further down that somebody did work here and the
        // place was really emptied.
        string worker = Bakery.BuildInfo.WorkInBuildElfId;
        Hand.Open(UIFormId.BuildLevelUpForm);
        Hand.Wait(1);
        var step = Bakery.BuildInfo.DRBuildLevel!;
        // Exactly enough is enough.
        var copper = step.ConsumedCurrency!;
        // The amount is written on the server and on the client, since both are set by hand here
        // and have to agree before the price is checked.
        ActOnServer(player => player[(CurrencyType)copper.ID] = copper.Num);
        UserDataManager.Instance.SetCurrencyOrProps(copper.ID, copper.Num);
        Hand.Wait(0.2f);
        // Holds for each needed resource what must be left after paying: what is there less what
        // is needed. For copper that is 0, as exactly the price was given.
        var price = step
            .ConsumedItem.Append(step.ConsumedCurrency!)
            .ToDictionary(static need => need.ID, static need => GameResourceMgr.GetResourceNum(need.ID) - need.Num);
        int comfort = UserDataManager.Instance.GetComfort();
        Assert.Equal((1, 0), Marks());
        Hand.Tap("BtnLevelUp");
        Hand.WaitForNode(nameof(BuildCongratulationLevelUpForm));
        // The bakery has gone from level 3 to 4, and the mark for rising is out again, as the next
        // step can't be taken yet.
        Assert.Equal((4, (0, 0)), (Bakery.BuildInfo.Level, Marks()));
        Assert.All(price, static left => Assert.Equal(left.Value, GameResourceMgr.GetResourceNum(left.Key)));
        Assert.Equal(comfort + 10, UserDataManager.Instance.GetComfort());
        Hand.WaitForNode(Texts.Get("UI/BuildCongratulationLevelUp/Level", 4));
        Hand.Wait(2);
        Hand.Tap("BtnConfirm");
        // The hut comes before its next step.
        Hand.WaitForNode(Texts.Get("Common/Unlock1", GameResourceMgr.GetResourceName(c_FlatLoaf)));
        Assert.Equal(Theme.Off, ((TextButton)Hand.WaitForNode("BtnLevelUp")).Color);
        Hand.Tap("BtnClose");
        GameEntry.UI.OpenUIForm(UIFormId.BuildDispatchingElfForm, Bakery);
        Hand.Wait(1);
        Hand.Tap("BtnConfirm");
        Hand.WaitFor("the empty place", static () => Bakery.BuildInfo.WorkInBuildElfId == "" && Bakery.BuildEntity!.WorkElfEntity == null);
        Assert.NotEqual("", worker);
        // With the place empty, the mark for an idle elf lights up, while the one for rising stays
        // out.
        Assert.Equal((0, 1), Marks());
        // Who has seen enough at once may go at once.
        Bakery.OpenBuildForm();
        Hand.WaitForNode(nameof(ProductForm));
        Hand.Tap("BtnClose");
        Hand.WaitFor("the street", static () => GameEntry.UI.GetUIForm(UIFormId.ProductForm) == null);
        Hand.WaitFor("the view", () => Vector2.Distance(GameEntry.CameraManager.Position2D, place) < 0.1f);
        Assert.Empty(Errors);

        // Whether it could rise, and whether somebody idle could work there.
        static (int, int) Marks() =>
            (GameEntry.RedDot.GetValue($"BuildItem.{c_Bakery}.LevelUp"), GameEntry.RedDot.GetValue($"BuildItem.{c_Bakery}.WorkInBuildElf"));
    }

    [Fact]
    public void Decorations_make_room_and_merge_where_they_are_put_onto_their_like()
    {
        const int bush = 610101;
        const int tree = 610102;
        EnterIslandAfter(static player =>
        {
            LateGame.PrepareStreet(player, 3);
            // The land is kept as a set of coordinates, so that the search below can ask quickly
            // whether a neighbour belongs to it.
            var land = player.Get<HomeData>().Tiles.Select(static tile => (X: tile.X!.Value, Y: tile.Y!.Value)).ToHashSet();
            // Finds the left end of four free tiles in a row: three for the bushes and one to move
            // the last bush onto. First throws if there is no such row.
            var (x, y) = land.First(tile =>
                Enumerable.Range(tile.X, 4).All(x => land.Contains((x, tile.Y)) && player.Street.ItemAt(x, tile.Y) == null)
            );
            for (int i = 0; i < 3; i++)
            {
                player.Street.Create(bush, new CommonMap.COORD { X = x + i, Y = y });
            }
        });
        Hand.GoTo(Map.Cloudrow);
        // Sorted by X, so that the places in the array match the places on the land from left to
        // right.
        MockItemCtrl[] bushes = [.. ItemMgr.Instance.GetItems(bush)!.Cast<MockItemCtrl>().OrderBy(static each => each.X)];
        var last = bushes[2];
        var middle = bushes[1].MetaTile!;
        // The last bush steps one tile to the right. With bushes at 5, 6 and 7 it goes to 8, which
        // is the middle one's 6 plus 2, as checked next.
        Assert.True(last.TryOccupyMetaTileByPushingOccupants(TileMgr.Instance.GetMetaTile(last.X + 1, last.Y, 1, 1)));
        Assert.Equal(middle.CoordXLowerLeft + 2, last.X);
        // Its target is now the tile of the middle bush, which is taken. The two other bushes have
        // to be found as partners before the merge is sent to the server.
        last.SetTargetMetaTile(middle);
        last.CheckForMergePartners();
        Assert.Equal(2, last.MergePartners.Count);
        last.NotifyServerItemMergePrepare();
        Hand.WaitFor("the tree", static () => ItemMgr.Instance.GetItems(tree) is [{ Entity: not null }]);
        Assert.Null(ItemMgr.Instance.GetItems(bush)?.FirstOrDefault());
        // Tiles can stay reserved for a moment after the merge; once no tile has a subscriber
        // left, the land is free again.
        Hand.WaitFor("the land that was kept free", static () => !TileMgr.Instance.LivingTiles.Any(static tile => tile.IsSubscriber));
        Assert.Empty(Errors);
    }

    [Fact]
    public async Task A_repair_that_never_arrived_can_be_asked_for_again_and_the_street_stands_as_before()
    {
        EnterStreet(static house => (house.Item.Location, house.Data.Level) = (ItemLocation.ToBeRepaired, 1));
        // The whole street is noted as text, to be compared once the connection is back.
        string street = Street();
        // The server is stopped before the repair is asked for, so the request can't reach it and
        // the house has to remain a ruin.
        Game.StopServer();
        Bakery.RestorationBuild();
        await Game.StartServer();
        Hand.WaitFor("the connection", static () => GameEntry.WebSocket.IsConnected);
        Hand.Wait(0.5f);
        // Besides a fresh map, the house must have given up its unfinished repair, or the second
        // request below could be held back by the first.
        Hand.WaitFor(
            "the map",
            static () => MapMgr.Instance is { MapDataLoadComplete: true, IsLoading: false, IsOutOfDate: false } && !Bakery.IsBuildRestoring
        );
        Assert.Equal(street, Street());
        Assert.True(Bakery.Info.IsBuildingToBeRepaired);
        Bakery.RestorationBuild();
        Hand.WaitFor("the repair", static () => Bakery.BuildInfo.Level == 1 && Bakery.BuildEntity != null);
        // The second break happens on the island, where the houses of the street have no tiles to
        // be put back on.
        EnterIsland();
        Game.StopServer();
        await Game.StartServer();
        Hand.WaitFor("the island", static () => GameEntry.WebSocket.IsConnected);
        Hand.Wait(0.5f);
        Hand.WaitFor("its map", static () => !MapMgr.Instance.IsOutOfDate);
        // Houses are known there, but stand nowhere.
        Assert.All(BuildingMgr.Instance.BuildTypeDic.Values.SelectMany(static same => same), static house => Assert.Null(house.MetaTile));
        // Stopping the server may bring errors of its own, so only this message is ruled out
        // instead of all.
        Assert.DoesNotContain(Errors, static error => error.Contains("目标位置"));
    }

    [Fact]
    public async Task A_street_that_opens_while_the_connection_breaks_is_known_as_soon_as_it_is_back()
    {
        EnterIslandAfter(static player => player.Data.Level = 1);
        Game.StopServer();
        // The level rises on the client while no server is there to answer, so the street must
        // stay locked until the connection is back.
        UserDataManager.Instance.SetLevel(33);
        Assert.False(FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.OperateMap));
        await Game.StartServer();
        Hand.WaitFor("the street", static () => FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.OperateMap));
    }

    [Fact]
    public void The_first_houses_rise_by_hand_until_the_restaurant_is_repaired()
    {
        const int firstGuest = 250202;
        EnterYoungStreet(static player =>
        {
            // Enough copper and carrots are given for the two houses that are raised by hand
            // below.
            player.Give((int)CurrencyType.CopperCoin, 1000, new CommonMap.RESOURCE());
            player.Give(HomeItemId.Carrot, 20, new CommonMap.RESOURCE());
        });
        // The restaurant is still a ruin, so its entrance opens the form for the repair instead of
        // its own.
        Assert.True(EntranceMgr.Instance.OpenUIForm(GameFunctionType.Restaurant));
        Hand.WaitForNode(nameof(BuildingRestorationForm));
        GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
        Hand.Wait(1);
        foreach (int id in (int[])[HouseId.Patch, HouseId.Hut])
        {
            var house = BuildingMgr.Instance.GetBuild(id)!;
            // The hut is raised from its own form after a tap on the map, the patch from the
            // general form opened directly, so both ways are tried.
            if (id == HouseId.Hut)
            {
                Tap(house);
            }
            else
            {
                GameEntry.UI.OpenUIForm(UIFormId.BuildLevelUpForm, house);
            }

            Hand.WaitForNode(id == HouseId.Hut ? nameof(PlayerHutForm) : nameof(BuildLevelUpForm));
            Hand.Wait(1);
            Hand.Tap("BtnLevelUp");
            Hand.WaitFor("the level", () => house.BuildInfo.Level == 2);
            Hand.Wait(1);
            GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
            Hand.Wait(1);
        }

        // The task of the first guest leads to the same ruin, and this time the repair is carried
        // out.
        GameTaskMgr.Instance.TaskJump(GameEntry.ConfigTable.Tables.DTTaskDef[firstGuest]);
        Hand.WaitForNode(nameof(BuildingRestorationForm));
        Hand.Wait(1);
        Hand.Tap("BtnRestoration");
        Hand.WaitFor("the repair", static () => !BuildingMgr.Instance.GetBuild(HouseId.Restaurant)!.Info.IsBuildingToBeRepaired);
        Assert.Empty(Errors);
    }

    [Fact]
    public void What_a_level_brings_is_seen_at_once_where_it_was_raised()
    {
        const int cupboard = 600006;
        const int tree = 600011;
        // The bakery that is passed in serves only to reach its player. The patch is set to level
        // 2, so that its next level is the third, which opens what is locked below.
        EnterStreet(static house => House.Find(house.Player, HouseId.Patch)!.Value.Data.Level = 2);
        var patch = BuildingMgr.Instance.GetBuild(HouseId.Patch)!;
        int pictures = Pictures();
        int room = BuildingMgr.Instance.WarehouseInfo!.MaxCapacity;
        string locked = Texts.Get("UI/Operate/OpensAtLevel", patch.ItemDef.Name, 3);
        // The conditions are functions because they must be evaluated later, against the form that
        // is open at that moment: one before the level is raised, one after.
        foreach (
            var (id, before, after) in new (int, Func<bool>, Func<bool>)[]
            {
                (HouseId.Patch, () => Hand.Find(locked) != null, () => Hand.Find(locked) == null),
                (cupboard, () => Room() == room, () => Room() == room + 20),
                (tree, static () => Says("270"), static () => Says("350")),
            }
        )
        {
            var house = BuildingMgr.Instance.GetBuild(id)!;
            house.OpenBuildForm();
            Hand.WaitFor($"{id} as it is", before);
            Hand.Wait(1);
            // The first tap opens the form for raising from the house's own form; the second, on
            // the button of the same name, raises the house.
            Hand.Tap("BtnLevelUp");
            Hand.WaitForNode(nameof(BuildLevelUpForm));
            Hand.Wait(1);
            Hand.Tap("BtnLevelUp");
            Hand.WaitForNode(nameof(BuildCongratulationLevelUpForm));
            Hand.Wait(2);
            Hand.Tap("BtnConfirm");
            Hand.Tap("BtnClose");
            // The house's own form was never closed, so it must have renewed itself under the
            // others to show what the level brought.
            Hand.WaitFor($"{id} as it has become", () => Hand.Find(nameof(BuildLevelUpForm)) == null && after());
            Hand.Tap("BtnClose");
            Hand.Wait(1);
        }

        // From the third level on a house has flags.
        Assert.Equal(pictures + 2, Pictures());
        Assert.Empty(Errors);

        // Counts the sprites at any depth below the animated picture of the patch, so that added
        // flags show in the number.
        int Pictures()
        {
            List<SpriteNode> pictures = [];
            patch.BuildEntity!.AnimComponent.AnimTarget.GetAllInChildren(pictures);
            return pictures.Count;
        }

        // Takes the number behind the slash: "12/60" gives 60. Without the bar or its caption it
        // gives 0, so the waiting goes on instead of failing.
        static int Room() =>
            Hand.Find("m_ImgUsedSpaceProgress") is Bar { Caption: { Length: > 0 } room } ? int.Parse(room.Split('/')[1]) : 0;
        static bool Says(string text) => Hand.Find(text) != null;
    }

    [Fact]
    public void Whoever_enters_a_house_for_the_first_time_hears_once_what_it_is_for()
    {
        EnterStreet();
        var guides = GuideManager.Instance;
        guides.closeGuide = false;
        foreach (
            var house in new[] { HouseId.Hut, HouseId.Halt, HouseId.Restaurant, 600006, 600007, 600010 }.Select(static id =>
                BuildingMgr.Instance.GetBuild(id)!
            )
        )
        {
            // The lesson belongs to the definition of the house, so the wait below is for this
            // very lesson and not for just any.
            var guide = ((DRItemDef)house.ItemDef).FirstGetGuide;
            house.OpenBuildForm();
            Hand.WaitFor(
                $"{guide}",
                () => guides is { IsGuideRunning: true, CurrentGuideStep: not null } && guides.currentGuideId == guide
            );
            Hand.Wait(1.5f);
            Hand.Tap("0.5,0.5");
            Hand.WaitFor($"the end of {guide}", () => guides.IsGuidePlayed(guide) && !guides.IsGuideRunning);
            GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
            Hand.Wait(0.7f);
            // The second visit is given as long as the lesson stood before, and its lesson must
            // not be the current one again.
            house.OpenBuildForm();
            Hand.Wait(1.5f);
            Assert.NotEqual(guide, guides.currentGuideId);
            GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
            Hand.Wait(0.7f);
        }

        Assert.Empty(Errors);
    }

    [Fact]
    public void Entrances_behind_the_compass_can_be_tapped_after_another_map()
    {
        // This goes from the island to Cloudrow, so the entrances have already been through a
        // change of map when the sidebar is opened.
        EnterStreet();
        Hand.Tap("BtnSidebar");
        Hand.Wait(1);
        Hand.Tap(nameof(GameFunctionType.DailyTask));
        Hand.WaitForNode(nameof(DailyTaskForm));
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_tap_on_any_house_opens_it_or_says_that_it_is_closed()
    {
        EnterStreet();
        List<int> silent = [];
        foreach (var house in BuildingMgr.Instance.BuildTypeDic.Values.SelectMany(static same => same).ToArray())
        {
            // A word left from the house before would be taken for an answer of this one, so it
            // has to be gone first.
            Hand.WaitFor("no words", static () => Hand.Find("Toast") == null);
            Tap(house);
            Hand.Wait(0.7f);
            // A house has answered if a toast or a form in the default group is there. Silent ones
            // are gathered, so that a failure names all of them.
            if (Hand.Find("Toast") == null && !GameEntry.UI.GetUIGroup(UIGroupId.Default).Forms.Any())
            {
                silent.Add(house.BuildDef.BuildID);
            }

            GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
            Hand.Wait(0.7f);
        }

        Assert.Empty(silent);
        Assert.Empty(Errors);
    }

    [Fact]
    public void Whoever_pulls_the_street_by_a_house_or_hesitates_there_opens_it_with_the_next_tap()
    {
        EnterStreet();
        // Three touches that aren't taps: pulling by 60 pixels, resting for 0.8 seconds, and a
        // second finger that comes and goes while the first is still down.
        Action<Vector2>[] others =
        [
            at => Hand.Drag(at, at + new Vector2(60, 0)),
            at => Hand.Drag(at, at, 0.8f),
            at =>
            {
                Hand.DragAndHold(at, at, 0.1f);
                Input.Press(1, at + new Vector2(0, 200));
                Hand.Wait(0.1f);
                Input.Release(1, at + new Vector2(0, 200));
                Input.Release(0, at);
                Hand.Wait(0.1f);
            },
        ];
        foreach (var touch in others)
        {
            // The view is set again for each touch, because the pull before may have moved it away
            // from the bakery.
            GameEntry.CameraManager.SetCamera(Bakery.BuildEntity!.Node.Position.ToVector2());
            Hand.Wait(0.5f);
            touch(Camera.Main.WorldToScreen(Bakery.BuildEntity.Node.Position.ToVector2()));
            Hand.Wait(0.5f);
            Assert.Null(Hand.Find(nameof(ProductForm)));
            TapBakery();
            Hand.WaitForNode(nameof(ProductForm));
            GameEntry.UI.CloseUIForm(UIGroupId.Default);
            // Whatever is still selected is let go, so that the next touch starts like the first.
            GameEntry.GameEntityMoverManager.DeSelect();
            Hand.Wait(0.7f);
        }

        Assert.Empty(Errors);
    }

    [Fact]
    public void A_street_that_is_narrower_than_the_window_stands_still_in_its_middle()
    {
        EnterStreet();
        var camera = GameEntry.CameraManager;
        Screen.Resize(1920, 1080);
        // The pointer rests close to the left edge of the window, and even so the view must not
        // leave the middle.
        Input.Move(0, new Vector2(10, 500));
        camera.UpdateMainCameraOrthographicSize(100);
        Hand.Wait(0.2f);
        // Two frames in a row are checked, so a view that swings from one side to the other is
        // caught as well.
        for (int frame = 0; frame < 2; frame++)
        {
            Hand.RunFrame();
            Assert.Equal(MapMgr.Instance.MapBounds.MidX, camera.Position2D.X, 0.01f);
        }
    }

    /// <summary>Whoever asks where a task is done sees a form, a place or a word.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Every_main_task_of_the_street_leads_somewhere(bool isFurnished)
    {
        // The tasks are tried on both streets, as they may lead elsewhere when houses stand and
        // when they are still ruins.
        if (isFurnished)
        {
            EnterStreet();
        }
        else
        {
            EnterYoungStreet();
        }

        List<int> silent = [];
        // The view starts from this corner before each jump, so that any other position afterwards
        // means that the task has led somewhere.
        var corner = new Vector2(5, -10);
        foreach (var row in GameEntry.ConfigTable.Tables.DTMockTask.DataList)
        {
            GameEntry.CameraManager.SetCamera(corner);
            Hand.WaitFor("no words", static () => Hand.Find("Toast") == null);
            GameTaskMgr.Instance.TaskJump(GameEntry.ConfigTable.Tables.DTTaskDef[row.ID]);
            Hand.Wait(0.7f);
            // A task is silent only if all three signs are missing: no word, no movement of the
            // view and no form.
            if (
                Hand.Find("Toast") == null
                && GameEntry.CameraManager.Position2D == corner
                && !GameEntry.UI.GetUIGroup(UIGroupId.Default).Forms.Any()
            )
            {
                silent.Add(row.ID);
            }

            GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
            Hand.Wait(0.7f);
        }

        Assert.Empty(silent);
        Assert.Empty(Errors);
    }

    /// <summary>
    /// Describes the items of Cloudrow with place, location and whether they have an entity. The
    /// parts are sorted, so two streets are equal whatever the order of the dictionary.
    /// </summary>
    private static string Street() =>
        string.Join(
            ' ',
            ItemMgr
                .Instance.ItemDic.Values.Where(static item => item.Info.MapId == Map.Cloudrow)
                .Select(static item => $"{item.ItemId}:{item.X},{item.Y},{item.Info.Location},{item.Entity != null}")
                .Order()
        );

    /// <summary>
    /// The change comes after the street is prepared, so it overrules what was set there, and
    /// before the client goes to the map. Value throws if the player has no bakery.
    /// </summary>
    private void EnterStreet(Action<House>? change = null)
    {
        EnterIslandAfter(player =>
        {
            LateGame.PrepareStreet(player, 3);
            change?.Invoke(House.Find(player, c_Bakery)!.Value);
        });
        Hand.GoTo(Map.Cloudrow);
    }

    // As it is found.
    private void EnterYoungStreet(Action<Player>? change = null)
    {
        EnterIslandAfter(player =>
        {
            // The level is set first, so that the events run next see a player of level 33. The
            // change comes last, so that amounts it sets, such as 109 copper, aren't altered by
            // them.
            player.Data.Level = 33;
            Vantry.Server.Feature.RunDueEvents(player);
            player.Get<HomeData>().IsGreeted = true;
            change?.Invoke(player);
        });
        Hand.GoTo(Map.Cloudrow);
    }

    private void TapBakery() => Tap(Bakery);

    /// <summary>
    /// Centres the view on the house and lets it settle before the position is turned into a point
    /// on the screen; converted earlier, the point would belong to the old view. The house must
    /// have an entity, so it has to stand on the current map.
    /// </summary>
    private void Tap(BuildItemCtrl house)
    {
        GameEntry.CameraManager.SetCamera(house.BuildEntity!.Node.Position.ToVector2());
        Hand.Wait(0.5f);
        TapMap(Camera.Main.WorldToScreen(house.BuildEntity.Node.Position.ToVector2()));
    }
}
