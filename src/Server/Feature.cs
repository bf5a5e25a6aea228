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
    private static readonly Dictionary<int, Func<Player, byte[], IMessage>> s_RequestHandlers = [];
    private static readonly Dictionary<ConfigIdType, GiveHandler> s_GiveHandlers = [];
    private static readonly Dictionary<CurrencyType, GiveHandler> s_CurrencyGiveHandlers = [];
    private static readonly List<DueEvent> s_DueEvents = [];
    private static readonly List<Action<People>> s_StartHandlers = [];
    private static readonly List<Action<Player, Deed>> s_DeedHandlers = [];
    private static readonly List<(Func<Player, int> Figure, Func<int, IMessage> Tell)> s_WatchedFigures = [];
    private static readonly List<Action<Player, User.S_INIT_USER_INFO>> s_LoginHandlers = [];
    private static readonly Dictionary<string, Func<Player, Player, object>> s_ProfileFields = [];
    private static readonly List<ProductOffer> s_ProductOffers = [];
    private static readonly string s_FeatureName = "";

    static Feature()
    {
        foreach (
            var type in typeof(Feature)
                .Assembly.GetTypes()
                .Where(static type => type.IsSubclassOf(typeof(Feature)) && !type.IsAbstract)
                .OrderBy(static type => type.Name, StringComparer.Ordinal)
        )
        {
            s_FeatureName = type.Name;
            Activator.CreateInstance(type);
        }
    }

    /// <param name="IsOffered">Whether the player can buy the product now.</param>
    /// <param name="Delivered">Does what a purchase brings besides its things. The player has paid by then, so it must not refuse.</param>
    /// <param name="Price">The product's price if it isn't the one in its row.</param>
    /// <param name="Since">When the current offer of the product began: earlier purchases don't count against its limit.</param>
    public sealed record ProductOffer(
        ProductType Type,
        Func<Player, DRProduct, bool> IsOffered,
        Action<Player, DRProduct, RESOURCE>? Delivered,
        Func<Player, DRProduct, float>? Price,
        Func<Player, DRProduct, int>? Since
    );

    public delegate void GiveHandler(Player player, int configId, int count, RESOURCE resource);

    /// <summary>The requests that only read: see <see cref="OnQuery"/>.</summary>
    public static HashSet<int> Queries { get; } = [];

    /// <summary>Answers a request: the answer changes the player, or throws <see cref="Refused"/>.</summary>
    public static IMessage Answer(Player player, int id, byte[] body)
    {
        Refused.Unless(s_RequestHandlers.TryGetValue(id, out var answer), Refusal.NotNow, $"No feature answers request {id}.");
        int[] before = [.. s_WatchedFigures.Select(watched => watched.Figure(player))];
        var reply = answer(player, body);
        for (int i = 0; i < before.Length; i++)
        {
            int figure = s_WatchedFigures[i].Figure(player);
            if (figure != before[i])
            {
                player.Pushes.Add(s_WatchedFigures[i].Tell(figure));
            }
        }

        return reply;
    }

    /// <summary>What gives a thing to a player; null if no feature gives this kind of thing.</summary>
    public static GiveHandler? GiveHandlerOf(int configId) =>
        World.Tables.GetConfigIdType(configId) switch
        {
            ConfigIdType.CurrencyId when s_CurrencyGiveHandlers.TryGetValue((CurrencyType)configId, out var gift) => gift,
            var kind => s_GiveHandlers.GetValueOrDefault(kind),
        };

    /// <summary>What is done when the server starts: see <see cref="OnStart"/>.</summary>
    public static IReadOnlyList<Action<People>> StartHandlers => s_StartHandlers;

    /// <summary>All that happens by itself, in this order.</summary>
    public static IReadOnlyList<DueEvent> DueEvents => s_DueEvents;

    /// <summary>Runs everything that is due for the player; false if nothing was.</summary>
    public static bool RunDueEvents(Player player)
    {
        bool hasHappened = false;
        foreach (var due in s_DueEvents)
        {
            hasHappened |= due.CatchUp(player);
        }

        return hasHappened;
    }

    /// <summary>Everything that the client is told about its player at the login.</summary>
    public static User.S_INIT_USER_INFO BuildLoginInfo(Player player)
    {
        var info = new User.S_INIT_USER_INFO();
        s_LoginHandlers.ForEach(describe => describe(player, info));
        return info;
    }

    public static Func<Player, Player, object>? ProfileFieldOf(string field) => s_ProfileFields.GetValueOrDefault(field);

    public static IEnumerable<ProductOffer> OffersOf(DRProduct product) => s_ProductOffers.Where(shop => shop.Type == product.Type);

    public static void RaiseDeed(Player player, Deed deed) => s_DeedHandlers.ForEach(listener => listener(player, deed));

    /// <summary>Answers a request. What the answer changes, in whomever, is kept unless it refuses.</summary>
    /// <param name="function">The function that must be open to the player, if any.</param>
    protected static void OnCommand<TRequest, TReply>(Func<Player, TRequest, TReply> answer, GameFunctionType? function = null)
        where TRequest : IMessage<TRequest>, new()
        where TReply : IMessage<TReply> =>
        s_RequestHandlers.Add(
            MessageTypes.IdOf<TRequest>(),
            (player, body) =>
            {
                var request = Read<TRequest>(body);
                Refused.Unless(
                    function is not { } needed || Conditions.IsOpen(player, needed),
                    Refusal.Condition,
                    $"The function {function} isn't open to the player yet."
                );
                return answer(player, request);
            }
        );

    /// <summary>Answers a request that only reads. Players who are banned may ask it, too, and it is answered even if the disk can't be written.</summary>
    protected static void OnQuery<TRequest, TReply>(Func<Player, TRequest, TReply> answer, GameFunctionType? function = null)
        where TRequest : IMessage<TRequest>, new()
        where TReply : IMessage<TReply>
    {
        Queries.Add(MessageTypes.IdOf<TRequest>());
        OnCommand(answer, function);
    }

    protected static void OnGive(ConfigIdType kind, GiveHandler give) => s_GiveHandlers.Add(kind, give);

    /// <summary>Registers how a currency is given that isn't simply counted.</summary>
    protected static void OnGive(CurrencyType type, GiveHandler give) => s_CurrencyGiveHandlers.Add(type, give);

    /// <summary>Does something when the server starts, before anybody comes.</summary>
    protected static void OnStart(Action<People> start) => s_StartHandlers.Add(start);

    /// <summary>Runs something at a time. It happens with the first heartbeat after that, at most six seconds later.</summary>
    /// <param name="when">The time; 0 for never. After the event it must return a later one.</param>
    protected static void Schedule(
        Func<Player, int> when,
        Action<Player> happen,
        [CallerFilePath] string file = "",
        [CallerLineNumber] int line = 0
    ) => s_DueEvents.Add(new DueEvent($"{s_FeatureName} ({Path.GetFileName(file)}:{line})", when, happen));

    /// <summary>Sends a message to the client whenever one of the player's requests has changed a figure.</summary>
    protected static void PushOnChange(Func<Player, int> figure, Func<int, IMessage> tell) => s_WatchedFigures.Add((figure, tell));

    /// <summary>Listens to everything that players do and tasks may count: see <see cref="Player.ReportDeed"/>.</summary>
    protected static void OnDeed(Action<Player, Deed> listener) => s_DeedHandlers.Add(listener);

    /// <summary>Adds a feature's part to what the client is told at the login.</summary>
    protected static void OnLogin(Action<Player, User.S_INIT_USER_INFO> describe) => s_LoginHandlers.Add(describe);

    /// <summary>Fills a field that messages about people may have.</summary>
    /// <param name="value">What the second player sees of the first.</param>
    protected static void AddProfileField(string field, Func<Player, Player, object> value) => s_ProfileFields.Add(field, value);

    /// <summary>Sells products of a type. A product that no feature offers can't be bought; several features may sell different products of one type.</summary>
    protected static void AddProducts(
        ProductType type,
        Func<Player, DRProduct, bool> isOffered,
        Action<Player, DRProduct, RESOURCE>? delivered = null,
        Func<Player, DRProduct, float>? price = null,
        Func<Player, DRProduct, int>? since = null
    ) => s_ProductOffers.Add(new ProductOffer(type, isOffered, delivered, price, since));

    private static TRequest Read<TRequest>(byte[] body)
        where TRequest : IMessage<TRequest>, new()
    {
        try
        {
            // Parts of a request may be saved, or sent to other players, so unknown fields are removed.
            return new MessageParser<TRequest>(static () => new TRequest()).WithDiscardUnknownFields(true).ParseFrom(body);
        }
        catch (Exception error) when (error is InvalidProtocolBufferException or InvalidOperationException)
        {
            throw new Refused(Refusal.Mismatch, error.Message);
        }
    }
}
