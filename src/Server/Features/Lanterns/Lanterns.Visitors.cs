/*
 * Lets players find, open, bless and answer lanterns that others have released, and works out what
 * neighbours do with them. A refresh stores owner and lantern ids in the player's LanternsData,
 * and Hanging resolves them again whenever the list is sent, so lanterns that have landed or whose
 * owner is blocked drop out. Looks of players are stored on the lantern, while those of neighbours
 * are computed anew from seeded dice; LooksAt joins both, and the counts and pages come from it.
 * Blessing and answering pass the checks in Visit first, then mark the look, tell the owner and
 * reward the visitor through GiveThanks.
 */
using GameExpand;

namespace Vantry.Server;

// Reading, blessing and answering the lanterns of others. What neighbours do is derived from the lantern, so it doesn't have to be saved.
internal sealed partial class Lanterns
{
    /// <summary>
    /// Limits only the reward in ClaimReward. The counts shown to players and the total in
    /// data.Blessings go above it.
    /// </summary>
    private const int c_MaxBlessings = 30;
    /// <summary>
    /// Rolled separately from c_WriteChance, so of the neighbours who look, about 37.5% do both
    /// (0.75 * 0.5) and 12.5% do neither (0.25 * 0.5). The latter still count as having seen the
    /// lantern.
    /// </summary>
    private const float c_BlessChance = 0.75f;
    private const float c_WriteChance = 0.5f;

    private static void AddVisitorHandlers()
    {
        OnCommand<C_FESTIVE_LANTERN_REFRESH, S_FESTIVE_LANTERN_REFRESH>(GetOtherLanterns, GameFunctionType.Lantern);
        OnCommand<C_FESTIVE_LANTERN_SINGLE_INFO, S_FESTIVE_LANTERN_SINGLE_INFO>(GetLantern);
        OnCommand<C_FESTIVE_LANTERN_PAGING, S_FESTIVE_LANTERN_PAGING>(GetMessages);
        OnCommand<C_FESTIVE_LANTERN_LIKE, S_FESTIVE_LANTERN_LIKE>(LikeLantern, GameFunctionType.Lantern);
        OnCommand<C_FESTIVE_LANTERN_MESSAGE, S_FESTIVE_LANTERN_MESSAGE>(WriteMessage, GameFunctionType.Lantern);
    }

    private static S_FESTIVE_LANTERN_REFRESH GetOtherLanterns(Player player, C_FESTIVE_LANTERN_REFRESH _)
    {
        var data = player.Get<LanternsData>();
        data.Refreshed++;
        // The old selection is dropped before the new one is drawn. Only ids are stored, so
        // Hanging has to look up the lanterns again.
        data.Hanging.Clear();
        (HangingData Lantern, bool IsRead)[] all =
        [
            .. player
                .People.SuggestedPlayers.Where(other => other.UserId != player.UserId && !IsEitherBlocked(player, other))
                .SelectMany(other =>
                    FlyingOf(other).Select(lantern => (new HangingData { Owner = other.UserId, Id = lantern.Id }, HasRead(player, lantern)))
                ),
        ];
        // Shuffling must come before sorting: OrderBy is stable, so the random order survives
        // within each group. Sorting first would lose the priorities. As unread lanterns lead,
        // DistinctBy keeps an unread one of an owner who has both kinds.
        Random.Shared.Shuffle(all);
        // Lanterns that the player hasn't read come first, and those of players before those of neighbours.
        data.Hanging.AddRange(
            all.OrderBy(static each => each.IsRead)
                .ThenBy(static each => Neighbours.Contains(each.Lantern.Owner))
                .DistinctBy(static each => each.Lantern.Owner)
                .Take(LanternRules.MaxVisible)
                .Select(static each => each.Lantern)
        );
        return new S_FESTIVE_LANTERN_REFRESH { LanternRefreshCount = data.Refreshed, LanternInfo = { Hanging(player) } };
    }

