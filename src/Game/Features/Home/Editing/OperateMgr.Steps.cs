using Home;

namespace Vantry.Game;

// What has changed, and how it is kept, given up and saved.
public sealed partial class OperateMgr
{
    private const int c_NoRoom = 600001;

    private readonly Dictionary<string, EditItemInfo> m_EditItemInfos = [];
    private readonly Dictionary<string, EditItemStepInfo> m_EditItemStepInfos = [];
    private int m_SavesUnderWay;

    // Nothing in hand lies over something else.
    private bool StepStands => ChangedSteps().TrueForAll(static step => !step.LandHasChanged || Stands(step.ItemCtrl));

    public EditItemInfo? GetEditItemInfo(string itemId) => m_EditItemInfos.GetValueOrDefault(itemId);

    /// <summary>What the player has done to a thing since it was taken up; none when nothing.</summary>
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

    /// <returns>False when it has changed nothing, and is forgotten.</returns>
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

    /// <returns>False when it has changed nothing, and is forgotten.</returns>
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

    /// <summary>A thing has another place now.</summary>
    public void ItemMove(MockItemCtrl item, int coordX, int coordY)
    {
        var step = GetOrAddEditItemStepInfo(item);
        step.Coord = (coordX, coordY);
        DetectEditItemStepInfoChange(step);
    }

    /// <summary>Puts down what the player has in hand.</summary>
    /// <returns>False when something lies over something else. Then nothing has changed.</returns>
    public bool SaveEditStep()
    {
        if (!StepStands)
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(c_NoRoom);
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

    /// <summary>Puts everything back where it was taken up.</summary>
    public void CancelEditStep()
    {
        var steps = ChangedSteps();
        // One may stand where another one stood.
        steps.FindAll(static step => step.WasStored || step.LandHasChanged).ForEach(static step => step.ItemCtrl.LeaveOnEditMode());
        foreach (var step in steps)
        {
            var (item, edit) = (step.ItemCtrl, step.EditItemInfo);
            if (step.WasStored)
            {
                PutInto(step.StorageLocation, item, step.BackpackItemInfo, false);
            }
            else
            {
                if (step.FlipHasChanged)
                {
                    item.SetIsFlip(edit.IsFlip);
                }
                if (step.WasTakenAway)
                {
                    ComeBack(item, edit.Coord, step.StorageLocation);
                }
                else if (step.LandHasChanged)
                {
                    item.OccupyAndMoveToTargetTileOnEditMode(edit.Coord.X, edit.Coord.Y, false);
                }
            }
            DetectEditItemInfoChange(edit);
        }
        RemoveAllEditItemStepInfo();
    }

    /// <summary>Makes the street as it was at the last save.</summary>
    public void CancelEdit()
    {
        foreach (var step in m_EditItemStepInfos.Values.Where(static step => step.HasChanged))
        {
            step.EditItemInfo.Paste(step);
        }
        RemoveAllEditItemStepInfo();
        var edits = ChangedEdits();
        edits.FindAll(static edit => edit is { IsStorage: false, LandHasChanged: true }).ForEach(static edit => edit.ItemCtrl.LeaveOnEditMode());
        foreach (var edit in edits)
        {
            var item = edit.ItemCtrl;
            if (edit.IsPlace)
            {
                PutInto(edit.Source, item, edit.BackpackItemInfo, false);
                edit.TakeBackPlace();
            }
            else if (edit.IsRestored)
            {
                var packed = TakeFrom(edit.Store, item) ?? edit.BackpackItemInfo;
                PutInto(edit.Source, item, packed, false);
            }
            else
            {
                if (edit.FlipHasChanged)
                {
                    item.SetIsFlip(edit.StartIsFlip);
                }
                if (edit.IsStorage)
                {
                    ComeBack(item, item.Info.Coord, edit.StorageLocation);
                }
                else if (edit.LandHasChanged)
                {
                    item.OccupyAndMoveToTargetTileOnEditMode(item.Info.CoordX, item.Info.CoordY, false);
                }
            }
        }
        RemoveAllEditItemInfo();
    }

    /// <summary>Sends all that has changed. The street shows it already; refused, everything is as the server has it.</summary>
    /// <param name="onComplete">When the server has it, or at once when nothing has changed.</param>
    /// <returns>False when something stands where it can't. Then nothing has changed.</returns>
    public bool SaveEdit(Action? onComplete)
    {
        if (MapMgr.Instance.IsOutOfDate || !SaveEditStep())
        {
            return false;
        }
        var edits = ChangedEdits();
        if (!edits.TrueForAll(static edit => edit.IsStorage || edit.IsRestored || !edit.LandHasChanged || Stands(edit.ItemCtrl)))
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(c_NoRoom);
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
            if (edit.IsStorage || edit.IsRestored)
            {
                request.ReturnItem.Add(GiveAway(edit));
            }
            else
            {
                request.MoveItem.Add(PutDown(edit));
            }
        }
        RemoveAllEditItemInfo();
        if (onComplete != null)
        {
            request.OperationCode = GameEntry.Operation.Keep(onComplete).ToString(CultureInfo.InvariantCulture);
        }
        m_SavesUnderWay++;
        ItemMgr.Tell(request);
        return true;
    }

