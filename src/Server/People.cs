using System.Buffers;
using System.Collections.Concurrent;

namespace Vantry.Server;

/// <summary>
/// Everybody on this server: players, neighbours, and the town, which holds what all players share. One player acts at a time, and may read and change
/// all others, connected or not. Actions don't wait for the disk: changes made while one commit is written go into the next. But answers are sent only
/// after their changes are on disk, and the changes of one action are written together, or not at all.
/// </summary>
internal sealed class People(PlayerDatabase? store = null)
{
    private const int c_TownId = 0;
    private readonly Lock m_Turn = new();
    private readonly Dictionary<int, CachedRecord> m_Cache = [];

    // Whom the present action has taken to change, and whom to look at.
    private readonly HashSet<int> m_MaybeChanged = [];
    private readonly HashSet<int> m_Peeked = [];

    // Reused for each record, because most are only compared and not kept.
    private readonly ArrayBufferWriter<byte> m_Record = new();

    // What is being written, and what has changed since that began.
    private Commit m_CurrentCommit = new();
    private Commit m_NextCommit = new();
    private Task m_WriteTask = Task.CompletedTask;

    /// <summary>For tests: a server with one player, and no disk.</summary>
    public People(Player player)
        : this() => m_Cache.Add(player.UserId, new CachedRecord([]) { Player = player });

    /// <summary>Somebody to change. If there is no record, or it can't be read, this is a player without data, of whom nothing is saved.</summary>
    public Player this[int id] => Find(id) ?? EmptyPlayer(id);

    /// <summary>
    /// Somebody to look at, or to send a message to. This is cheap, while everybody who is taken by number is compared and saved afterwards. Changes made
    /// to the player returned may be lost.
    /// </summary>
    public Player Peek(int id) => Find(id, isToChange: false) ?? EmptyPlayer(id);

    /// <summary>Holds what belongs to no single player: <c>people.Town.Get&lt;ClubsData&gt;()</c>.</summary>
    public Player Town => this[c_TownId];

    /// <summary>Holds what belongs to one club, and is saved apart from all others: <c>people.Club(id).Get&lt;ClubData&gt;()</c>.</summary>
    /// <param name="isToChange">False to look at it only: see <see cref="Peek"/>.</param>
    public Player Club(int id, bool isToChange = true) => isToChange ? this[-id] : Peek(-id);

    /// <summary>The numbers of all clubs on disk.</summary>
    public int[] ClubIds => store?.ClubIds() ?? [];

    /// <summary>All players whose records can be read. Only to look at: to change one, take the player by number.</summary>
    public IEnumerable<Player> Players => (store?.PlayerIds() ?? []).Select(id => Find(id, isToChange: false)).OfType<Player>();

    /// <summary>The people whom a player may meet: the neighbours, and the players who have a name. Only to look at, too.</summary>
    public IEnumerable<Player> SuggestedPlayers =>
        Neighbours.Ids.Select(Peek).Concat(Players.Where(static player => player.Data.NickName != ""));

    /// <summary>The connections of players, by the players' numbers.</summary>
    public ConcurrentDictionary<int, PlayerConnection> Connected { get; } = [];

    public bool IsConnected(int id) => Connected.ContainsKey(id);

    /// <summary>Whether a player is connected, or a neighbour awake. No record is read for that.</summary>
    public bool IsOnline(int id) => Neighbours.Contains(id) ? Neighbours.IsOnline(id, World.Now) : IsConnected(id);

    /// <summary>Whether somebody is still there. No record is read for that, either.</summary>
    public bool Has(int id) => m_Cache.ContainsKey(id) || Neighbours.Contains(id) || store?.Has(id) == true;

