using System.Runtime.ExceptionServices;

namespace Vantry.Server;

/// <summary>
/// Everybody on this server: players, neighbours, and the town, which remembers what all of them share. One acts at a time and may read and change
/// anybody meanwhile, whether they are connected or not. Nobody waits for the disk to act: what is changed while one commit is written is the next.
/// But nobody hears of anything before it is on disk, and what an action changes is there together, or not at all.
/// </summary>
internal sealed class People(Store? store = null)
{
    private const int c_Town = 0, c_Most = 1 << 21, c_FromOthers = c_Most / 2, c_Few = 20;
    private readonly Lock m_Turn = new();
    private readonly Dictionary<int, Known> m_Known = [];
    private readonly HashSet<int> m_Met = [], m_LookedAt = [];
    private readonly Dictionary<int, PlayerConnection> m_Connected = [];
    private Commit m_Written = new(), m_Next = new();
    private Task m_Writing = Task.CompletedTask;

    /// <summary>Somebody whom the tests made up, alone in the world.</summary>
    public People(Player player) : this() => m_Known.Add(player.UserId, new Known([]) { Player = player });

    public Player this[int id] => Find(id) ?? throw new Refused(Refused.Mismatch, $"There is nobody {id}.");

    /// <summary>
    /// Somebody to look at, or to tell something. That costs next to nothing, while everybody who is taken by his number is written down afterwards; but
    /// what is changed here may be forgotten.
    /// </summary>
    public Player See(int id) => Find(id, isToChange: false) ?? throw new Refused(Refused.Mismatch, $"There is nobody {id}.");

    /// <summary>Somebody as he was last written down, for whoever looks at many while others act: it needs no turn, and leaves nothing behind.</summary>
    public Player Read(int id) => new(id, PlayerData.Parser.ParseFrom(store!.Find(id))) { People = this };

    /// <summary>Remembers what belongs to nobody alone: <c>people.Town.Of&lt;ClubsData&gt;()</c>.</summary>
    public Player Town => this[c_Town];

    public Names Names { get; } = new(store?.Names() ?? []);

    /// <summary>
    /// Some who may be met: the neighbours, players who are connected, and a few who aren't, as long as they have a name. Only to look at: whoever changes
    /// one takes it by its number.
    /// </summary>
    public IEnumerable<Player> Some => Neighbours.Ids.Concat(Connected).Union(Names.Some(c_Few)).ToArray()
        .Select(See).Where(static player => player.Data.NickName != "" || Neighbours.Are(player.UserId));

    public int[] Connected => [.. m_Connected.Keys];

    public bool IsConnected(int id) => m_Connected.ContainsKey(id);

    public Player? Find(int id) => Find(id, isToChange: true);

    private Player? Find(int id, bool isToChange)
    {
        (isToChange ? m_Met : m_LookedAt).Add(id);
        if (!m_Known.TryGetValue(id, out var known))
        {
            byte[]? data = store?.Find(id);
            if (data == null && (id == c_Town || Neighbours.Are(id)))
            {
                data = new PlayerData { Level = 1, Setting = new User.USER_SETTING() }.ToByteArray();
            }
            if (data == null)
            {
                return null;
            }
            m_Known.Add(id, known = new Known(data));
        }
        var player = known.Player ??= new Player(id, PlayerData.Parser.ParseFrom(known.Data)) { People = this };
        if (Neighbours.Are(id))
        {
            if (player.Data.RegisteredAt == 0)
            {
                // They grow from the first meeting on.
                m_Met.Add(id);
            }
            Neighbours.Grow(player);
        }
        return player;
    }

    /// <summary>Lets one act. Whatever is refused, or can't be written, hasn't happened.</summary>
    /// <param name="act">What it returns must not change afterwards: others act before it is told.</param>
    /// <param name="answer">Takes the outcome to its place after what must be known before it, and before what follows from it.</param>
    /// <param name="isQuestion">Is answered even when nothing can be written.</param>
    /// <returns>The outcome, once everything that it rests on is on disk.</returns>
    public Task<T> Act<T>(int id, Func<Player, T> act, Action<Task<T>>? answer = null, bool isQuestion = false)
    {
        lock (m_Turn)
        {
            var outcome = Try(id, act, isKept: true);
            var seen = Seen;
            if (isQuestion)
            {
                // What time has brought comes again, and the player can look around. Only what the player does must be kept, or refused.
                seen?.Questions.Add(() => outcome = Try(id, act, isKept: false));
            }
            var told = Await();
            Player[] all = [.. m_Met.Union(m_LookedAt).Select(met => m_Known.GetValueOrDefault(met)?.Player).OfType<Player>()];
            Tell(all, static player => player.News, seen);
            answer?.Invoke(told);
            Tell(all, static player => player.Pushes, seen);
            return told;

            async Task<T> Await()
            {
                try
                {
                    await (seen?.End.Task ?? Task.CompletedTask);
                }
                catch (Exception error) when (isQuestion && Store.IsOfDisk(error))
                {
                }
                return outcome();
            }
        }
    }

