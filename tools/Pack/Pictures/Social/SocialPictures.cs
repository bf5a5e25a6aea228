namespace Vantry.Packing;

/// <summary>The pictures of friends and clubs: the tree, the boats of the regatta, badges, the market and the fair.</summary>
internal static class SocialPictures
{
    // The large tree is used in only one form, and its leaves need little detail.
    private const float c_TreeDensity = 1.2f;
    private const float c_MapTreeScale = 0.33f;

    private static readonly SKRect s_TreeArea = new(-400, -920, 400, 220);
    private static readonly SKRect s_MapTreeArea = new(-136, -310, 136, 76);
    private static readonly SKRect s_BoatArea = new(-120, -140, 120, 40);
    private static readonly SKRect s_VoyageArea = new(-326, -206, 326, 206);

    public static IEnumerable<Album> Albums =>
        [
            Album.Of(
                "friendTree",
                [],
                FriendTrees
                    .Parts()
                    .Append(("can", TreeTub.Can))
                    .Select(static each => new Picture($"FriendTree/{each.Name}", s_TreeArea, each.Draw, c_TreeDensity))
            ),
            Album.Of(
                "friendTreeOnMap",
                [],
                FriendTrees
                    .Parts()
                    .Select(static each => new Picture(
                        $"Entrance/FriendTree/{each.Name}",
                        s_MapTreeArea,
                        canvas =>
                        {
                            canvas.Scale(c_MapTreeScale);
                            each.Draw(canvas);
                        }
                    ))
            ),
            Album.Of("regatta", [], RegattaBoats.Parts().Select(static each => new Picture($"Regatta/{each.Name}", s_BoatArea, each.Draw))),
            Album.Of("clubs", [], Badges()),
            Album.Of("neighbours", [], [.. Charms(), .. Buttons()]),
            FairPictures.Album,
            Album.Of("market", [], [new Picture("Activity/SocialTrade/qzhz_bg_1", s_VoyageArea, TradeRaft.Voyage, 1.25f)]),
        ];

    // A heart with a picture for each level of friendship.
    private static IEnumerable<Picture> Charms()
    {
        (SKColor Color, string Picture)[] charms =
        [
            (Colors.Rgb(0x9EDCF5), "👋"),
            (Colors.Rgb(0xA9D36A), "🍵"),
            (Colors.Rgb(0xFF9AC0), "🧁"),
            (Colors.Rgb(0xA193F0), "☂"),
            (Colors.Rgb(0xF2B84B), "🔑"),
            (Colors.Rgb(0xF2605A), "🏡"),
        ];
        for (int i = 0; i < charms.Length; i++)
        {
            var (color, picture) = charms[i];
            yield return new Picture(
                $"Friends/Gift/{i + 1}",
                UiPictures.Area,
                canvas =>
                {
                    canvas.DrawShaded(Hearts.Shape(0, 3, 24), color, 2.4f, 4);
                    canvas.DrawPath(Hearts.Shape(0, 2, 18.5f), Pen.Fill(Theme.White.Fade(0.72f)));
                    Heart.Draw(canvas, picture, 28, color, 1.4f);
                }
            );
        }
    }

    // The buttons on the map that lead to friends and clubs.
    private static IEnumerable<Picture> Buttons()
    {
        foreach (
            var (name, size, y, draw) in ((string, float, float, Action<SKCanvas>)[])
                [
                    ("MainUI/Function/FriendTree", 0.115f, 44, static canvas => FriendTrees.DrawWhole(canvas, 2)),
                    ("MainUI/Function/SocialClub", 0.62f, 24, static canvas => RegattaBoats.DrawWhole(canvas, "C")),
                    ("MainUI/Function/SocialTrade", 0.4f, 14, TradeRaft.DrawAlone),
                    ("Activity/Icon/SocialTrade", 0.54f, 18, TradeRaft.DrawAlone),
                ]
        )
        {
            yield return new Picture(
                name,
                UiPictures.Area,
                canvas =>
                    UiPictures.Sticker(
                        canvas,
                        sticker =>
                        {
                            sticker.Translate(0, y);
                            sticker.Scale(size);
                            draw(sticker);
                        }
                    )
            );
        }
    }

    private static IEnumerable<Picture> Badges()
    {
        for (int i = 0; i < ClubBadges.All.Length; i++)
        {
            var (cap, emblem) = ClubBadges.All[i];
            yield return new Picture($"SocialClub/st_sttx_{i + 1}", UiPictures.Area, canvas => ClubBadges.Badge(canvas, cap, emblem));
        }

        for (int i = 1; i <= 5; i++)
        {
            int level = i;
            yield return new Picture($"SocialClub/st_lv_bg_{level}", UiPictures.Area, canvas => ClubBadges.Plate(canvas, level));
            yield return new Picture(
                $"SocialClub/st_lv_bg_{level}b",
                UiPictures.Area,
                canvas =>
                {
                    canvas.Scale(2);
                    ClubBadges.Plate(canvas, level);
                }
            );
        }
    }
}
