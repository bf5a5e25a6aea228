using System.Runtime.CompilerServices;

namespace Vantry.Server;

/// <summary>Something that a player has done, and that tasks may count.</summary>
/// <param name="Kind">What was done, as the conditions of tasks name it.</param>
/// <param name="ConfigId">The thing that it was done to, or 0.</param>
/// <param name="Place">Where on the island it was done; null if no task asks for the place.</param>
internal readonly record struct Deed(Condition Kind, int ConfigId, int Count, COORD? Place = null);

/// <summary>
/// A part of the game. Its constructor registers which requests it answers, what it hands out and what happens in time. No list of features has to be edited.
/// </summary>
internal abstract class Feature
{
    private static readonly Dictionary<int, Func<People, byte[], Func<Player, IMessage>>> s_Answers = [];
    private static readonly Dictionary<ConfigIdType, Gift> s_Gifts = [];
    private static readonly Dictionary<CurrencyType, Gift> s_Currencies = [];
    private static readonly List<DueEvent> s_Due = [];
    private static readonly List<Action<People>> s_Starts = [];
    private static readonly List<Action<Player, Deed>> s_Listeners = [];
    private static readonly List<(Func<Player, int> Figure, Func<int, IMessage> Tell)> s_Watched = [];
    private static readonly List<Action<Player, User.S_INIT_USER_INFO>> s_Described = [];
    private static readonly Dictionary<string, Func<Player, Player, object>> s_Shown = [];
    private static readonly List<Shop> s_Shops = [];
    private static readonly Dictionary<Type, Func<IMessage, int>> s_Renewed = [];
    private static readonly string s_Name = "";

    static Feature()
    {
        foreach (var type in typeof(Feature).Assembly.GetTypes()
            .Where(static type => type.IsSubclassOf(typeof(Feature)) && !type.IsAbstract).OrderBy(static type => type.Name, StringComparer.Ordinal))
        {
            s_Name = type.Name;
            Activator.CreateInstance(type);
        }
    }

    /// <param name="IsOffered">Whether the player can buy the product now.</param>
    /// <param name="Delivered">Does what a purchase brings besides its things. The player has paid by then, so it must not refuse.</param>
    /// <param name="Price">The product's price if it isn't the one in its row.</param>
    /// <param name="Since">When the current offer of the product began: earlier purchases don't count against its limit.</param>
    public sealed record Shop(ProductType Type, Func<Player, DRProduct, bool> IsOffered, Action<Player, DRProduct, RESOURCE>? Delivered, Func<Player, DRProduct, float>? Price,
        Func<Player, DRProduct, int>? Since);

    public delegate void Gift(Player player, int configId, int count, RESOURCE resource);

    /// <summary>The requests that only read: see <see cref="Tells"/>.</summary>
    public static HashSet<int> Questions { get; } = [];

    /// <summary>The requests that take long, of which only a few are answered at once: see <see cref="Finds"/>.</summary>
    public static HashSet<int> Searches { get; } = [];

    /// <summary>Answers a request: the answer changes the player, or throws <see cref="Refused"/>.</summary>
    public static IMessage Answer(Player player, int id, byte[] body) => Prepare(player.People, id, body)(player);

    /// <summary>Reads a request and does what needs no lock on the players. The function returned makes the answer, and runs in the player's turn.</summary>
    public static Func<Player, IMessage> Prepare(People people, int id, byte[] body)
    {
        try
        {
            var answer = s_Answers.TryGetValue(id, out var prepare) ? prepare(people, body) : throw new Refused(Refusal.NotNow, $"Nobody answers {id}.");
            return player => Answer(player, answer);
        }
        catch (Exception error)
        {
            return _ => throw error;
        }
    }

    /// <summary>What gives a thing to a player; null if no feature gives this kind of thing.</summary>
    public static Gift? GiftOf(int configId) => World.Tables.GetConfigIdType(configId) switch
    {
        ConfigIdType.CurrencyId when s_Currencies.TryGetValue((CurrencyType)configId, out var gift) => gift,
        var kind => s_Gifts.GetValueOrDefault(kind)
    };

    /// <summary>What is done when the server starts: see <see cref="Starts"/>.</summary>
    public static IReadOnlyList<Action<People>> AtStart => s_Starts;

    /// <summary>All that happens by itself, in this order.</summary>
    public static IReadOnlyList<DueEvent> DueEvents => s_Due;

    /// <summary>Runs everything that is due for the player; false if nothing was.</summary>
    public static bool HappenDue(Player player)
    {
        bool hasHappened = false;
        foreach (var due in s_Due)
        {
            hasHappened |= due.CatchUp(player);
        }

        return hasHappened;
    }

    /// <summary>Everything that the client is told about its player at the login.</summary>
    public static User.S_INIT_USER_INFO Snapshot(Player player)
    {
        var info = new User.S_INIT_USER_INFO();
        s_Described.ForEach(describe => describe(player, info));
        return info;
    }

    public static Func<Player, Player, object>? ShownOf(string field) => s_Shown.GetValueOrDefault(field);

    /// <summary>What a push tells about, if only the newest word on it counts: see <see cref="Renews"/>.</summary>
    public static object? Renewed(IMessage push) => s_Renewed.TryGetValue(push.GetType(), out var about) ? (push.GetType(), about(push)) : null;

    public static IEnumerable<Shop> ShopsOf(DRProduct product) => s_Shops.Where(shop => shop.Type == product.Type);

