namespace Vantry.Tests.Engine;

public sealed class TextTest
{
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
        layout.Set("一二三四五六七八九十", new TextStyle(20, SKColors.Black), 150, 40);
        Assert.InRange(layout.Size.X, 100, 150.5f);
        Assert.Equal(1, layout.LineCount);
        // Before it gets too small to read, it gets narrow.
        layout.Set("一二三四五六七八九十", new TextStyle(20, SKColors.Black), 135, 40);
        Assert.InRange(layout.FontSize, 15.9f, 20);
        Assert.InRange(layout.Size.X, 100, 135.5f);
        layout.Set("一二三四五六七八九十", new TextStyle(20, SKColors.Black) { Wraps = true }, 100, 30);
        Assert.True(layout.Size.Y <= 30.5f && layout.LineCount == 2);
    }

    [Theory]
    [InlineData("a<color=#12>b</color>", "a<color=#12>b")]
    [InlineData("</color>a<color=#FFF", "a<color=#FFF")]
    [InlineData("a < b", "a < b")]
    public void Broken_markup_stays_readable(string text, string read) => Assert.Equal(read, Markup.Strip(text));

    [Fact]
    public void A_word_that_the_main_font_lacks_is_drawn_with_one_other() =>
        Assert.Single("שלום".Select(static letter => Fonts.For(letter)).Distinct());

    [Fact]
    public void Players_cannot_write_markup()
    {
        string name = Markup.Escape("<color=#FF0000>me");
        Assert.DoesNotContain('<', name);
        Assert.Equal(name, Markup.Strip(name));
    }
}
