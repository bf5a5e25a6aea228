/*
 * Connects the lanterns to the game: login starts the manager, the form opens once its request was
 * answered or has failed (with 1 if no data was given), and collected lantern ids are passed on as
 * unlocked.
 */
namespace Vantry.Game;

internal sealed class LanternFeature : Feature
{
    public LanternFeature()
    {
        OnLogin(nameof(LanternManager), static _ => LanternManager.Instance.Initialization());
        AddFormOpener(
            UIFormId.LanternForm,
            static (data, open) => LanternManager.Instance.C_FESTIVE_LANTERN_INFO(() => open(UIFormId.LanternForm, data ?? 1))
        );
        OnChangeSet(
            GainStep.Collected,
            static all =>
            {
                foreach (uint id in all.Resource.AddLanternId)
                {
                    LanternManager.Instance.OnLanternUnlock((int)id);
                }
            }
        );
    }
}
