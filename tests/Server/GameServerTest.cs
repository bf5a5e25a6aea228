/*
 * Runs a real game server for one test at a time and plays against it as clients do: TestPlayer
 * logs in over HTTP, connects by WebSocket, then asks questions or waits for pushes.
 * InitializeAsync sets the clock and starts the server on a database in a temporary folder, and
 * DisposeAsync undoes both. Most tests begin with Enter, and the merge tests take things from the
 * shown map with Living and turn them into requests with MergeOf. Clock, time zone, idle timeout,
 * protection of minors and current directory are static, so a test that changes one has to put it
 * back. The last tests also run the server as a process of its own and look at its output and exit
 * code.
 */
using CommonMap;
using Google.Protobuf;
using Merge;
using MergeItem;
using User;
using Vantry.Config;
using Vantry.Protocol;
using Vantry.Server;
using COORD = CommonMap.COORD;

namespace Vantry.Tests.Server;

public sealed class GameServerTest : IAsyncLifetime
{
    /// <summary>
    /// xUnit creates a new instance for each test case, so no two cases share this folder or the
    /// database in it.
    /// </summary>
    private readonly string m_Folder = Directory.CreateTempSubdirectory("vantry-server").FullName;
    /// <summary>
    /// InitializeAsync fills this before the test body runs. Tests of a restart dispose the old
    /// server and put the new one here, so that DisposeAsync ends the one that is running.
    /// </summary>
    private GameServer m_Server = null!;

    /// <summary>
    /// The path stays the same during a test, which is why a second server started on it finds the
    /// accounts and islands of the first.
    /// </summary>
    private string Database => Path.Combine(m_Folder, "server.db");

    public async Task InitializeAsync()
    {
        // This state is static and outlives the instance, so it is set before the server starts,
        // and the stopped clock has to run again in DisposeAsync.
        TestTime.Reset();
        WallClock.Stop();
        m_Server = await GameServer.Start(ContentFolder.Path, Database);
    }

    public async Task DisposeAsync()
    {
        WallClock.Resume();
        World.ClockOffset = 0;
        // The server has to end before its folder is deleted, because the database it works on
        // lies in there.
        await m_Server.DisposeAsync();
        Directory.Delete(m_Folder, recursive: true);
    }

    [Fact]
    public async Task An_account_belongs_to_its_secret_and_a_connection_to_its_token()
    {
        using var player = await Enter("one");
        using var other = await Enter("two");
        Assert.NotEqual(player.UserId, other.UserId);
        // The channel is known but the secret differs from the one that Enter uses by default, so
        // the login has to fail instead of opening the account or making a second one.
        Assert.NotEqual(200, await new TestPlayer(m_Server.Url, "one", "the secret of somebody else").Login());
        // This client has the right channel and secret but never logged in, so it has no token and
        // the handshake itself is refused.
        using var stranger = new TestPlayer(m_Server.Url, "one");
        await Assert.ThrowsAsync<System.Net.WebSockets.WebSocketException>(stranger.Connect);

        // A new login ends the old connection, even before the new client connects.
        string old = player.Token;
        Assert.Equal(200, await new TestPlayer(m_Server.Url, "two").Login());
        Assert.Equal(Refusal.PlaysElsewhere, (await other.WaitForPush<S_USER_REMIND>()).MessageCode);
        // Receive gives null once the connection is closed. Other tests rely on this too when they
        // wait for the end.
        Assert.Null(await other.Receive());
        using var again = await Enter("one");
        Assert.Equal(player.UserId, again.UserId);
        Assert.NotEqual(old, again.Token);
        Assert.Equal(Refusal.PlaysElsewhere, (await player.WaitForPush<S_USER_REMIND>()).MessageCode);
        Assert.Null(await player.Receive());

        // The same client can connect again after its connection was lost.
        using var back = again.CreateSecondClient();
        // The second client takes over the token of the first, so it can connect without a login.
        // A login here would hide what is tested, since it would replace the token.
        await back.Connect();
        // The first thing received is the end itself, without the S_USER_REMIND that a new login
        // causes.
        Assert.Null(await again.Receive());
        Assert.Equal(0, (await back.Ask<S_USER_HEARTBEAT>(new C_USER_HEARTBEAT())).Error);
        Assert.Equal(200, await new TestPlayer(m_Server.Url, "one").Login());
        // The login has to reach the connection that took the place of the first one. The time
        // limit turns a push that never comes into a failure instead of a test that hangs.
        Assert.Equal(Refusal.PlaysElsewhere, (await back.WaitForPush<S_USER_REMIND>().WaitAsync(TimeSpan.FromSeconds(10))).MessageCode);
    }

