/*
 * Plays two months in this process against the server's own rules, one without payments and one
 * with the month card, and prints what they yield. Run loads the content and registers measures,
 * then each MonthSimulation moves World.ClockOffset from visit to visit. A visit raises the level,
 * marks tasks as done, claims rewards, watches adverts, draws, buys eggs and merges. Requests go
 * through Ask, which hands a message to Feature.Answer and turns a refusal into false. The clock
 * offset and s_ReachedConditions are shared, so the two simulations must run one after the other.
 */
using System.Globalization;
using Activity;
using CommonMap;
using GameExpand;
using Google.Protobuf;
using MergeElf;
using Pack;
using Vantry.Config;
using Vantry.Protocol;
using Vantry.Server;

namespace Vantry.Workbench;

/// <summary>
/// Simulates thirty days of ninety minutes for a player who buys nothing, or only the month card. Prints diamonds, draws and their sources, and how far
/// the power of the resulting elves leads. Only eggs and elves merge. The levels, main tasks and gold of a day were measured by playing. All tasks in lists
/// count as done after the days below, the last step of an achievement after a hundred, and every advert with a gift is watched. Journeys, stages, orders,
/// clubs, rankings, played events and diamonds on the island aren't counted.
/// </summary>
internal static class MonthBench
{
    private const int c_Days = 30;
    private const int c_Hour = 3600;
    private const int c_AchievementDays = 100;
    private const int c_GoldPerDay = 5000;
    private const int c_ItemsPerMerge = 3;
    private const string c_Placement = "5419135991235046";

    // The hours of the three visits a day, half an hour each.
    private static readonly int[] s_VisitHours = [0, 5, 10];

    // The days until a task is done, by the number of its list: daily, first week, season, newcomer, limited, goals, challenge, theme.
    private static readonly Dictionary<TaskOwner, int> s_DaysPerTask = new()
    {
        [TaskOwner.DailyTask] = 0,
        [TaskOwner.SevenDaysTask] = 1,
        [TaskOwner.BattlePass] = 2,
        [TaskOwner.NewBattlePass] = 1,
        [TaskOwner.LimitTask] = 2,
        [TaskOwner.GoalPlan] = 1,
        [TaskOwner.SevenDaysTaskActivity] = 1,
        [TaskOwner.ThemedEventGame] = 2,
    };

    // Conditions about a state, such as houses, that were reached.
    private static readonly HashSet<ConditionParam> s_ReachedConditions = new(ReferenceEqualityComparer.Instance);

    public static void Run(long _)
    {
        // The content has to be loaded first, because the simulation reads World.Tables
        // throughout.
        World.Load(ContentFolder.Path);
        foreach (
            var kind in Enum.GetValues<Condition>()
                .Where(static kind => TaskRules.IsState(kind) && kind is not (Condition.Level or Condition.Power))
        )
        {
            // A state can't be counted up, so the measure is all or nothing: the full goal C if
            // MarkTaskDone has added this very condition object, otherwise 0. The set compares
            // references, so two conditions with equal contents stay apart. Level and Power are
            // left out because the simulation really changes them.
            Conditions.AddMeasure(kind, static (_, asked) => s_ReachedConditions.Contains(asked) ? asked.C : 0);
        }

        new MonthSimulation(1, hasCard: false).SimulateMonth();
        new MonthSimulation(2, hasCard: true).SimulateMonth();
    }

    private sealed class MonthSimulation(int id, bool hasCard)
    {
        private readonly Player m_Player = new(id, World.NewPlayerData());
        /// <summary>
        /// Keyed by the label given to RecordGains. Several claims may share a label, and their
        /// gains are added up.
        /// </summary>
        private readonly Dictionary<string, (int Diamonds, int Tickets)> m_Sources = [];
        /// <summary>
        /// The first day on which each task was seen open, from which CompleteTasks counts the days
        /// until it is done.
        /// </summary>
        private readonly Dictionary<string, int> m_TaskStartDays = [];

        // The day on which the power was sufficient, for each area.
        private readonly List<int> m_Areas = [];
        private int m_FreeDraws;
        /// <summary>
        /// Includes the draws for bought tickets. The report subtracts m_BoughtTickets to get the
        /// draws for tickets from gifts, counting one ticket per draw.
        /// </summary>
        private int m_PaidDraws;
        private int m_BoughtTickets;
        private int m_MainTasks;

        private static Tables Tables => World.Tables;

