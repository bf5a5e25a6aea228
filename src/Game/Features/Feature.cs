namespace Vantry.Game;

/// <summary>
/// The base class of features. Each registers in its constructor what it offers to others. All features are found by reflection.
/// </summary>
public abstract class Feature
{
    private static readonly Dictionary<string, Action<Action>> s_LoginHandlers = [];
    private static readonly List<Func<HudPart>> s_HudParts = [];
    private static bool s_AreFound;

    internal static IEnumerable<Func<HudPart>> HudParts => s_HudParts;

    /// <summary>Creates all features, once for the whole program. What they register applies to every login.</summary>
    public static void CreateAll()
    {
        if (s_AreFound)
        {
            return;
        }

        s_AreFound = true;
        foreach (
            var type in typeof(Feature)
                .Assembly.GetTypes()
                .Where(static type => type.IsSubclassOf(typeof(Feature)) && !type.IsAbstract)
                .OrderBy(static type => type.Name, StringComparer.Ordinal)
        )
        {
            Activator.CreateInstance(type);
        }
    }

    /// <summary>The function that starts a manager at the login; null if there is none.</summary>
    public static Action<Action>? LoginOf(string manager) => s_LoginHandlers.GetValueOrDefault(manager);

    public static IEnumerable<string> LoginManagers => s_LoginHandlers.Keys;

    /// <summary>Starts a manager at every login, in the order of the login's list, or after all others if it isn't in there.</summary>
    /// <param name="start">Calls its argument when the manager is ready, if the login has to wait for it.</param>
    protected static void OnLogin(string manager, Action<Action> start) => s_LoginHandlers.Add(manager, start);

    /// <summary>Registers an activity, which has a beginning and an end. Its state is read at every login.</summary>
    protected static void AddActivity(Func<ActivityBase> create) => ActivityMgr.Add(create);

    /// <summary>Registers items that an activity drops on the map. They fly to where they are kept.</summary>
    /// <param name="home">The entrance to which they fly; None for the bag.</param>
    /// <param name="effect">The name of the effect that shows the flight; "" if there is none at present.</param>
    protected static void AddActivityDrop(ActivityDropType type, GameFunctionType home, Func<string> effect) =>
        ActivityMgr.Add(type, home, effect);

    /// <summary>Registers kinds of conditions.</summary>
    protected static void AddConditions(params ReadOnlySpan<Func<ConditionItemBase>> kinds) => ConditionMgr.Add(kinds);

    /// <summary>Registers how a form opens if a jump or an entrance leads to it.</summary>
    protected static void AddFormOpener(UIFormId form, FormOpener opener) => FormOpeners.Add(form, opener);

    protected static void AddFormOpener(UIFormId form, Action<object?, Action<UIFormId, object?>> opener) =>
        FormOpeners.Add(
            form,
            (data, open) =>
            {
                opener(data, open);
                return true;
            }
        );

    /// <summary>Registers how the player's number of a kind of resource is counted.</summary>
    protected static void AddResourceCounter(ConfigIdType kind, Func<int, int> count) => GameResourceMgr.Add(kind, count);

    /// <summary>Registers a handler for every change-set. Handlers run in the order of the steps.</summary>
    protected static void OnChangeSet(GainStep step, Action<ChangeSet> take) => AnalysisServerMgr.Add(step, take);

    /// <summary>Registers how the items on maps of a type are created.</summary>
    protected static void AddItemFactory(MapType map, Func<ItemInfo, ItemCtrl> create) => ItemCtrl.Add(map, create);

    /// <summary>Registers what is read before a map of a type is shown, while the clouds close.</summary>
    protected static void OnMapLoading(MapType map, Action prepare) => MapMgr.Add(map, prepare);

    /// <summary>Registers how entities with these names are built: see <see cref="EntityTemplates.Add"/>.</summary>
    protected static void AddEntityTemplate(string folder, Func<string, Node?> build) => EntityTemplates.Add(folder, build);

    /// <summary>Registers effects in forms that are played as figures: see <see cref="EffectFigures.Add"/>.</summary>
    protected static void AddEffectFigure(string names, Func<string, FigureView?> create) => EffectFigures.Add(names, create);

    /// <summary>Registers a part of the main form.</summary>
    protected static void AddHudPart(Func<HudPart> part) => s_HudParts.Add(part);
}
