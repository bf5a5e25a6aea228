/*
 * Runs the club contest from the board of tasks to the ranking and the rewards. A player takes a
 * field of the board, deeds are counted on the player's own copy of the task, and handing it in
 * adds points to member and club before a new task fills the field. The field and the player's
 * ClubberData describe the same task and have to change together. Handlers that need a running
 * contest start with RequireContest, which also clears what the player has left from an earlier
 * one. Changed fields are sent to the members through PushField and PushProgress.
 */
using Club;

namespace Vantry.Server;

// The weekly contest. Each club has a board of tasks, which bring points, and clubs of the same league are ranked.
internal sealed partial class Clubs
{
    /// <summary>
    /// The request type that switches listening on. Any other type switches it off.
    /// </summary>
    private const int c_Listen = 1;
    private const int c_Week = 7 * World.Day;

    private static void AddContestHandlers()
    {
        // Tasks gets the contest task from GetOpenTasks, and the callback passes progress on to
        // PushProgress, which accepts a player without a club.
        Tasks.AddOwner(TaskOwner.SocialClub, GetOpenTasks, counted: static player => PushProgress(player, Of(player)));
        Mail.AddTrigger("ContestTasks", static player => player.Get<ClubberData>().FinishedEver);
        OnQuery<C_CLUB_COMPETE_INFO, S_CLUB_COMPETE_INFO>(GetContest);
        OnCommand<C_CLUB_COMPETE_TAKE_TASK, S_CLUB_COMPETE_TAKE_TASK>(TakeContestTask);
        OnCommand<C_CLUB_COMPETE_LISTEN_TASK, S_CLUB_COMPETE_LISTEN_TASK>(
            static (player, request) =>
            {
                player.Get<ClubberData>().Listens = request.Type == c_Listen;
                return new S_CLUB_COMPETE_LISTEN_TASK();
            }
        );
        OnCommand<C_CLUB_COMPETE_TASK_FINISH, S_CLUB_COMPETE_TASK_FINISH>(FinishContestTask);
        OnCommand<C_CLUB_COMPETE_TASK_REFRESH, S_CLUB_COMPETE_TASK_REFRESH>(ChangeTask);
        OnCommand<C_CLUB_COMPETE_WAIT_TASK_REFRESH, S_CLUB_COMPETE_WAIT_TASK_REFRESH>(ReplaceContestTask);
        OnCommand<C_CLUB_COMPETE_SCORE_REWARD, S_CLUB_COMPETE_SCORE_REWARD>(ClaimContestReward);
        OnQuery<C_CLUB_COMPETE_RANKING_LIST, S_CLUB_COMPETE_RANKING_LIST>(GetContestRanking);
        OnQuery<C_CLUB_COMPETE_USER_LIST, S_CLUB_COMPETE_USER_LIST>(GetContestMembers);
    }

    // Deeds count until the task's time or the contest is over. A task that is done by then can be handed in later.
    private static TaskData[] GetOpenTasks(Player player)
    {
        var clubber = player.Get<ClubberData>();
        if (clubber.Task == null || World.Now >= clubber.TaskEndsAt)
        {
            return [];
        }

        var contest = ContestAt(World.Now);
        // The player's data is only reset when ClubberOf is called, so a task from an earlier
        // contest may still be stored. Comparing the starts keeps deeds from counting for it.
        return World.Now < contest.End && Run.IsSameStart(clubber.Contest, contest.Start) ? [clubber.Task] : [];
    }

    /// <summary>
    /// Asks for membership only, not for a running contest, so the board and the scores can also be
    /// read between contests.
    /// </summary>
    private static S_CLUB_COMPETE_INFO GetContest(Player player, C_CLUB_COMPETE_INFO _)
    {
        var (club, member) = RequireMembership(player);
        var clubber = ClubberOf(player);
        return new S_CLUB_COMPETE_INFO
        {
            Ranking = PlaceOf(club, player),
            CompeteLevel = club.League,
            ClubScore = club.Score,
            GetScoreRewardIds = { clubber.Claimed },
            MyScore = member.Score,
            TaskCount = TasksLeft(clubber),
            TaskList = { club.Fields.Select(field => Show(field, player)) },
        };
    }

