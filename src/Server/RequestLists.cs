using System.Collections;

namespace Vantry.Server;

/// <summary>The lists in requests, such as those of a merge.</summary>
internal static class RequestLists
{
    // An island has half as many tiles, and a merge names what lies there and what becomes of it.
    private const int c_MaxEntries = 1000;

    /// <summary>Refuses a request with too many entries. From the lists of queries, repeated entries are removed.</summary>
    public static void Normalize(IMessage request, bool isQuery)
    {
        Refused.Unless(LengthOf(request) <= c_MaxEntries, Refusal.Mismatch, $"The lists of a request may have {c_MaxEntries} entries.");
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

    private static int LengthOf(object? value) =>
        value switch
        {
            IList { Count: > c_MaxEntries } list => list.Count,
            IList list => list.Count + list.OfType<IMessage>().Sum(LengthOf),
            IMessage message => ListsOf(message).Sum(LengthOf),
            _ => 0,
        };
}
