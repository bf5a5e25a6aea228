/*
 * Builds one album from item and house rows, in which each item's drawer picks a decoration or a
 * small house by the row's "picture" column.
 */
namespace Vantry.Packing;

/// <summary>The buildings of Cloudrow that fit onto one cell: decorations and houses.</summary>
internal static class HomeItems
{
    public static Album Album(IEnumerable<TsvRow> items, TsvRow[] houses) =>
        Packing.Album.Of(
            "homeitems",
            [.. items, .. houses],
            items.Select(row => new Picture(
                $"Item/{row["name"]}",
                ItemPictures.Area,
                canvas =>
                {
                    if (row["picture"] == "painted")
                    {
                        Decorations.All[row["name"]](canvas);
                    }
                    else
                    {
                        // Needs a house row of the same name; First throws without one.
                        HousePictures.DrawSmall(canvas, houses.First(house => house["name"] == row["name"]));
                    }
                }
            ))
        );
}
