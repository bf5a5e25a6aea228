namespace Vantry.Game;

/// <summary>What is known of a building between the server's answers. The kinds that have more to remember derive from it.</summary>
public class BuildingInfo
{
    private int m_Level;

    public BuildingInfo(string itemId, int configId, int level, string elfId, int location)
    {
        (ItemId, BuildDef, WorkInBuildElfId) = (itemId, GameEntry.ConfigTable.Tables.DTBuildDef[configId], elfId);
        (Level, IsBuildingToBeRepaired) = (level, location == HomeRules.Repairing);
    }

    /// <summary>The server hasn't told of it yet: it is as new.</summary>
    public BuildingInfo(ItemInfo item, int level = 1) : this(item.ItemId, item.ItemDef.ID, level, "", item.Location)
    {
    }

    public string ItemId { get; }
    public DRBuildDef BuildDef { get; }

    /// <summary>None where the table ends, and for kitchens, which rise by cooking.</summary>
    public DRBuildLevel? DRBuildLevel { get; private set; }

    /// <summary>Empty when nobody works there.</summary>
    public string WorkInBuildElfId { get; set; }

    /// <summary>It stands there, but nobody can use it.</summary>
    public bool IsBuildingToBeRepaired { get; set; }

    /// <summary>It belongs to a friend who is being visited.</summary>
    public bool IsFriendBuild { get; set; }

    /// <summary>0 for a ruin, and for what has no levels.</summary>
    public int Level
    {
        get => IsBuildingToBeRepaired || DRBuildLevel == null ? 0 : m_Level;
        set => (m_Level, DRBuildLevel) = (value, GameEntry.ConfigTable.Tables.DTBuildLevel.Get(BuildDef.BuildID, value));
    }

    /// <summary>The level that it has, or will have once it is repaired.</summary>
    protected int StoredLevel => m_Level;

    protected static int Now => (int)TimeUtility.GetClientEpochTimestamp();
}
