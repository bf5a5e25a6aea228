/*
 * Lets friends give each other gifts, keeps a log of those received, and hands out the rewards for
 * levels of closeness. A player's gift goes through SendGift, where Buy or Take checks and charges
 * it, and then Give logs it and raises the closeness. Neighbours skip the charge: LetNeighbourGive
 * builds the gift and calls Give directly, both for their habit and for a return gift. Thank puts
 * a return gift into Returns with its time, and the schedule has SendReturnGift deliver it.
 */
using GameExpand;

namespace Vantry.Server;

/// <summary>Gifts between friends. They raise the closeness, and its levels bring rewards.</summary>
internal sealed class Gifts : Feature
{
    /// <summary>
    /// One entry is drawn evenly, so repeats set the odds: 3 in 6 for SmallThanks, 2 in 6 for
    /// WarmHello and 1 in 6 for GoodLuck. Each needs a row in DTItemDef, where Give looks up its
    /// closeness.
    /// </summary>
    private static readonly int[] s_NeighbourGifts =
    [
        ThingId.SmallThanks,
        ThingId.SmallThanks,
        ThingId.SmallThanks,
        ThingId.WarmHello,
        ThingId.WarmHello,
        ThingId.GoodLuck,
    ];

    public Gifts()
    {
        // Counts the items the reader gave this person today. Bought gifts aren't in it, because
        // only Take writes to Given.
        AddProfileField("giftCount", static (who, to) => DataForToday(to).Given.GetValueOrDefault(who.UserId));
        OnCommand<C_FRIEND_GIFT, S_FRIEND_GIFT>(SendGift, GameFunctionType.Friends);
        OnQuery<C_FRIEND_GIFT_LOG, S_FRIEND_GIFT_LOG>(static (player, _) => LogOf(player));
        OnCommand<C_FRIEND_INTIMACY_LEVEL_UP_REWARD, S_FRIEND_INTIMACY_LEVEL_UP_REWARD>(ClaimIntimacyReward);
        Neighbours.AddHabit(static temper => temper.Gives / 7, LetNeighbourGive, "Give");
        // The earliest time among the waiting return gifts, or 0 if there are none.
        Schedule(static player => player.Get<GiftsData>().Returns.Values.DefaultIfEmpty(0).Min(), SendReturnGift);
    }

    private static S_FRIEND_GIFT SendGift(Player player, C_FRIEND_GIFT request)
    {
        var friend = PublicProfile.GetPlayer(player, request.FriendUserId);
        Friends.RequireFriends(player, friend.UserId);
        var reply = new S_FRIEND_GIFT { Resource = new RESOURCE() };
        var gift = request.Type switch
        {
            GiftRules.Bought => Buy(player, request, reply.Resource),
            GiftRules.Own => Take(player, friend, request, reply.Resource),
            _ => throw new Refused(Refusal.Mismatch, $"There is no gift of type {request.Type}."),
        };
        Give(player, friend, gift);
        // Read after Give, so the reply already includes the closeness from this gift.
        reply.Intimacy = Friends.ClosenessOf(player, friend.UserId);
        if (Neighbours.Contains(friend.UserId))
        {
            Thank(player, friend);
        }

        return reply;
    }

    private static S_FRIEND_INTIMACY_LEVEL_UP_REWARD ClaimIntimacyReward(Player player, C_FRIEND_INTIMACY_LEVEL_UP_REWARD request)
    {
        int friend = request.FriendUserId;
        int level = request.IntimacyLevel;
        // Each level pays once for each friend. At level 5 with level 3 claimed, asking for 3 or
        // for 6 is refused. Friendship is tested first, since TieOf would add a tie for a
        // stranger.
        Refused.Unless(
            Friends.AreFriends(player, friend)
                && level >= GiftRules.FirstRewardLevel
                && level <= Friends.LevelOf(player, friend)
                && !Friends.TieOf(player, friend).Claimed.Contains(level),
            Refusal.NotNow,
            $"The reward of level {level} isn't reached, or was claimed."
        );
        Friends.TieOf(player, friend).Claimed.Add(level);
        var reply = new S_FRIEND_INTIMACY_LEVEL_UP_REWARD
        {
            FriendUserId = friend,
            IntimacyLevel = level,
            Resource = new RESOURCE(),
        };
        player.Give(World.Tables.DTIntimacyLevel[level].Reward, 1, reply.Resource);
        return reply;
    }

