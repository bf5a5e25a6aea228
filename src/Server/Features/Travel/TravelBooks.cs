/*
 * Keeps what travel leaves behind for a player and pays the rewards that follow from it. The
 * constructor wires client requests to handlers and registers travel measures that conditions
 * elsewhere can be checked against. GivePostcard and RecordFinds fill the stored cards and area
 * records, and the claim handlers then check those records, mark the reward as claimed and pay it.
 * An area needs a record from RecordFinds before its progress or find rewards can be claimed.
 * Everything works on the player's single TravelData, which is changed in place. Requests whose
 * checks fail end in a Refused with a reason.
 */
using GameExpand;

namespace Vantry.Server;

/// <summary>The lasting results of journeys: postcards, explored areas, the diary, and the player's travel level.</summary>
internal sealed class TravelBooks : Feature
{
    /// <summary>
    /// The two values of request.Type that OpenPlace accepts; its check refuses other values.
    /// </summary>
    private const int c_OpenPlace = 1;
    private const int c_ExplorePlace = 2;
    private const int c_Percent = 100;

    public TravelBooks()
    {
        OnQuery<C_USER_TRAVEL_CARD_INFO, S_USER_TRAVEL_CARD_INFO>(
            static (player, _) => new S_USER_TRAVEL_CARD_INFO { CardIds = { Data(player).Cards } }
        );
        OnQuery<C_USER_TRAVEL_AREA_LIST, S_USER_TRAVEL_AREA_LIST>(
            static (player, _) => new S_USER_TRAVEL_AREA_LIST { AreaList = { Data(player).Areas } }
        );
        OnQuery<C_USER_TRAVEL_LOG_LIST, S_USER_TRAVEL_LOG_LIST>(
            static (player, _) => new S_USER_TRAVEL_LOG_LIST { List = { Data(player).Past } }
        );
        OnCommand<C_USER_TRAVEL_GET_CARD_PROGRESS_REWARD, S_USER_TRAVEL_GET_CARD_PROGRESS_REWARD>(OpenParcel);
        OnCommand<C_USER_TRAVEL_PROGRESS_REWARD, S_USER_TRAVEL_PROGRESS_REWARD>(RewardProgress);
        OnCommand<C_USER_TRAVEL_ITEM_UNLOCK_REWARD, S_USER_TRAVEL_ITEM_UNLOCK_REWARD>(RewardFind);
        OnCommand<C_USER_TRAVEL_UP_LEVEL, S_USER_TRAVEL_UP_LEVEL>(LevelUp);
        OnCommand<C_USER_TRAVEL_GUIDE_ELF_CAPACITY, S_USER_TRAVEL_GUIDE_ELF_CAPACITY>(WakeFirstTravellers);
        OnCommand<C_GM_UNLOCK_TRAVEL_DESTINATION, S_GM_UNLOCK_TRAVEL_DESTINATION>(OpenPlace);
        OnCommand<C_GM_SAVE_TRAVEL_LEVEL, S_GM_SAVE_TRAVEL_LEVEL>(
            static (player, request) =>
            {
                Refused.Unless(
                    World.IsDebug && World.Tables.DTTravelLevel.GetOrDefault(request.Level) != null,
                    Refusal.NotNow,
                    $"This server isn't for tests, or there is no travel level {request.Level}."
                );
                // Sets the level directly: unlike LevelUp, nothing is paid, no conditions are
                // checked and no deed is reported. The level must have a table row, because
                // LevelUp later reads the row of the current level.
                Data(player).Level = request.Level;
                return new S_GM_SAVE_TRAVEL_LEVEL { Level = request.Level };
            }
        );
        Conditions.AddMeasure(Condition.Travel, static (player, _) => Data(player).Journeys);
        Conditions.AddMeasure(Condition.TravelLevel, static (player, _) => Travel.LevelOf(player));
        Conditions.AddMeasure(Condition.Postcard, static (player, _) => Data(player).Cards.Count);
        // Measures progress in whole percent, so 1 find of 3 counts as 33. The small addition
        // keeps a float that lands just under a whole number from being cut down to the percent
        // below. An area id that isn't in the table measures 0.
        Conditions.AddMeasure(
            Condition.DestinationProgress,
            static (player, asked) =>
                World.Tables.DTTravelArea.GetOrDefault(asked.GetConditionParamA) is { } area
                    ? (int)(ProgressOf(player, area) * c_Percent + 0.001f)
                    : 0
        );
    }

