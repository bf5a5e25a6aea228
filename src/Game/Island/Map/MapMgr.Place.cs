namespace Vantry.Game;

// On which map the player is.
public partial class MapMgr
{
    public int MapId
    {
        get => PresentMap.Instance.MapId;
        set => PresentMap.Instance.MapId = value;
    }

    public DRMapDef? MapDef { get; set; }
    public bool IsInGardenMap => MapDef?.MapType == MapType.Merge;
    public bool IsInHomeMap => MapDef?.MapType == MapType.Mock;
    public bool IsInStageMap => MapDef?.MapType == MapType.Stage;
    public bool IsInSelfMap => MapDef?.MapType is MapType.Merge or MapType.Mock && !isFriendMap;

    /// <summary>Whether the player is on a friend's map, or on the way there.</summary>
    public bool isFriendMap
    {
        get => PresentMap.Instance.isFriendMap;
        set => PresentMap.Instance.isFriendMap = value;
    }
}
