using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    private const int c_Pond = 500103;

    [Sample(UIFormId.StarUpForm)]
    private static object Stars() => Pond().StarUp!;

    [Sample(UIFormId.ItemStarUpForm)]
    private static object FoodForStars() => Pond();

    [Sample(UIFormId.ItemStarUpDetailsForm)]
    private static object EachStar() => c_Pond;

    [Sample(UIFormId.StarUpEffectGainForm)]
    private static object FavoursOfStars() => Pond().StarUp!.Info;

    [Sample(UIFormId.StarUpMinigameEntranceForm)]
    private static object GameOfStars()
    {
        var stars = Pond().StarUp!;
        stars.Info.SetHighestMinigameRating(MiniGameRating.B);
        return stars;
    }

    // Adds some materials that could be fed to the item.
    private static ItemCtrl Pond()
    {
        for (int i = 0; i < 5 && ItemMgr.Instance.GetItems(c_Pond) is not { Count: > 0 }; i++)
        {
            var place = UIExtension.GetScenePoint_Item()!;
            ItemMgr.Instance.DealwithOccupiedAddItems(
                [
                    new CommonMap.ITEM
                    {
                        ItemId = $"pond{i}",
                        ConfigId = (uint)(i == 4 ? c_Pond : c_Pond - 2 + i % 2),
                        MapId = 1,
                        Location = 1,
                        StarUpExp = i == 4 ? 700 : 0,
                        Coord = new CommonMap.COORD { X = place.CoordXLowerLeft, Y = place.CoordYLowerLeft },
                    },
                ],
                default,
                System.Numerics.Vector3.One
            );
        }

        return ItemMgr.Instance.GetItems(c_Pond)![0];
    }
}
