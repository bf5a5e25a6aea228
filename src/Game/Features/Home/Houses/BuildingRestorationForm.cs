namespace Vantry.Game;

/// <summary>Shows a ruin and what its repair takes.</summary>
public sealed class BuildingRestorationForm : BuildForm
{
    private FaceButton m_BtnRestoration = null!;
    private LinearBox m_ConditionContainer = null!, m_MaterialContainer = null!;
    private Text m_TxtDesc = null!;

    protected override UINode Build()
    {
        var place = House(520, Theme.Go, hasLevel: false, hasWorker: false);
        var content = Ui.Column(Ui.Paragraph("", Role.Body, 0.5f).As(out m_TxtDesc).Sized(0, 72), Ui.Column().As(out m_ConditionContainer),
            Ui.Row().As(out m_MaterialContainer));
        (content.Gap, m_ConditionContainer.Gap, m_MaterialContainer.Gap, m_MaterialContainer.Main) = (12, 4, 34, Align.Center);
        place.Lay(content);
        m_BtnRestoration = place.Act(Ui.Button("", Theme.Buy, OnBtnRestoration).Named("BtnRestoration"));
        return place;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        Place.Sign.Set(Texts.Get("UI/BuildingRestoration/Title", m_BuildItemCtrl.ItemDef.Name));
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
            m_MaterialContainer.Add(Needs.Of(material.ID, GameResourceMgr.GetResourceNum(material.ID), material.Num, 116));
        }
        m_BtnRestoration.Color = ConditionMgr.Instance.IsMeetCondition(row.UnlockCondition) && GameResourceMgr.SatisfyResourceNum(row.ConsumedItem) ? Theme.Buy : Theme.Off;
        var price = row.ConsumedCurrency;
        m_BtnRestoration.Icon = price == null ? null : Sprites.Get(UIExtension.GetUIEntityAssetName(price.ID));
        m_BtnRestoration.Label = Texts.Get("UI/BuildingRestoration/Btn") + (price == null ? "" : "  " + GameUtility.ConversionUnitOfQuantity(price.Num, 4));
    }

    private void OnBtnRestoration()
    {
        var row = m_BuildItemCtrl.BuildDef;
        if (!ConditionMgr.Instance.IsMeetCondition(row.UnlockCondition))
        {
            TipsForm.ShowMessage(Texts.Say("未满足所有修复条件"));
        }
        else if (GameResourceMgr.SatisfyResourceNum(row.ConsumedItem, true, true) && GameResourceMgr.SatisfyResourceNum(row.ConsumedCurrency, true, true))
        {
            m_BuildItemCtrl.RestorationBuild();
            CloseBeforeHouse();
        }
    }
}
