/*
 * Plays through the whole event calendar with one player and checks that each event pays once and
 * that unclaimed rewards come by letter. Each event is a Booth, which knows how to ask for its
 * state and which claims to try. On each day of presence, Arrive settles what has ended, Play
 * makes progress and Take claims, on a copy of the player if the day is lazy. Take leaves the
 * unclaimed rewards in Booth.Left, and a later Arrive compares them with the letters, so the three
 * must run in this order.
 */
using System.Reflection;
using Activity;
using CommonMap;
using GameExpand;
using Google.Protobuf;
using Pack;
using Vantry.Config;
using Vantry.Protocol;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>All weeks of the calendar, for a player who comes on most days and sometimes doesn't claim rewards.</summary>
public sealed class AllEventsTest : PlayerTest
{
    /// <summary>
    /// The loop runs one day longer than this, so that events of the last days are also seen to
    /// end.
    /// </summary>
    private const int c_Days = 56;
    /// <summary>
    /// These numbers pick the title of a letter from the texts under "Letters/", which is how
    /// letters are matched to events.
    /// </summary>
    private const int c_LotsLetter = 17;
    private const int c_SignInsLetter = 16;
    private const int c_RankingLetter = 18;
    private const int c_SkyFindsLetter = 19;
    private const int c_TasksLetter = 61;
    /// <summary>
    /// The end of a range is excluded, so 12..14 means days 12 and 13.
    /// </summary>
    private static readonly Range[] s_Away = [12..14, 27..31, 42..44];
    /// <summary>
    /// Both ranges end just where an absence begins. Rewards left on days 26 and 41 therefore can't
    /// be claimed on the next day, and events that end during the absence have to send them by
    /// letter.
    /// </summary>
    private static readonly Range[] s_Lazy = [22..27, 39..42];

    // The types of what events remember, from their Settle methods.
    private static readonly string[] s_Memories =
    [
        .. typeof(Feature)
            .Assembly.GetTypes()
            .Where(static type => type.IsSubclassOf(typeof(Feature)) && !type.IsAbstract)
            .Select(static type => type.GetMethod("Settle", BindingFlags.Instance | BindingFlags.NonPublic))
            .OfType<MethodInfo>()
            .Select(static settle => settle.GetParameters()[1].ParameterType.Name),
    ];

    /// <summary>
    /// All letters seen so far by id, so that each is opened and compared only on the day it first
    /// shows up.
    /// </summary>
    private readonly Dictionary<string, MAIL_INFO> m_Letters = [];
    private readonly Booth[] m_Booths;

