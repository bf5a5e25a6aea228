namespace Vantry.Game;

/// <summary>The order of what lists show.</summary>
public static class RowOrder
{
    /// <summary>
    /// Leaves whatever a list shows in its place until the list is opened again, so that the next tap hits what it is meant for. What is new takes the place of what has
    /// gone, or else comes last. Rows only move up if something goes and nothing new comes.
    /// </summary>
    /// <param name="rows">What the list would show if it were just opened.</param>
    /// <param name="shown">What it shows; empty if it is just opened.</param>
    public static List<T> KeepPlaces<T, TId>(this IEnumerable<T> rows, IEnumerable<T> shown, Func<T, TId> idOf)
        where TId : notnull
    {
        List<T> left = [.. rows];
        TId[] places = [.. shown.Select(idOf)];
        var added = new Queue<T>(left.Where(row => !places.Contains(idOf(row))));
        List<T> kept = [];
        foreach (var id in places)
        {
            if (left.FindIndex(row => idOf(row).Equals(id)) is >= 0 and var index)
            {
                kept.Add(left[index]);
            }
            else if (added.TryDequeue(out var next))
            {
                kept.Add(next);
            }
        }

        return [.. kept, .. added];
    }
}
