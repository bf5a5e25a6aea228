/*
 * Leads a player's elves through a journey, whose state is the Journey in TravelData. Start checks
 * and takes the payment and creates it. Each TakeStep uses energy or a free step and draws an
 * event, whose id stays in WaitingId and blocks further steps until ResolveEvent clears it.
 * TakeStep settles some kinds of event itself; Choose, FinishGame, Duel and Spin answer the
 * others. Duel and Spin pay at once and note it in Paid, while TakeStep and FinishGame collect
 * rewards in Earned, which End gives out before it closes the journey.
 */
using GameExpand;

namespace Vantry.Server;

/// <summary>Journeys: their start, the events on the way, and what they bring. Their lasting results are in <see cref="TravelBooks"/>.</summary>
internal sealed class Travel : Feature
{
    /// <summary>
    /// The Action of an elf on a journey. Start sets it and End resets it to idle.
    /// </summary>
    public const int Travelling = 2;
    private const int c_OrdinaryJourney = 1;
    /// <summary>
    /// The client has to name the type that fits the area. A special journey costs a
    /// TravelDirectTicket instead of a TravelTicket.
    /// </summary>
    private const int c_SpecialJourney = 2;
    private const int c_MaxPastJourneys = 20;
    /// <summary>
    /// Steps 5, 10, 15 and so on each bring a free step.
    /// </summary>
    private const int c_StepsForFreeStep = 5;

    public Travel()
    {
        OnQuery<C_USER_TRAVEL_INFO, S_USER_TRAVEL_INFO>(static (player, _) => Describe(player));
        OnCommand<C_USER_TRAVEL_START, S_USER_TRAVEL_START>(Start);
        OnCommand<C_USER_TRAVEL_GO, S_USER_TRAVEL_GO>(TakeStep);
        OnCommand<C_USER_TRAVEL_EVENT_CHOICES, S_USER_TRAVEL_EVENT_CHOICES>(Choose);
        OnCommand<C_USER_TRAVEL_EVENT_GAME_FINISH, S_USER_TRAVEL_EVENT_GAME_FINISH>(FinishGame);
        OnCommand<C_USER_TRAVEL_EVENT_SPECIAL_CHALLENGE, S_USER_TRAVEL_EVENT_SPECIAL_CHALLENGE>(Duel);
        OnCommand<C_USER_TRAVEL_EVENT_TRUNTABLE, S_USER_TRAVEL_EVENT_TRUNTABLE>(Spin);
        OnCommand<C_USER_TRAVEL_END, S_USER_TRAVEL_END>(End);
        // Free steps belong to the current journey, and are lost at its end.
        OnGive(
            CurrencyType.TravelSpecialTicket,
            static (player, id, count, resource) =>
            {
                // Free steps are kept with the journey's data instead of as a currency. A negative
                // count takes some away, but not below 0.
                var data = player.Get<TravelData>();
                data.FreeSteps = Math.Max(0, data.FreeSteps + count);
                resource.ChangeProps.Add(new PROP { PropId = id, Quantity = count });
            }
        );
        // The time is 0 while travel is closed. After that it follows from TicketsOn, the day of
        // the last handout.
        Schedule(
            static player =>
                !Conditions.IsOpen(player, GameFunctionType.Travel) ? 0 : player.NextDailyTime(player.Get<TravelData>().TicketsOn),
            HandOutTickets
        );
    }

    private static S_USER_TRAVEL_EVENT_CHOICES Choose(Player player, C_USER_TRAVEL_EVENT_CHOICES request)
    {
        // ResolveEvent only checks the kind of event, so the range of the choice has to be checked
        // here.
        Refused.Unless(request.Choice is >= 1 and <= 3, Refusal.Mismatch, $"There is no choice {request.Choice}.");
        var log = ResolveEvent(player, request.Choice, false, TravelEventType.Choice);
        return new S_USER_TRAVEL_EVENT_CHOICES
        {
            AddKnowledge = log.AddKnowledge,
            AddSpecialty = log.AddSpecialty,
            AddTemperament = log.AddTemperament,
            TravelLog = log,
        };
    }

    /// <summary>
    /// A stored level of 0 counts as 1, so that the table of levels has a row for new players.
    /// </summary>
    public static int LevelOf(Player player) => Math.Max(1, player.Get<TravelData>().Level);

