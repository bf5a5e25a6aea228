/*
 * Posts requests for help as chat lines and carries them from open to done. A card's key stays in
 * Message for as long as the line exists, while its state is serialized in Message2 and rewritten
 * with each change. AskForHelp and LetNeighbourAsk build a card and give it to Post, which adds
 * the line and lets neighbours schedule their help. Donated items go through DonateItems, whether
 * a player or a neighbour gives them; carriages and trees are handled elsewhere and reported back
 * through ChangeOwn. Helpers' names and the expired state are worked out by ShowCard for the
 * reader, not stored by the changes made here.
 */
using GameExpand;

namespace Vantry.Server;

// Cards in chats, with which players ask each other for help. When somebody has helped, the card changes for all who can see it.
internal sealed partial class Chat
{
    /// <summary>
    /// Cast to int because Give takes it in the place of an item's id. A helper earns as many as
    /// the items given: two items bring two.
    /// </summary>
    private const int c_Ribbon = (int)CurrencyType.DonateCoin;

    /// <summary>What the player's stall buys now, and when it opens and closes; null if there is no market.</summary>
    public static Func<Player, (ChatData_SocialTradeShare_ItemData[] Goods, int Start, int End)?> StallOf { get; set; } = static _ => null;

    /// <summary>Marks the player's card for a carriage as done when the carriage is full.</summary>
    public static void CompleteCarriageCard(Player player, int orderId, int carriage) =>
        ChangeOwn<ChatData_HomeOrderHelp>(
            player,
            ClubMessageType.HomeOrderHelp,
            (card, _) =>
                card.status == HelpStatus.Open && card.orderId == orderId && card.prodId == carriage
                    ? card with
                    {
                        status = HelpStatus.Done,
                    }
                    : null
        );

    /// <summary>Adds a helper to the player's card for today that asks for watering the tree.</summary>
    public static void UpdateWateringCard(Player owner, Player who) =>
        ChangeOwn<ChatData_WaterHelp>(
            owner,
            ClubMessageType.WaterHelp,
            (card, said) =>
                World.DayOf(said.Time) != World.DayOf(Neighbours.ActionTime)
                    ? null
                    : card with
                    {
                        installedNum = card.installedNum + 1,
                        status = card.installedNum + 1 >= card.quantity ? HelpStatus.Done : HelpStatus.Open,
                        watered = card.watered.Any(each => each.wateredUserId == who.UserId)
                            ? card.watered
                            : [.. card.watered, new ChatData_WaterUser(who.UserId, "")],
                    }
        );

    /// <summary>Whether one can ask the other for help: they are friends, or in the same club.</summary>
    public static bool CanAsk(Player who, Player other) =>
        Friends.AreFriends(who, other.UserId) || Clubs.Of(who) is { } club && Clubs.Find(club, other.UserId) != null;

    private static void AddCardHandlers()
    {
        // Reads the count through AskedToday, so a count left from an earlier day reaches the
        // client as 0.
        OnLogin(static (player, info) => info.TodayApplyItemHelpCount = AskedToday(player));
        OnCommand<C_CHAT_HELP, S_CHAT_HELP>(AskForHelp);
        OnCommand<C_CHAT_HELP_ITEM_LADING, S_CHAT_HELP_ITEM_LADING>(HelpOut);
        OnCommand<C_SHARE_ACTIVITY_SOCIAL_MERCHANT, S_SHARE_ACTIVITY_SOCIAL_MERCHANT>(ShareStall);
        // LetNeighbourAsk makes its own checks and throws Refused when the neighbour can't ask
        // now, so the habit needs no condition here.
        Neighbours.AddHabit(static temper => temper.Asks, LetNeighbourAsk);
    }

