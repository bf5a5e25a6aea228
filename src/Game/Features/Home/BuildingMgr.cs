using Google.Protobuf;
using Home;
using HomeBuild;

namespace Vantry.Game;

/// <summary>
/// The buildings of Cloudrow: their records, and the controllers of those on the current map. It sends their requests and handles each answer first:
/// gains, then the building's record, then whatever shows the building. The answers of each facility are handled in a file of their own.
/// </summary>
public sealed partial class BuildingMgr : MonoSingLeton<BuildingMgr>
{
    private bool m_IsKnown;

    // Whether the records have to be read again after a visit.
    private bool m_IsOutOfDate;

    // The building whose form is open, if its floating widgets stay visible.
    private BuildItemCtrl? m_IgnoredBuild;

    public HomeMerging Merging { get; } = new();

    /// <summary>The records of the player's own buildings, by item id.</summary>
    public Dictionary<string, BuildingInfo> BuildInfos { get; } = [];
    public Dictionary<int, BuildingInfo> BuildInfoConfigIdDic { get; } = [];
    public Dictionary<BuildType, List<BuildingInfo>> BuildInfoTypeDic { get; } = [];

    /// <summary>The records of the buildings of the friend who is being visited.</summary>
    public Dictionary<string, BuildingInfo> FriendBuildInfos { get; } = [];

    /// <summary>The buildings on the current map.</summary>
    public Dictionary<BuildType, List<BuildItemCtrl>> BuildTypeDic { get; } = [];

    public RestaurantBuildingInfo? RestaurantInfo => GetBuildingInfo<RestaurantBuildingInfo>(BuildType.Restaurant);
    public WarehouseBuildingInfo? WarehouseInfo => GetBuildingInfo<WarehouseBuildingInfo>(BuildType.Warehouse);
    public TrainBuildingInfo? TrainInfo => GetBuildingInfo<TrainBuildingInfo>(BuildType.Train);
    public TechTreeBuildingInfo? TechTreeInfo => GetBuildingInfo<TechTreeBuildingInfo>(BuildType.TechTree);
    public YaoQianShuBuildingInfo? YaoQianShuInfo => GetBuildingInfo<YaoQianShuBuildingInfo>(BuildType.YaoQianShu);
    public PlayerHutBuildItemCtrl? PlayerHut => GetBuild<PlayerHutBuildItemCtrl>(BuildType.Home);

    /// <summary>Whether the widgets over all buildings are hidden because the form of one of them is open.</summary>
    public bool IsProhibitShowAllBuildEntityUI { get; private set; }

    public override void Init()
    {
        Scope.Subscribe<UserAttrUpdateEventArgs>(WarehouseBuildingInfo.OnUserAttrUpdate);
        Scope.Subscribe<UserAttrUpdateEventArgs>(_ => YaoQianShuInfo?.RefreshOutputAndStorageLimit());
        Scope.Subscribe<CurrencyUpdateEventArgs>(e => YaoQianShuInfo?.OnCurrencyUpdate(e));
        Scope.Subscribe<WebSocketConnectSuccessEventArgs>(_ => Refresh());
        Scope.Subscribe<MapLoadingStatusEventArgs>(e =>
        {
            if (m_IsOutOfDate && e.IsLoadingComplete)
            {
                Refresh();
            }
        });
        // The server may tell where elves work after it has told about the houses.
        ElfMgr.Instance.Reconciled += () =>
        {
            if (GetBuild<YaoQianShuBuildItemCtrl>(BuildType.YaoQianShu) is { } tree)
            {
                tree.SetBuildInfo(tree.BuildInfo);
            }
        };
        Scope.Handle<S_HOME_MERGE_ITEM>(Merging.OnHOME_MERGE_ITEM);
        Scope.Handle<S_HOME_TRAIN_ORDER_LADING>(
            ProtoDef.HOME_TRAIN_ORDER_LADING_Push,
            push =>
            {
                AnalysisServerMgr.SyncAnalysisServerResourceData(push.Resource);
                OnHOME_TRAIN_ORDER_LADING(push);
            }
        );
    }

    /// <summary>Calls back when the buildings are known, or at once while the home island is locked.</summary>
    public void Initialization(Action onComplete) =>
        FunctionUnlockMgr.Instance.BeginWhenMet(GameFunctionType.OperateMap, InitBuildInfo, onComplete);

    /// <summary>Sends a claim for a building. If no answer comes, the buildings are read again, since the server may have carried out the claim.</summary>
    /// <param name="isShown">Whether the gains are shown here. Most houses do that themselves.</param>
    /// <returns>Whether the request was sent.</returns>
    public bool Claim<TReply>(IMessage request, Action<TReply> onReply, Action? onFailed = null, bool isShown = false)
        where TReply : IMessage<TReply>, new() =>
        Scope.Claim(
            request,
            onReply,
            () =>
            {
                onFailed?.Invoke();
                Refresh();
            },
            isShown: isShown
        );

    public BuildingInfo? GetBuildingInfo(string itemId) => BuildInfos.GetValueOrDefault(itemId);

    public BuildingInfo? GetBuildingInfo(int configId) => BuildInfoConfigIdDic.GetValueOrDefault(configId);

    public BuildingInfo? GetFirendBuildingInfo(string itemId) => FriendBuildInfos.GetValueOrDefault(itemId);

    /// <summary>The record of the first building of a kind.</summary>
    public T? GetBuildingInfo<T>(BuildType buildType)
        where T : BuildingInfo => BuildInfoTypeDic.GetValueOrDefault(buildType)?.FirstOrDefault() as T;

