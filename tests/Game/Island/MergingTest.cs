/*
 * Checks what comes of dropping a thing beside or upon its like: the number of products, the
 * player's merge settings, padlocks, and extras such as elves, copies, pieces of the moon and the
 * contents of clocks and swings. A test lays out things on tiles, if need be enters again to
 * change their data, and then calls Merge, which drags and waits for the server's answers. The
 * outcome is read through Count and ItemAt. Many layouts depend on which tiles touch, so moving
 * one thing may change what joins in.
 */
using System.Numerics;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>Merging as the player likes it, and what else may come of it.</summary>
public sealed class MergingTest : PlayTest
{
    private const int c_Logs = 200202;
    private const int c_Pile = 200203;
    private const int c_Leaf = 250101;
    private const int c_DeadLeaf = 250102;

    [Fact]
    public void Things_merge_as_the_player_has_set_it()
    {
        EnterIslandWith(
            (ThingId.Log, -14, 13),
            (ThingId.Log, -13, 13),
            (ThingId.Log, -15, 11),
            (c_Logs, -12, 14),
            (c_Logs, -12, 15),
            (c_Leaf, -14, 11),
            (c_Leaf, -13, 11),
            (c_Leaf, -12, 11),
            (c_Leaf, -15, 12),
            (c_Leaf, -14, 12),
            (c_Leaf, -13, 12),
            (c_Leaf, -15, 15)
        );
        // The steps from here on build on one another: what one merge leaves is the stock for the
        // next, so their order can't be changed.
        var setting = SettingManager.Instance;
        // The product doesn't go on with its like.
        Set(setting.SetContinuousMerge, isOn: false);
        // The three logs become one thing at (-12, 13), right beside the two of its kind at (-12,
        // 14) and (-12, 15). Were merging to go on by itself, these three would become a pile and
        // the count would be 0.
        Merge((-15, 11), (-12, 13));
        Assert.Equal((3, c_Logs), (Count(c_Logs), ItemAt(-12, 13)?.Info.DefId));
        // What comes down beside its like only stands there.
        Set(setting.SetCoverMerge, isOn: true);
        // The new place touches others of its kind, but the thing wasn't dropped upon one of them,
        // so the count stays at three.
        Merge((-12, 15), (-13, 14));
        Assert.Equal((3, c_Logs), (Count(c_Logs), ItemAt(-13, 14)?.Info.DefId));
        // Three aren't five.
        Set(setting.SetMerge5, isOn: true);
        // This time it is dropped upon its like, but with merging by five switched on three are
        // too few.
        Merge((-13, 14), (-12, 14));
        Assert.Equal(3, Count(c_Logs));
        // Of seven two are left over.
        Merge((-15, 15), (-13, 12));
        Assert.Equal((2, 2), (Count(c_Leaf), Count(c_DeadLeaf)));
        Set(setting.SetMerge5, isOn: false);
        // One of the three gets a padlock. It still counts as a thing on the land, but not among
        // what can be spent, hence 3 and 2 below.
        ItemAt(-12, 13)!.Entity!.AsMergeItem!.SetLock(true);
        // What has a padlock pays no price.
        Assert.Equal((3, 2), (Count(c_Logs), GameResourceMgr.GetResourceNum(c_Logs)));
        // Where the last drop came to rest isn't fixed, so a thing is looked up that is neither
        // locked nor the target itself.
        var free = Logs().First(static item => item.Info is { IsLock: false } && (item.X, item.Y) != (-12, 14));
        // The target and this one are just two without the locked one, so nothing merges.
        Merge((free.X, free.Y), (-12, 14));
        Assert.Equal(3, Count(c_Logs));
        ItemAt(-12, 13)!.Entity!.AsMergeItem!.SetLock(false);
        // So much merging brings a level.
        Hand.CloseForms();
        // Both other places are ruled out, which leaves the third of the three. Now that the
        // padlock is off they all join into one pile at the target.
        free = Logs().First(static item => (item.X, item.Y) is not (-12, 14) and not (-12, 13));
        Merge((free.X, free.Y), (-12, 14));
        Assert.Equal((0, c_Pile), (Count(c_Logs), ItemAt(-12, 14)?.Info.DefId));
        AssertServerAgrees();
        Assert.Empty(Errors);

        static IEnumerable<ItemCtrl> Logs() => ItemMgr.Instance.GetItems(c_Logs)!;
    }

