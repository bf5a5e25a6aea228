/*
 * Registers the login work for announcements and red points, and the opener of the announcement
 * form. The form opens only from the callback given to AnnouncementMgr, which loads the
 * maintenance announcement if the data is an Action and the ordinary announcements otherwise.
 */
namespace Vantry.Game;

internal sealed class ProfileFeature : Feature
{
    public ProfileFeature()
    {
        OnLogin(nameof(AnnouncementMgr), static done => AnnouncementMgr.Instance.Initialization(done));
        AddFormOpener(
            UIFormId.AnnouncementForm,
            static (data, open) =>
            {
                void Show() => open(UIFormId.AnnouncementForm, data);
                // An action is only passed during maintenance, which has an announcement of its own.
                if (data is Action)
                {
                    AnnouncementMgr.Instance.GetMaintenanceAnnouncementInfo(Show);
                }
                else
                {
                    AnnouncementMgr.Instance.Initialization(Show);
                }
            }
        );
        OnLogin(nameof(RedPointManager), static _ => RedPointManager.Instance.Initialization());
    }
}
