namespace Vantry.Game;

/// <summary>The grids on which rooms are furnished: one for the whole scene, and one for the floor of each room.</summary>
public sealed class RenovateTileMgr : SingLeton<RenovateTileMgr>
{
    /// <summary>The id of the scene's grid. The grids of the rooms have the ids of the rooms.</summary>
    public const int MainGrid = -1;

    private const int c_CellsPerSide = 60;
    private const int c_GridY = -20;
    private const int c_Rooms = 3;

    private readonly Dictionary<int, PlanarGridCtrl> m_PlanarGridDic = [];

    public Vector2 BaseCellSize_Renovate { get; } = GameUtility.GetRenovateTinyTile();
    public IReadOnlyDictionary<int, PlanarGridCtrl> planarGridDic => m_PlanarGridDic;

    /// <summary>Creates the scene's grid, and then the rooms on it.</summary>
    public void CreateMainPlanarGrid() =>
        Create(
            MainGrid,
            BaseCellSize_Renovate,
            0,
            c_GridY,
            c_CellsPerSide,
            c_CellsPerSide,
            PlanarGridType.Map,
            static _ =>
            {
                Log.Info("大地图Grid平面加载完成");
                for (int room = 1; room <= c_Rooms; room++)
                {
                    RenovateRoomMgr.Instance.CreateRoom(room).ShowEntity();
                }
            }
        );

    /// <summary>Creates a grid. Returns null if one with this id exists.</summary>
    public PlanarGridCtrl? Create(
        int gridKey,
        Vector2 cellSize,
        int posX,
        int posY,
        int width,
        int hight,
        PlanarGridType type,
        Action<PlanarGridEntity>? onComplete = null
    )
    {
        if (m_PlanarGridDic.ContainsKey(gridKey))
        {
            Log.Error($"已存在 Key值：{gridKey}");
            return null;
        }

        var grid = ReferencePool.Acquire<PlanarGridCtrl>();
        grid.Init(cellSize, width, hight, type);
        for (int x = 0; x < width; x++)
        {
            for (int y = 0; y < hight; y++)
            {
                grid.SetTileInfo(x, y);
            }
        }

        m_PlanarGridDic.Add(gridKey, grid);
        grid.ShowEntity(new Vector3(posX, posY, 0), onComplete);
        return grid;
    }

    public PlanarGridCtrl? GetGridCtrl(int gridKey)
    {
        if (!m_PlanarGridDic.TryGetValue(gridKey, out var grid))
        {
            Log.Error($"不存在 Key值：{gridKey}");
        }

        return grid;
    }

    public void RemoveAllTile()
    {
        foreach (var grid in m_PlanarGridDic.Values)
        {
            grid.Release();
        }

        m_PlanarGridDic.Clear();
    }

    /// <summary>Removes all grids. The next visit creates them again.</summary>
    public void LeaveRenovate()
    {
        RenovateRoomMgr.Instance.RemoveAllRoom();
        RemoveAllTile();
    }
}