    /// <summary>Whether an elf is awake, at home and has nothing else to do.</summary>
    public static bool CanSetOut(ELF elf) =>
        TravelRules.CanSetOut(
            World.Tables.DTElfConfig.Get(elf.ConfigId ?? 0),
            elf.Capacity ?? 0,
            elf is not { Action: Elves.Idle or Elves.Interacting, Position: 0 or Map.Island }
        );

    private static DRTravelLevel LimitsOf(Player player) => World.Tables.DTTravelLevel.Get(LevelOf(player));

    /// <summary>
    /// Handlers that need a journey come through here, so a request without one is refused instead
    /// of failing on null.
    /// </summary>
    private static JourneyData RequireJourney(Player player) =>
        player.Get<TravelData>().Journey ?? throw new Refused(Refusal.NotNow, "The player has no elves on a journey.");

    private static void HandOutTickets(Player player)
    {
        // Set even if no ticket is missing. Otherwise the handout would stay due.
        player.Get<TravelData>().TicketsOn = player.Today;
        // Fills up to the limit instead of adding to it: with a limit of 5, a player with 3
        // tickets gets 2, and one with 7 keeps 7 and gets none.
        int missing = LimitsOf(player).MaxTicketCount - player[CurrencyType.TravelTicket];
        if (missing > 0)
        {
            var push = new S_RESOURCE_PUSH { Resource = new RESOURCE() };
            player.Give((int)CurrencyType.TravelTicket, missing, push.Resource);
            player.Pushes.Add(push);
        }
    }

    private static S_USER_TRAVEL_INFO Describe(Player player)
    {
        var data = player.Get<TravelData>();
        var info = new S_USER_TRAVEL_INFO
        {
            Level = LevelOf(player),
            TravelCount = data.Journeys,
            AreaList = { data.Areas },
            CardGroupRewardIds = { data.OpenedSets },
            ActionTicketQuantity = data.FreeSteps,
        };
        // Without a journey the fields below keep their defaults. Free steps and the level are
        // described either way.
        if (data.Journey is { } journey)
        {
            info.DestinationId = journey.PlaceId;
            info.Energy = journey.Energy;
            info.InitEnergy = journey.InitEnergy;
            info.EventId = journey.WaitingId;
            info.Knowledge = journey.Knowledge;
            info.Specialty = journey.Specialty;
            info.Temperament = journey.Temperament;
            info.EventCount = journey.Log.Count;
            info.IsUseExclusiveCoupon = journey.IsSpecial ? 1 : 0;
            info.ElfIds.AddRange(journey.ElfIds);
            info.TravelLogList.AddRange(journey.Log);
        }

        return info;
    }

    private static S_USER_TRAVEL_START Start(Player player, C_USER_TRAVEL_START request)
    {
        var data = player.Get<TravelData>();
        var limits = LimitsOf(player);
        // Only one journey can be under way, since TravelData has room for one.
        Refused.Unless(
            Conditions.IsOpen(player, GameFunctionType.Travel) && data.Journey == null,
            Refusal.NotNow,
            "Journeys aren't open to the player yet, or one is under way."
        );
        // The number of postcards decides which destinations are open.
        var place = RequireDestination(player, request, data.Cards.Count);
        var elves = RequireTravellers(player, request, place, limits.MaxElfCount);

        var resource = new RESOURCE();
        // RequireDestination has refused types that don't fit the area, so whatever isn't special
        // is an ordinary journey here.
        player.Pay(request.Type == c_SpecialJourney ? CurrencyType.TravelDirectTicket : CurrencyType.TravelTicket, 1, resource);
        var packed = TakeProvisions(player, request, limits, resource);
        // The energy is fixed here, from the travel level, the capacity of the elves and the
        // provisions. InitEnergy keeps this value while each paid step lowers Energy.
        int energy = TravelRules.Energy(
            TravelRules.BaseEnergy(World.Tables, LevelOf(player), elves.Select(static elf => elf.Capacity ?? 0)),
            packed
        );

        var journey = new JourneyData
        {
            PlaceId = place.ID,
            IsSpecial = request.Type == c_SpecialJourney,
            StartedAt = World.Now,
            ElfIds = { request.ElfIds },
            Energy = energy,
            InitEnergy = energy,
            Packed = { packed.Select(static item => item.ID.ToString(CultureInfo.InvariantCulture)) },
        };
        data.Journey = journey;
        // End only repeats an old answer while no journey is under way, so the last one is dropped
        // now.
        data.Ending = null;
        // Charms raise the attributes before the first event, so they already count in its
        // challenges.
        foreach (var gain in packed.Where(TravelRules.IsCharm).SelectMany(static charm => charm.AddProperty))
        {
            AddAttribute(journey, gain.TravelAttributeType, gain.Chance);
        }

        // An elf that leaves gives up the items it holds, and the client learns of them through
        // the same resource.
        foreach (var elf in elves)
        {
            elf.Action = Travelling;
            resource.ChangeItems.AddRange(ItemGenerators.ReleaseItemsOf(player, elf));
        }

        return new S_USER_TRAVEL_START
        {
            DestinationId = journey.PlaceId,
            ElfIds = { journey.ElfIds },
            Knowledge = journey.Knowledge,
            Specialty = journey.Specialty,
            Temperament = journey.Temperament,
            Energy = energy,
            InitEnergy = energy,
            Resource = resource,
            IsUseExclusiveCoupon = journey.IsSpecial ? 1 : 0,
        };
    }

