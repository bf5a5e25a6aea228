using Club;
using GameExpand;
using Google.Protobuf;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>Actions of players that change others, who may be connected or not, or the town.</summary>
public sealed class PeopleTest : TownTest
{
    private const string c_CopyStatement = "CREATE TABLE copy AS SELECT * FROM player WHERE id <= 0";

    [Fact]
    public async Task What_happens_to_others_is_kept_whole_or_not_at_all()
    {
        var one = await ConnectPlayer("one");
        var two = await ConnectPlayer("two");
        await Server.People.RunTransaction(
            one.UserId,
            player =>
            {
                Mail.Send(player.People[two.UserId], 12);
                player.People.Town.Get<NeighboursData>().Next = 7;
                return true;
            }
        );
        // The letter is sent without a request.
        byte[] push = (await two.Receive())!;
        Assert.Equal("Three in a row", S_USER_NEW_MAIL.Parser.ParseFrom(push, 4, push.Length - 4).UserMailData[0].Title);
        await Assert.ThrowsAsync<Refused>(() =>
            Server.People.RunTransaction(
                one.UserId,
                player =>
                {
                    Mail.Send(player.People[two.UserId], 2);
                    player.Pay(CurrencyType.Diamond, 99999, new CommonMap.RESOURCE());
                    return true;
                }
            )
        );
        Assert.DoesNotContain(
            (await two.Ask<S_GET_MAIL_INFO>(new C_GET_MAIL_INFO())).Reply!.UserMailData,
            static letter => letter.Title == "Thirty other islands"
        );
        // Many actions at once, each of which changes two players.
        int[] ids = [one.UserId, two.UserId, 900001, 900002];
        await Parallel.ForAsync(
            0,
            200,
            async (i, _) =>
                await Server.People.RunTransaction(ids[i % 4], player => player.People[ids[(i + 1) % 4]].Get<NeighboursData>().Next++)
        );
        Assert.Equal(7, await Server.People.RunTransaction(one.UserId, static player => player.People.Town.Get<NeighboursData>().Next));
        Assert.Equal(
            200,
            await Server.People.RunTransaction(one.UserId, player => ids.Sum(id => player.People[id].Get<NeighboursData>().Next % 600))
        );
    }

    [Fact]
    public async Task Who_is_only_told_something_hears_it_unless_it_was_refused()
    {
        var one = await ConnectPlayer("one");
        var two = await ConnectPlayer("two");
        Task<bool> Tell(string title, bool isRefused) =>
            Server.People.RunTransaction(
                one.UserId,
                player =>
                {
                    player.People.Peek(two.UserId).Pushes.Add(new S_USER_NEW_MAIL { UserMailData = { new MAIL_INFO { Title = title } } });
                    Refused.Unless(!isRefused, Refusal.NotNow, "No.");
                    return true;
                }
            );
        await Assert.ThrowsAsync<Refused>(() => Tell("refused", isRefused: true));
        await Tell("told", isRefused: false);
        byte[] push = (await two.Receive())!;
        Assert.Equal("told", S_USER_NEW_MAIL.Parser.ParseFrom(push, 4, push.Length - 4).UserMailData[0].Title);
    }

    [Fact]
    public async Task Whoever_is_back_before_the_old_connection_has_ended_still_hears_everything()
    {
        var one = await ConnectPlayer("one");
        // The first letter comes between these answers.
        await one.Ask<S_GET_MAIL_INFO>(new C_GET_MAIL_INFO());
        await one.Ask<S_GET_MAIL_INFO>(new C_GET_MAIL_INFO());
        Server.People.RemoveConnection(one.UserId, new PlayerConnection(Server.People, one.UserId, default));
        await Act(
            one,
            static player =>
            {
                Mail.Send(player, 12);
                return true;
            }
        );
        Assert.NotNull(await one.Receive().WaitAsync(TimeSpan.FromSeconds(10)));
    }

