using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class FlyItemTest : PlayTest
{
    [Fact]
    public void A_kite_drops_one_thing_and_is_gone()
    {
        const int kite = 830003, star = 400001;
        EnterAfter(static player =>
        {
            foreach (var each in player.Data.Items.ToArray())
            {
                player.Island.Remove(each);
            }
            player.Give(kite, 1, new CommonMap.RESOURCE());
        });
        string id = "";
        Hand.WaitFor("the kite", () => GameEntry.Entity.All.OfType<FlyItemEntity>().FirstOrDefault() is { } found && (id = found.FlyItemId) != "");
        FlyItemMgr.Instance.GetFlyItem(id)!.OnClick();
        Hand.WaitFor("what it drops", static () => ItemMgr.Instance.ItemDic.Values.Any(static item => item.Info.DefId == star));
        Hand.WaitFor("the sky without it", () => FlyItemMgr.Instance.GetFlyItem(id) == null);
        AssertServerAgrees();
        Assert.Empty(GameEntry.Entity.All.OfType<FlyItemEntity>());
    }
}
