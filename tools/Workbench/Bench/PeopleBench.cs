/*
 * Starts a server process on a temporary database, lets 200 simulated players act at once and
 * prints its speed, delays and processor time. The database is filled and closed before the server
 * opens it. After a warm-up, Measure runs with moves, with chat and trade, and with moves beside
 * searches or disk writes. Then the server is killed repeatedly during moves, and each
 * SimulatedPlayer compares its item's saved position with the last confirmed one at its next
 * login. The same player objects must be kept throughout, because they remember that position.
 */
using System.Collections.Concurrent;
using System.Diagnostics;
using Activity;
using CommonMap;
using GameExpand;
using Google.Protobuf;
using Merge;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Workbench;

/// <summary>Measures two hundred players on a server in another process, and checks that confirmed actions survive when that process is killed.</summary>
internal static class PeopleBench
{
    /// <summary>
    /// Must be even, because FriendOf pairs the ids 1 and 2, 3 and 4 and so on. Two of the printed
    /// labels contain the number as text.
    /// </summary>
    private const int c_Players = 200;
    private const int c_Kills = 5;
    private const int c_BufferBytes = 1 << 20;
    private const int c_Level = 25;
    private const int c_CrowdSize = 100_000;
    /// <summary>
    /// Must stay clear of the ids that the database gives to players who log in, or the crowd would
    /// overwrite them.
    /// </summary>
    private const int c_FirstCrowdId = 2_000_000;
    private const int c_SearchingPlayers = 20;
    /// <summary>
    /// Searches pause this long after each reply. Ask in ChatAndTrade waits a random time of up to
    /// twice as long, so this is its average.
    /// </summary>
    private const int c_PauseMilliseconds = 500;
    private static readonly TimeSpan s_MeasuringTime = TimeSpan.FromSeconds(5);

    public static void Run(long _) => Run().GetAwaiter().GetResult();

    private static async Task Run()
    {
        // This process needs the tables too, for creating the players and for the interval between
        // chat messages.
        World.Load(ContentFolder.Path);
        string folder = Directory.CreateTempSubdirectory("vantry-bench").FullName;
        CreatePlayers(folder);
        var server = await ServerProcess.Start(folder);
        try
        {
            SimulatedPlayer[] all = [.. Enumerable.Range(0, c_Players).Select(static i => new SimulatedPlayer(NameOf(i)))];
            await Parallel.ForEachAsync(all, async (walker, _) => await walker.Login(server.Url));
            // The first second isn't measured, because the server has just started.
            await Task.WhenAll(all.Select(static walker => walker.MoveItem(TimeSpan.FromSeconds(1), [])));
            await Measure(server, all, "200 players at once");
            await MeasureSearches(server, all);
            await Measure(
                server,
                all,
                "200 who chat, visit and trade",
                static (walker, times) => walker.ChatAndTrade(s_MeasuringTime, times),
                "100 ms"
            );
            // The writer is cancelled and awaited here, so that its load doesn't reach into the
            // kills and its file is closed before the folder is deleted.
            using (var end = new CancellationTokenSource())
            {
                var noise = Task.Run(() => WriteUntilCancelled(Path.Combine(folder, "noise"), end.Token));
                await Measure(server, all, "while others write to the disk");
                await end.CancelAsync();
                await noise;
            }

            int confirmed = 0;
            int lost = 0;
            for (int i = 0; i < c_Kills; i++)
            {
                // A minute is just an upper limit, since the kill ends the walks after 0.5 to 1.5
                // seconds. ToArray starts them all now; a lazy query wouldn't start them until
                // WhenAll, after the kill.
                var walks = all.Select(static walker => walker.MoveItem(TimeSpan.FromMinutes(1), [])).ToArray();
                await Task.Delay(Random.Shared.Next(500, 1500));
                server.Kill();
                // Each walk ends when its connection breaks and returns the steps that were
                // confirmed until then.
                confirmed += (await Task.WhenAll(walks)).Sum();
                // Uses the same folder, so the new process has to restore the players from what
                // the killed one had stored.
                server = await ServerProcess.Start(folder);
                await Parallel.ForEachAsync(
                    all,
                    async (walker, _) =>
                    {
                        if (!await walker.Login(server.Url))
                        {
                            // Logins run in parallel, so a plain increment could lose counts. A
                            // player who loses steps after two kills counts twice.
                            Interlocked.Increment(ref lost);
                        }
                    }
                );
            }

            BenchCommand.Print($"killed {c_Kills} times", $"{confirmed} actions were confirmed, {lost} players have lost some");
        }
        finally
        {
            // Comes before the deletion, because the server works on the database in this folder.
            server.Kill();
            Directory.Delete(folder, recursive: true);
        }
    }