    private static S_CLUB_COMPETE_TAKE_TASK TakeContestTask(Player player, C_CLUB_COMPETE_TAKE_TASK request)
    {
        var (club, clubber) = RequireContest(player);
        // The client names the task as well as the field. If the field has got another task in the
        // meantime, nothing is found and the player doesn't take something unseen.
        var field = club.Fields.FirstOrDefault(field => field.Id == request.FieldId && field.TaskId == request.TaskId);
        Refused.Unless(field is { UserId: 0 }, Refusal.TooLate, $"The task at field {request.FieldId} was taken or replaced.");
        // A player holds one field at a time, and a finished task uses up one of the limited
        // number for this contest.
        Refused.Unless(
            FieldHeldBy(player.UserId, club) == null && TasksLeft(clubber) > 0,
            Refusal.NotNow,
            $"The player still has a task, or has finished all {clubber.Finished} of this contest."
        );
        Refused.Unless(
            World.HasElapsed(clubber.GaveUpAt, World.Tables.DTGlobalConstant.Data.AbandonTaskCD),
            Refusal.TooSoon,
            $"The player gave up a task less than {World.Tables.DTGlobalConstant.Data.AbandonTaskCD} seconds ago."
        );
        // AssignTask comes first because it works out the field's end time, which StartTask copies
        // to the player.
        AssignTask(field!, player.UserId);
        StartTask(clubber, field!);
        PushField(club, field!, player);
        return new S_CLUB_COMPETE_TAKE_TASK
        {
            FieldId = field!.Id,
            TaskId = field.TaskId,
            Status = 1,
        };
    }

    private static S_CLUB_COMPETE_TASK_FINISH FinishContestTask(Player player, C_CLUB_COMPETE_TASK_FINISH _)
    {
        var (club, clubber) = RequireContest(player);
        var field = FieldHeldBy(player.UserId, club);
        Refused.Unless(field != null && IsDone(field, player), Refusal.Condition, "The player has no task, or it isn't done.");
        var reply = new S_CLUB_COMPETE_TASK_FINISH { Resource = new RESOURCE() };
        // The first part of a reward is the points, which AddPoints books for the club. The player
        // gets the parts after it.
        foreach (var part in RewardOf(field!).Skip(1))
        {
            player.Give(part.ID, part.Num, reply.Resource);
        }

        clubber.Finished++;
        // Binds the player to this club for the rest of the contest: from now on CompetesElsewhere
        // is true in any other club.
        clubber.RowsFor = club.Id;
        // This has to follow the IsDone check, which reads the progress from this task.
        clubber.Task = null;
        // HandIn puts another task on the field, so the goods above must be read from it before
        // this call.
        HandIn(club, field!, player);
        reply.TaskCount = TasksLeft(clubber);
        clubber.FinishedEver++;
        player.ReportDeed(Condition.GuildCompete);
        return reply;
    }

    private static S_CLUB_COMPETE_WAIT_TASK_REFRESH ReplaceContestTask(Player player, C_CLUB_COMPETE_WAIT_TASK_REFRESH request)
    {
        var (club, _) = RequireContest(player);
        foreach (var field in club.Fields.Where(field => request.FieldIds.Contains(field.Id)))
        {
            // Only a free task that has been on the board long enough is replaced. If it was
            // created at 1000, with a refresh time of 600 and a tolerance of 5, this works from
            // 1595 on.
            if (
                field.UserId == 0
                && World.CapAtNow(field.CreatedAt) + World.Tables.DTGlobalConstant.Data.CompeteTaskAutoRefresh
                    <= World.Now + World.ClockTolerance
            )
            {
                ReplaceTask(club, field, player);
            }

            // The task is always sent, because the client would otherwise repeat this request every second.
            player.Pushes.Add(Show(field, player));
        }

        return new S_CLUB_COMPETE_WAIT_TASK_REFRESH();
    }

