using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

// What there is to do on Cloudrow, by the calls that taps make: each house asks for something, and what it asks for is made.
public sealed partial class OrdinaryPlayer
{
    private const int c_Stock = 12, c_FullCupboard = 15, c_Neighbours = 3;

    private static IEnumerable<BuildItemCtrl> Houses => BuildingMgr.Instance.BuildTypeDic.Values.SelectMany(static same => same);
    private static IEnumerable<T> Standing<T>() where T : BuildItemCtrl => Houses.OfType<T>().Where(static house => !house.Info.IsBuildingToBeRepaired);
    private static Tables Rows => GameEntry.ConfigTable.Tables;

    // The hut comes first: what it will cost is put aside as soon as nothing else is missing.
    private static int Saved => BuildingMgr.Instance.PlayerHut is { CantLevelUpBuild: false, BuildInfo.DRBuildLevel: { } row } hut && !hut.CanLevelUp
        && ConditionMgr.Instance.IsMeetCondition(row.LvUpCondition) ? row.ConsumedCurrency?.Num ?? 0 : 0;

    private string? TendStreet()
    {
        var needs = Needs();
        return Harvest() ?? Serve() ?? LoadTrains() ?? ShakeTree() ?? TakeGoals() ?? Hire() ?? Study() ?? Build() ?? ClearFog() ?? Cook(needs) ?? Begin(needs) ?? Furnish() ?? Sell(needs);
    }

    private string? Harvest() => Standing<ProductBuildItemCtrl>().FirstOrDefault(house => MayTry(house.Info.ItemId)
            && house.ProductInfo.ProductQueue.Values.Any(static batch => batch.IsComplete)) is { } workshop
        ? Do("harvests", workshop.Info.ItemId, () => workshop.ReapAllProduct(null)) : null;

    private string? Serve()
    {
        foreach (var restaurant in Standing<RestaurantBuildItemCtrl>())
        {
            var info = restaurant.RestaurantInfo;
            if (info.Orders.Values.FirstOrDefault(order => order is { WaitRefreshing: false, IsMeet: true } && MayTry($"guest{order.OrderId}")
                && order.OrderItemInfos.TrueForAll(static item => item.CurrNum - item.NeedNum >= KeptForRuins(item.ConfigId))) is { } order)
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
                    return Do("carriages loaded", $"train{order.Id}.{full.Id}", () => halt.Lading(order.Id, full.Id, 0, false, null));
                }
                if (!order.IsDepart && UserDataManager.Instance.TodayApplyOrderHelpCount < c_Neighbours
                    && order.OrderItemInfos.Find(static item => !item.Filled) is { IsCallHelp: false, IsTrainCallHelp: false } empty && MayTry($"help{order.Id}"))
                {
                    return Do("neighbours asked", $"help{order.Id}", () => ChatManager.Instance.C_CHAT_HELP_ORDER_STATUS(halt.Info.ItemId, order.Id, empty.Id,
                        () => BuildingMgr.Instance.OnHOME_TRAIN_HELP_ORDER_STATUS(halt.Info.ItemId, order.Id, empty.Id)));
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
            if (page.TaskInfos.Values.FirstOrDefault(task => task is { IsComplete: true, IsReceivedReward: false } && MayTry($"goal{page.BuildDef.BuildID}.{task.DRProductTask.SortID}")) is { } task)
            {
                return Do("goals", $"goal{page.BuildDef.BuildID}.{task.DRProductTask.SortID}", () => book.ReceiveTaskReward(page.BuildDef.BuildID, task.DRProductTask.SortID));
            }
            if (page.CanReceiveProgressReward && MayTry($"page{page.BuildDef.BuildID}"))
            {
                return Do("pages of goals", $"page{page.BuildDef.BuildID}", () => book.ReceiveProgressReward(page.BuildDef.BuildID, page.DRProductBook!.SortID));
            }
        }
        return ManualRules.CanTake(book.DRProductBook, book.TotalProgressRewardSortId, book.TotalCompleteTaskNum) && MayTry("book")
            ? Do("pages of goals", "book", () => book.ReceiveProgressReward(ManualRules.Street, 0)) : null;
    }