    private static string NameOf(int player) => $"bench{player}";

    // Players are friends in pairs, in the order in which they were created.
    private static int FriendOf(int id) => id % 2 == 0 ? id - 1 : id + 1;

    // Gives every player a fully discovered island, so that the server has much data to store.
    private static void CreatePlayers(string folder)
    {
        // Disposed at the end of this method, so the file is closed before the server process
        // opens it.
        using var store = new PlayerDatabase(Path.Combine(folder, "server.db"));
        // One player serves as the template for all accounts; nothing but the friend differs
        // between them.
        var player = new Player(0, World.NewPlayerData());
        foreach (var area in World.Tables.DTFogArea.DataList.Where(static area => area.UnlockCondition == Condition.Power))
        {
            player.Island.OpenArea(area.Id, []);
        }

        // The level opens everything, and the bag has an item for every wish of the stalls.
        player.Data.Level = c_Level;
        player.Data.NickName = "Ada";
        foreach (
            var wish in World.Tables.DTSocialProduct.DataList.Where(static row =>
                World.Tables.GetConfigIdType(row.ItemID) == ConfigIdType.ItemId
            )
        )
        {
            player
                .Get<BagData>()
                .Things.Add(
                    new PackedData
                    {
                        Item = new ITEM { ItemId = player.NewId(), ConfigId = (uint)wish.ItemID },
                    }
                );
        }

        byte[] data = [];
        // Login creates the account and gives its id. The accounts are handled one after the other
        // and each is turned into bytes at once, so the shared template can be changed for the
        // next.
        store.Write(
            Enumerable
                .Range(0, c_Players)
                .Select(i => store.Login(NameOf(i), TestPlayer.Secret))
                .ToDictionary(
                    static id => id,
                    id =>
                    {
                        var ties = player.Get<FriendsData>().Ties;
                        ties.Clear();
                        ties[FriendOf(id)] = new TieData { Since = 1 };
                        // Also keeps the bytes of the last player, whose size is printed below.
                        return data = player.GetSaveData().ToByteArray();
                    }
                )
        );
        // The names use id * 7919 % 100000. As 7919 shares no factor with 100000, consecutive ids
        // get each number from 0 to 99999 once, in scattered order: id 2000000 gives 0 and id
        // 2000001 gives 7919. The product exceeds an int, hence the long factor.
        AddCrowd(store);
        BenchCommand.Print("remembered of each player", $"{data.Length / 1024} KB");
    }

    // Adds many players who have logged in once and chosen a name.
    private static void AddCrowd(PlayerDatabase store) =>
        store.Write(
            Enumerable
                .Range(c_FirstCrowdId, c_CrowdSize)
                .ToDictionary(
                    static id => id,
                    static id =>
                        new PlayerData
                        {
                            NickName = $"Islander{id * 7919L % c_CrowdSize}",
                            Level = 1,
                            Setting = new User.USER_SETTING(),
                        }.ToByteArray()
                )
        );

