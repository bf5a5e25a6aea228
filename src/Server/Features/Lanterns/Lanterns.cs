/*
 * Runs the life of a player's own lanterns: unlocking kinds, making one, releasing it, landing it
 * and paying its reward. A made kind waits in data.Made until Release turns it into a LanternData,
 * whose Status goes from Flying to Landed in SimulateLanterns and to Thanked in ClaimReward.
 * Neighbours' looks are computed rather than stored, so ScheduleNextEvent works out when the next
 * one is due, and SimulateLanterns then tells the player and schedules again. Counters in
 * LanternsData, such as Released, Blessings, Read and Nights, decide which kinds UnlockNewKinds
 * adds.
 */
using GameExpand;

namespace Vantry.Server;

/// <summary>Wishing lanterns. Players make them, write a wish on them, and release them. They hang over the islands of others until the next evening.</summary>
internal sealed partial class Lanterns : Feature
{
    private const int c_Yes = 1;
    /// <summary>
    /// Limits the lanterns saved for a neighbour by AddLook. OfNeighbour covers two days, so with
    /// less than 2 here, a look at today's lantern could push out yesterday's with its looks.
    /// </summary>
    private const int c_MaxNeighbourLanterns = 3;

    public Lanterns()
    {
        OnQuery<C_FESTIVE_LANTERN_INFO, S_FESTIVE_LANTERN_INFO>(GetLanterns);
        OnCommand<C_FESTIVE_LANTERN_MAKE, S_FESTIVE_LANTERN_MAKE>(MakeLantern, GameFunctionType.Lantern);
        OnCommand<C_FESTIVE_LANTERN_EXILE, S_FESTIVE_LANTERN_EXILE>(Release, GameFunctionType.Lantern);
        OnQuery<C_FESTIVE_LANTERN_RECORD, S_FESTIVE_LANTERN_RECORD>(
            static (player, _) =>
                new S_FESTIVE_LANTERN_RECORD
                {
                    ExileRecordInfo = { player.Get<LanternsData>().Lanterns.Select(lantern => Record(player, lantern)) },
                }
        );
        OnCommand<C_FESTIVE_LANTERN_SETTLEMENT_REWARD, S_FESTIVE_LANTERN_SETTLEMENT_REWARD>(ClaimReward);
        OnCommand<C_FESTIVE_LANTERN_ELIMINATE_RED_HOT, S_FESTIVE_LANTERN_ELIMINATE_RED_HOT>(
            static (player, request) =>
            {
                // Only clears the mark. The looks stay, and an unknown id is refused by Get.
                Get(player, request.ReleaseId).HasNews = false;
                return new S_FESTIVE_LANTERN_ELIMINATE_RED_HOT { ReleaseId = request.ReleaseId };
            }
        );
        AddVisitorHandlers();
        Schedule(
            static player =>
            {
                // If the next time is too far ahead, the clock was set back.
                int next = player.Get<LanternsData>().Next;
                // Looks end before the landing, so a correct Next is at most FliesFor ahead. A
                // later one is replaced by 1, a time long past, and not by 0, which is what Next
                // holds when nothing is in the air.
                return next > World.Now + FliesFor ? 1 : next;
            },
            SimulateLanterns
        );
    }

    private static S_FESTIVE_LANTERN_MAKE MakeLantern(Player player, C_FESTIVE_LANTERN_MAKE request)
    {
        var data = player.Get<LanternsData>();
        // Made holds a kind at most once. The kind can be made again after Release has taken it
        // out.
        Refused.Unless(
            KindsOf(data).Contains(request.ConfigId) && !data.Made.Contains(request.ConfigId),
            Refusal.NotNow,
            $"The player can't make lantern {request.ConfigId} yet, or already has one."
        );
        var reply = new S_FESTIVE_LANTERN_MAKE { ConfigId = request.ConfigId, Resource = new RESOURCE() };
        foreach (var part in World.Tables.DTLanternDef[request.ConfigId].ProductNeeded)
        {
            Bag.Pay(player, part.ID, part.Num, reply.Resource);
        }

        // Comes after the payment, so that a payment that throws leaves no lantern behind.
        data.Made.Add(request.ConfigId);
        return reply;
    }

