/*
 * Tests path finding on the island map: the shape of a path between two tiles, a target close by,
 * and one that can't be reached.
 */
using System.Numerics;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class PathTest : PlayTest
{
    [Fact]
    public void Whoever_walks_follows_the_edges_of_tiles_and_turns_as_little_as_possible()
    {
        EnterIsland();
        var paths = AStarPathFindingForMap.Instance;
        Vector3 from = TileMgr.Instance.GetTile(-14, 13)!.Pos;
        Vector3 to = TileMgr.Instance.GetTile(-10, 13)!.Pos;

        var path = paths.FindPath(from, to, targetIsCenter: true)!;
        Assert.Equal((from, to), (path[0], path[^1]));
        // Leaves out the ways from the start to the first corner and from the last corner to the
        // target, as these needn't follow an edge. A single direction among the rest means no
        // turn.
        var steps = path.Skip(2).SkipLast(1).Zip(path.Skip(1), static (next, last) => next.ToVector2() - last.ToVector2()).ToArray();
        Assert.All(
            steps,
            static step => Assert.Equal((2.88f, 1.44f), (MathF.Round(Math.Abs(step.X), 2), MathF.Round(Math.Abs(step.Y), 2)))
        );
        Assert.InRange(steps.Length, 2, 4);
        Assert.Single(steps.Select(static step => (step.X > 0, step.Y > 0)).Distinct());

        // It is there already, or there is no way.
        Assert.Equal([from, from + Vector3.UnitX], paths.FindPath(from, from + Vector3.UnitX, targetIsCenter: false)!);
        Assert.Null(paths.FindPath(from, new Vector3(9999, 0, 0), targetIsCenter: false));
    }
}
