/*
 * Sets up one friend, a tree of level 1 and a bag of gifts, then registers checks on friendship,
 * watering, levelling and giving. The helpers at the end act as neighbours: Knock, Befriend and
 * the deletion send requests through Ask, while WaterIt and Give call the server's rules directly.
 * s_Friend is shared by the setup, the gift form and its check, so it has to be reset each time.
 */
using CommonMap;
using Google.Protobuf;
using Vantry.Config;
using Vantry.Game;
using Vantry.Protocol;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>Friends, their trees, and the gifts that bring them closer.</summary>
internal sealed class TreesPromises : Promises
{
    private const int c_Friend = 900001;
    private const int c_Leaving = 900012;
    private const int c_Gifts = 4;

    // Whoever opened the form for gifts keeps this, and the form changes it.
    private static readonly USER_DETAIL_INFO s_Friend = new()
    {
        UserId = c_Friend,
        IsFriend = true,
        IntimacyLevel = 1,
    };

    /// <summary>
    /// Hides the server's class of the same name, which is why that one is written out as
    /// Vantry.Server.Friends here.
    /// </summary>
    private static FriendManager Friends => FriendManager.Instance;

    public TreesPromises()
    {
        AddSetup(static player =>
        {
            // The object is static and outlives a single run, so what the form added to it before
            // must go.
            s_Friend.Intimacy = 0;
            s_Friend.GiftCount = 0;
            Vantry.Server.Friends.TieOf(player, c_Friend).Since = 1;
            player.Get<TreeData>().Level = 1;
            player.Get<TreeData>().Waterings = 8;
            // Turns amounts into single things: a part with id 7 and number 3 becomes 7, 7, 7.
            // Four small thanks follow, and each thing gets a bag entry with its own id.
            foreach (
                int thing in TreeRules
                    .PriceOf(World.Tables, World.Tables.DTFriendFlower[1])
                    .SelectMany(static part => Enumerable.Repeat(part.ID, part.Num))
                    .Concat(Enumerable.Repeat(ThingId.SmallThanks, c_Gifts))
            )
            {
                player
                    .Get<BagData>()
                    .Things.Add(
                        new PackedData
                        {
                            Item = new ITEM { ItemId = player.NewId(), ConfigId = (uint)thing },
                        }
                    );
            }
        });
        ExpectFormUpdate(UIFormId.FriendsForm, BecomeFriends);
        ExpectFormUpdate(UIFormId.FriendsForm, Knock, tab: "Requests");
        // The cast fixes the lambda as a function, so OwnTree is read when it is called and not
        // during construction.
        ExpectFormUpdate(UIFormId.FriendTreeForm, WaterIt, (Func<object?>)(static () => Friends.OwnTree));
        ExpectFormUpdate(UIFormId.FriendTreeLevelForm, WaterIt);
        // Gives one of the first part of the level's price, which is enough to change what the
        // form counts.
        ExpectFormUpdate(
            UIFormId.FriendTreeLevelForm,
            static (player, gains) => player.Give(TreeRules.PriceOf(World.Tables, World.Tables.DTFriendFlower[1])[0].ID, 1, gains)
        );
        ExpectFormUpdate(UIFormId.FriendGiftForm, Give, new FriendGiftFormParam(s_Friend));
        ExpectFormUpdate(UIFormId.FriendGiftLogForm, Give);
        // Gives null instead of throwing while no tree is known.
        ExpectRetryWorks(
            UIFormId.FriendTreeForm,
            "waterObj",
            static () => Friends.OwnTree?.WateringTodayStatus,
            (Func<object?>)(static () => Friends.OwnTree)
        );
        ExpectRetryWorks(UIFormId.FriendTreeLevelForm, "BtnLevelUp", static () => Friends.friendTreeLevel);
        // Reads the same object that the form was given, so it sees the closeness which the form
        // writes there.
        ExpectRetryWorks(
            UIFormId.FriendGiftForm,
            "m_Submit",
            static () => s_Friend.Intimacy,
            new FriendGiftFormParam(s_Friend),
            "Gift",
            isNextShown: true
        );
        ExpectStateKept("the tree", static () => new[] { Friends.friendTreeLevel, Friends.waterTimes, Friends.OwnTree?.MessageData.Total });
        ExpectStateKept("closeness", static () => Friends.FriendsList.Select(static friend => (friend.UserId, friend.IntimacyLevel)));
        // In the evening the player's tree has had enough of the player.
        AddServerChange(
            static (player, gains) =>
            {
                // The player waters their own tree unless that is done today, then a neighbour
                // does as well.
                if (FriendTrees.Describe(player, player).WateringTodayStatus == 0)
                {
                    FriendTrees.Water(player, player);
                }

                WaterIt(player, gains);
            }
        );
        AddServerChange(static (player, _) => Vantry.Server.Friends.BringCloser(player, player.People[c_Friend], 200));
        // This neighbour has to become a friend first, or the deletion registered next would have
        // no friendship to end.
        AddServerChange(
            static (player, _) =>
            {
                Befriend(player, player.People[c_Leaving]);
                Vantry.Server.Friends.BringCloser(player, player.People[c_Leaving], 200);
            }
        );
        // The neighbour sends the deletion, so the player loses a friend without having asked for
        // it.
        AddServerChange(
            static (player, _) =>
                Ask(player.People[c_Leaving], ProtoDef.FRIEND_DELETE, new GameExpand.C_FRIEND_DELETE { FriendUserId = player.UserId })
        );
    }

