namespace Vantry.Game;

internal sealed class BagFeature : Feature
{
    public BagFeature() => OnLogin(nameof(BackpackMgr), static done => BackpackMgr.Instance.Initialization(done));
}
