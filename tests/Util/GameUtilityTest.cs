/*
 * Checks the static helpers for the island grid, for choosing experience books, for rounding,
 * plane geometry, text between marks and weighted chance. The tests share no state and need no
 * set-up. Most expected values can be worked out by hand from the inputs; the weighted draws are
 * random and are checked against a range.
 */
using System.Numerics;
using Vantry.Game;

namespace Vantry.Tests.Util;

public sealed class GameUtilityTest
{
    [Theory]
    [InlineData(0, 0, 0, 0)]
    [InlineData(2, 3, -2.88, 7.2)]
    [InlineData(-13, 13, -74.88, 0)]
    [InlineData(1, 0, 2.88, 1.44)]
    [InlineData(-25, 7, -92.16, -25.92)]
    public void A_tile_lies_where_its_coordinates_say_and_is_found_there(int x, int y, float placeX, float placeY)
    {
        // The place is ((x - y) * 2.88, (x + y) * 1.44): tile (2, 3) lies at -2.88 and 5 * 1.44 =
        // 7.2.
        var place = GameUtility.GetTileV2PosByCoord(x, y);
        Assert.Equal(new Vector2(placeX, placeY), place);
        // Anywhere within the diamond.
        foreach (var off in (Vector2[])[new(0, 0), new(2.7f, 0), new(-2.7f, 0), new(0, 1.3f), new(0, -1.3f), new(1.3f, 0.65f)])
        {
            // A tile reaches 2.88 to each side and 1.44 up and down. The offsets stay just inside
            // its edges, so all of them must lead back to the same tile.
            Assert.Equal((x, y), GameUtility.GetCoordByTilePos(place + off));
        }
    }

    [Fact]
    public void What_stands_nearer_lies_in_front()
    {
        // Tile (0, 1) lies further up than (0, 0), and a larger Z means further back.
        float behind = GameUtility.GetTileV3PosByCoord(0, 1, needPrecise: true).Z;
        float here = GameUtility.GetTileV3PosByCoord(0, 0, needPrecise: true).Z;
        Assert.True(behind > here);
    }

    [Theory]
    [InlineData(20, "10x2", 20, 0)]
    [InlineData(95, "50x1 10x9", 100, 5)]
    [InlineData(7, "50x1", 50, 43)]
    [InlineData(70, "50x1 10x1", 60, -10)]
    [InlineData(55, "50x3 10x3 1x9", 55, 0)]
    [InlineData(0, "10x2", 0, 0)]
    [InlineData(-25, "10x2", 0, 25)]
    public void Experience_is_reached_with_little_waste(int needed, string owned, int given, int surplus)
    {
        // "10x2": two that give ten each.
        ExpBookInfo[] books =
        [
            .. owned
                .Split(' ')
                .Select(static book => book.Split('x'))
                .Select(static book => new ExpBookInfo(book[0], int.Parse(book[0]), int.Parse(book[1]))),
        ];
        // For 95 with one 50 and nine 10s, the 50 and five 10s give 100, which is 5 too much. If
        // the books don't suffice, all are taken and left is negative: 60 for 70 gives -10.
        var chosen = GameUtility.CalculateAutoAddExp(books, needed, out int left);
        Assert.Equal(left, chosen.Sum(static each => int.Parse((string)each.Key) * each.Value) - needed);
        // The first half checks the row's own numbers against each other, the second the result.
        Assert.Equal((given - needed, surplus), (surplus, left));
        // A book that isn't used must be missing from the result, not listed with 0.
        Assert.All(chosen, each => Assert.InRange(each.Value, 1, books.Single(book => Equals(book.Self, each.Key)).Count));
    }

    /// <summary>
    /// The two methods differ only on exact halves; 2.51 and -0.49 go to the nearest whole number
    /// in both.
    /// </summary>
    [Theory]
    [InlineData(2.5f, 2, 3)]
    [InlineData(-2.5f, -2, -3)]
    [InlineData(2.51f, 3, 3)]
    [InlineData(-0.49f, 0, 0)]
    public void Halves_go_either_way(float value, int towardsZero, int away) =>
        Assert.Equal((towardsZero, away), (GameUtility.RoundToInt_FiveSub(value), GameUtility.RoundToInt_FiveAdd(value)));

    [Fact]
    public void A_place_lies_within_a_shape_or_beside_it()
    {
        // An L.
        Vector2[] shape = [new(0, 0), new(4, 0), new(4, 1), new(1, 1), new(1, 4), new(0, 4)];
        // The point (3, 3) lies in the notch of the L: inside its bounding box but outside the
        // shape.
        Assert.Equal(
            [true, true, false, false, false],
            ((Vector2[])[new(3, 0.5f), new(0.5f, 3), new(3, 3), new(-1, 0.5f), new(5, 0.5f)]).Select(point =>
                GameUtility.IsPointInPolygon(point, shape)
            )
        );
        // From (1, 1) to (4, 5) it is 3 across and 4 up, so exactly 5: the rim belongs to the
        // circle.
        Assert.Equal(
            (true, false),
            (GameUtility.IsPointInCircle(new(4, 5), new(1, 1), 5), GameUtility.IsPointInCircle(new(4, 5.1f), new(1, 1), 5))
        );
        // The line goes on beyond its two points. The foot of (9, 4) is (9, 1), far past (2, 1),
        // and the distance is 3.
        Assert.Equal(3, GameUtility.GetDistanceFromPointToLine(new(9, 4), new(1, 1), new(2, 1)), 0.001);
        // Gives fractions of a tile: 1.75 * 2.88 = 5.04 and 0.75 * 1.44 = 1.08.
        Assert.Equal((1.25f, -0.5f), GameUtility.FindCoordByTilePos(new Vector2(5.04f, 1.08f)));
    }

    /// <summary>
    /// The text ends at the first closing mark after the opening one. If either is missing, or the
    /// closing one only stands before, the result is empty.
    /// </summary>
    [Theory]
    [InlineData("a[b]c]", "b")]
    [InlineData("]a[b", "")]
    [InlineData("ab]", "")]
    public void What_stands_between_two_marks_is_found(string text, string found) =>
        Assert.Equal(found, GameUtility.GetMidStrEx(text, "[", "]"));

    [Fact]
    public void Chances_follow_their_weights()
    {
        KeyValuePair<string, float>[] weights = [new("never", 0), new("often", 3), new("seldom", 1)];
        var drawn = Enumerable
            .Range(0, 4000)
            .Select(_ => RandomUtility.RandomElementWeighted(weights))
            .CountBy(static key => key!)
            .ToDictionary();
        Assert.False(drawn.ContainsKey("never"));
        // Three parts in four of 4000 draws are 3000 on average. The spread is about 27, so a
        // margin of 200 practically never fails by chance.
        Assert.InRange(drawn["often"], 2800, 3200);
        Assert.Null(RandomUtility.RandomElementWeighted<string>([]));
    }
}
