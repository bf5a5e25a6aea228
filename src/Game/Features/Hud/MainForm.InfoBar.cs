using System.Diagnostics.CodeAnalysis;

namespace Vantry.Game;

// The info bar of the selected item or elf, which covers the entrances along the bottom.
public abstract partial class MainForm
{
    private const float c_InfoBarHidden = -400, c_InfoBarTime = 0.3f;
    private const float c_TaskLift = 112, c_TaskRight = 185, c_TaskFoot = 140, c_Reaction = 0.6f, c_MostName = 310;

    private readonly Surface m_InfoBarPanelTrans = Ui.Panel(false).Named(nameof(m_InfoBarPanelTrans));
    private readonly Slot m_InfoBarSlot = new();

    // For a moment it lies where the button of the main task was, for players who were about to tap it there when it moved.
    private readonly Button m_InfoBarPanel_TaskWas = new(nameof(m_InfoBarPanel_TaskWas));
    private Owned? m_TaskWasShown;

    // The same for the task's reward on the panel itself, because players know where it usually lies. The panel's own buttons are above it.
    private readonly Button m_InfoBarPanel_TakeReward = new(nameof(m_InfoBarPanel_TakeReward));
    private UINode m_InfoBarPanel_ImageUIParent = null!;
    private UINode m_InfoBarPanel_PowerFeatures_Obj = null!;
    private UINode m_InfoBarPanel_ElfTagGroup = null!, m_InfoBarPanel_ElfDetailFeaturesBtn_RedPoint = null!;
    private UINode m_InfoBarPanel_ElfDetailFeaturesBtn_Obj = null!;
    private UINode m_InfoBarPanel_IllustratedFeaturesBtn_Obj = null!, m_InfoBarPanel_UpLevelFeaturesBtn_Obj = null!;
    private Image m_InfoBarPanel_EntityLevel = null!;
    private Text m_InfoBarPanel_EntityName = null!, m_InfoBarPanel_EntityInfoDesc = null!;
    private Text m_InfoBarPanel_EntityPower = null!, m_InfoBarPanel_EntityWorkCapacity = null!;
    private bool m_InfoBarPanelIsShowFlag;
    private int m_InfoBarPanel_EntityUIItemId, m_InfoBarPanel_ElfDetailFeaturesBtn_RedDotId;
    private Owned? m_InfoBarMotion;

    /// <summary>The selected elf or item. Both are null if nothing is selected.</summary>
    protected ElfEntity? m_ElfEntity { get; private set; }
    protected ItemEntity? m_ItemEntity { get; private set; }

    /// <summary>The row at the bottom of the bar, for the signs of the item and the buttons.</summary>
    protected LinearBox InfoBarTags { get; } = new(true) { Gap = 6 };
    protected LinearBox InfoBarButtons { get; } = new(true) { Gap = 8, Main = Align.End };
    protected Surface InfoBarPanel => m_InfoBarPanelTrans;

    protected virtual void HideInfoBarPanel(bool isForced)
    {
        if (!isForced && m_ElfEntity == null && m_ItemEntity == null)
        {
            return;
        }
        if (GuideManager.Instance is { IsGuideRunning: true, currentGuideId: GuideID.Trigger_MainTask } guides)
        {
            guides.CutDone(true, false);
        }
        InfoBarEntityReset();
        MoveAbove(0, Eases.InCubic);
        MoveInfoBar(c_InfoBarHidden, Eases.InCubic, () =>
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
            Fill(item.Ctrl.Info.ItemDef);
        }
    }

