/*
 * These tests play clubs from end to end: TestPlayer clients send requests to a real GameServer,
 * while Of reaches into the same server's player data to read or set what would take long to play
 * for. InitializeAsync sets the game clock to a fixed Monday and starts the server on a database
 * in a temporary folder, and DisposeAsync undoes both. Time then moves only where a test adds to
 * World.ClockOffset, so the order of those additions decides which day, waiting time or contest a
 * request falls into. The small helpers at the end (Enter, Found, Contest, Take, Do, Status) hide
 * the messages behind the steps that the tests share.
 */
using Club;
using GameExpand;
using Google.Protobuf;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>Clubs of players and neighbours, from the first member to the end of a contest.</summary>
public sealed class ClubsTest : IAsyncLifetime
{
    /// <summary>
    /// The number of a day, which World.StartOf turns into the time at which that day begins. The
    /// sums of days and hours in the tests are right only if it is a Monday, because contests run
    /// from Monday to Sunday evening.
    /// </summary>
    private const int c_Monday = 21921;
    /// <summary>
    /// A neighbours' club that takes an application without letting the player in, so an
    /// application there can be left waiting while the player applies elsewhere.
    /// </summary>
    private const int c_Refusing = 1003;
    /// <summary>
    /// xUnit makes a new instance of the class for each test and each row of a theory, so each has
    /// its own folder and database, and no club is left over from another.
    /// </summary>
    private readonly string m_Folder = Directory.CreateTempSubdirectory("vantry-clubs").FullName;
    private GameServer m_Server = null!;

    /// <summary>
    /// The order matters: the wall clock stands still before the offset is worked out, so no time
    /// slips in between, and the offset is set before the server starts, because the neighbours
    /// reckon from that start.
    /// </summary>
    public async Task InitializeAsync()
    {
        // Always the same Monday, at one o'clock: the actions of neighbours depend on the time, and on when the server began.
        TestTime.Reset();
        WallClock.Stop();
        // Taking away World.Now cancels the real date, so that the game's time becomes one o'clock
        // on the chosen Monday whenever the test is run.
        World.ClockOffset = World.StartOf(c_Monday) + World.Hour - World.Now;
        m_Server = await GameServer.Start(ContentFolder.Path, Path.Combine(m_Folder, "server.db"));
    }

    /// <summary>
    /// The clock and its offset are static and would reach into the next test, so they are put back
    /// first. The server has to be closed before its folder is deleted, since its database lies in
    /// there.
    /// </summary>
    public async Task DisposeAsync()
    {
        WallClock.Resume();
        World.ClockOffset = 0;
        await m_Server.DisposeAsync();
        Directory.Delete(m_Folder, recursive: true);
    }

