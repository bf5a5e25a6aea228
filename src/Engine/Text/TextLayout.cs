using System.Numerics;

namespace Vantry.Engine;

public readonly record struct TextStyle(float Size, SKColor Color)
{
    /// <summary>The colour of the outline. Transparent means none.</summary>
    public SKColor Outline { get; init; }

    /// <summary>The width of the outline. 0 means one that suits the size.</summary>
    public float OutlineWidth { get; init; }

    /// <summary>The colour of a plate behind words that are drawn over scenery. Transparent means none.</summary>
    public SKColor Background { get; init; }

    /// <summary>The colour of the line below each line of text. Transparent means none.</summary>
    public SKColor Underline { get; init; }

    /// <summary>0 is left, 0.5 centred, 1 right.</summary>
    public float Align { get; init; }

    /// <summary>The height of a line, relative to the size of the text.</summary>
    public float LineSpacing { get; init; } = 1.3f;

    /// <summary>Whether lines that are too long are broken. Otherwise the text is made smaller.</summary>
    public bool Wraps { get; init; }

    /// <summary>The smallest factor by which a text is shrunk. If it is still too long, it exceeds its box.</summary>
    public float MinScale { get; init; } = 0.5f;
}

/// <summary>A text that is broken into lines and ready to be drawn many times.</summary>
public sealed class TextLayout : IDisposable
{
    private const string c_NeverFirst = "\u00A0，。！？、；：）》」』】〉”’…—·～~,.!?;:)]}%％℃°";
    private const string c_NeverLast = "\u00A0（《「『【〈“‘([{#$￥¥";

    // Where a reader pauses, and what may stand behind such a mark in the same line.
    private const string c_SentenceEnds = "。！？….!?";
    private const string c_PauseMarks = "，；：,;:";
    private const string c_BehindPause = " \"'）》」』】〉”’)]";

    // The part of a first line that has to stay if it ends at a pause.
    private const float c_ShortestFirst = 0.33f;

    // How many letters of a long word go down so that no mark begins a line.
    private const int c_MostTaken = 3;

    private const float c_MinReadableSize = 16;
    private const float c_MinWidthRatio = 0.8f;
    private const float c_PlateEdge = 10;

    // The least height of a line, relative to the size of its letters, if the box is low.
    private const float c_MinLineSpacing = 1;
    private const float c_MinParagraphSpacing = 1.12f;

    private const float c_MinOutlinePixels = 1.3f;

    // The height on the screen from which on letters of many strokes can be bolder.
    private const float c_MinDensePixels = 24;

    // What an outline is widened to at most, relative to the size of its letters. A wider one would fill them.
    private const float c_MaxOutlineRatio = 0.15f;

    private readonly List<Run> m_Runs = [];

    // The start of each line on its baseline, and its width.
    private readonly List<Vector3> m_Bars = [];
    private TextStyle m_Style;
    private float m_WidthScale;
    private float m_LineSpacing;
    private bool m_IsDense;

    /// <summary>The size of the whole text, in the units of its style.</summary>
    public Vector2 Size { get; private set; }

    /// <summary>The font size that is used, which is smaller than the style's if the text had to shrink.</summary>
    public float FontSize { get; private set; }

    public int LineCount { get; private set; }

    /// <summary>Whether the text has two lines, and the first ends where a reader pauses.</summary>
    public bool IsPartedAtPause { get; private set; }

    /// <summary>Lays a text out in a box. Without limits it takes the space that it needs.</summary>
    public void Set(string text, TextStyle style, float maxWidth = float.PositiveInfinity, float maxHeight = float.PositiveInfinity)
    {
        Clear();
        m_Style = style;
        m_WidthScale = 1;
        m_IsDense = IsDense(text);
        FontSize = style.Size;
        if (text.Length == 0)
        {
            Size = default;
            LineCount = 0;
            IsPartedAtPause = false;
            return;
        }

        var letters = LettersOf(text, style.Color);
        if (style.Background.Alpha == 0 && PaperInk.IsPaper(style.Outline))
        {
            DarkenForPaper(letters);
        }

        List<Line> lines;
        float width;
        while (true)
        {
            lines = Break(letters, FontSize, style.Wraps ? maxWidth : float.PositiveInfinity);
            width = lines.Max(line => line.Width);
            m_LineSpacing = SpacingWithin(maxHeight, lines.Count);
            float height = lines.Count * FontSize * m_LineSpacing;
            // Rounding may add half a pixel.
            if (width <= maxWidth + 0.5f && height <= maxHeight + 0.5f || FontSize <= style.Size * style.MinScale)
            {
                break;
            }

            float fit = style.Wraps ? 0.94f : Math.Clamp(Math.Min(maxWidth / width, maxHeight / height), 0.5f, 0.98f);
            FontSize = MathF.Max(FontSize * fit, style.Size * style.MinScale);
        }

        // Narrow letters are easier to read than small ones, so the text is also squeezed.
        if (!style.Wraps && FontSize < MathF.Min(c_MinReadableSize, style.Size) && c_MinReadableSize * c_MinLineSpacing <= maxHeight + 1)
        {
            m_WidthScale = MathF.Max(FontSize / c_MinReadableSize, c_MinWidthRatio);
            FontSize /= m_WidthScale;
            lines = Break(letters, FontSize, float.PositiveInfinity);
            width = lines.Max(line => line.Width) * m_WidthScale;
            m_LineSpacing = SpacingWithin(maxHeight, lines.Count);
        }

        LineCount = lines.Count;
        IsPartedAtPause = LineCount == 2 && (c_SentenceEnds + c_PauseMarks).Contains(MarkBefore(letters, lines[1].Start));
        Size = new Vector2(width, lines.Count * FontSize * m_LineSpacing);
        Build(letters, lines);
    }