    /// <summary>
    /// Draws a postcard of the place's set; those with more stars are rarer. One that the player already has is replaced by stamps. The first card of each day
    /// is a new one, as long as there are any.
    /// </summary>
    public static void GivePostcard(Player player, DRTravelDestination place, S_USER_TRAVEL_END reply)
    {
        // Without a row of odds the journey brings no card, and the reply's card fields stay
        // untouched.
        if (World.Tables.DTPostcardProbability.GetOrDefault(place.PostCardReward) is not { } drop)
        {
            return;
        }

        // Indexed by star minus one, so a three-star card takes weights[2].
        int[] weights = [drop.Star1, drop.Star2, drop.Star3, drop.Star4, drop.Star5];
        var data = Data(player);
        var cards = data.Cards;
        var set = World.Tables.DTPostcard.DataList.FindAll(card => card.PostCardGroup == drop.PostCardGroup);
        if (set.Count == 0)
        {
            return;
        }

        // Replacing the set also changes what Draw picks from, since it captures this variable.
        // The cards may then come from another set or area, but the weights remain those of this
        // place. If no new card is left, the place's own set stays in use.
        if (player.IsDayOver(data.NewCardOn))
        {
            set = NewCardsNear(place, set, cards) ?? set;
        }

        var card = Draw();
        // A card that the player has gets one second draw, and that result stands even if it is a
        // repeat too. If half of the draws would be repeats, only a quarter end as one.
        if (cards.Contains(card.CardID))
        {
            card = Draw();
        }

        reply.AddCardId = card.CardID;
        reply.CardIsRepeat = cards.Contains(card.CardID);
        if (!reply.CardIsRepeat)
        {
            cards.Add(card.CardID);
            // The day is marked only when a card is really new, so a repeat doesn't use up the
            // day's new card.
            data.NewCardOn = player.Today;
            player.ReportDeed(Condition.Postcard, card.CardID);
            return;
        }

        reply.Resource2 = new RESOURCE();
        player.Give((int)CurrencyType.PostcardPoints, StampsFor(card), reply.Resource2);

        // Picks the star first and then a card evenly within it, so adding more two-star cards
        // doesn't make two stars likelier. Only stars that occur in the set are weighed: with just
        // one-star and three-star cards, Star1 and Star3 decide. Stars outside 1 to 5 use the
        // nearest weight.
        DRPostcard Draw()
        {
            IGrouping<int, DRPostcard>[] cardsByStar = [.. set.GroupBy(static card => card.Star)];
            int index = Chance.PickIndex(cardsByStar, group => weights[Math.Clamp(group.Key, 1, weights.Length) - 1]);
            DRPostcard[] candidates = [.. cardsByStar[index]];
            return candidates[Random.Shared.Next(candidates.Length)];
        }
    }

    // Cards that the player doesn't have yet: those of the place's set; if there are none left, of its area; and then of the next area. Null if there are none.
    private static List<DRPostcard>? NewCardsNear(DRTravelDestination place, List<DRPostcard> set, ICollection<int> cards) =>
        World
            .Tables.DTPostcard.DataList.Where(card =>
                !cards.Contains(card.CardID)
                && (card.TravelArea == place.Area || !World.Tables.DTTravelArea.Get(card.TravelArea).DestinationType)
            )
            .GroupBy(card =>
                set.Contains(card) ? 0
                : card.TravelArea == place.Area ? 1
                : 1 + card.TravelArea
            )
            .MinBy(static group => group.Key)
            ?.ToList();

    /// <summary>
    /// Converts a repeated card to stamps by its star, read as in Draw: three stars take the third
    /// constant, and a star outside 1 to 5 takes the nearest one.
    /// </summary>
    private static int StampsFor(DRPostcard card)
    {
        var constants = World.Tables.DTGlobalConstant.Data;
        int[] stampsByStar =
        [
            constants.OneStarPostcardPoints,
            constants.TwoStarPostcardPoints,
            constants.ThreeStarPostcardPoints,
            constants.FourStarPostcardPoints,
            constants.FiveStarPostcardPoints,
        ];
        return stampsByStar[Math.Clamp(card.Star, 1, stampsByStar.Length) - 1];
    }

