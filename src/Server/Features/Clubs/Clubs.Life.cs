namespace Vantry.Server;

// What happens in clubs by itself: neighbours donate, do tasks, apply and answer applicants, and the contest's points are counted at its end.
internal sealed partial class Clubs
{
    private const string c_Refuses = "Refuses";
    private const int c_StepSeconds = 900;
    private const int c_TaskSeconds = 6 * World.Hour;
    private const int c_MinRivals = 3;
    private const int c_PlayersPerBatch = 20;
    private const int c_EnoughPlayers = 3;

    private static void SimulateClubs(Player player)
    {
        var data = SharedData(player);
        var town = player.People.Town;
        int now = town.Now / c_StepSeconds * c_StepSeconds;
        player.People.RunInBatches(AdvanceContest);
        // On a new server, neighbours have already taken part in the contest since its beginning. If the clock was days ahead, they go on from now.
        data.LivedTo =
            data.LivedTo == 0 ? ContestAt(now).Start / c_StepSeconds * c_StepSeconds - c_StepSeconds
            : World.DayOf(data.LivedTo) > town.Today ? now - c_StepSeconds
            : data.LivedTo;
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
            .Select(static each => World.CapAtNow(each.At) + Numbers.ClubAnswers)
            .Append((World.Now / c_StepSeconds + 1) * c_StepSeconds)
            .Append(club is { KnockAt: > 0 } ? club.KnockAt : int.MaxValue)
            .Where(static time => time > World.Now)
            .Min();
    }

    // Whoever was lost while the server was closed is in no club any more. After a president comes whoever is next in rank.
    private static void RepairClubs(People people)
    {
        var town = people.Town;
        ReconcileRecords(town, SharedData(town));
        // A club's record may be an older one, too, and its members have gone to others since.
        var homes = All(town)
            .SelectMany(static club => club.Members.Select(member => (member.UserId, member.JoinedAt, club.Id)))
            .GroupBy(static each => each.UserId)
            .ToDictionary(static each => each.Key, static each => each.MaxBy(static one => one.JoinedAt).Id);
        foreach (var seen in All(town).ToArray())
        {
            foreach (
                int id in seen.Applicants.Select(static each => each.UserId).Where(id => homes.ContainsKey(id) || IsLost(id)).ToArray()
            )
            {
                Withdraw(people[id]);
            }

            foreach (
                var member in seen
                    .Members.Where(each => homes[each.UserId] != seen.Id || IsLost(each.UserId))
                    .OrderBy(static each => each.Position)
                    .ToArray()
            )
            {
                var who = people[member.UserId];
                var club = Find(town, seen.Id);
                var heir = club
                    .Members.Where(each => each != member)
                    .OrderByDescending(static each => each.Position)
                    .ThenBy(static each => Neighbours.Contains(each.UserId))
                    .ThenBy(static each => each.JoinedAt)
                    .FirstOrDefault();
                if (member.Position == ClubRules.President && heir != null)
                {
                    Appoint(who, club, heir, ClubRules.President);
                }

                // The task may be one of the club where the player is now.
                var task = who.Get<ClubberData>().Task;
                Leave(who, club);
                who.Get<ClubberData>().Task = task;
            }
        }

        bool IsLost(int id) => !people.Has(id);
    }

    // The town's record may be an older one than those of the clubs, or the other way round. Each club knows its contest.
    private static void ReconcileRecords(Player town, ClubsData data)
    {
        data.Ids.AddRange(town.People.ClubIds.Except(data.Ids).Where(id => Peek(town, id) != null).ToArray());
        data.LastId = data.Ids.Append(data.LastId).Max();
        int contest = All(town).Select(static club => club.Contest).Append(0).Max();
        if (contest > data.Contest)
        {
            data.Contest = contest;
            data.IsOn = true;
            data.LivedTo = World.Now / c_StepSeconds * c_StepSeconds;
            data.Left.Clear();
        }

        if (data.Left.Count == 0 && data.IsOn)
        {
            data.Left.AddRange(
                All(town)
                    .Where(club =>
                        club.Contest != data.Contest && (club.Contest > 0 || club.Fields.All(field => field.CreatedAt < data.Contest))
                    )
                    .Select(static club => new ClubTurnData { Id = club.Id, Begins = true })
            );
        }
    }

    private static int PresidentOf(ClubData club) => club.Members.First(static member => member.Position == ClubRules.President).UserId;

