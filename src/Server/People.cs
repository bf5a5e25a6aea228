using System.Buffers;

namespace Vantry.Server;

/// <summary>
/// Everybody on this server: players, neighbours, and the town, which holds what all players share. One player acts at a time, and may read and change
/// anybody, connected or not. Nobody waits for the disk to act: changes made while one commit is written go into the next. But answers are sent only
/// after their changes are on disk, and the changes of one action are written together, or not at all.
/// </summary>
internal sealed class People(PlayerDatabase? store = null)
{
    private const int c_TownId = 0;
    private const int c_MaxRecordBytes = 1 << 21;
    private const int c_MaxBytesFromOthers = c_MaxRecordBytes / 2;
    private const int c_RandomPlayers = 20;
    private const int c_UnusedSeconds = 600;
    private const int c_MaxRecordsRead = 200;
    private static readonly MessageParser<ShownData> s_ShownParser = ShownData.Parser.WithDiscardUnknownFields(true);
    private readonly Lock m_Turn = new();

    // First come, first served. With the lock alone, whoever sends one request after another would go ahead of all others.
    private readonly SemaphoreSlim m_Queue = new(1);
    private readonly Dictionary<int, CachedRecord> m_Cache = [];
    private readonly HashSet<int> m_MaybeChanged = [];
    private readonly HashSet<int> m_Peeked = [];
    private readonly Dictionary<int, PlayerConnection> m_Connected = [];

    // What is being done for many: see RunInBatches.
    private readonly HashSet<Func<People, bool>> m_RunningBatches = [];

    // Written anew for each record, because most are only compared.
    private readonly ArrayBufferWriter<byte> m_Record = new();
    private Commit m_Written = new();
    private Commit m_Next = new();
    private Task m_Writing = Task.CompletedTask;
    private int m_EvictedAt = World.Now;
    private int m_Read;

    /// <summary>For tests: a server with one player, and no disk.</summary>
    public People(Player player)
        : this() => m_Cache.Add(player.UserId, new CachedRecord([]) { Player = player });

    /// <summary>Somebody to change. Whoever was lost is nobody: a player without any data, of whom nothing is saved.</summary>
    public Player this[int id] => Find(id) ?? Nobody(id);

    /// <summary>
    /// Somebody to look at, or to send a message to. This is cheap, while everybody who is taken by number is compared and saved afterwards. Changes made
    /// to the player returned may be lost.
    /// </summary>
    public Player Peek(int id) => Find(id, isToChange: false) ?? Nobody(id);

    /// <summary>What lists show of somebody, as last saved. It may be called outside a player's turn, and keeps nothing in memory: meant for looking at many players.</summary>
    public Player ReadSaved(int id)
    {
        try
        {
            if (store?.Find(id) is not { } data)
            {
                return Nobody(id);
            }

            var shown = s_ShownParser.ParseFrom(data);
            // The largest memories, which no list shows.
            shown.Memories.Remove(nameof(HomeData));
            shown.Memories.Remove(nameof(ChatterData));
            return new(id, PlayerData.Parser.ParseFrom(shown.ToByteArray())) { People = this };
        }
        catch (Exception error) when (!PlayerDatabase.IsDiskError(error))
        {
            return Nobody(id);
        }
    }

    /// <summary>The town, like <see cref="ReadSaved"/>.</summary>
    public Player ReadSavedTown() => ReadSaved(c_TownId);

    /// <summary>Somebody to look at, like <see cref="Peek"/>, but null if the record would have to be read from the disk. It stays in memory no longer for that.</summary>
    public Player? PeekCached(int id)
    {
        if (!m_Cache.TryGetValue(id, out var known))
        {
            return null;
        }

        int usedAt = known.UsedAt;
        var player = Peek(id);
        known.UsedAt = usedAt;
        return player;
    }

    /// <summary>Holds what belongs to no single player: <c>people.Town.Get&lt;ClubsData&gt;()</c>.</summary>
    public Player Town => this[c_TownId];

    /// <summary>Holds what belongs to one club, and is saved apart from all others: <c>people.Club(id).Get&lt;ClubData&gt;()</c>.</summary>
    /// <param name="isToChange">False to look at it only: see <see cref="Peek"/>.</param>
    public Player Club(int id, bool isToChange = true) => isToChange ? this[-id] : Peek(-id);

