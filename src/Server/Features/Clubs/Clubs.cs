/*
 * Keeps the town's clubs and answers requests to search, view, found and change them. A club lives
 * in a record of its own, while a shared town record lists the numbers in use and the last one
 * given out; SharedData sets that up at first use. Handlers reach a club through Find or
 * RequireMembership, which refuse when nothing fits, and Fill then copies it into whichever
 * message is the reply. Code that just reads goes through Peek, or through Of with isToChange
 * false. The ClubId kept on a player is a remembered answer, which Of tests against the member
 * list before it trusts it.
 */
using Club;

namespace Vantry.Server;

/// <summary>
/// Clubs. Each has a record of its own, and the town knows their numbers. Some were founded by neighbours; players can join these or found their own. The
/// same rules hold for players and neighbours.
/// </summary>
internal sealed partial class Clubs : Feature
{
    /// <summary>
    /// The floor for numbers given to founded clubs. CreateClub counts up before it uses a number,
    /// so with no higher one in the records the first founded club gets 2001.
    /// </summary>
    private const int c_FirstId = 2000;

    public Clubs()
    {
        OnLogin(
            static (player, info) =>
            {
                // A player without a club leaves both fields of the login info as they are.
                if (Of(player, isToChange: false) is { } club)
                {
                    info.ClubId = club.Id;
                    info.ClubName = NameOf(club, player);
                }
            }
        );
        AddProfileField("clubName", static (who, to) => Of(who, isToChange: false) is { } club ? NameOf(club, to) : "");
        AddProfileField("position", static (who, _) => MemberOf(who)?.Position ?? 0);
        AddProfileField("contribution", static (who, _) => MemberOf(who) is { } member ? GivenInWeek(member) : 0);
        AddProfileField("contributionAll", static (who, _) => MemberOf(who)?.Given ?? 0);
        // Counts waiting applications for members above the lowest position, and gives 0 for
        // everyone else. MemberOf has already found a club by then, so Of can't return null here.
        RedPoints.Add(
            (int)RedPointType.SocialClub,
            static player => MemberOf(player) is { Position: > ClubRules.Member } ? Of(player)!.Applicants.Count : 0
        );
        OnQuery<C_CLUB_SEARCH, S_CLUB_SEARCH>(
            static (player, request) =>
                new S_CLUB_SEARCH
                {
                    ClubList =
                    {
                        Search(player, request.SearchContent.Trim())
                            .Take(ClubRules.MaxSearchResults)
                            .Select(club => Fill(new CLUB_LIST_PROFILE_INFO(), club, player)),
                    },
                }
        );
        // Find refuses an unknown number, so Fill always has a club to describe.
        OnQuery<C_CLUB_DETAIL_INFO, S_CLUB_DETAIL_INFO>(
            static (player, request) => new S_CLUB_DETAIL_INFO { Info = Fill(new CLUB_DETAIL_INFO(), Find(player, request.ClubId), player) }
        );
        OnQuery<C_CLUB_PROFILE_DETAIL_INFO, S_CLUB_PROFILE_DETAIL_INFO>(
            static (player, request) => Fill(new S_CLUB_PROFILE_DETAIL_INFO(), Find(player, request.ClubId), player)
        );
        OnQuery<C_CLUB_INFO, S_CLUB_INFO>(
            static (player, _) =>
            {
                var (club, _) = RequireMembership(player);
                return ShowContest(Fill(new S_CLUB_INFO(), club, player), club, player);
            }
        );
        OnCommand<C_CREATE_CLUB, S_CREATE_CLUB>(CreateClub, GameFunctionType.SocialClub);
        OnCommand<C_CLUB_UPDATE, S_CLUB_UPDATE>(Change);
        AddMemberHandlers();
        AddContestHandlers();
        // Runs apart from SharedData, which fills the town's list when it is first asked for.
        OnStart(RepairClubs);
        Schedule(
            static player =>
            {
                if (!Conditions.IsOpen(player, GameFunctionType.SocialClub))
                {
                    return 0;
                }

                // If the next time is too far ahead, the clock was set back.
                int next = player.Get<ClubberData>().Next;
                return next > World.Now + c_StepSeconds ? 1 : Math.Max(1, next);
            },
            SimulateClubs
        );
    }

    private static SocialNumbers Numbers => World.Rows<SocialNumbers>()[0];