    private static async Task MeasureSearches(ServerProcess server, SimulatedPlayer[] all)
    {
        using var end = new CancellationTokenSource();
        ConcurrentBag<double> times = [];
        // ToArray starts all searches before the measurement begins. They run beside the moves and
        // use accounts of their own.
        var searching = Enumerable
            .Range(0, c_SearchingPlayers)
            .Select(async i =>
            {
                using var player = new TestPlayer(server.Url, $"searching{i}");
                await player.Login();
                await player.Connect();
                while (!end.IsCancellationRequested)
                {
                    long asked = Stopwatch.GetTimestamp();
                    var found = (
                        await player.Ask<S_FRIEND_SEARCH_LIST>(
                            new C_FRIEND_SEARCH_LIST { SearchContent = $"{Random.Shared.Next(c_CrowdSize)}" }
                        )
                    )
                        .Reply!
                        .UserList;
                    // Each number that can be searched for occurs in a name of the crowd, so an
                    // empty result means that the search doesn't work. The exception surfaces when
                    // the searches are awaited.
                    times.Add(
                        found.Count > 0
                            ? Stopwatch.GetElapsedTime(asked).TotalMilliseconds
                            : throw new InvalidOperationException("Nobody was found.")
                    );
                    await Task.Delay(c_PauseMilliseconds);
                }
            })
            .ToArray();
        await Measure(server, all, $"while {c_SearchingPlayers} search {c_CrowdSize:N0} names");
        // Ends the loops after their current search and pause. They are awaited next, so that the
        // times are complete before they are printed.
        await end.CancelAsync();
        await Task.WhenAll(searching);
        // The pause of half a second limits 20 players to about 40 searches a second, so this
        // number shows the load and the median shows the speed.
        BenchCommand.Print(
            "their searches",
            $"{times.Count / s_MeasuringTime.TotalSeconds:0} a second, half within {times.Order().ElementAt(times.Count / 2):0} ms"
        );
    }

    /// <summary>
    /// Runs the action for all players at once and prints the figures from the times they add. The
    /// budget is printed for comparison and isn't checked.
    /// </summary>
    private static async Task Measure(
        ServerProcess server,
        SimulatedPlayer[] all,
        string what,
        Func<SimulatedPlayer, ConcurrentBag<double>, Task>? act = null,
        string budget = "2000, 100 ms"
    )
    {
        ConcurrentBag<double> times = [];
        act ??= static (walker, times) => walker.MoveItem(s_MeasuringTime, times);
        var before = server.Process.TotalProcessorTime;
        await Task.WhenAll(all.Select(walker => act(walker, times)));
        // Processor time of the whole server divided by the actions in times. Work for the
        // searches, which run at the same time but aren't counted here, is included.
        double work = (server.Process.TotalProcessorTime - before).TotalMilliseconds / times.Count;
        // Percentiles are read by index from the sorted times: of 1000 values, number 500 is the
        // median and number 990 the limit for 99 of 100.
        double[] sorted = [.. times.Order()];
        BenchCommand.Print(
            what,
            $"{sorted.Length / s_MeasuringTime.TotalSeconds:0} actions a second, half within {sorted[sorted.Length / 2]:0} ms, "
                + $"99 of 100 within {sorted[sorted.Length * 99 / 100]:0} ms, {work:0.00} ms of work each; budget {budget}"
        );
    }

    private static void WriteUntilCancelled(string file, CancellationToken end)
    {
        byte[] bytes = new byte[c_BufferBytes];
        // Checked between files, so a file that has been started is still written to its full 16
        // MB. FileMode.Create empties it for each round.
        while (!end.IsCancellationRequested)
        {
            using var stream = new FileStream(file, FileMode.Create);
            for (int i = 0; i < 16; i++)
            {
                stream.Write(bytes);
                // Forces the data through the system's cache to the disk, where it competes with
                // the writes of the server.
                stream.Flush(true);
            }
        }
    }

    /// <summary>A server process that can be killed separately.</summary>
    private sealed record ServerProcess(Process Process, string Url)
    {
        public static async Task<ServerProcess> Start(string folder)
        {
            var how = new ProcessStartInfo("dotnet", [typeof(GameServer).Assembly.Location, "0", Path.Combine(folder, "server.db")])
            {
                RedirectStandardOutput = true,
            };
            var process = Process.Start(how)!;
            // Waits until the server has printed its first line, whose last word is its address.
            // The line is null if the process ends without printing any.
            string line = await process.StandardOutput.ReadLineAsync() ?? throw new IOException("The server doesn't start.");
            return new ServerProcess(process, line.Split(' ')[^1]);
        }

