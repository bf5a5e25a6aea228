using HomeBuild;

namespace Vantry.Game;

/// <summary>The big cupboard.</summary>
public sealed class WarehouseBuildItemCtrl(ItemInfo info) : BuildItemCtrl(info)
{
    public WarehouseBuildingInfo WarehouseInfo => (WarehouseBuildingInfo)BuildInfo;

    // Each level has more room.
    public override void OpenBuildForm() => GameEntry.UI.OpenUIForm(UIFormId.BuildLevelUpForm, this);

    public void SellProp(int configId, int num) => BuildingMgr.Instance.Ask<S_HOME_PROP_SELL>(
        new C_HOME_PROP_SELL { Token = UserDataManager.Instance.GetToken(), PropId = configId, Quantity = num }, BuildingMgr.Instance.OnHOME_PROP_SELL);
}
