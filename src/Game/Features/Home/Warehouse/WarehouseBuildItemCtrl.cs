/*
 * Ties the warehouse on the map to its form and the server: it opens the form with itself as the
 * argument, announces a capacity change whenever its record is set, and sends sales as requests.
 */
using HomeBuild;

namespace Vantry.Game;

/// <summary>The warehouse, which holds the goods of Cloudrow.</summary>
public sealed class WarehouseBuildItemCtrl(ItemInfo info) : BuildItemCtrl(info)
{
    public WarehouseBuildingInfo WarehouseInfo => (WarehouseBuildingInfo)BuildInfo;

    public override void OpenBuildForm() => GameEntry.UI.OpenUIForm(UIFormId.WarehouseForm, this);

    public override void SetBuildInfo(BuildingInfo info)
    {
        base.SetBuildInfo(info);
        GameEntry.Event.Fire(this, WarehouseCapacityUpdateEventArgs.Create());
    }

    public void SellProp(int configId, int num) =>
        BuildingMgr.Instance.Claim<S_HOME_PROP_SELL>(
            new C_HOME_PROP_SELL { PropId = configId, Quantity = num },
            static _ => { },
            isShown: true
        );
}