    public Names Names { get; } = new(store?.Names() ?? []);

    /// <summary>The numbers of all clubs on disk.</summary>
    public int[] ClubIds => store?.ClubIds() ?? [];

    /// <summary>
    /// Some people whom a player may meet: the neighbours, connected players, and a few others who have a name. Only to look at: to change one, take
    /// the player by number.
    /// </summary>
    public IEnumerable<Player> SuggestedPlayers =>
        Neighbours
            .Ids.Concat(ConnectedIds)
            .Union(Names.Sample(c_RandomPlayers))
            .ToArray()
            .Select(Peek)
            .Where(static player => player.Data.NickName != "" || Neighbours.Contains(player.UserId));

    public int[] ConnectedIds => [.. m_Connected.Keys];

    public bool IsConnected(int id) => m_Connected.ContainsKey(id);

    /// <summary>Whether a player is connected, or a neighbour awake. No record is read for that.</summary>
    public bool IsOnline(int id) => Neighbours.Contains(id) ? Neighbours.IsOnline(id, World.Now) : IsConnected(id);

    /// <summary>How often records were let go. Until the next time, whoever has changed is in memory, and what was read of the others is still true.</summary>
    public int EvictionCount { get; private set; }

    /// <summary>Whether somebody is still there. This is cheap, too.</summary>
    public bool Has(int id) => m_Cache.ContainsKey(id) || Neighbours.Contains(id) || store?.Has(id) == true;

    /// <summary>Somebody whom a request names; null if there is nobody with this number.</summary>
    public Player? Find(int id, bool isToChange = true)
    {
        (isToChange ? m_MaybeChanged : m_Peeked).Add(id);
        if (!m_Cache.TryGetValue(id, out var known))
        {
            byte[]? data = store?.Find(id);
            if (data == null && (id == c_TownId || Neighbours.Contains(id) || id < c_TownId && isToChange))
            {
                data = Blank.ToByteArray();
            }

            if (data == null)
            {
                return null;
            }

            m_Cache.Add(id, known = new CachedRecord(data));
            m_Read++;
        }

        known.UsedAt = World.Now;
        try
        {
            known.Player ??= new Player(id, PlayerData.Parser.ParseFrom(known.Data)) { People = this, PutOffEvents = known.PutOffEvents };
        }
        catch (Exception error) when (!PlayerDatabase.IsDiskError(error))
        {
            // The others go on without this one. The record stays as it is.
            ServerLog.Write($"Player {id} can't be read", error);
            m_Cache.Remove(id);
            return null;
        }

        var player = known.Player;
        // Nobody begins a day because others act on him. A club of which only the number was asked for must stay empty.
        if (isToChange && (id == c_TownId || Neighbours.Contains(id)))
        {
            player.BeginDay();
        }

        if (Neighbours.Contains(id))
        {
            if (player.Data.RegisteredAt == 0)
            {
                // A neighbour grows from the first meeting on, so its time must be saved.
                m_MaybeChanged.Add(id);
            }

            Neighbours.Grow(player);
        }

        return player;
    }

    private static PlayerData Blank => new() { Level = 1, Setting = new User.USER_SETTING() };

    private Player Nobody(int id) => new(id, Blank) { People = this };

    /// <summary>Lets a player act. If the action is refused or can't be saved, none of its changes remain.</summary>
    /// <param name="act">The action. Its result must not change afterwards, because others act before it is sent.</param>
    /// <param name="isQuery">Whether the action only reads, and is done even if the disk can't be written.</param>
    /// <returns>The result, as soon as all changes that it depends on are on disk.</returns>
    public Task<T> RunTransaction<T>(int id, Func<Player, T> act, bool isQuery = false)
    {
        lock (m_Turn)
        {
            return SendWhenSaved(Execute(id, act), isQuery ? () => Execute(id, act, isKept: false) : null);
        }
    }

    /// <summary>Lets everything happen that is due for a player, and then answers the player's request.</summary>
    /// <param name="send">Queues the answer: after <see cref="Player.PushesBeforeReply"/>, and before <see cref="Player.Pushes"/>.</param>
    public async Task Answer<T>(int id, Func<Player, T> act, Action<Task<T>> send, bool isQuery)
    {
        await m_Queue.WaitAsync();
        try
        {
            AnswerNow(id, act, send, isQuery);
        }
        finally
        {
            m_Queue.Release();
        }
    }

