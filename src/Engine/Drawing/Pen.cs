using static Vantry.Engine.Theme;

namespace Vantry.Engine;

/// <summary>Makes shapes from a few numbers and paints for one call, and draws every solid thing in the same way.</summary>
public static class Pen
{
    public static SKPath Shape(Action<SKPathBuilder> draw)
    {
        using var builder = new SKPathBuilder();
        draw(builder);
        return builder.Detach();
    }

    public static SKPath Oval(float x, float y, float rx, float ry) => Shape(b => b.AddOval(new SKRect(x - rx, y - ry, x + rx, y + ry)));

    public static SKPath Box(float x, float y, float w, float h, float r) => Shape(b => b.AddRoundRect(SKRect.Create(x, y, w, h), r, r));

    /// <summary>A polygon with rounded corners, from which most things are drawn.</summary>
    public static SKPath RoundedPolygon(float radius, params float[] xy) =>
        Shape(b =>
        {
            int n = xy.Length / 2;
            SKPoint At(int i) => new(xy[i % n * 2], xy[i % n * 2 + 1]);
            for (int i = 0; i < n; i++)
            {
                SKPoint corner = At(i);
                SKPoint from = At(i + n - 1);
                SKPoint to = At(i + 1);
                SKPoint Toward(SKPoint q)
                {
                    float t = MathF.Min(radius / SKPoint.Distance(corner, q), 0.5f);
                    return new SKPoint(corner.X + (q.X - corner.X) * t, corner.Y + (q.Y - corner.Y) * t);
                }

                if (i == 0)
                {
                    b.MoveTo(Toward(from));
                }
                else
                {
                    b.LineTo(Toward(from));
                }

                b.QuadTo(corner, Toward(to));
            }

            b.Close();
        });

    /// <summary>Ovals (x, y, rx, ry, ...) united into one outline, for crowns, bushes, clouds and hair.</summary>
    public static SKPath OvalUnion(params float[] ovals)
    {
        using var union = new SKPath.OpBuilder();
        var outline = new SKPath();
        for (int i = 0; i < ovals.Length; i += 4)
        {
            union.Add(Oval(ovals[i], ovals[i + 1], ovals[i + 2], ovals[i + 3]), SKPathOp.Union);
        }

        union.Resolve(outline);
        return outline;
    }

    public static SKPath Leaf(float x, float y, float length, float width, float degrees)
    {
        var leaf = Shape(b =>
        {
            b.MoveTo(0, 0);
            b.QuadTo(length * 0.45f, -width, length, 0);
            b.QuadTo(length * 0.45f, width, 0, 0);
            b.Close();
        });
        leaf.Transform(SKMatrix.CreateRotationDegrees(degrees).PostConcat(SKMatrix.CreateTranslation(x, y)));
        return leaf;
    }

    public static SKPath Star(float x, float y, float r, float waist = 0.55f, int rays = 5, float round = 0.16f)
    {
        float[] xy = new float[rays * 4];
        for (int i = 0; i < rays * 2; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.PI / rays);
            float reach = i % 2 == 0 ? r : r * waist;
            xy[i * 2] = x + sin * reach;
            xy[i * 2 + 1] = y - cos * reach;
        }

