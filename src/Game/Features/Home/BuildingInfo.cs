namespace Vantry.Game;

/// <summary>What is known of a building.</summary>
public class BuildingInfo(string itemId, DRBuildDef buildDef)
{
    public string ItemId => itemId;
    public DRBuildDef BuildDef => buildDef;
    public int Level { get; set; }

    /// <summary>It stands there, but nobody can use it.</summary>
    public bool IsBuildingToBeRepaired { get; set; }
}

public sealed class RestaurantBuildingInfo(string itemId, DRBuildDef buildDef) : BuildingInfo(itemId, buildDef)
{
    public int AllOrderCount { get; set; }
}

public sealed class TrainBuildingInfo(string itemId, DRBuildDef buildDef) : BuildingInfo(itemId, buildDef)
{
    public int AllOrderCount { get; set; }
}

public sealed class KitchenBuildingInfo(string itemId, DRBuildDef buildDef) : BuildingInfo(itemId, buildDef)
{
    public int CookingSkillLevel { get; set; }
}

public sealed class TechTreeBuildingInfo(string itemId, DRBuildDef buildDef) : BuildingInfo(itemId, buildDef)
{
    public int GetTechLevel(int techId) => 0;
}

/// <summary>What the home island has made.</summary>
public sealed class WarehouseBuildingInfo(string itemId, DRBuildDef buildDef) : BuildingInfo(itemId, buildDef)
{
    public int CurrCapacity { get; set; }
    public int MaxCapacity { get; set; }
    public IReadOnlyList<HomePropInfo> Props => [];

    public int GetPropCount(int configId) => 0;

    public void UpdateWarehouseProp(IEnumerable<CommonMap.HOME_PROP> changes)
    {
    }
}

/// <summary>The money tree.</summary>
public sealed class YaoQianShuBuildingInfo(string itemId, DRBuildDef buildDef) : BuildingInfo(itemId, buildDef)
{
    public int CopperCoinCumulativeValue { get; set; }
}

/// <summary>So many of one thing in the warehouse.</summary>
public sealed record HomePropInfo(DRHomeItemDef HomeItemDef, int Num)
{
    public int ConfigId => HomeItemDef.ID;
}