    private void BuildInfoBar()
    {
        m_InfoBarSlot.Clicked += () => (GameEntry.UIEntity.GetUIEnitty(m_InfoBarPanel_EntityUIItemId) as UIEntityItem)?.ClickEntity();
        m_InfoBarPanelTrans.With(
            m_InfoBarPanel_TakeReward.OnClicked(Bottom_ClickMainTaskBtnGetReward).Sized(132, 52).At(0.5f, 0, c_TaskRight, c_TaskFoot + c_InfoBarFoot),
            m_InfoBarSlot.At(0, 1, 30, -34).With(new UINode().As(out m_InfoBarPanel_ImageUIParent).Over(14, 14, 14, 12)),
            Ui.Row(
                Ui.Text("", Role.Heading).As(out m_InfoBarPanel_EntityName),
                new Image().As(out m_InfoBarPanel_EntityLevel).Sized(44, 32),
                Ui.Spacer(),
                InfoBarButton("MainUI/Function/ElfList", InfoBar_ElfDetailFeaturesBtn).As(out m_InfoBarPanel_ElfDetailFeaturesBtn_Obj)
                    .With(new UINode("", 26, 26).As(out m_InfoBarPanel_ElfDetailFeaturesBtn_RedPoint).At(1, 1, 6, 6)),
                InfoBarButton("MainUI/Function/Illustrated", InfoBar_IllustratedFeaturesBtn)
                    .As(out m_InfoBarPanel_IllustratedFeaturesBtn_Obj),
                InfoBarButton("HUD/star", InfoBar_UpLevelFeaturesBtn).As(out m_InfoBarPanel_UpLevelFeaturesBtn_Obj))
                .Sized(520, 48).At(0, 1, 186, -26),
            Ui.Paragraph("", Role.Soft).As(out m_InfoBarPanel_EntityInfoDesc).Sized(520, 62).At(0, 1, 186, -78),
            Ui.Row(
                Figure("Item/Currency/6", out m_InfoBarPanel_EntityPower).As(out m_InfoBarPanel_PowerFeatures_Obj),
                Figure("MainUI/main_wpxx_bq_icon_3", out m_InfoBarPanel_EntityWorkCapacity))
                .As(out m_InfoBarPanel_ElfTagGroup).Sized(260, 40).At(0, 1, 186, -150),
            InfoBarTags.Named(nameof(InfoBarTags)).Sized(320, 44).At(0, 1, 186, -148),
            InfoBarButtons.Named(nameof(InfoBarButtons)).Sized(420, 54).At(1, 1, -28, -144));
        m_Bottom.Add(m_InfoBarPanelTrans.Sized(734, 290).At(0.5f, 0, 0, c_InfoBarHidden - c_InfoBarFoot).Hidden());
        m_Bottom.Add(m_InfoBarPanel_TaskWas.OnClicked(ClickTask).Sized(132, 52).At(0.5f, 0).Hidden());
    }

    // The lower edge of the panel is below the screen.
    private const float c_InfoBarFoot = 64;

    /// <summary>A square button with a picture.</summary>
    protected static FaceButton InfoBarButton(string icon, Action clicked) => Ui.Button("", Theme.Calm, clicked, icon).Sized(60, 48);