        public void Kill()
        {
            // Ends the process without giving it a chance to store anything more. Waiting for the
            // exit makes sure that it has let go of the database before a new server opens it.
            Process.Kill();
            Process.WaitForExit();
            Process.Dispose();
        }
    }

    /// <summary>A player who carries an item from place to place. Its position tells how many steps were saved.</summary>
    private sealed class SimulatedPlayer(string channel)
    {
        /// <summary>
        /// Before steps 0, 5, 10 and so on, MoveItem also looks up the friend, which counts as an
        /// action of its own but not as a step.
        /// </summary>
        private const int c_StepsPerLookup = 5;
        private TestPlayer? m_Player;
        /// <summary>
        /// The places the item visits in a circle, beginning with its own. They are chosen at the
        /// first login and kept, so that an index means the same place after a restart.
        /// </summary>
        private COORD[] m_Places = [];
        private string m_Thing = "";
        /// <summary>
        /// Index in m_Places of the last position that the server confirmed.
        /// </summary>
        private int m_PlaceIndex;

        /// <summary>Logs in. Returns false if the item is neither at its last confirmed position nor at the requested one.</summary>
        public async Task<bool> Login(string url)
        {
            m_Player?.Dispose();
            m_Player = new TestPlayer(url, channel);
            await m_Player.Login();
            await m_Player.Connect();
            var map = (await m_Player.Ask<S_MERGE_MAP_INFO>(new C_MERGE_MAP_INFO())).Reply!;
            if (m_Places.Length > 0)
            {
                var coord = map.Items.First(item => item.ItemId == m_Thing).Coord;
                // Gives -1 if the item lies on none of its places, which then counts as lost.
                int at = Array.FindIndex(m_Places, place => place.Equals(coord));
                int last = m_PlaceIndex;
                m_PlaceIndex = at;
                // The next place is right as well, because the server may have stored a step whose
                // reply was cut off by the kill. With 10 places and a last index of 9, both 9 and
                // 0 are accepted.
                return at == last || at == (last + 1) % m_Places.Length;
            }

            // Items can cover several cells, so the whole footprint is taken and not just the
            // coordinate.
            var taken = map
                .Items.Where(static item => item.Coord != null)
                .SelectMany(static item => Board.FootprintOf(item).Cells)
                .ToHashSet();
            // An item of a single cell fits on any free tile, so the moves don't depend on
            // neighbouring tiles.
            var thing = map.Items.First(static item => item.Location == ItemLocation.OnLand && Board.FootprintOf(item).Cells.Count() == 1);
            m_Thing = thing.ItemId;
            m_Places =
            [
                thing.Coord,
                .. map
                    .Map.Where(tile => tile.Status == 1 && !taken.Contains((tile.X ?? 0, tile.Y ?? 0)))
                    .Select(static tile => new COORD { X = tile.X, Y = tile.Y }),
            ];
            return true;
        }

