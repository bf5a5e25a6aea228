/*
 * Handles what players write in the world channels, in their club and to friends, and posts club
 * notices and invitations. The constructor ties each request to its handler. A handler first
 * settles where the message goes and whether the player may write there; SendMessage then checks
 * content and pace, adds the line through AddLine and schedules a reply. Notices and invitations
 * bypass SendMessage and build their own line. A kind of chat and an id together name a
 * conversation, where the id is a channel number, a club id or a friend's user id.
 */
using Club;
using GameExpand;

namespace Vantry.Server;

/// <summary>
/// Messages of players and neighbours: to everybody in one of several channels, to their club, or to a friend. Messages are kept to be read again, and are
/// sent at once to players who are connected.
/// </summary>
internal sealed partial class Chat : Feature
{
    /// <summary>
    /// The lowest club position that may send invitations. Invite compares with &gt;=, so higher
    /// positions pass too.
    /// </summary>
    private const int c_Deputy = ClubRules.VicePresident;

    // The beginning of an invitation, with the club's name. It is translated into each reader's language.
    private const string c_Invitation = "UI/Chat/InvitationFrom";

    public Chat()
    {
        AddProfileField("inputBoxId", static (_, _) => World.Tables.DTGlobalConstant.Data.DefaultChatBox);
        OnQuery<C_WORLD_CHAT_INFO, S_WORLD_CHAT_INFO>(
            static (player, _) => new S_WORLD_CHAT_INFO { List = { History(player, ChatRules.World, ChannelOf(player)) } }
        );
        OnCommand<C_WORLD_CHAT_CHANNEL_REFRESH, S_WORLD_CHAT_CHANNEL_REFRESH>(ChangeWorldChannel, GameFunctionType.WorldChat);
        OnCommand<C_WORLD_CHAT, S_WORLD_CHAT>(SendToWorld, GameFunctionType.WorldChat);
        OnCommand<C_CLUB_CHAT_HISTORY, S_CLUB_CHAT_HISTORY>(
            static (player, _) =>
            {
                // A new member also reads what was said before.
                SimulateChats(player);
                // A player without a club gets an empty list here, whereas sending to the club
                // chat is refused by ClubOf.
                return new S_CLUB_CHAT_HISTORY { List = { Clubs.Of(player) is { } club ? History(player, ChatRules.Club, club.Id) : [] } };
            }
        );
        OnCommand<C_CLUB_CHAT, S_CLUB_CHAT>(
            static (player, request) =>
            {
                // The club comes from the player's membership and not from the request, so a
                // message can only go to the player's own club.
                SendMessage(player, ChatRules.Club, ClubOf(player).Id, request.Message);
                return new S_CLUB_CHAT();
            }
        );
        OnQuery<C_FRIEND_CHAT_INFO, S_FRIEND_CHAT_INFO>(GetFriendChats);
        OnCommand<C_FRIEND_CHAT, S_FRIEND_CHAT>(
            static (player, request) =>
            {
                // SendMessage doesn't look at friendship or blocking, so this check has to come
                // before it.
                CheckFriend(player, request.FriendUserId);
                SendMessage(player, ChatRules.Friend, request.FriendUserId, request.Message);
                return new S_FRIEND_CHAT();
            },
            GameFunctionType.Friends
        );
        OnCommand<C_CHAT_CLUB_RECRUITMENT, S_CHAT_CLUB_RECRUITMENT>(Invite);
        OnQuery<C_BLOCK_INFO, S_BLOCK_INFO>(static (player, _) => new S_BLOCK_INFO { BlockUserIds = { Friends.BlockedBy(player) } });
        OnCommand<C_BLOCK, S_BLOCK>(SetBlocked);
        AddCardHandlers();
        Schedule(NextLine, SimulateChats);
    }

    private static S_WORLD_CHAT_CHANNEL_REFRESH ChangeWorldChannel(Player player, C_WORLD_CHAT_CHANNEL_REFRESH _)
    {
        // Steps to the next channel and wraps after the last one: with 3 channels, 1 becomes 2, 2
        // becomes 3 and 3 becomes 1.
        player.Get<ChatterData>().Channel = ChannelOf(player) % Numbers.WorldChannels + 1;
        // If no player was in the new channel, its conversations have to be made up first.
        SimulateChats(player);
        return new S_WORLD_CHAT_CHANNEL_REFRESH { List = { History(player, ChatRules.World, ChannelOf(player)) } };
    }