    /// <summary>
    /// Plays one week in order, and each part needs the one before: the founding, an application,
    /// donations, five tasks of the contest, Sunday evening and the next Monday. The clock stands
    /// at Monday one o'clock until the offset is first raised, so the daily and weekly limits are
    /// met within a single day.
    /// </summary>
    [Fact]
    public async Task A_club_lives_from_its_founding_to_the_end_of_a_contest()
    {
        using var president = await Enter("president");
        using var member = await Enter("member");
        int diamonds = await Of(president, static player => player[CurrencyType.Diamond]);
        // The sign "&" isn't allowed in a name. The refusals that follow have other causes: the
        // president already has a club, "teapot" differs from the taken name only in its capital,
        // and "Idiot" is refused although it has nothing but letters.
        Assert.NotEqual(0, (await Found(president, "Tea & Co")).Error);
        Assert.Equal(0, (await Found(president, "Teapot")).Error);
        Assert.NotEqual(0, (await Found(president, "Second")).Error);
        Assert.Equal(Refusal.NameTaken, (await Found(member, "teapot")).Error);
        Assert.NotEqual(0, (await Found(member, "Idiot")).Error);
        // Only the founding that succeeded is paid for, with 100 diamonds. The president's two
        // refused attempts cost nothing.
        Assert.Equal(diamonds - 100, await Of(president, static player => player[CurrencyType.Diamond]));
        var club = (await president.Ask<S_CLUB_INFO>(new C_CLUB_INFO())).Reply!;
        // A founder has position 3, the president's, and the board of the contest has nine tasks
        // from the start.
        Assert.Equal(("Teapot", 3, 2, 9), (club.Name, club.Position, club.CompetitionStatus, (await Contest(president)).TaskList.Count));

        // A player applies. Only the president can accept, and then the player has the rights of a member.
        Assert.Equal(0, (await member.Ask<S_CLUB_APPLY>(new C_CLUB_APPLY { ClubId = c_Refusing })).Error);
        var ask = new C_CLUB_APPLY { ClubId = club.ClubId };
        // An answer of 2 means that the application waits for the president, as Found asks for.
        // With 1 the player would be a member at once. A second application at the same club is
        // refused.
        Assert.Equal(2, (await member.Ask<S_CLUB_APPLY>(ask)).Reply!.ApplyType);
        Assert.NotEqual(0, (await member.Ask<S_CLUB_APPLY>(ask)).Error);
        Assert.Equal(1, await Knocking(president));
        var accept = new C_CLUB_AUTH_APPLY { Type = 1, ApplyUserId = member.UserId };
        // The same message is sent twice: from the applicant, who may not accept anyone, and then
        // from the president. The refused attempt must leave the application in place, or the
        // second would have nothing to accept.
        Assert.NotEqual(0, (await member.Ask<S_CLUB_AUTH_APPLY>(accept)).Error);
        Assert.Equal([member.UserId], (await president.Ask<S_CLUB_AUTH_APPLY>(accept)).Reply!.UserIds);
        Assert.Equal("Teapot", (await member.WaitForPush<S_CLUB_AUTH_ALLOW>()).Name);
        Assert.Equal(
            (0, 0),
            (await Knocking(president), await Of(member, static player => Clubs.All(player).Sum(static club => club.Applicants.Count)))
        );
        // The requests are of different types, so they go through one loop as IMessage. The reply
        // type S_CLUB_LEAVE doesn't matter here, because only the error is looked at.
        foreach (
            IMessage forbidden in (IMessage[])
                [
                    new C_CLUB_USER_EXPEL { ExpelUserId = president.UserId },
                    new C_CLUB_UP_LEVEL(),
                    new C_CLUB_UPDATE { Name = "Mine" },
                    new C_CLUB_UPDATE { Announcement = "Mine" },
                    new C_CLUB_UPDATE(),
                    new C_CLUB_UPDATE_POSITION { UpdateUserId = member.UserId, Position = 3 },
                ]
        )
        {
            Assert.NotEqual(0, (await member.Ask<S_CLUB_LEAVE>(forbidden)).Error);
        }

        // A president can't leave while there are other members. As the last member a president
        // can, and that closes the club, as other tests here show.
        Assert.NotEqual(0, (await president.Ask<S_CLUB_LEAVE>(new C_CLUB_LEAVE())).Error);

        // Donations count for the club, up to the daily limit.
        for (int i = 1; i <= 3; i++)
        {
            Assert.Equal(i, (await member.Ask<S_CLUB_DONATE>(new C_CLUB_DONATE { DonateId = 1 })).Reply!.Count);
        }

        Assert.NotEqual(0, (await member.Ask<S_CLUB_DONATE>(new C_CLUB_DONATE { DonateId = 1 })).Error);
        Assert.NotEqual(0, (await member.Ask<S_CLUB_DONATE>(new C_CLUB_DONATE { DonateId = 3 })).Error);
        club = (await president.Ask<S_CLUB_INFO>(new C_CLUB_INFO())).Reply!;
        // Three donations at 10 each make 30 experience for the club and 30 contribution for the
        // member. Popularity grows by 1 for each, so 103 is 100 and 3. The two refused donations
        // add nothing.
        Assert.Equal(
            (30, 103, 30),
            (club.LevelExp, club.Popularity, club.UserList.Single(each => each.UserId == member.UserId).Contribution)
        );

        // The club's store sells for the currency of donations, to members only, and with a weekly limit.
        var egg = new C_GET_STORE_SHOP_BUY { GoodsId = 20101, Quantity = 1 };
        Assert.Equal(0, (await member.Ask<S_GET_STORE_SHOP_BUY>(egg)).Error);
        Assert.NotEqual(0, (await member.Ask<S_GET_STORE_SHOP_BUY>(egg)).Error);
        // The store counts one purchase and not two, so the refused one left no trace.
        Assert.Equal(
            1,
            (await member.Ask<S_GET_STORE_SHOP>(new C_GET_STORE_SHOP { Type = 2 }))
                .Reply!.List[0]
                .GoodsList.Single(static goods => goods.GoodsId == 20101)
                .PurchaseQuantity
        );

        // A member has one task at a time. It is done by playing, and handed in once.
        await member.Ask<S_CLUB_COMPETE_LISTEN_TASK>(new C_CLUB_COMPETE_LISTEN_TASK { Type = 1 });
        int points = 0;
        for (int i = 0; i < 5; i++)
        {
            // The board is read anew in each round, because the task that was handed in has made
            // way and its old entry can't be used to take the next.
            var tasks = (await Contest(president)).TaskList;
            // Nothing has been taken in this round yet, so there is nothing to hand in.
            Assert.NotEqual(0, (await president.Ask<S_CLUB_COMPETE_TASK_FINISH>(new C_CLUB_COMPETE_TASK_FINISH())).Error);
            Assert.Equal(0, (await Take(president, tasks[0])).Error);
            Assert.Equal(president.UserId, (await member.WaitForPush<S_CLUB_COMPETE_TASK_MESSAGE>()).UserId);
            // A task that one member has taken is closed to others: they can neither take it nor
            // replace, upgrade or give it up.
            Assert.NotEqual(0, (await Take(member, tasks[0])).Error);
            foreach (int change in (int[])[ClubRules.ReplaceTask, ClubRules.ReplaceByRareTask, ClubRules.UpgradeTask, ClubRules.GiveUpTask])
            {
                Assert.NotEqual(
                    0,
                    (
                        await member.Ask<S_CLUB_COMPETE_TASK_REFRESH>(
                            new C_CLUB_COMPETE_TASK_REFRESH { FieldId = tasks[0].FieldId, Type = change }
                        )
                    ).Error
                );
            }

            Assert.NotEqual(0, (await Take(president, tasks[1])).Error);
            var asked = await Do(president, tasks[0]);
            // The pattern "is var" always matches and only gives the awaited message a name within
            // the expression, so the default is never used. The count in the message must equal
            // the amount that the task asks for.
            Assert.Equal(
                (president.UserId, asked.C),
                await member.WaitForPush<S_CLUB_COMPETE_TASK_MESSAGE>() is var seen ? (seen.UserId, seen.TaskCompleted) : default
            );
            // All members are told of new points.
            await member.Ask<S_CLUB_COMPETE_LISTEN_TASK>(new C_CLUB_COMPETE_LISTEN_TASK { Type = 2 });
            var finished = (await president.Ask<S_CLUB_COMPETE_TASK_FINISH>(new C_CLUB_COMPETE_TASK_FINISH())).Reply!;
            // TaskCount is what the player may still do this week: 4 after the first task, when i
            // is 0, and 0 after the fifth. That is why the next attempt to take one is refused.
            Assert.Equal((4 - i, true), (finished.TaskCount, finished.Resource.CalculateSize() > 0));
            var told = await member.WaitForPush<S_CLUB_COMPETE_TASK_MESSAGE>();
            Assert.Equal(0, told.UserId);
            points += told.AddClubScore;
            await member.Ask<S_CLUB_COMPETE_LISTEN_TASK>(new C_CLUB_COMPETE_LISTEN_TASK { Type = 1 });
        }

        var contest = await Contest(president);
        // The club's points equal the president's own, because the other member has handed in
        // nothing.
        Assert.Equal((points, points, 0), (contest.ClubScore, contest.MyScore, contest.TaskCount));
        Assert.NotEqual(0, (await Take(president, contest.TaskList[0])).Error);
        // The first mark is claimed here by hand, and only once. Other marks that were reached
        // stay unclaimed on purpose, so that the letter on Sunday has something to bring.
        var mark = new C_CLUB_COMPETE_SCORE_REWARD { Index = 0 };
        Assert.Equal(0, (await president.Ask<S_CLUB_COMPETE_SCORE_REWARD>(mark)).Error);
        Assert.NotEqual(0, (await president.Ask<S_CLUB_COMPETE_SCORE_REWARD>(mark)).Error);

        // The other clubs do tasks all week. On Sunday the results come by letter, with the rewards that weren't claimed.
        World.ClockOffset += 6 * World.Day + 20 * World.Hour;
        var rivals = (await president.Ask<S_CLUB_COMPETE_RANKING_LIST>(new C_CLUB_COMPETE_RANKING_LIST())).Reply!.ClubList;
        // Two of the other clubs do many tasks, and the third at least one large one.
        var others = rivals.Where(rival => rival.ClubId != club.ClubId).ToArray();
        Assert.True(
            others.Length >= 3 && others.All(static rival => rival.Score >= 50) && others.Count(static rival => rival.Score > 100) >= 2,
            $"{rivals}"
        );
        // A rival may have as many points.
        Assert.InRange(
            rivals.Single(rival => rival.ClubId == club.ClubId).Ranking,
            rivals.Count(rival => rival.Score > points) + 1,
            rivals.Count(rival => rival.Score >= points)
        );
        // The club wins just before the end.
        await Of(president, static player => Clubs.Of(player)!.Score += 1000);
        World.ClockOffset += World.Hour;
        // It stays counted when the clock goes back to before the end, and forth again.
        foreach (int hours in (int[])[0, -2, 2, -2, 2])
        {
            World.ClockOffset += hours * World.Hour;
            Assert.Equal(ClubRules.ContestFinished, await Status(president));
        }

        var letters = (await president.Ask<S_GET_MAIL_INFO>(new C_GET_MAIL_INFO())).Reply!.UserMailData;
        // Single fails both without the letter and with a second one, so it also checks that the
        // prize was paid once.
        var placed = letters.Single(static letter => letter.Title == "The contest is counted");
        Assert.Contains("Teapot is in place 1", placed.Content);
        Assert.NotEmpty(placed.Reward);
        Assert.All(
            (string[])["Left on the board", "Deeper water", "The board said \"hm\""],
            title => Assert.Single(letters, letter => letter.Title == title)
        );
        // Whoever did no task wins nothing, and hears of the new league.
        letters = (await member.Ask<S_GET_MAIL_INFO>(new C_GET_MAIL_INFO())).Reply!.UserMailData;
        Assert.DoesNotContain(letters, static letter => letter.Title == "The contest is counted");
        Assert.Empty(Assert.Single(letters, static letter => letter.Title == "Deeper water").Reward);

        // A new contest begins on Monday.
        World.ClockOffset += 3 * World.Hour;
        contest = await Contest(president);
        // Points, claimed marks and the number of tasks start afresh with the week, while the
        // higher league that was won stays with the club.
        Assert.Equal((0, 0, 5, 0), (contest.ClubScore, contest.MyScore, contest.TaskCount, contest.GetScoreRewardIds.Count));
        Assert.Equal(2, contest.CompeteLevel);
        // Contribution is counted by the week and is back at 0, but ContributionAll keeps the 30
        // from the donations. The daily count of donations starts again at 1 as well.
        Assert.Equal(
            (0, 30),
            (await president.Ask<S_CLUB_INFO>(new C_CLUB_INFO()))
                .Reply!.UserList.Where(each => each.UserId == member.UserId)
                .Select(static each => (each.Contribution, each.ContributionAll))
                .Single()
        );
        Assert.Equal(1, (await member.Ask<S_CLUB_DONATE>(new C_CLUB_DONATE { DonateId = 1 })).Reply!.Count);
    }