    private void SetInfoBarPanelState(SetInfoBarPanelStateEventArgs e)
    {
        switch (e.SetStateValue)
        {
            case 0:
                ShowInfoBarPanel(e.Entity);
                break;
            case 1:
                UpdateInfoBarPanel(e.Entity);
                break;
            default:
                HideInfoBarPanel(e.SetStateValue == 2 && e.IsForced);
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
        MoveInfoBar(0, Eases.OutCubic);
        MoveAbove(c_TaskLift, Eases.OutCubic);
        m_InfoBarPanelIsShowFlag = true;
        if (m_IsUIOut && GameEntry.UI.IsIdle(UIGroupId.Default))
        {
            PlayOpenAnim(0, true);
        }
    }

    /// <summary>Whether the entity is still shown on the map.</summary>
    protected static bool IsAvailable([NotNullWhen(true)] Entity? entity) => entity is { Available: true };

    private void InfoBarEntityReset()
    {
        m_ElfEntity?.m_InfoBarShowStatus = false;
        m_ItemEntity?.SetInfoBarShowStatus(false);
        (m_ElfEntity, m_ItemEntity) = (null, null);
    }

    private void Fill(ElfInfo elf)
    {
        var row = elf.DRElf;
        m_InfoBarPanel_EntityPower.Value = Plain(row.Power);
        m_InfoBarPanel_PowerFeatures_Obj.ActiveSelf = row.Power > 0;
        m_InfoBarPanel_EntityWorkCapacity.Value = $"{elf.ElfWorkCapacityLeft}/{row.WorkCapacity}";
        GameEntry.UISubView.TryCloseUISubView(m_InfoBarPanel_ElfDetailFeaturesBtn_RedDotId);
        m_InfoBarPanel_ElfDetailFeaturesBtn_Obj.ActiveSelf = FunctionUnlockMgr.Instance.IsMeetUnlockCondition(GameFunctionType.ElfList);
        if (m_InfoBarPanel_ElfDetailFeaturesBtn_Obj.ActiveSelf)
        {
            m_InfoBarPanel_ElfDetailFeaturesBtn_RedDotId = GameEntry.UISubView.OpenUISubView(UISubViewId.CommonRedDotUI,
                new CommonRedDotUIParam(m_InfoBarPanel_ElfDetailFeaturesBtn_RedPoint, $"{row.KeyChain}.Form")
                {
                    StartNode = ElfListManager.Instance.RedDot
                });
        }
        Fill(row.ID, Texts.Get(row.KeyName), row.Level, row.Quality, Texts.Get(row.KeyDesc), row.HandbookPoint);
        (m_InfoBarPanel_ElfTagGroup.ActiveSelf, m_InfoBarPanel_UpLevelFeaturesBtn_Obj.ActiveSelf) = (true, false);
    }

    private void Fill(DRItemDef row)
    {
        m_InfoBarPanel_UpLevelFeaturesBtn_Obj.ActiveSelf = row.UpgradeableStar;
        m_InfoBarPanel_ElfDetailFeaturesBtn_Obj.ActiveSelf = m_InfoBarPanel_ElfTagGroup.ActiveSelf = false;
        Fill(row.ID, row.Name, row.Level, row.Quality, row.Desc, row.HandbookPoint);
        if (row.FirstGetGuide != GuideID.None)
        {
            GuideManager.Instance.CheckGuide(row.FirstGetGuide);
        }
    }

    private void Fill(int configId, string name, int level, Quality quality, string desc, int handbookPoint)
    {
        m_InfoBarPanel_IllustratedFeaturesBtn_Obj.ActiveSelf =
            handbookPoint > 0 && FunctionUnlockMgr.Instance.IsMeetUnlockCondition(GameFunctionType.Illustrated);
        m_InfoBarPanel_EntityName.Value = level > 0 ? $"{name} {Texts.Get("Common/Level1", level)}" : name;
        m_InfoBarPanel_EntityName.Sized(MathF.Min(MathF.Ceiling(m_InfoBarPanel_EntityName.PreferredSize.X), c_MostName), 48);
        m_InfoBarSlot.Quality = (int)quality;
        m_InfoBarPanel_EntityLevel.Sprite = Sprites.Get(UIExtension.GetQualitypjSpritePath((int)quality));
        m_InfoBarPanel_EntityInfoDesc.Value = desc;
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
        (param.configID, param.parent) = (configId, m_InfoBarPanel_ImageUIParent);
        m_InfoBarPanel_EntityUIItemId = GameEntry.UIEntity.OpenUIEntity(configId, param);
    }

    // A jar shows its content. A tap on it opens the offer.
    private static UIEntityItemGlassPotParam PotParam(ItemEntity pot) => new()
    {
        ContentConfigId = pot.Ctrl.Info.GlassPotContentConfigId,
        OnClickEntityFunc = _ => GameEntry.UI.OpenUIForm(UIFormId.GlassPotForm, pot)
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

    private void MoveInfoBar(float height, Ease ease, Action? onComplete = null)
    {
        m_InfoBarMotion?.End();
        m_InfoBarMotion = HeightTo(m_InfoBarPanelTrans, height - c_InfoBarFoot).SetEase(ease).OnComplete(() => onComplete?.Invoke());
    }

    // Nodes above the bar move up with it, because they can't be tapped behind it.
    private void MoveAbove(float taskHeight, Ease ease)
    {
        Motions.EndAll(MainTaskTrans);
        HeightTo(MainTaskTrans, taskHeight).SetEase(ease);
        float from = MainTaskTrans.AnchoredPosition.Y;
        m_InfoBarPanel_TaskWas.ActiveSelf = MainTaskTrans.ActiveSelf && from != taskHeight;
        m_InfoBarPanel_TaskWas.AnchoredPosition = new Vector2(c_TaskRight, c_TaskFoot + from);
        m_TaskWasShown?.End();
        m_TaskWasShown = Scope.Delay(c_Reaction, () => m_InfoBarPanel_TaskWas.ActiveSelf = false);
    }

    private void ClickTask()
    {
        if (m_Bottom_MainTaskCompleteObj.ActiveSelf)
        {
            Bottom_ClickMainTaskBtnGetReward();
        }
        else
        {
            Bottom_ClickMainTaskBtnJump();
        }
    }

    private Tween HeightTo(UINode node, float height)
    {
        void Place(float y) => node.AnchoredPosition = node.AnchoredPosition with { Y = y };
        return Scope.Tween(() => node.AnchoredPosition.Y, Place, height, c_InfoBarTime).SetTarget(node);
    }

    private static LinearBox Figure(string icon, out Text text) => Ui.Row(Ui.Picture(icon, 34), Ui.Text("", Role.Note).As(out text));
}
