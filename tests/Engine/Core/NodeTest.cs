/*
 * Checks the tree of nodes: world poses across a change of parent, sizes and places that follow
 * anchors, lookup by path, and how switching off or destroying a node reaches its descendants. The
 * tests build small trees, change one node and read the results from others, since most of what
 * they read is derived from the ancestors.
 */
using System.Numerics;

namespace Vantry.Tests.Engine;

public sealed class NodeTest : EngineTest
{
    [Fact]
    public void APoseIsKeptUnderANewParentAlsoOneWithoutExtent()
    {
        var parent = Roots.World.Add(
            new Node("parent")
            {
                LocalPosition = new Vector3(10, 0, 1),
                LocalScale = new Vector3(2, 2, 1),
                LocalEulerAngles = new Vector3(0, 0, 90),
            }
        );
        var flat = Roots.World.Add(new Node("flat") { LocalScale = Vector3.Zero });
        var child = Roots.World.Add(new Node("child") { LocalPosition = new Vector3(12, 4, 3) });

        child.SetParent(parent);
        Assert.True(Vector3.Distance(new Vector3(12, 4, 3), child.Position) < 1e-4f);
        // The first row of the matrix is the child's x axis in the world. Length 1 and no y part
        // mean that the parent's scale of 2 and its turn by 90 degrees were both compensated in
        // the child's local values.
        Assert.Equal(1, new Vector2(child.WorldTransform.M11, child.WorldTransform.M12).Length(), 4);
        Assert.Equal(0, child.WorldTransform.M12, 4);

        child.SetParent(flat);
        // Compensating a scale of zero would divide by zero, so no exact pose is expected here,
        // just numbers that are finite.
        Assert.True(float.IsFinite(child.Position.X) && float.IsFinite(child.LocalScale.X));
    }

    [Fact]
    public void AnchorsFollowTheParentsSizeWhateverWasReadBefore()
    {
        var parent = new UINode("parent", 200, 100);
        var stretched = parent.Add(new UINode("stretched"));
        stretched.Stretch(10, 20, 30, 40);
        var corner = stretched.Add(new UINode("corner", 20, 10));
        corner.PlaceAtAnchor(1, 1, -5, -5);
        // The margins are left, bottom, right and top: 200 - 10 - 30 = 160 and 100 - 20 - 40 = 40.
        // Reading the sizes before the parent changes matters, as it would expose a stored value
        // that isn't renewed afterwards.
        Assert.Equal(new Vector2(160, 40), stretched.Size);
        Assert.Equal(new Vector2(20, 10), corner.Size);

        parent.SizeDelta = new Vector2(400, 300);

        Assert.Equal(new Vector2(360, 240), stretched.Size);
        // The parent's pivot lies in its middle; its upper right corner is (200, 150).
        Assert.Equal(new Vector2(200 - 30 - 5, 150 - 40 - 5), new Vector2(corner.Position.X, corner.Position.Y));
        corner.LocalPosition = new Vector3(0, 0, 0);
        // A local position counts from the parent's own position and not from the anchor, so zero
        // puts both nodes in the same place.
        Assert.Equal(stretched.Position, corner.Position);
    }

    [Fact]
    public void PathsLeadToNodesAndSwitchesToEverythingBelow()
    {
        var form = Roots.UI.Add(new UINode("Form"));
        var deep = form.Add(new UINode("Center")).Add(new UINode("0")).Add(new UINode("parent"));
        Assert.Same(deep, form.Find("Center/0/parent"));
        Assert.Null(form.Find("Center/1/parent"));
        Assert.True(deep.Active);

        form.ActiveSelf = false;
        Assert.False(deep.Active);
        // Active depends on the ancestors as well, while ActiveSelf keeps the node's own switch.
        Assert.True(deep.ActiveSelf);

        bool ended = false;
        deep.Scope.OnEnd(() => ended = true);
        form.Destroy();
        Assert.True(ended && deep.IsDestroyed);
        Assert.Equal(0, Roots.UI.ChildCount);
    }
}
