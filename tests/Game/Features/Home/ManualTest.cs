/*
 * Plays the production manual, the book of goals in the hut, through taps on the running game and
 * once on a page built by hand. EnterIslandAfter first shapes the player on the server, then Hand
 * walks to Cloudrow and drives the forms, while the managers are read to compare what the client
 * believes. The first test follows one goal from reaped carrots to paid diamonds and then reloads
 * the book from the server. The last one needs no hut: it feeds progress numbers straight into a
 * ProductionManualBuildInfo.
 */
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>The book of goals that lies in the hut.</summary>
public sealed class ManualTest : PlayTest
{
    protected override bool IsLoginRepeated => true;

    [Fact]
    public void What_is_made_and_raised_is_paid_in_the_hut_once()
    {
        EnterIslandAfter(static player =>
        {
            LateGame.PrepareStreet(player, 5);
            player.Get<HomeData>().Goods.Clear();
        });
        Hand.GoTo(Map.Cloudrow);
        var manual = ProductionManualMgr.Instance;
        // This object is kept so that a later comparison by reference can tell when the book has
        // been loaded anew.
        var page = manual.GetProductionManualBuildInfo(HouseId.Patch)!;
        Hand.WaitFor("the book", () => manual.TotalCompleteTaskNum == 12);
        // Baskets come in, with their count.
        var patch = BuildingMgr.Instance.GetBuild<ProductBuildItemCtrl>(HouseId.Patch)!;
        patch.Production(HomeItemId.Carrot);
        Hand.WaitFor("a batch", () => patch.ProductInfo.ProductQueue.Count == 1);
        // Keys.Single() relies on the wait above: with no batch or with two it would throw.
        OperateMgr.UseSpeedUp_Product(600, patch.Info.ItemId, patch.ProductInfo.ProductQueue.Keys.Single(), isGuide: false);
        Hand.WaitFor("the basket", () => patch.ProductInfo.ProductQueue.Values.Single().IsComplete);
        patch.ReapAllProduct(null);
        // Progress grows by the carrots in the basket, which is the number in Formulas, and not by
        // one for the basket.
        Hand.WaitFor("its count", () => page.GetTaskInfo(1)!.Progress == patch.ProductInfo.Formulas[HomeItemId.Carrot]);

        BuildingMgr.Instance.PlayerHut!.OpenBuildForm();
        Hand.WaitForNode(nameof(PlayerHutForm));
        Hand.Wait(1);
        Hand.Tap(Texts.Get("UI/PlayerHut/BtnProductionManual"));
        Hand.Wait(1);
        // Read before the tap, so that the five diamonds of the goal can be checked whatever the
        // purse held.
        int diamonds = UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.Diamond);
        Assert.Equal(1, page.GetTaskInfo(4)!.RedDot.Value);
        Hand.Tap("BtnReceive");
        Hand.WaitForNode(nameof(RewardInfoForm));
        Assert.Equal(diamonds + 5, UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.Diamond));
        Assert.Equal(0, page.GetTaskInfo(4)!.RedDot.Value);
        Hand.Wait(2);
        Hand.Tap("0.5,0.9");
        Hand.WaitFor("the book", static () => Hand.Find(nameof(RewardInfoForm)) == null);
        Assert.Null(Hand.Find("BtnReceive"));
        Hand.Tap("Chest1");
        Hand.WaitFor("the first chest", () => manual.TotalProgressRewardSortId == 1);
        // What the server says of all holds, also while the book lies open.
        manual.Initialization();
        // Initialization only asks the server. A different page object is the sign that the answer
        // has replaced the old data.
        Hand.WaitFor("the book anew", () => manual.GetProductionManualBuildInfo(HouseId.Patch) != page);
        page = manual.GetProductionManualBuildInfo(HouseId.Patch)!;
        Assert.Equal((12, 1, true), (manual.TotalCompleteTaskNum, manual.TotalProgressRewardSortId, page.GetTaskInfo(4)!.IsReceivedReward));
        Assert.Empty(Errors);
    }

    [Fact]
    public void Go_shows_the_clouds_that_hide_a_house()
    {
        EnterIslandAfter(static player => LateGame.PrepareIsland(player, 14));
        Hand.GoTo(Map.Cloudrow);
        Hand.CloseForms();
        BuildingMgr.Instance.PlayerHut!.OpenBuildForm();
        Hand.WaitForNode(nameof(PlayerHutForm));
        Hand.Wait(1);
        Hand.Tap(Texts.Get("UI/PlayerHut/BtnProductionManual"));
        Hand.Wait(1);
        Hand.Tap("m_BtnBuildLeftArrow");
        Hand.Wait(1);
        Hand.Tap("BtnJumpTopBuild");
        Hand.WaitFor("the clouds", static () => VisibleSpeech().Length > 0);
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.PlayerHutForm));
        Assert.Empty(Errors);
    }

    [Fact]
    public void What_falls_and_rises_again_is_reached_once()
    {
        HasSamples = true;
        StartGame();
        Hand.WaitForIsland();
        var dots = GameEntry.RedDot.GetOrAddNode("Patch");
        var page = new ProductionManualBuildInfo(GameEntry.ConfigTable.Tables.DTBuildDef[HouseId.Patch], dots, null, null);
        // The goal ends at 60, so 70 is cut to 60. True tells that this call reached it for the
        // first time.
        Assert.True(page.SetTaskProgress(1, 70));
        Assert.Equal((60, 1, 1), (page.GetTaskInfo(1)!.Progress, page.TaskCompleteNum, page.GetTaskInfo(1)!.RedDot.Value));
        Assert.False(page.SetTaskProgress(1, 3));
        Assert.Equal((3, 0), (page.GetTaskInfo(1)!.Progress, page.GetTaskInfo(1)!.RedDot.Value));
        // Back at 60 after the fall to 3, the call returns false and the count stays 1 instead of
        // becoming 2.
        Assert.False(page.SetTaskProgress(1, 60));
        Assert.Equal(1, page.TaskCompleteNum);
    }
}
