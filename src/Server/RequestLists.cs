using System.Collections;

namespace Vantry.Server;

/// <summary>The lists in requests, such as those of a merge.</summary>
internal static class RequestLists
{
    // Former clients name a place for everything that waits in one request, and would never get onto their island if it was refused.
    private const int c_MaxPlaces = 10_000;

    /// <summary>Refuses a request with too many entries. From the lists of queries, repeated entries are removed.</summary>
    public static void Normalize(IMessage request, bool isQuery)
    {
        int most = request is MergeItem.C_ITEM_WAIT_FOR_PLACE ? c_MaxPlaces : RequestRules.MaxListEntries;
        Refused.Unless(LengthOf(request, most) <= most, Refusal.Mismatch, $"The lists of a request may have {most} entries.");
        foreach (var list in isQuery ? ListsOf(request).OfType<IList>() : [])
        {
            object[] once = [.. list.Cast<object>().Distinct()];
            if (once.Length < list.Count)
            {
                list.Clear();
                Array.ForEach(once, each => list.Add(each));
            }
        }
    }

    private static IEnumerable<object?> ListsOf(IMessage message) =>
        message
            .FieldsOf()
            .Select(static field => field.Property)
            .Where(static field =>
                typeof(IList).IsAssignableFrom(field.PropertyType) || typeof(IMessage).IsAssignableFrom(field.PropertyType)
            )
            .Select(field => field.GetValue(message));

    private static int LengthOf(object? value, int most) =>
        value switch
        {
            IList list when list.Count > most => list.Count,
            IList list => list.Count + list.OfType<IMessage>().Sum(each => LengthOf(each, most)),
            IMessage message => ListsOf(message).Sum(list => LengthOf(list, most)),
            _ => 0,
        };
}
