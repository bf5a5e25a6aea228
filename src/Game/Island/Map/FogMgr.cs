using Home;
using Merge;

namespace Vantry.Game;

/// <summary>The areas of fog on a map. The server clears one when the player meets its condition.</summary>
public sealed class FogMgr : SingLeton<FogMgr>
{
    private readonly Dictionary<int, FogArea> m_FogAreaDic = [];
    private readonly HashSet<int> m_UnlockedFogAreaIds = [];
    private readonly List<FogArea> m_CanShowUnlockUIFogAreas = [];

    // Cleared areas whose fog hasn't disappeared yet.
    private readonly List<FogArea> m_Drifting = [];
    private readonly Scope m_Listening = new(nameof(FogMgr));

    /// <summary>The areas that haven't been cleared.</summary>
    public IReadOnlyDictionary<int, FogArea> FogAreaDic => m_FogAreaDic;

    /// <summary>
    /// Of the areas with a visible sign, the one that requires the least elf power. Those that are being cleared come later, if another
    /// can be begun.
    /// </summary>
    public FogArea? NextToClear => FindNext(Condition.Power);

    /// <summary>The same among the areas that tasks count.</summary>
    public FogArea? NextForTasks => FindNext(Condition.Power, isCounted: true);

    /// <summary>The same for Cloudrow, where comfort counts.</summary>
    public FogArea? NextOnCloudrow => FindNext(Condition.Comfort1);

    /// <summary>The sign at which the player can clear fog now.</summary>
    public UIFogUnlockSignEntity? ClearableSign =>
        NextToClear is { } area && area.FitsUnlockCondition() ? area.UIFogUnlockSignEntity : null;

    private FogArea? FindNext(Condition asked, bool isCounted = false) =>
        m_FogAreaDic
            .Values.Where(area =>
                area is { IsForSale: false, UIFogUnlockSignEntity: not null }
                && area.DRFogArea.UnlockCondition == asked
                && (!isCounted || area.DRFogArea.BuyProduct is null or 0)
            )
            .MinBy(static area => (area.IsBeingCleared || !area.FitsUnlockCondition(), area.DefConditionParam));

    public override void Dispose()
    {
        m_Listening.End();
        m_FogAreaDic.Clear();
        m_UnlockedFogAreaIds.Clear();
        base.Dispose();
    }

    public void AddSocketProtoListener()
    {
        m_Listening.Restart();
        m_Listening.Handle<S_MERGE_UNLOCK_FOG>(reply => OnUnlocked(reply.UnlockFogAreaIds, reply.AddMap, reply.AddItems));
        m_Listening.Handle<S_HOME_UNLOCK_FOG>(OnHOME_UNLOCK_FOG);
    }

    public void RemoveSocketProtoListener() => m_Listening.End();

    public void AddUnlockedFogAreaId(int fogAreaId) => m_UnlockedFogAreaIds.Add(fogAreaId);

    public bool IsUnlockedFogArea(int fogAreaId) => m_UnlockedFogAreaIds.Contains(fogAreaId);

    public bool HasFogArea(int fogAreaId) => fogAreaId != 0 && !IsUnlockedFogArea(fogAreaId) && m_FogAreaDic.ContainsKey(fogAreaId);

    public FogArea? GetFogArea(int fogAreaId) => m_FogAreaDic.GetValueOrDefault(fogAreaId);

    public void CreateFogArea(int fogAreaId)
    {
        if (!m_FogAreaDic.ContainsKey(fogAreaId))
        {
            m_FogAreaDic.Add(fogAreaId, FogArea.Create(fogAreaId, GameEntry.ConfigTable.Tables.DTFogArea[fogAreaId]));
        }
    }

    /// <summary>Adds an area that the player has started to clear.</summary>
    public void CreateFogArea(FOG_UNLOCK_APPLY_FOR_LISE applyFor)
    {
        if (!m_FogAreaDic.ContainsKey(applyFor.FogAreaId))
        {
            m_FogAreaDic.Add(
                applyFor.FogAreaId,
                FogArea.Create(
                    applyFor.FogAreaId,
                    GameEntry.ConfigTable.Tables.DTFogArea[applyFor.FogAreaId],
                    applyFor.ApplyForTime,
                    applyFor.WaitTime
                )
            );
        }
    }

