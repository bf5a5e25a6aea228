/*
 * Plays through weekly rankings on a running server with several players. The tests first turn the
 * clock to a day on which the wanted row of the calendar runs, then to a fixed time after its
 * start, because merges after the end don't count. Act and RunTransaction change players inside
 * the server, while Info and Standings ask as a client would. A player joins, and letters for an
 * ended week go out, when somebody is brought up to date by a request or by RunDueEvents, so the
 * order of clock, deeds and looks matters.
 */
using Activity;
using Club;
using GameExpand;
using Google.Protobuf;
using Vantry.Config;
using Vantry.Protocol;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>A week in which everybody merges as much as they can.</summary>
public sealed class RankingsTest : TownTest
{
    [Fact]
    public async Task Whoever_takes_part_counts_until_the_last_day_and_gets_his_prize_by_letter()
    {
        // Skip to the first day of the week with a ranking for merges.
        while (Calendar.RunOf(GameFunctionType.RankActivity) is not { IsOn: true, RowId: 1 })
        {
            World.ClockOffset += World.Day;
        }

        // Sets the clock to one hour after the start, wherever in the run the loop stopped. If
        // that was ten hours after the start, nine are taken off again.
        World.ClockOffset += Calendar.RunOf(GameFunctionType.RankActivity)!.Start + World.Hour - World.Now;
        var keen = await Enter("keen", "Ada");
        var lazy = await Enter("lazy", "Ben");
        var list = Assert.Single((await Info(keen)).List);
        Assert.Equal((1, 0, 0), (list.RankId, list.EnterStatus, Assert.Single(list.EnterConditionList).Count));
        await Info(lazy);
        // Thirty merges are the price of entry: 29 leave the player outside, and one more lets him
        // in with a score of 0, since the merges made to get in aren't scored.
        await Merge(keen, 29);
        Assert.Equal(29, (await Info(keen)).List[0].EnterConditionList[0].Count);
        await Merge(keen, 1);
        // A var pattern matches whatever it gets, so it only gives the reply a name here. One
        // request then serves all three values, and default isn't reached.
        Assert.Equal(
            (1, 1, 0),
            (await Info(keen)) is var joined
                ? (joined.List[0].EnterStatus, joined.ActivityList[0].EnterStatus, joined.List[0].Score)
                : default
        );
        // The request after these merges makes the second player join, so that the 7 merges
        // further down count in full.
        await Merge(lazy, 30);
        await Info(lazy);
        await Act(lazy, static player => player.Data.NickName = "");
        await Merge(keen, 1500);
        await Merge(lazy, 7);
        var count = (await keen.WaitForPush<S_TASK_COMPLETED_COUNT_PACKAGE>()).List.Single(static each => each.Type == 16);
        Assert.Equal((list.IndexId, (int)Condition.Match), (count.IndexId, count.Condition));

        var first = await Standings(keen, list.IndexId);
        Assert.Equal((1500, 1, keen.UserId, "Ada"), (first.Score, first.Ranking, first.UserList[0].UserId, first.UserList[0].NickName));
        Assert.Equal(first.UserList.OrderByDescending(static each => each.Score), first.UserList);
        // Both players are in the same list.
        Assert.Equal(
            first.UserList.Select(static each => (each.UserId, each.Score)),
            (await Standings(lazy, list.IndexId)).UserList.Select(static each => (each.UserId, each.Score))
        );
        // 7 + 1500 = 1507 is more than the 1500 of the other player, so the two change places.
        await Merge(lazy, 1500);
        var second = await Standings(lazy, list.IndexId);
        Assert.Equal(
            (1507, 1, lazy.UserId, keen.UserId),
            (second.Score, second.Ranking, second.UserList[0].UserId, second.UserList[1].UserId)
        );
        Assert.Equal(2, (await Standings(keen, list.IndexId)).Ranking);
        Assert.Equal($"Islander {lazy.UserId}", second.UserList[0].NickName);
        // The scores of neighbours grow with time.
        World.ClockOffset += 5 * World.Day;
        var later = await Standings(keen, list.IndexId);
        // User ids up to LastId belong to neighbours, so one of them now leads the list.
        Assert.True(later.Ranking > 1 && later.UserList[0].UserId <= Neighbours.LastId);

        // After the end nothing counts any more. All players get their letter, even if only one of them has come.
        World.ClockOffset += World.Day;
        await Merge(keen, 5000);
        var last = await Standings(keen, list.IndexId);
        Assert.Equal(1500, last.Score);
        // One place comes from the reply just read, the other is asked for here. Each letter has
        // to name the same place as the final standings.
        foreach (var (player, place) in ((TestPlayer, int)[])[(keen, last.Ranking), (lazy, (await Standings(lazy, list.IndexId)).Ranking)])
        {
            var letter = Assert.Single(
                await Act(
                    player,
                    static each => each.Get<MailData>().Letters.Where(letter => letter.Title == each.Text("Letters/18")).ToArray()
                )
            );
            Assert.Contains($"{place}", letter.Content);
            Assert.NotEmpty(letter.Reward);
        }

        // The prize isn't sent again later.
        World.ClockOffset += 10 * World.Day;
        // Brings the player up to date once more, which is when a second letter would go out.
        await Info(keen);
        Assert.Single(
            await Act(keen, static each => each.Get<MailData>().Letters.Where(letter => letter.Title == each.Text("Letters/18")).ToArray())
        );
    }