    private void AnswerNow<T>(int id, Func<Player, T> act, Action<Task<T>> send, bool isQuery)
    {
        lock (m_Turn)
        {
            bool isDue = true;
            T ActInTime(Player player)
            {
                isDue = Feature.RunDueEvents(player);
                return act(player);
            }

            var outcome = Execute(id, ActInTime);
            if (outcome.IsFaulted && isDue)
            {
                // What happens by itself must neither cost the player the request, nor be undone and repeated with each one that is refused.
                List<IMessage> news = [];
                List<IMessage> pushes = [];
                RunEachDueEvent(id, news, pushes);
                outcome = Execute(id, player => act(Hear(player)));
                if (outcome.IsFaulted && news.Count + pushes.Count > 0)
                {
                    Hear(this[id]);
                }

                Player Hear(Player player)
                {
                    player.PushesBeforeReply.AddRange(news);
                    player.Pushes.AddRange(pushes);
                    return player;
                }
            }

            SendWhenSaved(
                outcome,
                isQuery
                    ? () => Execute(id, ActInTime, isKept: false) is { IsFaulted: false } told ? told : Execute(id, act, isKept: false)
                    : null,
                send
            );
        }
    }

    public void AddConnection(int id, PlayerConnection connection)
    {
        lock (m_Turn)
        {
            m_Connected[id] = connection;
        }
    }

    public void RemoveConnection(int id, PlayerConnection connection)
    {
        lock (m_Turn)
        {
            if (m_Connected.GetValueOrDefault(id) == connection)
            {
                m_Connected.Remove(id);
                RunTransaction(
                    id,
                    static player =>
                    {
                        Avatars.LeaveMap(player);
                        ElfHomes.CatchUp(player);
                        return player.Data.LastSeenAt = World.Now;
                    },
                    isQuery: true
                );
            }
        }
    }

    /// <summary>Lets features do what is to be done when the server starts. One that fails keeps nobody out.</summary>
    public async Task RunStartHandlers()
    {
        foreach (var open in Feature.StartHandlers)
        {
            await TryRunInBackground(people =>
            {
                open(people);
                return false;
            });
        }
    }

    /// <summary>Does something for many people: a little at once, and the rest in turns of its own, while others act.</summary>
    /// <param name="goOn">Does the next part, and tells whether something is left. That must show in people's data, because it may be interrupted.</param>
    public void RunInBatches(Func<People, bool> goOn)
    {
        if (!m_RunningBatches.Contains(goOn) && goOn(this))
        {
            m_RunningBatches.Add(goOn);
            Task.Run(async () =>
            {
                bool isOver = false;
                while (
                    await TryRunInBackground(people =>
                        !(isOver = !m_RunningBatches.Contains(goOn) || !goOn(people) && m_RunningBatches.Remove(goOn))
                    )
                ) { }

                lock (m_Turn)
                {
                    // It has failed. After its last part it may have begun anew by now.
                    _ = isOver || m_RunningBatches.Remove(goOn);
                }
            });
        }
    }

    // Does something that nobody has asked for, in a turn of its own. Returns false if it fails.
    private async Task<bool> TryRunInBackground(Func<People, bool> act)
    {
        try
        {
            Task<bool> turn;
            lock (m_Turn)
            {
                turn = SendWhenSaved(Execute(c_TownId, _ => act(this), isByItself: true), null);
            }

            return await turn;
        }
        catch (Exception error)
        {
            ServerLog.Write("What happens by itself is put off", error);
            return false;
        }
    }

    /// <summary>Ends when all changes are on disk. What is done for many goes on when it is asked for again.</summary>
    public Task Flush()
    {
        lock (m_Turn)
        {
            m_RunningBatches.Clear();
            return m_Writing;
        }
    }

    // The latest commit with changes of anybody this action has read. Commits end in order, and if one fails, all later ones fail too.
    private Commit? LatestCommitRead =>
        new[] { m_Next, m_Written }.FirstOrDefault(commit => m_MaybeChanged.Concat(m_Peeked).Any(commit.Changes.ContainsKey));

