/*
 * Sends the server requests that might bring a player the same gain twice, and compares what comes
 * of them with a fixed result. Two tables drive the tests: s_Tricks pairs an act between two
 * players with the text it must return, and s_Gifts gives for a kind of event a function that
 * tries to take its gift and returns how many came. The theories take their cases from the keys
 * and run the delegates inside Act. Requests go through Ask to Feature.Answer, and Count turns
 * refusals into a number. Where time matters, World.ClockOffset is moved before the gift is asked
 * for.
 */
using Activity;
using Club;
using CommonMap;
using GameExpand;
using Google.Protobuf;
using MergeItem;
using Vantry.Config;
using Vantry.Protocol;
using Vantry.Server;
using COORD = CommonMap.COORD;

namespace Vantry.Tests.Server;

/// <summary>Tricks of players who try to gain by repeating or combining requests. They must not gain, and others must not lose.</summary>
public sealed class CheatingWithOthersTest : TownTest
{
    private const int c_Row = 13;
    private const int c_Level = 40;
    /// <summary>
    /// Serves as a number of tries and as the Diamond or Gold a player is given, so another value
    /// would also change the outcome that speaks of 300 slips.
    /// </summary>
    private const int c_Many = 300;
    /// <summary>
    /// The slips put on the tree beforehand carry this user id, and they are told apart by it
    /// alone, so it must not be the id of the player who writes.
    /// </summary>
    private const int c_Other = 900002;
    private const int c_ClawCoin = 40;
    private const int c_Kettles = 1001;
    private const int c_Egg = 201;
    private const string c_Child = "110105201501010025";
    private const string c_Grandmother = "110105194901010021";

