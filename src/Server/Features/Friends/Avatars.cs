/*
 * Keeps where each figure stands or walks, and pushes arrivals, walks, dress changes and
 * departures to the others on the same map. EnterMap takes the figure off its former map, shows it
 * and those already there to each other, and stores a new Spot; Move updates the Spot and LeaveMap
 * removes it. A map is told apart by its host and map id together. Neighbours are put on a map by
 * EnterIsland or Invite, and the scheduled Stroll then walks them about or ends their visit.
 */
using System.Runtime.CompilerServices;
using GameExpand;

namespace Vantry.Server;

/// <summary>
/// The players' figures on the maps. Players on the same map see each other come, walk and leave, and neighbours too, who live there or visit now and then.
/// Positions are only kept in memory.
/// </summary>
internal sealed class Avatars : Feature
{
    private const int c_Wander = 1;
    private const int c_Jump = 3;
    private const int c_Pause = 9;

    // In the coordinates of the scene, beyond the edges of all maps.
    private const float c_MaxCoordinate = 200;

    /// <summary>
    /// Players with the same People object share one dictionary, keyed by user id. The table
    /// doesn't keep that object alive, so the spots go when it does.
    /// </summary>
    private static readonly ConditionalWeakTable<People, Dictionary<int, Spot>> s_Spots = [];
    /// <summary>
    /// Many spots refer to this one object, so a spot has to get another place and must not change
    /// this one.
    /// </summary>
    private static readonly ACTION_CHANGE_INFO s_Spawn = new() { X = -75.7f };

    public Avatars()
    {
        OnCommand<C_FRIEND_PROTAGONIST_ONLINE, S_FRIEND_PROTAGONIST_ONLINE>(
            static (player, request) =>
            {
                Visits.End(player);
                // The player is the host too, so this is the player's own map.
                EnterMap(player, player.UserId, request.MapId, request.Coord);
                return new S_FRIEND_PROTAGONIST_ONLINE();
            }
        );
        OnCommand<C_FRIEND_PROTAGONIST_VISIT, S_FRIEND_PROTAGONIST_VISIT>(EnterIsland);
        OnCommand<C_FRIEND_PROTAGONIST_OFFLINE, S_FRIEND_PROTAGONIST_OFFLINE>(
            static (player, _) =>
            {
                LeaveMap(player);
                return new S_FRIEND_PROTAGONIST_OFFLINE();
            }
        );
        OnCommand<C_FRIEND_PROTAGONIST_LEAVE, S_FRIEND_PROTAGONIST_LEAVE>(
            static (player, _) =>
            {
                LeaveMap(player);
                return new S_FRIEND_PROTAGONIST_LEAVE();
            }
        );
        OnCommand<C_FRIEND_PROTAGONIST_ACTION_CHANGE, S_FRIEND_PROTAGONIST_ACTION_CHANGE>(
            static (player, request) =>
            {
                Move(player, request.BeforeCoord, request.AfterCoord, request.MoveType);
                return new S_FRIEND_PROTAGONIST_ACTION_CHANGE();
            }
        );
        // The time at which the first guest has to move. Without guests it is 0, and Stroll needs
        // at least one guest, because MinBy throws on an empty sequence of tuples.
        Schedule(static player => GuestsOf(player).Select(static guest => guest.Spot.Next).DefaultIfEmpty(0).Min(), Stroll);
    }

    private static S_FRIEND_PROTAGONIST_VISIT EnterIsland(Player player, C_FRIEND_PROTAGONIST_VISIT request)
    {
        var host = PublicProfile.GetPlayer(player, request.FriendUserId);
        EnterMap(player, host.UserId, request.MapId, request.Coord);
        // The visitor has to enter first. Entering takes the visitor off the former map, and
        // LeaveMap then removes neighbours whom no player sees, which would include a host placed
        // too early. A host who is already there stays in place.
        if (Neighbours.Contains(host.UserId) && host.IsOnline)
        {
            EnterMap(host, host.UserId, request.MapId, RandomSpot(request.MapId));
        }

        return new S_FRIEND_PROTAGONIST_VISIT();
    }

    /// <summary>Lets a neighbour visit the player for a while, if the player is at home.</summary>
    public static void Invite(Player player, Player neighbour)
    {
        if (AllSpots(player).TryGetValue(player.UserId, out var own) && own.Host == player.UserId)
        {
            // On Cloudrow there is no land at the usual place.
            EnterMap(neighbour, player.UserId, own.MapId, own.MapId == Map.Cloudrow ? RandomSpot(own.MapId) : s_Spawn);
            // Only possible after EnterMap, which has stored a spot or kept the existing one.
            // Inviting a neighbour who is already there therefore just sets a new end.
            AllSpots(player)[neighbour.UserId].End = World.Now + Neighbours.RandomInRange([120, 300], neighbour.UserId, World.Now);
        }
    }

