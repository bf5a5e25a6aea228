/*
 * Drives the description panel of the friend map from the SetInfoBarPanelStateEventArgs events
 * that OnOpen subscribes to. A shown or updated state with an available entity fills the panel and
 * slides it in, and another state deselects and slides it out. Both ways go through SelectEntity,
 * which keeps m_Selected, the mark on the entity and the corner buttons in step. BuildInfoBar has
 * to run before the other methods, because it creates the panel and the tags they use.
 */
namespace Vantry.Game;

// The description of the selected item or elf.
public sealed partial class FriendMapForm
{
    private readonly UIEntityAnchoring m_InfoBarPanel_ImageUIParent = new();
    private readonly LinearBox m_InfoBarPanel_TagGroup = new(true) { Gap = 6 };
    private InfoPanel m_InfoBarPanelTrans = null!;
    private ItemTags m_Tags = null!;
    private Entity? m_Selected;

    private InfoPanel BuildInfoBar()
    {
        m_InfoBarPanelTrans = new InfoPanel(m_InfoBarPanel_ImageUIParent, [m_InfoBarPanel_TagGroup], []);
        m_Tags = new ItemTags(m_InfoBarPanel_TagGroup, m_InfoBarPanelTrans);
        return m_InfoBarPanelTrans;
    }

    /// <summary>
    /// A shown or updated state whose entity is null or unavailable changes nothing, so the panel
    /// keeps what it had. Hiding without a selection is skipped too, unless the event is forced.
    /// </summary>
    private void SetInfoBarPanelState(SetInfoBarPanelStateEventArgs e)
    {
        if (e.SetStateValue is InfoBarState.Shown or InfoBarState.Updated)
        {
            if (e.Entity is { Available: true } entity)
            {
                UpdateInfoBarPanel(entity);
                m_InfoBarPanelTrans.SlideIn();
            }
        }
        else if (m_Selected != null || e.IsForced)
        {
            if (GuideManager.Instance is { IsGuideRunning: true, currentGuideId: GuideID.Trigger_MainTask } guides)
            {
                guides.CutDone(needNext: true, doNotDone: false);
            }

            SelectEntity(null);
            m_Tags.Show(null);
            m_InfoBarPanelTrans.SlideOut();
        }
    }

    private void UpdateInfoBarPanel(Entity entity)
    {
        SelectEntity(entity);
        m_Tags.Show((entity as ItemEntity)?.Info);
        switch (entity)
        {
            case ElfEntity { ElfInfo.DRElf: var elf }:
                Fill(elf.ID, elf.Name, elf.Level, elf.Quality, Texts.Get(elf.KeyDesc));
                break;
            case ItemEntity { Ctrl.Info.ItemDef: var thing }:
                Fill(thing.ID, thing.Name, thing.Level, thing.Quality, thing.Desc);
                // Fill has already shown the picture by its ID alone. This second call shows the
                // same ID again with the content, so it has to come after Fill.
                if (thing.ID == GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.CopyJarID)
                {
                    // The picture of a glass pot includes the item in it.
                    m_InfoBarPanel_ImageUIParent.Show(
                        thing.ID,
                        new UIEntityItemGlassPotParam { ContentConfigId = ((ItemEntity)entity).Info.GlassPotContentConfigId }
                    );
                }

                break;
        }
    }

    private void Fill(int configId, string name, int level, Quality quality, string desc)
    {
        m_InfoBarPanelTrans.Fill(name, level, quality, desc);
        m_InfoBarPanel_ImageUIParent.Show(configId);
    }

    /// <summary>
    /// The old entity loses its mark before the new one gets it. In the other order, selecting the
    /// same entity twice would leave it unmarked. Null selects nothing and brings the corner
    /// buttons back.
    /// </summary>
    private void SelectEntity(Entity? entity)
    {
        (m_Selected as ElfEntity)?.m_InfoBarShowStatus = false;
        (m_Selected as ItemEntity)?.SetInfoBarShowStatus(false);
        m_Selected = entity;
        (entity as ElfEntity)?.m_InfoBarShowStatus = true;
        (entity as ItemEntity)?.SetInfoBarShowStatus(true);
        m_Corner.ActiveSelf = m_Friend_BottomFlotageBagBtn.ActiveSelf = entity == null;
    }

    /// <summary>
    /// Used by OnClose, where there is no time for the slide that SetInfoBarPanelState plays.
    /// </summary>
    private void CloseInfoBar()
    {
        SelectEntity(null);
        m_InfoBarPanel_ImageUIParent.Clear();
        m_InfoBarPanelTrans.HideAtOnce();
    }
}
