/*
 * Plays the houses of the street through their forms, tapping nodes found by name or by the text
 * they show, and checks the client's data as well as the screen. A test first shapes the player
 * inside EnterIslandAfter, then goes to Map.Cloudrow, and only there asks BuildingMgr for its
 * house. Answers come later than taps, so a step that changes something is followed by a wait for
 * its effect, and fixed waits give forms and the camera time to settle. ActOnServer changes the
 * server's side alone, and LoseAnswer with a proxy lets a change go unanswered, to see whether the
 * client still ends up with the right state.
 */
using CommonMap;
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>A house that makes things, from the tap on it to the goods in the cupboard.</summary>
public sealed class WorkshopTest : PlayTest
{
    private const int c_Corn = 701003;

    protected override bool HasElves => true;
    protected override bool IsLoginRepeated => true;

    /// <summary>
    /// One batch goes the whole way: a bed is bought, the batch is hurried, taking it fails for
    /// lack of room, a sale makes room, the server refuses once, and then the batch is taken. Later
    /// steps rely on the numbers the earlier ones leave behind, so their order matters.
    /// </summary>
    [Fact]
    public void What_is_begun_and_hurried_in_the_form_lies_in_the_cupboard_with_a_tap_once_there_is_room()
    {
        EnterIslandAfter(static player =>
        {
            LateGame.PrepareStreet(player, 3);
            // Clearing comes before FreeSpaceOf is asked, so the carrots fill the whole cupboard
            // and are the only goods in it. The full caption and the search for the shelf by its
            // number depend on that.
            player.Get<HomeData>().Goods.Clear();
            player.Give(HomeItemId.Carrot, Warehouse.FreeSpaceOf(player), new RESOURCE());
        });
        Hand.GoTo(Map.Cloudrow);
        var patch = BuildingMgr.Instance.GetBuild<ProductBuildItemCtrl>(HouseId.Patch)!;
        var cupboard = BuildingMgr.Instance.WarehouseInfo!;
        patch.OpenBuildForm();
        Hand.WaitForNode(nameof(ProductForm));
        Hand.Wait(1);
        // One more bed is bought.
        var price = HomeRules.NextSlotPrice(patch.BuildDef, patch.ProductInfo.ProductQueueCount)!;
        // Beds and purse are read before the purchase, as both are compared with their new values
        // after it.
        int beds = patch.ProductInfo.ProductQueueCount;
        int purse = UserDataManager.Instance.GetCurrencyOrProps(price.ID);
        Hand.Tap("m_TxtUnlockable");
        Hand.WaitForNode(nameof(DialogForm));
        Hand.Wait(0.5f);
        Hand.Tap("BtnConfirm");
        Hand.WaitFor("one more bed", () => patch.ProductInfo.ProductQueueCount == beds + 1);
        Assert.Equal(purse - price.Num, UserDataManager.Instance.GetCurrencyOrProps(price.ID));
        // The open form has to show the price of the bed after the new one, so it must have
        // redrawn itself once the purchase was through.
        Hand.WaitForNode($"{HomeRules.NextSlotPrice(patch.BuildDef, beds + 1)!.Num}");
        Hand.Tap("BtnProduction");
        // Both must hold before the batch can be hurried: the house is at work, and the new batch
        // is the only one in the queue.
        Hand.WaitFor("the batch", () => patch is { IsBuildWorking: true, ProductInfo.ProductQueue.Count: 1 });
        Hand.Tap("m_BtnAccelerate");
        Hand.WaitForNode(nameof(SpeedUpTimeUsageForm));
        Hand.Wait(1);
        Hand.Tap("m_BtnUse");
        Hand.WaitForNode("m_BtnReap");
        Hand.Wait(1);
        Hand.Tap("m_BtnReap");
        // With the cupboard full the batch can't be taken. The player reads why, and the batch
        // stays in its bed instead of being lost.
        Hand.WaitForNode(Texts.Get("Error/600002"));
        Assert.Single(patch.ProductInfo.ProductQueue);
        // The number one batch yields. As many are sold below, which makes room for just this
        // batch: with a count of 100 and a yield of 1, the sale leaves 99 and taking the batch
        // brings back 100.
        int sold = patch.ProductInfo.Formulas[HomeItemId.Carrot];
        int count = cupboard.GetPropCount(HomeItemId.Carrot);
        Hand.Tap("BtnClose");
        // Dialog and house form both close with a node called BtnClose, so the dialog must be gone
        // before the next tap, or that tap could hit the wrong one.
        Hand.WaitFor("the patch", static () => Hand.Find(nameof(DialogForm)) == null);
        Hand.Tap("BtnClose");
        Hand.WaitFor("the street", static () => Hand.Find(nameof(ProductForm)) == null);
        // One is sold from its shelf.
        BuildingMgr.Instance.GetBuild<WarehouseBuildItemCtrl>(BuildType.Warehouse)!.OpenBuildForm();
        Hand.WaitForNode(nameof(WarehouseForm));
        Hand.Wait(1);
        // Used space stands before the slash, so equal numbers mean a full cupboard.
        Assert.Equal($"{cupboard.MaxCapacity}/{cupboard.MaxCapacity}", Room());
        // It is no ware, but a crop.
        Hand.Tap(Texts.Get("UI/Warehouse/Goods"));
        // The count serves as the mark of the carrots' cell. It must vanish on the shelf of goods,
        // and is tapped on the shelf of crops.
        Hand.WaitFor("an empty shelf", () => Hand.Find($"{count}") == null);
        Hand.Tap(Texts.Get("UI/Warehouse/Crops"));
        Hand.Tap($"{count}");
        Hand.WaitForNode(nameof(ItemInterfaceForm));
        Hand.Wait(1);
        Hand.Tap(Texts.Get("UI/ItemInterface/Sell"));
        // No number is chosen in the form, so what it offers by itself is sold, and that is
        // expected to be one batch's worth.
        Hand.WaitFor("room", () => cupboard.GetPropCount(HomeItemId.Carrot) == count - sold);
        Assert.Equal($"{cupboard.MaxCapacity - sold}/{cupboard.MaxCapacity}", Room());
        Hand.WaitForNode(nameof(RewardInfoForm));
        Hand.Wait(2);
        // This taps a point of the screen and not a named node.
        Hand.Tap("0.5,0.9");
        Hand.WaitFor("the counter", static () => Hand.Find(nameof(RewardInfoForm)) == null);
        Hand.Tap("BtnClose");
        Hand.WaitFor("the street", static () => Hand.Find(nameof(WarehouseForm)) == null);
        patch.OpenBuildForm();
        Hand.WaitForNode(nameof(ProductForm));
        Hand.Wait(1);
        // The server isn't as far yet, and refuses.
        ActOnServer(static player => player.Get<ProductionData>().Workshops[HouseId.Patch].Batches[0].StartAt += 600);
        // The start of the batch now lies 600 later on the server only. The client still takes it
        // for ready and offers the button, so the tap leads to a request the server turns down.
        Hand.Tap("m_BtnReap");
        // Without this wait the check below would pass before the refusal had arrived, and prove
        // nothing.
        WaitForAnswers();
        Assert.Single(patch.ProductInfo.ProductQueue);
        // The same 600 are taken off again, so both sides agree and the next tap succeeds.
        ActOnServer(static player => player.Get<ProductionData>().Workshops[HouseId.Patch].Batches[0].StartAt -= 600);
        Hand.Tap("m_BtnReap");
        Hand.WaitFor("the carrots", () => BuildingMgr.Instance.WarehouseInfo!.GetPropCount(HomeItemId.Carrot) == count);
        Assert.False(patch.IsBuildWorking);
        Assert.Empty(patch.ProductInfo.ProductQueue);
        // All that is ready floats over the house too.
        Hand.Tap("BtnClose");
        patch.Production(HomeItemId.Carrot);
        Hand.WaitFor("another batch", () => patch.ProductInfo.ProductQueue.Count == 1);
        // Single needs exactly one batch in the queue, which the wait above makes sure of. Its key
        // tells which batch is to be hurried.
        OperateMgr.UseSpeedUp_Product(60, patch.Info.ItemId, patch.ProductInfo.ProductQueue.Keys.Single(), isGuide: false);
        Hand.WaitFor("the bubble", () => patch.ProductEntity!.ProductBubble != null);
        // The server has refused once on the way, and even that may not have left an error.
        Assert.Empty(Errors);

        // Reads the caption anew at each call, so it can be compared before and after the sale.
        string Room() => ((Bar)Hand.WaitForNode("m_ImgUsedSpaceProgress")).Caption;
    }

