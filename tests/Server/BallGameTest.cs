/*
 * Plays the ball game through requests, as a client would, and checks what the server pays, keeps
 * and refuses. Enter moves the clock one minute into the event's run and connects a player, and
 * the first Info request brings the starting energy, so the tests call both before anything else.
 * Drop, Choose and Save then send moves, while Act reads or changes the player's data on the
 * server to reach states that would take many moves. World.ClockOffset is shared state: raising it
 * lets time pass, so the order of the steps decides whether the event is running, settled or over.
 */
using Activity;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>A week of the ball game, as the server counts it.</summary>
public sealed class BallGameTest : TownTest
{
    /// <summary>
    /// The ids of energy and points serve as PropId in the replies and, cast to CurrencyType, as
    /// the index into the player's purse.
    /// </summary>
    private const int c_Energy = 401;
    private const int c_Points = 402;

    [Fact]
    public async Task Only_moves_that_can_have_been_are_paid_and_the_board_is_there_again()
    {
        var ada = await Enter();
        var info = await Info(ada);
        // The first request of the run grants 100 energy. The second one grants nothing, which the
        // missing Resource shows.
        Assert.Equal((100, 1), (info.Resource.ChangeProps.Single(static prop => prop.PropId == c_Energy).Quantity, info.LastMultiplierId));
        Assert.Null((await Info(ada)).Resource);

        // Two equal balls become the next larger one, which brings its points.
        await Drop(ada, 1, []);
        // The board told here holds the ball of the first drop, and the merge below replaces both
        // ones by a two at a new place.
        await Drop(ada, 1, [(1, "10,-340")]);
        Assert.Equal(2, await Save(ada, BallRules.Merge, 2, [(2, "5.5,-337")]));
        // Impossible moves: merging balls that aren't there, and dropping a ball that wasn't announced.
        Assert.Equal(0, await Save(ada, BallRules.Merge, 3, [(3, "0,-300")]));
        Assert.Equal(0, await Save(ada, BallRules.Merge, 11, [(11, "0,-300")]));
        // Choose doesn't look at the error, so a refused choice passes silently. The 0 points of
        // the next drop prove little, as drops bring no points anyway. It is the StepCount of 2
        // further down that shows that the drop wasn't counted.
        await Choose(ada, 9, []);
        Assert.Equal(0, await Save(ada, BallRules.Drop, 9, []));
        var game = Assert.Single((await Info(ada)).ArchiveList);
        // The board is still the one that came with the accepted merge, not the "0,-300" of the
        // refused ones.
        Assert.Equal((2, 2, 2, "5.5,-337"), (game.StepCount, game.Points, Assert.Single(game.CoordList).Id, game.CoordList[0].Coord));
        // The two accepted drops cost one energy each, 100 - 2 = 98, and the purse got the same 2
        // points as the game.
        Assert.Equal((98, 2), await Act(ada, static player => (player[(CurrencyType)c_Energy], player[(CurrencyType)c_Points])));

        // A pin removes a ball, and a swap allows another next ball.
        await Save(ada, BallRules.Pin, 0, []);
        Assert.Single((await Info(ada)).ArchiveList[0].CoordList);
        await Act(
            ada,
            static player => player[CurrencyType.MatchSuperElevenEliminateItem] = player[CurrencyType.MatchSuperElevenSwitchItem] = 1
        );
        await Save(ada, BallRules.Pin, 0, []);
        Assert.Empty((await Info(ada)).ArchiveList[0].CoordList);
        await Choose(ada, 1, []);
        // The first choice stands: once 1 is announced, a 4 is ignored until a swap makes room for
        // another choice.
        await Choose(ada, 4, []);
        Assert.Equal(1, (await Info(ada)).ArchiveList[0].NextElevenBallId);
        await Save(ada, BallRules.Swap, 0, []);
        await Choose(ada, 4, []);
        Assert.Equal(4, (await Info(ada)).ArchiveList[0].NextElevenBallId);

        // A pin isn't used up when no ball was removed.
        await Act(ada, static player => player[CurrencyType.MatchSuperElevenEliminateItem] = 1);
        // The board has been empty since the pin above, so there is nothing to remove and the item
        // has to stay in the purse.
        await Save(ada, BallRules.Pin, 0, []);
        Assert.Equal(1, await Act(ada, static player => player[CurrencyType.MatchSuperElevenEliminateItem]));

        // The game's points grow by a tenth for every ten drops.
        await Act(
            ada,
            static player => (player.Get<BallGameData>().Games[0].Points, player.Get<BallGameData>().Games[0].StepCount) = (50, 29)
        );
        // In 29 drops there are two full tens, so the bonus is two tenths of 50, which is 10. The
        // reply names this bonus and not the 50, because points are paid with the moves that earn
        // them.
        var end = new C_ACTIVITY_MERGE_WATERMELON_GAME_END { MultiplierId = 1 };
        Assert.Equal(
            10,
            (await ada.Ask<S_ACTIVITY_MERGE_WATERMELON_GAME_END>(end))
                .Reply!.Resource.ChangeProps.Single(static prop => prop.PropId == c_Points)
                .Quantity
        );
        Assert.Empty((await Info(ada)).ArchiveList);
        // A new game begins, although the next ball hasn't been chosen.
        await Save(ada, BallRules.Drop, 1, []);
        // A StepCount of 1, not 30, shows that a fresh game was begun and the ended one isn't
        // continued.
        Assert.Equal(1, Assert.Single((await Info(ada)).ArchiveList).StepCount);
        // With many points the player can play for double points. Large balls bring things for every player.
        var merge = new C_ACTIVITY_MERGE_WATERMELON_GAME_SAVE
        {
            MultiplierId = 2,
            Type = BallRules.Merge,
            ElevenBallId = 6,
        };
        // The same request is sent twice. It is refused here, and accepted after the player got
        // 5000 points and a game with multiplier 2 that holds the two fives from which a six is
        // made.
        Assert.NotEqual(0, (await ada.Ask<S_ACTIVITY_MERGE_WATERMELON_GAME_SAVE>(merge)).Error);
        await Act(
            ada,
            static player =>
            {
                player.Get<BallGameData>().Points = 5000;
                player
                    .Get<BallGameData>()
                    .Games.Add(
                        new MERGE_WATERMELON_ARCHIVE_LIST
                        {
                            MultiplierId = 2,
                            CoordList =
                            {
                                new MERGE_WATERMELON_COORD_LIST { Id = 5 },
                                new MERGE_WATERMELON_COORD_LIST { Id = 5 },
                            },
                        }
                    );
                return 0;
            }
        );
        var won = (await ada.Ask<S_ACTIVITY_MERGE_WATERMELON_GAME_SAVE>(merge)).Reply!;
        Assert.Equal(
            [(c_Points, 40), ((int)CurrencyType.MatchSuperElevenCoin, 1)],
            won.Resource.ChangeProps.Select(static prop => (prop.PropId, prop.Quantity))
        );
        // The game stores the 40 points that were paid, not an amount that would still have to be
        // multiplied.
        Assert.Equal(40, (await Info(ada)).ArchiveList.Single(static game => game.MultiplierId == 2).Points);
    }

