/*
 * Draws a floor, a left wall and a right wall for each room as separate pictures. They share one
 * area and one origin, so they fit together when laid over each other. At projects floor cells and
 * heights to the screen, and floors and trays are built from its points. Wall instead skews the
 * canvas once, after which Pattern, Panels and Furnish work on a flat rectangle with x from its
 * left end and y negative upwards from the floor. The index into s_Rooms selects the colours and
 * also the flooring, wallpaper and furniture.
 */
using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;
using static Vantry.Packing.Fittings;

namespace Vantry.Packing;

/// <summary>
/// The rooms of the hut, open to the front like those of a dollhouse. Their origin is the near corner of the floor, which has 24 cells along each side,
/// as in the game.
/// </summary>
internal static class RoomPictures
{
    // The size of a wall on the screen, and other lengths, in pixels
    private const float c_WallWidth = 204.8f;
    /// <summary>
    /// Shared by the projected faces and the flat wall rectangle, which must meet at the same upper
    /// edge.
    /// </summary>
    private const float c_WallHeight = 150;
    private const float c_TrayHeight = 26;
    private const float c_Density = 1.5f;
    private const float c_CellsPerSide = 24;

    /// <summary>
    /// Must hold the tallest and lowest points of all three parts: the back of the walls reaches up
    /// to about -363, the tray down to about 34, before outlines.
    /// </summary>
    private static readonly SKRect s_Area = new(-240, -390, 240, 80);

    /// <summary>
    /// The position is the room's index, and the picture names count from 1. A further entry would
    /// also need its own branches below: as it stands, it would take the planks of room 1, the
    /// wallpaper of room 2 and the default furniture on both walls.
    /// </summary>
    private static readonly (SKColor Paper, SKColor Panel, SKColor Floor, SKColor Hoop)[] s_Rooms =
    [
        (Colors.Rgb(0xFFE6CF), Cream, Colors.Rgb(0xE9B983), Coral),
        (Colors.Rgb(0xD9D6FA), Colors.Rgb(0xF4F1FF), Colors.Rgb(0xC9A284), Blue),
        (Colors.Rgb(0xFFF3D6), Colors.Rgb(0xBFE8DA), Colors.Rgb(0xFFF9EC), Mint.Darken(0.1f)),
    ];

    public static Album Album => Album.Of("rooms", [], All());

    private static IEnumerable<Picture> All()
    {
        for (int i = 0; i < s_Rooms.Length; i++)
        {
            // The drawers run later and would share the loop variable, which by then is past the
            // last room. The copy gives each its own index.
            int room = i;
            yield return new Picture($"Room/floor{room + 1}", s_Area, canvas => Floor(canvas, room), c_Density);
            yield return new Picture($"Room/left{room + 1}", s_Area, canvas => Wall(canvas, room, isRight: false), c_Density);
            yield return new Picture($"Room/right{room + 1}", s_Area, canvas => Wall(canvas, room, isRight: true), c_Density);
        }
    }

    /// <summary>
    /// One cell is 8.53 pixels across and half of that up. With 24 cells, (24, 0) lands at (204.8,
    /// -102.4), (24, 24) at (0, -204.8) and (0, 24) at (-204.8, -102.4). A positive "up" lifts the
    /// point, a negative one sinks it below the floor.
    /// </summary>
    private static SKPoint At(float x, float y, float up = 0) =>
        new((x - y) * c_WallWidth / c_CellsPerSide, -(x + y) * c_WallWidth / 2 / c_CellsPerSide - up);

    private static SKPath Face(params SKPoint[] corners) => Shape(b => b.AddPoly(corners, close: true));

