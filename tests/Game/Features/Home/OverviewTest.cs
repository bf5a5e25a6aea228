/*
 * Tests the page from which the houses are run without walking to them: making, hurrying, reaping,
 * changing the elf and jumping to a house. A test opens the page with OpenPage, acts on one
 * house's card through Tap, and compares the card with the building's own data through Queue,
 * Label and Formulas. These helpers look the card up anew at each call, so they read what is shown
 * at that moment. Timed states are therefore put into Hand.WaitFor, which repeats the comparison
 * until it holds.
 */
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>The page from which all houses of Cloudrow are run.</summary>
public sealed class OverviewTest : PlayTest
{
    /// <summary>
    /// Building ID of the second house, used beside the patch to show that cards are handled
    /// separately.
    /// </summary>
    private const int c_Sweets = 600010;

    protected override bool HasElves => true;

    [Fact]
    public void A_house_grows_hurries_and_gives_what_it_makes_and_gets_another_elf_on_one_page()
    {
        EnterIslandAfter(static player =>
        {
            LateGame.PrepareStreet(player, 3);
            player.Get<HomeData>().Goods.Clear();
        });
        Hand.GoTo(Map.Cloudrow);
        var patch = BuildingMgr.Instance.GetBuild<ProductBuildItemCtrl>(HouseId.Patch)!;
        int basket = patch.ProductInfo.Formulas[HomeItemId.Carrot];
        OpenPage();
        // Idle, no batch, none done, two locked places and nothing to take: the state from which
        // the later tuples differ.
        Assert.Equal((Texts.Get("UI/Overview/HouseIdle"), 0, 0, 2, false), Queue(HouseId.Patch));
        // One house at a time shows what it can make.
        Tap(c_Sweets, "m_BtnUnfold");
        // Unfolding one house folds the other, so the counts change from 0 and 2 to 8 and 0.
        Assert.Equal((0, 2), (Formulas(HouseId.Patch), Formulas(c_Sweets)));
        Tap(HouseId.Patch, "m_BtnUnfold");
        Assert.Equal((8, 0), (Formulas(HouseId.Patch), Formulas(c_Sweets)));
        Assert.Equal((Texts.Get("UI/Overview/Fold"), Texts.Get("UI/Overview/Make")), (Label(HouseId.Patch), Label(c_Sweets)));
        // What it doesn't know yet does nothing.
        Tap(HouseId.Patch, "BtnItem", 7);
        // The tap before this one hit index 7, the last of the eight formulas. Had it started a
        // batch, the wait for exactly two below would not hold.
        Tap(HouseId.Patch, "BtnItem");
        Tap(HouseId.Patch, "BtnItem");
        // Left is called inside the condition because the time on the card keeps running while the
        // test waits.
        Hand.WaitFor("two batches", () => Queue(HouseId.Patch) == (Left(patch), 2, 0, 2, false));
        Tap(HouseId.Patch, "BtnReceive");
        Hand.WaitForNode(Texts.Get("Tips/NothingReady"));
        // The first is being made, the second waits.
        Tap(HouseId.Patch, "Slot", 1);
        // Slot 1 holds the waiting batch, and the form for hurrying must open only for the batch
        // in slot 0.
        Assert.Null(Hand.Find(nameof(SpeedUpTimeUsageForm)));
        Tap(HouseId.Patch, "Slot");
        Hand.WaitForNode(nameof(SpeedUpTimeUsageForm));
        Hand.Wait(1);
        Hand.Tap("m_BtnUse");
        // The hurried batch keeps its place with a check mark until it is taken, so two batches
        // are still shown.
        Hand.WaitFor("the first batch", () => Queue(HouseId.Patch) == (Left(patch), 2, 1, 2, true));
        Tap(HouseId.Patch, "BtnReceive");
        Hand.WaitFor("its basket", () => Queue(HouseId.Patch) == (Left(patch), 1, 0, 2, false));
        Assert.Equal($"{basket}", Card(HouseId.Patch).GetInChildren<CommonEntityUIItem>()!.GetInChildren<Text>()!.Value);
        // Nobody leaves before all is done.
        Tap(HouseId.Patch, "BtnSelectElf");
        Hand.Tap("BtnConfirm");
        Hand.WaitForNode(Texts.Get("Tips/FinishMaking"));
        GameEntry.UI.CloseUIForm(UIFormId.BuildDispatchingElfForm);
        Hand.Wait(1);
        // Who works there can be sent home, somebody else can take the place.
        Tap(c_Sweets, "BtnSelectElf");
        Assert.Equal(Texts.Get("UI/Operate/CallHome"), ((TextButton)Hand.WaitForNode("BtnConfirm")).Label);
        Hand.Wait(1);
        List<Button> buttons = [];
        Hand.WaitForNode(nameof(BuildDispatchingElfForm)).GetAllInChildren(buttons);
        // Sorted from left to right, so that index 0 is the elf who works there whatever the order
        // of the nodes.
        System.Numerics.Vector2[] elves =
        [
            .. buttons.Where(static button => button.Name == "Elf").Select(Hand.ScreenPointOf).OrderBy(static place => place.X),
        ];
        // Choosing another elf turns the button from calling home into confirming. Choosing the
        // first again turns it back, and the confirmation then empties the house.
        Hand.TapAt(elves[1]);
        Assert.Equal(Texts.Get("Common/Btn/Confirm"), ((TextButton)Hand.WaitForNode("BtnConfirm")).Label);
        Hand.TapAt(elves[0]);
        Hand.Tap("BtnConfirm");
        Hand.Wait(1);
        Tap(c_Sweets, "m_BtnUnfold");
        Tap(c_Sweets, "BtnItem");
        // Without an elf the refusal is 600003. Once somebody works there the same tap gets as far
        // as 153001 and the form that tells where to get goods, since the stock was cleared.
        Hand.WaitForNode(Texts.Get("Error/600003"));
        Tap(c_Sweets, "BtnSelectElf");
        Hand.Tap("BtnConfirm");
        Hand.Wait(1);
        Tap(c_Sweets, "BtnItem");
        Hand.WaitForNode(Texts.Get("Error/153001"));
        Hand.WaitForNode(nameof(ItemAccessForm));
        GameEntry.UI.CloseUIForm(UIFormId.ItemAccessForm);
        Hand.Wait(1);
        Tap(c_Sweets, "m_BtnJump");
        Hand.WaitFor("the street", static () => Hand.Find(nameof(ProductionOverViewForm)) == null);
        var sweets = BuildingMgr.Instance.GetBuild(c_Sweets)!;
        // The jump puts the camera exactly on the house's node, so the positions are compared
        // without tolerance.
        Assert.Equal(sweets.Entity!.Node.Position.ToVector2(), GameEntry.CameraManager.Position2D);
        // An empty place leads to where something can be made.
        OpenPage();
        Tap(c_Sweets, "Slot");
        Hand.WaitForNode(nameof(ProductForm));
        Assert.Empty(Errors);
    }