    private static S_CLUB_COMPETE_SCORE_REWARD ClaimContestReward(Player player, C_CLUB_COMPETE_SCORE_REWARD request)
    {
        var (club, clubber) = RequireContest(player);
        // MarksLeft holds the rewards that are reached and not yet claimed, so this one check
        // covers both conditions and also vouches for the index used below.
        Refused.Unless(
            MarksLeft(club, clubber).Contains(request.Index),
            Refusal.NotNow,
            $"Reward {request.Index} of the contest isn't reached, or was claimed."
        );
        clubber.Claimed.Add(request.Index);
        var reply = new S_CLUB_COMPETE_SCORE_REWARD { Index = request.Index, Resource = new RESOURCE() };
        player.Give(World.Tables.DTCompeteRankReward[club.League].CoinReward[request.Index], 1, reply.Resource);
        return reply;
    }

    private static S_CLUB_COMPETE_RANKING_LIST GetContestRanking(Player player, C_CLUB_COMPETE_RANKING_LIST _) =>
        new()
        {
            CompetitionEndTime = ContestAt(World.Now).End,
            ClubList =
            {
                LeagueRanking(RequireMembership(player).Club, player)
                    .Select(
                        (club, i) =>
                            new CLUB_COMPETE_RANKING_INFO
                            {
                                ClubId = club.Id,
                                BadgeId = club.Badge,
                                ClubName = NameOf(club, player),
                                Score = club.Score,
                                Ranking = i + 1,
                            }
                    ),
            },
        };

    private static S_CLUB_COMPETE_USER_LIST GetContestMembers(Player player, C_CLUB_COMPETE_USER_LIST _) =>
        new()
        {
            UserList =
            {
                RequireMembership(player)
                    .Club.Members.Select(member => new CLUB_COMPETE_USER_LIST_INFO
                    {
                        UserInfo = PublicProfile.Fill(new USER_LIST_PROFILE_INFO(), player.People.Peek(member.UserId), player),
                        Score = member.Score,
                        FinishTaskCount = member.Finished,
                    }),
            },
        };

    private static S_CLUB_COMPETE_TASK_REFRESH ChangeTask(Player player, C_CLUB_COMPETE_TASK_REFRESH request)
    {
        var (club, _) = RequireMembership(player);
        var field = club.Fields.FirstOrDefault(field => field.Id == request.FieldId);
        var reply = new S_CLUB_COMPETE_TASK_REFRESH { Type = request.Type, Resource = new RESOURCE() };
        // Handled before RequireContest, since a member who competes for another club may report
        // it too. An unknown or free field changes nothing.
        if (request.Type == ClubRules.TaskExpired)
        {
            // All clients of the club report that the time is over, whichever club they compete for. Only the first report has an effect.
            if (field is { UserId: not 0 } && field.EndsAt <= World.Now + World.ClockTolerance && !IsDone(field, player))
            {
                // The task is taken from its holder, who needn't be the player that sent the
                // report. A task that is done stays, so that the holder can still hand it in.
                ReturnTask(player.People[field.UserId], club);
            }

            return reply;
        }

        var (_, clubber) = RequireContest(player);
        // A task that is done can't be changed or given up, only handed in.
        Refused.Unless(
            field != null && field.UserId == player.UserId && !IsDone(field, player),
            Refusal.Mismatch,
            $"The player doesn't have the task at field {request.FieldId}, or has done it."
        );
        var constants = World.Tables.DTGlobalConstant.Data;
        switch (request.Type)
        {
            case ClubRules.ReplaceTask or ClubRules.ReplaceByRareTask:
                bool isRare = request.Type == ClubRules.ReplaceByRareTask;
                player.Pay(
                    CurrencyType.Diamond,
                    isRare ? constants.AdvancedRefreshTaskCost : constants.CommonRefreshTaskCost,
                    reply.Resource
                );
                // ReplaceTask also frees the field. It must be assigned to the player again, and
                // StartTask then begins a new count with the new end time.
                ReplaceTask(club, field!, player, isPaid: true, isRare);
                AssignTask(field!, player.UserId);
                StartTask(clubber, field!);
                break;
            case ClubRules.UpgradeTask:
                Refused.Unless(!field!.IsUpgraded, Refusal.NotNow, "The task was upgraded already.");
                player.Pay(CurrencyType.Diamond, constants.UpgradeTaskCost, reply.Resource);
                field.IsUpgraded = true;
                // The longer or shorter limit runs from the moment the task was taken, not from
                // the upgrade, so time already spent still counts. The progress is kept too.
                field.EndsAt = EndOf(field.TakenAt, World.Tables.DTCompeteTask[field.TaskId].UpgradeTimeLimit);
                // GetOpenTasks reads the player's copy of the end time. Without this line deeds
                // would go on counting by the old limit.
                clubber.TaskEndsAt = field.EndsAt;
                break;
            case ClubRules.GiveUpTask:
                ReturnTask(player, club);
                // Starts the waiting time that TakeContestTask checks before the player can take
                // another task.
                clubber.GaveUpAt = World.Now;
                // Returns here because ReturnTask has already sent the freed field to the members.
                return reply;
            default:
                throw new Refused(Refusal.Mismatch, $"Tasks can't be changed in the way {request.Type}.");
        }

        PushField(club, field!, player);
        return reply;
    }