    public static void Tell(Player player, Deed deed) => s_Listeners.ForEach(listener => listener(player, deed));

    /// <param name="function">The function that must be open to the player, if any.</param>
    protected static void Answers<TRequest, TReply>(Func<Player, TRequest, TReply> answer, GameFunctionType? function = null)
        where TRequest : IMessage<TRequest>, new() where TReply : IMessage<TReply> => Prepares<TRequest, TReply>((_, request) => player =>
        {
            Refused.Unless(function is not { } needed || Conditions.IsOpen(player, needed), Refusal.Condition, $"{function} isn't open yet.");
            return answer(player, request);
        });

    /// <summary>Answers a request that only reads. Players who are banned may ask it, too, and it is answered even if the disk can't be written.</summary>
    protected static void Tells<TRequest, TReply>(Func<Player, TRequest, TReply> answer, GameFunctionType? function = null)
        where TRequest : IMessage<TRequest>, new() where TReply : IMessage<TReply>
    {
        Questions.Add(MessageTypes.IdOf<TRequest>());
        Answers(answer, function);
    }

    /// <summary>Answers a request that needs a long search.</summary>
    /// <param name="find">Searches while other players act. The function returned makes the answer, and runs in the player's turn.</param>
    protected static void Finds<TRequest, TReply>(Func<People, TRequest, Func<Player, TReply>> find)
        where TRequest : IMessage<TRequest>, new() where TReply : IMessage<TReply>
    {
        Searches.Add(MessageTypes.IdOf<TRequest>());
        Prepares(find);
    }

    protected static void Gives(ConfigIdType kind, Gift give) => s_Gifts.Add(kind, give);

    /// <summary>Registers how a currency is given that isn't simply counted.</summary>
    protected static void Gives(CurrencyType type, Gift give) => s_Currencies.Add(type, give);

    /// <summary>Does something when the server starts, before anybody comes.</summary>
    protected static void Starts(Action<People> start) => s_Starts.Add(start);

    /// <summary>Runs something at a time. It happens with the first heartbeat after that, at most six seconds later.</summary>
    /// <param name="when">The time; 0 for never. After the event it must return a later one.</param>
    protected static void Due(Func<Player, int> when, Action<Player> happen, [CallerFilePath] string file = "", [CallerLineNumber] int line = 0) =>
        s_Due.Add(new DueEvent($"{s_Name} ({Path.GetFileName(file)}:{line})", when, happen));

    /// <summary>Sends a message to the client whenever one of the player's requests has changed a figure.</summary>
    protected static void Watches(Func<Player, int> figure, Func<int, IMessage> tell) => s_Watched.Add((figure, tell));

    /// <summary>Of these pushes only the newest about each person counts. It replaces earlier ones that the client hasn't been sent yet.</summary>
    protected static void Renews<TPush>(Func<TPush, int> about) where TPush : IMessage => s_Renewed.Add(typeof(TPush), push => about((TPush)push));

    /// <summary>Listens to everything that players do and tasks may count: see <see cref="Player.Did"/>.</summary>
    protected static void Hears(Action<Player, Deed> listener) => s_Listeners.Add(listener);

    /// <summary>Adds a feature's part to what the client is told at the login.</summary>
    protected static void Describes(Action<Player, User.S_INIT_USER_INFO> describe) => s_Described.Add(describe);

    /// <summary>Fills a field that messages about people may have.</summary>
    /// <param name="value">What the second player sees of the first.</param>
    protected static void Shows(string field, Func<Player, Player, object> value) => s_Shown.Add(field, value);

    /// <summary>Sells products of a type. A product that no feature offers can't be bought; several features may sell different products of one type.</summary>
    protected static void Sells(ProductType type, Func<Player, DRProduct, bool> isOffered, Action<Player, DRProduct, RESOURCE>? delivered = null,
        Func<Player, DRProduct, float>? price = null, Func<Player, DRProduct, int>? since = null) => s_Shops.Add(new Shop(type, isOffered, delivered, price, since));

    private static void Prepares<TRequest, TReply>(Func<People, TRequest, Func<Player, TReply>> prepare)
        where TRequest : IMessage<TRequest>, new() where TReply : IMessage<TReply> =>
        s_Answers.Add(MessageTypes.IdOf<TRequest>(), (people, body) =>
        {
            var request = Read<TRequest>(body);
            RequestLists.Check(request, Questions.Contains(MessageTypes.IdOf<TRequest>()));
            var answer = prepare(people, request);
            return player => answer(player);
        });

    private static TRequest Read<TRequest>(byte[] body) where TRequest : IMessage<TRequest>, new()
    {
        try
        {
            // Parts of a request may be kept or passed on, and must not carry what nobody reads.
            return new MessageParser<TRequest>(static () => new TRequest()).WithDiscardUnknownFields(true).ParseFrom(body);
        }
        catch (Exception error) when (error is InvalidProtocolBufferException or InvalidOperationException)
        {
            throw new Refused(Refusal.Mismatch, error.Message);
        }
    }

    private static IMessage Answer(Player player, Func<Player, IMessage> answer)
    {
        int[] before = [.. s_Watched.Select(each => each.Figure(player))];
        var reply = answer(player);
        for (int i = 0; i < before.Length; i++)
        {
            if (s_Watched[i].Figure(player) is int figure && figure != before[i])
            {
                player.Pushes.Add(s_Watched[i].Tell(figure));
            }
        }

        return reply;
    }
}