    [Fact]
    public async Task Whoever_is_lost_is_nobody_to_the_others()
    {
        const int level = 40;
        int[] ids = [];
        foreach (string name in (string[])["ada", "ben", "cleo"])
        {
            var player = await ConnectPlayer(name);
            await Act(player, each => (each.Data.NickName, each.Data.Level, each[CurrencyType.Diamond]) = (name, level, 999));
            ids = [.. ids, player.UserId];
            if (name != "cleo")
            {
                continue;
            }

            // The last one has founded a club with both others, is a friend of one and wants to be one of the other, and has said something everywhere.
            await player.Ask<S_CREATE_CLUB>(
                new C_CREATE_CLUB
                {
                    BadgeId = 1,
                    Name = "Spoons",
                    ApplyType = ClubRules.JoinAtOnce,
                }
            );
            await Act(
                player,
                each =>
                {
                    var ada = each.People[ids[0]];
                    var ben = each.People[ids[1]];
                    Friends.TieOf(each, ids[0]).Since =
                        Friends.TieOf(ada, each.UserId).Since =
                        Friends.TieOf(ben, each.UserId).AskedAt =
                            World.Now;
                    Clubs
                        .Of(each)!
                        .Members.AddRange([
                            new ClubMemberData { UserId = ids[1], Position = ClubRules.Member },
                            new ClubMemberData { UserId = ids[0], Position = ClubRules.VicePresident },
                        ]);
                    return true;
                }
            );
            Assert.Equal(0, (await player.Ask<S_WORLD_CHAT>(new C_WORLD_CHAT { Message = "Hello." })).Error);
            Assert.Equal(0, (await player.Ask<S_CLUB_CHAT>(new C_CLUB_CHAT { Message = "Hello." })).Error);
            Assert.Equal(0, (await player.Ask<S_FRIEND_CHAT>(new C_FRIEND_CHAT { FriendUserId = ids[0], Message = "Hello." })).Error);
        }

        await Restart($"UPDATE player SET data = x'FFFFFFFF' || substr(data, 5) WHERE id = {ids[2]}");

        var heir = await ConnectPlayer("ada");
        var other = await ConnectPlayer("ben");
        Assert.Contains(
            (await heir.Ask<S_WORLD_CHAT_INFO>(new C_WORLD_CHAT_INFO())).Reply!.List,
            line => line.NickName == $"Islander {ids[2]}"
        );
        Assert.Contains(
            (await heir.Ask<S_CLUB_CHAT_HISTORY>(new C_CLUB_CHAT_HISTORY())).Reply!.List,
            static line => line.Message == "Hello."
        );
        Assert.Equal(
            "ada",
            Assert.Single((await other.Ask<S_CLUB_SEARCH>(new C_CLUB_SEARCH { SearchContent = "Spoons" })).Reply!.ClubList).PresidentName
        );
        Assert.Equal(
            [ids[0], ids[1]],
            (await other.Ask<S_CLUB_INFO>(new C_CLUB_INFO())).Reply!.UserList.Select(static each => each.UserId).Order()
        );
        Assert.Empty((await heir.Ask<S_FRIEND_LIST>(new C_FRIEND_LIST())).Reply!.UserList);
        Assert.Empty((await heir.Ask<S_FRIEND_CHAT_INFO>(new C_FRIEND_CHAT_INFO())).Reply!.List);
        Assert.Empty((await other.Ask<S_FRIEND_APPLY_LIST>(new C_FRIEND_APPLY_LIST())).Reply!.UserList);
        Assert.NotEqual(0, (await other.Ask<S_FRIEND_APPLY>(new C_FRIEND_APPLY { FriendUserId = $"{ids[2]}" })).Error);
        World.ClockOffset += World.Hour;
        Assert.Equal(0, (await heir.Ask<User.S_USER_HEARTBEAT>(new User.C_USER_HEARTBEAT())).Error);
        Assert.Empty(await Act(heir, static player => player.PutOffEvents.Keys.Select(static due => due.Name).ToArray()));
        // New players don't get the ids of earlier ones, not even of the one whose record was lost.
        Assert.DoesNotContain((await ConnectPlayer("cleo")).UserId, ids);
    }

