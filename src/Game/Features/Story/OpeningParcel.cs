namespace Vantry.Game;

/// <summary>The opening animation: a parcel falls down and opens, and an island comes out.</summary>
internal static class OpeningParcel
{
    public const string Effect = "Opening";

    private const float c_Landing = 0.45f;

    private static readonly FigureData s_Data = new(
        [
            new("shadow", "", 0, -268), new("light", "parcel", 0, -10), new("parcel", "", 0, -440), new("inside", "parcel", 0, 0),
            new("island", "parcel", 0, 24), new("front", "parcel", 0, 0), new("flapL", "parcel", -150, 40), new("flapR", "parcel", 150, 40),
            new("cord", "parcel", 0, 40), new("note", "parcel", 150, 150)
        ],
        new("Drop", 1.8f, "",
            new Keys("parcel.y", 0, -1000, c_Landing, 0, 0.58f, -70, 0.7f, 0, 0.78f, -18, 0.85f, 0), new Keys("parcel", 0, -14, c_Landing, 5, 0.58f, -4, 0.7f, 0),
            new Keys("parcel.height", c_Landing - 0.02f, 0, c_Landing + 0.04f, -0.16f, 0.56f, 0.05f, 0.7f, -0.06f, 0.8f, 0),
            new Keys("shadow.width", 0, -0.8f, c_Landing, 0), new Swing("island.width", -1), new Swing("light.width", -1), new Swing("note.width", -1)),
        new("Open", 1.7f, "",
            new Keys("parcel", 0, 0, 0.1f, -4, 0.2f, 4, 0.3f, -3, 0.4f, 0), new Keys("cord.height", 0.3f, 0, 0.45f, -1),
            new Keys("flapL.width", 0.42f, 0, 0.7f, -1.9f, 0.8f, -1.6f), new Keys("flapR.width", 0.42f, 0, 0.7f, -1.9f, 0.8f, -1.6f),
            new Keys("light.width", 0.45f, -1, 1, -0.3f), new Keys("light.height", 0.45f, -1, 1, -0.3f),
            new Keys("island.width", 0.5f, -1, 0.8f, -0.45f), new Keys("island.height", 0.5f, -1, 1, -0.45f), new Swing("note.width", -1)),
        new("Rise", 3.2f, "",
            new Keys("island.y", 0, 0, 0.35f, -330, 0.45f, -300, 0.7f, -312, 1, -300), new Keys("island.width", 0, -0.45f, 0.4f, 0.12f, 0.5f, 0.04f),
            new Keys("island.height", 0, -0.45f, 0.4f, 0.12f, 0.5f, 0.04f), new Keys("light.width", 0, -0.3f, 0.4f, 0.6f, 1, 0.35f),
            new Keys("light.height", 0, -0.3f, 0.4f, 0.6f, 1, 0.35f), new Keys("light.y", 0, 0, 0.4f, -250), new Swing("flapL.width", -1.6f),
            new Swing("flapR.width", -1.6f), new Swing("cord.height", -1), new Keys("note.width", 0.45f, -1, 0.6f, 0), new Keys("note", 0.45f, -60, 0.65f, 8)));

    public static FigureView Create() => new(new Figure(s_Data, new FigureSkin(s_Data, Effect))) { FigureHeight = Screen.Design.Y };
}
