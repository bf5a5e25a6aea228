/*
 * Checks machines that turn what is put into them into products as time goes by, and the overview
 * form that empties them and sets what the elves aim for. A test feeds a machine by dragging, or
 * writes its master item, its interval and its start time straight into the player's data. Then it
 * skips WallClock or enters the island again and compares SpawnEntityCount with the time that went
 * by. Machine, Ready and Focus read the present state at each call, so they stay usable after the
 * island was entered anew.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class MachinesTest : PlayTest
{
    /// <summary>
    /// Single throws unless exactly one machine stands on the island, so a test that uses this must
    /// set up one and no more.
    /// </summary>
    private static AutoMachineItemCtrl Machine => ItemMgr.Instance.ItemDic.Values.OfType<AutoMachineItemCtrl>().Single();

    /// <summary>
    /// What the floating meter says, or null when none is available. "0" therefore means that a
    /// meter is there and nothing is ready, which isn't the same as null.
    /// </summary>
    private static string? Ready =>
        GameEntry
            .Entity.All.OfType<UIProgressMeterAutoMachineEntity>()
            .SingleOrDefault(static each => each.Available)
            ?.Node.GetInChildren<Text>(true)
            ?.Value;

    protected override bool IsLoginRepeated => true;

    [Fact]
    public void A_machine_is_fed_works_while_the_player_is_away_and_pays()
    {
        EnterIslandWith((ThingId.Picker, -14, 13), (ThingId.Shell, -12, 12));
        Hand.Drag(ScreenPointOf(-12, 12), ScreenPointOf(-14, 13), 0.3f);
        Hand.WaitFor("the oyster in the machine", static () => Machine.MainItem?.ID == ThingId.Shell && ItemAt(-12, 12) == null);
        // A pearl takes 240 seconds. 730 seconds make three whole intervals with 10 to spare, so a
        // small delay can't change the count.
        WallClock.Skip(TimeSpan.FromSeconds(3 * 240 + 10));
        // Entering again makes the client work out the count from the time that has passed, as
        // after a real absence.
        EnterIsland();
        Assert.Equal(3, Machine.SpawnEntityCount);
        GameEntry.UI.OpenUIForm(UIFormId.CollectionGatherForm, Machine);
        Hand.Wait(1);
        // It stays in there as long as something waits.
        Hand.Tap("BtnMain");
        Hand.WaitForNode("Toast");
        Hand.Tap("Product/Btn");
        Hand.WaitFor("the first pearl", static () => ItemMgr.Instance.GetItems(ThingId.Coin)?.Count == 1 && Machine.SpawnEntityCount == 2);
        Hand.Tap("BtnReceivedAll");
        Hand.WaitFor("all pearls", static () => ItemMgr.Instance.GetItems(ThingId.Coin)?.Count == 3 && Machine.SpawnEntityCount == 0);
        // The same button that was refused with a toast above now gives the oyster back, because
        // nothing is waiting any more.
        Hand.Tap("BtnMain");
        Hand.WaitFor(
            "the oyster on the land",
            static () => ItemMgr.Instance.GetItems(ThingId.Shell)?.Count == 1 && Machine.MainItem == null
        );
        // With the machine empty, the button leads to a choice of what to put in. That starts the
        // work from zero, which the wait for "0" further down builds on.
        Hand.Tap("BtnMain");
        Hand.Wait(1);
        Hand.Tap("BtnItem");
        Hand.Tap("BtnOk");
        Hand.WaitFor("the oyster in the machine", static () => Machine.MainItem?.ID == ThingId.Shell);
        GameEntry.UI.CloseUIForm(UIFormId.CollectionGatherForm);
        // Whoever may not choose for the elves learns how to get there.
        Hand.Open(UIFormId.ProductionOverViewForm);
        Hand.Wait(1);
        Assert.Equal((Texts.Get("Common/NotHave"), null, true), Focus());
        Hand.Tap("BtnTarget");
        Hand.WaitForNode("ItemAccessForm");
        Hand.CloseForms();
        // What it has ready floats over it, and a tap there takes one.
        Hand.WaitFor("nothing yet", static () => Ready == "0");
        WallClock.Skip(TimeSpan.FromSeconds(240));
        Hand.WaitFor("the next one", static () => Ready == "1");
        TapFloatingButton("Part/Btn");
        // Three pearls lay on the land already, so one more makes four, and the meter falls back
        // to zero.
        Hand.WaitFor("another pearl", static () => ItemMgr.Instance.GetItems(ThingId.Coin)?.Count == 4 && Ready == "0");
        // It is full when it says, and no sooner.
        Assert.Equal("40m", Machine.GetSpawnFullTime());
        // 35 minutes are 2100 seconds, which hold eight whole intervals of 240. The five minutes
        // that follow bring it to 2400 seconds, or ten, and that fills the machine.
        WallClock.Skip(TimeSpan.FromMinutes(35));
        Hand.Wait(1);
        Assert.True(Machine.SpawnEntityCount < Machine.Info.AutoMachineCapacity);
        WallClock.Skip(TimeSpan.FromMinutes(5));
        Hand.WaitFor("a full machine", static () => Machine.SpawnEntityCount == Machine.Info.AutoMachineCapacity);
        AssertServerAgrees();
        Assert.Empty(Errors);
    }

    /// <summary>The land has far less room. Whoever takes out more than that gets it in a bubble.</summary>
    [Fact]
    public void The_largest_machine_gives_all_that_it_holds()
    {
        const int tractor = 221005;
        EnterIslandAfter(static player =>
        {
            // ToArray makes a copy to walk through, since Remove changes the list of items. The
            // land is cleared so that no other thing takes room or counts as a machine.
            foreach (var item in player.Island.Items.ToArray())
            {
                player.Island.Remove(item);
            }

            var machine = player.Island.Create(tractor, new CommonMap.COORD { X = -14, Y = 13 });
            machine.MasterConfigId = ThingId.Shell;
            machine.BreedCd = 240;
            // A week holds 2520 intervals of 240 seconds, far more than the 810 that fit, so it is
            // the capacity and not the time that limits the count.
            machine.AutoStartTime = World.Now - World.Day * 7;
        });
        int held = Machine.SpawnEntityCount;
        Assert.Equal((810, 810), (held, Machine.Info.AutoMachineCapacity));
        GameEntry.UI.OpenUIForm(UIFormId.CollectionGatherForm, Machine);
        Hand.Wait(1);
        Hand.Tap("BtnReceivedAll");
        // A pearl that leaves the machine turns up on the land, so the two counts have to add up
        // to what was held at first.
        Hand.WaitFor(
            "as many pearls as there are tiles",
            () => Machine.SpawnEntityCount + ItemMgr.Instance.GetItemCount(ThingId.Coin) == held
        );
        Assert.Empty(TileMgr.Instance.EmptyLivingTiles);
        // No empty living tile is left by now, so what this second tap takes out can't go to the
        // land and has to end in a bubble.
        Hand.Tap("BtnReceivedAll");
        Hand.WaitFor("an empty machine", static () => Machine.SpawnEntityCount == 0);
        Hand.CloseForms();
        Hand.WaitFor("the rest in a bubble", static () => GameEntry.Entity.All.OfType<BubbleEntity>().Any());
        AssertServerAgrees();
        Assert.Empty(Errors);
    }

    [Fact]
    public void What_may_be_one_of_several_things_looks_like_the_first()
    {
        const int mallet = 221201;
        const int screwdriver = 280101;
        const int nut = 270101;
        EnterIslandWith((mallet, -14, 13), (screwdriver, -12, 12));
        Hand.Drag(ScreenPointOf(-12, 12), ScreenPointOf(-14, 13), 0.3f);
        Hand.WaitFor("the screwdriver in the machine", static () => Machine.MainItem?.ID == screwdriver);
        GameEntry.UI.OpenUIForm(UIFormId.CollectionGatherForm, Machine);
        Hand.Wait(1);
        // The Spawn node's text names the picture it shows. Here it has to be the nut's, though
        // the machine may yield other things as well.
        Assert.Contains(
            $"<{UIExtension.GetUIEntityAssetName(nut)}",
            FormText.Of((UINode)Hand.WaitForNode("Spawn"), isWhole: false),
            StringComparison.Ordinal
        );
        Assert.Empty(Errors);
    }

    [Fact]
    public void The_overview_empties_a_machine_and_sends_all_elves_to_one_kind()
    {
        const int focusRight = 170009;
        EnterIslandAfter(static player =>
        {
            // The overview has its entrance from a certain level on; without this the wait for it
            // below would run out.
            player.Data.Level = Levels.Of(GameFunctionType.Overview);
            foreach (var item in player.Island.Items.ToArray())
            {
                player.Island.Remove(item);
            }

            var machine = player.Island.Create(ThingId.Picker, new CommonMap.COORD { X = -14, Y = 13 });
            machine.MasterConfigId = ThingId.Shell;
            machine.BreedCd = 240;
            // 500 seconds are two intervals of 240 and 20 seconds more, which gives the two pearls
            // expected below.
            machine.AutoStartTime = World.Now - 500;
            // This shell lies on the land so that the selection form has something to offer. It is
            // what BtnItem picks.
            player.Island.Create(ThingId.Shell, new CommonMap.COORD { X = -12, Y = 12 });
            Vantry.Server.Rights.Grant(player, [focusRight]);
        });
        Hand.WaitFor("the entrance", static () => EntranceMgr.Instance.IsUnlockEntrance(GameFunctionType.Overview));
        EntranceMgr.Instance.OpenUIForm(GameFunctionType.Overview);
        Hand.WaitForNode("ProductionOverViewForm");
        Hand.Wait(1);
        Hand.Tap("BtnReceivedAll");
        Hand.WaitFor("two pearls", static () => ItemMgr.Instance.GetItems(ThingId.Coin)?.Count == 2);
        // Who hasn't paid merges by hand.
        Hand.Tap("BtnFiveMergeReceivedAll");
        Hand.WaitForNode("Toast");
        // They are sent once something is chosen.
        string have = Texts.Get("Common/Have");
        Hand.Tap("m_Switch");
        Hand.WaitForNode("SelectCollectionForm");
        // The card has a switch now, but it is off and no aim was chosen, so turning it on asks
        // for one first.
        Assert.Equal((have, false, true), Focus());
        Hand.Wait(1);
        Hand.Tap("BtnItem");
        Hand.Tap("BtnOk");
        Hand.WaitFor("the choice", static () => SelectCollectionManager.Instance is { FOCUS_ConfigId: ThingId.Shell, NeedDispatch: true });
        Hand.Wait(1);
        Assert.Equal((have, true, false), Focus());
        Hand.Tap("m_Switch");
        // Switching off sets the status to 0 and keeps the chosen kind. That is why the next tap
        // on the switch needs no form to bring the same choice back.
        Hand.WaitFor("the end of it", static () => SelectCollectionManager.Instance is { FOCUS_ConfigId: ThingId.Shell, FOCUS_Status: 0 });
        Hand.Tap("m_Switch");
        Hand.WaitFor(
            "the same choice",
            static () => SelectCollectionManager.Instance is { FOCUS_ConfigId: ThingId.Shell, NeedDispatch: true }
        );
        // What is chosen stays chosen when nothing else is.
        Hand.Tap("BtnTarget");
        Hand.WaitForNode("SelectCollectionForm");
        Hand.Wait(1);
        // Confirmed without picking a thing first. The wait after the restart shows that the shell
        // is still the aim and still switched on.
        Hand.Tap("BtnOk");
        Hand.Wait(1);
        EnterIsland();
        Hand.WaitFor(
            "the choice after a restart",
            static () => SelectCollectionManager.Instance is { FOCUS_ConfigId: ThingId.Shell, FOCUS_Status: 1 }
        );
        // From Cloudrow too it says that nothing is ready.
        Hand.GoTo(2);
        Hand.Open(UIFormId.ProductionOverViewForm);
        Hand.Wait(1);
        Hand.Tap(Texts.Get("Function/MainMap"));
        Hand.Tap("BtnReceivedAll");
        Hand.WaitForNode(Texts.Get("UITips/1202050"));
        // The two pearls were taken before, so one more interval has to show as a count of 1, even
        // though the player isn't on the island.
        WallClock.Skip(TimeSpan.FromSeconds(240));
        Hand.WaitFor("the next pearl", () => ((Text)Hand.WaitForNode("m_TxtCount")).Value == "1");
        Assert.Empty(Errors);
    }

    // What the overview says of the elves' first aim: whether the player has a choice, whether it is on, and whether none was made.
    private (string, bool?, bool) Focus()
    {
        // The card is found as the parent of its target button. Where it has no switch the second
        // value is null, which is how "no choice" differs from "switched off".
        var card = Hand.WaitForNode("BtnTarget").Parent!;
        return (
            ((Text)card.Find("m_TxtState")!).Value,
            card.GetInChildren<Switch>()?.IsOn,
            ((UINode)card.Find("BtnTarget/m_Add")!).ActiveSelf
        );
    }
}
