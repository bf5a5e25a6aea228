/*
 * Draws from the shared generator, which can't be seeded, so results aren't repeatable.
 */
namespace Vantry.Game;

public static class RandomUtility
{
    /// <summary>Chooses a key at random, by the weights; the default value if there are none.</summary>
    public static T? RandomElementWeighted<T>(IReadOnlyCollection<KeyValuePair<T, float>> weightedDic)
    {
        float place = Random.Shared.NextSingle() * weightedDic.Sum(each => each.Value);
        foreach (var (key, weight) in weightedDic)
        {
            place -= weight;
            // The draw can be exactly 0, which would otherwise choose a leading entry of weight 0.
            if (weight != 0 && place <= 0)
            {
                return key;
            }
        }

        return default;
    }

    public static void Shuffle<T>(IList<T> list)
    {
        for (int i = list.Count - 1; i > 0; i--)
        {
            // The bound is exclusive; i + 1 lets an element keep its place, which an even shuffle
            // needs.
            int other = Random.Shared.Next(i + 1);
            (list[i], list[other]) = (list[other], list[i]);
        }
    }
}