    /// <summary>Draws the text into a box that begins at (x, y), in the middle of the box's height.</summary>
    public void Draw(SKCanvas canvas, float x, float y, float boxWidth, float boxHeight, float alpha = 1)
    {
        float top = y + (boxHeight - Size.Y) / 2;
        float left = x + (boxWidth - Size.X) * m_Style.Align;
        if (m_Style.Background.Alpha > 0 && LineCount > 0)
        {
            float round = Size.Y / LineCount / 2;
            canvas.DrawRoundRect(
                left - c_PlateEdge,
                top,
                Size.X + c_PlateEdge * 2,
                Size.Y,
                round,
                round,
                Pen.Fill(m_Style.Background.Fade(alpha))
            );
        }

        if (m_WidthScale < 1)
        {
            canvas.Save();
            canvas.Translate(left, 0);
            canvas.Scale(m_WidthScale, 1);
            left = 0;
        }

        foreach (var bar in m_Bars)
        {
            float thickness = MathF.Max(1, FontSize / 11);
            canvas.DrawRect(left + bar.X, top + bar.Y + FontSize * 0.14f, bar.Z, thickness, Pen.Fill(m_Style.Underline.Fade(alpha)));
        }

        bool hasOutline = m_Style.Outline.Alpha > 0;
        if (hasOutline)
        {
            // The letters cover the inner half of the outline, so it is drawn at twice its width.
            float thickness = OutlineWidthOn(canvas) * 2;
            foreach (var run in m_Runs)
            {
                if (!run.IsEmoji)
                {
                    canvas.DrawText(
                        run.Blob,
                        left + run.X,
                        top + run.Y + FontSize * 0.05f,
                        Pen.Line(m_Style.Outline.Fade(alpha), thickness)
                    );
                }
            }
        }

        // Letters get a thin outline in their own colour with round joins, which makes a plain font look friendlier. Small Chinese and Korean ones
        // would clot by it.
        bool swells = (!hasOutline || FontSize > 28) && (!m_IsDense || FontSize * ScaleOf(canvas) > c_MinDensePixels);
        foreach (var run in m_Runs)
        {
            if (swells && !run.IsEmoji)
            {
                canvas.DrawText(run.Blob, left + run.X, top + run.Y, Pen.Line(run.Color.Fade(alpha), FontSize * 0.03f));
            }

            canvas.DrawText(
                run.Blob,
                left + run.X,
                top + run.Y,
                Pen.Fill(run.IsEmoji ? SKColors.White.Fade(alpha) : run.Color.Fade(alpha))
            );
        }

        if (m_WidthScale < 1)
        {
            canvas.Restore();
        }
    }

    public void Dispose() => Clear();

    // In a small window an outline that suits the letters would be too thin to be seen.
    private float OutlineWidthOn(SKCanvas canvas)
    {
        float width = m_Style.OutlineWidth > 0 ? m_Style.OutlineWidth : FontSize * (FontSize < 28 ? 0.085f : 0.11f);
        return MathF.Max(width, MathF.Min(c_MinOutlinePixels / ScaleOf(canvas), FontSize * c_MaxOutlineRatio));
    }

    // How many pixels high a unit is.
    private static float ScaleOf(SKCanvas canvas)
    {
        var view = canvas.TotalMatrix;
        return MathF.Sqrt(view.ScaleY * view.ScaleY + view.SkewX * view.SkewX);
    }

    private void Clear()
    {
        m_Runs.ForEach(run => run.Blob.Dispose());
        m_Runs.Clear();
        m_Bars.Clear();
    }

