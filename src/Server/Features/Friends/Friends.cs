/*
 * Handles requests for friendship, from sending to accepting or ignoring, as well as the end of a
 * friendship, and fills the profile fields about it. Each player keeps a tie for each person they
 * deal with: a friendship is written into the ties of both, but an open request only into the tie
 * of the one who was asked. Apply stores such a request, or makes friends at once if the other
 * side has asked already; Decide answers stored ones. Neighbours go through Apply too, when the
 * schedule says that one of their calls is due.
 */
using GameExpand;

namespace Vantry.Server;

/// <summary>Friends, requests for friendship, and blocked people.</summary>
internal sealed partial class Friends : Feature
{
    public Friends()
    {
        AddProfileField("isFriend", static (who, to) => AreFriends(to, who.UserId));
        // Looks into the data of the person shown, to see whether the reader has an open request
        // there. The next field looks the other way, for a request from that person to the reader.
        AddProfileField("isApplyFriend", static (who, to) => AskedAt(who, to.UserId) > 0);
        AddProfileField("friendApplyTime", static (who, to) => AskedAt(to, who.UserId));
        AddProfileField("intimacy", static (who, to) => ClosenessOf(to, who.UserId));
        AddProfileField("intimacyLevel", static (who, to) => LevelOf(to, who.UserId));
        AddProfileField("intimacyLevelReward", static (who, to) => FindTie(to, who.UserId)?.Claimed ?? []);
        RedPoints.Add((int)RedPointType.Friends, static player => Applicants(player).Length);
        Conditions.AddMeasure(Condition.Friend, static (player, _) => Of(player).Length);
        Mail.AddTrigger("Friends", static player => Of(player).Length);
        OnQuery<C_FRIEND_LIST, S_FRIEND_LIST>(static (player, _) => new S_FRIEND_LIST { UserList = { ProfilesOf(player, Of(player)) } });
        OnQuery<C_FRIEND_SEARCH_LIST, S_FRIEND_SEARCH_LIST>(Search);
        // Text that isn't a number becomes id 0.
        OnCommand<C_FRIEND_APPLY, S_FRIEND_APPLY>(
            static (player, request) =>
                Apply(player, int.TryParse(request.FriendUserId, CultureInfo.InvariantCulture, out int id) ? id : 0),
            GameFunctionType.Friends
        );
        OnQuery<C_FRIEND_APPLY_LIST, S_FRIEND_APPLY_LIST>(
            static (player, _) => new S_FRIEND_APPLY_LIST { UserList = { ProfilesOf(player, Applicants(player)) } }
        );
        OnCommand<C_FRIEND_APPLY_AUTH, S_FRIEND_APPLY_AUTH>(Decide);
        OnCommand<C_FRIEND_DELETE, S_FRIEND_DELETE>(EndFriendship);
        OnQuery<C_USER_DETAIL_INFO, S_USER_DETAIL_INFO>(
            static (player, request) =>
                new S_USER_DETAIL_INFO
                {
                    Info = PublicProfile.Fill(
                        new USER_DETAIL_INFO(),
                        PublicProfile.GetPlayer(player, request.TargetUserId, isToChange: false),
                        player
                    ),
                }
        );
        // NextCall gives the earliest time in Calls, or 0 if none waits. SendDueRequest then takes
        // out that entry and applies in the neighbour's name.
        Schedule(static player => NextCall(player), SendDueRequest);
    }

    /// <summary>
    /// Since is cleared on both sides, or one of them would still count the other as a friend.
    /// Closeness and claimed rewards stay in the ties, so two people who make friends again go on
    /// from the level they had.
    /// </summary>
    private static S_FRIEND_DELETE EndFriendship(Player player, C_FRIEND_DELETE request)
    {
        RequireFriends(player, request.FriendUserId);
        var other = player.People[request.FriendUserId];
        TieOf(player, other.UserId).Since = 0;
        TieOf(other, player.UserId).Since = 0;
        Chat.DeleteFriendChat(player, other);
        other.Pushes.Add(new S_FRIEND_DEL_PUSH { FriendUserId = player.UserId });
        return new S_FRIEND_DELETE { FriendUserId = request.FriendUserId };
    }

    private static int Most => World.Tables.DTGlobalConstant.Data.FriendMax;

