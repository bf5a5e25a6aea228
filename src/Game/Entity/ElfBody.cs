namespace Vantry.Game;

/// <summary>How every elf is built and moves. What one looks like is its skin.</summary>
public static class ElfBody
{
    public const string Idle = "Idle", Walk = "Walk", Gather = "Gather", Cute = "Cute", Sleep = "Sleep";

    public static readonly FigureData Data = new(
        [
            new("root", "", 0, 0), new("body", "root", 0, -36), new("wings", "body", -2, -32), new("hair", "head", 0, 0), new("armB", "body", 17, -36),
            new("legB", "root", 9, -38), new("legF", "root", -9, -38), new("torso", "body", 0, 0), new("head", "body", 0, -42), new("armF", "body", -18, -36)
        ],
        new(Idle, 2, "awake", new("bob", 0, 1.5f), new("head", 0, 3, 0.1f), new("hair", 0, 4, 0.2f), new("armF", 12, 5), new("armB", -12, -5), new("wings", 0, 5)),
        new(Walk, 0.7f, "awake",
            new("bob", 0, 6), new("body", 5, 2), new("head", -3, 3, 0.25f), new("hair", 0, 5, 0.4f), new("armF", 0, 38), new("armB", 0, -38), new("legF", 0, -32),
            new("legB", 0, 32)),
        new(Gather, 0.6f, "awake",
            new("bob", 0, 2), new("body", 7, 5, 0.1f), new("head", 2, 4, 0.3f), new("armB", -88, 44), new("armF", -42, 12, 0.2f), new("legF", 10, 0), new("legB", -10, 0)),
        new(Cute, 1.2f, "happy",
            new("bob", 0, 12), new("head", 0, 6, 0.2f), new("armF", 118, 14), new("armB", -118, -14), new("legF", 12, 8), new("legB", -12, -8), new("wings", 0, 12)),
        new(Sleep, 3, "asleep",
            new("root", -80, 0), new("body", 0, 1.5f), new("head", 6, 2), new("armF", 24, 2), new("armB", -20, 0), new("legF", 4, 0), new("legB", -6, 0)));

    /// <summary>The elf of a species, by the name of its pictures such as "1005".</summary>
    public static Figure Create(string species)
    {
        var figure = new Figure(Data) { Skin = new FigureSkin(Data, $"Elf/{species}") };
        figure.SetAnimation(Idle, true, 0);
        return figure;
    }
}
