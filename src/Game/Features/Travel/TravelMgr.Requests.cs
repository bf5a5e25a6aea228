using CommonMap;
using GameExpand;
using Google.Protobuf;

namespace Vantry.Game;

// The requests of a journey, and what their answers change.
public sealed partial class TravelMgr
{
    private Action? m_OnTravelEnd;

    // The player's answer to an event, until the server has confirmed it. It is sent again if necessary, so that no game has to be played
    // twice.
    private (int EventId, Action Resend)? m_UnconfirmedAnswer;

    /// <summary>The end of the last journey, until the player has seen all of it.</summary>
    public S_USER_TRAVEL_END? TRAVEL_END { get; private set; }
    public S_USER_TRAVEL_EVENT_TRUNTABLE? TRAVEL_EVENT_TRUNTABLE { get; private set; }
    public List<CommonRewardInfo> EndingRewardInfo { get; } = [];

    /// <summary>Finished journeys, the newest first.</summary>
    public List<USER_TRAVEL_LOG_INFO> TravelLogSList { get; } = [];

    /// <param name="type">1 for ordinary places, 2 for special ones.</param>
    public void C_USER_TRAVEL_START(
        IEnumerable<string> elfIds,
        int type,
        IEnumerable<int> food,
        IEnumerable<int> luckItemIds,
        int destinationId,
        Action callback
    ) =>
        Scope.Claim(
            new C_USER_TRAVEL_START
            {
                ElfIds = { elfIds },
                DestinationId = destinationId,
                Type = type,
                FoodsIds = { food },
                LuckyItemIds = { luckItemIds.Select(static id => id.ToString(CultureInfo.InvariantCulture)) },
            },
            (S_USER_TRAVEL_START reply) =>
            {
                State = JourneyState.Resting;
                DestinationId = reply.DestinationId;
                SetTravellers(reply.ElfIds);
                Knowledge = reply.Knowledge;
                Specialty = reply.Specialty;
                Temperament = reply.Temperament;
                RememberValues();
                Energy = reply.Energy;
                InitEnergy = reply.InitEnergy;
                m_IsUseExclusiveCoupon = reply.IsUseExclusiveCoupon == 1;
                EventId = 0;
                m_CurrentTravelProcess = 0;
                TravelLogList.Clear();
                callback();
            },
            ReadUncertainJourney
        );

