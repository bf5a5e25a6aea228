/*
 * Draws a tiny set of pictures and checks the pages they are packed on. The constructor writes one
 * source of each kind, and single tests replace one of them and draw again. What was redrawn is
 * seen from the file names of the pages, as a page with other content gets another name. Broken
 * rows have to be told with file and line.
 */
using Vantry.Packing;

namespace Vantry.Tests.Packing;

public sealed class PictureBuilderTest : IDisposable
{
    /// <summary>
    /// Both end with a line break, so that a test can add a row directly.
    /// </summary>
    private const string c_Items = "name\ttint\trank\tpicture\n200101\tFFCB45\t1\t🪙\n", c_Icons = "name\tkind\ttint\tsize\tpicture\n";

    private readonly Fixture m_World = new();

    public PictureBuilderTest()
    {
        // A map, an item, an elf and an icon: the names looked up in the first test all come from
        // these five files.
        m_World.Write("Tables/Maps/GardenMap.txt", "corner 0 0\nsign g { }\n.g.g\n.g.g");
        m_World.Write("Pictures/GardenMap.tsv", "what\tx\ty\tsize\nsand\t-2\t-2\t3\nCottage\t3\t3\t1\n");
        m_World.Write("Pictures/items.tsv", c_Items);
        m_World.Write("Pictures/elves.tsv", "name\tlook\n1005\tskin FFDFC4, hair E58A4E bob, tunic 7CC36A/FFF9E1, hat straw, tool can\n");
        m_World.Write("Pictures/ui.tsv", c_Icons + "Sample/coin\ticon\tFFCB45\t64\t🪙\n");
    }

    public void Dispose() => m_World.Dispose();

    [Fact]
    public void PicturesAreFoundAgainOnTheirPages()
    {
        var names = m_World.Draw();
        // The index has to be read before Sprites can find anything; the pages are fetched through
        // the second argument.
        SpriteFile.Read(File.ReadAllBytes(Path.Combine(m_World.Output, SpriteFile.Index)), path => File.ReadAllBytes(Path.Combine(m_World.Output, path)));

        foreach (string name in (ReadOnlySpan<string>)["Sample/coin", "Item/200101", "Elf/1005/head/happy", "Thing/Cottage", "Ground/GardenMap/0"])
        {
            Assert.Contains(name, names);
            var sprite = Sprites.Find(name)!;
            using var surface = SKSurface.Create(new SKImageInfo(32, 32));
            sprite.Fit(surface.Canvas, new SKRect(0, 0, 32, 32));
            // A new surface is all zero, so a single pixel other than 0 proves that the sprite
            // drew something.
            Assert.True(surface.PeekPixels().GetPixelSpan<uint>().ContainsAnyExcept(0u), name);
        }
    }

    [Fact]
    public void OnlyWhatChangedIsDrawnAgain()
    {
        m_World.Draw();
        var former = Pages();
        m_World.Write("Pictures/items.tsv", c_Items + "200102\tFFCB45\t1\t🪵\n");

        Assert.Contains("Item/200102", m_World.Draw());

        // A page is named like "items1-" and a part that changes with its content. Cutting at the
        // dash leaves "items1", the only page that may have been replaced.
        string[] gone = [.. former.Except(Pages()).Select(file => Path.GetFileName(file).Split('-')[0])];
        Assert.Equal(["items1"], gone);
        // The same number as before means that the new item joined the existing page and didn't
        // open another.
        Assert.Equal(former.Count, Pages().Count);
    }

    [Fact]
    public void LandThatMovesIsPaintedAgain()
    {
        m_World.Write("Pictures/GardenMap.tsv", "what\tx\ty\tsize\nland\t0.5\t0.5\t0.3\n");
        m_World.Draw();
        // Exactly one page may belong to the map, and its full name is kept for the comparison.
        string former = Assert.Single(Pages(), file => file.Contains("GardenMap-"));
        // Only the place of the land changes, not its size or the map itself.
        m_World.Write("Pictures/GardenMap.tsv", "what\tx\ty\tsize\nland\t0.6\t0.4\t0.3\n");
        m_World.Draw();
        Assert.DoesNotContain(former, Pages());
    }

    [Theory]
    [InlineData("Sample/coin\tsketch\tFFCB45\t64\t🪙", "ui.tsv, line 2: 'sketch' is no kind of picture.")]
    [InlineData("Sample/coin\ticon\tgold\t64\t🪙", "ui.tsv, line 2: 'gold' is no colour.")]
    public void AFaultIsToldWithItsLine(string row, string message)
    {
        m_World.Write("Pictures/ui.tsv", c_Icons + row);
        // The fault arrives wrapped in an AggregateException, so its own type and message are read
        // from the inner one.
        var error = Assert.Throws<AggregateException>(() => m_World.Draw());
        Assert.Equal(message, Assert.IsType<InvalidDataException>(error.InnerException).Message);
    }

    private HashSet<string> Pages() => [.. Directory.GetFiles(Path.Combine(m_World.Output, "Pictures"), "*.webp")];
}
