using System.Diagnostics.CodeAnalysis;

namespace Vantry.Game;

// The info bar of the selected item or elf, which covers the entrances along the bottom.
public abstract partial class MainForm
{
    private readonly UINode m_InfoBarPanel_ImageUIParent = new(nameof(m_InfoBarPanel_ImageUIParent));
    private InfoPanel m_InfoBarPanelTrans = null!;
    private UINode m_InfoBarPanel_PowerFeatures_Obj = null!;
    private UINode m_InfoBarPanel_ElfTagGroup = null!;
    private UINode m_InfoBarPanel_ElfDetailFeaturesBtn_RedPoint = null!;
    private UINode m_InfoBarPanel_ElfDetailFeaturesBtn_Obj = null!;
    private UINode m_InfoBarPanel_IllustratedFeaturesBtn_Obj = null!;
    private UINode m_InfoBarPanel_UpLevelFeaturesBtn_Obj = null!;
    private Text m_InfoBarPanel_EntityPower = null!;
    private Text m_InfoBarPanel_EntityWorkCapacity = null!;
    private bool m_InfoBarPanelIsShowFlag;
    private int m_InfoBarPanel_EntityUIItemId;
    private int m_InfoBarPanel_ElfDetailFeaturesBtn_RedDotId;

    /// <summary>The selected elf or item. Both are null if nothing is selected.</summary>
    protected ElfEntity? m_ElfEntity { get; private set; }
    protected ItemEntity? m_ItemEntity { get; private set; }

    /// <summary>Beside the name: the signs of the item.</summary>
    protected LinearBox InfoBarTags { get; } = new(true) { Gap = 6 };

    /// <summary>Beside the description: what can be done with the item or elf.</summary>
    protected LinearBox InfoBarButtons { get; } = new(true) { Gap = 6 };
    protected UINode InfoBarPanel => m_InfoBarPanelTrans;

    protected virtual void HideInfoBarPanel(bool isForced)
    {
        if (!isForced && m_ElfEntity == null && m_ItemEntity == null)
        {
            return;
        }

        if (GuideManager.Instance is { IsGuideRunning: true, currentGuideId: GuideID.Trigger_MainTask } guides)
        {
            guides.CutDone(needNext: true, doNotDone: false);
        }

        InfoBarEntityReset();
        m_InfoBarPanelTrans.SlideOut(() =>
        {
            if (!m_InfoBarPanelIsShowFlag)
            {
                m_InfoBarPanelTrans.ActiveSelf = false;
                ShowBottomBtnGroup();
                ClearEntityUIItem();
            }
        });
        m_InfoBarPanelIsShowFlag = false;
    }

    protected virtual void UpdateInfoBarPanel(Entity? entity)
    {
        InfoBarEntityReset();
        if (entity is ElfEntity elf)
        {
            m_ElfEntity = elf;
            elf.m_InfoBarShowStatus = true;
            Fill(elf.ElfInfo);
        }
        else if (entity is ItemEntity item)
        {
            m_ItemEntity = item;
            item.SetInfoBarShowStatus(true);
            var row = item.Ctrl.Info.ItemDef;
            Fill(row, item is ConstructionSiteEntity { PostConstructionItemDef: { } house } ? DescribeSite(row, house) : row.Desc);
        }
    }

