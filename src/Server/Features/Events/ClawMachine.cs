/*
 * Runs a claw machine in which a caught ball holds a prize or a pillow with a gift code. Play
 * takes a coin and draws the contents, while a schedule lets simulated neighbours play every ten
 * minutes. Both pass a won pillow to Announce, which updates the town's shared list of winners and
 * tells connected players. A player's own pillow and code are kept in ClawMachineData; Describe
 * shows them during the run, and Settle mails an open code afterwards.
 */
using Activity;

namespace Vantry.Server;

/// <summary>A claw machine that all players share. The player's skill decides whether a ball is caught, and chance what is in it.</summary>
internal sealed class ClawMachine : Event<ClawMachineData>
{
    private const int c_TurnSeconds = 600;
    /// <summary>
    /// A neighbour catches a ball in one of 12 turns: 12 * 600 seconds are two hours.
    /// </summary>
    private const int c_TurnsPerBall = 12;
    private const int c_MaxWinners = 20;
    private const int c_CodeSeconds = 30 * World.Day;

    public ClawMachine()
        : base(GameFunctionType.ClawMachine)
    {
        OnQuery<C_ACTIVITY_ENTITY_PILLOW_INFO, S_ACTIVITY_ENTITY_PILLOW_INFO>((player, _) => Describe(player));
        OnCommand<C_ACTIVITY_ENTITY_PILLOW_LOTTERY, S_ACTIVITY_ENTITY_PILLOW_LOTTERY>(Play, GameFunctionType.ClawMachine);
        // Next is 0 in new data, which would mean nothing to do, so at least 1 is given and the
        // first turn is due at once.
        Schedule(
            player => player.HasDataFrom<ClawMachineData>(Run) && IsOn(player) ? Math.Max(1, player.Get<ClawMachineData>().Next) : 0,
            player =>
            {
                // The next full ten minutes: at 1250 this is (2 + 1) * 600 = 1800.
                player.Get<ClawMachineData>().Next = (World.Now / c_TurnSeconds + 1) * c_TurnSeconds;
                LetNeighboursPlay(player);
            }
        );
        Schedule(
            player => IsOn(player) && !player.HasDataFrom<ClawMachineData>(Run) ? 1 : 0,
            player =>
            {
                // RequireData provides the data of this run, so the condition no longer holds and
                // the letter is sent once per run.
                RequireData(player);
                Mail.Send(player, LetterId.ClawOpens);
            }
        );
    }

    private static ClawFile Settings => World.Rows<ClawFile>()[0];

    // The code of a pillow was only shown on the event's page, which is gone now.
    protected override void Settle(Player player, ClawMachineData data)
    {
        // A pillow of 0 means that none was won. A code that is no longer open needs no letter.
        if (data.Pillow > 0 && GiftCodes.IsOpen(player, data.Code))
        {
            Mail.Send(player, LetterId.ClawLeaves, null, null, PillowOf(data.Pillow).Name, data.Code);
        }
    }

    /// <summary>
    /// A run that isn't on is shown with its times only; winners and the player's own pillow are
    /// added while it is on. The run's start serves as its id, which Play expects back.
    /// </summary>
    private S_ACTIVITY_ENTITY_PILLOW_INFO Describe(Player player)
    {
        var reply = new S_ACTIVITY_ENTITY_PILLOW_INFO();
        if (RunFor(player) is not { } run)
        {
            return reply;
        }

        var shown = new ACTIVITY_ENTITY_PILLOW_LIST
        {
            ActivityId = run.Start,
            StartAt = run.Start,
            EndAt = run.End,
        };
        reply.ActivityEntityPillowList.Add(shown);
        if (run.IsOn)
        {
            var data = RequireData(player);
            shown.EntityAwardList.AddRange(
                player
                    .People.Town.Get<ClawWinnersData>()
                    .Winners.Select(winner => new ENTITY_AWARD_LIST
                    {
                        NickName = PublicProfile.NameOf(player.People.Peek(winner.UserId), player),
                        PillowName = NameOf(winner.Pillow, player),
                    })
            );
            if (data.Pillow > 0)
            {
                shown.OneselfAwardInfo = new ONESELF_AWARD_INFO
                {
                    RedemptionCode = data.Code,
                    PillowName = NameOf(data.Pillow, player),
                    EndAt = data.CodeEndAt,
                    PillowImg = PictureOf(data.Pillow),
                };
            }
        }

        return reply;
    }