    [Fact]
    public async Task Clubs_are_there_whatever_becomes_of_the_record_of_the_town()
    {
        var ada = await ConnectPlayer("ada");
        await Act(ada, static player => (player.Data.Level, player[CurrencyType.Diamond]) = (40, 999));
        await ada.Ask<S_CREATE_CLUB>(
            new C_CREATE_CLUB
            {
                BadgeId = 1,
                Name = "Spoons",
                ApplyType = ClubRules.JoinAtOnce,
            }
        );
        await ada.Ask<S_CLUB_CHAT>(new C_CLUB_CHAT { Message = "Hello." });
        int club = await Act(ada, static player => player.People.Town.Get<ClubsData>().LastId);
        await Restart(c_CopyStatement);
        ada = await ConnectPlayer("ada");
        Assert.Equal("Spoons", (await ada.Ask<S_CLUB_INFO>(new C_CLUB_INFO())).Reply!.Name);
        Assert.Contains(
            (await ada.Ask<S_CLUB_CHAT_HISTORY>(new C_CLUB_CHAT_HISTORY())).Reply!.List,
            static line => line.Message == "Hello."
        );
        Assert.Equal(World.Rows<ClubRow>().Count + 1, await Act(ada, static player => Clubs.All(player).Count()));

        // A message in a club's chat changes only the records of the club and the player.
        World.ClockOffset += 10;
        var before = Seals();
        Assert.Equal(0, (await ada.Ask<S_CLUB_CHAT>(new C_CLUB_CHAT { Message = "Tea?" })).Error);
        Assert.Equal([-club, ada.UserId], Seals().Except(before).Select(static each => each.Id).Order());

        // An older record of the town doesn't bring back older clubs.
        await Act(ada, static player => Clubs.Of(player)!.Level = 2);
        await Restart(Restore("id = 0"));
        ada = await ConnectPlayer("ada");
        var spoons = (await ada.Ask<S_CLUB_INFO>(new C_CLUB_INFO())).Reply!;
        Assert.Equal((2, ada.UserId), (spoons.Level, Assert.Single(spoons.UserList).UserId));
        Assert.Equal(World.Rows<ClubRow>().Count + 1, await Act(ada, static player => Clubs.All(player).Count()));

        // Without the town's record, the clubs are still there.
        await Restart("UPDATE player SET data = x'FFFFFFFF' || substr(data, 5) WHERE id = 0");
        ada = await ConnectPlayer("ada");
        Assert.Equal("Spoons", (await ada.Ask<S_CLUB_INFO>(new C_CLUB_INFO())).Reply!.Name);
        Assert.Equal(World.Rows<ClubRow>().Count + 1, await Act(ada, static player => Clubs.All(player).Count()));

        // An older record of the town doesn't know the last one yet.
        await Act(
            ada,
            player =>
            {
                var clubs = player.People.Town.Get<ClubsData>();
                clubs.Ids.Remove(club);
                return clubs.LastId = club - 1;
            }
        );
        await Restart();
        ada = await ConnectPlayer("ada");
        Assert.Equal("Spoons", (await ada.Ask<S_CLUB_INFO>(new C_CLUB_INFO())).Reply!.Name);
        Assert.Equal(club, await Act(ada, static player => player.People.Town.Get<ClubsData>().LastId));

        (int Id, string Seal)[] Seals()
        {
            using var disk = new Microsoft.Data.Sqlite.SqliteConnection($"Data Source={Path.Combine(Folder, "server.db")};Pooling=False");
            disk.Open();
            using var all = disk.CreateCommand();
            all.CommandText = "SELECT id, hex(seal) FROM player";
            using var reader = all.ExecuteReader();
            List<(int, string)> seals = [];
            while (reader.Read())
            {
                seals.Add((reader.GetInt32(0), reader.GetString(1)));
            }

            return [.. seals];
        }
    }

