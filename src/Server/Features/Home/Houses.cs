/*
 * Answers the requests that work alike for houses of different types: describing, repairing,
 * raising, staffing and speeding up. The constructor binds each request to a static handler, which
 * finds the House, checks the rules and collects what changed in the reply's RESOURCE. What is
 * special to a type is left to the Facility from Facility.Of, which may be null. Repair, Raise and
 * SetWorker change the stored state before they call the facility's hook, because hooks read the
 * house as it is now.
 */
using Home;
using HomeBuild;

namespace Vantry.Server;

/// <summary>What all houses of the street have in common: they are repaired and raised to higher levels, and elves work in them.</summary>
internal sealed class Houses : Feature
{
    public Houses()
    {
        OnQuery<C_HOME_BUILD_INFO, S_HOME_BUILD_INFO>(Describe);
        OnCommand<C_HOME_BUILD_MAKE, S_HOME_BUILD_MAKE>(Repair);
        OnCommand<C_HOME_BUILD_UP_LEVEL, S_HOME_BUILD_UP_LEVEL>(Raise);
        OnCommand<C_GM_UP_LEVEL_HOME_BUILD, S_GM_UP_LEVEL_HOME_BUILD>(RaiseTo);
        OnCommand<C_HOME_BUILD_SET_ELF, S_HOME_BUILD_SET_ELF>(SetWorker);
        OnCommand<C_HOME_ACCELERATE_TIME, S_HOME_ACCELERATE_TIME>(SpeedUp);
        // A house that the player doesn't have measures 0, and so does a ruin, because House.Level
        // is 0 for it.
        Conditions.AddMeasure(Condition.MockBuildLevel, static (player, asked) => House.Find(player, asked.GetConditionParamA)?.Level ?? 0);
        Conditions.AddMeasure(
            Condition.UnlockMockBuild,
            static (player, asked) => House.Find(player, asked.GetConditionParamA) is { IsRuin: false } ? 1 : 0
        );
    }

    /// <summary>Gives the bonuses of the level that the house has just reached.</summary>
    public static void GrantLevelBonuses(House house) =>
        house.Player.RaiseAttributes(
            (house.LevelRow?.Attr ?? []).Select(static attr => (attr.Attr, (float)attr.Num)),
            AttributeSource.Level
        );

    /// <summary>
    /// The facilities write into one shared BUILD_INFO, each filling its own part. A house whose
    /// type has no facility adds nothing.
    /// </summary>
    public static BUILD_INFO Describe(IEnumerable<House> houses)
    {
        var info = new BUILD_INFO();
        foreach (var house in houses)
        {
            Facility.Of(house)?.Describe(house, info);
        }

        return info;
    }

    /// <summary>
    /// An empty list of ids asks for the whole street, ruins included. Otherwise House.Get refuses
    /// the request at the first id that isn't a building of the player.
    /// </summary>
    private static S_HOME_BUILD_INFO Describe(Player player, C_HOME_BUILD_INFO request) =>
        new()
        {
            BuildInfo = Describe(
                request.BuildItemIds.Count == 0 ? House.All(player) : request.BuildItemIds.Select(id => House.Get(player, id))
            ),
        };

    /// <summary>
    /// Everything that can be checked here is checked before Pay. The location must change before
    /// the item is cloned, or the client would be told that the house is still a ruin.
    /// </summary>
    private static S_HOME_BUILD_MAKE Repair(Player player, C_HOME_BUILD_MAKE request)
    {
        var house = House.Get(player, request.BuildItemId);
        Refused.Unless(house.IsRuin, Refusal.NotNow, $"{house.Item} isn't a ruin.");
        CheckConditions(player, house.Row.UnlockCondition);
        var reply = new S_HOME_BUILD_MAKE { BuildItemId = request.BuildItemId, Resource = new RESOURCE() };
        player.Pay([house.Row.ConsumedCurrency, .. house.Row.ConsumedItem], reply.Resource);
        house.Item.Location = ItemLocation.OnLand;
        // This works for level 1 too: LevelRow reads the stored level, which starts at 1, and not
        // House.Level, which was 0 for the ruin.
        GrantLevelBonuses(house);
        Facility.Of(house)?.OnRepaired(house, reply.Resource);
        Street.RefreshComfort(player, reply.Resource);
        // The JSON is set on a clone, so it travels in the reply only and isn't kept on the
        // street's item. It is built after OnRepaired, so that it shows what the facility has just
        // set up.
        var repaired = house.Item.Clone();
        repaired.BuildInfoJson = Facility.Of(house)?.DescribeRepaired(house)?.ToString() ?? "";
        reply.Resource.ChangeHomeItems.Add(repaired);
        player.ReportDeed(Condition.UnlockMockBuild, house.Row.BuildID);
        return reply;
    }