    [Fact]
    public async Task Each_tool_comes_once_a_day_for_an_advert()
    {
        var ada = await Enter();
        await Info(ada);
        // No advert has been shown yet, so nothing can be claimed.
        Assert.NotEqual(0, (await ada.Ask<S_ACTIVITY_MERGE_WATERMELON_ADS>(new C_ACTIVITY_MERGE_WATERMELON_ADS { Type = 1 })).Error);
        foreach (
            var (tool, count) in ((CurrencyType, int)[])
                [
                    (CurrencyType.MatchSuperElevenEliminateItem, 1),
                    (CurrencyType.MatchSuperElevenSwitchItem, 1),
                    (CurrencyType.MatchSuperElevenEnergy, World.Tables.DTGlobalConstant.Data.MatchSuperElevenAdsEnergy),
                ]
        )
        {
            var ask = new C_ACTIVITY_MERGE_WATERMELON_ADS { Type = BallRules.AdvertOf(tool) };
            // Info has already granted energy, so the gain is measured from what is there and not
            // from zero.
            int before = await Act(ada, player => player[tool]);
            for (int i = 0; i < 2; i++)
            {
                // An advert is shown before both requests. The second refusal is therefore due to
                // the daily limit and not to a missing advert.
                World.ClockOffset += Adverts.Show(ada.UserId, "5419135991235046");
                Assert.Equal(i == 0, (await ada.Ask<S_ACTIVITY_MERGE_WATERMELON_ADS>(ask)).Error == 0);
                // Both rounds expect the same sum: the first adds the tool, and the second must
                // not add it again.
                Assert.Equal(before + count, await Act(ada, player => player[tool]));
            }
        }

        World.ClockOffset += World.Day;
        Assert.Empty((await Info(ada)).ViewedAds);
    }

    [Fact]
    public async Task Energy_that_was_earned_and_not_taken_comes_by_letter_in_the_morning()
    {
        var ada = await Enter();
        await Info(ada);
        await Act(
            ada,
            static player =>
            {
                // The deed completes tasks whose energy is deliberately not fetched, because the
                // letter is about just this energy.
                player.ReportDeed(Condition.Match, 210101, 120);
                return 0;
            }
        );
        for (int day = 1; day <= 2; day++)
        {
            World.ClockOffset += World.Day;
            Assert.All((await Info(ada)).DayTask, static task => Assert.Equal((0, 1), (task.Completed, task.Status)));
            // The rewards are gathered from the whole mailbox, so finding a single gift of 15 on
            // both days means that the second morning brought no further letter.
            Assert.Equal(
                [(c_Energy, 15)],
                await Act(
                    ada,
                    static player =>
                        player
                            .Get<MailData>()
                            .Letters.Where(letter => letter.Title == player.Text("Letters/61"))
                            .SelectMany(static letter => letter.Reward)
                            .Select(static gift => (gift.ConfigId, gift.Quantity))
                            .ToArray()
                )
            );
        }
    }

