/*
 * Turns players' requests into changes of a club's members, applicants, level and experience. The
 * handlers check rank, waits and limits through Refused.Unless, then leave the change to
 * AddMember, RemoveMember, Appoint, LevelUp and AddDonation. The simulation of neighbours calls
 * the same helpers directly, and these check nothing themselves, so a caller has to do it first.
 * State lies partly in the club's record and partly in the player's ClubberData. LeaveClub and
 * ExpelMember send contest earnings before they remove the member, since removal gives back the
 * task those earnings depend on.
 */
using Club;

namespace Vantry.Server;

// Members: joining and leaving, positions, and donations.
internal sealed partial class Clubs
{
    private const int c_TopDonors = 3;

    private static void AddMemberHandlers()
    {
        OnCommand<C_CLUB_APPLY, S_CLUB_APPLY>(ApplyToClub, GameFunctionType.SocialClub);
        // No rank is passed to RequireMembership, so ordinary members can read the list too;
        // answering it takes a vice president.
        OnQuery<C_CLUB_APPLY_LIST, S_CLUB_APPLY_LIST>(
            static (player, _) =>
                new S_CLUB_APPLY_LIST
                {
                    UserList =
                    {
                        RequireMembership(player)
                            .Club.Applicants.Select(each =>
                                PublicProfile.Fill(new USER_LIST_PROFILE_INFO(), player.People.Peek(each.UserId), player)
                            ),
                    },
                }
        );
        OnCommand<C_CLUB_AUTH_APPLY, S_CLUB_AUTH_APPLY>(AnswerApplicants);
        OnCommand<C_CLUB_USER_EXPEL, S_CLUB_USER_EXPEL>(ExpelMember);
        OnCommand<C_CLUB_UPDATE_POSITION, S_CLUB_UPDATE_POSITION>(ChangePosition);
        OnCommand<C_CLUB_UP_LEVEL, S_CLUB_UP_LEVEL>(RaiseClubLevel);
        OnCommand<C_CLUB_LEAVE, S_CLUB_LEAVE>(LeaveClub);
        OnQuery<C_CLUB_DONATE_LIST, S_CLUB_DONATE_LIST>(GetDonations);
        OnCommand<C_CLUB_DONATE, S_CLUB_DONATE>(Donate);
        OnQuery<C_CLUB_CONTRIBUTION_RANKING, S_CLUB_CONTRIBUTION_RANKING>(GetContributions);
    }

    private static S_CLUB_APPLY ApplyToClub(Player player, C_CLUB_APPLY request)
    {
        var club = Find(player, request.ClubId);
        // LeaveClub sets LeftAt but ExpelMember doesn't, so being shown out starts no wait.
        Refused.Unless(
            World.HasElapsed(player.Get<ClubberData>().LeftAt, World.Tables.DTGlobalConstant.Data.ExitGuildCD),
            Refusal.TooSoon,
            $"The player left a club less than {World.Tables.DTGlobalConstant.Data.ExitGuildCD} seconds ago."
        );
        // Apply makes the remaining checks. The reply reports what happened, as the client can't
        // tell from a success alone whether the player is in or has to wait.
        bool hasJoined = Apply(player, club);
        var reply = Fill(new S_CLUB_APPLY(), club, player);
        reply.ApplyType = hasJoined ? ClubRules.JoinAtOnce : ClubRules.JoinByApplication;
        return reply;
    }