    private static S_FESTIVE_LANTERN_LIKE LikeLantern(Player player, C_FESTIVE_LANTERN_LIKE request)
    {
        var (owner, lantern, look) = Visit(player, request.LampHolderUserId, request.ReleaseId);
        // BlessedAt is both the time and the flag: 0 means not blessed yet. WroteAt works the same
        // way for notes, so one look can carry one blessing and one note.
        Refused.Unless(look.BlessedAt == 0, Refusal.NotNow, "The player has already blessed this lantern.");
        // Set before the reply is built, so that LikeNum includes this blessing.
        look.BlessedAt = World.Now;
        PushNews(owner, lantern);
        player.ReportDeed(Condition.Blessed);
        return new S_FESTIVE_LANTERN_LIKE
        {
            Resource = GiveThanks(player, Settings.Bless),
            LikeNum = LooksAt(owner, lantern).Count(static each => each.BlessedAt > 0),
            LampHolderUserId = owner.UserId,
            ReleaseId = lantern.Id,
        };
    }

    private static S_FESTIVE_LANTERN_MESSAGE WriteMessage(Player player, C_FESTIVE_LANTERN_MESSAGE request)
    {
        var (owner, lantern, look) = Visit(player, request.LampHolderUserId, request.ReleaseId);
        Refused.Unless(look.WroteAt == 0, Refusal.NotNow, "The player has already left a note on this lantern.");
        // A refused text throws before WroteAt is set, so the player can try again with another
        // one.
        look.Text = RequireValidText(player, request.Message);
        look.WroteAt = World.Now;
        PushNews(owner, lantern);
        return new S_FESTIVE_LANTERN_MESSAGE
        {
            Resource = GiveThanks(player, Settings.Note),
            Message = look.Text,
            TaleNum = LooksAt(owner, lantern).Count(static each => each.WroteAt > 0),
            LampHolderUserId = owner.UserId,
            ReleaseId = lantern.Id,
        };
    }

    private static S_FESTIVE_LANTERN_SINGLE_INFO GetLantern(Player player, C_FESTIVE_LANTERN_SINGLE_INFO request)
    {
        var owner = PublicProfile.GetPlayer(player, request.LampHolderUserId);
        var lantern = Get(owner, request.ReleaseId);
        // Only the first look at a lantern of somebody else counts. Read is one of the conditions
        // in UnlockNewKinds, but nothing is unlocked here; that happens when UnlockNewKinds next
        // runs, for example in GiveThanks.
        if (owner != player && !HasRead(player, lantern))
        {
            // Comes before Show, so that SeenNum includes this visit.
            AddLook(player, owner, lantern);
            player.Get<LanternsData>().Read++;
        }

        return new S_FESTIVE_LANTERN_SINGLE_INFO { LanternSingleInfo = Show(owner, lantern, player) };
    }

    private static S_FESTIVE_LANTERN_PAGING GetMessages(Player player, C_FESTIVE_LANTERN_PAGING request)
    {
        var owner = player.People.Peek(PublicProfile.GetPlayer(player, request.LampHolderUserId).UserId);
        var lantern = Get(owner, request.ReleaseId);
        // Pages start at 1, and 0 or less is read as 1. A page past the end isn't refused: its
        // list is empty, but the totals are still filled in.
        int page = Math.Max(1, request.Page);
        var reply = new S_FESTIVE_LANTERN_PAGING
        {
            LampHolderUserId = owner.UserId,
            ReleaseId = lantern.Id,
            Type = request.Type,
        };
        // A type other than Notes is answered with blessings.
        if (request.Type == LanternRules.Notes)
        {
            reply.MessageData = NotesOf(LooksAt(owner, lantern), player, page);
        }
        else
        {
            reply.LikeData = BlessingsOf(LooksAt(owner, lantern), player, page);
        }

        return reply;
    }

