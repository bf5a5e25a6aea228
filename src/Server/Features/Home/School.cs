/*
 * Runs studies that raise attributes and grant rights. SchoolData holds the level reached in each
 * study and the open one with its start and length, where an OpenId of 0 means that none is open.
 * The same request both starts and finishes: Study calls StartStudy if nothing is open, and Learn
 * once the time is over. Finishing can change the speed of work, so it also retimes the batches of
 * the workshops.
 */
using Home;
using HomeBuild;

namespace Vantry.Server;

/// <summary>Studies, one at a time. They are paid for at the start. When the time is over, the client asks again, and the player knows them.</summary>
internal sealed class School : Facility
{
    public School()
        : base(BuildType.TechTree)
    {
        OnCommand<C_HOME_TECH_TREE_STUDY, S_HOME_TECH_TREE_STUDY>(Study);
        // The condition names the study and its level in one number: the last two digits are the level.
        Conditions.AddMeasure(
            Condition.TechTree,
            static (player, asked) => asked.C / 100 * 100 + player.Get<SchoolData>().Levels.GetValueOrDefault(asked.C / 100)
        );
    }

    public override void Describe(House house, BUILD_INFO info)
    {
        // Of is used instead of the bare data, so that the start sent to the client isn't in the
        // future.
        var data = Of(house.Player);
        info.TechTreeInfo = new TECH_TREE_INFO
        {
            BuildItemId = house.Item.ItemId,
            ConfigId = house.Row.BuildID,
            Location = house.Item.Location,
            Level = house.Data.Level,
            ElfId = house.Data.ElfId,
            TechTreeList =
            {
                data.Levels.Select(static each => new TECH_TREE_LIST { TechTreeId = DTTechTree.TechIdAndLevelToId(each.Key, each.Value) }),
            },
            WaitUnlockTechTreeData = DescribeStudy(data),
        };
    }

    // The elf can't be changed during a study.
    public override void OnWorkerChanged(House house, S_HOME_BUILD_SET_ELF reply) =>
        Refused.Unless(house.Player.Get<SchoolData>().OpenId == 0, Refusal.Busy, "The elf can't be changed during a study.");

    private static S_HOME_TECH_TREE_STUDY Study(Player player, C_HOME_TECH_TREE_STUDY request)
    {
        var house = House.RequireRepaired(player, request.BuildItemId, BuildType.TechTree);
        var data = Of(player);
        var row = World.Tables.DTTechTree.GetOrDefault(request.TechTreeId);
        Refused.Unless(row != null, Refusal.Mismatch, $"There is no study {request.TechTreeId}.");
        // While a study is open, only a request for that same row gets through, which is how it is
        // finished. The row must be known to exist before its ID is compared.
        Refused.Unless(data.OpenId == 0 || data.OpenId == row!.ID, Refusal.Busy, $"Study {data.OpenId} comes first.");
        var reply = new S_HOME_TECH_TREE_STUDY
        {
            BuildItemId = request.BuildItemId,
            TechTreeId = request.TechTreeId,
            Resource = new RESOURCE(),
        };
        if (data.OpenId == 0)
        {
            StartStudy(house, data, row!, reply.Resource);
            // A study that takes no time isn't answered here but falls through, and is learned
            // within the same request.
            if (data.Seconds > 0)
            {
                reply.WaitUnlockTechTreeData = DescribeStudy(data);
                return reply;
            }
        }

        // With a start at 1000, a length of 60 and a tolerance of 2, the study can be finished
        // from 1058 on.
        Refused.Unless(
            World.Now + World.ClockTolerance >= data.StartedAt + data.Seconds,
            Refusal.NotNow,
            $"The study still takes {data.StartedAt + data.Seconds - World.Now} seconds."
        );
        data.OpenId = 0;
        data.StartedAt = 0;
        data.Seconds = 0;
        Learn(player, data, row!);
        // Has to follow Learn, because the new lengths are worked out from the bonuses as they are
        // now.
        reply.BuildProductData.Add(Production.RetimeAll(player));
        Street.RefreshComfort(player, reply.Resource);
        player.ReportDeed(Condition.TechTree, row!.TechID);
        return reply;
    }

    /// <summary>
    /// Both checks and the payment come before the data is written, so a refusal leaves no study
    /// open.
    /// </summary>
    private static void StartStudy(House house, SchoolData data, DRTechTree row, RESOURCE resource)
    {
        // Levels can't be skipped or repeated. A study that was never learned counts as level 0,
        // so it begins with level 1.
        Refused.Unless(
            row.Level == data.Levels.GetValueOrDefault(row.TechID) + 1,
            Refusal.Mismatch,
            $"Level {row.Level} doesn't follow level {data.Levels.GetValueOrDefault(row.TechID)} of study {row.TechID}."
        );
        Refused.Unless(
            row.UnlockCondition.All(condition => Conditions.IsMet(house.Player, condition)),
            Refusal.Condition,
            $"A condition for study {row.ID} isn't met."
        );
        house.Player.Pay(row.LvUpItem, resource);
        data.OpenId = row.ID;
        data.StartedAt = World.Now;
        // The length is fixed now, and bonuses gained later don't shorten a study that is running.
        data.Seconds = HomeRules.StudySeconds(row.WaitTime, house.Bonuses);
    }

    // A row names the total bonus at its level, so the part of the level before is subtracted.
    private static void Learn(Player player, SchoolData data, DRTechTree row)
    {
        // If level 2 names 5 and level 3 names 8, reaching level 3 adds 3. The whole number is
        // passed on if there is no row before, if that row raises another attribute, or if
        // CoverEnble isn't false.
        var last = World.Tables.DTTechTree.Get(row.TechID, row.Level - 1)?.Attr;
        data.Levels[row.TechID] = row.Level;
        if (row.Attr is { } attr)
        {
            player.RaiseAttributes(
                [(attr.Attr, attr.Num - (last?.Attr == attr.Attr && attr.Attr_Ref is { CoverEnble: false } ? last.Num : 0))],
                AttributeSource.Study
            );
        }

        if (row.Rights is { } right)
        {
            Rights.Grant(player, [right]);
        }
    }

    private static SchoolData Of(Player player)
    {
        var data = player.Get<SchoolData>();
        // If the clock was set back, the start moves to now, so the wait is never longer than the
        // full length of the study.
        data.StartedAt = World.CapAtNow(data.StartedAt);
        return data;
    }

    /// <summary>
    /// The result is null while no study is open, so callers can put it into a message without a
    /// test.
    /// </summary>
    private static WAIT_UNLOCK_TECH_TREE_DATA? DescribeStudy(SchoolData data) =>
        data.OpenId == 0
            ? null
            : new WAIT_UNLOCK_TECH_TREE_DATA
            {
                TechTreeId = data.OpenId,
                Time = data.StartedAt,
                WaitTime = data.Seconds,
            };
}