    [Fact]
    public async Task Prizes_come_when_the_lights_go_out_and_coins_are_good_for_two_more_days()
    {
        var ada = await Enter();
        var info = await Info(ada);
        await Act(
            ada,
            static player =>
            {
                player.ReportDeed(Condition.Match, 210101, 5000);
                return player[CurrencyType.MatchSuperElevenCoin] = 1000;
            }
        );
        var tasks = (await ada.Ask<S_ACTIVITY_MERGE_WATERMELON_TASK_REWARD>(new C_ACTIVITY_MERGE_WATERMELON_TASK_REWARD())).Reply!;
        Assert.NotEmpty(tasks.FinishTaskIds);
        // The rewards were fetched by the request before, and asking with nothing left to fetch is
        // refused.
        Assert.NotEqual(0, (await ada.Ask<S_ACTIVITY_MERGE_WATERMELON_TASK_REWARD>(new C_ACTIVITY_MERGE_WATERMELON_TASK_REWARD())).Error);
        await Drop(ada, 1, []);
        await Drop(ada, 1, []);
        await Save(ada, BallRules.Merge, 2, [(2, "0,-337")]);
        Assert.Equal(1, (await Ranking(ada)).Single(each => each.UserId == ada.UserId).Rank);
        // A game that is still open at the end gets its bonus.
        await Act(
            ada,
            static player => (player.Get<BallGameData>().Games[0].Points, player.Get<BallGameData>().Games[0].StepCount) = (50, 29)
        );
        // Lands 60 seconds after the settlement, whatever the clock shows now, because the present
        // time is subtracted.
        World.ClockOffset += info.MergeWatermelonSettlement + 60 - World.Now;
        await ada.Ask<S_ACTIVITY_MERGE_WATERMELON_GAME_END>(new C_ACTIVITY_MERGE_WATERMELON_GAME_END { MultiplierId = 1 });
        // The score is made of the 2 points for the merge and the bonus of 10, two tenths of 50
        // for 29 drops. The 50 points were written straight into the game and not earned by moves,
        // so the ranking doesn't contain them.
        Assert.Equal(
            (31, 12),
            (await Ranking(ada)).Single(each => each.UserId == ada.UserId) is var last ? (last.Rank, last.Score) : default
        );
        Assert.Single(
            await Act(
                ada,
                static player => player.Get<MailData>().Letters.Where(letter => letter.Title == player.Text("Letters/18")).ToArray()
            )
        );
        // Save needs a reply with a Resource, so a drop after the end must still be answered, but
        // without points.
        Assert.Equal(0, await Save(ada, BallRules.Drop, 1, []));
        var buy = new C_ACTIVITY_MERGE_WATERMELON_BUY_PRODUCT { IndexId = 5, Quantity = 3 };
        // The coins are read again and not taken to be 1000, since tasks and prizes may have added
        // some.
        int coins = await Act(ada, static player => player[CurrencyType.MatchSuperElevenCoin]);
        Assert.Equal(0, (await ada.Ask<S_ACTIVITY_MERGE_WATERMELON_BUY_PRODUCT>(buy)).Error);
        Assert.Equal(
            (coins - 3 * 40, 3),
            await Act(ada, static player => (player[CurrencyType.MatchSuperElevenCoin], player[CurrencyType.EggCoin]))
        );
        // The 1000 coins from the beginning would pay 120 several times over, so the refusal isn't
        // for want of coins.
        Assert.NotEqual(0, (await ada.Ask<S_ACTIVITY_MERGE_WATERMELON_BUY_PRODUCT>(buy)).Error);
        World.ClockOffset += 2 * World.Day;
        // Asks for another product than before, so that the earlier purchase can't be the reason
        // for the refusal.
        Assert.NotEqual(
            0,
            (
                await ada.Ask<S_ACTIVITY_MERGE_WATERMELON_BUY_PRODUCT>(
                    new C_ACTIVITY_MERGE_WATERMELON_BUY_PRODUCT { IndexId = 2, Quantity = 1 }
                )
            ).Error
        );
    }