    [Theory]
    [InlineData("id = 0")]
    [InlineData("id < 0")]
    [InlineData("id <= 0")]
    [InlineData("id < 0", true)]
    public async Task Clubs_and_the_town_from_an_older_copy_pay_no_contest_twice_and_leave_nobody_in_two_clubs(
        string older,
        bool isOfOldVersion = false
    )
    {
        var ada = await ConnectPlayer("ada");
        var ben = await ConnectPlayer("ben");
        foreach (var player in (TestPlayer[])[ada, ben])
        {
            await Act(player, static each => (each.Data.Level, each[CurrencyType.Diamond]) = (40, 999));
        }

        await ada.Ask<S_CREATE_CLUB>(
            new C_CREATE_CLUB
            {
                BadgeId = 1,
                Name = "Spoons",
                ApplyType = ClubRules.JoinAtOnce,
            }
        );
        await ben.Ask<S_CLUB_APPLY>(new C_CLUB_APPLY { ClubId = await Act(ada, static player => Clubs.Of(player)!.Id) });
        await Row(500);
        if (isOfOldVersion)
        {
            // Clubs didn't know their contest then.
            await Act(ada, static player => Clubs.Of(player)!.Contest = 0);
        }

        await Restart(c_CopyStatement);

        ben = await ConnectPlayer("ben");
        Assert.Equal(0, (await ben.Ask<S_CLUB_LEAVE>(new C_CLUB_LEAVE())).Error);
        World.ClockOffset += World.Hour;
        Assert.Equal(
            0,
            (
                await ben.Ask<S_CREATE_CLUB>(
                    new C_CREATE_CLUB
                    {
                        BadgeId = 1,
                        Name = "Forks",
                        ApplyType = ClubRules.JoinAtOnce,
                    }
                )
            ).Error
        );
        // On Sunday evening, just after the contest.
        World.ClockOffset += 4 * World.Day + 13 * World.Hour;
        Assert.Equal((1, 1), await Letters());
        string leagues = await Leagues();
        await Restart(Restore(older));
        World.ClockOffset += World.Hour / 4;
        Assert.Equal((1, 1), await Letters());
        // The end of the contest isn't settled a second time.
        Assert.True(older != "id = 0" || leagues == await Leagues());
        Assert.Equal(
            ["Forks"],
            await Act(
                ada,
                player => Clubs.All(player).Where(club => Clubs.Find(club, ben.UserId) != null).Select(static club => club.Name).ToArray()
            )
        );

        // In the next contest, the points of the last one bring nothing, and new ones are kept.
        World.ClockOffset += World.Day;
        await Letters();
        await Row(0);
        await Restart(Restore(older));
        await Letters();
        Assert.NotEqual(0, (await ada.Ask<S_CLUB_COMPETE_SCORE_REWARD>(new C_CLUB_COMPETE_SCORE_REWARD())).Error);
        World.ClockOffset += World.Hour / 4;
        Assert.Equal((1, 1), await Letters());
        Assert.Equal(older == "id = 0", (await ada.Ask<S_CLUB_INFO>(new C_CLUB_INFO())).Reply!.CompetitionScore > 0);

        async Task Row(int more)
        {
            var task = (await ada.Ask<S_CLUB_COMPETE_INFO>(new C_CLUB_COMPETE_INFO())).Reply!.TaskList[0];
            await ada.Ask<S_CLUB_COMPETE_TAKE_TASK>(new C_CLUB_COMPETE_TAKE_TASK { FieldId = task.FieldId, TaskId = task.TaskId });
            await Act(ada, player => (player.Get<ClubberData>().Task.Count, Clubs.Of(player)!.Score) = (9999, more));
            Assert.Equal(0, (await ada.Ask<S_CLUB_COMPETE_TASK_FINISH>(new C_CLUB_COMPETE_TASK_FINISH())).Error);
        }

        Task<string> Leagues() =>
            Act(
                ada,
                static player => string.Join(' ', Clubs.All(player).OrderBy(static club => club.Id).Select(static club => club.League))
            );

        async Task<(int Counted, int Unclaimed)> Letters()
        {
            ada = await ConnectPlayer("ada");
            var letters = (await ada.Ask<S_GET_MAIL_INFO>(new C_GET_MAIL_INFO())).Reply!.UserMailData;
            return (
                letters.Count(static letter => letter.Title == "The contest is counted"),
                letters.Count(static letter => letter.Title == "Left on the board")
            );
        }
    }

