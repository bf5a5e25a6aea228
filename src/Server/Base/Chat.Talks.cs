/*
 * Plans what neighbours say and do in each room's Soon list, and carries it out when its time has
 * come. Talks, replies, comments and help are added there as lines with a time; SimulateChats
 * takes out those that are due and either puts them into the chat or performs the help. A line
 * with a Term is a text, translated when it is shown, and one without a Term is an act of help.
 * ChatterData.Next holds the time at which a player's chats need work again, so code that adds a
 * line must lower it, or run within SimulateChats, which computes it anew.
 */
using System.Text.RegularExpressions;

namespace Vantry.Server;

// What neighbours say in chats. They talk to each other, answer players, and help them. If asked, they say that no person plays them.
internal sealed partial class Chat
{
    /// <summary>
    /// A message on this topic or the next one is urgent: ScheduleReply has it answered whatever
    /// the neighbour's temper, and even if all of them sleep.
    /// </summary>
    private const string c_RealPersonTopic = "Real";
    private const string c_SeriousTopic = "Serious";
    /// <summary>
    /// Also serves to recognize a club comment that is still waiting, so comments must keep this
    /// prefix.
    /// </summary>
    private const string c_ClubLinePrefix = "Clubs/Lines/";
    private const int c_InitialHistorySeconds = 2 * World.Hour;
    /// <summary>
    /// After a longer absence, talks are made up only for the last half hour.
    /// </summary>
    private const int c_MissedHistorySeconds = 1800;
    /// <summary>
    /// AddLine stores lines older than this without pushing them.
    /// </summary>
    private const int c_RecentSeconds = 60;
    /// <summary>
    /// The longest time between two simulations, even if nothing is scheduled. NextLine takes a
    /// time further ahead as a sign that the clock was set back.
    /// </summary>
    private const int c_MaxWaitSeconds = 600;
    private const int c_MaxPendingLines = 300;
    /// <summary>
    /// One in five replies to a known topic that isn't urgent uses the neighbour's own words
    /// instead of the topic's.
    /// </summary>
    private const float c_OwnReplyChance = 0.2f;
    private const float c_InvitationChance = 0.08f;

    /// <summary>Lets a neighbour say something to a friend.</summary>
    /// <param name="occasion">Hello, Thanks, Gift or Visit, as in the texts of the neighbours.</param>
    public static void LetNeighbourSay(Player player, int neighbour, string occasion)
    {
        // A text isn't repeated if it is the last line, counting those that still wait. Two visits
        // in a row therefore bring one comment, until something else is said.
        string term = $"Neighbours/{neighbour}/{occasion}";
        if (
            Neighbours.Contains(neighbour)
            && !Neighbours.Contains(player.UserId)
            && !Friends.IsBlocked(player, neighbour)
            && (Find(player, ChatRules.Friend, neighbour) is not { } room || room.Lines.Concat(room.Soon).LastOrDefault()?.Term != term)
        )
        {
            ScheduleText(player, ChatRules.Friend, neighbour, neighbour, term);
        }
    }

    /// <summary>Lets a neighbour comment on what has just happened in a club, if players are members there.</summary>
    /// <param name="occasion">Welcome, Task and so on, as in the texts of the clubs.</param>
    /// <param name="about">The person whom the text names.</param>
    /// <param name="who">The neighbour who says it; 0 for any who is awake.</param>
    public static void LetNeighbourComment(ClubData club, Player player, string occasion, int about = 0, int number = 0, int who = 0)
    {
        // Next is lowered on these objects below, so they are taken from player.People.
        Player[] players = [.. Clubs.PlayersOf(club, player).Select(each => player.People[each.UserId])];
        // The person whom the text is about is left out, so that nobody comments on themselves.
        int[] awake =
        [
            .. club
                .Members.Select(static member => member.UserId)
                .Where(id => Neighbours.Contains(id) && id != about && Neighbours.IsOnline(id, World.Now)),
        ];
        var room = RoomOf(player, ChatRules.Club, club.Id);
        var dice = Neighbours.SeededRandom(club.Id, World.Now);
        // No comment is added while another one is waiting.
        if (
            players.Length == 0
            || awake.Length == 0
            || who > 0 && !awake.Contains(who)
            || room.Soon.Any(static line => line.Term.StartsWith(c_ClubLinePrefix, StringComparison.Ordinal))
        )
        {
            return;
        }

        who = who > 0 ? who : awake[dice.Next(awake.Length)];
        ScheduleText(player, ChatRules.Club, club.Id, who, PickText(room, c_ClubLinePrefix + occasion, dice));
        // ScheduleText has just appended its line to this room's list, so it is the last one.
        // Nothing may be scheduled between these two steps, or the name and number would go to
        // another line.
        var line = room.Soon[^1];
        line.Whom = about;
        line.Number = number;
        // ScheduleText has lowered Next only for the player it was given. The other members need
        // it too, because any of them may be the first whose chats are simulated.
        foreach (var chatter in players.Select(static member => member.Get<ChatterData>()))
        {
            chatter.Next = Math.Min(chatter.Next, line.Said.Time);
        }
    }

