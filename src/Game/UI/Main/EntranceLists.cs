namespace Vantry.Game;

/// <summary>The entrances around the map, each in the list that its row names.</summary>
public sealed class EntranceLists
{
    private readonly Dictionary<MainFormDirectionType, UINode> m_Lists;
    private readonly Dictionary<GameFunctionType, int> m_EntranceBtnSerialIdDic = [];
    private Scope m_WhileOpen = new();

    public EntranceLists(UINode left, UINode right, UINode bottom) => m_Lists = new()
    {
        [MainFormDirectionType.Left] = left.Add(List(false, 0, 1, 4, -200)), [MainFormDirectionType.Right] = right.Add(List(false, 1, 1, -14, -140)),
        [MainFormDirectionType.Down] = bottom.Add(List(true, 0.5f, 0, 0, 12)), [MainFormDirectionType.LeftDown] = left.Add(List(false, 0, 0, 4, 190)),
        [MainFormDirectionType.RightDown] = right.Add(List(false, 1, 0, -14, 190))
    };

    public void Open(Scope whileOpen)
    {
        m_WhileOpen = whileOpen;
        m_EntranceBtnSerialIdDic.Clear();
        foreach (var row in GameEntry.ConfigTable.Tables.DTEntranceList.DataList)
        {
            Refresh(row, EntranceMgr.Instance.IsUnlockEntrance(row.ID));
        }
        whileOpen.Subscribe<EntranceUpdateEventArgs>(e => Refresh(e.DREntranceList, e.IsUnlock));
        OpenFree("HUD/help", Texts.Get("Common/RuleExplain"), 910, static () => GameEntry.UI.OpenUIForm(UIFormId.GameplayDetailsForm, "Merge"));
        if (AnnouncementMgr.Instance.AnnouncementInfos.Count > 0)
        {
            OpenFree("HUD/letter", Texts.Say("公告"), 900, static () => GameEntry.UI.OpenUIForm(UIFormId.AnnouncementForm));
        }
    }

    private void OpenFree(string icon, string name, int order, Action click) =>
        m_WhileOpen.OpenUISubView(UISubViewId.CommonFormEntryBtn, new CommonFormEntryBtnParam(m_Lists[MainFormDirectionType.Right], icon, name, order, click));

    // Buttons that show their lock themselves are always there.
    private void Refresh(DREntranceList row, bool isUnlock)
    {
        if (row.GetMainMapUILocation is not { } location || !m_Lists.TryGetValue(location.DirectionType, out var list))
        {
            return;
        }
        bool isShown = m_EntranceBtnSerialIdDic.ContainsKey(row.ID);
        if ((isUnlock || row.UnlockShow) && !isShown)
        {
            var id = row.UIPrefab == UISubViewId.None ? UISubViewId.CommonEntryButton : row.UIPrefab;
            m_EntranceBtnSerialIdDic.Add(row.ID, m_WhileOpen.OpenUISubView(id, new CommonEntryButtonParam(list, row.ID, location.Order)));
        }
        else if (!isUnlock && !row.UnlockShow && m_EntranceBtnSerialIdDic.Remove(row.ID, out int serialId))
        {
            GameEntry.UISubView.TryCloseUISubView(serialId);
        }
    }

    private static LinearBox List(bool isRow, float anchorX, float anchorY, float x, float y)
    {
        var list = new LinearBox(isRow) { Gap = 6, Main = anchorY == 1 ? Align.Start : Align.End };
        return list.Sized(isRow ? 700 : 100, isRow ? 100 : 620).At(anchorX, anchorY, x, y);
    }
}
