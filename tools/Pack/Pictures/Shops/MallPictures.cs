using static Vantry.Engine.Pen;
using static Vantry.Engine.Theme;
using static Vantry.Packing.Fittings;

namespace Vantry.Packing;

/// <summary>The mall: a market under an umbrella on the quay.</summary>
internal static class MallPictures
{
    private const float c_FloorY = 96;

    private static readonly SKRect s_Hall = new(-450, -320, 450, 320);

    public static Album Album =>
        new("mall", "", static sheet => sheet.Paint("PackageShopBig/ffsc_bg_1", s_Hall, 1.25f, Hall)) { IsBackground = true };

    private static void Hall(SKCanvas canvas)
    {
        Harbour(canvas);
        Quay(canvas);
        Chest(canvas, -448, 112, 3, 5);
        canvas.DrawScaled(-352, -128, 0.74f, SillThings.HatBox);
        canvas.DrawScaled(-420, -128, 0.62f, SillThings.Teapot);
        Stack(canvas);
        Umbrella(canvas);
        Lamps(canvas);
        foreach (var (from, width) in ((float, float)[])[(-400, 90), (-230, 150), (20, 70)])
        {
            using var beam = RoundedPolygon(1, from, -320, from + width, -320, from + width * 2.1f + 260, 320, from + width + 130, 320);
            canvas.DrawPath(beam, VerticalGradient(s_Hall, White.Fade(0.34f), White.Fade(0)));
        }
    }

    private static void Harbour(SKCanvas canvas)
    {
        canvas.DrawRect(
            s_Hall,
            VerticalGradient(new SKRect(0, -220, 0, 60), Colors.Rgb(0x8FDCEB), Colors.Rgb(0xD9F4EC), Colors.Rgb(0xFFF6DA))
        );
        canvas.DrawCircle(-150, -70, 240, RadialGradient(-150, -70, 240, White, Lamp.Lighten(0.6f).Fade(0.6f), White.Fade(0)));
        foreach (var (x, y, size) in ((float, float, float)[])[(-190, -70, 0.9f), (60, -104, 1.1f), (300, -60, 0.8f)])
        {
            using var cloud = OvalUnion(
                x - 60 * size,
                y,
                40 * size,
                18 * size,
                x - 18 * size,
                y - 15 * size,
                38 * size,
                28 * size,
                x + 34 * size,
                y - 2,
                42 * size,
                20 * size
            );
            canvas.DrawPath(cloud, VerticalGradient(cloud.Bounds, White, White.Fade(0.35f)));
        }

        foreach (
            var (x, thing, size) in ((float, Action<SKCanvas>, float)[])
                [
                    (-236, Plants.Hill, 0.95f),
                    (-96, Plants.Hill, 0.7f),
                    (-214, Buildings.Lighthouse, 0.8f),
                    (-150, Buildings.Cottage, 0.55f),
                    (-110, Plants.AppleTree, 0.55f),
                ]
        )
        {
            canvas.SaveLayer();
            canvas.DrawScaled(x, 14, size, thing);
            canvas.DrawColor(Colors.Rgb(0xCDEFEF).Fade(0.42f), SKBlendMode.SrcATop);
            canvas.Restore();
        }

        canvas.DrawRect(-450, 6, 900, 100, VerticalGradient(new SKRect(0, 6, 0, c_FloorY), Sea.Lighten(0.5f), Sea));
        var random = new Random(3);
        for (int i = 0; i < 60; i++)
        {
            float x = random.Next(-450, 450);
            float y = random.Next(12, 92);
            float width = 8 + (y - 6) * 0.3f;
            canvas.DrawLine(x - width, y, x + width, y, Line(Foam.Fade(0.7f), 2.4f));
        }

        Ship(canvas);
    }

