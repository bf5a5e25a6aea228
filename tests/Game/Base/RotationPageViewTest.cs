/*
 * Checks by numbers alone how four pages are placed, scaled and ordered on a ring.
 */
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class RotationPageViewTest
{
    [Fact]
    public void Pages_stand_on_a_ring_with_the_largest_in_front() =>
        Assert.Equal(
            [new(0, 1, 3), new(100, 0.75f, 1), new(0, 0.5f, 0), new(-100, 0.75f, 2)],
            RotationPageView.GetPagePositions(4, 400, 2, 1)
        );
}
