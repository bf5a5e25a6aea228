using Stage;

namespace Vantry.Game;

/// <summary>Clouds over parts of a stage. Some are only scenery, others are removed with a key. Nothing under them is needed to win.</summary>
public sealed class StageCloudMgr : SingLeton<StageCloudMgr>
{
    private readonly Dictionary<(int X, int Y), int> m_CloudEntityIds = [];
    private readonly Dictionary<int, StageCloudArea> m_CloudAreaDic = [];

    /// <summary>The areas that still have clouds.</summary>
    public IEnumerable<StageCloudArea> Areas => m_CloudAreaDic.Values;

    /// <param name="unlocked">The ids of areas that the player has opened.</param>
    public void CreateCloudAreas(int stageId, IReadOnlyCollection<int> unlocked)
    {
        foreach (var row in StageRules.CloudAreasOf(GameEntry.ConfigTable.Tables, stageId).Where(row => !unlocked.Contains(row.Id)))
        {
            m_CloudAreaDic.Add(row.Id, new StageCloudArea(row));
        }
    }

    public bool HasCloud(int coordX, int coordY) => m_CloudEntityIds.ContainsKey((coordX, coordY));

    public bool HasCloudArea(int cloudAreaId) => m_CloudAreaDic.ContainsKey(cloudAreaId);

    public StageCloudArea? GetCloudArea(int cloudAreaId) => m_CloudAreaDic.GetValueOrDefault(cloudAreaId);

    public void CreateCloud(DRStageMap cell)
    {
        int id = GameEntry.Entity.GenerateSerialId();
        m_CloudEntityIds[(cell.CoordX, cell.CoordY)] = id;
        GameEntry.Entity.ShowEntity<CloudEntity>(
            "Cloud/" + cell.Cloud,
            "Tile",
            110,
            new CloudEntityData(id, GameUtility.GetTileV3PosByCoord(cell.CoordX, cell.CoordY, needPrecise: true))
            {
                CloudAreaId = cell.CloudAreaId,
                CoordX = cell.CoordX,
                CoordY = cell.CoordY,
                OnShow = cloud => GetCloudArea(cell.CloudAreaId)?.AddCloud(cloud),
            }
        );
    }

    public void RemoveCloud(int coordX, int coordY)
    {
        if (m_CloudEntityIds.Remove((coordX, coordY), out int id))
        {
            GameEntry.Entity.TryHideEntity(id);
        }
    }

    public void RemoveAllCloud()
    {
        foreach (var area in m_CloudAreaDic.Values)
        {
            area.HideSign();
        }

        foreach (int id in m_CloudEntityIds.Values)
        {
            GameEntry.Entity.TryHideEntity(id);
        }

        m_CloudEntityIds.Clear();
        m_CloudAreaDic.Clear();
    }

    /// <summary>Shows the sign over each area that a key opens.</summary>
    public void ShowSigns()
    {
        foreach (var area in m_CloudAreaDic.Values)
        {
            area.ShowSign();
        }
    }

    /// <summary>Updates the signs after an item of this kind was added to the board or removed.</summary>
    public void OnItemsChanged(int configId)
    {
        foreach (var area in m_CloudAreaDic.Values)
        {
            area.OnItemsChanged(configId);
        }
    }

    /// <summary>Removes the clouds of an area, and shows what was under them.</summary>
    public void OnSTAGE_UNLOCK_CLOUD(S_STAGE_UNLOCK_CLOUD reply)
    {
        if (m_CloudAreaDic.Remove(reply.CloudId, out var area))
        {
            area.UnlockCloudArea();
            GameEntry.Sound.PlayUISound(SoundId.Fog);
        }

        StageTileMgr.Instance.UpdateTile(reply.AddStageMap);
        AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource);
        foreach (var land in reply.AddStageMap)
        {
            StageTileMgr.Instance.GetTile(land.X ?? 0, land.Y ?? 0)?.Entity?.TryAddFillTile();
        }
    }
}
