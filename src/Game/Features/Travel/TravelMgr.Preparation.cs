namespace Vantry.Game;

/// <summary>The kind of destinations that the player looks at.</summary>
public enum TravelEnum
{
    OrdinaryTravel,
    SpecialTravel,
}

// The choices for the next journey: where it leads, who goes, and what they carry.
public sealed partial class TravelMgr
{
    private readonly List<ElfInfo> m_Travellers = [];
    private readonly List<int> m_Food = [];
    private readonly List<int> m_Charms = [];

    public TravelEnum CurrentTravelEnum { get; private set; }
    public int CurrentTravelArea { get; private set; } = TravelAreaId.BathtubBay;
    public int CurrentSelectAddressId { get; private set; } = TravelPlaceId.TeacupHarbour;

    /// <summary>The destinations of the selected area.</summary>
    public List<DRTravelDestination> listDes { get; } = [];
    public List<int> CurrentSpecialList { get; } = [];
    public List<DRTravelDestination> dRTravelSpecialDestinations { get; } = [];

    /// <summary>The chosen elves.</summary>
    public IReadOnlyList<ElfInfo> m_SelectedElfInfos => m_Travellers;

    /// <summary>The energy for the journey without food.</summary>
    public int EnSum => TravelRules.BaseEnergy(Tables, Level, m_Travellers.Select(static elf => elf.ElfWorkCapacityLeft));

    /// <summary>The selected destination if only a direct ticket leads to it; 0 for any other.</summary>
    public int m_AssignedDestinationConfigId =>
        Tables.DTTravelDestination.GetOrDefault(CurrentSelectAddressId) is { } place && KindOf(place.Area) == TravelEnum.SpecialTravel
            ? place.ID
            : 0;
    public IReadOnlyList<int> CurrentFoodSelectId => m_Food;
    public IReadOnlyList<int> CurrentLuckSelectId => m_Charms;

    /// <summary>Selects ordinary or special destinations, and one of them.</summary>
    public void SelectKind(TravelEnum kind)
    {
        CurrentTravelEnum = kind;
        if (kind == TravelEnum.OrdinaryTravel)
        {
            UpdatePostCardToSelectDes();
        }
        else
        {
            CurrentTravelArea = TravelAreaId.Dollhouse;
            CurrentSelectAddressId = TravelPlaceId.AtticStairs;
        }
    }

    /// <summary>
    /// Selects the farthest open area, and in it the destination that needs the most postcards. Those that the player's elves can't enter come last.
    /// </summary>
    public void UpdatePostCardToSelectDes()
    {
        var areas = Tables.DTTravelArea.DataList.Where(area =>
            !area.DestinationType && TravelRules.IsOpen(area, UserDataManager.Instance.GetLevel(), Level)
        );
        if (areas.OrderBy(area => OpenPlacesOf(area.ID).Any(IsForOwnElves)).LastOrDefault() is { } farthest)
        {
            CurrentTravelArea = farthest.ID;
        }

        CommonAreaListDes();
    }

    public void UpdateToArea(int areaId)
    {
        CurrentTravelArea = areaId;
        CommonAreaListDes();
    }

    public void SelectDestination(int id)
    {
        CurrentSelectAddressId = id;
        GameEntry.Event.Fire(this, TravelSelectedEventArgs.Create(id));
    }

    public void GetSpecialDesList()
    {
        CurrentSpecialList.Clear();
        CurrentSpecialList.AddRange(Tables.DTTravelArea.DataList.Where(static area => area.DestinationType).Select(static area => area.ID));
        dRTravelSpecialDestinations.Clear();
        dRTravelSpecialDestinations.AddRange(Tables.DTTravelDestination.DataList.Where(place => CurrentSpecialList.Contains(place.Area)));
    }

    public void ClearTravellers() => m_Travellers.Clear();

    public void AddTraveller(ElfInfo elf) => m_Travellers.Add(elf);

    public void RemoveTraveller(int seat) => m_Travellers.RemoveAt(seat);

    public void ClearBundles()
    {
        m_Food.Clear();
        m_Charms.Clear();
    }

    public void Pack(int configId, bool isCharm) => (isCharm ? m_Charms : m_Food).Add(configId);

    public void Unpack(int pocket, bool isCharm) => (isCharm ? m_Charms : m_Food).RemoveAt(pocket);

    private void CommonAreaListDes()
    {
        listDes.Clear();
        listDes.AddRange(Tables.DTTravelDestination.DataList.Where(place => place.Area == CurrentTravelArea));
        // If several destinations need the same number of postcards, the last one is selected.
        CurrentSelectAddressId =
            OpenPlacesOf(CurrentTravelArea).OrderBy(IsForOwnElves).ThenBy(static place => place.PostCardCondition[0].C).LastOrDefault()?.ID
            ?? TravelPlaceId.TeacupHarbour;
    }

    private IEnumerable<DRTravelDestination> OpenPlacesOf(int areaId) =>
        Tables.DTTravelDestination.DataList.Where(place =>
            place.Area == areaId && place.PostCardCondition.Count > 0 && TravelRules.IsOpen(place, CurrentPostCardNum)
        );

    // Whoever is tired or at work can go later.
    private static bool IsForOwnElves(DRTravelDestination place) =>
        ElfMgr.Instance.AllElfDic.Values.Count(elf => !elf.DRElf.TravelUnenable && TravelRules.CanGo(elf.DRElf, place))
        >= TravelRules.MinElves;
}
