using GameExpand;

namespace Vantry.Game;

/// <summary>Where the journeys lead that the player looks at.</summary>
public enum TravelEnum
{
    OrdinaryTravel,
    SpecialTravel
}

/// <summary>The player's journeys: the one under way, what is being prepared, and what earlier ones have left. The server decides all of it.</summary>
public sealed partial class TravelMgr : MonoSingLeton<TravelMgr>
{
    public const int SpecialArea = 101, SpecialPlace = 20101;

    private const int c_FirstArea = 1, c_FirstPlace = 101;
    private const float c_AskAgain = 5;

    private Action? m_OnInitComplete;
    private readonly int[] m_Before = new int[3];
    private Owned? m_Asked;
    private int m_PostcardsBefore;

    // An answer about the journey is missing, or none has come yet: only the server knows how it stands.
    private bool m_IsUncertain = true;

    public bool IsUnlocked { get; private set; }
    public int Level { get; set; }

    /// <summary>What the player's level allows. None before the server has told it.</summary>
    public DRTravelLevel? DRTravelLevel => Tables.DTTravelLevel.GetOrDefault(Level);
    public int MaxTravelTicket => DRTravelLevel?.MaxTicketCount ?? 0;
    public int MaxDestinationStarLevel => DRTravelLevel?.MaxDestinationLevel ?? 0;
    public int MaxElfCount => DRTravelLevel?.MaxElfCount ?? 0;

    /// <summary>Where the journey under way leads; 0 when there is none.</summary>
    public int DestinationId { get; set; } = 1;
    public List<string> TravelIngElfIds { get; } = [];
    public int Knowledge { get; private set; }
    public int Specialty { get; private set; }
    public int Temperament { get; private set; }
    public int Energy { get; private set; }
    public int InitEnergy { get; private set; }

    /// <summary>What the travellers have met; 0 when nothing waits for them.</summary>
    public int EventId { get; set; }
    public TravelEventType EventType { get; private set; }

    /// <summary>How much they have met on this journey.</summary>
    public int m_CurrentTravelProcess { get; set; }

    /// <summary>Steps that cost nothing.</summary>
    public int ActionTicketCount { get; set; }
    public bool m_IsUseExclusiveCoupon { get; private set; }
    public int TravelCount { get; private set; }
    public List<USER_TRAVEL_LOG> TravelLogList { get; } = [];

    /// <summary>What the last step has changed.</summary>
    public Dictionary<TravelAttributeType, int> Dic_GO { get; } = [];

    /// <summary>From a step until its gains have been seen.</summary>
    public bool IsGoing { get; set; }

    public Dictionary<int, USER_TRAVEL_AREA> TravelArea { get; } = [];
    public TravelEnum CurrentTravelEnum { get; set; }
    public int CurrentTravelArea { get; set; } = c_FirstArea;
    public int CurrentSelectAddressId { get; set; } = c_FirstPlace;

    /// <summary>The places of the area that the player looks at.</summary>
    public List<DRTravelDestination> listDes { get; } = [];
    public List<int> CurrentSpecialList { get; } = [];
    public List<DRTravelDestination> dRTravelSpecialDestinations { get; } = [];

    /// <summary>What is chosen for the next journey: who goes, how strong they are together, and what they carry.</summary>
    public List<ElfInfo> m_SelectedElfInfos { get; } = [];
    public int EnSum { get; set; }

    /// <summary>A place that only a direct ticket leads to; 0 for any other.</summary>
    public int m_AssignedDestinationConfigId { get; set; }
    public List<int> CurrentFoodSelectId { get; } = [];
    public List<int> CurrentLuckSelectId { get; } = [];

    private static Tables Tables => GameEntry.ConfigTable.Tables;

    public override void Init()
    {
        // A new postcard may open the way to a farther place. Otherwise whoever is choosing keeps what is chosen.
        Scope.Subscribe<PostCardUpdateEventArgs>(_ =>
        {
            if (CurrentTravelEnum == TravelEnum.OrdinaryTravel && CurrentPostCardNum != m_PostcardsBefore)
            {
                UpdatePostCardToSelectDes();
            }
            m_PostcardsBefore = CurrentPostCardNum;
        });
        // What an answer brought that was lost with the connection.
        Scope.Subscribe<WebSocketConnectSuccessEventArgs>(_ =>
        {
            if (IsUnlocked)
            {
                AskState();
            }
        });
    }

    /// <summary>The login waits for the journeys only where they are open.</summary>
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

    /// <summary>Asks the server for everything about the journeys, until it answers.</summary>
    public void Initialization()
    {
        IsUnlocked = true;
        InitPostCardData();
        AskState();
    }