        return RoundedPolygon(r * round, xy);
    }

    /// <summary>The place of one of many scattered things, from 0 to 1 each way. They are spread evenly, but not in rows.</summary>
    /// <param name="turn">Another value gives another pattern.</param>
    public static (float X, float Y) ScatteredPoint(int number, float turn = 1.7f) =>
        (number * 0.618034f % 1, number * 0.381966f * turn % 1);

    public static SKPath Moved(this SKPath path, float dx, float dy)
    {
        var moved = new SKPath(path);
        moved.Transform(SKMatrix.CreateTranslation(dx, dy));
        return moved;
    }

    // Each thread has one paint of each kind and uses it again and again. Pass it straight to a draw call, or clone it to keep it.
    [ThreadStatic]
    private static SKPaint? t_Fill;

    [ThreadStatic]
    private static SKPaint? t_Line;

    [ThreadStatic]
    private static SKPaint? t_Shaded;

    public static SKPaint Fill(SKColor color)
    {
        t_Fill ??= new SKPaint { IsAntialias = true };
        t_Fill.Color = color;
        return t_Fill;
    }

    /// <summary>A paint for a picture that may be fading.</summary>
    public static SKPaint? Faded(float alpha) => Tone.PaintFor(SKColors.White.Fade(alpha), 0);

    public static SKPaint Line(SKColor color, float width)
    {
        t_Line ??= new SKPaint
        {
            IsAntialias = true,
            IsStroke = true,
            StrokeJoin = SKStrokeJoin.Round,
            StrokeCap = SKStrokeCap.Round,
        };
        t_Line.Color = color;
        t_Line.StrokeWidth = width;
        return t_Line;
    }

    /// <summary>A new paint for a dashed line, such as a seam or an edge to cut along. The caller disposes it.</summary>
    public static SKPaint Dashed(SKColor color, float width, float dash, float gap)
    {
        var line = Line(color, width).Clone();
        line.PathEffect = SKPathEffect.CreateDash([dash, gap], 0);
        return line;
    }

    public static SKPaint Shaded(SKShader shader)
    {
        t_Shaded ??= new SKPaint { IsAntialias = true };
        t_Shaded.Shader?.Dispose();
        t_Shaded.Shader = shader;
        return t_Shaded;
    }

    /// <summary>A gradient from the top of the rectangle to its bottom.</summary>
    public static SKPaint VerticalGradient(SKRect rect, params SKColor[] colors) =>
        Shaded(SKShader.CreateLinearGradient(new SKPoint(0, rect.Top), new SKPoint(0, rect.Bottom), colors, SKShaderTileMode.Clamp));

    public static SKPaint RadialGradient(float x, float y, float r, params SKColor[] colors) =>
        Shaded(SKShader.CreateRadialGradient(new SKPoint(x, y), r, colors, SKShaderTileMode.Clamp));

    /// <summary>A new paint with blurred edges. The caller disposes it.</summary>
    public static SKPaint Blurred(SKColor color, float blur) =>
        new()
        {
            IsAntialias = true,
            Color = color,
            MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, blur),
        };

    public static void Arc(this SKCanvas canvas, float x, float y, float r, float from, float sweep, SKColor color, float width) =>
        canvas.DrawArc(new SKRect(x - r, y - r, x + r, y + r), from, sweep, useCenter: false, Line(color, width));

    /// <summary>Draws with a moved origin and a rotation.</summary>
    public static void DrawTurned(this SKCanvas canvas, float x, float y, float degrees, Action draw)
    {
        canvas.Save();
        canvas.Translate(x, y);
        canvas.RotateDegrees(degrees);
        draw();
        canvas.Restore();
    }

    /// <summary>Draws a shape with a dark outline in its own tone, a body lit from above, a light rim at the upper left and a dark one opposite.</summary>
    public static void DrawShaded(this SKCanvas canvas, SKPath path, SKColor color, float edge = 2, float rim = 3)
    {
        if (edge > 0)
        {
            canvas.DrawPath(path, Line(color.Darken(0.55f), edge * 2));
        }

        canvas.DrawPath(path, VerticalGradient(path.Bounds, color.Lighten(0.16f), color, color.Darken(0.1f)));
        if (rim <= 0)
        {
            return;
        }

        canvas.Save();
        canvas.ClipPath(path, SKClipOperation.Intersect, antialias: true);
        canvas.Save();
        canvas.ClipPath(path.Moved(-rim * 0.7f, -rim), SKClipOperation.Difference, antialias: true);
        canvas.DrawColor(color.Darken(0.4f).Fade(0.32f), SKBlendMode.SrcOver);
        canvas.Restore();
        canvas.ClipPath(path.Moved(rim * 0.6f, rim * 0.8f), SKClipOperation.Difference, antialias: true);
        canvas.DrawColor(White.Fade(0.42f), SKBlendMode.SrcOver);
        canvas.Restore();
    }
}
