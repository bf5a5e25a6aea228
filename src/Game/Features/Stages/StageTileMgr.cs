using CommonMap;

namespace Vantry.Game;

/// <summary>The tiles of the stage that is being played.</summary>
public sealed class StageTileMgr : Board
{
    public static StageTileMgr Instance => Only<StageTileMgr>.Instance;

    /// <summary>All of them.</summary>
    public new IEnumerable<StageTileCtrl> All => base.All.Cast<StageTileCtrl>();

    public override StageTileCtrl? GetTile(int coordX, int coordY, bool errorOnOutofBounds = false, bool errorOnInternalNull = false,
        bool ignorePierced = true) => (StageTileCtrl?)base.GetTile(coordX, coordY, errorOnOutofBounds, errorOnInternalNull, ignorePierced);

    public new void Add(BoardTile tile) => base.Add(tile);

    // The island's bag is far away: what finds no room waits in a bubble.
    protected override void OnFull()
    {
    }

    /// <summary>What the server says of tiles that opened or changed.</summary>
    public void UpdateTile(IEnumerable<STAGE_MAP> servers)
    {
        foreach (var server in servers)
        {
            if (GetTile(server.X ?? int.MaxValue, server.Y ?? int.MaxValue) is { } tile)
            {
                tile.UpdateInfo(server);
                Sort(tile);
            }
        }
    }
}