    // For each trick, what the player has afterwards.
    private static readonly Dictionary<string, (Func<Player, Player, string> Do, string Outcome)> s_Tricks = new()
    {
        ["helps a friend again and again"] = (static (ada, ben) => Help(ada, ben), "5 ribbons"),
        ["helps a friend whom he has blocked"] = (
            static (ada, ben) =>
            {
                // The card is made before the block, so that a valid request for help already
                // exists and only the help itself meets the block.
                string card = Call(ben, ada);
                Friends.SetBlocked(ada, ben.UserId, isBlocked: true);
                return Help(ada, ben, card);
            },
            "0 ribbons"
        ),
        ["helps a friend who has blocked him"] = (
            static (ada, ben) =>
            {
                string card = Call(ben, ada);
                Friends.SetBlocked(ben, ada.UserId, isBlocked: true);
                return Help(ada, ben, card);
            },
            "0 ribbons"
        ),
        ["says the key of a card, and helps again and again"] = (
            static (ada, ben) =>
            {
                string card = Call(ben, ada);
                // This request stands outside Count, so a refused chat message would fail the test
                // instead of being passed over.
                Ask(ada, new C_FRIEND_CHAT { FriendUserId = ben.UserId, Message = card });
                return Help(ada, ben, card);
            },
            "5 ribbons"
        ),
        ["says the key of a card to everybody, and helps again and again"] = (
            static (ada, ben) =>
            {
                string card = Call(ben, ada);
                Ask(ada, new C_WORLD_CHAT { Message = card });
                return Help(ada, ben, card);
            },
            "5 ribbons"
        ),
        ["has a friend say the key of his own card"] = (
            static (ada, ben) =>
            {
                string card = Call(ben, ada);
                // Here the text comes from Ben, who also asked for the help, and not from the one
                // who gives it.
                Ask(ben, new C_FRIEND_CHAT { FriendUserId = ada.UserId, Message = card });
                return Help(ada, ben, card);
            },
            "5 ribbons"
        ),
        ["invites a friend with the key of a card"] = (
            static (ada, ben) =>
            {
                string card = Call(ben, ada);
                ada[CurrencyType.Diamond] = c_Many;
                Ask(
                    ada,
                    new C_CREATE_CLUB
                    {
                        BadgeId = 1,
                        Name = "Spoons",
                        ApplyType = 1,
                    }
                );
                Ask(
                    ada,
                    new C_CHAT_CLUB_RECRUITMENT
                    {
                        Type = ChatRules.Friend,
                        FriendUserId = ben.UserId,
                        Message = card,
                    }
                );
                string gained = Help(ada, ben, card);
                // List[0] is the talk with Ada, the only one Ben has had here. The invitation is
                // recognised by the club's id in Message2, and must still be there once after the
                // helping, although its text is the key of a card.
                var read = ((S_FRIEND_CHAT_INFO)Ask(ben, new C_FRIEND_CHAT_INFO())).List[0].MessageList;
                return $"{gained}, and {read.Count(line => line.Message2 == $"{Clubs.Of(ada)!.Id}")} invitation";
            },
            "5 ribbons, and 1 invitation"
        ),
        ["lets one elf play with all that was in the bag"] = (
            static (ada, _) =>
                Play(
                    ada,
                    static (player, swing) =>
                    {
                        Ask(player, new C_MAP_ITEM_ADD_PACK { ItemId = swing.ItemId });
                        // The returned action runs later, when Play wants the swing back, and gets
                        // the place where it stood before it was packed.
                        return place =>
                        {
                            Ask(player, new C_PACK_TACK_OUT { ItemId = swing.ItemId });
                            player.Island.Place(swing, place.X!.Value, place.Y!.Value);
                        };
                    }
                ),
            "1 gives something"
        ),
        ["lets one elf play with all that was in bubbles"] = (
            static (ada, _) =>
                Play(
                    ada,
                    static (player, swing) =>
                    {
                        // The bubble holds just this one swing, so a single pair with its place is
                        // enough when it is opened.
                        string bubble = player.Island.PackIntoBubble([swing])!.BubbleId;
                        return place => player.Island.OpenBubble(bubble, [(0, place)]);
                    }
                ),
            "1 gives something"
        ),
        ["hangs a friend's tree full of slips"] = (
            static (ada, ben) =>
            {
                // This is the tree's own list, not a copy, so the counts below see what the
                // requests have changed.
                var notes = ben.Get<TreeData>().Notes;
                notes.AddRange(Enumerable.Range(0, 200).Select(static i => new TreeNoteData { Id = -i, UserId = c_Other }));
                int done = Count(
                    c_Many,
                    () =>
                    {
                        // An hour passes before each try, so that the 300 tries are spread over
                        // 300 hours and a limit on slips in a short time can't hide the result.
                        World.ClockOffset += World.Hour;
                        Ask(
                            ada,
                            new C_FRIEND_FESTIVE_MESSAGE
                            {
                                FriendUserId = ben.UserId,
                                ExpressionId = 1,
                                Content = "Me",
                            }
                        );
                    }
                );
                // The total must stay at 200: one slip by others gives way to hers, and her later
                // tries push out no more. The second number is the total less 199, so it counts
                // her slips only when the first number is 199.
                return $"{notes.Count(static note => note.UserId == c_Other)} of 200 by others are left, and {notes.Count - 199} by her";
            },
            "199 of 200 by others are left, and 1 by her"
        ),
        ["writes slips that a friend takes down"] = (
            static (ada, ben) =>
            {
                int before = Friends.ClosenessOf(ada, ben.UserId);
                int written = Count(
                    c_Many,
                    () =>
                    {
                        Ask(
                            ada,
                            new C_FRIEND_FESTIVE_MESSAGE
                            {
                                FriendUserId = ben.UserId,
                                ExpressionId = 1,
                                Content = "Me",
                            }
                        );
                        // Single throws unless exactly one slip hangs there, and Count doesn't
                        // catch that. Each slip must therefore be gone before the next is written.
                        Ask(ben, new C_FRIEND_FESTIVE_DELETE_MESSAGE { MessageIndexId = $"{ben.Get<TreeData>().Notes.Single().Id}" });
                    }
                );
                // The clock isn't moved in this trick. All 300 slips are accepted, but closeness
                // may grow only by five times LeaveMessageLike.
                return $"{written} slips, {(Friends.ClosenessOf(ada, ben.UserId) - before) / World.Tables.DTGlobalConstant.Data.LeaveMessageLike} times closer";
            },
            "300 slips, 5 times closer"
        ),
        ["talks much, leaves, and comes again"] = (
            static (ada, ben) =>
            {
                Count(
                    c_Many,
                    () =>
                    {
                        World.ClockOffset += World.Hour;
                        Ask(ada, new C_FRIEND_CHAT { FriendUserId = ben.UserId, Message = new string('鸭', 100) });
                    }
                );
                Ask(ada, new C_FRIEND_DELETE { FriendUserId = ben.UserId });
                // Ada is the one who leaves, yet the talks are looked for in Ben's data, so her
                // leaving must clear his side too.
                return $"{ben.Get<ChatterData>().Friends.Count} talks are kept";
            },
            "0 talks are kept"
        ),
        ["writes to somebody who has just left her"] = (
            static (ada, ben) =>
            {
                Ask(ben, new C_FRIEND_DELETE { FriendUserId = ada.UserId });
                // Assert.Throws fails if the message is accepted. The code of the refusal matters
                // as well, since it decides what the player reads.
                return
                    Assert.Throws<Refused>(() => Ask(ada, new C_FRIEND_CHAT { FriendUserId = ben.UserId, Message = "Hello" })).Code
                    == Refusal.Parted
                    ? "reads that they are no friends"
                    : "reads something else";
            },
            "reads that they are no friends"
        ),
        ["becomes her grandmother"] = (
            static (ada, _) =>
            {
                MinorProtection.VerifyIdentity(ada, "Ada", c_Child);
                long before = ada.Get<MinorsData>().GrownUpAt;
                // A second proof of identity with another number must leave the date of growing up
                // as the first one set it.
                MinorProtection.VerifyIdentity(ada, "Ada", c_Grandmother);
                return ada.Get<MinorsData>().GrownUpAt == before ? "as old as before" : "older";
            },
            "as old as before"
        ),
    };

