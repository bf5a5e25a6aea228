using static Vantry.Packing.GoodsPictures;

namespace Vantry.Packing;

/// <summary>The small pictures of the mall's cards and tabs, of the VIP levels, and of the buttons that offers have on the map.</summary>
internal static class SmallGoods
{
    private static readonly Dictionary<string, Action<SKCanvas>> s_Cards = new()
    {
        ["Parcel"] = MallGoods.Parcel,
        ["Paints"] = MallGoods.Paints,
        ["Change"] = MallGoods.Pocket,
        ["Snacks"] = MallGoods.Snacks,
        ["Biscuits"] = MallGoods.Biscuits,
        ["Paper"] = MallGoods.Newspaper,
        ["Tickets"] = MallGoods.Tickets,
        ["Naps"] = MallGoods.Naps,
        ["Basket"] = MallGoods.Groceries,
        ["Purse"] = MallGoods.RainyPurse,
        ["Calendar"] = MallGoods.Calendar,
        ["Shelf"] = WallGoods.Shelf,
        ["Island"] = WallGoods.IslandFaces,
        ["Frames"] = WallGoods.Frames,
        ["Row"] = WallGoods.Row,
        ["Wall"] = WallGoods.Wall,
        ["Coins"] = WayGoods.Path,
        ["Walk"] = WayGoods.Steps,
        ["Soles"] = WayGoods.Boots,
        ["Legs"] = WayGoods.Stilts,
    };

    // The pictures of tabs, with their scale and the height of their middle above the foot.
    private static readonly Dictionary<string, (float Size, float Middle, Action<SKCanvas> Draw)> s_Tabs = new()
    {
        ["TabParcels"] = (0.56f, 46, MallGoods.Parcel),
        ["TabSupplies"] = (0.48f, 56, PicnicThings.Basket),
        ["TabLooks"] = (0.56f, 40, TravelThings.Hat),
        ["TabCards"] = (0.6f, 0, CardPictures.SmallMoon),
        ["TabFunds"] = (0.38f, 84, Savings),
        ["TabDiamonds"] = (0.56f, 46, Gems.Two),
        ["TabVip"] = (0.36f, 50, GuestBook),
    };

    private static readonly Dictionary<string, (float Size, float Middle, Action<SKCanvas> Draw)> s_Buttons = new()
    {
        ["Grow"] = (0.6f, 66, static canvas => Growing(canvas, 2)),
        ["Fog"] = (0.66f, 54, static canvas => Fog(canvas, isCut: false)),
        ["Wardrobe"] = (0.32f, 136, PopUpBook.Wardrobe),
        ["Luck"] = (0.7f, 58, Luck),
        ["Tree"] = (0.66f, 70, static canvas => Coins(canvas, isRich: false)),
        ["Picnic"] = (0.76f, 56, PicnicThings.Basket),
        ["Tickets"] = (0.58f, 72, DrawerThings.Tickets),
        ["Rain"] = (0.7f, 60, PoolThings.Umbrella),
        ["Guard"] = (0.86f, 46, MallGoods.LifeBelt),
    };

    public static IEnumerable<Album> Albums =>
        [
            Album.Of(
                "wares",
                [],
                [
                    .. s_Cards.Select(static each => new Picture(
                        "Shop/" + each.Key,
                        UiPictures.Area,
                        canvas => canvas.DrawScaled(0, 40, 0.9f, each.Value)
                    )),
                    .. s_Tabs.Select(static each => new Picture(
                        "Shop/" + each.Key,
                        UiPictures.Area,
                        canvas => Centred(canvas, each.Value)
                    )),
                    .. GuestMarks.All,
                    Ribbon("PackImg/Title/Ribbon"),
                    Ribbon("UnlimitPack/Ribbon"),
                    new Picture(
                        "UnlimitPack/Bed",
                        UiPictures.Area,
                        Group((0, 40, 0.9f, HouseThings.Bed), (58, 46, 0.3f, MallGoods.Parcel), (30, 50, 0.22f, MallGoods.Parcel))
                    ),
                    new Picture("UnlimitPack/Counter", UiPictures.Area, canvas => canvas.DrawScaled(0, 42, 0.94f, MallGoods.Counter)),
                ]
            ),
            Album.Of(
                "packbuttons",
                [],
                s_Buttons.Select(static each => new Picture(
                    "MainUI/Pack/" + each.Key,
                    UiPictures.Area,
                    canvas => UiPictures.Sticker(canvas, sticker => Centred(sticker, each.Value))
                ))
            ),
        ];

    private static void Centred(SKCanvas canvas, (float Size, float Middle, Action<SKCanvas> Draw) thing) =>
        canvas.DrawScaled(0, thing.Middle * thing.Size, thing.Size, thing.Draw);

    private static Picture Ribbon(string name) =>
        new(name, UiPictures.Area, static canvas => canvas.DrawScaled(0, 8, 0.62f, static bow => Bow(bow, Theme.Stop)));
}
