using GameExpand;

namespace Vantry.Server;

// What other features need to know about the friendship of two people.
internal sealed partial class Friends
{
    public static bool AreFriends(Player player, int other) => FindTie(player, other)?.Since > 0;

    /// <summary>All friends of a player, by their numbers.</summary>
    public static int[] Of(Player player) =>
        [.. player.Get<FriendsData>().Ties.Where(static tie => tie.Value.Since > 0).Select(static tie => tie.Key)];

    /// <summary>Refuses if the two aren't friends.</summary>
    public static void RequireFriends(Player player, int other) =>
        Refused.Unless(AreFriends(player, other), Refusal.Parted, $"{other} isn't a friend.");

    /// <summary>Whether the two are friends, and neither has blocked the other.</summary>
    public static bool CanTalk(Player player, Player other) =>
        AreFriends(player, other.UserId) && !IsBlocked(player, other.UserId) && !IsBlocked(other, player.UserId);

    /// <summary>Whether the player has blocked the other one.</summary>
    public static bool IsBlocked(Player player, int other) => FindTie(player, other)?.IsBlocked == true;

    public static void SetBlocked(Player player, int other, bool isBlocked) => TieOf(player, other).IsBlocked = isBlocked;

    public static int[] BlockedBy(Player player) =>
        [.. player.Get<FriendsData>().Ties.Where(static tie => tie.Value.IsBlocked).Select(static tie => tie.Key)];

    public static int ClosenessOf(Player player, int other) => FindTie(player, other)?.Closeness ?? 0;

    public static int LevelOf(Player player, int other) => FriendRules.LevelOf(World.Tables, ClosenessOf(player, other)).ID;

    /// <summary>Raises the closeness of two people. Both are told if they reach a new level.</summary>
    public static void BringCloser(Player player, Player other, int closeness)
    {
        int before = LevelOf(player, other.UserId);
        int total = ClosenessOf(player, other.UserId) + closeness;
        TieOf(player, other.UserId).Closeness = total;
        TieOf(other, player.UserId).Closeness = total;
        int level = LevelOf(player, other.UserId);
        if (level == before)
        {
            return;
        }

        foreach (var (to, friend) in ((Player, Player)[])[(player, other), (other, player)])
        {
            to.Pushes.Add(
                new S_FRIEND_INTIMACY_LEVEL_UP_PUSH
                {
                    TriggerUserId = player.UserId,
                    FriendUserId = other.UserId,
                    FriendNickName = PublicProfile.NameOf(friend, to),
                    OldIntimacyLevel = before,
                    IntimacyLevel = level,
                    FriendDressIds = { PublicProfile.DressOf(friend).Select(static id => (uint)id) },
                }
            );
        }
    }

    /// <summary>What the player's data says about the other one. It may be changed.</summary>
    public static TieData TieOf(Player player, int other)
    {
        var ties = player.Get<FriendsData>().Ties;
        if (!ties.TryGetValue(other, out var tie))
        {
            tie = new TieData();
            ties.Add(other, tie);
        }

        return tie;
    }

    private static TieData? FindTie(Player player, int other) => player.Get<FriendsData>().Ties.GetValueOrDefault(other);

    // When somebody has asked the player for friendship; 0 if there is no open request.
    private static int AskedAt(Player player, int applicant)
    {
        int at = World.CapAtNow(FindTie(player, applicant)?.AskedAt ?? 0);
        return at > 0 && at + FriendRules.ApplicationSeconds > World.Now ? at : 0;
    }

    private static void MakeFriends(Player player, Player other)
    {
        foreach (var (one, friend) in ((Player, Player)[])[(player, other), (other, player)])
        {
            var tie = TieOf(one, friend.UserId);
            tie.Since = World.Now;
            tie.AskedAt = 0;
            one.ReportDeed(Condition.Friend);
            Chat.LetNeighbourSay(one, friend.UserId, "Hello");
        }

        PushNewFriend(other, player);
    }

    private static void PushNewFriend(Player player, Player friend) =>
        player.Pushes.Add(
            new S_FRIEND_APPLY_AGREE_PUSH
            {
                FriendUserId = friend.UserId,
                UserProfileInfo = PublicProfile.Fill(new USER_LIST_PROFILE_INFO(), friend, player),
            }
        );
}
