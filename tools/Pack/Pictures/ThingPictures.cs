using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>The decoration around the tiles, by the names of its pictures. The foot of each is at (0, 0).</summary>
internal static class ThingPictures
{
    public static readonly Dictionary<string, Action<SKCanvas>> All = new()
    {
        ["Thing/AppleTree"] = Plants.AppleTree,
        ["Thing/PinkTree"] = Plants.PinkTree,
        ["Thing/FirTree"] = Plants.FirTree,
        ["Thing/Bush"] = Plants.Bush,
        ["Thing/Flowers"] = Plants.Flowers,
        ["Thing/Hill"] = Plants.Hill,
        ["Thing/BirdHouse"] = Buildings.BirdHouse,
        ["Thing/Lantern"] = Buildings.Lantern,
        ["Thing/Cottage"] = Buildings.Cottage,
        ["Thing/Mill"] = Buildings.Mill,
        ["Thing/MillHouse"] = Buildings.MillHouse,
        ["Thing/MillSails"] = Buildings.MillSails,
        ["Thing/Lighthouse"] = Buildings.Lighthouse,
        ["Thing/Fence"] = Buildings.Fence,
        ["Thing/Laundry"] = Buildings.Laundry,
        ["Thing/Rocks"] = ShoreThings.Rocks,
        ["Thing/SeaRock"] = ShoreThings.SeaRock,
        ["Thing/Boat"] = ShoreThings.Boat,
        ["Thing/Jetty"] = ShoreThings.Jetty,
        ["Thing/Parcel"] = ShoreThings.Parcel,
        ["Thing/GullUp"] = static canvas => ShoreThings.Gull(canvas, isUp: true),
        ["Thing/GullDown"] = static canvas => ShoreThings.Gull(canvas, isUp: false),
        ["Thing/Moon"] = ShoreThings.Moon,
        ["Cloud/cloud"] = Cloud,
    };

    public static Album Album => Album.Of("things", [], All.Select(static each => new Picture(each.Key, MapPictures.Area, each.Value)));

    private static void Cloud(SKCanvas canvas)
    {
        var cloud = OvalUnion(-70, 6, 62, 42, 72, 4, 60, 42, -22, -30, 60, 52, 38, -24, 52, 46, 0, 18, 84, 44);
        using var under = Blurred(SeaDeep.Fade(0.4f), 6);
        canvas.DrawPath(cloud.Moved(0, 7), under);
        canvas.DrawShaded(cloud, Colors.Rgb(0xF4FBFF), 0, 12);
        canvas.Arc(-26, -33, 36, 190, 90, White, 7);
    }
}
