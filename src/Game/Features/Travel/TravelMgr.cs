using GameExpand;

namespace Vantry.Game;

/// <summary>
/// The player's journeys: the current one, the preparation of the next, and the collections. The server decides their course.
/// </summary>
public sealed partial class TravelMgr : MonoSingLeton<TravelMgr>
{
    private const float c_RetrySeconds = 5;

    private Action? m_OnInitComplete;
    private readonly int[] m_ValuesBefore = new int[3];
    private Owned? m_StateRequest;
    private int m_PostcardsBefore;
    private Dictionary<int, int> m_MaterialCounts = [];

    public bool IsUnlocked { get; private set; }
    public int Level { get; private set; }

    /// <summary>The row of the player's travel level; null before the server has sent the level.</summary>
    public DRTravelLevel? DRTravelLevel => Tables.DTTravelLevel.GetOrDefault(Level);
    public int MaxTravelTicket => DRTravelLevel?.MaxTicketCount ?? 0;
    public int MaxDestinationStarLevel => DRTravelLevel?.MaxDestinationLevel ?? 0;
    public int MaxElfCount => DRTravelLevel?.MaxElfCount ?? 0;

    /// <summary>What the next level costs besides gold.</summary>
    public List<ItemNumGroup> Materials => PurseRules.PriceOf(Tables, DRTravelLevel?.ConsumedItem ?? 0);

    public JourneyState State { get; private set; }

    /// <summary>The destination of the current journey; 0 if there is none, and 1 before the server has said it.</summary>
    public int DestinationId { get; private set; } = 1;
    public List<string> TravelIngElfIds { get; } = [];
    public int Knowledge { get; private set; }
    public int Specialty { get; private set; }
    public int Temperament { get; private set; }
    public int Energy { get; private set; }
    public int InitEnergy { get; private set; }

    /// <summary>The current event of the journey; 0 if there is none.</summary>
    public int EventId { get; private set; }
    public TravelEventType EventType { get; private set; }

    /// <summary>How many events of this journey the player has seen to their end.</summary>
    public int m_CurrentTravelProcess { get; private set; }

    /// <summary>The number of free steps.</summary>
    public int ActionTicketCount { get; private set; }
    public bool m_IsUseExclusiveCoupon { get; private set; }
    public int TravelCount { get; private set; }
    public List<USER_TRAVEL_LOG> TravelLogList { get; } = [];

    /// <summary>The changes of the attributes by the last step.</summary>
    public Dictionary<TravelAttributeType, int> Dic_GO { get; } = [];

    /// <summary>True from the start of a step until its gains were seen.</summary>
    public bool IsGoing => State == JourneyState.Going;

    public Dictionary<int, USER_TRAVEL_AREA> TravelArea { get; } = [];

    private static Tables Tables => GameEntry.ConfigTable.Tables;

    public override void Init()
    {
        // A new postcard may open another destination. Otherwise the player's choice is kept.
        Scope.Subscribe<PostCardUpdateEventArgs>(_ =>
        {
            if (CurrentTravelEnum == TravelEnum.OrdinaryTravel && CurrentPostCardNum != m_PostcardsBefore)
            {
                UpdatePostCardToSelectDes();
            }

            m_PostcardsBefore = CurrentPostCardNum;
        });
        // An answer may have been lost with the old connection.
        Scope.Subscribe<WebSocketConnectSuccessEventArgs>(_ =>
        {
            if (IsUnlocked)
            {
                ReadJourney();
            }
        });
    }

    /// <summary>The login only waits for this data if the function is open.</summary>
    public void Initialization(Action onComplete)
    {
        IsUnlocked = FunctionUnlockMgr.Instance.IsMeetUnlockCondition(GameFunctionType.Travel);
        if (IsUnlocked)
        {
            m_OnInitComplete = onComplete;
            Initialization();
        }
        else
        {
            onComplete();
            FunctionUnlockMgr.Instance.AddUnlockConditionMeetListener(GameFunctionType.Travel, Initialization);
        }
    }

    /// <summary>Asks the server for the state of the journeys, and repeats this until it answers.</summary>
    public void Initialization()
    {
        IsUnlocked = true;
        InitPostCardData();
        ReadJourney();
    }

    /// <summary>Takes over the current journey as the server describes it.</summary>
    public void SetJourney(S_USER_TRAVEL_INFO reply)
    {
        State =
            reply.DestinationId == 0 ? JourneyState.AtHome
            : reply.EventId == 0 ? JourneyState.Resting
            : JourneyState.Going;
        m_OnTravelEnd = null;
        DestinationId = reply.DestinationId;
        ActionTicketCount = reply.ActionTicketQuantity;
        Knowledge = reply.Knowledge;
        Specialty = reply.Specialty;
        Temperament = reply.Temperament;
        Energy = reply.Energy;
        InitEnergy = reply.InitEnergy;
        m_CurrentTravelProcess = reply.EventCount;
        m_IsUseExclusiveCoupon = reply.IsUseExclusiveCoupon == 1;
        RememberValues();
        SetTravellers(reply.ElfIds);
        Refill(TravelLogList, reply.TravelLogList);
        EventId = reply.EventId;
        if (Tables.DTTravelEvent.GetOrDefault(EventId) is { } travelEvent)
        {
            EventType = travelEvent.EventType;
        }

        var unconfirmed = m_UnconfirmedAnswer;
        m_UnconfirmedAnswer = null;
        if (unconfirmed?.EventId == EventId)
        {
            unconfirmed.Value.Resend();
        }
        else
        {
            GameEntry.Event.Fire(this, TravelRestoredEventArgs.Create());
        }
    }