    [Fact]
    public async Task Settings_of_other_programs_where_it_is_started_arent_its_own()
    {
        string before = Environment.CurrentDirectory;
        string file = Path.Combine(m_Folder, "appsettings.json");
        // The host of ASP.NET Core usually reads a file of this name from the current directory.
        // If the server did so, the broken JSON would make Start throw, and that is all this test
        // checks.
        File.WriteAllText(file, "{ broken");
        Environment.CurrentDirectory = m_Folder;
        try
        {
            await using var server = await GameServer.Start(ContentFolder.Path, Path.Combine(m_Folder, "another.db"));
        }
        finally
        {
            // The current directory belongs to the whole process, and this one is deleted after
            // the test.
            Environment.CurrentDirectory = before;
        }
    }

    [Fact]
    public async Task Whoever_logs_in_before_and_after_midnight_was_there_on_two_days()
    {
        // In Greenwich it is the same day.
        const int evening = 6 * World.Hour;
        const int night = 8 * World.Hour;
        // Shanghai is eight hours ahead of UTC, so its midnight is at 16:00 UTC. The two offsets
        // are only two hours apart but lie on different sides of it, and a count by UTC days would
        // stay at 1.
        TestTime.SetTimeZone("Asia/Shanghai");
        try
        {
            World.ClockOffset = evening;
            using var player = await Enter("one");
            // Enter has already logged in on this day, so the login in Days is the second one and
            // still counts as the same day.
            Assert.Equal(1, await Days());
            World.ClockOffset = night;
            Assert.Equal(2, await Days());
            // A player who travels back over the date line and logs in again has already had both days.
            World.ClockOffset = evening;
            Assert.Equal(2, await Days());
            World.ClockOffset = night;
            Assert.Equal(2, await Days());

            async Task<int> Days()
            {
                // The login ends the connection that the player had, so a new one is needed before
                // anything can be asked.
                Assert.Equal(200, await player.Login());
                await player.Connect();
                return (await player.Ask<S_INIT_USER_INFO>(new C_INIT_USER_INFO())).Reply!.LoginDaysSum;
            }
        }
        finally
        {
            TestTime.SetTimeZone("UTC");
        }
    }

    [Fact]
    public async Task Whoever_comes_back_to_a_new_server_hears_what_it_shows()
    {
        using var player = await Enter("one");
        int port = new Uri(m_Server.Url).Port;
        await m_Server.DisposeAsync();
        // The port is kept because the address in the player's client still points to it. The
        // token from before the restart has to be valid too, since the second client connects
        // without a login.
        m_Server = await GameServer.Start(ContentFolder.Path, Database, port);
        using var back = player.CreateSecondClient();
        await back.Connect();
        using var http = new HttpClient();
        string package = await http.GetStringAsync(m_Server.Url + "package.json");
        // A client that stayed open learns from the push which version is current, so the push has
        // to name the same one as the package that a fresh client downloads.
        Assert.Contains(
            $"\"Version\":\"{(await back.WaitForPush<S_SETTING_RESOURCE_VERSION_PUSH>()).Version}\"",
            package,
            StringComparison.Ordinal
        );
    }

