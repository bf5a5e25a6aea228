using GameExpand;

namespace Vantry.Server;

/// <summary>Journeys: their start, the events on the way, and what they bring. Their lasting results are in
/// <see cref="TravelBooks"/>.</summary>
internal sealed class Travel : Feature
{
    public const int Travelling = 2;
    private const int c_Ordinary = 1;
    private const int c_Special = 2;
    private const int c_MaxPastJourneys = 20;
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
        // Free steps are kept with the journey, and are lost at its end.
        OnGive(
            CurrencyType.TravelSpecialTicket,
            static (player, id, count, resource) =>
            {
                var data = player.Get<TravelData>();
                data.FreeSteps = Math.Max(0, data.FreeSteps + count);
                resource.ChangeProps.Add(new PROP { PropId = id, Quantity = count });
            }
        );
        Schedule(
            static player =>
                !Conditions.IsOpen(player, GameFunctionType.Travel) ? 0 : player.NextDailyTime(player.Get<TravelData>().TicketsOn),
            HandOutTickets
        );
    }

    private static S_USER_TRAVEL_EVENT_CHOICES Choose(Player player, C_USER_TRAVEL_EVENT_CHOICES request)
    {
        var log = ResolveEvent(
            player,
            request.Choice is >= 1 and <= 3 ? request.Choice : throw Unknown(request.Choice),
            false,
            TravelEventType.Choice
        );
        return new S_USER_TRAVEL_EVENT_CHOICES
        {
            AddKnowledge = log.AddKnowledge,
            AddSpecialty = log.AddSpecialty,
            AddTemperament = log.AddTemperament,
            TravelLog = log,
        };
    }

    public static int LevelOf(Player player) => Math.Max(1, player.Get<TravelData>().Level);

    /// <summary>Whether an elf is awake, at home and has nothing else to do.</summary>
    public static bool CanSetOut(ELF elf) =>
        TravelRules.CanSetOut(
            World.Tables.DTElfConfig.Get(elf.ConfigId ?? 0),
            elf.Capacity ?? 0,
            elf is not { Action: Elves.Idle or Elves.Interacting, Position: 0 or Map.Island }
        );

    private static DRTravelLevel LimitsOf(Player player) => World.Tables.DTTravelLevel.Get(LevelOf(player));

    private static JourneyData RequireJourney(Player player) =>
        player.Get<TravelData>().Journey ?? throw new Refused(Refusal.NotNow, "Nobody is on a journey.");

    private static Refused Unknown(int answer) => new(Refusal.Mismatch, $"{answer} is no answer.");

    private static void HandOutTickets(Player player)
    {
        player.Get<TravelData>().TicketsOn = player.Today;
        if (LimitsOf(player).MaxTicketCount - player[CurrencyType.TravelTicket] is > 0 and var missing)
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
        var tables = World.Tables;
        Refused.Unless(
            Conditions.IsOpen(player, GameFunctionType.Travel) && data.Journey == null,
            Refusal.NotNow,
            "Nobody can set out now."
        );
        var place = tables.DTTravelDestination.GetOrDefault(request.DestinationId);
        var area = tables.DTTravelArea.GetOrDefault(place?.Area ?? 0);
        Refused.Unless(
            area != null && request.Type == (area.DestinationType ? c_Special : c_Ordinary),
            Refusal.Mismatch,
            $"No way leads to {request.DestinationId}."
        );
        // Special places only need postcards. For others the player also needs the levels of their area.
        Refused.Unless(
            TravelRules.IsOpen(place!, data.Cards.Count)
                && (area!.DestinationType || TravelRules.IsOpen(area, player.Data.Level, LevelOf(player))),
            Refusal.Condition,
            $"{place!.ID} is still closed."
        );
        ELF[] elves = [.. request.ElfIds.Distinct().Select(id => Elves.Get(player, id))];
        Refused.Unless(
            elves.Length == request.ElfIds.Count && elves.Length >= TravelRules.MinElves && elves.Length <= limits.MaxElfCount,
            Refusal.Mismatch,
            $"{request.ElfIds.Count} can't travel together."
        );
        foreach (var elf in elves)
        {
            Refused.Unless(
                CanSetOut(elf) && TravelRules.BlockingReason(tables.DTElfConfig.Get(elf.ConfigId ?? 0), place) == "",
                Refusal.Condition,
                $"{elf} stays at home."
            );
        }

        var resource = new RESOURCE();
        player.Pay(request.Type == c_Special ? CurrencyType.TravelDirectTicket : CurrencyType.TravelTicket, 1, resource);
        var packed = TakeProvisions(player, request, limits, resource);
        int energy = TravelRules.Energy(
            TravelRules.BaseEnergy(tables, LevelOf(player), elves.Select(static elf => elf.Capacity ?? 0)),
            packed
        );
        data.Ending = null;
        var journey = data.Journey = new JourneyData
        {
            PlaceId = place!.ID,
            IsSpecial = request.Type == c_Special,
            StartedAt = World.Now,
            ElfIds = { request.ElfIds },
            Energy = energy,
            InitEnergy = energy,
            Packed = { packed.Select(static item => item.ID.ToString(CultureInfo.InvariantCulture)) },
        };
        foreach (var gain in packed.Where(TravelRules.IsCharm).SelectMany(static charm => charm.AddProperty))
        {
            AddAttribute(journey, gain.TravelAttributeType, gain.Chance);
        }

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

    private static List<DRHomeItemDef> TakeProvisions(Player player, C_USER_TRAVEL_START request, DRTravelLevel limits, RESOURCE resource)
    {
        List<DRHomeItemDef> foods = [.. request.FoodsIds.Select(Row)];
        List<DRHomeItemDef> charms =
        [
            .. request.LuckyItemIds.Select(static id => Row(int.TryParse(id, CultureInfo.InvariantCulture, out int number) ? number : 0)),
        ];
        Refused.Unless(
            foods.Count <= limits.FoodGrid
                && charms.Count <= limits.LuckyCharmGrid
                && foods.All(TravelRules.IsFood)
                && charms.All(TravelRules.IsCharm),
            Refusal.Mismatch,
            "That doesn't fit into the bundles."
        );
        foreach (var same in foods.Concat(charms).GroupBy(static item => item.ID))
        {
            player.Pay(same.Key, same.Count(), resource);
        }

        return [.. foods, .. charms];

        static DRHomeItemDef Row(int id) =>
            World.Tables.DTHomeItemDef.GetOrDefault(id) ?? throw new Refused(Refusal.Mismatch, $"Nobody packs {id}.");
    }

    private static S_USER_TRAVEL_GO TakeStep(Player player, C_USER_TRAVEL_GO request)
    {
        var data = player.Get<TravelData>();
        var journey = RequireJourney(player);
        Refused.Unless(journey.WaitingId == 0, Refusal.NotNow, $"{journey.WaitingId} waits for an answer.");
        int price = World.Tables.DTGlobalConstant.Data.TravelEnergyConsume;
        if (request.IsActionTicket && data.FreeSteps > 0)
        {
            data.FreeSteps--;
        }
        else
        {
            Refused.Unless(journey.Energy >= price, Refusal.NotEnough, "Everybody is tired.");
            journey.Energy -= price;
        }

        if (++journey.Steps % c_StepsForFreeStep == 0)
        {
            data.FreeSteps++;
        }

        var happened = TravelEvents.DrawEvent(
            World.Tables.DTTravelDestination.Get(journey.PlaceId),
            journey,
            !data.Places.Contains(journey.PlaceId),
            journey.Energy < price && data.FreeSteps == 0,
            request.Guide == (int)GuideID.ModelGuide_TravelEnter_2 && data.Journeys == 0
        );
        journey.Met.Add(happened.ID);
        journey.WaitingId = happened.ID;
        var reply = new S_USER_TRAVEL_GO
        {
            EventId = happened.ID,
            Energy = journey.Energy,
            ActionTicketQuantity = data.FreeSteps,
        };
        if (
            happened.EventType
            is TravelEventType.Random
                or TravelEventType.Story
                or TravelEventType.SpecialStory
                or TravelEventType.Challenge
        )
        {
            bool isWon =
                happened.EventType == TravelEventType.Challenge
                && TravelEvents.IsWon(journey, World.Tables.DTTravelChallengeEvent.Get(happened.ID).ChallengeConfiguration);
            var log = reply.TravelLog = ResolveEvent(player, 0, isWon, happened.EventType);
            reply.AddKnowledge = log.AddKnowledge;
            reply.AddSpecialty = log.AddSpecialty;
            reply.AddTemperament = log.AddTemperament;
            reply.IsWin = isWon;
            journey.Earned.AddRange(TravelEvents.RewardsOf(happened, isWon));
        }

        return reply;
    }

    /// <summary>Ends the event that waits for an answer, with its result from the tables. Refuses if it is of another kind.</summary>
    private static USER_TRAVEL_LOG ResolveEvent(Player player, int result, bool isWon, params ReadOnlySpan<TravelEventType> kinds)
    {
        var journey = RequireJourney(player);
        Refused.Unless(
            journey.WaitingId != 0 && kinds.Contains(World.Tables.DTTravelEvent.Get(journey.WaitingId).EventType),
            Refusal.NotNow,
            $"{journey.WaitingId} doesn't ask for that."
        );
        var log = new USER_TRAVEL_LOG
        {
            EventId = journey.WaitingId,
            Result = result,
            ServerResult = isWon ? 1 : 0,
        };
        foreach (var gain in TravelRules.OutcomeOf(World.Tables, journey.WaitingId, result, isWon)?.Attributes ?? [])
        {
            AddAttribute(journey, gain.TravelAttributeType, gain.Chance);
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

        journey.WaitingId = 0;
        journey.Log.Add(log);
        return log;
    }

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
        const int c_Lost = 4;
        var journey = RequireJourney(player);
        Refused.Unless(request.Rank is >= 1 and <= c_Lost, Refusal.Mismatch, $"Nobody plays as well as {request.Rank}.");
        var happened = World.Tables.DTTravelEvent.GetOrDefault(journey.WaitingId);
        bool isGame = happened?.EventType == TravelEventType.MiNiGame;
        bool isWon = request.Rank < c_Lost;
        var log = ResolveEvent(
            player,
            isGame ? request.Rank
                : isWon ? 1
                : c_Lost,
            false,
            TravelEventType.MiNiGame,
            TravelEventType.Encounter,
            TravelEventType.SpecialEncounter
        );
        journey.Earned.AddRange(TravelEvents.RewardsOf(happened!, isWon));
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
        Refused.Unless(request.Choice is 1 or 2, Refusal.Mismatch, $"{request.Choice} is no answer.");
        var happened = World.Tables.DTTravelEvent.GetOrDefault(journey.WaitingId);
        bool isWon =
            request.Choice == 1
            && World.Tables.DTTravelSpecialChallengeEvent.GetOrDefault(journey.WaitingId) is { } row
            && TravelEvents.IsWon(journey, row.ChallengeConfiguration);
        var log = ResolveEvent(player, request.Choice, isWon, TravelEventType.SpecialChallenge);
        var reply = new S_USER_TRAVEL_EVENT_SPECIAL_CHALLENGE
        {
            AddKnowledge = log.AddKnowledge,
            AddSpecialty = log.AddSpecialty,
            AddTemperament = log.AddTemperament,
            TravelLog = log,
        };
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
        var prizes = World.Tables.DTTravelTurntableEvent.GetOrDefault(journey.WaitingId)?.ProgressReward;
        var log = ResolveEvent(player, 0, false, TravelEventType.Turntable);
        int key = Chance.PickIndex(prizes!, static prize => prize.Chance);
        var reply = new S_USER_TRAVEL_EVENT_TRUNTABLE
        {
            WinKey = key,
            TravelLog = log,
            Resource = new RESOURCE(),
        };
        player.Give(prizes![key].ID, prizes[key].Num, reply.Resource);
        journey.Paid.AddRange(TravelEvents.Gains(reply.Resource));
        return reply;
    }

    private static S_USER_TRAVEL_END End(Player player, C_USER_TRAVEL_END request)
    {
        if (player.Get<TravelData>() is { Journey: null, Ending: { } ending })
        {
            return ending;
        }

        var data = player.Get<TravelData>();
        var journey = RequireJourney(player);
        var tables = World.Tables;
        var place = tables.DTTravelDestination.Get(journey.PlaceId);
        // A journey that is ended early brings no postcard.
        bool isWhole = journey.WaitingId == 0 && journey.Energy < tables.DTGlobalConstant.Data.TravelEnergyConsume && data.FreeSteps == 0;
        var reply = new S_USER_TRAVEL_END
        {
            DestinationId = place.ID,
            Resource = new RESOURCE(),
            OldRewardData = { journey.Paid },
        };
        (int Value, List<TravelRatingReward> Steps)[] attributes =
        [
            (journey.Knowledge, place.KnowledgeRatingReward),
            (journey.Specialty, place.SpecialtyRatingReward),
            (journey.Temperament, place.TemperamentReward),
        ];
        TravelAttributeRating[] ratings = [.. attributes.Select(static each => TravelRules.RatingOf(each.Value, each.Steps))];
        for (int i = 0; i < ratings.Length; i++)
        {
            if (attributes[i].Steps.Find(step => step.TravelAttributeRating == ratings[i]) is { ID: > 0 } reward)
            {
                player.Give(reward.ID, 1, reply.Resource);
            }

            foreach (var (id, count) in TravelRules.PartialReward(tables, attributes[i].Value, attributes[i].Steps))
            {
                player.Give(id, count, reply.Resource);
            }
        }

        foreach (int group in journey.Earned)
        {
            player.Give(group, 1, reply.Resource);
        }

        var found = TravelEvents.Gains(reply.Resource).Concat(journey.Paid).ToList();
        if (isWhole)
        {
            TravelBooks.GivePostcard(player, place, reply);
        }

        reply.NewCollectRewards.AddRange(
            TravelBooks.RecordFinds(player, place, [.. found.Select(static gain => gain.ConfigId), reply.AddCardId])
        );
        var past = new USER_TRAVEL_LOG_INFO
        {
            StartAt = journey.StartedAt,
            DestinationId = place.ID,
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
        foreach (var elf in player.Data.Elfs.Where(elf => journey.ElfIds.Contains(elf.ElfId)).ToArray())
        {
            past.ElfConfigIds.Add(elf.ConfigId ?? 0);
            elf.Action = Elves.Idle;
            ElfHomes.SendToBed(player, elf, reply.Resource);
            reply.Resource.ChangeElfs.Add(elf);
        }

        data.Past.Insert(0, past);
        while (data.Past.Count > c_MaxPastJourneys)
        {
            data.Past.RemoveAt(data.Past.Count - 1);
        }

        if (!data.Places.Contains(place.ID))
        {
            data.Places.Add(place.ID);
        }

        data.Journey = null;
        data.FreeSteps = 0;
        data.Journeys++;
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
}
