using Stage;

namespace Vantry.Game;

/// <summary>The fog of the stage that is being played. Stars flow into it by themselves; when there are enough, a tap lifts it.</summary>
public sealed class StageFogMgr : SingLeton<StageFogMgr>
{
    private const int c_StarsAdded = 1, c_Lifted = 1, c_StarSound = 20111, c_FogSound = 20014;

    private readonly Dictionary<int, StageFogArea> m_FogAreaDic = [];

    // Lifted areas whose fog is still drifting away.
    private readonly List<StageFogArea> m_Drifting = [];
    private List<DRStageFogArea> m_Rows = [];

    /// <summary>Those that can be lifted next, in the order in which stars reach them.</summary>
    public IEnumerable<StageFogArea> CanShowUnlockUIFogAreas =>
        StageRules.NextAreas(m_Rows, id => !m_FogAreaDic.ContainsKey(id)).Select(row => m_FogAreaDic[row.Id]);

    public bool HaveShowUnlockUIFogAreas => m_FogAreaDic.Count > 0;
    public int GetCurStar => CanShowUnlockUIFogAreas.Sum(static area => area.CurValue);
    public int GetMaxStar => CanShowUnlockUIFogAreas.Sum(static area => area.GetMaxValue());

    /// <summary>Fog that has been lifted still drifts away.</summary>
    public bool IsLifting => m_Drifting.Count > 0;

    public bool HasFogArea(int fogAreaId) => m_FogAreaDic.ContainsKey(fogAreaId);
    public StageFogArea? GetFogArea(int fogAreaId) => m_FogAreaDic.GetValueOrDefault(fogAreaId);

    /// <summary>All tiles exist, and know what the server has told of them.</summary>
    public void CreateFogAreas(int stageId, IReadOnlyCollection<STAGE_FOG> servers)
    {
        m_Rows = StageRules.FogAreasOf(GameEntry.ConfigTable.Tables, stageId);
        foreach (var row in m_Rows)
        {
            var known = servers.FirstOrDefault(server => server.FogId == row.Id);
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

    /// <summary>Asks for an area. Without an answer nothing changes, and the player may ask again.</summary>
    public static void UnlockFogArea(StageFogArea area) => GameEntry.WebSocket.SendAsync(new C_STAGE_UNLOCK_FOG { FogId = area.Id });

    /// <summary>Stars have reached an area, or its fog lifts: the same message tells of both.</summary>
    public void OnSTAGE_UNLOCK_FOG(S_STAGE_UNLOCK_FOG message)
    {
        if (message.Type != c_StarsAdded)
        {
            OnUnlocked(message);
        }
        else if (GetFogArea(message.FogId) is { } area)
        {
            area.AddStars(message.AddCount);
            GameEntry.Sound.PlayUISound(c_StarSound);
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

    // The fog goes, and what lay under it is there.
    private void OnUnlocked(S_STAGE_UNLOCK_FOG reply)
    {
        if (m_FogAreaDic.Remove(reply.FogId, out var area))
        {
            m_Drifting.Add(area);
            area.Lift(() => m_Drifting.Remove(area));
            GameEntry.Sound.PlayUISound(c_FogSound);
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