    /// <summary>
    /// The row of the current level holds the conditions and the price of the next one. Going from
    /// 3 to 4 checks and pays row 3, then RaiseByOne gives the bonuses and items of row 4.
    /// </summary>
    private static S_HOME_BUILD_UP_LEVEL Raise(Player player, C_HOME_BUILD_UP_LEVEL request)
    {
        var house = House.RequireRepaired(player, request.ItemId);
        var row = house.LevelRow;
        Refused.Unless(row != null && house.Level < house.Row.MaxLevel, Refusal.NotNow, $"{house.Item} has no higher level.");
        CheckConditions(player, row!.LvUpCondition);
        var reply = new S_HOME_BUILD_UP_LEVEL { ItemId = request.ItemId, Resource = new RESOURCE() };
        player.Pay([row.ConsumedCurrency, .. row.ConsumedItem], reply.Resource);
        RaiseByOne(house, reply.Resource);
        reply.Level = house.Level;
        return reply;
    }

    // For testers: raises a house to any level for free.
    private static S_GM_UP_LEVEL_HOME_BUILD RaiseTo(Player player, C_GM_UP_LEVEL_HOME_BUILD request)
    {
        var house = House.RequireRepaired(player, request.ItemId);
        Refused.Unless(
            World.IsDebug && request.Level <= house.Row.MaxLevel,
            Refusal.NotNow,
            $"This server isn't for tests, or there is no level {request.Level}."
        );
        var reply = new S_GM_UP_LEVEL_HOME_BUILD { ItemId = request.ItemId, Resource = new RESOURCE() };
        // Goes level by level, so that no level's gifts are left out: from 2 to 5 it runs three
        // times. A request for the present level or a lower one changes nothing, and the reply
        // tells the level as it is.
        while (house.Level < request.Level)
        {
            RaiseByOne(house, reply.Resource);
        }

        reply.Level = house.Level;
        return reply;
    }

    /// <summary>
    /// Takes no payment and checks no limit; its callers do that. The level must rise first,
    /// because LevelRow, the bonuses and the facility's hook all go by the stored level.
    /// </summary>
    private static void RaiseByOne(House house, RESOURCE resource)
    {
        house.Data.Level++;
        GrantLevelBonuses(house);
        foreach (var gift in house.LevelRow?.RewardItem ?? [])
        {
            house.Player.Give(gift.ID, gift.Num, resource);
        }

        Facility.Of(house)?.OnRaised(house, resource);
        Street.RefreshComfort(house.Player, resource);
        house.Player.ReportDeed(Condition.MockBuildLevel, house.Row.BuildID);
    }

