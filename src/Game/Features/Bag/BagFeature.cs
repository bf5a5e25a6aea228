namespace Vantry.Game;

internal sealed class BagFeature : Feature
{
    public BagFeature() => AtLogin(nameof(BackpackMgr), static done => BackpackMgr.Instance.Initialization(done));
}
