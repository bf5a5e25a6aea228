using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

// Plays weeks on Cloudrow, with three visits a day. The clock is moved between them.
public sealed partial class OrdinaryPlayer
{
    private const int c_VisitMinutes = 30;
    private const int c_LastMinutes = 10;
    private const int c_IdleSeconds = 20;
    private static readonly int[] s_VisitHours = [8, 13, 20];

    // How often something was done today, and the copper that it brought or cost.
    private readonly Dictionary<string, (int Times, int Copper)> m_Deeds = [];
    private bool m_IsLeaving;

    /// <summary>Prints for each day the state of the street, what the hut waits for, and the minutes without anything to do.</summary>
    /// <param name="leave">Closes the game for some time and starts it again.</param>
    /// <param name="pictures">The folder for a picture of the street each evening; empty for none.</param>
    public void PlayWeeks(int days, Action<TimeSpan> leave, string pictures = "")
    {
        Log.Written += OnLogWritten;
        string[] columns =
        [
            "day",
            "level",
            "hut",
            "houses",
            "areas",
            "copper",
            "comfort",
            "studies",
            "guests",
            "trains",
            "recipes",
            "idle",
        ];
        Console.WriteLine(string.Concat(columns.Select(static column => $"{column, 8}")));
        for (int day = 1; day <= days; day++)
        {
            int idle = 0;
            m_Deeds.Clear();
            for (int visit = 0; visit < s_VisitHours.Length; visit++)
            {
                string before = BuildingMgr.Instance.BuildInfos.Count > 0 ? DescribeStreet() : "";
                var now = WallClock.Now;
                leave(
                    now.Date.AddDays(now.Hour >= s_VisitHours[^1] || visit == 0 && now.Hour >= s_VisitHours[0] ? 1 : 0)
                        .AddHours(s_VisitHours[visit]) - now
                );
                if (before != "")
                {
                    PrintDifferences(before, DescribeStreet());
                }

                // Adds the levels that the player would reach on the island meanwhile.
                RaiseLevel(day - 1 + visit / (float)s_VisitHours.Length);
                hand.GoTo(Map.Cloudrow);
                idle += PlayVisit();
            }

            PrintDay(day, idle);
            if (pictures != "")
            {
                hand.SavePicture(Path.Combine(pictures, $"day{day:00}.png"));
            }
        }

        Log.Written -= OnLogWritten;
    }

    // Plays one visit. Returns the minutes without anything to do.
    private int PlayVisit()
    {
        var busy = new HashSet<int>();
        for (var end = WallClock.UtcNow.AddMinutes(c_VisitMinutes); WallClock.UtcNow < end; )
        {
            int left = (int)(end - WallClock.UtcNow).TotalMinutes;
            if (left < c_LastMinutes && !m_IsLeaving)
            {
                SendGuestsAway();
            }

            m_IsLeaving = left < c_LastMinutes;
            int copper = Count(CurrencyType.CopperCoin);
            if (
                (
                    CloseTopForm() is { } form ? $"{form} read"
                    : ClaimMainTask() ? "tasks claimed"
                    : WorkOnStreet()
                ) is
                { } deed
            )
            {
                hand.Wait(c_LookSeconds / 4);
                WallClock.Skip(TimeSpan.FromSeconds(c_LookSeconds));
                var (times, earned) = m_Deeds.GetValueOrDefault(deed);
                m_Deeds[deed] = (times + 1, earned + Count(CurrencyType.CopperCoin) - copper);
                busy.Add(left);
            }
            else
            {
                WallClock.Skip(TimeSpan.FromSeconds(c_IdleSeconds));
                hand.Wait(c_LookSeconds / 2);
            }
        }

        return c_VisitMinutes - busy.Count;
    }

    // Raises the level by five a day at first, and later by one.
    private void RaiseLevel(float days)
    {
        int level = (int)Math.Min(10 + 5 * days, 29 + days);
        int reached = UserDataManager.Instance.GetLevel();
        if (reached < level)
        {
            hand.Give(
                (int)CurrencyType.Exp,
                Enumerable.Range(reached, level - reached).Sum(static each => GameEntry.ConfigTable.Tables.DTPlayerLevel[each].Exp)
            );
        }
    }