    [Fact]
    public void The_best_marbles_stay_when_another_comes_beside_them()
    {
        const int good = 310104;
        const int best = 310105;
        EnterIslandWith((good, -14, 13), (good, -13, 13), (good, -15, 11), (best, -12, 13), (best, -11, 13));
        // Three good ones make one of the best, which lies beside the two that were there. 2 + 1 =
        // 3 must remain, for three of the best don't merge any further.
        Merge((-15, 11), (-13, 13));
        Assert.Equal((0, 3), (Count(good), Count(best)));
        AssertServerAgrees();
        Assert.Empty(Errors);
    }

    [Fact]
    public void Whoever_was_in_a_plain_egg_comes_out_where_it_lay()
    {
        const int egg = 400001;
        EnterIslandWith((egg, -14, 13), (egg, -13, 13), (egg, -15, 11));
        ElfEntity? elf = null;
        Merge((-15, 11), (-12, 13));
        // The condition also stores the elf it finds, so that its place can be checked after the
        // wait.
        Hand.WaitFor(
            "the elf",
            () => (elf = GameEntry.Entity.All.OfType<ElfEntity>().FirstOrDefault(static each => each.Available)) != null
        );
        Assert.InRange(Vector3.Distance(elf!.Node.Position, GameUtility.GetTileV3PosByCoord(-13, 13)), 0, 5);
    }

    [Fact]
    public void A_lucky_merge_leaves_a_copy_for_diamonds()
    {
        const int crab = 210103;
        const int lobster = 210104;
        EnterIslandWith((crab, -14, 13), (crab, -13, 13), (crab, -15, 11));
        // The chance stands in the row of what is merged, and the price in the row of what comes
        // out. Both are read after a first entry and before the second one sets the luck.
        var row = GameEntry.ConfigTable.Tables.DTItemDef[crab];
        int price = GameEntry.ConfigTable.Tables.DTItemDef[lobster].CopyCost;
        EnterIslandAfter(player =>
        {
            // Looks for a seed whose first random number lies below the chance, so that the lucky
            // case is certain. First throws if none of the 10,000 seeds will do.
            player.Data.Luck[crab] = Enumerable.Range(0, 10_000).First(seed => new Random(seed).NextSingle() < row.CopyChance);
            player[CurrencyType.Diamond] = 100;
        });
        Merge((-15, 11), (-12, 13));
        var pot = Assert.Single(ItemMgr.Instance.GetItems(ThingId.CopyJar)!);
        TapMap(ScreenPointOf(pot.X, pot.Y));
        Hand.Wait(1);
        // The first time it is refused.
        foreach (int diamonds in (int[])[0, 100])
        {
            // With 0 diamonds the purchase has to fail and leave the jar in place; with 100 the
            // same steps succeed. The form is opened anew for both.
            ActOnServer(player => player[CurrencyType.Diamond] = diamonds);
            GameEntry.UI.OpenUIForm(UIFormId.GlassPotForm, pot.Entity);
            Hand.Wait(1);
            Hand.Tap("m_BtnBuy");
            WaitForAnswers();
        }

        // One came from the merge and one from the jar.
        Hand.WaitFor("the copy", static () => Count(lobster) == 2);
        Assert.Equal((0, 100 - price), (Count(ThingId.CopyJar), UserDataManager.Instance.GetDiamond()));
        AssertServerAgrees();
        Assert.Empty(Errors);
    }

