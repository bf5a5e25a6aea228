namespace Vantry.Game;

internal sealed class ProfileFeature : Feature
{
    public ProfileFeature()
    {
        AtLogin(nameof(AnnouncementMgr), static done => AnnouncementMgr.Instance.Initialization(done));
        AtLogin(nameof(RedPointManager), static _ => RedPointManager.Instance.Initialization());
    }
}