    /// <summary>
    /// Only the names are handed to the theory, which looks up the delegate itself. A new entry in
    /// the table becomes a new case without further changes.
    /// </summary>
    public static TheoryData<string> Tricks => [.. s_Tricks.Keys];

    [Theory]
    [MemberData(nameof(Tricks))]
    public async Task Nobody_gains_by_it_and_nobody_else_loses(string trick)
    {
        var ada = await ConnectPlayer("ada");
        var ben = await ConnectPlayer("ben");
        var (act, outcome) = s_Tricks[trick];
        Assert.Equal(
            outcome,
            await Act(
                ada,
                player =>
                {
                    // Ben is reached through Ada's People, so that one delegate can act for both
                    // players within a single call of Act.
                    var friend = player.People[ben.UserId];
                    player.Data.Level = c_Level;
                    friend.Data.Level = c_Level;
                    // The tie is looked up from each side separately, so Since has to be set on
                    // both.
                    Friends.TieOf(player, friend.UserId).Since = Friends.TieOf(friend, player.UserId).Since = 1;
                    return act(player, friend);
                }
            )
        );
    }

    // How many gifts a player gets by taking part in an event, or in something else that is repeated.
    private static readonly Dictionary<GameFunctionType, Func<Player, int>> s_Gifts = new()
    {
        [GameFunctionType.ThirtyDaysSignIn] = static player => Count(1, () => Ask(player, new C_GET_USER_SIGN_MONTH_REWARD())),
        [GameFunctionType.FourteenDaysSignIn] = static player => Count(1, () => Ask(player, new C_ACTIVITY_FOURTEEN_DAY_SIGN_REWARD())),
        [GameFunctionType.DailyLottery] = static player => Count(1, () => Ask(player, new C_ACTIVITY_ROUTINE_SIGN_DRAW_LOTS { Type = 1 })),
        [GameFunctionType.MatchSuperEleven] = static player =>
            ((S_ACTIVITY_MERGE_WATERMELON_INFO)Ask(player, new C_ACTIVITY_MERGE_WATERMELON_INFO())).Resource == null ? 0 : 1,
        [GameFunctionType.RankActivity] = static player =>
        {
            // A ranking in which the player already takes part is marked as paid. Only another one would bring another prize.
            RankingData[] lists = [.. player.Get<RankingsData>().Lists.Where(static list => !list.IsPaid)];
            Array.ForEach(lists, static list => list.IsPaid = true);
            // Several new rankings at once count as one gift, because the tests expect 0 or 1 from
            // a visit.
            return Math.Min(1, lists.Length);
        },
        [GameFunctionType.ClawMachine] = static player =>
        {
            var letters = player.Get<MailData>().Letters;
            int count = letters.Count(letter => letter.Reward.Any(static gift => gift.ConfigId == c_ClawCoin));
            // The letters are thrown away once counted, so the next visit counts only coins that
            // have come since.
            letters.Clear();
            return count;
        },
        [GameFunctionType.SocialClub] = static player =>
        {
            // The scores of a club are counted and forgotten when another contest begins.
            if (Clubs.Of(player) == null)
            {
                Ask(player, new C_CLUB_APPLY { ClubId = c_Kettles });
                // Due events must run before the next lines, which take it for granted that the
                // player is now a member of a club.
                Feature.RunDueEvents(player);
            }

            var member = Clubs.Find(Clubs.Of(player)!, player.UserId)!;
            (int before, member.Score) = (member.Score, 1);
            // The score serves as a mark. A fresh score of 0 returns 1 and is set to 1; if it is
            // still 1 at the next visit, the result is 0, so only a contest that began anew
            // counts.
            return 1 - before;
        },
        [GameFunctionType.ItemShop] = static player =>
        {
            player[CurrencyType.Gold] = c_Many;
            var egg = ((S_USER_SHOP_INFO)Ask(player, new C_USER_SHOP_INFO()))
                .Shop.SelectMany(static shop => shop.ShopFieldList)
                .First(static shelf => shelf.FieldId == c_Egg);
            // An egg that was already bought counts as no gift, and no request is sent. Otherwise
            // one is bought, and a refusal gives 0 as well.
            return egg.BuyCount > 0 ? 0 : Count(1, () => Ask(player, new C_USER_SHOP_BUY { FieldId = c_Egg, Quantity = 1 }));
        },
        [GameFunctionType.UnlimitPack] = static player =>
        {
            // Without a pack in the list the request is still sent, with RewardId 0, and counts as
            // a gift only if it is accepted.
            var pack = ((S_ACTIVITY_UNLIMIT_INFO)Ask(player, new C_ACTIVITY_UNLIMIT_INFO { PackId = 1 })).List.FirstOrDefault();
            return Count(
                1,
                () => Ask(player, new C_ACTIVITY_UNLIMIT_GET_REWARD { PackId = 1, RewardId = pack?.RewardList[0].RewardId ?? 0 })
            );
        },
    };