        /// <summary>
        /// A lazy query: each enumeration reads the island again, so callers see eggs that were
        /// added or merged away since the last one.
        /// </summary>
        private IEnumerable<ITEM> Eggs => m_Player.Island.Items.Where(static item => World.ItemDefOf(item.ConfigId).IsEgg);

        /// <summary>
        /// Pools can share a ticket currency. Distinct keeps its balance from being counted once
        /// for each pool.
        /// </summary>
        private int TicketCount =>
            Tables.DTPrizePool.DataList.Select(static pool => pool.Tickets).Distinct().Sum(ticket => m_Player[(CurrencyType)ticket]);

        public void SimulateMonth()
        {
            // The set is static and would otherwise still hold the conditions that the previous
            // simulation reached.
            s_ReachedConditions.Clear();
            // Seconds from now until eight hours after the start of the next day. The offset is
            // set back to zero after the last visit, so that the second simulation starts from the
            // real time as well.
            int morning = World.StartOf(World.Today + 1) + 8 * c_Hour - World.Now;
            for (int day = 1; day <= c_Days; day++)
            {
                foreach (int hour in s_VisitHours)
                {
                    // Set as a whole instead of being increased, so the seconds that adverts add
                    // during a visit don't pile up. The visit at hour 5 of day 2 gets morning +
                    // (24 + 5) * 3600, which is morning + 104400.
                    World.ClockOffset = morning + ((day - 1) * 24 + hour) * c_Hour;
                    SimulateVisit(day);
                }
            }

            World.ClockOffset = 0;
            // Sums what came in, not the balance. Tickets are bought outside RecordGains, so the
            // diamonds spent on them aren't subtracted.
            int diamonds = m_Sources.Values.Sum(static source => source.Diamonds);
            BenchCommand.Print(
                hasCard ? "a month with the card" : "a month without paying",
                $"{diamonds / (float)c_Days:0} diamonds a day, aim {(hasCard ? 110 : 70)}; {m_FreeDraws + m_PaidDraws} draws, aim {(hasCard ? 225 : 165)}"
            );
            BenchCommand.Print(
                "  power",
                $"{m_Player[CurrencyType.Power]}, aim {(hasCard ? 17400 : 16000)}; areas opened on days {string.Join(", ", m_Areas)}"
            );
            BenchCommand.Print(
                "  draws",
                $"{m_FreeDraws} free, {m_PaidDraws - m_BoughtTickets} for tickets from gifts, {m_BoughtTickets} for diamonds"
            );
            // Sources that brought neither diamonds nor tickets equal the default tuple (0, 0) and
            // are left out.
            foreach (
                var (name, source) in m_Sources
                    .Where(static each => each.Value != default)
                    .OrderByDescending(static each => each.Value.Diamonds)
            )
            {
                BenchCommand.Print("  " + name, $"{source.Diamonds} diamonds, {source.Tickets} tickets");
            }
        }

        /// <summary>
        /// The order matters: tasks are marked before rewards are claimed, and claims and adverts
        /// precede the draws, so that their tickets and diamonds are used in the same visit. Areas
        /// are counted after merging, when the power of this visit is reached.
        /// </summary>
        private void SimulateVisit(int day)
        {
            RecordGains("levels", () => RaiseLevel(day));
            // The card is delivered at the first visit where its function is open and the player
            // holds none.
            if (hasCard && Conditions.IsOpen(m_Player, GameFunctionType.MonthCard) && m_Player.Get<MonthCardsData>().Cards.Count == 0)
            {
                // Takes the first card that runs for at least the thirty days of the simulation.
                var card = Tables.DTSubscribePack.DataList.First(static row => row.SubscribeTime >= c_Days);
                // Delivers the product directly, without a payment, and records what it brings at
                // once. The daily part is claimed in ClaimRewards.
                RecordGains("month card", () => Purchases.Deliver(m_Player, Tables.DTProduct[card.ID], 1, new RESOURCE()));
            }

            CompleteTasks(day);
            ClaimRewards();
            WatchAdverts();
            DrawPrizes();
            BuyEggs();
            MergeEggsAndElves();
            // Counts the areas whose required power is reached. Areas that belong to a product are
            // left out, because they depend on a purchase.
            int open = Tables.DTFogArea.DataList.Count(area =>
                area is { UnlockCondition: Condition.Power, BuyProduct: null or 0 }
                && int.Parse(area.ConditionParam, CultureInfo.InvariantCulture) <= m_Player[CurrencyType.Power]
            );
            // Adds the day once for each area that is new since the last visit: with 5 in the list
            // and 7 open, it is added twice. Enumerable.Repeat throws on a negative count, so Max
            // covers a power that has fallen.
            m_Areas.AddRange(Enumerable.Repeat(day, Math.Max(0, open - m_Areas.Count)));
            // Nothing but eggs is used on the island, so other items are removed and leftover eggs
            // wait for the next visit. ToArray makes a copy, because Remove changes the collection
            // that the lazy query reads.
            foreach (var item in m_Player.Island.Items.Except(Eggs).ToArray())
            {
                m_Player.Island.Remove(item);
            }

            // There is no client to send pushes to, so both lists are emptied after each visit.
            m_Player.Pushes.Clear();
            m_Player.PushesBeforeReply.Clear();
        }

