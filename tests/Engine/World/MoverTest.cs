using System.Numerics;

namespace Vantry.Tests.Engine;

/// <summary>Pictures on the map that a figure with a single bone moves.</summary>
public sealed class MoverTest : WorldTest
{
    private static readonly FigureData s_Data = new(
        [new("body", "", 0, 0)],
        new("Idle", 1, ""),
        new("Lean", 1, "", new Keyframes("body.lean", 0, 0.5f)),
        new("Stretch", 1, "", new Keyframes("body.height", 0, 0.5f)),
        new("Hop", 4, "", new Keyframes("body.y", 0, 0, 0.25f, -20, 0.5f, 0))
    );

    private readonly SpriteNode m_Picture;

    public MoverTest()
    {
        var sprite = Sprites.Bake("Test/moved", new SKRect(-40, -40, 40, 40), static canvas => canvas.Clear(SKColors.Red));
        m_Picture = Roots.World.Add(new SpriteNode(sprite) { Mover = new Figure(s_Data, new FigureSkin(s_Data)) });
    }

    /// <summary>Its feet are at -2 on the map, and its head is at 2.</summary>
    [Theory]
    [InlineData("Lean", false, 1.5f, 3.2f)]
    [InlineData("Lean", false, -1.5f, 1.5f)]
    [InlineData("Lean", true, 1.5f, -3.2f)]
    [InlineData("Stretch", false, 3.3f, 1.5f)]
    [InlineData("Stretch", false, -1.5f, 1.5f)]
    public void A_picture_moves_above_its_foot_and_is_touched_where_it_shows(string name, bool isFlipped, float y, float there)
    {
        m_Picture.FlipX = isFlipped;
        m_Picture.Mover!.SetAnimation(name, loops: true, 0);
        RunFrames(1);
        Assert.Equal(SKColors.Red, ColorAt(there, y));
        for (float x = -4.9f; x < 5; x += 0.4f)
        {
            for (float height = -4.9f; height < 5; height += 0.4f)
            {
                // Pixels at the edges are half painted.
                var color = ColorAt(x, height);
                Assert.True(color.Red is > 0 and < 255 || color == SKColors.Red == m_Picture.IsPaintedAt(new Vector2(x, height)));
            }
        }

        // What hangs on it finds its place by the resting picture.
        Assert.Equal(new SKRect(-2, -2, 2, 2), m_Picture.LocalBounds);
    }

    [Fact]
    public void At_rest_it_looks_as_if_nothing_moved_it_and_is_not_drawn_anew()
    {
        byte[] before = Draw();
        m_Picture.Mover!.SetAnimation("Hop", loops: true);
        int moves = 0;
        for (int i = 0; i < 40; i++)
        {
            RunFrames(1, 0.1f);
            moves += m_Picture.List is WorldLayer ? 0 : 1;
            Draw();
        }

        Assert.InRange(moves, 15, 21);
        m_Picture.Mover.SetAnimation("Idle", loops: true);
        RunFrames(20);
        Assert.Equal(before, Draw());
        RunFrames(20);
        Assert.IsType<WorldLayer>(m_Picture.List);
    }

    [Fact]
    public void It_moves_without_any_new_memory()
    {
        m_Picture.Mover!.SetAnimation("Hop", loops: true);
        RunFrames(20);
        long before = GC.GetAllocatedBytesForCurrentThread();
        RunFrames(400);
        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());
    }

    private static byte[] Draw()
    {
        using var picture = Display.Capture();
        using var pixels = picture.PeekPixels();
        return pixels.GetPixelSpan().ToArray();
    }
}
