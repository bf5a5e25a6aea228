namespace Vantry.Game;

/// <summary>
/// What a part of the game offers to the others. Each says so once, in its constructor; all are found by themselves, and nobody lists them.
/// </summary>
public abstract class Feature
{
    private static readonly Dictionary<string, Action<Action>> s_Logins = [];
    private static readonly List<Func<HudPart>> s_HudParts = [];
    private static bool s_AreFound;

    internal static IEnumerable<Func<HudPart>> HudParts => s_HudParts;

    /// <summary>Once for the program: what is said here holds for every login.</summary>
    internal static void FindAll()
    {
        if (s_AreFound)
        {
            return;
        }
        s_AreFound = true;
        foreach (var type in typeof(Feature).Assembly.GetTypes()
            .Where(static type => type.IsSubclassOf(typeof(Feature)) && !type.IsAbstract).OrderBy(static type => type.Name, StringComparer.Ordinal))
        {
            Activator.CreateInstance(type);
        }
    }

    /// <summary>None for a manager that has nothing to bring up.</summary>
    internal static Action<Action>? LoginOf(string manager) => s_Logins.GetValueOrDefault(manager);

    internal static IEnumerable<string> LoginManagers => s_Logins.Keys;

    /// <summary>Comes up at every login: in the order that is kept there, or after everybody in it.</summary>
    /// <param name="start">Calls back when it is ready, if the login is to wait for it.</param>
    protected static void AtLogin(string manager, Action<Action> start) => s_Logins.Add(manager, start);

    /// <summary>Comes and goes. The program's activities are asked at every login how they stand; there is one of each.</summary>
    protected static void Runs(Func<ActivityBase> make) => ActivityMgr.Add(make);

    /// <summary>Gives things on the map, which are seen to fly to where they are kept.</summary>
    /// <param name="home">An entrance, or none for the bag.</param>
    /// <param name="effect">What carries them; nothing while none are given.</param>
    protected static void Drops(ActivityDropType type, GameFunctionType home, Func<string> effect) => ActivityMgr.Add(type, home, effect);

    /// <summary>Measures kinds of conditions.</summary>
    protected static void Measures(params ReadOnlySpan<Func<ConditionItemBase>> kinds) => ConditionMgr.Add(kinds);

    /// <summary>Whoever leads to this form from outside goes this way.</summary>
    protected static void Opens(UIFormId form, Door door) => Doors.Add(form, door);

    protected static void Opens(UIFormId form, Action<object?, Action<UIFormId, object?>> door) => Doors.Add(form, (data, open) =>
    {
        door(data, open);
        return true;
    });

    /// <summary>Knows how many of such things the player has.</summary>
    protected static void Counts(ConfigIdType kind, Func<int, int> count) => GameResourceMgr.Add(kind, count);

    /// <summary>Applies its part of every change-set, in the order of the steps.</summary>
    protected static void Takes(GainStep step, Action<ChangeSet> take) => AnalysisServerMgr.Add(step, take);

    /// <summary>Makes what stands on maps of a type.</summary>
    protected static void Makes(MapType map, Func<ItemInfo, ItemCtrl> make) => ItemCtrl.Add(map, make);

    /// <summary>Reads what a map of a type shows, while the clouds close before it.</summary>
    protected static void Prepares(MapType map, Action prepare) => MapMgr.Add(map, prepare);

    /// <summary>Puts together what stands on a map under these names: see <see cref="EntityTemplates.Add"/>.</summary>
    protected static void Builds(string folder, Func<string, Node?> build) => EntityTemplates.Add(folder, build);

    /// <summary>Plays effects of these names in forms, as figures: see <see cref="EffectFigures.Add"/>.</summary>
    protected static void Plays(string names, Func<string, FigureView?> create) => EffectFigures.Add(names, create);

    /// <summary>Shows something around the map.</summary>
    protected static void Frames(Func<HudPart> part) => s_HudParts.Add(part);
}
