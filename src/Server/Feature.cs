namespace Vantry.Server;

/// <summary>Something has happened that tasks may ask for.</summary>
/// <param name="Kind">What was done, as conditions name it.</param>
/// <param name="ConfigId">To which thing, or 0.</param>
/// <param name="Place">Where on the island, if that matters to anybody.</param>
internal readonly record struct Deed(Condition Kind, int ConfigId, int Count, COORD? Place = null);

/// <summary>
/// A part of the game. In its constructor it says which requests it answers, what it hands out and what time brings; nobody has to know of it.
/// </summary>
internal abstract class Feature
{
    private static readonly Dictionary<int, Func<People, byte[], Func<Player, IMessage>>> s_Answers = [];
    private static readonly Dictionary<ConfigIdType, Gift> s_Gifts = [];
    private static readonly Dictionary<CurrencyType, Gift> s_Currencies = [];
    private static readonly List<(Func<Player, int> When, Action<Player> Happen)> s_Due = [];
    private static readonly List<Action<Player, Deed>> s_Listeners = [];
    private static readonly List<(Func<Player, int> Figure, Func<int, IMessage> Tell)> s_Watched = [];
    private static readonly List<Action<Player, User.S_INIT_USER_INFO>> s_Described = [];
    private static readonly Dictionary<string, Func<Player, Player, object>> s_Shown = [];
    private static readonly List<Shop> s_Shops = [];

    static Feature()
    {
        foreach (var type in typeof(Feature).Assembly.GetTypes()
            .Where(static type => type.IsSubclassOf(typeof(Feature)) && !type.IsAbstract).OrderBy(static type => type.Name, StringComparer.Ordinal))
        {
            Activator.CreateInstance(type);
        }
    }

    /// <param name="IsOffered">Now, to this player.</param>
    /// <param name="Delivered">Does what a purchase brings besides its things. It is paid by then: this must not refuse.</param>
    /// <param name="Price">That of its row unless this says otherwise.</param>
    /// <param name="Since">When an offer that comes again began: what was bought before doesn't count.</param>
    public sealed record Shop(ProductType Type, Func<Player, DRProduct, bool> IsOffered, Action<Player, DRProduct, RESOURCE>? Delivered, Func<Player, DRProduct, float>? Price,
        Func<Player, DRProduct, int>? Since);

    public delegate void Gift(Player player, int configId, int count, RESOURCE resource);

    /// <summary>Every answer is a rule of the game: it changes the player, or refuses.</summary>
    public static IMessage Answer(Player player, int id, byte[] body) => Prepare(player.People, id, body)(player);

    /// <summary>Reads a request, and does what needs no turn. The answer itself is what comes back: it is for the player's turn.</summary>
    public static Func<Player, IMessage> Prepare(People people, int id, byte[] body)
    {
        try
        {
            var answer = s_Answers.TryGetValue(id, out var prepare) ? prepare(people, body) : throw new Refused(Refused.NotNow, $"Nobody answers {id}.");
            return player => Answer(player, answer);
        }
        catch (Exception error)
        {
            return _ => throw error;
        }
    }

    /// <summary>None for what nobody hands out yet.</summary>
    public static Gift? GiftOf(int configId) => World.Tables.GetConfigIdType(configId) switch
    {
        ConfigIdType.CurrencyId when s_Currencies.TryGetValue((CurrencyType)configId, out var gift) => gift,
        var kind => s_Gifts.GetValueOrDefault(kind)
    };

    /// <summary>Lets everything happen whose time has come; false when there was nothing.</summary>
    public static bool HappenDue(Player player)
    {
        bool hasHappened = false;
        foreach (var (when, happen) in s_Due)
        {
            // What comes again and again may have come several times while nobody played.
            for (int at = when(player), last = 0; at > last && at <= World.Now; last = at, at = when(player))
            {
                happen(player);
                hasHappened = true;
            }
        }
        return hasHappened;
    }

    /// <summary>When something will happen, by the features that say so.</summary>
    public static IEnumerable<(string Feature, int Time)> Plans(Player player) =>
        s_Due.Select(due => (due.When.Method.DeclaringType!.FullName!, due.When(player)));

    /// <summary>Everything that the client hears of its player at the login.</summary>
    public static User.S_INIT_USER_INFO Snapshot(Player player)
    {
        var info = new User.S_INIT_USER_INFO();
        s_Described.ForEach(describe => describe(player, info));
        return info;
    }

    public static Func<Player, Player, object>? ShownOf(string field) => s_Shown.GetValueOrDefault(field);

    public static IEnumerable<Shop> ShopsOf(DRProduct product) => s_Shops.Where(shop => shop.Type == product.Type);

    public static void Tell(Player player, Deed deed) => s_Listeners.ForEach(listener => listener(player, deed));

    /// <param name="function">Must be open to the player.</param>
    protected static void Answers<TRequest, TReply>(Func<Player, TRequest, TReply> answer, GameFunctionType? function = null)
        where TRequest : IMessage<TRequest>, new() where TReply : IMessage<TReply> => Finds<TRequest, TReply>((_, request) => player =>
        {
            Refused.Unless(function is not { } needed || Tasks.IsOpen(player, needed), Refused.Condition, $"{function} isn't open yet.");
            return answer(player, request);
        });

    /// <summary>Answers what takes a while to find.</summary>
    /// <param name="find">Looks for it while others act, and returns the answer, which has its turn.</param>
    protected static void Finds<TRequest, TReply>(Func<People, TRequest, Func<Player, TReply>> find)
        where TRequest : IMessage<TRequest>, new() where TReply : IMessage<TReply> =>
        s_Answers.Add(MessageTypes.IdOf<TRequest>(), (people, body) =>
        {
            var request = new TRequest();
            request.MergeFrom(body);
            var answer = find(people, request);
            return player => answer(player);
        });

    protected static void Gives(ConfigIdType kind, Gift give) => s_Gifts.Add(kind, give);

    /// <summary>A currency that isn't simply counted.</summary>
    protected static void Gives(CurrencyType type, Gift give) => s_Currencies.Add(type, give);

    /// <summary>Happens with the player's next sign of life after a moment, at the latest six seconds later; 0 is never.</summary>
    /// <param name="when">Must move on when it has happened.</param>
    protected static void Due(Func<Player, int> when, Action<Player> happen) => s_Due.Add((when, happen));

    /// <summary>Tells the client of a figure whenever something that the player did has changed it.</summary>
    protected static void Watches(Func<Player, int> figure, Func<int, IMessage> tell) => s_Watched.Add((figure, tell));

    /// <summary>Hears of everything that players do and tasks may count: see <see cref="Player.Did"/>.</summary>
    protected static void Hears(Action<Player, Deed> listener) => s_Listeners.Add(listener);

    /// <summary>Tells the client at the login.</summary>
    protected static void Describes(Action<Player, User.S_INIT_USER_INFO> describe) => s_Described.Add(describe);

    /// <summary>Knows what others see of somebody: a field that any message about people may have.</summary>
    /// <param name="value">Of the first, for the eyes of the second.</param>
    protected static void Shows(string field, Func<Player, Player, object> value) => s_Shown.Add(field, value);

    /// <summary>Sells products of a type. What nobody offers can't be bought; several may sell of one type, each its own.</summary>
    protected static void Sells(ProductType type, Func<Player, DRProduct, bool> isOffered, Action<Player, DRProduct, RESOURCE>? delivered = null,
        Func<Player, DRProduct, float>? price = null, Func<Player, DRProduct, int>? since = null) => s_Shops.Add(new Shop(type, isOffered, delivered, price, since));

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