    private static S_CLUB_INFO ShowContest(S_CLUB_INFO info, ClubData club, Player player)
    {
        var contest = ContestAt(World.Now);
        bool isOver = !IsOn(player, contest);
        // While no contest is on, the client gets the times of the one in the following week.
        var (start, end) = isOver ? ContestAt(World.Now + c_Week) : contest;
        info.CompetitionStartTime = start;
        info.CompetitionEndTime = end;
        info.CompetitionStatus = StatusOf(club, player, isOver);
        info.CompetitionLevel = club.League;
        info.CompetitionScore = club.Score;
        info.CompetitionRanking = PlaceOf(club, player);
        info.CompetitionTask = !isOver && FieldHeldBy(player.UserId, club) is { } field ? Show(field, player) : null;
        return info;
    }

    /// <summary>
    /// A club that takes part is finished, running, or blocked for a player who competes elsewhere.
    /// One that doesn't is told that a contest is coming, or that it hasn't entered the present
    /// one.
    /// </summary>
    private static int StatusOf(ClubData club, Player player, bool isOver)
    {
        if (!TakesPart(club))
        {
            return isOver ? ClubRules.ContestUpcoming : ClubRules.ContestNotEntered;
        }

        if (isOver)
        {
            return ClubRules.ContestFinished;
        }

        return CompetesElsewhere(player, club) ? ClubRules.PlaysForOtherClub : ClubRules.ContestRunning;
    }

    /// <summary>The player's club and contest data. Refuses if there is no contest now, or the player can't take part with this club.</summary>
    private static (ClubData Club, ClubberData Clubber) RequireContest(Player player)
    {
        var (club, _) = RequireMembership(player);
        Refused.Unless(
            IsOn(player, ContestAt(World.Now)) && TakesPart(club),
            Refusal.NotNow,
            $"There is no contest now, or club {club.Id} doesn't take part."
        );
        // This runs before ClubberOf resets old data, which is why CompetesElsewhere compares the
        // contest itself.
        Refused.Unless(!CompetesElsewhere(player, club), Refusal.NotNow, "The player has done a task for another club in this contest.");
        return (club, ClubberOf(player));
    }

    // The clock alone doesn't tell, because it may show the time of a contest that was counted already.
    private static bool IsOn(Player player, (int Start, int End) contest) =>
        SharedData(player) is { IsOn: true } data && Run.IsSameStart(data.Contest, contest.Start) && World.Now < contest.End;

    /// <summary>
    /// Returns the player's contest data, emptied first if it belongs to another contest than the
    /// shared one. The time of giving up, the listening state and the total of finished tasks
    /// outlast the contest.
    /// </summary>
    private static ClubberData ClubberOf(Player player)
    {
        var clubber = player.Get<ClubberData>();
        if (clubber.Contest != SharedData(player).Contest)
        {
            clubber.Contest = SharedData(player).Contest;
            clubber.Finished = 0;
            clubber.RowsFor = 0;
            clubber.Task = null;
            clubber.Claimed.Clear();
        }

        return clubber;
    }

    // The times of the contest in the week of the given time. Weeks begin on Monday.
    internal static (int Start, int End) ContestAt(int time)
    {
        // A moment is a day of the week and an hour. The shift makes Monday the first day: day 1
        // gives 0, day 3 gives 2, and Sunday as 0 or 7 gives 6. So [3, 10] means Wednesday, ten
        // hours after the day starts.
        int At(List<int> moment) => World.StartOf(Monday(time) + (moment[0] + 6) % 7) + moment[1] * World.Hour;
        return (At(Numbers.ContestStart), At(Numbers.ContestEnd));
    }