    public void CreateFogArea(IEnumerable<FOG_UNLOCK_APPLY_FOR_LISE>? applyForList)
    {
        foreach (var applyFor in applyForList ?? [])
        {
            CreateFogArea(applyFor);
        }
    }

    /// <summary>Shows which areas are being cleared, for cases in which the answer was lost.</summary>
    internal void Reconcile(IEnumerable<FOG_UNLOCK_APPLY_FOR_LISE> applyForList)
    {
        foreach (var clearing in applyForList)
        {
            if (
                GetFogArea(clearing.FogAreaId) is { } area
                && (area.UnlockStartTime, area.WaitTime) != (clearing.ApplyForTime, clearing.WaitTime)
            )
            {
                area.StartWaitUnlock(clearing.ApplyForTime, clearing.WaitTime);
            }
        }
    }

    public void TileAddToFogArea(TileCtrl? tile)
    {
        int id = tile?.Info.DRMap?.FogAreaId ?? 0;
        if (id == 0 || IsUnlockedFogArea(id))
        {
            return;
        }

        CreateFogArea(id);
        var area = m_FogAreaDic[id];
        if (tile!.Info.DRMap!.FogAreaTarget)
        {
            area.UIFogUnlockSignPos = tile.Pos;
        }

        if (tile.Info.IsLocation)
        {
            area.Tiles.Add(tile);
        }
    }

    /// <summary>
    /// Call it when all tiles belong to their areas. If the server has opened all tiles of an area, its fog is cleared.
    /// </summary>
    public void SetCreateFogAreaComplete()
    {
        foreach (var area in m_FogAreaDic.Values.ToArray())
        {
            if (area.Tiles.Count > 0)
            {
                GetFogArea(area.DRFogArea.PreviousId)?.AddNextUnlockFogArea(area);
            }
            else if (!MapMgr.Instance.isFriendMap)
            {
                UnlockFogArea(area);
            }

            area.CalculateUIFogUnlockSignPos();
        }

        CalculateCanShowUnlockUIFogAreas();
    }

    /// <returns>False if the area has been cleared, so that nothing is shown.</returns>
    public bool CreateFog(DRMap cell, Action<FogEntity>? onShow = null)
    {
        var area = GetFogArea(cell.FogAreaId);
        area?.CreateFog(cell.Fog, cell.CoordX, cell.CoordY, cell.ItemId, onShow);
        return area != null;
    }

    /// <summary>Finds the areas that show a sign: those whose previous area has been cleared, or is being cleared.</summary>
    public void CalculateCanShowUnlockUIFogAreas()
    {
        m_CanShowUnlockUIFogAreas.Clear();
        m_CanShowUnlockUIFogAreas.AddRange(
            m_FogAreaDic.Values.Where(area =>
                area.Tiles.Count > 0 && GetFogArea(area.DRFogArea.PreviousId) is null or { UnlockStartTime: > 0 }
            )
        );
    }

    /// <summary>Shows the signs of further areas.</summary>
    public void UpdateFogUnlockSign(IEnumerable<FogArea> fogAreas)
    {
        foreach (var area in fogAreas)
        {
            if (!m_CanShowUnlockUIFogAreas.Contains(area))
            {
                m_CanShowUnlockUIFogAreas.Add(area);
            }

            area.ShowUIUnlockSign();
        }
    }

    public void ShowFogUnlockSignUI(bool isRecount)
    {
        if (isRecount)
        {
            CalculateCanShowUnlockUIFogAreas();
        }

        m_CanShowUnlockUIFogAreas.ForEach(static area => area.ShowUIUnlockSign());
    }

    public void HideFogUnlockSignUI() => m_CanShowUnlockUIFogAreas.ForEach(static area => area.HideUIUnlockSign());

