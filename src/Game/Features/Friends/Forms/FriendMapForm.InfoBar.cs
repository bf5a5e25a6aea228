namespace Vantry.Game;

// The description of the selected item or elf.
public sealed partial class FriendMapForm
{
    private const int c_Show = 0, c_Update = 1;
    private const float c_Hidden = -400, c_Shown = -64, c_BarTime = 0.3f;

    private readonly Surface m_InfoBarPanelTrans = Ui.Panel(false);
    private readonly Slot m_InfoBarSlot = new();
    private readonly UIEntityAnchoring m_InfoBarPanel_ImageUIParent = new();
    private readonly LinearBox m_InfoBarPanel_TagGroup = new(true) { Gap = 6 };
    private ItemTags m_Tags = null!;
    private Image m_InfoBarPanel_EntityLevel = null!;
    private Text m_InfoBarPanel_EntityName = null!, m_InfoBarPanel_EntityInfoDesc = null!;
    private Entity? m_Selected;

    private Surface BuildInfoBar()
    {
        m_InfoBarPanelTrans.With(m_InfoBarSlot.At(0, 1, 30, -34).With(m_InfoBarPanel_ImageUIParent.Over(14, 14, 14, 12)),
            Ui.Row(Ui.Text("", Role.Heading).As(out m_InfoBarPanel_EntityName), new Image().As(out m_InfoBarPanel_EntityLevel).Sized(44, 32))
                .Sized(520, 48).At(0, 1, 186, -26),
            Ui.Paragraph("", Role.Soft).As(out m_InfoBarPanel_EntityInfoDesc).Sized(520, 62).At(0, 1, 186, -78),
            m_InfoBarPanel_TagGroup.Sized(320, 44).At(0, 1, 186, -148));
        m_Tags = new ItemTags(m_InfoBarPanel_TagGroup, m_InfoBarPanelTrans);
        return m_InfoBarPanelTrans.Sized(734, 290).At(0.5f, 0, 0, c_Hidden);
    }

    private void SetInfoBarPanelState(SetInfoBarPanelStateEventArgs e)
    {
        if (e.SetStateValue is c_Show or c_Update)
        {
            if (e.Entity is { Available: true } entity)
            {
                UpdateInfoBarPanel(entity);
                Move(c_Shown, Eases.OutCubic);
            }
        }
        else if (m_Selected != null || e.IsForced)
        {
            if (GuideManager.Instance is { IsGuideRunning: true, currentGuideId: GuideID.Trigger_MainTask } guides)
            {
                guides.CutDone(true, false);
            }
            Mark(null);
            m_Tags.Show(null);
            Move(c_Hidden, Eases.InCubic);
        }
    }

    private void UpdateInfoBarPanel(Entity entity)
    {
        Mark(entity);
        m_Tags.Show((entity as ItemEntity)?.Info);
        switch (entity)
        {
            case ElfEntity { ElfInfo.DRElf: var elf }:
                Fill(elf.ID, elf.Name, elf.Level, elf.Quality, Texts.Get(elf.KeyDesc));
                break;
            case ItemEntity { Ctrl.Info.ItemDef: var thing }:
                Fill(thing.ID, thing.Name, thing.Level, thing.Quality, thing.Desc);
                if (thing.ID == GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.CopyJarID)
                {
                    // The picture of a glass pot includes the item in it.
                    m_InfoBarPanel_ImageUIParent.Show(thing.ID, new UIEntityItemGlassPotParam { ContentConfigId = ((ItemEntity)entity).Info.GlassPotContentConfigId });
                }
                break;
        }
    }

    private void Fill(int configId, string name, int level, Quality quality, string desc)
    {
        m_InfoBarPanel_EntityName.Value = level > 0 ? $"{name} {Texts.Get("Common/Level1", level)}" : name;
        m_InfoBarPanel_EntityInfoDesc.Value = desc;
        m_InfoBarSlot.Quality = (int)quality;
        m_InfoBarPanel_EntityLevel.Sprite = Sprites.Get(UIExtension.GetQualitypjSpritePath((int)quality));
        m_InfoBarPanel_ImageUIParent.Show(configId);
    }

    private void Mark(Entity? entity)
    {
        (m_Selected as ElfEntity)?.m_InfoBarShowStatus = false;
        (m_Selected as ItemEntity)?.SetInfoBarShowStatus(false);
        m_Selected = entity;
        (entity as ElfEntity)?.m_InfoBarShowStatus = true;
        (entity as ItemEntity)?.SetInfoBarShowStatus(true);
        m_Corner.ActiveSelf = m_Friend_BottomFlotageBagBtn.ActiveSelf = entity == null;
    }

    private void Move(float height, Ease ease)
    {
        Motions.EndAll(m_InfoBarPanelTrans);
        void Place(float y) => m_InfoBarPanelTrans.AnchoredPosition = m_InfoBarPanelTrans.AnchoredPosition with { Y = y };
        WhileOpen.Tween(() => m_InfoBarPanelTrans.AnchoredPosition.Y, Place, height, c_BarTime).SetTarget(m_InfoBarPanelTrans).SetEase(ease);
    }

    private void CloseInfoBar()
    {
        Mark(null);
        m_InfoBarPanel_ImageUIParent.Clear();
        m_InfoBarPanelTrans.AnchoredPosition = m_InfoBarPanelTrans.AnchoredPosition with { Y = c_Hidden };
    }
}
