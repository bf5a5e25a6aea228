namespace Vantry.Game;

public sealed record BuildingInfo(string ItemId, int Level, DRBuildDef BuildDef);

/// <summary>The buildings of the home island.</summary>
public sealed class BuildingMgr : SingLeton<BuildingMgr>
{
    private readonly List<BuildingInfo> m_Buildings = [];

    /// <summary>The player's building of this kind, if there is one.</summary>
    public BuildingInfo? GetBuildingInfo(int configId) => m_Buildings.Find(building => building.BuildDef.BuildID == configId);

    /// <summary>The server has raised a building.</summary>
    public void OnBuildLevelUp(string itemId, int level)
    {
        if (m_Buildings.FindIndex(building => building.ItemId == itemId) is >= 0 and var index)
        {
            m_Buildings[index] = m_Buildings[index] with { Level = level };
        }
    }
}