    /// <summary>Tells others on the map that a figure wears other clothes now.</summary>
    public static void PushDressChange(Player who)
    {
        foreach (var other in AllSpots(who).TryGetValue(who.UserId, out var spot) ? OthersAt(who, spot) : [])
        {
            other.Pushes.Add(
                new S_FRIEND_PROTAGONIST_DRESS_CHANGE_PUSH
                {
                    HouseOwnerUserId = who.UserId,
                    DressChangeIds = { PublicProfile.DressOf(who).Select(static id => (uint)id) },
                }
            );
        }
    }

    /// <summary>Removes a figure from the map on which it is.</summary>
    public static void LeaveMap(Player who)
    {
        var all = AllSpots(who);
        // A figure that is on no map causes no push, so EnterMap can call this without asking
        // first.
        if (!all.Remove(who.UserId, out var spot))
        {
            return;
        }

        foreach (var other in OthersAt(who, spot))
        {
            other.Pushes.Add(
                new S_FRIEND_PROTAGONIST_LEAVE_PUSH
                {
                    FriendUserId = who.UserId,
                    DestinationUserId = spot.Host,
                    MapId = spot.MapId,
                }
            );
        }

        // Neighbours whom no player can see any more are removed.
        foreach (
            int unseen in all.Where(figure =>
                    Neighbours.Contains(figure.Key)
                    && !all.Any(other => !Neighbours.Contains(other.Key) && other.Value.IsOnSameMap(figure.Value))
                )
                .Select(static figure => figure.Key)
                .ToArray()
        )
        {
            // The ids were gathered in an array before the first removal, so the search isn't
            // disturbed. Nobody has to be told, since no player is on those maps.
            all.Remove(unseen);
        }
    }

    private static Dictionary<int, Spot> AllSpots(Player who) => s_Spots.GetOrCreateValue(who.People);

    /// <summary>
    /// The figure itself is left out and needs no stored spot. So EnterMap can ask before it stores
    /// the spot, and LeaveMap after it has removed it.
    /// </summary>
    private static IEnumerable<Player> OthersAt(Player who, Spot spot) =>
        AllSpots(who)
            .Where(each => each.Key != who.UserId && each.Value.IsOnSameMap(spot))
            .Select(each => who.People.Peek(each.Key))
            .ToArray();

    private static void EnterMap(Player who, int host, int map, ACTION_CHANGE_INFO? place)
    {
        // The pattern covers both maps, so the place is checked on either of them.
        Refused.Unless(
            map is Map.Island or Map.Cloudrow && IsPlace(place ?? s_Spawn),
            Refusal.Mismatch,
            $"Figures can't be at {place} on map {map}."
        );
        // A neighbour who is already there keeps the spot, and with it the current walk and the
        // end of the visit. A player enters anew, at the given place.
        if (
            AllSpots(who).TryGetValue(who.UserId, out var before)
            && before.Host == host
            && before.MapId == map
            && Neighbours.Contains(who.UserId)
        )
        {
            return;
        }

        LeaveMap(who);
        // MoveType begins as c_Jump, so the figure is at its goal at once and doesn't walk there
        // from the default place.
        var spot = new Spot(host, map) { Goal = place ?? s_Spawn, Next = World.Now + c_Pause };
        // Each side has to learn of the other: those who are there see the newcomer, and the
        // newcomer sees them.
        foreach (var other in OthersAt(who, spot))
        {
            PushArrival(who, spot, other);
            PushArrival(other, AllSpots(who)[other.UserId], who);
        }

        AllSpots(who)[who.UserId] = spot;
    }

    private static void PushArrival(Player who, Spot spot, Player to)
    {
        // Place depends on the clock, so it is read once and used for both messages.
        var place = spot.Place;
        to.Pushes.Add(
            new S_FRIEND_PROTAGONIST_VISIT_PUSH
            {
                FriendUserId = who.UserId,
                DestinationUserId = spot.Host,
                MapId = spot.MapId,
                Coord = place,
                DressIds = { PublicProfile.DressOf(who).Select(static id => (uint)id) },
            }
        );
        // A figure that is still walking is shown where it is now, and a second message sends it
        // on to its goal. For a standing figure Place equals Goal, and the arrival is enough.
        if (!place.Equals(spot.Goal))
        {
            PushMove(who, spot, place, to);
        }
    }

    private static void PushMove(Player who, Spot spot, ACTION_CHANGE_INFO from, Player to) =>
        to.Pushes.Add(
            new S_FRIEND_PROTAGONIST_ACTION_CHANGE_PUSH
            {
                MapId = spot.MapId,
                ActionChangeData = new ACTION_CHANGE_DATA
                {
                    UserId = who.UserId,
                    BeforeCoord = from,
                    AfterCoord = spot.Goal,
                    MoveTime = World.Now,
                    MoveType = spot.MoveType,
                },
            }
        );

