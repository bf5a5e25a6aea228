namespace Vantry.Config;

/// <summary>How an event on a journey went: how lucky it was, what the journal says, and what it changes. Each attribute comes once.</summary>
public sealed record TravelOutcome(Quality Rating, string Desc, IReadOnlyList<PropertyAddition> Attributes);

/// <summary>What client and server both know of journeys.</summary>
public static class TravelRules
{
    public const int FewestElves = 2;

    /// <summary>The parts of an area that have to be found for each of its three rewards.</summary>
    public static IReadOnlyList<float> ProgressSteps { get; } = [0.3f, 0.6f, 1];

    /// <summary>The strength with which these elves set out.</summary>
    public static int BaseEnergy(Tables tables, int travelLevel, IEnumerable<int> capacities) =>
        capacities.Sum(capacity => EnergyOf(tables, capacity)) + (tables.DTTravelLevel.GetOrDefault(travelLevel)?.InitialPhysicalStrength ?? 0);

    public static int EnergyOf(Tables tables, int capacity) => capacity * tables.DTGlobalConstant.Data.TravelEnergyRate;

    /// <summary>Food and charms add strength, or raise all of it by a part.</summary>
    public static int Energy(int baseEnergy, IEnumerable<DRHomeItemDef> packed)
    {
        float rate = 0;
        foreach (var item in packed)
        {
            if (item.EnergyRate > 0)
            {
                rate += item.EnergyRate;
            }
            else
            {
                baseEnergy += item.AddEnergy;
            }
        }
        // A fifth more of ten is twelve, however the fifth is stored.
        return rate > 0 ? (int)(baseEnergy * (1 + rate) + 0.001f) : baseEnergy;
    }

    /// <summary>Whether an elf has the strength and the time for a journey, wherever it leads.</summary>
    public static bool CanSetOut(DRElfConfig elf, int capacity, bool isWorking) => capacity > 0 && !elf.TravelUnenable && !isWorking;

    public static bool IsFood(DRHomeItemDef item) => item.HomeItemType is HomeItemType.Food or HomeItemType.PerfectFood;
    public static bool IsCharm(DRHomeItemDef item) => item.HomeItemType == HomeItemType.LuckyCharm;

    /// <summary>An area asks for the player's level, the travel level and postcards, in this order.</summary>
    public static bool IsOpen(DRTravelArea area, params ReadOnlySpan<int> has)
    {
        for (int i = 0; i < area.UnlockCondition.Count && i < has.Length; i++)
        {
            if (has[i] < area.UnlockCondition[i].C)
            {
                return false;
            }
        }
        return true;
    }

    public static bool IsOpen(DRTravelDestination place, int postcards) => place.PostCardCondition.Count == 0 || postcards >= place.PostCardCondition[0].C;

    /// <summary>Why this elf can't be sent there; "" when it can.</summary>
    public static string WhyNot(DRElfConfig elf, DRTravelDestination? place) => place == null ? "" : new TravelConditionValidator
    {
        CurrentQuality = elf.Quality, CurrentLevel = elf.Level, CurrentSpiritChain = elf.KeyChain
    }.GetValidationMessage(place.GoCondition);

    /// <summary>The best rating whose value is reached.</summary>
    public static TravelAttributeRating RatingOf(int value, IReadOnlyList<TravelRatingReward> steps) =>
        steps.Where(step => step.Num <= value).Select(static step => step.TravelAttributeRating).Append(TravelAttributeRating.C).Min();

    /// <summary>
    /// Where a journey ended before its first good rating, the travellers still have what they found on the way there: its part of that reward.
    /// </summary>
    public static IEnumerable<(int Id, int Count)> PartOfNext(Tables tables, int value, IReadOnlyList<TravelRatingReward> steps)
    {
        if (value <= 0 || RatingOf(value, steps) != TravelAttributeRating.C || steps.Where(step => step.Num > value).MinBy(static step => step.Num) is not { } next)
        {
            return [];
        }
        return (tables.DTRewardGroup.GetOrDefault(next.ID)?.RewardList ?? []).Where(static draw => draw.Count > 0)
            .Select(draw => (draw[0].ID, Math.Max(1, draw[0].Num * value / next.Num)));
    }