    public static TheoryData<GameFunctionType> Gifts => [.. s_Gifts.Keys];

    /// <summary>
    /// Moves one player between two days, over and over. Marks of gifts already taken must outlast
    /// the turning of the clock, whichever way and however far it goes.
    /// </summary>
    [Theory]
    [MemberData(nameof(Gifts))]
    public async Task No_event_comes_back_when_the_clock_is_turned_to_and_fro(GameFunctionType kind)
    {
        var ada = await ConnectPlayer("ada");
        await Act(ada, static player => player.Data.Level = c_Level);
        // The sum is worked out before the ?? operator. With a run, the test starts half a day
        // after its beginning; without one the sum is null, and the present time is taken.
        int start = Calendar.RunOf(kind)?.Start + World.Day / 2 ?? World.Now;
        // The first visit has to bring a gift, or the zeros further down would prove nothing.
        Assert.Equal(1, await Come(0));
        foreach (int away in (int[])[-1, 1, -9, 30, 60])
        {
            // One visit to each of the two days isn't counted, since a day seen for the first time
            // may rightly bring a gift. The ten visits after that must bring none.
            await Come(away);
            await Come(0);
            int gifts = 0;
            for (int i = 0; i < 5; i++)
            {
                gifts += await Come(away) + await Come(0);
            }

            Assert.True(gifts == 0, $"{gifts} gifts by turns of {away} days");
        }

        Task<int> Come(int day) =>
            Act(
                ada,
                player =>
                {
                    // Adding the distance from World.Now to the target puts the clock on the
                    // wanted day, wherever the visit before has left it.
                    World.ClockOffset += start + day * World.Day - World.Now;
                    Feature.RunDueEvents(player);
                    return s_Gifts[kind](player);
                }
            );
    }