    /// <summary>The club of a player or neighbour; null if there is none.</summary>
    /// <param name="isToChange">False to look at it only: see <see cref="People.Peek"/>.</param>
    public static ClubData? Of(Player who, bool isToChange = true)
    {
        // Accepts null, so a club that no longer exists counts as one the player isn't in.
        bool IsMember(ClubData? club) => club != null && Find(club, who.UserId) != null;
        // Null means not looked up yet, 0 means known to have no club, and a positive number is
        // the last known club. All clubs are searched for null, or when that club is gone or no
        // longer lists the player. A remembered 0 isn't searched again, so code that adds a member
        // must also set or clear ClubId.
        if (who.ClubId is not { } last || last > 0 && !IsMember(Peek(who, last)))
        {
            who.ClubId = All(who).FirstOrDefault(IsMember)?.Id ?? 0;
        }

        int clubId = who.ClubId ?? 0;
        return clubId > 0 ? who.People.Club(clubId, isToChange).Get<ClubData>() : null;
    }

    /// <summary>All clubs, only to look at. To change one, get it by <see cref="Find(Player, int)"/>.</summary>
    public static IEnumerable<ClubData> All(Player player) => SharedData(player).Ids.Select(id => Peek(player, id)).OfType<ClubData>();

    /// <summary>The club's name in the reader's language.</summary>
    public static string NameOf(ClubData club, Player to) => club.Name == "" ? to.Text(TermOf(club)) : club.Name;

    /// <summary>The club's name for a letter, which is translated when it is read.</summary>
    public static string TermOf(ClubData club) => club.Name == "" ? $"Clubs/{club.Id}" : club.Name;

    /// <summary>The members who are players, to look at or to send a message to.</summary>
    public static IEnumerable<Player> PlayersOf(ClubData club, Player player) =>
        club.Members.Where(static member => !Neighbours.Contains(member.UserId)).Select(member => player.People.Peek(member.UserId));

    public static ClubMemberData? Find(ClubData club, int userId)
    {
        // A loop without allocations, because all clubs are asked when somebody's club is looked for.
        for (int i = 0; i < club.Members.Count; i++)
        {
            if (club.Members[i].UserId == userId)
            {
                return club.Members[i];
            }
        }

        return null;
    }

    /// <summary>
    /// Peeks first, so that a wrong number is refused before its record is fetched for a change.
    /// </summary>
    public static ClubData Find(Player player, int clubId) =>
        Peek(player, clubId) != null
            ? player.People.Club(clubId).Get<ClubData>()
            : throw new Refused(Refusal.Mismatch, $"There is no club {clubId}.");

    /// <summary>A club to look at only; null if there is none with this number.</summary>
    public static ClubData? Peek(Player player, int clubId) =>
        player.People.Club(clubId, isToChange: false).Get<ClubData>() is { Id: > 0 } club ? club : null;

    private static ClubMemberData? MemberOf(Player who) => Of(who, isToChange: false) is { } club ? Find(club, who.UserId) : null;

    /// <summary>The player's club and membership. Refuses if the player has no club, or a lower position than needed.</summary>
    private static (ClubData Club, ClubMemberData Member) RequireMembership(Player player, int position = ClubRules.Member)
    {
        var club = Of(player) ?? throw new Refused(Refusal.NotNow, "The player has no club.");
        // Can't be null: Of returns a club after finding this user among its members.
        var member = Find(club, player.UserId)!;
        // Positions are compared as numbers, so they must rise with rank. A president passes a
        // check for vice president this way.
        Refused.Unless(
            member.Position >= position,
            Refusal.Condition,
            $"This needs the position {position}, and the player has {member.Position}."
        );
        return (club, member);
    }

    private static ClubsData SharedData(Player player)
    {
        var data = player.People.Town.Get<ClubsData>();
        // LastId is 0 until this block has run and at least c_FirstId afterwards, so the setup
        // happens once per town record.
        if (data.LastId == 0)
        {
            // The town is new, or its record was lost.
            data.Ids.AddRange(player.People.ClubIds);
            // Appending the floor also keeps Max from throwing on an empty list. Records 7 and
            // 2003 give 2003, and no records give 2000.
            data.LastId = data.Ids.Append(c_FirstId).Max();
            // Clubs whose records survived are skipped, so their members and progress aren't mixed
            // with the starting values from the table.
            foreach (var row in World.Rows<ClubRow>().Where(row => !data.Ids.Contains(row.ID)))
            {
                Add(player, data, NewNeighbourClub(row));
            }
        }

        return data;
    }

    /// <summary>
    /// Name and Words stay unset, so readers get the translated texts instead. The first member
    /// listed becomes president even if the deputies include the same number, and any Join value
    /// but "Open" means joining by application.
    /// </summary>
    private static ClubData NewNeighbourClub(ClubRow row) =>
        new()
        {
            Id = row.ID,
            Badge = row.Badge,
            Tag = row.Tag,
            Joining = row.Join == "Open" ? ClubRules.JoinAtOnce : ClubRules.JoinByApplication,
            Level = row.Level,
            Exp = row.Exp,
            Popularity = row.Popularity,
            League = row.League,
            Members =
            {
                row.Members.Select(
                    (id, i) =>
                        new ClubMemberData
                        {
                            UserId = id,
                            JoinedAt = World.Now,
                            Position =
                                i == 0 ? ClubRules.President
                                : row.Deputies.Contains(id) ? ClubRules.VicePresident
                                : ClubRules.Member,
                        }
                ),
            },
        };