    // The ship that brings the goods.
    private static void Ship(SKCanvas canvas) =>
        canvas.DrawScaled(
            110,
            70,
            1.25f,
            static canvas =>
            {
                canvas.DrawOval(4, 3, 106, 9, Fill(SeaDeep.Fade(0.45f)));
                foreach (
                    var (x, y, color) in ((float, float, SKColor)[])
                        [(-66, -54, Coral), (-38, -54, Mint), (-52, -76, Gold), (44, -54, Lilac)]
                )
                {
                    canvas.DrawShaded(Box(x, y, 27, 21, 3), color, 2, 3);
                    canvas.DrawLine(x + 13.5f, y + 1, x + 13.5f, y + 20, Line(Cream, 3));
                }

                canvas.DrawShaded(Box(-4, -84, 42, 54, 7), Cream, 2.2f, 4);
                canvas.DrawShaded(Box(4, -112, 19, 30, 4), Stop, 2.2f, 3);
                canvas.DrawRect(4, -105, 19, 6, Fill(Cream));
                canvas.DrawCircle(8, -66, 6, Fill(Calm.Darken(0.2f)));
                canvas.DrawCircle(26, -66, 6, Fill(Calm.Darken(0.2f)));
                canvas.DrawShaded(RoundedPolygon(14, -104, -36, 104, -36, 78, 3, -76, 3), Title, 2.6f, 5);
                canvas.DrawLine(-92, -26, 94, -26, Line(Cream, 5));
            }
        );

    private static void Quay(SKCanvas canvas)
    {
        var wood = Colors.Rgb(0xE6B27A);
        canvas.DrawRect(
            -450,
            c_FloorY,
            900,
            230,
            VerticalGradient(new SKRect(0, c_FloorY, 0, 320), wood.Lighten(0.24f), wood, wood.Darken(0.06f))
        );
        for (int i = -14; i <= 14; i++)
        {
            canvas.DrawLine(i * 40, c_FloorY, i * 96, 320, Line(wood.Darken(0.2f).Fade(0.55f), 3));
        }

        var random = new Random(8);
        for (int i = 0; i < 30; i++)
        {
            float t = random.NextSingle();
            float y = c_FloorY + 14 + t * t * 200;
            float x = (random.Next(-13, 13) + 0.5f) * (40 + (y - c_FloorY) * 0.25f);
            canvas.DrawLine(x - 12, y, x + 12, y, Line(wood.Darken(0.2f).Fade(0.4f), 3));
        }

        canvas.DrawOval(-60, 206, 290, 58, Fill(White.Fade(0.3f)));
        canvas.DrawShaded(Box(-470, c_FloorY - 11, 940, 20, 7), wood.Darken(0.12f), 2.6f, 4);
        for (float x = -210; x < 460; x += 150)
        {
            // Pencils serve as bollards
            canvas.DrawShaded(Box(x - 11, c_FloorY - 46, 22, 50, 7), Gold, 2.4f, 4);
            canvas.DrawShaded(Box(x - 11, c_FloorY - 52, 22, 13, 5), Pink, 2, 2);
        }

        using var rope = Shape(b =>
        {
            b.MoveTo(-210, c_FloorY - 26);
            for (float x = -210; x < 450; x += 150)
            {
                b.QuadTo(x + 75, c_FloorY + 8, x + 150, c_FloorY - 26);
            }
        });
        canvas.DrawPath(rope, Line(Wood.Darken(0.45f), 8));
        canvas.DrawPath(rope, Line(Cream.Darken(0.06f), 4));
    }

    /// <summary>A shop of stacked matchboxes with drawers.</summary>
    private static void Chest(SKCanvas canvas, float left, float foot, int columns, int rows)
    {
        const float w = 66;
        const float h = 46;
        SKColor[] papers = [Coral, Mint, Gold, Blue, Lilac];
        canvas.DrawOval(left + columns * w / 2 + 20, foot + 4, columns * w * 0.6f, 20, Fill(Plum.Fade(0.24f)));
        canvas.DrawShaded(Box(left - 8, foot - rows * h - 12, columns * w + 16, rows * h + 16, 9), Wood, 3, 5);
        for (int i = 0; i < columns * rows; i++)
        {
            float x = left + i % columns * w;
            float y = foot - (i / columns + 1) * h;
            var color = papers[(i * 3 + i / columns) % papers.Length].Lighten(0.12f);
            bool isOpen = i is 4 or 8 or 12;
            canvas.DrawRoundRect(x + 3, y + 3, w - 6, h - 6, 4, 4, Fill(SoilDeep));
            if (isOpen)
            {
                string thing = i switch
                {
                    4 => "🧦",
                    8 => "🧵",
                    _ => "🟤",
                };
                canvas.DrawScaled(x + w / 2, y + h - 14, 0.5f, Paintings.Find(thing)!);
                canvas.DrawShaded(Box(x - 2, y + h - 23, w + 4, 23, 5), color, 2.4f, 4);
            }
            else
            {
                canvas.DrawShaded(Box(x + 3, y + 3, w - 6, h - 6, 5), color, 2, 3);
                canvas.DrawRoundRect(x + 15, y + 10, w - 30, 9, 3, 3, Fill(Cream.Fade(0.85f)));
            }

            canvas.DrawShaded(Oval(x + w / 2, y + h - 12, 6, 6), Cream, 1.8f, 2);
        }
    }