    private static S_WORLD_CHAT SendToWorld(Player player, C_WORLD_CHAT request)
    {
        // Stickers may be sent at any level; only written text needs WorldSpeakLevel.
        Refused.Unless(
            ChatRules.IsSticker(request.Message) || player.Data.Level >= World.Tables.DTGlobalConstant.Data.WorldSpeakLevel,
            Refusal.Condition,
            $"The world chat needs level {World.Tables.DTGlobalConstant.Data.WorldSpeakLevel}, and the player has {player.Data.Level}."
        );
        // A refusal leaves this method by exception, so the deed below is only reported for a
        // message that was accepted.
        SendMessage(player, ChatRules.World, ChannelOf(player), request.Message);
        player.ReportDeed(Condition.WorldChat);
        return new S_WORLD_CHAT();
    }

    /// <summary>
    /// Starts from the ids in ChatterData.Friends and leaves out those the player has blocked and
    /// those that People doesn't have, before any profile is read.
    /// </summary>
    private static S_FRIEND_CHAT_INFO GetFriendChats(Player player, C_FRIEND_CHAT_INFO _) =>
        new()
        {
            List =
            {
                player
                    .Get<ChatterData>()
                    .Friends.Keys.Where(id => !Friends.IsBlocked(player, id) && player.People.Has(id))
                    .Select(id => new FRIEND_CHAT_INFO
                    {
                        FriendUserId = id,
                        FriendUserInfo = PublicProfile.Fill(new USER_LIST_PROFILE_INFO(), player.People.Peek(id), player),
                        MessageList = { History(player, ChatRules.Friend, id) },
                    }),
            },
        };

    private static S_BLOCK SetBlocked(Player player, C_BLOCK request)
    {
        var other = PublicProfile.GetPlayer(player, request.FriendUserId);
        // The pattern "is Block or Unblock" binds as a whole, so the player's own id is refused
        // for both types.
        Refused.Unless(
            other != player && request.Type is ChatRules.Block or ChatRules.Unblock,
            Refusal.Mismatch,
            $"{other.UserId} can't be blocked or unblocked by type {request.Type}."
        );
        Friends.SetBlocked(player, other.UserId, request.Type == ChatRules.Block);
        return new S_BLOCK { Type = request.Type, FriendUserId = other.UserId };
    }

    /// <summary>
    /// The settings are the first row of the table, which must therefore have at least one.
    /// </summary>
    private static SocialNumbers Numbers => World.Rows<SocialNumbers>()[0];

    /// <summary>Writes a notice into a club's chat. Only an announcement has a sender, the player.</summary>
    /// <param name="who">The person who is named first, in the reader's language; <paramref name="whom"/> is named second.</param>
    /// <param name="words">The texts after the names.</param>
    public static void PostNotice(
        ClubData club,
        Player player,
        ClubMessageType type,
        int who = 0,
        int whom = 0,
        params ReadOnlySpan<string> words
    )
    {
        // Other notices get sender 0 and skip CheckPace, so neither a mute nor a pause holds them
        // back.
        int sender = type == ClubMessageType.Notice ? player.UserId : 0;
        if (sender > 0)
        {
            CheckPace(player, ChatRules.Club, isCard: true);
        }

        var line = new ChatLineData
        {
            Said = new CHAT_MESSAGE
            {
                Type = (int)type,
                Time = World.Now,
                UserId = sender,
            },
            Who = who,
            Whom = whom,
        };
        // Each id above 0 takes an empty slot ahead of the words, and three more empty strings
        // guarantee that the indexes 0 to 2 exist. With who 7, whom 0 and the word "A", the slots
        // are "", "A" and "". With both ids set, only the first word still has a slot.
        string[] all = [.. new[] { who, whom }.Where(static id => id > 0).Select(static _ => ""), .. words, "", "", ""];
        line.Said.Message = all[0];
        line.Said.Message2 = all[1];
        line.Said.Message3 = all[2];
        AddLine(player, ChatRules.Club, club.Id, line);
    }

    private static ClubData ClubOf(Player player) => Clubs.Of(player) ?? throw new Refused(Refusal.Condition, "The player has no club.");

    private static void CheckFriend(Player player, int id)
    {
        Friends.RequireFriends(player, id);
        Refused.Unless(!Friends.IsBlocked(player, id), Refusal.Condition, $"The player has blocked {id}.");
    }