    // The floor is a tray with a painted hoop, like the ground of Cloudrow.
    private static void Floor(SKCanvas canvas, int room)
    {
        var (_, _, color, hoop) = s_Rooms[room];
        const float rim = 0.9f;
        const float foot = 2.6f;
        // The foot comes first, set in by 2.6 cells. Its upper 4 pixels reach behind the tray
        // above, which hides the joint.
        Tray(canvas, foot, c_CellsPerSide - foot, -c_TrayHeight - 20, -c_TrayHeight + 4, Wood.Darken(0.2f), default);
        // The default colour for the hoop, as in the call before, means none; this tray gets the
        // room's own.
        Tray(canvas, -rim, c_CellsPerSide + rim, -c_TrayHeight, 0, Wood.Lighten(0.12f), hoop);
        using var floor = Face(At(0, 0), At(c_CellsPerSide, 0), At(c_CellsPerSide, c_CellsPerSide), At(0, c_CellsPerSide));
        // The outline goes below the filling, which covers its inner half; 2 of the 4 pixels stay
        // visible.
        canvas.DrawPath(floor, Line(color.Darken(0.45f), 4));
        canvas.DrawPath(floor, VerticalGradient(floor.Bounds, color.Darken(0.06f), color.Lighten(0.16f)));
        canvas.Save();
        // Planks run past the floor's edges and the shade is wider than its place, so both rely on
        // this clip.
        canvas.ClipPath(floor, SKClipOperation.Intersect, antialias: true);
        if (room == 2)
        {
            Tiles(canvas, Colors.Rgb(0x9FDCCB));
        }
        else
        {
            Planks(canvas, color, room == 0);
        }

        // The shade along the walls
        foreach (
            var (a, b) in ((SKPoint, SKPoint)[])
                [(At(0, c_CellsPerSide), At(c_CellsPerSide, c_CellsPerSide)), (At(c_CellsPerSide, c_CellsPerSide), At(c_CellsPerSide, 0))]
        )
        {
            // Half of the stroke lies beyond the floor and is clipped, which leaves 8 pixels of
            // shade and its blur along the wall.
            using var shade = Blurred(Plum.Fade(0.3f), 8);
            shade.IsStroke = true;
            shade.StrokeWidth = 16;
            canvas.DrawLine(a, b, shade);
        }

        canvas.Restore();
    }

    private static void Tray(SKCanvas canvas, float from, float to, float low, float high, SKColor color, SKColor hoop)
    {
        // The silhouette of the whole box: its left, near and right corners below, then right, far
        // and left above. The near upper corner lies inside and is not part of it.
        using var body = Solids.Polygon(
            7,
            At(from, to, low),
            At(from, from, low),
            At(to, from, low),
            At(to, from, high),
            At(to, to, high),
            At(from, to, high)
        );
        canvas.DrawPath(body, Line(color.Darken(0.55f), 5));
        canvas.Save();
        canvas.ClipPath(body, SKClipOperation.Intersect, antialias: true);
        // Fills the whole body in the light tone of the top. The two front faces then cover the
        // rest, so the top needs no face of its own.
        canvas.DrawPath(body, Fill(color.Lighten(0.3f)));
        foreach (bool isRight in (bool[])[false, true])
        {
            // Runs from left to right on the screen on both sides: on the left one from the left
            // corner to the near corner, on the right one from there to the right corner.
            SKPoint Along(float part, float up) =>
                isRight ? At(from + (to - from) * part, from, up) : At(from, to + (from - to) * part, up);
            var side = isRight ? color.Darken(0.15f) : color.Lighten(0.05f);
            using var face = Face(Along(0, low), Along(1, low), Along(1, high), Along(0, high));
            canvas.DrawPath(face, VerticalGradient(face.Bounds, side.Lighten(0.1f), side, side.Darken(0.12f)));
            if (hoop == default)
            {
                continue;
            }

            // An even number lets the colours alternate around the near corner: the left side ends
            // with Cream and the right one starts with the hoop's colour.
            const int fields = 12;
            for (int i = 0; i < fields; i++)
            {
                var paint = i % 2 == 0 ? hoop : Cream;
                using var field = Face(
                    Along((float)i / fields, low + 7),
                    Along((i + 1f) / fields, low + 7),
                    Along((i + 1f) / fields, low + 18),
                    Along((float)i / fields, low + 18)
                );
                canvas.DrawPath(field, Fill(isRight ? paint.Darken(0.14f) : paint));
            }

            // The gold lines come after the fields and lie one pixel outside their band, so they
            // cover its edges.
            foreach (float up in (float[])[low + 6, low + 19])
            {
                canvas.DrawLine(Along(0, up), Along(1, up), Line(isRight ? Gold.Darken(0.2f) : Gold, 2.4f));
            }
        }

        canvas.Restore();
    }