    /// <summary>
    /// The first player to come after the end sets off the letters for everybody. The number picks
    /// the title by which these letters are counted.
    /// </summary>
    [Theory]
    [InlineData(GameFunctionType.RankActivity, 18)]
    [InlineData(GameFunctionType.MatchSuperEleven, 18)]
    [InlineData(GameFunctionType.SocialClub, 7)]
    public async Task Whoever_comes_first_brings_everybody_one_prize(GameFunctionType kind, int letter)
    {
        const int count = 6;
        const int members = 3;
        // Clubs have no run of their own to look up here, so the week of the ranking serves as
        // theirs.
        var week = kind == GameFunctionType.SocialClub ? GameFunctionType.RankActivity : kind;
        while (Calendar.RunOf(week) is not { IsOn: true, RowId: 1 })
        {
            World.ClockOffset += World.Day;
        }

        // Clubs row from Monday on, as the calendar's weeks begin.
        World.ClockOffset += Calendar.RunOf(week)!.Start + World.Day - World.Now;
        int[] ids = [];
        for (int i = 0; i < count; i++)
        {
            ids = [.. ids, (await ConnectPlayer($"player {i}")).UserId];
        }

        // The order matters for clubs, as a founder has to be handled before those who join him.
        foreach (int id in ids)
        {
            await Server.People.RunTransaction(
                id,
                player =>
                {
                    player.Data.Level = 40;
                    Feature.RunDueEvents(player);
                    // Forty merges are more than the thirty that a ranking wants for entry. The
                    // events run once more afterwards, so that the player takes part before the
                    // week ends.
                    player.ReportDeed(Condition.Match, 210101, 40);
                    if (kind == GameFunctionType.MatchSuperEleven)
                    {
                        player.Get<BallGameData>(Calendar.RunOf(kind)!).Points = 1;
                    }
                    else if (kind == GameFunctionType.SocialClub)
                    {
                        Row(player);
                    }

                    Feature.RunDueEvents(player);
                    return true;
                }
            );
        }

        // When the first one comes, another week has begun.
        World.ClockOffset += 2 * 7 * World.Day;
        // Only the last player comes, yet by then each of the six must have a letter, also those
        // who stayed away.
        await Server.People.RunTransaction(ids[^1], Feature.RunDueEvents);
        Assert.All(await Server.People.RunTransaction(ids[0], Prizes), static prizes => Assert.Equal(1, prizes));
        // After the restart everybody comes, and still nobody may get a second letter. What was
        // sent must therefore outlive the server's memory.
        await Restart();
        foreach (int id in ids)
        {
            await Server.People.RunTransaction(id, Feature.RunDueEvents);
        }

        Assert.All(await Server.People.RunTransaction(ids[0], Prizes), static prizes => Assert.Equal(1, prizes));

        // Gives one count for each player, so that a missing letter and a doubled one both show.
        // It reaches the others through player.People and thus works from any one player's
        // transaction.
        int[] Prizes(Player player) =>
            [.. ids.Select(id => player.People.Peek(id).Get<MailData>().Words.Values.Count(words => words.Title == $"Letters/{letter}"))];

        // The players are in clubs of three, and each does something there.
        void Row(Player player)
        {
            int place = Array.IndexOf(ids, player.UserId);
            player[CurrencyType.Diamond] = 999;
            // Places 0 and 3 found a club, and the others join the founder of their three: for
            // place 5 that is 5 - 5 % 3 = 3.
            IMessage request =
                place % members == 0
                    ? new C_CREATE_CLUB
                    {
                        BadgeId = 1,
                        Name = $"Boat{place}",
                        ApplyType = ClubRules.JoinAtOnce,
                    }
                    : new C_CLUB_APPLY { ClubId = Clubs.Of(player.People[ids[place - place % members]])!.Id };
            // Answers the request directly, because this already runs inside the player's
            // transaction. Clubs.Of can find the club only after it.
            Feature.Answer(player, MessageTypes.IdOf(request.GetType()), request.ToByteArray());
            var club = Clubs.Of(player)!;
            var clubber = player.Get<ClubberData>();
            club.Popularity = 999;
            // Ties the player to the town's present contest and, with RowsFor, to this club,
            // without a contest being played.
            clubber.Contest = player.People.Town.Get<ClubsData>().Contest;
            clubber.Finished = 1;
            clubber.RowsFor = club.Id;
        }
    }

