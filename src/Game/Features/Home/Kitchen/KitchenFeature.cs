namespace Vantry.Game;

internal sealed class KitchenFeature : Feature
{
    public KitchenFeature() => AtLogin(nameof(CookingMgr), static done => CookingMgr.Instance.Initialization(done));
}
