using HomeBuild;

namespace Vantry.Game;

/// <summary>A kitchen, for dishes or for cakes and drinks.</summary>
public sealed class KitchenBuildItemCtrl(ItemInfo info) : BuildItemCtrl(info)
{
    public KitchenBuildingInfo KitchenInfo => (KitchenBuildingInfo)BuildInfo;

    /// <summary>The recipe that was cooked last; 0 for none.</summary>
    public int LastSelectedCookbookId { get; set; }

    public override void OpenBuildForm() => GameEntry.UI.OpenUIForm(UIFormId.KitchenForm, this);

    public void Cooking(int configId, int num, bool isPerfect) =>
        BuildingMgr.Instance.Claim<S_HOME_KITCHEN_COOKBOOK>(
            new C_HOME_KITCHEN_COOKBOOK
            {
                BuildItemId = Info.ItemId,
                CookbookId = configId,
                Quantity = num,
                GameStatus = isPerfect ? 1 : 0,
            },
            BuildingMgr.Instance.OnHOME_KITCHEN_COOKBOOK
        );

    protected override void Clear()
    {
        LastSelectedCookbookId = 0;
        base.Clear();
    }
}