    /// <summary>
    /// The score of an absent player must survive a restart and appear under his present name. Both
    /// kinds go through the same steps, and Score and First hide the difference between them.
    /// </summary>
    [Theory]
    [InlineData(GameFunctionType.RankActivity)]
    [InlineData(GameFunctionType.MatchSuperEleven)]
    public async Task Whoever_has_left_is_ranked_as_before(GameFunctionType kind)
    {
        const int score = 5000;
        while (Calendar.RunOf(kind) is not { IsOn: true, RowId: 1 })
        {
            World.ClockOffset += World.Day;
        }

        World.ClockOffset += Calendar.RunOf(kind)!.Start + World.Hour - World.Now;
        var away = await Enter("away", "Ada");
        await Act(
            away,
            static player =>
            {
                player.Data.Level = 40;
                Feature.RunDueEvents(player);
                // These merges only earn the entry. Points start with the next call, which is why
                // the list shows 5000 and not 5040.
                player.ReportDeed(Condition.Match, 210101, 40);
                return Feature.RunDueEvents(player);
            }
        );
        await Score(score);
        await Restart();

        // Only the second player enters before the list is read, so the first one's name and score
        // must come from what was stored.
        var here = await Enter("here", "Ben");
        await Act(here, static player => player.Data.Level = 40);
        Assert.Equal(("Ada", score), await First());
        // One more point and a new name have to show in the next list: 5000 + 1, under the name
        // Eve.
        await Score(1);
        await Act(away, static player => player.Data.NickName = "Eve");
        Assert.Equal(("Eve", score + 1), await First());

        // A ranking counts the reported merges, while the ball game keeps Points for its present
        // run, so for that kind both are raised. The events then run so that the new score is
        // taken up.
        Task Score(int points) =>
            Act(
                away,
                player =>
                {
                    player.ReportDeed(Condition.Match, 210101, points);
                    if (kind == GameFunctionType.MatchSuperEleven)
                    {
                        player.Get<BallGameData>(Calendar.RunOf(kind)!).Points += points;
                    }

                    return Feature.RunDueEvents(player);
                }
            );

        // Reads the top row, which belongs to the absent player only as long as nobody else has
        // more than his 5000 points.
        async Task<(string, int)> First() =>
            kind == GameFunctionType.RankActivity
                ? (await Standings(here, (await Info(here)).List[0].IndexId))
                    .UserList.Select(static each => (each.NickName, each.Score))
                    .First()
                : (await here.Ask<S_ACTIVITY_MERGE_WATERMELON_RANKING_LIST>(new C_ACTIVITY_MERGE_WATERMELON_RANKING_LIST()))
                    .Reply!.RankScoreList.Select(static each => (each.NickName, each.Score))
                    .First();
    }

