/*
 * Plays the game through taps and drags on the map and checks how grey tiles lose their need for
 * healing. The tests set up player data, enter the island with it, act through Hand and TapMap,
 * and wait until the client shows the result. Figures such as Thirst and the count of living tiles
 * come from TileMgr, so a test copies them before it acts and compares afterwards.
 * AssertServerAgrees then holds the client's state against the server's. Where time matters,
 * WallClock is skipped and the test waits for the client to catch up.
 */
using System.Numerics;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>Dew, and the grey land that it is for.</summary>
public sealed class LandTest : PlayTest
{
    private const int c_Dew = 200402;
    private const int c_DewHealing = 3;

    /// <summary>
    /// Adds up what the dead tiles still lack. The sum is made anew on every read, so a value from
    /// before an action has to be kept in a local.
    /// </summary>
    private static int Thirst => TileMgr.Instance.DeadLand.Sum(static tile => tile.Info.CurrHealingPoint);

    [Fact]
    public void Dew_heals_the_land_by_what_it_is_worth_and_asks_when_nothing_is_thirsty()
    {
        // The first drop is used up in the first half. The other two must outlast it, since the
        // second half taps them at the same places.
        EnterIslandWith((c_Dew, -14, 13), (c_Dew, -12, 13), (c_Dew, -12, 11));
        // The expected value is worked out from this: if the land lacks 100, one drop worth 3 has
        // to leave 97.
        int thirst = Thirst;
        TapMap(ScreenPointOf(-14, 13));
        Hand.WaitFor("the drop", static () => ItemAt(-14, 13) == null);
        WaitForAnswers();
        AssertServerAgrees();
        Assert.Equal(thirst - c_DewHealing, Thirst);
        // Grey land says how much it has had.
        var land = TileMgr.Instance.DeadLand.MinBy(tile => Vector2.Distance(ScreenPointOf(tile.X, tile.Y), ScreenPointOf(-13, 12)))!;
        TapMap(ScreenPointOf(land.X, land.Y));
        Hand.WaitFor(
            "what it has had",
            () =>
                GameEntry.Entity.All.OfType<UIProgressMeterDeadEntity>().SingleOrDefault()?.Node.GetInChildren<Text>(true)?.Value
                == $"0/{land.Info.MaxHealingPoint}"
        );
        Hand.WaitForNode(Texts.Get("Tips/Grey"));
        Hand.Drag(ScreenPointOf(-12, 11), ScreenPointOf(land.X, land.Y));
        Hand.WaitForNode(Texts.Get("Tips/GreyLand"));

        // With every tile at status 1 and nothing left to heal, a tap on dew has no target, and
        // that is what brings up the question.
        EnterIslandAfter(static player =>
        {
            foreach (var tile in player.Data.Tiles)
            {
                tile.Status = 1;
                tile.HealingPoint = 0;
            }
        });
        TapMap(ScreenPointOf(-12, 13));
        Hand.WaitForNode(Texts.Get("UI/NoNeedHeal/Desc"));
        // Gives a drop that was wrongly used time to vanish; without the wait the next check could
        // pass too early.
        Hand.Wait(1);
        Assert.NotNull(ItemAt(-12, 13));
        // Who wants to hear of it no more today isn't asked again.
        Hand.Tap(Texts.Get("UI/NoPrompts/Tips"));
        Hand.Tap("OK");
        Hand.WaitFor("the other drop", static () => ItemAt(-12, 13) == null);
        Hand.Wait(1);
        TapMap(ScreenPointOf(-12, 11));
        Hand.WaitFor("the last drop", static () => ItemAt(-12, 11) == null);
        AssertServerAgrees();
        Assert.Empty(Errors);
    }

