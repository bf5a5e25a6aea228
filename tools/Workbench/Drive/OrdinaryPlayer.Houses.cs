using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

// The player's work on Cloudrow, by the calls that taps make. Houses need goods, and these are produced.
public sealed partial class OrdinaryPlayer
{
    private const int c_Stock = 12;
    private const int c_FullCupboard = 15;
    private const int c_Neighbours = 3;

    private HashSet<(int Table, int Guest)> m_Patient = [];

    private static IEnumerable<BuildItemCtrl> Houses => BuildingMgr.Instance.BuildTypeDic.Values.SelectMany(static same => same);
    private static IEnumerable<T> Standing<T>() where T : BuildItemCtrl => Houses.OfType<T>().Where(static house => !house.Info.IsBuildingToBeRepaired);
    private static IEnumerable<BuildItemCtrl> Ruins => Houses.Where(static house => house.Info.IsBuildingToBeRepaired
        && TileMgr.Instance.GetTile(house.X, house.Y) is { Fogged: false } && ConditionMgr.Instance.IsMeetCondition(house.BuildDef.UnlockCondition));

    private string? TendStreet()
    {
        CountNeeds();
        return Harvest() ?? Cook() ?? Serve() ?? LoadTrains() ?? ShakeTree() ?? TakeGoals() ?? Hire() ?? Study() ?? Build() ?? ClearFog() ?? Begin()
            ?? Widen() ?? Furnish() ?? Sell();
    }

    private string? Harvest() => Standing<ProductBuildItemCtrl>().FirstOrDefault(house => MayTry(house.Info.ItemId)
            && house.ProductInfo.ProductQueue.Values.Where(static batch => batch.IsComplete).Sum(static batch => batch.ProductNum) is > 0 and int done
            && done <= BuildingMgr.Instance.WarehouseInfo!.SurplusCapacity) is { } workshop
        ? Do("harvests", workshop.Info.ItemId, () => workshop.ReapAllProduct(null)) : null;

    private string? Serve()
    {
        foreach (var restaurant in Standing<RestaurantBuildItemCtrl>())
        {
            var info = restaurant.RestaurantInfo;
            if (info.Orders.Values.FirstOrDefault(order => order is { WaitRefreshing: false, IsMeet: true } && MayTry($"guest{order.OrderId}")
                && order.OrderItemInfos.TrueForAll(static item => CanSpare(item.ConfigId, item.NeedNum))) is { } order)
            {
                return Do("guests served", $"guest{order.OrderId}", () => restaurant.SubmitOrder(order.OrderId, null));
            }

            if (info.DRDailyOrder is { } next && info.DailyTaskRewardLv < next.RewardLv && info.TodayOrderCount >= next.TaskCondition && MayTry("guests of the day"))
            {
                return Do("rewards for guests", "guests of the day", restaurant.ReceiveDailyTaskReward);
            }
        }

        return null;
    }

    // Sends guests away if they can't be served for the second time, to make room for others.
    private void SendGuestsAway()
    {
        foreach (var restaurant in Standing<RestaurantBuildItemCtrl>())
        {
            RestaurantOrder[] waiting = [.. restaurant.RestaurantInfo.Orders.Values.Where(static order => order is { WaitRefreshing: false, IsMeet: false })];
            foreach (var order in waiting.Where(order => m_Patient.Contains((order.OrderId, order.ElfConfigId))))
            {
                Do("guests sent away", $"guest{order.OrderId}", () => restaurant.RefreshOrder(order.OrderId));
            }

            m_Patient = [.. waiting.Select(static order => (order.OrderId, order.ElfConfigId))];
        }
    }

    private string? LoadTrains()
    {
        foreach (var halt in Standing<TrainBuildItemCtrl>())
        {
            foreach (var order in halt.TrainInfo.Orders)
            {
                if (order.IsComplete && MayTry($"train{order.Id}"))
                {
                    return Do("trains unpacked", $"train{order.Id}", () => halt.ClaimOrderReward(order.Id));
                }

                if (!order.IsDepart && order.OrderItemInfos.Find(item => item.CanFilled && MayTry($"train{order.Id}.{item.Id}")) is { } full)
                {
                    return Do("carriages loaded", $"train{order.Id}.{full.Id}", () => halt.Lading(order.Id, full.Id, 0, isUseCoupon: false, null));
                }

                if (!order.IsDepart && UserDataManager.Instance.TodayApplyOrderHelpCount < c_Neighbours
                    && order.OrderItemInfos.Where(static item => !item.Filled).MaxBy(static item => item.RemainingNeedNum * Rows.DTHomeItemDef[item.ConfigId].WareHousePrice)
                        is { IsCallHelp: false, IsTrainCallHelp: false } dearest && MayTry($"help{order.Id}"))
                {
                    return Do("neighbours asked", $"help{order.Id}", () => ChatManager.Instance.C_CHAT_HELP_ORDER_STATUS(halt.Info.ItemId, order.Id, dearest.Id,
                        () => BuildingMgr.Instance.OnHOME_TRAIN_HELP_ORDER_STATUS(halt.Info.ItemId, order.Id, dearest.Id)));
                }
            }
        }

        return null;
    }