    private static DRTravelDestination RequireDestination(Player player, C_USER_TRAVEL_START request, int cardCount)
    {
        var place = World.Tables.DTTravelDestination.GetOrDefault(request.DestinationId);
        // An unknown destination is looked up as area 0, so the check below covers a missing place
        // and a missing area together. It also makes sure that place isn't null further down.
        var area = World.Tables.DTTravelArea.GetOrDefault(place?.Area ?? 0);
        Refused.Unless(
            area != null && request.Type == (area.DestinationType ? c_SpecialJourney : c_OrdinaryJourney),
            Refusal.Mismatch,
            $"There is no destination {request.DestinationId} for journeys of type {request.Type}."
        );
        // Special places only need postcards. For others the player also needs the levels of their area.
        Refused.Unless(
            TravelRules.IsOpen(place!, cardCount)
                && (area!.DestinationType || TravelRules.IsOpen(area, player.Data.Level, LevelOf(player))),
            Refusal.Condition,
            $"Destination {place!.ID} isn't open to the player yet."
        );
        return place!;
    }

    private static ELF[] RequireTravellers(Player player, C_USER_TRAVEL_START request, DRTravelDestination place, int maxElfCount)
    {
        // Elves named twice are merged here, and the comparison of counts then refuses the
        // request: the ids 7, 7 and 9 give two elves for three names.
        ELF[] elves = [.. request.ElfIds.Distinct().Select(id => Elves.Get(player, id))];
        Refused.Unless(
            elves.Length == request.ElfIds.Count && elves.Length >= TravelRules.MinElves && elves.Length <= maxElfCount,
            Refusal.Mismatch,
            $"A journey takes {TravelRules.MinElves} to {maxElfCount} elves. {request.ElfIds.Count} are named, {elves.Length} of them different."
        );
        foreach (var elf in elves)
        {
            Refused.Unless(
                CanSetOut(elf) && TravelRules.CanGo(World.Tables.DTElfConfig.Get(elf.ConfigId ?? 0), place),
                Refusal.Condition,
                $"{elf} can't travel to {place.ID} now."
            );
        }

        return elves;
    }

    private static List<DRHomeItemDef> TakeProvisions(Player player, C_USER_TRAVEL_START request, DRTravelLevel limits, RESOURCE resource)
    {
        // Row refuses unknown ids, so the lists hold no null.
        List<DRHomeItemDef> foods = [.. request.FoodsIds.Select(Row)];
        List<DRHomeItemDef> charms =
        [
            .. request.LuckyItemIds.Select(static id => Row(int.TryParse(id, CultureInfo.InvariantCulture, out int number) ? number : 0)),
        ];
        // Dishes and charms have separate limits, and each must be of its own kind, so a charm
        // can't take the place of a dish. Nothing is paid before this has passed.
        Refused.Unless(
            foods.Count <= limits.FoodGrid
                && charms.Count <= limits.LuckyCharmGrid
                && foods.All(TravelRules.IsFood)
                && charms.All(TravelRules.IsCharm),
            Refusal.Mismatch,
            $"A journey takes up to {limits.FoodGrid} dishes and {limits.LuckyCharmGrid} charms, not {foods.Count} and {charms.Count}."
        );
        // Equal provisions are paid together: the ids 5, 5 and 8 take two of 5 and one of 8.
        foreach (var same in foods.Concat(charms).GroupBy(static item => item.ID))
        {
            player.Pay(same.Key, same.Count(), resource);
        }

        return [.. foods, .. charms];

        // Charms arrive as text. One that isn't a number is looked up as 0.
        static DRHomeItemDef Row(int id) =>
            World.Tables.DTHomeItemDef.GetOrDefault(id) ?? throw new Refused(Refusal.Mismatch, $"There are no provisions {id}.");
    }

