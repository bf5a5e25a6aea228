/*
 * Turns what a player has into lines of text and names the differences between two such snapshots.
 * Capture reads the promised states, the lit dots, the activities and the managers' own
 * properties; PartsOf flattens nested values and Count makes the lines. FindChanges is called on
 * the later snapshot and given the earlier one. The text is made at once, so objects that go on
 * changing afterwards don't alter a snapshot.
 */
using System.Collections;
using System.Reflection;
using Google.Protobuf;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>What a player has and a new login must show again: by the promises of all features, see <see cref="Promises.ExpectStateKept"/>, and by all that managers know from the server.</summary>
internal sealed class Belongings
{
    /// <summary>
    /// Shares the keys of m_All with the names of the promises and the activity kinds, so no
    /// promise may bear this name: the later entry would replace the earlier one.
    /// </summary>
    private const string c_Dots = "red dots";
    private const string c_ChatPrefix = "Root.Chat.";

    // What changes by itself, or is a choice of the moment.
    private static readonly string[] s_ChangingProperties =
    [
        "ChatMessageList_World",
        "ChatMessageList_Club",
        "ChatMessageList_Friend",
        "PlayerLanternInfo",
        "NextUpdateWeatherTime",
        "CurrWeatherConfigId",
        "LastMapId",
        "CurrentInfo",
        "InteractionElfDic",
        "Told",
    ];

    // What managers keep of the player's choices in forms, and how far he has followed a journey.
    private static readonly string[] s_Choices =
    [
        nameof(TravelMgr.State),
        nameof(TravelMgr.m_CurrentTravelProcess),
        nameof(TravelMgr.CurrentTravelEnum),
        nameof(TravelMgr.CurrentTravelArea),
        nameof(TravelMgr.CurrentSelectAddressId),
        nameof(FashionCatalogManager.CurrentQuality),
        nameof(FashionCatalogManager.CurrentRoleIsCollect),
        nameof(FashionCatalogManager.CurrentElfIsCollect),
        nameof(FashionCatalogManager.openViewEnum),
        nameof(FashionCatalogManager.Ctype),
        nameof(FashionCatalogManager.CurrentSelectItemIndex),
        nameof(FashionCatalogManager.m_CurrentSelectPartTypeIndex),
        nameof(ElfDressManager.DressSelect),
        nameof(ElfDressManager.EntityElfItem),
        nameof(ElfDressManager.ElfChainId),
        nameof(ElfDressManager.EntityElfSkinItem),
        nameof(LandparcelGiftManager.CurrentIndex),
        nameof(FriendManager.isScearched),
        nameof(FriendManager.NextCanRefreshTime),
        nameof(ShopManager.CurrentTog),
        nameof(ShopManager.CurrentTab),
    ];

    // What only managers set. The rest are choices of open forms.
    private static readonly (Type Manager, PropertyInfo Property)[] s_Known =
    [
        .. GameStart
            .Types.Where(static type => !type.IsAbstract && type.IsAssignableTo(typeof(IManager)))
            .SelectMany(static type =>
                type.GetProperties(BindingFlags.Public | BindingFlags.Instance)
                    .Where(property =>
                        property.SetMethod is not { IsPublic: true }
                        && !s_ChangingProperties.Contains(property.Name)
                        && !s_Choices.Contains(property.Name)
                        && HasField(property)
                    )
                    .Select(property => (type, property))
            ),
    ];

    /// <summary>
    /// Compared strictly: an entry that was empty and now has lines, or the other way round, is a
    /// change. Entries in m_Known count only if both snapshots have something there.
    /// </summary>
    private readonly Dictionary<string, string[]> m_All = [];
    private readonly Dictionary<string, string[]> m_Known = [];

