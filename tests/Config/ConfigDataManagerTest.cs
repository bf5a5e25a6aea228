using System.Text.Json.Nodes;
using GameExpand;
using Vantry.Config;

namespace Vantry.Tests.Config;

public sealed class ConfigDataManagerTest
{
    private readonly ConfigDataManager m_Manager = new();

    [Fact]
    public void Chains_go_by_level_and_the_best_eggs_are_known()
    {
        Content.CreateTables(
            m_Manager,
            Item(3, 7, 3),
            Item(1, 7, 1),
            Item(2, 7, 2),
            Egg(10, 1),
            Egg(11, 3),
            Egg(12, 3),
            Elf(20, 8, 1),
            Elf(21, 8, 4),
            Elf(22, 8, 4)
        );
        Assert.Equal([1, 2, 3], m_Manager.ChainItemDefDicts[7].Select(item => item.ID));
        Assert.Equal((11, null), (m_Manager.MaxQualityMysteryEgg?.ID, m_Manager.MaxQualityUniversalEgg));
        Assert.Equal((21, 0), (m_Manager.GetElfMaxConfigId(8), m_Manager.GetElfMaxConfigId(7)));

        static (string, JsonObject) Item(int id, int chain, int level) =>
            ("ItemDef", Content.Row("DRItemDef", ("ID", id), ("KeyChain", chain), ("Level", level)));
        static (string, JsonObject) Egg(int id, int quality) =>
            ("ItemDef", Content.Row("DRItemDef", ("ID", id), ("IsEgg", true), ("Quality", quality)));
        static (string, JsonObject) Elf(int id, int chain, int level) =>
            ("ElfConfig", Content.Row("DRElfConfig", ("ID", id), ("Key_Chain", chain), ("Level", level)));
    }

    [Fact]
    public void Ties_count_up_to_the_last_slot_in_use()
    {
        Content.CreateTables(m_Manager, Tie(1, 5, 0, 7), Tie(2, 0, 0, 0));
        Assert.Equal((3, 0), (m_Manager.ElfTieDic[1].Count, m_Manager.ElfTieDic[2].Count));

        static (string, JsonObject) Tie(int id, int first, int second, int third) =>
            ("ElfTie", Content.Row("DRElfTie", ("ID", id), ("TiedElf1", first), ("TiedElf2", second), ("TiedElf3", third)));
    }

    [Fact]
    public void A_suit_with_two_hats_is_refused()
    {
        var error = Assert.Throws<ConfigException>(() => Content.CreateTables(m_Manager, Hat(1), Hat(2)));
        Assert.Equal(("ClothItem", "2 (ItemID 2)"), (error.File, error.Row));

        static (string, JsonObject) Hat(int id) =>
            ("ClothItem", Content.Row("DRClothItem", ("ItemID", id), ("SuitID", 9), ("ClothType", 3)));
    }

    [Fact]
    public void Daily_tasks_with_a_waiting_reward_come_first()
    {
        m_Manager.DailyTaskList.AddRange([5, 3, 9, 7]);
        m_Manager.RefreshDailyTask(
            new Dictionary<int, DAY_TASK>
            {
                [3] = new() { Status = 2 },
                [9] = new() { Status = 1 },
            }
        );
        Assert.Equal([3, 9, 5, 7], m_Manager.DailyTaskList);
    }

    [Fact]
    public void Achievements_with_a_waiting_reward_come_first_and_unknown_ones_last()
    {
        // The priorities are in the opposite order, so that only the states can explain the result.
        Content.CreateTables(
            m_Manager,
            Task(1, 3),
            Task(2, 8),
            Mission(11, 6, 1, 2),
            Mission(12, 5, 1, 2),
            Mission(13, 4, 1, 2),
            Mission(14, 3, 1),
            Mission(15, 2, 1),
            Mission(16, 1),
            Mission(17, 0, 2)
        );
        Assert.Equal([11, 12, 13, 14, 15, 17], m_Manager.AchievementTypeDicts[4]);
        m_Manager.RefeshAchievementTask(
            new Dictionary<int, ACHIEVEMENT_TASK>
            {
                // The first step was reached, and something was lost since.
                [11] = new() { TaskId = 2, Completed = 1 },
                [12] = new()
                {
                    TaskId = 2,
                    Completed = 3,
                    GetRewardTaskId = { 1 },
                },
                [13] = new() { Completed = 8, GetRewardTaskId = { 1 } },
                [14] = new(),
                [15] = new() { TaskId = 1, ConditionParam = 2 },
            }
        );
        Assert.Equal([14, 13, 11, 15, 12, 17], m_Manager.AchievementTypeDicts[4]);

        static (string, JsonObject) Task(int id, int count) =>
            ("TaskDef", Content.Row("DRTaskDef", ("ID", id), ("TaskCondition", new JsonObject { ["Condition"] = 4, ["C"] = count })));
        static (string, JsonObject) Mission(int id, int priority, params int[] tasks) =>
            (
                "AchievementMission",
                Content.Row(
                    "DRAchievementMission",
                    ("ID", id),
                    ("AchievementClass", 4),
                    ("Priority", priority),
                    ("AchievementMission", new JsonArray([.. tasks]))
                )
            );
    }
}
