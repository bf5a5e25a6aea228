using System.Numerics;

namespace Vantry.Engine;

/// <summary>
/// Collects pictures in drawing order and hands those of one atlas page to the canvas together. What was collected can be drawn again as long as
/// nothing changes.
/// </summary>
internal sealed class QuadBatch
{
    // Arrays go to the canvas whole, so there is one set for each of a few sizes; what is left over in them has no extent.
    private static readonly int[] s_Sizes = [16, 64, 256, 1024, 4096, 16384];
    private static readonly Arrays?[] s_Arrays = new Arrays?[s_Sizes.Length];

    private readonly List<Quad> m_Quads = [];
    private readonly List<Step> m_Steps = [];
    private SpritePage? m_Page;
    private float m_Gray;

    public int Count { get; private set; }

    /// <summary>Draw calls of the last picture.</summary>
    public int Calls => m_Steps.Count;

    public void Clear()
    {
        foreach (var step in m_Steps)
        {
            step.Vertices?.Dispose();
        }
        m_Steps.Clear();
        m_Quads.Clear();
        Count = 0;
    }

    /// <param name="matrix">From the picture's own pixels, y down, to the world.</param>
    public void Add(Sprite sprite, in Matrix3x2 matrix, SKColor color, float gray = 0)
    {
        if (m_Quads.Count > 0 && (sprite.Page != m_Page || gray != m_Gray) || m_Quads.Count == s_Sizes[^1])
        {
            Flush();
        }
        (m_Page, m_Gray) = (sprite.Page, gray);
        var place = sprite.Bounds;
        m_Quads.Add(new Quad(
            Vector2.Transform(new Vector2(place.Left, place.Top), matrix), Vector2.Transform(new Vector2(place.Right, place.Top), matrix),
            Vector2.Transform(new Vector2(place.Right, place.Bottom), matrix), Vector2.Transform(new Vector2(place.Left, place.Bottom), matrix),
            sprite.Source, color));
        Count++;
    }

    /// <summary>Something that draws itself comes here.</summary>
    public void Add(WorldPainter painter)
    {
        Flush();
        m_Steps.Add(new Step(null, null, 0, painter));
    }

    public void Flush()
    {
        if (m_Quads.Count == 0)
        {
            return;
        }
        int size = Array.FindIndex(s_Sizes, each => each >= m_Quads.Count);
        var arrays = s_Arrays[size] ??= new Arrays(s_Sizes[size]);
        for (int i = 0; i < m_Quads.Count; i++)
        {
            arrays.Set(i, m_Quads[i]);
        }
        arrays.Clear(m_Quads.Count);
        m_Steps.Add(new Step(SKVertices.CreateCopy(SKVertexMode.Triangles, arrays.Places, arrays.Textures, arrays.Colors, arrays.Indices), m_Page, m_Gray, null));
        m_Quads.Clear();
    }

    /// <summary>Draws what was collected; the canvas shows world space with y up.</summary>
    public void Draw(SKCanvas canvas)
    {
        for (int i = 0; i < m_Steps.Count; i++)
        {
            var step = m_Steps[i];
            if (step.Painter != null)
            {
                step.Painter.TryPaint(canvas);
            }
            else
            {
                canvas.DrawVertices(step.Vertices!, SKBlendMode.Modulate, step.Page!.PaintFor(step.Gray));
            }
        }
    }

    private readonly record struct Quad(Vector2 A, Vector2 B, Vector2 C, Vector2 D, SKRect Source, SKColor Color);

    private readonly record struct Step(SKVertices? Vertices, SpritePage? Page, float Gray, WorldPainter? Painter);

    private sealed class Arrays
    {
        public readonly SKPoint[] Places, Textures;
        public readonly SKColor[] Colors;
        public readonly ushort[] Indices;
        private int m_Used;

        public Arrays(int quads)
        {
            (Places, Textures, Colors, Indices) = (new SKPoint[quads * 4], new SKPoint[quads * 4], new SKColor[quads * 4], new ushort[quads * 6]);
            for (int i = 0; i < quads; i++)
            {
                int from = i * 4, at = i * 6;
                foreach (int corner in (ReadOnlySpan<int>)[0, 1, 2, 0, 2, 3])
                {
                    Indices[at++] = (ushort)(from + corner);
                }
            }
        }

        public void Set(int index, in Quad quad)
        {
            int i = index * 4;
            Places[i] = new SKPoint(quad.A.X, quad.A.Y);
            Places[i + 1] = new SKPoint(quad.B.X, quad.B.Y);
            Places[i + 2] = new SKPoint(quad.C.X, quad.C.Y);
            Places[i + 3] = new SKPoint(quad.D.X, quad.D.Y);
            var source = quad.Source;
            Textures[i] = new SKPoint(source.Left, source.Top);
            Textures[i + 1] = new SKPoint(source.Right, source.Top);
            Textures[i + 2] = new SKPoint(source.Right, source.Bottom);
            Textures[i + 3] = new SKPoint(source.Left, source.Bottom);
            Colors[i] = Colors[i + 1] = Colors[i + 2] = Colors[i + 3] = quad.Color;
        }

        public void Clear(int from)
        {
            if (m_Used > from)
            {
                Array.Clear(Places, from * 4, (m_Used - from) * 4);
            }
            m_Used = from;
        }
    }
}
