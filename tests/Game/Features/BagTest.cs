/*
 * Tests the bag from both sides: things that go in and come out again, their order and filters,
 * and chests opened from the purse or on the land. Each test arranges the player on the server
 * before login, acts through the forms, and then reads the client's managers to see what arrived.
 * Land and purse are set to known contents first, because later steps count on a single item or an
 * exact balance. OpenBag is the common way in, through the same entrance the game uses.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class BagTest : PlayTest
{
    protected override bool IsLoginRepeated => true;

    [Fact]
    public void What_is_packed_comes_back_as_it_was_and_the_bag_grows()
    {
        EnterIslandAfter(player =>
        {
            player.Data.Level = Levels.Of(GameFunctionType.Backpack);
            player[CurrencyType.BagExpansionItem] = 3;
            player[(CurrencyType)307] = 1;
            // Copied to an array, as Remove takes things out of the list being walked.
            foreach (var each in player.Data.Items.ToArray())
            {
                player.Island.Remove(each);
            }

            // Picks a tile of status 1 from the player's own data, so no fixed place is needed.
            var land = player.Data.Tiles.First(static tile => tile.Status == 1);
            player.Island.Create(ThingId.Shell, new CommonMap.COORD { X = land.X, Y = land.Y });
        });
        // Single holds only because the land was cleared and got one shell. Its id is kept, since
        // the same thing must come back later.
        var item = ItemMgr.Instance.ItemDic.Values.Single();
        string id = item.Info.ItemId;
        ItemMgr.Instance.PutInTravellingBag(id, showTips: true);
        Hand.WaitFor("the thing in the bag", () => BackpackMgr.Instance.HasItem(id));
        // The bag and the land are told separately, so both are awaited; the thing must not be in
        // two places.
        Hand.WaitFor("the land without it", () => ItemMgr.Instance.GetItem(id) == null);
        Hand.WaitFor("the entrance", static () => EntranceMgr.Instance.IsUnlockEntrance(GameFunctionType.Backpack));
        // A chest lies in the purse.
        Assert.Equal((1, 0), (GameEntry.RedDot.GetValue("Backpack.Merge"), GameEntry.RedDot.GetValue("Backpack.Mock")));
        OpenBag();
        Hand.WaitFor("1/20", () => ((Vantry.Engine.Bar)Hand.WaitForNode("m_UsedSpace")).Caption == "1/20");
        Hand.Tap("BtnExpansion");
        Hand.WaitForNode("CommonExpansionForm");
        Hand.Wait(1);
        Hand.Tap("m_BtnExpansion");
        Hand.WaitForNode("CommonExpansionSucceededForm");
        Hand.Wait(1);
        // One expansion used up all three items, and the room grows from 20 to 25.
        Assert.Equal(0, UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.BagExpansionItem));
        GameEntry.UI.CloseUIForm(UIGroupId.Dialog);
        GameEntry.UI.CloseUIForm(UIFormId.CommonExpansionSucceededForm);
        GameEntry.UI.CloseUIForm(UIFormId.CommonExpansionForm);
        Hand.WaitFor("1/25", () => ((Vantry.Engine.Bar)Hand.WaitForNode("m_UsedSpace")).Caption == "1/25");
        // It can be looked at on Cloudrow, but the thing belongs on the island.
        Hand.GoTo(2);
        OpenBag();
        Hand.Tap("BagCell/Slot");
        Hand.WaitForNode("Toast");
        // The tap brought only a message; the thing must not leave the bag on the wrong map.
        Assert.True(BackpackMgr.Instance.HasItem(id));
        Hand.GoTo(1);
        OpenBag();
        // What the server refuses to hand out is still in there.
        ActOnServer(static player => player.Data.Level = 1);
        Hand.Tap("BagCell/Slot");
        // The refusal has to be back before the bag is looked at, or the check would pass without
        // it.
        WaitForAnswers();
        Assert.True(BackpackMgr.Instance.HasItem(id));
        ActOnServer(static player => player.Data.Level = Levels.Of(GameFunctionType.Backpack));
        Hand.Tap("BagCell/Slot");
        // Same id and same kind: it is the packed shell itself and not a new one.
        Hand.WaitFor("the thing on the land", () => ItemMgr.Instance.GetItem(id) is { Info.ItemDef.ID: ThingId.Shell });
        Hand.WaitFor("0/25", () => ((Vantry.Engine.Bar)Hand.WaitForNode("m_UsedSpace")).Caption == "0/25");
        // It always opens on the side of the things.
        Hand.Tap("Purse");
        Hand.WaitForNode("m_ResourcesPanel");
        GameEntry.UI.CloseUIForm(UIFormId.BackpackForm);
        Hand.Wait(0.5f);
        OpenBag();
        Hand.Tap("Purse");
        Hand.WaitForNode("m_ResourcesPanel");
    }

    [Fact]
    public void The_newest_lie_in_front_or_the_best_and_each_kind_by_itself()
    {
        const int pearl = 200105;
        const int home = 220103;
        EnterIslandAfter(static player =>
        {
            player.Data.Level = Levels.Of(GameFunctionType.Backpack);
            player.Get<Vantry.Server.BagData>().Expansions = 5;
            int age = 300;
            // The inner subtraction runs first, so the pearl is packed 200 earlier, the home 100
            // and the shell 0. The shell is therefore the newest and the pearl the oldest.
            foreach (int kind in (int[])[pearl, home, ThingId.Shell])
            {
                // The thing is made on the island and taken off again at once, so that it lies in
                // the bag alone.
                var item = player.Island.Create(kind);
                player.Island.Remove(item);
                Vantry.Server.Handbook.MarkAsMet(player, kind);
                Vantry.Server.Bag.Pack(player, item).PackedAt -= age -= 100;
            }
        });
        OpenBag();
        // Newest first gives shell, home, pearl, which are of quality C, B and A; by quality the
        // order is exactly the reverse, so the two can't be confused.
        Assert.Equal([Quality.C, Quality.B, Quality.A], Shown());
        Hand.Tap("m_BtnOrder");
        Hand.Wait(0.2f);
        Assert.Equal([Quality.A, Quality.B, Quality.C], Shown());
        var grid = (ListView)Hand.WaitForNode("m_Grid");
        // The row of kinds is found beside the order button by its six children; a seventh kind
        // would make Single fail.
        var kinds = Hand.WaitForNode("m_BtnOrder")
            .Parent!.Children.OfType<Vantry.Engine.LinearBox>()
            .Single(static row => row.Children.Count == 6);
        // The list still glides when the kind is chosen.
        var middle = Hand.ScreenPointOf(grid);
        Hand.Drag(middle, middle + new System.Numerics.Vector2(0, 200), 0.1f);
        Assert.True(grid.Offset > 100);
        // The value of the enum serves as the index, so the buttons must stand in the order of
        // HandbookType.
        Hand.TapImmediately(Hand.ScreenPointOf((Vantry.Engine.UINode)kinds.Children[(int)HandbookType.Building]));
        Hand.Wait(0.2f);
        // The shorter list must start at the top; an offset kept from the glide could leave its
        // only row out of sight.
        Assert.Equal(0, grid.Offset);
        Assert.Equal([Quality.B], Shown());
        Hand.Tap("BagCell/Slot");
        Hand.WaitFor("the home", static () => ItemMgr.Instance.GetItemCount(home) > 0);

        // Reads the qualities as the eye does, from top to bottom and then from left to right,
        // since the order in the tree needn't match the screen. Slots that are switched off don't
        // count.
        Quality[] Shown() =>
            [
                .. All(Hand.WaitForNode("m_Grid"))
                    .OfType<BagCell>()
                    .OrderByDescending(static cell => cell.AnchoredPosition.Y)
                    .ThenBy(static cell => cell.AnchoredPosition.X)
                    .SelectMany(static cell => cell.Children.OfType<Slot>())
                    .Where(static slot => slot.ActiveSelf)
                    .Select(static slot => (Quality)slot.Quality),
            ];
        // Gives the node itself and then everything below it, depth first.
        static IEnumerable<Vantry.Engine.Node> All(Vantry.Engine.Node node) => node.Children.SelectMany(All).Prepend(node);
    }

    [Fact]
    public void A_chest_from_the_purse_gives_what_was_chosen()
    {
        const int chest = 307;
        EnterIslandAfter(static player => player[(CurrencyType)chest] = 2);
        GameEntry.UI.OpenUIForm(
            UIFormId.ItemAccessForm,
            new ItemAccessFormParam(chest, ItemAccessManager.Instance.GetMode(chest, 0, needChackChest: true))
        );
        Hand.Wait(1);
        Hand.Tap("Open");
        Hand.WaitForNode("Toast");
        // Noted before opening, so that only the gain is measured, whatever the player starts
        // with.
        int wood = UserDataManager.Instance.GetCurrencyOrProps(2);
        Hand.Tap("90");
        // A hasty second tap opens no second one.
        var open = (Vantry.Engine.Button)Pointers.ClickHandlerOf(Hand.WaitForNode("Open"))!;
        // Called directly and twice, with no frame in between, which taps by hand could not do. If
        // both counted, the wood would grow by 180 and no chest would be left.
        open.OnClick(null!);
        open.OnClick(null!);
        Hand.WaitFor("the wood", () => UserDataManager.Instance.GetCurrencyOrProps(2) == wood + 90);
        Assert.Equal(1, UserDataManager.Instance.GetCurrencyOrProps(chest));
    }

    /// <summary>
    /// Each row is a chest, its price in diamonds and how many things may be chosen. From 50
    /// diamonds the three leave 50, 25 and 20.
    /// </summary>
    [Theory]
    [InlineData(230501, 0, 1)]
    [InlineData(230502, 25, 2)]
    [InlineData(230301, 30, 0)]
    public void A_chest_on_the_land_gives_its_things_for_its_price(int chest, int price, int choices)
    {
        EnterIslandAfter(player =>
        {
            player[CurrencyType.Diamond] = 50;
            foreach (var each in player.Data.Items.ToArray())
            {
                player.Island.Remove(each);
            }

            var land = player.Data.Tiles.First(static tile => tile.Status == 1);
            player.Island.Create(chest, new CommonMap.COORD { X = land.X, Y = land.Y });
        });
        var item = ItemMgr.Instance.ItemDic.Values.Single();
        ((TreasureChestEntity)item.Entity!).UseItem();
        Hand.WaitForNode("TreasureChestForm");
        Hand.Wait(1);
        List<Vantry.Engine.Button> things = [];
        Hand.WaitForNode("TreasureChestForm").GetAllInChildren(things);
        // With no choices Take(0) taps nothing, and the chest is opened as it is.
        foreach (var thing in things.Where(static each => each.Name == "BtnItem").Take(choices))
        {
            Hand.TapAt(Hand.ScreenPointOf(thing));
        }

        // A free chest and a paid one have different buttons, so the price decides which is
        // tapped.
        Hand.Tap(price == 0 ? "m_BtnOpen" : "m_BtnBuy");
        // All is true of an empty dictionary too. Without the count, the moment between the
        // chest's going and its things' coming would already pass.
        Hand.WaitFor(
            "what was in it",
            () => ItemMgr.Instance.ItemDic.Count > 0 && ItemMgr.Instance.ItemDic.Values.All(each => each.Info.ItemDef.ID != chest)
        );
        Assert.Equal(50 - price, UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.Diamond));
    }

    /// <summary>
    /// Waits a second after the form is there, so that taps find the cells in their final place.
    /// </summary>
    private void OpenBag()
    {
        EntranceMgr.Instance.OpenUIForm(GameFunctionType.Backpack);
        Hand.WaitForNode("BackpackForm");
        Hand.Wait(1);
    }
}