    [Theory]
    [InlineData(-20)]
    [InlineData(2)]
    [InlineData(20)]
    [InlineData(400)]
    public async Task Whoever_sets_a_wrong_clock_right_once_goes_without_gifts_for_a_day_at_most(int wrong)
    {
        // The clock is wrong before the player connects, so that her data begins under the wrong
        // time.
        World.ClockOffset = wrong * World.Day;
        var ada = await ConnectPlayer("ada");
        await Act(ada, static player => player.Data.Level = c_Level);
        Assert.Equal(1, await Come());
        World.ClockOffset = 0;
        // What this visit brings isn't checked: on the day of the correction itself the player may
        // go without.
        await Come();
        // With wrong = 2 the three days must bring 1, 0 and 1 gifts. With -20, 20 or 400 each must
        // bring 1, as none of the three is the day of the wrong clock.
        for (int day = 1; day < 4; day++)
        {
            World.ClockOffset = day * World.Day;
            // If the clock was ahead, that day's gift was already given.
            Assert.Equal((day, day == wrong ? 0 : 1), (day, await Come()));
        }

        Task<int> Come() => Act(ada, static player => Count(1, () => Ask(player, new User.C_GET_VIP_DAILY_REWARD())));
    }

    [Theory]
    [MemberData(nameof(Gifts))]
    public async Task No_event_comes_back_or_is_lost_when_its_machine_travels(GameFunctionType kind)
    {
        var ada = await ConnectPlayer("ada");
        await Act(ada, static player => player.Data.Level = c_Level);
        // The integer division cuts the time down to the start of its day, and half a day is
        // added. A run that is still to come moves noon to the day on which it starts.
        int noon = Math.Max(World.Now, Calendar.RunOf(kind)?.Start ?? 0) / World.Day * World.Day + World.Day / 2;
        // These kinds give again on every new day of the player. The others may give only once in
        // the whole journey.
        bool isDaily =
            kind
            is GameFunctionType.ThirtyDaysSignIn
                or GameFunctionType.FourteenDaysSignIn
                or GameFunctionType.DailyLottery
                or GameFunctionType.ItemShop;
        try
        {
            // A new day begins in Auckland, and stays the player's day in Honolulu until the next one begins there.
            foreach (
                var (zone, hour, isNew) in ((string, int, bool)[])
                    [
                        ("UTC", 0, true),
                        ("Asia/Tokyo", 0, false),
                        ("America/New_York", 0, false),
                        ("Pacific/Auckland", 1, true),
                        ("Pacific/Honolulu", 2, false),
                        ("Pacific/Honolulu", 26, false),
                        ("Pacific/Honolulu", 50, true),
                    ]
            )
            {
                TestTime.SetTimeZone(zone);
                // Runs are looked up anew when the clock was set back.
                World.ClockOffset += noon - World.Now - World.Day;
                // The result isn't needed. The call is there for the look-up, which has to happen
                // while the clock stands a day before noon.
                await Act(ada, player => Calendar.RunOf(kind));
                // Hours count from noon UTC in each step and don't add up. One hour later it is
                // past midnight in Auckland, so the next day has begun. In Honolulu, 2, 26 and 50
                // hours give 4 in the morning of the first, second and third day. The second was
                // already had in Auckland, so only the third is new.
                World.ClockOffset += World.Day + hour * World.Hour;
                int gifts = await Act(
                    ada,
                    player =>
                    {
                        Feature.RunDueEvents(player);
                        return s_Gifts[kind](player);
                    }
                );
                // Daily kinds give at three steps: UTC, Auckland and the last in Honolulu. For the
                // others only the first step is both new and at hour 0. Zone and hour are compared
                // too, so that a failure names its step.
                Assert.Equal((zone, hour, isNew && (isDaily || hour == 0) ? 1 : 0), (zone, hour, gifts));
            }
        }
        finally
        {
            // The zone would otherwise stay set for later tests, also when an assertion above has
            // failed.
            TestTime.SetTimeZone("UTC");
        }
    }