    /// <summary>
    /// Runs lazily over the player's own map of friends, so a caller that may add a room meanwhile
    /// must copy the result first. A friend appears only when there is a room for their chat.
    /// </summary>
    private static IEnumerable<(int Chat, int Id)> ChatsOf(Player player)
    {
        if (Conditions.IsOpen(player, GameFunctionType.WorldChat))
        {
            yield return (ChatRules.World, ChannelOf(player));
        }

        if (Clubs.Of(player) is { } club)
        {
            yield return (ChatRules.Club, club.Id);
        }

        foreach (int friend in player.Get<ChatterData>().Friends.Keys)
        {
            yield return (ChatRules.Friend, friend);
        }
    }

    // Each player's data has the time of the next message, so that most requests don't have to read the chats in the town.
    private static int NextLine(Player player)
    {
        // 0 is kept for players who have neither the world chat nor friends; 1 is long past and so
        // means due now. At time 1000, a Next of 1300 is returned as it is, while 0 and 5000 both
        // become 1, the latter because it is more than 600 seconds ahead.
        int next = player.Get<ChatterData>().Next;
        return !Conditions.IsOpen(player, GameFunctionType.WorldChat) && !Conditions.IsOpen(player, GameFunctionType.Friends) ? 0
            : next > World.Now + c_MaxWaitSeconds ? 1
            : Math.Max(1, next);
    }

    // If the clock was set back, neighbours don't wait for the old time.
    private static int TalkAt(ChatRoomData room) => room.TalkAt > World.Now + World.Day ? 0 : room.TalkAt;

    private static void ScheduleLine(Player player, int chat, int id, ChatLineData line)
    {
        var soon = RoomOf(player, chat, id).Soon;
        // Stores the object itself, not a clone, and LetNeighbourComment relies on this when it
        // completes the line afterwards.
        soon.Add(line);
        // While neighbours sleep, many answers may be scheduled.
        while (soon.Count > c_MaxPendingLines)
        {
            // Drops what was added first, which need not be what is due first.
            soon.RemoveAt(0);
        }

        var data = player.Get<ChatterData>();
        // Only ever moves the time forward to an earlier one; overwriting it would delay lines
        // that are already waiting.
        data.Next = Math.Min(data.Next, line.Said.Time);
    }

    private static void SimulateChats(Player player)
    {
        foreach (var (chat, id) in ChatsOf(player).ToArray())
        {
            var room = RoomOf(player, chat, id);
            // In chats of friends, neighbours only react and start no conversations among
            // themselves.
            if (chat != ChatRules.Friend)
            {
                ScheduleTalks(player, room, chat, id);
            }

            // Works on a sorted copy, because the loop removes lines and help may schedule a
            // comment in the same room. Sorting keeps the lines of talks and replies in the order
            // of their times.
            foreach (
                var line in room.Soon.Where(static line => line.Said.Time <= World.Now).OrderBy(static line => line.Said.Time).ToArray()
            )
            {
                room.Soon.Remove(line);
                if (line.Term != "")
                {
                    AddLine(player, chat, id, line);
                }
                else
                {
                    // The line comes from ScheduleHelp: its Message is the key of a card, not
                    // something to show.
                    Help(player, chat, id, line.Said);
                }
            }
        }

        // Computed from scratch, since the other methods can only lower it. TalkAt of a friend's
        // room is replaced with the largest number, because ScheduleTalks never moves it on and it
        // would hold Next in the past. At time 1000, with a line at 1200 and a talk at 1500, the
        // result is min(1200, 1500, 1600) = 1200.
        player.Get<ChatterData>().Next = ChatsOf(player)
            .Select(place => (place.Chat, Room: RoomOf(player, place.Chat, place.Id)))
            .SelectMany(static place =>
                place
                    .Room.Soon.Select(static line => line.Said.Time)
                    .Append(place.Chat == ChatRules.Friend ? int.MaxValue : place.Room.TalkAt)
            )
            .Append(World.Now + c_MaxWaitSeconds)
            .Min();
    }

