/*
 * Checks how values set on the leaves of a RedDotComponent reach their parents and listeners, and
 * how leaves are listed by path. The constructor registers a new component for each test, as xUnit
 * creates the class anew each time. Sums climb only as frames pass, so the first test steps
 * through them with RunFrames.
 */
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class RedDotTest : Engine.EngineTest
{
    private readonly RedDotComponent m_RedDot;

    public RedDotTest() => m_RedDot = Framework.Register(new RedDotComponent());

    [Fact]
    public void A_mark_climbs_one_level_a_frame()
    {
        var told = new List<int>();
        m_RedDot.AddListener("Shop", told.Add);
        m_RedDot.GetOrAddNode("Shop/Packs.1");
        m_RedDot.GetOrAddNode("Shop/Packs/2");
        m_RedDot.ChangeValue("Shop.Packs.1", 1);
        m_RedDot.ChangeValue("Shop.Packs.2", 1);
        // No such node was made. The call must neither throw nor add to the sum of "Shop".
        m_RedDot.ChangeValue("Shop.Nowhere", 1);
        RunFrames(1);
        // After one frame "Packs" holds 1 + 1 = 2, while "Shop" still waits for the next frame.
        Assert.Equal((2, 0), (m_RedDot.GetValue("Shop\\Packs"), m_RedDot.GetValue("Shop")));
        RunFrames(1);
        m_RedDot.RemoveNode("Shop.Packs.1");
        RunFrames(3);
        Assert.Equal([2, 1], told);
        // "Shop" has children, so its value can't be set by hand, but it can be reset, and its
        // listener hears of that without a frame passing.
        Assert.Throws<InvalidOperationException>(() => m_RedDot.ChangeValue("Shop", 5));
        m_RedDot.ResetValue("Shop");
        Assert.Equal([2, 1, 0], told);
    }

    [Fact]
    public void Leaves_are_told_by_their_paths()
    {
        var a = m_RedDot.GetOrAddNode("A");
        m_RedDot.GetOrAddNode("A.x").ChangeValue(1);
        m_RedDot.GetOrAddNode("A.y.z");
        m_RedDot.GetOrAddNode("A.empty.gone");
        m_RedDot.RemoveNode("A.empty.gone");
        // Paths start below "A". "A.empty" lost its only child and isn't listed as a leaf.
        Assert.Equal("x=1 y.z=0", Leaves(null, isReverse: false));
        Assert.Equal("y.z=0", Leaves("x", isReverse: false));
        Assert.Equal("x=1", Leaves("x", isReverse: true));

        string Leaves(string? filter, bool isReverse)
        {
            Dictionary<string, int> found = [];
            a.GetAllLeafNodeValue(found, filter: filter == null ? null : new HashSet<string> { filter }, isReverseFiltering: isReverse);
            return string.Join(' ', found.Select(static leaf => $"{leaf.Key}={leaf.Value}"));
        }
    }
}