    private static S_USER_TRAVEL_GO TakeStep(Player player, C_USER_TRAVEL_GO request)
    {
        var data = player.Get<TravelData>();
        var journey = RequireJourney(player);
        // An open event has to be answered first, or its id would be overwritten below.
        Refused.Unless(journey.WaitingId == 0, Refusal.NotNow, $"Event {journey.WaitingId} still waits for an answer.");
        int price = World.Tables.DTGlobalConstant.Data.TravelEnergyConsume;
        // If the client asks for a free step but none is left, the step costs energy as usual.
        if (request.IsActionTicket && data.FreeSteps > 0)
        {
            data.FreeSteps--;
        }
        else
        {
            Refused.Unless(journey.Energy >= price, Refusal.NotEnough, $"A step costs {price} energy, and {journey.Energy} is left.");
            journey.Energy -= price;
        }

        journey.Steps++;
        // Free steps count here too. This comes before the draw, so that a free step earned now is
        // considered when asking whether this step is the last.
        if (journey.Steps % c_StepsForFreeStep == 0)
        {
            data.FreeSteps++;
        }

        // The third argument tells whether the place is new to the player. The fourth tells
        // whether this was the last step: at a price of 10, a step that leaves 5 energy and no
        // free step is the last one. The fifth is only true for the guide on the very first
        // journey.
        var happened = TravelEvents.DrawEvent(
            World.Tables.DTTravelDestination.Get(journey.PlaceId),
            journey,
            !data.Places.Contains(journey.PlaceId),
            journey.Energy < price && data.FreeSteps == 0,
            request.Guide == (int)GuideID.ModelGuide_TravelEnter_2 && data.Journeys == 0
        );
        journey.Met.Add(happened.ID);
        // Must be set before ResolveEvent, which reads the event from here.
        journey.WaitingId = happened.ID;
        var reply = new S_USER_TRAVEL_GO
        {
            EventId = happened.ID,
            Energy = journey.Energy,
            ActionTicketQuantity = data.FreeSteps,
        };
        // These kinds need no answer from the player, so they are settled at once and the next
        // step is free again. For others, WaitingId stays set until the matching request comes.
        if (
            happened.EventType
            is TravelEventType.Random
                or TravelEventType.Story
                or TravelEventType.SpecialStory
                or TravelEventType.Challenge
        )
        {
            // Only a challenge can be won here, by the attributes collected so far. The event's
            // own gains are added after that and don't help with it.
            bool isWon =
                happened.EventType == TravelEventType.Challenge
                && TravelEvents.IsWon(journey, World.Tables.DTTravelChallengeEvent.Get(happened.ID).ChallengeConfiguration);
            var log = ResolveEvent(player, 0, isWon, happened.EventType);
            reply.TravelLog = log;
            reply.AddKnowledge = log.AddKnowledge;
            reply.AddSpecialty = log.AddSpecialty;
            reply.AddTemperament = log.AddTemperament;
            reply.IsWin = isWon;
            // Only noted here. End gives these rewards.
            journey.Earned.AddRange(TravelEvents.RewardsOf(happened, isWon));
        }

        return reply;
    }

