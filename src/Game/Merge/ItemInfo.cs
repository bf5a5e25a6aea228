using CommonMap;

namespace Vantry.Game;

/// <summary>One thing of the board, as the server has it. Counters run ahead here until the next record comes.</summary>
public sealed class ItemInfo(ITEM server, DRItemDef itemDef)
{
    private const int c_DeadLand = 6, c_Flipped = 2;

    public string ItemId => server.ItemId;
    public DRItemDef ItemDef => itemDef;
    public int DefId => itemDef.ID;
    public int W => server.IsFlip == c_Flipped ? itemDef.H : itemDef.W;
    public int H => server.IsFlip == c_Flipped ? itemDef.W : itemDef.H;
    public int MapId { get; private set; } = server.MapId;
    public int CoordX { get; set; } = server.Coord?.X ?? 0;
    public int CoordY { get; set; } = server.Coord?.Y ?? 0;
    public bool Dead { get; set; } = server.Location == c_DeadLand;
    public bool IsLock { get; set; } = server.Lock ?? false;

    /// <summary>Taps that are ready, and that are left for its whole life.</summary>
    public int ClickableNum { get; set; } = (int)server.CanClickCount;
    public int RemainingClickNum { get; set; } = server.ResidueClickCount;

    /// <summary>From when the next tap recharges.</summary>
    public int LastClickTime { get; set; } = (int)server.LastClickTime;
    public int RemainingNearbyGenerationNum { get; set; } = server.NearbyCreateResidueCount;
    public int LastNearbyGenerationTime { get; set; } = server.NearbyCreateLastTime;

    /// <summary>When its time is over; 0 for never.</summary>
    public int DieTime { get; private set; } = server.DieTime;
    public int GlassPotContentConfigId { get; private set; } = (int)server.ItemConfigId;
    public int ExpireTime { get; private set; } = (int)server.ExpireTime;

    public void UpdateInfo(ITEM item)
    {
        MapId = item.MapId;
        Dead = item.Location == c_DeadLand;
        IsLock = item.Lock ?? IsLock;
        (ClickableNum, RemainingClickNum, LastClickTime) = ((int)item.CanClickCount, item.ResidueClickCount, (int)item.LastClickTime);
        (RemainingNearbyGenerationNum, LastNearbyGenerationTime) = (item.NearbyCreateResidueCount, item.NearbyCreateLastTime);
        (DieTime, GlassPotContentConfigId, ExpireTime) = (item.DieTime, (int)item.ItemConfigId, (int)item.ExpireTime);
    }

    public override string ToString() => $"{itemDef.ID} {itemDef.Name} [{CoordX},{CoordY}]";
}