    private string? ShakeTree() => Standing<YaoQianShuBuildItemCtrl>().FirstOrDefault(tree => tree.YaoQianShuInfo.Thirds > 0 && MayTry(tree.Info.ItemId)) is { } tree
        ? Do("trees shaken", tree.Info.ItemId, () => tree.ReceiveAward(null)) : null;

    private string? TakeGoals()
    {
        var book = ProductionManualMgr.Instance;
        foreach (var page in book.ProductionManualBuildInfos.Values)
        {
            if (page.TaskInfos.Values.FirstOrDefault(static task => task is { IsComplete: true, IsReceivedReward: false }) is { DRProductTask: { } goal }
                && MayTry($"goal{goal.BuildID}.{goal.SortID}"))
            {
                return Do("goals", $"goal{goal.BuildID}.{goal.SortID}", () => book.ReceiveTaskReward(goal.BuildID, goal.SortID));
            }

            if (page.CanReceiveProgressReward && MayTry($"page{page.BuildDef.BuildID}"))
            {
                return Do("pages of goals", $"page{page.BuildDef.BuildID}", () => book.ReceiveProgressReward(page.BuildDef.BuildID, page.DRProductBook!.SortID));
            }
        }

        return ManualRules.CanTake(book.DRProductBook, book.TotalProgressRewardSortId, book.TotalCompleteTaskNum) && MayTry("book")
            ? Do("pages of goals", "book", () => book.ReceiveProgressReward(ManualRules.Street, 0)) : null;
    }

    // Assigns an idle elf to the house where it works.
    private string? Hire()
    {
        foreach (var house in Standing<BuildItemCtrl>().Where(house => house.BuildInfo.WorkInBuildElfId == "" && MayTry(house.Info.ItemId + "elf")))
        {
            if (ElfMgr.Instance.AllElfDic.Values.FirstOrDefault(elf => elf.IsCommonActionStatus && elf.DRElf.WorkPlace == house.BuildDef.BuildID) is { } elf)
            {
                return Do("elves hired", house.Info.ItemId + "elf", () => house.ChangeWorkElf(elf.ElfServerId));
            }
        }

        return null;
    }

    private string? Study()
    {
        foreach (var school in Standing<TechTreeBuildItemCtrl>())
        {
            var open = school.TechTreeInfo.StudyingTechTreeNode;
            var next = open is { IsStudyEnd: true } ? open.TargetDRTechTree : open == null && NextStudy is { } study && GameResourceMgr.SatisfyResourceNum(study.LvUpItem)
                && CanSpend(study.LvUpItem.Where(static item => item.ID == (int)CurrencyType.CopperCoin)) ? study : null;
            if (next is { } row && MayTry("study"))
            {
                return Do(open == null ? "studies begun" : "studies ended", "study", () => school.Study(row.ID));
            }
        }

        return null;
    }

    // Builds the hut first, then ruins, then what the hut or the task waits for, then the house with the lowest level.
    private string? Build()
    {
        foreach (var house in Houses.Where(house => MayTry(house.Info.ItemId + "rise")).OrderByDescending(static house => house.BuildDef.BuildType == BuildType.Home)
            .ThenByDescending(static house => house.Info.IsBuildingToBeRepaired).ThenByDescending(static house => HutWaitsFor(house) || TaskWaitsFor(house))
            .ThenBy(static house => house.BuildInfo.Level).ToArray())
        {
            if ((house.Info.IsBuildingToBeRepaired ? Ruins.Contains(house) ? Repair(house) : null : MayRise(house) ? LevelUp(house) : null) is { } deed)
            {
                Refuse(house.Info.ItemId + "rise", c_Look);
                return deed;
            }
        }

        return null;
    }

