namespace Vantry.Game;

// The entrances around the map. The row of each names its list.
public abstract partial class MainForm
{
    /// <summary>The serial ids of the entrances, by function. Guides point at them, and rewards fly to them.</summary>
    public Dictionary<GameFunctionType, int> EntranceBtnSerialIdDic { get; } = [];

    /// <summary>The list of an entrance on this map; null if it has none here.</summary>
    protected virtual MainFormUILocation? GetEntranceMainMapUILocation(DREntranceList entrance) => entrance.GetMainMapUILocation;

    protected virtual void OnEntranceUpdate(EntranceUpdateEventArgs e)
    {
        // Entrances that show a lock are always visible.
        if (e.DREntranceList is not { UnlockShow: false } row || GetEntranceMainMapUILocation(row) is not { } location)
        {
            return;
        }

        // The function may have been locked again. The event about that is still in the queue.
        if (e.IsUnlock && EntranceMgr.Instance.IsUnlockEntrance(row.ID) && !EntranceBtnSerialIdDic.ContainsKey(row.ID))
        {
            OpenEntrance(row, location);
        }
        else if (!e.IsUnlock && EntranceBtnSerialIdDic.Remove(row.ID, out int serialId))
        {
            GameEntry.UISubView.TryCloseUISubView(serialId);
        }
    }

    private void EntranceBtnOpen()
    {
        foreach (var row in GameEntry.ConfigTable.Tables.DTEntranceList.DataList)
        {
            if (GetEntranceMainMapUILocation(row) is { } location && (row.UnlockShow || EntranceMgr.Instance.IsUnlockEntrance(row.ID)))
            {
                OpenEntrance(row, location);
            }
        }
    }

    private void EntranceBtnClose(bool isShutdown)
    {
        if (!isShutdown)
        {
            foreach (int serialId in EntranceBtnSerialIdDic.Values)
            {
                GameEntry.UISubView.TryCloseUISubView(serialId);
            }
        }

        EntranceBtnSerialIdDic.Clear();
    }

    private void OpenEntrance(DREntranceList row, MainFormUILocation location)
    {
        if (GetBtnParentByUILocation(location) is { } parent)
        {
            EntranceBtnSerialIdDic.Add(row.ID, EntranceMgr.OpenEntryButton(GetCommonEntryButtonParam(row.ID, location, parent)));
        }
    }

    private CommonEntryButtonParam GetCommonEntryButtonParam(GameFunctionType functionType, MainFormUILocation location, UINode parent) =>
        new(parent, functionType, location.Order)
        {
            IsOverMap = location.DirectionType is not (MainFormDirectionType.Down or MainFormDirectionType.Sidebar),
            OnClick = _ =>
            {
                // Some forms ask the server first. For an answer that never comes nothing is held back.
                bool isOpening = !GameEntry.UI.IsIdle(UIGroupId.Default);
                if (isOpening)
                {
                    UpdatePopup(false);
                }

                if (location.DirectionType == MainFormDirectionType.Sidebar)
                {
                    PlaySidebarOutAnima(!isOpening);
                }
            },
        };

    private UINode? GetBtnParentByUILocation(MainFormUILocation location) =>
        location.DirectionType switch
        {
            MainFormDirectionType.Down => m_BottomBtnGroup,
            MainFormDirectionType.Left => m_LeftList.Group,
            MainFormDirectionType.Right => m_RightList.Group,
            MainFormDirectionType.Sidebar => m_RightMenu_Sidebar_BtnParents.ElementAtOrDefault(location.Order - 1),
            MainFormDirectionType.RightDown => m_RightDowmBtnGroup,
            MainFormDirectionType.LeftDown => m_LeftDownBtnGroup,
            _ => null,
        };
}
