using Google.Protobuf.Collections;

namespace Vantry.Server;

/// <summary>A player: maps, purses, and what features remember.</summary>
internal sealed class Player
{
    private const int c_DaysKept = 100;
    private readonly Dictionary<string, IMessage> m_Memories = [];
    private readonly PlayerData m_Data;
    private Board? m_Street;

    public Player(int userId, PlayerData data)
    {
        UserId = userId;
        m_Data = data;
        ELF[] elves = [.. data.Elfs, .. data.UnknownElfs];
        data.Elfs.Clear();
        data.UnknownElfs.Clear();
        foreach (var elf in elves)
        {
            (World.Tables.DTElfConfig.GetOrDefault(elf.ConfigId ?? 0) != null ? data.Elfs : data.UnknownElfs).Add(elf);
        }

        Island = new Board(
            this,
            Map.Island,
            World.Tables.DTMap.DataList,
            data.Tiles,
            data.Items,
            data.Bubbles,
            data.OpenFogAreas,
            Handbook.MarkAsMet
        );
    }

    public int UserId { get; }

    /// <summary>All other people, and the town: <c>player.People[id]</c>.</summary>
    public People People
    {
        get => field ??= new People(this);
        init;
    }

    /// <summary>When due events failed. They are put off for a while, and the player goes on without them.</summary>
    public Dictionary<DueEvent, int> PutOffEvents { get; init; } = [];

    /// <summary>The club that had the player as a member when it was last looked for, or 0. Ask <see cref="Clubs.Of"/>.</summary>
    public int? ClubId { get; set; }

    public Board Island { get; }

    /// <summary>The map of Cloudrow, made when it is first needed.</summary>
    public Board Street => m_Street ??= Server.Street.CreateBoard(this);

    /// <summary>Items of any map for which this version has no row. They are kept for a later one.</summary>
    public RepeatedField<ITEM> UnknownItems => m_Data.UnknownItems;

    /// <summary>Messages that are sent before the reply, because the client needs them to handle it.</summary>
    public List<IMessage> PushesBeforeReply { get; } = [];

    /// <summary>Messages that are sent after the reply.</summary>
    public List<IMessage> Pushes { get; } = [];

    /// <summary>The player's record, without what features remember: see <see cref="Get{T}()"/>.</summary>
    public PlayerData Data => m_Data;

    public int this[CurrencyType type]
    {
        get => m_Data.Amounts.GetValueOrDefault((int)type);
        set => m_Data.Amounts[(int)type] = value;
    }

    /// <summary>What a feature remembers of the player, in a message type of its own.</summary>
    public T Get<T>()
        where T : class, IMessage<T>, new()
    {
        string name = typeof(T).Name;
        if (!m_Memories.TryGetValue(name, out var memory))
        {
            memory = new T();
            if (m_Data.Memories.TryGetValue(name, out var bytes))
            {
                memory.MergeFrom(bytes);
            }

            m_Memories.Add(name, memory);
        }

        return (T)memory;
    }

    /// <summary>The player's whole record, as it is saved.</summary>
    public PlayerData GetSaveData()
    {
        foreach (var (name, memory) in m_Memories)
        {
            // A new message that is still empty was only read.
            if (memory.CalculateSize() > 0 || m_Data.Memories.ContainsKey(name))
            {
                m_Data.Memories[name] = memory.ToByteString();
            }
        }

        return m_Data;
    }

    /// <summary>The player's current day. If the clock shows a day that was seen before, it stays the one that began last.</summary>
    public int Today => Days[^1];

    /// <summary>The current time, within the player's current day.</summary>
    public int Now => World.Today == Today ? World.Now : World.StartOf(Today);

    /// <summary>Whether a daily limit that was used on this day is reset.</summary>
    public bool IsDayOver(int day) => day != Today;

    /// <summary>The first day of the player's current week, or another period. Like a day, each of them begins once.</summary>
    /// <param name="periodOf">To which period a day belongs.</param>
    public int PeriodStart(Func<int, int> periodOf) => Days.DistinctBy(periodOf).Last();

