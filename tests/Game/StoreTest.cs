/*
 * Buys Petalpip Eggs with 160 gold and follows their price: the first costs 60, the second 90, and
 * the next is out of reach with the 10 that are left.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>The market by hand: what is bought there stands on the island.</summary>
public sealed class StoreTest : PlayTest
{
    [Fact]
    public void Eggs_are_bought_grow_dearer_and_are_cheap_again_after_midnight_before_open_eyes()
    {
        EnterAfter(static player => (player.Data.Level, player[CurrencyType.Gold]) = (5, 160));
        Hand.Tap("Shop");
        Hand.Wait(1);
        Buy();
        Assert.Equal(100, UserDataManager.Instance.GetGold());
        // Coming in anew shows that the higher price was kept and not just drawn in the open form.
        Enter();
        Hand.Tap("Shop");
        Hand.Wait(1);
        Hand.Get("90");
        Buy();
        // Nobody has as much any more.
        Assert.Equal(10, UserDataManager.Instance.GetGold());
        Hand.Tap("Petalpip Egg");
        Hand.Wait(1);
        Hand.Tap("Buy");
        Hand.Get("ItemAccessForm");
        GameEntry.UI.CloseUIForm(UIFormId.ItemAccessForm);
        Hand.Wait(1);
        WallClock.Skip(TimeSpan.FromDays(1));
        Hand.WaitFor("today's price", static () => Vantry.Workbench.Hand.Find("120") == null);
        Assert.Equal(2, ItemMgr.Instance.ItemDic.Values.Count(static item => item.Info.DefId == 400500));
        Assert.Empty(Errors);
    }

    /// <summary>
    /// Needs the shop open and enough gold, since it waits for the reward; it leaves the shop open
    /// for the next purchase.
    /// </summary>
    private void Buy()
    {
        Hand.Tap("Petalpip Egg");
        Hand.Wait(1);
        Hand.Tap("Buy");
        Hand.Get("RewardInfoForm");
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Hand.Wait(1);
    }
}