    private static void Move(Player who, ACTION_CHANGE_INFO? from, ACTION_CHANGE_INFO? to, int way)
    {
        Refused.Unless(
            from != null && to != null && IsPlace(from) && IsPlace(to),
            Refusal.Mismatch,
            $"Figures can't walk from {from} to {to}."
        );
        // Without a spot there is nothing to move, and the request is answered all the same.
        if (!AllSpots(who).TryGetValue(who.UserId, out var spot))
        {
            return;
        }

        // Place is worked out from these four values, so they have to change together.
        spot.From = from!;
        spot.Goal = to!;
        spot.MoveType = way;
        spot.Since = World.Now;
        foreach (var other in OthersAt(who, spot))
        {
            PushMove(who, spot, from!, other);
        }
    }

    // The neighbours on the map on which the player is.
    private static IEnumerable<(int Id, Spot Spot)> GuestsOf(Player player) =>
        AllSpots(player).TryGetValue(player.UserId, out var own)
            ? AllSpots(player)
                .Where(each => Neighbours.Contains(each.Key) && each.Value.IsOnSameMap(own))
                .Select(static each => (each.Key, each.Value))
            : [];

    private static void Stroll(Player player)
    {
        var (id, spot) = GuestsOf(player).MinBy(static guest => guest.Spot.Next);
        var neighbour = player.People[id];
        // An End of 0 means that the visit has no end. The schedule only looks at Next, so a visit
        // that ends at 1000 lasts until 1005 if the next walk is due then.
        if (spot.End > 0 && spot.End <= World.Now)
        {
            LeaveMap(neighbour);
            return;
        }

        // Next(9) gives 0 to 8, so the next walk is due 9 to 17 after now.
        spot.Next = World.Now + c_Pause + Random.Shared.Next(c_Pause);
        // Starts from Place and not from the old goal, so a neighbour who is still on the way
        // turns around where it is and doesn't jump.
        Move(neighbour, spot.Place, RandomSpot(spot.MapId), c_Wander);
    }

    /// <summary>
    /// The edges -200 and 200 are allowed. NaN is refused, because comparing it gives false.
    /// </summary>
    private static bool IsPlace(ACTION_CHANGE_INFO place) => Math.Abs(place.X) <= c_MaxCoordinate && Math.Abs(place.Y) <= c_MaxCoordinate;

    // A random place on the land that is open from the start, in the coordinates of the scene.
    private static ACTION_CHANGE_INFO RandomSpot(int map)
    {
        // At least one cell must match, or else the index below fails.
        DRMap[] land =
        [
            .. (map == Map.Cloudrow ? World.Cloudrow : World.Tables.DTMap).DataList.Where(static cell =>
                cell is { FogAreaId: 0, IsPierced: false }
            ),
        ];
        var cell = land[Random.Shared.Next(land.Length)];
        // The grid is turned by 45 degrees on the screen: X comes from the difference of the
        // coordinates and Y from their sum. The cell (5, 3) is at one tile width and four tile
        // heights. The cast to float keeps half tiles.
        return new ACTION_CHANGE_INFO
        {
            X = (float)PlaceRules.TileWidth / 2 * (cell.CoordX - cell.CoordY),
            Y = (float)PlaceRules.TileHeight / 2 * (cell.CoordX + cell.CoordY),
        };
    }

    /// <summary>
    /// Host and map can't change, so a figure that goes to another map gets a new Spot.
    /// </summary>
    private sealed class Spot(int host, int mapId)
    {
        public int Host => host;
        public int MapId => mapId;

        /// <summary>Where the figure goes or stands, from where it started, how it moves, and since when.</summary>
        public ACTION_CHANGE_INFO Goal { get; set; } = s_Spawn;
        public ACTION_CHANGE_INFO From { get; set; } = s_Spawn;
        public int MoveType { get; set; } = c_Jump;
        public int Since { get; set; }

        /// <summary>Where the figure is now, if it walks in a straight line.</summary>
        public ACTION_CHANGE_INFO Place
        {
            get
            {
                // The part of the way that is done. With a speed of 2, after a time of 3 on a way
                // of 12, it is 0.5, and the figure is halfway. Epsilon stands in for a length of 0
                // to avoid 0 / 0. A negative value, after the clock was set back, puts the figure
                // at its goal.
                float done =
                    FriendRules.WalkingSpeed
                    * (World.Now - Since)
                    / MathF.Max(float.Epsilon, float.Hypot(Goal.X - From.X, Goal.Y - From.Y));
                return MoveType == c_Jump || done is < 0 or >= 1
                    ? Goal
                    : new ACTION_CHANGE_INFO { X = float.Lerp(From.X, Goal.X, done), Y = float.Lerp(From.Y, Goal.Y, done) };
            }
        }

        /// <summary>When a visiting neighbour walks on, and when the visit ends; 0 for neighbours who live there.</summary>
        public int Next { get; set; }
        public int End { get; set; }

        public bool IsOnSameMap(Spot other) => other.Host == host && other.MapId == mapId;
    }
}
