namespace Vantry.Game;

/// <summary>The boat of a club in the regatta. Each league has its own boat, which rows faster in the better places.</summary>
public static class RegattaBoat
{
    public const string Effects = "GuildRank/GuildRank";

    private const float c_Height = 130;

    private static readonly string[] s_Ranks = ["Rank1", "Rank2", "Rank3", "Rank4"];

    // The boats of the leagues, which differ in the height of their masts.
    private static readonly Dictionary<string, FigureData> s_Leagues = new()
    {
        ["D"] = Build(-64),
        ["C"] = Build(-84),
        ["B"] = Build(-98),
        ["A"] = Build(-118),
    };

    /// <param name="league">The league, from "D", the lowest, to "A", the highest.</param>
    /// <param name="rank">The animation, from "Rank1", the slowest, to "Rank4".</param>
    public static FigureView Create(string league, string rank = "Rank1", float height = c_Height)
    {
        var data = s_Leagues[league];
        var figure = Figure.OfThing(data, "Regatta", "Regatta/" + league);
        figure.SetAnimation(rank, loops: true, 0);
        return new FigureView(figure, height * 1.4f, height) { FigureHeight = c_Height };
    }

    private static FigureData Build(float top) =>
        new(
            [
                new("flag", "sail", 0, top),
                new("sail", "hull", 0, -14),
                new("crew", "hull", -22, -30),
                new("hull", "", 0, -12),
                new("wake", "", 0, -10),
            ],
            [
                .. s_Ranks.Select(
                    static (name, rank) =>
                        new FigureAnimation(
                            name,
                            3 - rank * 0.5f,
                            "",
                            new Swing("hull.y", 0, 2 + rank * 0.5f),
                            new Swing("hull", -rank, 1.7f + rank * 0.5f, 0.25f),
                            new Swing("crew.y", 0, 0.7f + rank * 0.7f, 0.4f),
                            new Swing("flag", 4, 7 + rank * 2, 0.1f),
                            new Swing("sail.width", 0.02f + rank * 0.025f, 0.02f),
                            new Swing("wake.width", rank * 0.18f - 0.12f, 0.06f)
                        )
                ),
            ]
        );
}