    private static bool TaskWaitsFor(BuildItemCtrl house) => IsAsked(Condition.TechTree) && house.BuildDef.BuildType == BuildType.TechTree;

    private static bool MayRise(BuildItemCtrl house) => house.BuildInfo.DRBuildLevel is { } row
        && (house.BuildDef.BuildType == BuildType.Home || HutWaitsFor(house) || CanSpend([row.ConsumedCurrency, .. row.ConsumedItem]));

    // Uses speed-ups for fog, which takes longest.
    private string? ClearFog()
    {
        var now = TimeUtility.GetClientEpochTimestamp();
        if (FogMgr.Instance.FogAreaDic.Values.FirstOrDefault(area => area.UnlockStartTime > 0 && MayTry($"clear{area.Id}")) is { } area)
        {
            long left = area.UnlockStartTime + area.WaitTime - now;
            int seconds = (int)Math.Min(left, Count(CurrencyType.SpeedUpTime));
            return left <= 0 ? Do("areas opened", $"clear{area.Id}", () => FogMgr.UnlockFogArea(area))
                : seconds > 0 ? Do("speed-ups", $"clear{area.Id}", () => OperateMgr.UseSpeedUp_FogUnlock(seconds, area.Id)) : null;
        }

        return OpenFog() ? "fog" : null;
    }

    private string? Cook()
    {
        foreach (var kitchen in Standing<KitchenBuildItemCtrl>())
        {
            var info = kitchen.KitchenInfo;
            if (info.LevelRow(info.CookingSkillLevel) is { } row && info.LevelRow(info.CookingSkillLevel + 1) != null && !Practises(kitchen)
                && ConditionMgr.Instance.IsMeetCondition(row.LvUpCondition) && CanSpend([row.ConsumedCurrency, .. row.ConsumedItem]) && MayTry(info.ItemId + "rise"))
            {
                return Do("kitchens raised", info.ItemId + "rise", () => CookingMgr.Instance.KitchenCookingLevelUp(info.ItemId));
            }

            CookbookCtrl[] books = [.. CookingMgr.Instance.Cookbooks.Values.Where(book => info.FoodTypes.Contains(book.CookbookDef.FoodType)
                && book.CookbookDef.Level <= info.CookingSkillLevel && MayTry($"book{book.CookbookDef.CookbookID}"))];
            if (Array.Find(books, static book => !book.IsDevelopment) is { } riddle)
            {
                return Do("recipes found out", $"book{riddle.CookbookDef.CookbookID}", () => CookingMgr.Instance.CookbookDevelopmen(riddle.CookbookDef.CookbookID));
            }

            if (Array.Find(books, static book => book.CanStarUp) is { } star)
            {
                return Do("stars", $"book{star.CookbookDef.CookbookID}", star.StarUp);
            }

            // Cooks what is needed, what uses surplus ingredients, and sometimes a dish for practice.
            bool mayPractise = Practises(kitchen) && (MayTry("practice") || HutWaitsFor(Condition.KitchenLevel));
            if (Array.Find(books, book => book.GetMaxCookingNum() > 0 && (Missing(book.CookbookDef.FoodID) > 0 || mayPractise || IsLeftOver(book.HomeItemDef.ProductNeeded))
                && book.HomeItemDef.ProductNeeded.TrueForAll(static part => CanSpare(part.ID, part.Num))
                && KitchenRules.IsRoomFor(book.CookbookDef.FoodID_Ref!, 1, BuildingMgr.Instance.WarehouseInfo!.SurplusCapacity)) is { } dish)
            {
                Refuse("practice", c_Pointless);
                return Do("dishes", $"book{dish.CookbookDef.CookbookID}", () => kitchen.Cooking(dish.CookbookDef.CookbookID, 1, !dish.IsMastery));
            }
        }

        return null;
    }

    private static bool Practises(KitchenBuildItemCtrl kitchen) =>
        kitchen.KitchenInfo is var info && info.LevelRow(info.CookingSkillLevel) is { } row && info.Exp < row.KitchenExp;