    // Whoever is at home in a house and free.
    private string? Hire()
    {
        foreach (var house in Houses.Where(house => house.Info is { IsBuildingToBeRepaired: false } && house.BuildInfo.WorkInBuildElfId == "" && MayTry(house.Info.ItemId + "elf")))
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
            var next = open is { IsStudyEnd: true } ? open : open != null ? null
                : school.TechTreeInfo.TechTreeNodes.Values.Where(static node => node.CanLevelUp && CanSpend(node.TargetDRTechTree!.LvUpItem))
                    .MinBy(static node => node.TargetDRTechTree!.LvUpItem.Sum(static item => item.Num));
            if (next?.TargetDRTechTree is { } row && MayTry("study"))
            {
                return Do(open == null ? "studies begun" : "studies ended", "study", () => school.Study(row.ID));
            }
        }
        return null;
    }

    // The hut first, then ruins, then whatever is lowest.
    private string? Build()
    {
        foreach (var house in Houses.OrderByDescending(static house => house.BuildDef.BuildType == BuildType.Home).ThenByDescending(static house => house.Info.IsBuildingToBeRepaired)
            .ThenBy(static house => house.BuildInfo.Level).ToArray())
        {
            bool isRuin = house.Info.IsBuildingToBeRepaired;
            if (MayTry(house.Info.ItemId + "rise") && (!isRuin || TileMgr.Instance.GetTile(house.X, house.Y) is { Fogged: false })
                && (isRuin || house.BuildDef.BuildType == BuildType.Home || CanSpend([house.BuildInfo.DRBuildLevel?.ConsumedCurrency]))
                && (isRuin ? Repair(house) : LevelUp(house)) is { } deed)
            {
                Refuse(house.Info.ItemId + "rise", c_Look);
                return deed;
            }
        }
        return null;
    }

    // Speed-ups go into fog, which takes longest.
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

    private string? Cook(Dictionary<int, int> needs)
    {
        foreach (var kitchen in Standing<KitchenBuildItemCtrl>())
        {
            var info = kitchen.KitchenInfo;
            if (info.LevelRow(info.CookingSkillLevel) is { } row && info.LevelRow(info.CookingSkillLevel + 1) != null && info.Exp >= row.KitchenExp
                && ConditionMgr.Instance.IsMeetCondition(row.LvUpCondition) && CanSpend([row.ConsumedCurrency, .. row.ConsumedItem]) && MayTry(kitchen.Info.ItemId + "rise"))
            {
                return Do("kitchens raised", kitchen.Info.ItemId + "rise", () => CookingMgr.Instance.KitchenCookingLevelUp(kitchen.Info.ItemId));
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
            // What somebody asks for, or whatever there is too much for.
            if (Array.Find(books, book => book.GetMaxCookingNum() > 0 && (Missing(needs, book.CookbookDef.FoodID) > 0
                || info.LevelRow(info.CookingSkillLevel) is { } next && info.Exp < next.KitchenExp || book.HomeItemDef.ProductNeeded.TrueForAll(part => Missing(needs, part.ID) <= -part.Num))
                && KitchenRules.IsRoomFor(book.CookbookDef.FoodID_Ref!, 1, BuildingMgr.Instance.WarehouseInfo!.SurplusCapacity)) is { } dish)
            {
                return Do("dishes", $"book{dish.CookbookDef.CookbookID}", () => kitchen.Cooking(dish.CookbookDef.CookbookID, 1, !dish.IsMastery));
            }
        }
        return null;
    }

    // First what is missing; then what there is little of, and before a night what is worth most.
    private string? Begin(Dictionary<int, int> needs)
    {
        foreach (var workshop in Standing<ProductBuildItemCtrl>().Where(house => MayTry(house.Info.ItemId)))
        {
            var info = workshop.ProductInfo;
            int best = info.ProductQueue.Count >= info.ProductQueueCount ? 0 : info.Formulas.Keys.Select(static id => Rows.DTHomeItemDef[id])
                .Where(row => GameResourceMgr.SatisfyResourceNum(row.ProductNeeded)
                    && (Missing(needs, row.ID) > 0 || row.ProductNeeded.TrueForAll(part => Missing(needs, part.ID) <= -part.Num)))
                .OrderByDescending(row => Math.Max(0, Missing(needs, row.ID)) * row.WareHousePrice).ThenBy(row => m_IsLeaving ? -row.WareHousePrice : Coming(row.ID))
                .Select(static row => row.ID).FirstOrDefault();
            if (best != 0)
            {
                return Do("batches", workshop.Info.ItemId, () => workshop.Production(best));
            }
        }
        return null;
    }

    // All that waits in the stores is put out, as near to the middle as there is room.
    private string? Furnish()
    {
        var editor = OperateMgr.Instance;
        if (!MayTry("furnish"))
        {
            return null;
        }
        Refuse("furnish", c_Pointless);
        hand.Tap(Texts.Get("Function/Edit"));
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

    // What nobody asks for.
    private string? Sell(Dictionary<int, int> needs)
    {
        int keep = BuildingMgr.Instance.WarehouseInfo!.SurplusCapacity > c_FullCupboard ? c_Stock : c_Stock / 3;
        return BuildingMgr.Instance.WarehouseInfo.Props.Values.FirstOrDefault(prop => prop.HomeItemDef is { TakeUpSpace: true, WareHousePrice: > 0 }
            && prop.Num - needs.GetValueOrDefault(prop.ConfigId) > keep) is { } most && MayTry("sell")
            ? Do("sales", "sell", () => Standing<WarehouseBuildItemCtrl>().First().SellProp(most.ConfigId, most.Num - needs.GetValueOrDefault(most.ConfigId) - keep / 2)) : null;
    }

    // All that is asked for, and what that is made of.
    private static Dictionary<int, int> Needs()
    {
        var needs = new Dictionary<int, int>();
        foreach (var item in Standing<RestaurantBuildItemCtrl>().SelectMany(static house => house.RestaurantInfo.Orders.Values).Where(static order => !order.WaitRefreshing)
            .SelectMany(static order => order.OrderItemInfos)
            .Concat(Standing<TrainBuildItemCtrl>().SelectMany(static house => house.TrainInfo.Orders).Where(static order => !order.IsDepart).SelectMany(static order => order.OrderItemInfos)))
        {
            Need(item.ConfigId, item.RemainingNeedNum);
        }
        foreach (var item in Houses.SelectMany(static house => house.Info.IsBuildingToBeRepaired
            ? ConditionMgr.Instance.IsMeetCondition(house.BuildDef.UnlockCondition) ? house.BuildDef.ConsumedItem : []
            : house.BuildInfo.DRBuildLevel is { } row && ConditionMgr.Instance.IsMeetCondition(row.LvUpCondition) ? row.ConsumedItem : [])
            .Concat(FogMgr.Instance.FogAreaDic.Values.Where(static area => area.UIFogUnlockSignEntity != null).SelectMany(static area => area.DRFogArea.ConsumedItem)))
        {
            Need(item.ID, item.Num);
        }
        // Somebody has to practise.
        foreach (var kitchen in Standing<KitchenBuildItemCtrl>().Select(static kitchen => kitchen.KitchenInfo).Where(static kitchen => kitchen.LevelRow(kitchen.CookingSkillLevel) is { } row && kitchen.Exp < row.KitchenExp))
        {
            foreach (var part in CookingMgr.Instance.Cookbooks.Values.Where(book => book.IsDevelopment && kitchen.FoodTypes.Contains(book.CookbookDef.FoodType))
                .MinBy(static book => book.HomeItemDef.ProductNeeded.Sum(static part => Rows.DTHomeItemDef[part.ID].ProductTime * part.Num))?.HomeItemDef.ProductNeeded ?? [])
            {
                Need(part.ID, part.Num);
            }
        }
        var open = new Queue<int>(needs.Keys);
        while (open.TryDequeue(out int id))
        {
            int missing = needs[id] - Coming(id);
            foreach (var part in missing > 0 ? (CookingMgr.Instance.Cookbooks.Values.FirstOrDefault(book => book.CookbookDef.FoodID == id)?.HomeItemDef ?? Rows.DTHomeItemDef[id]).ProductNeeded : [])
            {
                Need(part.ID, part.Num * missing);
                open.Enqueue(part.ID);
            }
        }
        return needs;

        void Need(int id, int count) => needs[id] = needs.GetValueOrDefault(id) + count;
    }

    private static int KeptForRuins(int id) => Houses.Where(static house => house.Info.IsBuildingToBeRepaired && ConditionMgr.Instance.IsMeetCondition(house.BuildDef.UnlockCondition))
        .SelectMany(static house => house.BuildDef.ConsumedItem).Where(item => item.ID == id).Sum(static item => item.Num);

    private static int Missing(Dictionary<int, int> needs, int id) => needs.GetValueOrDefault(id) - Coming(id);

    // What there is, and what is being made.
    private static int Coming(int id) => GameResourceMgr.GetResourceNum(id) + Standing<ProductBuildItemCtrl>().SelectMany(static house => house.ProductInfo.ProductQueue.Values)
        .Where(batch => batch.ConfigId == id).Sum(static batch => batch.ProductNum);

    private static bool CanSpend(IEnumerable<ItemNumGroup?> price) => price.OfType<ItemNumGroup>().All(static each => GameResourceMgr.SatisfyResourceNum(each))
        && (price.FirstOrDefault(static each => each?.ID == (int)CurrencyType.CopperCoin) is not { } copper || Count(CurrencyType.CopperCoin) - copper.Num >= Saved);

    // What came to nothing is left alone for a while.
    private string Do(string deed, string what, Action act)
    {
        Refuse(what, 3 * c_Look);
        act();
        hand.Wait(c_Look / 4);
        hand.WaitFor("an answer", static () => CheckProtosManager.Instance.ActiveProtoCount == 0);
        return deed;
    }
}
