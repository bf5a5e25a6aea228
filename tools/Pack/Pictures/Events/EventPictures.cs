namespace Vantry.Packing;

/// <summary>Pictures of events besides their scenes: balls, prizes of the claw, places in rankings, and levels of minigames.</summary>
internal static class EventPictures
{
    private const string c_BallFolder = "Activity/MatchSuperEleven/Small/";
    private const string c_PrizePrefix = "Activity/ClawMachine/wwj_wwjl_jl_";
    private const string c_LevelPrefix = "ZarIrIzezaZov/zthd_yyxz_bg_";

    // The rows of balls scale the pictures to a ball's radius. The last five balls have larger pictures.
    private const float c_SmallBallRadius = 58;
    private const float c_LargeBallRadius = 88;
    private const float c_BoxDensity = 2.7f;
    private const int c_SmallBalls = 6;
    private const int c_Places = 4;
    private const int c_FirstLevel = 4;
    private const int c_Pillows = 3;

    private static readonly SKRect s_BoxArea = new(-90, -74, 90, 90);
    private static readonly SKRect s_LanternArea = new(-75, 0, 75, 222);

    public static Album Album =>
        Album.Of(
            "events",
            [],
            [
                .. Sleepers.All.Select(
                    static (ball, i) =>
                        new Picture(
                            $"{c_BallFolder}{i + 1}",
                            UiPictures.Area,
                            canvas =>
                                canvas.DrawScaled(
                                    0,
                                    0,
                                    (i < c_SmallBalls ? c_SmallBallRadius : c_LargeBallRadius) / (Sleepers.Radius + 3),
                                    ball
                                )
                        )
                ),
                .. Cushions.All.Select(static (cushion, i) => new Picture($"{c_PrizePrefix}{i + 1}", UiPictures.Area, cushion)),
                .. Cushions.Levels.Select(
                    static (color, i) =>
                        new Picture($"{c_LevelPrefix}{i + c_FirstLevel}", UiPictures.Area, canvas => Cushions.Level(canvas, color))
                ),
                .. Enumerable
                    .Range(1, c_Places)
                    .SelectMany(static place =>
                        (Picture[])[Place("Rank/gg_pm_", place, 1), Place("Activity/RankList/Small/lbzx_pm_", place, 0.86f)]
                    ),
                new("Event/Podium", new SKRect(-160, -125, 160, 16), EventThings.Podium),
                new("Event/Hat", new SKRect(-90, -120, 90, 30), TravelThings.Hat),
                new("Event/Moth", UiPictures.Area, Souvenirs.Moth),
                .. Enumerable
                    .Range(0, Lanterns.Count)
                    .Select(static kind => new Picture(
                        $"Event/Lantern{kind + 1}",
                        s_LanternArea,
                        canvas => canvas.DrawScaled(0, 0, 0.5f, lantern => Lanterns.Draw(lantern, kind))
                    )),
                // The box is the main picture of its page, so it needs a high density.
                .. DriftBox.Parts.Select(static part => new Picture(
                    $"DriftBox/{part.Key}",
                    s_BoxArea,
                    part.Value,
                    part.Key is "light" or "shadow" ? 1 : c_BoxDensity
                )),
            ]
        );

    /// <summary>The pillows that the claw can win. The game loads their pictures from an address, so each is a file of its own.</summary>
    public static IEnumerable<(string File, byte[] Picture)> Pillows =>
        Cushions
            .All.Take(c_Pillows)
            .Select(
                static (cushion, i) =>
                {
                    using var picture = SheetPainting.Paint(UiPictures.Area, Sprites.Scale, cushion);
                    using var file = picture.Encode(SKEncodedImageFormat.Png, 100);
                    return ($"Pictures/Pillow{i + 1}.png", file.ToArray());
                }
            );

    private static Picture Place(string name, int place, float size) =>
        new($"{name}{place}", UiPictures.Area, canvas => canvas.DrawScaled(0, 0, size, rosette => Rosettes.Draw(rosette, place)));
}