    /// <summary>
    /// Checks both directions, since a block by one side is enough to hide the lanterns of each
    /// from the other.
    /// </summary>
    private static bool IsEitherBlocked(Player player, Player other) =>
        Friends.IsBlocked(player, other.UserId) || Friends.IsBlocked(other, player.UserId);

    /// <summary>
    /// A look left by Visit counts as well, so blessing a lantern without opening it also marks it
    /// as read.
    /// </summary>
    private static bool HasRead(Player player, LanternData lantern) => lantern.Looks.Any(look => look.UserId == player.UserId);

    private static IEnumerable<FESTIVE_LANTERN_INFO> Hanging(Player player)
    {
        var hanging = player.Get<LanternsData>().Hanging;
        // Position is the place in the stored list, not in the reply. If the second of three
        // lanterns has landed, the other two keep positions 1 and 3.
        for (int i = 0; i < hanging.Count; i++)
        {
            var owner = player.People.Peek(hanging[i].Owner);
            if (!IsEitherBlocked(player, owner) && FlyingOf(owner).FirstOrDefault(each => each.Id == hanging[i].Id) is { } lantern)
            {
                var shown = Show(owner, lantern, player);
                shown.Position = i + 1;
                yield return shown;
            }
        }
    }

    private static IEnumerable<LanternData> FlyingOf(Player owner)
    {
        // OfNeighbour only supplies the ids here. Find then prefers the saved copy, which has the
        // looks of players; using the computed lantern directly would make HasRead miss them. Find
        // can't return null for these ids, because it falls back to OfNeighbour itself.
        var lanterns = Neighbours.Contains(owner.UserId)
            ? OfNeighbour(owner.UserId).Select(lantern => Find(owner, lantern.Id)!)
            : owner.Get<LanternsData>().Lanterns;
        // The start of the window matters for neighbours: their lantern for this evening is
        // already computed in the morning, with a time that is still ahead. The end is exclusive,
        // matching the landing check in SimulateLanterns.
        return lanterns.Where(static lantern =>
            lantern.Status == LanternRules.Flying && lantern.At <= World.Now && World.Now < lantern.At + FliesFor
        );
    }

    // Neighbours release a lantern every evening.
    private static IEnumerable<LanternData> OfNeighbour(int id)
    {
        var hours = World.Rows<SocialNumbers>()[0].LanternHours;
        // Yesterday is included because a lantern released late in the evening can still be in the
        // air after midnight.
        for (int day = World.Today - 1; day <= World.Today; day++)
        {
            // The seed depends on neighbour and day alone, so each call yields the same lantern.
            // The order of the draws is part of that: the text is drawn first and the time second,
            // and swapping them would change both.
            var dice = Neighbours.SeededRandom(id, day);
            // The text number is 1 or 2, as the upper bound of Next is exclusive. The hours may
            // span midnight: from 20 to 2 gives (2 - 20 + 24) % 24 = 6, so the release falls
            // within the six hours after 20:00. Equal hours give a span of 0, and the release is
            // exactly on the hour.
            yield return new LanternData
            {
                Id = $"{id}-{day}",
                Kind = World.Rows<PaceRow>().First(row => row.ID == id).Lantern,
                Text = $"Lantern/Wish/{id}/{dice.Next(1, 3)}",
                At = World.StartOf(day) + hours[0] * World.Hour + dice.Next((hours[1] - hours[0] + 24) % 24 * World.Hour),
            };
        }
    }

