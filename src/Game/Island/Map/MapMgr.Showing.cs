using CommonMap;

namespace Vantry.Game;

// Shows the map in rings around the middle of the screen. The visible rings come at once, the others bit by bit, a few things in each
// frame.
public partial class MapMgr
{
    private readonly Dictionary<(int X, int Y), int> m_DecorateDic = [];
    private readonly Scope m_Showing = new("Showing the map");
    private bool m_IsStartCreateElf;

    public bool HasDecorate(int coordX, int coordY) => m_DecorateDic.ContainsKey((coordX, coordY));

    public void RemoveAllDecorate()
    {
        foreach (int id in m_DecorateDic.Values)
        {
            GameEntry.Entity.TryHideEntity(id);
        }

        m_DecorateDic.Clear();
    }

    private void ShowMap(MapRecords records, List<BubbleInfo> bubbles)
    {
        var (x, y) = GameUtility.GetCoordByTilePos(GameEntry.CameraManager.Position2D);
        int reach = new[] { x - m_MinCoordX, m_MaxCoordX - x, y - m_MinCoordY, m_MaxCoordY - y }.Max(Math.Abs);
        int visualRadius = Math.Min(reach, RingsInSight(x, y));
        List<MapLoadData> list = [.. CollectingMapLoadData(x, y, 0, visualRadius)];
        GameEntry.Event.Fire(this, MapLoadingStatusEventArgs.Create(2));
        FrameLoadMap(
            list,
            list.Count,
            () =>
            {
                GameEntry.Event.Fire(this, MapLoadingStatusEventArgs.Create(3));
                InvokeOnce(ref m_OnLoadedVisualMap);
                InvokeOnce(ref onLoadedVisualMap_BackSelfMap);
                FrameLoadMap(
                    [
                        .. CollectingMapLoadData(x, y, visualRadius + 1, reach),
                        .. records.FlyItems.Select(static item => new MapLoadData(MapLoadDataType.FlyItem, Data: item)),
                        .. bubbles.Select(static bubble => new MapLoadData(MapLoadDataType.Bubble, Data: bubble)),
                    ],
                    SettingManager.MapFrameLoadingCountSetting,
                    () => OnLoaded(records, TileMgr.Instance.GetNearbyEmptyMetaTile(x, y, 1, 1, -1, 1, 1))
                );
            }
        );
    }

    /// <summary>The number of rings up to the corners of the screen.</summary>
    private static int RingsInSight(int x, int y)
    {
        var view = Camera.Main.View;
        var (x1, y1) = GameUtility.GetCoordByTilePos(new Vector2(view.Right, view.Bottom));
        var (x2, y2) = GameUtility.GetCoordByTilePos(new Vector2(view.Right, view.Top));
        return new[] { x1 - x, y1 - y, x2 - x, y2 - y }.Max(Math.Abs);
    }

    private void OnLoaded(MapRecords records, MetaTile? middle)
    {
        StartElves();
        ElfMgr.Instance.ResumeWork();
        FogMgr.Instance.ShowFogUnlockSignUI(false);
        ItemMgr.Instance.DealWithUnoccupiedAddItems(GetWaitingItems(records), middle, Vector3.Zero, Vector3.One);
        RoleMgr.Instance.LoadMapCompleteRoleInit();
        IsLoading = false;
        GameEntry.Event.Fire(this, MapLoadingStatusEventArgs.Create(4));
        InvokeOnce(ref m_OnLoadedMap);
        InvokeOnce(ref onLoadedMap_BackSelfMap);
    }

    private static void InvokeOnce(ref Action? waiting)
    {
        var action = waiting;
        waiting = null;
        action?.Invoke();
    }

    /// <summary>Everything in these rings. Each ring starts at its lower left corner and goes counterclockwise.</summary>
    private IEnumerable<MapLoadData> CollectingMapLoadData(int centerX, int centerY, int startRadius, int endRadius)
    {
        for (int r = startRadius; r <= endRadius; r++)
        {
            for (int i = 0; i < Math.Max(1, 8 * r); i++)
            {
                int along = i % Math.Max(1, 2 * r);
                var (x, y) = (i / Math.Max(1, 2 * r)) switch
                {
                    0 => (along - r, -r),
                    1 => (r, along - r),
                    2 => (r - along, r),
                    _ => (-r, r - along),
                };
                foreach (var data in CollectingTileLoadData(centerX + x, centerY + y))
                {
                    yield return data;
                }
            }
        }
    }

