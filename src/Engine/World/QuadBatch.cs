using System.Numerics;
using System.Runtime.InteropServices;

namespace Vantry.Engine;

/// <summary>
/// Collects pictures in drawing order and draws those of one atlas page together. Pictures of many pages are mixed on the map, so a picture
/// joins an earlier run of its page if nothing between the two touches it. The batch can be drawn again as long as nothing changes.
/// </summary>
internal sealed class QuadBatch
{
    private const int c_CellsPerSide = 48;
    private const int c_MaxQuads = 16384;

    private static readonly Corners s_Corners = new();

    /// <summary>A shared batch for pictures that are collected anew in each frame.</summary>
    public static readonly QuadBatch Shared = new();

    private readonly List<Run> m_Runs = [];

    // For each cell of the area, the last run that drew into it.
    private readonly int[] m_Cells = new int[c_CellsPerSide * c_CellsPerSide];
    private SKRect m_Area;
    private int m_RunCount;

    /// <summary>The number of pictures.</summary>
    public int Count { get; private set; }

    /// <summary>Whether the batch has painters, which may look different each time.</summary>
    public bool HasPainters { get; private set; }

    /// <summary>The number of draw calls.</summary>
    public int Calls => m_RunCount;

    public void Begin(SKRect area)
    {
        for (int i = 0; i < m_RunCount; i++)
        {
            m_Runs[i].Clear();
        }

        m_Area = area;
        m_RunCount = 0;
        Count = 0;
        HasPainters = false;
        Array.Clear(m_Cells);
    }

    /// <summary>
    /// Begins to collect pictures for a form, until <see cref="Finish"/>. All forms draw them in the same space, because drivers would prepare another shader
    /// for those of several spaces that are drawn together.
    /// </summary>
    /// <returns>The transform from the canvas's present space.</returns>
    public Matrix3x2 Begin(SKCanvas canvas, SKRect area)
    {
        var shared = canvas.TotalMatrix.PostConcat(Display.View.Invert());
        canvas.Save();
        canvas.SetMatrix(Display.View);
        Begin(shared.MapRect(area));
        return new Matrix3x2(shared.ScaleX, shared.SkewY, shared.SkewX, shared.ScaleY, shared.TransX, shared.TransY);
    }

    public void Finish(SKCanvas canvas)
    {
        Draw(canvas);
        canvas.Restore();
    }

    /// <param name="matrix">The transform from the picture's own pixels, with y pointing down, to the area's space.</param>
    /// <param name="tone">See <see cref="Tone"/>.</param>
    public void Add(Sprite sprite, in Matrix3x2 matrix, SKColor color, byte tone = 0)
    {
        if (sprite.IsSkippedInWarmup)
        {
            return;
        }

        var place = sprite.Bounds;
        var quad = new Quad(
            Vector2.Transform(new Vector2(place.Left, place.Top), matrix),
            Vector2.Transform(new Vector2(place.Right, place.Top), matrix),
            Vector2.Transform(new Vector2(place.Right, place.Bottom), matrix),
            Vector2.Transform(new Vector2(place.Left, place.Bottom), matrix),
            sprite.Source,
            color
        );
        var cells = CellsOf(
            Vector2.Min(Vector2.Min(quad.A, quad.B), Vector2.Min(quad.C, quad.D)),
            Vector2.Max(Vector2.Max(quad.A, quad.B), Vector2.Max(quad.C, quad.D))
        );
        int run = LastIn(cells);
        while (run < m_RunCount && !m_Runs[run].Accepts(sprite.Page, tone))
        {
            run++;
        }

        if (run == m_RunCount)
        {
            NextRun().Begin(sprite.Page, tone);
        }

        m_Runs[run].Add(quad);
        Mark(cells, run);
        Count++;
    }