    [Fact]
    public async Task Whoever_gives_no_sign_of_life_isnt_there_any_more()
    {
        using var player = await Enter("one");
        using var other = await Enter("two");
        // By then both wait for messages with the usual timeout. Only the third connection has the short one.
        await Task.Delay(500);
        PlayerConnection.IdleTimeout = TimeSpan.FromSeconds(0.5);
        try
        {
            using var hanging = await Enter("three");
            Assert.Null(await hanging.Receive());
            // The client may see the end of its connection before the server has taken the player
            // off its list, so the list is asked until it has changed.
            while (await m_Server.People.RunTransaction(player.UserId, each => each.People.IsConnected(hanging.UserId)))
            {
                await Task.Delay(10);
            }

            // This player was just as silent, but its wait began under the usual timeout. It shows
            // that only the connection that ran out of time was ended.
            Assert.True(await m_Server.People.RunTransaction(player.UserId, each => each.People.IsConnected(other.UserId)));
        }
        finally
        {
            PlayerConnection.IdleTimeout = TimeSpan.FromMinutes(1);
        }
    }

    [Fact]
    public async Task The_hour_of_the_minors_ends_also_for_those_who_play()
    {
        using var player = await Enter("one");
        // Assigning a tuple sets the three fields in one expression, and so in one transaction.
        // With long.MaxValue as GrownUpAt the player stays a minor whatever the clock shows.
        await m_Server.People.RunTransaction(
            player.UserId,
            static each =>
                (each.Get<MinorsData>().IsReal, each.Get<MinorsData>().GrownUpAt, each.Get<MinorsData>().DecidedAt) = (
                    true,
                    long.MaxValue,
                    1
                )
        );
        // The protection is switched on only after Enter, so the player is already in the game
        // when the rule begins to count.
        MinorProtection.IsOn = true;
        try
        {
            // A heartbeat.
            await player.Send([0, 0x98, 0xBD, 0x91]);
            Assert.Equal(1101031, (await player.WaitForPush<S_USER_REMIND>()).MessageCode);
            // The connection ends after this message.
            while (await player.Receive() != null) { }
        }
        finally
        {
            MinorProtection.IsOn = false;
        }
    }

    /// <summary>
    /// The paths try to leave the content folder with plain dots, with encoded dots, with encoded
    /// slashes and with an absolute path. The ones with "content.server" aim at a neighbour whose
    /// name begins like the allowed folder, which a mere comparison of prefixes wouldn't tell
    /// apart.
    /// </summary>
    [Theory]
    [InlineData("content/../server.db")]
    [InlineData("content/%2e%2e/server.db")]
    [InlineData("content/%2e%2e%2f%2e%2e%2fetc/passwd")]
    [InlineData("content//etc/passwd")]
    [InlineData("content.server/Letters.json")]
    [InlineData("content%2eserver/Letters.json")]
    [InlineData("content/../content.server/Letters.json")]
    [InlineData("content/..%2fcontent.server/Letters.json")]
    public async Task Files_outside_the_content_are_out_of_reach(string path)
    {
        // HttpClient would simplify the path, so the request is written by hand.
        var url = new Uri(m_Server.Url);
        using var connection = new System.Net.Sockets.TcpClient(url.Host, url.Port);
        using var stream = connection.GetStream();
        stream.Write(System.Text.Encoding.ASCII.GetBytes($"GET /{path} HTTP/1.1\r\nHost: localhost\r\nConnection: close\r\n\r\n"));
        using var reader = new StreamReader(stream);
        string status = (await reader.ReadLineAsync())!;
        // The status line looks like "HTTP/1.1 404 Not Found". The spaces make sure that only the
        // code itself is compared, and any code but 200 will do.
        Assert.DoesNotContain(" 200 ", status, StringComparison.Ordinal);
    }