    /// <summary>
    /// Two players have a club each and take a task shortly before the end: the first does it in
    /// time but doesn't hand it in, and the second does it only after the end. The server is closed
    /// in between, so the end has to be made up for when it starts again.
    /// </summary>
    [Fact]
    public async Task A_task_that_is_done_when_the_contest_ends_counts_and_is_paid_by_one_letter()
    {
        TestPlayer[] players = [await Enter("first"), await Enter("second")];
        // This is Sunday 20:00, two hours before the time at which the contest is over. A task
        // taken now would often last longer than that, so its time has to be cut.
        World.ClockOffset += 6 * World.Day + 19 * World.Hour;
        var tasks = new List<S_CLUB_COMPETE_TASK_MESSAGE>();
        foreach (var player in players)
        {
            await Found(player, $"Cup{player.UserId}");
            tasks.Add((await Contest(player)).TaskList[0]);
            Assert.Equal(0, (await Take(player, tasks[^1])).Error);
        }

        // No task lasts longer than the contest, even if it was upgraded for diamonds.
        for (int i = 0; i < 2; i++)
        {
            // The first round looks at the task as it was taken, and the second after the upgrade.
            // IsUpgrade goes from 0 to 1, but the time limit equals the end of the contest both
            // times. The upgrade sent in the second round comes after the last check.
            var club = (await players[1].Ask<S_CLUB_INFO>(new C_CLUB_INFO())).Reply!;
            Assert.Equal((i, club.CompetitionEndTime), (club.CompetitionTask.IsUpgrade, club.CompetitionTask.ExpirationAt));
            await players[1]
                .Ask<S_CLUB_COMPETE_TASK_REFRESH>(
                    new C_CLUB_COMPETE_TASK_REFRESH { FieldId = tasks[1].FieldId, Type = ClubRules.UpgradeTask }
                );
        }

        await Do(players[0], tasks[0]);
        // What is done can only be handed in, even if the player has just been asked whether to change it.
        foreach (int change in (int[])[ClubRules.ReplaceTask, ClubRules.ReplaceByRareTask, ClubRules.UpgradeTask, ClubRules.GiveUpTask])
        {
            Assert.Equal(
                Refusal.Mismatch,
                (
                    await players[0]
                        .Ask<S_CLUB_COMPETE_TASK_REFRESH>(new C_CLUB_COMPETE_TASK_REFRESH { FieldId = tasks[0].FieldId, Type = change })
                ).Error
            );
        }

        // The server is closed when the contest ends. A task that is only done afterwards brings nothing.
        await m_Server.DisposeAsync();
        World.ClockOffset += 2 * World.Hour;
        // The second round opens the same database once more, with the end already counted. The
        // expected letters and points are the same in both, so a further start must not pay again.
        for (int i = 0; i < 2; i++)
        {
            players.ToList().ForEach(static player => player.Dispose());
            m_Server = await GameServer.Start(ContentFolder.Path, Path.Combine(m_Folder, "server.db"));
            // The same channel names lead to the same accounts as before. Enter isn't used,
            // because it would connect at once, and the second player's deed has to be reported
            // between the login and the connection.
            players = [new TestPlayer(m_Server.Url, "first"), new TestPlayer(m_Server.Url, "second")];
            foreach (var player in players)
            {
                await player.Login();
            }

            await Do(players[1], tasks[1]);
            foreach (var player in players)
            {
                await player.Connect();
                // The contest is over, so even the finished task can't be handed in any more. Its
                // reward has to come by letter instead.
                Assert.NotEqual(0, (await player.Ask<S_CLUB_COMPETE_TASK_FINISH>(new C_CLUB_COMPETE_TASK_FINISH())).Error);
                bool hasDone = player == players[0];
                // The first part of a task's reward is the points for the contest, and the others
                // are goods. So the letter must hold all but the first, and the first must turn up
                // as the score of the club and of its member.
                var reward = World.Tables.DTCompeteTask[tasks[0].TaskId].TaskReward;
                var letters = (await player.Ask<S_GET_MAIL_INFO>(new C_GET_MAIL_INFO())).Reply!.UserMailData;
                Assert.Equal(
                    hasDone ? reward.Skip(1).Select(static part => (part.ID, part.Num)) : [],
                    letters
                        .Where(static letter => letter.Title == "Left on the board")
                        .SelectMany(static letter => letter.Reward)
                        .Select(static part => (part.ConfigId, part.Quantity))
                );
                // It brings the club its points, and the member a place in the contest.
                Assert.Equal(hasDone ? 1 : 0, letters.Count(static letter => letter.Title == "The contest is counted"));
                int points = hasDone ? reward[0].Num : 0;
                Assert.Equal(
                    (points, points),
                    await Of(player, static player => (Clubs.Of(player)!.Score, Clubs.Of(player)!.Members[0].Score))
                );
            }

            // Only the first server is closed here. The second stays in m_Server, where
            // DisposeAsync finds and closes it.
            if (i == 0)
            {
                await m_Server.DisposeAsync();
            }
        }

        players.ToList().ForEach(static player => player.Dispose());
    }

    /// <summary>
    /// Handing in a task ties a player to that club until the contest ends. The test follows a
    /// player who changes clubs afterwards, through the rest of the week and into the next contest,
    /// and beside it a club that isn't in the contest yet.
    /// </summary>
    [Fact]
    public async Task Whoever_rowed_for_one_club_wins_nothing_with_another()
    {
        const int leading = 1007;
        const int small = 1006;
        using var player = await Enter("player");
        await Found(player, "Teapot");
        await Take(player, (await Contest(player)).TaskList[0]);
        // The count is set directly to more than enough, which makes the task ready to be handed
        // in without doing it.
        await Of(player, static player => player.Get<ClubberData>().Task.Count = 9999);
        Assert.Equal(0, (await player.Ask<S_CLUB_COMPETE_TASK_FINISH>(new C_CLUB_COMPETE_TASK_FINISH())).Error);
        await player.Ask<S_CLUB_LEAVE>(new C_CLUB_LEAVE());
        // The next club can only be joined some minutes later.
        Assert.NotEqual(0, (await player.Ask<S_CLUB_APPLY>(new C_CLUB_APPLY { ClubId = leading })).Error);
        // The clock is moved by exactly the waiting time after leaving a club, so the same
        // application that was just refused is now taken.
        World.ClockOffset += World.Tables.DTGlobalConstant.Data.ExitGuildCD;
        Assert.Equal(0, (await player.Ask<S_CLUB_APPLY>(new C_CLUB_APPLY { ClubId = leading })).Error);
        // With so many points the club has reached its marks. The refusal of the reward below then
        // comes from the player's having played for another club, and not from missing points.
        await Of(player, static player => Clubs.Of(player)!.Score = 9999);
        Assert.Equal(ClubRules.PlaysForOtherClub, await Status(player));
        Assert.NotEqual(0, (await Take(player, (await Contest(player)).TaskList[0])).Error);
        Assert.NotEqual(0, (await player.Ask<S_CLUB_COMPETE_SCORE_REWARD>(new C_CLUB_COMPETE_SCORE_REWARD())).Error);
        // The client reports by itself that the time for a task is over.
        Assert.Equal(
            0,
            (
                await player.Ask<S_CLUB_COMPETE_TASK_REFRESH>(new C_CLUB_COMPETE_TASK_REFRESH { FieldId = 1, Type = ClubRules.TaskExpired })
            ).Error
        );

        // A club that becomes popular enough during the week takes part in the next contest.
        using var other = await Enter("other");
        await other.Ask<S_CLUB_APPLY>(new C_CLUB_APPLY { ClubId = small });
        Assert.Equal(ClubRules.ContestNotEntered, await Status(other));
        // One donation lifts the popularity from 99 to 100. The status stays the same for the
        // current week, and only after the end does it become ContestUpcoming, and ContestRunning
        // on Monday.
        await Of(other, static player => Clubs.Of(player)!.Popularity = 99);
        await other.Ask<S_CLUB_DONATE>(new C_CLUB_DONATE { DonateId = 1 });
        Assert.Equal(
            (ClubRules.ContestNotEntered, 100),
            (await Status(other), await Of(other, static player => Clubs.Of(player)!.Popularity))
        );

        // A little after Sunday 22:00, since the waiting time from above is in the sum too. Three
        // more hours lead to Monday, when the player is free to play for the new club.
        World.ClockOffset += 6 * World.Day + 21 * World.Hour;
        Assert.Equal((ClubRules.ContestFinished, ClubRules.ContestUpcoming), (await Status(player), await Status(other)));
        Assert.DoesNotContain(
            (await player.Ask<S_GET_MAIL_INFO>(new C_GET_MAIL_INFO())).Reply!.UserMailData,
            static letter => letter.Title == "The contest is counted"
        );
        World.ClockOffset += 3 * World.Hour;
        Assert.Equal((ClubRules.ContestRunning, ClubRules.ContestRunning), (await Status(player), await Status(other)));
        Assert.Equal(0, (await Take(player, (await Contest(player)).TaskList[0])).Error);
    }