    private void OnHOME_ITEM_MOVE(S_HOME_ITEM_MOVE reply)
    {
        m_SavesUnderWay = Math.Max(0, m_SavesUnderWay - 1);
        // What comes to the merge map is counted there now, and was when it was put away.
        TileMgr.Instance.MergeEmptyLivingTileCount += reply.Resource.WaitPlaceItems.Where(static item => ItemMgr.Instance.GetItem(item.ItemId) == null)
            .Sum(static item => GameEntry.ConfigTable.Tables.DTItemDef[(int)item.ConfigId].OccupiedTileCount);
        AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource);
        if (int.TryParse(reply.OperationCode, CultureInfo.InvariantCulture, out int code))
        {
            GameEntry.Operation.Take<Action>(code)?.Invoke();
        }
    }

    // The map is read anew, or left: what the server doesn't have never was.
    private void OnMapReplacing()
    {
        SetEditModeEnabled(false, true);
        if (m_SavesUnderWay > 0)
        {
            m_SavesUnderWay = 0;
            // The save may never have arrived, and the bag shows it already.
            BackpackMgr.Instance.Refresh();
        }
    }

    // Neither over something else nor below it.
    private static bool Stands(MockItemCtrl item) => item.MetaTile is { OverlapOccupied: false } place && place.IsFullyOccupiedBy(item, true);

    private List<EditItemStepInfo> ChangedSteps() => [.. m_EditItemStepInfos.Values.ToArray().Where(DetectEditItemStepInfoChange)];
    private List<EditItemInfo> ChangedEdits() => [.. m_EditItemInfos.Values.ToArray().Where(DetectEditItemInfoChange)];

    private void ComeBack(MockItemCtrl item, (int X, int Y) coord, ItemSource store)
    {
        var place = TileMgr.Instance.GetMetaTile(coord.X, coord.Y, item.W, item.H);
        item.OccupyMetaTileOnEditMode(place, false);
        item.Info.Pos = place?.Center ?? item.Info.Pos;
        item.ShowEntity(false);
        TakeFrom(store, item);
    }

    private static C_HOME_ITEM_MOVE_MERGE_ITEM GiveAway(EditItemInfo edit)
    {
        string id = edit.ItemCtrl.ItemId;
        ItemMgr.Instance.RemoveItem(id, GameActionType.None);
        return new C_HOME_ITEM_MOVE_MERGE_ITEM { ItemId = id, Source = (int)edit.StorageLocation };
    }

    private static C_HOME_ITEM_MOVE_ITEM PutDown(EditItemInfo edit)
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
            // Until now it was known as a thing of the merge map.
            ItemMgr.Instance.RemoveItem(item.ItemId, GameActionType.None);
            ItemMgr.Instance.OnCreateItem(item, false);
        }
        return move;
    }
}