    [Fact]
    public async Task Three_shells_become_an_oyster_and_it_is_still_there_after_a_restart()
    {
        var player = await Enter("one");
        var (map, _) = await player.Ask<S_MERGE_MAP_INFO>(new C_MERGE_MAP_INFO());
        var shells = Living(map!, ThingId.Shell);
        // The oyster goes where the first of the three shells lies. That place counts as free
        // because the merge removes the shell.
        var place = shells[0].Coord;
        var request = MergeOf(shells[..3], ThingId.Oyster, place);
        var (reply, error) = await player.Ask<S_MAP_MERGE_ITEM>(request);
        Assert.Equal(0, error);
        Assert.Equal((ThingId.Oyster, place), ((int)reply!.AddItems.Single().Item.ConfigId, reply.AddItems[0].Item.Coord));
        // The reply repeats the number that MergeOf wrote into the request.
        Assert.Equal(7, reply.OperationCode);

        // The same merge is refused the second time.
        Assert.Equal(Refusal.Mismatch, (await player.Ask<S_MAP_MERGE_ITEM>(request)).Error);

        // The player is let go by hand because the server ends in the middle of the test. The old
        // server has to be gone before the new one opens the same database.
        player.Dispose();
        await m_Server.DisposeAsync();
        m_Server = await GameServer.Start(ContentFolder.Path, Database);
        // Enter reads the address from m_Server, so this login goes to the new server, and the
        // same channel leads to the same account.
        using var later = await Enter("one");
        var (after, _) = await later.Ask<S_MERGE_MAP_INFO>(new C_MERGE_MAP_INFO());
        Assert.Equal(place, Living(after!, ThingId.Oyster).Single().Coord);
        Assert.Equal(shells.Count - 3, Living(after!, ThingId.Shell).Count);
    }

    [Fact]
    public async Task What_breaks_the_rules_changes_nothing()
    {
        using var player = await Enter("one");
        var (map, _) = await player.Ask<S_MERGE_MAP_INFO>(new C_MERGE_MAP_INFO());
        var shells = Living(map!, ThingId.Shell);
        var coins = Living(map!, 200101);
        var coin = coins[0];
        var free = shells[0].Coord;
        // The first step is a proper merge of three shells, but its product gets type 3 instead of
        // the 2 that MergeOf writes. The second step brings only two coins, so it could work only
        // if the oyster counted as the third.
        var chain = MergeOf(shells[..3], ThingId.Oyster, free);
        chain.Process[0].MergeResult[0].Type = 3;
        chain.Process.AddRange(MergeOf(coins[..2], 200102, free).Process);
        // Each request departs from the valid merge of three shells into an oyster on the place of
        // the first one, so a refusal can be traced to what the name says.
        Attempt[] cases =
        [
            new("two are too few", MergeOf(shells[..2], ThingId.Oyster, free)),
            new("the same thing three times", MergeOf([shells[0], shells[0], shells[0]], ThingId.Oyster, free)),
            new("different things", MergeOf([shells[0], shells[1], coin], ThingId.Oyster, free)),
            new("another product", MergeOf(shells[..3], 210109, free)),
            new("a product on occupied land", MergeOf(shells[..3], ThingId.Oyster, coin.Coord)),
            new("a product in the sea", MergeOf(shells[..3], ThingId.Oyster, new COORD { X = 90, Y = 90 })),
            new(
                "something from nowhere",
                MergeOf([shells[0], shells[1], new ITEM { ItemId = "none", ConfigId = ThingId.Shell }], ThingId.Oyster, free)
            ),
            new("a product merges on with other things", chain),
        ];
        // Names are collected instead of asserting inside the loop, so that a failure lists all
        // cases that went wrong at once. Being refused for another reason than these two counts as
        // wrong too.
        List<string> done = [];
        foreach (var each in cases)
        {
            if ((await player.Ask<S_MAP_MERGE_ITEM>(each.Request)).Error is not (Refusal.Mismatch or Refusal.Place))
            {
                done.Add(each.Name);
            }
        }

        Assert.Empty(done);

        var onto = new C_MERGE_ITEM_MOVE
        {
            MoveItem = new C_MERGE_ITEM_MOVE_ITEM { BeforeCoord = shells[0].Coord, AfterCoord = coin.Coord },
        };
        Assert.Equal(Refusal.Place, (await player.Ask<S_MERGE_ITEM_MOVE>(onto)).Error);
        // The same spot accepts healing in Dew_that_never_fell_comes_back_in_a_bubble. Here
        // nothing has given the player any healing power, so the made-up id must not be accepted.
        var heal = new C_USE_HEAL
        {
            HealPowerId = "1",
            Coord =
            {
                new C_USE_HEAL_COORD
                {
                    HealPower = 99,
                    X = -14,
                    Y = 17,
                },
            },
        };
        Assert.NotEqual(0, (await player.Ask<S_USE_HEAL>(heal)).Error);
        Assert.NotEqual(0, (await player.Ask<S_MERGE_UNLOCK_FOG>(new C_MERGE_UNLOCK_FOG { FogAreaId = 2 })).Error);
        // World.IsDebug isn't switched on here, so the player must not be able to grant itself
        // anything with this message.
        Assert.NotEqual(
            0,
            (
                await player.Ask<S_GM_REWARD>(
                    new C_GM_REWARD
                    {
                        ConfigId = 3,
                        Quantity = 1000,
                        Operation = 1,
                    }
                )
            ).Error
        );
        var (after, _) = await player.Ask<S_MERGE_MAP_INFO>(new C_MERGE_MAP_INFO());
        // Messages of protobuf are compared by their content, so this covers the whole map and not
        // only the things used above.
        Assert.Equal(map, after);
    }