    // A new chat begins with some older conversations. Later, only a little is added for the time when no player was there.
    private static void ScheduleTalks(Player player, ChatRoomData room, int chat, int id)
    {
        // 0 means a new room, or one whose time lies more than a day ahead after the clock was set
        // back. Both begin with the longer history.
        int at = TalkAt(room);
        room.TalkAt =
            at == 0
                ? World.Now - (chat == ChatRules.Club ? World.Day : c_InitialHistorySeconds)
                : Math.Max(at, World.Now - c_MissedHistorySeconds);
        // Each turn handles one moment and moves TalkAt on, until it lies in the future. Lines of
        // the last talk may lie there too, and wait in Soon.
        while (room.TalkAt <= World.Now)
        {
            int time = room.TalkAt;
            var dice = Neighbours.SeededRandom(id, time);
            // The chance is drawn only in the world chat. If it fails, or no club is inviting, the
            // turn goes to an ordinary talk.
            if (chat == ChatRules.World && dice.NextSingle() < c_InvitationChance && Inviting(player, time) is { } club)
            {
                // Show reads the club's id from Message2 and puts the invitation before the text.
                // Inviting has made sure that the first member is a neighbour who is online at
                // this time.
                room.Soon.Add(
                    new ChatLineData
                    {
                        Said = new CHAT_MESSAGE
                        {
                            Type = (int)ClubMessageType.ClubInvide,
                            Message2 = $"{club.Id}",
                            UserId = club.Members[0].UserId,
                            Time = time,
                        },
                        Term = $"Clubs/{club.Id}/Seeks",
                    }
                );
            }
            else if (Choose(player, room, chat == ChatRules.Club ? id : 0, time, dice) is { } talk)
            {
                // Choose needs this time to keep the talk from returning too soon, and to let its
                // continuations follow.
                room.Talks[talk.ID] = time;
                // Thing and number are drawn once per talk, so its lines agree with each other.
                // The upper bound is exclusive: the number is 3 to 9.
                int thing = talk.Things.Count > 0 ? talk.Things[dice.Next(talk.Things.Count)] : 0;
                int number = dice.Next(3, 10);
                for (int i = 0; i < talk.Who.Count; i++)
                {
                    room.Soon.Add(
                        new ChatLineData
                        {
                            Said = new CHAT_MESSAGE
                            {
                                Type = (int)ClubMessageType.Normal,
                                UserId = talk.Who[i],
                                Time = time,
                            },
                            Term = $"Talks/{talk.ID}/{i + 1}",
                            Thing = thing,
                            Number = number,
                        }
                    );
                    // Moves time on after each line, so the speakers don't talk at once. The 1 is
                    // added because Next excludes its upper bound.
                    time += dice.Next(Numbers.TalkPause[0], Numbers.TalkPause[1] + 1);
                }
            }

            var every = chat == ChatRules.Club ? Numbers.ClubTalkEvery : Numbers.TalkEvery;
            // Counts from the end of the talk, not from its start, so two talks in a room don't
            // overlap.
            room.TalkAt = time + dice.Next(every[0], every[1] + 1);
        }
    }

    // A neighbours' club that players can join at once.
    private static ClubData? Inviting(Player player, int time) =>
        Clubs
            .All(player)
            .FirstOrDefault(club =>
                club.Joining == ClubRules.JoinAtOnce
                && club.Words == null
                && club.Members.Count < World.Tables.DTGuildLevel[club.Level].MemberLimit
                && Neighbours.Contains(club.Members[0].UserId)
                && Neighbours.IsOnline(club.Members[0].UserId, time)
            );

