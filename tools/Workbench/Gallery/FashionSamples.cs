/*
 * Gives the player a stock of clothes so that the wardrobe, catalogue, suit and story forms have
 * something to show. Wardrobe does the work and the other samples reuse it, except for the
 * catalogue levels, which only need points.
 */
using CommonMap;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

/// <summary>Sample data for the forms of clothes.</summary>
internal static partial class Gallery
{
    [Sample(UIFormId.RoleDressForm)]
    private static object? Wardrobe()
    {
        // Both functions are unlocked first, as a new player may not have them yet.
        FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.RoleDress);
        FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.ClothBook);
        int[] pieces =
        [
            840201,
            840202,
            840203,
            840204,
            840205,
            840206,
            840303,
            840305,
            840306,
            840401,
            840402,
            840403,
            840404,
            840405,
            840406,
            840603,
            840602,
            840801,
            840803,
            840903,
        ];
        int[] dresses = [1100501, 1101601, 1140101, 1150001, 1100101, 1101701];
        var clothes = GameEntry.ConfigTable.Tables.DTClothItem;
        // Goes in as a resource message, the way gains from the server do. Each id in pieces needs
        // a row in the cloth table, because its type is read from there; the two 850000 ids are
        // added without a type.
        AnalysisServerMgr.SyncAnalysisServerResourceData(
            new RESOURCE
            {
                AddUserDress =
                {
                    pieces.Select(id => new DRESS_INFO { ItemId = id, ClothType = clothes[id].ClothType }),
                    new DRESS_INFO { ItemId = 850001 },
                    new DRESS_INFO { ItemId = 850002 },
                },
                AddElfDress = { dresses.Select(static id => new ELF_DRESS_INFO { ItemId = id }) },
            }
        );
        return null;
    }

    [Sample(UIFormId.FashionCatalogForm)]
    private static object? Catalogue() => Wardrobe();

    [Sample(UIFormId.FashionSuitForm)]
    private static object? Shelves() => Wardrobe();

    [Sample(UIFormId.FashionCollectForm)]
    private static object? CatalogueLevels()
    {
        UserDataManager.Instance.SetDressHandbookPoint(260);
        return null;
    }

    [Sample(UIFormId.FashionStoryForm)]
    private static object Suit()
    {
        Wardrobe();
        // Has to be one of the ids that Wardrobe adds, here the second of the two added singly.
        return new StoryPar(850002);
    }
}
