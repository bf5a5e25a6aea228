using HomeBuild;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>The levels of the hut, on which the levels of other houses depend.</summary>
public sealed class HutTest : PlayerTest
{
    private readonly House m_Hut;

    public HutTest()
        : base(99)
    {
        Feature.RunDueEvents(m_Player);
        m_Hut = House.Find(m_Player, HouseId.Hut)!.Value;
    }

    [Theory]
    [InlineData(1, 34, 40, true)]
    [InlineData(1, 33, 40, false)]
    [InlineData(1, 34, 39, false)]
    [InlineData(10, 9999, 99999, false)]
    public void It_rises_when_the_street_is_homely_enough_and_the_copper_is_there(int level, int comfort, int copper, bool rises)
    {
        m_Hut.Data.Level = level;
        m_Player.Data.Maxima[(int)CurrencyType.Comfort] = comfort;
        m_Player[CurrencyType.CopperCoin] = copper;
        var request = new C_HOME_BUILD_UP_LEVEL { ItemId = m_Hut.Item.ItemId };
        if (!rises)
        {
            Assert.Throws<Refused>(() => Ask(request));
            Assert.Equal((level, copper), (m_Hut.Level, m_Player[CurrencyType.CopperCoin]));
            return;
        }

        Assert.Equal(level + 1, Ask<S_HOME_BUILD_UP_LEVEL>(request).Level);
        Assert.Equal(0, m_Player[CurrencyType.CopperCoin]);
    }

    [Fact]
    public void The_tasks_before_its_first_step_bring_enough_copper_for_it()
    {
        m_Player[CurrencyType.CopperCoin] = 0;
        foreach (
            var task in World.Tables.DTMockTask.DataList.TakeWhile(static task =>
                Tasks.RowOf(task.ID)!.TaskCondition!.Condition != Condition.MockBuildLevel
            )
        )
        {
            Tasks.GiveReward(m_Player, task.ID);
        }

        m_Player.Data.Maxima[(int)CurrencyType.Comfort] = 34;
        Assert.Equal(2, Ask<S_HOME_BUILD_UP_LEVEL>(new C_HOME_BUILD_UP_LEVEL { ItemId = m_Hut.Item.ItemId }).Level);
    }
}