    /// <summary>Records what was found in an area for the first time, and returns it.</summary>
    public static List<int> RecordFinds(Player player, DRTravelDestination place, IReadOnlyCollection<int> found)
    {
        var area = World.Tables.DTTravelArea.Get(place.Area);
        // The record is created even if nothing turns out to be new, and its presence is what
        // RecordOf asks for when a reward is claimed.
        var record = Data(player).Areas.FirstOrDefault(each => each.AreaId == area.ID);
        if (record == null)
        {
            record = new USER_TRAVEL_AREA { AreaId = area.ID };
            Data(player).Areas.Add(record);
        }

        // Journeys to other areas bring postcards of this one, too.
        List<int> fresh =
        [
            .. ThingsOf(area).Where(id => found.Contains(id) || Data(player).Cards.Contains(id)).Except(record.CollectRewards),
        ];
        // CollectRewards holds the ids that were found, not claimed rewards. It must stay free of
        // duplicates, because ProgressOf uses its count; Except above drops both ids already
        // recorded and repeats.
        record.CollectRewards.AddRange(fresh);
        // Finds without a prize are entered as claimed at once, so RewardFind refuses them later
        // instead of paying 0 diamonds.
        record.ItemUnlockReward.AddRange(fresh.Where(static id => PrizeOf(id) == 0));
        return fresh;
    }

    private static TravelData Data(Player player) => player.Get<TravelData>();

    /// <summary>
    /// An id listed in several groups comes out once, so it can't count twice towards the area's
    /// progress.
    /// </summary>
    private static IEnumerable<int> ThingsOf(DRTravelArea area) =>
        (
            (List<int>[])
                [
                    area.ExplorationRateGroup1ConfigIds,
                    area.ExplorationRateGroup2ConfigIds,
                    area.ExplorationRateGroup3ConfigIds,
                    area.ExplorationRateGroup4ConfigIds,
                ]
        )
            .SelectMany(static group => group)
            .Distinct();

    /// <summary>
    /// Returns a share rather than a percentage: 3 finds of a total of 12 give 0.25. The cast
    /// prevents integer division, which would turn that into 0. An area with a total of 0, or
    /// without a record, has no progress.
    /// </summary>
    private static float ProgressOf(Player player, DRTravelArea area) =>
        area.TotalExplorationCount == 0
            ? 0
            : (float)(Data(player).Areas.FirstOrDefault(each => each.AreaId == area.ID)?.CollectRewards.Count ?? 0)
                / area.TotalExplorationCount;

    /// <summary>
    /// Looks up an existing record and never creates one. Callers run it before they use the
    /// requested area id elsewhere, so an area without finds is refused first.
    /// </summary>
    private static USER_TRAVEL_AREA RecordOf(Player player, int areaId) =>
        Data(player).Areas.FirstOrDefault(each => each.AreaId == areaId)
        ?? throw new Refused(Refusal.Mismatch, $"The player has found nothing in area {areaId} yet.");

    /// <summary>
    /// Pays a set's reward once, when the player has each card of the set. The null check has to
    /// come first, because the other checks read the group from the row.
    /// </summary>
    private static S_USER_TRAVEL_GET_CARD_PROGRESS_REWARD OpenParcel(Player player, C_USER_TRAVEL_GET_CARD_PROGRESS_REWARD request)
    {
        var data = Data(player);
        var set = World.Tables.DTPostcardGroup.GetOrDefault(request.PostCardGroupId);
        Refused.Unless(
            set != null
                && !data.OpenedSets.Contains(set.PostCardGroup)
                && World
                    .Tables.DTPostcard.DataList.Where(card => card.PostCardGroup == set.PostCardGroup)
                    .All(card => data.Cards.Contains(card.CardID)),
            Refusal.Condition,
            $"The set of postcards {request.PostCardGroupId} isn't complete, or its reward was claimed."
        );
        data.OpenedSets.Add(set!.PostCardGroup);
        var reply = new S_USER_TRAVEL_GET_CARD_PROGRESS_REWARD { PostCardGroupId = set.PostCardGroup, Resource = new RESOURCE() };
        player.Give(set.ProgressReward, 1, reply.Resource);
        return reply;
    }