    /// <summary>Which attribute is asked for (1 to 3; any other number stands for itself), and how much of it.</summary>
    public static (int Asked, int Needed) ChallengeOf(string configuration)
    {
        string[] parts = configuration.Split(',');
        return parts.Length >= 2 && ParameterText.TryNumber(parts[0], out int asked) && ParameterText.TryNumber(parts[1], out int needed)
            ? (asked, needed) : default;
    }

    /// <summary>What comes of an event. None for a duel that was declined.</summary>
    /// <param name="result">The answer that was given, or how well a game was played.</param>
    /// <param name="isWon">How a challenge ended.</param>
    public static TravelOutcome? OutcomeOf(Tables tables, int eventId, int result, bool isWon)
    {
        if (tables.DTTravelEvent.GetOrDefault(eventId) is not { } row)
        {
            return new TravelOutcome(Quality.C, "", []);
        }
        return row.EventType switch
        {
            TravelEventType.Random when tables.DTTravelRandomEvent.GetOrDefault(eventId) is { } kind => new(row.EventLevel, kind.KeyDesc, kind.EventProperty),
            TravelEventType.Choice when tables.DTTravelChoiceEvent.GetOrDefault(eventId) is { } kind => result switch
            {
                1 => new(kind.Choice1Level, kind.EventChoice1Desc, kind.EventChoice1),
                2 => new(kind.Choice2Level, kind.EventChoice2Desc, kind.EventChoice2),
                3 => new(kind.Choice3Level, kind.EventChoice3Desc, kind.EventChoice3),
                _ => new(Quality.C, "", [])
            },
            TravelEventType.Story when tables.DTTravelStoryEvent.GetOrDefault(eventId) is { } kind => new(row.EventLevel, kind.KeyDesc, kind.EventProperty),
            TravelEventType.SpecialStory when tables.DTTravelSpecialStoryEvent.GetOrDefault(eventId) is { } kind =>
                new(row.EventLevel, kind.KeyDesc, kind.EventProperty),
            TravelEventType.Encounter when tables.DTTravelEncounterEvent.GetOrDefault(eventId) is { } kind =>
                Met(result, (kind.SuccessEventLevel, kind.SuccessDesc, kind.EventProperty), (kind.FailedEventLevel, kind.FailedDesc)),
            TravelEventType.SpecialEncounter when tables.DTTravelSpecialEncounterEvent.GetOrDefault(eventId) is { } kind =>
                Met(result, (kind.SuccessEventLevel, kind.SuccessDesc, kind.EventProperty), (kind.FailedEventLevel, kind.FailedDesc)),
            TravelEventType.Challenge when tables.DTTravelChallengeEvent.GetOrDefault(eventId) is { } kind => isWon
                ? new(kind.SuccessEventLevel, kind.SuccessDesc, kind.EventWinProperty) : new(kind.FailedEventLevel, kind.FailedDesc, kind.EventLoseProperty),
            TravelEventType.SpecialChallenge when result != 1 => null,
            TravelEventType.SpecialChallenge when tables.DTTravelSpecialChallengeEvent.GetOrDefault(eventId) is { } kind => isWon
                ? new(kind.SuccessEventLevel, kind.SuccessDesc, kind.EventWinProperty) : new(kind.FailedEventLevel, kind.FailedDesc, kind.EventLoseProperty),
            TravelEventType.Turntable when tables.DTTravelTurntableEvent.GetOrDefault(eventId) is { } kind => new(row.EventLevel, kind.KeyDesc, []),
            TravelEventType.MiNiGame when tables.DTTravelGameEvent.GetOrDefault(eventId) is { } kind => result switch
            {
                1 => new(Quality.A, kind.RankADesc, kind.RankAReward),
                2 => new(Quality.B, kind.RankBDesc, kind.RankBReward),
                3 => new(Quality.B, kind.RankCDesc, kind.RankCReward),
                4 => new(Quality.C, kind.RankDDesc, []),
                _ => new(Quality.C, "", [])
            },
            _ => new(Quality.C, "", [])
        };
    }

    private static TravelOutcome Met(int result, (Quality Level, string Desc, List<PropertyAddition> Attributes) won, (Quality Level, string Desc) lost) =>
        result switch
        {
            1 => new(won.Level, won.Desc, won.Attributes),
            4 => new(lost.Level, lost.Desc, []),
            _ => new(Quality.C, "", [])
        };
}