    private IEnumerable<MapLoadData> CollectingTileLoadData(int x, int y)
    {
        if (MapData!.Get(x, y) is not { } cell)
        {
            yield break;
        }

        if (TileMgr.Instance.HasTile(x, y))
        {
            yield return new MapLoadData(MapLoadDataType.Tile, cell);
        }

        if (cell.Decorate != "")
        {
            yield return new MapLoadData(MapLoadDataType.Decorate, cell);
        }

        if (cell.Margin != "")
        {
            yield return new MapLoadData(MapLoadDataType.Margin, cell);
        }

        if (cell.DecorateEff != "")
        {
            yield return new MapLoadData(MapLoadDataType.DecorateEffect, cell);
        }

        if (
            cell.FogAreaId_Ref != null
            && !FogMgr.Instance.IsUnlockedFogArea(cell.FogAreaId)
            && cell.Fog != ""
            && !CloudMgr.Instance.HasCloudArea(cell.CloudAreaId)
        )
        {
            yield return new MapLoadData(MapLoadDataType.Fog, cell);
        }

        if (cell.CloudAreaId_Ref != null && !CloudMgr.Instance.IsUnlockedCloudArea(cell.CloudAreaId) && cell.Cloud != "")
        {
            yield return new MapLoadData(MapLoadDataType.Cloud, cell);
        }

        if (cell.EntrancePrefeb != GameFunctionType.None)
        {
            yield return new MapLoadData(MapLoadDataType.Entrance, cell);
        }
    }

    /// <summary>Shows a number of things in each frame, and calls <c>onComplete</c> when all of them have appeared or failed.</summary>
    private void FrameLoadMap(List<MapLoadData> list, int perFrame, Action onComplete)
    {
        int left = list.Count;
        if (left == 0)
        {
            onComplete();
            return;
        }

        var entities = GameEntry.Entity;
        Owned? listening = null;
        entities.ShowFailed += OnShowFailed;
        listening = m_Showing.OnEnd(() => entities.ShowFailed -= OnShowFailed);
        m_Showing.Run(Start());

        IEnumerator<Wait> Start()
        {
            for (int i = 0; i < list.Count; i++)
            {
                if (perFrame > 0 && i % perFrame == perFrame - 1)
                {
                    yield return Wait.Frame;
                }

                LoadMapEntity(list[i], Done);
            }
        }

        void OnShowFailed(int entityId, object? data)
        {
            if (data is TileEntityData or FogEntityData or CloudEntityData or DecorateEntityData or EntranceEntityData)
            {
                Done();
            }
        }

        void Done()
        {
            if (--left == 0)
            {
                entities.ShowFailed -= OnShowFailed;
                listening?.End();
                onComplete();
            }
        }
    }

    private void LoadMapEntity(MapLoadData data, Action onComplete)
    {
        var cell = data.DRMap;
        switch (data.Type)
        {
            case MapLoadDataType.Tile when TileMgr.Instance.GetTile(cell!.CoordX, cell.CoordY) is { EntityId: 0 } tile:
                ShowTile(tile, onComplete);
                break;
            case MapLoadDataType.Margin or MapLoadDataType.Decorate when !HasDecorate(cell!.CoordX, cell.CoordY):
                ShowDecorate(cell, data.Type == MapLoadDataType.Margin ? cell.Margin : cell.Decorate, onComplete);
                break;
            case MapLoadDataType.DecorateEffect:
                var place = GameUtility.GetTileV3PosByCoord(cell!.CoordX, cell.CoordY, needPrecise: true);
                Effects.Play(cell.DecorateEff, Root, place)?.Layer = SortingLayers.Ground;
                onComplete();
                break;
            case MapLoadDataType.Fog when FogMgr.Instance.CreateFog(cell!, _ => onComplete()):
                break;
            case MapLoadDataType.Cloud:
                CloudMgr.Instance.CreateCloud(cell!, _ => onComplete());
                break;
            case MapLoadDataType.FlyItem:
                FlyItemMgr.Instance.CreateFlyItem((FLY_ITEM)data.Data!, isInit: true, onComplete);
                break;
            case MapLoadDataType.Bubble:
                BubbleMgr.Instance.CreateBubble((BubbleInfo)data.Data!, _ => onComplete());
                break;
            case MapLoadDataType.Entrance:
                EntranceList.Add(cell!);
                CreateEntrance(cell!, _ => onComplete());
                break;
            default:
                // The tile has a decoration already, or the thing has disappeared in the meantime.
                onComplete();
                break;
        }
    }

    private void ShowTile(TileCtrl tile, Action onComplete)
    {
        if (tile.Occupant is { Entity: null } item)
        {
            item.ShowEntity(isInit: true, item.Info.ItemDef.IsElfHouse ? _ => StartElves() : null);
        }

        tile.ShowEntity(_ => onComplete());
    }

    private void ShowDecorate(DRMap cell, string picture, Action onComplete)
    {
        int id = GameEntry.Entity.GenerateSerialId();
        m_DecorateDic.Add((cell.CoordX, cell.CoordY), id);
        GameEntry.Entity.ShowEntity<DecorateEntity>(
            "Tile/" + picture,
            "ItemFog",
            110,
            new DecorateEntityData(id, GameUtility.GetTileV3PosByCoord(cell.CoordX, cell.CoordY, needPrecise: true))
            {
                OnShow = _ => onComplete(),
            }
        );
    }

    // Elves come out as soon as the first house is visible.
    private void StartElves()
    {
        if (!m_IsStartCreateElf)
        {
            m_IsStartCreateElf = true;
            ElfMgr.Instance.TryCreateELf(true);
        }
    }
}
