namespace Vantry.Game;

/// <summary>The form of the school: all technologies in three columns, with their levels.</summary>
public sealed class TechTreeForm : BuildForm
{
    private const float c_Height = 830;

    private readonly TechTreeFormAdapter m_Adapter = new();
    private List<TechTreeFormItemModel> m_Models = [];

    private TechTreeBuildItemCtrl m_TechTreeBuildCtrl => (TechTreeBuildItemCtrl)m_BuildItemCtrl;

    /// <summary>Hides the lines that would connect nothing: above the first and below the last technology of the outer columns.</summary>
    public static void HideLines(IReadOnlyList<TechTreeFormItemModel> rows)
    {
        foreach (int column in (ReadOnlySpan<int>)[0, 2])
        {
            foreach (var cell in rows.Reverse().Select(row => row.Cells[column]))
            {
                cell.IsNotShowLine = true;
                if (cell.TechTreeNode != null)
                {
                    break;
                }
            }

            foreach (var cell in rows.Select(row => row.Cells[column]).TakeWhile(static cell => cell.TechTreeNode == null))
            {
                cell.IsNotShowLine = true;
            }
        }
    }

    protected override float m_CameraZoomFactor => 24;

    protected override UINode Build()
    {
        var page = CreatePage(c_Height, default, SheetStyle.None);
        page.Sheet.Add(new Surface("Slate", SchoolBoard.Paint, 24).Stretched(20, 24, 20, 0)).Add(m_Adapter.Stretched(25, 24, 25, 24));
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData ?? BuildingMgr.Instance.GetBuild<TechTreeBuildItemCtrl>(BuildType.TechTree));
        ShowTechs(false);
        WhileOpen.Subscribe<TechTreeUpdateEventArgs>(OnTechTreeUpdate);
        CheckBuildGuide();
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Adapter.SetItems(m_Models = []);
        base.OnClose(isShutdown, userData);
    }

    protected override void Tick() => m_Adapter.Tick();

    // The title has no level, since the school's level stands in the conditions on the board.
    protected override void RefreshTitle() => Page.Sign.SetTitle(m_BuildItemCtrl.ItemDef.Name);

    private void ShowTechs(bool keepsPlace)
    {
        var rows = new SortedDictionary<int, TechTreeFormItemModel>();
        foreach (var tech in GameEntry.ConfigTable.Tables.DTTechDef.DataList)
        {
            if (!rows.TryGetValue(tech.TreeOrder, out var row))
            {
                rows.Add(tech.TreeOrder, row = new TechTreeFormItemModel(tech.TreeOrder, OnBtnTech));
            }

            row.Cells[tech.TreeType - 1].TechTreeNode = m_TechTreeBuildCtrl.GetTechTreeNode(tech.TechID);
        }

        m_Models = [.. rows.Values];
        HideLines(m_Models);
        m_Adapter.SetItems(m_Models, keepsPlace);
    }

    private void OnTechTreeUpdate(TechTreeUpdateEventArgs e)
    {
        RefreshBtnChangeElf();
        // The server may have sent the whole school again, in which case the form's nodes are outdated.
        if (e.TechTreeNode is { } node && !m_Models.Exists(row => row.Cells.Any(cell => cell.TechTreeNode == node)))
        {
            ShowTechs(true);
        }
        else
        {
            m_Adapter.Refresh();
        }
    }

    private void OnBtnTech(TechTreeNode node)
    {
        var studying = m_TechTreeBuildCtrl.TechTreeInfo.StudyingTechTreeNode;
        if (studying == null)
        {
            GameEntry.UI.OpenUIForm(UIFormId.TechLevelUpForm, node);
        }
        else if (studying != node)
        {
            TipsForm.ShowMessage(Texts.Get("UI/TechDef/Tip/Studying"));
        }
        else if (node is { IsStudyEnd: true, TargetDRTechTree: { } target })
        {
            m_TechTreeBuildCtrl.Study(target.ID);
        }
    }
}
