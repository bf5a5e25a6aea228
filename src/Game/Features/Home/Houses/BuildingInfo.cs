namespace Vantry.Game;

/// <summary>The client's record of a building. Kinds of buildings with more data derive from it.</summary>
public class BuildingInfo
{
    private int m_Level;

    public BuildingInfo(string itemId, int configId, int level, string elfId, int location)
    {
        ItemId = itemId;
        BuildDef = GameEntry.ConfigTable.Tables.DTBuildDef[configId];
        WorkInBuildElfId = elfId;
        Level = level;
        IsBuildingToBeRepaired = location == ItemLocation.ToBeRepaired;
    }

    /// <summary>Creates the record of a new building, about which the server hasn't sent anything yet.</summary>
    public BuildingInfo(ItemInfo item, int level = 1)
        : this(item.ItemId, item.ItemDef.ID, level, "", item.Location) { }

    public string ItemId { get; }
    public DRBuildDef BuildDef { get; }

    /// <summary>The row of the current level; null beyond the end of the table, and for kitchens, which gain levels by cooking.</summary>
    public DRBuildLevel? DRBuildLevel { get; private set; }

    /// <summary>The id of the elf that works there; "" if nobody does.</summary>
    public string WorkInBuildElfId { get; set; }

    /// <summary>What the player's attributes, his rights and the elf that works there improve.</summary>
    public Bonuses Bonuses => UserDataManager.Instance.Bonuses.With(ElfMgr.Instance.GetElf(WorkInBuildElfId)?.DRElf.WorkAttr);

    /// <summary>Why the worker can't be changed now; null if he can.</summary>
    public virtual string? WorkerLockReason => null;

    /// <summary>Whether the building is a ruin, which has to be repaired first.</summary>
    public bool IsBuildingToBeRepaired { get; set; }

    /// <summary>Whether the building belongs to the friend who is being visited.</summary>
    public bool IsFriendBuild { get; set; }

    /// <summary>The level; 0 for a ruin and for buildings without levels.</summary>
    public int Level
    {
        get => IsBuildingToBeRepaired || DRBuildLevel == null ? 0 : m_Level;
        set
        {
            m_Level = value;
            DRBuildLevel = GameEntry.ConfigTable.Tables.DTBuildLevel.Get(BuildDef.BuildID, value);
        }
    }

    /// <summary>The level that the building has, or will have after its repair.</summary>
    protected int StoredLevel => m_Level;

    protected static int Now => (int)TimeUtility.GetClientEpochTimestamp();
}
