/*
 * Describes the chest as parts with two animations and builds figures from that one shared
 * description. AFKChestView plays Idle in a loop, switches to Open once when a chest is claimed,
 * and returns to Idle itself afterwards.
 */
namespace Vantry.Game;

/// <summary>The figure of the chest: it rattles while it is full, and stays open after it was opened.</summary>
public static class DriftboxBody
{
    public const string Idle = "Idle";
    public const string Open = "Open";

    /// <summary>
    /// All parts but the shadow hang on the box, so moving the box carries them along. The
    /// keyframes list pairs of time and value: in Open, inside.height goes from -1 at 0.42 to 0 at
    /// 0.7, so the inside unfolds just as the lid folds away.
    /// </summary>
    private static readonly FigureData s_Data = new(
        [
            new("shadow", "", 0, 0),
            new("box", "", 0, -62),
            new("inside", "box", 0, 0),
            new("light", "box", 0, -14),
            new("goods", "box", 0, 0),
            new("front", "box", 0, 0),
            new("lid", "box", 0, 0),
        ],
        new(
            Idle,
            2.6f,
            "",
            new Keyframes("box.y", 0.6f, 0, 0.66f, -7, 0.72f, 0, 0.78f, -4, 0.84f, 0),
            new Keyframes("box", 0.6f, 0, 0.66f, -3, 0.72f, 3, 0.78f, -2, 0.84f, 0),
            new Keyframes("lid.y", 0.62f, 0, 0.68f, -5, 0.74f, 0),
            new Swing("inside.height", -1),
            new Swing("light.width", -1),
            new Swing("goods.height", -1)
        ),
        new(
            Open,
            1.1f,
            "",
            new Keyframes("box.y", 0, 0, 0.22f, -22, 0.38f, 0),
            new Keyframes("box.height", 0, 0, 0.1f, -0.12f, 0.22f, 0.06f, 0.38f, -0.08f, 0.5f, 0),
            new Keyframes("lid.height", 0.3f, 0, 0.44f, -1),
            new Keyframes("inside.height", 0.42f, -1, 0.58f, 0.14f, 0.7f, 0),
            new Keyframes("light.width", 0.44f, -1, 0.7f, 0.5f, 1, 0.25f),
            new Keyframes("light.height", 0.44f, -1, 0.7f, 0.5f, 1, 0.25f),
            new Keyframes("goods.height", 0.44f, -1, 0.62f, 0.2f, 0.76f, 0),
            new Keyframes("goods.y", 0.44f, 20, 0.62f, -8, 0.76f, 0)
        )
    );

    public static Figure Create(string animation = Idle)
    {
        var figure = new Figure(s_Data, new FigureSkin(s_Data, "DriftBox"));
        // Idle loops, while a figure created with Open plays it once.
        figure.SetAnimation(animation, animation == Idle, 0);
        return figure;
    }
}
