namespace Vantry.Packing;

/// <summary>The large pictures of shops, packs and draws, by the names that the tables use.</summary>
internal static class ShopPictures
{
    private static readonly SKRect s_Area = new(-200, -230, 200, 170);

    private static readonly Dictionary<string, Action<SKCanvas>> s_Goods = new()
    {
        ["Banner/Today"] = GoodsPictures.Today,
        ["Banner/Week"] = GoodsPictures.Group((-36, -6, 1.15f, SillThings.Books), (66, 2, 0.95f, BathThings.Cup)),
        ["Banner/Month"] = GoodsPictures.Group((-50, 0, 1, HouseThings.Clock), (56, -2, 1.05f, GoodsPictures.Today)),
        ["Banner/Island"] = GoodsPictures.Group((-62, -6, 1.5f, Plants.AppleTree), (36, 0, 1.25f, PicnicThings.Basket)),
        ["Banner/Street"] = GoodsPictures.Group((0, 0, 1.25f, SceneryOnACloud)),
        ["Banner/Looks"] = GoodsPictures.Group((-44, -2, 1.15f, SillThings.HatBox), (64, 2, 1.1f, TravelThings.Hat)),
        ["Banner/Dresses"] = GoodsPictures.Group((-10, 0, 1.35f, TheatreThings.Costumes), (88, 2, 0.75f, DrawerThings.Spool)),
        ["Banner/Emoji"] = GoodsPictures.Group(
            (-78, -60, 0.94f, IslandMoods.Tea),
            (80, -56, 0.9f, IslandMoods.Snail),
            (0, -78, 1.24f, IslandMoods.Cupcake)
        ),
        ["Banner/Funds"] = GoodsPictures.Savings,
        ["Banner/Diamonds"] = Gems.Bathtub,
        ["Banner/Vip"] = GoodsPictures.GuestBook,
        ["Banner/Cards"] = GoodsPictures.Group((-40, -52, 1.05f, CardPictures.SmallMoon), (44, -46, 1.05f, CardPictures.SmallWindow)),
        ["Common/CardMonth"] = CardPictures.SmallMoon,
        ["Common/CardWindow"] = CardPictures.SmallWindow,
        ["Shop/Crate"] = GoodsPictures.Crate,
        ["Shop/Diamonds1"] = Gems.One,
        ["Shop/Diamonds2"] = Gems.Two,
        ["Shop/Diamonds3"] = Gems.Purse,
        ["Shop/Diamonds4"] = Gems.Barrow,
        ["Shop/Diamonds5"] = Gems.Bathtub,
        ["PackageLandparcelBig/ffdk_zsdk_1"] = LandPictures.Meadow,
        ["PackageLandparcelBig/ffdk_zsdk_2"] = LandPictures.Shore,
        ["PackageLandparcelBig/ffdk_zsdk_3"] = LandPictures.Heights,
        ["PackageLandparcelBig/ffdk_zsdk_4"] = LandPictures.Forest,
        ["PackImg/MainImg/Grow1"] = static canvas => GoodsPictures.Growing(canvas, 1),
        ["PackImg/MainImg/Grow2"] = static canvas => GoodsPictures.Growing(canvas, 2),
        ["PackImg/MainImg/Grow3"] = static canvas => GoodsPictures.Growing(canvas, 3),
        ["PackImg/MainImg/Fog1"] = static canvas => GoodsPictures.Fog(canvas, isCut: false),
        ["PackImg/MainImg/Fog2"] = static canvas => GoodsPictures.Fog(canvas, isCut: true),
        ["PackImg/MainImg/Luck"] = GoodsPictures.Luck,
        ["PackImg/MainImg/Tree1"] = static canvas => GoodsPictures.Coins(canvas, isRich: false),
        ["PackImg/MainImg/Tree2"] = static canvas => GoodsPictures.Coins(canvas, isRich: true),
        ["PackImg/MainImg/Picnic"] = GoodsPictures.Group((0, 0, 1.2f, PicnicThings.Basket), (72, 4, 0.8f, PicnicThings.Jam)),
        ["PackImg/MainImg/Tickets"] = DrawerThings.Tickets,
        ["DrawCards/Sketchbook"] = PoolThings.Sketchbook,
        ["DrawCards/Drawer"] = PoolThings.Drawer,
        ["DrawCards/Tide"] = PoolThings.Shell,
        ["DrawCards/Wind"] = PoolThings.Kite,
        ["DrawCards/Frame"] = PoolThings.GiltFrame,
        ["DrawCards/Clearance"] = PoolThings.Clearance,
    };

    public static IEnumerable<Album> Albums =>
        [
            .. SmallGoods.Albums,
            MallPictures.Album,
            PackFigureParts.Album,
            Album.Of("goods", [], s_Goods.Select(static each => new Picture(each.Key, s_Area, each.Value))),
            Album.Of(
                "cardseats",
                [],
                [new Picture("Card/Month", s_Area, CardPictures.Moon), new Picture("Card/Window", s_Area, CardPictures.Window)]
            ),
        ];

    private static void SceneryOnACloud(SKCanvas canvas)
    {
        canvas.DrawScaled(0, -14, 1.1f, ThingPictures.All["Cloud/cloud"]);
        canvas.DrawScaled(-18, -30, 1.1f, Buildings.Cottage);
        canvas.DrawScaled(46, -24, 1, Plants.PinkTree);
    }
}
