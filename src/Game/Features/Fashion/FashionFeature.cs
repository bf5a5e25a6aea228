/*
 * Ties the wardrobe to the login and to gains. At login both managers are initialized. When a
 * change set reaches its Collected step, new clothes go into the player's data first, then into
 * the catalogue's lists, and only then are the red dots set from those lists.
 */
using CommonMap;
using Google.Protobuf.Collections;

namespace Vantry.Game;

internal sealed class FashionFeature : Feature
{
    public FashionFeature()
    {
        OnLogin(nameof(ElfDressManager), static _ => ElfDressManager.Instance.Initialization());
        OnLogin(nameof(FashionCatalogManager), static _ => FashionCatalogManager.Instance.Initialization());
        UserDataManager.DataReceived += static _ => ElfDressManager.RefreshElves();
        OnChangeSet(
            GainStep.Collected,
            static all =>
            {
                AddClothes(all.Resource.AddUserDress);
                AddElfClothes(all.Resource.AddElfDress);
            }
        );
    }

    private static void AddClothes(RepeatedField<DRESS_INFO> clothes)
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

        // Must come before the red dot updates below, since they walk the lists that this call
        // extends. Ids that are already listed are skipped, so a dress gained twice appears once.
        catalog.SetCollectDic([.. clothes.Select(static dress => dress.ItemId)]);
        player.UpdateRedTip();
        catalog.OnUpdatebookDressCollectedRedPoint(OpenViewEnum.Main);
        catalog.OnUpdatebookDressCollectedRedPoint(OpenViewEnum.Suit);
        catalog.OnUpdateClothItemRedPoint(OpenViewEnum.Main);
        catalog.OnUpdateClothItemRedPoint(OpenViewEnum.Suit);
    }

    private static void AddElfClothes(RepeatedField<ELF_DRESS_INFO> clothes)
    {
        if (clothes.Count == 0)
        {
            return;
        }

        var catalog = FashionCatalogManager.Instance;
        foreach (var dress in clothes)
        {
            UserDataManager.Instance.AddServer_ElfDress(dress);
            ElfDressManager.ShowRedDot(dress);
        }

        catalog.SetCollectDic([.. clothes.Select(static dress => dress.ItemId)]);
        // Elves' dresses have their dots on the Main and Series pages, whereas the player's
        // clothes above use Main and Suit.
        catalog.OnUpdateElfDressCollectedRedPoint(OpenViewEnum.Main);
        catalog.OnUpdateElfDressCollectedRedPoint(OpenViewEnum.Series);
        catalog.OnUpdateElfListRedPoint(OpenViewEnum.Main);
        catalog.OnUpdateElfListRedPoint(OpenViewEnum.Series);
    }
}