    /// <summary>
    /// An elf at work can't be called away before the batch is done. This is checked in two places,
    /// the form that sends elves to houses and the one that picks them for a stage.
    /// </summary>
    [Fact]
    public void Whoever_is_sent_to_grow_carrots_stands_in_the_patch_and_reads_why_no_elf_can_come_now()
    {
        // The id of a task in DTTaskDef, not of a crop. Its jump has to open the form of the
        // patch.
        const int carrots = 252002;
        EnterIslandAfter(static player => LateGame.PrepareStreet(player, 3));
        Hand.GoTo(Map.Cloudrow);
        GameTaskMgr.Instance.TaskJump(GameEntry.ConfigTable.Tables.DTTaskDef[carrots]);
        Hand.WaitForNode(nameof(ProductForm));
        Hand.Wait(1);
        Hand.Tap("BtnProduction");
        // The elf is only bound once the batch has begun, so the change is tried after the queue
        // holds it.
        Hand.WaitFor(
            "the batch",
            static () => BuildingMgr.Instance.GetBuild<ProductBuildItemCtrl>(HouseId.Patch)!.ProductInfo.ProductQueue.Count == 1
        );
        Hand.Tap("BtnChangeElf");
        Hand.WaitForNode(nameof(BuildDispatchingElfForm));
        Hand.WaitForNode(Texts.Get("Tips/FinishMaking"));
        // Closes the forms of the house, so that the next one doesn't open on top of them.
        GameEntry.UI.CloseUIForm(UIGroupId.Default);
        // It can't come along into a stage either.
        GameEntry.UI.OpenUIForm(UIFormId.LevelElfSelectionForm, GameEntry.ConfigTable.Tables.DTStageList[101]);
        Hand.Wait(1);
        // The cells of the elves are named "Elf" and their id, so the one who works in the patch
        // can be tapped directly.
        Hand.Tap("Elf" + BuildingMgr.Instance.GetBuild(HouseId.Patch)!.BuildInfo.WorkInBuildElfId);
        Hand.WaitForNode(Texts.Get("Tips/FinishMaking"));
        // The tap gave the reason and nothing more: the first place of the team is still empty.
        Assert.Null(Hand.Find("Chosen0"));
    }

