/*
 * Fills six lists around the map with entrance buttons. The constructor builds the lists and keys
 * them by direction; Open then adds the buttons for the configured rows and three fixed ones, and
 * after that update events add or remove single buttons through Refresh. The serial ids of open
 * buttons are kept per row, so a row has at most one button and it can be closed again. Update has
 * to run each frame for the two side lists to follow their content.
 */
namespace Vantry.Game;

/// <summary>The entrances around the map, each in the list that its row names.</summary>
public sealed class EntranceLists
{
    private readonly Dictionary<MainFormDirectionType, UINode> m_Lists;
    /// <summary>
    /// Row ID to the serial id of its open button; a row missing here counts as not shown.
    /// </summary>
    private readonly Dictionary<GameFunctionType, int> m_EntranceBtnSerialIdDic = [];
    private readonly SideList m_Left, m_Right;
    private readonly Sidebar m_Sidebar;
    private Scope m_WhileOpen = new();

    public EntranceLists(UINode left, UINode right, UINode bottom)
    {
        m_Left = left.Add(new SideList(true, 590, -200));
        m_Right = right.Add(new SideList(false, 490, -140));
        m_Sidebar = right.Add(new Sidebar(m_Right));
        m_Lists = new()
        {
            [MainFormDirectionType.Left] = m_Left.Group, [MainFormDirectionType.Right] = m_Right.Group, [MainFormDirectionType.Sidebar] = m_Sidebar.Group,
            [MainFormDirectionType.Down] = bottom.Add(List(true, 0.5f, 0)), [MainFormDirectionType.LeftDown] = left.Add(List(false, 0, 4, 190)),
            [MainFormDirectionType.RightDown] = right.Add(List(false, 1, -14, 190))
        };
    }

    public void Open(Scope whileOpen)
    {
        // Comes first, because Refresh and OpenFree open their buttons in this scope.
        m_WhileOpen = whileOpen;
        // Ids left from an earlier opening would make Refresh take those rows as shown and open no
        // button for them.
        m_EntranceBtnSerialIdDic.Clear();
        var rows = GameEntry.ConfigTable.Tables.DTEntranceList.DataList;
        foreach (var row in rows)
        {
            Refresh(row, EntranceMgr.Instance.IsUnlockEntrance(row.ID));
        }
        whileOpen.Subscribe<EntranceUpdateEventArgs>(e => Refresh(e.DREntranceList, e.IsUnlock));
        // The row IDs of the sidebar's entrances serve as red-dot paths for the button that opens
        // the sidebar, since their own buttons are hidden while it is closed.
        string[] sidebarFunctions = [.. rows.Where(static row => row.GetMainMapUILocation?.DirectionType == MainFormDirectionType.Sidebar).Select(static row => row.ID.ToString())];
        OpenFree(m_Right.Group, "HUD/help", Texts.Get("Common/RuleExplain"), 910, static () => GameEntry.UI.OpenUIForm(UIFormId.GameplayDetailsForm, "Merge"));
        OpenFree(m_Right.Group, "HUD/more", Texts.Say("更多"), 920, m_Sidebar.PlaySidebarOpenAnima, sidebarFunctions);
        OpenFree(m_Sidebar.Group, "HUD/letter", Texts.Say("公告"), 900, OnBtnAnnouncement);
    }

    /// <summary>Every frame.</summary>
    public void Update()
    {
        m_Left.Refresh();
        m_Right.Refresh();
    }

    private void OnBtnAnnouncement()
    {
        // False, because a form follows: pop-ups stay held back.
        m_Sidebar.PlaySidebarOutAnima(false);
        AnnouncementMgr.Instance.Initialization(static () => GameEntry.UI.OpenUIForm(UIFormId.AnnouncementForm));
    }

    private void OpenFree(UINode list, string icon, string name, int order, Action click, params string[] redDotPaths) =>
        m_WhileOpen.OpenUISubView(UISubViewId.CommonFormEntryBtn, new CommonFormEntryBtnParam(list, icon, name, order, click, 0, redDotPaths));

    // Buttons that show their lock themselves are always there.
    private void Refresh(DREntranceList row, bool isUnlock)
    {
        // A row without a location, or with a direction that has no list, gets no button.
        if (row.GetMainMapUILocation is not { } location || !m_Lists.TryGetValue(location.DirectionType, out var list))
        {
            return;
        }
        bool isShown = m_EntranceBtnSerialIdDic.ContainsKey(row.ID);
        // A locked row without UnlockShow gets its button when it unlocks and loses it when it
        // locks again. Repeated events change nothing: the first branch needs a row not yet shown,
        // the second one whose id is still stored.
        if ((isUnlock || row.UnlockShow) && !isShown)
        {
            var id = row.UIPrefab == UISubViewId.None ? UISubViewId.CommonEntryButton : row.UIPrefab;
            m_EntranceBtnSerialIdDic.Add(row.ID, m_WhileOpen.OpenUISubView(id, new CommonEntryButtonParam(list, row.ID, location.Order) { OnClick = _ => OnOpened(location.DirectionType) }));
        }
        else if (!isUnlock && !row.UnlockShow && m_EntranceBtnSerialIdDic.Remove(row.ID, out int serialId))
        {
            GameEntry.UISubView.TryCloseUISubView(serialId);
        }
    }

    private void OnOpened(MainFormDirectionType direction)
    {
        MainForm.UpdatePopup(false);
        if (direction == MainFormDirectionType.Sidebar)
        {
            m_Sidebar.PlaySidebarOutAnima(false);
        }
    }

    private static LinearBox List(bool isRow, float anchorX, float x, float y = 12) =>
        new LinearBox(isRow) { Gap = 6, Main = Align.End }.Sized(isRow ? 700 : 100, isRow ? 100 : 620).At(anchorX, 0, x, y);
}
