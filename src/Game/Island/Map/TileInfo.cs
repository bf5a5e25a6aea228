using CommonMap;

namespace Vantry.Game;

/// <summary>The data of a tile: its cell in the map's table, and its state on the server.</summary>
public sealed class TileInfo
{
    public const uint Normal = 1;
    public const uint Dead = 2;

    /// <summary>0 until the server has sent the state.</summary>
    public uint Status { get; set; }

    /// <summary>Whether only the table is known. The server sends only tiles that are open.</summary>
    public bool IsLocation { get; private set; }

    /// <summary>How much dew dead land needs now, and needed at first.</summary>
    public int CurrHealingPoint { get; set; }
    public int MaxHealingPoint { get; private set; }
    public DRMap? DRMap { get; private set; }

    /// <summary>The id of the item on the tile, even before the item has been created.</summary>
    public string OccupantItemId { get; set; } = "";

    public int X => DRMap?.CoordX ?? int.MaxValue;
    public int Y => DRMap?.CoordY ?? int.MaxValue;
    public bool IsNormalStatus => Status == Normal;
    public bool Occupied => OccupantItemId != "";

    public static TileInfo Create(DRMap? drMap = null) => new() { IsLocation = true, DRMap = drMap };

    public void UpdateInfo(MAP? serverTileInfo)
    {
        if (
            serverTileInfo is not { HealingPoint: { } healingPoint, AllHealingPoint: { } allHealingPoint }
            || (serverTileInfo.X, serverTileInfo.Y) != (X, Y)
        )
        {
            Log.Error("UpdateInfo传入的tileInfo为空或坐标不一致");
            return;
        }

        IsLocation = false;
        Status = serverTileInfo.Status;
        CurrHealingPoint = (int)healingPoint;
        MaxHealingPoint = (int)allHealingPoint;
        string occupant = serverTileInfo.ItemId != "" ? serverTileInfo.ItemId : serverTileInfo.OccupiedItemId;
        OccupantItemId = occupant != "" ? occupant : OccupantItemId;
    }
}
