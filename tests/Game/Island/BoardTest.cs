using System.Numerics;
using Google.Protobuf;
using Vantry.Config;
using Vantry.Game;
using Vantry.Protocol;

namespace Vantry.Tests.Game;

public sealed class BoardTest : PlayTest
{
    private const int c_Purse = 200103;
    private const int c_StandIn = 310101;
    private const int c_Plant = 210901;
    private const int c_Dew = 200401;

    [Fact]
    public void A_product_merges_on_with_its_like()
    {
        EnterIslandWith(
            (ThingId.Coin, -14, 13),
            (ThingId.Coin, -13, 13),
            (ThingId.Coin, -15, 11),
            (ThingId.CoinStack, -12, 14),
            (ThingId.CoinStack, -12, 15)
        );
        Hand.Drag(ScreenPointOf(-15, 11), ScreenPointOf(-12, 13));
        WaitForAnswers();
        Assert.Equal(c_Purse, ItemAt(-12, 13)?.Info.DefId);
        Assert.Equal((0, 1), (ItemMgr.Instance.GetItemCount(ThingId.Coin), ItemMgr.Instance.GetItemCount(c_Purse)));
        AssertServerAgrees();
    }

    [Fact]
    public void Five_at_once_give_two()
    {
        EnterIslandWith(
            (ThingId.Coin, -15, 13),
            (ThingId.Coin, -14, 13),
            (ThingId.Coin, -12, 13),
            (ThingId.Coin, -11, 13),
            (ThingId.Coin, -13, 11)
        );
        Hand.DragAndHold(ScreenPointOf(-13, 11), ScreenPointOf(-13, 13));
        Assert.Equal(4, ItemAt(-13, 11)!.MergePartners.Count);
        Hand.Drag(ScreenPointOf(-13, 11), ScreenPointOf(-13, 13));
        WaitForAnswers();
        Assert.Equal(ThingId.CoinStack, ItemAt(-13, 13)?.Info.DefId);
        Assert.Equal(0, ItemMgr.Instance.GetItemCount(ThingId.Coin));
        Hand.WaitFor("another from the level that this brings", static () => ItemMgr.Instance.GetItemCount(ThingId.CoinStack) == 3);
        AssertServerAgrees();
    }

    [Fact]
    public void What_is_left_over_stays_and_dead_land_comes_back_to_life()
    {
        // The shells on grey land lie there since the island was found.
        EnterIsland();
        Assert.True(ItemAt(-17, 12)!.Info.Dead);
        Hand.Drag(ScreenPointOf(-15, 15), ScreenPointOf(-16, 12));
        Hand.Drag(ScreenPointOf(-14, 14), ScreenPointOf(-16, 13));
        WaitForAnswers();
        Assert.False(TileMgr.Instance.GetTile(-17, 12)!.Dead);
        Assert.Null(ItemAt(-17, 12));
        Assert.Equal(210102, ItemAt(-16, 13)!.Info.DefId);
        AssertServerAgrees();
    }

    [Fact]
    public void A_stand_in_takes_the_place_of_what_it_is_put_onto()
    {
        EnterIslandWith((ThingId.Coin, -14, 13), (ThingId.Coin, -13, 13), (c_StandIn, -13, 10));
        Hand.Drag(ScreenPointOf(-13, 10), ScreenPointOf(-13, 13));
        WaitForAnswers();
        Assert.Equal(ThingId.CoinStack, Assert.Single(ItemMgr.Instance.ItemDic.Values).Info.DefId);
        AssertServerAgrees();
    }