    /// <summary>
    /// Sends the worker away and back, losing the answer both times. The client has to find out by
    /// itself what the server has made of it.
    /// </summary>
    [Fact]
    public void Who_works_at_the_money_tree_is_seen_though_the_answer_was_lost()
    {
        EnterIslandAfter(static player => LateGame.PrepareStreet(player, 3));
        Hand.GoTo(Map.Cloudrow);
        using var proxy = ConnectThroughProxy();
        var tree = BuildingMgr.Instance.GetBuild<YaoQianShuBuildItemCtrl>(BuildType.YaoQianShu)!;
        // Kept before the first change, because WorkInBuildElfInfo is null as soon as nobody works
        // there.
        string worker = tree.WorkInBuildElfInfo!.ElfServerId;
        // An empty id sends the worker away.
        LoseAnswer(proxy, () => tree.ChangeWorkElf(""));
        Hand.WaitFor("nobody there", () => tree.WorkInBuildElfInfo == null);
        LoseAnswer(proxy, () => tree.ChangeWorkElf(worker));
        Hand.WaitFor("the elf", () => tree.WorkInBuildElfInfo?.ElfServerId == worker);
    }

    /// <summary>
    /// Runs once for the patch and once for the tree. Unlike the test above, the form is open
    /// during the change and has to follow it.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void An_open_house_knows_who_works_there_though_the_answer_was_lost(bool isTree)
    {
        EnterIslandAfter(static player => LateGame.PrepareStreet(player, 3));
        Hand.GoTo(Map.Cloudrow);
        using var proxy = ConnectThroughProxy();
        var house = isTree
            ? BuildingMgr.Instance.GetBuild<BuildItemCtrl>(BuildType.YaoQianShu)!
            : BuildingMgr.Instance.GetBuild(HouseId.Patch)!;
        string worker = house.WorkInBuildElfInfo!.ElfServerId;
        house.OpenBuildForm();
        Hand.WaitForNode("BtnChangeElf");
        // First the elf leaves, then the same one returns, so each round really changes something.
        foreach (string elf in (string[])["", worker])
        {
            string before = Page();
            LoseAnswer(proxy, () => house.ChangeWorkElf(elf));
            // Nobody at work is null in the data but an empty id in the request, so null is turned
            // into "" before the two are compared.
            Hand.WaitFor("the change", () => (house.WorkInBuildElfInfo?.ElfServerId ?? "") == elf);
            Hand.Wait(3);
            // Taken while the form is still the old one. It is then closed and opened again, and
            // the fresh form shows what the old one should have said.
            string now = Page();
            GameEntry.UI.CloseUIForm(UIGroupId.Default);
            Hand.Wait(2);
            house.OpenBuildForm();
            Hand.WaitForNode("BtnChangeElf");
            Hand.Wait(2);
            Assert.Equal(Page(), now);
            // Without this, a page that never mentions the worker would pass, as it would read the
            // same before and after.
            Assert.NotEqual(before, now);
        }

        // Climbs from the button to the form around it, and so works for the patch and the tree
        // alike, whatever their forms are called.
        string Page() => FormText.Of((UINode)Hand.WaitForNode("BtnChangeElf").GetInParent<UIForm>()!, isWhole: false);
    }