    private static ClubData Add(Player player, ClubsData data, ClubData club)
    {
        data.Ids.Add(club.Id);
        var kept = player.People.Club(club.Id).Get<ClubData>();
        // MergeFrom appends to lists and leaves a field alone where the source has its default, so
        // the record should be empty beforehand. Callers must go on with the returned object,
        // because changes to the one passed in don't reach the record.
        kept.MergeFrom(club);
        return kept;
    }

    private static void DeleteClub(Player player, ClubData club)
    {
        // LastId isn't lowered, so the number of a deleted club isn't handed out to the next one
        // founded.
        SharedData(player).Ids.Remove(club.Id);
        var record = player.People.Club(club.Id);
        record.EndRun<ClubData>();
        // The chat room is kept in the same record under its own type, and has to be ended
        // separately.
        record.EndRun<ChatRoomData>();
    }

    /// <summary>
    /// Without a text, clubs with room come first, in random order within both groups. Otherwise
    /// the number must match exactly but a part of the name is enough: "200" finds club 200 and a
    /// club named "Top200", but not club 2001.
    /// </summary>
    private static IEnumerable<ClubData> Search(Player player, string text) =>
        text == ""
            ? All(player).OrderByDescending(HasRoom).ThenBy(static _ => Random.Shared.Next())
            : All(player)
                .Where(club =>
                    club.Id.ToString(CultureInfo.InvariantCulture) == text
                    || NameOf(club, player).Contains(text, StringComparison.OrdinalIgnoreCase)
                );

    private static S_CREATE_CLUB CreateClub(Player player, C_CREATE_CLUB request)
    {
        Refused.Unless(Of(player) == null, Refusal.NotNow, "The player is already in a club.");
        // A tag of -1 is allowed here and stored as 0, which means no tag.
        Refused.Unless(
            request.BadgeId is > 0 and <= ClubRules.BadgeCount
                && request.TagId is >= -1 and <= ClubRules.TagCount
                && request.ApplyType is ClubRules.JoinAtOnce or ClubRules.JoinByApplication,
            Refusal.Mismatch,
            $"There is no badge {request.BadgeId}, no tag {request.TagId}, or no way to join {request.ApplyType}."
        );
        // The request is checked in full before Add, which uses up a number and fills a record.
        CheckName(player, request.Name);
        CheckWords(player, request.Announcement);
        var data = SharedData(player);
        var club = Add(
            player,
            data,
            new ClubData
            {
                Id = ++data.LastId,
                Badge = request.BadgeId,
                Name = request.Name,
                Tag = Math.Max(0, request.TagId),
                Words = request.Announcement,
                Joining = request.ApplyType,
                Level = 1,
                Popularity = Numbers.ClubPopularity,
                League = 1,
            }
        );
        var reply = new S_CREATE_CLUB { Resource = new RESOURCE() };
        player.Pay(CurrencyType.Diamond, World.Tables.DTGlobalConstant.Data.CreateGuildCost, reply.Resource);
        // The founder joins like other members and is then raised to president, without which
        // nobody could change the badge, name or way to join.
        AddMember(player, club).Position = ClubRules.President;
        FillBoard(club, player);
        // Filled last, so that the member count and the reader's position already include the
        // founder.
        return Fill(reply, club, player);
    }