    // Lets each due event happen in a turn of its own. One that fails is undone and put off. What the others tell the player is collected.
    private void RunEachDueEvent(int id, List<IMessage> news, List<IMessage> pushes)
    {
        for (int next = 0; next < Feature.DueEvents.Count; )
        {
            DueEvent? due = null;
            var turn = Execute(
                id,
                player =>
                {
                    while (due == null && next < Feature.DueEvents.Count)
                    {
                        due = Feature.DueEvents[next++] is var each && each.IsDue(player) ? each : null;
                    }

                    due?.CatchUp(player);
                    return player;
                },
                isByItself: true
            );
            if (turn.IsCompletedSuccessfully)
            {
                news.AddRange(turn.Result.PushesBeforeReply);
                pushes.AddRange(turn.Result.Pushes);
                turn.Result.PushesBeforeReply.Clear();
                turn.Result.Pushes.Clear();
                SendWhenSaved(turn, null);
            }
            else if (due != null)
            {
                ServerLog.Write($"Player {id}: what {due.Name} does by itself is put off", turn.Exception!.InnerException!);
                m_Cache[id].PutOffEvents[due] = World.Now;
            }
            else
            {
                // The player's record can't be read at all, as the request will say.
                return;
            }
        }
    }

    // Sends what an action says to people, and returns its outcome as soon as all changes that it depends on are on disk.
    private Task<T> SendWhenSaved<T>(Task<T> outcome, Func<Task<T>>? askAgain, Action<Task<T>>? send = null)
    {
        var seen = LatestCommitRead;
        if (askAgain != null)
        {
            // If saving fails, the question is asked again without keeping changes, so the player can still look around. Due events happen again later.
            seen?.Queries.Add(() => outcome = askAgain());
        }

        var told = Await();
        Player[] all = [.. m_MaybeChanged.Union(m_Peeked).Select(met => m_Cache.GetValueOrDefault(met)?.Player).OfType<Player>()];
        SendWhenSaved(all, static player => player.PushesBeforeReply, seen);
        send?.Invoke(told);
        SendWhenSaved(all, static player => player.Pushes, seen);
        return told;

        async Task<T> Await()
        {
            try
            {
                await (seen?.End.Task ?? Task.CompletedTask);
            }
            catch (Exception error) when (askAgain != null && PlayerDatabase.IsDiskError(error)) { }

            return await outcome;
        }
    }

    private Task<T> Execute<T>(int id, Func<Player, T> act, bool isKept = true, bool isByItself = false)
    {
        m_MaybeChanged.Clear();
        m_Peeked.Clear();
        EvictUnchanged();
        try
        {
            var player = Find(id) ?? throw new Refused(Refusal.Mismatch, $"There is nobody {id}.");
            if (id > c_TownId)
            {
                player.BeginDay();
            }

            var result = act(player);
            if (isKept)
            {
                CollectChanges(id, isByItself);
            }
            else
            {
                Rollback();
            }

            return Task.FromResult(result);
        }
        catch (Exception error)
        {
            Rollback();
            return Task.FromException<T>(error);
        }
    }

    /// <param name="acting">Who acts. The records of all others may only be filled up to half, so that they keep room for themselves.</param>
    /// <param name="isByItself">Whether nobody did it. Then it must not fail because somebody's record is full.</param>
    private void CollectChanges(int acting, bool isByItself)
    {
        List<(int Id, CachedRecord Known, byte[] Data)> changed = [];
        foreach (int id in m_MaybeChanged.Where(m_Cache.ContainsKey))
        {
            var known = m_Cache[id];
            m_Record.ResetWrittenCount();
            known.Player!.GetSaveData().WriteTo(m_Record);
            var data = m_Record.WrittenSpan;
            // Limits the size of a record, so that no player can fill the disk. A record that is already larger may change, but not grow.
            Refused.Unless(
                isByItself
                    || id <= Neighbours.LastId
                    || data.Length <= Math.Max(id == acting ? c_MaxRecordBytes : c_MaxBytesFromOthers, known.Data.Length),
                Refusal.NotNow,
                $"Too much is remembered of {id}."
            );
            if (!data.SequenceEqual(known.Data))
            {
                changed.Add((id, known, data.ToArray()));
            }
        }

        foreach (var (id, known, data) in changed)
        {
            m_Next.Changes[id] = known.Data = data;
            known.IsChanged = true;
            Names.Learn(id, known.Player!.Data.NickName);
        }

        if (m_Next.Changes.Count > 0 && m_Writing.IsCompleted)
        {
            m_Writing = Task.Run(Write);
        }
    }