    [Fact]
    public void A_full_board_packs_what_comes_into_bubbles_until_there_is_room()
    {
        // Nothing stands beside its like, but for three coins.
        EnterIsland();
        var land = TileMgr.Instance.LivingTiles.OrderBy(static tile => tile.X).ThenBy(static tile => tile.Y).ToArray();
        int[] kinds = [210701, 250101, 200201, 270301];
        EnterIslandWith(
            land.Select(
                (tile, i) =>
                    (tile.X, tile.Y) switch
                    {
                        (-13, 12) => (ThingId.SandBucket, tile.X, tile.Y),
                        (-14, 14) or (-13, 14) or (-11, 11) => (ThingId.Coin, tile.X, tile.Y),
                        _ => (kinds[(tile.X & 1) * 2 + (tile.Y & 1)], tile.X, tile.Y),
                    }
            )
        );
        Assert.Equal(land.Length, ItemMgr.Instance.ItemDic.Values.Count);
        TapMap(ScreenPointOf(-13, 12));
        Hand.WaitFor("the bubble", static () => BubbleMgr.Instance.All.Any());
        // It stays where it was made, and doesn't answer the finger that is still tapping.
        Assert.IsType<MergeItemEntityInteractive>(EntityUnder(TopOfBubble()), exactMatch: false);
        Hand.Wait(1);
        Assert.InRange(
            Vector3.Distance(ItemAt(-13, 12)!.Entity!.Node.LocalPosition, BubbleMgr.Instance.All.Single().Node.LocalPosition),
            0,
            4
        );
        Hand.TapAt(TopOfBubble());
        Hand.WaitForNode("No free land. Merge something to make room.");

        // With the bubble out of the way, two change places, and three make room.
        Hand.Drag(TopOfBubble(), ScreenPointOf(-16, 8));
        Hand.WaitFor("the view to rest", static () => !GameEntry.CameraManager.IsGliding);
        Hand.Drag(ScreenPointOf(-15, 12), ScreenPointOf(-13, 10));
        WaitForAnswers();
        Assert.Equal((land.Length, 1), (ItemMgr.Instance.ItemDic.Values.Count, BubbleMgr.Instance.BubbleCount));
        Hand.Drag(ScreenPointOf(-11, 11), ScreenPointOf(-12, 14));
        WaitForAnswers();
        Assert.Equal(land.Length - 2, ItemMgr.Instance.ItemDic.Values.Count);
        Hand.WaitFor("the view to rest", static () => !GameEntry.CameraManager.IsGliding);
        Hand.TapAt(TopOfBubble());
        Hand.WaitFor("the shell", static () => BubbleMgr.Instance.BubbleCount == 0);
        Assert.Equal(1, ItemMgr.Instance.GetItemCount(ThingId.Shell));
        AssertServerAgrees();
        Assert.Equal(0, BubbleMgr.Instance.BubbleCount);
        Assert.Empty(Errors);
    }

