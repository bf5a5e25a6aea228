using Home;

namespace Vantry.Game;

// The changes of an edit: how they are recorded, cancelled and saved.
public sealed partial class OperateMgr
{
    private readonly Dictionary<string, EditItemInfo> m_EditItemInfos = [];
    private readonly Dictionary<string, EditItemStepInfo> m_EditItemStepInfos = [];
    private int m_SavesUnderWay;

    /// <summary>Whether the street looks otherwise than it was saved.</summary>
    public bool HasUnsavedChanges =>
        m_EditItemStepInfos.Values.Any(static step => step.HasChanged) || m_EditItemInfos.Values.Any(static edit => edit.HasChanged);

    // Whether none of the items changed in this step overlaps another one.
    private bool IsStepValid => ChangedSteps().TrueForAll(static step => !step.LandHasChanged || IsPlacementValid(step.ItemCtrl));

    public EditItemInfo? GetEditItemInfo(string itemId) => m_EditItemInfos.GetValueOrDefault(itemId);

    /// <summary>What the player has done to an item since it was picked up; null if nothing.</summary>
    public EditItemStepInfo? GetEditItemStepInfo(string itemId) => m_EditItemStepInfos.GetValueOrDefault(itemId);

    public EditItemInfo GetOrAddEditItemInfo(MockItemCtrl item)
    {
        if (!m_EditItemInfos.TryGetValue(item.ItemId, out var edit))
        {
            m_EditItemInfos.Add(item.ItemId, edit = EditItemInfo.Create(item));
        }

        return edit;
    }

    public EditItemStepInfo GetOrAddEditItemStepInfo(MockItemCtrl item)
    {
        if (!m_EditItemStepInfos.TryGetValue(item.ItemId, out var step))
        {
            m_EditItemStepInfos.Add(item.ItemId, step = EditItemStepInfo.Create(GetOrAddEditItemInfo(item)));
        }

        return step;
    }

    /// <returns>False if the step has changed nothing, and was dropped.</returns>
    public bool DetectEditItemStepInfoChange(EditItemStepInfo step)
    {
        if (step.HasChanged)
        {
            return true;
        }

        m_EditItemStepInfos.Remove(step.ItemCtrl.ItemId);
        DetectEditItemInfoChange(step.EditItemInfo);
        step.Release();
        return false;
    }

    /// <returns>False if the edit has changed nothing on this item, and was dropped.</returns>
    public bool DetectEditItemInfoChange(EditItemInfo edit)
    {
        if (edit.HasChanged)
        {
            return true;
        }

        m_EditItemInfos.Remove(edit.ItemCtrl.ItemId);
        edit.Release();
        return false;
    }

    public void RemoveAllEditItemStepInfo()
    {
        foreach (var step in m_EditItemStepInfos.Values)
        {
            step.Release();
        }

        m_EditItemStepInfos.Clear();
    }

    public void RemoveAllEditItemInfo()
    {
        foreach (var edit in m_EditItemInfos.Values)
        {
            edit.Release();
        }

        m_EditItemInfos.Clear();
    }

    /// <summary>Records that an item has moved.</summary>
    public void ItemMove(MockItemCtrl item, int coordX, int coordY)
    {
        var step = GetOrAddEditItemStepInfo(item);
        step.Coord = (coordX, coordY);
        DetectEditItemStepInfoChange(step);
    }

