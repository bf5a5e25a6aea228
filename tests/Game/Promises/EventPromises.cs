/*
 * Registers what the pages of passing events must do, one block after another in a single
 * constructor. A block starts with During, which takes what happens to the player first and
 * returns the argument that opens the event's page. During also leaves the occasion in a field of
 * the base class, where each later check picks it up until the next call. So order matters: a
 * check moved past another During belongs to that other event. The constructor only fills lists;
 * the lambdas run later.
 */
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>What is on the fair for a week, or for a few days.</summary>
internal sealed class EventPromises : Promises
{
    public EventPromises()
    {
        // Goes through all weeks of the first row and marks the thing of each fill as met in the
        // player's handbook. ToList is needed because ForEach belongs to List.
        AddSetup(static player =>
            World
                .Rows<SkyFindsFile>()[0]
                .Weeks.SelectMany(static week => week.Fills)
                .ToList()
                .ForEach(fill => Handbook.MarkAsMet(player, fill.ConfigID))
        );
        var market = During(
            GameFunctionType.WeeklyNormalActivity,
            static (player, gains) => player.Give((int)CurrencyType.YingCao, 900, gains)
        );
        ExpectFormUpdate(
            UIFormId.ActivityRegularContainerForm,
            static (player, gains) => player.Give((int)CurrencyType.YingCao, 5, gains),
            market
        );
        ExpectFormUpdate(
            UIFormId.ActivityRegularContainerForm,
            static () =>
            {
                var stall = Get<WeeklyRoutineActivity>();
                // Takes the ware with most left, so that two at once fit its limit if they fit
                // any. With 5 allowed and 4 bought one is left, so a ware with 3 allowed and none
                // bought goes first. An empty list throws here.
                stall.C_ACTIVITY_WEEK_NORMAL_SHOP_BUY(
                    stall.ActivityInfo!.shopList.MaxBy(static ware => ware.Limit - ware.BuyCount)!.IndexId,
                    2
                );
            },
            with: market
        );
        ExpectRetryWorks(
            UIFormId.ActivityRegularContainerForm,
            "BtnExchange",
            static () => Get<WeeklyRoutineActivity>().ActivityInfo!.greatRewardList.Count(static great => great.IsBuy),
            market
        );

        var balls = During(
            GameFunctionType.MatchSuperEleven,
            static (player, gains) =>
            {
                player.Give((int)CurrencyType.MatchSuperElevenBox, 20, gains);
                player.Get<BallGameData>().Adverts.Add(BallRules.AdvertOf(CurrencyType.MatchSuperElevenEnergy));
            }
        );
        ExpectFormUpdate(
            UIFormId.ActivityRegularContainerForm,
            static (player, gains) => player.Give((int)CurrencyType.MatchSuperElevenEnergy, 5, gains),
            balls
        );
        // Opened without the page's argument, yet still bound to the event above, since the last
        // occasion goes with it. Its 20 boxes are there beforehand.
        ExpectFormUpdate(
            UIFormId.OpenMatchSuperElevenBoxForm,
            static (player, gains) => player.Give((int)CurrencyType.MatchSuperElevenBox, 1, gains)
        );
        ExpectRetryWorks(
            UIFormId.OpenMatchSuperElevenBoxForm,
            "BtnOpen",
            static () => GameResourceMgr.GetResourceNum((int)CurrencyType.MatchSuperElevenBox)
        );

        // The same kind of event with another preparation: a finished task instead of boxes and
        // adverts. The checks above keep the earlier occasion, because each page stored its own
        // when it was added.
        var sleepers = During(GameFunctionType.MatchSuperEleven, static (player, _) => FinishOne(player.Get<BallGameData>().Tasks));
        ExpectRetryWorks(
            UIFormId.ActivityRegularContainerForm,
            "BtnReceive",
            static () => Get<MatchSuperElevenActivity>().Tasks.Values.Count(IsClaimed),
            sleepers,
            "m_BtnTask"
        );

        var days = During(GameFunctionType.FourteenDaysSignIn, static (_, _) => { });
        ExpectRetryWorks(
            UIFormId.ActivityRegularContainerForm,
            "m_BtnReceive",
            static () => Get<FourteenDaysSignInActivity>().ActivityInfo!.model.Count(static day => day.ReceiveStatus == 1),
            days
        );

        var drums = During(GameFunctionType.CumulativeRecharge, static (player, _) => player.Get<OrdersData>().Sum += 30);
        // The tap must change the usage count, but a page opened again isn't compared with what it
        // showed after the tap.
        ExpectRetryWorks(
            UIFormId.ActivityRegularContainerForm,
            "BtnDraw",
            static () => Get<CumulativeRechargeActivity>().ActivityInfo!.LotteryInfo[0].UsageCount,
            drums,
            isNextShown: true
        );

        var cards = During(GameFunctionType.BingoOrder, static (_, _) => { });
        // Finds out only when it runs which card the event is on, and gives one of that row's
        // item. There must be a run at that moment and a row with its id, or this throws.
        ExpectFormUpdate(
            UIFormId.ActivityRegularContainerForm,
            static (player, gains) =>
                player.Give(
                    World
                        .Tables.DTBingoOrder.DataList.First(static row => row.BingoID == Calendar.RunOf(GameFunctionType.BingoOrder)!.RowId)
                        .ItemID,
                    1,
                    gains
                ),
            cards
        );

        var claw = During(GameFunctionType.ClawMachine, static (_, _) => { });
        ExpectFormUpdate(
            UIFormId.ActivityRegularContainerForm,
            static (player, gains) => player.Give((int)CurrencyType.EggCoin, 1, gains),
            claw
        );

        var sky = During(GameFunctionType.WeatherActivity, static (_, _) => { });
        ExpectRetryWorks(
            UIFormId.ActivityRegularContainerForm,
            "WeatherActivityItem",
            static () => Get<WeatherActivity>().ActivityInfo!.fillList.Count(static fill => fill.IsFill),
            sky
        );

        var tasks = During(GameFunctionType.LimitTask, static (player, _) => FinishOne(player.Get<LimitTasksData>().Tasks));
        ExpectRetryWorks(
            UIFormId.ActivityRegularContainerForm,
            "BtnReceive",
            static () =>
                Get<LimitTaskActivity>()
                    .ActivityInfo!.LotteryInfo.SelectMany(static group => group.TaskInfo)
                    .Count(static task => task.Status == LimitTaskActivity.Claimed),
            tasks
        );

        var games = During(GameFunctionType.ThemedEventGame, static (player, _) => FinishOne(player.Get<ThemedGameData>().Tasks));
        ExpectRetryWorks(
            UIFormId.ActivityRegularContainerForm,
            "BtnReceive",
            static () => Get<ThemedEventGameActivity>().ActivityInfo!.TaskData.Count(IsClaimed),
            games,
            "m_BtnReward"
        );

        var challenge = During(
            GameFunctionType.SevenDaysTaskActivity,
            static (player, _) =>
            {
                var tasks = player.Get<SevenDayChallengeData>().Tasks;
                // Comes before the claimed tasks are added, so that the one finished is a task the
                // player already had.
                FinishOne(tasks);
                // With four that were claimed before, it is the fifth, for which there is a gift.
                int[] today = [.. tasks.Select(static task => task.TaskId)];
                // Distinct and Except keep a task from being there twice: from the ids 1, 2, 2, 3,
                // 4, 5, 6 with 1 already there, it takes 2, 3, 4 and 5. With fewer than four left,
                // Take gives just those.
                tasks.AddRange(
                    World
                        .Rows<SevenDaysRow>()[0]
                        .Days.SelectMany(static day => day.Tasks)
                        .Distinct()
                        .Except(today)
                        .Take(4)
                        .Select(static id => new TaskData
                        {
                            TaskId = id,
                            DayId = 1,
                            IsClaimed = true,
                        })
                );
            }
        );
        ExpectRetryWorks(
            UIFormId.ActivityRegularContainerForm,
            "BtnReceive",
            static () => Get<SevenDaysTaskActivity>().ActivityInfo!.FinishTaskCount,
            challenge,
            "Day 1"
        );
        ExpectRetryWorks(
            UIFormId.ActivityRegularContainerForm,
            "Step5",
            static () => Get<SevenDaysTaskActivity>().ActivityInfo!.ProcessIds.Count,
            challenge,
            "Day 1"
        );
    }

    private static bool IsClaimed(CommonTaskInfo task) => task.Status == TaskState.Claimed;

    private static T Get<T>()
        where T : ActivityBase => ActivityMgr.Instance.Get<T>();

    /// <summary>
    /// Makes one task ready to be claimed: its count is set to its goal, while the claimed mark is
    /// left for the tap to change. Tasks whose condition is a state by TaskRules are passed over,
    /// and First throws if there is no other.
    /// </summary>
    private static void FinishOne(IEnumerable<TaskData> tasks)
    {
        var task = tasks.First(static task => !TaskRules.IsState(Tasks.RowOf(task.TaskId)!.TaskCondition!.Condition));
        task.Count = Tasks.GoalOf(task.TaskId);
    }
}