    /// <summary>Lets a neighbour give something to a friend.</summary>
    public static void LetNeighbourGive(Player neighbour, Player player)
    {
        // A block by the player also stops gifts. SendReturnGift relies on this refusal and
        // catches it.
        Refused.Unless(
            Friends.AreFriends(player, neighbour.UserId) && !Friends.IsBlocked(player, neighbour.UserId),
            Refusal.Condition,
            $"{neighbour.UserId} isn't a friend, or is blocked."
        );
        int thing = s_NeighbourGifts[Neighbours.SeededRandom(neighbour.UserId, Neighbours.ActionTime).Next(s_NeighbourGifts.Length)];
        // Built here and not by Take, so the neighbour pays nothing and no daily limit applies.
        Give(neighbour, player, new GiftData { Type = GiftRules.Own, Parts = { [thing] = 1 } });
        Chat.LetNeighbourSay(player, neighbour.UserId, "Gift");
    }

    private static GiftsData DataForToday(Player player)
    {
        var data = player.Get<GiftsData>();
        // Only Given belongs to the day. The log and the waiting return gifts stay.
        if (player.IsDayOver(data.Day))
        {
            data.Day = player.Today;
            data.Given.Clear();
        }

        return data;
    }

    private static GiftData Buy(Player player, C_FRIEND_GIFT request, RESOURCE resource)
    {
        // An unknown id gives null, which the pattern below refuses together with a gift that has
        // no price.
        var row = World.Tables.DTFriendsGift.GetOrDefault(request.GiftId);
        // The limit keeps the price within the range of an int.
        Refused.Unless(
            row is { ConsumedCurrency: not null } && request.Quantity is > 0 and < 10000,
            Refusal.Mismatch,
            $"{request.Quantity} of gift {request.GiftId} can't be bought."
        );
        player.Pay(row!.ConsumedCurrency.ID, row.ConsumedCurrency.Num * request.Quantity, resource);
        // The key is the id of the gift's row, not of an item. Give tells the two apart by Type,
        // so the type and the keys must match.
        return new GiftData { Type = GiftRules.Bought, Parts = { [row.ID] = request.Quantity } };
    }

    /// <summary>
    /// Takes items from the player's own bag. The limit is for each friend and day, counts single
    /// items, and depends on the level of the friendship.
    /// </summary>
    private static GiftData Take(Player player, Player friend, C_FRIEND_GIFT request, RESOURCE resource)
    {
        var gift = new GiftData { Type = GiftRules.Own };
        var given = DataForToday(player).Given;
        int most = GiftRules.DailyLimit(World.Tables, Friends.LevelOf(player, friend.UserId));
        // Without this, an empty request would put an empty gift into the friend's log.
        Refused.Unless(request.ItemList.Count > 0, Refusal.Mismatch, "The gift has no items.");
        foreach (var part in request.ItemList)
        {
            // A quantity below 1 would lower the day's count, and an item without closeness isn't
            // a gift.
            Refused.Unless(
                part.Quantity > 0 && GiftRules.ClosenessOf(World.Tables.DTItemDef.GetOrDefault(part.ItemConfigId)) > 0,
                Refusal.Mismatch,
                $"{part.Quantity} of {part.ItemConfigId} can't be given."
            );
            // Read again for each part, so that the parts of one request add up. With a limit of
            // 10 and 4 given, a part of 3 brings the count to 7, and a further part of 4 is
            // refused because only 3 are left.
            int now = given.GetValueOrDefault(friend.UserId);
            // Subtracting keeps the test right for huge quantities, where now plus the quantity
            // could overflow.
            Refused.Unless(
                part.Quantity <= most - now,
                Refusal.Tomorrow,
                $"Items given to {friend.UserId}: {now} of {most} today, and {part.Quantity} more are too many."
            );
            given[friend.UserId] = now + part.Quantity;
            // An item listed twice becomes one part with the sum of both.
            gift.Parts[part.ItemConfigId] = gift.Parts.GetValueOrDefault(part.ItemConfigId) + part.Quantity;
            Bag.Pay(player, part.ItemConfigId, part.Quantity, resource);
        }

        return gift;
    }

