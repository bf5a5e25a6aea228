/*
 * Jumps from a sought thing to the form that sells it and checks that the right tab is on and the
 * thing can be seen. Each test enters the island, calls JumpUIForm with a way and an ID, waits for
 * the form and refreshes the layout before it measures places. IsInSight looks for a ware by the
 * text on it, and IsWhole decides whether the list around it shows it fully. Tests over many
 * things gather the misses in a list, so that one run names them all.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>Whoever taps "Shop" on the card of a thing sees that thing next.</summary>
public sealed class SoughtItemTest : PlayTest
{
    private const int c_Level = 40;

    [Fact]
    public void The_shop_opens_where_the_sought_thing_is()
    {
        EnterIslandAfter(static player => player.Data.Level = c_Level);
        List<string> missed = [];
        int seen = 0;
        var sought = GameEntry.ConfigTable.Tables.DTItemDef.DataList.Where(static row => row.GetChannel.Contains(Way.Shop));
        foreach (var thing in sought)
        {
            Assert.True(ChannelListManager.Instance.JumpUIForm(Way.Shop, thing.ID, 0));
            var form = Hand.WaitForNode("StoreForm");
            Hand.Wait(0.4f);
            LayoutBox.Refresh(Roots.UI);
            // What is sold for a thing can have another ID than the thing itself, so the name, the
            // shelves and the stall are all looked up by the ware.
            int ware = StoreManager.WareFor(thing.ID);
            string name = GameResourceMgr.GetResourceName(ware);
            // Whether the shelves hold the ware now. If not, the form can't show it, and only its
            // tab is checked.
            bool isOffered = StoreManager
                .Instance.Dic_ShopField.Values.SelectMany(static shelves => shelves)
                .Any(shelf => GameEntry.ConfigTable.Tables.DTStoreGoods.GetOrDefault(shelf.GoodsId)?.ItemID == ware);
            // Stays empty for a ware without a stall, which turns the check of the tab off.
            string stall = StoreManager.StallOf(ware) is { } place ? Texts.Get($"UI/StoreType/Tab/{place}") : "";
            List<Toggle> tabs = [];
            form.GetAllInChildren(tabs);
            // Most decorations can't be bought today, but those of which they are made can.
            bool mustBeOffered = StoreManager.StallOf(ware) == TukStoreType.Mock;
            // A miss is either a ware that should be there but isn't fully in sight, or a stall
            // whose tab isn't on. A ware that isn't offered, on a stall other than Mock, can only
            // fail by its tab.
            if (
                (isOffered || mustBeOffered) && !IsInSight<StoreWare>(form, name)
                || stall != "" && !tabs.Exists(tab => tab.IsOn && tab.Label == stall)
            )
            {
                missed.Add($"{thing.ID} {name}");
            }

            seen += isOffered ? 1 : 0;

            // Closed so that the next round waits for a newly opened form.
            GameEntry.UI.CloseUIForm(UIFormId.StoreForm);
        }

        Assert.Empty(missed);
        // Without this the test would also pass if the shelves held none of the sought things.
        Assert.InRange(seen, 20, int.MaxValue);
    }

    [Fact]
    public void A_machine_is_sought_on_its_own_stall()
    {
        // Its place has to be opened first.
        EnterIslandAfter(static player => player.Data.Level = c_Level);
        ChannelListManager.Instance.JumpUIForm(Way.Shop, ThingId.Picker, 0);
        var form = Hand.WaitForNode("StoreForm");
        Hand.Wait(0.4f);
        List<Toggle> tabs = [];
        form.GetAllInChildren(tabs);
        // Single also fails if two tabs are on, or none.
        Assert.Equal(Texts.Get($"UI/StoreType/Tab/{TukStoreType.Building}"), Assert.Single(tabs, static tab => tab.IsOn).Label);
        LayoutBox.Refresh(Roots.UI);
        // Looks for the text of a new unlock and not for the name of the machine.
        Assert.True(IsInSight<StoreWare>(form, Texts.Get("UI/StoreNewUnlock")));
    }

    /// <param name="travelLevel">From the second on, the stall for stamps has some, too.</param>
    [Theory]
    [InlineData(1)]
    [InlineData(3)]
    public void An_egg_is_sought_where_eggs_are_sold(int travelLevel)
    {
        EnterIslandAfter(player =>
        {
            player.Data.Level = 20;
            player.Get<Vantry.Server.TravelData>().Level = travelLevel;
        });
        const int violetEgg = 400003;
        ChannelListManager.Instance.JumpUIForm(Way.EggShop, violetEgg, 0);
        var form = Hand.WaitForNode("StoreForm");
        Hand.Wait(0.4f);
        List<Toggle> tabs = [];
        form.GetAllInChildren(tabs);
        // The tab for eggs must be on at both travel levels, also when another stall could be
        // chosen.
        Assert.Equal(Texts.Get($"UI/StoreType/Tab/{TukStoreType.Quibbit}"), Assert.Single(tabs, static tab => tab.IsOn).Label);
    }

    [Fact]
    public void Afterwards_the_player_scrolls()
    {
        EnterIslandAfter(static player => player.Data.Level = c_Level);
        const int lateOnItsStall = 241001;
        ChannelListManager.Instance.JumpUIForm(Way.Shop, lateOnItsStall, 0);
        var shelves = Hand.WaitForNode("StoreForm").GetInChildren<Shelves>()!;
        Hand.Wait(0.4f);
        LayoutBox.Refresh(Roots.UI);
        // At least 1, so the form did scroll to the thing. Otherwise the 0 below would prove
        // nothing.
        Assert.InRange(shelves.Offset, 1, shelves.MaxOffset);
        // Goes back to the top as a player would. The event then makes the form update its list,
        // which must not jump to the sought thing again.
        shelves.ScrollToRow(0, 0, 0);
        GameEntry.Event.Fire(this, StoreUpdateLoopScrollEventArgs.Create());
        Hand.Wait(0.2f);
        LayoutBox.Refresh(Roots.UI);
        Assert.Equal(0, shelves.Offset);
    }

    [Theory]
    [InlineData(1150101, 71506)]
    [InlineData(1101301, 71506)]
    public void The_tailor_shows_the_sought_dress(int dress, int way)
    {
        EnterIslandAfter(static player => player.Data.Level = c_Level);
        ChannelListManager.Instance.JumpUIForm(way, dress, 0);
        var form = Hand.WaitForNode("ExChangeStoreForm");
        Hand.Wait(0.4f);
        LayoutBox.Refresh(Roots.UI);
        Assert.True(IsInSight<ExchangeStoreFormItem>(form, GameResourceMgr.GetResourceName(dress)));
    }

    [Fact]
    public void The_parcel_cart_shows_what_is_sought()
    {
        EnterIslandAfter(static player => player.Data.Level = c_Level);
        List<string> missed = [];
        var tables = GameEntry.ConfigTable.Tables;
        // Clothes and elf clothes are in separate tables, each with its own column for the ID.
        int[] sought =
        [
            .. tables.DTClothItem.DataList.Where(static row => row.GetChannel.Contains(Way.ParcelCart)).Select(static row => row.ItemID),
            .. tables.DTElfCloth.DataList.Where(static row => row.GetChannel.Contains(Way.ParcelCart)).Select(static row => row.ElfClothID),
        ];
        foreach (int thing in sought)
        {
            ChannelListManager.Instance.JumpUIForm(Way.ParcelCart, thing, 0);
            var form = Hand.WaitForNode("ShopForm");
            Hand.Wait(0.4f);
            LayoutBox.Refresh(Roots.UI);
            List<Shop> cards = [];
            form.GetAllInChildren(cards);
            // The cart sells packs, so the thing is sought among the gains of each card that is
            // fully in sight, by the ID under which it is sold.
            if (!cards.Exists(card => IsWhole(card) && card.Currentpack!.Gains.Exists(gain => gain.configId == ShopManager.SoldFor(thing))))
            {
                missed.Add($"{thing}");
            }

            GameEntry.UI.CloseUIForm(UIFormId.ShopForm);
        }

        Assert.Empty(missed);
    }

    private static bool IsInSight<T>(UINode form, string name)
        where T : UINode
    {
        List<T> wares = [];
        form.GetAllInChildren(wares);
        // Both must hold for the same ware: a match that is scrolled out of the list doesn't
        // count.
        return wares.Exists(ware => FormText.Of(ware).Contains(name, StringComparison.Ordinal) && IsWhole(ware));
    }

    // Whether the list shows all of it.
    private static bool IsWhole(UINode node)
    {
        var list = node.GetInParent<ListView>()!;
        // The upper edge of the node, in the coordinates of the list. The node must lie in a
        // ListView.
        float top = list.ToLocal(node.ToWorld(new System.Numerics.Vector2(0, (1 - node.Pivot.Y) * node.Height))).Y;
        // How far the node's upper edge is below that of the list: 0 if they meet, negative if it
        // sticks out above.
        float above = (1 - list.Pivot.Y) * list.Height - top;
        // Allows 1 unit for rounding. In a list 600 high, a node of 150 fits with 450 above it, as
        // 600 <= 601, but not with 460, as 610 is too much.
        return above >= -1 && above + node.Height <= list.Height + 1;
    }
}
