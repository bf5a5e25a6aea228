/*
 * Carries out work in the houses one deed at a time. WorkOnStreet counts the needs afresh, then
 * asks its methods in a fixed order; null means that a method found nothing to do, and the first
 * deed returned ends the round. Calls to the game's managers go through RunAction, which pauses
 * the key of the action and waits for answers, while furnishing goes through the editor's forms.
 * Cooking, production and sales read m_Needs, so CountNeeds has to run before them. SendGuestsAway
 * stands outside this chain and remembers unmet guests between its calls.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

// The player's work on Cloudrow, by the calls that taps make. Houses need goods, and these are produced.
public sealed partial class OrdinaryPlayer
{
    /// <summary>
    /// Both limits steer SellSurplusGoods: with more than 15 free places, up to 12 pieces beyond
    /// the needs are tolerated, otherwise 12 / 3 = 4. Below 15 / 3 = 5 free places, even needed
    /// goods may be sold.
    /// </summary>
    private const int c_Stock = 12;
    private const int c_MinFreeRoom = 15;
    /// <summary>
    /// Compared with the day's count of requests, so the trains share these three.
    /// </summary>
    private const int c_MaxHelpRequests = 3;

    /// <summary>
    /// Pairs of order and guest whose orders couldn't be met at the last look. Both parts have to
    /// match, so another guest under the same order id gets a first round of waiting.
    /// </summary>
    private HashSet<(int Table, int Guest)> m_WaitingGuests = [];

    private static IEnumerable<BuildItemCtrl> Houses => BuildingMgr.Instance.BuildTypeDic.Values.SelectMany(static same => same);

    /// <summary>
    /// Selects by the type of the controller and leaves out what still has to be repaired. The
    /// query runs anew at each use, so it sees a house as soon as its repair is done.
    /// </summary>
    private static IEnumerable<T> RepairedHouses<T>()
        where T : BuildItemCtrl => Houses.OfType<T>().Where(static house => !house.Info.IsBuildingToBeRepaired);

    /// <summary>
    /// A house that needs repair counts here only if its tile is free of fog and its unlock
    /// condition is met. Others are in neither Ruins nor RepairedHouses, so no goods or copper are
    /// reserved for them.
    /// </summary>
    private static IEnumerable<BuildItemCtrl> Ruins =>
        Houses.Where(static house =>
            house.Info.IsBuildingToBeRepaired
            && TileMgr.Instance.GetTile(house.X, house.Y) is { Fogged: false }
            && ConditionMgr.Instance.IsMeetCondition(house.BuildDef.UnlockCondition)
        );

    private string? WorkOnStreet()
    {
        // MissingCount and IsLeftOver work on these totals. Without a new count, goods used by the
        // previous deed or orders that have since changed would distort the choices below.
        CountNeeds();
        // The order is the priority: the operator ?? stops at the first deed, so later methods run
        // only if the earlier ones return null. Selling comes last, after the goods had their
        // chance to be used.
        return CollectProducts()
            ?? Cook()
            ?? Serve()
            ?? LoadTrains()
            ?? ShakeTree()
            ?? ClaimGoals()
            ?? AssignElf()
            ?? AdvanceStudy()
            ?? ImproveHouse()
            ?? ClearFog()
            ?? StartProduction()
            ?? BuyProductionSlot()
            ?? PlaceStoredBuildings()
            ?? SellSurplusGoods();
    }

    /// <summary>
    /// Adds up the finished batches of a house, because they are harvested together and have to fit
    /// together. With finished batches of 4 and 3 and room for 6, the house is passed over until
    /// there is room for 7. The retry key is the plain item id, which StartProduction uses too, so
    /// a harvest also holds back a new batch there for a moment.
    /// </summary>
    private string? CollectProducts() =>
        RepairedHouses<ProductBuildItemCtrl>()
            .FirstOrDefault(house =>
                CanTry(house.Info.ItemId)
                && house.ProductInfo.ProductQueue.Values.Where(static batch => batch.IsComplete).Sum(static batch => batch.ProductNum)
                    is > 0
                        and int done
                && done <= BuildingMgr.Instance.WarehouseInfo!.SurplusCapacity
            )
            is { } workshop
            ? RunAction("harvests", workshop.Info.ItemId, () => workshop.ReapAllProduct(null))
            : null;

    private string? Serve()
    {
        foreach (var restaurant in RepairedHouses<RestaurantBuildItemCtrl>())
        {
            var info = restaurant.RestaurantInfo;
            // IsMeet alone isn't enough, since the goods may be reserved for something more
            // urgent. With 10 in stock and 6 reserved, an order for 4 is served, but one for 5 is
            // not. The reserve includes the trains' goods unless the hut itself waits for guests.
            if (
                info.Orders.Values.FirstOrDefault(order =>
                    order is { WaitRefreshing: false, IsMeet: true }
                    && CanTry($"guest{order.OrderId}")
                    && order.OrderItemInfos.TrueForAll(static item => CanSpare(item.ConfigId, item.NeedNum))
                ) is
                { } order
            )
            {
                return RunAction("guests served", $"guest{order.OrderId}", () => restaurant.SubmitOrder(order.OrderId, null));
            }

            // Reached if no order of this restaurant can be served now. The reward is due when its
            // level lies above the one already taken and today's count of orders has reached its
            // condition.
            if (
                info.DRDailyOrder is { } next
                && info.DailyTaskRewardLv < next.RewardLv
                && info.TodayOrderCount >= next.TaskCondition
                && CanTry("guests of the day")
            )
            {
                return RunAction("rewards for guests", "guests of the day", restaurant.ReceiveDailyTaskReward);
            }
        }

        return null;
    }

    // Sends guests away if they can't be served for the second time, to make room for others.
    private void SendGuestsAway()
    {
        foreach (var restaurant in RepairedHouses<RestaurantBuildItemCtrl>())
        {
            // A fixed copy, because it is read twice and RefreshOrder may change the orders in
            // between. The second reading has to remember the guests as they were before some were
            // sent away.
            RestaurantOrder[] waiting =
            [
                .. restaurant.RestaurantInfo.Orders.Values.Where(static order => order is { WaitRefreshing: false, IsMeet: false }),
            ];
            foreach (var order in waiting.Where(order => m_WaitingGuests.Contains((order.OrderId, order.ElfConfigId))))
            {
                RunAction("guests sent away", $"guest{order.OrderId}", () => restaurant.RefreshOrder(order.OrderId));
            }

            m_WaitingGuests = [.. waiting.Select(static order => (order.OrderId, order.ElfConfigId))];
        }
    }

    private string? LoadTrains()
    {
        foreach (var halt in RepairedHouses<TrainBuildItemCtrl>())
        {
            foreach (var order in halt.TrainInfo.Orders)
            {
                // Rewards come before loading, so a finished train is cleared before its other
                // branches are looked at.
                if (order.IsComplete && CanTry($"train{order.Id}"))
                {
                    return RunAction("trains unpacked", $"train{order.Id}", () => halt.ClaimOrderReward(order.Id));
                }

                // There is no test against the reserves here, unlike in Serve: the goods for
                // trains are part of ReservedCount, and testing them would set the train's own
                // demand against it.
                if (
                    !order.IsDepart && order.OrderItemInfos.Find(item => item.CanFilled && CanTry($"train{order.Id}.{item.Id}")) is { } full
                )
                {
                    return RunAction(
                        "carriages loaded",
                        $"train{order.Id}.{full.Id}",
                        () => halt.Lading(order.Id, full.Id, 0, isUseCoupon: false, null)
                    );
                }

                // Help is asked for the unfilled carriage whose missing goods are worth most: 2
                // missing at a price of 30 (60) go before 5 missing at 10 (50). If help was
                // already called for that carriage, this train makes no request, even if its other
                // carriages have none.
                if (
                    !order.IsDepart
                    && UserDataManager.Instance.TodayApplyOrderHelpCount < c_MaxHelpRequests
                    && order
                        .OrderItemInfos.Where(static item => !item.Filled)
                        .MaxBy(static item => item.RemainingNeedNum * Rows.DTHomeItemDef[item.ConfigId].WareHousePrice)
                        is { IsCallHelp: false, IsTrainCallHelp: false } dearest
                    && CanTry($"help{order.Id}")
                )
                {
                    return RunAction(
                        "neighbours asked",
                        $"help{order.Id}",
                        () =>
                            ChatManager.Instance.C_CHAT_HELP_ORDER_STATUS(
                                halt.Info.ItemId,
                                order.Id,
                                dearest.Id,
                                () => BuildingMgr.Instance.OnHOME_TRAIN_HELP_ORDER_STATUS(halt.Info.ItemId, order.Id, dearest.Id)
                            )
                    );
                }
            }
        }

        return null;
    }

    private string? ShakeTree() =>
        RepairedHouses<YaoQianShuBuildItemCtrl>().FirstOrDefault(tree => tree.YaoQianShuInfo.Thirds > 0 && CanTry(tree.Info.ItemId))
            is { } tree
            ? RunAction("trees shaken", tree.Info.ItemId, () => tree.ReceiveAward(null))
            : null;

    private string? ClaimGoals()
    {
        var book = ProductionManualMgr.Instance;
        foreach (var page in book.ProductionManualBuildInfos.Values)
        {
            // Looks at the first finished goal of the page whose reward is still open. While its
            // key is paused, the search goes on with the reward of the page and then with the next
            // page.
            if (
                page.TaskInfos.Values.FirstOrDefault(static task => task is { IsComplete: true, IsReceivedReward: false })
                    is { DRProductTask: { } goal }
                && CanTry($"goal{goal.BuildID}.{goal.SortID}")
            )
            {
                return RunAction("goals", $"goal{goal.BuildID}.{goal.SortID}", () => book.ReceiveTaskReward(goal.BuildID, goal.SortID));
            }

            if (page.CanReceiveProgressReward && CanTry($"page{page.BuildDef.BuildID}"))
            {
                return RunAction(
                    "pages of goals",
                    $"page{page.BuildDef.BuildID}",
                    () => book.ReceiveProgressReward(page.BuildDef.BuildID, page.DRProductBook!.SortID)
                );
            }
        }

        // The reward for the whole book is tried after the pages, when none of them had anything
        // to claim.
        return ManualRules.CanTake(book.DRProductBook, book.TotalProgressRewardSortId, book.TotalCompleteTaskNum) && CanTry("book")
            ? RunAction("pages of goals", "book", () => book.ReceiveProgressReward(ManualRules.Street, 0))
            : null;
    }

    // Assigns an idle elf to the house where it works.
    private string? AssignElf()
    {
        foreach (
            var house in RepairedHouses<BuildItemCtrl>()
                .Where(house => house.BuildInfo.WorkInBuildElfId == "" && CanTry(house.Info.ItemId + "elf"))
        )
        {
            // An elf fits if it is in its common status and its WorkPlace is this very kind of
            // house. Without one, the next house is tried. The suffix of the key keeps this pause
            // apart from those for harvests and levels.
            if (
                ElfMgr.Instance.AllElfDic.Values.FirstOrDefault(elf =>
                    elf.IsCommonActionStatus && elf.DRElf.WorkPlace == house.BuildDef.BuildID
                ) is
                { } elf
            )
            {
                return RunAction("elves hired", house.Info.ItemId + "elf", () => house.ChangeWorkElf(elf.ElfServerId));
            }
        }

        return null;
    }

    private string? AdvanceStudy()
    {
        foreach (var school in RepairedHouses<TechTreeBuildItemCtrl>())
        {
            var open = school.TechTreeInfo.StudyingTechTreeNode;
            // A study that has ended is closed with its own row, one that still runs gives null,
            // and without one the next study may begin. Then CanSpend gets the copper alone,
            // because the other goods are reserved for this study: with 5 needed and 5 in stock,
            // CanSpare would compare 5 - 5 = 0 with a reserve of at least 5 and refuse.
            // SatisfyResourceNum checks that the goods are there.
            var next =
                open is { IsStudyEnd: true } ? open.TargetDRTechTree
                : open == null
                && NextStudy is { } study
                && GameResourceMgr.SatisfyResourceNum(study.LvUpItem)
                && CanSpend(study.LvUpItem.Where(static item => item.ID == (int)CurrencyType.CopperCoin))
                    ? study
                : null;
            if (next is { } row && CanTry("study"))
            {
                // The same call begins and ends a study; whether one was open decides the name of
                // the deed.
                return RunAction(open == null ? "studies begun" : "studies ended", "study", () => school.Study(row.ID));
            }
        }

        return null;
    }

    // Builds the hut first, then ruins, then what the hut or the task waits for, then the house with the lowest level.
    private string? ImproveHouse()
    {
        // True sorts before false in the descending keys, so each key matters only among houses
        // that are equal in the earlier ones. The level decides last, lowest first.
        foreach (
            var house in Houses
                .Where(house => CanTry(house.Info.ItemId + "rise"))
                .OrderByDescending(static house => house.BuildDef.BuildType == BuildType.Home)
                .ThenByDescending(static house => house.Info.IsBuildingToBeRepaired)
                .ThenByDescending(static house => HutWaitsFor(house) || TaskWaitsFor(house))
                .ThenBy(static house => house.BuildInfo.Level)
                .ToArray()
        )
        {
            // A ruin that isn't ready and a level that can't be afforded both give null, as may
            // Repair and LevelUp themselves. The loop then goes on to the next house, so one
            // blocked house doesn't hold up the others.
            if (
                (
                    house.Info.IsBuildingToBeRepaired
                        ? Ruins.Contains(house)
                            ? Repair(house)
                            : null
                        : CanAffordLevel(house)
                            ? LevelUp(house)
                            : null
                ) is
                { } deed
            )
            {
                PostponeRetry(house.Info.ItemId + "rise", c_LookSeconds);
                return deed;
            }
        }

        return null;
    }

    /// <summary>
    /// Lifts a house in the order of ImproveHouse, but doesn't open the reserves for it;
    /// CanAffordLevel decides without it.
    /// </summary>
    private static bool TaskWaitsFor(BuildItemCtrl house) =>
        IsTaskCondition(Condition.TechTree) && house.BuildDef.BuildType == BuildType.TechTree;

    /// <summary>
    /// The hut and the houses it waits for skip the test of the reserves, because the reserves are
    /// kept for them. If such a house costs 800 copper, 800 are reserved, and with 900 in hand 900
    /// - 800 = 100 would be refused. For them, true therefore doesn't prove that the price can be
    /// paid.
    /// </summary>
    private static bool CanAffordLevel(BuildItemCtrl house) =>
        house.BuildInfo.DRBuildLevel is { } row
        && (house.BuildDef.BuildType == BuildType.Home || HutWaitsFor(house) || CanSpend([row.ConsumedCurrency, .. row.ConsumedItem]));

    // Uses speed-ups for fog, which takes longest.
    private string? ClearFog()
    {
        var now = TimeUtility.GetClientEpochTimestamp();
        if (FogMgr.Instance.FogAreaDic.Values.FirstOrDefault(area => area.UnlockStartTime > 0 && CanTry($"clear{area.Id}")) is { } area)
        {
            // With a start at 1000, a wait of 600 and now at 1450, 150 seconds are left. If the
            // player owns 100 seconds of speed-ups, these are used and 50 remain; at zero or
            // below, the area is opened. Without speed-ups the result is null, and no further area
            // is begun in this call.
            long left = area.UnlockStartTime + area.WaitTime - now;
            int seconds = (int)Math.Min(left, Count(CurrencyType.SpeedUpTime));
            return left <= 0 ? RunAction("areas opened", $"clear{area.Id}", () => FogMgr.UnlockFogArea(area))
                : seconds > 0 ? RunAction("speed-ups", $"clear{area.Id}", () => OperateMgr.UseSpeedUp_FogUnlock(seconds, area.Id))
                : null;
        }

        return OpenFog() ? "fog" : null;
    }

    private string? Cook()
    {
        foreach (var kitchen in RepairedHouses<KitchenBuildItemCtrl>())
        {
            var info = kitchen.KitchenInfo;
            // A kitchen is raised when a next level exists, its practice is complete and the price
            // leaves the reserves untouched. This comes before cooking, so that ingredients aren't
            // used up first.
            if (
                info.LevelRow(info.CookingSkillLevel) is { } row
                && info.LevelRow(info.CookingSkillLevel + 1) != null
                && !IsPracticeNeeded(kitchen)
                && ConditionMgr.Instance.IsMeetCondition(row.LvUpCondition)
                && CanSpend([row.ConsumedCurrency, .. row.ConsumedItem])
                && CanTry(info.ItemId + "rise")
            )
            {
                return RunAction("kitchens raised", info.ItemId + "rise", () => CookingMgr.Instance.KitchenCookingLevelUp(info.ItemId));
            }

            // The books that this kitchen can use at its present skill and that aren't paused. The
            // three searches below share this list: unknown recipes first, then stars, then
            // dishes.
            CookbookCtrl[] books =
            [
                .. CookingMgr.Instance.Cookbooks.Values.Where(book =>
                    info.FoodTypes.Contains(book.CookbookDef.FoodType)
                    && book.CookbookDef.Level <= info.CookingSkillLevel
                    && CanTry($"book{book.CookbookDef.CookbookID}")
                ),
            ];
            if (Array.Find(books, static book => !book.IsDevelopment) is { } riddle)
            {
                return RunAction(
                    "recipes found out",
                    $"book{riddle.CookbookDef.CookbookID}",
                    () => CookingMgr.Instance.CookbookDevelopmen(riddle.CookbookDef.CookbookID)
                );
            }

            if (Array.Find(books, static book => book.CanStarUp) is { } star)
            {
                return RunAction("stars", $"book{star.CookbookDef.CookbookID}", star.StarUp);
            }

            // Cooks what is needed, what uses surplus ingredients, and sometimes a dish for practice.
            bool mayPractise = IsPracticeNeeded(kitchen) && (CanTry("practice") || HutWaitsFor(Condition.KitchenLevel));
            // Takes the first book that passes, without ranking the reasons. The dish has to be
            // missing, good for practice, or made of leftovers, and its ingredients have to be
            // spared. An ingredient is left over if the surplus covers the recipe: with 10
            // expected and 4 needed, 6 are free, so a recipe with 5 passes and one with 7 doesn't.
            if (
                Array.Find(
                    books,
                    book =>
                        book.GetMaxCookingNum() > 0
                        && (MissingCount(book.CookbookDef.FoodID) > 0 || mayPractise || IsLeftOver(book.HomeItemDef.ProductNeeded))
                        && book.HomeItemDef.ProductNeeded.TrueForAll(static part => CanSpare(part.ID, part.Num))
                        && KitchenRules.HasRoomFor(book.CookbookDef.FoodID_Ref!, 1, BuildingMgr.Instance.WarehouseInfo!.SurplusCapacity)
                ) is
                { } dish
            )
            {
                // Any dish starts this pause, and the kitchens share it. While the hut waits for a
                // kitchen level, practice goes on regardless.
                PostponeRetry("practice", c_LongPause);
                return RunAction(
                    "dishes",
                    $"book{dish.CookbookDef.CookbookID}",
                    () => kitchen.Cooking(dish.CookbookDef.CookbookID, 1, !dish.IsMastery)
                );
            }
        }

        return null;
    }

    /// <summary>
    /// True while the experience is below what the row of the present level asks for: at 100, 99
    /// still needs practice and 100 doesn't. Without a row it is false. CountNeeds uses it to plan
    /// ingredients, and Cook to hold back the next level.
    /// </summary>
    private static bool IsPracticeNeeded(KitchenBuildItemCtrl kitchen)
    {
        var info = kitchen.KitchenInfo;
        return info.LevelRow(info.CookingSkillLevel) is { } row && info.Exp < row.KitchenExp;
    }

    // Produces first what ruins need, then other missing goods: quick ones during the visit, and those that take longest before a night.
    private string? StartProduction()
    {
        foreach (var workshop in RepairedHouses<ProductBuildItemCtrl>().Where(house => CanTry(house.Info.ItemId)))
        {
            var info = workshop.ProductInfo;
            // Goods short of their reserve may use any ingredients in stock; others have to be
            // missing or made of leftovers, and must spare the reserves. The first two sort keys
            // separate missing goods from the rest, so the third never compares times with counts.
            // Before leaving, the longest total comes first: 3 missing at 600 give -1800, ahead of
            // 1 at 1200 with -1200. Otherwise missing goods go by shortest time, and the rest by
            // lowest expected count.
            int best =
                info.ProductQueue.Count >= info.ProductQueueCount
                    ? 0
                    : info
                        .Formulas.Keys.Select(static id => Rows.DTHomeItemDef[id])
                        .Where(row =>
                            GameResourceMgr.SatisfyResourceNum(row.ProductNeeded)
                            && (
                                ReservedCount(row.ID) > ExpectedCount(row.ID)
                                || (MissingCount(row.ID) > 0 || IsLeftOver(row.ProductNeeded))
                                    && row.ProductNeeded.TrueForAll(static part => CanSpare(part.ID, part.Num))
                            )
                        )
                        .OrderByDescending(static row => ReservedCount(row.ID) > ExpectedCount(row.ID))
                        .ThenByDescending(row => MissingCount(row.ID) > 0)
                        .ThenBy(row =>
                            m_IsLeaving ? -Math.Max(1, MissingCount(row.ID)) * row.ProductTime
                            : MissingCount(row.ID) > 0 ? row.ProductTime
                            : ExpectedCount(row.ID)
                        )
                        .Select(static row => row.ID)
                        .FirstOrDefault();
            // Zero stands for no choice: the queue is full, or no formula passed and
            // FirstOrDefault gave its default.
            if (best != 0)
            {
                return RunAction("batches", workshop.Info.ItemId, () => workshop.Production(best));
            }
        }

        return null;
    }

    // Buys further places for batches, if the player can pay for them.
    private string? BuyProductionSlot() =>
        RepairedHouses<ProductBuildItemCtrl>()
            .OrderBy(static house => house.BuildDef.SortOrder)
            .FirstOrDefault(house =>
                CanTry(house.Info.ItemId + "wide")
                && HomeRules.NextSlotPrice(house.BuildDef, house.ProductInfo.ProductQueueCount) is { } price
                && GameResourceMgr.SatisfyResourceNum(price)
            )
            is { } workshop
            ? RunAction("places for batches", workshop.Info.ItemId + "wide", () => workshop.UnlockProductQueue())
            : null;

    // Puts stored buildings onto the map, as near to the middle as possible.
    private string? PlaceStoredBuildings()
    {
        var editor = OperateMgr.Instance;
        if (!CanTry("furnish"))
        {
            return null;
        }

        // A form that is about to open would receive the tap.
        hand.Wait(c_LookSeconds);
        // Returns without a pause, so furnishing is tried again in a later round, once no form is
        // open.
        if (!GameEntry.UI.IsIdle(UIGroupId.Default) || !GameEntry.UI.IsIdle(UIGroupId.Dialog))
        {
            return null;
        }

        if (!TryTap(Texts.Get("Function/Edit")))
        {
            return null;
        }

        // From here on the pause counts, even if the stores turn out to hold nothing to place.
        PostponeRetry("furnish", c_LongPause);
        hand.WaitForNode(nameof(OperateMapEditorForm));
        hand.Wait(c_LookSeconds);
        hand.Tap(Texts.Get("UI/Furnish/Stores"));
        hand.Wait(c_LookSeconds);
        int placed = 0;
        foreach (
            var stored in editor
                .GetAllStorageItemInfos()
                .Values.SelectMany(static store => store.Values)
                .Where(static stored => stored.ItemDef.Comfort > 0)
                .ToArray()
        )
        {
            // The count is read once and runs down, so the number of rounds stays right even if
            // ItemPlace shortens ItemIds.
            for (int count = stored.ItemIds.Count; count > 0; count--, placed++)
            {
                editor.ItemPlace(stored.ItemDef, stored.Source);
                hand.Wait(c_LookSeconds / 2);
            }
        }

        hand.Tap(placed > 0 ? Texts.Get("UI/Furnish/Keep") : Texts.Get("UI/Furnish/Cancel"));
        hand.Wait(c_LookSeconds);
        TryTap(Texts.Get("Common/Btn/Back"));
        // The next deed has to find the normal map, so this waits until edit mode is off. If
        // nothing was placed, null lets the chain go on to selling.
        hand.WaitFor("the frame", static () => !OperateMgr.Instance.EnabledEditMode);
        return placed > 0 ? "furnished" : null;
    }

    // Sells goods that aren't needed, and some of the most common ones if there is hardly room for a harvest.
    private string? SellSurplusGoods()
    {
        var cupboard = BuildingMgr.Instance.WarehouseInfo!;
        int keep = cupboard.SurplusCapacity > c_MinFreeRoom ? c_Stock : c_Stock / 3;
        // Ranks the goods by stock minus needs; goods still in production don't count. If nothing
        // can be sold, the default gives null and 0, which leads to a count of 0 below.
        var (most, spare) = cupboard
            .Props.Values.Where(static prop => prop is { Num: > 0, HomeItemDef: { TakeUpSpace: true, WareHousePrice: > 0 } })
            .Select(prop => (prop, Spare: prop.Num - m_Needs.GetValueOrDefault(prop.ConfigId)))
            .OrderByDescending(static each => each.Spare)
            .FirstOrDefault();
        // Sells down to half of what may be kept: with 20 to spare and 12 kept, 14 go and 6 stay
        // beyond the needs. If nothing exceeds the limit but fewer than 5 places are free, half
        // the stock of the first item goes, rounded up: 4 of 7.
        int count =
            spare > keep ? spare - keep / 2
            : cupboard.SurplusCapacity < c_MinFreeRoom / 3 ? (most?.Num + 1) / 2 ?? 0
            : 0;
        return count > 0 && CanTry("sell")
            ? RunAction("sales", "sell", () => RepairedHouses<WarehouseBuildItemCtrl>().First().SellProp(most!.ConfigId, count))
            : null;
    }

    // An action without success is left alone for a while.
    private string RunAction(string deed, string what, Action act)
    {
        // The pause is set before the action, so it holds even if the action fails or throws. The
        // wait for open requests then lets the next round see the answered state. The deed is
        // returned whether or not the game agreed.
        PostponeRetry(what, 3 * c_LookSeconds);
        act();
        hand.Wait(c_LookSeconds / 4);
        hand.WaitFor("an answer", static () => CheckProtosManager.Instance.ActiveProtoCount == 0);
        return deed;
    }
}
