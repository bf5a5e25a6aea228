/*
 * At login, has three game functions unlocked when their conditions are met, and only after that
 * initializes GuestTideMgr, whose name the login step carries.
 */
namespace Vantry.Game;

internal sealed class RestaurantFeature : Feature
{
    public RestaurantFeature() =>
        OnLogin(
            nameof(GuestTideMgr),
            static _ =>
            {
                FunctionUnlockMgr.Instance.UnlockWhenMet(GameFunctionType.Order);
                FunctionUnlockMgr.Instance.UnlockWhenMet(GameFunctionType.MockDevelop);
                FunctionUnlockMgr.Instance.UnlockWhenMet(GameFunctionType.Warehouse);
                GuestTideMgr.Instance.Initialization();
            }
        );
}