    /// <summary>Confirms the current step.</summary>
    /// <returns>False if an item overlaps another one. Then nothing has changed.</returns>
    public bool SaveEditStep()
    {
        if (!IsStepValid)
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.NoRoomHere);
            return false;
        }

        foreach (var step in m_EditItemStepInfos.Values)
        {
            step.EditItemInfo.Paste(step);
            DetectEditItemInfoChange(step.EditItemInfo);
        }

        RemoveAllEditItemStepInfo();
        return true;
    }

    /// <summary>Cancels the current step: every item returns to where it was picked up.</summary>
    public void CancelEditStep()
    {
        var steps = ChangedSteps();
        // All of them leave their tiles first, since one item may return to where another one stands now.
        steps.FindAll(static step => step.WasStored || step.LandHasChanged).ForEach(static step => step.ItemCtrl.VacateOnEditMode());
        foreach (var step in steps)
        {
            var item = step.ItemCtrl;
            var edit = step.EditItemInfo;
            if (step.WasStored)
            {
                PutInto(step.StorageLocation, item, step.BackpackItemInfo, isStorageOperation: false);
            }
            else
            {
                if (step.FlipHasChanged)
                {
                    item.SetIsFlip(edit.IsFlip);
                }

                if (step.WasTakenAway)
                {
                    RestoreItem(item, edit.Coord, step.StorageLocation);
                }
                else if (step.LandHasChanged)
                {
                    item.OccupyAndMoveToTargetTileOnEditMode(edit.Coord.X, edit.Coord.Y, isEdit: false);
                }
            }

            DetectEditItemInfoChange(edit);
        }

        RemoveAllEditItemStepInfo();
    }

    /// <summary>Restores the street as it was at the last save.</summary>
    public void CancelEdit()
    {
        foreach (var step in m_EditItemStepInfos.Values.Where(static step => step.HasChanged))
        {
            step.EditItemInfo.Paste(step);
        }

        RemoveAllEditItemStepInfo();
        var edits = ChangedEdits();
        edits
            .FindAll(static edit => edit is { IsStorage: false, LandHasChanged: true })
            .ForEach(static edit => edit.ItemCtrl.VacateOnEditMode());
        foreach (var edit in edits)
        {
            var item = edit.ItemCtrl;
            if (edit.IsPlace)
            {
                PutInto(edit.Source, item, edit.BackpackItemInfo, isStorageOperation: false);
                edit.ReturnToStore();
            }
            else if (edit.IsMovedBetweenStores)
            {
                var packed = TakeFrom(edit.Store, item) ?? edit.BackpackItemInfo;
                PutInto(edit.Source, item, packed, isStorageOperation: false);
            }
            else
            {
                if (edit.FlipHasChanged)
                {
                    item.SetIsFlip(edit.StartIsFlip);
                }

                if (edit.IsStorage)
                {
                    RestoreItem(item, item.Info.Coord, edit.StorageLocation);
                }
                else if (edit.LandHasChanged)
                {
                    item.OccupyAndMoveToTargetTileOnEditMode(item.Info.CoordX, item.Info.CoordY, isEdit: false);
                }
            }
        }

        RemoveAllEditItemInfo();
    }

    /// <summary>Sends all changes to the server. The street already shows them; if the server refuses, the map is read again.</summary>
    /// <param name="onComplete">Called when the server has saved the edit, or at once if nothing has changed.</param>
    /// <returns>False if an item stands where it can't. Then nothing has changed.</returns>
    public bool SaveEdit(Action? onComplete)
    {
        if (MapMgr.Instance.IsOutOfDate || !SaveEditStep())
        {
            return false;
        }

        var edits = ChangedEdits();
        if (
            !edits.TrueForAll(static edit =>
                edit.IsStorage || edit.IsMovedBetweenStores || !edit.LandHasChanged || IsPlacementValid(edit.ItemCtrl)
            )
        )
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.NoRoomHere);
            return false;
        }

        if (!edits.TrueForAll(static edit => edit.CanSave(true)))
        {
            return false;
        }

        if (edits.Count == 0)
        {
            onComplete?.Invoke();
            return true;
        }

        var request = new C_HOME_ITEM_MOVE();
        foreach (var edit in edits)
        {
            if (edit.IsStorage || edit.IsMovedBetweenStores)
            {
                request.ReturnItem.Add(CommitReturn(edit));
            }
            else
            {
                request.MoveItem.Add(CommitMove(edit));
            }
        }

        RemoveAllEditItemInfo();
        if (onComplete != null)
        {
            request.OperationCode = GameEntry.Operation.Store(onComplete).ToString(CultureInfo.InvariantCulture);
        }

        m_SavesUnderWay++;
        ItemMgr.SendOptimistic(request);
        return true;
    }

    private void OnHOME_ITEM_MOVE(S_HOME_ITEM_MOVE reply)
    {
        m_SavesUnderWay = Math.Max(0, m_SavesUnderWay - 1);
        // The tiles of these items were subtracted when they were put away, and are subtracted again when the items are placed below.
        TileMgr.Instance.MergeEmptyLivingTileCount += reply
            .Resource.WaitPlaceItems.Where(static item => ItemMgr.Instance.GetItem(item.ItemId) == null)
            .Sum(static item => GameEntry.ConfigTable.Tables.DTItemDef[(int)item.ConfigId].OccupiedTileCount);
        AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource);
        if (int.TryParse(reply.OperationCode, CultureInfo.InvariantCulture, out int code))
        {
            GameEntry.Operation.Take<Action>(code)?.Invoke();
        }
    }

    // The map is about to be reloaded or left, so changes that weren't saved are dropped.
    private void OnMapReplacing()
    {
        SetEditModeEnabled(enabled: false, fireEvent: true);
        if (m_SavesUnderWay > 0)
        {
            m_SavesUnderWay = 0;
            // The save may not have reached the server, but the bag already shows its result.
            BackpackMgr.Instance.Refresh();
        }
    }

    // Whether the item neither overlaps another one nor is overlapped.
    private static bool IsPlacementValid(MockItemCtrl item) =>
        item.MetaTile is { OverlapOccupied: false } place && place.IsFullyOccupiedBy(item, requireSizeCheck: true);

    private List<EditItemStepInfo> ChangedSteps() => [.. m_EditItemStepInfos.Values.ToArray().Where(DetectEditItemStepInfoChange)];

    private List<EditItemInfo> ChangedEdits() => [.. m_EditItemInfos.Values.ToArray().Where(DetectEditItemInfoChange)];

    private void RestoreItem(MockItemCtrl item, (int X, int Y) coord, ItemSource store)
    {
        var place = TileMgr.Instance.GetMetaTile(coord.X, coord.Y, item.W, item.H);
        item.OccupyMetaTileOnEditMode(place, isEdit: false);
        item.Info.Pos = place?.Center ?? item.Info.Pos;
        item.ShowEntity(false);
        TakeFrom(store, item);
    }

    private static C_HOME_ITEM_MOVE_MERGE_ITEM CommitReturn(EditItemInfo edit)
    {
        string id = edit.ItemCtrl.ItemId;
        ItemMgr.Instance.RemoveItem(id, GameActionType.None);
        return new C_HOME_ITEM_MOVE_MERGE_ITEM { ItemId = id, Source = (int)edit.StorageLocation };
    }

    private static C_HOME_ITEM_MOVE_ITEM CommitMove(EditItemInfo edit)
    {
        var item = edit.ItemCtrl;
        var move = new C_HOME_ITEM_MOVE_ITEM { ItemId = item.ItemId, Source = (int)edit.Source };
        if (edit.FlipHasChanged)
        {
            move.IsFlip = edit.IsFlip ? FurnishRules.Flipped : FurnishRules.Straight;
        }

        if (edit.CoordHasChanged)
        {
            (item.Info.CoordX, item.Info.CoordY) = edit.Coord;
            move.AfterCoord = new CommonMap.COORD { X = edit.Coord.X, Y = edit.Coord.Y };
        }

        if (edit.IsPlace)
        {
            // Until now the item was registered as one of the merge map.
            ItemMgr.Instance.RemoveItem(item.ItemId, GameActionType.None);
            ItemMgr.Instance.OnCreateItem(item, notNew: false);
        }

        return move;
    }
}
