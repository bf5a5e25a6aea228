using System.Globalization;
using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;

namespace Vantry.Packing;

/// <summary>
/// The clothes of the player's figure. Each piece covers some parts of the body, and is drawn over the pieces below it. Its joints are those of elves.
/// </summary>
internal static class Clothes
{
    private static readonly SKColor s_Ink = ElfFaces.Lashes;
    private static readonly string[] s_Faces = ["awake", "happy", "asleep"];

    private static readonly SKRect s_Area = new(-110, -170, 110, 130);
    private static readonly SKRect s_IconArea = new(-90, -90, 90, 90);

    /// <summary>The albums of clothes, one for each suit, because its pieces are mostly worn together.</summary>
    public static IEnumerable<Album> Albums(TsvRow[] clothes) =>
        clothes
            .GroupBy(static row => row["name"][..4])
            .Select(static suit =>
                Album.Of(
                    "clothes" + suit.Key,
                    suit,
                    from row in suit
                    from part in PartsOf(row["look"])
                    select new Picture($"Cloth/{row["name"]}/{part.Part}", s_Area, part.Draw)
                )
            )
            .Append(
                Album.Of(
                    "ClothItem",
                    clothes,
                    clothes
                        .Where(static row => !row["look"].Contains(','))
                        .Select(static row => new Picture($"ClothItem/{row["name"]}", s_IconArea, canvas => Icon(canvas, row["look"])))
                )
            );

    /// <param name="look">One or more pieces as a row describes them, such as "coat 5A8FC7/FFF9E1".</param>
    public static IEnumerable<(string Part, Action<SKCanvas> Draw)> PartsOf(string look) => look.Split(", ").SelectMany(PartsOfPiece);

    private static IEnumerable<(string Part, Action<SKCanvas> Draw)> PartsOfPiece(string piece)
    {
        string[] words = piece.Split(' ', '/');
        switch (words[0])
        {
            case "skin":
                var skin = Dress(Color(1));
                return
                [
                    ("skull", canvas => ElfParts.Skull(canvas, skin)),
                    ("handF", canvas => ElfParts.Hand(canvas, skin)),
                    ("handB", canvas => ElfParts.Hand(canvas, skin)),
                    .. s_Faces.Select(face => ($"head/{face}", (Action<SKCanvas>)(canvas => Face(canvas, face, words[2], skin.Skin)))),
                ];
            case "hair":
                var hair = Dress(default) with { Hair = Color(1), Cut = words[2] };
                return [("hair", canvas => ElfParts.BackHair(canvas, hair)), ("fringe", canvas => ElfParts.Fringe(canvas, hair))];
            case "shoes":
                Action<SKCanvas> shoe = canvas => Shoe(canvas, Color(1), words[2]);
                return [("shoeF", shoe), ("shoeB", shoe)];
            case "hat":
                var hat = Dress(default) with { Hat = words[1], Top = Color(2), Trim = Color(3), Hair = Color(3) };
                return [("hat", Trimmed(canvas => ElfHats.Draw(canvas, hat), 4))];
            case "tool":
                return [("tool", canvas => ElfTools.Draw(canvas, words[1]))];
            default:
                var wear = Dress(default) with { Wear = words[0], Top = Color(1), Trim = Color(2) };
                return
                [
                    ("torso", Trimmed(canvas => ElfParts.Torso(canvas, wear), 3)),
                    ("armF", canvas => ElfParts.Sleeve(canvas, wear)),
                    ("armB", canvas => ElfParts.Sleeve(canvas, wear)),
                    ("legF", canvas => ElfParts.Leg(canvas, wear)),
                    ("legB", canvas => ElfParts.Leg(canvas, wear)),
                ];
        }

        // The last word of a garment or hat may name a trim.
        Action<SKCanvas> Trimmed(Action<SKCanvas> draw, int index)
        {
            if (words.Length <= index)
            {
                return draw;
            }

            string trim = ClothTrims.HasTrim(words[index])
                ? words[index]
                : throw new FormatException($"Nothing is trimmed with '{words[index]}'.");
            return canvas =>
            {
                draw(canvas);
                ClothTrims.Draw(canvas, trim);
            };
        }

        SKColor Color(int index) => Colors.Rgb(uint.Parse(words[index], NumberStyles.HexNumber, CultureInfo.InvariantCulture));
    }

