namespace Vantry.Game;

internal sealed class StarsFeature : Feature
{
    public StarsFeature()
    {
        OnLogin(nameof(StarUpMgr), static done => StarUpMgr.Instance.Initialization(done));
        // A jump from elsewhere passes only the kind of item, so the first one on the map is used.
        AddFormOpener(
            UIFormId.StarUpForm,
            static (data, open) =>
            {
                var stars =
                    data as StarUpCtrl ?? (data is int configId ? ItemMgr.Instance.GetItems(configId)?.FirstOrDefault()?.StarUp : null);
                if (stars != null)
                {
                    open(UIFormId.StarUpForm, stars);
                }
            }
        );
    }
}
