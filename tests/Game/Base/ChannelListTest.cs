/*
 * Follows the ways by which an item's card tells the player where to get the item, and checks that
 * each one ends somewhere. One test calls JumpUIForm directly for the rows of DTChannelList that
 * it picks; the others tap a row on the card through TapWay. An answer can be a form, the other
 * map, a toast or something said on the map.
 */
using Vantry.Config;
using Vantry.Game;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

public sealed class ChannelListTest : PlayTest
{
    /// <summary>
    /// Both are keys of DTChannelList, as TapWay uses them to look up the name to tap.
    /// </summary>
    private const int c_Lanterns = 72505;
    private const int c_Winners = 73812;

    /// <summary>A row that says "go" goes: to a form, to the map, or to a word about what is missing.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(40)]
    public void Every_way_to_get_something_answers_a_tap(int level)
    {
        EnterIslandAfter(player => player.Data.Level = level);
        // Failing rows are gathered and compared after the loop, so one run names them all instead
        // of stopping at the first.
        List<string> silent = [];
        List<string> left = [];
        foreach (
            var channel in GameEntry.ConfigTable.Tables.DTChannelList.DataList.Where(static row =>
                row.JumpInterface.Count > 0 && row.SceneId is null or 0 or 1
            )
        )
        {
            GameEntry.UI.OpenItemAccessForm((int)CurrencyType.Gold);
            Hand.WaitForNode("ItemAccessForm/Window");
            // The serial number belongs to this one opened form. If a jump closes it and opens
            // another ItemAccessForm, that still counts as an answer.
            int asked = GameEntry.UI.GetUIForm(UIFormId.ItemAccessForm)!.SerialId;
            // A toast left from the row before would pass for an answer to this one.
            Hand.WaitFor("no words", static () => Hand.Find("Toast") == null);
            bool goes = ChannelListManager.Instance.JumpUIForm(channel.ID, 0, 0);
            Hand.Wait(0.3f);
            // A row is silent if no toast came and the card still stands. What JumpUIForm returned
            // doesn't decide; it is only noted for the message.
            if (Hand.Find("Toast") == null && GameEntry.UI.HasUIForm(asked))
            {
                silent.Add($"{channel.ID} {goes}");
            }

            // Whatever the player opens next would take it.
            if (ChannelListManager.Instance is { CurrentListJump.Count: > 0 } or { CurrentGuideIDJump: not GuideID.None })
            {
                left.Add($"{channel.ID}");
            }

            GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
            Hand.Wait(0.3f);
        }

        Assert.Empty(silent);
        Assert.Empty(left);
        Assert.Empty(Errors);
    }

    /// <summary>
    /// One case starts on each map, and the map must be another at the end, so both directions are
    /// crossed.
    /// </summary>
    [Theory]
    [InlineData(Map.Island, CurrencyType.CampRandomChest, Way.Restaurant, nameof(RestaurantForm))]
    [InlineData(Map.Cloudrow, CurrencyType.Bless, c_Lanterns, nameof(LanternForm))]
    public void A_way_on_a_card_leads_over_to_the_other_map_and_on(int from, CurrencyType thing, int way, string end)
    {
        EnterIslandAfter(static player => LateGame.PrepareStreet(player, 3));
        Hand.GoTo(from);
        Hand.CloseForms();
        TapWay((int)thing, way);
        Hand.WaitForNode(end);
        Assert.NotEqual(from, MapMgr.Instance.MapId);
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_coin_leads_to_the_store_that_takes_it()
    {
        EnterIslandAfter(static player => player.Data.Level = 40);
        // Both coins take the same way, so only the coin can decide what the store shows in its
        // purse. The form is closed after each round, so the second has to open it anew.
        foreach (var coin in new[] { CurrencyType.PowerRankActivityCoin, CurrencyType.Bless })
        {
            TapWay((int)coin, c_Winners);
            Hand.WaitForNode(nameof(ExchangeShopForm));
            Hand.Wait(1);
            var purse = ((UGuiForm)GameEntry.UI.GetUIForm(UIFormId.ExchangeShopForm)!).m_CommonCurrencyOrPropsColumns;
            Assert.Contains(purse, column => column.CurrencyType == coin);
            GameEntry.UI.CloseUIForm(UIFormId.ExchangeShopForm);
        }
    }

    /// <param name="areas">How many areas of fog are cleared. The red key sleeps in the second.</param>
    [Theory]
    [InlineData(1, "TaskTip/Fog")]
    [InlineData(2, "Tips/Grey")]
    public void A_missing_key_is_shown_where_it_sleeps_and_before_that_the_fog_is(int areas, string said)
    {
        EnterIslandAfter(player =>
        {
            LateGame.PrepareStreet(player, 1);
            // With 1 only the first area is cleared, so the words about the fog are due. With 2
            // the key's own area is open too, and the other text is expected.
            for (int area = 1; area <= areas; area++)
            {
                Vantry.Server.Land.OpenArea(player, area);
            }
        });
        Hand.GoTo(Map.Cloudrow);
        Hand.CloseForms();
        TapWay(ThingId.RedKey, Way.Island);
        Hand.WaitFor("what is said", () => VisibleSpeech().Contains(Texts.Get(said)));
        Assert.Empty(Errors);
    }

    /// <summary>
    /// The row is found by its shown name, so the way has to be among those the card lists for this
    /// thing.
    /// </summary>
    private void TapWay(int thing, int way)
    {
        GameEntry.UI.OpenItemAccessForm(thing);
        Hand.WaitForNode("ItemAccessForm/Window");
        Hand.Wait(1);
        Hand.Tap(GameEntry.ConfigTable.Tables.DTChannelList[way].Name);
    }
}