    private static S_FESTIVE_LANTERN_INFO GetLanterns(Player player, C_FESTIVE_LANTERN_INFO _)
    {
        var data = player.Get<LanternsData>();
        // Shows the selection of the last refresh without drawing a new one. The two lists of red
        // dots differ: LikeList has lanterns with unseen news, SettlementList those that have
        // landed and whose reward is still to be claimed.
        return new S_FESTIVE_LANTERN_INFO
        {
            LanternInfo = { Hanging(player) },
            LanternRefreshCount = data.Refreshed,
            LanternMackList = { data.Made.Select(static kind => (uint)kind) },
            LanternUnlockList = { KindsOf(data).Select(static kind => (uint)kind) },
            IsTodayRecordLantern = player.IsDayOver(data.Day) ? 0 : c_Yes,
            HaveRedDotList = new RED_HOT_LIST
            {
                LikeList = { data.Lanterns.Where(static each => each.HasNews).Select(static each => each.Id) },
                SettlementList = { data.Lanterns.Where(static each => each.Status == LanternRules.Landed).Select(static each => each.Id) },
            },
        };
    }

    private static LanternFile Settings => World.Rows<LanternFile>()[0];
    /// <summary>
    /// Added directly to release times, so it is in the same unit as World.Now.
    /// </summary>
    private static int FliesFor => World.Tables.DTGlobalConstant.Data.LanternTimeLimit;

    /// <summary>
    /// Gives a lantern that is ready to be released. The player can make more of its kind from then on. While one is ready, the player gets what another is made of.
    /// </summary>
    public static void Give(Player player, int kind, RESOURCE resource)
    {
        var data = player.Get<LanternsData>();
        if (data.Made.Contains(kind))
        {
            World.Tables.DTLanternDef[kind].ProductNeeded.ForEach(part => player.Give(part.ID, part.Num, resource));
            return;
        }

        data.Made.Add(kind);
        // The resource is thrown away on purpose: Unlock would add the kind to AddLanternId if it
        // is new, and the next line adds it in either case. Passing the real one would list a new
        // kind twice.
        Unlock(data, kind, new RESOURCE());
        resource.AddLanternId.Add((uint)kind);
    }

    /// <summary>The kinds of lanterns that the player has made or got. They never stand on land.</summary>
    public static IEnumerable<int> CollectedKinds(Player player)
    {
        var data = player.Get<LanternsData>();
        return data.Made.Concat(data.Lanterns.Select(static lantern => lantern.Kind));
    }

    /// <summary>
    /// The default kind is available without being saved. Distinct is needed because Give can put
    /// that same kind into Unlocked.
    /// </summary>
    private static IEnumerable<int> KindsOf(LanternsData data) =>
        data.Unlocked.Prepend(World.Tables.DTGlobalConstant.Data.DefaultLantern).Distinct();

    private static void Unlock(LanternsData data, int kind, RESOURCE resource)
    {
        // Reports a kind only when it is new, so UnlockNewKinds can run after each deed without
        // repeating itself.
        if (!data.Unlocked.Contains(kind))
        {
            data.Unlocked.Add(kind);
            resource.AddLanternId.Add((uint)kind);
        }
    }

    // Unlocks kinds of lanterns whose conditions are met.
    private static void UnlockNewKinds(LanternsData data, RESOURCE resource)
    {
        // A kind needs all four numbers at once. Once unlocked it stays so, even if Nights falls
        // back to 1.
        foreach (
            var kind in Settings.Unlocks.Where(kind =>
                data.Released >= kind.Released && data.Blessings >= kind.Blessings && data.Read >= kind.Read && data.Nights >= kind.Nights
            )
        )
        {
            Unlock(data, kind.ID, resource);
        }
    }

    /// <summary>
    /// For ids sent by the client: an unknown one becomes a refusal, where Find returns null.
    /// </summary>
    private static LanternData Get(Player owner, string id) =>
        Find(owner, id) ?? throw new Refused(Refusal.Mismatch, $"There is no lantern '{id}'.");