    [Fact]
    public void Building_sites_merge_for_the_same_house_and_leave_the_others_alone()
    {
        const int site = 220901;
        const int better = 220902;
        const int best = 220903;
        const int tent = 220101;
        const int store = 220201;
        // The kinds are laid out first, and the second entry then says which house each site is
        // for.
        EnterIslandWith((site, -14, 13), (site, -13, 13), (site, -15, 11), (site, -12, 12), (better, -11, 13), (better, -12, 14));
        EnterIslandAfter(static player =>
        {
            foreach (var item in player.Island.Items)
            {
                // The better sites are for the tent's next step. Of the plain ones, the site in
                // row 12 is for the store and the other three are for the tent.
                item.ItemConfigId = item.ConfigId == better ? tent + 1 : (uint)(item.Coord.Y == 12 ? store : tent);
            }
        });
        // The site of the store looks the same, but only the better sites join in, and only what does so lights up.
        Hand.DragAndHold(ScreenPointOf(-15, 11), ScreenPointOf(-12, 13));
        Assert.Equal(3, GameEntry.Entity.All.OfType<HighlightEntity>().Count(static light => light.Available));
        Merge((-15, 11), (-12, 13));
        // Three tent sites make a better one, which joins the two that lie there and makes the
        // best. The store's site is the one plain site left.
        Assert.Equal((1, 0, 1), (Count(site), Count(better), Count(best)));
        AssertServerAgrees();
        Assert.Empty(Errors);
    }

    [Fact]
    public void Fireflies_that_merge_by_night_bring_a_piece_of_the_moon()
    {
        const int choir = 211003;
        const int candle = 211004;
        const int moon = 200502;
        EnterIslandWith((choir, -14, 13), (choir, -13, 13), (choir, -15, 11), (choir, -15, 15), (choir, -16, 13));
        EnterIslandAfter(static player => player.Data.Level = 12);
        Hand.WaitFor("the day", static () => WeatherMgr.Instance.CurrDRWeather is { DayNight: true });
        WallClock.Skip(TimeSpan.FromHours(1));
        Hand.WaitFor("the night", static () => WeatherMgr.Instance.CurrDRWeather is { DayNight: false });
        // The server's night begins a moment later, and the first tells of itself.
        Hand.Wait(3);
        // Forms that opened by themselves would catch the drag, so they are closed before the
        // merge.
        GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
        Merge((-15, 11), (-12, 13));
        Assert.Equal((1, 1), (Count(candle), Count(moon)));
        AssertServerAgrees();
        Assert.Empty(Errors);
    }

    [Fact]
    public void Whoever_merges_three_again_and_again_has_to_hear_of_five()
    {
        int[] kinds = [ThingId.Log, 250101, 270301, 330201, 330101, 210101];
        // Each kind has its own row, from 11 to 16, with a gap at -13. The thing from -12 is
        // dropped into that gap, where it touches the one at -14 and, through it, the one at -15.
        EnterIslandWith(
            kinds.SelectMany(static (kind, i) => ((int, int, int)[])[(kind, -15, 11 + i), (kind, -14, 11 + i), (kind, -12, 11 + i)])
        );
        EnterIslandAfter(static player => player.Data.Level = 9);
        for (int i = 0; i < kinds.Length; i++)
        {
            Assert.False(GameEntry.UI.HasUIForm(UIFormId.MergeTipsForm));
            // Something may have opened over it.
            for (int tries = 0; GuideManager.Instance.mergeTimes == i && tries < 3; tries++)
            {
                Merge((-12, 11 + i), (-13, 11 + i));
            }

            Assert.Equal(i + 1, GuideManager.Instance.mergeTimes);
        }

        Hand.WaitFor("the lesson", static () => GameEntry.UI.HasUIForm(UIFormId.MergeTipsForm));
        Hand.Wait(1);
        Hand.Tap("clickMask");
        // The lesson is still open after the first tap, so this drag mustn't reach the land. The
        // same drag is made again at the end, when it has to work.
        Hand.Drag(ScreenPointOf(-13, 11), ScreenPointOf(-12, 11));
        Hand.Wait(10);
        Assert.True(GameEntry.UI.HasUIForm(UIFormId.MergeTipsForm));
        Assert.Null(ItemAt(-12, 11));
        Hand.Tap("clickMask");
        Hand.WaitFor("its end", static () => !GameEntry.UI.HasUIForm(UIFormId.MergeTipsForm));
        Hand.Drag(ScreenPointOf(-13, 11), ScreenPointOf(-12, 11));
        Hand.WaitFor("the thing at its new place", static () => ItemAt(-12, 11) != null && ItemAt(-13, 11) == null);
    }