    private static void Planks(SKCanvas canvas, SKColor color, bool isUpRight)
    {
        const float wide = 2;
        // Fixed seeds give the same boards on each run. The order of the random calls matters too:
        // one more call would change all boards after it.
        var random = new Random(isUpRight ? 3 : 8);
        // Swaps the axes, so that one loop lays the boards along either side of the floor.
        SKPoint Place(float along, float across) => isUpRight ? At(along, across) : At(across, along);
        for (float across = 0; across < c_CellsPerSide; across += wide)
        {
            // A random start staggers the joints. With 5 the boards of a row start at -5, 3, 11
            // and 19; the last ends at 27 and is cut by the clip in Floor.
            for (float along = -random.Next(8); along < c_CellsPerSide; along += 8)
            {
                using var plank = Face(
                    Place(along, across),
                    Place(along + 8, across),
                    Place(along + 8, across + wide),
                    Place(along, across + wide)
                );
                // Up to 14 percent lighter or darker than the floor, and not quite opaque, so that
                // the floor's gradient shines through.
                canvas.DrawPath(plank, Fill(color.BlendRgb(random.Next(2) == 0 ? White : Plum, random.NextSingle() * 0.14f).Fade(0.75f)));
                canvas.DrawPath(plank, Line(color.Darken(0.24f).Fade(0.8f), 1.2f));
            }
        }
    }

    private static void Tiles(SKCanvas canvas, SKColor color)
    {
        for (int x = 0; x < c_CellsPerSide; x += 3)
        {
            // Each second column starts 3 cells later: x = 0 gives 0, 6, 12, 18 and x = 3 gives 3,
            // 9, 15, 21. The gaps show the floor's own colour, which makes a checkerboard.
            for (int y = x / 3 % 2 * 3; y < c_CellsPerSide; y += 6)
            {
                using var tile = Face(At(x, y), At(x + 3, y), At(x + 3, y + 3), At(x, y + 3));
                canvas.DrawPath(tile, Fill(color.Fade(0.8f)));
            }
        }
    }

    private static void Wall(SKCanvas canvas, int room, bool isRight)
    {
        var (paper, panel, _, _) = s_Rooms[room];
        const float all = c_CellsPerSide;
        // The wall is one cell thick, outward from the floor, so the floor keeps its 24 cells.
        const float back = c_CellsPerSide + 1;
        var edge = panel.Darken(0.06f);
        // The upper side of the wall, and its visible end
        using var top = isRight
            ? Face(At(all, 0, c_WallHeight), At(all, all, c_WallHeight), At(back, back, c_WallHeight), At(back, 0, c_WallHeight))
            : Face(At(0, all, c_WallHeight), At(all, all, c_WallHeight), At(back, back, c_WallHeight), At(0, back, c_WallHeight));
        // The end that faces the viewer is at the near end of each wall: at y = 0 on the right, at
        // x = 0 on the left.
        using var end = isRight
            ? Face(At(all, 0), At(back, 0), At(back, 0, c_WallHeight), At(all, 0, c_WallHeight))
            : Face(At(0, all), At(0, back), At(0, back, c_WallHeight), At(0, all, c_WallHeight));
        foreach (
            var (face, color) in ((SKPath, SKColor)[])[(end, isRight ? edge.Darken(0.2f) : edge.Lighten(0.1f)), (top, edge.Lighten(0.4f))]
        )
        {
            canvas.DrawPath(face, Line(panel.Darken(0.5f), 4));
            canvas.DrawPath(face, Fill(color));
        }

        // The left end of the wall's lower edge: the far corner of the room for the right wall,
        // the left corner for the left one.
        var corner = isRight ? At(all, all) : At(0, all);
        canvas.Save();
        // Must come before the skew, which then leans the wall about this corner.
        canvas.Translate(corner.X, corner.Y);
        // A slope of one half matches the floor: over 204.8 pixels the lower edge falls or rises
        // by 102.4, just as far as At goes. Upright lines stay upright.
        canvas.Skew(0, isRight ? 0.5f : -0.5f);
        var wall = new SKRect(0, -c_WallHeight, c_WallWidth, 0);
        // Drawn before the clip, which would cut off the outer half of the line.
        canvas.DrawRect(wall, Line(panel.Darken(0.5f), 4));
        canvas.Save();
        canvas.ClipRect(wall);
        canvas.DrawRect(wall, VerticalGradient(wall, isRight ? paper.Lighten(0.25f) : paper, isRight ? paper : paper.Darken(0.07f)));
        // The panels cover the lower part of the wallpaper, and the shade after them darkens both.
        Pattern(canvas, room);
        Panels(canvas, panel, isRight);
        // Shade in the far corner where the walls meet, which is x = 0 on the right wall and the
        // other end on the left. It fades out within 46 pixels, and Clamp keeps the rest clear.
        canvas.DrawRect(
            wall,
            Shaded(
                SKShader.CreateLinearGradient(
                    new SKPoint(isRight ? 0 : c_WallWidth, 0),
                    new SKPoint(isRight ? 46 : c_WallWidth - 46, 0),
                    [Plum.Fade(0.22f), Plum.Fade(0)],
                    SKShaderTileMode.Clamp
                )
            )
        );
        // Lifts only the clip. The skew stays for the furniture, which may stick out over the
        // wall's edges.
        canvas.Restore();
        Furnish(canvas, room, isRight);
        canvas.Restore();
    }