    /// <summary>
    /// A jump that names a crop must also scroll the list until the card of that crop can be seen.
    /// </summary>
    [Fact]
    public void Whoever_comes_for_something_sees_its_card()
    {
        const int toThePatch = 260109;
        // Prepared with 9 here, and the patch must know at least five crops, as grown[4] is asked
        // for below.
        EnterIslandAfter(static player => LateGame.PrepareStreet(player, 9));
        Hand.GoTo(Map.Cloudrow);
        int[] grown = [.. BuildingMgr.Instance.GetBuild<ProductBuildItemCtrl>(HouseId.Patch)!.ProductInfo.Formulas.Keys];
        // Last, first, last and fifth make the list travel in both directions. Nothing closes the
        // form between the rounds, so a jump must also work on one that is already open.
        foreach (int sought in (int[])[grown[^1], grown[0], grown[^1], grown[4]])
        {
            ChannelListManager.Instance.JumpUIForm(toThePatch, sought, 0);
            Hand.WaitFor("the patch", static () => Hand.Find(nameof(ProductForm)) != null);
            Hand.Wait(1);
            List<Button> cards = [];
            Hand.WaitForNode(nameof(ProductForm)).GetAllInChildren(cards);
            // The cards are matched by position: the card at place n belongs to key n of Formulas,
            // so both must keep the same order.
            var card = cards.Where(static card => card.Name == "Formula").ElementAt(Array.IndexOf(grown, sought));
            // The card has to stand clear of the edges: on a screen 1000 wide, its point must lie
            // between 100 and 900.
            Assert.InRange(Hand.ScreenPointOf(card).X, 0.1f * Screen.Width, 0.9f * Screen.Width);
        }

        Assert.Empty(Errors);
    }