        // Sets the level: 18 on the first evening, 33 after a week, 55 after a month.
        private void RaiseLevel(int day)
        {
            // The cast rounds down, so day 2 gives 22 from 22.6. The level depends on the day
            // alone, so later visits on a day normally have nothing left to raise.
            int level = (int)(18 * Math.Pow(day, 0.33));
            while (m_Player.Data.Level < level)
            {
                // Gives just the experience missing at the current level. The loop relies on Give
                // to raise Data.Level, and wouldn't end if it didn't.
                m_Player.Give(
                    (int)CurrencyType.Exp,
                    Tables.DTPlayerLevel[m_Player.Data.Level].Exp - m_Player[CurrencyType.Exp],
                    new RESOURCE()
                );
            }
        }

        // Spends all gold on eggs, the cheapest first. Prices rise with each purchase until the next day.
        private void BuyEggs()
        {
            // A third of the daily gold for each visit, rounded down: 5000 / 3 is 1666.
            m_Player.Give((int)CurrencyType.Gold, c_GoldPerDay / s_VisitHours.Length, new RESOURCE());
            // The stalls are asked again before each purchase, so the cheapest egg is chosen by
            // current prices. The loop ends when the server refuses the list or the purchase, or
            // when no egg is for sale, as MinBy then returns null.
            while (
                TryAsk(new C_USER_SHOP_INFO()) is S_USER_SHOP_INFO stalls
                && stalls.Shop.SelectMany(static stall => stall.ShopFieldList).Where(IsEgg).MinBy(static shelf => shelf.Price)
                    is { } cheapest
                && Ask(new C_USER_SHOP_BUY { FieldId = cheapest.FieldId, Quantity = 1 })
            )
            {
                // Merging after each purchase keeps the number of eggs on the island low.
                MergeEggsAndElves();
            }
        }

        /// <summary>
        /// The goods number is checked first, so that a shelf without goods isn't looked up in the
        /// table. Goods that aren't in the item table give null, which doesn't match the pattern.
        /// </summary>
        private static bool IsEgg(SHOP_FIELD shelf) =>
            shelf.GoodsId > 0
            && shelf.CostCurrency == (int)CurrencyType.Gold
            && Tables.DTItemDef.GetOrDefault(Tables.DTStoreGoods[shelf.GoodsId].ItemID) is { IsEgg: true, IsUniversalEgg: false };

        // Merges three equal eggs or elves. Of each kind of elf, two are kept.
        private void MergeEggsAndElves()
        {
            // Sets the location without looking for a free cell, since the simulation doesn't
            // arrange items on the board.
            foreach (var egg in Eggs)
            {
                egg.Location = ItemLocation.OnLand;
            }

            // Each pass groups the eggs and elves anew and ends with the first merge that
            // succeeds. If a kind is refused, the next one is tried, and the loop stops when none
            // is left. Elves need five of a kind, because a merge takes three: 7 equal elves
            // become 4, which is too few for another merge.
            while (
                Eggs.GroupBy(static egg => (int)egg.ConfigId)
                    .Where(static same => same.Count() >= c_ItemsPerMerge)
                    .Select(static same => same.Key)
                    .Concat(
                        m_Player
                            .Data.Elfs.GroupBy(static elf => elf.ConfigId ?? 0)
                            .Where(static same => same.Count() >= c_ItemsPerMerge + 2)
                            .Select(static same => same.Key)
                    )
                    .Any(kind => Ask(new C_ELF_MERGE { ConfigId = kind, Quantity = c_ItemsPerMerge }))
            ) { }
        }