    /// <summary>
    /// Saved lanterns go first, as only they carry the looks of players. The fallback builds a new
    /// object at each call, so changes to it are lost unless AddLook saves it.
    /// </summary>
    private static LanternData? Find(Player owner, string id) =>
        owner.Get<LanternsData>().Lanterns.FirstOrDefault(each => each.Id == id)
        ?? (Neighbours.Contains(owner.UserId) ? OfNeighbour(owner.UserId).FirstOrDefault(each => each.Id == id) : null);

    private static S_FESTIVE_LANTERN_EXILE Release(Player player, C_FESTIVE_LANTERN_EXILE request)
    {
        var data = player.Get<LanternsData>();
        string text = RequireValidText(player, request.Content);
        Refused.Unless(player.IsDayOver(data.Day), Refusal.Tomorrow, "The player has already released a lantern today.");
        // Remove both checks and uses up the lantern, so it has to be the last check. Earlier, a
        // refusal for the text or the day would cost the player the lantern.
        Refused.Unless(data.Made.Remove(request.ConfigId), Refusal.NotEnough, $"The player has made no lantern {request.ConfigId}.");
        // Counts days in a row and must run before Day is overwritten. With the last release on
        // day 11 and today 12, Nights grows by one; with the last on day 10, it starts again at 1.
        data.Nights = data.Day == player.Today - 1 ? data.Nights + 1 : 1;
        data.Day = player.Today;
        data.Released++;
        // The reply has no resource to report new kinds in. They show up in LanternUnlockList of
        // GetLanterns.
        UnlockNewKinds(data, new RESOURCE());
        var lantern = new LanternData
        {
            Id = $"{player.UserId}-{player.NewId()}",
            Kind = request.ConfigId,
            Text = text,
            At = World.Now,
        };
        data.Lanterns.Add(lantern);
        var reply = new S_FESTIVE_LANTERN_EXILE { ReleaseId = lantern.Id, CreateAt = lantern.At };
        // Removes the oldest lantern whose reward was claimed, if there are too many.
        if (
            data.Lanterns.Count > World.Tables.DTGlobalConstant.Data.LanternSaveLimit
            && data.Lanterns.FirstOrDefault(static each => each.Status == LanternRules.Thanked) is { } oldest
        )
        {
            // At most one is removed per release. If no reward was claimed yet, nothing is removed
            // and the list grows past the limit, so that no reward is lost.
            data.Lanterns.Remove(oldest);
            reply.DeleteReleaseId = oldest.Id;
        }

        // The new lantern may be looked at before the event planned so far, so Next has to be
        // found again.
        ScheduleNextEvent(player);
        player.ReportDeed(Condition.Lantern, lantern.Kind);
        return reply;
    }

    private static string RequireValidText(Player player, string text)
    {
        Penalties.RequireNotMuted(player);
        // Trimmed before the checks, so a text of spaces has length 0 and is refused, and spaces
        // at the ends don't use up the limit. Callers must store the returned text, not the one
        // they passed.
        text = text.Trim();
        int maxLength = World.Tables.DTGlobalConstant.Data.LanternWordsLimit;
        Refused.Unless(
            text.Length > 0 && text.Length <= maxLength && !text.Any(char.IsControl) && World.IsDecent(text),
            Refusal.Mismatch,
            $"The text must be decent, in one line, and have 1 to {maxLength} letters."
        );
        return text;
    }

    private static S_FESTIVE_LANTERN_SETTLEMENT_REWARD ClaimReward(Player player, C_FESTIVE_LANTERN_SETTLEMENT_REWARD request)
    {
        var lantern = Get(player, request.ReleaseId);
        Refused.Unless(
            lantern.Status == LanternRules.Landed,
            Refusal.NotNow,
            "The lantern is still in the air, or its reward was claimed."
        );
        // Changed before anything is given, so a second claim fails the check above.
        lantern.Status = LanternRules.Thanked;
        var reply = new S_FESTIVE_LANTERN_SETTLEMENT_REWARD
        {
            ReleaseId = lantern.Id,
            Status = $"{lantern.Status}",
            Resource = new RESOURCE(),
        };
        // The lantern has landed, and neighbours' looks all lie before the landing, so each of
        // them is included here, except those of blocked neighbours.
        int blessings = LooksAt(player, lantern).Count(static look => look.BlessedAt > 0);
        // With 12 blessings the player gets BasicBless + 12, with 45 only BasicBless +
        // c_MaxBlessings.
        player.Give(
            (int)CurrencyType.Bless,
            World.Tables.DTLanternDef[lantern.Kind].BasicBless + Math.Min(blessings, c_MaxBlessings),
            reply.Resource
        );
        UnlockNewKinds(player.Get<LanternsData>(), reply.Resource);
        return reply;
    }