    public AllEventsTest()
        : base(40)
    {
        m_Player[CurrencyType.Power] = 1000;
        // Claims may ask for more than the player has earned, since Take drops what is refused.
        // Without a letter number, a booth is left out of the comparison with letters. Several
        // booths share a number, so their rewards have to be compared together.
        m_Booths =
        [
            Of<WeeklyMarketData, S_ACTIVITY_WEEK_NORMAL_INFO>(
                GameFunctionType.WeeklyNormalActivity,
                new C_ACTIVITY_WEEK_NORMAL_INFO(),
                static info =>
                    [
                        .. info
                            .GreatRewardList.Where(static each => !each.IsBuy)
                            .Select(static each => new C_ACTIVITY_WEEK_NORMAL_GREAT { IndexId = each.IndexId }),
                        .. info
                            .ShopList.Where(static each => each.BuyCount < each.Limit)
                            .Select(static each => new C_ACTIVITY_WEEK_NORMAL_SHOP_BUY
                            {
                                IndexId = each.IndexId,
                                Quantity = each.Limit - each.BuyCount,
                            }),
                    ]
            ),
            Of<FortnightSignInsData, S_ACTIVITY_FOURTEEN_DAY_SIGN_INFO>(
                GameFunctionType.FourteenDaysSignIn,
                new C_ACTIVITY_FOURTEEN_DAY_SIGN_INFO(),
                static _ => [new C_ACTIVITY_FOURTEEN_DAY_SIGN_REWARD()],
                c_SignInsLetter
            ),
            Of<MonthSignInsData, S_GET_USER_SIGN_MONTH_INFO>(
                GameFunctionType.ThirtyDaysSignIn,
                new C_GET_USER_SIGN_MONTH_INFO(),
                static _ => [new C_GET_USER_SIGN_MONTH_REWARD(), new C_GET_USER_SIGN_MONTH_TOTAL_REWARD()],
                c_SignInsLetter
            ),
            Of<LimitTasksData, S_ACTIVITY_LIMITED_TIME_QUALIFY_INFO>(
                GameFunctionType.LimitTask,
                new C_ACTIVITY_LIMITED_TIME_QUALIFY_INFO(),
                static info =>
                    info.LimitedTimeQualifyTaskInfo.Select(static group => new C_ACTIVITY_LIMITED_TIME_QUALIFY_REWARD
                    {
                        TaskGroupId = group.TaskGroupId,
                    }),
                c_TasksLetter
            ),
            Of<ClawMachineData, S_ACTIVITY_ENTITY_PILLOW_INFO>(
                GameFunctionType.ClawMachine,
                new C_ACTIVITY_ENTITY_PILLOW_INFO(),
                static info =>
                    info.ActivityEntityPillowList.Select(static each => new C_ACTIVITY_ENTITY_PILLOW_LOTTERY
                    {
                        ActivityId = each.ActivityId,
                        AwardStatus = 1,
                    })
            ),
            Of<DailyLotsData, S_ACTIVITY_ROUTINE_SIGN_INFO>(
                GameFunctionType.DailyLottery,
                new C_ACTIVITY_ROUTINE_SIGN_INFO(),
                static info =>
                    info.RoutineSignCumulativeList.Select(static each => new C_ACTIVITY_ROUTINE_SIGN_CUMULATIVE_REWARD
                    {
                        DayNum = each.DayNum,
                    }),
                c_LotsLetter
            ),
            Of<BallGameData, S_ACTIVITY_MERGE_WATERMELON_INFO>(
                GameFunctionType.MatchSuperEleven,
                new C_ACTIVITY_MERGE_WATERMELON_INFO(),
                static info =>
                    [
                        new C_ACTIVITY_MERGE_WATERMELON_TASK_REWARD(),
                        .. info
                            .MergeWatermelonShopList.Where(static each => each.BuyCount < each.Limit)
                            .Select(static each => new C_ACTIVITY_MERGE_WATERMELON_BUY_PRODUCT
                            {
                                IndexId = each.IndexId,
                                Quantity = each.Limit - each.BuyCount,
                            }),
                    ]
            ),
            Of<SkyFindsData, S_ACTIVITY_TIME_LIMIT_WEATHER_INFO>(
                GameFunctionType.WeatherActivity,
                new C_ACTIVITY_TIME_LIMIT_WEATHER_INFO(),
                static info => info.FillList.Select(static each => new C_ACTIVITY_TIME_LIMIT_WEATHER_FILL { FillId = each.Id }),
                c_SkyFindsLetter
            ),
            Of<BingoCardsData, S_ACTIVITY_BINGO_INFO>(GameFunctionType.BingoOrder, new C_ACTIVITY_BINGO_INFO(), HandIn),
            Of<RechargeDrumsData, S_ACTIVITY_RECHARGE_LOTTERY_INFO>(
                GameFunctionType.CumulativeRecharge,
                new C_ACTIVITY_RECHARGE_LOTTERY_INFO(),
                static info =>
                    info.LotteryInfo.SelectMany(static drum =>
                        Enumerable.Repeat(new C_ACTIVITY_RECHARGE_LOTTERY_LOTTERY { GearId = drum.GearId }, drum.RemainingAttempts)
                    )
            ),
            Of<SevenDayChallengeData, S_ACTIVITY_SEVEN_DAY_TASK_INFO>(
                GameFunctionType.SevenDaysTaskActivity,
                new C_ACTIVITY_SEVEN_DAY_TASK_INFO(),
                static info =>
                    [
                        .. info.DayList.Select(static day => new C_ACTIVITY_SEVEN_DAY_TASK_ALL_REWARD { DayId = day.DayId }),
                        .. info.CumulativeList.Select(static step => new C_ACTIVITY_SEVEN_DAY_TASK_CUMULATIVE_REWARD
                        {
                            ProcessId = step.SevenDayTaskCumulativeDayCount,
                        }),
                    ],
                c_TasksLetter
            ),
            Of<ThemedGameData, S_ACTIVITY_THEMED_EVENT_GAME_INFO>(
                GameFunctionType.ThemedEventGame,
                new C_ACTIVITY_THEMED_EVENT_GAME_INFO(),
                static _ => [new C_ACTIVITY_THEMED_EVENT_GAME_REWARD()],
                c_TasksLetter
            ),
        ];
    }

