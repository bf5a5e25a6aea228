using CommonMap;

namespace Vantry.Game;

/// <summary>What is known of a tile: its cell of the map's table, and what the server says about it.</summary>
public sealed class TileInfo
{
    public const uint Normal = 1, Dead = 2;

    /// <summary>0 until the server has told of it.</summary>
    public uint Status { get; set; }

    /// <summary>Known from the table alone; the server tells only of land that is open.</summary>
    public bool IsLocation { get; private set; }

    /// <summary>What dead land still needs, and needed in all.</summary>
    public int CurrHealingPoint { get; set; }
    public int MaxHealingPoint { get; private set; }
    public DRMap? DRMap { get; private set; }

    /// <summary>What stands here by its id, also before it has been created.</summary>
    public string OccupantItemId { get; set; } = "";

    public int X => DRMap?.CoordX ?? int.MaxValue;
    public int Y => DRMap?.CoordY ?? int.MaxValue;
    public bool IsNormalStatus => Status == Normal;
    public bool Occupied => OccupantItemId != "";

    public static TileInfo Create(DRMap? drMap = null) => new() { IsLocation = true, DRMap = drMap };

    public void UpdateInfo(MAP? serverTileInfo)
    {
        if (serverTileInfo is not { HealingPoint: { } healingPoint, AllHealingPoint: { } allHealingPoint }
            || (serverTileInfo.X, serverTileInfo.Y) != (X, Y))
        {
            Log.Error("UpdateInfo传入的tileInfo为空或坐标不一致");
            return;
        }
        (IsLocation, Status) = (false, serverTileInfo.Status);
        (CurrHealingPoint, MaxHealingPoint) = ((int)healingPoint, (int)allHealingPoint);
        string occupant = serverTileInfo.ItemId != "" ? serverTileInfo.ItemId : serverTileInfo.OccupiedItemId;
        OccupantItemId = occupant != "" ? occupant : OccupantItemId;
    }
}
