using System.Runtime.InteropServices;

namespace Vantry.Engine;

/// <summary>
/// The triangles of pictures from one page, which are drawn together. They change in each frame in which something walks, and <see cref="SKVertices"/>
/// would create several objects for the garbage collector each time.
/// </summary>
internal sealed unsafe partial class Triangles
{
    private const string c_Library = "libSkiaSharp";

    private nint m_Handle;

    ~Triangles() => Free();

    /// <param name="colors">Empty if all pictures are drawn as they were painted.</param>
    public void Set(
        ReadOnlySpan<SKPoint> places,
        ReadOnlySpan<SKPoint> textures,
        ReadOnlySpan<SKColor> colors,
        ReadOnlySpan<ushort> indices
    )
    {
        Free();
        fixed (
            SKPoint* place = places,
                texture = textures
        )
        fixed (SKColor* color = colors)
        fixed (ushort* index = indices)
        {
            m_Handle = sk_vertices_make_copy(SKVertexMode.Triangles, places.Length, place, texture, color, indices.Length, index);
        }
    }

    public void Draw(SKCanvas canvas, SKPaint paint)
    {
        sk_canvas_draw_vertices(canvas.Handle, m_Handle, SKBlendMode.Modulate, paint.Handle);
        GC.KeepAlive(this);
    }

    private void Free()
    {
        if (m_Handle != 0)
        {
            sk_vertices_unref(m_Handle);
            m_Handle = 0;
        }
    }

    [LibraryImport(c_Library)]
    private static partial nint sk_vertices_make_copy(
        SKVertexMode mode,
        int count,
        SKPoint* places,
        SKPoint* textures,
        SKColor* colors,
        int indexCount,
        ushort* indices
    );

    [LibraryImport(c_Library)]
    private static partial void sk_canvas_draw_vertices(nint canvas, nint vertices, SKBlendMode mode, nint paint);

    [LibraryImport(c_Library)]
    private static partial void sk_vertices_unref(nint vertices);
}
