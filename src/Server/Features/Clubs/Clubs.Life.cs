namespace Vantry.Server;

// What happens in clubs by itself: neighbours donate, do tasks, apply and answer applicants, and the contest's points are counted at its end.
internal sealed partial class Clubs
{
    private const string c_Refuses = "Refuses";
    private const int c_StepSeconds = 900;
    private const int c_TaskSeconds = 6 * World.Hour;
    private const int c_MinRivals = 3;
    private const int c_EnoughPlayers = 3;
    private const int c_ArrivalSeconds = 8;

    // The beginning of the step of the simulation in which a time lies.
    private static int StepAt(int time) => time / c_StepSeconds * c_StepSeconds;

    private static void SimulateClubs(Player player)
    {
        var data = SharedData(player);
        var town = player.People.Town;
        int now = StepAt(town.Now);
        if (data.LivedTo == 0)
        {
            // On a new server, neighbours have already taken part in the contest since its beginning.
            data.LivedTo = StepAt(ContestAt(now).Start) - c_StepSeconds;
        }
        else if (World.DayOf(data.LivedTo) > town.Today)
        {
            // The clock was days ahead. Neighbours go on from now.
            data.LivedTo = now - c_StepSeconds;
        }

        while (data.LivedTo < now)
        {
            data.LivedTo += c_StepSeconds;
            SimulateStep(player, data, data.LivedTo);
        }

        AnswerApplicants(player);
        var club = Of(player);
        if (club != null && !Neighbours.Contains(PresidentOf(club)))
        {
            LetNeighbourApply(player, club);
        }

        player.Get<ClubberData>().Next = All(player)
            .SelectMany(static club => club.Applicants)
            .Where(each => each.UserId == player.UserId)
            .Select(each => AnswerTimeOf(each, player))
            .Append(StepAt(World.Now) + c_StepSeconds)
            .Append(club is { KnockAt: > 0 } ? club.KnockAt : int.MaxValue)
            .Where(static time => time > World.Now)
            .Min();
    }

    // Removes members and applicants whose records were lost while the server was closed.
    private static void RepairClubs(People people)
    {
        var town = people.Town;
        ReconcileRecords(town, SharedData(town));
        // A club's record may have been restored from an older copy, and its members may have joined others since. They belong to the one they joined last.
        var clubIdsByMember = All(town)
            .SelectMany(static club => club.Members.Select(member => (member.UserId, member.JoinedAt, ClubId: club.Id)))
            .GroupBy(static membership => membership.UserId)
            .ToDictionary(
                static memberships => memberships.Key,
                static memberships => memberships.MaxBy(static membership => membership.JoinedAt).ClubId
            );
        foreach (var seen in All(town).ToArray())
        {
            foreach (
                int id in seen
                    .Applicants.Select(static applicant => applicant.UserId)
                    .Where(id => clubIdsByMember.ContainsKey(id) || IsLost(id))
                    .ToArray()
            )
            {
                Withdraw(people[id]);
            }

            foreach (
                var member in seen
                    .Members.Where(member => clubIdsByMember[member.UserId] != seen.Id || IsLost(member.UserId))
                    .OrderBy(static member => member.Position)
                    .ToArray()
            )
            {
                RemoveFormerMember(people[member.UserId], Find(town, seen.Id), member);
            }
        }

        bool IsLost(int id) => !people.Has(id);
    }

    // A president is succeeded by the next in rank.
    private static void RemoveFormerMember(Player who, ClubData club, ClubMemberData member)
    {
        var successor = club
            .Members.Where(other => other != member)
            .OrderByDescending(static other => other.Position)
            .ThenBy(static other => Neighbours.Contains(other.UserId))
            .ThenBy(static other => other.JoinedAt)
            .FirstOrDefault();
        if (member.Position == ClubRules.President && successor != null)
        {
            Appoint(who, club, successor, ClubRules.President);
        }

        // The task may belong to the club in which the player is now.
        var task = who.Get<ClubberData>().Task;
        Leave(who, club);
        who.Get<ClubberData>().Task = task;
    }

