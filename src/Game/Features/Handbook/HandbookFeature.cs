namespace Vantry.Game;

internal sealed class HandbookFeature : Feature
{
    public HandbookFeature() => OnLogin(nameof(IllustratedManager), static done => IllustratedManager.Instance.Initialization(done));
}