    // Another neighbour each time.
    private static void WaterIt(Player player, RESOURCE gains) =>
        FriendTrees.Water(player.People[Neighbours.Ids.First(id => !player.Get<TreeData>().By.ContainsKey(id))], player);

    /// <summary>
    /// Takes the first neighbour who isn't a friend yet, so repeated calls move on through the
    /// list. First throws when none is left.
    /// </summary>
    private static void BecomeFriends(Player player, RESOURCE gains) =>
        Befriend(player, player.People[Neighbours.Ids.First(id => !Vantry.Server.Friends.AreFriends(player, id))]);

    /// <summary>
    /// Searches from the end of the list, whereas BecomeFriends starts at the front, which keeps
    /// the two apart while enough neighbours remain. Whoever knocks must have friends unlocked and
    /// no tie with the player.
    /// </summary>
    private static void Knock(Player player, RESOURCE gains) =>
        Knock(
            player,
            Neighbours
                .Ids.Select(id => player.People[id])
                .Last(other =>
                    Conditions.IsOpen(other, GameFunctionType.Friends) && !player.Get<FriendsData>().Ties.ContainsKey(other.UserId)
                )
        );

    /// <summary>
    /// The request comes from the other side and carries the player's id as text.
    /// </summary>
    private static void Knock(Player player, Player other) =>
        Ask(other, ProtoDef.FRIEND_APPLY, new GameExpand.C_FRIEND_APPLY { FriendUserId = $"{player.UserId}" });

    // Each asks the other.
    private static void Befriend(Player player, Player other)
    {
        Knock(player, other);
        Ask(player, ProtoDef.FRIEND_APPLY, new GameExpand.C_FRIEND_APPLY { FriendUserId = $"{other.UserId}" });
    }

    /// <summary>
    /// Goes through the server's handler as the given player, so requests from neighbours are
    /// handled like encoded messages.
    /// </summary>
    private static void Ask(Player who, int id, IMessage request) => Vantry.Server.Feature.Answer(who, id, request.ToByteArray());

    /// <summary>
    /// The gains are unused, but the parameter lets the method be passed where a change is
    /// expected.
    /// </summary>
    private static void Give(Player player, RESOURCE gains) => Gifts.LetNeighbourGive(player.People[c_Friend], player);
}