    [Fact]
    public void Everything_in_the_calendar_begins_pays_once_and_leaves_nothing_behind()
    {
        // Forces a new kind of event in the calendar to get a booth here. The month of sign-ins is
        // added by hand, as the calendar doesn't list it, and the ranking has no booth because it
        // is checked by its letters alone. A kind with two booths fails too.
        Assert.Equal(
            World.Rows<CalendarFile>()[0].Runs.Select(static run => run.Kind).Append(GameFunctionType.ThirtyDaysSignIn).Distinct().Order(),
            m_Booths.Select(static booth => booth.Kind).Append(GameFunctionType.RankActivity).Order()
        );
        // Goes forward day by day until the first row of the weekly event is the coming run and
        // hasn't begun yet, so that day 1 is the start of the calendar.
        while (Calendar.RunOf(GameFunctionType.WeeklyNormalActivity) is not { RowId: 1, IsOn: false })
        {
            World.ClockOffset += World.Day;
        }

        // Moves the clock to half a day after the start. Steps of whole days then stay far from
        // the moments when days change.
        World.ClockOffset += Calendar.RunOf(GameFunctionType.WeeklyNormalActivity)!.Start + World.Day / 2 - World.Now;
        // On the last day the calendar starts again.
        for (int day = 1; day <= c_Days + 1; day++, World.ClockOffset += World.Day)
        {
            // The clock moves on during absences too, so several events can end before the next
            // arrival.
            if (!IsIn(s_Away, day))
            {
                // Arrive has to come first: it needs what Take left in the booths on the last day
                // of presence, and Take overwrites that.
                Arrive();
                Play(day);
                Take(day);
            }
        }

        // The claw machine only sends a letter for a pillow, and maybe none was won.
        Assert.All(
            m_Booths,
            static booth => Assert.True(booth.Ended > 0 && (booth.HasMoved || booth.Kind == GameFunctionType.ClawMachine), $"{booth.Kind}")
        );
        // Only claims by the real player count here, not those on the copy.
        Assert.All(m_Booths, static booth => Assert.True(booth.Paid > 0, $"{booth.Kind}"));
        // Six weeks have a ranking, two of them with two lists, and two weeks have the ball game.
        Assert.Equal(10, m_Letters.Values.Count(letter => letter.Title == m_Player.Text($"Letters/{c_RankingLetter}")));
    }