    /// <summary>Somebody whom a request names; null if there is nobody with this number.</summary>
    public Player? Find(int id, bool isToChange = true)
    {
        (isToChange ? m_MaybeChanged : m_Peeked).Add(id);
        if (!m_Cache.TryGetValue(id, out var known))
        {
            byte[]? data = store?.Find(id);
            if (data == null)
            {
                // The town, neighbours and new clubs begin without a record.
                if (id != c_TownId && !Neighbours.Contains(id) && !(id < c_TownId && isToChange))
                {
                    return null;
                }

                data = EmptyData.ToByteArray();
            }

            m_Cache.Add(id, known = new CachedRecord(data));
        }

        try
        {
            known.Player ??= new Player(id, PlayerData.Parser.ParseFrom(known.Data)) { People = this, PutOffEvents = known.PutOffEvents };
        }
        catch (Exception error) when (!PlayerDatabase.IsDiskError(error))
        {
            // The server goes on without this player. The record stays on disk as it is.
            ServerLog.Write($"Player {id} can't be read", error);
            m_Cache.Remove(id);
            return null;
        }

        var player = known.Player;
        // A player's day begins only with the player's own actions, not when others change the player. A club that was only looked up must stay empty.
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

    private static PlayerData EmptyData => new() { Level = 1, Setting = new User.USER_SETTING() };

    private Player EmptyPlayer(int id) => new(id, EmptyData) { People = this };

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
    public void Answer<T>(int id, Func<Player, T> act, Action<Task<T>> send, bool isQuery)
    {
        lock (m_Turn)
        {
            // It stays true if a due event fails.
            bool isDue = true;
            T ActInTime(Player player)
            {
                isDue = Feature.RunDueEvents(player);
                return act(player);
            }

            var outcome = Execute(id, ActInTime);
            if (outcome.IsFaulted && isDue)
            {
                // The request or a due event has failed. Due events get transactions of their own, so that a failing one doesn't fail the request, and a
                // refused request doesn't undo them.
                List<IMessage> pushesBeforeReply = [];
                List<IMessage> pushes = [];
                RunEachDueEvent(id, pushesBeforeReply, pushes);
                outcome = Execute(id, player => act(AddPushes(player)));
                if (outcome.IsFaulted && pushesBeforeReply.Count + pushes.Count > 0)
                {
                    AddPushes(this[id]);
                }

                Player AddPushes(Player player)
                {
                    player.PushesBeforeReply.AddRange(pushesBeforeReply);
                    player.Pushes.AddRange(pushes);
                    return player;
                }
            }

            SendWhenSaved(outcome, isQuery ? Retry : null, send);

            Task<T> Retry()
            {
                var withDueEvents = Execute(id, ActInTime, isKept: false);
                return withDueEvents.IsFaulted ? Execute(id, act, isKept: false) : withDueEvents;
            }
        }
    }

    /// <summary>Registers a player's only connection, and ends the one before.</summary>
    public void AddConnection(int id, PlayerConnection connection)
    {
        PlayerConnection? before;
        lock (m_Turn)
        {
            before = Connected.GetValueOrDefault(id);
            Connected[id] = connection;
        }

        // Not within the lock, because what waits for the end may go on in this thread.
        before?.End();
    }

    public void RemoveConnection(int id, PlayerConnection connection)
    {
        lock (m_Turn)
        {
            if (Connected.GetValueOrDefault(id) == connection)
            {
                Connected.Remove(id, out _);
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

    /// <summary>Lets features do what is to be done when the server starts. If one fails, the server starts all the same.</summary>
    public async Task RunStartHandlers()
    {
        foreach (var start in Feature.StartHandlers)
        {
            try
            {
                await RunTransaction(
                    c_TownId,
                    _ =>
                    {
                        start(this);
                        return true;
                    }
                );
            }
            catch (Exception error)
            {
                ServerLog.Write("What is to be done when the server starts is put off", error);
            }
        }
    }

    /// <summary>Completes when all changes are on disk.</summary>
    public Task Flush()
    {
        lock (m_Turn)
        {
            return m_WriteTask;
        }
    }

    // The latest commit with changes of anybody this action has read. Commits end in order, and if one fails, all later ones fail too.
    private Commit? LatestCommitRead =>
        new[] { m_NextCommit, m_CurrentCommit }.FirstOrDefault(commit => m_MaybeChanged.Concat(m_Peeked).Any(commit.Changes.ContainsKey));

    // Runs each due event in a transaction of its own. One that fails is undone and put off. The messages of the others are collected.
    private void RunEachDueEvent(int id, List<IMessage> pushesBeforeReply, List<IMessage> pushes)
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
                        var candidate = Feature.DueEvents[next++];
                        due = candidate.IsDue(player) ? candidate : null;
                    }

                    due?.CatchUp(player);
                    return player;
                }
            );
            if (turn.IsCompletedSuccessfully)
            {
                pushesBeforeReply.AddRange(turn.Result.PushesBeforeReply);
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
                // The player's record can't be read at all. The request will fail for the same reason.
                return;
            }
        }
    }

    // Sends the messages of an action, and returns its outcome, as soon as all changes that it depends on are on disk.
    private Task<T> SendWhenSaved<T>(Task<T> outcome, Func<Task<T>>? retry, Action<Task<T>>? send = null)
    {
        var seen = LatestCommitRead;
        if (retry != null)
        {
            // If saving fails, the question is asked again without keeping changes, so the player can still look around. Due events happen again later.
            seen?.Queries.Add(() => outcome = retry());
        }

        var answer = Await();
        Player[] all = [.. m_MaybeChanged.Union(m_Peeked).Select(met => m_Cache.GetValueOrDefault(met)?.Player).OfType<Player>()];
        PushWhenSaved(all, static player => player.PushesBeforeReply, seen);
        send?.Invoke(answer);
        PushWhenSaved(all, static player => player.Pushes, seen);
        return answer;

        async Task<T> Await()
        {
            try
            {
                await (seen?.End.Task ?? Task.CompletedTask);
            }
            catch (Exception error) when (retry != null && PlayerDatabase.IsDiskError(error)) { }

            return await outcome;
        }
    }

    private Task<T> Execute<T>(int id, Func<Player, T> act, bool isKept = true)
    {
        m_MaybeChanged.Clear();
        m_Peeked.Clear();
        try
        {
            var player = Find(id) ?? throw new Refused(Refusal.Mismatch, $"There is no player {id}.");
            if (id > c_TownId)
            {
                player.BeginDay();
            }

            var result = act(player);
            if (isKept)
            {
                CollectChanges();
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

    private void CollectChanges()
    {
        // All are read before any is added to the commit: if one can't be saved, nothing of the action may be written.
        List<(int Id, CachedRecord Known, byte[] Data)> changed = [];
        foreach (int id in m_MaybeChanged.Where(m_Cache.ContainsKey))
        {
            var known = m_Cache[id];
            m_Record.ResetWrittenCount();
            known.Player!.GetSaveData().WriteTo(m_Record);
            var data = m_Record.WrittenSpan;
            if (!data.SequenceEqual(known.Data))
            {
                changed.Add((id, known, data.ToArray()));
            }
        }

        foreach (var (id, known, data) in changed)
        {
            m_NextCommit.Changes[id] = known.Data = data;
        }

        if (m_NextCommit.Changes.Count > 0 && m_WriteTask.IsCompleted)
        {
            m_WriteTask = Task.Run(Write);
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
                m_CurrentCommit = m_NextCommit;
                m_NextCommit = new Commit();
                if (m_CurrentCommit.Changes.Count == 0)
                {
                    m_WriteTask = Task.CompletedTask;
                    return;
                }
            }

            try
            {
                store!.Write(m_CurrentCommit.Changes);
                m_CurrentCommit.End.SetResult();
            }
            catch (Exception error)
            {
                ServerLog.Write("What players did wasn't written", error);
                lock (m_Turn)
                {
                    // Actions since then were based on changes that are lost now, so they are dropped too.
                    Commit[] lost = [m_CurrentCommit, m_NextCommit];
                    m_CurrentCommit = new Commit();
                    m_NextCommit = new Commit();
                    m_Cache.Clear();
                    foreach (var commit in lost)
                    {
                        commit.Queries.ForEach(static ask => ask());
                        commit.End.SetException(error);
                    }
                }
            }
        }
    }

    private void PushWhenSaved(Player[] all, Func<Player, List<IMessage>> messages, Commit? seen)
    {
        foreach (var player in all)
        {
            var waiting = messages(player);
            // Players who aren't connected are told everything at their next login.
            if (Connected.TryGetValue(player.UserId, out var connection))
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