    [Fact]
    public void Thousands_of_things_that_wait_for_the_island_are_there_with_it()
    {
        const int count = 2500;
        StartGameAfter(static player =>
        {
            for (int i = 0; i < count; i++)
            {
                player.Island.Create(ThingId.Shell);
            }
        });
        Hand.WaitForIsland();
        WaitForAnswers();
        int all = BubbleMgr.Instance.CountOf(ThingId.Shell) + ItemMgr.Instance.GetItemCount(ThingId.Shell);
        Assert.InRange(all, count, count + 100);
        ActOnServer(static player => Assert.DoesNotContain(player.Island.Items, static item => item.Location == ItemLocation.Waiting));
        AssertServerAgrees();
        Assert.Equal(all, BubbleMgr.Instance.CountOf(ThingId.Shell) + ItemMgr.Instance.GetItemCount(ThingId.Shell));
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_bubble_that_finds_room_for_one_keeps_the_others()
    {
        EnterIsland();
        var land = TileMgr
            .Instance.LivingTiles.Where(static tile => (tile.X, tile.Y) != (-13, 12))
            .Select(static tile => (ThingId.Log, tile.X, tile.Y))
            .ToArray();
        EnterIslandWith(land);
        EnterIslandAfter(static player =>
            player.Island.PackIntoBubble([player.Island.Create(ThingId.Coin), player.Island.Create(ThingId.Shell)])
        );
        Hand.WaitFor("the bubble", static () => BubbleMgr.Instance.All.Any());
        Hand.TapAt(TopOfBubble());
        Hand.WaitFor("one of both", static () => ItemAt(-13, 12) != null);
        int came = ItemAt(-13, 12)!.Info.DefId;
        int left = came == ThingId.Coin ? ThingId.Shell : ThingId.Coin;
        Assert.Equal((0, 1), (BubbleMgr.Instance.CountOf(came), BubbleMgr.Instance.CountOf(left)));
        AssertServerAgrees();
        Assert.Empty(Errors);
    }

    [Fact]
    public void Whoever_gets_something_in_a_form_reads_that_it_waits_in_a_bubble()
    {
        EnterIsland();
        EnterIslandWith(TileMgr.Instance.LivingTiles.Select(static tile => (ThingId.Log, tile.X, tile.Y)).ToArray());
        GMManager.Startup();
        Open();
        Hand.WaitForNode(nameof(ItemInterfaceForm));
        GMManager.C_GM_Reward(ThingId.Shell, 4, GMManager.Add);
        Hand.WaitForNode("No free land. It waits in a bubble.");
        Hand.CloseForms();
        Open();
        Hand.WaitForNode("You have 4");
        Assert.Equal(0, ItemMgr.Instance.GetItemCount(ThingId.Shell));
        Assert.Empty(Errors);

        static void Open() =>
            GameEntry.UI.OpenUIForm(
                Vantry.Config.UIFormId.ItemInterfaceForm,
                new ItemInterfaceFormParam(
                    ThingId.Shell,
                    ItemInterfaceFormParam.Buys,
                    CurrencyConfigId: (int)Vantry.Config.CurrencyType.Gold,
                    ExchangeBuyUnitPrice: 10,
                    MaxExchangeBuyNum: 5
                )
            );
    }

    [Fact]
    public void A_tap_that_finds_no_room_says_so_each_time_and_the_next_one_gives()
    {
        const string reason = "Full, bubbles and all. Merge, sell, or fill the bag.";
        EnterIsland();
        EnterIslandWith(
            TileMgr
                .Instance.LivingTiles.Select(static tile =>
                    ((tile.X, tile.Y) == (-13, 12) ? ThingId.SandBucket : ThingId.Log, tile.X, tile.Y)
                )
                .ToArray()
        );
        int most = GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.BubbleLimit;
        EnterIslandAfter(player =>
            player.Island.Bubbles.AddRange(
                Enumerable.Range(0, most).Select(static i => new Vantry.Server.BubbleData { BubbleId = $"b{i}", Healing = 1 })
            )
        );
        Hand.WaitFor("the bubbles", () => BubbleMgr.Instance.All.Count() == most);
        foreach (var bubble in BubbleMgr.Instance.All)
        {
            bubble.SetLocalPos(GameUtility.GetTileV3PosByCoord(-16, 8));
        }

        int stored = ItemAt(-13, 12)!.Info.ClickableNum;
        for (int i = 0; i < 2; i++)
        {
            TapMap(ScreenPointOf(-13, 12));
            Hand.WaitForNode(reason);
            Hand.WaitFor("its end", static () => Hand.Find(reason) == null);
        }

        Assert.Equal(stored, ItemAt(-13, 12)!.Info.ClickableNum);
        // Something bursts that the server still counts.
        BubbleMgr.Instance.RemoveBubble("b0");
        TapMap(ScreenPointOf(-13, 12));
        Hand.WaitFor("the shell", () => BubbleMgr.Instance.BubbleCount == most);
        Assert.Equal(stored - 1, ItemAt(-13, 12)!.Info.ClickableNum);
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_long_press_offers_to_line_bubbles_up_and_a_tap_does_it()
    {
        EnterIslandWith((ThingId.SandBucket, -13, 12));
        EnterIslandAfter(static player =>
        {
            player.Island.PackIntoBubble([player.Island.Create(ThingId.Coin)]);
            player.Island.PackIntoBubble([player.Island.Create(ThingId.Shell)]);
        });
        var right = new CommonMap.RIGHTS { Type = (int)Vantry.Config.RightsType.OrganizeBubble, Status = 1 };
        SocketDispatcher.Instance.Dispatch(
            Vantry.Protocol.ProtoDef.RIGHTS_UPDATE,
            new GameExpand.S_RIGHTS_UPDATE { RightsList = { right } }.ToByteArray()
        );
        Hand.WaitFor("both bubbles", static () => BubbleMgr.Instance.BubbleCount == 2);
        var places = Places();
        Hand.Drag(TopOfBubble(), TopOfBubble(), 1.2f);
        Assert.Equal(places, Places());
        Hand.TapAt(TopOfBubble());
        Hand.Wait(1);
        Assert.Equal([GameUtility.GetTileV2PosByCoord(-16, 9), GameUtility.GetTileV2PosByCoord(-16, 10)], Places());
        Hand.TapAt(TopOfBubble());
        Hand.WaitFor("what was in it", static () => BubbleMgr.Instance.BubbleCount == 1);

        static Vector2[] Places() =>
            [.. GameEntry.Entity.All.OfType<BubbleEntity>().Select(static bubble => bubble.Node.LocalPosition.ToVector2())];
    }

    [Fact]
    public void Every_tap_on_a_full_pond_gives_and_it_fills_again_while_nobody_plays()
    {
        EnterIslandWith((ThingId.SandBucket, -13, 12));
        for (int i = 1; i <= 6; i++)
        {
            TapMap(ScreenPointOf(-13, 12));
            Hand.WaitFor($"shell {i}", () => ItemMgr.Instance.GetItemCount(ThingId.Shell) == i);
        }

        TapMap(ScreenPointOf(-13, 12));
        WaitForAnswers();
        Assert.Equal((6, 0), (ItemMgr.Instance.GetItemCount(ThingId.Shell), ItemAt(-13, 12)!.Info.ClickableNum));
        Vantry.Config.WallClock.Skip(TimeSpan.FromMinutes(5));
        EnterIsland();
        Hand.WaitFor("two taps", static () => ItemAt(-13, 12)!.Info.ClickableNum == 2);
        // Nor does it wait for the old time after the clock was set back.
        Vantry.Config.WallClock.Skip(TimeSpan.FromHours(-2));
        Hand.Wait(1);
        WaitForAnswers();
        Vantry.Config.WallClock.Skip(TimeSpan.FromMinutes(5));
        Hand.WaitFor("two more", static () => ItemAt(-13, 12)!.Info.ClickableNum == 4);
        AssertServerAgrees();
    }

    [Fact]
    public void A_purse_with_room_takes_all_that_a_tap_gives_and_a_full_one_leaves_it_there()
    {
        const int chest = 200107;
        EnterIslandWith((chest, -14, 13), (chest, -12, 11));
        EnterIslandAfter(static player => player[Vantry.Config.CurrencyType.Gold] = 2999);
        // What is worth so much asks for a second tap.
        TapMap(ScreenPointOf(-14, 13));
        Hand.Wait(0.5f);
        Assert.Equal(2, ItemMgr.Instance.GetItemCount(chest));
        TapMap(ScreenPointOf(-14, 13));
        Hand.WaitFor(
            "how much it was",
            static () =>
                GameEntry.Entity.All.OfType<UICurrencyFetchEntity>().SingleOrDefault()?.Node.GetInChildren<Text>(true)?.Value == "+3800"
        );
        Hand.WaitFor(
            "the gold",
            static () => UserDataManager.Instance.GetCurrencyOrProps((int)Vantry.Config.CurrencyType.Gold) == 2999 + 3800
        );
        TapMap(ScreenPointOf(-12, 11));
        Hand.Wait(0.5f);
        TapMap(ScreenPointOf(-12, 11));
        // A refused second tap counts for nothing: the next is a first one, and only tells what the thing is.
        Hand.WaitForNode("Toast");
        Hand.WaitFor("the end of the reason", static () => Hand.Find("Toast") == null);
        TapMap(ScreenPointOf(-12, 11));
        Hand.Wait(0.5f);
        Assert.Null(Hand.Find("Toast"));
        AssertServerAgrees();
        Assert.Equal(1, ItemMgr.Instance.GetItemCount(chest));
    }

    [Fact]
    public void What_comes_to_a_full_purse_waits_on_the_land_until_there_is_room()
    {
        const int gold = (int)Vantry.Config.CurrencyType.Gold;
        EnterIslandWith();
        EnterIslandAfter(static player =>
        {
            player.Give(gold, 5000, new CommonMap.RESOURCE());
            player.Give(gold, 30, new CommonMap.RESOURCE());
            player.Give(gold, 40, new CommonMap.RESOURCE());
        });
        Hand.WaitFor("the pile", static () => ItemMgr.Instance.ItemDic.Values.SingleOrDefault()?.Entity is CurrencyOverflowEntity);
        var pile = ItemMgr.Instance.ItemDic.Values.Single();
        int full = UserDataManager.Instance.GetCurrencyOrProps(gold);
        TapMap(ScreenPointOf(pile.X, pile.Y));
        Hand.Wait(0.5f);
        TapMap(ScreenPointOf(pile.X, pile.Y));
        AssertServerAgrees();
        Assert.Equal(70, ItemMgr.Instance.ItemDic.Values.Single().Info.CurrencyOverflowNum);
        EnterIslandAfter(static player => player[Vantry.Config.CurrencyType.Gold] = 5);
        TapMap(ScreenPointOf(pile.X, pile.Y));
        Hand.Wait(0.5f);
        TapMap(ScreenPointOf(pile.X, pile.Y));
        Hand.WaitFor("the gold", static () => UserDataManager.Instance.GetCurrencyOrProps(gold) == 75);
        AssertServerAgrees();
        Assert.Equal((5200, 0), (full, ItemMgr.Instance.ItemDic.Values.Count));
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_plant_gives_again_and_again_as_long_as_there_is_land_near_it()
    {
        EnterIslandWith((c_Plant, -13, 12));
        var pause = TimeSpan.FromSeconds(GameEntry.ConfigTable.Tables.DTItemDef[c_Plant].NearbyCreateCD);
        for (int i = 1; i <= 2; i++)
        {
            Vantry.Config.WallClock.Skip(pause);
            Hand.WaitFor($"drop {i}", () => ItemMgr.Instance.GetItemCount(c_Dew) == i);
        }

        AssertServerAgrees();
        EnterIslandWith(
            TileMgr
                .Instance.LivingTiles.Select(static tile => ((tile.X, tile.Y) == (-13, 12) ? c_Plant : ThingId.Coin, tile.X, tile.Y))
                .ToArray()
        );
        Vantry.Config.WallClock.Skip(pause);
        Hand.Wait(3);
        AssertServerAgrees();
        Assert.Equal((0, 0), (ItemMgr.Instance.GetItemCount(c_Dew), BubbleMgr.Instance.BubbleCount));
        Assert.Empty(Errors);
    }

    [Fact]
    public void Moondew_winds_a_clock_up_and_the_clock_pays_and_rests()
    {
        const int dew = 200503;
        const int clock = 241001;
        EnterIslandWith((clock, -14, 13), (dew, -12, 11), (dew, -11, 13));
        // The first tap only shows what it is good for.
        TapMap(ScreenPointOf(-12, 11));
        Hand.Wait(1);
        Assert.Equal(0, ItemAt(-14, 13)!.Info.ChargedValue);
        TapMap(ScreenPointOf(-12, 11));
        Hand.WaitFor("the first", static () => ItemAt(-14, 13)!.Info.ChargedValue == 9);
        TapMap(ScreenPointOf(-14, 13));
        Hand.WaitFor("how much it has", static () => (Charge()?.Find("Charge/Content/Bar") as Bar)?.Caption == "9/10");
        TapMap(ScreenPointOf(-11, 13));
        Hand.Wait(1);
        TapMap(ScreenPointOf(-11, 13));
        Hand.WaitFor("the reward", static () => Charge()?.Find("Reward")!.ActiveSelf == true);
        Hand.Wait(0.5f);
        var button = (UINode)Charge()!.Find("Reward/Btn")!;
        Hand.TapAt(Camera.Main.WorldToScreen(button.ToWorld((new Vector2(0.5f) - button.Pivot) * button.Size)));
        Hand.WaitFor("the pause", static () => GameEntry.Entity.All.OfType<UITimerEntity>().Any());
        Assert.Equal(0, ItemAt(-14, 13)!.Info.ChargedValue);
        AssertServerAgrees();
        Assert.Empty(Errors);

        static Node? Charge() => GameEntry.Entity.All.OfType<UIChargeInteractiveEntity>().SingleOrDefault()?.Node.Children[0];
    }

    [Fact]
    public void A_watch_is_wound_up_with_bolts()
    {
        const int bolt = 270102;
        const int watch = 241002;
        EnterIslandWith(
            (watch, -14, 13),
            (bolt, -12, 11),
            (bolt, -11, 13),
            (bolt, -12, 13),
            (bolt, -14, 10),
            (bolt, -13, 15),
            (bolt, -15, 15)
        );
        TapMap(ScreenPointOf(-14, 13));
        TapFloatingButton("Charge/Btn");
        Hand.WaitFor("five bolts in it", static () => ItemAt(-14, 13)!.Info.ChargedValue == 5);
        Assert.Equal(1, ItemMgr.Instance.GetItemCount(bolt));
        AssertStays();
        TapMap(ScreenPointOf(-14, 13));
        TapFloatingButton("Reward/Btn");
        Hand.WaitFor("the pause", static () => GameEntry.Entity.All.OfType<UITimerEntity>().Any());
        AssertStays();
        AssertServerAgrees();
        Assert.Empty(Errors);

        // The buttons don't send it to where the player taps next.
        void AssertStays()
        {
            TapMap(ScreenPointOf(-16, 12));
            Hand.Wait(0.5f);
            Assert.Equal(watch, ItemAt(-14, 13)?.Info.DefId);
        }
    }

    [Theory]
    [InlineData(10)]
    [InlineData(-10)]
    public void A_copy_is_gone_when_its_time_is_over(int secondsLeft)
    {
        EnterIslandWith((ThingId.Coin, -14, 13));
        EnterIslandAfter(player =>
        {
            var pot = player.Island.Create(ThingId.CopyJar, new CommonMap.COORD { X = -13, Y = 12 });
            pot.ItemConfigId = ThingId.Shell;
            pot.ExpireTime = (uint)(World.Now + secondsLeft);
        });
        if (ItemAt(-13, 12) is { } copy)
        {
            GameEntry.UI.OpenUIForm(Vantry.Config.UIFormId.GlassPotForm, copy.Entity);
        }

        Hand.WaitFor("the empty land", static () => ItemAt(-13, 12) == null);
        Hand.WaitFor("the end of its form", static () => !GameEntry.UI.HasUIForm(Vantry.Config.UIFormId.GlassPotForm));
        WaitForAnswers();
        Assert.Single(GameEntry.Entity.All.OfType<ItemEntity>());
        AssertServerAgrees();
        Assert.Empty(Errors);
    }

    [Fact]
    public void Nothing_confirmed_is_lost_when_the_program_is_killed()
    {
        EnterIslandWith((ThingId.Coin, -14, 13), (ThingId.Coin, -13, 13), (ThingId.Coin, -15, 11), (ThingId.SandBucket, -12, 10));
        Hand.Drag(ScreenPointOf(-15, 11), ScreenPointOf(-12, 13));
        Hand.WaitFor("the stack", static () => ItemAt(-12, 13)?.Info.DefId == ThingId.CoinStack);
        TapMap(ScreenPointOf(-12, 10));
        Hand.WaitFor(
            "the shell",
            static () => ItemMgr.Instance.GetItemCount(ThingId.Shell) == 1 && CheckProtosManager.Instance.ActiveProtoCount == 0
        );
        Hand.Drag(ScreenPointOf(-12, 13), ScreenPointOf(-15, 14));
        Hand.WaitFor("the answer", static () => CheckProtosManager.Instance.ActiveProtoCount == 0);
        string board = DescribeBoard();
        int exp = UserDataManager.Instance.GetCurrencyOrProps((int)Vantry.Config.CurrencyType.Exp);
        RestartAfterKill();
        Assert.Equal((board, exp), (DescribeBoard(), UserDataManager.Instance.GetCurrencyOrProps((int)Vantry.Config.CurrencyType.Exp)));
    }

    [Fact]
    public void Whatever_a_player_does_the_server_agrees()
    {
        var random = new Random(7);
        EnterRandomIsland(random);
        int refusals = 0;
        GameEntry.WebSocket.Refused += () => refusals++;
        Dictionary<int, int> told = [];
        Scope.Program.Subscribe<GameResourceUpdateEventArgs>(e => told[e.ConfigId] = e.Num);
        for (int i = 0; i < 250; i++)
        {
            DoRandomAction(random);
        }

        WaitForAnswers();
        Assert.All(told, static each => Assert.Equal(each, new(each.Key, GameResourceMgr.GetResourceNum(each.Key))));
        AssertServerAgrees();
        Assert.Equal(0, refusals);
        Assert.Empty(Errors);
    }

    private static Vector2 TopOfBubble()
    {
        var bubble = GameEntry.Entity.All.OfType<BubbleEntity>().First();
        return Camera.Main.WorldToScreen(bubble.Node.LocalPosition.ToVector2() + new Vector2(0, 3));
    }
}
