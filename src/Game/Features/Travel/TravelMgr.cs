using GameExpand;

namespace Vantry.Game;

/// <summary>The kind of destinations that the player looks at.</summary>
public enum TravelEnum
{
    OrdinaryTravel,
    SpecialTravel,
}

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

    // Whether the state of the journey must be read from the server, because an answer is missing or none has arrived yet.
    private bool m_IsUncertain = true;

    public bool IsUnlocked { get; private set; }
    public int Level { get; set; }

    /// <summary>The row of the player's travel level; null before the server has sent the level.</summary>
    public DRTravelLevel? DRTravelLevel => Tables.DTTravelLevel.GetOrDefault(Level);
    public int MaxTravelTicket => DRTravelLevel?.MaxTicketCount ?? 0;
    public int MaxDestinationStarLevel => DRTravelLevel?.MaxDestinationLevel ?? 0;
    public int MaxElfCount => DRTravelLevel?.MaxElfCount ?? 0;

    /// <summary>What the next level costs besides gold.</summary>
    public List<ItemNumGroup> Materials => PurseRules.PriceOf(Tables, DRTravelLevel?.ConsumedItem ?? 0);

    /// <summary>The destination of the current journey; 0 if there is none.</summary>
    public int DestinationId { get; set; } = 1;
    public List<string> TravelIngElfIds { get; } = [];
    public int Knowledge { get; private set; }
    public int Specialty { get; private set; }
    public int Temperament { get; private set; }
    public int Energy { get; private set; }
    public int InitEnergy { get; private set; }

    /// <summary>The current event of the journey; 0 if there is none.</summary>
    public int EventId { get; set; }
    public TravelEventType EventType { get; private set; }

    /// <summary>The number of events on this journey so far.</summary>
    public int m_CurrentTravelProcess { get; set; }

    /// <summary>The number of free steps.</summary>
    public int ActionTicketCount { get; set; }
    public bool m_IsUseExclusiveCoupon { get; private set; }
    public int TravelCount { get; private set; }
    public List<USER_TRAVEL_LOG> TravelLogList { get; } = [];

    /// <summary>The changes of the attributes by the last step.</summary>
    public Dictionary<TravelAttributeType, int> Dic_GO { get; } = [];

    /// <summary>True from the start of a step until its gains were seen.</summary>
    public bool IsGoing { get; set; }

    public Dictionary<int, USER_TRAVEL_AREA> TravelArea { get; } = [];
    public TravelEnum CurrentTravelEnum { get; set; }
    public int CurrentTravelArea { get; set; } = TravelAreaId.BathtubBay;
    public int CurrentSelectAddressId { get; set; } = TravelPlaceId.TeacupHarbour;

    /// <summary>The destinations of the selected area.</summary>
    public List<DRTravelDestination> listDes { get; } = [];
    public List<int> CurrentSpecialList { get; } = [];
    public List<DRTravelDestination> dRTravelSpecialDestinations { get; } = [];

    /// <summary>The choice for the next journey: the elves, their strength in all, and what they carry.</summary>
    public List<ElfInfo> m_SelectedElfInfos { get; } = [];
    public int EnSum { get; set; }

    /// <summary>A destination that only a direct ticket leads to; 0 for any other.</summary>
    public int m_AssignedDestinationConfigId { get; set; }
    public List<int> CurrentFoodSelectId { get; } = [];
    public List<int> CurrentLuckSelectId { get; } = [];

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

    /// <summary>Selects the farthest open area, and in it the destination that needs the most postcards.</summary>
    public void UpdatePostCardToSelectDes()
    {
        foreach (var area in Tables.DTTravelArea.DataList)
        {
            if (!area.DestinationType && TravelRules.IsOpen(area, UserDataManager.Instance.GetLevel(), Level))
            {
                CurrentTravelArea = area.ID;
            }
        }

        CommonAreaListDes();
    }

    public void UpdateToArea(int areaId)
    {
        CurrentTravelArea = areaId;
        CommonAreaListDes();
    }

    public void GetSpecialDesList()
    {
        CurrentSpecialList.Clear();
        CurrentSpecialList.AddRange(Tables.DTTravelArea.DataList.Where(static area => area.DestinationType).Select(static area => area.ID));
        dRTravelSpecialDestinations.Clear();
        dRTravelSpecialDestinations.AddRange(Tables.DTTravelDestination.DataList.Where(place => CurrentSpecialList.Contains(place.Area)));
    }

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

    private void CommonAreaListDes()
    {
        listDes.Clear();
        listDes.AddRange(Tables.DTTravelDestination.DataList.Where(place => place.Area == CurrentTravelArea));
        // If several destinations need the same number of postcards, the last one is selected.
        CurrentSelectAddressId =
            listDes
                .Where(place => place.PostCardCondition.Count > 0 && TravelRules.IsOpen(place, CurrentPostCardNum))
                .Aggregate(
                    (DRTravelDestination?)null,
                    static (best, place) => best == null || place.PostCardCondition[0].C >= best.PostCardCondition[0].C ? place : best
                )
                ?.ID
            ?? TravelPlaceId.TeacupHarbour;
    }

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
        if (reply.DestinationId == 0 && m_OnTravelEnd is { } onTravelEnd && m_IsUncertain)
        {
            // The journey has ended, but the answer about its end was lost.
            m_OnTravelEnd = null;
            Scope.Ask<S_USER_TRAVEL_END>(new C_USER_TRAVEL_END(), end => OnTravelEnd(end, onTravelEnd), ReadJourney);
            return;
        }

        bool isOtherLevel = Level != reply.Level;
        TravelCount = reply.TravelCount;
        Level = reply.Level;
        Refill(CardGroupRewardIds, reply.CardGroupRewardIds);
        SetAreas(reply.AreaList);
        if (m_IsUncertain)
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

    private void SetJourney(S_USER_TRAVEL_INFO reply)
    {
        m_IsUncertain = false;
        m_OnTravelEnd = null;
        IsGoing = false;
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