    /// <summary>
    /// However a form is reached, the camera must put the house into the part of the view that the
    /// form leaves free. The way leads through a sleeping and a working house, a jump from another
    /// house, a form on top, and the map's edge.
    /// </summary>
    [Fact]
    public void A_house_stands_whole_above_its_counter_however_one_comes_there()
    {
        const int carrots = 252002;
        const int parlour = 600005;
        const int larder = 600006;
        EnterIslandAfter(static player => LateGame.PrepareStreet(player, 3));
        Hand.GoTo(Map.Cloudrow);
        var patch = BuildingMgr.Instance.GetBuild<ProductBuildItemCtrl>(HouseId.Patch)!;
        Enter(HouseId.Patch, nameof(ProductForm));
        // Awake it shows less around it than asleep.
        Hand.Tap("BtnProduction");
        Hand.WaitFor("the batch", () => patch.IsBuildWorking);
        Leave(nameof(ProductForm));
        Enter(HouseId.Patch, nameof(ProductForm));
        Leave(nameof(ProductForm));
        // From another house.
        Enter(HouseId.Restaurant, nameof(RestaurantForm));
        // The restaurant isn't left first, so the camera has to go from one house to the next
        // while a counter is open.
        GameTaskMgr.Instance.TaskJump(GameEntry.ConfigTable.Tables.DTTaskDef[carrots]);
        Look(patch, nameof(ProductForm));
        Hand.Tap("BtnLevelUp");
        Hand.WaitForNode(nameof(BuildLevelUpForm));
        Hand.Wait(1);
        // Only the upper form goes. The one of the patch below it remains, and the house must
        // still stand right above it.
        GameEntry.UI.CloseUIForm(UIFormId.BuildLevelUpForm);
        Look(patch, nameof(ProductForm));
        Leave(nameof(ProductForm));
        // At the edge of the map, behind the highest counter.
        Enter(larder, nameof(WarehouseForm));
        Leave(nameof(WarehouseForm));
        // Once the last counter has closed, no part of the view may count as covered, or the map
        // would stay shifted.
        Assert.Equal(0, GameEntry.CameraManager.CoveredPart);
        Enter(parlour, nameof(KitchenForm));
        Assert.Empty(Errors);

        void Enter(int id, string form)
        {
            var house = BuildingMgr.Instance.GetBuild(id)!;
            house.OpenBuildForm();
            Look(house, form);
        }

        // Measures where the walls stand in the view and compares that with the height of the
        // form's sheet.
        void Look(BuildItemCtrl house, string form)
        {
            Hand.WaitForNode(form);
            // The camera needs time to arrive, and would be measured on its way otherwise.
            Hand.Wait(1.5f);
            var node = house.BuildEntity!.Node;
            var walls = ((Vantry.Engine.SpriteNode)node.Find("AnimTarget")!.Find("Body")!).LocalBounds;
            var view = Vantry.Engine.Camera.Main.View;
            // The sheet's height as a share of the design height: 800 of 1600 gives 0.5, so the
            // house must stand in the upper half.
            float counter = ((Vantry.Engine.UINode)Hand.WaitForNode("Sheet")).SizeDelta.Y / Vantry.Engine.Screen.DesignSize.Y;
            // Turns a height in the world into a share of the view, counted from view.Top, which
            // is the lower rim here. With view.Top at 10, a height of 20 and a counter of 0.5, the
            // walls must lie between 20 and 30.
            Assert.InRange((node.Position.Y + walls.Top - view.Top) / view.Height, counter, 1);
            Assert.InRange((node.Position.Y + walls.Bottom - view.Top) / view.Height, counter, 1);
        }

        // Waits until the form is really gone, so that the next Enter can't take the old one for
        // its own.
        void Leave(string form)
        {
            Hand.Tap("BtnClose");
            Hand.WaitFor("the street", () => Hand.Find(form) == null);
        }
    }