    /// <summary>The lines into which a text is broken.</summary>
    internal static IEnumerable<string> Lines(string text, float size, float maxWidth)
    {
        var letters = LettersOf(text, default);
        return Break(letters, size, maxWidth)
            .Select(line => string.Concat(letters[line.Start..line.End].Select(letter => char.ConvertFromUtf32(letter.Rune))).TrimEnd());
    }

    // Whether a text has Chinese or Korean letters, which have many strokes.
    private static bool IsDense(string text) => text.AsSpan().IndexOfAnyInRange('\u2E80', '\uD7A3') >= 0;

    private static List<Letter> LettersOf(string text, SKColor color)
    {
        var letters = new List<Letter>(text.Length);
        foreach (var (rune, own) in Markup.Read(text, color))
        {
            letters.Add(new Letter(rune.Value, own, Fonts.For(rune.Value)));
        }

        return letters;
    }

    // In a low box the space around lines is given up before the size of letters.
    private float SpacingWithin(float maxHeight, int lineCount)
    {
        float least = MathF.Min(m_Style.LineSpacing, lineCount == 1 ? c_MinLineSpacing : c_MinParagraphSpacing);
        return Math.Clamp(maxHeight / (lineCount * FontSize), least, m_Style.LineSpacing);
    }

    private static void DarkenForPaper(List<Letter> letters)
    {
        SKColor color = default;
        SKColor readable = default;
        for (int i = 0; i < letters.Count; i++)
        {
            if (letters[i].Color != color)
            {
                color = letters[i].Color;
                readable = PaperInk.For(color);
            }

            letters[i] = letters[i] with { Color = readable };
        }
    }

    private static List<Line> Break(List<Letter> letters, float size, float maxWidth)
    {
        List<Line> lines = [];
        int start = 0;
        int lastChance = -1;
        int paragraph = 0;
        float width = 0;
        float widthAtChance = 0;
        for (int i = 0; i < letters.Count; i++)
        {
            if (letters[i].Rune == '\n')
            {
                lines.Add(new Line(start, i, width));
                AvoidWidow(letters, lines, paragraph, size);
                start = i + 1;
                lastChance = -1;
                width = 0;
                paragraph = lines.Count;
                continue;
            }

            // Words with a hyphen are only broken if nothing else in the line can be.
            if (i > start && MayBreakBefore(letters, i) && (letters[i - 1].Rune != '-' || lastChance < 0))
            {
                lastChance = i;
                widthAtChance = width;
            }

            float letterWidth = letters[i].Width(size);
            if (width + letterWidth > maxWidth && i > start && letters[i].Rune != ' ')
            {
                bool isChance = lastChance > start;
                int end = isChance ? lastChance : i;
                width = isChance ? widthAtChance : width;
                if (!isChance)
                {
                    end = WithMarks(letters, start, i);
                    width -= letters[end..i].Sum(letter => letter.Width(size));
                }

                lines.Add(new Line(start, end, TrimmedWidth(letters, start, end, size, width)));
                start = end;
                while (start < letters.Count && letters[start].Rune == ' ')
                {
                    start++;
                }

                i = start - 1;
                lastChance = -1;
                width = 0;
                continue;
            }

            width += letterWidth;
        }

        lines.Add(new Line(start, letters.Count, TrimmedWidth(letters, start, letters.Count, size, width)));
        AvoidWidow(letters, lines, paragraph, size);
        if (lines.Count == 2 && paragraph == 0)
        {
            PartAtPause(letters, lines, size, maxWidth);
        }

        return lines;
    }

    // The end of a long word goes down with the marks behind it. A whole row of marks is broken anywhere.
    private static int WithMarks(List<Letter> letters, int start, int end)
    {
        for (int i = end; i > start && i >= end - c_MostTaken; i--)
        {
            if (!c_NeverFirst.Contains((char)letters[i].Rune))
            {
                return i;
            }
        }

        return end;
    }

    // Two lines are easier to read if the first ends where a reader pauses: best behind a sentence, otherwise where both get about as long.
    private static void PartAtPause(List<Letter> letters, List<Line> lines, float size, float maxWidth)
    {
        var first = lines[0];
        var last = lines[1];
        float whole = letters[first.Start..last.Start].Sum(letter => letter.Width(size)) + last.Width;
        float width = 0;
        float least = float.PositiveInfinity;
        for (int at = first.Start + 1; at <= last.Start; at++)
        {
            width += letters[at - 1].Width(size);
            float rest = whole - width;
            // Rounding may add half a pixel.
            if (width < first.Width * c_ShortestFirst || rest > maxWidth + 0.5f || !MayBreakBefore(letters, at))
            {
                continue;
            }

            char mark = MarkBefore(letters, at);
            float difference = MathF.Abs(width - rest) + (c_SentenceEnds.Contains(mark) ? 0 : maxWidth);
            if (difference < least && (c_SentenceEnds.Contains(mark) || c_PauseMarks.Contains(mark)))
            {
                least = difference;
                lines[0] = new Line(first.Start, at, TrimmedWidth(letters, first.Start, at, size, width));
                lines[1] = new Line(at, last.End, rest);
            }
        }
    }

