namespace Vantry.Game;

/// <summary>The buildings of the home island.</summary>
public sealed class BuildingMgr : SingLeton<BuildingMgr>
{
    private readonly List<BuildingInfo> m_Buildings = [];

    /// <summary>Goes on when the buildings are known; at once while there is no home island.</summary>
    public void Initialization(Action onComplete) => onComplete();

    public RestaurantBuildingInfo? RestaurantInfo => Find<RestaurantBuildingInfo>();
    public WarehouseBuildingInfo? WarehouseInfo => Find<WarehouseBuildingInfo>();
    public TrainBuildingInfo? TrainInfo => Find<TrainBuildingInfo>();
    public TechTreeBuildingInfo? TechTreeInfo => Find<TechTreeBuildingInfo>();
    public YaoQianShuBuildingInfo? YaoQianShuInfo => Find<YaoQianShuBuildingInfo>();

    /// <summary>The player's building of this kind, if there is one.</summary>
    public BuildingInfo? GetBuildingInfo(int configId) => m_Buildings.Find(building => building.BuildDef.BuildID == configId);

    public T? GetBuildingInfo<T>(BuildType buildType) where T : BuildingInfo =>
        m_Buildings.OfType<T>().FirstOrDefault(building => building.BuildDef.BuildType == buildType);

    /// <summary>The server has raised a building.</summary>
    public void OnBuildLevelUp(string itemId, int level)
    {
        if (m_Buildings.Find(building => building.ItemId == itemId) is { } building)
        {
            building.Level = level;
        }
    }

    /// <summary>The buildings of the map that is being built.</summary>
    public void AddBuildingInfo(global::Home.BUILD_INFO? buildInfo)
    {
    }

    public void RemoveAllBuild()
    {
    }

    private T? Find<T>() where T : BuildingInfo => m_Buildings.OfType<T>().FirstOrDefault();
}