    private static void Give(Player player, Player friend, GiftData gift)
    {
        gift.UserId = player.UserId;
        // For a neighbour this can be an earlier time than now, when the action is made up for
        // later.
        gift.At = Neighbours.ActionTime;
        // Neighbours keep no log. For players the oldest gift is at index 0, so the log is cut
        // from the front.
        if (!Neighbours.Contains(friend.UserId))
        {
            var received = friend.Get<GiftsData>().Received;
            received.Add(gift);
            while (received.Count > World.Rows<SocialNumbers>()[0].GiftLog)
            {
                received.RemoveAt(0);
            }
        }

        if (friend.People.IsConnected(friend.UserId))
        {
            // Each push holds the whole log, so one still waiting is replaced.
            friend.Pushes.RemoveAll(static push => push is S_FRIEND_GIFT_LOG);
            friend.Pushes.Add(LogOf(friend));
        }

        // Each part counts its quantity times the closeness of one piece. Three pieces worth 5 and
        // one worth 20 bring 35.
        Friends.BringCloser(
            player,
            friend,
            gift.Parts.Sum(part =>
                part.Value
                * (
                    gift.Type == GiftRules.Bought
                        ? World.Tables.DTFriendsGift[part.Key].AddIntimacy
                        : GiftRules.ClosenessOf(World.Tables.DTItemDef[part.Key])
                )
            )
        );
    }

    /// <summary>
    /// Gifts are stored oldest first and shown newest first.
    /// </summary>
    private static S_FRIEND_GIFT_LOG LogOf(Player player) =>
        new() { List = { player.Get<GiftsData>().Received.Reverse().Select(gift => Describe(player, gift)) } };

    private static FRIEND_GIFT_LOG_INFO Describe(Player player, GiftData gift) =>
        new()
        {
            Info = PublicProfile.Fill(new USER_LIST_PROFILE_INFO(), player.People.Peek(gift.UserId), player),
            Time = World.CapAtNow(gift.At),
            GiftType = gift.Type,
            GiftData = { gift.Parts.Select(static part => new FRIEND_GIFT_LOG_INFO_DATA { Id = part.Key, Quantity = part.Value }) },
        };

    private static void Thank(Player player, Player neighbour)
    {
        int id = neighbour.UserId;
        Chat.LetNeighbourSay(player, id, "Thanks");
        var returns = player.Get<GiftsData>().Returns;
        var dice = Neighbours.SeededRandom(id, player.UserId, World.Now);
        // Only one return gift waits for each neighbour, so several gifts in a row don't bring
        // several back. NextSingle is below 1, so a Returns of 0.25 means about one time in four,
        // and 0 means never.
        if (!returns.ContainsKey(id) && dice.NextSingle() < Neighbours.TemperOf(id).Returns)
        {
            // The search for a time online starts an hour from now, and up to an hour is added, so
            // the gift doesn't come at once.
            returns[id] = Neighbours.NextOnline(id, World.Now + World.Hour) + dice.Next(World.Hour);
        }
    }

    private static void SendReturnGift(Player player)
    {
        var returns = player.Get<GiftsData>().Returns;
        // Needs at least one waiting gift, because MinBy throws on an empty dictionary of these
        // pairs.
        int id = returns.MinBy(static each => each.Value).Key;
        // Removed before the attempt, so a refused gift isn't tried again and doesn't hold up
        // those behind it.
        returns.Remove(id);
        try
        {
            LetNeighbourGive(player.People[id], player);
        }
        catch (Refused)
        {
            // The two may have ended their friendship while the gift was on its way.
        }
    }
}