    private static S_USER_TRAVEL_PROGRESS_REWARD RewardProgress(Player player, C_USER_TRAVEL_PROGRESS_REWARD request)
    {
        // Ids of records come from the area table through RecordFinds, so the lookup below can use
        // Get without a check for a missing row.
        var record = RecordOf(player, request.AreaId);
        var area = World.Tables.DTTravelArea.Get(request.AreaId);
        var steps = TravelRules.ProgressSteps;
        // IndexId counts from 1, and its range is checked before it is used as an index. The steps
        // are compared with ProgressOf, so they are shares: a step of 0.5 is reached with 6 finds
        // of 12.
        Refused.Unless(
            request.IndexId >= 1
                && request.IndexId <= steps.Count
                && !record.ProcessReward.Contains(request.IndexId)
                && ProgressOf(player, area) >= steps[request.IndexId - 1],
            Refusal.Condition,
            $"Reward {request.IndexId} of area {area.ID} isn't reached, or was claimed."
        );
        record.ProcessReward.Add(request.IndexId);
        // One entry for each step, in the same order. ProgressSteps must not grow beyond these
        // three, or a valid IndexId would run past the end.
        ItemNumGroup?[] rewards = [area.ProgressReward1, area.ProgressReward2, area.ProgressReward3];
        var reply = new S_USER_TRAVEL_PROGRESS_REWARD
        {
            AreaId = area.ID,
            IndexId = request.IndexId,
            Resource = new RESOURCE(),
        };
        player.Give(rewards[request.IndexId - 1]?.ID ?? 0, 1, reply.Resource);
        return reply;
    }

    /// <summary>
    /// Pays the diamonds for one find. The id must be among the finds in CollectRewards and not yet
    /// among the claimed ones in ItemUnlockReward, where it is entered before the payment.
    /// </summary>
    private static S_USER_TRAVEL_ITEM_UNLOCK_REWARD RewardFind(Player player, C_USER_TRAVEL_ITEM_UNLOCK_REWARD request)
    {
        var record = RecordOf(player, request.AreaId);
        Refused.Unless(
            record.CollectRewards.Contains(request.ConfigId) && !record.ItemUnlockReward.Contains(request.ConfigId),
            Refusal.Condition,
            $"{request.ConfigId} wasn't found, or its reward was claimed."
        );
        record.ItemUnlockReward.Add(request.ConfigId);
        var reply = new S_USER_TRAVEL_ITEM_UNLOCK_REWARD
        {
            AreaId = request.AreaId,
            ConfigId = request.ConfigId,
            Resource = new RESOURCE(),
        };
        player.Give((int)CurrencyType.Diamond, PrizeOf(request.ConfigId), reply.Resource);
        return reply;
    }

    /// <summary>
    /// A thing is looked up as a postcard first and as a home item only if there is no such
    /// postcard. An id in neither table is worth 0, which RecordFinds treats as nothing to claim.
    /// </summary>
    private static int PrizeOf(int thing) =>
        World.Tables.DTPostcard.GetOrDefault(thing)?.HandbookDiamond
        ?? World.Tables.DTHomeItemDef.GetOrDefault(thing)?.HandbookDiamond
        ?? 0;

    private static S_USER_TRAVEL_UP_LEVEL LevelUp(Player player, C_USER_TRAVEL_UP_LEVEL request)
    {
        int level = Travel.LevelOf(player);
        // The row of the current level holds the conditions and the price for leaving it: going
        // from 4 to 5 uses row 4. At the last level there is no next row, so the request is
        // refused.
        var row = World.Tables.DTTravelLevel.Get(level);
        Refused.Unless(
            World.Tables.DTTravelLevel.GetOrDefault(level + 1) != null
                && row.LvUpCondition.All(condition => Conditions.IsMet(player, condition)),
            Refusal.Condition,
            $"There is no travel level {level + 1}, or its conditions aren't met."
        );
        var reply = new S_USER_TRAVEL_UP_LEVEL { Resource = new RESOURCE() };
        player.Pay(CurrencyType.Gold, row.ConsumedCoin, reply.Resource);
        // The reward group serves as a price list here: the entries of all its draws are paid
        // together. A level without such a group costs only gold.
        foreach (var price in World.Tables.DTRewardGroup.GetOrDefault(row.ConsumedItem)?.RewardList.SelectMany(static draw => draw) ?? [])
        {
            Bag.Pay(player, price.ID, price.Num, reply.Resource);
        }

        reply.Level = level + 1;
        // The level is stored after both kinds of payment and before the deed is reported, so
        // whatever reads it in response to the deed sees the new one.
        Data(player).Level = reply.Level;
        player.ReportDeed(Condition.TravelLevel);
        return reply;
    }