    /// <summary>Adds a thing that draws itself.</summary>
    public void Add(WorldPainter painter)
    {
        NextRun().Painter = painter;
        HasPainters = true;
        Mark(
            CellsOf(
                new Vector2(painter.WorldBounds.Left, painter.WorldBounds.Top),
                new Vector2(painter.WorldBounds.Right, painter.WorldBounds.Bottom)
            ),
            m_RunCount - 1
        );
        Count++;
    }

    public void Draw(SKCanvas canvas)
    {
        var view = canvas.TotalMatrix;
        float scale = new Vector2(view.ScaleX, view.SkewY).Length();
        for (int i = 0; i < m_RunCount; i++)
        {
            var run = m_Runs[i];
            if (run.Painter is { } painter)
            {
                painter.TryPaint(canvas);
            }
            else if (Display.Gpu == null)
            {
                DrawEach(canvas, run, scale);
            }
            else
            {
                run.Triangles.Draw(canvas, run.Page!.PaintFor(run.Tone, Sprite.SkipsMipmaps(run.Scale * scale)));
            }
        }
    }

    // Without a GPU, pictures are drawn one by one, which is faster for the processor.
    private static void DrawEach(SKCanvas canvas, Run run, float scale)
    {
        var image = run.Page!.Image;
        var view = canvas.TotalMatrix;
        var sampling = run.Page.SamplingFor(run.Scale * scale);
        foreach (var quad in run.Quads)
        {
            float width = quad.Source.Width;
            float height = quad.Source.Height;
            Vector2 right = (quad.B - quad.A) / width;
            Vector2 down = (quad.D - quad.A) / height;
            canvas.SetMatrix(view.PreConcat(new SKMatrix(right.X, down.X, quad.A.X, right.Y, down.Y, quad.A.Y, 0, 0, 1)));
            canvas.DrawImage(image, quad.Source, new SKRect(0, 0, width, height), sampling, Tone.PaintFor(quad.Color, run.Tone));
        }

        canvas.SetMatrix(view);
    }

    private Run NextRun()
    {
        if (m_RunCount == m_Runs.Count)
        {
            m_Runs.Add(new Run());
        }

        return m_Runs[m_RunCount++];
    }

    private (int Left, int Top, int Right, int Bottom) CellsOf(Vector2 low, Vector2 high)
    {
        float x = c_CellsPerSide / m_Area.Width;
        float y = c_CellsPerSide / m_Area.Height;
        return (
            Cell((low.X - m_Area.Left) * x),
            Cell((low.Y - m_Area.Top) * y),
            Cell((high.X - m_Area.Left) * x),
            Cell((high.Y - m_Area.Top) * y)
        );
        static int Cell(float place) => (int)Math.Clamp(place, 0, c_CellsPerSide - 1);
    }

    private int LastIn((int Left, int Top, int Right, int Bottom) cells)
    {
        int last = 0;
        for (int y = cells.Top; y <= cells.Bottom; y++)
        {
            for (int x = cells.Left; x <= cells.Right; x++)
            {
                last = Math.Max(last, m_Cells[y * c_CellsPerSide + x]);
            }
        }

        return last;
    }

    private void Mark((int Left, int Top, int Right, int Bottom) cells, int run)
    {
        for (int y = cells.Top; y <= cells.Bottom; y++)
        {
            m_Cells.AsSpan(y * c_CellsPerSide + cells.Left, cells.Right - cells.Left + 1).Fill(run);
        }
    }

    private readonly record struct Quad(Vector2 A, Vector2 B, Vector2 C, Vector2 D, SKRect Source, SKColor Color);

    /// <summary>The content of one draw call: pictures of one page, or one painter.</summary>
    private sealed class Run
    {
        public SpritePage? Page;
        public byte Tone;
        public WorldPainter? Painter;

        // The pictures from which the triangles were made, if they differ from the current ones.
        private List<Quad> m_Before = [];
        private readonly Triangles m_Triangles = new();
        private bool m_IsMade;

        public List<Quad> Quads { get; private set; } = [];

