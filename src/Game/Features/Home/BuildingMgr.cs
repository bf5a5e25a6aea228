using Google.Protobuf;
using Home;
using HomeBuild;

namespace Vantry.Game;

/// <summary>
/// The buildings of Cloudrow: what is known of them, and those that stand on the map that is up. It asks the server for them, and has every answer first:
/// gains, then the building's record, then whoever shows it. Each facility's answers are in a file of its own.
/// </summary>
public sealed partial class BuildingMgr : MonoSingLeton<BuildingMgr>
{
    private bool m_IsKnown;

    // The one that is looked at, if what floats over it belongs to that.
    private BuildItemCtrl? m_IgnoredBuild;

    public HomeMerging Merging { get; } = new();

    /// <summary>The player's own, by the ids of their things, their rows and their kinds.</summary>
    public Dictionary<string, BuildingInfo> BuildInfos { get; } = [];
    public Dictionary<int, BuildingInfo> BuildInfoConfigIdDic { get; } = [];
    public Dictionary<BuildType, List<BuildingInfo>> BuildInfoTypeDic { get; } = [];

    /// <summary>Those of the friend who is being visited.</summary>
    public Dictionary<string, BuildingInfo> FriendBuildInfos { get; } = [];

    /// <summary>What stands on the map that is up.</summary>
    public Dictionary<BuildType, List<BuildItemCtrl>> BuildTypeDic { get; } = [];

    public RestaurantBuildingInfo? RestaurantInfo => GetBuildingInfo<RestaurantBuildingInfo>(BuildType.Restaurant);
    public WarehouseBuildingInfo? WarehouseInfo => GetBuildingInfo<WarehouseBuildingInfo>(BuildType.Warehouse);
    public TrainBuildingInfo? TrainInfo => GetBuildingInfo<TrainBuildingInfo>(BuildType.Train);
    public TechTreeBuildingInfo? TechTreeInfo => GetBuildingInfo<TechTreeBuildingInfo>(BuildType.TechTree);
    public YaoQianShuBuildingInfo? YaoQianShuInfo => GetBuildingInfo<YaoQianShuBuildingInfo>(BuildType.YaoQianShu);
    public PlayerHutBuildItemCtrl? PlayerHut => GetBuild<PlayerHutBuildItemCtrl>(BuildType.Home);

    /// <summary>Nothing floats over the buildings while one of them is looked at.</summary>
    public bool IsProhibitShowAllBuildEntityUI { get; private set; }

    public override void Init()
    {
        Scope.Subscribe<UserAttrUpdateEventArgs>(WarehouseBuildingInfo.OnUserAttrUpdate);
        Scope.Subscribe<UserAttrUpdateEventArgs>(_ => YaoQianShuInfo?.RefreshOutputAndStorageLimit());
        Scope.Subscribe<CurrencyUpdateEventArgs>(e => YaoQianShuInfo?.OnCurrencyUpdate(e));
        Scope.Subscribe<WebSocketConnectSuccessEventArgs>(_ => Refresh());
        Scope.Handle<S_HOME_MERGE_ITEM>(Merging.OnHOME_MERGE_ITEM);
        Scope.Handle<S_HOME_TRAIN_ORDER_LADING>(ProtoDef.HOME_TRAIN_ORDER_LADING_Push, push =>
        {
            AnalysisServerMgr.SyncAnalysisServerResourceData(push.Resource);
            OnHOME_TRAIN_ORDER_LADING(push);
        });
    }

    /// <summary>Goes on when the buildings are known; at once while there is no home island.</summary>
    public void Initialization(Action onComplete) => FunctionUnlockMgr.Instance.BeginWhenMet(GameFunctionType.OperateMap, InitBuildInfo, onComplete);

    /// <summary>Claims something of a building. Without an answer the houses are read anew: the server may have done it all the same, or know better.</summary>
    /// <param name="isShown">Most houses show their gains themselves.</param>
    /// <returns>Whether it was asked now.</returns>
    public bool Claim<TReply>(IMessage request, Action<TReply> onReply, Action? onFailed = null, bool isShown = false) where TReply : IMessage<TReply>, new() =>
        Scope.Claim(request, onReply, () =>
        {
            onFailed?.Invoke();
            Refresh();
        }, isShown: isShown);

    public BuildingInfo? GetBuildingInfo(string itemId) => BuildInfos.GetValueOrDefault(itemId);
    public BuildingInfo? GetBuildingInfo(int configId) => BuildInfoConfigIdDic.GetValueOrDefault(configId);
    public BuildingInfo? GetFirendBuildingInfo(string itemId) => FriendBuildInfos.GetValueOrDefault(itemId);

    /// <summary>The first of its kind.</summary>
    public T? GetBuildingInfo<T>(BuildType buildType) where T : BuildingInfo =>
        BuildInfoTypeDic.GetValueOrDefault(buildType)?.FirstOrDefault() as T;

