/*
 * Checks how text is broken into lines, fitted into boxes, coloured, cleared of markup and matched
 * to fonts. Most tests ask the layout for its size, font size or line count; those about looks
 * draw into a small bitmap and measure its pixels. No engine is started for this, so nothing here
 * may rely on the screen or the UI roots.
 */
namespace Vantry.Tests.Engine;

public sealed class TextTest
{
    /// <summary>
    /// The second string holds the expected lines, joined by bars. At 20 a character, five take 100
    /// of the 104 units and a sixth would need 120. A pause wins only if the rest fits: after the
    /// comma in 一二，三四五六 four characters remain, 80 wide, so it breaks there; in 一二，三四五六七八 six would
    /// remain, 120 wide, so the first line is filled instead.
    /// </summary>
    [Theory]
    // Twenty wide and a hundred broad: five Chinese characters a line.
    [InlineData("一二三四五六七", "一二三四五|六七")]
    [InlineData("一二三四五，六七", "一二三四|五，六七")]
    [InlineData("一二三四（五六", "一二三四|（五六")]
    [InlineData("一二\n三", "一二|三")]
    [InlineData("one two three", "one two|three")]
    [InlineData("one two-three", "one|two-three")]
    [InlineData("twenty-thousand", "twenty-|thousand")]
    [InlineData("…one …two", "…one|…two")]
    [InlineData("一二 two 三四五六", "一二 two|三四五六")]
    [InlineData("한국어 문장은 단어", "한국어|문장은 단어")]
    [InlineData("<COLOR=#FF0000>一二</color>三四五六七", "一二三四五|六七")]
    // Nobody stands alone in the last line.
    [InlineData("一二三四五六。\n七", "一二三四|五六。|七")]
    [InlineData("one or two I", "one or|two I")]
    [InlineData("thousand I", "thousand|I")]
    [InlineData("Caramelis!!", "Carameli|s!!")]
    [InlineData("。。。。。。。", "。。。。。|。。")]
    // Two lines are parted where a reader pauses, if enough stays in the first.
    [InlineData("一二，三四五六", "一二，|三四五六")]
    [InlineData("I, one two three", "I, one two|three")]
    [InlineData("“一二。”三四五", "“一二。”|三四五")]
    [InlineData("一二，三四五六七八", "一二，三四|五六七八")]
    [InlineData("一二，三：四五", "一二，|三：四五")]
    [InlineData("一二。三，四五六", "一二。|三，四五六")]
    [InlineData("One, two three", "One,|two three")]
    [InlineData("1.500 one two", "1.500 one|two")]
    public void Lines_break_where_readers_expect_it(string text, string lines) =>
        Assert.Equal(lines, string.Join('|', TextLayout.Lines(text, 20, 104)));

    [Fact]
    public void What_does_not_fit_gets_smaller()
    {
        using var layout = new TextLayout();
        // Ten characters of 20 want about 200 units, so a width of 150 forces them down. The lower
        // bound of 100 catches a text that shrinks further than it must.
        layout.Set("一二三四五六七八九十", new TextStyle(20, SKColors.Black), 150, 40);
        Assert.InRange(layout.Size.X, 100, 150.5f);
        Assert.Equal(1, layout.LineCount);
        // Before it gets too small to read, it gets narrow.
        layout.Set("一二三四五六七八九十", new TextStyle(20, SKColors.Black), 135, 40);
        // By size alone the font would have to fall to about 13.5 to fit 135. It must stay near 16
        // or above, so the rest has to come from narrower letters.
        Assert.InRange(layout.FontSize, 15.9f, 20);
        Assert.InRange(layout.Size.X, 100, 135.5f);
        // Five characters fill a line of 100, which makes two lines, and a height of 30 leaves 15
        // for each.
        layout.Set("一二三四五六七八九十", new TextStyle(20, SKColors.Black) { Wraps = true }, 100, 30);
        Assert.True(layout.Size.Y <= 30.5f && layout.LineCount == 2);
    }

    [Fact]
    public void A_low_box_takes_the_space_around_a_line_before_its_size()
    {
        using var layout = new TextLayout();
        layout.Set("0/30", new TextStyle(20, SKColors.Black), 150, 21);
        Assert.Equal(20, layout.FontSize);
        Assert.InRange(layout.Size.Y, 20, 21.5f);
        // At 21 only the space around the line had to give way; 18 is less than the letters
        // themselves need, so now the font shrinks too.
        layout.Set("0/30", new TextStyle(20, SKColors.Black), 150, 18);
        Assert.InRange(layout.FontSize, 17, 18.5f);
    }

