namespace Vantry.Game;

/// <summary>The place for the picture on the table: a pale copy, with lines between the pieces.</summary>
public sealed class JigsawMiniGameFormBoard : UINode
{
    private const int c_ColumnFactor = 100;

    private static readonly Action<SKCanvas, SKRect, PaintCache.Key> s_Paint = Paint;

    private string m_Picture = "";
    private int m_Rows = 1;

    public JigsawMiniGameFormBoard(Vector2 size)
        : base("ImgOriginal", size.X, size.Y) { }

    public int Columns { get; private set; } = 1;

    /// <summary>The table under the puzzle.</summary>
    public static Backdrop Table() =>
        new(
            "Planks",
            Theme.Wood,
            static (canvas, rect) =>
            {
                for (int i = 0; i * 96 < rect.Height; i++)
                {
                    var plank = SKRect.Create(rect.Left, rect.Top + i * 96, rect.Width, 96);
                    var color = Theme.Wood.Lighten(i % 3 * 0.06f + 0.2f);
                    canvas.DrawRect(plank, Pen.VerticalGradient(plank, color.Lighten(0.1f), color));
                    canvas.DrawLine(plank.Left, plank.Bottom, plank.Right, plank.Bottom, Pen.Line(Theme.Wood.Darken(0.25f).Fade(0.6f), 3));
                    for (int k = 0; k < 4; k++)
                    {
                        float x = (i * 173 + k * 251) % rect.Width;
                        float y = plank.Top + 20 + k * 19;
                        canvas.DrawLine(x, y, x + 90 + k * 20, y, Pen.Line(Theme.Wood.Darken(0.2f).Fade(0.25f), 3));
                    }
                }
            }
        );

    public void Show(Sprite picture, int columns, int rows)
    {
        m_Picture = picture.Name;
        Columns = columns;
        m_Rows = rows;
    }

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        var rect = Rect;
        PaintCache.Draw(
            canvas,
            rect,
            new PaintCache.Key(m_Picture, rect.Width, rect.Height, Variant: Columns * c_ColumnFactor + m_Rows, Painter: s_Paint),
            30,
            s_Paint,
            alpha
        );
    }

    private static void Paint(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        int columns = key.Variant / c_ColumnFactor;
        int rows = key.Variant % c_ColumnFactor;
        var frame = rect.Inset(-16);
        canvas.DrawRoundRect(frame.Left + 4, frame.Top + 12, frame.Width, frame.Height, 22, 22, Pen.Fill(Theme.Plum.Fade(0.25f)));
        canvas.DrawPlate(frame, 22, Theme.Frame.Lighten(0.2f), Theme.Frame, Theme.FrameDark, 4);
        canvas.DrawRect(rect, Pen.Fill(Theme.Paper));
        Sprites.Find(key.Kind)?.Draw(canvas, rect, Pen.Fill(SKColors.White.Fade(0.26f)));
        for (int i = 1; i < columns; i++)
        {
            float x = rect.Left + rect.Width * i / columns;
            canvas.DrawLine(x, rect.Top, x, rect.Bottom, Pen.Line(Theme.Frame.Fade(0.7f), 2.2f));
        }

        for (int i = 1; i < rows; i++)
        {
            float y = rect.Top + rect.Height * i / rows;
            canvas.DrawLine(rect.Left, y, rect.Right, y, Pen.Line(Theme.Frame.Fade(0.7f), 2.2f));
        }
    }
}

/// <summary>A piece with its part of the picture.</summary>
public sealed class JigsawMiniGameFormPiece(int id, Sprite picture, int columns, int rows) : UINode("Piece")
{
    private bool m_HasBorder = true;

    /// <summary>The number of the piece, from the lower left and row by row.</summary>
    public int Id => id;

    public JigsawMiniGameFormPiece Copy() => new(id, picture, columns, rows);

    public void ShowBorder(bool isShown) => m_HasBorder = isShown;

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        var rect = Rect;
        if (m_HasBorder)
        {
            PaintCache.Draw(
                canvas,
                rect,
                new PaintCache.Key("JigsawShadow", rect.Width, rect.Height),
                8,
                static (c, r, _) => c.DrawRoundRect(r.Left + 1, r.Top + 5, r.Width, r.Height, 6, 6, Pen.Fill(Theme.Plum.Fade(0.25f))),
                alpha
            );
        }

        canvas.Save();
        canvas.ClipRect(rect);
        picture.Draw(
            canvas,
            SKRect.Create(
                rect.Left - id % columns * rect.Width,
                rect.Top - (rows - 1 - id / columns) * rect.Height,
                rect.Width * columns,
                rect.Height * rows
            ),
            Pen.Faded(alpha)
        );
        canvas.Restore();
        if (m_HasBorder)
        {
            PaintCache.Draw(
                canvas,
                rect,
                new PaintCache.Key("JigsawEdge", rect.Width, rect.Height),
                4,
                static (c, r, _) =>
                {
                    c.DrawRoundRect(r.Inset(1), 5, 5, Pen.Line(SKColors.White, 3));
                    c.DrawRoundRect(r.Inset(-1), 6, 6, Pen.Line(Theme.FrameDark, 1.6f));
                },
                alpha
            );
        }
    }
}

/// <summary>A piece in the tray. A horizontal drag scrolls the tray, any other takes the piece out.</summary>
public sealed class JigsawMiniGameFormItem : UINode
{
    private readonly TouchPad m_Content;

    /// <param name="onPointerDown">Called with the position of the finger on the screen.</param>
    public JigsawMiniGameFormItem(
        JigsawMiniGameFormPiece piece,
        float width,
        Vector2 pieceSize,
        Action<JigsawMiniGameFormItem, Vector2> onPointerDown,
        Action<Vector2> onDrag,
        Action onDrop
    )
        : base("Item")
    {
        Piece = piece;
        float height = width * pieceSize.Y / pieceSize.X;
        this.Sized(width, height);
        m_Content = Add(
            new TouchPad("Content") { IsInRow = true }
                .Sized(width, height)
                .AtAnchor(0.5f, 0.5f, 0, Random.Shared.NextSingle() * 12 - 6)
        );
        m_Content.Rotated(Random.Shared.NextSingle() * 16 - 8).Add(piece.Stretched());
        m_Content.Pressed += place => onPointerDown(this, m_Content.ToWorld(place));
        m_Content.Moved += place => onDrag(m_Content.ToWorld(place));
        m_Content.Released += onDrop;
    }

    public JigsawMiniGameFormPiece Piece { get; }

    // Only the picture is hidden. The item keeps its place in the tray and the touch that it has begun.
    public void SetHide(bool isHidden) => Piece.ActiveSelf = !isHidden;
}