    [Fact]
    public async Task Whoever_flies_east_gets_the_prize_where_the_lights_go_out_earlier()
    {
        var ada = await Enter();
        await Info(ada);
        await Drop(ada, 1, []);
        await Drop(ada, 1, []);
        await Save(ada, BallRules.Merge, 2, []);
        await Act(ada, Feature.RunDueEvents);
        try
        {
            // Shanghai is eight hours ahead of UTC, so the same local time, and with it the end of
            // the event, comes eight hours earlier.
            TestTime.SetTimeZone("Asia/Shanghai");
            // Runs are looked up anew when the clock was set back.
            World.ClockOffset -= World.Hour;
            // The settlement is asked for after the time zone was changed, which gives the new,
            // earlier moment.
            World.ClockOffset += (await Info(ada)).MergeWatermelonSettlement + 60 - World.Now;
            // The first round is one minute after the earlier settlement. The second is twelve
            // hours later, when the end by UTC, eight hours after the other, has passed as well. A
            // count of 1 in both means one prize for the two ends.
            for (int i = 0; i < 2; i++)
            {
                Assert.Equal(
                    1,
                    await Act(
                        ada,
                        static player =>
                        {
                            Feature.RunDueEvents(player);
                            return player.Get<MailData>().Letters.Count(letter => letter.Title == player.Text("Letters/18"));
                        }
                    )
                );
                World.ClockOffset += World.Day / 2;
            }
        }
        finally
        {
            // Must also happen when an assertion fails, or the changed zone would stay in force
            // after this test.
            TestTime.SetTimeZone("UTC");
        }
    }

    /// <summary>
    /// Announces the ball and then drops it, because in a running game a ball that wasn't announced
    /// can't be dropped. Neither answer is checked, so tests look at the game afterwards.
    /// </summary>
    private static async Task Drop(TestPlayer player, int ball, (int, string)[] board)
    {
        await Choose(player, ball, board);
        await Save(player, BallRules.Drop, ball, board);
    }

    /// <summary>
    /// Hides the answer by returning a plain Task. A refused choice shows itself in
    /// NextElevenBallId or in the next drop.
    /// </summary>
    private static Task Choose(TestPlayer player, int ball, (int, string)[] board) =>
        player.Ask<S_ACTIVITY_MERGE_WATERMELON_GAME_SAVE2>(
            new C_ACTIVITY_MERGE_WATERMELON_GAME_SAVE2
            {
                MultiplierId = 1,
                ElevenBallId = ball,
                CoordList = { Told(board) },
            }
        );

    // Returns the points of the move.
    private static async Task<int> Save(TestPlayer player, int type, int ball, (int, string)[] board) => (
            await player.Ask<S_ACTIVITY_MERGE_WATERMELON_GAME_SAVE>(
                new C_ACTIVITY_MERGE_WATERMELON_GAME_SAVE
                {
                    MultiplierId = 1,
                    Type = type,
                    ElevenBallId = ball,
                    CoordList = { Told(board) },
                }
            )
        ).Reply!.Resource.ChangeProps.Where(static prop => prop.PropId == c_Points).Sum(static prop => prop.Quantity);

    /// <summary>
    /// The result goes into a collection initializer of a repeated field, which adds the balls one
    /// by one. An empty board adds nothing.
    /// </summary>
    private static IEnumerable<MERGE_WATERMELON_COORD_LIST> Told((int Id, string Coord)[] board) =>
        board.Select(static ball => new MERGE_WATERMELON_COORD_LIST { Id = ball.Id, Coord = ball.Coord });

    /// <summary>
    /// More than a query, as the first call in a run also grants the energy. It needs a reply, so
    /// it doesn't suit a test that expects a refusal.
    /// </summary>
    private static async Task<S_ACTIVITY_MERGE_WATERMELON_INFO> Info(TestPlayer player) =>
        (await player.Ask<S_ACTIVITY_MERGE_WATERMELON_INFO>(new C_ACTIVITY_MERGE_WATERMELON_INFO())).Reply!;

    private static async Task<IList<MERGE_WATERMELON_RANK_SCORE_LIST>> Ranking(TestPlayer player) =>
        (await player.Ask<S_ACTIVITY_MERGE_WATERMELON_RANKING_LIST>(new C_ACTIVITY_MERGE_WATERMELON_RANKING_LIST())).Reply!.RankScoreList;

    /// <summary>
    /// There has to be a run of the event in the calendar. The clock is set to 60 seconds after its
    /// start, and the player gets the level that the event asks for, without which the other
    /// requests would have no event to work on.
    /// </summary>
    private async Task<TestPlayer> Enter()
    {
        World.ClockOffset += Calendar.RunOf(GameFunctionType.MatchSuperEleven)!.Start + 60 - World.Now;
        var player = await ConnectPlayer("ada");
        await Act(player, static each => (each.Data.NickName, each.Data.Level) = ("Ada", Levels.Of(GameFunctionType.MatchSuperEleven)));
        return player;
    }
}
