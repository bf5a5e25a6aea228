namespace Vantry.Server;

internal static class Chance
{
    /// <summary>Draws a place in a list, by weights.</summary>
    public static int Pick<T>(IReadOnlyList<T> all, Func<T, int> weight)
    {
        int point = Random.Shared.Next(Math.Max(1, all.Sum(weight))), place = 0;
        while (place < all.Count - 1 && (point -= weight(all[place])) >= 0)
        {
            place++;
        }
        return place;
    }
}