        /// <summary>Chats, visits a friend and, while the market is open, sells at the friend's stall, with an action every half second.</summary>
        public async Task ChatAndTrade(TimeSpan time, ConcurrentBag<double> times)
        {
            long start = Stopwatch.GetTimestamp();
            int friend = FriendOf(m_Player!.UserId);
            async Task<TReply> Ask<TReply>(IMessage request)
                where TReply : class, IMessage<TReply>, new()
            {
                // The pause comes before the clock is read, so it isn't part of the measured time.
                await Task.Delay(Random.Shared.Next(2 * c_PauseMilliseconds));
                long asked = Stopwatch.GetTimestamp();
                var (reply, error) = await m_Player.Ask<TReply>(request);
                times.Add(Stopwatch.GetElapsedTime(asked).TotalMilliseconds);
                // A refusal ends the bench, because the prepared players should be able to do all
                // of this.
                return reply ?? throw new InvalidOperationException($"{channel} may not {request.Descriptor.Name}: {error}");
            }

            // Only once, because there is a pause between messages to everybody.
            await Ask<S_WORLD_CHAT>(new C_WORLD_CHAT { Message = "Is the kettle on?" });
            TimeSpan? spoke = null;
            // Checked once a round, so the last round may end after the given time.
            while (Stopwatch.GetElapsedTime(start) < time)
            {
                var now = Stopwatch.GetElapsedTime(start);
                // Speaks in the first round and then not before the interval of the tables has
                // passed.
                if (spoke is not { } last || (now - last).TotalSeconds > World.Tables.DTGlobalConstant.Data.FriendSpeakInterval)
                {
                    await Ask<S_FRIEND_CHAT>(new C_FRIEND_CHAT { FriendUserId = friend, Message = "I'm coming over." });
                    // Read again after the reply, so the interval counts from the answer and the
                    // next message can't come too early.
                    spoke = Stopwatch.GetElapsedTime(start);
                }

                await Ask<S_FRIEND_MAP>(new C_FRIEND_MAP { FriendUserId = friend, MapId = Map.Island });
                var stall = await Ask<S_ACTIVITY_SOCIAL_MERCHANT_INFO>(new C_ACTIVITY_SOCIAL_MERCHANT_INFO { MerchantUserId = friend });
                // Sells if the preview is over and the player has something that the stall wants;
                // otherwise the round ends without a sale.
                if (stall.PreviewEndTime <= World.Now && stall.ProductList.FirstOrDefault(static wish => wish.HaveCount > 0) is { } wanted)
                {
                    await Ask<S_ACTIVITY_SOCIAL_MERCHANT_SELL>(
                        new C_ACTIVITY_SOCIAL_MERCHANT_SELL
                        {
                            MerchantUserId = friend,
                            ProductId = wanted.ProductId,
                            Count = 1,
                        }
                    );
                }
            }
        }

        /// <summary>Returns the number of confirmed steps.</summary>
        public async Task<int> MoveItem(TimeSpan time, ConcurrentBag<double> times)
        {
            long start = Stopwatch.GetTimestamp();
            int steps = 0;
            while (Stopwatch.GetElapsedTime(start) < time)
            {
                int next = (m_PlaceIndex + 1) % m_Places.Length;
                long asked = Stopwatch.GetTimestamp();
                try
                {
                    if (steps % c_StepsPerLookup == 0)
                    {
                        await m_Player!.Ask<S_USER_DETAIL_INFO>(new C_USER_DETAIL_INFO { TargetUserId = FriendOf(m_Player.UserId) });
                        times.Add(Stopwatch.GetElapsedTime(asked).TotalMilliseconds);
                        // Starts the clock again, so that the step's time doesn't include the
                        // lookup.
                        asked = Stopwatch.GetTimestamp();
                    }

                    int error = (
                        await m_Player!.Ask<S_MERGE_ITEM_MOVE>(
                            new C_MERGE_ITEM_MOVE
                            {
                                MoveItem = new C_MERGE_ITEM_MOVE_ITEM { BeforeCoord = m_Places[m_PlaceIndex], AfterCoord = m_Places[next] },
                            }
                        )
                    ).Error;
                    if (error != 0)
                    {
                        // Not caught by the filter below, so a refused step ends the bench, while
                        // a broken connection just ends the walk.
                        throw new InvalidOperationException($"{channel} can't take a step: {error}");
                    }
                }
                catch (Exception error) when (error is IOException or System.Net.WebSockets.WebSocketException)
                {
                    // Expected when the server is killed. The step under way isn't counted and
                    // m_PlaceIndex stays, which is why Login also accepts the place after it.
                    return steps;
                }

                times.Add(Stopwatch.GetElapsedTime(asked).TotalMilliseconds);
                // Changed only after the server has confirmed the step, since Login relies on this
                // index to find lost steps.
                m_PlaceIndex = next;
                steps++;
            }

            return steps;
        }
    }
}