    private static int Monday(int time) => World.MondayOf(World.DayOf(time));

    private static bool TakesPart(ClubData club) =>
        !club.Waits && club.Popularity >= World.Tables.DTGlobalConstant.Data.PopularityToCompete;

    private static bool CompetesElsewhere(Player player, ClubData club)
    {
        var clubber = player.Get<ClubberData>();
        // RowsFor is 0 until the first task is finished, so a player who has finished none can
        // still compete for a new club.
        return clubber.Contest == SharedData(player).Contest && clubber.RowsFor != 0 && clubber.RowsFor != club.Id;
    }

    /// <summary>
    /// The query runs anew each time it is enumerated and then uses the scores of that moment.
    /// HandIn relies on this.
    /// </summary>
    private static IEnumerable<ClubData> LeagueRanking(ClubData club, Player player) =>
        OrderByScore(All(player).Where(each => each.League == club.League && TakesPart(each)));

    /// <summary>
    /// The id decides between equal scores, so that the order stays the same from one call to the
    /// next.
    /// </summary>
    private static IEnumerable<ClubData> OrderByScore(IEnumerable<ClubData> clubs) =>
        clubs.OrderByDescending(static each => each.Score).ThenBy(static each => each.Id);

    /// <summary>
    /// Places start at 1. A club that doesn't take part isn't in the ranking, so IndexOf gives -1
    /// and the place is 0.
    /// </summary>
    private static int PlaceOf(ClubData club, Player player) => LeagueRanking(club, player).ToList().IndexOf(club) + 1;

    private static int TasksLeft(ClubberData clubber) => World.Tables.DTGlobalConstant.Data.CompeteTaskNum - clubber.Finished;

    private static IEnumerable<int> MarksLeft(ClubData club, ClubberData clubber) =>
        ClubRules.MarksLeft(World.Tables, club.League, club.Score, clubber.Claimed);

    /// <summary>
    /// Free fields have the user 0, so this must be called with the id of a real player to find a
    /// taken one.
    /// </summary>
    private static ClubFieldData? FieldHeldBy(int userId, ClubData club) => club.Fields.FirstOrDefault(field => field.UserId == userId);

    private static void FillBoard(ClubData club, Player player)
    {
        club.Contest = SharedData(player).Contest;
        club.Fields.Clear();
        for (int i = 1; i <= Numbers.ContestFields; i++)
        {
            var field = new ClubFieldData { Id = i };
            // The field joins the board before it gets its task, and the fields are filled one by
            // one, so each draw sees the tasks chosen before it.
            club.Fields.Add(field);
            ReplaceTask(club, field, player);
        }
    }

    // Replaces a task on the board, if possible by one that some player in the club can do, and that isn't on the board yet. A player who pays gets one that
    // differs from the last and that this player can do.
    private static void ReplaceTask(ClubData club, ClubFieldData field, Player player, bool isPaid = false, bool isRare = false)
    {
        // A paid replacement looks at the paying player alone, a free one at all players of the
        // club. If there are none, the level and ability tests are dropped.
        Player[] players = isPaid ? [player] : [.. PlayersOf(club, player)];
        DRCompeteTask[] rows =
        [
            .. World.Tables.DTCompeteTask.DataList.Where(row =>
                (!isRare || row.Quality)
                && !(isPaid && row.ID == field.TaskId)
                && (
                    players.Length == 0
                    || players.Any(member =>
                        member.Data.Level >= Numbers.ContestLevel.GetValueOrDefault($"{row.ID}") && Tasks.CanDo(member, row.ID)
                    )
                )
            ),
        ];
        // The field itself is on the board too, so its present task is also left out here.
        DRCompeteTask[] others = [.. rows.Where(row => club.Fields.All(each => each.TaskId != row.ID))];
        // The choice widens step by step. If the board has tasks 1, 2 and 3 and the filter leaves
        // 2, 3 and 4, only 4 can be drawn. If it leaves just 2 and 3, both can. If it leaves
        // nothing, the whole table is used without the filter.
        rows =
            others.Length > 0 ? others
            : rows.Length > 0 ? rows
            : [.. World.Tables.DTCompeteTask.DataList];
        field.TaskId = rows[Chance.PickIndex(rows, static row => row.Chance)].ID;
        // The new task is free, even after a paid replacement. The caller has to assign it if a
        // player is to keep it.
        ResetField(field);
    }

