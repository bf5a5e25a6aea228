using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class HandbookTest : PlayTest
{
    [Fact]
    public void What_was_met_is_paid_once_and_fills_the_book()
    {
        const int shell = 210101;
        EnterAfter(static player =>
        {
            player.Data.Level = 4;
            foreach (var each in player.Data.Items.ToArray())
            {
                player.Island.Remove(each);
            }
            player.Of<Vantry.Server.HandbookData>().Met.Clear();
            foreach (var land in player.Data.Tiles.Where(static tile => tile.Status == 1).Take(3))
            {
                player.Island.Create(shell, new CommonMap.COORD { X = land.X, Y = land.Y });
            }
            player.Data.Elfs.Clear();
            player[CurrencyType.HandbookPoint] = 9;
        });
        var book = IllustratedManager.Instance;
        Assert.Contains(shell, book.CanRecevieRewardIds);
        Assert.Equal(1, GameEntry.RedDot.GetValue("Illustrated"));
        EntranceMgr.Instance.OpenUIForm(GameFunctionType.Illustrated);
        Hand.Get("IllustratedForm");
        Hand.Wait(1);
        Hand.Tap("m_BtnJump");
        Hand.Tap("New!");
        Hand.WaitFor("the points", static () => IllustratedManager.HandbookPoint == 10);
        Assert.DoesNotContain(shell, book.CanRecevieRewardIds);
        Hand.Wait(2);
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Hand.Wait(1);
        // That was the last point that the first level wants.
        Hand.Tap("m_Chest");
        Hand.Get("IllustratedUpgradeForm");
        Assert.Equal(1, book.UserHandbookLevel);
        Assert.Equal(0, GameEntry.RedDot.GetValue("Illustrated.Extra"));
    }
}
