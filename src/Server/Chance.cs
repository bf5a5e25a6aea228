namespace Vantry.Server;

internal static class Chance
{
    /// <summary>Returns a random index of the list; the larger an element's weight, the more likely it is.</summary>
    public static int PickIndex<T>(IReadOnlyList<T> all, Func<T, int> weight)
    {
        int point = Random.Shared.Next(Math.Max(1, all.Sum(weight)));
        int place = 0;
        while (place < all.Count - 1 && (point -= weight(all[place])) >= 0)
        {
            place++;
        }

        return place;
    }
}