    /// <summary>
    /// Follows the changes that a president makes in turn: settings, level, the handing over of the
    /// position and the naming of deputies. From the handing over on, "member" is the president and
    /// "president" a common member, so the names of the variables no longer fit.
    /// </summary>
    [Fact]
    public async Task What_a_president_changes_is_paid_once_and_seen_by_all()
    {
        using var president = await Enter("president");
        using var member = await Enter("member");
        await Found(president, "Teapot");
        int club = (await president.Ask<S_CLUB_INFO>(new C_CLUB_INFO())).Reply!.ClubId;
        var change = new C_CLUB_UPDATE { ApplyType = ClubRules.JoinAtOnce };
        Assert.Equal(0, (await president.Ask<S_CLUB_UPDATE>(change)).Error);
        Assert.Equal(1, (await member.Ask<S_CLUB_APPLY>(new C_CLUB_APPLY { ClubId = club })).Reply!.ApplyType);
        // Each message sets a single field, and only the name has a price. The check after the
        // loop reads all the fields together, so a change must not reset the others, such as the
        // way of joining that was set before.
        foreach (
            var (one, price) in ((C_CLUB_UPDATE, int)[])
                [
                    (new C_CLUB_UPDATE { BadgeId = 5 }, 0),
                    (new C_CLUB_UPDATE { Name = "Kettle" }, 50),
                    (new C_CLUB_UPDATE { Announcement = "Knock first." }, 0),
                    (new C_CLUB_UPDATE { TagId = 3 }, 0),
                ]
        )
        {
            Assert.Equal(price, await Costs(president, () => president.Ask<S_CLUB_UPDATE>(one)));
        }

        // Taking the name that the club already has costs nothing. It isn't put down in the chat
        // either, where only one change of name is expected.
        Assert.Equal(0, await Costs(president, () => president.Ask<S_CLUB_UPDATE>(new C_CLUB_UPDATE { Name = "Kettle" })));
        var seen = (await member.Ask<S_CLUB_INFO>(new C_CLUB_INFO())).Reply!;
        Assert.Equal(
            (5, "Kettle", "Knock first.", 3, ClubRules.JoinAtOnce),
            (seen.BadgeId, seen.Name, seen.Announcement, seen.TagId, seen.ApplyType)
        );

        // The club has enough experience for one more level, but not for two.
        Assert.NotEqual(0, (await president.Ask<S_CLUB_UP_LEVEL>(new C_CLUB_UP_LEVEL())).Error);
        // From 430 experience the step to level 2 takes 400 and leaves 30, which is too little for
        // the next step.
        await Of(president, static player => Clubs.Of(player)!.Exp = 430);
        var grown = (await president.Ask<S_CLUB_UP_LEVEL>(new C_CLUB_UP_LEVEL())).Reply!;
        Assert.Equal((2, 30), (grown.Level, grown.LevelExp));
        Assert.NotEqual(0, (await president.Ask<S_CLUB_UP_LEVEL>(new C_CLUB_UP_LEVEL())).Error);

        // A club has only one president. The former one becomes a member.
        Assert.Equal(
            0,
            (
                await president.Ask<S_CLUB_UPDATE_POSITION>(
                    new C_CLUB_UPDATE_POSITION { UpdateUserId = member.UserId, Position = ClubRules.President }
                )
            ).Error
        );
        // Order sorts by user id first, so the expected list relies on the former president having
        // the smaller id from entering first.
        Assert.Equal(
            [(president.UserId, ClubRules.Member), (member.UserId, ClubRules.President)],
            (await member.Ask<S_CLUB_INFO>(new C_CLUB_INFO())).Reply!.UserList.Select(static each => (each.UserId, each.Position)).Order()
        );
        Assert.NotEqual(0, (await president.Ask<S_CLUB_UPDATE>(new C_CLUB_UPDATE { BadgeId = 1 })).Error);
        Assert.Equal(
            $"Islander {member.UserId}",
            (await president.Ask<S_CLUB_PROFILE_DETAIL_INFO>(new C_CLUB_PROFILE_DETAIL_INFO { ClubId = club })).Reply!.PresidentName
        );
        // The chat has a notice for each of these changes.
        Assert.Equal(
            [
                ClubMessageType.PositionChange,
                ClubMessageType.ClubLevelUp,
                ClubMessageType.Notice,
                ClubMessageType.ClubNameChange,
                ClubMessageType.JoinClub,
                ClubMessageType.JoinClub,
            ],
            (await member.Ask<S_CLUB_CHAT_HISTORY>(new C_CLUB_CHAT_HISTORY())).Reply!.List.Select(static line => (ClubMessageType)line.Type)
        );
        // Only an announcement has an author.
        Assert.Equal(
            [(ClubMessageType.Notice, president.UserId)],
            (await member.Ask<S_CLUB_CHAT_HISTORY>(new C_CLUB_CHAT_HISTORY()))
                .Reply!.List.Where(static line => line.UserId != 0)
                .Select(static line => ((ClubMessageType)line.Type, line.UserId))
        );
        // As many deputies as the club's level allows.
        int[] others = [.. Neighbours.Ids.Take(World.Tables.DTGuildLevel[2].VicePresidentLimit + 1)];
        await Of(
            member,
            player =>
            {
                Clubs
                    .Of(player)!
                    .Members.AddRange(others.Select(static id => new ClubMemberData { UserId = id, Position = ClubRules.Member }));
                return true;
            }
        );
        foreach (int id in others)
        {
            // Only the last neighbour is refused, because by then the places for deputies are
            // taken.
            Assert.Equal(
                id == others[^1],
                (
                    await member.Ask<S_CLUB_UPDATE_POSITION>(
                        new C_CLUB_UPDATE_POSITION { UpdateUserId = id, Position = ClubRules.VicePresident }
                    )
                ).Error != 0
            );
        }

        // A title is kept for some minutes at least.
        var back = new C_CLUB_UPDATE_POSITION { UpdateUserId = others[0], Position = ClubRules.Member };
        Assert.NotEqual(0, (await member.Ask<S_CLUB_UPDATE_POSITION>(back)).Error);
        World.ClockOffset += World.Tables.DTGlobalConstant.Data.ChangeGuildIdentityCD;
        Assert.Equal(0, (await member.Ask<S_CLUB_UPDATE_POSITION>(back)).Error);
        Assert.Equal(0, (await president.Ask<S_CLUB_LEAVE>(new C_CLUB_LEAVE())).Error);
    }