    // Produces first what ruins need, then other missing goods: quick ones during the visit, and those that take longest before a night.
    private string? Begin()
    {
        foreach (var workshop in Standing<ProductBuildItemCtrl>().Where(house => MayTry(house.Info.ItemId)))
        {
            var info = workshop.ProductInfo;
            int best = info.ProductQueue.Count >= info.ProductQueueCount ? 0 : info.Formulas.Keys.Select(static id => Rows.DTHomeItemDef[id])
                .Where(row => GameResourceMgr.SatisfyResourceNum(row.ProductNeeded) && (Kept(row.ID) > Coming(row.ID)
                    || (Missing(row.ID) > 0 || IsLeftOver(row.ProductNeeded)) && row.ProductNeeded.TrueForAll(static part => CanSpare(part.ID, part.Num))))
                .OrderByDescending(static row => Kept(row.ID) > Coming(row.ID)).ThenByDescending(row => Missing(row.ID) > 0)
                .ThenBy(row => m_IsLeaving ? -Math.Max(1, Missing(row.ID)) * row.ProductTime : Missing(row.ID) > 0 ? row.ProductTime : Coming(row.ID))
                .Select(static row => row.ID).FirstOrDefault();
            if (best != 0)
            {
                return Do("batches", workshop.Info.ItemId, () => workshop.Production(best));
            }
        }

        return null;
    }

    // Buys further places for batches, if the player can pay for them.
    private string? Widen() => Standing<ProductBuildItemCtrl>().OrderBy(static house => house.BuildDef.SortOrder).FirstOrDefault(house => MayTry(house.Info.ItemId + "wide")
            && HomeRules.NextSlot(house.BuildDef, house.ProductInfo.ProductQueueCount) is { } price && GameResourceMgr.SatisfyResourceNum(price)) is { } workshop
        ? Do("places for batches", workshop.Info.ItemId + "wide", () => workshop.UnlockProductQueue()) : null;

    // Puts stored buildings onto the map, as near to the middle as possible.
    private string? Furnish()
    {
        var editor = OperateMgr.Instance;
        if (!MayTry("furnish"))
        {
            return null;
        }

        // A form that is about to open would receive the tap.
        hand.Wait(c_Look);
        if (!GameEntry.UI.IsIdle(UIGroupId.Default) || !GameEntry.UI.IsIdle(UIGroupId.Dialog))
        {
            return null;
        }

        if (!TryTap(Texts.Get("Function/Edit")))
        {
            return null;
        }

        Refuse("furnish", c_Pointless);
        hand.Get(nameof(OperateMapEditorForm));
        hand.Wait(c_Look);
        hand.Tap(Texts.Get("UI/Furnish/Stores"));
        hand.Wait(c_Look);
        int placed = 0;
        foreach (var stored in editor.GetAllStorageItemInfos().Values.SelectMany(static store => store.Values).Where(static stored => stored.ItemDef.Comfort > 0).ToArray())
        {
            for (int count = stored.ItemIds.Count; count > 0; count--, placed++)
            {
                editor.ItemPlace(stored.ItemDef, stored.Source);
                hand.Wait(c_Look / 2);
            }
        }

        hand.Tap(placed > 0 ? Texts.Get("UI/Furnish/Keep") : Texts.Get("UI/Furnish/Cancel"));
        hand.Wait(c_Look);
        TryTap(Texts.Get("UI/Furnish/Back"));
        hand.WaitFor("the frame", static () => !OperateMgr.Instance.EnabledEditMode);
        return placed > 0 ? "furnished" : null;
    }

    // Sells goods that aren't needed, and some of the most common ones if there is hardly room for a harvest.
    private string? Sell()
    {
        var cupboard = BuildingMgr.Instance.WarehouseInfo!;
        int keep = cupboard.SurplusCapacity > c_FullCupboard ? c_Stock : c_Stock / 3;
        var (most, spare) = cupboard.Props.Values.Where(static prop => prop is { Num: > 0, HomeItemDef: { TakeUpSpace: true, WareHousePrice: > 0 } })
            .Select(prop => (prop, Spare: prop.Num - m_Needs.GetValueOrDefault(prop.ConfigId))).OrderByDescending(static each => each.Spare).FirstOrDefault();
        int count = spare > keep ? spare - keep / 2 : cupboard.SurplusCapacity < c_FullCupboard / 3 ? (most?.Num + 1) / 2 ?? 0 : 0;
        return count > 0 && MayTry("sell") ? Do("sales", "sell", () => Standing<WarehouseBuildItemCtrl>().First().SellProp(most!.ConfigId, count)) : null;
    }

    // An action without success is left alone for a while.
    private string Do(string deed, string what, Action act)
    {
        Refuse(what, 3 * c_Look);
        act();
        hand.Wait(c_Look / 4);
        hand.WaitFor("an answer", static () => CheckProtosManager.Instance.ActiveProtoCount == 0);
        return deed;
    }
}
