/*
 * Keeps the registered figures in groups by type and state, and shares out the roles within each
 * group. Registering, unregistering and setting a master count all end in AssignMasters, which
 * fills up missing masters and then points the other figures at the first one. SpineItem leaves
 * its group before it changes its key and joins again afterwards.
 */
namespace Vantry.Game;

/// <summary>Decides which figures are animated themselves (masters), and which take the pose of one of them.</summary>
public static class SpineMasterSlaveManager
{
    private const int c_DefaultMastersPerGroup = 1;

    private static readonly Dictionary<(int TypeId, string State), List<SpineItem>> s_Groups = [];
    private static readonly Dictionary<(int TypeId, string State), int> s_CustomMasters = [];

    /// <summary>
    /// Returns a new list, so callers can change it without touching the group.
    /// </summary>
    public static List<SpineItem> GetItemsByGroup(int typeID, string stateKey) => [.. s_Groups.GetValueOrDefault((typeID, stateKey)) ?? []];

    public static List<SpineItem> GetMastersByGroup(int typeID, string stateKey) =>
        GetItemsByGroup(typeID, stateKey).FindAll(static item => item.IsMaster);

    /// <summary>Sets how many masters a group of figures has; less than 1 for the default.</summary>
    public static void SetMastersPerGroup(int typeID, string stateKey, int count)
    {
        // The count may be set before the group has any figures; it then waits for the first one
        // to register.
        s_CustomMasters[(typeID, stateKey)] = count < 1 ? c_DefaultMastersPerGroup : count;
        AssignMasters((typeID, stateKey));
    }

    /// <summary>Makes a figure a master.</summary>
    public static void ManualPromote(SpineItem item)
    {
        if (!item.IsMaster)
        {
            item.SetMaster(null);
        }
    }

    internal static void RegisterItem(SpineItem item)
    {
        var key = KeyOf(item);
        if (!s_Groups.TryGetValue(key, out var group))
        {
            group = [];
            s_Groups.Add(key, group);
        }

        // SpineItem joins both when it is set up and when it is enabled, so the same figure can
        // arrive twice.
        if (!group.Contains(item))
        {
            group.Add(item);
        }

        AssignMasters(key);
    }

    internal static void UnregisterItem(SpineItem item)
    {
        // The key is built from the item's present type and state, so these must still be the ones
        // it registered with.
        var key = KeyOf(item);
        if (!s_Groups.TryGetValue(key, out var group) || !group.Remove(item))
        {
            return;
        }

        if (group.Count == 0)
        {
            s_Groups.Remove(key);
            // A custom count ends with its group; figures that come later start with the default
            // of 1.
            s_CustomMasters.Remove(key);
        }
        else
        {
            AssignMasters(key);
        }
    }

    private static (int, string) KeyOf(SpineItem item) => (item.AnimationTypeID, item.StateKey);

    // Makes the first figures of a group masters. All others take the pose of the first one.
    private static void AssignMasters((int, string) key)
    {
        if (!s_Groups.TryGetValue(key, out var group))
        {
            return;
        }

        // With a count of 3 and 5 figures, 1 of them a master, 2 are promoted and 2 follow.
        // Independent figures count as masters. A negative result promotes none, and surplus
        // masters keep their role.
        int missing = s_CustomMasters.GetValueOrDefault(key, c_DefaultMastersPerGroup) - group.Count(static item => item.IsMaster);
        foreach (var item in group.Where(static item => !item.IsMaster).Take(Math.Max(0, missing)).ToList())
        {
            item.SetMaster(null);
        }

        var first = group.Find(static item => item.IsMaster);
        foreach (var item in group)
        {
            // After a master has left, its followers still point to it, and this moves them to the
            // new first master.
            if (!item.IsMaster && item.CurrentMaster != first)
            {
                item.SetMaster(first);
            }
        }
    }
}
