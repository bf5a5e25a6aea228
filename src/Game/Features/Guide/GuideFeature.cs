/*
 * Connects Guides to the GuideManager instance and registers its initialization for login.
 */
namespace Vantry.Game;

internal sealed class GuideFeature : Feature
{
    public GuideFeature()
    {
        Guides.GetInstance = static () => GuideManager.Instance;
        OnLogin(nameof(GuideManager), static done => GuideManager.Instance.Initialization(done));
    }
}
