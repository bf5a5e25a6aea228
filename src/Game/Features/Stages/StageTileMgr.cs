using CommonMap;

namespace Vantry.Game;

/// <summary>The tiles of the stage that is being played.</summary>
public sealed class StageTileMgr : Board
{
    public static StageTileMgr Instance => SingletonHolder<StageTileMgr>.Instance;

    /// <summary>All tiles of the stage.</summary>
    public new IEnumerable<StageTileCtrl> All => base.All.Cast<StageTileCtrl>();

    public override StageTileCtrl? GetTile(
        int coordX,
        int coordY,
        bool errorOnOutofBounds = false,
        bool errorOnInternalNull = false,
        bool ignorePierced = true
    ) => (StageTileCtrl?)base.GetTile(coordX, coordY, errorOnOutofBounds, errorOnInternalNull, ignorePierced);

    public new void Add(BoardTile tile) => base.Add(tile);

    // Nothing goes into the island's bag here. Items without a place wait in a bubble.
    protected override void OnFull() { }

    /// <summary>Applies the server's data of new or changed tiles.</summary>
    public void UpdateTile(IEnumerable<STAGE_MAP> serverTiles)
    {
        foreach (var serverTile in serverTiles)
        {
            if (GetTile(serverTile.X ?? int.MaxValue, serverTile.Y ?? int.MaxValue) is { } tile)
            {
                tile.UpdateInfo(serverTile);
                IndexTile(tile);
            }
        }
    }
}