    // Tells the player what neighbours have done with the lanterns in the air, and lands those whose time is over.
    private static void SimulateLanterns(Player player)
    {
        var data = player.Get<LanternsData>();
        // The filter is evaluated during the loop. Changing Status inside is fine, but adding or
        // removing lanterns here would make the loop throw.
        foreach (var lantern in data.Lanterns.Where(static each => each.Status == LanternRules.Flying))
        {
            // A release time ahead of now means that the clock was set back. Without the cap, the
            // lantern would stay up for longer than FliesFor. The looks of neighbours are derived
            // from At, so they must be computed after this.
            lantern.At = World.CapAtNow(lantern.At);
            var looks = LooksAt(player, lantern);
            // Only looks since the last run are news, or the player would hear of the same one
            // again and again. Players are left out because LikeLantern and WriteMessage push
            // their news at once, and neighbours who only looked cause none.
            if (looks.Any(look => look.At > data.LivedTo && Neighbours.Contains(look.UserId) && (look.BlessedAt > 0 || look.WroteAt > 0)))
            {
                PushNews(player, lantern);
            }

            if (lantern.At + FliesFor <= World.Now)
            {
                lantern.Status = LanternRules.Landed;
                lantern.HasNews = false;
                // Added once per lantern, since a landed one no longer passes the filter of the
                // loop. UnlockNewKinds uses the sum at its next run, for example when the reward
                // is claimed.
                data.Blessings += looks.Count(static look => look.BlessedAt > 0);
                player.Pushes.Add(new S_FESTIVE_LANTERN_PUT_FOOT_PUSH { ExileRecordInfo = Record(player, lantern) });
            }
        }

        ScheduleNextEvent(player);
    }

    // Finds the next time at which a neighbour looks at one of the lanterns, or one lands.
    private static void ScheduleNextEvent(Player player)
    {
        var data = player.Get<LanternsData>();
        data.LivedTo = World.Now;
        // With looks at 100 and 250, a landing at 400 and the time at 120, Next becomes 250. The
        // landing is always among the candidates, so a lantern lands even if no neighbour looks at
        // it. With nothing in the air, DefaultIfEmpty supplies 0.
        data.Next = data
            .Lanterns.Where(static each => each.Status == LanternRules.Flying)
            .SelectMany(lantern => LooksOfNeighbours(player.UserId, lantern).Select(static look => look.At).Append(lantern.At + FliesFor))
            .Where(static time => time > World.Now)
            .DefaultIfEmpty()
            .Min();
    }

    private static void PushNews(Player owner, LanternData lantern)
    {
        // Stays set until the client clears it or the lantern lands, so the red dot is still there
        // if the player misses the push.
        lantern.HasNews = true;
        owner.Pushes.Add(new S_FESTIVE_LANTERN_PUSH { ReleaseId = lantern.Id });
    }

    private static EXILE_RECORD_INFO Record(Player player, LanternData lantern)
    {
        // Counts come from LooksAt at each call and aren't stored, so they grow as the times of
        // neighbours' looks pass.
        var looks = LooksAt(player, lantern);
        return new EXILE_RECORD_INFO
        {
            ReleaseId = lantern.Id,
            ConfigId = lantern.Kind,
            Content = lantern.Text,
            Status = lantern.Status,
            CreateAt = lantern.At,
            SeenNum = looks.Length,
            LikeNum = looks.Count(static look => look.BlessedAt > 0),
            TaleNum = looks.Count(static look => look.WroteAt > 0),
            HaveRedDot = lantern.HasNews ? c_Yes : 0,
        };
    }
}