    private static void Stack(SKCanvas canvas)
    {
        canvas.DrawOval(350, 122, 150, 20, Fill(Plum.Fade(0.22f)));
        canvas.DrawScaled(372, 112, 1.3f, SillThings.Books);
        canvas.DrawScaled(286, 122, 0.95f, SillThings.Jar);
        canvas.DrawScaled(238, 128, 0.62f, DrawerThings.RedSpool);
        canvas.DrawScaled(420, 134, 0.8f, ShoreThings.Parcel);
    }

    /// <summary>The umbrella from below. Its panels meet above the sign, and its edge has scallops.</summary>
    private static void Umbrella(SKCanvas canvas)
    {
        const int panels = 11;
        static SKPoint Rim(float i)
        {
            float t = i / panels * 2 - 1;
            return new SKPoint(t * 560, -172 - t * t * 78);
        }

        for (int i = 0; i < panels; i++)
        {
            SKPoint from = Rim(i);
            SKPoint to = Rim(i + 1);
            var color = i % 2 == 0 ? Coral.Lighten(0.14f) : Cream;
            using var panel = Shape(b =>
            {
                b.MoveTo(0, -620);
                b.LineTo(from);
                b.QuadTo((from.X + to.X) / 2, (from.Y + to.Y) / 2 + 44, to.X, to.Y);
                b.Close();
            });
            canvas.DrawPath(panel.Moved(0, 12), Fill(Plum.Fade(0.12f)));
            canvas.DrawPath(panel, Line(Coral.Darken(0.5f), 5));
            // Sunlight shines through the cloth, most of all near its edge.
            canvas.DrawPath(panel, VerticalGradient(new SKRect(0, -330, 0, -170), color.Darken(0.22f), color, color.Lighten(0.36f)));
            using var hem = Shape(b =>
            {
                b.MoveTo(from.X, from.Y - 13);
                b.QuadTo((from.X + to.X) / 2, (from.Y + to.Y) / 2 + 28, to.X, to.Y - 13);
            });
            canvas.DrawPath(hem, Line(i % 2 == 0 ? Cream.Fade(0.85f) : Coral.Lighten(0.2f), 3.4f));
        }

        for (int i = 0; i <= panels; i++)
        {
            var tip = Rim(i);
            canvas.DrawLine(0, -620, tip.X, tip.Y, Line(Wood.Darken(0.4f), 8));
            canvas.DrawLine(0, -620, tip.X, tip.Y, Line(Wood.Lighten(0.3f), 4));
            canvas.DrawShaded(Oval(tip.X, tip.Y + 2, 8, 8), Gold, 2, 2);
        }
    }

    private static void Lamps(SKCanvas canvas)
    {
        foreach (
            var (x, y, color) in ((float, float, SKColor)[])[(-306, -118, Gold), (-204, -96, Mint), (204, -96, Pink), (306, -118, Gold)]
        )
        {
            canvas.DrawLine(x, y - 92, x, y - 20, Line(Wood.Darken(0.4f), 3));
            canvas.DrawCircle(x, y, 62, RadialGradient(x, y, 62, Lamp.Lighten(0.4f).Fade(0.9f), Lamp.Fade(0.3f), Lamp.Fade(0)));
            canvas.DrawShaded(Oval(x, y, 23, 20), color.Lighten(0.3f), 2.4f, 4);
            foreach (float width in (float[])[9, 17])
            {
                canvas.DrawOval(x, y, width, 19, Line(color.Darken(0.2f).Fade(0.55f), 1.8f));
            }

            canvas.DrawShaded(Box(x - 9, y - 24, 18, 7, 3), Wood, 1.8f, 1);
            canvas.DrawShaded(Box(x - 7, y + 17, 14, 6, 3), Wood, 1.8f, 1);
        }
    }
}
