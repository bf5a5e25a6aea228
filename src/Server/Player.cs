namespace Vantry.Server;

/// <summary>A player: maps, purses, and what features remember.</summary>
internal sealed class Player
{
    private readonly Dictionary<string, IMessage> m_Memories = [];
    private readonly PlayerData m_Data;

    public Player(int userId, PlayerData data)
    {
        (UserId, m_Data) = (userId, data);
        Island = new Board(this, 1, World.Tables.DTMap.DataList, data.Tiles, data.Items, data.Bubbles, data.OpenFogAreas, Handbook.Meet);
    }

    public int UserId { get; }
    public Board Island { get; }

    /// <summary>What goes out after the reply.</summary>
    public List<IMessage> Pushes { get; } = [];

    /// <summary>Everything that is remembered of the player.</summary>
    public PlayerData Data
    {
        get
        {
            foreach (var (name, memory) in m_Memories)
            {
                m_Data.Memories[name] = memory.ToByteString();
            }
            return m_Data;
        }
    }

    public int this[CurrencyType type]
    {
        get => m_Data.Amounts.GetValueOrDefault((int)type);
        set => m_Data.Amounts[(int)type] = value;
    }

    /// <summary>What a feature remembers of the player, in a message of its own.</summary>
    public T Of<T>() where T : class, IMessage<T>, new()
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

    /// <summary>Tells those who count: tasks, achievements, events.</summary>
    /// <param name="kind">What was done, as conditions name it.</param>
    public void Did(Condition kind, int configId = 0, int count = 1) => Feature.Tell(this, new Deed(kind, configId, count));

    /// <summary>The most that the player ever had.</summary>
    public int MostOf(CurrencyType type) => Math.Max(this[type], m_Data.Maxima.GetValueOrDefault((int)type));

    public string NewId() => (++m_Data.LastId).ToString(CultureInfo.InvariantCulture);

    public static bool CanGet(int configId) => Feature.GiftOf(configId) != null;

    /// <summary>Gives anything that a configuration id names, and writes down what the client has to hear.</summary>
    public void Give(int configId, int count, RESOURCE resource)
    {
        if (Feature.GiftOf(configId) is { } give)
        {
            give(this, configId, count, resource);
        }
        else
        {
            // One part of a reward is no reason to refuse the rest.
            Console.Error.WriteLine($"Player {UserId}: nobody gives {configId}.");
        }
    }

    /// <summary>Adds to what the player's elves, purses and bag can do, for good.</summary>
    public void Raise(IEnumerable<(int Attribute, float Value)> gains)
    {
        var push = new User.S_USER_ATTR_SAVE { UserAddAttrList = { gains.Select(static gain => new ATTR { AttrId = gain.Attribute, AttrValue = gain.Value }) } };
        foreach (var gain in push.UserAddAttrList)
        {
            m_Data.Attributes[gain.AttrId] = m_Data.Attributes.GetValueOrDefault(gain.AttrId) + gain.AttrValue;
        }
        if (push.UserAddAttrList.Count > 0)
        {
            Pushes.Add(push);
        }
    }

    /// <summary>Takes a price of anything that is simply counted, or refuses.</summary>
    public void Pay(CurrencyType type, int price, RESOURCE resource)
    {
        Refused.Unless(price >= 0 && this[type] >= price, Refused.NotEnough, $"{price} of {type} are too many.");
        if (price > 0)
        {
            Give((int)type, -price, resource);
        }
    }
}
