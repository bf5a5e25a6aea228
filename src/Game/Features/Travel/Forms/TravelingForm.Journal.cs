/*
 * Turns travel logs and table rows into the lines of the journal list. InitEventLog rebuilds the
 * whole list from the stored logs, while AddDayEventLog appends the day and the foreword when an
 * event begins; the result line follows later, from FinishStep. Both ways give the order day,
 * foreword, result, and both count with m_Days.
 */
using GameExpand;

namespace Vantry.Game;

// The journal of the journey.
public sealed partial class TravelingForm
{
    /// <summary>
    /// The last day number used. InitEventLog starts it again from 0, and AddDayEventLog goes on
    /// from there: after three logs the next day is 4.
    /// </summary>
    private int m_Days;

    /// <summary>The line that announces an event before its result; null for events without a choice or contest.</summary>
    private static TravelingFormListItemModel? JournalInfoToItemModelForewordDesc(int eventId)
    {
        // A missing row in either table also gives null, so the callers simply leave the line out.
        string? term = Tables.DTTravelEvent.GetOrDefault(eventId)?.EventType switch
        {
            TravelEventType.Choice => Tables.DTTravelChoiceEvent.GetOrDefault(eventId)?.ForewordDesc,
            TravelEventType.Story => Tables.DTTravelStoryEvent.GetOrDefault(eventId)?.ForewordDesc,
            TravelEventType.Encounter => Tables.DTTravelEncounterEvent.GetOrDefault(eventId)?.ForewordDesc,
            TravelEventType.Challenge => Tables.DTTravelChallengeEvent.GetOrDefault(eventId)?.ForewordDesc,
            TravelEventType.SpecialStory => Tables.DTTravelSpecialStoryEvent.GetOrDefault(eventId)?.ForewordDesc,
            TravelEventType.SpecialEncounter => Tables.DTTravelSpecialEncounterEvent.GetOrDefault(eventId)?.ForewordDesc,
            TravelEventType.SpecialChallenge => Tables.DTTravelSpecialChallengeEvent.GetOrDefault(eventId)?.ForewordDesc,
            TravelEventType.Turntable => Tables.DTTravelTurntableEvent.GetOrDefault(eventId)?.ForewordDesc,
            TravelEventType.MiNiGame => Tables.DTTravelGameEvent.GetOrDefault(eventId)?.ForewordDesc,
            _ => null,
        };
        return term == null ? null : new TravelingFormListItemModel { IsDesc = true, Desc = Texts.Get(term) };
    }

    /// <summary>The line for the result of an event; null for a duel that was declined.</summary>
    private static TravelingFormListItemModel? JournalInfoToItemModel(USER_TRAVEL_LOG log)
    {
        // The outcome depends on the event, the player's result and the server's result together.
        // OnComBoInit uses the same row for the rating on the banner, so banner and journal agree.
        if (TravelRules.OutcomeOf(Tables, log.EventId, log.Result, log.ServerResult == 1) is not { } outcome)
        {
            return null;
        }

        var row = new TravelingFormListItemModel { Rating = outcome.Rating, Desc = Texts.Get(outcome.Desc) };
        foreach (var gain in outcome.Attributes)
        {
            // If an attribute occurs twice in the outcome, the later entry replaces the earlier
            // one.
            row.Attributes[gain.TravelAttributeType] = gain.Chance;
        }

        return row;
    }

    private void InitEventLog()
    {
        m_Days = 0;
        List<TravelingFormListItemModel?> rows =
        [
            new TravelingFormListItemModel { IsDesc = true, Desc = Texts.Get("Travel/Event/ForewordDesc") },
        ];
        foreach (var log in Travel.TravelLogList)
        {
            // The day is written even if the event has neither foreword nor result, so the numbers
            // have no gaps. The helpers may return null here.
            rows.AddRange([
                new TravelingFormListItemModel { Days = ++m_Days },
                JournalInfoToItemModelForewordDesc(log.EventId),
                JournalInfoToItemModel(log),
            ]);
        }

        // OfType drops the nulls, so the adapter gets only real lines.
        m_Adapter.SetItems(rows.OfType<TravelingFormListItemModel>());
    }

    private void AddDayEventLog(int eventId)
    {
        m_Adapter.AddLast(new TravelingFormListItemModel { Days = ++m_Days });
        if (JournalInfoToItemModelForewordDesc(eventId) is { } foreword)
        {
            m_Adapter.AddLast(foreword);
        }
    }
}