    private void BuildInfoBar()
    {
        m_InfoBarPanelTrans = new InfoPanel(
            m_InfoBarPanel_ImageUIParent,
            [
                Ui.Row(
                        CreateValueRow(CurrencyType.Power.Picture, out m_InfoBarPanel_EntityPower)
                            .As(out m_InfoBarPanel_PowerFeatures_Obj)
                            .Explained("Tips/ElfPower"),
                        CreateValueRow("MainUI/main_wpxx_bq_icon_3", out m_InfoBarPanel_EntityWorkCapacity).Explained("Course/2021/Text")
                    )
                    .As(out m_InfoBarPanel_ElfTagGroup),
                InfoBarTags.Named(nameof(InfoBarTags)),
                InfoPanel
                    .Square("MainUI/Function/ElfList", InfoBar_ElfDetailFeaturesBtn)
                    .As(out m_InfoBarPanel_ElfDetailFeaturesBtn_Obj)
                    .With(new UINode("", 26, 26).As(out m_InfoBarPanel_ElfDetailFeaturesBtn_RedPoint).AtAnchor(1, 1, 6, 6)),
                InfoPanel
                    .Square("MainUI/Function/Illustrated", InfoBar_IllustratedFeaturesBtn)
                    .As(out m_InfoBarPanel_IllustratedFeaturesBtn_Obj),
                InfoPanel.Square("HUD/star", InfoBar_UpLevelFeaturesBtn).As(out m_InfoBarPanel_UpLevelFeaturesBtn_Obj),
            ],
            [InfoBarButtons.Named(nameof(InfoBarButtons))]
        );
        m_InfoBarPanelTrans.Slot.Clicked += () =>
            (GameEntry.UIEntity.GetUIEnitty(m_InfoBarPanel_EntityUIItemId) as UIEntityItem)?.ClickEntity();
        m_Bottom.Add(m_InfoBarPanelTrans.Named(nameof(m_InfoBarPanelTrans)).Hidden());
    }

    private void SetInfoBarPanelState(SetInfoBarPanelStateEventArgs e)
    {
        switch (e.SetStateValue)
        {
            // After Escape something may be selected while the bar is down.
            case InfoBarState.Shown or InfoBarState.Updated:
                ShowInfoBarPanel(e.Entity);
                break;
            default:
                HideInfoBarPanel(e.SetStateValue == InfoBarState.Hidden && e.IsForced);
                break;
        }
    }

    private void ShowInfoBarPanel(Entity? entity)
    {
        if (!IsAvailable(entity))
        {
            return;
        }

        if (m_ElfEntity != null || m_ItemEntity != null)
        {
            UpdateInfoBarPanel(entity);
            return;
        }

        HideBottomBtnGroup();
        UpdateInfoBarPanel(entity);
        m_InfoBarPanelTrans.ActiveSelf = true;
        m_InfoBarPanelTrans.SlideIn();
        m_InfoBarPanelIsShowFlag = true;
        if (m_IsUIOut && GameEntry.UI.IsIdle(UIGroupId.Default))
        {
            PlayOpenAnim(0, isShow: true);
        }
    }

    /// <summary>Whether the entity is still shown on the map.</summary>
    protected static bool IsAvailable([NotNullWhen(true)] Entity? entity) => entity is { Available: true };

    private void InfoBarEntityReset()
    {
        m_ElfEntity?.m_InfoBarShowStatus = false;
        m_ItemEntity?.SetInfoBarShowStatus(false);
        m_ElfEntity = null;
        m_ItemEntity = null;
    }

    private void Fill(ElfInfo elf)
    {
        var row = elf.DRElf;
        m_InfoBarPanel_EntityPower.Value = ToPlainText(row.Power);
        m_InfoBarPanel_PowerFeatures_Obj.ActiveSelf = row.Power > 0;
        ShowStrength(elf);
        GameEntry.UISubView.TryCloseUISubView(m_InfoBarPanel_ElfDetailFeaturesBtn_RedDotId);
        m_InfoBarPanel_ElfDetailFeaturesBtn_Obj.ActiveSelf = FunctionUnlockMgr.Instance.IsMeetUnlockCondition(GameFunctionType.ElfList);
        if (m_InfoBarPanel_ElfDetailFeaturesBtn_Obj.ActiveSelf)
        {
            m_InfoBarPanel_ElfDetailFeaturesBtn_RedDotId = GameEntry.UISubView.OpenUISubView(
                UISubViewId.CommonRedDotUI,
                new CommonRedDotUIParam(m_InfoBarPanel_ElfDetailFeaturesBtn_RedPoint, $"{row.KeyChain}.Form")
                {
                    StartNode = ElfListManager.Instance.RedDot,
                }
            );
        }

        Fill(row.ID, Texts.Get(row.KeyName), row.Level, !row.Mergable, row.Quality, Texts.Get(row.KeyDesc), row.HandbookPoint);
        m_InfoBarPanel_ElfTagGroup.ActiveSelf = true;
        m_InfoBarPanel_UpLevelFeaturesBtn_Obj.ActiveSelf = false;
    }