    // Draws a single piece as large as its picture allows.
    private static void Icon(SKCanvas canvas, string piece)
    {
        var parts = PartsOf(piece).ToDictionary(static part => part.Part, static part => part.Draw);
        switch (piece.Split(' ')[0])
        {
            case "skin":
                Put(1.3f, 0, 60, "skull", "head/awake");
                break;
            case "hair":
                Put(1.12f, 0, 56, "hair", "fringe");
                break;
            case "shoes":
                Put(2.5f, 9, -28, "shoeB");
                Put(2.5f, -25, -16, "shoeF");
                break;
            case "hat":
                // High hats are moved down to fit.
                Put(
                    1.38f,
                    0,
                    piece.Split(' ')[1] switch
                    {
                        "pointed" => 158,
                        "top" => 146,
                        _ => 138,
                    },
                    "hat"
                );
                break;
            case "tool":
                canvas.DrawTurned(44, -48, 42, () => Put(1.75f, 0, 0, "tool"));
                break;
            default:
                canvas.DrawTurned(36, -44, -26, () => Put(1.9f, 0, 0, "armB"));
                Put(1.9f, 0, 26, "torso");
                canvas.DrawTurned(-30, -44, 16, () => Put(1.9f, 0, 0, "armF"));
                break;
        }

        void Put(float size, float x, float y, params ReadOnlySpan<string> names)
        {
            canvas.Save();
            canvas.Translate(x, y);
            canvas.Scale(size);
            foreach (string name in names)
            {
                parts[name](canvas);
            }

            canvas.Restore();
        }
    }

    private static ElfDress Dress(SKColor skin) => new(skin, default, "", "", default, default, "", "");

    private static void Shoe(SKCanvas canvas, SKColor color, string kind)
    {
        switch (kind)
        {
            case "boots" or "wellies":
                canvas.DrawShaded(RoundedPolygon(5, -9, 10, 8, 10, 9, 22, 15, 27, 15, 36, -9, 36), color, 2.4f, 2);
                canvas.DrawShaded(Box(-10, 8, 20, 6, 3), color.Lighten(0.3f), 1.8f, 1);
                break;
            case "pointed":
                canvas.DrawShaded(RoundedPolygon(5, -9, 23, 8, 22, 24, 18, 18, 36, -9, 36), color, 2.4f, 2);
                break;
            case "clogs":
                canvas.DrawShaded(Box(-10, 22, 24, 15, 7), color, 2.4f, 2);
                canvas.DrawLine(-7, 33, 11, 33, Line(color.Darken(0.3f), 2.4f));
                break;
            default:
                canvas.DrawShaded(Box(-9, 23, 21, 13, 6), color, 2.4f, 2);
                break;
        }
    }

    private static void Face(SKCanvas canvas, string mood, string kind, SKColor skin)
    {
        ElfFaces.Draw(canvas, mood);
        switch (kind)
        {
            case "flour":
                canvas.DrawOval(4, -24, 6, 4, Fill(White.Fade(0.9f)));
                canvas.DrawOval(-24, -28, 5, 3.4f, Fill(White.Fade(0.8f)));
                break;
            case "drops":
                canvas.DrawPath(RoundedPolygon(3, -27, -34, -23, -25, -27, -20, -31, -25), Fill(Calm));
                canvas.DrawPath(RoundedPolygon(3, 31, -27, 34, -19, 31, -14, 27, -19), Fill(Calm));
                break;
            case "sleepy" when mood == "awake":
                foreach (float x in (float[])[-14, 20])
                {
                    canvas.DrawRect(x - 9, -45, 18, 11, Fill(skin));
                    canvas.DrawLine(x - 8, -34, x + 8, -34, Line(s_Ink, 3));
                }

                break;
            case "whiskers":
                canvas.DrawShaded(Leaf(4, -21, 21, 10, 24), Wood.Darken(0.35f), 1.8f, 1);
                canvas.DrawShaded(Leaf(2, -21, 21, 10, 156), Wood.Darken(0.35f), 1.8f, 1);
                break;
            case "paint":
                canvas.DrawOval(-25, -24, 6, 5, Fill(Stop));
                canvas.DrawOval(30, -23, 4, 5, Fill(Title));
                break;
            case "freckles":
                foreach (var (x, y) in ((float, float)[])[(-28, -24), (-22, -21), (-26, -18), (26, -24), (32, -21), (28, -18)])
                {
                    canvas.DrawCircle(x, y, 1.7f, Fill(skin.Darken(0.35f)));
                }

                break;
            case "bubbles":
                foreach (var (x, y, size) in ((float, float, float)[])[(-27, -15, 5), (-19, -10, 3.4f), (30, -13, 4.4f)])
                {
                    canvas.DrawCircle(x, y, size, Fill(White.Fade(0.75f)));
                    canvas.DrawCircle(x, y, size, Line(Calm.Fade(0.8f), 1.4f));
                }

                break;
            case "spectacles":
                foreach (float x in (float[])[-14, 20])
                {
                    canvas.DrawCircle(x, -32, 13, Fill(White.Fade(0.25f)));
                    canvas.DrawCircle(x, -32, 13, Line(s_Ink, 2.6f));
                }

                canvas.DrawLine(-1, -33, 7, -33, Line(s_Ink, 2.6f));
                break;
            case "blush":
                canvas.DrawOval(-25, -21, 9, 6, Fill(Stop.Fade(0.45f)));
                canvas.DrawOval(29, -21, 9, 6, Fill(Stop.Fade(0.45f)));
                break;
        }
    }
}
