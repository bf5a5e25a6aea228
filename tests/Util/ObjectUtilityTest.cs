using Vantry.Game;

namespace Vantry.Tests.Util;

public sealed class ObjectUtilityTest
{
    private class Named
    {
        public string? Name { get; set; }
    }

    private sealed class Counted(int count) : Named
    {
        public int Count => count;
    }

    [Fact]
    public void A_record_takes_over_all_that_the_other_has()
    {
        var target = new Counted(3) { Name = "Shell" };
        ObjectUtility.CloneByReflection(new Counted(0), target);
        Assert.Equal(("Shell", 0), (target.Name, target.Count));
        ObjectUtility.CloneByReflection(new Counted(5) { Name = "Peach" }, target);
        Assert.Equal(("Peach", 5), (target.Name, target.Count));
    }
}