    /// <summary>The Monday of the player's current week.</summary>
    public int Monday => World.MondayOf(PeriodStart(World.MondayOf));

    /// <summary>When something that happens once a day is due again, if it last happened on this day.</summary>
    public int NextDailyTime(int day) => IsDayOver(day) ? 1 : World.StartOf(World.Today + 1);

    /// <summary>
    /// When something happens that is due at this time. While the clock shows a day that is over for the player, it waits until the next one.
    /// </summary>
    public int AdjustDueTime(int time) => IsDayOver(World.Today) ? Math.Max(time, NextDailyTime(Today)) : time;

    /// <summary>
    /// Notes the day that the clock shows. Called for the player who acts, and for the town and neighbours whenever they may be changed; all others only read.
    /// </summary>
    public void BeginDay()
    {
        var data = Get<DaysData>();
        var days = Days;
        if (!ReferenceEquals(days, data.Seen))
        {
            data.Seen.Clear();
            data.Seen.AddRange(days);
        }

        data.Clock = World.Today;
    }

    // The days that the player has seen, in the order in which they began. Each begins once, wherever the clock is set. If it goes back by one day, as on a
    // journey, the day before counts as over, even if the player wasn't there.
    private IList<int> Days
    {
        get
        {
            var data = Get<DaysData>();
            int today = World.Today;
            if (data.Seen.Count > 0 && (today == data.Clock || data.Seen.Contains(today)))
            {
                return data.Seen;
            }

            List<int> days = [.. data.Seen.Skip(data.Seen.Count == c_DaysKept ? 1 : 0)];
            days.Insert(today == data.Clock - 1 ? Math.Max(0, days.Count - 1) : days.Count, today);
            return days;
        }
    }

    /// <summary>What an event remembers of one of its runs. It is empty when a new run begins.</summary>
    public T Get<T>(Run run)
        where T : class, IMessage<T>, new()
    {
        string name = typeof(T).Name;
        if (m_Data.Periods.GetValueOrDefault(name) is not { } period || !run.HasStart(period.Start))
        {
            m_Memories[name] = new T();
            m_Data.Periods[name] = period = new PeriodData();
        }

        period.Start = run.Start;
        period.End = run.End;
        return Get<T>();
    }

    /// <summary>The run to which an event's memory belongs; null if there is none.</summary>
    public PeriodData? PeriodOf<T>() => m_Data.Periods.GetValueOrDefault(typeof(T).Name) is { IsOver: false } period ? period : null;

    /// <summary>Whether an event's memory belongs to this run.</summary>
    public bool HasDataFrom<T>(Run? run) => PeriodOf<T>() is { } period && run?.HasStart(period.Start) == true;

    /// <summary>Whether a run is over for the player, or hasn't begun yet, although the clock says that it is on.</summary>
    public bool IsRunOver<T>(Run run)
    {
        var last = m_Data.Periods.GetValueOrDefault(typeof(T).Name);
        return last != null && run.HasStart(last.Start) ? last.IsOver : IsRunOver(run, last?.Start ?? 0);
    }

    /// <param name="last">When the player's last run began. One before it follows only if the clock was ahead then.</param>
    public bool IsRunOver(Run run, int last) =>
        run.IsOn && World.DayOf(run.Start) > Today || run.Start < last && World.DayOf(last) <= Today;

    /// <summary>Forgets what an event remembers, except that its run is over.</summary>
    public void EndRun<T>()
    {
        string name = typeof(T).Name;
        m_Memories.Remove(name);
        m_Data.Memories.Remove(name);
        if (m_Data.Periods.TryGetValue(name, out var period))
        {
            period.IsOver = true;
        }
    }

    /// <summary>Whether a player is connected, or a neighbour awake.</summary>
    public bool IsOnline => People.IsOnline(UserId);

    /// <summary>A text of the server or the game in the player's language.</summary>
    public string Text(string term, params ReadOnlySpan<object> values) =>
        string.Format(CultureInfo.InvariantCulture, World.TextsIn(m_Data.Language)(term), values);

