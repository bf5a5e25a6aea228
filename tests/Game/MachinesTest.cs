/*
 * Takes one machine through a full round: it is fed by a drag, works while the clock skips ahead,
 * pays out and gives back what it was fed. Each step starts from what the one before left on the
 * land or in the machine. Products are therefore counted in both places at once.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class MachinesTest : PlayTest
{
    private const int c_Picker = 221001, c_Oyster = 210101, c_Pearl = 200101;

    /// <summary>
    /// Looked up at each use, as entering again loads the island anew. Single fails unless exactly
    /// one machine is there.
    /// </summary>
    private static AutoMachineItemCtrl Machine => ItemMgr.Instance.ItemDic.Values.OfType<AutoMachineItemCtrl>().Single();

    [Fact]
    public void A_machine_is_fed_works_while_the_player_is_away_and_pays()
    {
        EnterWith((c_Picker, -14, 13), (c_Oyster, -12, 12));
        Hand.Drag(At(-12, 12), At(-14, 13), 0.3f);
        Hand.WaitFor("the oyster in the machine", static () => Machine.MainItem?.ID == c_Oyster && On(-12, 12) == null);
        // Three rounds of 240 seconds and ten to spare make 730, well short of a fourth at 960.
        WallClock.Skip(TimeSpan.FromSeconds(3 * 240 + 10));
        Enter();
        Assert.Equal(3, Machine.SpawnEntityCount);
        GameEntry.UI.OpenUIForm(UIFormId.CollectionGatherForm, Machine);
        Hand.Wait(1);
        // It stays in there as long as something waits.
        Hand.Tap("BtnMain");
        Hand.Get("Toast");
        Hand.Tap("Product/Btn");
        Hand.WaitFor("the first pearl", static () => ItemMgr.Instance.GetItems(c_Pearl)?.Count == 1 && Machine.SpawnEntityCount == 2);
        Hand.Tap("BtnReceivedAll");
        Hand.WaitFor("all pearls", static () => ItemMgr.Instance.GetItems(c_Pearl)?.Count == 3 && Machine.SpawnEntityCount == 0);
        Hand.Tap("BtnMain");
        Hand.WaitFor("the oyster on the land", static () => ItemMgr.Instance.GetItems(c_Oyster)?.Count == 1 && Machine.MainItem == null);
        Hand.Tap("BtnMain");
        Hand.Wait(1);
        Hand.Tap("BtnItem");
        Hand.Tap("BtnOk");
        Hand.WaitFor("the oyster in the machine", static () => Machine.MainItem?.ID == c_Oyster);
        GameEntry.UI.CloseUIForm(UIFormId.CollectionGatherForm);
        AssertServerAgrees();
        Assert.Empty(Errors);
    }
}