    // Ends the events that are over, which sends the letters with unclaimed rewards.
    private void Arrive()
    {
        m_Player.PushesBeforeReply.Clear();
        m_Player.Pushes.Clear();
        // Has to run before the mail is read, or today's letters would be missing from the
        // comparison below.
        Feature.RunDueEvents(m_Player);
        // TryAdd is false for a known id, which leaves just the new letters.
        MAIL_INFO[] letters =
        [
            .. Ask<S_GET_MAIL_INFO>(new C_GET_MAIL_INFO()).UserMailData.Where(letter => m_Letters.TryAdd(letter.MailId, letter)),
        ];
        foreach (var letter in letters.Where(static letter => letter.Reward.Count > 0))
        {
            // A gift can be taken once, and the second try must be refused. The rewards compared
            // below come from the list that was read before.
            Ask(new C_GET_MAIL_REWARD { Type = 1, MailId = letter.MailId });
            AssertRefused(new C_GET_MAIL_REWARD { Type = 1, MailId = letter.MailId });
        }

        // A booth has ended if it was running at the last arrival and its period is now over, gone
        // or replaced by one with another start. This needs the old Start, so it is worked out
        // before Start is refreshed below.
        Booth[] ended = [.. m_Booths.Where(booth => booth.Start != 0 && StartOf(booth) != booth.Start)];
        foreach (var booths in ended.Where(static booth => booth.Letter > 0).GroupBy(static booth => booth.Letter))
        {
            // All that could have been taken, and nothing else.
            string kinds = string.Join(", ", booths.Select(static booth => booth.Kind));
            // The title is the only link from a letter to its events, so this gathers the gifts of
            // all new letters with that title.
            var sent = letters
                .Where(letter => letter.Title == m_Player.Text($"Letters/{booths.Key}"))
                .SelectMany(static letter => letter.Reward);
            // Both sides carry the names of the events, so that a failure shows which ones are
            // meant. If everything was claimed in time, both sums are empty and no gift may have
            // been sent.
            Assert.Equal(
                $"{kinds}: {Sum(booths.SelectMany(static booth => booth.Left))}",
                $"{kinds}: {Sum(sent.Select(static gift => new Goods(gift.ConfigId, gift.Quantity)))}"
            );
        }

        Array.ForEach(ended, static booth => booth.Ended++);
        Array.ForEach(m_Booths, booth => booth.Start = StartOf(booth));
        // A period that isn't marked as over must contain the present moment, start included and
        // end excluded.
        Assert.All(
            m_Player.Data.Periods.Where(static period => !period.Value.IsOver),
            static period => Assert.True(period.Value.Start <= World.Now && World.Now < period.Value.End, period.Key)
        );
        // Memories and periods are both keyed by the name of the type. What an event remembers may
        // be in the save data only while its period is open.
        Assert.Empty(
            m_Player
                .GetSaveData()
                .Memories.Keys.Intersect(s_Memories)
                .Except(m_Player.Data.Periods.Where(static period => !period.Value.IsOver).Select(static period => period.Key))
        );
        // Sends each query as an empty request. A refusal is fine here, but any other exception
        // fails the test.
        foreach (int id in Feature.Queries)
        {
            TryAsk(m_Player, (IMessage)Activator.CreateInstance(MessageTypes.RequestOf(id)!)!);
        }

        // Looks before anything is played, so that the first answer of a run is on record when
        // Take looks again.
        foreach (var booth in m_Booths)
        {
            booth.Look(m_Player);
        }
    }