    /// <summary>
    /// Lets an officer answer one applicant or the whole list. The overload with one parameter does
    /// this for clubs whose president is a neighbour.
    /// </summary>
    private static S_CLUB_AUTH_APPLY AnswerApplicants(Player player, C_CLUB_AUTH_APPLY request)
    {
        var (club, _) = RequireMembership(player, ClubRules.VicePresident);
        bool isOne = request.Type is ClubRules.Accept or ClubRules.Ignore;
        // For the two answers that concern everybody, ApplyUserId is ignored. The list is copied
        // because the loop below takes applicants out of the club's own list.
        ClubApplicantData[] answered = [.. club.Applicants.Where(each => !isOne || each.UserId == request.ApplyUserId)];
        // A single answer needs its applicant still on the list, who may have withdrawn or joined
        // elsewhere meanwhile. Answering everybody on an empty list passes and changes nothing.
        Refused.Unless(
            request.Type is >= ClubRules.Accept and <= ClubRules.IgnoreAll && (!isOne || answered.Length > 0),
            Refusal.NotNow,
            $"{request.ApplyUserId} hasn't applied, or there is no answer {request.Type}."
        );
        // This asks for one free place, not for enough places. The loop checks again before it
        // accepts the next: with 2 places and 5 applicants, the first 2 in the list join and the
        // other 3 stay applicants.
        Refused.Unless(
            request.Type is not (ClubRules.Accept or ClubRules.AcceptAll) || HasRoom(club),
            Refusal.Busy,
            $"Club {club.Id} is full with {club.Members.Count} members."
        );
        var reply = new S_CLUB_AUTH_APPLY { Type = request.Type };
        foreach (var applicant in answered)
        {
            if (request.Type is ClubRules.Ignore or ClubRules.IgnoreAll)
            {
                club.Applicants.Remove(applicant);
            }
            else if (HasRoom(club))
            {
                // The application needn't be removed here, because AddMember withdraws it.
                Accept(player.People[applicant.UserId], club);
                reply.UserIds.Add(applicant.UserId);
            }
        }

        // Ignored applicants cause no other notice. After an acceptance, Withdraw has already sent
        // one, and NotifyOfficers doesn't add a second.
        NotifyOfficers(club, player);
        reply.UserCount = club.Members.Count;
        return reply;
    }

    private static S_CLUB_USER_EXPEL ExpelMember(Player player, C_CLUB_USER_EXPEL request)
    {
        var (club, self) = RequireMembership(player);
        var member = Find(club, request.ExpelUserId);
        Refused.Unless(
            member != null && ClubRules.CanExpel(self.Position, member.Position),
            Refusal.Condition,
            $"A member in position {self.Position} can't expel {request.ExpelUserId}."
        );
        var who = player.People[request.ExpelUserId];
        // Has to come before RemoveMember, which returns the task and so would lose the field
        // whose rewards are sent here.
        SendContestEarnings(who, club);
        // Not Leave, because that would post the notice of somebody leaving by choice.
        RemoveMember(who, club);
        Chat.PostNotice(club, player, ClubMessageType.RemoveMember, player.UserId, who.UserId);
        who.Pushes.Add(new S_CLUB_USER_EXPEL_NOTIFY { ClubId = club.Id });
        // The push is for somebody who is connected. Others learn of it from the letter.
        if (!player.People.IsConnected(who.UserId))
        {
            Mail.Send(who, LetterId.ShownOut, null, null, TermOf(club));
        }

        return new S_CLUB_USER_EXPEL { ExpelUserId = request.ExpelUserId };
    }

    private static S_CLUB_UPDATE_POSITION ChangePosition(Player player, C_CLUB_UPDATE_POSITION request)
    {
        var (club, self) = RequireMembership(player);
        var member = Find(club, request.UpdateUserId);
        Refused.Unless(
            ClubRules.CanAppoint(self.Position)
                && member != null
                && member != self
                && member.Position != request.Position
                && request.Position is >= ClubRules.Member and <= ClubRules.President,
            Refusal.Condition,
            $"A member in position {self.Position} can't give {request.UpdateUserId} the position {request.Position}."
        );
        // Counts those who hold the position now, so the limit is reached when the count equals
        // it: with a limit of 2, the third appointment is refused.
        Refused.Unless(
            request.Position != ClubRules.VicePresident
                || club.Members.Count(static each => each.Position == ClubRules.VicePresident)
                    < World.Tables.DTGuildLevel[club.Level].VicePresidentLimit,
            Refusal.Busy,
            $"A club of level {club.Level} can't have more vice presidents."
        );
        // The wait belongs to the member whose position changes, not to the one who appoints. The
        // first check has already refused a missing member, so the value can't be null here.
        Refused.Unless(
            World.HasElapsed(member!.AppointedAt, World.Tables.DTGlobalConstant.Data.ChangeGuildIdentityCD),
            Refusal.TooSoon,
            $"The position of {request.UpdateUserId} was changed less than {World.Tables.DTGlobalConstant.Data.ChangeGuildIdentityCD} seconds ago."
        );
        // When the new position is president, this also makes the calling player an ordinary
        // member.
        Appoint(player, club, member, request.Position);
        return new S_CLUB_UPDATE_POSITION { UpdateUserId = request.UpdateUserId, Position = request.Position };
    }