    /// <summary>
    /// Leaves out blocked people, requests that have run out, and ids that no longer belong to
    /// anybody.
    /// </summary>
    private static int[] Applicants(Player player) =>
        [
            .. player
                .Get<FriendsData>()
                .Ties.Where(tie => !tie.Value.IsBlocked && AskedAt(player, tie.Key) > 0 && player.People.Has(tie.Key))
                .Select(static tie => tie.Key),
        ];

    /// <summary>
    /// Ids without a player are dropped before the lookup.
    /// </summary>
    private static IEnumerable<USER_LIST_PROFILE_INFO> ProfilesOf(Player player, IEnumerable<int> ids) =>
        ProfilesOf(player, ids.Where(player.People.Has).Select(player.People.Peek));

    private static IEnumerable<USER_LIST_PROFILE_INFO> ProfilesOf(Player player, IEnumerable<Player> others) =>
        others.Select(each => PublicProfile.Fill(new USER_LIST_PROFILE_INFO(), each, player));

    // Only players have a limit of friends.
    private static bool HasRoom(Player player) => Neighbours.Contains(player.UserId) || Of(player).Length < Most;

    private static S_FRIEND_APPLY Apply(Player player, int id)
    {
        var other = PublicProfile.GetPlayer(player, id);
        // A request that has run out counts as 0 in AskedAt, so the player may ask again.
        Refused.Unless(
            other != player && !AreFriends(player, id) && AskedAt(other, player.UserId) == 0,
            Refusal.NotNow,
            $"{id} is a friend, or was asked already."
        );
        // Both need room already when the request is sent. With a limit of 50, somebody with 49
        // friends passes and somebody with 50 doesn't.
        Refused.Unless(HasRoom(player) && HasRoom(other), Refusal.Busy, "One of them has no room for more friends.");
        if (AskedAt(player, id) > 0)
        {
            // The other one has already sent a request, so they become friends.
            MakeFriends(player, other);
            // MakeFriends tells only its second player, so the one who applied is told here.
            PushNewFriend(player, other);
            return new S_FRIEND_APPLY { FriendUserId = id };
        }

        // Stands after the case of mutual requests, which adds no open request and so needs no
        // place in the list.
        Refused.Unless(
            Neighbours.Contains(id) || Applicants(other).Length < World.Tables.DTGlobalConstant.Data.FriendApplyLimit,
            Refusal.Busy,
            $"{id} has too many open requests for friendship."
        );
        TieOf(other, player.UserId).AskedAt = World.Now;
        // Counted after the request is stored, so the new one is included, unless the receiver has
        // blocked the sender.
        other.Pushes.Add(
            new S_USER_RED_POINT_UPDATE
            {
                Info = new USER_RED_POINT_DATA { NodeKey = (int)RedPointType.Friends, Count = Applicants(other).Length },
            }
        );
        ScheduleAcceptance(player, id);
        return new S_FRIEND_APPLY { FriendUserId = id };
    }

    private static S_FRIEND_APPLY_AUTH Decide(Player player, C_FRIEND_APPLY_AUTH request)
    {
        bool isForAll = request.Type is FriendRules.AcceptAll or FriendRules.IgnoreAll;
        bool isAccepted = request.Type is FriendRules.Accept or FriendRules.AcceptAll;
        // Copied into an array first, because the loop closes requests and so changes what
        // Applicants would return.
        int[] applicants = isForAll ? Applicants(player) : [request.FriendUserId];
        var reply = new S_FRIEND_APPLY_AUTH();
        foreach (int id in applicants)
        {
            Refused.Unless(AskedAt(player, id) > 0, Refusal.NotNow, $"{id} has no open request for friendship.");
            var other = player.People[id];
            // Worked out anew for each applicant, as every new friend takes a place. With 48 of 50
            // friends and five applicants who have room, accepting all takes the first two and
            // leaves three requests open.
            bool fits = HasRoom(player) && HasRoom(other);
            Refused.Unless(fits || isForAll || !isAccepted, Refusal.Busy, "One of them has no room for more friends.");
            if (!isAccepted)
            {
                // The request is closed without a push to the sender, who may then ask again.
                TieOf(player, id).AskedAt = 0;
            }
            else if (fits)
            {
                MakeFriends(player, other);
                reply.FriendUserIds.Add(id);
            }
        }

        // Accepting all is refused only if there were applicants and none fitted. An empty list
        // gives an empty reply.
        Refused.Unless(
            !isAccepted || applicants.Length == 0 || reply.FriendUserIds.Count > 0,
            Refusal.Busy,
            "None of the requests could be accepted, because somebody has no room for more friends."
        );
        return reply;
    }
}