    private void Play(int day)
    {
        // Deeds that are reported whatever the tasks ask for, each 60 times with the same thing.
        foreach (
            var deed in (Condition[])
                [Condition.Match, Condition.GetPower, Condition.TapCreate, Condition.HarvestFrom, Condition.Order, Condition.Match5]
        )
        {
            m_Player.ReportDeed(
                deed,
                World.Tables.DTItemDef.DataList.First(static row => row.Categories.Contains(Categories.QingQuan)).ID,
                60
            );
        }

        TaskData[] tasks =
        [
            .. m_Player.Get<LimitTasksData>().Tasks,
            .. m_Player.Get<ThemedGameData>().Tasks,
            .. m_Player.Get<SevenDayChallengeData>().Tasks,
            .. m_Player.Get<BallGameData>().Tasks,
        ];
        // Leaves out each third task, and other ones each day: on day 1 those at 2, 5, 8, on day 2
        // those at 1, 4, 7. Tasks thus get done at different times.
        foreach (var asked in tasks.Where((_, i) => (i + day) % 3 > 0).Select(static task => Tasks.RowOf(task.TaskId)!.TaskCondition!))
        {
            // Looks for a thing that the task accepts. The task's own A comes last, for tasks
            // where no item fits. If nothing fits at all, First throws. The count C is what the
            // task asks for.
            m_Player.ReportDeed(
                asked.Condition,
                World.Tables.DTItemDef.DataList.Select(static row => row.ID).Append(asked.A ?? 0).First(id => Tasks.AppliesTo(asked, id)),
                asked.C
            );
        }

        if (IsOn(GameFunctionType.DailyLottery))
        {
            // One draw a day is allowed, so the second must be refused.
            Ask(new C_ACTIVITY_ROUTINE_SIGN_DRAW_LOTS { Type = 1 });
            AssertRefused(new C_ACTIVITY_ROUTINE_SIGN_DRAW_LOTS { Type = 1 });
        }

        if (IsOn(GameFunctionType.WeatherActivity))
        {
            // Meets one new thing of the list a day, which gives Take something to claim. First
            // throws if all of them are known already, so the list must be long enough for the
            // days played.
            Handbook.MarkAsMet(
                m_Player,
                Ask<S_ACTIVITY_TIME_LIMIT_WEATHER_INFO>(new C_ACTIVITY_TIME_LIMIT_WEATHER_INFO())
                    .FillList.First(fill => !m_Player.Get<HandbookData>().Met.ContainsKey(fill.ConfigId))
                    .ConfigId
            );
        }

        if (IsOn(GameFunctionType.ThemedEventGame))
        {
            var row = World.Tables.DTThemedEventGame[Calendar.RunOf(GameFunctionType.ThemedEventGame)!.RowId];
            var won = m_Player.Get<ThemedGameData>().Won;
            // Wins one game a day that wasn't won before, the easy ones first. The row needs at
            // least as many games as there are days of play in a run.
            Ask(new C_ACTIVITY_THEMED_EVENT_GAME_SUCCESS { MiniGameId = row.EasyGameList.Concat(row.HardGameList).Except(won).First() });
        }

        if (IsOn(GameFunctionType.MatchSuperEleven))
        {
            // Ball 1 is dropped twice before the merge, which reports ball 2. Each save follows a
            // request of the other kind.
            foreach (int type in (int[])[BallRules.Drop, BallRules.Drop, BallRules.Merge])
            {
                Ask(new C_ACTIVITY_MERGE_WATERMELON_GAME_SAVE2 { MultiplierId = 1, ElevenBallId = 1 });
                Ask(
                    new C_ACTIVITY_MERGE_WATERMELON_GAME_SAVE
                    {
                        MultiplierId = 1,
                        Type = type,
                        ElevenBallId = type == BallRules.Merge ? 2 : 1,
                    }
                );
            }

            m_Player[CurrencyType.MatchSuperElevenCoin] += 100;
        }

        // Set rather than added to, so unspent coins don't pile up over the days.
        m_Player[CurrencyType.EggCoin] = 1;
        // Buys one pack a day, each time another one.
        DRProduct[] packs =
        [
            .. World.Tables.DTProduct.DataList.Where(product =>
                Purchases.IsForMoney(product) && Purchases.IsOffered(m_Player, product) && Purchases.PriceOf(m_Player, product) >= 12
            ),
        ];
        // The remainder walks through the list: with 10 packs, day 13 takes the one at index 3. An
        // empty list would throw here.
        var pack = packs[day % packs.Length];
        // The id from the first answer ties the three steps together: the order is created, marked
        // as paid with the pack's price, and then delivered.
        string order = Ask<S_PACK_CREATE_ORDER>(new C_PACK_CREATE_ORDER { ProductId = pack.ID }).OrderId;
        Assert.True(Orders.MarkAsPaid(m_Player, order, Purchases.PriceOf(m_Player, pack)));
        Ask(new C_PACK_ORDER_DELIVER { OrderId = order });
    }