    /// <summary>Takes a step. The next one can begin when the player has seen its gains.</summary>
    public void C_USER_TRAVEL_GO()
    {
        if (State != JourneyState.Resting)
        {
            return;
        }

        State = JourneyState.Going;
        var request = new C_USER_TRAVEL_GO { IsActionTicket = ActionTicketCount > 0 };
        if (GuideManager.Instance.JustCheckGuide(GuideID.ModelGuide_TravelEnter_2) != GuideID.None)
        {
            request.Guide = (int)GuideID.ModelGuide_TravelEnter_2;
        }

        AskDuringTravel<S_USER_TRAVEL_GO>(
            request,
            reply =>
            {
                EventId = reply.EventId;
                Energy = reply.Energy;
                ActionTicketCount = reply.ActionTicketQuantity;
                EventType = Tables.DTTravelEvent.GetOrDefault(EventId)?.EventType ?? TravelEventType.Random;
                StoreGains(reply.AddKnowledge, reply.AddSpecialty, reply.AddTemperament, reply.TravelLog);
                AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource);
                GameEntry.Event.Fire(this, TravelEnegryEventArgs.Create(reply.ActionTicketQuantity));
            }
        );
    }

    /// <summary>Called when the player has seen what the current event has brought.</summary>
    public void OnResultSeen()
    {
        if (State == JourneyState.Going)
        {
            m_CurrentTravelProcess = TravelLogList.Count;
            EventId = 0;
            State = JourneyState.Resting;
        }
    }

    /// <param name="rank">The rating of the game, from 1 for the best to 4 for a lost one.</param>
    public void C_USER_TRAVEL_EVENT_GAME_FINISH(int rank) =>
        AskDuringTravel<S_USER_TRAVEL_EVENT_GAME_FINISH>(
            new C_USER_TRAVEL_EVENT_GAME_FINISH { Rank = rank },
            reply =>
            {
                StoreGains(reply.AddKnowledge, reply.AddSpecialty, reply.AddTemperament, reply.TravelLog);
                AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource);
                OnComboChanged();
            }
        );

    public void C_USER_TRAVEL_EVENT_CHOICES(int choice) =>
        AskDuringTravel<S_USER_TRAVEL_EVENT_CHOICES>(
            new C_USER_TRAVEL_EVENT_CHOICES { Choice = choice },
            reply =>
            {
                StoreGains(reply.AddKnowledge, reply.AddSpecialty, reply.AddTemperament, reply.TravelLog);
                OnComboChanged();
            }
        );

    /// <param name="choice">1 accepts the duel, 2 declines it.</param>
    public void USER_TRAVEL_EVENT_SPECIAL_CHALLENGE(int choice) =>
        AskDuringTravel<S_USER_TRAVEL_EVENT_SPECIAL_CHALLENGE>(
            new C_USER_TRAVEL_EVENT_SPECIAL_CHALLENGE { Choice = choice },
            reply =>
            {
                StoreGains(reply.AddKnowledge, reply.AddSpecialty, reply.AddTemperament, reply.TravelLog);
                AddPrize(reply.Resource);
                RewardInfoManager.Show(reply.Resource, OnComboChanged);
            }
        );

    /// <summary>Asks where the wheel stops. The prize is added at once, and shown by <see cref="OnSettlementTurntable"/>.</summary>
    public void USER_TRAVEL_EVENT_TRUNTABLE(Action<int> action) =>
        AskDuringTravel<S_USER_TRAVEL_EVENT_TRUNTABLE>(
            new C_USER_TRAVEL_EVENT_TRUNTABLE(),
            reply =>
            {
                TRAVEL_EVENT_TRUNTABLE = reply;
                StoreGains(0, 0, 0, reply.TravelLog);
                AddPrize(reply.Resource);
                action(reply.WinKey);
            }
        );

    /// <summary>Shows the prize after the wheel has stopped.</summary>
    public void OnSettlementTurntable()
    {
        if (TRAVEL_EVENT_TRUNTABLE is { } spun)
        {
            TRAVEL_EVENT_TRUNTABLE = null;
            RewardInfoManager.Show(spun.Resource, OnComboChanged);
        }
    }

    public void C_USER_TRAVEL_END(Action onTravelEnd)
    {
        if (State is not (JourneyState.Ending or JourneyState.Unknown))
        {
            State = JourneyState.Ending;
            m_OnTravelEnd = onTravelEnd;
            AskDuringTravel<S_USER_TRAVEL_END>(new C_USER_TRAVEL_END(), reply => OnTravelEnd(reply, onTravelEnd));
        }
    }

    /// <summary>Called when the player has seen the end of the last journey.</summary>
    public void FinishTravel()
    {
        if (State == JourneyState.Unpacking)
        {
            State = JourneyState.AtHome;
            TRAVEL_END = null;
            DestinationId = 0;
            TravelIngElfIds.Clear();
        }
    }

    public void C_USER_TRAVEL_LOG_LIST(Action? action = null) =>
        Scope.Ask<S_USER_TRAVEL_LOG_LIST>(
            new C_USER_TRAVEL_LOG_LIST(),
            reply =>
            {
                Refill(TravelLogSList, reply.List);
                action?.Invoke();
            }
        );

    private void OnTravelEnd(S_USER_TRAVEL_END reply, Action onTravelEnd)
    {
        m_OnTravelEnd = null;
        State = JourneyState.Unpacking;
        TRAVEL_END = reply;
        AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource, UIExtension.GetSceneStart());
        // The stamps for a repeated postcard, which the player sees after the postcard.
        AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource2, UIExtension.GetSceneStart());
        ElfInfo[] elves = [.. TravelIngElfIds.Select(ElfMgr.Instance.GetElf).OfType<ElfInfo>()];
        Array.ForEach(elves, static elf => elf.ElfWorkCapacityLeft = 0);
        ThinkingAnalyticsMgr.TravelProcess(
            [.. elves.Select(static elf => elf.DRElf.ID)],
            Tables.DTTravelDestination.GetOrDefault(DestinationId)?.Name ?? "",
            m_IsUseExclusiveCoupon,
            TravelLogList.ConvertAll(static log => log.EventId),
            Knowledge,
            Specialty,
            Temperament
        );
        Refill(
            EndingRewardInfo,
            RewardInfoManager
                .GetRewardInfo(reply.Resource)
                .Concat(reply.OldRewardData.Select(static reward => new CommonRewardInfo(reward.ConfigId, reward.Quantity)))
        );
        TravelLogList.Clear();
        ActionTicketCount = 0;
        EventId = 0;
        GameEntry.Event.Fire(this, TravelCountUpdateEventArgs.Create(++TravelCount));
        onTravelEnd();
        GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.Travel));
        USER_TRAVEL_CARD_INFO();
    }

    // If there is no answer, the state of the journey is unknown. It is read again, and the journey goes on from there.
    private void AskDuringTravel<T>(IMessage request, Action<T> onReply, bool isRepeated = false)
        where T : IMessage<T>, new()
    {
        int eventId = EventId;
        Scope.Ask(
            request,
            onReply,
            () =>
            {
                m_UnconfirmedAnswer =
                    eventId == 0 || isRepeated && Request.IsRefused
                        ? null
                        : (eventId, () => AskDuringTravel(request, onReply, isRepeated: true));
                ReadUncertainJourney();
            }
        );
    }

    private void ReadUncertainJourney()
    {
        State = JourneyState.Unknown;
        ReadJourney();
    }

    private void StoreGains(int knowledge, int specialty, int temperament, USER_TRAVEL_LOG? log)
    {
        Dic_GO.Clear();
        AddGain(TravelAttributeType.Knowledge, knowledge);
        AddGain(TravelAttributeType.Specialty, specialty);
        AddGain(TravelAttributeType.Temperament, temperament);

        RememberValues();
        Knowledge = Math.Max(0, Knowledge + knowledge);
        Specialty = Math.Max(0, Specialty + specialty);
        Temperament = Math.Max(0, Temperament + temperament);
        if (log != null)
        {
            TravelLogList.Add(log);
        }
    }

    private void AddGain(TravelAttributeType type, int gain)
    {
        if (gain != 0)
        {
            Dic_GO[type] = gain;
        }
    }

    // Free steps belong to the journey, and not to the player's purse.
    private void AddPrize(RESOURCE? resource)
    {
        ActionTicketCount +=
            resource
                ?.ChangeProps.Where(static prop => prop.PropId == (int)CurrencyType.TravelSpecialTicket)
                .Sum(static prop => prop.Quantity)
            ?? 0;
        AnalysisServerMgr.SyncAnalysisServerResourceData(resource);
    }

    private void OnComboChanged() => GameEntry.Event.Fire(this, TravelComboEventArgs.Create());
}