    // The records of the town and of the clubs may have been restored from copies of different times. Each club knows to which contest its board belongs.
    private static void ReconcileRecords(Player town, ClubsData data)
    {
        data.Ids.AddRange(town.People.ClubIds.Except(data.Ids).Where(id => Peek(town, id) != null).ToArray());
        data.LastId = data.Ids.Append(data.LastId).Max();
        int contest = All(town).Select(static club => club.Contest).Append(0).Max();
        if (contest > data.Contest)
        {
            data.Contest = contest;
            data.IsOn = true;
            data.LivedTo = StepAt(World.Now);
        }

        if (data.IsOn)
        {
            foreach (
                var club in All(town)
                    .Where(club =>
                        club.Contest != data.Contest && (club.Contest > 0 || club.Fields.All(field => field.CreatedAt < data.Contest))
                    )
                    .ToArray()
            )
            {
                BeginContest(town, Find(town, club.Id));
            }
        }
    }

    private static int PresidentOf(ClubData club) => club.Members.First(static member => member.Position == ClubRules.President).UserId;

    private static void SimulateStep(Player player, ClubsData data, int time)
    {
        var contest = ContestAt(time);
        int now = player.People.Town.Now;
        if (data.IsOn && (time >= contest.End || !Run.IsSameStart(data.Contest, contest.Start)))
        {
            EndContest(player);
            data.IsOn = false;
            // Weeks in which no player was there are skipped.
            data.LivedTo = Math.Max(time, StepAt(ContestAt(now).Start) - c_StepSeconds);
            return;
        }

        if (!data.IsOn && time < contest.End && !Run.IsSameStart(data.Contest, contest.Start))
        {
            data.IsOn = true;
            data.Contest = contest.Start;
            StartContest(player);
        }

        foreach (
            var club in All(player)
                .Where(static club => club.Members.Any(static member => Neighbours.Contains(member.UserId)))
                .Select(club => Find(player, club.Id))
        )
        {
            foreach (
                var member in club
                    .Members.Where(member => Neighbours.Contains(member.UserId) && Neighbours.IsOnline(member.UserId, time))
                    .ToArray()
            )
            {
                if (data.IsOn && TakesPart(club))
                {
                    WorkOnTask(player, club, member, time, contest);
                }

                if (time > now - World.Day)
                {
                    LetNeighbourDonate(player, club, member, time);
                }
            }
        }
    }

    private static void StartContest(Player player)
    {
        foreach (var club in All(player).Where(static club => club.Waits))
        {
            Find(player, club.Id).Waits = false;
        }

        foreach (int id in Neighbours.Ids.Where(static id => Neighbours.RowOf(id).Wanders))
        {
            MoveToOpenClub(player.People[id]);
        }

        foreach (var club in All(player).Where(HasPlayers).OrderByDescending(TakesPart).DistinctBy(static club => club.League))
        {
            FillLeague(player, club);
        }

        foreach (var club in All(player).ToArray())
        {
            BeginContest(player, Find(player, club.Id));
        }
    }

    private static void BeginContest(Player player, ClubData club)
    {
        club.Score = 0;
        foreach (var member in club.Members)
        {
            member.Score = 0;
            member.Finished = 0;
        }

        FillBoard(club, player);
        if (TakesPart(club) && World.Now < SharedData(player).Contest + World.Day)
        {
            Chat.LetNeighbourComment(club, player, "Start");
        }
    }

    private static bool HasPlayers(ClubData club) => club.Members.Any(static member => !Neighbours.Contains(member.UserId));

    // Adds clubs to the league of a club with players until it has enough rivals. They come from leagues without players.
    private static void FillLeague(Player player, ClubData club)
    {
        while (
            LeagueRanking(club, player).Count(each => each != club) < c_MinRivals
            && All(player)
                .Where(each =>
                    each.League != club.League
                    && TakesPart(each)
                    && !All(player).Any(other => other.League == each.League && HasPlayers(other))
                )
                .MinBy(each => Math.Abs(each.League - club.League))
                is { } guest
        )
        {
            Find(player, guest.Id).League = club.League;
        }
    }