    /// <summary>
    /// The checks come before Post, so a refused request leaves no line in the chat and schedules
    /// no help.
    /// </summary>
    private static S_CHAT_HELP AskForHelp(Player player, C_CHAT_HELP request)
    {
        // For a club this is the id of the player's own club, not a value from the request.
        int id = PlaceFor(player, request.Type, request.FriendUserId);
        // Each case yields the message type, the written card and the amount asked for. A water
        // card asks for 1, so the first watering already makes it done in UpdateWateringCard. If
        // the tree isn't open to the player, the guard fails and the request ends in the refusal
        // below.
        var (type, card, quantity) = request.ApplyType switch
        {
            ChatRules.Things => CreateItemCard(player, request.ItemId),
            ChatRules.Carriage => CreateCarriageCard(player, request),
            ChatRules.Water when Conditions.IsOpen(player, GameFunctionType.FriendTree) => (
                ClubMessageType.WaterHelp,
                ChatCards.Write(new ChatData_WaterHelp { quantity = 1 }),
                1
            ),
            _ => throw new Refused(Refusal.Condition, $"The player can't ask for help of type {request.ApplyType}."),
        };
        // Requests for items have a daily limit in CreateItemCard instead.
        if (request.ApplyType != ChatRules.Things)
        {
            CheckPace(player, request.Type, isCard: true);
        }

        // Post runs inside this initializer, so the card is in the chat before the answer exists.
        // The key it returns is what a helper sends back as IndexKey.
        return new S_CHAT_HELP
        {
            ApplyType = request.ApplyType,
            ItemId = request.ItemId,
            BuildItemId = request.BuildItemId,
            OrderId = request.OrderId,
            ProdId = request.ProdId,
            Type = request.Type,
            FriendUserId = request.FriendUserId,
            Quantity = quantity,
            IndexKey = Post(player, player, request.Type, id, type, card),
        };
    }

    /// <summary>
    /// The type and friend in the request are only echoed. DonateItems gets the place where the
    /// card was really found, and the player both as the one who sees the chat and as the giver.
    /// </summary>
    private static S_CHAT_HELP_ITEM_LADING HelpOut(Player player, C_CHAT_HELP_ITEM_LADING request)
    {
        // The request may name another chat than the one with the card. Any chat that the player can see is allowed.
        var (chat, id) = ChatsOf(player).FirstOrDefault(place => CardIn(player, place.Chat, place.Id, request.IndexKey) != null);
        // With no match, FirstOrDefault gives the tuple (0, 0), so 0 must not be the number of a
        // kind of chat.
        Refused.Unless(chat != 0, Refusal.NotNow, $"The player can't see a card '{request.IndexKey}'.");
        return new S_CHAT_HELP_ITEM_LADING
        {
            IndexKey = request.IndexKey,
            Type = request.Type,
            FriendUserId = request.FriendUserId,
            Resource = DonateItems(player, player, chat, id, request.IndexKey),
        };
    }

    private static S_SHARE_ACTIVITY_SOCIAL_MERCHANT ShareStall(Player player, C_SHARE_ACTIVITY_SOCIAL_MERCHANT request)
    {
        int id = PlaceFor(player, request.Type, request.FriendUserId);
        // StallOf returns null until other code sets it, and whenever there is no market; both end
        // in this refusal.
        var (goods, start, end) = StallOf(player) ?? throw new Refused(Refusal.NotNow, "There is no market now.");
        CheckPace(player, request.Type, isCard: true);
        // The opening and closing times travel as text in Message3 and Message4, which other cards
        // leave empty. ScheduleHelp ignores this type, so no neighbour reacts to it.
        Post(player, player, request.Type, id, ClubMessageType.SocialTradeShare, ChatCards.Write(goods), $"{start}", $"{end}");
        return new S_SHARE_ACTIVITY_SOCIAL_MERCHANT { Type = request.Type, FriendUserId = request.FriendUserId };
    }