    /// <summary>
    /// Frees the field but keeps its task. The new creation time restarts the wait before
    /// ReplaceContestTask may replace it.
    /// </summary>
    private static void ResetField(ClubFieldData field)
    {
        field.CreatedAt = World.Now;
        field.UserId = 0;
        field.TakenAt = 0;
        field.EndsAt = 0;
        field.DoneAt = 0;
        field.IsUpgraded = false;
    }

    private static void AssignTask(ClubFieldData field, int userId)
    {
        field.UserId = userId;
        field.TakenAt = World.Now;
        // The limit comes from the task on the field, so TaskId must be set before this is called.
        field.EndsAt = EndOf(field.TakenAt, World.Tables.DTCompeteTask[field.TaskId].TimeLimit);
    }

    /// <summary>
    /// The end of the contest in the week of taking is passed along with the limit, because a task
    /// depends on both.
    /// </summary>
    private static int EndOf(int takenAt, int limit) => ClubRules.EndOf(takenAt, limit, ContestAt(takenAt).End);

    private static void StartTask(ClubberData clubber, ClubFieldData field)
    {
        // The player's task is a new object, so nothing counted for an earlier task carries over.
        clubber.Task = new TaskData { TaskId = field.TaskId };
        clubber.TaskEndsAt = field.EndsAt;
    }

    /// <summary>Makes the task that somebody has taken free for others again.</summary>
    private static void ReturnTask(Player who, ClubData club)
    {
        // Cleared even if the player holds no field in this club, so deeds stop counting in either
        // case.
        who.Get<ClubberData>().Task = null;
        if (FieldHeldBy(who.UserId, club) is { } field)
        {
            ResetField(field);
            PushField(club, field, who);
        }
    }

    /// <summary>
    /// Sends by letter what a member has earned in a contest and not claimed. The member is also paid for a task that is done but wasn't handed in, and it counts
    /// against the number of tasks for this contest.
    /// </summary>
    /// <param name="hasMarks">Whether the letter includes the rewards for the club's points.</param>
    private static void SendUnclaimed(Player who, ClubData club, ClubFieldData? held, bool hasMarks, string? words = null)
    {
        // ClubberOf empties the data once the shared contest has changed. Letters must therefore
        // be sent while it is still the contest being settled, or the unclaimed rewards and the
        // finished task would be lost.
        var clubber = ClubberOf(who);
        int[] marks = hasMarks ? [.. MarksLeft(club, clubber)] : [];
        bool isDone = held != null && IsDone(held, who);
        // The marks are noted as claimed, so ClaimContestReward can't give them a second time.
        clubber.Claimed.AddRange(marks);
        clubber.Finished += isDone ? 1 : 0;
        // The letter holds the goods of a finished task without its first part, the points. This
        // method doesn't add those to the club.
        Mail.SendUnclaimed(
            who,
            LetterId.ContestUnclaimed,
            Mail.GoodsOf([.. marks.Select(mark => World.Tables.DTCompeteRankReward[club.League].CoinReward[mark])])
                .Concat(isDone ? RewardOf(held!).Skip(1).Select(static part => new Goods(part.ID, part.Num)) : []),
            words
        );
    }

    private static void HandIn(ClubData club, ClubFieldData field, Player who)
    {
        // The leader has to be read before the points are added. If it has 500 and this club 480,
        // a task of 30 points puts the club ahead with 510, and neighbours in both clubs comment
        // on it.
        var first = LeagueRanking(club, who).FirstOrDefault();
        int points = AddPoints(club, field);
        if (first != null && first != club && LeagueRanking(club, who).First() == club)
        {
            Chat.LetNeighbourComment(club, who, "Ahead");
            Chat.LetNeighbourComment(first, who, "Behind");
        }
        else if (Neighbours.Contains(who.UserId))
        {
            Chat.LetNeighbourComment(club, who, "Task", 0, points, who.UserId);
        }

        // Comes after AddPoints, which still needs the old task and its holder from the field.
        ReplaceTask(club, field, who);
        PushField(club, field, who, points);
    }