    public T? GetBuildingInfo<T>(string itemId) where T : BuildingInfo => GetBuildingInfo(itemId) as T;

    /// <summary>What stands on the map that is up, if it is such a building.</summary>
    public BuildItemCtrl? GetBuild(string itemId) => GetBuild<BuildItemCtrl>(itemId);
    public BuildItemCtrl? GetBuild(int configId) => GetBuild<BuildItemCtrl>(configId);
    public T? GetBuild<T>(string itemId) where T : BuildItemCtrl => ItemMgr.Instance.GetItem(itemId) as T;
    public T? GetBuild<T>(int configId) where T : BuildItemCtrl => ItemMgr.Instance.GetItems(configId)?.FirstOrDefault() as T;
    public T? GetBuild<T>(BuildType buildType) where T : BuildItemCtrl => BuildTypeDic.GetValueOrDefault(buildType)?.FirstOrDefault() as T;
    public IReadOnlyList<BuildItemCtrl> GetBuilds(BuildType buildType) => BuildTypeDic.GetValueOrDefault(buildType) ?? [];

    /// <summary>Whether a train, and whether a table, waits for such a thing.</summary>
    public (bool Train, bool Table) WhoNeeds(int configId) => (GetBuild<TrainBuildItemCtrl>(BuildType.Train)?.IsItemRequiredForOrder(configId) == true,
        GetBuild<RestaurantBuildItemCtrl>(BuildType.Restaurant)?.IsItemRequiredForOrder(configId) == true);

    /// <summary>A building has come onto the map.</summary>
    public void OnCreateBuild(BuildItemCtrl build)
    {
        if (!BuildTypeDic.TryGetValue(build.BuildInfo.BuildDef.BuildType, out var same))
        {
            BuildTypeDic.Add(build.BuildInfo.BuildDef.BuildType, same = []);
        }
        same.Add(build);
    }

    public void RemoveBuild(BuildItemCtrl? build)
    {
        if (build != null)
        {
            BuildTypeDic.GetValueOrDefault(build.BuildInfo.BuildDef.BuildType)?.Remove(build);
        }
    }

    /// <summary>A map is left. What is known of the player's own buildings stays.</summary>
    public void RemoveAllBuild()
    {
        Merging.Forget();
        FriendBuildInfos.Clear();
        BuildTypeDic.Clear();
        (IsProhibitShowAllBuildEntityUI, m_IgnoredBuild) = (false, null);
    }

    /// <summary>Whether anything may float over a building now.</summary>
    public bool CanShowEntityUI(BuildItemCtrl build) => !IsProhibitShowAllBuildEntityUI || build == m_IgnoredBuild;

    /// <summary>Hides what floats over all buildings but one, or shows it again.</summary>
    public void SetProhibitShowAllBuildEntityUI(bool isProhibit, BuildItemCtrl? ignoreBuild = null)
    {
        if (IsProhibitShowAllBuildEntityUI == isProhibit)
        {
            return;
        }
        (IsProhibitShowAllBuildEntityUI, m_IgnoredBuild) = (isProhibit, isProhibit ? ignoreBuild : null);
        foreach (var entity in BuildTypeDic.Values.SelectMany(static same => same).Where(build => build != ignoreBuild)
            .Select(static build => build.BuildEntity).OfType<BuildItemEntity>().ToArray())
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

    // Also when the first answer was lost. Without a connection nobody would answer, and the new one asks by itself.
    private void Refresh()
    {
        if (GameEntry.WebSocket.IsConnected && !MapMgr.Instance.isFriendMap && FunctionUnlockMgr.Instance.IsMeetUnlockCondition(GameFunctionType.OperateMap))
        {
            InitBuildInfo(null);
            CookingMgr.Instance.Initialization(null);
        }
    }

    private void InitBuildInfo(Action? onComplete)
    {
        if (!Scope.Claim<S_HOME_BUILD_INFO>(new C_HOME_BUILD_INFO(), reply => OnHOME_BUILD_INFO(reply, onComplete), onComplete))
        {
            // The answer is on its way, and comes before that to anything asked from now on.
            onComplete?.Invoke();
        }
    }

    // Whether the function is open doesn't tell whether the buildings are known: without a condition it always is.
    private void OnHOME_BUILD_INFO(S_HOME_BUILD_INFO reply, Action? onComplete)
    {
        AddBuildingInfo(reply.BuildInfo);
        onComplete?.Invoke();
        ProductionManualMgr.Instance.Initialization();
        if (m_IsKnown)
        {
            // They aren't told with the restaurant.
            InitFeasts();
            return;
        }
        m_IsKnown = true;
        FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.OperateMap);
        OperateMgr.Startup();
        FunctionUnlockMgr.Instance.AddUnlockConditionMeetListener(GameFunctionType.Feast, InitFeasts);
    }
}