    // Claims the rewards of all events. On lazy days this happens on a copy, so the player doesn't get them. Those of a month are forgotten after a week.
    private void Take(int day)
    {
        // Serializing and parsing gives a copy that shares nothing with the player. It is made
        // anew each day from the real state, so what it can claim is all that has piled up, not
        // just the rewards of one day.
        var copy = new Player(m_Player.UserId, PlayerData.Parser.ParseFrom(m_Player.GetSaveData().ToByteArray()));
        foreach (var booth in m_Booths.Where(booth => IsOn(booth.Kind)))
        {
            // The && binds first: the month is lazy on all days after the 7th, the other booths
            // only on the days in s_Lazy.
            bool isLazy = IsIn(s_Lazy, day) || booth.Kind == GameFunctionType.ThirtyDaysSignIn && day > 7;
            var taker = isLazy ? copy : m_Player;
            // The first ToArray fixes the claims before any of them changes the state, and the
            // last one keeps them from being sent again whenever the result is read. Refused
            // claims have empty gains and drop out.
            var taken = booth
                .Claims(booth.Look(taker))
                .ToArray()
                .Select(claim => (Claim: claim, Gains: GainsOf(TryAsk(taker, claim))))
                .Where(static each => each.Gains.CalculateSize() > 0)
                .ToArray();
            // Things that the player would have had to pay for aren't sent by letter.
            booth.Left =
            [
                .. taken
                    .Where(each => isLazy && each.Gains.ChangeProps.All(static prop => prop.Quantity > 0))
                    .SelectMany(static each => Vantry.Game.RewardInfoManager.GetResourceInfo(each.Gains))
                    .Select(static gain => new Goods(gain.configId, gain.Count)),
            ];
            // Left stays empty on days that aren't lazy, since the player has really taken the
            // rewards and no letter is due for them.
            booth.Paid += isLazy ? 0 : taken.Length;
            // Repeats each successful claim. All must be refused without changing any amount,
            // which is why the amounts are cloned first: the live map would be compared with
            // itself.
            var before = taker.Data.Amounts.Clone();
            Assert.All(taken, each => Assert.Null(TryAsk(taker, each.Claim)));
            Assert.Equal(before, taker.Data.Amounts);
            Assert.DoesNotContain(taker.Data.Amounts, static amount => amount.Value < 0);
        }
    }

    // Hands in the first row of a card, after its things were put into the bag.
    private IEnumerable<IMessage> HandIn(S_ACTIVITY_BINGO_INFO info)
    {
        // Something on this card was already handed in, so there is nothing more to claim until a
        // new card comes.
        if (info.BingoOrderIds.Count > 0)
        {
            return [];
        }

        // Orders 1 to 3 of the present card and layer, the same three that the claim below names.
        var orders = World.Tables.DTBingoOrder.DataList.Where(row =>
            (row.BingoID, row.Layer) == (info.BingoId, info.LayerCount) && row.OrderID <= 3
        );
        // An order for 2 of a thing adds two entries, each with its own new id. This happens as
        // soon as the method is called, so the bag is filled before the claim is sent.
        m_Player
            .Get<BagData>()
            .Things.AddRange(
                orders
                    .SelectMany(static row => Enumerable.Repeat(row.ItemID, row.ItemCount))
                    .Select(id => new PackedData
                    {
                        Item = new ITEM { ItemId = m_Player.NewId(), ConfigId = (uint)id },
                    })
            );
        return [new C_ACTIVITY_ORDER_SUBMIT { Type = 1, BingoOrderIds = { 1, 2, 3 } }];
    }

    /// <summary>
    /// Gives 0 when no period is open, which callers read as "not running".
    /// </summary>
    private int StartOf(Booth booth) => m_Player.Data.Periods.GetValueOrDefault(booth.Data) is { IsOver: false } period ? period.Start : 0;