    private S_ACTIVITY_ENTITY_PILLOW_LOTTERY Play(Player player, C_ACTIVITY_ENTITY_PILLOW_LOTTERY request)
    {
        var data = RequireData(player);
        Refused.Unless(request.ActivityId == Run!.Start, Refusal.NotNow, $"The event that began at {request.ActivityId} isn't on.");
        var reply = new S_ACTIVITY_ENTITY_PILLOW_LOTTERY
        {
            ActivityId = request.ActivityId,
            AwardStatus = request.AwardStatus,
            Resource = new RESOURCE(),
        };
        // The coin is spent whether or not a ball is caught. Status 1 stands for a caught ball,
        // and with any other the reply holds only the payment.
        player.Pay(CurrencyType.EggCoin, 1, reply.Resource);
        if (request.AwardStatus != 1)
        {
            return reply;
        }

        // Pillows are in the draw only while the player has none, so a player wins at most one per
        // set of data.
        var (prize, pillow) = DrawContents(Random.Shared, data.Pillow == 0);
        if (pillow == null)
        {
            player.Give(prize!.ID, prize.Count, reply.Resource);
            return reply;
        }

        data.Pillow = pillow.ID;
        data.CodeEndAt = World.Now + c_CodeSeconds;
        // The end must be set before, as the code is issued with it.
        data.Code = GiftCodes.Issue(player, data.CodeEndAt, Settings.Code);
        reply.RedemptionCode = data.Code;
        reply.PillowName = NameOf(pillow.ID, player);
        reply.EndAt = data.CodeEndAt;
        reply.PillowImg = PictureOf(pillow.ID);
        Announce(player, player, pillow);
        return reply;
    }

    // Draws what a ball holds: a prize or a pillow.
    private static (ClawPrize? Prize, Pillow? Pillow) DrawContents(Random luck, bool hasPillows)
    {
        // A random point on a line as long as all weights together. Without pillows the line is
        // shorter, so prizes share the whole chance.
        float place =
            luck.NextSingle()
            * (Settings.Prizes.Sum(static each => each.Weight) + (hasPillows ? Settings.Pillows.Sum(static each => each.Weight) : 0));
        // Weights are taken off until the point falls below zero. With prizes of 5 and 3 and a
        // pillow of 2, a point of 8.5 goes to 3.5, 0.5 and -1.5, so the pillow is drawn. The
        // second Find goes on with what the first left of place. The last entry catches rounding.
        // Exactly one half of the result is set.
        return Settings.Prizes.Find(each => (place -= each.Weight) < 0) is { } prize ? (prize, null)
            : hasPillows ? (null, Settings.Pillows.Find(each => (place -= each.Weight) < 0) ?? Settings.Pillows[^1])
            : (Settings.Prizes[^1], null);
    }

    // Neighbours have the same chances as players, and catch a ball every two hours on average.
    private void LetNeighboursPlay(Player player)
    {
        // Turns lie on multiples of ten minutes, and the loop catches up on those since the last
        // one played. For a run begun at 1000, at 2000 they are 1200 and 1800. Until is shared by
        // the town, so a turn isn't played again for the next player.
        var town = player.People.Town.Get<ClawWinnersData>();
        for (
            int time = Math.Max(World.CapAtNow(town.Until), Run!.Start) / c_TurnSeconds * c_TurnSeconds + c_TurnSeconds;
            time <= World.Now;
            time += c_TurnSeconds
        )
        {
            town.Until = time;
            foreach (var row in World.Rows<PaceRow>())
            {
                // The seed comes from the neighbour and the time, so luck belongs to the turn and
                // not to the moment when it is worked out.
                var luck = Neighbours.SeededRandom(row.ID, time);
                if (
                    Neighbours.IsWithin(row.Hours, WallClock.ToLocal(DateTime.UnixEpoch.AddSeconds(time)).Hour)
                    && luck.Next(c_TurnsPerBall) == 0
                    && DrawContents(luck, hasPillows: true).Pillow is { } pillow
                )
                {
                    // A neighbour's prizes go nowhere; only pillows are announced.
                    Announce(player, player.People.Peek(row.ID), pillow);
                }
            }
        }
    }

    // Tells all players who are connected who has won a pillow.
    private static void Announce(Player player, Player winner, Pillow pillow)
    {
        // New winners are added at the end and the oldest leave from the front, so the list keeps
        // the latest c_MaxWinners.
        var winners = player.People.Town.Get<ClawWinnersData>().Winners;
        winners.Add(new ClawWinnerData { UserId = winner.UserId, Pillow = pillow.ID });
        while (winners.Count > c_MaxWinners)
        {
            winners.RemoveAt(0);
        }

        foreach (
            var to in player
                .People.Connected.Keys.Select(player.People.Peek)
                .Append(player)
                .Distinct()
                .Where(static to => Conditions.IsOpen(to, GameFunctionType.ClawMachine))
        )
        {
            // The pillow's name is put in the language of the one who is told, not of the winner.
            // Distinct is there because the player is appended and may be among the connected too.
            to.Pushes.Add(PublicProfile.Fill(new S_ACTIVITY_ENTITY_PILLOW_AWARD_PUSH { PillowName = NameOf(pillow.ID, to) }, winner, to));
        }
    }

    // The pillow may have been won before an update that has others.
    private static Pillow PillowOf(int id) => Settings.Pillows.Find(each => each.ID == id) ?? Settings.Pillows[0];

    private static string NameOf(int pillow, Player to) => to.Text(PillowOf(pillow).Name);

    /// <summary>
    /// The id is part of the file name: pillow 3 has Pillow3.png.
    /// </summary>
    private static string PictureOf(int pillow) => $"content/Pictures/Pillow{pillow}.png";
}