        private void CompleteTasks(int day)
        {
            // 130 main tasks on the first day and 430 in a month; on Cloudrow ten a day.
            while (m_MainTasks < (int)(130 * Math.Pow(day, 0.35)) && CompleteMainTask(1))
            {
                // The limit is a total since the first day, not a daily number. Day 2 allows 165,
                // so 35 more than day 1, and the first visit of a day normally uses them up.
                m_MainTasks++;
            }

            // The result is ignored, since an attempt without an open task does nothing.
            for (int i = 0; i < 3; i++)
            {
                CompleteMainTask(2);
            }

            // Copied first, because marking tasks changes the data behind the list.
            foreach (var (owner, task, asked) in Tasks.OpenTo(m_Player).ToArray())
            {
                // The same task number can appear under several owners, days or pools, so all four
                // form the key.
                string name = $"{owner}/{task.TaskId}/{task.DayId}/{task.PrizePoolId}";
                // TryAdd keeps the first day when the task is seen again.
                m_TaskStartDays.TryAdd(name, day);
                // Achievements grow evenly towards their last step: with a last goal of 200, day
                // 30 reaches 200 * 30 / 100 = 60, so steps up to 60 are done. Other tasks must
                // have been open long enough: a BattlePass task first seen on day 4 is done from
                // day 6. Owners missing from s_DaysPerTask aren't completed here.
                bool isDone =
                    owner == TaskOwner.Achievement
                        ? LastOf(task) * day / c_AchievementDays >= asked?.C
                        : s_DaysPerTask.TryGetValue(owner, out int days)
                            && day - m_TaskStartDays[name] >= days
                            && Tasks.CanDo(m_Player, task.TaskId);
                // Draws and logins are really carried out here, so these tasks aren't assumed to be done.
                if (isDone && asked?.Condition is not (Condition.DrawCard or Condition.DayLogin))
                {
                    MarkTaskDone(task, asked);
                }
            }
        }

        private static long LastOf(TaskData achievement) =>
            Tasks.GoalOf(Tables.DTAchievementMission[achievement.AchievementId].AchievementMission[^1]);

        private bool CompleteMainTask(int map)
        {
            // The reply isn't needed, because the tasks are read from the player's data right
            // after it.
            Ask(new C_CHAPTER_INFO());
            var data = m_Player.Get<ChapterTasksData>();
            if ((map == 1 ? data.Island : data.Home) is not { } task)
            {
                return false;
            }

            // Without a row the condition is null and MarkTaskDone changes nothing, so the outcome
            // rests on the claim alone.
            MarkTaskDone(task, Tasks.RowOf(task.TaskId)?.TaskCondition);
            ClaimFrom("main tasks", new C_GET_CHAPTER_REWARD { MapId = map });
            // The claim marks this same object. If it was refused, the result is false and the
            // loop in CompleteTasks stops instead of trying the same task forever.
            return task.IsClaimed;
        }

        private static void MarkTaskDone(TaskData task, ConditionParam? asked)
        {
            if (asked != null && !task.IsClaimed)
            {
                // Max keeps a count that is already higher than the goal.
                task.Count = Math.Max(task.Count, asked.C);
                // Needed for conditions about a state, which are judged by the measure registered
                // in Run and not by the count.
                s_ReachedConditions.Add(asked);
            }
        }