    /// <summary>Asks the server to clear an area. If no reply comes, nothing changes, and the player can ask again.</summary>
    public static void UnlockFogArea(FogArea area)
    {
        switch (area.DRFogArea.UnlockCondition)
        {
            case Condition.Power:
                ItemMgr.SendOptimisticOnce(new C_MERGE_UNLOCK_FOG { FogAreaId = (uint)area.Id });
                break;
            case Condition.Comfort1:
                ItemMgr.SendOptimisticOnce(new C_HOME_UNLOCK_FOG { FogAreaId = area.Id });
                break;
        }
    }

    /// <summary>Removes the fog of an area, and shows the signs of the next ones.</summary>
    /// <param name="fogAreaId">The id of the area. Nothing happens if it has been cleared already.</param>
    /// <param name="NonGM">False if a tester has opened the area. The caller then updates the signs.</param>
    public void TryUnlockFogArea(int fogAreaId, bool NonGM)
    {
        if (!m_FogAreaDic.TryGetValue(fogAreaId, out var area))
        {
            return;
        }

        m_CanShowUnlockUIFogAreas.Remove(area);
        m_Drifting.Add(area);
        area.UnlockFogArea(NonGM, () => m_Drifting.Remove(area));
        m_FogAreaDic.Remove(fogAreaId);
    }

    /// <summary>Whether an item is the key to an area.</summary>
    public bool FitsKeyhole(int fogAreaId, int configId) =>
        GetFogArea(fogAreaId)?.FitsUnlockCondition(configId.ToString(CultureInfo.InvariantCulture)) ?? false;

    public void RemoveAllFog()
    {
        foreach (var area in m_FogAreaDic.Values.Concat(m_Drifting).ToArray())
        {
            area.Release();
        }

        m_FogAreaDic.Clear();
        m_Drifting.Clear();
        m_UnlockedFogAreaIds.Clear();
        m_CanShowUnlockUIFogAreas.Clear();
    }

    /// <summary>The number of areas that were cleared with elf power, and of those that were bought.</summary>
    public int GetUnlockedFogAreaCount_Free() =>
        CountUnlocked(static row => row is { BuyProduct: null or 0, UnlockCondition: Condition.Power });

    public int GetUnlockedFogAreaCount_PayFor() => CountUnlocked(static row => row.BuyProduct is not (null or 0));

    /// <summary>Takes over areas that the server has cleared: their fog disappears, and their tiles and items are added.</summary>
    public void OnUnlocked(
        IEnumerable<uint> unlockFogAreaIds,
        IEnumerable<CommonMap.MAP> addMap,
        IEnumerable<CommonMap.ITEM> addItems,
        bool NonGM = true
    )
    {
        foreach (int id in unlockFogAreaIds.Select(static id => (int)id).ToArray())
        {
            if (NonGM && GetFogArea(id) is { } area && !(area.DRFogArea.BuyProduct_Ref != null && GeneralInformationManager.GetIOSOpenPay))
            {
                GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.LandUnlock));
            }

            AddUnlockedFogAreaId(id);
            TryUnlockFogArea(id, NonGM);
            ThinkingAnalyticsMgr.UnlockFog(id);
        }

        TileMgr.Instance.UpdateTile(addMap);
        GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.HaveHealedLand));
        ItemMgr.Instance.DealwithOccupiedAddItems(addItems, notNew: true);
        if (!NonGM)
        {
            HideFogUnlockSignUI();
            ShowFogUnlockSignUI(true);
        }

        GameEntry.Sound.PlayUISound(SoundId.Fog);
    }

    // The first reply starts the wait, and a later one clears the area.
    private void OnHOME_UNLOCK_FOG(S_HOME_UNLOCK_FOG reply)
    {
        if (reply.FogAreaId == 0)
        {
            OnUnlocked(reply.UnlockFogAreaIds, reply.AddMap, reply.AddItems);
            return;
        }

        GetFogArea(reply.FogAreaId)?.StartWaitUnlock(reply.ApplyForTime, reply.WaitTime);
        AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource);
    }

    private int CountUnlocked(Func<DRFogArea, bool> counts) =>
        m_UnlockedFogAreaIds.Count(id => GameEntry.ConfigTable.Tables.DTFogArea.GetOrDefault(id) is { } row && counts(row));
}