    /// <summary>
    /// Picks a talk that fits the room, hour and weekday; club 0 is the world chat. Only the first
    /// speaker has to be online. Equal From and To mean any hour, and a negative weekday any day.
    /// Among the rest, a random number is raised to 1 / Talks, which favours talkative neighbours:
    /// 0.5 becomes 0.71 for a value of 2, but 0.25 for 0.5. The lower limit of 0.1 prevents a
    /// division by zero.
    /// </summary>
    private static TalkRow? Choose(Player player, ChatRoomData room, int club, int time, Random dice)
    {
        var clock = WallClock.ToLocal(DateTime.UnixEpoch.AddSeconds(time));
        var members = club == 0 ? null : Clubs.Find(player, club);
        // A talk that was never held counts as endlessly long ago, so it passes the check for
        // repetition. For the talk that must come before, this would be wrong, hence the extra
        // ContainsKey there.
        int Since(int talk) => room.Talks.TryGetValue(talk, out int at) ? time - at : int.MaxValue;
        // Continuations of an earlier conversation come first.
        return World
            .Rows<TalkRow>()
            .Where(talk =>
                talk.Club == club
                && (members == null || talk.Who.All(id => Clubs.Find(members, id) != null))
                && Neighbours.IsOnline(talk.Who[0], time)
                && (talk.From == talk.To || Neighbours.IsWithin([talk.From, talk.To], clock.Hour))
                && (talk.Weekday < 0 || talk.Weekday == (int)clock.DayOfWeek)
                && Since(talk.ID) > Numbers.TalkAgainDays * World.Day
                && (talk.After == 0 || room.Talks.ContainsKey(talk.After) && Since(talk.After) >= Numbers.TalkAfter[0])
            )
            .OrderByDescending(static talk => talk.After > 0)
            .ThenByDescending(talk => MathF.Pow(dice.NextSingle(), 1 / MathF.Max(0.1f, Neighbours.TemperOf(talk.Who[0]).Talks)))
            .FirstOrDefault();
    }

    // Lets a neighbour answer a player, usually one who is awake.
    private static void ScheduleReply(Player player, int chat, int id, string text)
    {
        // The first topic with a matching word wins, so the order of the rows matters. Stickers
        // and unknown subjects give an empty topic, which leads to the neighbour's own reply.
        string topic = ChatRules.IsSticker(text)
            ? ""
            : World.Rows<Topic>().FirstOrDefault(topic => topic.Words.Exists(word => IsAbout(text, word)))?.ID ?? "";
        bool isUrgent = topic is c_RealPersonTopic or c_SeriousTopic;
        int[] candidates =
        [
            .. chat switch
            {
                ChatRules.Friend => Neighbours.Contains(id) ? [id] : [],
                ChatRules.Club => Clubs.Find(player, id).Members.Select(static member => member.UserId).Where(Neighbours.Contains),
                _ => Neighbours.Ids,
            },
        ];
        int[] awake = [.. candidates.Where(static who => Neighbours.IsOnline(who, World.Now))];
        // If all sleep, a friend or an urgent message still gets someone, while other messages in
        // a club or the world chat find an empty list and stay unanswered.
        int[] all = awake.Length > 0 || !isUrgent && chat != ChatRules.Friend ? awake : candidates;
        var room = RoomOf(player, chat, id);
        var dice = Neighbours.SeededRandom(player.UserId, id, World.Now);
        // all must not be empty, because one of its members is drawn below. Outside friends'
        // chats, a neighbour's own line that still waits holds back further replies, unless the
        // message is urgent.
        if (
            all.Length == 0
            || !isUrgent
                && chat != ChatRules.Friend
                && room.Soon.Any(static line => line.Term.StartsWith("Neighbours", StringComparison.Ordinal))
        )
        {
            return;
        }

        // A neighbour who has just said something is the one to answer.
        int who = room
            .Lines.Reverse()
            .Select(static line => line.Said.UserId)
            .Take(5)
            .FirstOrDefault(all.Contains, all[dice.Next(all.Length)]);
        if (isUrgent || dice.NextSingle() < Neighbours.TemperOf(who).Answers)
        {
            // An urgent topic always keeps its own text and is never replaced by a neighbour's own
            // reply.
            bool isOwn = topic == "" || !isUrgent && dice.NextSingle() < c_OwnReplyChance;
            ScheduleText(player, chat, id, who, PickText(room, isOwn ? $"Neighbours/{who}/Reply" : $"Topics/{topic}", dice), isUrgent);
        }
    }