    private static void SendMessage(Player player, int chat, int id, string text)
    {
        int sticker = ChatRules.StickerIdOf(text);
        if (ChatRules.IsSticker(text))
        {
            // The sticker must exist in the table, and be either one that everybody has or one the
            // player owns.
            Refused.Unless(
                World.Tables.DTEmoji.GetOrDefault(sticker) != null
                    && (World.Tables.DTGlobalConstant.Data.DefaultUserEmoji.Contains(sticker) || player.Data.Emojis.Contains(sticker)),
                Refusal.Mismatch,
                $"The player doesn't have sticker {sticker}."
            );
        }
        else
        {
            CheckWords(text);
        }

        // Comes after the content checks because it records the time: a refused text doesn't cost
        // the player a pause.
        CheckPace(player, chat);
        AddLine(
            player,
            chat,
            id,
            new ChatLineData
            {
                Said = new CHAT_MESSAGE
                {
                    Type = (int)ClubMessageType.Normal,
                    Message = text,
                    Time = World.Now,
                    UserId = player.UserId,
                },
            }
        );
        ScheduleReply(player, chat, id, text);
    }

    /// <summary>
    /// The length limit is inclusive and counts UTF-16 units, so many emoji count as two. Line
    /// breaks are control characters and are refused.
    /// </summary>
    private static void CheckWords(string text) =>
        Refused.Unless(
            !string.IsNullOrWhiteSpace(text) && text.Length <= Numbers.MessageLength && !text.Any(char.IsControl) && World.IsDecent(text),
            Refusal.Mismatch,
            $"A message has 1 to {Numbers.MessageLength} letters and no unwanted words."
        );

    /// <param name="isCard">
    /// Cards, invitations and announcements respect the pause after a message, but begin none for messages. They have one of their own.
    /// </param>
    private static void CheckPace(Player player, int chat, bool isCard = false)
    {
        Penalties.RequireNotMuted(player);
        var constants = World.Tables.DTGlobalConstant.Data;
        // Times are kept by kind of chat, not by conversation: a message to one friend also starts
        // the pause for all other friends.
        var saidAt = player.Get<ChatterData>().SaidAt;
        int pause = chat switch
        {
            ChatRules.World => constants.WorldSpeakInterval,
            ChatRules.Club => constants.SocialSpeakInterval,
            _ => constants.FriendSpeakInterval,
        };
        // The pause must be longer than the tolerance for clocks. Otherwise somebody could push all messages of others out of a chat in a moment.
        pause = Math.Max(pause, World.ClockTolerance + 1);
        // Cards record their time under the negated key. A message at 100 sets the key chat and
        // holds back both messages and cards; a card at 100 sets only -chat, which a later message
        // doesn't look at.
        int own = isCard ? -chat : chat;
        Refused.Unless(
            World.HasElapsed(saidAt.GetValueOrDefault(chat), pause) && World.HasElapsed(saidAt.GetValueOrDefault(own), pause),
            Refusal.NotNow,
            $"The pause between messages in this chat is {pause} seconds."
        );
        saidAt[own] = World.Now;
    }

    // The player only writes the second part of an invitation. The first part comes from the game.
    private static S_CHAT_CLUB_RECRUITMENT Invite(Player player, C_CHAT_CLUB_RECRUITMENT request)
    {
        var club = ClubOf(player);
        Refused.Unless(
            Clubs.Find(club, player.UserId)!.Position >= c_Deputy,
            Refusal.Condition,
            "Only the president and vice presidents may invite to a club."
        );
        // Built in the sender's language, to recognise the beginning in the text received. If the
        // text starts with it, only the rest is kept; otherwise the whole text counts as the
        // player's words.
        string begin = player.Text(c_Invitation, Clubs.NameOf(club, player));
        string words = request.Message.StartsWith(begin, StringComparison.Ordinal)
            ? request.Message[begin.Length..].Trim()
            : request.Message;
        // An invitation without words of one's own is allowed, but CheckWords would refuse an
        // empty text.
        if (words != "")
        {
            CheckWords(words);
        }

        int id = ChannelOf(player);
        if (request.Type == ChatRules.Friend)
        {
            id = request.FriendUserId;
            CheckFriend(player, id);
        }
        else
        {
            // Every type other than friend and world is refused here, and the world chat needs its
            // level for invitations too.
            Refused.Unless(
                request.Type == ChatRules.World && player.Data.Level >= World.Tables.DTGlobalConstant.Data.WorldSpeakLevel,
                Refusal.Condition,
                $"Invitations can't be posted in chats of type {request.Type} at level {player.Data.Level}."
            );
        }

        CheckPace(player, request.Type, isCard: true);
        // Only the player's words and the club's id are stored, not the beginning that was cut
        // off. ScheduleReply isn't called for invitations.
        AddLine(
            player,
            request.Type,
            id,
            new ChatLineData
            {
                Said = new CHAT_MESSAGE
                {
                    Type = (int)ClubMessageType.ClubInvide,
                    Message = words,
                    Message2 = $"{club.Id}",
                    Time = World.Now,
                    UserId = player.UserId,
                },
            }
        );
        return new S_CHAT_CLUB_RECRUITMENT();
    }
}