    [Theory]
    [InlineData(22)]
    [InlineData(16)]
    public void Outlines_can_be_seen_in_a_small_window(float size)
    {
        // At this scale of about 0.54 a font of 16 is less than nine pixels high, so an outline
        // that shrank along with it would hardly show.
        const float scale = 720f / 1334;
        using var surface = SKSurface.Create(new SKImageInfo(40, 30));
        surface.Canvas.Clear(SKColors.White);
        surface.Canvas.Scale(scale);
        using var layout = new TextLayout();
        layout.Set("I", new TextStyle(size, SKColors.White) { Outline = SKColors.Black, Align = 0.5f });
        layout.Draw(surface.Canvas, 0, 0, 40 / scale, 30 / scale);
        using var image = surface.Snapshot();
        using var picture = SKBitmap.FromImage(image);
        // Row 15 runs through the middle of the 30 rows. Letter and ground are both white, so only
        // the outline can make a pixel dark, and one colour channel is enough to see it.
        byte[] row = [.. Enumerable.Range(0, 40).Select(x => picture.GetPixel(x, 15).Red)];
        // Dark at both sides of the letter.
        Assert.InRange(row[..20].Min(), 0, 90);
        Assert.InRange(row[20..].Min(), 0, 90);
    }

    [Theory]
    [InlineData("FF6C6C")]
    [InlineData("3FB8A4")]
    [InlineData("748F46")]
    public void Coloured_words_can_be_read_on_paper_and_keep_their_hue(string color)
    {
        var meant = Colors.Parse(color)!.Value;
        var drawn = PaperInk.For(meant);
        // The upper bound matters as well: a colour may be darkened only as far as reading needs,
        // or it would lose its character.
        Assert.InRange(PaperInk.ContrastOf(drawn), 4.7f, 5.5f);
        meant.ToHsv(out float hue, out _, out _);
        drawn.ToHsv(out float drawnHue, out _, out _);
        Assert.InRange(drawnHue, hue - 4, hue + 4);
    }

    [Fact]
    public void Inks_that_are_dark_enough_and_words_for_dark_ground_keep_their_colour() =>
        Assert.All(
            [Theme.Ink, Theme.InkSoft, Theme.InkPale, Theme.Lamp, SKColors.White],
            color => Assert.Equal(color, PaperInk.For(color))
        );

    /// <summary>
    /// An opening tag that is invalid or unfinished stays as plain text, while a closing tag is
    /// removed even when nothing valid was opened.
    /// </summary>
    [Theory]
    [InlineData("a<color=#12>b</color>", "a<color=#12>b")]
    [InlineData("</color>a<color=#FFF", "a<color=#FFF")]
    [InlineData("a < b", "a < b")]
    public void Broken_markup_stays_readable(string text, string read) => Assert.Equal(read, Markup.Strip(text));

    [Fact]
    public void Small_Chinese_letters_do_not_clot()
    {
        // Plain scaling would give both sizes nearly the same share of ink, so the small letter
        // has to be drawn at least five percent lighter.
        Assert.True(InkOf("繁", 16) < InkOf("繁", 64) * 0.95f);

        // How much of its square a letter fills.
        static float InkOf(string letter, int size)
        {
            using var bitmap = new SKBitmap(size * 2, size * 2);
            using var canvas = new SKCanvas(bitmap);
            canvas.Clear(SKColors.Transparent);
            using var layout = new TextLayout();
            layout.Set(letter, new TextStyle(size, SKColors.White));
            layout.Draw(canvas, 0, 0, size * 2, size * 2);
            // Half-covered pixels count in part, and dividing by the square of the size makes 16
            // and 64 comparable.
            return bitmap.Pixels.Sum(static pixel => pixel.Alpha / 255f) / (size * size);
        }
    }

    [Fact]
    public void A_word_that_the_main_font_lacks_is_drawn_with_one_other() =>
        Assert.Single("שלום".Select(static letter => Fonts.For(letter)).Distinct());

    [Fact]
    public void Players_cannot_write_markup()
    {
        string name = Markup.Escape("<color=#FF0000>me");
        Assert.DoesNotContain('<', name);
        // Strip must leave an escaped name alone, or the name would change on its way to the
        // screen.
        Assert.Equal(name, Markup.Strip(name));
    }
}
