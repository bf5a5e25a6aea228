/*
 * Makes two batches of radishes in one house. The first is begun, hurried and reaped by taps in
 * the ProductForm, and the cupboard is counted before and after. The second is begun and hurried
 * by calls while the form is closed, to see the bubble over the house.
 */
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>A house that makes things, from the tap on it to the goods in the cupboard.</summary>
public sealed class WorkshopTest : PlayTest
{
    private const int c_Patch = 600009, c_Radish = 701001;

    protected override bool HasElves => true;

    [Fact]
    public void What_is_begun_and_hurried_in_the_form_lies_in_the_cupboard_with_a_tap()
    {
        EnterAfter(static player => Furnished.Street(player, 3));
        Hand.GoTo(MapMgr.HomeMapId);
        var patch = BuildingMgr.Instance.GetBuild<ProductBuildItemCtrl>(c_Patch)!;
        patch.OpenBuildForm();
        Hand.Get(nameof(ProductForm));
        Hand.Wait(1);
        Hand.Tap("BtnProduction");
        Hand.WaitFor("the batch", () => patch is { IsBuildWorking: true, ProductInfo.ProductQueue.Count: 1 });
        Hand.Tap("m_BtnAccelerate");
        Hand.Get(nameof(SpeedUpTimeUsageForm));
        Hand.Wait(1);
        Hand.Tap("m_BtnUse");
        Hand.Get("m_BtnReap");
        // Both numbers are taken before the reaping. With 4 radishes in the cupboard and 2 in the
        // formula, the wait below ends at 6.
        int count = BuildingMgr.Instance.WarehouseInfo!.GetPropCount(c_Radish), more = patch.ProductInfo.Formulas[c_Radish];
        Hand.Wait(1);
        Hand.Tap("m_BtnReap");
        Hand.WaitFor("the radishes", () => BuildingMgr.Instance.WarehouseInfo!.GetPropCount(c_Radish) == count + more);
        Assert.False(patch.IsBuildWorking);
        Assert.Empty(patch.ProductInfo.ProductQueue);
        // All that is ready floats over the house too.
        Hand.Tap("BtnClose");
        patch.Production(c_Radish);
        Hand.WaitFor("another batch", () => patch.ProductInfo.ProductQueue.Count == 1);
        // Single throws unless exactly one batch is queued, so the wait above has to come first.
        // The queue is keyed by what the speed-up needs to find the batch.
        OperateMgr.UseSpeedUp_Product(60, patch.Info.ItemId, patch.ProductInfo.ProductQueue.Keys.Single(), false);
        Hand.WaitFor("the bubble", () => patch.ProductEntity!.ProductBubble != null);
        Assert.Empty(Errors);
    }
}