    /// <summary>
    /// HealingPoint holds what is lacking, while the meter shows what was given. The tile needs 7
    /// and starts with 5 lacking, so it reads 2/7. One drop of 3 makes it 5/7, and the second fills
    /// the last 2 and reads 7/7.
    /// </summary>
    [Fact]
    public void What_stands_on_grey_land_tells_how_much_it_has_had_and_lives_with_it()
    {
        const int area = 5;
        const int x = -8;
        const int y = 7;
        const int shell = 210101;
        EnterIslandAfter(static player =>
        {
            player.Island.OpenArea(area, []);
            // ToList copies the matches first, because Remove changes the list that is being read.
            // Afterwards one item is left, and so Items[0] below is the thing on the grey tile.
            player.Island.Items.Where(static item => item.Coord is not { X: x, Y: y }).ToList().ForEach(player.Island.Remove);
            player.Island.Items[0].ConfigId = shell;
            player.Island.Items[0].HarvestResidueCount = 1;
            foreach (var tile in player.Data.Tiles)
            {
                (tile.Status, tile.HealingPoint) = tile is { X: x, Y: y } ? (2u, 5u) : (1u, 0u);
            }

            player.Island.Create(c_Dew, new CommonMap.COORD { X = -9, Y = 11 });
            player.Island.Create(c_Dew, new CommonMap.COORD { X = -11, Y = 11 });
        });
        var thing = ItemAt(x, y)!;
        int living = TileMgr.Instance.LivingTiles.Count;
        GameEntry.CameraManager.SetCamera(GameUtility.GetTileV2PosByCoord(x, y));
        TapMap(ScreenPointOf(x, y));
        Hand.WaitFor("what it has had", () => Meter() == "2/7");
        Assert.Null(Hand.Find("m_InfoBarPanelTrans"));
        TapMap(ScreenPointOf(-9, 11));
        Hand.WaitFor("more", () => Meter() == "5/7");
        Assert.True(thing.Info.Dead);
        TapMap(ScreenPointOf(-11, 11));
        Hand.WaitFor("all", () => Meter() == "7/7");
        Hand.WaitFor("its life", () => !thing.Info.Dead && Meter() == null);
        // Elves look for work there.
        Assert.True(ItemMgr.Instance.HarvestableItemDic.ContainsKey(thing.ItemId));
        Assert.Equal((living + 1, 1), (TileMgr.Instance.LivingTiles.Count, ItemMgr.Instance.GetItemCount(thing.ItemDef.ID)));
        AssertServerAgrees();
        Assert.Empty(Errors);

        // Gives null when no meter is shown, which the wait for its life relies on. Two meters at
        // once would make SingleOrDefault throw.
        static string? Meter() =>
            GameEntry.Entity.All.OfType<UIProgressMeterDeadEntity>().SingleOrDefault()?.Node.GetInChildren<Text>(true)?.Value;
    }

    [Fact]
    public void Much_dew_goes_on_from_tile_to_tile_until_nothing_is_left()
    {
        EnterIslandWith();
        int thirst = Thirst;
        int healed = TileMgr.Instance.LivingTiles.Count;
        int told = 0;
        Scope.Program.Subscribe<GameTaskEventArgs>(e => told += e.ConditionType == Condition.HaveHealedLand ? 1 : 0);
        // A little more than half, so that some tiles come to life and some stay thirsty. With a
        // thirst of 101 it is 51, and 50 must remain.
        int much = thirst / 2 + 1;
        Hand.Give((int)CurrencyType.HealPower, much);
        // Dew arrives bit by bit, so this waits until the shown number on each dead tile has
        // caught up with the real one. The second condition keeps the wait from ending before
        // anything was healed.
        Hand.WaitFor(
            "the last drop",
            () =>
                TileMgr.Instance.DeadLand.All(static tile =>
                    tile.Entity!.DeathComponent is { } death && death.DisplayedCurrHP == death.CurrHP
                )
                && TileMgr.Instance.LivingTiles.Count > healed
        );
        Hand.Wait(1);
        // One event is expected for each tile that came to life, and none for a tile that was
        // healed in part.
        Assert.Equal(TileMgr.Instance.LivingTiles.Count - healed, told);
        AssertServerAgrees();
        Assert.Equal(thirst - much, Thirst);
    }

    [Fact]
    public void What_sleeps_on_grey_land_gives_nothing()
    {
        const int daisy = 210901;
        EnterIslandAfter(static player => player.Island.ItemAt(-17, 12)!.ConfigId = daisy);
        Assert.True(ItemAt(-17, 12)!.Info.Dead);
        int refusals = 0;
        // The counter is hooked up before the clock is skipped, so that a request refused during
        // those five minutes is counted too.
        GameEntry.WebSocket.Refused += () => refusals++;
        WallClock.Skip(TimeSpan.FromMinutes(5));
        Hand.Wait(2);
        WaitForAnswers();
        Assert.Equal(0, refusals);
    }

    [Fact]
    public void A_snowflake_is_dew_a_day_later()
    {
        const int snowflake = 211201;
        EnterIslandWith((snowflake, -13, 12));
        // Tests both sides of the limit: after 23 hours it is still a snowflake, and the hour
        // after that completes the 24.
        WallClock.Skip(TimeSpan.FromHours(23));
        Hand.Wait(2);
        Assert.Equal(snowflake, ItemAt(-13, 12)?.Info.DefId);
        WallClock.Skip(TimeSpan.FromHours(1));
        Hand.WaitFor("the dew", static () => ItemAt(-13, 12)?.Info.DefId == c_Dew);
        AssertServerAgrees();
        Assert.Empty(Errors);
    }
}