    private static void Pattern(SKCanvas canvas, int room)
    {
        if (room == 0)
        {
            // The last stripe starts at 204, so the clip in Wall leaves just 0.8 pixels of it.
            for (float x = 6; x < c_WallWidth; x += 22)
            {
                canvas.DrawRect(x, -c_WallHeight, 10, c_WallHeight, Fill(Coral.Lighten(0.3f).Fade(0.3f)));
            }

            return;
        }

        for (int row = 0; row < 6; row++)
        {
            // Odd rows are shifted by 13, half the spacing, so that the motifs sit between those
            // of the row above.
            for (float x = row % 2 * 13 + 8; x < c_WallWidth; x += 26)
            {
                // Rows lie at -136, -116 and so on to -36; the last one disappears behind the
                // panels.
                float y = -c_WallHeight + 14 + row * 20;
                if (room == 1)
                {
                    using var star = Star(x, y, 5, 0.5f, 5, 0);
                    canvas.DrawPath(star, Fill(White.Fade(0.85f)));
                }
                else
                {
                    canvas.DrawCircle(x, y, 2.6f, Fill(Coral.Lighten(0.2f).Fade(0.6f)));
                    canvas.DrawPath(Leaf(x, y + 3, 7, 3, 60), Fill(Green.Lighten(0.2f).Fade(0.7f)));
                }
            }
        }
    }

    private static void Panels(SKCanvas canvas, SKColor panel, bool isRight)
    {
        const float high = 44;
        // The left wall is a little darker throughout, as if the light came from that side.
        panel = isRight ? panel : panel.Darken(0.07f);
        var boards = new SKRect(0, -high, c_WallWidth, 0);
        canvas.DrawRect(boards, VerticalGradient(boards, panel.Lighten(0.3f), panel));
        // 12.8 divides the wall into 16 equal boards.
        for (float x = 12.8f; x < c_WallWidth; x += 12.8f)
        {
            canvas.DrawLine(x, -high, x, 0, Line(panel.Darken(0.14f), 1.4f));
        }

        // The rail on top of the panels, the skirting at the floor and the moulding under the
        // upper edge, as offset and height.
        foreach (var (y, h) in ((float, float)[])[(-high - 3, 6), (-8, 8), (-c_WallHeight, 7)])
        {
            canvas.DrawRect(0, y, c_WallWidth, h, Fill(panel.Lighten(0.5f)));
            canvas.DrawLine(0, y + h, c_WallWidth, y + h, Line(panel.Darken(0.25f), 1.4f));
        }
    }