    // Each request changes one setting. A request with none of them removes the tag.
    private static S_CLUB_UPDATE Change(Player player, C_CLUB_UPDATE request)
    {
        // Null means the request doesn't touch the announcement, while an empty text clears it.
        bool isWords = request.Announcement != null;
        // Badge, name and way to join need the president; announcement and tag can also be changed
        // by a vice president. The branches below test in a fixed order and the first match wins,
        // so a request with both a badge and a name changes just the badge.
        bool isOfPresident = request.BadgeId != 0 || request.Name != "" || request.ApplyType != 0;
        var (club, _) = RequireMembership(player, isOfPresident ? ClubRules.President : ClubRules.VicePresident);
        var reply = new S_CLUB_UPDATE { Resource = new RESOURCE() };
        if (request.BadgeId != 0)
        {
            Refused.Unless(request.BadgeId is > 0 and <= ClubRules.BadgeCount, Refusal.Mismatch, $"There is no badge {request.BadgeId}.");
            club.Badge = request.BadgeId;
        }
        else if (request.Name != "")
        {
            // Checked before paying, so a refused name costs nothing.
            CheckName(player, request.Name);
            player.Pay(CurrencyType.Diamond, World.Tables.DTGlobalConstant.Data.ChangeGuildNameCost, reply.Resource);
            club.Name = request.Name;
            Chat.PostNotice(club, player, ClubMessageType.ClubNameChange, player.UserId, 0, club.Name);
        }
        else if (request.ApplyType != 0)
        {
            Refused.Unless(
                request.ApplyType is ClubRules.JoinAtOnce or ClubRules.JoinByApplication,
                Refusal.Mismatch,
                $"There is no way to join {request.ApplyType}."
            );
            club.Joining = request.ApplyType;
        }
        else if (isWords)
        {
            CheckWords(player, request.Announcement!);
            club.Words = request.Announcement;
            // Clearing the announcement posts nothing in the chat.
            if (club.Words != "")
            {
                Chat.PostNotice(club, player, ClubMessageType.Notice, 0, 0, request.Announcement!);
            }
        }
        else
        {
            // Reached when the other settings are all absent. Here 0 removes the tag, and -1 is
            // refused, unlike when founding a club.
            Refused.Unless(request.TagId is >= 0 and <= ClubRules.TagCount, Refusal.Mismatch, $"There is no tag {request.TagId}.");
            club.Tag = request.TagId;
        }

        return Fill(reply, club, player);
    }

    private static void CheckName(Player player, string name)
    {
        Penalties.RequireNotMuted(player);
        Refused.Unless(
            ClubRules.IsValidName(name) && World.IsDecent(name),
            Refusal.Mismatch,
            $"'{name}' isn't allowed as the name of a club."
        );
        // Compares names as this player reads them, so the translated name of a neighbours' club
        // is taken too. Case is ignored, and the player's own club is among those compared.
        Refused.Unless(
            All(player).All(club => !string.Equals(NameOf(club, player), name, StringComparison.OrdinalIgnoreCase)),
            Refusal.NameTaken,
            $"There is already a club '{name}'."
        );
    }

    private static void CheckWords(Player player, string words)
    {
        // A muted player may still clear an announcement, since an empty text says nothing to
        // others.
        if (words != "")
        {
            Penalties.RequireNotMuted(player);
        }

        Refused.Unless(
            words.Length <= ClubRules.MaxNoticeLength && World.IsDecent(words),
            Refusal.Mismatch,
            $"An announcement has up to {ClubRules.MaxNoticeLength} letters and no unwanted words."
        );
    }

    /// <summary>Fills all fields of a message that describe a club. They have the same names in all messages.</summary>
    private static T Fill<T>(T message, ClubData club, Player to)
        where T : IMessage<T>
    {
        // Goes by field name, so a new message needs no code here if it reuses these names. The
        // other side is that a field with one of these names and another meaning would be filled
        // as well.
        foreach (var (name, field) in message.FieldsOf())
        {
            if (name == "userList")
            {
                // The message already owns this list, so members are added to it instead of
                // setting a new one.
                var list = (System.Collections.IList)field.GetValue(message)!;
                foreach (var member in club.Members)
                {
                    list.Add(PublicProfile.Fill(new USER_LIST_PROFILE_INFO(), to.People.Peek(member.UserId), to));
                }

                continue;
            }

            // Status and position describe the reader, not the club, so the same club gives
            // different messages to different players. Words that are null fall back to the
            // translated text, but an empty text is shown as empty.
            object? value = name switch
            {
                "clubId" => club.Id,
                "badgeId" => club.Badge,
                "name" => NameOf(club, to),
                "level" => club.Level,
                "levelExp" => club.Exp,
                "tagId" => club.Tag,
                "popularity" => club.Popularity,
                "userCount" => club.Members.Count,
                "applyType" => club.Joining,
                "announcement" => club.Words ?? to.Text($"Clubs/{club.Id}/Says"),
                "status" => club.Applicants.Any(each => each.UserId == to.UserId) ? ClubRules.Applied : ClubRules.NotApplied,
                "position" => Find(club, to.UserId)?.Position ?? 0,
                "presidentName" => PublicProfile.NameOf(to.People.Peek(PresidentOf(club)), to),
                "adminIsOnline" => club.Members.Any(member => member.Position > ClubRules.Member && to.People.IsOnline(member.UserId)),
                _ => null,
            };
            // Null stands for a name that isn't listed above, such as the resources in a reply,
            // and that field keeps what the caller put there.
            if (value != null)
            {
                field.SetValue(message, value);
            }
        }

        return message;
    }
}