    public T? GetBuildingInfo<T>(string itemId)
        where T : BuildingInfo => GetBuildingInfo(itemId) as T;

    /// <summary>The controller of a building on the current map; null if there is none with this id.</summary>
    public BuildItemCtrl? GetBuild(string itemId) => GetBuild<BuildItemCtrl>(itemId);

    public BuildItemCtrl? GetBuild(int configId) => GetBuild<BuildItemCtrl>(configId);

    public T? GetBuild<T>(string itemId)
        where T : BuildItemCtrl => ItemMgr.Instance.GetItem(itemId) as T;

    public T? GetBuild<T>(int configId)
        where T : BuildItemCtrl => ItemMgr.Instance.GetItems(configId)?.FirstOrDefault() as T;

    public T? GetBuild<T>(BuildType buildType)
        where T : BuildItemCtrl => BuildTypeDic.GetValueOrDefault(buildType)?.FirstOrDefault() as T;

    public IReadOnlyList<BuildItemCtrl> GetBuilds(BuildType buildType) => BuildTypeDic.GetValueOrDefault(buildType) ?? [];

    /// <summary>Whether a train, and whether a guest of the restaurant, waits for this item.</summary>
    public (bool Train, bool Table) GetDemand(int configId) =>
        (
            GetBuild<TrainBuildItemCtrl>(BuildType.Train)?.IsItemRequiredForOrder(configId) == true,
            GetBuild<RestaurantBuildItemCtrl>(BuildType.Restaurant)?.IsItemRequiredForOrder(configId) == true
        );

    /// <summary>Registers a building that has appeared on the map.</summary>
    public void OnCreateBuild(BuildItemCtrl build)
    {
        var type = build.BuildInfo.BuildDef.BuildType;
        if (!BuildTypeDic.TryGetValue(type, out var builds))
        {
            builds = [];
            BuildTypeDic.Add(type, builds);
        }

        builds.Add(build);
    }

    public void RemoveBuild(BuildItemCtrl? build)
    {
        if (build != null)
        {
            BuildTypeDic.GetValueOrDefault(build.BuildInfo.BuildDef.BuildType)?.Remove(build);
        }
    }

    /// <summary>Forgets the buildings of a map that is left. The records of the player's own buildings stay.</summary>
    public void RemoveAllBuild()
    {
        Merging.Reset();
        FriendBuildInfos.Clear();
        BuildTypeDic.Clear();
        IsProhibitShowAllBuildEntityUI = false;
        m_IgnoredBuild = null;
    }

    /// <summary>Whether widgets may float over this building now.</summary>
    public bool CanShowEntityUI(BuildItemCtrl build) => !IsProhibitShowAllBuildEntityUI || build == m_IgnoredBuild;

    /// <summary>Hides the widgets over all buildings but one, or shows them again.</summary>
    public void SetProhibitShowAllBuildEntityUI(bool isProhibit, BuildItemCtrl? ignoreBuild = null)
    {
        if (IsProhibitShowAllBuildEntityUI == isProhibit)
        {
            return;
        }

        IsProhibitShowAllBuildEntityUI = isProhibit;
        m_IgnoredBuild = isProhibit ? ignoreBuild : null;
        BuildItemEntity[] entities =
        [
            .. BuildTypeDic
                .Values.SelectMany(static builds => builds)
                .Where(build => build != ignoreBuild)
                .Select(static build => build.BuildEntity)
                .OfType<BuildItemEntity>(),
        ];
        foreach (var entity in entities)
        {
            if (isProhibit)
            {
                entity.HideBuildEntityUI(false);
            }
            else
            {
                entity.RefreshBuildEntityUI();
            }
        }
    }

    // Reads the buildings again, also after a lost answer. Without a connection nothing is sent, since this runs again after the
    // reconnection.
    private void Refresh()
    {
        // During a visit, the answer would be recorded as the friend's buildings. The player's own are read after the return.
        m_IsOutOfDate = MapMgr.Instance.isFriendMap;
        if (
            GameEntry.WebSocket.IsConnected
            && !MapMgr.Instance.isFriendMap
            && FunctionUnlockMgr.Instance.IsMeetUnlockCondition(GameFunctionType.OperateMap)
        )
        {
            InitBuildInfo(null);
            CookingMgr.Instance.Initialization(null);
        }
    }

    private void InitBuildInfo(Action? onComplete)
    {
        if (!Scope.Claim<S_HOME_BUILD_INFO>(new C_HOME_BUILD_INFO(), reply => OnHOME_BUILD_INFO(reply, onComplete), onComplete))
        {
            // An earlier request is still unanswered. Its answer arrives before that to any later request.
            onComplete?.Invoke();
        }
    }

    // An open function doesn't mean that the buildings are known: a function without a condition is always open.
    private void OnHOME_BUILD_INFO(S_HOME_BUILD_INFO reply, Action? onComplete)
    {
        AddBuildingInfo(reply.BuildInfo);
        onComplete?.Invoke();
        ProductionManualMgr.Instance.Initialization();
        if (m_IsKnown)
        {
            // The restaurant's data doesn't include its feasts.
            InitFeasts();
            return;
        }

        m_IsKnown = true;
        FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.OperateMap);
        OperateMgr.Startup();
        FunctionUnlockMgr.Instance.AddUnlockConditionMeetListener(GameFunctionType.Feast, InitFeasts);
    }
}