    /// <summary>Ends the event that waits for an answer, with the outcome in its table. Refuses if the event is of another kind.</summary>
    private static USER_TRAVEL_LOG ResolveEvent(Player player, int result, bool isWon, params ReadOnlySpan<TravelEventType> kinds)
    {
        var journey = RequireJourney(player);
        // The callers name the kinds they handle, so an event can't be settled by a request meant
        // for another kind.
        Refused.Unless(
            journey.WaitingId != 0 && kinds.Contains(World.Tables.DTTravelEvent.Get(journey.WaitingId).EventType),
            Refusal.NotNow,
            journey.WaitingId == 0 ? "No event waits for an answer." : $"Event {journey.WaitingId} waits for an answer of another kind."
        );
        var log = new USER_TRAVEL_LOG
        {
            EventId = journey.WaitingId,
            Result = result,
            ServerResult = isWon ? 1 : 0,
        };
        // An event without an outcome for this result changes no attribute, but is still logged
        // and closed.
        foreach (var gain in TravelRules.OutcomeOf(World.Tables, journey.WaitingId, result, isWon)?.Attributes ?? [])
        {
            AddAttribute(journey, gain.TravelAttributeType, gain.Chance);
            // The log holds the gain from the table, while AddAttribute stops at 0: with 3
            // knowledge, a gain of -5 is logged as -5 and leaves 0.
            switch (gain.TravelAttributeType)
            {
                case TravelAttributeType.Knowledge:
                    log.AddKnowledge = gain.Chance;
                    break;
                case TravelAttributeType.Specialty:
                    log.AddSpecialty = gain.Chance;
                    break;
                default:
                    log.AddTemperament = gain.Chance;
                    break;
            }
        }

        // Opens the way for the next step and keeps the event from being answered twice.
        journey.WaitingId = 0;
        journey.Log.Add(log);
        return log;
    }

    /// <summary>
    /// Losses can't push an attribute below 0. Whatever is neither knowledge nor specialty counts
    /// as temperament, as in the log of ResolveEvent.
    /// </summary>
    private static void AddAttribute(JourneyData journey, TravelAttributeType type, int gain)
    {
        switch (type)
        {
            case TravelAttributeType.Knowledge:
                journey.Knowledge = Math.Max(0, journey.Knowledge + gain);
                break;
            case TravelAttributeType.Specialty:
                journey.Specialty = Math.Max(0, journey.Specialty + gain);
                break;
            default:
                journey.Temperament = Math.Max(0, journey.Temperament + gain);
                break;
        }
    }

    private static S_USER_TRAVEL_EVENT_GAME_FINISH FinishGame(Player player, C_USER_TRAVEL_EVENT_GAME_FINISH request)
    {
        // Ranks 1 to 3 are wins, and this one is a loss.
        const int c_Lost = 4;
        var journey = RequireJourney(player);
        Refused.Unless(request.Rank is >= 1 and <= c_Lost, Refusal.Mismatch, $"There is no rank {request.Rank}.");
        // Read before ResolveEvent, which sets WaitingId to 0. It is null if no event waits, but
        // then ResolveEvent refuses, so the uses after it are sound.
        var happened = World.Tables.DTTravelEvent.GetOrDefault(journey.WaitingId);
        bool isWon = request.Rank < c_Lost;
        int result = request.Rank;
        if (happened?.EventType != TravelEventType.MiNiGame)
        {
            // Encounters are only won or lost.
            result = isWon ? 1 : c_Lost;
        }

        // The outcome is looked up by the result alone. The flag for a win is false even for a
        // good rank, so the log's ServerResult is 0 for games.
        var log = ResolveEvent(
            player,
            result,
            false,
            TravelEventType.MiNiGame,
            TravelEventType.Encounter,
            TravelEventType.SpecialEncounter
        );
        journey.Earned.AddRange(TravelEvents.RewardsOf(happened!, isWon));
        // Lost games are reported too, but with a count of 0.
        player.ReportDeed(Condition.FinishMiniGame, TravelEvents.GameOf(happened!), isWon ? 1 : 0);
        return new S_USER_TRAVEL_EVENT_GAME_FINISH
        {
            AddKnowledge = log.AddKnowledge,
            AddSpecialty = log.AddSpecialty,
            AddTemperament = log.AddTemperament,
            TravelLog = log,
        };
    }