    [Fact]
    public async Task A_tap_is_spent_once_and_pays_at_once()
    {
        using var player = await Enter("one");
        var (map, _) = await player.Ask<S_MERGE_MAP_INFO>(new C_MERGE_MAP_INFO());
        var coin = Living(map!, 200101)[0].Coord;
        var tap = new C_ITEM_CLICK_GENERATE { X = coin.X, Y = coin.Y };
        var (reply, _) = await player.Ask<S_ITEM_CLICK_GENERATE>(tap);
        // The coin pays 5 gold and disappears from the island, which is why the second tap finds
        // nothing to collect.
        Assert.Equal((5, 1), (reply!.Resource.ChangeCurrency.Gold, reply.Resource.DeleteItemIds.Count));
        Assert.NotEqual(0, (await player.Ask<S_ITEM_CLICK_GENERATE>(tap)).Error);
        var (info, _) = await player.Ask<S_INIT_USER_INFO>(new C_INIT_USER_INFO());
        // The account had 200 gold before the tap, and 200 + 5 = 205. A second payment would have
        // made it 210.
        Assert.Equal(205, info!.Gold);
    }

    [Fact]
    public async Task Dew_that_never_fell_comes_back_in_a_bubble()
    {
        using var player = await Enter("one");
        var (map, _) = await player.Ask<S_MERGE_MAP_INFO>(new C_MERGE_MAP_INFO());
        var dew = Living(map!, 200401)[0].Coord;
        var (tap, _) = await player.Ask<S_ITEM_CLICK_GENERATE>(new C_ITEM_CLICK_GENERATE { X = dew.X, Y = dew.Y });
        // The tap hands out one unit of healing power, which is used up only when a later message
        // says where it falls.
        Assert.Equal(1, tap!.Resource.HealPower);
        // The client is closed before it has used the healing power.
        using var again = await Enter("one");
        var (after, _) = await again.Ask<S_MERGE_MAP_INFO>(new C_MERGE_MAP_INFO());
        // Entering again has turned the unused power into exactly one bubble, so nothing is lost
        // and nothing doubled.
        var bubble = Assert.Single(after!.Bubbles);
        var (open, _) = await again.Ask<S_OPEN_HEALING_BOBBLE>(new C_OPEN_HEALING_BOBBLE { BubbleId = bubble.BubbleId });
        // Opening the bubble gives the power an id of its own, and only with this id can it be
        // used. The first use spends it, so the same request fails the second time.
        var fall = new C_USE_HEAL
        {
            HealPowerId = open!.Resource.HealPowerId,
            Coord =
            {
                new C_USE_HEAL_COORD
                {
                    HealPower = 1,
                    X = -14,
                    Y = 17,
                },
            },
        };
        Assert.Equal(0, (await again.Ask<S_USE_HEAL>(fall)).Error);
        Assert.NotEqual(0, (await again.Ask<S_USE_HEAL>(fall)).Error);
    }