    // Draws the furniture on the walls. The floor stays free for the player's own.
    private static void Furnish(SKCanvas canvas, int room, bool isRight)
    {
        // Positions are pixels on the flat wall, so y = 0 puts a door on the floor. Windows come
        // before their curtains, which hang over them.
        switch (room, isRight)
        {
            case (0, false):
                canvas.DrawTurned(104, -58, 0, () => Window(canvas, 26, 56, Cream, default, Pink));
                Curtains(canvas, 104, -122, 42, 66, Coral);
                Frame(canvas, 34, -104, 15, 18, Blue, Gold);
                Frame(canvas, 176, -98, 13, 13, Pink, Cream);
                break;
            case (0, true):
                canvas.DrawTurned(138, 0, 0, () => Door(canvas, 25, 96, Title, Wood));
                Clock(canvas, 62, -104);
                Frame(canvas, 30, -76, 11, 13, Green, Gold);
                break;
            case (1, false):
                canvas.DrawTurned(100, -66, 0, () => Window(canvas, 27, 54, White, bend: 0.5f));
                Curtains(canvas, 100, -126, 44, 70, Blue);
                Frame(canvas, 32, -92, 12, 15, Lilac, White);
                break;
            case (1, true):
                canvas.DrawTurned(42, 0, 0, () => Door(canvas, 24, 94, Blue, White));
                Shelf(canvas, 138, -78, 46, hasBooks: true);
                Flags(canvas, 84, 196, -128);
                break;
            case (2, false):
                Shelf(canvas, 62, -84, 44, hasBooks: false);
                Pans(canvas, 156, -116);
                break;
            // Meant for the right wall of the last room, but it takes any pair not listed above.
            default:
                canvas.DrawTurned(70, -58, 0, () => Window(canvas, 28, 52, White, Green.Lighten(0.2f), Coral));
                canvas.DrawTurned(160, 0, 0, () => Door(canvas, 23, 92, Coral, White));
                break;
        }
    }

    private static void Curtains(SKCanvas canvas, float x, float top, float half, float length, SKColor color)
    {
        // The side mirrors the curtain about x. With a half width of 42 its inner edge runs from
        // 24 at the top to 34 at the tie and 38 at the foot.
        foreach (int side in (int[])[-1, 1])
        {
            canvas.DrawShaded(
                RoundedPolygon(
                    5,
                    x + side * half,
                    top,
                    x + side * (half - 18),
                    top,
                    x + side * (half - 8),
                    top + length * 0.6f,
                    x + side * (half - 4),
                    top + length,
                    x + side * (half + 5),
                    top + length
                ),
                color,
                1.8f,
                2.4f
            );
            canvas.DrawShaded(Box(x + side * (half - 3) - 6, top + length * 0.6f - 2, 12, 5, 2), Gold, 1.2f, 1);
        }

        // The rod comes last, as it hides the upper ends of the curtains.
        canvas.DrawShaded(Box(x - half - 8, top - 4, half * 2 + 16, 6, 3), Wood, 1.6f, 1.6f);
    }

    /// <summary>
    /// The point is the centre, and w and h are half sizes. Both must exceed 4, or the border
    /// leaves no room for the picture.
    /// </summary>
    private static void Frame(SKCanvas canvas, float x, float y, float w, float h, SKColor color, SKColor frame)
    {
        canvas.DrawRect(x - w + 3, y - h + 4, w * 2, h * 2, Fill(Plum.Fade(0.2f)));
        canvas.DrawShaded(Box(x - w, y - h, w * 2, h * 2, 3), frame, 1.8f, 2);
        using var picture = Box(x - w + 4, y - h + 4, w * 2 - 8, h * 2 - 8, 1);
        canvas.DrawPath(picture, VerticalGradient(picture.Bounds, color.Lighten(0.5f), color.Lighten(0.1f)));
        canvas.Save();
        // The hill's centre lies on the frame's lower edge, so the clip must keep it inside the
        // picture.
        canvas.ClipPath(picture, SKClipOperation.Intersect, antialias: true);
        canvas.DrawCircle(x + w * 0.3f, y - h * 0.25f, w * 0.22f, Fill(Buy));
        canvas.DrawOval(x - w * 0.2f, y + h, w, h * 0.8f, Fill(Green));
        canvas.Restore();
    }

