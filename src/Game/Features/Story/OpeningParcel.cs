/*
 * Builds the figure for a falling parcel from one table of parts and three clips named Drop, Open
 * and Rise. StoryFeature registers Create under the Effect name, so the animation is started as an
 * effect. Parts that name parcel as their parent follow its fall and tilt, while the shadow has no
 * parent and stays on the ground.
 */
namespace Vantry.Game;

/// <summary>The opening animation: a parcel falls down and opens, and an island comes out.</summary>
internal static class OpeningParcel
{
    public const string Effect = "Opening";

    /// <summary>
    /// Shared by the fall, the tilt, the squash and the shadow so that they meet at the impact: the
    /// squash starts at 0.43 and is deepest at 0.49. From 0.52 on, that second key would reach the
    /// next one at 0.56.
    /// </summary>
    private const float c_LandingTime = 0.45f;

    /// <summary>
    /// Keyframes list pairs of time and value. Each clip takes up the values at which the one
    /// before it ends, such as -1.6 for the flaps and -0.45 for the island, so change both places
    /// together or the part jumps.
    /// </summary>
    private static readonly FigureData s_Data = new(
        [
            new("shadow", "", 0, -268),
            new("light", "parcel", 0, -10),
            new("parcel", "", 0, -440),
            new("inside", "parcel", 0, 0),
            new("island", "parcel", 0, 24),
            new("front", "parcel", 0, 0),
            new("flapL", "parcel", -150, 40),
            new("flapR", "parcel", 150, 40),
            new("cord", "parcel", 0, 40),
            new("note", "parcel", 150, 150),
        ],
        new(
            "Drop",
            1.8f,
            "",
            new Keyframes("parcel.y", 0, -1000, c_LandingTime, 0, 0.58f, -70, 0.7f, 0, 0.78f, -18, 0.85f, 0),
            new Keyframes("parcel", 0, -14, c_LandingTime, 5, 0.58f, -4, 0.7f, 0),
            new Keyframes("parcel.height", c_LandingTime - 0.02f, 0, c_LandingTime + 0.04f, -0.16f, 0.56f, 0.05f, 0.7f, -0.06f, 0.8f, 0),
            new Keyframes("shadow.width", 0, -0.8f, c_LandingTime, 0),
            new Swing("island.width", -1),
            new Swing("light.width", -1),
            new Swing("note.width", -1)
        ),
        new(
            "Open",
            1.7f,
            "",
            new Keyframes("parcel", 0, 0, 0.1f, -4, 0.2f, 4, 0.3f, -3, 0.4f, 0),
            new Keyframes("cord.height", 0.3f, 0, 0.45f, -1),
            new Keyframes("flapL.width", 0.42f, 0, 0.7f, -1.9f, 0.8f, -1.6f),
            new Keyframes("flapR.width", 0.42f, 0, 0.7f, -1.9f, 0.8f, -1.6f),
            new Keyframes("light.width", 0.45f, -1, 1, -0.3f),
            new Keyframes("light.height", 0.45f, -1, 1, -0.3f),
            new Keyframes("island.width", 0.5f, -1, 0.8f, -0.45f),
            new Keyframes("island.height", 0.5f, -1, 1, -0.45f),
            new Swing("note.width", -1)
        ),
        new(
            "Rise",
            3.2f,
            "",
            new Keyframes("island.y", 0, 0, 0.35f, -330, 0.45f, -300, 0.7f, -312, 1, -300),
            new Keyframes("island.width", 0, -0.45f, 0.4f, 0.12f, 0.5f, 0.04f),
            new Keyframes("island.height", 0, -0.45f, 0.4f, 0.12f, 0.5f, 0.04f),
            new Keyframes("light.width", 0, -0.3f, 0.4f, 0.6f, 1, 0.35f),
            new Keyframes("light.height", 0, -0.3f, 0.4f, 0.6f, 1, 0.35f),
            new Keyframes("light.y", 0, 0, 0.4f, -250),
            new Swing("flapL.width", -1.6f),
            new Swing("flapR.width", -1.6f),
            new Swing("cord.height", -1),
            new Keyframes("note.width", 0.45f, -1, 0.6f, 0),
            new Keyframes("note", 0.45f, -60, 0.65f, 8)
        )
    );

    /// <summary>
    /// The figure and its skin must get the same data, because both work on its parts.
    /// </summary>
    public static FigureView Create() => new(new Figure(s_Data, new FigureSkin(s_Data, Effect))) { FigureHeight = Screen.DesignSize.Y };
}