    private static S_CLUB_UP_LEVEL RaiseClubLevel(Player player, C_CLUB_UP_LEVEL _)
    {
        var (club, _) = RequireMembership(player, ClubRules.President);
        Refused.Unless(
            ClubRules.CanLevelUp(World.Tables, club.Level, club.Exp),
            Refusal.Condition,
            $"Level {club.Level} with {club.Exp} experience can't be raised."
        );
        LevelUp(club, player);
        return Fill(new S_CLUB_UP_LEVEL(), club, player);
    }

    private static S_CLUB_LEAVE LeaveClub(Player player, C_CLUB_LEAVE _)
    {
        var (club, self) = RequireMembership(player);
        // A president with other members has to hand over through ChangePosition first, or the
        // club would have nobody for PresidentOf to find. As the last member the president may go,
        // and Leave then deletes the club.
        Refused.Unless(
            self.Position != ClubRules.President || club.Members.Count == 1,
            Refusal.Condition,
            $"The president can't leave a club with {club.Members.Count} members."
        );
        SendContestEarnings(player, club);
        Leave(player, club);
        // Starts the wait that ApplyToClub checks. For a neighbour no time of leaving is kept.
        player.Get<ClubberData>().LeftAt = Neighbours.Contains(player.UserId) ? 0 : World.Now;
        return new S_CLUB_LEAVE();
    }

    private static S_CLUB_DONATE_LIST GetDonations(Player player, C_CLUB_DONATE_LIST _) =>
        new()
        {
            List =
            {
                World.Tables.DTGuildDonate.DataList.Select(row => new S_CLUB_DONATE_LIST_INFO
                {
                    DonateId = row.ID,
                    Count = DonationsToday(player).GetValueOrDefault(row.ID),
                }),
            },
        };

    /// <summary>
    /// Takes the price first and records the donation afterwards, so if paying fails, neither
    /// today's count nor the club has changed.
    /// </summary>
    private static S_CLUB_DONATE Donate(Player player, C_CLUB_DONATE request)
    {
        var (club, self) = RequireMembership(player);
        var row = World.Tables.DTGuildDonate.GetOrDefault(request.DonateId);
        var gifts = DonationsToday(player);
        int count = gifts.GetValueOrDefault(request.DonateId);
        // An unknown donation has a count of 0 and no row, and is refused here. With a limit of 3,
        // counts 0 to 2 pass and 3 is refused.
        Refused.Unless(
            row != null && count < row.DonateLimit,
            Refusal.Tomorrow,
            $"Donation {request.DonateId}: {count} of {row?.DonateLimit ?? 0} today."
        );
        var reply = new S_CLUB_DONATE
        {
            DonateId = request.DonateId,
            Count = count + 1,
            Resource = new RESOURCE(),
        };
        // A donation of this kind costs a view of an advert in place of its DonateCost.
        if (row!.IsAD)
        {
            Adverts.ConsumeView(player);
        }
        else
        {
            player.Pay([row.DonateCost], reply.Resource);
        }

        gifts[row.ID] = count + 1;
        AddDonation(club, self, row, player);
        // The first reward is the club's experience, which AddDonation has used. The player gets
        // the rest.
        foreach (var gift in row.DonateReward.Skip(1))
        {
            player.Give(gift.ID, gift.Num, reply.Resource);
        }

        player.ReportDeed(Condition.GuildDonate);
        return reply;
    }

    /// <summary>
    /// Ranks by what was given this week; equal members are ordered by what they gave in total.
    /// </summary>
    private static S_CLUB_CONTRIBUTION_RANKING GetContributions(Player player, C_CLUB_CONTRIBUTION_RANKING _) =>
        new()
        {
            UserStartList =
            {
                RequireMembership(player)
                    .Club.Members.OrderByDescending(GivenInWeek)
                    .ThenByDescending(static member => member.Given)
                    .Take(c_TopDonors)
                    .Select(member => PublicProfile.Fill(new USER_LIST_PROFILE_INFO(), player.People.Peek(member.UserId), player)),
            },
        };