    /// <summary>
    /// Writes an entry even where there is nothing to note, as Compare looks up each key of the
    /// later snapshot in the earlier one and would throw if it were missing.
    /// </summary>
    public static Belongings Capture()
    {
        Belongings now = new();
        foreach (var (name, state) in PromisesTest.All.SelectMany(static each => each.Belongings))
        {
            // Count has to stay inside the try. The states are mostly lazy queries, so a missing
            // house throws only when Count walks through them, not when state() is called.
            try
            {
                now.m_All[name] = Count(state().Cast<object>());
            }
            catch (Exception error) when (error is NullReferenceException or KeyNotFoundException)
            {
                // Not everybody has a street or a stall.
                now.m_All[name] = [];
            }
        }

        // News, which may arrive at any time, has quiet dots.
        now.m_All[c_Dots] = Count(
            LitBelow(GameEntry.RedDot.Root).Where(static name => !name.StartsWith(c_ChatPrefix, StringComparison.Ordinal))
        );
        foreach (var kind in Enum.GetValues<GameFunctionType>())
        {
            // The activity's own properties and those of its record go into one list, so an equal
            // name and value in both becomes a single line with x2. Info must be there once the
            // activity is, because StateOf asks it for its type.
            now.m_All[$"{kind}"] =
                ActivityMgr.HasInstance && ActivityMgr.Instance.GetActivity(kind) is { } activity
                    ? Count(StateOf(activity).Concat(StateOf(activity.Info!)))
                    : [];
        }

        foreach (var (manager, property) in s_Known)
        {
            // A manager that has no instance is noted as empty, which makes FindChanges pass over
            // its properties instead of reporting them as gone.
            now.m_Known[$"{manager.Name}.{property.Name}"] = ReadStaticProperty(manager, "HasInstance") is true
                ? Count(PartsOf(property.GetValue(ReadStaticProperty(manager, "Instance"))))
                : [];
        }

        return now;
    }

    /// <summary>
    /// An empty result means that nothing was lost or added. The filter asks for lines on both
    /// sides, so a property which was filled before and is empty now is not reported here; what
    /// must not vanish needs a promise of its own.
    /// </summary>
    public IEnumerable<string> FindChanges(Belongings before) =>
        Compare(before.m_All, m_All)
            // Some is only read when a form asks for it.
            .Concat(Compare(before.m_Known, m_Known.Where(each => each.Value.Length > 0 && before.m_Known[each.Key].Length > 0)));

    /// <summary>
    /// Reports both directions, and so a changed value gives two lines: with "(7, 3) x1" before and
    /// "(7, 4) x1" now, the first is gone and the second is there. Order plays no part, since
    /// Except treats both sides as sets.
    /// </summary>
    private static IEnumerable<string> Compare(Dictionary<string, string[]> before, IEnumerable<KeyValuePair<string, string[]>> now) =>
        now.SelectMany(each =>
            before[each.Key]
                .Except(each.Value)
                .Select(gone => $"{each.Key}: {gone} is gone")
                .Concat(each.Value.Except(before[each.Key]).Select(added => $"{each.Key}: {added} is there"))
        );

    /// <summary>
    /// Except ignores duplicates, so the number of equal texts is written into the line: two
    /// entries "5" become "5 x2", and losing one of them leaves "5 x1", which differs. Entries need
    /// a ToString that shows their content, or only their number is compared.
    /// </summary>
    private static string[] Count(IEnumerable<object> all) =>
        [.. all.CountBy(static one => one.ToString()!).Select(static one => $"{one.Key} x{one.Value}")];

    // Nothing of what is empty, or no plain data.
    private static IEnumerable<object> PartsOf(object? value) =>
        value switch
        {
            null or "" or 0 or false => [],
            string or int or long or bool or Enum or IMessage => [value],
            IDictionary map => map.Keys.Cast<object>().SelectMany(key => PartsOf(map[key]).Select(part => $"{key}: {part}")),
            IEnumerable all => all.Cast<object?>().SelectMany(PartsOf),
            _ => [],
        };

    // What an activity itself knows, or its record.
    private static IEnumerable<object> StateOf(object holder) =>
        holder
            .GetType()
            .GetProperties(BindingFlags.Public | BindingFlags.Instance)
            .Where(static property => !s_ChangingProperties.Contains(property.Name) && HasField(property))
            .SelectMany(property => PartsOf(property.GetValue(holder)).Select(part => $"{property.Name}: {part}"));

    /// <summary>
    /// Looks for the field which the language makes for an auto-property, so computed properties
    /// are left out. It asks the declaring type because reflection doesn't return private fields of
    /// a base class through a derived one.
    /// </summary>
    private static bool HasField(PropertyInfo property) =>
        property.DeclaringType!.GetField($"<{property.Name}>k__BackingField", BindingFlags.NonPublic | BindingFlags.Instance) != null;

    /// <summary>
    /// Closes SingletonHolder over a manager type known only at run time. The property is static,
    /// hence the null target, and its name must exist there.
    /// </summary>
    private static object? ReadStaticProperty(Type manager, string name) =>
        typeof(SingletonHolder<>).MakeGenericType(manager).GetProperty(name)!.GetValue(null);

    /// <summary>
    /// Goes down to the leaves and names only those above zero. The value of a node with children
    /// is not looked at, so one lit leaf gives one line and not another for each of its parents.
    /// </summary>
    private static IEnumerable<string> LitBelow(RedDotNode node) =>
        node.ChildCount == 0
            ? node.Value > 0
                ? [node.FullName]
                : []
            : node.GetAllChild().SelectMany(LitBelow);
}