    private void PrintDay(int day, int idle)
    {
        var player = UserDataManager.Instance;
        var buildings = BuildingMgr.Instance;
        var hut = BuildingMgr.Instance.PlayerHut!.BuildInfo;
        int[] figures =
        [
            day,
            player.GetLevel(),
            hut.Level,
            RepairedHouses<BuildItemCtrl>().Count(),
            Rows.DTFogArea.DataList.Count(static area => area.UnlockCondition == Condition.Comfort1) - FogMgr.Instance.FogAreaDic.Count,
            Count(CurrencyType.CopperCoin),
            player.GetComfort(),
            buildings.TechTreeInfo?.TechTreeNodes.Values.Sum(static node => node.Level) ?? 0,
            buildings.RestaurantInfo?.AllOrderCount ?? 0,
            buildings.TrainInfo?.AllOrderCount ?? 0,
            CookingMgr.Instance.Cookbooks.Values.Count(static book => book.IsDevelopment),
            idle,
        ];
        Console.WriteLine(string.Concat(figures.Select(static figure => $"{figure, 8}")));
        if (hut.DRBuildLevel is { ConsumedCurrency: { } price } next)
        {
            Console.WriteLine(
                "   the hut waits for "
                    + string.Join(
                        ", ",
                        next.LvUpCondition.Where(static each => !ConditionMgr.Instance.IsMeetCondition(each))
                            .Select(static each => $"{each.Condition} {each.A} {each.C}")
                            .Append($"{price.Num} copper")
                    )
            );
        }

        Console.WriteLine(
            "   guests and trains lack "
                + string.Join(
                    ", ",
                    (
                        buildings
                            .RestaurantInfo?.Orders.Values.Where(static order => !order.WaitRefreshing)
                            .SelectMany(static order => order.OrderItemInfos)
                        ?? []
                    )
                        .Concat(WaitingTrains.SelectMany(static order => order.OrderItemInfos))
                        .Where(static item => !item.IsMeet)
                        .Select(static item => $"{item.CurrNum}/{item.RemainingNeedNum} {GameResourceMgr.GetResourceName(item.ConfigId)}")
                )
        );
        if (MainTaskMgr.Instance.GetTaskInfo() is { TaskDef: { } task } info)
        {
            Console.WriteLine($"   task {task.ID}, {task.TaskCondition?.Condition} {info.TaskCompletedNum}/{task.TaskCondition?.C}");
        }

        Console.WriteLine(
            "   "
                + string.Join(
                    ", ",
                    m_Deeds.Select(static deed =>
                        $"{deed.Value.Times} {deed.Key}{(deed.Value.Copper != 0 ? $" ({deed.Value.Copper:+0;-0})" : "")}"
                    )
                )
        );
    }

    // Describes the state that must be the same after a night. Trains are left out, because neighbours may load them.
    private static string DescribeStreet()
    {
        var buildings = BuildingMgr.Instance;
        var goods = buildings
            .WarehouseInfo?.Props.Values.Where(static prop => prop.Num > 0)
            .Select(static prop => $"goods {prop.ConfigId} {prop.Num}");
        var batches = buildings
            .BuildInfos.Values.OfType<ProductBuildingInfo>()
            .SelectMany(static house =>
                house.ProductQueue.Values.Select(batch =>
                    $"batch {house.BuildDef.BuildID} {batch.Key} {batch.ConfigId} {batch.ProductNum} until {batch.EndTime}"
                )
            );
        var guests = buildings.RestaurantInfo?.Orders.Values.Select(static order =>
            $"guest {order.OrderId} {order.ElfConfigId} wants {Wanted(order.OrderItemInfos)}for {order.RewardInfo.Count}"
        );
        var trains = buildings.TrainInfo?.Orders.Select(static order =>
            $"train {order.Id} {Wanted(order.OrderItemInfos)}"
            + (order.OrderItemInfos.Exists(static item => item.allFriendCanLadingStatusProdId > 0) ? "" : $"until {order.EndTime}")
        );
        var studies = buildings.TechTreeInfo?.TechTreeNodes.Values.Select(static node =>
            $"study {node.TechDef.TechID} {node.Level} until {node.StudyEndTime}"
        );
        return string.Join(
            '\n',
            ((IEnumerable<string>)[$"copper {Count(CurrencyType.CopperCoin)}", $"comfort {UserDataManager.Instance.GetComfort()}"])
                .Concat(
                    buildings.BuildInfos.Values.Select(static house =>
                        $"house {house.BuildDef.BuildID} level {house.Level}{(house.IsBuildingToBeRepaired ? " in ruins" : "")}"
                    )
                )
                .Concat(goods ?? [])
                .Concat(batches)
                .Concat(guests ?? [])
                .Concat(trains ?? [])
                .Concat(studies ?? [])
                .Concat(
                    CookingMgr.Instance.Cookbooks.Values.Select(static book =>
                        $"recipe {book.CookbookDef.CookbookID} {book.Star} {book.Exp}"
                    )
                )
                .Concat(
                    ProductionManualMgr.Instance.ProductionManualBuildInfos.Values.Select(static page =>
                        $"goals {page.BuildDef.BuildID} {page.TaskCompleteNum} {page.ProgressRewardSortId}"
                    )
                )
                .Order(StringComparer.Ordinal)
        );
    }

    private static string Wanted(List<OrderItemInfo> items) =>
        string.Concat(items.Select(static item => $"{item.NeedNum} x {item.ConfigId} "));

    private static void PrintDifferences(string before, string after)
    {
        string[] was = before.Split('\n');
        string[] now = after.Split('\n');
        foreach (
            string line in was.Except(now).Select(static line => "was " + line).Concat(now.Except(was).Select(static line => "is  " + line))
        )
        {
            Console.WriteLine($"   FAULT {line}");
        }
    }

    private static void OnLogWritten(LogLevel level, string message)
    {
        if (level >= LogLevel.Error)
        {
            Console.WriteLine($"   FAULT {message}");
        }
    }

    private static int Count(CurrencyType currency) => UserDataManager.Instance.GetCurrencyOrProps((int)currency);
}