    /// <summary>
    /// The rewards for the club's points belong to the player and not to the club: a mark claimed
    /// with one club can't be claimed again with the next, but one that is still open can.
    /// </summary>
    [Fact]
    public async Task Whoever_goes_from_club_to_club_gets_each_reached_mark_once()
    {
        const int kettles = 1001;
        const int leading = 1007;
        using var player = await Enter("player");
        var mark = new C_CLUB_COMPETE_SCORE_REWARD();
        foreach (int club in (int[])[kettles, leading])
        {
            Assert.Equal(0, (await player.Ask<S_CLUB_APPLY>(new C_CLUB_APPLY { ClubId = club })).Error);
            // Both clubs get enough points for the marks, so the refusal at the second club can
            // only come from the reward received at the first. The message has no Index set, which
            // means the first mark.
            await Of(player, static each => Clubs.Of(each)!.Score = 9999);
            Assert.Equal(club == leading, (await player.Ask<S_CLUB_COMPETE_SCORE_REWARD>(mark)).Error != 0);
            if (club == kettles)
            {
                await player.Ask<S_CLUB_LEAVE>(new C_CLUB_LEAVE());
                World.ClockOffset += World.Tables.DTGlobalConstant.Data.ExitGuildCD;
            }
        }

        // No task was handed in for the first club, so the player isn't tied to it and takes part
        // with the second.
        Assert.Equal(ClubRules.ContestRunning, await Status(player));
        mark.Index = 1;
        Assert.Equal(0, (await player.Ask<S_CLUB_COMPETE_SCORE_REWARD>(mark)).Error);

        // The others come by letter. A prize for the place is only for those who did a task.
        World.ClockOffset += 6 * World.Day + 21 * World.Hour;
        var letters = (await player.Ask<S_GET_MAIL_INFO>(new C_GET_MAIL_INFO())).Reply!.UserMailData;
        Assert.Single(letters, static letter => letter.Title == "Left on the board");
        Assert.DoesNotContain(letters, static letter => letter.Title == "The contest is counted");
    }

    /// <summary>
    /// A member may leave or be expelled, and both ways must pay the same. Go hides the difference,
    /// and the letters are compared as totals over the whole mailbox, so anything paid twice would
    /// show up in the sum.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task Whoever_goes_during_a_contest_takes_along_what_was_earned_once(bool isExpelled)
    {
        const int leading = 1007;
        using var president = await Enter("president");
        using var member = await Enter("member");
        await Found(president, "Teapot");
        await president.Ask<S_CLUB_UPDATE>(new C_CLUB_UPDATE { ApplyType = ClubRules.JoinAtOnce });
        int club = await Of(president, static player => Clubs.Of(player)!.Id);
        var marks = World.Tables.DTCompeteRankReward[1];

        // A task that is done is rewarded. A member who has handed in none gets no rewards for the club's points, and can take part for the next club.
        await member.Ask<S_CLUB_APPLY>(new C_CLUB_APPLY { ClubId = club });
        // The score lies exactly on the second mark, so the first two marks are reached.
        await Of(president, player => Clubs.Of(player)!.Score = marks.RewardLevel[1]);
        var task = (await Contest(member)).TaskList[0];
        await Take(member, task);
        await Do(member, task);
        await Go();
        // Only the goods of the task are expected. The club's marks were reached too, but this
        // member had handed in nothing, so they bring no reward.
        var paid = RewardOf(task);
        Assert.Equal(paid, await Left());
        await member.Ask<S_CLUB_APPLY>(new C_CLUB_APPLY { ClubId = leading });
        // The finished task was paid on leaving and uses up one of the five, so four are left,
        // although it never brought points to a club.
        Assert.Equal((ClubRules.ContestRunning, 4), (await Status(member), (await Contest(member)).TaskCount));
        // Go isn't used here, since this is a neighbours' club, from which the president of Teapot
        // can't expel anyone. So the waiting time is added by hand.
        await member.Ask<S_CLUB_LEAVE>(new C_CLUB_LEAVE());
        World.ClockOffset += World.Tables.DTGlobalConstant.Data.ExitGuildCD;

        // A member who has handed in a task gets the unclaimed rewards for the club's points, but only once.
        await member.Ask<S_CLUB_APPLY>(new C_CLUB_APPLY { ClubId = club });
        // The first mark is claimed now, so that only the second is left to be paid when the
        // member goes.
        Assert.Equal(0, (await member.Ask<S_CLUB_COMPETE_SCORE_REWARD>(new C_CLUB_COMPETE_SCORE_REWARD { Index = 0 })).Error);
        task = (await Contest(member)).TaskList[1];
        await Take(member, task);
        await Do(member, task);
        Assert.Equal(0, (await member.Ask<S_CLUB_COMPETE_TASK_FINISH>(new C_CLUB_COMPETE_TASK_FINISH())).Error);
        // Handing in the task has added points to the club. The score is set back to the second
        // mark, so that exactly one unclaimed reward is due.
        await Of(president, player => Clubs.Of(player)!.Score = marks.RewardLevel[1]);
        // The member goes, comes back and goes again. After the first time the second mark's
        // reward is in the letters, and after the second the total must not have grown.
        for (int i = 0; i < 2; i++)
        {
            await Go();
            Assert.Equal(Sum([.. paid, .. Mail.GoodsOf(marks.CoinReward[1]).Select(static gift => (gift.ID, gift.Count))]), await Left());
            await member.Ask<S_CLUB_APPLY>(new C_CLUB_APPLY { ClubId = club });
        }

        World.ClockOffset += 6 * World.Day + 21 * World.Hour;
        Assert.Equal(ClubRules.ContestFinished, await Status(member));
        Assert.Equal(Sum([.. paid, .. Mail.GoodsOf(marks.CoinReward[1]).Select(static gift => (gift.ID, gift.Count))]), await Left());
        Assert.Single(
            (await member.Ask<S_GET_MAIL_INFO>(new C_GET_MAIL_INFO())).Reply!.UserMailData,
            static letter => letter.Title == "The contest is counted"
        );

        // Makes the member leave in the way under test and lets the waiting time pass, so that the
        // next application is taken.
        async Task Go()
        {
            Assert.Equal(
                0,
                isExpelled
                    ? (await president.Ask<S_CLUB_USER_EXPEL>(new C_CLUB_USER_EXPEL { ExpelUserId = member.UserId })).Error
                    : (await member.Ask<S_CLUB_LEAVE>(new C_CLUB_LEAVE())).Error
            );
            World.ClockOffset += World.Tables.DTGlobalConstant.Data.ExitGuildCD;
        }

        // Adds up the rewards of all letters of this title so far. They stay in the mailbox, so
        // the total grows from step to step and the expected value has to include what was paid
        // earlier.
        async Task<(int, int)[]> Left() =>
            Sum(
                (await member.Ask<S_GET_MAIL_INFO>(new C_GET_MAIL_INFO()))
                    .Reply!.UserMailData.Where(static letter => letter.Title == "Left on the board")
                    .SelectMany(static letter => letter.Reward)
                    .Select(static part => (part.ConfigId, part.Quantity))
            );

        static (int, int)[] RewardOf(S_CLUB_COMPETE_TASK_MESSAGE task) =>
            Sum(World.Tables.DTCompeteTask[task.TaskId].TaskReward.Skip(1).Select(static part => (part.ID, part.Num)));
        // Brings goods into a form that can be compared, whatever their order and however many
        // letters they came in: (2, 3), (1, 5), (1, 4) becomes (1, 9), (2, 3).
        static (int, int)[] Sum(IEnumerable<(int Id, int Count)> goods) =>
            [.. goods.GroupBy(static each => each.Id, static each => each.Count).Select(static same => (same.Key, same.Sum())).Order()];
    }