    /// <summary>
    /// Returns the id that Find and PlacesOf expect for this kind of chat: the friend's user id, or
    /// the club's id. Cards can't go to the world chat, and ScheduleHelp relies on that, because it
    /// treats each chat that isn't a friend's as a club.
    /// </summary>
    private static int PlaceFor(Player player, int chat, int friend)
    {
        if (chat == ChatRules.Friend)
        {
            CheckFriend(player, friend);
            return friend;
        }

        Refused.Unless(chat == ChatRules.Club, Refusal.Mismatch, $"Cards can't be posted in chats of type {chat}.");
        return ClubOf(player).Id;
    }

    /// <summary>
    /// The stored count is valid only together with its day. A count of 3 from yesterday reads as 0
    /// without being changed; the next request then stores 1 with the new day.
    /// </summary>
    private static int AskedToday(Player player)
    {
        var data = player.Get<ChatterData>();
        return player.IsDayOver(data.Day) ? 0 : data.Asked;
    }

    /// <summary>
    /// For requests by players: checks what the player may ask for and counts the request, then
    /// leaves the card itself to the overload below.
    /// </summary>
    private static (ClubMessageType Type, string Card, int Quantity) CreateItemCard(Player player, int item)
    {
        int asked = AskedToday(player);
        Refused.Unless(Conditions.IsOpen(player, GameFunctionType.OperateMap), Refusal.Condition, "Cloudrow isn't open to the player yet.");
        // The count before this request is compared, so with a limit of 5 the fifth request passes
        // (4 < 5) and the sixth is refused.
        Refused.Unless(
            asked < World.Tables.DTGlobalConstant.Data.DailyApplyTimes,
            Refusal.Tomorrow,
            $"Requests for items: {asked} of {World.Tables.DTGlobalConstant.Data.DailyApplyTimes} today."
        );
        Refused.Unless(Production.FormulasOf(player).Contains(item), Refusal.Condition, $"The player can't make {item} yet.");
        var data = player.Get<ChatterData>();
        // Day and Asked must change together. With an old day, AskedToday would go on returning 0
        // and the limit would never be reached.
        data.Day = player.Today;
        data.Asked = asked + 1;
        return CreateItemCard(item);
    }

    /// <summary>
    /// Has no daily limit and no check of formulas, so LetNeighbourAsk can use it without using up
    /// the player's requests.
    /// </summary>
    private static (ClubMessageType Type, string Card, int Quantity) CreateItemCard(int item)
    {
        var row = World.Tables.DTHomeItemDef.GetOrDefault(item);
        // An unknown item gives a null row. CanBeAsked has to reject it, because the row is read
        // without a check afterwards.
        Refused.Unless(ChatRules.CanBeAsked(row), Refusal.Mismatch, $"Players can't ask for {item}.");
        // ApplyNum[1] is the amount the whole card asks for; DonateItems uses ApplyNum[0] as the
        // most that one helper gives.
        return (
            ClubMessageType.ItemHelp,
            ChatCards.Write(new ChatData_ItemHelp { itemId = item, quantity = row!.ApplyNum[1] }),
            row.ApplyNum[1]
        );
    }

    /// <summary>
    /// Item and amount come from the carriage that Trains finds, not from the request. The order's
    /// id and prodId are kept in the card because CompleteCarriageCard recognizes it by them.
    /// </summary>
    private static (ClubMessageType Type, string Card, int Quantity) CreateCarriageCard(Player player, C_CHAT_HELP request)
    {
        var carriage = Trains.RequireHelpCarriage(player, request.BuildItemId, request.OrderId, request.ProdId);
        return (
            ClubMessageType.HomeOrderHelp,
            ChatCards.Write(
                new ChatData_HomeOrderHelp
                {
                    buildItemId = request.BuildItemId,
                    orderId = request.OrderId,
                    prodId = request.ProdId,
                    quantity = carriage.Quantity,
                    itemId = carriage.ItemId,
                }
            ),
            carriage.Quantity
        );
    }