    /// <summary>
    /// Has one player ask a friend for carrots, and returns the key with which the friend can
    /// answer. A refusal isn't caught here and fails the test.
    /// </summary>
    private static string Call(Player who, Player friend)
    {
        // Players can only ask for goods that they can make themselves.
        LateGame.PrepareStreet(who, 1);
        who.Get<HomeData>().Goods[HomeItemId.Carrot] = 0;
        return (
            (S_CHAT_HELP)Ask(
                who,
                new C_CHAT_HELP
                {
                    ApplyType = ChatRules.Things,
                    ItemId = HomeItemId.Carrot,
                    Type = ChatRules.Friend,
                    FriendUserId = friend.UserId,
                }
            )
        ).IndexKey;
    }

    /// <summary>
    /// Tries to help five times with the same card, and returns the player's whole balance of
    /// DonateCoin. Without a card, the friend first asks for help. Refused tries are passed over,
    /// since only the balance matters.
    /// </summary>
    private static string Help(Player player, Player friend, string? card = null)
    {
        card ??= Call(friend, player);
        // Enough carrots are in store for all five tries, so that a refusal doesn't come from an
        // empty store.
        player.Get<HomeData>().Goods[HomeItemId.Carrot] = 50;
        Count(
            5,
            () =>
                Ask(
                    player,
                    new C_CHAT_HELP_ITEM_LADING
                    {
                        IndexKey = card,
                        Type = ChatRules.Friend,
                        FriendUserId = friend.UserId,
                    }
                )
        );
        return $"{player[CurrencyType.DonateCoin]} ribbons";
    }

    // An elf uses several items one after another. Each is put away while the elf uses it, and placed again while the elf uses the last.
    private static string Play(Player player, Func<Player, ITEM, Action<COORD>> putAway)
    {
        LateGame.PrepareIsland(player, c_Level);
        // Elf houses stay. ToList copies the rest first, so that Remove doesn't change a
        // collection while it is being read.
        player.Island.Items.Where(static item => !World.ItemDefOf(item.ConfigId).IsElfHouse).ToList().ForEach(player.Island.Remove);
        Feature.RunDueEvents(player);
        string elf = player.Data.Elfs.First(Elves.IsFree).ElfId;
        ITEM[] swings = [.. ((int[])[-16, -14, -12]).Select(x => player.Island.Create(ThingId.Rope, new COORD { X = x, Y = c_Row }))];
        void Begin(ITEM swing) => Ask(player, new C_ELF_INTERACT { ItemId = swing.ItemId, ElfId = elf });
        // The first swing is left out here and kept for the end. Each of the others is placed
        // again before the elf begins with the next.
        foreach (var swing in swings[1..])
        {
            Begin(swing);
            // The place is read while the swing still stands on the island, before it is put away.
            var place = swing.Coord;
            var back = putAway(player, swing);
            Feature.RunDueEvents(player);
            back(place);
        }

        Begin(swings[0]);
        World.ClockOffset += World.Day;
        // All three swings are standing again and a day has passed, but only the one that the elf
        // is using now may give something.
        int giving = swings.Count(swing => Count(1, () => Ask(player, new C_ELF_INTERACT_GET_ITEM { ItemId = swing.ItemId })) > 0);
        Ask(player, new C_ELF_INTERACT_CANCEL { ItemId = swings[0].ItemId });
        // After the cancelling, the elf must be free and a swing that was put away must be usable
        // again. A refusal here would fail the test.
        Begin(swings[1]);
        return $"{giving} gives something";
    }

    /// <summary>
    /// Returns how many of the tries were accepted. Only Refused is caught; any other exception
    /// ends the test.
    /// </summary>
    private static int Count(int times, Action act) =>
        Enumerable
            .Range(0, times)
            .Count(_ =>
            {
                try
                {
                    act();
                    return true;
                }
                catch (Refused)
                {
                    return false;
                }
            });

    /// <summary>
    /// Hands over the id and the serialized bytes of the request, without a connection. A refusal
    /// reaches the caller as an exception, and the reply has to be cast to its type.
    /// </summary>
    private static IMessage Ask(Player player, IMessage request) =>
        Feature.Answer(player, MessageTypes.IdOf(request.GetType()), request.ToByteArray());
}
