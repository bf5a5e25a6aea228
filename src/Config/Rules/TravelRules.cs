namespace Vantry.Config;

/// <summary>The result of an event on a journey: its rating, the text for the journal, and the changes. Each attribute occurs once.</summary>
public sealed record TravelOutcome(Quality Rating, string Desc, IReadOnlyList<PropertyAddition> Attributes);

/// <summary>The rules of journeys, for client and server.</summary>
public static class TravelRules
{
    public const int MinElves = 2;

    /// <summary>The shares of an area that have to be found for its three rewards.</summary>
    public static IReadOnlyList<float> ProgressSteps { get; } = [0.3f, 0.6f, 1];

    /// <summary>The energy with which a group of elves starts.</summary>
    public static int BaseEnergy(Tables tables, int travelLevel, IEnumerable<int> capacities) =>
        capacities.Sum(capacity => EnergyOf(tables, capacity))
        + (tables.DTTravelLevel.GetOrDefault(travelLevel)?.InitialPhysicalStrength ?? 0);

    public static int EnergyOf(Tables tables, int capacity) => capacity * tables.DTGlobalConstant.Data.TravelEnergyRate;

    /// <summary>The energy with food and charms. They add an amount or a share.</summary>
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

        // Corrects rounding: a fifth more than 10 must be 12, although the float 0.2 isn't exact.
        return rate > 0 ? (int)(baseEnergy * (1 + rate) + 0.001f) : baseEnergy;
    }

    /// <summary>Whether an elf can go on a journey at all: it isn't tired, and has nothing else to do.</summary>
    public static bool CanSetOut(DRElfConfig elf, int capacity, bool isWorking) => capacity > 0 && !elf.TravelUnenable && !isWorking;

    public static bool IsFood(DRHomeItemDef item) => item.HomeItemType is HomeItemType.Food or HomeItemType.PerfectFood;

    public static bool IsCharm(DRHomeItemDef item) => item.HomeItemType == HomeItemType.LuckyCharm;

    /// <summary>Whether an area is open. It asks for the player's level, the travel level, and postcards, in this order.</summary>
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

    public static bool IsOpen(DRTravelDestination place, int postcards) =>
        place.PostCardCondition.Count == 0 || postcards >= place.PostCardCondition[0].C;

    /// <summary>Whether an elf meets the conditions of a destination.</summary>
    public static bool CanGo(DRElfConfig elf, DRTravelDestination? place) =>
        ValidatorOf(elf).ValidateAll(place?.GoCondition ?? []).Count == 0;

    /// <summary>What a player reads if an elf doesn't meet them.</summary>
    public static string BlockingReason(DRElfConfig elf, DRTravelDestination? place) =>
        ValidatorOf(elf).GetValidationMessage(place?.GoCondition ?? []);

    /// <summary>The best rating that a value reaches.</summary>
    public static TravelAttributeRating RatingOf(int value, IReadOnlyList<TravelRatingReward> steps) =>
        steps.Where(step => step.Num <= value).Select(static step => step.TravelAttributeRating).Append(TravelAttributeRating.C).Min();

    /// <summary>
    /// If a journey ends before its first good rating, the player gets a part of that reward, by the value that was reached.
    /// </summary>
    public static IEnumerable<(int Id, int Count)> PartialReward(Tables tables, int value, IReadOnlyList<TravelRatingReward> steps)
    {
        if (
            value <= 0
            || RatingOf(value, steps) != TravelAttributeRating.C
            || steps.Where(step => step.Num > value).MinBy(static step => step.Num) is not { } next
        )
        {
            return [];
        }

        return (tables.DTRewardGroup.GetOrDefault(next.ID)?.RewardList ?? [])
            .Where(static draw => draw.Count > 0)
            .Select(draw => (draw[0].ID, Math.Max(1, draw[0].Num * value / next.Num)));
    }

    /// <summary>The attribute that a challenge asks for (1 to 3), and the value that is needed.</summary>
    public static (int Asked, int Needed) ChallengeOf(string configuration)
    {
        string[] parts = configuration.Split(',');
        return parts.Length >= 2 && ParameterText.TryNumber(parts[0], out int asked) && ParameterText.TryNumber(parts[1], out int needed)
            ? (asked, needed)
            : default;
    }

    /// <summary>The result of an event; null for a duel that was declined.</summary>
    /// <param name="result">The answer that was chosen, or the rating of a game.</param>
    /// <param name="isWon">Whether a challenge was won.</param>
    public static TravelOutcome? OutcomeOf(Tables tables, int eventId, int result, bool isWon)
    {
        if (tables.DTTravelEvent.GetOrDefault(eventId) is not { } row)
        {
            return new TravelOutcome(Quality.C, "", []);
        }

        return row.EventType switch
        {
            TravelEventType.Random when tables.DTTravelRandomEvent.GetOrDefault(eventId) is { } kind => new(
                row.EventLevel,
                kind.KeyDesc,
                kind.EventProperty
            ),
            TravelEventType.Choice when tables.DTTravelChoiceEvent.GetOrDefault(eventId) is { } kind => result switch
            {
                1 => new(kind.Choice1Level, kind.EventChoice1Desc, kind.EventChoice1),
                2 => new(kind.Choice2Level, kind.EventChoice2Desc, kind.EventChoice2),
                3 => new(kind.Choice3Level, kind.EventChoice3Desc, kind.EventChoice3),
                _ => new(Quality.C, "", []),
            },
            TravelEventType.Story when tables.DTTravelStoryEvent.GetOrDefault(eventId) is { } kind => new(
                row.EventLevel,
                kind.KeyDesc,
                kind.EventProperty
            ),
            TravelEventType.SpecialStory when tables.DTTravelSpecialStoryEvent.GetOrDefault(eventId) is { } kind => new(
                row.EventLevel,
                kind.KeyDesc,
                kind.EventProperty
            ),
            TravelEventType.Encounter when tables.DTTravelEncounterEvent.GetOrDefault(eventId) is { } kind => EncounterOutcome(
                result,
                (kind.SuccessEventLevel, kind.SuccessDesc, kind.EventProperty),
                (kind.FailedEventLevel, kind.FailedDesc)
            ),
            TravelEventType.SpecialEncounter when tables.DTTravelSpecialEncounterEvent.GetOrDefault(eventId) is { } kind =>
                EncounterOutcome(
                    result,
                    (kind.SuccessEventLevel, kind.SuccessDesc, kind.EventProperty),
                    (kind.FailedEventLevel, kind.FailedDesc)
                ),
            TravelEventType.Challenge when tables.DTTravelChallengeEvent.GetOrDefault(eventId) is { } kind => isWon
                ? new(kind.SuccessEventLevel, kind.SuccessDesc, kind.EventWinProperty)
                : new(kind.FailedEventLevel, kind.FailedDesc, kind.EventLoseProperty),
            TravelEventType.SpecialChallenge when result != 1 => null,
            TravelEventType.SpecialChallenge when tables.DTTravelSpecialChallengeEvent.GetOrDefault(eventId) is { } kind => isWon
                ? new(kind.SuccessEventLevel, kind.SuccessDesc, kind.EventWinProperty)
                : new(kind.FailedEventLevel, kind.FailedDesc, kind.EventLoseProperty),
            TravelEventType.Turntable when tables.DTTravelTurntableEvent.GetOrDefault(eventId) is { } kind => new(
                row.EventLevel,
                kind.KeyDesc,
                []
            ),
            TravelEventType.MiNiGame when tables.DTTravelGameEvent.GetOrDefault(eventId) is { } kind => result switch
            {
                1 => new(Quality.A, kind.RankADesc, kind.RankAReward),
                2 => new(Quality.B, kind.RankBDesc, kind.RankBReward),
                3 => new(Quality.B, kind.RankCDesc, kind.RankCReward),
                4 => new(Quality.C, kind.RankDDesc, []),
                _ => new(Quality.C, "", []),
            },
            _ => new(Quality.C, "", []),
        };
    }

    private static TravelOutcome EncounterOutcome(
        int result,
        (Quality Level, string Desc, List<PropertyAddition> Attributes) won,
        (Quality Level, string Desc) lost
    ) =>
        result switch
        {
            1 => new(won.Level, won.Desc, won.Attributes),
            4 => new(lost.Level, lost.Desc, []),
            _ => new(Quality.C, "", []),
        };

    private static TravelConditionValidator ValidatorOf(DRElfConfig elf) =>
        new()
        {
            CurrentQuality = elf.Quality,
            CurrentLevel = elf.Level,
            CurrentSpiritChain = elf.KeyChain,
        };
}

/// <summary>How the player answers a challenge on a journey.</summary>
public static class ChallengeAnswer
{
    public const int Accepted = 1;
    public const int Declined = 2;
}
