namespace Vantry.Game;

/// <summary>Clouds at the edges of a stage. They are scenery: nothing that is needed lies under them, and nothing lifts them.</summary>
public sealed class StageCloudMgr : SingLeton<StageCloudMgr>
{
    private readonly List<int> m_CloudEntityIds = [];
    private readonly HashSet<int> m_UnlockedCloudAreaIds = [];
    private Dictionary<int, DRStageCloudArea> m_Rows = [];

    /// <param name="unlocked">Areas that the server has opened.</param>
    public void Enter(int stageId, IEnumerable<int> unlocked)
    {
        m_Rows = GameEntry.ConfigTable.Tables.DRStageCloudAreaMergeDataMapsByName.GetValueOrDefault($"DTStageCloudArea{stageId}") ?? [];
        m_UnlockedCloudAreaIds.UnionWith(unlocked);
    }

    public bool HasCloudArea(int cloudAreaId) => m_Rows.ContainsKey(cloudAreaId) && !m_UnlockedCloudAreaIds.Contains(cloudAreaId);

    public void CreateCloud(DRStageMap cell)
    {
        int id = GameEntry.Entity.GenerateSerialId();
        m_CloudEntityIds.Add(id);
        GameEntry.Entity.ShowEntity<CloudEntity>("Cloud/" + cell.Cloud, "Tile", 110,
            new CloudEntityData(id, GameUtility.GetTileV3PosByCoord(cell.CoordX, cell.CoordY, true))
            {
                CloudAreaId = cell.CloudAreaId, CoordX = cell.CoordX, CoordY = cell.CoordY
            });
    }

    public void RemoveAllCloud()
    {
        m_CloudEntityIds.ForEach(static id => GameEntry.Entity.TryHideEntity(id));
        m_CloudEntityIds.Clear();
        m_UnlockedCloudAreaIds.Clear();
        m_Rows = [];
    }
}
