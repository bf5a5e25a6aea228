using GameExpand;

namespace Vantry.Server;

/// <summary>The events of a journey, and their rewards.</summary>
internal static class TravelEvents
{
    /// <summary>Draws the next event. Each has a limit for how often it happens, and some happen only in one place.</summary>
    /// <param name="isFirstVisit">Whether the player has never been there: the place may have an event for the first visit.</param>
    /// <param name="isLast">Whether nobody can go on after this step.</param>
    /// <param name="isSimple">Whether to leave out events that need an answer.</param>
    public static DRTravelEvent DrawEvent(DRTravelDestination place, JourneyData journey, bool isFirstVisit, bool isLast, bool isSimple)
    {
        const int c_NecessaryStep = 3;
        var table = World.Tables.DTTravelEvent;
        var necessary = isFirstVisit && !isSimple ? table.GetOrDefault(place.NecessaryEvent) : null;
        // A duel comes with the last step, because it asks for more than the first steps bring.
        if (
            necessary != null
            && !journey.Met.Contains(necessary.ID)
            && (necessary.EventType == TravelEventType.SpecialChallenge ? isLast : journey.Steps >= c_NecessaryStep)
        )
        {
            return necessary;
        }

        // On later visits a duel comes by chance, as soon as it can be won.
        List<DRTravelEvent> all =
        [
            .. table.DataList.Where(row =>
                row.EventChance > 0
                && (!isSimple || row.EventType == TravelEventType.Random)
                && (!row.SpecialEvent || place.SpecialEvent.Contains(row.ID))
                && row != necessary
                && (
                    row.EventType != TravelEventType.SpecialChallenge
                    || IsWon(journey, World.Tables.DTTravelSpecialChallengeEvent.Get(row.ID).ChallengeConfiguration)
                )
            ),
        ];
        List<DRTravelEvent> fresh = [.. all.Where(row => journey.Met.Count(id => id == row.ID) < row.EventMax)];
        var rows = fresh.Count > 0 ? fresh : all;
        return rows[Chance.PickIndex(rows, static row => row.EventChance)];
    }

    public static bool IsWon(JourneyData journey, string configuration)
    {
        var (asked, needed) = TravelRules.ChallengeOf(configuration);
        int reached = (TravelAttributeType)asked switch
        {
            TravelAttributeType.Knowledge => journey.Knowledge,
            TravelAttributeType.Specialty => journey.Specialty,
            TravelAttributeType.Temperament => journey.Temperament,
            _ => asked,
        };
        return reached >= needed;
    }

    /// <summary>The groups of rewards for an event that was successful.</summary>
    public static List<int> RewardsOf(DRTravelEvent happened, bool isWon)
    {
        var tables = World.Tables;
        return happened.EventType switch
        {
            TravelEventType.Story => tables.DTTravelStoryEvent.Get(happened.ID).EventReward,
            TravelEventType.SpecialStory => tables.DTTravelSpecialStoryEvent.Get(happened.ID).EventReward,
            TravelEventType.Challenge when isWon => tables.DTTravelChallengeEvent.Get(happened.ID).EventReward,
            TravelEventType.SpecialChallenge when isWon => tables.DTTravelSpecialChallengeEvent.Get(happened.ID).EventReward,
            TravelEventType.Encounter when isWon => Only(tables.DTTravelEncounterEvent.Get(happened.ID).EventReward),
            TravelEventType.SpecialEncounter when isWon => Only(tables.DTTravelSpecialEncounterEvent.Get(happened.ID).EventReward),
            _ => [],
        };

        static List<int> Only(int group) => group > 0 ? [group] : [];
    }

    /// <summary>The small game that is played in an event; 0 if there is none.</summary>
    public static int GameOf(DRTravelEvent happened) =>
        happened.EventType switch
        {
            TravelEventType.MiNiGame => World.Tables.DTTravelGameEvent.Get(happened.ID).GameID,
            TravelEventType.Encounter => World.Tables.DTTravelEncounterEvent.Get(happened.ID).GameID,
            TravelEventType.SpecialEncounter => World.Tables.DTTravelSpecialEncounterEvent.Get(happened.ID).GameID,
            _ => 0,
        };

    /// <summary>Everything that a resource adds, as a list.</summary>
    public static IEnumerable<TRAVEL_OLD_REWARD_DATA> Gains(RESOURCE resource)
    {
        var currency = resource.ChangeCurrency;
        (int Id, int Count)[] gains =
        [
            ((int)CurrencyType.Gold, currency?.Gold ?? 0),
            ((int)CurrencyType.Wood, currency?.Wood ?? 0),
            ((int)CurrencyType.Diamond, currency?.Diamond ?? 0),
            .. resource.ChangeProps.Select(static prop => (prop.PropId, prop.Quantity)),
            .. resource.ChangeHomeProps.Select(static prop => (prop.PropId, prop.Quantity)),
            .. resource.WaitPlaceItems.Concat(resource.AddItems).Select(static item => ((int)item.ConfigId, 1)),
            .. resource.AddHomeItems.Select(static item => ((int)item.ConfigId, 1)),
            .. resource.AddElf.Select(static elf => (elf.ConfigId ?? 0, 1)),
        ];
        return gains
            .Where(static gain => gain.Count > 0)
            .GroupBy(static gain => gain.Id)
            .Select(static same => new TRAVEL_OLD_REWARD_DATA { ConfigId = same.Key, Quantity = same.Sum(static gain => gain.Count) });
    }
}