    /// <summary>
    /// The only member leaves, which deletes the club together with its board. The finished task
    /// must still be paid, by a letter whose words speak of leaving and not of the end of a
    /// contest.
    /// </summary>
    [Fact]
    public async Task Whoever_closes_a_club_takes_along_what_was_earned_there()
    {
        using var player = await Enter("player");
        await Found(player, "Teapot");
        var task = (await Contest(player)).TaskList[0];
        await Take(player, task);
        await Do(player, task);
        await player.Ask<S_CLUB_LEAVE>(new C_CLUB_LEAVE());
        Assert.Contains(
            "when you left the club",
            Assert
                .Single(
                    (await player.Ask<S_GET_MAIL_INFO>(new C_GET_MAIL_INFO())).Reply!.UserMailData,
                    static letter => letter.Title == "Left on the board"
                )
                .Content
        );
    }

    /// <summary>
    /// Follows one place on the board through all the ways to change or free its task. The task
    /// there changes again and again, so the board is read anew and the entry is looked up by its
    /// FieldId.
    /// </summary>
    [Fact]
    public async Task A_task_of_the_contest_can_be_changed_for_diamonds_or_left_to_others()
    {
        using var player = await Enter("player");
        await Found(player, "Teapot");
        var task = (await Contest(player)).TaskList[0];
        await Take(player, task);
        // The steps build on each other: the task is replaced, replaced by a rare one, upgraded,
        // upgraded again without cost or effect, and given up. After that nobody holds it, and it
        // has neither an upgrade nor a time limit.
        foreach (
            var (type, price) in ((int, int)[])
                [
                    (ClubRules.ReplaceTask, 5),
                    (ClubRules.ReplaceByRareTask, 15),
                    (ClubRules.UpgradeTask, 20),
                    (ClubRules.UpgradeTask, 0),
                    (ClubRules.GiveUpTask, 0),
                ]
        )
        {
            Assert.Equal(
                price,
                await Costs(
                    player,
                    () => player.Ask<S_CLUB_COMPETE_TASK_REFRESH>(new C_CLUB_COMPETE_TASK_REFRESH { FieldId = task.FieldId, Type = type })
                )
            );
            var now = (await Contest(player)).TaskList.Single(each => each.FieldId == task.FieldId);
            Assert.Equal(type == ClubRules.GiveUpTask ? 0 : player.UserId, now.UserId);
            Assert.True(type != ClubRules.ReplaceByRareTask || World.Tables.DTCompeteTask[now.TaskId].Quality);
            Assert.Equal(type == ClubRules.UpgradeTask ? 1 : 0, now.IsUpgrade);
            var row = World.Tables.DTCompeteTask[now.TaskId];
            // The time limit is counted from the current moment, by the row of the task that is
            // there now, and with the longer or shorter limit as it was upgraded or not. A
            // difference of up to 3 is let pass.
            Assert.Equal(
                type == ClubRules.GiveUpTask ? 0 : World.Now + (type == ClubRules.UpgradeTask ? row.UpgradeTimeLimit : row.TimeLimit),
                now.ExpirationAt,
                3.0
            );
        }

        // A member who has given up a task must wait before taking the next.
        Assert.NotEqual(0, (await Take(player, (await Contest(player)).TaskList[0])).Error);
        World.ClockOffset += World.Tables.DTGlobalConstant.Data.AbandonTaskCD;
        Assert.Equal(0, (await Take(player, (await Contest(player)).TaskList[0])).Error);
        // The task was taken from the first entry of the board and is given up by the FieldId from
        // the beginning. This relies on the board keeping the order of its places.
        await player.Ask<S_CLUB_COMPETE_TASK_REFRESH>(
            new C_CLUB_COMPETE_TASK_REFRESH { FieldId = task.FieldId, Type = ClubRules.GiveUpTask }
        );

        // A member who is removed loses the task, which is free again.
        using var guest = await Enter("guest");
        Assert.Equal(
            0,
            (await guest.Ask<S_CLUB_APPLY>(new C_CLUB_APPLY { ClubId = await Of(player, static each => Clubs.Of(each)!.Id) })).Error
        );
        Assert.Equal(
            [guest.UserId],
            (await player.Ask<S_CLUB_AUTH_APPLY>(new C_CLUB_AUTH_APPLY { Type = ClubRules.AcceptAll })).Reply!.UserIds
        );

        // A member who pays for another task gets a different one each time, and one that the member can do.
        World.ClockOffset += World.Tables.DTGlobalConstant.Data.AbandonTaskCD;
        await Take(player, (await Contest(player)).TaskList[0]);
        int[] rare = [.. World.Tables.DTCompeteTask.DataList.Where(static row => row.Quality).Select(static row => row.ID)];
        // The first round has no task before it, so last starts at 0, which no task has as its id.
        // Sixteen rounds make it likely that a repeated or unsuitable choice would be noticed.
        for (int i = 0, last = 0; i < 16; i++)
        {
            await Of(
                player,
                each =>
                {
                    each.Data.Level = 16;
                    each[CurrencyType.Diamond] = 500;
                    // All rare tasks are laid on the board from its end backwards, the first at ^1
                    // and the second at ^2. The replacement must still find a rare one that fits,
                    // although they are there already.
                    foreach (var (place, id) in rare.Index())
                    {
                        Clubs.Of(each)!.Fields[^(place + 1)].TaskId = id;
                    }

                    return true;
                }
            );
            // The answer isn't checked, but a refusal would be noticed from the second round on:
            // the task would stay as it was and equal the last one.
            await player.Ask<S_CLUB_COMPETE_TASK_REFRESH>(
                new C_CLUB_COMPETE_TASK_REFRESH { FieldId = task.FieldId, Type = ClubRules.ReplaceByRareTask }
            );
            int now = (await Contest(player)).TaskList.Single(each => each.FieldId == task.FieldId).TaskId;
            Assert.True(
                now != last && await Of(player, each => Vantry.Server.Tasks.CanDo(each, now)) && now != 320013,
                $"{last}, then {now}"
            );
            last = now;
        }

        await player.Ask<S_CLUB_COMPETE_TASK_REFRESH>(
            new C_CLUB_COMPETE_TASK_REFRESH { FieldId = task.FieldId, Type = ClubRules.GiveUpTask }
        );
        // The guest holds a task when expelled, and afterwards no entry on the board may have an
        // owner.
        await Take(guest, (await Contest(guest)).TaskList[0]);
        Assert.Equal(0, (await player.Ask<S_CLUB_USER_EXPEL>(new C_CLUB_USER_EXPEL { ExpelUserId = guest.UserId })).Error);
        Assert.All((await Contest(player)).TaskList, static each => Assert.Equal(0, each.UserId));

        // The mark is reached with its last point, and not before.
        int mark = World.Tables.DTCompeteRankReward[1].RewardLevel[0];
        foreach (int score in (int[])[mark - 1, mark])
        {
            await Of(player, each => Clubs.Of(each)!.Score = score);
            Assert.Equal(
                score == mark,
                (await player.Ask<S_CLUB_COMPETE_SCORE_REWARD>(new C_CLUB_COMPETE_SCORE_REWARD { Index = 0 })).Error == 0
            );
        }

        // A task that nobody has taken can be replaced after four hours.
        foreach (int hours in (int[])[3, 2])
        {
            World.ClockOffset += hours * World.Hour;
            var before = (await Contest(player)).TaskList.ToDictionary(static each => each.FieldId, static each => each.TaskId);
            await player.Ask<S_CLUB_COMPETE_WAIT_TASK_REFRESH>(new C_CLUB_COMPETE_WAIT_TASK_REFRESH { FieldIds = { before.Keys } });
            Assert.Equal(hours == 3, (await Contest(player)).TaskList.All(each => before[each.FieldId] == each.TaskId));
        }
    }