    /// <summary>
    /// Two beds are ripe and a third still grows. Taps at the places of the first two must take
    /// both, and neither may land on the one that grows.
    /// </summary>
    [Fact]
    public void Whoever_is_quick_takes_one_ripe_bed_after_the_other()
    {
        EnterIslandAfter(static player => LateGame.PrepareStreet(player, 3));
        Hand.GoTo(Map.Cloudrow);
        var patch = BuildingMgr.Instance.GetBuild<ProductBuildItemCtrl>(HouseId.Patch)!;
        var beds = patch.ProductInfo.ProductQueue;
        // Each batch must have reached the queue before the next is begun, so that the three are
        // surely there when the last is sought.
        for (int i = 1; i <= 3; i++)
        {
            patch.Production(c_Corn);
            Hand.WaitFor("the next bed", () => beds.Count == i);
        }

        var last = beds.Values.MaxBy(static bed => bed.EndTime)!;
        // Moves the clock to two seconds after the last batch's RequestTime. If that is 1600 and
        // it is 1000 now, 602 seconds are skipped. The two before it are done by then, while the
        // last has hardly begun.
        WallClock.Skip(TimeSpan.FromSeconds(last.RequestTime + 2 - TimeUtility.GetClientEpochTimestamp()));
        patch.OpenBuildForm();
        var form = Hand.WaitForNode(nameof(ProductForm));
        Hand.Wait(1.5f);
        List<Vantry.Engine.Button> places = [];
        form.GetAllInChildren(places);
        // ToArray fixes the points before the first tap. Worked out later, they would follow the
        // places as these change, and not be where a quick finger goes.
        var ripe = places
            .Where(static place => place.Name == "ProductFormItem")
            .Take(2)
            .Select(static place => Hand.ScreenPointOf(place))
            .ToArray();
        foreach (var place in ripe)
        {
            Hand.TapAt(place);
            WaitForAnswers();
        }

        Assert.Same(last, beds.Values.Single());
        // This form would be open if a tap had met the bed that still grows.
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.SpeedUpTimeUsageForm));
    }

    /// <summary>
    /// With every bed taken by a finished batch, a further order must be answered with the hint to
    /// take something first.
    /// </summary>
    [Fact]
    public void Where_all_beds_are_ripe_nobody_is_told_to_wait()
    {
        EnterIslandAfter(static player => LateGame.PrepareStreet(player, 3));
        Hand.GoTo(Map.Cloudrow);
        var orchard = BuildingMgr.Instance.GetBuild<ProductBuildItemCtrl>(HouseId.Orchard)!;
        var beds = orchard.ProductInfo.ProductQueue;
        // What its new level brings can be grown at once.
        int level = orchard.BuildInfo.Level + 1;
        // Asked for before the level goes up, from the row of the next level. Single fails if that
        // level brings more or less than one item.
        int newest = GameEntry.ConfigTable.Tables.DTBuildLevel.Get(HouseId.Orchard, level)!.UnlockItem.Single();
        orchard.BuildLevelUp();
        Hand.WaitFor("the next level", () => orchard.BuildInfo.Level == level);
        // ProductQueueCount is the number of beds, beds.Count the number in use, so the loop ends
        // when none is free.
        for (int planted = 1; planted <= orchard.ProductInfo.ProductQueueCount; planted++)
        {
            orchard.Production(newest);
            Hand.WaitFor("another bed", () => beds.Count == planted);
        }

        WallClock.Skip(TimeSpan.FromHours(8));
        Hand.WaitFor("ripe beds", () => beds.Values.All(static batch => batch.IsComplete));
        orchard.Production(newest);
        Hand.WaitForNode(Texts.Get("UI/Overview/TakeFirst"));
        // The refused order has neither been added nor pushed out a finished batch.
        Assert.Equal(orchard.ProductInfo.ProductQueueCount, beds.Count);
        Assert.Empty(Errors);
    }

    /// <summary>
    /// A recipe that has all its stars needs no more copies, so they can be sold. The list must not
    /// jump back to its start when the sale redraws it.
    /// </summary>
    [Fact]
    public void Copies_of_a_recipe_with_all_its_stars_are_sold_from_the_purse_which_stays_where_it_is()
    {
        const int recipe = 721001;
        const int other = 721002;
        EnterIslandAfter(static player =>
        {
            LateGame.PrepareStreet(player, 3);
            // Four stars are all there are for this recipe. The other one is left as it is and
            // still takes copies.
            player.Get<KitchensData>().Recipes[recipe].Stars = 4;
        });
        Hand.GoTo(Map.Cloudrow);
        var cupboard = BuildingMgr.Instance.WarehouseInfo!;
        BuildingMgr.Instance.GetBuild<WarehouseBuildItemCtrl>(BuildType.Warehouse)!.OpenBuildForm();
        Hand.Tap(Texts.Get("UI/Backpack/Purse"));
        var purse = Hand.WaitForNode(nameof(WarehouseForm)).GetInChildren<CommonEntityUIItemGridAdapter>()!;
        // What still takes copies isn't offered for sale.
        Touch(other);
        // The other recipe leads to the form on where to get it, and not to the one with the sale.
        Hand.WaitForNode(nameof(ItemAccessForm));
        GameEntry.UI.CloseUIForm(UIFormId.ItemAccessForm);
        int count = cupboard.GetPropCount(recipe);
        int copper = UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.CopperCoin);
        Touch(recipe);
        Hand.WaitForNode(nameof(ItemInterfaceForm));
        // Noted after Touch has scrolled to the recipe, and compared once the sale is through.
        float place = purse.Offset;
        Hand.Wait(1);
        Hand.Tap(Texts.Get("UI/ItemInterface/Sell"));
        Hand.WaitFor("the sale", () => cupboard.GetPropCount(recipe) == count - 1);
        // Waited for apart from the count, since goods and coins needn't change in the same
        // moment.
        Hand.WaitFor(
            "its price",
            () =>
                UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.CopperCoin)
                == copper + cupboard.Props[recipe].HomeItemDef.WareHousePrice
        );
        Hand.Wait(0.5f);
        // At an offset of 0 the comparison below would also hold for a list that had jumped to its
        // start.
        Assert.True(place > 0);
        Assert.Equal(place, purse.Offset);
        Assert.Empty(Errors);

        // Looks the row up anew each time, as the list may have changed, and scrolls to it first,
        // so that its cell is there to be tapped.
        void Touch(int id)
        {
            int index = purse.Data.ToList().FindIndex(cell => cell.ConfigId == id);
            purse.ScrollToRow(index, 0.5f, 0);
            Hand.Wait(1);
            Hand.TapAt(Hand.ScreenPointOf(purse.Cells[index]));
        }
    }

    /// <summary>
    /// Follows the guide of the patch from one step to the next, pressing just what each step asks
    /// for, until the first carrot lies in the cupboard.
    /// </summary>
    [Fact]
    public void Whoever_comes_to_the_patch_first_is_led_from_the_elf_to_the_basket()
    {
        EnterIslandAfter(static player =>
        {
            LateGame.PrepareStreet(player, 1);
            var patch = House.Find(player, HouseId.Patch)!.Value;
            // Elf and house each name the other, so both sides are cleared. The elf comes first,
            // because it is found through the id that the house still holds.
            player.Data.Elfs.First(elf => elf.ElfId == patch.Data.ElfId).BuildItemId = "";
            patch.Data.ElfId = "";
            player.Get<HomeData>().Goods.Clear();
        });
        Hand.GoTo(Map.Cloudrow);
        var guides = GuideManager.Instance;
        // Must be set before the form opens, since opening it starts the first guide.
        guides.closeGuide = false;
        BuildingMgr.Instance.GetBuild(HouseId.Patch)!.OpenBuildForm();
        // The pairs stand in the order in which the guides follow each other. Most name the button
        // to press, one a point in the middle of the screen.
        foreach (
            var (guide, press) in new[]
            {
                (GuideID.BuildGuide_HuaPu2, "BtnChangeElf"),
                (GuideID.BuildGuide_HuaPu4, "BtnConfirm"),
                (GuideID.BuildGuide_HuaPu5, "BtnProduction"),
                (GuideID.BuildGuide_HuaPu6, "0.5,0.5"),
                (GuideID.BuildGuide_HuaPu7, "m_BtnAccelerate"),
                (GuideID.BuildGuide_HuaPu8, "m_BtnUse"),
                (GuideID.BuildGuide_HuaPu9, "m_BtnReap"),
            }
        )
        {
            // The id alone isn't enough: the guide must also be running and have reached a step,
            // or the press would come too early.
            Hand.WaitFor(
                $"{guide}",
                () => guides is { IsGuideRunning: true, CurrentGuideStep: not null } && guides.currentGuideId == guide
            );
            Hand.Wait(1.5f);
            Hand.Tap(press);
        }

        // The goods were cleared at the start, so one carrot can only come from this batch.
        Hand.WaitFor("the carrot", static () => BuildingMgr.Instance.WarehouseInfo!.GetPropCount(HomeItemId.Carrot) == 1);
        Assert.Empty(Errors);
    }
}
