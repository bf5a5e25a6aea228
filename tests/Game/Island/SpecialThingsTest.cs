/*
 * Tests board things that do something of their own when used, from the use in the client to what
 * the server keeps. Each test lays out the island through EnterIslandWith or EnterIslandAfter,
 * acts through an item's entity or its manager, and lets Hand wait until the client shows the
 * outcome. Several then compare the client with the server or enter the island again, so that a
 * result which lives in the client alone doesn't pass. Use works on whatever lies at (-14, 13), so
 * a test that calls it has to put its thing there first.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>Things of the board that do something of their own when they are used.</summary>
public sealed class SpecialThingsTest : PlayTest
{
    [Fact]
    public void A_trial_card_lends_its_rights()
    {
        const int card = 230601;
        EnterIslandWith((card, -14, 13));
        // The right has to be missing at first, or the wait after Use would be over at once and
        // prove nothing.
        Assert.False(UserDataManager.Instance.GetRightsInfoIsUnLock((RightsType.ExemptADs, 0)));
        Use();
        Hand.WaitFor("its rights", static () => UserDataManager.Instance.GetRightsInfoIsUnLock((RightsType.ExemptADs, 0)));
        Assert.Null(ItemAt(-14, 13));
        AssertServerAgrees();
    }

    [Fact]
    public void What_has_a_padlock_asks_to_take_it_off_before_anything_begins()
    {
        const int card = 230601;
        const int chest = 230201;
        const int games = 590001;
        const int pile = 200191;
        const int coin = 200101;
        int[] things = [card, chest, games, pile, coin, StageRules.Keys[0]];
        // The index is added to -16, so the six things lie side by side from x = -16 to x = -11,
        // and the loop reaches each by its x alone.
        EnterIslandWith(things.Select(static (thing, i) => (thing, -16 + i, 13)));
        foreach (int x in Enumerable.Range(-16, things.Length))
        {
            var thing = ItemAt(x, 13)!.Entity!.AsMergeItem!;
            thing.SetLock(true);
            // A tap and a direct use are both tried under the padlock, because either could begin
            // what the thing does.
            thing.OnClick();
            thing.UseItem();
            Hand.WaitForNode(Texts.Get("Tips/Padlock"));
            // The tip must be gone before the next thing has its turn. Otherwise the tip of the
            // thing before would be found for one that said nothing.
            Hand.WaitFor("the end of the tip", static () => Hand.Find("Toast") == null);
            Assert.True(GameEntry.UI.IsIdle(UIGroupId.Default));
        }
    }

    [Fact]
    public void A_key_flies_to_the_door_of_the_stages()
    {
        int key = StageRules.Keys[0];
        EnterIslandWith((key, -14, 13));
        var camera = GameEntry.CameraManager;
        // The view is noted before the key is used, because the flight to the door moves the
        // camera and the last wait compares with these two values.
        var view = camera.Position2D;
        float size = camera.OrthographicSize;
        Use();
        // Either form counts as having arrived, so the test doesn't depend on which of them is up
        // when the wait looks.
        Hand.WaitFor(
            "the door",
            static () => GameEntry.UI.HasUIForm(UIFormId.GameLevelUnlockForm) || GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm)
        );
        // Once the door is reached the unlock is recorded, the camera is free again and the key is
        // no longer counted on the board.
        Assert.True(StageChapterMgr.Instance.isGetUnlockItem(key));
        Assert.False(camera.IsLocked);
        Assert.Equal(0, ItemMgr.Instance.GetItemCount(key));
        Hand.WaitFor("the view from before", () => camera.IsAt(view) && MathF.Abs(camera.OrthographicSize - size) < 0.1f);
    }

    [Fact]
    public void A_stand_in_shows_where_it_is_missing()
    {
        const int standIn = 310101;
        const int coin = 200101;
        const int wood = 200201;
        // Only the coins at (-12, 13) and (-12, 12) touch one of their own kind. The coin at (-10,
        // 13) lies two tiles off, and the wood at (-12, 11) has no second wood beside it, so
        // neither may light up.
        EnterIslandWith((standIn, -14, 13), (coin, -12, 13), (coin, -12, 12), (coin, -10, 13), (wood, -12, 11));
        ItemAt(-14, 13)!.Entity!.ShowMergableItemHighlight();
        Hand.Wait(0.3f);
        // Positions are turned back into coordinates and sorted, since the order in which the
        // highlights are listed doesn't matter here.
        Assert.Equal(
            [(-12, 12), (-12, 13)],
            GameEntry
                .Entity.All.OfType<HighlightEntity>()
                .Where(static each => each.Available)
                .Select(static each => GameUtility.GetCoordByTilePos(each.Node.Position.ToVector2()))
                .Order()
        );
    }

    [Fact]
    public void Dew_and_clouds_that_come_on_Cloudrow_wait_on_the_island()
    {
        const int cloud = 830002;
        EnterIslandAfter(static player => player.Data.Level = 10);
        Hand.GoTo(Map.Cloudrow);
        Hand.Give((int)CurrencyType.HealPower, 7);
        Hand.Give(cloud, 1);
        // Nothing may fly about while the player is still on Cloudrow. Both gifts are looked for
        // only after the way back.
        Assert.Empty(GameEntry.Entity.All.OfType<FlyItemEntity>());
        Hand.GoTo(Map.Island);
        Hand.WaitFor("the dew", static () => GameEntry.Entity.All.OfType<HealingBubbleEntity>().Any());
        Hand.WaitFor("the cloud", static () => GameEntry.Entity.All.OfType<FlyItemEntity>().Any());
        // Taken before the bubble is opened, as the sum that the seven points of dew are
        // subtracted from.
        int thirst = Thirst();
        // Single also demands that the dew came in one bubble and not in several.
        GameEntry.Entity.All.OfType<HealingBubbleEntity>().Single().OpenBubble(null, isNeedTipJudge: true);
        Hand.WaitFor("the end of its bubble", static () => BubbleMgr.Instance.BubbleCount == 0);
        WaitForAnswers();
        // Entering again loads the board anew, so what is compared next doesn't come from the
        // state the client had when the bubble burst.
        EnterIsland();
        Assert.Equal((thirst - 7, 0), (Thirst(), BubbleMgr.Instance.BubbleCount));

        // Adds up what the dead land still has to be healed by. If it was 100 before, the seven
        // points must leave 93.
        static int Thirst() => TileMgr.Instance.DeadLand.Sum(static tile => tile.Info.CurrHealingPoint);
    }

    [Fact]
    public void Moondew_that_nothing_is_thirsty_for_waits_for_a_clock()
    {
        const int clock = 241001;
        const int dew = 10;
        EnterIslandWith();
        // The dew is given before the clock, so at first there is nothing on the empty island that
        // could take it.
        Hand.Give((int)CurrencyType.ChargingPower, dew);
        Hand.Give(clock, 1);
        WaitForAnswers();
        EnterIsland();
        // Assert.Single holds only because the clock is the one item on the board. It must have
        // taken in all ten points.
        Assert.Equal(dew, Assert.Single(ItemMgr.Instance.ItemDic.Values).Info.ChargedValue);
    }

    [Fact]
    public void What_is_used_up_is_used_once()
    {
        const int card = 230601;
        const int pile = 200191;
        const int log = 200201;
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 5;
            // ToList copies the matches first, because Remove changes the collection that the
            // query runs over.
            player.Island.Items.Where(static item => item.Location == 1).ToList().ForEach(player.Island.Remove);
            player.Island.Create(card, new CommonMap.COORD { X = -14, Y = 13 });
            player.Island.Create(pile, new CommonMap.COORD { X = -12, Y = 13 }).OverflowCurrencyQuantity = 7;
            player.Island.Create(log, new CommonMap.COORD { X = -14, Y = 11 });
            player.Island.Create(log, new CommonMap.COORD { X = -12, Y = 11 });
        });
        int gold = UserDataManager.Instance.GetGold();
        // Both logs are kept as items, so the second round can name them again even if their tiles
        // were empty by then.
        var sold = ItemAt(-14, 11)!;
        var packed = ItemAt(-12, 11)!;
        // Nothing in the loop waits, so the second round asks for all four things again before the
        // first has been answered.
        for (int i = 0; i < 2; i++)
        {
            Use();
            ((MergeItemEntity)ItemAt(-12, 13)!.Entity!).UseItem();
            ItemMgr.SellItem(sold);
            ItemMgr.Instance.PutInTravellingBag(packed.Info.ItemId, showTips: true);
        }

        // A refusal would have the board read anew.
        Hand.WaitFor(
            "an empty island",
            static () => MapMgr.Instance.IsOutOfDate || (ItemAt(-14, 13), ItemAt(-12, 13), ItemAt(-14, 11), ItemAt(-12, 11)) == default
        );
        // Leaves time for a refusal or a tip that comes after the tiles are already empty.
        Hand.Wait(0.5f);
        Assert.False(MapMgr.Instance.IsOutOfDate);
        Assert.Null(Hand.Find("Toast"));
        // The seven from the pile and the price of one log are each added once. Counting either
        // twice would give more gold than this.
        Assert.Equal(gold + 7 + sold.Info.ItemDef.SellValue, UserDataManager.Instance.GetGold());
    }

    [Fact]
    public void What_is_tapped_again_before_the_answer_is_asked_for_once()
    {
        const int clock = 241001;
        const int watch = 241002;
        const int bolt = 270102;
        const int picker = 221001;
        const int oyster = 210101;
        EnterIslandAfter(static player =>
        {
            player[CurrencyType.Power] = 45;
            player.Island.Items.Where(static item => item.Location == 1).ToList().ForEach(player.Island.Remove);
            player.Island.Create(clock, new CommonMap.COORD { X = -14, Y = 13 }).Charge = 10;
            int x = -16;
            // Seven things go into row 11 from x = -16 on: the watch, the picker at -15, the
            // oyster at -14, then four bolts up to -10.
            foreach (int thing in (int[])[watch, picker, oyster, .. Enumerable.Repeat(bolt, 4)])
            {
                player.Island.Create(thing, new CommonMap.COORD { X = x++, Y = 11 });
            }

            for (x = -16; x < -12; x++)
            {
                player.Island.Create(bolt, new CommonMap.COORD { X = x, Y = 12 });
            }
        });
        int refused = 0;
        // Counts every refusal from here on. A request sent twice would show up here even if the
        // board looked right in the end.
        GameEntry.WebSocket.Refused += () => refused++;
        var machine = (AutoMachineItemCtrl)ItemAt(-15, 11)!;
        string inside = ItemAt(-14, 11)!.ItemId;
        for (int i = 0; i < 2; i++)
        {
            ItemMgr.Instance.NotifyServerGET_CHARGE_REWARD(ItemAt(-14, 13)!.ItemId);
            ItemMgr.Instance.ChargeItem((MergeItemEntity)ItemAt(-16, 11)!.Entity!);
            machine.NotifyServerSetMainEntity(inside);
            FogMgr.UnlockFogArea(FogMgr.Instance.GetFogArea(1)!);
        }

        Hand.WaitFor("the oyster's way in", () => machine.MainItem != null);
        // Eight bolts were laid out, four in each row, and three are left, so five are gone on
        // balance although everything was asked for twice.
        Assert.Equal(3, ItemMgr.Instance.GetItemCount(bolt));
        machine.NotifyServerRemoveMainEntity(true);
        machine.NotifyServerRemoveMainEntity(true);
        Hand.WaitFor("its way out", () => machine.MainItem == null);
        // The answers have to be in before the refusals are counted, or a late one would be
        // missed.
        WaitForAnswers();
        Assert.Equal(0, refused);
    }

    [Fact]
    public void An_older_answer_brings_back_neither_a_padlock_nor_what_was_taken()
    {
        const int swing = 250201;
        EnterIslandAfter(static player =>
        {
            player.Island.Items.Where(static item => item.Location == 1).ToList().ForEach(player.Island.Remove);
            player.Island.Create(swing, new CommonMap.COORD { X = -14, Y = 13 }).InteractItemCount = 3;
        });
        var item = ItemAt(-14, 13)!;
        var thing = ItemAt(-14, 13)!.Entity!.AsMergeItem!;
        thing.SetLock(true);
        // The padlock is settled with the server first, so that the answers still to come belong
        // to the taps and to its removal.
        WaitForAnswers();
        thing.OnClick();
        thing.OnClick();
        thing.SetLock(false);
        // Plays an answer from before the taps: it still tells of three products and a padlock.
        // The client must keep its own newer state, 3 - 2 = 1 and unlocked.
        ItemMgr.Instance.UpdateItem(
            new CommonMap.ITEM
            {
                ItemId = item.ItemId,
                ConfigId = swing,
                MapId = Map.Island,
                Location = 1,
                InteractItemCount = 3,
                Lock = true,
            }
        );
        Assert.Equal((1, false), (item.Info.RemainingInteractStorageCount, item.IsLock));
        WaitForAnswers();
        // The same must hold once the real answers have come.
        Assert.Equal((1, false), (item.Info.RemainingInteractStorageCount, item.IsLock));
        AssertServerAgrees();
    }

    /// <summary>
    /// Fails if nothing lies at (-14, 13) or if it has no entity, so it also checks that the thing
    /// is still there.
    /// </summary>
    private static void Use() => ((MergeItemEntity)ItemAt(-14, 13)!.Entity!).UseItem();
}