    /// <summary>How an area's attribute is rated; the best that is reached counts.</summary>
    public static TravelAttributeRating GetRating(int value, List<TravelRatingReward> steps) => TravelRules.RatingOf(value, steps);

    public int ValueOf(TravelAttributeType type) => type switch
    {
        TravelAttributeType.Knowledge => Knowledge,
        TravelAttributeType.Specialty => Specialty,
        _ => Temperament
    };

    /// <summary>What it was when the travellers met what they are at: a step is settled before its pictures play.</summary>
    public int ValueBefore(TravelAttributeType type) => m_Before[(int)type - 1];

    /// <summary>The farthest area that is open, with the place there that is hardest to reach.</summary>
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

    /// <summary>How much of an area has been found, from 0 to 1.</summary>
    public float GetAreaProgress(int areaId) =>
        TravelArea.TryGetValue(areaId, out var found) && Tables.DTTravelArea.GetOrDefault(areaId) is { TotalExplorationCount: > 0 and var all }
            ? (float)found.CollectRewards.Count / all : 0;

    public bool CanLevelUp() => DRTravelLevel is { } row && Tables.DTTravelLevel.GetOrDefault(Level + 1) != null
        && ConditionMgr.Instance.IsMeetCondition(row.LvUpCondition) && UserDataManager.Instance.GetGold() >= row.ConsumedCoin
        && (row.ConsumedItem == 0 || GameResourceMgr.SatisfyResourceNum(RewardInfoManager.GetRewardInfoByRewardGroupId(row.ConsumedItem)));

    private void CommonAreaListDes()
    {
        listDes.Clear();
        listDes.AddRange(Tables.DTTravelDestination.DataList.Where(place => place.Area == CurrentTravelArea));
        // Of several that ask for as many postcards the last one.
        CurrentSelectAddressId = listDes.Where(place => place.PostCardCondition.Count > 0 && TravelRules.IsOpen(place, CurrentPostCardNum))
            .Aggregate((DRTravelDestination?)null, static (best, place) => best == null || place.PostCardCondition[0].C >= best.PostCardCondition[0].C
                ? place : best)
            ?.ID ?? c_FirstPlace;
    }

    private void AskState()
    {
        m_Asked?.End();
        m_Asked = Scope.Ask<S_USER_TRAVEL_INFO>(new C_USER_TRAVEL_INFO(), S_USER_TRAVEL_INFO,
            () => m_Asked = Scope.Delay(c_AskAgain, AskState));
    }

    private void S_USER_TRAVEL_INFO(S_USER_TRAVEL_INFO reply)
    {
        if (reply.DestinationId == 0 && m_OnTravelEnd is { } onTravelEnd && m_IsUncertain)
        {
            // The journey is over, and only its end wasn't heard.
            m_OnTravelEnd = null;
            Scope.Ask<S_USER_TRAVEL_END>(new C_USER_TRAVEL_END(), end => OnTravelEnd(end, onTravelEnd), AskState);
            return;
        }
        bool isOtherLevel = Level != reply.Level;
        (TravelCount, Level) = (reply.TravelCount, reply.Level);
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
        (m_IsUncertain, m_OnTravelEnd, IsGoing) = (false, null, false);
        (DestinationId, ActionTicketCount) = (reply.DestinationId, reply.ActionTicketQuantity);
        (Knowledge, Specialty, Temperament) = (reply.Knowledge, reply.Specialty, reply.Temperament);
        (Energy, InitEnergy, m_CurrentTravelProcess, m_IsUseExclusiveCoupon) = (reply.Energy, reply.InitEnergy, reply.EventCount,
            reply.IsUseExclusiveCoupon == 1);
        RememberValues();
        Refill(TravelIngElfIds, reply.ElfIds);
        TravelIngElfIds.ForEach(ElfMgr.Instance.SetElfToTravel);
        Refill(TravelLogList, reply.TravelLogList);
        EventId = reply.EventId;
        if (Tables.DTTravelEvent.GetOrDefault(EventId) is { } happened)
        {
            EventType = happened.EventType;
        }
        var unheard = m_Unheard;
        m_Unheard = null;
        if (unheard?.EventId == EventId)
        {
            unheard.Value.SayAgain();
        }
        else
        {
            GameEntry.Event.Fire(this, TravelRestoredEventArgs.Create());
        }
    }

    private void RememberValues()
    {
        for (int i = 0; i < m_Before.Length; i++)
        {
            m_Before[i] = ValueOf((TravelAttributeType)(i + 1));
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