    private static bool HasRoom(ClubData club) => club.Members.Count < World.Tables.DTGuildLevel[club.Level].MemberLimit;

    private static bool MayMoreApply(ClubData club) => club.Applicants.Count < World.Tables.DTGlobalConstant.Data.GuildApplyLimit;

    private static int ThisWeek => Monday(World.Now);

    /// <summary>
    /// A sum stored in an earlier week counts as 0, so nothing has to reset the members when a week
    /// begins. Somebody who gave 500 last week reads as 0 now, and a gift of 20 then stores 20, not
    /// 520.
    /// </summary>
    private static int GivenInWeek(ClubMemberData member) => member.Week == ThisWeek ? member.GivenInWeek : 0;

    /// <summary>Joins a club, or applies if it asks for that. Returns true if the player has joined.</summary>
    private static bool Apply(Player who, ClubData club)
    {
        // Looks at this club's applicants alone, so a player may have applications at several
        // clubs. Joining one of them withdraws the others.
        Refused.Unless(
            Of(who) == null && club.Applicants.All(each => each.UserId != who.UserId),
            Refusal.NotNow,
            $"{who.UserId} is in a club, or has applied to club {club.Id} already."
        );
        Refused.Unless(HasRoom(club), Refusal.Busy, $"Club {club.Id} is full with {club.Members.Count} members.");
        if (club.Joining == ClubRules.JoinAtOnce)
        {
            AddMember(who, club);
            return true;
        }

        Refused.Unless(MayMoreApply(club), Refusal.Busy, $"Club {club.Id} has {club.Applicants.Count} applicants already.");
        club.Applicants.Add(new ClubApplicantData { UserId = who.UserId, At = World.Now });
        NotifyOfficers(club, who);
        var clubber = who.Get<ClubberData>();
        // SimulateClubs keeps in Next the time of the player's next event. An answer may now be
        // due sooner, so the time is moved forward, but an earlier one is kept.
        clubber.Next = Math.Min(clubber.Next, World.Now + Numbers.ClubAnswers);
        return false;
    }

    // Tells officers that the list of applicants has changed. One message per request is enough.
    private static void NotifyOfficers(ClubData club, Player player)
    {
        foreach (
            var officer in PlayersOf(club, player)
                .Where(each => Find(club, each.UserId)!.Position > ClubRules.Member && !each.Pushes.OfType<S_CLUB_APPLY_NOTIFY>().Any())
        )
        {
            officer.Pushes.Add(new S_CLUB_APPLY_NOTIFY { ClubId = club.Id });
        }
    }

    /// <summary>
    /// Callers have to check HasRoom first, since neither this nor AddMember does.
    /// </summary>
    private static void Accept(Player who, ClubData club)
    {
        AddMember(who, club);
        who.Pushes.Add(new S_CLUB_AUTH_ALLOW { ClubId = club.Id, Name = NameOf(club, who) });
    }

    private static void Withdraw(Player who)
    {
        foreach (var club in All(who))
        {
            if (club.Applicants.FirstOrDefault(each => each.UserId == who.UserId) is { } application)
            {
                // All is used to look and Find to get the club that is changed, as in StartContest
                // and SimulateStep.
                Find(who, club.Id).Applicants.Remove(application);
                NotifyOfficers(club, who);
            }
        }
    }

    /// <summary>
    /// Requires a player without a club and a club with room. Both are the caller's duty.
    /// </summary>
    private static ClubMemberData AddMember(Player who, ClubData club)
    {
        // Clears the applications at all clubs, this one included, so that no other club can later
        // accept somebody who has already joined here.
        Withdraw(who);
        var member = new ClubMemberData
        {
            UserId = who.UserId,
            Position = ClubRules.Member,
            JoinedAt = World.Now,
        };
        club.Members.Add(member);
        who.ClubId = club.Id;
        who.ReportDeed(Condition.JoinGuild);
        if (!Neighbours.Contains(who.UserId))
        {
            // A league with a player needs enough rivals for the contest. A neighbour who joins
            // doesn't create that need.
            FillLeague(who, club);
        }

        Chat.PostNotice(club, who, ClubMessageType.JoinClub, who.UserId);
        Chat.LetNeighbourComment(club, who, "Welcome", who.UserId);
        return member;
    }

