namespace Vantry.Game;

internal sealed class LanternFeature : Feature
{
    public LanternFeature()
    {
        Opens(UIFormId.LanternForm, static (data, open) => open(UIFormId.LanternForm, data ?? 1));
        Takes(GainStep.Collected, static all =>
        {
            foreach (uint id in all.Resource.AddLanternId)
            {
                LanternManager.Instance.OnLanternUnlock((int)id);
            }
        });
    }
}