        /// <summary>
        /// Claims are sent without checking whether they are due. A refusal brings no gain, so the
        /// ranges of numbers below may reach further than the rewards available today.
        /// </summary>
        private void ClaimRewards()
        {
            ClaimFrom(
                "tasks of the day",
                Tables.DTDailyMission.DataList.Select(static row => new C_GET_DAY_TASK_REWARD { TaskId = row.DailyMission })
            );
            ClaimFrom("tasks of the day", new C_GET_DAY_TASK_PROGRESS_REWARD());
            // ClaimFrom sends each request while it enumerates, and a claim may change the
            // counters, so they are copied first. The cards of the month card are copied for the
            // same reason.
            ClaimFrom(
                "achievements",
                m_Player
                    .Get<AchievementsData>()
                    .Counters.Select(static each => new C_GET_ACHIEVEMENT_REWARD { AchievementId = each.AchievementId })
                    .ToArray()
            );
            ClaimFrom("achievements", NumbersUpTo(40).Select(static i => new C_GET_ACHIEVEMENT_PROGRESS_REWARD { RewardIndex = i }));
            ClaimFrom("first week", NumbersUpTo(7).Select(static i => new C_GET_USER_7DAY_ALL_TASK_REWARD { DayId = i }));
            ClaimFrom(
                "first week",
                Tables.DTSevenDaysTotal.DataList.Select(static row => new C_GET_USER_7DAY_TASK_PROCESS_REWARD { ProcessId = row.ID })
            );
            ClaimFrom("growth", Tables.DTGrowthPath.DataList.Select(static row => new C_GET_USER_GROW_UP_REWARD { UnlockId = row.ID }));
            ClaimFrom("growth", Tables.DTCourse.DataList.Select(static row => new C_COURSE_REWARD { CourseBranchId = row.ID }));
            ClaimFrom(
                "goals",
                Tables.DTGoalPlanTask.DataList.Select(static row => new C_ACTIVITY_GOAL_PLAN_REWARD { GoalPlanTaskId = row.ID })
            );
            // RewardIndex counts from 0 here, whereas the one for achievements starts at 1.
            ClaimFrom(
                "goals",
                Tables.DTGoalPlanType.DataList.SelectMany(static row =>
                    row.ProgressReward.Select((_, i) => new C_ACTIVITY_GOAL_PLAN_PROGRESS_REWARD { TableId = row.TableID, RewardIndex = i })
                )
            );
            ClaimFrom(
                "sign-ins",
                new C_GET_USER_SIGN_WEEKLY_REWARD(),
                new C_GET_USER_SIGN_MONTH_REWARD(),
                new C_GET_USER_SIGN_MONTH_TOTAL_REWARD(),
                new C_ACTIVITY_FOURTEEN_DAY_SIGN_REWARD()
            );
            ClaimFrom("lots", new C_ACTIVITY_ROUTINE_SIGN_DRAW_LOTS { Type = 1 });
            ClaimFrom("lots", NumbersUpTo(28).Select(static i => new C_ACTIVITY_ROUTINE_SIGN_CUMULATIVE_REWARD { DayNum = i }));
            ClaimFrom("event tasks", NumbersUpTo(7).Select(static i => new C_ACTIVITY_SEVEN_DAY_TASK_ALL_REWARD { DayId = i }));
            ClaimFrom("event tasks", NumbersUpTo(60).Select(static i => new C_ACTIVITY_SEVEN_DAY_TASK_CUMULATIVE_REWARD { ProcessId = i }));
            ClaimFrom(
                "event tasks",
                Tables.DTLimitTask.DataList.Select(static row => new C_ACTIVITY_LIMITED_TIME_QUALIFY_REWARD { TaskGroupId = row.ID })
            );
            ClaimFrom("event tasks", new C_ACTIVITY_THEMED_EVENT_GAME_REWARD(), new C_ACTIVITY_POWER_GET_EVENT_REWARD());
            ClaimFrom("entrances", NumbersUpTo(2).Select(static i => new C_ADD_GAME_ENTRANCE_REWARD { Type = i }));
            ClaimFrom(
                "passes",
                new C_ACTIVITY_BP_GET_TASK_REWARD { BpType = PassRules.Newcomer },
                new C_ACTIVITY_BP_GET_TASK_REWARD { BpType = PassRules.Season, TaskType = PassRules.Daily },
                new C_ACTIVITY_BP_GET_TASK_REWARD { BpType = PassRules.Season, TaskType = PassRules.Challenge },
                new C_ACTIVITY_BP_NEW_GET_REWARD(),
                new C_ACTIVITY_BP_GET_REWARD()
            );
            ClaimFrom(
                "funds, free part",
                Tables.DTFundPack.DataList.Select(static row => new C_ACTIVITY_GET_GROWTH_FUND_REWARD { FundId = row.FundID })
            );
            ClaimFrom(
                "month card",
                m_Player.Get<MonthCardsData>().Cards.Keys.Select(static type => new C_GET_MONTH_CARD_DAILY_REWARD { Type = type }).ToArray()
            );
            ClaimFrom(
                "draw tasks",
                Tables.DTPrizePool.DataList.SelectMany(static pool =>
                    pool.MissionList.Select(task => new C_PRIZE_POOL_TASK_FINISH { PrizePoolId = pool.ID, TaskId = task })
                )
            );
            ClaimFrom("tide chests", new C_ACTIVITY_AFK_CHEST_GET_REWARD { Type = 1 }, new C_ACTIVITY_AFK_CHEST_GET_REWARD { Type = 1 });
            Ask(new C_FRIEND_APPLY_AUTH { Type = 3 });
            // Comes last, so that letters written during the claims above are collected in the
            // same visit.
            ClaimFrom("letters", new C_GET_MAIL_REWARD { Type = 2 });
        }