    private static (Player Owner, LanternData Lantern, LookData Look) Visit(Player player, int ownerId, string id)
    {
        var owner = PublicProfile.GetPlayer(player, ownerId);
        var lantern = Get(owner, id);
        // Both checks come before AddLook, so a refused visit leaves no look on the lantern.
        Refused.Unless(
            owner != player && !IsEitherBlocked(player, owner),
            Refusal.Mismatch,
            "Players can only bless and answer lanterns of others, and not if one has blocked the other."
        );
        // Status alone isn't enough, because it changes to Landed only when SimulateLanterns runs
        // for the owner, which may be later than the end of the flight.
        Refused.Unless(
            lantern.Status == LanternRules.Flying && World.Now < lantern.At + FliesFor,
            Refusal.NotNow,
            "The lantern is no longer in the air."
        );
        // Reuses the look of an earlier visit, so that blessing and note end up in the same entry
        // and their checks for 0 can find it.
        return (owner, lantern, lantern.Looks.FirstOrDefault(look => look.UserId == player.UserId) ?? AddLook(player, owner, lantern));
    }

    // Records that the player has looked at a lantern. Lanterns of neighbours are only saved once somebody has looked at them.
    private static LookData AddLook(Player player, Player owner, LanternData lantern)
    {
        var look = new LookData { UserId = player.UserId, At = World.Now };
        lantern.Looks.Add(look);
        var kept = owner.Get<LanternsData>().Lanterns;
        // A player's own lantern and a neighbour's saved one come from this list already. Only a
        // lantern just computed by OfNeighbour is missing, and without being added it would be
        // lost with its looks after this request.
        if (!kept.Contains(lantern))
        {
            kept.Add(lantern);
            while (kept.Count > c_MaxNeighbourLanterns)
            {
                // Drops the lantern that was saved first, along with the looks on it.
                kept.RemoveAt(0);
            }
        }

        return look;
    }

    // Rewards the player for blessing or answering a lantern, some times a day.
    private static RESOURCE GiveThanks(Player player, List<Goods> goods)
    {
        var data = player.Get<LanternsData>();
        var resource = new RESOURCE();
        // The counter is reset on the first thanks of a new day, so no timer is needed at
        // midnight.
        if (player.IsDayOver(data.ThankedDay))
        {
            data.Thanked = 0;
            data.ThankedDay = player.Today;
        }

        // Blessings and notes share this limit. Beyond it they still work, but the goods are left
        // out of the resource.
        if (data.Thanked < Settings.ThanksPerDay)
        {
            data.Thanked++;
            goods.ForEach(each => player.Give(each.ID, each.Count, resource));
        }

        // Runs even when the daily limit is used up, because lanterns read since the last check
        // may have met a condition.
        UnlockNewKinds(data, resource);
        return resource;
    }

    // When each neighbour looks at a lantern, and whether they bless it or leave a note. These times can be in the future.
    private static IEnumerable<LookData> LooksOfNeighbours(int owner, LanternData lantern)
    {
        foreach (int id in Neighbours.Ids.Where(id => id != owner))
        {
            // The release time is part of the seed, so lantern.At must stay fixed during the
            // flight; another value would give other looks.
            var dice = Neighbours.SeededRandom(owner, lantern.At, id);
            // A neighbour looks some time after they are next online following the release, not at
            // the release itself.
            int at =
                Neighbours.NextOnline(id, lantern.At) + Neighbours.RandomInRange(World.Rows<SocialNumbers>()[0].BlessAfter, lantern.At, id);
            // A look that would come at or after the landing is dropped. ScheduleNextEvent relies
            // on this: no look lies beyond the end of the flight.
            if (at < lantern.At + FliesFor)
            {
                yield return new LookData
                {
                    UserId = id,
                    At = at,
                    BlessedAt = dice.NextSingle() < c_BlessChance ? at : 0,
                    WroteAt = dice.NextSingle() < c_WriteChance ? at : 0,
                };
            }
        }
    }

    /// <summary>Who has looked at a lantern, the latest first.</summary>
    private static LookData[] LooksAt(Player owner, LanternData lantern) =>
        [
            .. lantern
                .Looks.Concat(
                    LooksOfNeighbours(owner.UserId, lantern).Where(look => look.At <= World.Now && !Friends.IsBlocked(owner, look.UserId))
                )
                .OrderByDescending(static look => look.At),
        ];

