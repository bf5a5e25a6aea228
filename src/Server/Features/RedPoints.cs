using GameExpand;

namespace Vantry.Server;

/// <summary>What waits for players because of others, such as somebody who asks to be a friend.</summary>
internal sealed class RedPoints : Feature
{
    private static readonly Dictionary<int, Func<Player, int>> s_Counts = [];

    public RedPoints() => Answers<C_USER_RED_POINT, S_USER_RED_POINT>(static (player, _) => new S_USER_RED_POINT
    {
        List = { s_Counts.Select(each => new USER_RED_POINT_DATA { NodeKey = each.Key, Count = each.Value(player) }) }
    });

    /// <param name="kind">1 are friends, 2 is the club.</param>
    public static void Add(int kind, Func<Player, int> count) => s_Counts.Add(kind, count);
}
