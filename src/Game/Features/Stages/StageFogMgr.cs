using Stage;

namespace Vantry.Game;

/// <summary>The fog of the current stage. Stars flow into it by themselves. When there are enough, a tap lifts it.</summary>
public sealed class StageFogMgr : SingLeton<StageFogMgr>
{
    private const int c_Lifted = 1;

    private readonly Dictionary<int, StageFogArea> m_FogAreaDic = [];

    // Areas that were lifted, but whose fog is still drifting away.
    private readonly List<StageFogArea> m_Drifting = [];
    private List<DRStageFogArea> m_Rows = [];

    /// <summary>The areas that can be lifted next, in the order in which they get stars.</summary>
    public IEnumerable<StageFogArea> CanShowUnlockUIFogAreas =>
        StageRules.NextAreas(m_Rows, id => !m_FogAreaDic.ContainsKey(id)).Select(row => m_FogAreaDic[row.Id]);

    /// <summary>An area that can be lifted now, or else the one that gets the next stars; null if no fog is left.</summary>
    public StageFogArea? NextFogArea =>
        CanShowUnlockUIFogAreas.FirstOrDefault(static area => area.FitsUnlockCondition()) ?? CanShowUnlockUIFogAreas.FirstOrDefault();

    public bool HaveShowUnlockUIFogAreas => m_FogAreaDic.Count > 0;
    public int GetCurStar => CanShowUnlockUIFogAreas.Sum(static area => area.CurValue);
    public int GetMaxStar => CanShowUnlockUIFogAreas.Sum(static area => area.GetMaxValue());

    /// <summary>Whether lifted fog is still drifting away.</summary>
    public bool IsLifting => m_Drifting.Count > 0;

    public bool HasFogArea(int fogAreaId) => m_FogAreaDic.ContainsKey(fogAreaId);

    public StageFogArea? GetFogArea(int fogAreaId) => m_FogAreaDic.GetValueOrDefault(fogAreaId);

    /// <summary>Creates the fog. All tiles must exist and have the server's data.</summary>
    public void CreateFogAreas(int stageId, IReadOnlyCollection<STAGE_FOG> serverAreas)
    {
        m_Rows = StageRules.FogAreasOf(GameEntry.ConfigTable.Tables, stageId);
        foreach (var row in m_Rows)
        {
            var known = serverAreas.FirstOrDefault(area => area.FogId == row.Id);
            if (known?.Status != c_Lifted)
            {
                m_FogAreaDic.Add(row.Id, new StageFogArea(row, known?.Count ?? 0));
            }
        }

        foreach (var tile in StageTileMgr.Instance.All)
        {
            if (GetFogArea(tile.Cell.FogAreaId) is { } area)
            {
                area.Tiles.Add(tile);
                area.UIFogUnlockSignPos = tile.Cell.FogAreaTarget ? tile.Pos : area.UIFogUnlockSignPos;
            }
        }

        foreach (var area in m_FogAreaDic.Values)
        {
            area.CalculateUIFogUnlockSignPos();
        }
    }

    public void CreateFog(DRStageMap cell) => GetFogArea(cell.FogAreaId)?.CreateFog(cell.Fog, cell.CoordX, cell.CoordY, 0);

    public void ShowFogUnlockSignUI()
    {
        foreach (var area in CanShowUnlockUIFogAreas)
        {
            area.ShowUIUnlockSign();
        }
    }

    /// <summary>Asks the server to lift the fog. If no answer comes, nothing changes, and the player can try again.</summary>
    public static void UnlockFogArea(StageFogArea area) => GameEntry.WebSocket.SendAsync(new C_STAGE_UNLOCK_FOG { FogId = area.Id });

    /// <summary>Handles a message that an area has got stars, or that its fog lifts.</summary>
    public void OnSTAGE_UNLOCK_FOG(S_STAGE_UNLOCK_FOG message)
    {
        if (message.Type != StageFogChange.StarsAdded)
        {
            OnUnlocked(message);
        }
        else if (GetFogArea(message.FogId) is { } area)
        {
            area.AddStars(message.AddCount);
            GameEntry.Sound.PlayUISound(SoundId.Star);
            GameEntry.Event.Fire(this, SetStageTaskInfoStateEventArgs.Create());
        }
    }

    public void RemoveAllFog()
    {
        foreach (var area in m_FogAreaDic.Values.Concat(m_Drifting).ToArray())
        {
            area.Release();
        }

        m_FogAreaDic.Clear();
        m_Drifting.Clear();
        m_Rows = [];
    }

    // Removes the fog of an area, and shows what was under it.
    private void OnUnlocked(S_STAGE_UNLOCK_FOG reply)
    {
        if (m_FogAreaDic.Remove(reply.FogId, out var area))
        {
            m_Drifting.Add(area);
            area.Lift(() => m_Drifting.Remove(area));
            GameEntry.Sound.PlayUISound(SoundId.Fog);
            ItemMgr.ShowCurrencyFetchUI(reply.Resource, area.UIFogUnlockSignPos ?? Vector3.Zero);
        }

        StageTileMgr.Instance.UpdateTile(reply.AddStageMap);
        AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource);
        foreach (var tile in StageTileMgr.Instance.All.Where(tile => tile.Cell.FogAreaId == reply.FogId))
        {
            tile.Entity?.TryAddFillTile();
        }

        ShowFogUnlockSignUI();
        GameEntry.Event.Fire(this, SetStageTaskInfoStateEventArgs.Create());
        StageTaskMgr.Instance.StageTaskEvent();
    }
}