    /// <summary>Reports what the player has done to tasks, achievements and events.</summary>
    /// <param name="kind">What was done, as the conditions of tasks name it.</param>
    public void ReportDeed(Condition kind, int configId = 0, int count = 1, COORD? place = null) =>
        Feature.RaiseDeed(this, new Deed(kind, configId, count, place));

    /// <summary>The largest amount that the player ever had.</summary>
    public int HighestAmountOf(CurrencyType type) => Math.Max(this[type], m_Data.Maxima.GetValueOrDefault((int)type));

    public string NewId() => (++m_Data.LastId).ToString(CultureInfo.InvariantCulture);

    public static bool CanBeGiven(int configId) => Feature.GiveHandlerOf(configId) != null;

    /// <summary>Gives anything that has a configuration id, and adds to the resource what the client must be told.</summary>
    public void Give(int configId, int count, RESOURCE resource)
    {
        if (Feature.GiveHandlerOf(configId) is { } give)
        {
            give(this, configId, count, resource);
        }
        else
        {
            // The player still gets the other parts of the reward.
            ServerLog.Write($"Player {UserId}: no feature gives {configId}.");
        }
    }

    /// <summary>What the player's attributes and rights improve.</summary>
    public Bonuses Bonuses =>
        field ??= new Bonuses(
            m_Data.Attributes.Select(static each => (World.Tables.DTAttributeDef.GetOrDefault(each.Key), each.Value)),
            attribute => Rights.ValueOf(this, RightsType.AddAttr, attribute)
        );

    /// <summary>Raises the player's attributes for good.</summary>
    /// <param name="source">Where the bonus comes from, as in the table of sources; 0 if that isn't recorded.</param>
    public void RaiseAttributes(IEnumerable<(int Attribute, float Value)> gains, int source = 0)
    {
        var push = new User.S_USER_ATTR_SAVE();
        foreach (var (id, value) in gains)
        {
            var gain = new ATTR { AttrId = id, AttrValue = value };
            float last = m_Data.Attributes.GetValueOrDefault(id);
            // Attributes with CoverEnble keep their largest value instead of a sum.
            bool isWhole = World.Tables.DTAttributeDef.GetOrDefault(id)?.CoverEnble == true;
            m_Data.Attributes[id] = isWhole ? Math.Max(last, value) : last + value;
            if (source != 0)
            {
                gain.AttrSource.Add(new ATTR_SOURCE_DATA { SourceId = source, Num = value });
                var known = m_Data.AttributeSources.TryGetValue(id, out var sources)
                    ? sources
                    : m_Data.AttributeSources[id] = new SourcesData();
                known.Values[source] = isWhole ? value : known.Values.GetValueOrDefault(source) + value;
            }

            push.UserAddAttrList.Add(gain);
        }

        if (push.UserAddAttrList.Count > 0)
        {
            PushesBeforeReply.Add(push);
        }
    }

    /// <summary>How many the player has of a thing that is simply counted.</summary>
    public int CountOf(int configId) =>
        World.Tables.GetConfigIdType(configId) switch
        {
            ConfigIdType.CurrencyId => this[(CurrencyType)configId],
            ConfigIdType.HomeItemId => Get<HomeData>().Goods.GetValueOrDefault(configId),
            _ => 0,
        };

    /// <summary>Takes a price in things that are simply counted, or refuses if the player has too few.</summary>
    public void Pay(IEnumerable<ItemNumGroup?> price, RESOURCE resource)
    {
        foreach (var part in price.OfType<ItemNumGroup>())
        {
            Pay(part.ID, part.Num, resource);
        }
    }

    public void Pay(CurrencyType type, int price, RESOURCE resource) => Pay((int)type, price, resource);

    public void Pay(int configId, int price, RESOURCE resource)
    {
        Refused.Unless(
            price >= 0 && CountOf(configId) >= price,
            Refusal.NotEnough,
            $"The price is {price} of {configId}, and the player has {CountOf(configId)}."
        );
        if (price > 0)
        {
            Give(configId, -price, resource);
        }
    }
}
