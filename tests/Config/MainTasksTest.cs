/*
 * Checks the road of tasks against the tables: that what is asked can be done, that the road
 * reaches its end from wherever one stands, and that the sentences name what to make. RoadFrom
 * follows NextTask from a row, and ObtainableAt collects the items that can be had at a level. The
 * first test plays the tasks in order and carries level, things and opened areas from one to the
 * next, so a change in the order of tasks can change the verdict on later ones.
 */
using Vantry.Config;

namespace Vantry.Tests.Config;

/// <summary>Players can always continue the main tasks, whatever they have sold or used up.</summary>
public sealed class MainTasksTest
{
    // The first chapters ask for no level, and whoever has played them soon reaches this one.
    private const int c_ErrandIdPrefix = 2519;
    private const int c_StartLevel = 12;
    /// <summary>
    /// Shop fields count up to three levels above the current one, so at level 12 those that open
    /// at 15 are in.
    /// </summary>
    private const int c_LevelsAhead = 3;

    private static Tables Tables => Content.Tables;

    /// <summary>Land, levels and comfort that are asked for exist, and things can be made from what is sold at that level or drifts by.</summary>
    [Fact]
    public void What_it_asks_for_can_be_done_at_its_level()
    {
        // Whoever doesn't pay may have left closed what packs sell.
        int[] areas =
        [
            .. Tables
                .DTFogArea.DataList.Where(static row => row is { BuyProduct: null or 0, UnlockCondition: Condition.Power })
                .Select(static row => row.Id),
        ];
        int level = c_StartLevel;
        int opened = 0;
        // Whoever has sold what was given for a task finds it again before long.
        var things = ObtainableAt(level + c_LevelsAhead);
        List<string> stuck = [];
        // The order matters: main tasks come first, then those with an ID from 251900 to 251999,
        // then achievements, which are judged with the level and areas that the tasks before them
        // have left.
        foreach (
            var task in RoadFrom(Tables.DTChapterMission.DataList[0])
                .Select(static row => row.ID_Ref)
                .Concat(Tables.DTTaskDef.DataList.Where(static row => row.ID / 100 == c_ErrandIdPrefix))
                .Concat(Tables.DTAchievementMission.DataList.SelectMany(static row => row.AchievementMission_Ref))
        )
        {
            var asked = task!.TaskCondition!;
            if (asked.Condition == Condition.Level)
            {
                level = asked.C;
                things = ObtainableAt(level + c_LevelsAhead);
            }

            // Runs before the check, so the areas a task asks for already count as open for it.
            // Max keeps an earlier 5 when a later task asks for 3.
            opened = asked is { Condition: Condition.LandUnlock, A: null } ? Math.Max(opened, asked.C) : opened;
            // Areas open in the order of their table, so with opened at 2 the first two give their
            // cells. Cells with area 0 count from the start.
            var land = Tables.DTMap.DataList.Where(cell =>
                !cell.IsPierced && (cell.FogAreaId == 0 || areas.Take(opened).Contains(cell.FogAreaId))
            );
            // Conditions that depend on content are looked up in the tables; for the others it is
            // enough that TaskRules can count them. A merge also needs a thing that becomes
            // something.
            bool isPossible = asked.Condition switch
            {
                Condition.Level => Tables.DTPlayerLevel.GetOrDefault(asked.C) != null,
                Condition.LandUnlock => asked.C <= areas.Length,
                Condition.HaveHealedLand => asked.C <= land.Count(),
                Condition.HealLand => asked.C <= land.Count(static cell => cell.HealingPoint > 0),
                Condition.Use or Condition.Create or Condition.Buy => things.Exists(IsMeant),
                Condition.Match or Condition.Match5 => things.Exists(row =>
                    IsMeant(row) && (row.CombosObj1 != 0 || row.CombosObj2.Count > 0)
                ),
                Condition.TapCreate => things.Exists(row => IsMeant(row) && row.TapCreate != 0),
                Condition.HarvestFrom => things.Exists(row =>
                    IsMeant(row) && row.HarvestCreate + row.InteractCreate + row.CultivateCreate != 0
                ),
                _ => TaskRules.CanCount(asked.Condition),
            };
            if (!isPossible)
            {
                stuck.Add($"{task.ID} at level {level}: {asked}");
            }

            // An item in A decides alone. Without it the category in B does, and with neither, one
            // obtainable thing of whatever kind is enough.
            bool IsMeant(DRItemDef row) =>
                asked.HaveConditionParamA
                    ? row.ID == asked.GetConditionParamA
                    : !asked.HaveConditionParamB || row.Categories.Contains(asked.GetConditionParamB);
        }

        Assert.True(stuck.Count == 0, string.Join("\n", stuck));
    }

