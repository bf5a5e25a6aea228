/*
 * Follows the player's hut and the copper tree beside it through level-ups, red marks, payouts, a
 * repair and the rooms behind the hut's door. Each test first sets levels, recipes or times in the
 * player's data, since these decide what the client shows once the street is entered. It then acts
 * through forms and taps, and waits until the managers' state shows the result. Most end by
 * checking that no errors were collected along the way.
 */
using System.Numerics;
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>The hut that tells how far the street is, and the tree beside it that pays.</summary>
public sealed class HutTest : PlayTest
{
    private const int c_Tree = 600011;

    /// <summary>
    /// These properties ask the managers anew at each use, so a polled wait sees the present state.
    /// A value to compare with later, such as the copper before a tap, has to be copied into a
    /// local first.
    /// </summary>
    private static PlayerHutBuildItemCtrl Hut => BuildingMgr.Instance.PlayerHut!;
    private static YaoQianShuBuildItemCtrl Tree => BuildingMgr.Instance.GetBuild<YaoQianShuBuildItemCtrl>(c_Tree)!;
    private static IReadOnlyDictionary<int, RenovateRoomCtrl> Rooms => RenovateRoomMgr.Instance.RoomDic;
    private static int Copper => UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.CopperCoin);

    protected override bool IsLoginRepeated => true;

    [Fact]
    public void High_up_the_hut_has_a_present()
    {
        EnterIslandAfter(static player =>
        {
            LateGame.PrepareStreet(player, 1);
            player.Get<RestaurantData>().Served = 100;
            House.Find(player, HouseId.Restaurant)!.Value.Data.Level = 5;
            House.Find(player, HouseId.Hut)!.Value.Data.Level = 6;
            player[CurrencyType.CopperCoin] = 9999;
        });
        Hand.GoTo(Map.Cloudrow);
        Hut.OpenBuildForm();
        // Read before the tap, because the wait below checks for exactly ten more than this. Level
        // and diamonds are awaited together, so it does not matter which of them changes first.
        int diamonds = UserDataManager.Instance.GetDiamond();
        Hand.Tap("BtnLevelUp");
        Hand.WaitFor("the present", () => Hut.BuildInfo.Level == 7 && UserDataManager.Instance.GetDiamond() == diamonds + 10);
        Hand.WaitForNode("Diamonds ×10");
        // What opens at a level of the Hut is announced at once.
        Assert.Contains(GrowthPathMgr.Instance.GROW_Info_List, static stop => stop.Count == 7);
        Assert.Empty(Errors);
    }

    [Fact]
    public void The_hut_shows_its_steps_and_rises_once_everything_is_met()
    {
        EnterIslandAfter(static player =>
        {
            LateGame.PrepareStreet(player, 1);
            player.Get<RestaurantData>().Served = 100;
            House.Find(player, HouseId.Patch)!.Value.Data.Level = 2;
            House.Find(player, HouseId.Hut)!.Value.Data.Level = 2;
        });
        Hand.GoTo(Map.Cloudrow);
        Hut.OpenBuildForm();
        Hand.WaitForNode(nameof(PlayerHutForm));
        Hand.Wait(1);
        // Both conditions for the next level are met, so the button is there on this page. One
        // page further it must be missing, which is why the test goes back with the left arrow
        // before it taps.
        Assert.Equal("2/2", ((Text)Hand.WaitForNode("m_TxtBuildLevelUpProgress")).Value);
        Hand.Tap("m_BtnBuildLevelRightArrow");
        Assert.Null(Hand.Find("BtnLevelUp"));
        Hand.Tap("m_BtnBuildLevelLeftArrow");
        int copper = Copper;
        Hand.Tap("BtnLevelUp");
        // The step from level 2 to 3 costs 200 copper, and both the level and the purse have to
        // show it.
        Hand.WaitFor("the next level", () => Hut.BuildInfo.Level == 3 && Copper == copper - 200);
        GameEntry.UI.CloseUIForm(UIFormId.BuildCongratulationLevelUpForm);
        Hand.Wait(0.5f);
        Hand.Tap(Texts.Get("UI/PlayerHut/BtnProductionManual"));
        // That answer might have come only now.
        GameEntry.Event.Fire(this, BuildLevelUpdateEventArgs.Create(Hut));
        Hand.Wait(0.1f);
        // With the manual open, the late level event must not bring the level panel back on top of
        // it.
        Assert.Null(Hand.Find("m_BuildLevelObj"));
        Assert.Empty(Errors);
    }

    [Fact]
    public void The_hut_hears_of_new_recipes_and_tells_of_what_its_manual_pays()
    {
        EnterIslandAfter(static player =>
        {
            LateGame.PrepareStreet(player, 5);
            player.Get<RestaurantData>().Served = 100;
            // Without any recipes the hut cannot rise, so CanLevelUp starts out false and the six
            // cookbooks given below are what turns it true.
            player.Get<KitchensData>().Recipes.Clear();
            player.Get<HomeData>().Goods.Clear();
        });
        Hand.GoTo(Map.Cloudrow);
        Hand.WaitFor("the manual", static () => Marks(Texts.Get("UI/PlayerHut/BtnProductionManual")));
        Assert.False(Hut.CanLevelUp);
        foreach (var recipe in GameEntry.ConfigTable.Tables.DTCookbook.DataList.Take(6))
        {
            Hand.Give(recipe.CookbookID, 1);
        }

        Hand.WaitFor(
            "the next level",
            static () =>
                Hut.CanLevelUp && Marks(Texts.Get("UI/Operate/CanLevelUp")) && !Marks(Texts.Get("UI/PlayerHut/BtnProductionManual"))
        );
        Assert.Empty(Errors);

        // Looks through all red dot entities for one whose text is active and reads the given
        // word; a hidden text does not count.
        static bool Marks(string text) =>
            GameEntry
                .Entity.All.OfType<UIBuildRedDotEntity>()
                .Any(mark => mark.Node.GetInChildren<Text>() is { Active: true } word && word.Value == text);
    }

    [Fact]
    public void The_tree_grows_copper_while_nobody_plays_and_pays_in_its_form_and_on_the_street()
    {
        EnterIslandAfter(static player =>
        {
            LateGame.PrepareStreet(player, 1);
            // Moving the start back four hours makes the tree four hours' growth richer on entry:
            // at 22 an hour that is 88 copper. The wait below also takes 89, as one more coin
            // grows about every 164 seconds.
            player.Get<MoneyTreeData>().Since -= 4 * World.Hour;
        });
        Hand.GoTo(Map.Cloudrow);
        // Of 20 an hour, and what the elf there adds.
        Assert.Equal((22, true), (Tree.YaoQianShuInfo.Output, Tree.WorkInBuildElfInfo != null));
        Hand.WaitFor("the bubble", static () => Tree.YaoQianShuEntity?.ProductBubble != null);
        int copper = Copper;
        Tree.YaoQianShuEntity!.ProductBubble!.OnClick();
        Hand.WaitFor("the copper", () => Copper is var now && now - copper is 88 or 89 && Tree.YaoQianShuEntity.ProductBubble == null);
        Tree.OpenBuildForm();
        Hand.WaitForNode(nameof(YaoQianShuForm));
        // At 22 an hour, 400 seconds grow about 2.4 coins, so there is something to collect with
        // the button.
        Hand.Wait(400);
        // Taken again, since the bubble has already paid and the old value would let the next wait
        // pass at once.
        copper = Copper;
        Hand.Tap("m_BtnYaoQian");
        Hand.WaitFor("the first coins", () => Copper > copper && Tree.YaoQianShuInfo.CurrStorage == 0);
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_tree_that_was_a_ruin_grows_from_its_repair_on()
    {
        EnterIslandAfter(static player =>
        {
            LateGame.PrepareStreet(player, 5);
            House.Find(player, c_Tree)!.Value.Item.Location = ItemLocation.ToBeRepaired;
        });
        Hand.GoTo(Map.Cloudrow);
        Assert.Null(Tree.YaoQianShuEntity!.ProductBubble);
        Tree.RestorationBuild();
        // At 62 an hour the first coin takes about 58 seconds. A storage of exactly 1 shows that
        // growth began with the repair and that no earlier time was paid for.
        Hand.WaitFor("the first coin", static () => Tree.YaoQianShuInfo is { CurrStorage: 1, Output: 62, StorageLimit: 460 });
        Assert.Empty(Errors);
    }

    [Fact]
    public void The_door_of_the_hut_leads_to_three_rooms_and_back_as_often_as_one_likes()
    {
        EnterIslandAfter(static player => LateGame.PrepareStreet(player, 6));
        Hand.GoTo(Map.Cloudrow);
        // The first visit leaves by the back button and the island, the second goes straight from
        // the rooms to the street. After either way the rooms and grids must be gone, so that the
        // next visit starts from nothing.
        for (int visit = 0; visit < 2; visit++)
        {
            Hut.OpenBuildForm();
            Hand.WaitForNode(nameof(PlayerHutForm));
            Hand.Wait(1);
            Hand.Tap(Texts.Get("UI/Renovate/Title"));
            Hand.WaitFor("the floors", static () => Rooms.Count == 3 && Rooms.Values.All(static room => room.RoomGridCtrl?.Entity != null));
            Assert.Equal([-1, 1, 2, 3], RenovateTileMgr.Instance.planarGridDic.Keys.Order());
            var scene = RenovateTileMgr.Instance.GetGridCtrl(RenovateTileMgr.MainGrid)!;
            // Walks a square of 60 by 60 tiles by one index: 125, for instance, is column 5 in row
            // 2. Three rooms of 24 by 24 make 1728 occupied tiles, so an overlap between rooms
            // would show as a smaller count.
            Assert.Equal(3 * 24 * 24, Enumerable.Range(0, 60 * 60).Count(i => scene.GetTile(i % 60, i / 60)!.Occupied));
            // A floor lies exactly on the land that its room takes.
            Assert.All(
                Rooms.Values,
                static room => Assert.Equal(room.MetaTile!.BottomPoint.ToVector2(), room.RoomGridCtrl!.Grid!.CellToWorld(0, 0), Near)
            );
            Hand.WaitForNode(nameof(RenovateMainForm));
            Hand.Wait(1);
            // Nobody gets lost in the sky around them.
            GameEntry.CameraManager.SetCamera(new Vector2(500, 0));
            Hand.Wait(0.1f);
            // The camera was sent to X = 500 and has to have been brought back to between 0 and
            // 27.
            Assert.InRange(GameEntry.CameraManager.Position2D.X, 0, 27);
            if (visit == 0)
            {
                Hand.Tap("BtnBack");
                Hand.WaitForIsland();
            }

            Hand.GoTo(Map.Cloudrow);
            Assert.Empty(Rooms);
            Assert.Empty(RenovateTileMgr.Instance.planarGridDic);
        }

        Assert.Empty(Errors);
    }

    /// <summary>
    /// Serves as the comparer for Assert.Equal above, as positions worked out in two ways may
    /// differ by float rounding.
    /// </summary>
    private static bool Near(Vector2 a, Vector2 b) => Vector2.Distance(a, b) < 0.001f;
}