    // Lets a neighbour take a task, or hand it in. They do a number of tasks a week at set times, and more of them in higher leagues.
    private static void WorkOnTask(Player player, ClubData club, ClubMemberData member, int time, (int Start, int End) contest)
    {
        int id = member.UserId;
        float pace = Neighbours.TemperOf(id).Tasks * Numbers.ContestPace[club.League - 1];
        int tasks = Math.Min(
            World.Tables.DTGlobalConstant.Data.CompeteTaskNum,
            (int)(pace + Neighbours.SeededRandom(contest.Start, id).NextSingle())
        );
        if (member.Finished >= tasks)
        {
            return;
        }

        float place = Neighbours.SeededRandom(contest.Start, id, member.Finished + 1).NextSingle();
        int doneAt = contest.Start + (int)((contest.End - contest.Start) * (member.Finished + 0.1f + place * 0.8f) / tasks);
        if (FieldHeldBy(id, club) is { } held)
        {
            if (time >= held.DoneAt)
            {
                HandIn(club, held, player.People[id]);
            }
            else
            {
                PushProgress(player.People[id], club);
            }
        }
        else if (time >= doneAt - c_TaskSeconds && club.Fields.Where(static field => field.UserId == 0).ToArray() is { Length: > 0 } free)
        {
            var field = free[Neighbours.SeededRandom(time, id).Next(free.Length)];
            AssignTask(field, id);
            field.TakenAt = time;
            field.DoneAt = Math.Max(doneAt, time + c_StepSeconds);
            field.IsUpgraded = place < 0.5f;
            PushField(club, field, player.People[id]);
        }
    }

    private static void LetNeighbourDonate(Player player, ClubData club, ClubMemberData member, int time)
    {
        float steps =
            Neighbours.RowOf(member.UserId).Up.Sum(static hours => (hours[1] - hours[0] + 24) % 24) * World.Hour / (float)c_StepSeconds;
        if (Neighbours.SeededRandom(time, member.UserId, club.Id).NextSingle() < Neighbours.TemperOf(member.UserId).Donates / steps)
        {
            AddDonation(club, member, World.Tables.DTGuildDonate.DataList[0], player);
            if (ClubRules.CanLevelUp(World.Tables, club.Level, club.Exp) && Neighbours.Contains(PresidentOf(club)))
            {
                LevelUp(club, player);
            }
        }
    }

    private static void MoveToOpenClub(Player who)
    {
        if (Of(who) is { } last && Find(last, who.UserId)!.Position != ClubRules.President)
        {
            RemoveMember(who, last);
        }

        ClubData[] open = [.. All(who).Where(static club => club.Joining == ClubRules.JoinAtOnce && NeedsNeighbours(club))];
        if (Of(who) == null && open.Length > 0)
        {
            AddMember(who, Find(who, open[Neighbours.SeededRandom(who.UserId, SharedData(who).Contest).Next(open.Length)].Id));
        }
    }

    // Whoever comes back first has to see the island, or he wouldn't hear the answer.
    private static int AnswerTimeOf(ClubApplicantData applicant, Player player) =>
        Math.Max(
            World.CapAtNow(applicant.At) + Numbers.ClubAnswers,
            applicant.UserId == player.UserId ? World.CapAtNow(player.Data.LastLoginAt) + c_ArrivalSeconds : 0
        );

    // Clubs whose president is a neighbour answer applicants after a while. Some make a player president who has been a member for a week, but not one whose
    // position was ever changed, such as a former president.
    private static void AnswerApplicants(Player player)
    {
        foreach (var club in All(player).Where(static club => Neighbours.Contains(PresidentOf(club))).Select(club => Find(player, club.Id)))
        {
            var row = World.Rows<ClubRow>().FirstOrDefault(row => row.ID == club.Id);
            foreach (var applicant in club.Applicants.Where(each => AnswerTimeOf(each, player) <= World.Now).ToArray())
            {
                if (row?.Join != c_Refuses && HasRoom(club))
                {
                    Accept(player.People[applicant.UserId], club);
                }

                club.Applicants.Remove(applicant);
                NotifyOfficers(club, player);
            }

            if (
                row?.HandsOver == true
                && club.Members.FirstOrDefault(static member =>
                    !Neighbours.Contains(member.UserId) && member.AppointedAt == 0 && member.JoinedAt + c_Week <= World.Now
                )
                    is { } heir
            )
            {
                Appoint(player.People[PresidentOf(club)], club, heir, ClubRules.President);
            }
        }
    }

    // In clubs with several players, the room is left to their friends.
    private static bool NeedsNeighbours(ClubData club) =>
        HasRoom(club) && club.Members.Count(static member => !Neighbours.Contains(member.UserId)) < c_EnoughPlayers;