    /// <summary>Whoever stands on a task that was left out later, or stood there when it was moved, still comes to the end.</summary>
    [Fact]
    public void From_every_task_it_goes_on_to_the_end()
    {
        // The road from the first row sets the end that the others must reach. Take stops those
        // after as many steps as there are rows, enough for a road that visits no row twice, so a
        // circle fails instead of running on.
        int last = RoadFrom(Tables.DTChapterMission.DataList[0]).Last().ID;
        Assert.All(
            Tables.DTChapterMission.DataList,
            row => Assert.Equal(last, RoadFrom(row).Take(Tables.DTChapterMission.DataList.Count).Last().ID)
        );
    }

    /// <summary>The sentence is all that tells new players how it is done. Of what the thing is made from, a part of the name is enough.</summary>
    [Theory]
    [InlineData("en", 4)]
    [InlineData("zh-Hans", 2)]
    [InlineData("zh-Hant", 2)]
    [InlineData("ko", 2)]
    public void What_asks_to_make_a_thing_names_it_and_what_it_is_made_from(string language, int lettersInPart)
    {
        var texts = File.ReadLines(Path.Combine(ContentFolder.Path, $"Texts/{language}.tsv"))
            .Select(static line => line.Split('\t'))
            .ToDictionary(static row => row[0], static row => row[1]);
        var makers = Tables
            .DTChapterMission.DataList.Select(static row => row.ID_Ref!)
            .Where(static task => task.TaskCondition is { Condition: Condition.Create, HaveConditionParamA: true })
            .ToArray();
        // Assert.All passes on an empty list, so a filter that finds too few tasks has to fail
        // here.
        Assert.True(makers.Length > 60);
        Assert.All(
            makers,
            task =>
            {
                var thing = Tables.DTItemDef[task.TaskCondition!.GetConditionParamA];
                // Of the items that merge into the thing, the first in the table names the source.
                // First throws when there is none.
                string source = texts[Tables.DTItemDef.DataList.First(row => row.CombosObj1 == thing.ID).KeyName];
                string sentence = texts[task.TaskDescription];
                Assert.Contains(texts[thing.KeyName], sentence, StringComparison.OrdinalIgnoreCase);
                // A name shorter than the wanted part has to appear whole. A name of 6 letters
                // with parts of 4 gives 3 starts, 0 to 2, and one match is enough.
                int letters = Math.Min(lettersInPart, source.Length);
                Assert.Contains(
                    Enumerable.Range(0, source.Length - letters + 1),
                    start => sentence.Contains(source.Substring(start, letters), StringComparison.OrdinalIgnoreCase)
                );
            }
        );
    }

    /// <summary>
    /// Yields the first row too and ends at a NextTask that names no row. Rows are looked up only
    /// as the caller asks for them, which lets Take cut a road short.
    /// </summary>
    private static IEnumerable<DRChapterMission> RoadFrom(DRChapterMission first)
    {
        for (var row = first; row != null; row = Tables.DTChapterMission.GetOrDefault(row.NextTask))
        {
            yield return row;
        }
    }

    /// <summary>
    /// Starts from what can be had without other things and follows what that leads to, until
    /// nothing new turns up. Things that drift or fly by count at whatever level.
    /// </summary>
    private static List<DRItemDef> ObtainableAt(int level)
    {
        HashSet<int> obtainable = [];
        Stack<int> open = new(
            Tables
                .DTStoreField.DataList.Where(field =>
                    field.UnlockCondition is { Condition: Condition.Level } asked && asked.C <= level && field.UnlockConsume == 0
                )
                .Select(static field => Tables.DTStoreGoods.GetOrDefault(field.StoreItem)?.ItemID ?? 0)
                .Concat(Tables.DTFlotage.DataList.Select(static row => row.ClickOutput))
                .Concat(Tables.DTFlyItemDef.DataList.Select(static row => row.TapCreate))
        );
        while (open.TryPop(out int id))
        {
            if (Tables.DTRewardGroup.GetOrDefault(id) is { } group)
            {
                group.RewardList.ForEach(each => each.ForEach(one => open.Push(one.ID)));
            }
            else if (obtainable.Add(id) && Tables.DTItemDef.GetOrDefault(id) is { } row)
            {
                // Only CombosObj1 is followed, so a thing that comes solely from a merge in
                // CombosObj2 doesn't count.
                Array.ForEach((int[])[row.CombosObj1, row.TapCreate, row.HarvestCreate, row.NearbyCreate, row.ChargingCreate], open.Push);
            }
        }

        // Ids without a row in the item table drop out here.
        return Tables.DTItemDef.DataList.FindAll(row => obtainable.Contains(row.ID));
    }
}