    private static void SimulateStep(Player player, ClubsData data, int time)
    {
        var contest = ContestAt(time);
        int now = player.People.Town.Now;
        if (data.IsOn && (time >= contest.End || !Run.IsSameStart(data.Contest, contest.Start)))
        {
            EndContest(player, data);
            data.IsOn = false;
            // Weeks in which no player was there are skipped.
            data.LivedTo = Math.Max(time, ContestAt(now).Start / c_StepSeconds * c_StepSeconds - c_StepSeconds);
            return;
        }

        if (!data.IsOn && time < contest.End && !Run.IsSameStart(data.Contest, contest.Start) && data.Left.Count == 0)
        {
            data.IsOn = true;
            data.Contest = contest.Start;
            StartContest(player, data);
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
                    Give(player, club, member, time);
                }
            }
        }
    }

    private static void StartContest(Player player, ClubsData data)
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

        data.Left.AddRange(data.Ids.Select(static id => new ClubTurnData { Id = id, Begins = true }));
        player.People.RunInBatches(AdvanceContest);
    }

    private static void Begin(Player player, ClubData club)
    {
        club.Score = 0;
        foreach (var member in club.Members)
        {
            member.Score = member.Finished = 0;
        }

        FillBoard(club, player);
        if (TakesPart(club) && World.Now < SharedData(player).Contest + World.Day)
        {
            Chat.LetNeighbourComment(club, player, "Start");
        }
    }

    // Lets a contest end or begin for some clubs, with a few players in all.
    private static bool AdvanceContest(People people)
    {
        var town = people.Town;
        var left = SharedData(people.Town).Left;
        for (int players = 0; players < c_PlayersPerBatch && left.Count > 0; )
        {
            var next = left[0];
            left.RemoveAt(0);
            if (Peek(town, next.Id) == null)
            {
                continue;
            }

            var club = Find(town, next.Id);
            players += PlayersOf(club, town).Count();
            AdvanceContest(town, club, next);
        }

        return left.Count > 0;
    }

    private static void AdvanceContest(Player player, ClubData club, ClubTurnData next)
    {
        if (next.Begins)
        {
            Begin(player, club);
        }
        else
        {
            Settle(player, club, next.Place, next.Of);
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

    private static void Give(Player player, ClubData club, ClubMemberData member, int time)
    {
        float steps =
            Neighbours.RowOf(member.UserId).Up.Sum(static hours => (hours[1] - hours[0] + 24) % 24) * World.Hour / (float)c_StepSeconds;
        if (Neighbours.SeededRandom(time, member.UserId, club.Id).NextSingle() < Neighbours.TemperOf(member.UserId).Donates / steps)
        {
            Give(club, member, World.Tables.DTGuildDonate.DataList[0], player);
            if (ClubRules.CanLevelUp(World.Tables, club.Level, club.Exp) && Neighbours.Contains(PresidentOf(club)))
            {
                Grow(club, player);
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

    // Clubs whose president is a neighbour answer applicants after a while. Some make a player president who has been a member for a week. Whoever gives
    // the title back doesn't get it again.
    private static void AnswerApplicants(Player player)
    {
        foreach (var club in All(player).Where(static club => Neighbours.Contains(PresidentOf(club))).Select(club => Find(player, club.Id)))
        {
            var row = World.Rows<ClubRow>().FirstOrDefault(row => row.ID == club.Id);
            foreach (
                var applicant in club.Applicants.Where(static each => World.CapAtNow(each.At) + Numbers.ClubAnswers <= World.Now).ToArray()
            )
            {
                if (row?.Join != c_Refuses && HasRoom(club))
                {
                    Accept(player.People[applicant.UserId], club);
                }

                club.Applicants.Remove(applicant);
                TellOfficers(club, player);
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

    // Where several players are among themselves, the room is for their friends.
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
            && Neighbours.Ids.FirstOrDefault(id => Neighbours.IsOnline(id, World.Now) && Of(player.People[id]) == null) is > 0 and var id
        )
        {
            Apply(player.People[id], club);
        }

        club.KnockAt = World.Now + Neighbours.SeededRandom(club.Id, World.Now).Next(Numbers.ClubKnocks[0], Numbers.ClubKnocks[1] + 1);
    }

    private static void EndContest(Player player, ClubsData data)
    {
        foreach (var league in All(player).Where(TakesPart).GroupBy(static club => club.League))
        {
            data.Left.AddRange(
                InOrder(league)
                    .Select(
                        (club, i) =>
                            new ClubTurnData
                            {
                                Id = club.Id,
                                Place = i + 1,
                                Of = league.Count(),
                            }
                    )
            );
        }

        data.Left.AddRange(All(player).Where(static club => !TakesPart(club)).Select(static club => new ClubTurnData { Id = club.Id }));
        player.People.RunInBatches(AdvanceContest);
    }

    private static void Settle(Player player, ClubData club, int place, int of)
    {
        ClubFieldData[] board = [.. club.Fields];
        club.Fields.Clear();
        // Without a board, the club was counted before the town's record was restored from an older copy.
        if (place == 0 || board.Length == 0)
        {
            return;
        }

        var rewards = World.Tables.DTCompeteRankReward[club.League];
        // In a small league, clubs can't go up and down at the same time.
        int moving = Math.Min(Numbers.ContestMoves, of / 2);
        int league =
            club.League
            + (
                place <= moving && club.Score > 0 ? 1
                : place > of - moving ? -1
                : 0
            );
        league = World.Tables.DTCompeteRankReward.GetOrDefault(league) == null ? club.League : league;
        int contest = SharedData(player).Contest;
        foreach (
            var who in PlayersOf(club, player)
                .Select(each => player.People[each.UserId])
                .Where(each => each.Get<ClubberData>().Counted != contest)
        )
        {
            var clubber = ClubberOf(who);
            SendLeft(who, club, Array.Find(board, field => field.UserId == who.UserId), !CompetesElsewhere(who, club));
            clubber.Counted = contest;
            clubber.Task = null;
            // The place is for those who did a task for this club.
            if (clubber.RowsFor != club.Id)
            {
                continue;
            }

            string name = club.Name == "" ? $"Clubs/{club.Id}" : club.Name;
            if (place <= rewards.Top3Reward.Count)
            {
                Mail.Send(who, LetterId.ContestPlace, Mail.GoodsOf(rewards.Top3Reward[place - 1]), null, name, place);
            }
            else
            {
                Mail.Send(who, LetterId.ContestPlace, [], $"Letters/{LetterId.ContestPlace}/Rest", name, place);
            }

            if (league != club.League)
            {
                Mail.Send(
                    who,
                    league > club.League ? LetterId.LeagueUp : LetterId.LeagueDown,
                    null,
                    null,
                    name,
                    $"UI/GuildCompete/Rank{league}"
                );
            }
        }

        club.League = league;
        if (World.Now < ContestAt(SharedData(player).Contest).End + World.Day)
        {
            Chat.LetNeighbourComment(club, player, "End");
        }
    }
}
