/*
 * Checks which collider answers at a point while layer, enabling, rotation and scale change. A
 * collider ranks by the foremost picture under its node: the high node lies at depth 3, behind the
 * low one at 2, but its blue child at 3 - 2 = 1 brings it to the front.
 */
using System.Numerics;

namespace Vantry.Tests.Engine;

public sealed class ColliderTest : WorldTest
{
    [Fact]
    public void Whatever_is_drawn_on_top_answers_a_touch_alone()
    {
        var low = Square(SKColors.Red, 2);
        var high = Roots.World.Add(new Node("High") { LocalPosition = new Vector3(1, 0, 3) });
        Square(SKColors.Green, 0, high);
        // A button on it lies in front of both.
        Square(SKColors.Blue, -2, high);
        var box = low.Attach(new BoxCollider { Size = new Vector2(4) });
        var circle = high.Attach(new CircleCollider { Radius = 2 });

        Assert.Same(circle, Collider.At(Vector2.Zero));
        Assert.Same(box, Collider.At(new Vector2(-1.9f, 1.9f)));
        // The corner of the other's square lies outside its circle.
        Assert.Null(Collider.At(new Vector2(2.8f, 1.8f)));
        low.Layer = SortingLayers.Fly;
        Assert.Same(box, Collider.At(Vector2.Zero));
        box.IsEnabled = false;
        Assert.Same(circle, Collider.At(Vector2.Zero));
        high.LocalEulerAngles = new Vector3(0, 0, 90);
        high.LocalScale = new Vector3(2, 2, 1);
        // Doubled, the radius is 4 around x = 1 and reaches to 5.
        Assert.Same(circle, Collider.At(new Vector2(4.9f, 0)));
        // A scale of zero cannot be inverted, and must simply mean no hit.
        high.LocalScale = Vector3.Zero;
        Assert.Null(Collider.At(Vector2.Zero));
    }
}
