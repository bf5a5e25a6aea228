namespace Vantry.Game;

internal sealed class FashionFeature : Feature
{
    public FashionFeature() => Takes(GainStep.Collected, static all =>
    {
        var (clothes, elfClothes) = (all.Resource.AddUserDress, all.Resource.AddElfDress);
        foreach (var dress in clothes)
        {
            UserDataManager.Instance.AddUserDress(dress);
        }
        foreach (var dress in elfClothes)
        {
            UserDataManager.Instance.AddServer_ElfDress(dress);
        }
        FashionCatalogManager.Instance.SetCollectDic(
            [.. clothes.Select(static dress => dress.ItemId), .. elfClothes.Select(static dress => dress.ItemId)]);
    });
}
