namespace Vantry.Game;

internal sealed class GuideFeature : Feature
{
    public GuideFeature() => AtLogin(nameof(GuideManager), static done => GuideManager.Instance.Initialization(done));
}