    private static int AddPoints(ClubData club, ClubFieldData field)
    {
        int points = RewardOf(field)[0].Num;
        // The member is found through the field's holder, so the field must still be assigned.
        // Member and club get the same points.
        var member = Find(club, field.UserId)!;
        member.Score += points;
        member.Finished++;
        club.Score += points;
        return points;
    }

    /// <summary>
    /// Sends a changed task to all players who look at the board, and to all others if it brings points. It is sent before the reply, which includes these
    /// points already.
    /// </summary>
    private static void PushField(ClubData club, ClubFieldData field, Player who, int points = 0)
    {
        foreach (var to in PlayersOf(club, who))
        {
            // The player who caused the change is told even without listening, as the board of
            // that client changes too.
            if (to == who || points > 0 || to.Get<ClubberData>().Listens)
            {
                // The message is built for each receiver separately, because the holder's profile
                // is filled in for the one who reads it.
                to.PushesBeforeReply.Add(Show(field, to, points));
            }
        }
    }

    // Sends the progress of a task to other players who look at the board. One message per request is enough.
    private static void PushProgress(Player who, ClubData? club)
    {
        if (club == null || FieldHeldBy(who.UserId, club) is not { } field)
        {
            return;
        }

        foreach (var to in PlayersOf(club, who).Where(to => to != who && to.Get<ClubberData>().Listens))
        {
            // Several deeds in one request leave one message with the latest progress. Messages
            // that bring points are kept, since removing them would hide the points from the
            // receiver.
            to.PushesBeforeReply.RemoveAll(push =>
                push is S_CLUB_COMPETE_TASK_MESSAGE { AddClubScore: 0 } earlier && earlier.FieldId == field.Id
            );
            to.PushesBeforeReply.Add(Show(field, to));
        }
    }

    private static S_CLUB_COMPETE_TASK_MESSAGE Show(ClubFieldData field, Player to, int points = 0)
    {
        var message = new S_CLUB_COMPETE_TASK_MESSAGE
        {
            FieldId = field.Id,
            TaskId = field.TaskId,
            IsUpgrade = field.IsUpgraded ? 1 : 0,
            ExpirationAt = field.EndsAt,
            AddClubScore = points,
            CreatedAt = field.CreatedAt,
            TaskCompleted = DoneOf(field, to),
        };
        // A free field has no holder, so the profile fields stay empty.
        return field.UserId == 0 ? message : PublicProfile.Fill(message, to.People.Peek(field.UserId), to);
    }

    /// <summary>
    /// The first entry is the points and the others are goods. AddPoints and the callers that use
    /// Skip(1) depend on this order.
    /// </summary>
    private static List<ItemNumGroup> RewardOf(ClubFieldData field) =>
        ClubRules.RewardOf(World.Tables.DTCompeteTask[field.TaskId], field.IsUpgraded);

    /// <summary>
    /// The progress is that of the field's holder. The given player only provides access to the
    /// other players.
    /// </summary>
    private static bool IsDone(ClubFieldData field, Player player) =>
        DoneOf(field, player) >= ClubRules.GoalOf(World.Tables, field.TaskId, field.IsUpgraded);

    // The progress of neighbours grows evenly until their task is done.
    private static int DoneOf(ClubFieldData field, Player player)
    {
        int goal = ClubRules.GoalOf(World.Tables, field.TaskId, field.IsUpgraded);
        if (Neighbours.Contains(field.UserId))
        {
            // With a goal of 10, taken at 1000 and due at 1600, a neighbour has 5 at 1300. At 1600
            // the result is held at 9, so IsDone stays false for neighbours. The long keeps the
            // product from overflowing, and the minimum of 1 prevents a division by zero.
            return (int)Math.Clamp((long)goal * (World.Now - field.TakenAt) / Math.Max(1, field.DoneAt - field.TakenAt), 0, goal - 1);
        }

        if (field.UserId == 0)
        {
            return 0;
        }

        var holder = player.People[field.UserId];
        // Progress beyond the goal is cut off. A holder without a task of their own counts as
        // having done nothing.
        return holder.Get<ClubberData>().Task is { } task ? Math.Min(goal, Tasks.CountOf(holder, task)) : 0;
    }
}
