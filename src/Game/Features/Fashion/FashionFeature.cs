using CommonMap;
using Google.Protobuf.Collections;

namespace Vantry.Game;

internal sealed class FashionFeature : Feature
{
    public FashionFeature()
    {
        AtLogin(nameof(ElfDressManager), static _ => ElfDressManager.Instance.Initialization());
        AtLogin(nameof(FashionCatalogManager), static _ => FashionCatalogManager.Instance.Initialization());
        UserDataManager.Read += static player => UserDataManager.Instance.InitElfDress(player.ElfDressInfo);
        Takes(GainStep.Collected, static all =>
        {
            TakeClothes(all.Resource.AddUserDress);
            TakeElfClothes(all.Resource.AddElfDress);
        });
    }

    private static void TakeClothes(RepeatedField<DRESS_INFO> clothes)
    {
        if (clothes.Count == 0)
        {
            return;
        }

        var player = UserDataManager.Instance;
        var catalog = FashionCatalogManager.Instance;
        foreach (var dress in clothes)
        {
            player.AddUserDress(dress);
        }

        catalog.SetCollectDic([.. clothes.Select(static dress => dress.ItemId)]);
        player.UpdateRedTip();
        catalog.OnUpdatebookDressCollectedRedPoint(OpenViewEnum.Main);
        catalog.OnUpdatebookDressCollectedRedPoint(OpenViewEnum.Suit);
        catalog.OnUpdateClothItemRedPoint(OpenViewEnum.Main);
        catalog.OnUpdateClothItemRedPoint(OpenViewEnum.Suit);
    }

    private static void TakeElfClothes(RepeatedField<ELF_DRESS_INFO> clothes)
    {
        if (clothes.Count == 0)
        {
            return;
        }

        var catalog = FashionCatalogManager.Instance;
        foreach (var dress in clothes)
        {
            UserDataManager.Instance.AddServer_ElfDress(dress);
        }

        catalog.SetCollectDic([.. clothes.Select(static dress => dress.ItemId)]);
        catalog.OnUpdateElfDressCollectedRedPoint(OpenViewEnum.Main);
        catalog.OnUpdateElfDressCollectedRedPoint(OpenViewEnum.Series);
        catalog.OnUpdateElfListRedPoint(OpenViewEnum.Main);
        catalog.OnUpdateElfListRedPoint(OpenViewEnum.Series);
    }
}