        /// <summary>The pictures as triangles. They are made again only if the pictures have changed, because most things stand still.</summary>
        public Triangles Triangles
        {
            get
            {
                if (!m_IsMade && !BytesOf(Quads).SequenceEqual(BytesOf(m_Before)))
                {
                    s_Corners.Fill(m_Triangles, Quads, IsTinted);
                }

                m_IsMade = true;
                return m_Triangles;
            }
        }

        /// <summary>The size of a page's pixel in the area's space, for the picture that is drawn smallest.</summary>
        public float Scale;

        /// <summary>Whether any picture is tinted or faded.</summary>
        public bool IsTinted;

        public bool Accepts(SpritePage page, byte tone) => Page == page && Tone == tone && Quads.Count < c_MaxQuads;

        public void Begin(SpritePage page, byte tone)
        {
            Page = page;
            Tone = tone;
            Scale = float.MaxValue;
            IsTinted = false;
        }

        public void Add(in Quad quad)
        {
            Quads.Add(quad);
            Scale = MathF.Min(
                Scale,
                MathF.Min((quad.B - quad.A).Length() / quad.Source.Width, (quad.D - quad.A).Length() / quad.Source.Height)
            );
            IsTinted |= quad.Color != SKColors.White;
        }

        public void Clear()
        {
            if (m_IsMade)
            {
                (Quads, m_Before) = (m_Before, Quads);
                m_IsMade = false;
            }

            Page = null;
            Painter = null;
            Quads.Clear();
        }

        private static ReadOnlySpan<byte> BytesOf(List<Quad> quads) => MemoryMarshal.AsBytes(CollectionsMarshal.AsSpan(quads));
    }

    /// <summary>Shared arrays in which triangles are made.</summary>
    private sealed class Corners
    {
        private SKPoint[] m_Places = [];
        private SKPoint[] m_Textures = [];
        private SKColor[] m_Colors = [];
        private ushort[] m_Indices = [];

        public void Fill(Triangles triangles, List<Quad> quads, bool isTinted)
        {
            int count = quads.Count * 4;
            if (m_Places.Length < count)
            {
                Grow((int)BitOperations.RoundUpToPowerOf2((uint)quads.Count));
            }

            for (int i = 0; i < quads.Count; i++)
            {
                Set(i * 4, quads[i]);
            }

            triangles.Set(
                m_Places.AsSpan(0, count),
                m_Textures.AsSpan(0, count),
                isTinted ? m_Colors.AsSpan(0, count) : default,
                m_Indices.AsSpan(0, quads.Count * 6)
            );
        }

        private void Grow(int quads)
        {
            m_Places = new SKPoint[quads * 4];
            m_Textures = new SKPoint[quads * 4];
            m_Colors = new SKColor[quads * 4];
            m_Indices = new ushort[quads * 6];
            for (int i = 0; i < m_Indices.Length; i++)
            {
                ReadOnlySpan<byte> corners = [0, 1, 2, 0, 2, 3];
                m_Indices[i] = (ushort)(i / 6 * 4 + corners[i % 6]);
            }
        }

        private void Set(int i, in Quad quad)
        {
            m_Places[i] = new SKPoint(quad.A.X, quad.A.Y);
            m_Places[i + 1] = new SKPoint(quad.B.X, quad.B.Y);
            m_Places[i + 2] = new SKPoint(quad.C.X, quad.C.Y);
            m_Places[i + 3] = new SKPoint(quad.D.X, quad.D.Y);
            var source = quad.Source;
            m_Textures[i] = new SKPoint(source.Left, source.Top);
            m_Textures[i + 1] = new SKPoint(source.Right, source.Top);
            m_Textures[i + 2] = new SKPoint(source.Right, source.Bottom);
            m_Textures[i + 3] = new SKPoint(source.Left, source.Bottom);
            m_Colors.AsSpan(i, 4).Fill(quad.Color);
        }
    }
}
