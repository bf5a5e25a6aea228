/*
 * Checks how TallyMergeOutputs splits a number of things into groups of five and three.
 */
using Vantry.Config;

namespace Vantry.Tests.Config;

public sealed class MergeRulesTest
{
    /// <summary>
    /// Six makes two threes rather than a five, and with isMerge5 a four gives nothing.
    /// </summary>
    [Theory]
    [InlineData(3, false, 0, 1)]
    [InlineData(4, false, 0, 1)]
    [InlineData(5, false, 1, 0)]
    [InlineData(6, false, 0, 2)]
    [InlineData(8, false, 1, 1)]
    [InlineData(10, false, 2, 0)]
    [InlineData(11, false, 0, 3)]
    [InlineData(4, true, 0, 0)]
    [InlineData(9, true, 1, 0)]
    public void Things_are_counted_in_fives_and_threes(int count, bool isMerge5, int fives, int threes) =>
        Assert.Equal((fives, threes), MergeRules.TallyMergeOutputs(count, isMerge5));
}