    /// <summary>
    /// Goes through the neighbours' clubs with a single player: full, refusing, slow to accept and
    /// open at once. In between the player has a club too, at which a neighbour applies.
    /// </summary>
    [Fact]
    public async Task Neighbours_open_their_clubs_by_the_same_rules()
    {
        using var player = await Enter("player");
        var clubs = (await player.Ask<S_CLUB_SEARCH>(new C_CLUB_SEARCH())).Reply!.ClubList;
        Assert.Equal(8, clubs.Count);
        Assert.Equal(
            "Teapot Crew",
            (await player.Ask<S_CLUB_SEARCH>(new C_CLUB_SEARCH { SearchContent = "teapot" })).Reply!.ClubList.Single().Name
        );
        // The first club is full, the second refuses, and the third accepts after a while.
        Assert.NotEqual(0, (await player.Ask<S_CLUB_APPLY>(new C_CLUB_APPLY { ClubId = 1004 })).Error);
        Assert.Equal(2, (await player.Ask<S_CLUB_APPLY>(new C_CLUB_APPLY { ClubId = c_Refusing })).Reply!.ApplyType);
        World.ClockOffset += 30;
        // The search also finds a club by its number, given as text.
        Assert.Equal(1, (await player.Ask<S_CLUB_SEARCH>(new C_CLUB_SEARCH { SearchContent = "1003" })).Reply!.ClubList.Single().Status);
        Assert.Equal(2, (await player.Ask<S_CLUB_APPLY>(new C_CLUB_APPLY { ClubId = 1002 })).Reply!.ApplyType);
        World.ClockOffset += 30;
        var club = (await player.Ask<S_CLUB_INFO>(new C_CLUB_INFO())).Reply!;
        Assert.Equal((1002, 1, 4), (club.ClubId, club.Position, club.UserList.Count));
        // Neighbours donate and take part in the contest.
        World.ClockOffset += 5 * World.Day;
        var later = (await player.Ask<S_CLUB_INFO>(new C_CLUB_INFO())).Reply!;
        Assert.True(later.Popularity > club.Popularity && later.CompetitionScore > 0);
        Assert.Equal(0, (await player.Ask<S_CLUB_LEAVE>(new C_CLUB_LEAVE())).Error);

        // Neighbours apply at a player's club. The club is deleted when the last member leaves.
        await Found(player, "Stools");
        World.ClockOffset += 12 * World.Hour;
        await player.Ask<S_CLUB_INFO>(new C_CLUB_INFO());
        World.ClockOffset += 3 * World.Hour;
        var applicants = (await player.Ask<S_CLUB_APPLY_LIST>(new C_CLUB_APPLY_LIST())).Reply!.UserList;
        Assert.True(Neighbours.Contains(Assert.Single(applicants).UserId));
        Assert.Single((await player.Ask<S_CLUB_AUTH_APPLY>(new C_CLUB_AUTH_APPLY { Type = 3 })).Reply!.UserIds);
        // The neighbour has to go first, because a president can't leave while there is another
        // member. After that the player is the last one, and leaving deletes the club.
        Assert.Equal(0, (await player.Ask<S_CLUB_USER_EXPEL>(new C_CLUB_USER_EXPEL { ExpelUserId = applicants[0].UserId })).Error);
        Assert.Equal(0, (await player.Ask<S_CLUB_LEAVE>(new C_CLUB_LEAVE())).Error);
        Assert.Empty((await player.Ask<S_CLUB_SEARCH>(new C_CLUB_SEARCH { SearchContent = "Stools" })).Reply!.ClubList);
        // An hour is more than the waiting time after leaving, which would otherwise refuse the
        // next application.
        World.ClockOffset += World.Hour;

        // One president makes a player president who has been a member for a week.
        Assert.Equal(1, (await player.Ask<S_CLUB_APPLY>(new C_CLUB_APPLY { ClubId = 1007 })).Reply!.ApplyType);
        // After 4 days the player is still a common member, and after 8 the week is over and the
        // president has handed over the position.
        foreach (int position in (int[])[ClubRules.Member, ClubRules.President])
        {
            World.ClockOffset += 4 * World.Day;
            Assert.Equal(position, (await player.Ask<S_CLUB_INFO>(new C_CLUB_INFO())).Reply!.Position);
        }

        // A president who gives the position back to a neighbour isn't made president again.
        Assert.Equal(
            0,
            (
                await player.Ask<S_CLUB_UPDATE_POSITION>(
                    new C_CLUB_UPDATE_POSITION { UpdateUserId = 900013, Position = ClubRules.President }
                )
            ).Error
        );
        // The player has been a member for more than a week by now, so without a rule against it
        // the position would come back within this day.
        World.ClockOffset += World.Day;
        Assert.Equal(ClubRules.Member, (await player.Ask<S_CLUB_INFO>(new C_CLUB_INFO())).Reply!.Position);
        Assert.Equal(0, (await player.Ask<S_CLUB_LEAVE>(new C_CLUB_LEAVE())).Error);
    }

