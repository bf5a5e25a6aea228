using Google.Protobuf;
using HomeBuild;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>The book of goals for workshops.</summary>
public sealed class ManualTest : PlayerTest
{
    private const int c_Corn = 701003;

    // Reaches two goals of the patch: enough for the first reward of its page, but not for the street's.
    public ManualTest()
        : base(99)
    {
        Feature.RunDueEvents(m_Player);
        m_Player.ReportDeed(Condition.MockProduct, HomeItemId.Carrot, 59);
        m_Player.ReportDeed(Condition.MockProduct, c_Corn, 70);
        m_Player.ReportDeed(Condition.MockProduct, HomeItemId.Carrot);
    }

    [Fact]
    public void What_was_made_is_counted_and_each_goal_and_page_pays_once()
    {
        var book = Ask<S_HOME_TARGET_MANUAL_INFO>(new C_HOME_TARGET_MANUAL_INFO());
        Assert.Equal(
            [(1, 60), (2, 60), (4, 1)],
            book.TaskList.Where(static task => task.BuildID == HouseId.Patch).Select(static task => (task.SortID, task.Count))
        );
        Assert.Equal((2, 2), (book.OverallProgress, book.SmallProgressList.Single().Count));
        int copper = m_Player[CurrencyType.CopperCoin];
        int time = m_Player[CurrencyType.SpeedUpTime];
        Ask(TaskReward(HouseId.Patch, 1));
        Ask(PageReward(HouseId.Patch, 1));
        Assert.Equal((copper + 60, time + 900), (m_Player[CurrencyType.CopperCoin], m_Player[CurrencyType.SpeedUpTime]));
        Assert.Throws<Refused>(() => Ask(TaskReward(HouseId.Patch, 1)));
        Assert.Throws<Refused>(() => Ask(PageReward(HouseId.Patch, 1)));
        book = Ask<S_HOME_TARGET_MANUAL_INFO>(new C_HOME_TARGET_MANUAL_INFO());
        Assert.Equal((1, 1), (book.TaskList[0].Status, book.SmallProgressList[0].RewardSortID));
    }

    [Fact]
    public void The_street_pays_for_goals_of_all_houses()
    {
        foreach (var row in World.Tables.DTProductTask.DataList.Where(static row => row.SortID == 1))
        {
            m_Player.ReportDeed(Condition.MockProduct, row.TaskCondition!.GetConditionParamA, row.TaskCondition.C);
        }

        var reply = Ask<S_HOME_TARGET_MANUAL_PROGRESS_REWARD>(PageReward(1, 0));
        Assert.Equal((0, 1), (reply.SortId, reply.OverallProgressRewardSortID));
        Assert.Equal(1, m_Player.CountOf(306));
        // 13 goals are reached, and the next reward needs 14.
        Assert.Throws<Refused>(() => Ask(PageReward(1, 0)));
    }

    [Theory]
    [InlineData("a goal that isn't reached", HouseId.Patch, 3, false)]
    [InlineData("a goal that doesn't exist", HouseId.Patch, 5, false)]
    [InlineData("a goal of a house without a page", HouseId.Hut, 1, false)]
    [InlineData("a page's later reward", HouseId.Patch, 2, true)]
    [InlineData("a page's reward by no number", HouseId.Patch, 0, true)]
    [InlineData("the street's reward for too few", 1, 0, true)]
    [InlineData("the street's reward by its number", 1, 1, true)]
    [InlineData("a page that doesn't exist", HouseId.Hut, 1, true)]
    [InlineData("a page below nothing", -1, -1, true)]
    public void A_claim_for_an_unreached_or_unknown_goal_is_refused(string claim, int buildId, int sortId, bool isPage) =>
        Assert.True(Record.Exception(() => Ask(isPage ? PageReward(buildId, sortId) : TaskReward(buildId, sortId))) is Refused, claim);

    private static IMessage TaskReward(int buildId, int sortId) =>
        new C_HOME_TARGET_MANUAL_TASK_REWARD { BuildId = buildId, SortId = sortId };

    private static IMessage PageReward(int buildId, int sortId) =>
        new C_HOME_TARGET_MANUAL_PROGRESS_REWARD { BuildId = buildId, SortId = sortId };
}
