namespace Vantry.Game;

internal sealed class GuideFeature : Feature
{
    public GuideFeature() => OnLogin(nameof(GuideManager), static done => GuideManager.Instance.Initialization(done));
}
