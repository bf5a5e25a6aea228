/*
 * Starts RegularSignInMgr at login and guards its form: while no period of lots is open, the
 * opener shows a message and returns false, otherwise it opens the form and returns true.
 */
namespace Vantry.Game;

internal sealed class RegularSignInFeature : Feature
{
    public RegularSignInFeature()
    {
        OnLogin(nameof(RegularSignInMgr), static _ => RegularSignInMgr.Instance.Initialization());
        AddFormOpener(
            UIFormId.RegularSignInForm,
            static (data, open) =>
            {
                if (!RegularSignInMgr.Instance.m_FunctionIsUnlocked)
                {
                    TipsForm.ShowMessage(Texts.Get("Tips/ActivityClosed"));
                    return false;
                }

                open(UIFormId.RegularSignInForm, data);
                return true;
            }
        );
    }
}