    private static S_USER_TRAVEL_EVENT_SPECIAL_CHALLENGE Duel(Player player, C_USER_TRAVEL_EVENT_SPECIAL_CHALLENGE request)
    {
        var journey = RequireJourney(player);
        Refused.Unless(request.Choice is 1 or 2, Refusal.Mismatch, $"There is no choice {request.Choice}.");
        var happened = World.Tables.DTTravelEvent.GetOrDefault(journey.WaitingId);
        // Only choice 1 takes up the challenge, and the attributes decide it. Choice 2 is never a
        // win.
        bool isWon =
            request.Choice == 1
            && World.Tables.DTTravelSpecialChallengeEvent.GetOrDefault(journey.WaitingId) is { } row
            && TravelEvents.IsWon(journey, row.ChallengeConfiguration);
        // Clears WaitingId, so the event and its challenge are read above. It also refuses if no
        // duel waits, and so happened isn't null below.
        var log = ResolveEvent(player, request.Choice, isWon, TravelEventType.SpecialChallenge);
        var reply = new S_USER_TRAVEL_EVENT_SPECIAL_CHALLENGE
        {
            AddKnowledge = log.AddKnowledge,
            AddSpecialty = log.AddSpecialty,
            AddTemperament = log.AddTemperament,
            TravelLog = log,
        };
        // Paid at once, unlike the rewards in Earned. The gains are noted in Paid, so that End can
        // list them without giving them again. Without rewards, the reply has no Resource.
        if (TravelEvents.RewardsOf(happened!, isWon) is { Count: > 0 } rewards)
        {
            reply.Resource = new RESOURCE();
            rewards.ForEach(group => player.Give(group, 1, reply.Resource));
            journey.Paid.AddRange(TravelEvents.Gains(reply.Resource));
        }

        return reply;
    }

    private static S_USER_TRAVEL_EVENT_TRUNTABLE Spin(Player player, C_USER_TRAVEL_EVENT_TRUNTABLE request)
    {
        var journey = RequireJourney(player);
        // Read while WaitingId still names the event. It may be null for another kind of event,
        // which ResolveEvent refuses before the prizes are used.
        var prizes = World.Tables.DTTravelTurntableEvent.GetOrDefault(journey.WaitingId)?.ProgressReward;
        var log = ResolveEvent(player, 0, false, TravelEventType.Turntable);
        // Picks the place of a prize in the list, weighted by its chance. The client gets this
        // place as WinKey.
        int key = Chance.PickIndex(prizes!, static prize => prize.Chance);
        var reply = new S_USER_TRAVEL_EVENT_TRUNTABLE
        {
            WinKey = key,
            TravelLog = log,
            Resource = new RESOURCE(),
        };
        player.Give(prizes![key].ID, prizes[key].Num, reply.Resource);
        // Noted for the summary in End, as the prize was already given.
        journey.Paid.AddRange(TravelEvents.Gains(reply.Resource));
        return reply;
    }

    private static S_USER_TRAVEL_END End(Player player, C_USER_TRAVEL_END request)
    {
        var data = player.Get<TravelData>();
        if (data is { Journey: null, Ending: { } ending })
        {
            // A repeated request, because the client missed the answer.
            return ending;
        }

        var journey = RequireJourney(player);
        var place = World.Tables.DTTravelDestination.Get(journey.PlaceId);
        // A journey that is ended early brings no postcard. Rewards may bring more free steps, so this is asked before.
        bool isWhole =
            journey.WaitingId == 0 && journey.Energy < World.Tables.DTGlobalConstant.Data.TravelEnergyConsume && data.FreeSteps == 0;
        // Resource is for what End gives now, and OldRewardData shows what was already paid on the
        // way.
        var reply = new S_USER_TRAVEL_END
        {
            DestinationId = place.ID,
            Resource = new RESOURCE(),
            OldRewardData = { journey.Paid },
        };
        var ratings = RewardAttributes(player, journey, place, reply.Resource);
        foreach (int group in journey.Earned)
        {
            player.Give(group, 1, reply.Resource);
        }

        // Joins what was given just now with what was paid on the way. The list is made before the
        // postcard and the elves' return add to the resource, so those aren't counted as finds.
        var found = TravelEvents.Gains(reply.Resource).Concat(journey.Paid).ToList();
        if (isWhole)
        {
            TravelBooks.GivePostcard(player, place, reply);
        }

        // Comes after GivePostcard, which fills in AddCardId.
        reply.NewCollectRewards.AddRange(
            TravelBooks.RecordFinds(player, place, [.. found.Select(static gain => gain.ConfigId), reply.AddCardId])
        );
        var past = DescribePast(journey, ratings, found);
        // Brings the travellers home: they become idle, are sent to bed and are reported as
        // changed. Their ConfigIds go into the record of the journey, because it should name the
        // elves by kind.
        foreach (var elf in player.Data.Elfs.Where(elf => journey.ElfIds.Contains(elf.ElfId)).ToArray())
        {
            past.ElfConfigIds.Add(elf.ConfigId ?? 0);
            elf.Action = Elves.Idle;
            ElfHomes.SendToBed(player, elf, reply.Resource);
            reply.Resource.ChangeElfs.Add(elf);
        }

        CloseJourney(data, past, place.ID);
        // Kept for a repeated request. Resource is empty because the rewards were already given,
        // and OldRewardData lists them all, so that the client can still show them.
        data.Ending = new S_USER_TRAVEL_END
        {
            DestinationId = place.ID,
            Resource = new RESOURCE(),
            OldRewardData = { found },
            AddCardId = reply.AddCardId,
            CardIsRepeat = reply.CardIsRepeat,
        };
        player.ReportDeed(Condition.Travel, place.ID);
        return reply;
    }