    /// <summary>The rating of an attribute's value in an area.</summary>
    public static TravelAttributeRating GetRating(int value, List<TravelRatingReward> steps) => TravelRules.RatingOf(value, steps);

    public int ValueOf(TravelAttributeType type) =>
        type switch
        {
            TravelAttributeType.Knowledge => Knowledge,
            TravelAttributeType.Specialty => Specialty,
            _ => Temperament,
        };

    /// <summary>The value of an attribute before the current step. The data changes at once, but the animations play later.</summary>
    public int ValueBefore(TravelAttributeType type) => m_ValuesBefore[(int)type - 1];

    /// <summary>The discovered share of an area, from 0 to 1.</summary>
    public float GetAreaProgress(int areaId)
    {
        int all = Tables.DTTravelArea.GetOrDefault(areaId)?.TotalExplorationCount ?? 0;
        return all > 0 && TravelArea.TryGetValue(areaId, out var found) ? (float)found.CollectRewards.Count / all : 0;
    }

    public bool CanLevelUp() =>
        DRTravelLevel is { } row
        && Tables.DTTravelLevel.GetOrDefault(Level + 1) != null
        && ConditionMgr.Instance.IsMeetCondition(row.LvUpCondition)
        && UserDataManager.Instance.GetGold() >= row.ConsumedCoin
        && Materials.TrueForAll(part => CountOf(part.ID) >= part.Num);

    /// <summary>How much of a material the player has, wherever it lies.</summary>
    public int CountOf(int material) => m_MaterialCounts.GetValueOrDefault(material, GameResourceMgr.GetResourceNum(material));

    /// <summary>Counts the materials on the merge map, which are unknown while the player is elsewhere.</summary>
    public void CountMaterials() =>
        ItemMgr.Instance.CountElsewhere(
            Materials.Select(static part => part.ID),
            counts =>
            {
                m_MaterialCounts = counts;
                foreach (var (id, count) in counts)
                {
                    GameEntry.Event.Fire(this, GameResourceUpdateEventArgs.Create(id, count));
                }
            }
        );

    private void ReadJourney()
    {
        m_StateRequest?.End();
        m_StateRequest = Scope.Ask<S_USER_TRAVEL_INFO>(
            new C_USER_TRAVEL_INFO(),
            S_USER_TRAVEL_INFO,
            () => m_StateRequest = Scope.Delay(c_RetrySeconds, ReadJourney)
        );
    }

    private void S_USER_TRAVEL_INFO(S_USER_TRAVEL_INFO reply)
    {
        if (reply.DestinationId == 0 && m_OnTravelEnd is { } onTravelEnd && State == JourneyState.Unknown)
        {
            // The journey has ended, but the answer about its end was lost.
            Scope.AskOnce<S_USER_TRAVEL_END>(
                new C_USER_TRAVEL_END(),
                end => OnTravelEnd(end, onTravelEnd),
                () =>
                {
                    if (Request.IsRefused)
                    {
                        m_OnTravelEnd = null;
                    }

                    ReadJourney();
                }
            );
            return;
        }

        bool isOtherLevel = Level != reply.Level;
        TravelCount = reply.TravelCount;
        Level = reply.Level;
        Refill(CardGroupRewardIds, reply.CardGroupRewardIds);
        SetAreas(reply.AreaList);
        if (State == JourneyState.Unknown)
        {
            SetJourney(reply);
        }

        var complete = m_OnInitComplete;
        m_OnInitComplete = null;
        complete?.Invoke();
        InitRedDot();
        FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.Travel);
        if (isOtherLevel)
        {
            GameEntry.Event.Fire(this, TravelLevelUpdateEventArgs.Create());
        }

        C_USER_TRAVEL_LOG_LIST();
        USER_TRAVEL_CARD_INFO();
    }

    private void SetTravellers(IEnumerable<string> elfIds)
    {
        Refill(TravelIngElfIds, elfIds);
        TravelIngElfIds.ForEach(ElfMgr.Instance.SetElfToTravel);
        ElfListManager.Instance.UpdateMainRedDot();
    }

    private void RememberValues()
    {
        for (int i = 0; i < m_ValuesBefore.Length; i++)
        {
            m_ValuesBefore[i] = ValueOf((TravelAttributeType)(i + 1));
        }
    }

    private void SetAreas(IEnumerable<USER_TRAVEL_AREA> areas)
    {
        TravelArea.Clear();
        foreach (var area in areas)
        {
            TravelArea[area.AreaId] = area;
        }
    }

    private static void Refill<T>(List<T> list, IEnumerable<T> items)
    {
        list.Clear();
        list.AddRange(items);
    }
}
