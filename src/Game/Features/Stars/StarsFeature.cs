namespace Vantry.Game;

internal sealed class StarsFeature : Feature
{
    public StarsFeature()
    {
        AtLogin(nameof(StarUpMgr), static done => StarUpMgr.Instance.Initialization(done));
        // Whoever is led here from outside comes with the kind of thing; the first on the land will do.
        Opens(UIFormId.StarUpForm, static (data, open) =>
        {
            var stars = data as StarUpCtrl ?? (data is int configId ? ItemMgr.Instance.GetItems(configId)?.FirstOrDefault()?.StarUp : null);
            if (stars != null)
            {
                open(UIFormId.StarUpForm, stars);
            }
        });
    }
}