    /// <summary>
    /// Neighbours fill up a club of two players, but stay away from one with three. The same club
    /// is then used to see what happens when it is full, and how a player hears of being expelled.
    /// </summary>
    [Fact]
    public async Task Where_three_friends_are_the_rest_of_the_room_is_for_others()
    {
        TestPlayer[] friends = [await Enter("one"), await Enter("two"), await Enter("three"), await Enter("four")];
        await Found(friends[0], "Teapot");
        await friends[0].Ask<S_CLUB_UPDATE>(new C_CLUB_UPDATE { ApplyType = ClubRules.JoinAtOnce });
        var join = new C_CLUB_APPLY { ClubId = await Of(friends[0], static player => Clubs.Of(player)!.Id) };
        Assert.Equal(0, (await friends[1].Ask<S_CLUB_APPLY>(join)).Error);
        int[] helpers = await After(2);
        Assert.NotEmpty(helpers);
        Assert.Equal(0, (await friends[2].Ask<S_CLUB_APPLY>(join)).Error);
        foreach (int id in helpers)
        {
            Assert.Equal(0, (await friends[0].Ask<S_CLUB_USER_EXPEL>(new C_CLUB_USER_EXPEL { ExpelUserId = id })).Error);
        }

        // On Monday some of them look for another club.
        Assert.Empty(await After(9));

        // If there is no room for any of those who have applied, the president is told.
        await friends[0].Ask<S_CLUB_UPDATE>(new C_CLUB_UPDATE { ApplyType = ClubRules.JoinByApplication });
        Assert.Equal(0, (await friends[3].Ask<S_CLUB_APPLY>(join)).Error);
        var accept = new C_CLUB_AUTH_APPLY { Type = ClubRules.AcceptAll };
        // Adds as many neighbours as there is room for. They come after the friends in the list,
        // so removing the last one below frees a place without touching a friend.
        await Fill(
            static (members, room) =>
                members.AddRange(
                    Neighbours.Ids.Take(room).Select(static id => new ClubMemberData { UserId = id, Position = ClubRules.Member })
                )
        );
        Assert.Equal(Refusal.Busy, (await friends[0].Ask<S_CLUB_AUTH_APPLY>(accept)).Error);
        await Fill(static (members, _) => members.RemoveAt(members.Count - 1));
        // The refusal has left the application in place, so the same message now lets the fourth
        // friend in.
        Assert.Equal([friends[3].UserId], (await friends[0].Ask<S_CLUB_AUTH_APPLY>(accept)).Reply!.UserIds);

        // Whoever is there is told at once, and others by letter.
        friends[1].Dispose();
        // The server notices a closed connection only after a while. If the friend were expelled
        // before that, the news would go to the connection and there would be no letter to count.
        while (m_Server.People.IsConnected(friends[1].UserId))
        {
            await Task.Delay(10);
        }

        foreach (var (gone, letters) in ((TestPlayer, int)[])[(friends[1], 1), (friends[2], 0)])
        {
            Assert.Equal(0, (await friends[0].Ask<S_CLUB_USER_EXPEL>(new C_CLUB_USER_EXPEL { ExpelUserId = gone.UserId })).Error);
            Assert.Equal(
                letters,
                await Of(
                    friends[0],
                    player =>
                        player
                            .People.Peek(gone.UserId)
                            .Get<MailData>()
                            .Words.Values.Count(static words => words.Title == $"Letters/{LetterId.ShownOut}" && words.Values is ["Teapot"])
                )
            );
        }

        Array.ForEach(friends, static friend => friend.Dispose());

        // Hands the change the list of members and the number of free places, which is the limit
        // for the club's level less the members it has now.
        Task<bool> Fill(Action<Google.Protobuf.Collections.RepeatedField<ClubMemberData>, int> change) =>
            Of(
                friends[0],
                player =>
                {
                    var club = Clubs.Of(player)!;
                    change(club.Members, World.Tables.DTGuildLevel[club.Level].MemberLimit - club.Members.Count);
                    return true;
                }
            );

        async Task<int[]> After(int days)
        {
            // Time passes in steps of three hours with a request after each, as if the president
            // looked in regularly, and not in one leap. The result is the ids of those members who
            // are neighbours.
            for (int hours = 0; hours < days * 24; hours += 3)
            {
                World.ClockOffset += 3 * World.Hour;
                await friends[0].Ask<S_CLUB_INFO>(new C_CLUB_INFO());
            }

            return
            [
                .. (await friends[0].Ask<S_CLUB_INFO>(new C_CLUB_INFO()))
                    .Reply!.UserList.Select(static each => each.UserId)
                    .Where(Neighbours.Contains),
            ];
        }
    }

    /// <summary>
    /// Letters of any script and digits make a name. The refused ones each break one rule: nothing
    /// at all, a space, the signs of markup, and 14 letters, which are too many.
    /// </summary>
    [Theory]
    [InlineData("찻주전자단", true)]
    [InlineData("茶壶小队3", true)]
    [InlineData("", false)]
    [InlineData("Tea pot", false)]
    [InlineData("<b>Tea", false)]
    [InlineData("ATeapotTooLong", false)]
    public void Signboards_take_letters_and_digits(string name, bool isName) => Assert.Equal(isName, ClubRules.IsValidName(name));

    /// <summary>Does what a task of the contest asks for.</summary>
    private async Task<ConditionParam> Do(TestPlayer player, S_CLUB_COMPETE_TASK_MESSAGE task)
    {
        // The tables of contest tasks and of task conditions share their ids, so the TaskId from
        // the board leads to the condition as well.
        var asked = World.Tables.DTTaskDef[task.TaskId].TaskCondition!;
        // A names one certain thing and is taken if it is there. If only B is given, any thing of
        // that category will do, and the first one in the table is used. With neither, the deed
        // has no thing and 0 is reported.
        int thing = asked.A ?? (asked.B is { } kind ? World.Tables.DTItemDef.DataList.First(row => row.Categories.Contains(kind)).ID : 0);
        await Of(
            player,
            each =>
            {
                // The whole amount is reported as one deed, so the task is done at a stroke. This
                // doesn't check whether the player has taken the task, which the test for the end
                // of the contest makes use of.
                each.ReportDeed(asked.Condition, thing, asked.C);
                return true;
            }
        );
        return asked;
    }

    /// <summary>
    /// Returns the error and doesn't check it, so that tests can also try names that are refused.
    /// With ApplyType 2 the new club takes members by application, until a president changes that.
    /// </summary>
    private static Task<(S_CREATE_CLUB? Reply, int Error)> Found(TestPlayer player, string name) =>
        player.Ask<S_CREATE_CLUB>(
            new C_CREATE_CLUB
            {
                Name = name,
                BadgeId = 2,
                TagId = -1,
                ApplyType = 2,
            }
        );

    /// <summary>
    /// Gives the diamonds spent, as the difference before and after. The answer of the request is
    /// dropped, so a refused one also costs 0, and whoever expects 0 has to check the effect
    /// elsewhere.
    /// </summary>
    private async Task<int> Costs(TestPlayer player, Func<Task> act)
    {
        int before = await Of(player, static player => player[CurrencyType.Diamond]);
        await act();
        return before - await Of(player, static player => player[CurrencyType.Diamond]);
    }

    /// <summary>
    /// Reads the number at the red point for applications. The point has to be in the list exactly
    /// once, and one without a count means 0.
    /// </summary>
    private static async Task<int> Knocking(TestPlayer player) =>
        (await player.Ask<S_USER_RED_POINT>(new C_USER_RED_POINT())).Reply!.List.Single(static point => point.NodeKey == 2).Count ?? 0;

    private static async Task<int> Status(TestPlayer player) => (await player.Ask<S_CLUB_INFO>(new C_CLUB_INFO())).Reply!.CompetitionStatus;

    private static async Task<S_CLUB_COMPETE_INFO> Contest(TestPlayer player) =>
        (await player.Ask<S_CLUB_COMPETE_INFO>(new C_CLUB_COMPETE_INFO())).Reply!;

    /// <summary>
    /// Sends the place and the task together, both from one entry of the board, and leaves the
    /// judgement of the error to the caller.
    /// </summary>
    private static Task<(S_CLUB_COMPETE_TAKE_TASK? Reply, int Error)> Take(TestPlayer player, S_CLUB_COMPETE_TASK_MESSAGE task) =>
        player.Ask<S_CLUB_COMPETE_TAKE_TASK>(new C_CLUB_COMPETE_TAKE_TASK { FieldId = task.FieldId, TaskId = task.TaskId });

    /// <summary>
    /// Runs the function in a transaction on the server's own data for this player, and returns its
    /// result. It uses the server that is in m_Server at the time of the call, so it goes on
    /// working after a restart.
    /// </summary>
    private Task<T> Of<T>(TestPlayer player, Func<Player, T> act) => m_Server.People.RunTransaction(player.UserId, act);

    /// <summary>
    /// Logs in, connects and gives the player a level and means that suffice for founding a club
    /// and paying for changes. The caller has to dispose of the player. Diamonds are set to a fixed
    /// 500, so calling it again for the same channel would undo what was spent.
    /// </summary>
    private async Task<TestPlayer> Enter(string channel)
    {
        var player = new TestPlayer(m_Server.Url, channel);
        Assert.Equal(200, await player.Login());
        await player.Connect();
        await Of(
            player,
            static player =>
            {
                player.Data.Level = 20;
                player[CurrencyType.Wood] = 5000;
                player[CurrencyType.Diamond] = 500;
                return true;
            }
        );
        return player;
    }
}