    private void ShowStrength(ElfInfo elf)
    {
        if (elf == m_ElfEntity?.ElfInfo)
        {
            m_InfoBarPanel_EntityWorkCapacity.Value = $"{elf.ElfWorkCapacityLeft}/{elf.DRElf.WorkCapacity}";
        }
    }

    private static string DescribeSite(DRItemDef site, DRItemDef house) =>
        $"{Texts.Get("Tips/Site", house.Name)}\n{Texts.Get(site.KeyDesc)}";

    private void Fill(DRItemDef row, string desc)
    {
        m_InfoBarPanel_UpLevelFeaturesBtn_Obj.ActiveSelf = row.UpgradeableStar;
        m_InfoBarPanel_ElfDetailFeaturesBtn_Obj.ActiveSelf = m_InfoBarPanel_ElfTagGroup.ActiveSelf = false;
        Fill(row.ID, row.Name, row.Level, row.Level > 1 && !row.Mergable, row.Quality, desc, row.HandbookPoint);
        if (row.FirstGetGuide != GuideID.None)
        {
            GuideManager.Instance.CheckGuide(row.FirstGetGuide);
        }
    }

    private void Fill(int configId, string name, int level, bool isLast, Quality quality, string desc, int handbookPoint)
    {
        m_InfoBarPanel_IllustratedFeaturesBtn_Obj.ActiveSelf =
            handbookPoint > 0 && FunctionUnlockMgr.Instance.IsMeetUnlockCondition(GameFunctionType.Illustrated);
        m_InfoBarPanelTrans.Fill(name, level, quality, desc, isLast);
        SetRefreshTextureUpdate(configId);
    }

    private void SetRefreshTextureUpdate(int configId)
    {
        ClearEntityUIItem();
        if (configId == 0)
        {
            return;
        }

        bool isPot = configId == GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.CopyJarID;
        var param = isPot ? PotParam(m_ItemEntity!) : new UIEntityItemParam();
        param.configID = configId;
        param.parent = m_InfoBarPanel_ImageUIParent;
        m_InfoBarPanel_EntityUIItemId = GameEntry.UIEntity.OpenUIEntity(configId, param);
    }

    // A jar shows its content. A tap on it opens the offer.
    private static UIEntityItemGlassPotParam PotParam(ItemEntity pot) =>
        new()
        {
            ContentConfigId = pot.Ctrl.Info.GlassPotContentConfigId,
            OnClickEntityFunc = _ => GameEntry.UI.OpenUIForm(UIFormId.GlassPotForm, pot),
        };

    private void ClearEntityUIItem()
    {
        GameEntry.UIEntity.TryCloseUIEntity(m_InfoBarPanel_EntityUIItemId);
        m_InfoBarPanel_EntityUIItemId = 0;
    }

    private void InfoBar_ElfDetailFeaturesBtn()
    {
        if (IsAvailable(m_ElfEntity))
        {
            GameEntry.UI.OpenUIForm(UIFormId.ElfListForm, m_ElfEntity.ElfInfo.DRElf.KeyChain);
        }
    }

    private void InfoBar_IllustratedFeaturesBtn()
    {
        Entity? shown = IsAvailable(m_ItemEntity) ? m_ItemEntity : m_ElfEntity;
        if (IsAvailable(shown))
        {
            GameEntry.UI.OpenUIForm(UIFormId.IllustratedForm, shown);
        }
    }

    private void InfoBar_UpLevelFeaturesBtn()
    {
        if (IsAvailable(m_ItemEntity))
        {
            GameEntry.UI.OpenUIForm(UIFormId.ItemStarUpForm, m_ItemEntity.Ctrl);
            HideInfoBarPanel(false);
        }
    }

    private void InfoBarPanelClose(bool isShutdown)
    {
        if (!isShutdown)
        {
            m_InfoBarPanelTrans.ActiveSelf = false;
            HideInfoBarPanel(false);
            GameEntry.UISubView.TryCloseUISubView(m_InfoBarPanel_ElfDetailFeaturesBtn_RedDotId);
        }

        m_InfoBarPanel_ElfDetailFeaturesBtn_RedDotId = 0;
    }

    private static LinearBox CreateValueRow(string icon, out Text text)
    {
        var figure = Ui.Row(Ui.Picture(icon, 30), Ui.Text("", Role.Note).As(out text));
        figure.Gap = 4;
        return figure;
    }
}