    [Fact]
    public async Task Players_wear_only_what_they_own()
    {
        using var player = await Enter("one");
        var worn = (await player.Ask<S_INIT_USER_INFO>(new C_INIT_USER_INFO())).Reply!.PersonalityList;
        // There is exactly one mark of each type, which the calls of Single below depend on.
        Assert.Equal([1, 2, 3], worn.Select(static mark => mark.Type).Order());
        var request = new C_UPDATE_PERSONALITY
        {
            HeadId = worn.Single(static mark => mark.Type == 1).PersonalityId,
            HeadFrameId = worn.Single(static mark => mark.Type == 2).PersonalityId,
            EpithetId = worn.Single(static mark => mark.Type == 3).PersonalityId,
        };
        Assert.Equal(0, (await player.Ask<S_UPDATE_PERSONALITY>(request)).Error);
        // Only the frame changes and the rest of the request was accepted just before, so the
        // refusal can only come from the frame, which the player doesn't own.
        request.HeadFrameId = 802003;
        Assert.Equal(Refusal.Mismatch, (await player.Ask<S_UPDATE_PERSONALITY>(request)).Error);
    }

    [Fact]
    public async Task Frames_that_are_no_messages_end_the_connection_or_are_refused()
    {
        using var player = await Enter("one");
        // Even a heartbeat, which has no content, takes four bytes, so two can't be a message and
        // the connection ends.
        await player.Send([1, 2]);
        Assert.Null(await player.Receive());
        using var again = await Enter("one");
        // In these last three bytes the bit that announces another byte is set, so protobuf
        // reaches the end before the first number is complete. The server answers that, and the
        // connection stays open for the next step.
        await again.Send([0, 0x98, 0xE4, 0x56, 255, 255, 255]);
        Assert.NotNull(await again.Receive());
        // A message that is too long.
        await again.Send(new byte[1 << 21]);
        while (await again.Receive() != null) { }

        // Another player is still served, so the bad frames harmed only the connection they came
        // from.
        using var other = await Enter("two");
        Assert.Equal(0, (await other.Ask<S_USER_HEARTBEAT>(new C_USER_HEARTBEAT())).Error);
    }

    [Fact]
    public async Task Names_are_fit_to_be_read_and_paid_for_and_nobody_shows_elves_of_others()
    {
        using var player = await Enter("one");
        // In this order the names are empty, contain a space, contain markup, are 13 characters
        // long and hide a reserved word in capitals between other letters.
        foreach (string name in new[] { "", "Two words", "<b>", "Thirteenchars", "xADMINx" })
        {
            Assert.Equal(Refusal.Mismatch, (await player.Ask<S_UPDATE_NICK_NAME>(new C_UPDATE_NICK_NAME { NickName = name })).Error);
        }

        // A count of 1 shows that the refused names before weren't counted as changes.
        Assert.Equal(1, (await player.Ask<S_UPDATE_NICK_NAME>(new C_UPDATE_NICK_NAME { NickName = "Momo" })).Reply?.UpdateNickNameCount);
        Assert.NotEqual(0, (await player.Ask<S_UPDATE_NICK_NAME>(new C_UPDATE_NICK_NAME { NickName = "Momoko" })).Error);
        Assert.Equal(Refusal.Mismatch, (await player.Ask<S_UPDATE_ELF_SHOW>(new C_UPDATE_ELF_SHOW { ElfConfigIds = { 100101 } })).Error);
        // The refused second change must leave the first name in place.
        Assert.Equal("Momo", (await player.Ask<S_INIT_USER_INFO>(new C_INIT_USER_INFO())).Reply!.NickName);
    }

    [Fact]
    public async Task However_many_connections_come_at_once_the_next_one_plays()
    {
        // Less than that after which a silent connection ends.
        var patience = PlayerConnection.IdleTimeout / 2;
        using var player = await Enter("one");
        // Which connection wins is a matter of chance, so the race is repeated to meet different
        // orders.
        for (int i = 0; i < 20; i++)
        {
            // All five share the token of the player, so each of them tries to replace the
            // connection before it.
            var rivals = Enumerable.Range(0, 5).Select(_ => player.CreateSecondClient()).ToArray();
            await Task.WhenAll(
                    rivals.Select(static async rival =>
                    {
                        try
                        {
                            await rival.Connect();
                        }
                        catch (System.Net.WebSockets.WebSocketException)
                        {
                            // A later login has replaced this one.
                        }
                    })
                )
                .WaitAsync(patience);
            // By now all rivals have either connected or been turned away, so this is the latest
            // connection and has to win.
            await player.Connect().WaitAsync(patience);
            Assert.Equal(0, (await player.Ask<S_USER_HEARTBEAT>(new C_USER_HEARTBEAT()).WaitAsync(patience)).Error);
            Array.ForEach(rivals, static rival => rival.Dispose());
        }
    }

