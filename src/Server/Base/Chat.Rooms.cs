using Club;
using GameExpand;
using Google.Protobuf.Collections;

namespace Vantry.Server;

// Where messages are kept, and who receives them.
internal sealed partial class Chat
{
    /// <summary>A copy of a chat, and the players who read it.</summary>
    private readonly record struct Place(ChatRoomData Room, Player[] Readers);

    private static int ChannelOf(Player player) => Math.Clamp(player.Get<ChatterData>().Channel, 1, Numbers.WorldChannels);

    private static ChatRoomData? Find(Player player, int chat, int id) =>
        chat == ChatRules.Club ? player.People.Club(id).Get<ChatRoomData>() : RoomsOf(player, chat).GetValueOrDefault(id);

    private static ChatRoomData RoomOf(Player player, int chat, int id) =>
        Find(player, chat, id) ?? (RoomsOf(player, chat)[id] = new ChatRoomData());

    private static MapField<int, ChatRoomData> RoomsOf(Player player, int chat) =>
        chat == ChatRules.Friend ? player.Get<ChatterData>().Friends : player.People.Town.Get<ChatsData>().Rooms;

    /// <param name="id">The number of the channel, the club, or the friend.</param>
    private static Place[] PlacesOf(Player player, int chat, int id) =>
        chat switch
        {
            // Each of two friends has a copy of their chat, except neighbours, and players who have blocked the other.
            ChatRules.Friend =>
            [
                .. new (Player One, Player Other)[] { (player, player.People[id]), (player.People[id], player) }
                    .Where(static pair => !Neighbours.Contains(pair.One.UserId) && !Friends.IsBlocked(pair.One, pair.Other.UserId))
                    .Select(static pair => new Place(RoomOf(pair.One, ChatRules.Friend, pair.Other.UserId), [pair.One])),
            ],
            ChatRules.Club => [new Place(RoomOf(player, chat, id), [.. Clubs.PlayersOf(Clubs.Find(player, id), player)])],
            _ =>
            [
                new Place(
                    RoomOf(player, chat, id),
                    [
                        .. player
                            .People.Connected.Keys.Select(player.People.Peek)
                            .Where(each => ChannelOf(each) == id && Conditions.IsOpen(each, GameFunctionType.WorldChat)),
                    ]
                ),
            ],
        };

    /// <summary>Deletes the chat of two players who aren't friends any more.</summary>
    public static void DeleteFriendChat(Player player, Player other)
    {
        player.Get<ChatterData>().Friends.Remove(other.UserId);
        other.Get<ChatterData>().Friends.Remove(player.UserId);
    }

    private static void AddLine(Player player, int chat, int id, ChatLineData line)
    {
        foreach (var (room, readers) in PlacesOf(player, chat, id))
        {
            int place = room.Lines.Count;
            // Messages of neighbours that are made up for the time before now are put in their place by time.
            while (line.Said.Time < World.Now && place > 0 && room.Lines[place - 1].Said.Time > line.Said.Time)
            {
                place--;
            }

            room.Lines.Insert(place, line.Clone());
            while (room.Lines.Count > World.Tables.DTGlobalConstant.Data.SpeakWorldMax)
            {
                room.Lines.RemoveAt(0);
            }

            // Older messages aren't sent as new ones. Players find them in the chat's history.
            foreach (
                var reader in readers.Where(reader =>
                    line.Said.Time > World.Now - c_RecentSeconds && !Friends.IsBlocked(reader, line.Said.UserId)
                )
            )
            {
                // The message must arrive before the answer, because the answer may contain it too, and the client would show it twice.
                reader.PushesBeforeReply.Add(CreatePush(line, chat, reader, reader == player ? id : player.UserId));
            }
        }
    }

    private static IMessage CreatePush(ChatLineData line, int chat, Player to, int friend) =>
        chat switch
        {
            ChatRules.World => new S_WORLD_CHAT_PUSH { Message = Show(line, to) },
            ChatRules.Club => new S_CLUB_CHAT_PUSH { Message = Show(line, to) },
            _ => new S_FRIEND_CHAT_PUSH
            {
                UserId = friend,
                Message = Show(line, to),
                FriendUserInfo = PublicProfile.Fill(new USER_LIST_PROFILE_INFO(), to.People.Peek(friend), to),
            },
        };

    // The messages of a chat, the newest first, without those of people whom the player has blocked.
    private static IEnumerable<CHAT_MESSAGE> History(Player player, int chat, int id)
    {
        ChatLineData[] lines =
        [
            .. (Find(player, chat, id)?.Lines ?? []).Reverse().Where(line => !Friends.IsBlocked(player, line.Said.UserId)),
        ];
        // Describing people takes longest, so each is described once.
        var senders = lines
            .Select(static line => line.Said.UserId)
            .Distinct()
            .ToDictionary(static who => who, who => SenderOf(who, player));
        return lines.Select(line => Show(line, player, senders[line.Said.UserId]));
    }

    private static CHAT_MESSAGE SenderOf(int who, Player to) =>
        who > 0 ? PublicProfile.Fill(new CHAT_MESSAGE(), to.People.Peek(who), to) : new CHAT_MESSAGE();

    private static CHAT_MESSAGE Show(ChatLineData line, Player to, CHAT_MESSAGE? sender = null)
    {
        var said = line.Said.Clone();
        said.MergeFrom(sender ?? SenderOf(said.UserId, to));
        if (line.Term != "")
        {
            said.Message = to.Text(
                line.Term,
                line.Whom > 0 ? PublicProfile.NameOf(to.People.Peek(line.Whom), to) : NameOf(line.Thing, to),
                line.Number
            );
        }
        else if (line.Who > 0)
        {
            said.Message = PublicProfile.NameOf(to.People.Peek(line.Who), to);
        }

        if (line.Whom > 0 && line.Term == "")
        {
            said.Message2 = PublicProfile.NameOf(to.People.Peek(line.Whom), to);
        }

        if (said.Type == (int)ClubMessageType.ClubInvide)
        {
            // Earlier versions handled some invitations as cards, and wrote something else into this field.
            var club = int.TryParse(said.Message2, CultureInfo.InvariantCulture, out int id) ? Clubs.Peek(to, id) : null;
            said.Message2 = $"{club?.Id ?? 0}";
            said.Message = (club == null ? "" : to.Text(c_Invitation, Clubs.NameOf(club, to))) + said.Message;
        }

        said.Message2 = ShowCard(said, to);
        return said;
    }

    private static string NameOf(int thing, Player to) =>
        (World.Tables.DTItemDef.GetOrDefault(thing)?.KeyName ?? World.Tables.DTHomeItemDef.GetOrDefault(thing)?.KeyName) is { } name
            ? to.Text(name)
            : "";
}