    private static void Clock(SKCanvas canvas, float x, float y)
    {
        canvas.DrawShaded(Oval(x, y, 16, 16), Wood, 2, 2.4f);
        canvas.DrawShaded(Oval(x, y, 11.5f, 11.5f), Cream, 1.4f, 1);
        canvas.DrawLine(x, y, x, y - 8, Line(Ink, 2));
        canvas.DrawLine(x, y, x + 6, y + 2, Line(Ink, 2));
        // The pendulum starts at the rim of the case, and its bob covers the lower end of the rod.
        canvas.DrawLine(x, y + 16, x, y + 30, Line(Gold.Darken(0.2f), 2));
        canvas.DrawShaded(Oval(x, y + 32, 4.6f, 4.6f), Gold, 1.4f, 1.4f);
    }

    private static void Shelf(SKCanvas canvas, float x, float y, float half, bool hasBooks)
    {
        SKColor[] colors = [Coral, Blue, Gold, Green, Lilac, Pink];
        int i = 0;
        // The upper limit keeps the last piece on the board: with x = 62 and half = 44, jars start
        // at 24, 41, 58, 75 and 92, and the last ends at 105 of 106.
        for (float at = x - half + 6; at < x + half - 8; at += hasBooks ? 8 : 17, i++)
        {
            var color = colors[i % colors.Length];
            // Book heights vary without chance: i * 5 % 9 gives 0, 5, 1, 6, 2, so 20, 25, 21, 26,
            // 22, and never more than 28.
            float h = hasBooks ? 20 + i * 5 % 9 : 18;
            canvas.DrawShaded(Box(at, y - h, hasBooks ? 7 : 13, h, hasBooks ? 1.6f : 4), hasBooks ? color : Pane.Lighten(0.4f), 1.4f, 1.4f);
            if (!hasBooks)
            {
                canvas.DrawRect(at + 2, y - 10, 9, 8, Fill(color));
                canvas.DrawShaded(Box(at + 1, y - h - 3, 11, 5, 2), Wood, 1.2f, 1);
            }
        }

        canvas.DrawShaded(Box(x - half, y, half * 2, 6, 2), Wood.Lighten(0.1f), 1.8f, 1.6f);
        foreach (float at in (float[])[x - half + 8, x + half - 12])
        {
            canvas.DrawShaded(RoundedPolygon(1, at, y + 6, at + 5, y + 6, at, y + 15), Wood.Darken(0.15f), 1.4f, 1);
        }
    }

    private static void Pans(SKCanvas canvas, float x, float y)
    {
        canvas.DrawShaded(Box(x - 34, y, 68, 5, 2), Wood, 1.6f, 1.4f);
        int i = 0;
        foreach (var (at, r) in ((float, float)[])[(-23, 9), (0, 11.5f), (23, 8)])
        {
            // The handle ends where the pan's upper edge begins, whatever its radius, so the pans
            // hang at one height.
            canvas.DrawLine(x + at, y + 5, x + at, y + 20, Line(Plum, 3.4f));
            canvas.DrawShaded(Oval(x + at, y + 20 + r, r, r), i++ == 1 ? Copper : Stone.Darken(0.1f), 1.8f, 2.4f);
        }
    }

    private static void Flags(SKCanvas canvas, float from, float to, float y)
    {
        SKColor[] colors = [Coral, Buy, Mint, Pink, Blue];
        // A parabola that is 0 at both ends and sags by 11 pixels in the middle.
        SKPoint Place(float part) => new(from + (to - from) * part, y + 44 * part * (1 - part));
        // Eighths are exact as floats, so this gives 8 flags from 0 to 0.875, and part * 8 is a
        // whole number for the colour.
        for (float part = 0; part < 0.98f; part += 0.125f)
        {
            SKPoint a = Place(part + 0.015f);
            SKPoint b = Place(part + 0.11f);
            canvas.DrawShaded(
                RoundedPolygon(1, a.X, a.Y, b.X, b.Y, (a.X + b.X) / 2, (a.Y + b.Y) / 2 + 13),
                colors[(int)(part * 8) % colors.Length],
                1.2f,
                1
            );
            // Drawn after its flag, so that the string runs over the flag's upper edge.
            canvas.DrawLine(Place(part), Place(part + 0.125f), Line(SoilDeep, 1.6f));
        }
    }
}