    /// <summary>
    /// The cases cover a wrong content type, a form that breaks off after its boundary, and plain
    /// text without content.
    /// </summary>
    [Theory]
    [InlineData("login", "application/json", "{}")]
    [InlineData("login", "multipart/form-data; boundary=x", "--x")]
    [InlineData("getQuickUser", "text/plain", "")]
    [InlineData("authentication", "text/plain", "")]
    [InlineData("getAuthenticationInfo", "text/plain", "")]
    [InlineData("censorText", "text/plain", "")]
    public async Task Who_sends_no_form_is_refused(string path, string type, string body)
    {
        using var http = new HttpClient();
        using var content = new StringContent(body);
        // StringContent sets a type of its own, which is replaced here. Parse is needed because
        // one of the types has a boundary as a parameter.
        content.Headers.ContentType = System.Net.Http.Headers.MediaTypeHeaderValue.Parse(type);
        using var reply = await http.PostAsync($"{m_Server.Url}v1/user/{path}", content);
        // The refusal is in the body as a code, while the HTTP status is still 200.
        Assert.Equal(System.Net.HttpStatusCode.OK, reply.StatusCode);
        Assert.Contains("1101009", await reply.Content.ReadAsStringAsync(), StringComparison.Ordinal);
    }

    [Fact]
    public async Task While_nothing_can_be_written_the_island_is_still_shown()
    {
        using var player = await Enter("one");
        var (map, _) = await player.Ask<S_MERGE_MAP_INFO>(new C_MERGE_MAP_INFO());
        // This is a second connection to the file that the server is using. Without pooling it
        // really closes at the end of the block and doesn't keep the file open.
        using (var disk = new Microsoft.Data.Sqlite.SqliteConnection($"Data Source={Database};Pooling=False"))
        {
            disk.Open();
            using var command = disk.CreateCommand();
            // The trigger aborts each update of the data of a player, while reading still works,
            // much as if the disk were full.
            command.CommandText = "CREATE TRIGGER full BEFORE UPDATE OF data ON player BEGIN SELECT RAISE(ABORT, 'full'); END";
            command.ExecuteNonQuery();
        }

        var coin = Living(map!, 200101)[0].Coord;
        Assert.NotEqual(0, (await player.Ask<S_ITEM_CLICK_GENERATE>(new C_ITEM_CLICK_GENERATE { X = coin.X, Y = coin.Y })).Error);
        // The tap couldn't be stored, so the coin has to be on the map as before, and not be gone
        // in memory only.
        Assert.Equal(map, (await player.Ask<S_MERGE_MAP_INFO>(new C_MERGE_MAP_INFO())).Reply);
    }

    [LinuxFact]
    public async Task A_server_alone_ends_when_it_is_told_to()
    {
        // The arguments are the port and the database. Port 0 lets the system choose a free one.
        var how = new System.Diagnostics.ProcessStartInfo(
            "dotnet",
            [typeof(GameServer).Assembly.Location, "0", Path.Combine(m_Folder, "alone.db")]
        )
        {
            RedirectStandardOutput = true,
        };
        using var alone = System.Diagnostics.Process.Start(how)!;
        // The line tells that the server is up. A signal sent earlier could hit the process before
        // it is ready to handle it.
        Assert.StartsWith("The game server listens", await alone.StandardOutput.ReadLineAsync());
        System.Diagnostics.Process.Start("kill", ["-TERM", $"{alone.Id}"]).Dispose();
        bool isOver = alone.WaitForExit(10000);
        // The result is kept first, and the process is killed before anything is asserted, so a
        // server that hangs doesn't outlive the test. If it has already ended, this does nothing.
        alone.Kill();
        Assert.True(isOver);
        Assert.Equal(0, alone.ExitCode);
    }