    [Fact]
    public async Task Friends_see_each_other_in_a_group_though_all_neighbours_are_ahead()
    {
        // Serves both as the row of the calendar to wait for and as the RankId to pick from the
        // reply.
        const int lunches = 5;
        const int needed = 3;
        while (Calendar.RunOf(GameFunctionType.RankActivity) is not { IsOn: true, RowId: lunches })
        {
            World.ClockOffset += World.Day;
        }

        World.ClockOffset += Calendar.RunOf(GameFunctionType.RankActivity)!.Start + World.Hour - World.Now;
        TestPlayer[] friends = [await Enter("one", "Ada"), await Enter("two", "Ben")];
        foreach (var friend in friends)
        {
            // One look comes before the orders and one after them, and the second lets the friend
            // join. Nothing is done beyond the three orders, so the neighbours can easily get
            // ahead.
            await Info(friend);
            await Act(
                friend,
                static player =>
                {
                    for (int i = 0; i < needed; i++)
                    {
                        player.ReportDeed(Condition.Order);
                    }

                    return true;
                }
            );
            await Info(friend);
        }

        World.ClockOffset += 5 * World.Day;
        string id = (await Info(friends[0])).List.Single(static list => list.RankId == lunches).IndexId;
        // Without the neighbours just the two friends may remain, which shows that they share a
        // group and that both are still listed.
        Assert.Equal(
            ["Ada", "Ben"],
            (await Standings(friends[0], id))
                .UserList.Where(static each => !Neighbours.Contains(each.UserId))
                .Select(static each => each.NickName)
        );
    }

    /// <summary>
    /// The prize from place 4 on wants 1160 points. With 1159 place 7 falls to the prize from 11,
    /// and with 3 points to the one from 21, which place 500 gets as well.
    /// </summary>
    [Theory]
    [InlineData(1, 0, 1)]
    [InlineData(3, 0, 2)]
    [InlineData(7, 1160, 4)]
    // A player without the needed score gets the next prize.
    [InlineData(7, 1159, 11)]
    [InlineData(7, 3, 21)]
    [InlineData(500, 9999, 21)]
    public void Some_places_want_a_score(int place, int score, int start) =>
        Assert.Equal(start, RankRules.PrizeOf(World.Tables, 1, place, score)?.Start);

    /// <summary>
    /// Reports the merges inside the server without any game being played. The result is there only
    /// because Act returns one.
    /// </summary>
    private Task Merge(TestPlayer player, int count) =>
        Act(
            player,
            each =>
            {
                each.ReportDeed(Condition.Match, 210101, count);
                return true;
            }
        );

    private static async Task<S_ACTIVITY_RANKING_INFO> Info(TestPlayer player) =>
        (await player.Ask<S_ACTIVITY_RANKING_INFO>(new C_ACTIVITY_RANKING_INFO())).Reply!;

    private static async Task<S_ACTIVITY_RANKING_DATA> Standings(TestPlayer player, string id) =>
        (await player.Ask<S_ACTIVITY_RANKING_DATA>(new C_ACTIVITY_RANKING_DATA { IndexId = id })).Reply!;

    /// <summary>
    /// Connects first, as name and level are set on the player who then exists. The level is the
    /// one that Levels gives for rankings, and the assignment to a pair also yields the result for
    /// Act.
    /// </summary>
    private async Task<TestPlayer> Enter(string channel, string name)
    {
        var player = await ConnectPlayer(channel);
        await Act(player, each => (each.Data.NickName, each.Data.Level) = (name, Levels.Of(GameFunctionType.RankActivity)));
        return player;
    }
}
