/*
 * Defines one skeleton with its animations for all elves and builds figures from it. The figures
 * share Data, and Create gives each its own skin, chosen by species, so a change to a bone or a
 * movement here affects every elf.
 */
namespace Vantry.Game;

/// <summary>How every elf is built and moves. What one looks like is its skin.</summary>
public static class ElfBody
{
    /// <summary>
    /// These names are the keys of the animations in Data. UIEntityItem falls back to Idle for
    /// names a figure lacks, so Idle has to stay among them.
    /// </summary>
    public const string Idle = "Idle", Walk = "Walk", Gather = "Gather", Cute = "Cute", Sleep = "Sleep";

    /// <summary>
    /// Each bone gives its name, its parent and its place relative to that parent: head is at -42
    /// from body, which is at -36 from root, so -78 in all. Parents needn't come first, as hair
    /// shows. Pillow, blanket and dream have no parent, so the turn of root in Sleep doesn't carry
    /// them along. In Walk, arms and legs have opposite signs front and back, which makes them
    /// swing against each other.
    /// </summary>
    public static readonly FigureData Data = new(
        [
            new("pillow", "", 0, 0), new("root", "", 0, 0), new("body", "root", 0, -36), new("wings", "body", -2, -32), new("hair", "head", 0, 0),
            new("armB", "body", 17, -36), new("legB", "root", 9, -38), new("legF", "root", -9, -38), new("torso", "body", 0, 0), new("head", "body", 0, -42),
            new("armF", "body", -18, -36), new("blanket", "", 0, 0), new("dream", "", 0, 0)
        ],
        new(Idle, 2, "awake",
            new Hops("root.y", 1.5f), new Swing("head", 0, 3, 0.1f), new Swing("hair", 0, 4, 0.2f), new Swing("armF", 12, 5), new Swing("armB", -12, -5),
            new Swing("wings", 0, 5)) { Blink = ("head", "asleep", 0.94f) },
        new(Walk, 0.7f, "awake",
            new Hops("root.y", 6), new Swing("body", 5, 2), new Swing("head", -3, 3, 0.25f), new Swing("hair", 0, 5, 0.4f), new Swing("armF", 0, 38),
            new Swing("armB", 0, -38), new Swing("legF", 0, -32), new Swing("legB", 0, 32)),
        new(Gather, 0.6f, "awake",
            new Hops("root.y", 2), new Swing("body", 7, 5, 0.1f), new Swing("head", 2, 4, 0.3f), new Swing("armB", -88, 44), new Swing("armF", -42, 12, 0.2f),
            new Swing("legF", 10), new Swing("legB", -10)),
        new(Cute, 1.2f, "happy",
            new Hops("root.y", 12), new Swing("head", 0, 6, 0.2f), new Swing("armF", 118, 14), new Swing("armB", -118, -14), new Swing("legF", 12, 8),
            new Swing("legB", -12, -8), new Swing("wings", 0, 12)),
        new(Sleep, 3, "asleep",
            new Swing("root", -80), new Swing("root.x", 75), new Swing("body", 0, 1.5f), new Swing("head", 6, 2), new Swing("armF", 24, 2), new Swing("armB", -20),
            new Swing("legF", 4), new Swing("legB", -6), new Swing("dream.y", 0, 5)));

    /// <summary>The elf of a species, by the name of its pictures such as "1005".</summary>
    public static Figure Create(string species)
    {
        // Expects the bare species: EntityTemplates cuts "Elf/" off the entity's name and it is
        // put back here, so "1005" becomes "Elf/1005".
        var figure = new Figure(Data, new FigureSkin(Data, "Bed", $"Elf/{species}"));
        // Started here so that a figure placed on a map without further calls already moves.
        figure.SetAnimation(Idle, true, 0);
        return figure;
    }
}