    /// <summary>
    /// Releases the elf that worked here, then puts the requested one in its place. An empty ElfId
    /// only releases.
    /// </summary>
    private static S_HOME_BUILD_SET_ELF SetWorker(Player player, C_HOME_BUILD_SET_ELF request)
    {
        var house = House.RequireRepaired(player, request.BuildItemId);
        var reply = new S_HOME_BUILD_SET_ELF
        {
            BuildItemId = request.BuildItemId,
            ElfId = request.ElfId,
            Resource = new RESOURCE(),
        };
        // No elf matches if none was assigned, or if the stored id belongs to no elf of the
        // player; then there is nobody to release.
        if (player.Data.Elfs.FirstOrDefault(elf => elf.ElfId == house.Data.ElfId) is { } last)
        {
            last.Action = Elves.Idle;
            last.BuildItemId = "";
            reply.Resource.ChangeElfs.Add(last);
            if (last.Capacity == 0)
            {
                // A tired elf may have been sent to work on its way to bed.
                ElfHomes.SendToBed(player, last, reply.Resource);
            }
        }

        if (request.ElfId != "")
        {
            // WorkPlace is compared with the house's BuildID, not with its type or item id. The
            // last elf was released above, so one that is asked for again in its own house is no
            // longer marked as working when it is checked.
            var elf = Elves.Get(player, request.ElfId);
            Refused.Unless(
                Elves.IsFree(elf) && World.Tables.DTElfConfig[elf.ConfigId ?? 0].WorkPlace == house.Row.BuildID,
                Refusal.Mismatch,
                $"Elf '{request.ElfId}' is busy, or can't work in this house."
            );
            elf.Action = Elves.Working;
            elf.BuildItemId = house.Item.ItemId;
            ElfHomes.LeaveBed(player, elf, reply.Resource);
            reply.Resource.ChangeElfs.Add(elf);
        }

        // Stored before the hook runs, so that house.Worker and house.Bonuses already give the new
        // elf there, or none.
        house.Data.ElfId = request.ElfId;
        Facility.Of(house)?.OnWorkerChanged(house, reply);
        return reply;
    }

    private static S_HOME_ACCELERATE_TIME SpeedUp(Player player, C_HOME_ACCELERATE_TIME request)
    {
        // Zero and negative times are stopped here, before anything is shortened or charged.
        Refused.Unless(request.ConsumeTime > 0, Refusal.Mismatch, $"{request.ConsumeTime} seconds can't be skipped.");
        var reply = new S_HOME_ACCELERATE_TIME
        {
            ConsumeTime = request.ConsumeTime,
            ConsumeType = request.ConsumeType,
            ItemId = request.ItemId,
            OrderId = request.OrderId,
            Key = request.Key,
            FogAreaId = request.FogAreaId,
            GuideFreeStatus = request.GuideFreeStatus,
            Resource = new RESOURCE(),
        };
        bool isGuided = false;
        if (request.ConsumeType == SpeedUpTarget.Fog)
        {
            reply.WaitTime = Street.SpeedUpClearing(player, request.FogAreaId, request.ConsumeTime);
        }
        else
        {
            Refused.Unless(
                request.ConsumeType == SpeedUpTarget.Production,
                Refusal.Mismatch,
                $"Nothing of type {request.ConsumeType} can be sped up."
            );
            var house = House.RequireRepaired(player, request.ItemId);
            var facility = Facility.Of(house) ?? throw new Refused(Refusal.Mismatch, $"There is nothing to speed up in {house.Item}.");
            // Facilities that don't override SpeedUp refuse in the base class. The charge comes
            // only further down, so such a refusal costs no seconds.
            facility.SpeedUp(house, request, reply);
            // Only production in the house with the id HouseId.Patch can be free, and only if the
            // client asks for it; clearing fog leaves this false.
            isGuided = request.GuideFreeStatus == 1 && house.Row.BuildID == HouseId.Patch;
        }

        // The first speed-up is free, because a guide shows it, but not for more time than the player could pay.
        if (!isGuided || request.ConsumeTime > player[CurrencyType.SpeedUpTime] || !Street.TryUseFreeSpeedUp(player))
        {
            // The tests above stop at the first that applies, so TryUseFreeSpeedUp is called only
            // for a guided request that the player could pay. With 50 seconds owned and 60
            // requested, it isn't called, and the free use isn't spent.
            player.Pay(CurrencyType.SpeedUpTime, request.ConsumeTime, reply.Resource);
        }

        return reply;
    }

    /// <summary>
    /// An empty list of conditions passes.
    /// </summary>
    private static void CheckConditions(Player player, IEnumerable<ConditionParam> conditions) =>
        Refused.Unless(
            conditions.All(condition => Conditions.IsMet(player, condition)),
            Refusal.Condition,
            "A condition for this house isn't met."
        );
}
