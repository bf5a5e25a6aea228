/*
 * Groups fogged tiles into areas and follows each area until it is cleared. While a map loads, the
 * unlocked ids come in first, then TileAddToFogArea builds the areas, then the fog is drawn cell
 * by cell, and the signs come last. UnlockFogArea merely asks the server; TryUnlockFogArea takes
 * the area out and clears its fog here.
 */
using Merge;

namespace Vantry.Game;

/// <summary>The parts of the map that lie in fog. The server clears one when the player has what it asks for.</summary>
public sealed class FogMgr : SingLeton<FogMgr>
{
    private readonly Dictionary<int, FogArea> m_FogAreaDic = [];
    private readonly HashSet<int> m_UnlockedFogAreaIds = [];

    public IReadOnlyDictionary<int, FogArea> FogAreaDic => m_FogAreaDic;

    public void AddUnlockedFogAreaId(int fogAreaId) => m_UnlockedFogAreaIds.Add(fogAreaId);
    public bool IsUnlockedFogArea(int fogAreaId) => m_UnlockedFogAreaIds.Contains(fogAreaId);
    public bool HasFogArea(int fogAreaId) => fogAreaId != 0 && !IsUnlockedFogArea(fogAreaId) && m_FogAreaDic.ContainsKey(fogAreaId);
    public FogArea? GetFogArea(int fogAreaId) => m_FogAreaDic.GetValueOrDefault(fogAreaId);

    public void TileAddToFogArea(TileCtrl tile)
    {
        int id = tile.DRMap.FogAreaId;
        // An open area gets no entry here, which is why the unlocked ids must be in before the
        // first tile.
        if (id == 0 || IsUnlockedFogArea(id))
        {
            return;
        }
        if (!m_FogAreaDic.TryGetValue(id, out var area))
        {
            m_FogAreaDic.Add(id, area = new FogArea(GameEntry.ConfigTable.Tables.DTFogArea[id]));
        }
        area.Add(tile);
    }

    /// <summary>An area of which the server has told everything is open there; it is asked for.</summary>
    public void SetCreateFogAreaComplete()
    {
        // FogArea.Add keeps only tiles that are locations, so an area can exist with an empty
        // list. That says something only after all tiles have been added.
        foreach (var area in m_FogAreaDic.Values.Where(static area => area.Tiles.Count == 0))
        {
            UnlockFogArea(area);
        }
    }

    public void CreateFog(DRMap cell)
    {
        if (cell.Fog != "" && HasFogArea(cell.FogAreaId) && !CloudMgr.Instance.HasCloudArea(cell.CloudAreaId))
        {
            m_FogAreaDic[cell.FogAreaId].CreateFog(cell);
        }
    }

    /// <summary>Signs stand on the areas that come next.</summary>
    public void ShowFogUnlockSignUI()
    {
        foreach (var area in m_FogAreaDic.Values)
        {
            // An area whose predecessor is still in fog gets no sign. If 2 follows 1 and 3 follows
            // 2, only 1 has a sign at first, and 2 gets one when 1 is gone.
            if (area.Tiles.Count > 0 && !m_FogAreaDic.ContainsKey(area.DRFogArea.PreviousId))
            {
                area.ShowUIUnlockSign();
            }
        }
    }

    public static void UnlockFogArea(FogArea area)
    {
        // For any other condition nothing is sent.
        if (area.DRFogArea.UnlockCondition == Condition.Power)
        {
            GameEntry.WebSocket.SendAsync(ProtoDef.MERGE_UNLOCK_FOG, new C_MERGE_UNLOCK_FOG { Token = UserDataManager.Instance.GetToken(), FogAreaId = (uint)area.Id });
        }
    }

    public void TryUnlockFogArea(int fogAreaId)
    {
        if (m_FogAreaDic.Remove(fogAreaId, out var area))
        {
            area.UnlockFogArea();
            // The area has already left the dictionary, so areas that name it as PreviousId now
            // pass the test. Signs that stand already are kept.
            ShowFogUnlockSignUI();
        }
    }

    public void RemoveAllFog()
    {
        m_FogAreaDic.Clear();
        m_UnlockedFogAreaIds.Clear();
    }
}