        // Watches every advert that brings a gift, and one for a chest each time.
        private void WatchAdverts()
        {
            (string, IMessage)[] adverts =
            [
                .. NumbersUpTo(2).Select(static i => ("adverts, gifts", new C_GET_ADV_REWARD { Type = i })),
                .. NumbersUpTo(5).Select(static _ => ("adverts, event", new C_ACTIVITY_WATCH_AD())),
                ("adverts, tide chests", new C_ACTIVITY_AFK_CHEST_GET_REWARD { Type = 2 }),
                .. Tables
                    .DTProduct.DataList.Where(static product => product.Count == 0)
                    .Select(static product => ("adverts, packs", new C_PRODUCT_BUY { ProductId = product.ID, Quantity = 1 })),
            ];
            foreach (var (source, request) in adverts)
            {
                // Moves the clock past the end of the advert, so that its time is over when the
                // gift is claimed. An advert is shown for each request, even if the claim is then
                // refused.
                World.ClockOffset += Adverts.Show(m_Player.UserId, c_Placement) + 1;
                ClaimFrom(source, request);
            }

            ClaimFrom("adverts, event", new C_ACTIVITY_AD_REWARD());
        }

        // Makes all free draws, then uses all tickets, and all diamonds for ten draws at a time. No prize is a diamond or a ticket.
        private void DrawPrizes()
        {
            foreach (var pool in Tables.DTPrizePool.DataList)
            {
                // Both sizes are tried in every pool. A refused draw counts as 0, so only draws
                // that took place are added.
                m_FreeDraws += DrawFrom(pool, 10, DrawRules.Free) + DrawFrom(pool, 1, DrawRules.Free);
            }

            // A refusal is what ends the purchases. Diamonds that don't suffice for another lot
            // stay for a later visit.
            while (Ask(new C_PRIZE_POOL_BUY_TICKET { PrizePoolId = 1, Quantity = DrawRules.LargeDrawCount }))
            {
                m_BoughtTickets += DrawRules.LargeDrawCount;
            }

            foreach (var pool in Tables.DTPrizePool.DataList)
            {
                // Draws singly, so that no remainder of a larger draw is left over. Where pools
                // share a ticket, the first one in the table uses it up.
                while (DrawFrom(pool, 1, DrawRules.Paid) is > 0 and var drawn)
                {
                    m_PaidDraws += drawn;
                }
            }
        }

        /// <summary>
        /// IsFree carries one of the values of DrawRules, Free or Paid, and not a truth value. The
        /// result is the number of draws made, 0 if refused.
        /// </summary>
        private int DrawFrom(DRPrizePool pool, int count, int price) =>
            Ask(
                new C_PRIZE_POOL_DRAW
                {
                    PrizePoolId = pool.ID,
                    Count = count,
                    IsFree = price,
                }
            )
                ? count
                : 0;

        private static IEnumerable<int> NumbersUpTo(int last) => Enumerable.Range(1, last);

        /// <summary>
        /// Accepts single messages as well as a lazy sequence, whose requests are then created one
        /// by one as they are sent.
        /// </summary>
        private void ClaimFrom(string source, params IEnumerable<IMessage> requests)
        {
            foreach (var request in requests)
            {
                RecordGains(source, () => Ask(request));
            }
        }

        /// <summary>
        /// Compares the balances before and after the action, so a rise from 120 to 150 diamonds
        /// adds 30. Anything spent inside the action would reduce the gain, so spending is kept out
        /// of it.
        /// </summary>
        private void RecordGains(string source, Action get)
        {
            int diamonds = m_Player[CurrencyType.Diamond];
            int tickets = TicketCount;
            get();
            var last = m_Sources.GetValueOrDefault(source);
            m_Sources[source] = (last.Diamonds + m_Player[CurrencyType.Diamond] - diamonds, last.Tickets + TicketCount - tickets);
        }

        private bool Ask(IMessage request) => TryAsk(request) != null;

        // Returns null if the server refuses.
        private IMessage? TryAsk(IMessage request)
        {
            try
            {
                // Runs before each request, so that whatever fell due when the simulated clock
                // jumped is done before the answer.
                Feature.RunDueEvents(m_Player);
                // The request is passed as bytes with its message number, as a message from a
                // client would be. Exceptions other than Refused aren't caught and end the bench.
                return Feature.Answer(m_Player, MessageTypes.IdOf(request.GetType()), request.ToByteArray());
            }
            catch (Refused)
            {
                return null;
            }
        }
    }
}