    /// <summary>
    /// Adds up equal things and sorts by id, so that the order and splitting of gifts don't matter:
    /// 2 of 9, 1 of 3 and 5 of 9 become "1 of 3, 7 of 9".
    /// </summary>
    private static string Sum(IEnumerable<Goods> goods) =>
        string.Join(
            ", ",
            goods
                .GroupBy(static each => each.ID)
                .OrderBy(static same => same.Key)
                .Select(static same => $"{same.Sum(static each => each.Count)} of {same.Key}")
        );

    // A month isn't in the calendar, and always goes on.
    private static bool IsOn(GameFunctionType kind) => Calendar.RunOf(kind) is not { IsOn: false };

    /// <summary>
    /// Takes the bare values of the ranges, so they must not count from the end.
    /// </summary>
    private static bool IsIn(Range[] days, int day) => days.Any(each => each.Start.Value <= day && day < each.End.Value);

    /// <summary>
    /// Finds the gains by the name of their field, whatever the type of the reply. A refusal, a
    /// reply without this field or an unset field gives empty gains, never null.
    /// </summary>
    private static RESOURCE GainsOf(IMessage? reply) =>
        reply?.Descriptor.FindFieldByName("resource")?.Accessor.GetValue(reply) as RESOURCE ?? new RESOURCE();

    // Returns null if the request was refused.
    private static IMessage? TryAsk(Player player, IMessage request)
    {
        try
        {
            // The request goes through its bytes, as it would from a client. Only Refused is
            // caught, so real errors still fail the test.
            return Feature.Answer(player, MessageTypes.IdOf(request.GetType()), request.ToByteArray());
        }
        catch (Refused)
        {
            return null;
        }
    }

    /// <summary>
    /// TData serves only for its name, the key of the event's period and memory. The cast lets each
    /// booth work with its own type of answer while all fit in one array.
    /// </summary>
    private static Booth Of<TData, TInfo>(
        GameFunctionType kind,
        IMessage question,
        Func<TInfo, IEnumerable<IMessage>> claims,
        int letter = 0
    )
        where TInfo : IMessage => new(kind, typeof(TData).Name, question, info => claims((TInfo)info), letter);

    /// <param name="Data">The type of what the event remembers.</param>
    /// <param name="Letter">The letter with rewards that weren't claimed.</param>
    private sealed record Booth(
        GameFunctionType Kind,
        string Data,
        IMessage Question,
        Func<IMessage, IEnumerable<IMessage>> Claims,
        int Letter
    )
    {
        /// <summary>
        /// The first answer of each run, by the start of the run. A kind without a run in the
        /// calendar uses 0.
        /// </summary>
        private readonly Dictionary<int, IMessage> m_First = [];

        /// <summary>
        /// The start of the open period at the last arrival, or 0 if there was none.
        /// </summary>
        public int Start { get; set; }
        public int Ended { get; set; }
        public int Paid { get; set; }

        /// <summary>The rewards that the player could have claimed at the last look.</summary>
        public Goods[] Left { get; set; } = [];

        /// <summary>Whether the answer has changed during a run.</summary>
        public bool HasMoved { get; private set; }

        /// <summary>
        /// Also called with the copy on lazy days, so its answers count for HasMoved as well.
        /// </summary>
        public IMessage Look(Player player)
        {
            var info = Feature.Answer(player, MessageTypes.IdOf(Question.GetType()), Question.ToByteArray());
            // The first look in a run only stores the answer, and later ones compare with it. Once
            // true, it stays true. Answers between runs are ignored.
            HasMoved |=
                IsOn(Kind)
                && m_First.TryAdd(Calendar.RunOf(Kind)?.Start ?? 0, info) == false
                && !m_First[Calendar.RunOf(Kind)?.Start ?? 0].Equals(info);
            return info;
        }
    }
}