    // Removes a member. A club without any members is deleted.
    private static void Leave(Player who, ClubData club)
    {
        RemoveMember(who, club);
        // Counted after the removal, so a sole member who leaves brings it to 0. A deleted club
        // gets no notice.
        if (club.Members.Count == 0)
        {
            DeleteClub(who, club);
        }
        else
        {
            Chat.PostNotice(club, who, ClubMessageType.OutClub, who.UserId);
        }
    }

    // Somebody who leaves during a contest gets the unclaimed rewards by letter. Those for the club's points are for members who did a task for it; others can
    // still claim them in their next club.
    private static void SendContestEarnings(Player who, ClubData club)
    {
        if (IsOn(who, ContestAt(World.Now)))
        {
            // RowsFor names the club for which the player last brought in points. Somebody with
            // RowsFor 5 who leaves club 6 passes false here, and the claim from club 5 remains;
            // leaving club 5 passes true. The held field is handed over in both cases.
            SendUnclaimed(
                who,
                club,
                FieldHeldBy(who.UserId, club),
                ClubberOf(who).RowsFor == club.Id,
                $"Letters/{LetterId.ContestUnclaimed}/Gone"
            );
        }
    }

    /// <summary>
    /// Neither appoints a successor nor deletes an empty club. A caller who removes a president
    /// while others remain has to call Appoint first, as RemoveFormerMember does, because
    /// PresidentOf fails without one.
    /// </summary>
    private static void RemoveMember(Player who, ClubData club)
    {
        ReturnTask(who, club);
        club.Members.Remove(Find(club, who.UserId));
    }

    /// <summary>
    /// The first player is the one who acts and who loses the presidency when it is handed over.
    /// The member must be somebody else: the demotion comes last, so appointing oneself would leave
    /// the club without a president.
    /// </summary>
    private static void Appoint(Player president, ClubData club, ClubMemberData member, int position)
    {
        member.Position = position;
        // ChangePosition measures its wait from this time, and clubs led by neighbours hand over
        // only to a player for whom it is still 0.
        member.AppointedAt = World.Now;
        if (position == ClubRules.President)
        {
            Find(club, president.UserId)!.Position = ClubRules.Member;
        }

        var who = president.People[member.UserId];
        Chat.PostNotice(club, president, ClubMessageType.PositionChange, president.UserId, who.UserId, $"{position}");
    }

    private static void LevelUp(ClubData club, Player player)
    {
        // The price is that of the current level, so it has to be taken before the level rises.
        // With a price of 100, a club with 130 experience keeps 30. Without a prior CanLevelUp,
        // experience could fall below zero.
        club.Exp -= World.Tables.DTGuildLevel[club.Level].Exp;
        club.Level++;
        Chat.PostNotice(club, player, ClubMessageType.ClubLevelUp, 0, 0, $"{club.Level}");
        Chat.LetNeighbourComment(club, player, "Level");
    }

    // A donation brings the club experience and popularity.
    private static void AddDonation(ClubData club, ClubMemberData member, DRGuildDonate gift, Player player)
    {
        int exp = gift.DonateReward[0].Num;
        // Has to be read before Week is set in the next line, or last week's sum would pass as
        // this week's.
        member.GivenInWeek = GivenInWeek(member) + exp;
        member.Week = ThisWeek;
        member.Given += exp;
        club.Exp += exp;
        // Marks a club that isn't taking part as waiting; StartContest removes the mark when the
        // next contest begins. A mark already set stays.
        club.Waits |= !TakesPart(club);
        club.Popularity += Numbers.PopularityOfGift;
        foreach (var to in PlayersOf(club, player))
        {
            to.Pushes.Add(new S_CLUB_EXP_CHANGE_NOTIFY { ClubId = club.Id, AddExp = exp });
        }
    }

    /// <summary>
    /// Returns the stored map itself, so what Donate writes into it is kept. The counts are cleared
    /// at the first look on a new day, and Day is set with them, or later calls would clear them
    /// again.
    /// </summary>
    private static Google.Protobuf.Collections.MapField<int, int> DonationsToday(Player player)
    {
        var data = player.Get<ClubberData>();
        if (player.IsDayOver(data.Day))
        {
            data.Day = player.Today;
            data.Gifts.Clear();
        }

        return data.Gifts;
    }
}
