namespace Vantry.Game;

internal sealed class HandbookFeature : Feature
{
    public HandbookFeature() => AtLogin(nameof(IllustratedManager), static done => IllustratedManager.Instance.Initialization(done));
}
