using HomeBuild;

namespace Vantry.Game;

// The answers that concern kitchens.
public sealed partial class BuildingMgr
{
    public void OnHOME_KITCHEN_COOKBOOK(S_HOME_KITCHEN_COOKBOOK reply)
    {
        GetBuildingInfo<KitchenBuildingInfo>(reply.BuildItemId)?.SetExp(reply.KitchenCookingTotalExp);
        if (CookingMgr.Instance.GetCookbook(reply.CookbookId) is not { } cookbook)
        {
            return;
        }

        bool wasMastered = cookbook.IsMastery;
        cookbook.SetExp(reply.CookbookExp);
        GameEntry.Event.Fire(
            this,
            CookingCompleteEventArgs.Create(GetBuild<KitchenBuildItemCtrl>(reply.BuildItemId), cookbook, reply.Quantity, isPerfect: false)
        );
        GameEntry.UI.OpenUIForm(
            UIFormId.CookingCompleteForm,
            new CookingCompleteFormParam(reply.CookbookId, reply.Quantity, reply.CeaseQuantity)
            {
                IsDouble = reply.GameStatus == 1,
                IsEnoughExp = cookbook.IsMastery && !wasMastered,
            }
        );
    }
}