    /// <summary>Wakes tired elves until there are enough for a journey, because a task asks for one.</summary>
    public static void WakeTravellers(Player player, RESOURCE resource)
    {
        // Only as many are woken as are missing: if 3 are needed and 1 is ready, 2 are taken, and
        // none if enough are ready. Elves with some capacity left aren't candidates. The array
        // fixes the choice before the loop, since restoring capacity changes the value that the
        // filter tests.
        foreach (
            var elf in player
                .Data.Elfs.Where(elf =>
                    Elves.IsFree(elf) && elf.Capacity == 0 && !World.Tables.DTElfConfig.Get(elf.ConfigId ?? 0).TravelUnenable
                )
                .Take(TravelRules.MinElves - ReadyElfCount(player))
                .ToArray()
        )
        {
            ElfHomes.RestoreCapacity(player, elf, resource);
        }
    }

    private static int ReadyElfCount(Player player) => player.Data.Elfs.Count(Travel.CanSetOut);

    // A guide leads to the first journey, so tired elves must not prevent it.
    private static S_USER_TRAVEL_GUIDE_ELF_CAPACITY WakeFirstTravellers(Player player, C_USER_TRAVEL_GUIDE_ELF_CAPACITY request)
    {
        var data = Data(player);
        // The player must have no journey behind them and none under way. Ready and requested
        // elves together may not exceed the minimum: with 1 ready and 3 needed, at most 2 ids
        // pass. An id sent twice counts twice here, though it is woken once below.
        Refused.Unless(
            data is { Journeys: 0, Journey: null }
                && player.IsDayOver(data.WokenOn)
                && Conditions.IsOpen(player, GameFunctionType.Travel)
                && ReadyElfCount(player) + request.ElfIds.Count <= TravelRules.MinElves,
            Refusal.NotNow,
            $"Elves are woken once a day for a first journey, and only {TravelRules.MinElves}."
        );
        data.WokenOn = player.Today;
        var reply = new S_USER_TRAVEL_GUIDE_ELF_CAPACITY();
        foreach (string id in request.ElfIds.Distinct())
        {
            var elf = Elves.Get(player, id);
            // The resource is a throwaway, because this reply reports the elves themselves.
            ElfHomes.RestoreCapacity(player, elf, new RESOURCE());
            reply.Elfs.Add(elf);
        }

        return reply;
    }

    private static S_GM_UNLOCK_TRAVEL_DESTINATION OpenPlace(Player player, C_GM_UNLOCK_TRAVEL_DESTINATION request)
    {
        var place = World.Tables.DTTravelDestination.GetOrDefault(request.DestinationId);
        // The "or" joins two patterns for the type, not two conditions, so the checks for a test
        // server and an existing place apply to both types.
        Refused.Unless(
            World.IsDebug && place != null && request.Type is c_OpenPlace or c_ExplorePlace,
            Refusal.NotNow,
            $"This server isn't for tests, or there is no place {request.DestinationId}."
        );
        if (request.Type == c_OpenPlace)
        {
            // Opens the place by handing out cards until the player has as many as it asks for:
            // with 5 needed and 3 owned, the first 2 missing cards of the table are added. If the
            // player has enough, Take gets 0 or less and adds none.
            var cards = Data(player).Cards;
            int needed = place!.PostCardCondition.FirstOrDefault()?.C ?? 0;
            cards.AddRange(
                World.Tables.DTPostcard.DataList.Select(static card => card.CardID).Except(cards).Take(needed - cards.Count).ToArray()
            );
        }
        else
        {
            // Records everything in the place's whole area as found, so its progress and find
            // rewards can then be claimed in the usual way.
            RecordFinds(player, place!, [.. ThingsOf(World.Tables.DTTravelArea.Get(place!.Area))]);
        }

        return new S_GM_UNLOCK_TRAVEL_DESTINATION { DestinationId = place!.ID };
    }
}