    [Fact]
    public async Task A_contest_is_counted_although_the_server_starts_again_where_it_is_Monday()
    {
        var ada = await ConnectPlayer("ada");
        World.ClockOffset += 4 * World.Day + 11 * World.Hour;
        await Act(ada, static player => (player.Data.Level, player[CurrencyType.Diamond]) = (40, 999));
        await ada.Ask<S_CREATE_CLUB>(
            new C_CREATE_CLUB
            {
                BadgeId = 1,
                Name = "Spoons",
                ApplyType = ClubRules.JoinAtOnce,
            }
        );
        await Act(ada, static player => Clubs.Of(player)!.Score = 500);
        try
        {
            TestTime.SetTimeZone("Asia/Shanghai");
            await Restart();
            World.ClockOffset += World.Hour / 2;
            ada = await ConnectPlayer("ada");
            Assert.Single(
                (await ada.Ask<S_GET_MAIL_INFO>(new C_GET_MAIL_INFO())).Reply!.UserMailData,
                static letter => letter.Title == "Left on the board"
            );
            Assert.Equal(0, (await ada.Ask<S_CLUB_INFO>(new C_CLUB_INFO())).Reply!.CompetitionScore);
        }
        finally
        {
            TestTime.SetTimeZone("UTC");
        }
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public async Task Nobody_hears_of_what_isnt_on_disk(bool isKept)
    {
        var one = await ConnectPlayer("one");
        var two = await ConnectPlayer("two");
        var three = await ConnectPlayer("three");
        Task<int> Raise(TestPlayer who) =>
            Server.People.RunTransaction(
                who.UserId,
                player =>
                {
                    Mail.Send(player.People[two.UserId], 12);
                    return ++player.Data.Level;
                }
            );
        Task<int> LevelOf(TestPlayer who) => Server.People.RunTransaction(who.UserId, static player => player.Data.Level, isQuery: true);
        int before = await LevelOf(one);
        using var disk = new Microsoft.Data.Sqlite.SqliteConnection($"Data Source={Path.Combine(Folder, "server.db")};Pooling=False");
        disk.Open();
        // The first commit is blocked. Changes made meanwhile are in the next one, and if the first fails, both are lost.
        using (var hold = disk.BeginTransaction())
        {
            Task[] all = [Raise(one), Raise(one), LevelOf(two), LevelOf(one)];
            var heard = two.Receive();
            Assert.Equal(before, await LevelOf(three));
            await Task.Delay(100);
            Assert.DoesNotContain(all.Append(heard), static each => each.IsCompleted);
            if (!isKept)
            {
                using var fail = disk.CreateCommand();
                fail.CommandText = "CREATE TRIGGER full BEFORE UPDATE OF data ON player BEGIN SELECT RAISE(ABORT, 'full'); END";
                fail.ExecuteNonQuery();
            }

            hold.Commit();
            await Task.WhenAny(Task.WhenAll(all));
            Assert.All(all, each => Assert.Equal(isKept, each.IsCompletedSuccessfully));
            await Task.WhenAny(heard, Task.Delay(isKept ? 5000 : 100));
            Assert.Equal(isKept, heard.IsCompleted);
        }

        Assert.Equal(before + (isKept ? 2 : 0), await LevelOf(one));
    }

    [Fact]
    public async Task A_day_begins_for_a_player_who_acts_and_not_because_others_act_on_him()
    {
        var one = await ConnectPlayer("one");
        var two = await ConnectPlayer("two");
        int id = two.UserId;
        int before = await Act(two, CountDays);
        two.Dispose();
        while (Server.People.IsOnline(id))
        {
            await Task.Delay(10);
        }

        World.ClockOffset += World.Day;
        Assert.Equal(before, await Act(one, player => CountDays(player.People[id])));
        Assert.Equal(before + 1, await Server.People.RunTransaction(id, CountDays));

        static int CountDays(Player player) => player.Get<DaysData>().Seen.Count;
    }

    private static string Restore(string which) =>
        $"UPDATE player SET (data, seal) = (SELECT data, seal FROM copy WHERE copy.id = player.id) WHERE id IN (SELECT id FROM copy WHERE {which})";
}
