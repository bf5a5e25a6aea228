/*
 * Checks the ItemAccessForm, which tells how to get a currency. One test opens it from the purses
 * and follows the ways it offers until the form is gone; the other opens it for a missing amount
 * and pays with diamonds.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class WaysToGetTest : PlayTest
{
    [Fact]
    public void A_purse_tells_where_its_coins_come_from()
    {
        Enter();
        Hand.Wait(2);
        Hand.Tap("Gold/BtnCurrency");
        Hand.Get("ItemAccessForm/Window");
        Hand.Wait(1);
        Hand.Tap("Merge treasure, then tap it");
        Hand.WaitFor("the map", static () => !GameEntry.UI.HasUIForm(UIFormId.ItemAccessForm));
        Hand.Wait(2);
        // The store is closed to beginners, but it isn't the only way.
        Hand.Tap("Diamond/BtnCurrency");
        Hand.Wait(1);
        Hand.Tap("Store");
        Hand.Get("Toast");
        Hand.Tap("Do the tasks of Vantry");
        Hand.WaitFor("the map", static () => !GameEntry.UI.HasUIForm(UIFormId.ItemAccessForm));
    }

    [Fact]
    public void What_is_missing_can_be_had_for_diamonds()
    {
        Enter();
        Hand.Wait(2);
        // Both amounts are read before the form opens, as the checks below compare with them: 1 is
        // the gold, 3 the diamonds.
        int gold = UserDataManager.Instance.GetCurrencyOrProps(1), diamonds = UserDataManager.Instance.GetCurrencyOrProps(3);
        GameEntry.UI.OpenItemAccessForm(1, true, 60);
        Hand.Wait(1);
        Hand.Tap("Get it for diamonds");
        Hand.Wait(1);
        Hand.Tap("BtnConfirm");
        // The gold must rise by exactly the 60 that were asked for. Only then are the diamonds
        // counted, and 60 gold have cost 3 of them.
        Hand.WaitFor("the gold", () => UserDataManager.Instance.GetCurrencyOrProps(1) == gold + 60);
        Assert.Equal(diamonds - 3, UserDataManager.Instance.GetCurrencyOrProps(3));
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.ItemAccessForm));
    }
}
