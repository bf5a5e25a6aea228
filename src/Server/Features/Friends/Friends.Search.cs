using System.Runtime.CompilerServices;
using GameExpand;
using Microsoft.Extensions.Caching.Memory;

namespace Vantry.Server;

// The search for people to be friends with, and suggestions for those who search for nobody.
internal sealed partial class Friends
{
    private const int c_MaxCacheBytes = 1 << 24;
    private const int c_OverheadBytes = 1 << 13;

    private static readonly TimeSpan s_CacheTime = TimeSpan.FromMinutes(5);
    private static readonly ConditionalWeakTable<People, MemoryCache> s_Snapshots = [];

    private static Func<Player, S_FRIEND_SEARCH_LIST> Search(People people, C_FRIEND_SEARCH_LIST request)
    {
        string text = request.SearchContent.Trim();
        Player[] found = text == "" ? [] : [.. people.Names.Find(text, Most + 1).Select(id => SnapshotOf(people, id))];
        return player => new S_FRIEND_SEARCH_LIST
        {
            UserList =
            {
                ProfilesOf(
                    player,
                    text == ""
                        ? Recommended(player)
                        : NeighboursLike(player, text)
                            .Concat(Nameless(player, text))
                            .Concat(found.Select(each => people.PeekCached(each.UserId) ?? each))
                            .Where(each => each.UserId != player.UserId)
                            .Take(Most)
                ),
            },
        };
    }

    /// <summary>Somebody as last saved, with what lists show. The whole records of all who are found would fill the memory if many search at once.</summary>
    internal static Player SnapshotOf(People people, int id) =>
        s_Snapshots
            .GetValue(people, static _ => new MemoryCache(new MemoryCacheOptions { SizeLimit = c_MaxCacheBytes }))
            .GetOrCreate(
                (id, people.EvictionCount),
                entry =>
                {
                    var shown = people.ReadSaved(id);
                    entry.SetAbsoluteExpiration(s_CacheTime).SetSize(shown.Data.CalculateSize() + c_OverheadBytes);
                    return shown;
                }
            )!;

    /// <summary>Somebody whom lists show to many players. No whole record is read for that.</summary>
    internal static Player PeekForList(People people, int id) =>
        Neighbours.Contains(id) ? people.Peek(id) : people.PeekCached(id) ?? SnapshotOf(people, id);

    private static IEnumerable<Player> Recommended(Player player)
    {
        Player[] others =
        [
            .. player.People.SuggestedPlayers.Where(other =>
                other.UserId != player.UserId
                && !AreFriends(player, other.UserId)
                && !IsBlocked(player, other.UserId)
                && Conditions.IsOpen(other, GameFunctionType.Friends)
            ),
        ];
        Random.Shared.Shuffle(others);
        // People to whom the player has already sent a request come last.
        return others.OrderBy(other => AskedAt(other, player.UserId) > 0).Take(World.Rows<SocialNumbers>()[0].Recommended);
    }

    // A player who hasn't chosen a name yet, and is called by this number.
    private static IEnumerable<Player> Nameless(Player player, string text) =>
        int.TryParse(text, CultureInfo.InvariantCulture, out int id)
        && id > Neighbours.LastId
        && player.People.Find(id, isToChange: false) is { Data.NickName: "" } found
            ? [found]
            : [];

    // Neighbours whose name in the player's language contains the text.
    private static IEnumerable<Player> NeighboursLike(Player player, string text) =>
        Neighbours
            .Ids.Select(player.People.Peek)
            .Where(each =>
                $"{each.UserId}" == text || PublicProfile.NameOf(each, player).Contains(text, StringComparison.OrdinalIgnoreCase)
            );
}
