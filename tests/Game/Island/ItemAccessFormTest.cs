using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class ItemAccessFormTest : PlayTest
{
    [Fact]
    public void A_purse_tells_where_its_coins_come_from()
    {
        EnterIslandAfter(static player => player.Data.Level = 2);
        Hand.Wait(2);
        Hand.Tap("Gold/BtnCurrency");
        Hand.WaitForNode("ItemAccessForm/Window");
        Hand.Wait(1);
        Hand.Tap("Merge treasure, then tap it");
        Hand.WaitFor("the map", static () => !GameEntry.UI.HasUIForm(UIFormId.ItemAccessForm));
        Hand.Wait(2);
        // The store is closed to beginners, but it isn't the only way.
        Hand.Tap("Diamond/BtnCurrency");
        Hand.Wait(1);
        Hand.Tap("Parcel Cart");
        Hand.WaitForNode("Toast");
        Hand.Tap("Do the tasks of the island");
        Hand.WaitForNode("MainTaskForm");
    }

    [Fact]
    public void What_is_missing_can_be_had_for_diamonds()
    {
        EnterIsland();
        Hand.Wait(2);
        int gold = UserDataManager.Instance.GetCurrencyOrProps(1);
        int diamonds = UserDataManager.Instance.GetCurrencyOrProps(3);
        // What diamonds are rounded up for is theirs too, and the last ones are enough.
        int missing = 20 * diamonds - 5;
        Assert.False(GameResourceMgr.SatisfyResourceNum(1, gold + missing, isShowItemAccess: true, isShowExchange: true));
        Hand.Wait(1);
        Hand.Tap("Get it for diamonds");
        Hand.Wait(1);
        Hand.WaitForNode($"{diamonds}/{diamonds}");
        List<Text> texts = [];
        Hand.WaitForNode("DialogForm").GetAllInChildren(texts);
        Assert.Contains(texts, text => text.Value.Contains($"{20 * diamonds}", StringComparison.Ordinal));
        Hand.Tap("BtnConfirm");
        Hand.WaitFor("the gold", () => UserDataManager.Instance.GetCurrencyOrProps(1) == gold + 20 * diamonds);
        Assert.Equal(0, UserDataManager.Instance.GetCurrencyOrProps(3));
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.ItemAccessForm));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_way_to_fog_shows_the_next_sign_until_no_fog_is_left(bool isClear)
    {
        EnterIslandAfter(player =>
        {
            foreach (
                var area in GameEntry.ConfigTable.Tables.DTFogArea.DataList.Where(area =>
                    isClear && area.UnlockCondition == Condition.Power
                )
            )
            {
                Vantry.Server.Land.OpenArea(player, area.Id);
            }
        });
        Assert.True(ChannelListManager.Instance.JumpUIForm(Way.NextFog, 0, 0));
        if (isClear)
        {
            Hand.WaitForNode(Texts.Get("Channel/NoFog"));
        }
        else
        {
            Hand.WaitFor(
                "a hand",
                static () =>
                    GameEntry.Entity.All.OfType<UIEntityGuideEntity>().Any(static each => each is { Available: true, IsPointing: true })
            );
        }
    }

    [Fact]
    public void A_way_that_the_player_has_left_behind_says_so()
    {
        HasSamples = true;
        const int firstWeek = 40001;
        EnterIslandAfter(static player => player.Data.Level = 39);
        Assert.True(ChannelListManager.Instance.JumpUIForm(firstWeek, 0, 0));
        UserDataManager.Instance.SetLevel(40);
        Assert.False(ChannelListManager.Instance.JumpUIForm(firstWeek, ThingId.PetalpipEgg, 0));
        Hand.WaitForNode("Toast");
        Assert.Equal(0, ChannelListManager.Instance.SoughtItem);
    }
}