    /// <param name="player">A player who can see the chat. <paramref name="who"/> is the one who asks.</param>
    private static string Post(
        Player player,
        Player who,
        int chat,
        int id,
        ClubMessageType type,
        string card,
        string from = "",
        string to = ""
    )
    {
        // Both copies of a friends' chat store the same key, for example 1001-57 for player 1001,
        // and this is how Change finds the card in each.
        string key = $"{who.UserId}-{who.NewId()}";
        // AddLine stores a clone in each copy of the chat, so later changes must go through Change
        // and can't be made on this object.
        AddLine(
            player,
            chat,
            id,
            new ChatLineData
            {
                Said = new CHAT_MESSAGE
                {
                    Type = (int)type,
                    Message = key,
                    Message2 = card,
                    Message3 = from,
                    Message4 = to,
                    Time = World.Now,
                    UserId = who.UserId,
                },
            }
        );
        // Neighbours remember the card by its key and look it up again when they act, since it may
        // have changed or gone by then.
        ScheduleHelp(player, who, chat, id, type, key);
        return key;
    }

    /// <summary>
    /// Searches with Find rather than RoomOf, so looking for a card in a friend's chat doesn't
    /// create an empty room.
    /// </summary>
    private static ChatLineData? CardIn(Player player, int chat, int id, string key) =>
        Find(player, chat, id) is { } room ? CardIn(room, key) : null;

    // Players can write the key of a card, too, so a card is known by its type.
    private static ChatLineData? CardIn(ChatRoomData room, string key) =>
        room.Lines.LastOrDefault(line =>
            line.Said.Message == key
            && (ClubMessageType)line.Said.Type
                is ClubMessageType.HomeOrderHelp
                    or ClubMessageType.ItemHelp
                    or ClubMessageType.SocialTradeShare
                    or ClubMessageType.WaterHelp
        );

    /// <summary>
    /// Replaces the state of the card in each copy of the chat and tells the readers. The line
    /// keeps its place, time and key.
    /// </summary>
    private static void Change<T>(Player player, int chat, int id, string key, T card)
    {
        foreach (var (room, readers) in PlacesOf(player, chat, id))
        {
            // One copy may have lost the card, because AddLine drops the oldest lines of a full
            // room. The other copies still have to change.
            if (CardIn(room, key) is not { } line)
            {
                continue;
            }

            line.Said.Message2 = ChatCards.Write(card);
            // Someone who has blocked the sender gets no push, though the stored card has changed.
            // Show runs for each reader, since names depend on who reads them.
            foreach (var reader in readers.Where(reader => !Friends.IsBlocked(reader, line.Said.UserId)))
            {
                reader.Pushes.Add(new S_CHAT_HELP_MESSAGE_PUSH { ChatMessage = Show(line, reader) });
            }
        }
    }

    // Changes all cards of one type that the player has posted. If the function returns null, a card stays as it is.
    private static void ChangeOwn<T>(Player player, ClubMessageType type, Func<T, CHAT_MESSAGE, T?> change)
        where T : class
    {
        // Only chats the player is in now are searched, so a card in a club that the player has
        // left stays as it was.
        foreach (var (chat, id) in ChatsOf(player))
        {
            foreach (
                var said in (Find(player, chat, id)?.Lines ?? [])
                    .Select(static line => line.Said)
                    .Where(said => said.UserId == player.UserId && said.Type == (int)type)
                    .ToArray()
            )
            {
                if (ChatCards.Read<T>(said.Message2) is { } card && change(card, said) is { } changed)
                {
                    // Goes through Change instead of writing to this message, because a friend has
                    // a copy of their own and readers must be told.
                    Change(player, chat, id, said.Message, changed);
                }
            }
        }
    }