    public void Join(int id, PlayerConnection connection)
    {
        lock (m_Turn)
        {
            m_Connected[id] = connection;
        }
    }

    public void Leave(int id, PlayerConnection connection)
    {
        lock (m_Turn)
        {
            if (m_Connected.GetValueOrDefault(id) == connection)
            {
                m_Connected.Remove(id);
                Act(id, static player =>
                {
                    Avatars.Leave(player);
                    return player.Data.LastSeenAt = World.Now;
                }, isQuestion: true);
            }
        }
    }

    /// <summary>Ends when everything is on disk.</summary>
    public Task Rest()
    {
        lock (m_Turn)
        {
            return m_Writing;
        }
    }

    // The last commit that holds anything of those who were met or looked at. They end in their order, and with one all fail that came after it.
    private Commit? Seen => new[] { m_Next, m_Written }.FirstOrDefault(commit => m_Met.Concat(m_LookedAt).Any(commit.Changes.ContainsKey));

    // A result, or why there is none.
    private Func<T> Try<T>(int id, Func<Player, T> act, bool isKept)
    {
        m_Met.Clear();
        m_LookedAt.Clear();
        try
        {
            var result = act(this[id]);
            if (isKept)
            {
                Gather(id);
            }
            else
            {
                Forget();
            }
            return () => result;
        }
        catch (Exception error)
        {
            Forget();
            return () =>
            {
                ExceptionDispatchInfo.Throw(error);
                return default!;
            };
        }
    }

    /// <param name="acting">Others may only fill a part of somebody's record, and leave the rest to him.</param>
    private void Gather(int acting)
    {
        (int Id, Known Known, byte[] Data)[] all =
            [.. m_Met.Where(m_Known.ContainsKey).Select(id => (id, m_Known[id], m_Known[id].Player!.Record().ToByteArray()))];
        foreach (var (id, known, data) in all)
        {
            // Nobody fills the disk by asking for one thing after another. Whoever has as much already may still use it up.
            Refused.Unless(id <= Neighbours.Last || data.Length <= Math.Max(id == acting ? c_Most : c_FromOthers, known.Data.Length), Refused.NotNow, $"Too much is remembered of {id}.");
        }
        foreach (var (id, known, data) in all)
        {
            if (!data.AsSpan().SequenceEqual(known.Data))
            {
                m_Next.Changes[id] = known.Data = data;
                Names.Learn(id, known.Player!.Data.NickName);
            }
        }
        if (m_Next.Changes.Count > 0 && m_Writing.IsCompleted)
        {
            m_Writing = Task.Run(Write);
        }
    }

    // Whatever had begun: everybody is again as the last who acted left them.
    private void Forget()
    {
        foreach (int met in m_Met)
        {
            if (m_Known.TryGetValue(met, out var known))
            {
                known.Player = null;
            }
        }
        foreach (var seen in m_LookedAt.Select(id => m_Known.GetValueOrDefault(id)?.Player).OfType<Player>())
        {
            seen.News.Clear();
            seen.Pushes.Clear();
        }
    }

    private void Write()
    {
        while (true)
        {
            lock (m_Turn)
            {
                (m_Written, m_Next) = (m_Next, new Commit());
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
                    // Whoever has acted meanwhile did so in a world that never was.
                    Commit[] lost = [m_Written, m_Next];
                    (m_Written, m_Next) = (new Commit(), new Commit());
                    foreach (int id in lost.SelectMany(static commit => commit.Changes.Keys))
                    {
                        m_Known.Remove(id);
                    }
                    foreach (var commit in lost)
                    {
                        commit.Questions.ForEach(static ask => ask());
                        commit.End.SetException(error);
                    }
                }
            }
        }
    }

    private void Tell(Player[] all, Func<Player, List<IMessage>> messages, Commit? seen)
    {
        foreach (var player in all)
        {
            var waiting = messages(player);
            // Whoever isn't there asks anew at the next login.
            if (m_Connected.TryGetValue(player.UserId, out var connection))
            {
                waiting.ForEach(push => connection.Push(push, seen?.End.Task ?? Task.CompletedTask));
            }
            waiting.Clear();
        }
    }

    /// <param name="data">As the last who acted left it.</param>
    private sealed class Known(byte[] data)
    {
        public byte[] Data { get; set; } = data;

        /// <summary>None after something was refused, until somebody asks again.</summary>
        public Player? Player { get; set; }
    }

    /// <summary>What reaches the disk together.</summary>
    private sealed class Commit
    {
        public Dictionary<int, byte[]> Changes { get; } = [];

        /// <summary>Asks once more whoever would have been answered with what is lost.</summary>
        public List<Action> Questions { get; } = [];

        public TaskCompletionSource End { get; } = new(TaskCreationOptions.RunContinuationsAsynchronously);
    }
}