    [Fact]
    public void The_magnet_tells_what_is_left()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 30;
            player[CurrencyType.Magnet] = 0;
        });
        OpenPage();
        Hand.WaitForNode(Texts.Get("Common/NotHave"));
        // Charges may come while the page is open.
        ActOnServer(static player =>
        {
            // Give writes what has changed into gains, and the push carries it to the client,
            // which hasn't asked for anything.
            var gains = new CommonMap.RESOURCE();
            player.Give((int)CurrencyType.Magnet, 3, gains);
            player.Pushes.Add(new User.S_PUSH_RESOURCE { Resource = gains });
        });
        Hand.WaitForNode(Texts.Get("Common/HaveCount", 3));
    }

    private void OpenPage()
    {
        // Opened through the entrance as a player would, then given a second before anything is
        // tapped.
        Assert.True(EntranceMgr.Instance.OpenUIForm(GameFunctionType.Overview));
        Hand.WaitForNode(nameof(ProductionOverViewForm));
        Hand.Wait(1);
    }

    // The page counts once a second, so that it may be one behind.
    private string Left(ProductBuildItemCtrl house)
    {
        // The batch that ends last counts, so this is the time for the whole queue. Max throws on
        // an empty queue, so it needs at least one batch.
        int left = house.ProductInfo.ProductQueue.Values.Max(static batch => batch.EndTime) - (int)TimeUtility.GetClientEpochTimestamp();
        // With 90 seconds left the card may still show 91. That text is returned only if the card
        // shows it. Otherwise the exact time is returned, and a greater lag fails the comparison.
        string late = TimeUtility.SecondToHHMMSS(left + 1);
        return ((Text)Card(house.BuildDef.BuildID).Find("m_TxtTime")!).Value == late ? late : TimeUtility.SecondToHHMMSS(left);
    }

    /// <summary>
    /// A card is found by the text with its house's name and level, whose parent it is. The level
    /// is read at each call, so the text searched for follows a level-up.
    /// </summary>
    private Node Card(int house)
    {
        var build = BuildingMgr.Instance.GetBuild(house)!;
        return Hand.WaitForNode(Texts.Get("Common/BuildItemName", build.ItemDef.Name, build.BuildInfo.Level)).Parent!;
    }

    // How long it works, its batches, those that are done, the places that are still locked, and whether there is something to take.
    private (string, int, int, int, bool) Queue(int house)
    {
        var card = Card(house);
        var pictures = new List<Image>();
        var signs = new List<Surface>();
        card.Find("m_Queue")!.GetAllInChildren(pictures);
        card.Find("m_Queue")!.GetAllInChildren(signs);
        // Batches are told by sprites from HomeItem, finished ones by surfaces named Check, and
        // the last value by the button's colour, which is Theme.Off when there is nothing to take.
        return (
            ((Text)card.Find("m_TxtTime")!).Value,
            pictures.Count(static each => each.Sprite?.Name.StartsWith("HomeItem/") == true),
            signs.Count(static sign => sign.Name == "Check"),
            pictures.Count(static each => each.Sprite?.Name == "Common/qrhd_ts_lock"),
            ((TextButton)card.Find("BtnReceive")!).Color != Theme.Off
        );
    }

    private string Label(int house) => ((TextButton)Card(house).Find("m_BtnUnfold")!).Label;

    /// <summary>
    /// A folded card holds no such items, so 0 also means folded.
    /// </summary>
    private int Formulas(int house)
    {
        List<CommonEntityUIItem> shown = [];
        Card(house).GetAllInChildren(shown);
        return shown.Count;
    }

    /// <summary>
    /// Several buttons in a card share a name, and index picks among them in the order of the
    /// nodes. A missing one throws here instead of tapping elsewhere.
    /// </summary>
    private void Tap(int house, string name, int index = 0)
    {
        List<Button> buttons = [];
        Card(house).GetAllInChildren(buttons);
        Hand.TapAt(Hand.ScreenPointOf(buttons.FindAll(each => each.Name == name)[index]));
        Hand.Wait(0.5f);
    }
}
