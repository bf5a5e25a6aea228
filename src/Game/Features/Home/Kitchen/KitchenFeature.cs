namespace Vantry.Game;

internal sealed class KitchenFeature : Feature
{
    public KitchenFeature() =>
        OnLogin(
            nameof(CookingMgr),
            static done =>
            {
                FunctionUnlockMgr.Instance.UnlockWhenMet(GameFunctionType.CookBook);
                CookingMgr.Instance.Initialization(done);
            }
        );
}