    /// <param name="player">A player who can see the chat. <paramref name="giver"/> is the one who helps.</param>
    private static RESOURCE DonateItems(Player player, Player giver, int chat, int id, string key)
    {
        // A missing card isn't refused here. It leaves said null, which makes card null too, and
        // the check of the card below refuses it.
        var said = CardIn(player, chat, id, key)?.Said;
        // Both friends have a copy of the card. If one has blocked the other, only one copy would change.
        Refused.Unless(
            chat != ChatRules.Friend || Friends.CanTalk(player, player.People.Peek(id)),
            Refusal.Parted,
            "The two aren't friends any more, or one has blocked the other."
        );
        // CardIn also finds cards for carriages, trees and stalls. They become null here, as items
        // can't be donated to them.
        var card = said?.Type == (int)ClubMessageType.ItemHelp ? ChatCards.Read<ChatData_ItemHelp>(said.Message2) : null;
        // The order matters: the pattern fails on a null card before said is read. Nobody can help
        // with their own card, or twice with the same one.
        Refused.Unless(
            card is { status: HelpStatus.Open }
                && IsFresh(said!)
                && said!.UserId != giver.UserId
                && card.donation.All(each => each.donationUserId != giver.UserId),
            Refusal.NotNow,
            $"Card '{key}' is done or expired, or {giver.UserId} can't help with it."
        );
        // One helper gives at most ApplyNum[0], and no more than is missing. With 5 asked for, 4
        // there and a share of 2, the count is min(2, 1) = 1. An item without a row gives 0 and is
        // refused.
        int count = Math.Min(World.Tables.DTHomeItemDef.GetOrDefault(card!.itemId)?.ApplyNum[0] ?? 0, card.quantity - card.installedNum);
        Refused.Unless(count > 0, Refusal.Mismatch, $"Card '{key}' needs no more of {card.itemId}.");
        var resource = new RESOURCE();
        // A neighbour pays nothing and earns nothing. For a player, cost and reward are gathered
        // in one resource, which HelpOut returns in its answer.
        if (!Neighbours.Contains(giver.UserId))
        {
            giver.Pay(card.itemId, count, resource);
            giver.Give(c_Ribbon, count, resource);
        }

        // The asker isn't the one who gets the giver's answer, so the gain is kept apart and
        // pushed. A neighbour who asked receives nothing.
        if (!Neighbours.Contains(said!.UserId))
        {
            var asker = player.People[said.UserId];
            var gain = new RESOURCE();
            asker.Give(card.itemId, count, gain);
            asker.Pushes.Add(new User.S_PUSH_RESOURCE { Resource = gain });
        }

        int now = card.installedNum + count;
        bool isFull = now >= card.quantity;
        // The helper's name stays empty in the stored card, because ShowCard fills it in for each
        // reader. Once the status is Done, the check above refuses further helpers.
        Change(
            player,
            chat,
            id,
            key,
            card with
            {
                installedNum = now,
                status = isFull ? HelpStatus.Done : HelpStatus.Open,
                donation = [.. card.donation, new ChatData_HelpUser(giver.UserId, "")],
            }
        );
        // A neighbour who helped speaks after each donation. A neighbour who asked gives thanks
        // only when the card is full, and to the last giver.
        if (chat == ChatRules.Club && Neighbours.Contains(giver.UserId))
        {
            LetNeighbourComment(Clubs.Find(player, id), player, "Helped", said.UserId, 0, giver.UserId);
        }
        else if (chat == ChatRules.Club && isFull && Neighbours.Contains(said.UserId))
        {
            LetNeighbourComment(Clubs.Find(player, id), player, "Thanks", giver.UserId, 0, said.UserId);
        }

        return resource;
    }

    /// <summary>
    /// Age is measured at ActionTime, not at World.Now, because Help runs a neighbour's donation
    /// for the time it was scheduled. Help planned for 10:00 but carried out at 14:00 is judged as
    /// of 10:00.
    /// </summary>
    private static bool IsFresh(CHAT_MESSAGE card) => ChatCards.IsFresh(World.CapAtNow(card.Time), Neighbours.ActionTime);