    private static void CloseJourney(TravelData data, USER_TRAVEL_LOG_INFO past, int placeId)
    {
        // The newest journey comes first, so the loop removes the oldest from the end.
        data.Past.Insert(0, past);
        while (data.Past.Count > c_MaxPastJourneys)
        {
            data.Past.RemoveAt(data.Past.Count - 1);
        }

        // Each place is listed once. TakeStep asks this list whether a place is new, so it only
        // changes when the journey is over.
        if (!data.Places.Contains(placeId))
        {
            data.Places.Add(placeId);
        }

        // Lets Start begin another journey, and from now on End returns the kept answer.
        data.Journey = null;
        data.FreeSteps = 0;
        data.Journeys++;
    }

    // Gives the rewards for what the travellers have learned, and returns the ratings of knowledge, specialty and temperament.
    private static TravelAttributeRating[] RewardAttributes(
        Player player,
        JourneyData journey,
        DRTravelDestination place,
        RESOURCE resource
    )
    {
        (int Value, List<TravelRatingReward> Steps)[] attributes =
        [
            (journey.Knowledge, place.KnowledgeRatingReward),
            (journey.Specialty, place.SpecialtyRatingReward),
            (journey.Temperament, place.TemperamentReward),
        ];
        // The ratings keep the order of the attributes. DescribePast reads them by position, so
        // both have to change together.
        TravelAttributeRating[] ratings =
        [
            .. attributes.Select(static attribute => TravelRules.RatingOf(attribute.Value, attribute.Steps)),
        ];
        for (int i = 0; i < ratings.Length; i++)
        {
            var (value, steps) = attributes[i];
            // A rating without a reward of its own has no entry or an id of 0, and is passed over.
            if (steps.Find(step => step.TravelAttributeRating == ratings[i]) is { ID: > 0 } reward)
            {
                player.Give(reward.ID, 1, resource);
            }

            // Given in addition to the reward for the rating, and worked out from the exact value.
            foreach (var (id, count) in TravelRules.PartialReward(World.Tables, value, steps))
            {
                player.Give(id, count, resource);
            }
        }

        return ratings;
    }

    /// <summary>
    /// Sums up the journey for the list of past ones. Gains of the same thing are added up, so 2 on
    /// the way and 3 at the end are shown as 5, and entries that aren't above 0 are left out.
    /// </summary>
    private static USER_TRAVEL_LOG_INFO DescribePast(
        JourneyData journey,
        TravelAttributeRating[] ratings,
        IEnumerable<TRAVEL_OLD_REWARD_DATA> found
    ) =>
        new()
        {
            StartAt = journey.StartedAt,
            DestinationId = journey.PlaceId,
            StartItemIds = { journey.Packed },
            Knowledge = journey.Knowledge,
            Specialty = journey.Specialty,
            Temperament = journey.Temperament,
            KnowledgeLevel = (int)ratings[0],
            SpecialtyLevel = (int)ratings[1],
            TemperamentLevel = (int)ratings[2],
            PropReward =
            {
                found
                    .Where(static gain => gain.Quantity > 0)
                    .GroupBy(static gain => gain.ConfigId)
                    .Select(static same => new PROP { PropId = same.Key, Quantity = same.Sum(static gain => gain.Quantity) }),
            },
        };
}
