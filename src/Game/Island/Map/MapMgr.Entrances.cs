namespace Vantry.Game;

// Objects on the map that open functions of the game.
public partial class MapMgr
{
    private readonly Dictionary<GameFunctionType, int> m_EntranceEntityIdDic = [];
    private readonly Dictionary<GameFunctionType, EntranceEntity> m_EntranceEntityDic = [];

    /// <summary>Raised when an entrance has appeared. Features subscribe once for the whole program.</summary>
    public static event Action<GameFunctionType, EntranceEntity>? EntranceShown;

    /// <summary>The cells with an entrance.</summary>
    public List<DRMap> EntranceList { get; } = [];

    public EntranceEntity? GetEntrance(GameFunctionType type) => m_EntranceEntityDic.GetValueOrDefault(type);

    /// <summary>The middle of the map if there is no such entrance.</summary>
    public Vector3 GetEntrancePos(GameFunctionType type) => GetEntrancePositions(type).FirstOrDefault();

    public List<Vector3> GetEntrancePositions(GameFunctionType type) =>
        [
            .. EntranceList
                .Where(cell => cell.EntrancePrefeb == type)
                .Select(static cell => GameUtility.GetTileV3PosByCoord(cell.CoordX, cell.CoordY, needPrecise: true)),
        ];

    /// <summary>Each function has only one entrance on a map, at the first cell that names it.</summary>
    private void CreateEntrance(DRMap cell, Action<EntranceEntity?> onComplete)
    {
        var type = cell.EntrancePrefeb;
        if (
            type == GameFunctionType.None
            || m_EntranceEntityIdDic.ContainsKey(type)
            || GameEntry.ConfigTable.Tables.DTEntranceList.GetByID(type) is not { EntrancePrefeb: not "" } row
        )
        {
            onComplete(null);
            return;
        }

        int id = GameEntry.Entity.GenerateSerialId();
        m_EntranceEntityIdDic.Add(type, id);
        GameEntry.Entity.ShowEntity<EntranceEntity>(
            row.EntrancePrefeb,
            "Item",
            110,
            new EntranceEntityData(id, GameUtility.GetTileV3PosByCoord(cell.CoordX, cell.CoordY, needPrecise: true))
            {
                GameFunctionType = type,
                OnShow = entity =>
                {
                    m_EntranceEntityDic.TryAdd(type, entity);
                    onComplete(entity);
                    EntranceShown?.Invoke(type, entity);
                },
            }
        );
    }

    private void ForgetEntrances()
    {
        m_EntranceEntityIdDic.Clear();
        m_EntranceEntityDic.Clear();
        EntranceList.Clear();
    }
}