    // Compares whole words. Chinese has no blanks between words, so there any part of the text counts.
    private static bool IsAbout(string text, string word) =>
        char.IsAscii(word[0])
            ? Regex.IsMatch(text, $@"\b{Regex.Escape(word)}\b", RegexOptions.IgnoreCase | RegexOptions.CultureInvariant)
            : text.Contains(word, StringComparison.Ordinal);

    // Chooses one of several texts, but not the one that was used last.
    private static string PickText(ChatRoomData room, string term, Random dice)
    {
        // Lines that still wait count as used, so two replies scheduled shortly after each other
        // differ.
        string last = room.Lines.Concat(room.Soon).LastOrDefault(line => line.Term.StartsWith(term, StringComparison.Ordinal))?.Term ?? "";
        var texts = World.TextsIn("en");
        // A missing text comes back as its own key, which ends the count. Texts must be numbered
        // from 1 without gaps: with 1, 2 and 4, only the first two are found.
        string[] all = [.. Enumerable.Range(1, 9).Select(i => $"{term}/{i}").TakeWhile(each => texts(each) != each)];
        string[] others = [.. all.Where(each => each != last)];
        // A term with a single text repeats it. Each term needs at least the text with number 1,
        // or there is no all[0].
        return others.Length > 0 ? others[dice.Next(others.Length)] : all[0];
    }

    private static void ScheduleText(Player player, int chat, int id, int who, string term, bool isUrgent = false)
    {
        bool isFriend = chat == ChatRules.Friend;
        // A friend's answer waits until the neighbour is online and then takes as long as their
        // temper says. Urgent answers, and those in other chats, count from now with the common
        // delay.
        int from = isFriend && !isUrgent ? Neighbours.NextOnline(who, World.Now) : World.Now;
        var after = isFriend && !isUrgent ? Neighbours.TemperOf(who).Reply : Numbers.AnswerAfter;
        ScheduleLine(
            player,
            chat,
            id,
            new ChatLineData
            {
                Said = new CHAT_MESSAGE
                {
                    Type = (int)ClubMessageType.Normal,
                    UserId = who,
                    Time = from + Neighbours.RandomInRange(after, who, World.Now),
                },
                Term = term,
            }
        );
    }

    private static void ScheduleHelp(Player player, Player asker, int chat, int id, ClubMessageType type, string key)
    {
        // Carriages and stalls get no help from neighbours, and neighbours don't help each other.
        if (Neighbours.Contains(asker.UserId) || type is not (ClubMessageType.ItemHelp or ClubMessageType.WaterHelp))
        {
            return;
        }

        int[] candidates = chat == ChatRules.Friend ? [id] : [.. Clubs.Find(player, id).Members.Select(static member => member.UserId)];
        // Each neighbour decides alone, so none, one or several may help. DonateItems refuses
        // those who come when the card is already full.
        foreach (
            int who in candidates.Where(who =>
                Neighbours.Contains(who) && Neighbours.SeededRandom(who, World.Now).NextSingle() < Neighbours.TemperOf(who).Willing
            )
        )
        {
            // Has no Term, by which SimulateChats knows it as help. UserId is the helper, not the
            // asker, who is found through the card's key later.
            ScheduleLine(
                player,
                chat,
                id,
                new ChatLineData
                {
                    Said = new CHAT_MESSAGE
                    {
                        Type = (int)type,
                        UserId = who,
                        Message = key,
                        Time =
                            Neighbours.NextOnline(who, World.Now)
                            + Neighbours.RandomInRange(Neighbours.TemperOf(who).Helps, who, World.Now, 1),
                    },
                }
            );
        }
    }

    /// <summary>
    /// Acts for the scheduled time, which may be long past when a player returns, so a card is
    /// judged by its age at that time.
    /// </summary>
    private static void Help(Player player, int chat, int id, CHAT_MESSAGE help) =>
        Neighbours.Act(
            help.Time,
            () =>
            {
                if (help.Type == (int)ClubMessageType.ItemHelp)
                {
                    DonateItems(player, player.People[help.UserId], chat, id, help.Message);
                }
                else if (CardIn(player, chat, id, help.Message) is { } asked)
                {
                    // The one who posted the card owns the tree. If the card has gone from the
                    // chat, nothing happens.
                    FriendTrees.Water(player.People[help.UserId], player.People[asked.Said.UserId]);
                }
            }
        );
}
