using GameExpand;

namespace Vantry.Server;

// The search for people to be friends with, and suggestions for those who search for nobody.
internal sealed partial class Friends
{
    private static S_FRIEND_SEARCH_LIST Search(Player player, C_FRIEND_SEARCH_LIST request)
    {
        string text = request.SearchContent.Trim();
        return new S_FRIEND_SEARCH_LIST { UserList = { ProfilesOf(player, text == "" ? Recommended(player) : Find(player, text)) } };
    }

    // People with this number, or with the text in the name that the player reads.
    private static IEnumerable<Player> Find(Player player, string text) =>
        Neighbours
            .Ids.Select(player.People.Peek)
            .Concat(player.People.Players)
            .Where(each =>
                each.UserId != player.UserId
                && ($"{each.UserId}" == text || PublicProfile.NameOf(each, player).Contains(text, StringComparison.OrdinalIgnoreCase))
            )
            .Take(Most);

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
}
