using GameExpand;

namespace Vantry.Server;

/// <summary>Red dots for what other players cause, such as a request for friendship.</summary>
internal sealed class RedPoints : Feature
{
    private static readonly Dictionary<int, Func<Player, int>> s_Counts = [];

    public RedPoints() =>
        OnQuery<C_USER_RED_POINT, S_USER_RED_POINT>(
            static (player, _) =>
                new S_USER_RED_POINT
                {
                    List = { s_Counts.Select(each => new USER_RED_POINT_DATA { NodeKey = each.Key, Count = each.Value(player) }) },
                }
        );

    /// <param name="kind">1 for friends, 2 for the club.</param>
    public static void Add(int kind, Func<Player, int> count) => s_Counts.Add(kind, count);
}