    // Adds the names of those who have helped, in the reader's language.
    private static string ShowCard(CHAT_MESSAGE said, Player to)
    {
        // Show passes each message through here, so the type is checked before the text is read as
        // a card.
        if (said.Type == (int)ClubMessageType.ItemHelp && ChatCards.Read<ChatData_ItemHelp>(said.Message2) is { } card)
        {
            // Only the reader's copy says Expired; the stored status remains Open. A card that is
            // done stays done, however old it is.
            return ChatCards.Write(
                card with
                {
                    status = card.status == HelpStatus.Open && !IsFresh(said) ? HelpStatus.Expired : card.status,
                    donation =
                    [
                        .. card.donation.Select(each =>
                            each with
                            {
                                donationNickName = PublicProfile.NameOf(to.People[each.donationUserId], to),
                            }
                        ),
                    ],
                }
            );
        }

        if (said.Type == (int)ClubMessageType.WaterHelp && ChatCards.Read<ChatData_WaterHelp>(said.Message2) is { } tree)
        {
            return ChatCards.Write(
                tree with
                {
                    watered =
                    [
                        .. tree.watered.Select(each =>
                            each with
                            {
                                wateredNickName = PublicProfile.NameOf(to.People[each.wateredUserId], to),
                            }
                        ),
                    ],
                }
            );
        }

        // Ordinary messages, and cards that name no helpers, pass unchanged.
        return said.Message2;
    }

    // A neighbour asks for something: friends in their own chat, others in the club's.
    private static void LetNeighbourAsk(Player neighbour, Player player)
    {
        var needs = Neighbours.RowOf(neighbour.UserId).Needs;
        var club = Clubs.Of(neighbour);
        // The default is (0, 0), which the next check takes as no shared chat. Without the test
        // for null, two people without clubs would count as members of the same one.
        var (chat, id) =
            Friends.AreFriends(player, neighbour.UserId) && !Friends.IsBlocked(player, neighbour.UserId)
                ? (ChatRules.Friend, neighbour.UserId)
            : club != null && club == Clubs.Of(player) ? (ChatRules.Club, club.Id)
            : default;
        Refused.Unless(
            chat != 0 && needs.Count > 0 && Conditions.IsOpen(player, GameFunctionType.OperateMap),
            Refusal.NotNow,
            "The neighbour shares no chat with the player, or needs nothing."
        );
        // A missing room gives null, which also passes as != true. A fresh card blocks a new one
        // even if it is already done.
        Refused.Unless(
            Find(player, chat, id)
                ?.Lines.Any(line =>
                    line.Said.UserId == neighbour.UserId && line.Said.Type == (int)ClubMessageType.ItemHelp && IsFresh(line.Said)
                ) != true,
            Refusal.Busy,
            "The neighbour has asked for something already."
        );
        // Something that the player can make, and that the neighbour needs, if there is any such thing.
        int[] made =
        [
            .. OrderGenerator
                .ProducibleItems(player)
                .Where(static id => ChatRules.CanBeAsked(World.Tables.DTHomeItemDef.GetOrDefault(id)))
                .Order(),
        ];
        // With made [3, 5, 8] and needs [5, 9] this leaves [5]; with needs [9] nothing is left and
        // all three can be chosen. The sorting above keeps the choice for a given seed independent
        // of the order in which items were produced.
        int[] wanted = [.. made.Intersect(needs)];
        wanted = wanted.Length > 0 ? wanted : made;
        Refused.Unless(wanted.Length > 0, Refusal.NotNow, "The player can't make anything yet.");
        var (type, card, _) = CreateItemCard(wanted[Neighbours.SeededRandom(neighbour.UserId, World.Now).Next(wanted.Length)]);
        // The player only gives access to the chat; the neighbour is the asker. ScheduleHelp
        // therefore returns at once, and neighbours don't answer each other's cards.
        Post(player, neighbour, chat, id, type, card);
    }
}
