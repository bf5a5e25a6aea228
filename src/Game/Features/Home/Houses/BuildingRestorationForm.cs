namespace Vantry.Game;

/// <summary>Shows a ruin and what its repair takes.</summary>
public sealed class BuildingRestorationForm : UGuiForm
{
    private const float c_PictureHeight = 230;

    private readonly UIEntityAnchoring m_BuildUIEntityAnchoring = new();
    private BuildItemCtrl m_BuildItemCtrl = null!;
    private Window m_Window = null!;
    private TextButton m_BtnRestoration = null!;
    private LinearBox m_ConditionContainer = null!;
    private LinearBox m_MaterialContainer = null!;
    private Text m_TxtDesc = null!;

    protected override UINode Build()
    {
        var content = Ui.Column(
            m_BuildUIEntityAnchoring.Sized(0, c_PictureHeight),
            Ui.Paragraph("", Role.Body, 0.5f).As(out m_TxtDesc),
            Ui.Column().As(out m_ConditionContainer),
            Ui.Row().As(out m_MaterialContainer),
            Ui.Button("", Theme.Buy, OnBtnRestoration).As(out m_BtnRestoration).Named("BtnRestoration").Sized(0, 84)
        );
        content.Gap = 16;
        m_ConditionContainer.Gap = 4;
        m_MaterialContainer.Gap = 34;
        m_MaterialContainer.MainAlign = Align.Center;
        return AnimatePanel((m_Window = Ui.Window("", 640, 900, content, Close).FitHeight(300)).AtAnchor(0.5f, 0.5f));
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_BuildItemCtrl = (BuildItemCtrl)userData!;
        m_Window.Title = Texts.Get("UI/BuildingRestoration/Title", m_BuildItemCtrl.ItemDef.Name);
        m_BuildUIEntityAnchoring.Show(m_BuildItemCtrl.ItemDef.ID);
        WhileOpen.OnEnd(m_BuildUIEntityAnchoring.Clear);
        m_TxtDesc.Value = ((DRItemDef)m_BuildItemCtrl.ItemDef).Desc;
        Refresh();
        WhileOpen.Subscribe<GameResourceUpdateEventArgs>(e =>
        {
            if (m_BuildItemCtrl.BuildDef.ConsumedItem.Exists(material => material.ID == e.ConfigId))
            {
                Refresh();
            }
        });
    }

    private void Refresh()
    {
        var row = m_BuildItemCtrl.BuildDef;
        m_ConditionContainer.DestroyChildren();
        m_MaterialContainer.DestroyChildren();
        row.UnlockCondition.ForEach(condition => m_ConditionContainer.Add(new CommonConditionItem(condition)));
        foreach (var material in row.ConsumedItem)
        {
            m_MaterialContainer.Add(Needs.Create(material.ID, GameResourceMgr.GetResourceNum(material.ID), material.Num, 116));
        }

        m_BtnRestoration.Color =
            ConditionMgr.Instance.IsMeetCondition(row.UnlockCondition) && GameResourceMgr.SatisfyResourceNum(row.ConsumedItem)
                ? Theme.Buy
                : Theme.Off;
        m_BtnRestoration.ShowPrice(Texts.Get("UI/BuildingRestoration/Btn"), row.ConsumedCurrency);
    }

    private void OnBtnRestoration()
    {
        var row = m_BuildItemCtrl.BuildDef;
        if (!ConditionMgr.Instance.IsMeetCondition(row.UnlockCondition))
        {
            TipsForm.ShowMessage(Texts.Get("Tips/RepairNotReady"));
        }
        else if (
            GameResourceMgr.SatisfyResourceNum(row.ConsumedItem, isShowTip: true, isShowItemAccess: true)
            && GameResourceMgr.SatisfyResourceNum(row.ConsumedCurrency, isShowTip: true, isShowItemAccess: true)
        )
        {
            m_BuildItemCtrl.RestorationBuild();
            Close();
        }
    }
}