    /// <summary>
    /// The first two are outside the range of ports, 0 to 65535, and the third has an option that
    /// isn't known. The faulty argument is the last one in each case, which the check of the
    /// message relies on.
    /// </summary>
    [Theory]
    [InlineData("99999")]
    [InlineData("-1")]
    [InlineData("0", "alone.db", "--minor")]
    public async Task What_a_server_alone_cant_understand_it_says_in_a_few_words(params string[] arguments)
    {
        var how = new System.Diagnostics.ProcessStartInfo("dotnet", [typeof(GameServer).Assembly.Location, .. arguments])
        {
            RedirectStandardError = true,
            WorkingDirectory = m_Folder,
        };
        using var alone = System.Diagnostics.Process.Start(how)!;
        bool isOver = alone.WaitForExit(30_000);
        alone.Kill();
        Assert.True(isOver);
        Assert.Equal(1, alone.ExitCode);
        string said = await alone.StandardError.ReadToEndAsync();
        Assert.Contains(arguments[^1], said, StringComparison.Ordinal);
        // Lines of a .NET stack trace begin like this, so an exception that nobody caught would be
        // noticed here.
        Assert.DoesNotContain("   at ", said, StringComparison.Ordinal);
    }

    [Fact]
    public async Task Whoever_comes_through_another_program_is_sent_back_there()
    {
        using var http = new HttpClient();
        using var request = new HttpRequestMessage(HttpMethod.Get, m_Server.Url + "package.json");
        // The request still goes to the test server, but its Host header names another one, as
        // happens behind a proxy that passes the header on. The addresses in the package have to
        // follow the header.
        request.Headers.Host = "island.example";
        using var reply = await http.SendAsync(request);
        string package = await reply.Content.ReadAsStringAsync();
        Assert.All(
            [
                "\"HttpUrl\":\"http://island.example/\"",
                "\"SocketUrl\":\"ws://island.example/\"",
                "\"UpdatePrefixUri\":\"http://island.example/content/\"",
            ],
            each => Assert.Contains(each, package, StringComparison.Ordinal)
        );
    }

    /// <summary>
    /// The name appears in the list of a failed test and tells which request went through.
    /// </summary>
    private sealed record Attempt(string Name, C_MAP_MERGE_ITEM Request);

    /// <summary>
    /// The default secret makes the same channel the same account on each call, so entering again
    /// also ends the earlier connection of that account. The caller has to dispose the player.
    /// </summary>
    private async Task<TestPlayer> Enter(string channel)
    {
        var player = new TestPlayer(m_Server.Url, channel);
        Assert.Equal(200, await player.Login());
        await player.Connect();
        return player;
    }

    /// <summary>
    /// The order of the map is kept, and things whose Location isn't 1 are left out although the
    /// map lists them.
    /// </summary>
    private static List<ITEM> Living(S_MERGE_MAP_INFO map, int configId) =>
        [.. map.Items.Where(item => item.ConfigId == configId && item.Location == 1)];

    /// <summary>
    /// Builds a request with a single step and checks nothing, so the tests can also make merges
    /// that break the rules. Ids and kinds are copied from the given things, even from one that
    /// doesn't exist.
    /// </summary>
    private static C_MAP_MERGE_ITEM MergeOf(IEnumerable<ITEM> items, int product, COORD place)
    {
        var step = new C_MAP_MERGE_ITEM_PROCESS();
        step.MergeItems.AddRange(
            items.Select(item => new C_MAP_MERGE_ITEM_PROCESS_ORIGINAL
            {
                ItemId = item.ItemId,
                ConfigId = item.ConfigId,
                Type = 1,
            })
        );
        step.MergeResult.Add(
            new C_MAP_MERGE_PROCESS_RESULT
            {
                ConfigId = (uint)product,
                Type = 2,
                X = place.X,
                Y = place.Y,
            }
        );
        return new C_MAP_MERGE_ITEM
        {
            IsMerge5 = false,
            OperationCode = 7,
            Process = { step },
        };
    }
}