    private static FESTIVE_LANTERN_INFO Show(Player owner, LanternData lantern, Player to)
    {
        var shown = PublicProfile.Fill(new FESTIVE_LANTERN_INFO(), owner, to);
        // Taken from the stored looks, as the viewer is a player and those of neighbours are
        // computed.
        var own = lantern.Looks.FirstOrDefault(look => look.UserId == to.UserId);
        // Computed once and used for both lists and SeenNum, so that the numbers belong together.
        // SeenNum includes those who only looked.
        var looks = LooksAt(owner, lantern);
        var notes = NotesOf(looks, to, 1);
        var blessings = BlessingsOf(looks, to, 1);
        shown.LampHolderUserId = owner.UserId;
        shown.ReleaseId = lantern.Id;
        shown.ConfigId = lantern.Kind;
        shown.CreateAt = World.CapAtNow(lantern.At);
        shown.SeenNum = looks.Length;
        shown.TaleNum = notes.Total;
        shown.LikeNum = blessings.Total;
        shown.MessageData = notes;
        shown.LikeData = blessings;
        shown.IsLike = own?.BlessedAt > 0 ? c_Yes : 0;
        shown.IsMessage = own?.WroteAt > 0 ? c_Yes : 0;
        // The wish of a neighbour is a text key, which is resolved for the viewer. That of a
        // player is shown as written.
        shown.Content = Neighbours.Contains(owner.UserId) ? to.Text(lantern.Text) : lantern.Text;
        return shown;
    }

    private static MESSAGE_DATA NotesOf(LookData[] looks, Player to, int page)
    {
        int size = World.Rows<SocialNumbers>()[0].NotesOnPage;
        // Filtering keeps the order of LooksAt, so the notes are sorted by when their authors
        // looked, not by when they wrote.
        var all = looks.Where(static look => look.WroteAt > 0).ToArray();
        // TotalPages rounds up: 21 notes with 10 on a page give (21 + 9) / 10 = 3 pages, the last
        // with one note. Without notes it is 0, and page 1 is an empty list.
        return new MESSAGE_DATA
        {
            Total = all.Length,
            PageSize = size,
            Page = page,
            TotalPages = (all.Length + size - 1) / size,
            ReleaseMessageList =
            {
                all.Chunk(size)
                    .ElementAtOrDefault(page - 1)
                    ?.Select(look =>
                    {
                        var shown = PublicProfile.Fill(new RELEASE_MESSAGE_LIST(), to.People.Peek(look.UserId), to);
                        shown.MessageUserId = look.UserId;
                        shown.MessageCreateAt = World.CapAtNow(look.WroteAt);
                        // Neighbours have one note each, found by their id, since their computed
                        // looks carry no text.
                        shown.MessageContent = Neighbours.Contains(look.UserId) ? to.Text($"Lantern/Note/{look.UserId}") : look.Text;
                        return shown;
                    })
                    ?? [],
            },
        };
    }

    private static LIKE_DATA BlessingsOf(LookData[] looks, Player to, int page)
    {
        // Blessings use the page size of the notes and the same paging as NotesOf, so a change to
        // the paging belongs in both.
        int size = World.Rows<SocialNumbers>()[0].NotesOnPage;
        var all = looks.Where(static look => look.BlessedAt > 0).ToArray();
        return new LIKE_DATA
        {
            Total = all.Length,
            PageSize = size,
            Page = page,
            TotalPages = (all.Length + size - 1) / size,
            ReleaseLikeList =
            {
                all.Chunk(size)
                    .ElementAtOrDefault(page - 1)
                    ?.Select(look =>
                    {
                        var shown = PublicProfile.Fill(new RELEASE_LIKE_LIST(), to.People.Peek(look.UserId), to);
                        shown.LikeUserId = look.UserId;
                        shown.LikeCreateAt = World.CapAtNow(look.BlessedAt);
                        return shown;
                    })
                    ?? [],
            },
        };
    }
}
