/*
 * Buys in the mall by tapping what is on the screen, once with diamonds and once with simulated
 * money. What was paid and gained is read from the client's player data, while the forms that open
 * show that the player is told of it.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>The mall, by hand: what is seen there is what can be had.</summary>
public sealed class ShopTest : PlayTest
{
    [Fact]
    public void A_pack_is_looked_at_bought_sold_out_and_there_again_tomorrow()
    {
        EnterAfter(static player => (player.Data.Level, player[CurrencyType.Diamond]) = (14, 20));
        Hand.Tap("Store");
        Hand.Get("ShopForm");
        Hand.Wait(1);
        Hand.Tap("Weekend Paints");
        Hand.Wait(1);
        Hand.Tap("BtnBuy");
        Hand.Get("RewardInfoForm");
        // The pack costs 15 of the 20 diamonds. The 5 that are left don't pay for another one, so
        // the second try leads to the ways to get more and takes nothing.
        Assert.Equal(5, UserDataManager.Instance.GetDiamond());
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Hand.Wait(1);
        Hand.Get("Sold out");
        WallClock.Skip(TimeSpan.FromDays(1));
        Hand.WaitFor("the next day's goods", static () => Vantry.Workbench.Hand.Find("Sold out") == null);
        // Nobody has as much any more.
        Hand.Tap("Weekend Paints");
        Hand.Wait(1);
        Hand.Tap("BtnBuy");
        Hand.Get("ItemAccessForm");
        Assert.Equal(5, UserDataManager.Instance.GetDiamond());
    }

    [Fact]
    public void Whoever_pays_is_celebrated_in_the_guest_book_page_by_page()
    {
        EnterAfter(static player => player.Data.Level = 20);
        // The way to more diamonds.
        Hand.Tap("Diamond/BtnCurrency");
        Hand.Wait(1);
        Hand.Tap("¥30 simulated");
        Hand.Wait(1);
        Hand.Tap("BtnPay");
        Hand.Get("RewardInfoForm");
        Assert.Equal(2, UserDataManager.Instance.UserPrivilegeVipLevel);
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Hand.Wait(1);
        GameEntry.UI.CloseUIForm(UIFormId.ShopForm);
        // One purchase raises the level by two, and each level has its page. The second shows only
        // after the first is confirmed.
        foreach (string page in new[] { "Regulars", "Old Friends" })
        {
            Hand.Get("UserPrivilegeVipLevelUpgradeForm");
            Hand.Get(page);
            Hand.Wait(1);
            Hand.Tap("BtnConfirm");
            Hand.Wait(1);
        }
        Assert.Empty(Errors);
    }
}