    [Fact]
    public void What_is_in_clocks_and_swings_comes_out_when_they_merge_or_are_sold()
    {
        const int clock = 241001;
        const int swing = 250201;
        const int dice = 330201;
        EnterIslandWith(
            (clock, -14, 13),
            (clock, -13, 13),
            (clock, -15, 11),
            (clock, -11, 11),
            (swing, -14, 12),
            (swing, -13, 12),
            (swing, -12, 11),
            (swing, -15, 15)
        );
        EnterIslandAfter(static player =>
        {
            // The three clocks that merge hold 4 each and the lone one at -11 holds nothing. The
            // swings hold two dice each.
            foreach (var item in player.Island.Items)
            {
                (item.Charge, item.InteractItemCount) = item.ConfigId == clock ? (item.Coord.X == -11 ? 0 : 4, 0) : (0, 2);
            }
        });
        // Three times 4 makes 12. The clock that is left takes 10 of them, and the other 2 stay
        // over.
        Merge((-15, 11), (-13, 13));
        // The dew goes to the clock that is left, and what that doesn't need waits.
        Hand.WaitFor("the dew", static () => ItemAt(-11, 11)!.Info.ChargedValue == 10);
        // Three swings let go of 3 × 2 = 6 dice. The swing still counted is the one at (-15, 15),
        // which took no part.
        Merge((-12, 11), (-13, 12));
        Assert.Equal((1, 6), (Count(swing), Count(dice)));
        // Selling lets out its contents as well: 6 + 2 = 8.
        ItemMgr.SellItem(ItemAt(-15, 15)!);
        Hand.WaitFor("what was in it", static () => Count(dice) == 8);
        AssertServerAgrees();
        Assert.Empty(Errors);
    }

    [Fact]
    public void Dew_that_came_out_of_merged_clocks_fills_the_new_one_at_once()
    {
        const int clock = 241003;
        EnterIslandWith((clock, -14, 13), (clock, -13, 13), (clock, -15, 11));
        EnterIslandAfter(static player =>
        {
            foreach (var item in player.Island.Items)
            {
                item.Charge = 60;
            }
        });
        // The three clocks hold 180 together and the new one takes 160, so there is enough to fill
        // it and some to spare.
        Merge((-15, 11), (-13, 13));
        // The count comes first on purpose: Charged throws while there is no new clock, and the &&
        // keeps it from being asked too early.
        Hand.WaitFor("a full one", static () => Count(clock + 1) == 1 && Charged() == 160);
        AssertServerAgrees();
        Assert.Equal(160, Charged());
        Assert.Empty(Errors);

        static int Charged() => ItemMgr.Instance.ItemDic.Values.Single(static item => item.Info.DefId == clock + 1).Info.ChargedValue;
    }

    private static int Count(int configId) => ItemMgr.Instance.GetItemCount(configId);

    /// <summary>
    /// Drags from one tile to the other and waits for the server's answers. It is used as well
    /// where nothing may merge, so the caller has to check what came of it.
    /// </summary>
    private void Merge((int X, int Y) from, (int X, int Y) to)
    {
        Hand.Drag(ScreenPointOf(from.X, from.Y), ScreenPointOf(to.X, to.Y));
        WaitForAnswers();
    }

    /// <summary>
    /// Waits for the answers too, so that the new setting is in force before the next drag.
    /// </summary>
    private void Set(Action<bool> set, bool isOn)
    {
        set(isOn);
        WaitForAnswers();
    }
}