    private static char MarkBefore(List<Letter> letters, int at)
    {
        int mark = at - 1;
        while (mark > 0 && c_BehindPause.Contains((char)letters[mark].Rune))
        {
            mark--;
        }

        return (char)letters[mark].Rune;
    }

    // A paragraph doesn't end in a single letter: the letter or word before it comes along, unless that is half its line.
    private static void AvoidWidow(List<Letter> letters, List<Line> lines, int paragraph, float size)
    {
        var last = lines[^1];
        if (
            lines.Count - paragraph < 2
            || letters[last.Start..last.End].Count(static letter => letter.Rune != ' ' && !c_NeverFirst.Contains((char)letter.Rune)) != 1
        )
        {
            return;
        }

        var before = lines[^2];
        int at = before.End - 1;
        while (at > before.Start && (!MayBreakBefore(letters, at) || letters[at - 1].Rune == '-'))
        {
            at--;
        }

        float moved = letters[at..last.Start].Sum(letter => letter.Width(size));
        if (at > before.Start && moved < before.Width / 2)
        {
            float rest = letters[before.Start..at].Sum(letter => letter.Width(size));
            lines[^2] = new Line(before.Start, at, TrimmedWidth(letters, before.Start, at, size, rest));
            lines[^1] = new Line(at, last.End, last.Width + moved);
        }
    }

    private static float TrimmedWidth(List<Letter> letters, int start, int end, float size, float width)
    {
        for (int i = end - 1; i >= start && letters[i].Rune == ' '; i--)
        {
            width -= letters[i].Width(size);
        }

        return width;
    }

    private static bool MayBreakBefore(List<Letter> letters, int i)
    {
        int before = letters[i - 1].Rune;
        int after = letters[i].Rune;
        // Three dots after a space begin a word: "soup. …soup."
        bool beginsWord = after == '…' && before == ' ';
        if (after == ' ' || !beginsWord && c_NeverFirst.Contains((char)after) || c_NeverLast.Contains((char)before))
        {
            return false;
        }

        // Counts such as "3/20" aren't broken.
        return before is ' ' or '-' || before == '/' && after is < '0' or > '9' || IsWide(before) || IsWide(after);
    }

    // Chinese, Japanese and emoji can be broken anywhere, Korean and Latin only between words.
    private static bool IsWide(int rune) =>
        rune is >= 0x2E80 and < 0xAC00 or >= 0xF900 and < 0xFB00 or >= 0xFF00 and < 0xFFF0 or >= 0x1F000;

    private void Build(List<Letter> letters, List<Line> lines)
    {
        var glyphs = new List<ushort>();
        var places = new List<float>();
        float middle = FontSize * m_LineSpacing / 2 + FontSize * 0.36f;
        for (int l = 0; l < lines.Count; l++)
        {
            var line = lines[l];
            float x = (Size.X / m_WidthScale - line.Width) * m_Style.Align;
            float y = l * FontSize * m_LineSpacing + middle;
            if (m_Style.Underline.Alpha > 0)
            {
                m_Bars.Add(new Vector3(x, y, line.Width));
            }

            for (int i = line.Start; i < line.End; )
            {
                var first = letters[i];
                float runX = x;
                glyphs.Clear();
                places.Clear();
                for (; i < line.End && letters[i].Face == first.Face && letters[i].Color == first.Color; i++)
                {
                    glyphs.Add(first.Face.GlyphOf(letters[i].Rune));
                    places.Add(x - runX);
                    x += letters[i].Width(FontSize);
                }

                using var builder = new SKTextBlobBuilder();
                builder.AddHorizontalRun(
                    System.Runtime.InteropServices.CollectionsMarshal.AsSpan(glyphs),
                    first.Face.At(first.Size(FontSize)),
                    System.Runtime.InteropServices.CollectionsMarshal.AsSpan(places),
                    0
                );
                if (builder.Build() is { } blob)
                {
                    m_Runs.Add(new Run(blob, runX, y, first.Color, first.Face.IsEmoji));
                }
            }
        }
    }

    private readonly record struct Letter(int Rune, SKColor Color, FontFace Face)
    {
        // Emoji fill their square, so they are drawn a little smaller to match the letters beside them.
        public float Size(float size) => Face.IsEmoji ? size * 0.9f : size;

        public float Width(float size) => Face.WidthOf(Rune, Size(size));
    }

    private readonly record struct Line(int Start, int End, float Width);

    private readonly record struct Run(SKTextBlob Blob, float X, float Y, SKColor Color, bool IsEmoji);
}