    // Undoes an action that was refused: everybody it may have changed is restored as the last successful action left them.
    private void Rollback()
    {
        foreach (int met in m_MaybeChanged)
        {
            if (m_Cache.TryGetValue(met, out var known))
            {
                known.Player = null;
            }
        }

        foreach (var seen in m_Peeked.Select(id => m_Cache.GetValueOrDefault(id)?.Player).OfType<Player>())
        {
            seen.PushesBeforeReply.Clear();
            seen.Pushes.Clear();
        }
    }

    private void Write()
    {
        while (true)
        {
            lock (m_Turn)
            {
                m_Written = m_Next;
                m_Next = new Commit();
                EvictUnused();
                if (m_Written.Changes.Count == 0)
                {
                    m_Writing = Task.CompletedTask;
                    return;
                }
            }

            try
            {
                store!.Write(m_Written.Changes);
                m_Written.End.SetResult();
            }
            catch (Exception error)
            {
                ServerLog.Write($"{m_Written.Changes.Count} players weren't written: {error.Message}");
                lock (m_Turn)
                {
                    // Actions since then were based on changes that are lost now, so they are dropped too.
                    Commit[] lost = [m_Written, m_Next];
                    m_Written = new Commit();
                    m_Next = new Commit();
                    m_Cache.Clear();
                    EvictionCount++;
                    foreach (var commit in lost)
                    {
                        commit.Queries.ForEach(static ask => ask());
                        commit.End.SetException(error);
                    }
                }
            }
        }
    }

    // Lets go of records that nobody has used for a while. They are read from the disk when they are needed again.
    private void EvictUnused()
    {
        int now = World.Now;
        if (now - m_EvictedAt is >= 0 and < c_UnusedSeconds)
        {
            return;
        }

        m_EvictedAt = now;
        EvictionCount++;
        foreach (var (id, known) in m_Cache)
        {
            if (known.UsedAt < now - c_UnusedSeconds && !m_Written.Changes.ContainsKey(id))
            {
                m_Cache.Remove(id);
            }
        }
    }

    // However many players somebody looks at, only a few of them stay in memory. Clubs do, because most questions about people look for theirs.
    private void EvictUnchanged()
    {
        if (store == null || m_Read < c_MaxRecordsRead)
        {
            return;
        }

        m_Read = 0;
        foreach (var (id, known) in m_Cache)
        {
            if (!known.IsChanged && !m_Connected.ContainsKey(id) && id > Neighbours.LastId)
            {
                m_Cache.Remove(id);
            }
        }
    }

    private void SendWhenSaved(Player[] all, Func<Player, List<IMessage>> messages, Commit? seen)
    {
        foreach (var player in all)
        {
            var waiting = messages(player);
            // Players who aren't connected are told everything at their next login.
            if (m_Connected.TryGetValue(player.UserId, out var connection))
            {
                waiting.ForEach(push => connection.Push(push, seen?.End.Task ?? Task.CompletedTask));
            }

            waiting.Clear();
        }
    }

    /// <param name="data">The record after the last action that succeeded.</param>
    private sealed class CachedRecord(byte[] data)
    {
        public byte[] Data { get; set; } = data;

        public int UsedAt { get; set; }

        /// <summary>Whether it has changed since it was read from the disk.</summary>
        public bool IsChanged { get; set; }

        public Dictionary<DueEvent, int> PutOffEvents { get; } = [];

        /// <summary>Null after a refused action, until the player is needed again.</summary>
        public Player? Player { get; set; }
    }

    /// <summary>Changes that are written to disk together.</summary>
    private sealed class Commit
    {
        public Dictionary<int, byte[]> Changes { get; } = [];

        /// <summary>Repeats the questions whose answers were based on this commit, if it is lost.</summary>
        public List<Action> Queries { get; } = [];

        public TaskCompletionSource End { get; } = new(TaskCreationOptions.RunContinuationsAsynchronously);
    }
}