    // Neighbours without a club apply at clubs with a player as president, one at a time.
    private static void LetNeighbourApply(Player player, ClubData club)
    {
        if (club.KnockAt > World.Now && club.KnockAt <= World.Now + Numbers.ClubKnocks[1])
        {
            return;
        }

        if (
            club.KnockAt > 0
            && !club.Applicants.Any(static each => Neighbours.Contains(each.UserId))
            && NeedsNeighbours(club)
            && MayMoreApply(club)
        )
        {
            int id = Neighbours.Ids.FirstOrDefault(id => Neighbours.IsOnline(id, World.Now) && Of(player.People[id]) == null);
            if (id > 0)
            {
                Apply(player.People[id], club);
            }
        }

        club.KnockAt = World.Now + Neighbours.SeededRandom(club.Id, World.Now).Next(Numbers.ClubKnocks[0], Numbers.ClubKnocks[1] + 1);
    }

    private static void EndContest(Player player)
    {
        foreach (var club in All(player).Where(TakesPart).Select(club => Find(player, club.Id)))
        {
            CountDoneTasks(player, club);
        }

        // Clubs that are settled change their league, so the places in all leagues are taken before.
        ClubData[][] leagues =
        [
            .. All(player).Where(TakesPart).GroupBy(static club => club.League).Select(static league => OrderByScore(league).ToArray()),
        ];
        foreach (var league in leagues)
        {
            for (int i = 0; i < league.Length; i++)
            {
                Settle(player, Find(player, league[i].Id), i + 1, league.Length);
            }
        }

        // Also those of clubs that didn't take part.
        foreach (var club in All(player).ToArray())
        {
            Find(player, club.Id).Fields.Clear();
        }
    }

    // What is done but wasn't handed in brings its points now. Its coins come by letter.
    private static void CountDoneTasks(Player player, ClubData club)
    {
        foreach (var who in PlayersOf(club, player).Select(each => player.People[each.UserId]))
        {
            var clubber = ClubberOf(who);
            if (FieldHeldBy(who.UserId, club) is { } held && IsDone(held, who))
            {
                AddPoints(club, held);
                clubber.RowsFor = club.Id;
            }
        }
    }

    /// <param name="place">The club's place in its league, from 1.</param>
    /// <param name="clubCount">How many clubs of the league took part.</param>
    private static void Settle(Player player, ClubData club, int place, int clubCount)
    {
        // A club without a board was already counted, before the town's record was restored from an older copy.
        if (club.Fields.Count == 0)
        {
            return;
        }

        var rewards = World.Tables.DTCompeteRankReward[club.League];
        int league = NextLeagueOf(club, place, clubCount);
        int contest = SharedData(player).Contest;
        foreach (
            var who in PlayersOf(club, player)
                .Select(each => player.People[each.UserId])
                .Where(each => each.Get<ClubberData>().Counted != contest)
        )
        {
            var clubber = ClubberOf(who);
            SendUnclaimed(who, club, FieldHeldBy(who.UserId, club), !CompetesElsewhere(who, club));
            clubber.Counted = contest;
            clubber.Task = null;
            // Only members who did a task for this club are rewarded for its place.
            if (clubber.RowsFor == club.Id)
            {
                SendPlace(who, club, rewards, place);
            }

            // The new league concerns everybody.
            if (league != club.League)
            {
                int letter = league > club.League ? LetterId.LeagueUp : LetterId.LeagueDown;
                Mail.Send(who, letter, null, null, TermOf(club), $"UI/GuildCompete/Rank{league}");
            }
        }

        club.League = league;
        if (World.Now < ContestAt(SharedData(player).Contest).End + World.Day)
        {
            Chat.LetNeighbourComment(club, player, "End");
        }
    }

    private static int NextLeagueOf(ClubData club, int place, int clubCount)
    {
        // In a small league, clubs can't go up and down at the same time.
        int movingCount = Math.Min(Numbers.ContestMoves, clubCount / 2);
        int league = club.League;
        if (place <= movingCount && club.Score > 0)
        {
            league++;
        }
        else if (place > clubCount - movingCount)
        {
            league--;
        }

        return World.Tables.DTCompeteRankReward.GetOrDefault(league) == null ? club.League : league;
    }

    private static void SendPlace(Player who, ClubData club, DRCompeteRankReward rewards, int place)
    {
        string name = TermOf(club);
        if (place <= rewards.Top3Reward.Count)
        {
            Mail.Send(who, LetterId.ContestPlace, Mail.GoodsOf(rewards.Top3Reward[place - 1]), null, name, place);
        }
        else
        {
            Mail.Send(who, LetterId.ContestPlace, [], $"Letters/{LetterId.ContestPlace}/Rest", name, place);
        }
    }
}
