/*
 * Ties an item's entity to its ItemCtrl and the server data behind it, and adds what map items
 * need at each stage of their life. On initialisation it brings back an elf that was playing with
 * the item, when ready it shows the lasting effect, and on hiding it closes the info bar if that
 * still shows the item. On a friend's map, dragging and double clicks are disabled.
 */
namespace Vantry.Game;

/// <summary>The entity of an item on the merge map or the home island.</summary>
public abstract partial class ItemEntity : BoardItemEntity
{
    public override ItemCtrl Ctrl => (ItemCtrl)base.Ctrl;
    public override DRItemDef ItemDef => Ctrl.ItemDef;
    public override string? InteractElfSpine => ItemDef.InteractElfSpine;
    public ItemInfo Info => Ctrl.Info;
    public MergeItemEntity? AsMergeItem => this as MergeItemEntity;

    /// <summary>Whether the info bar shows the item.</summary>
    public bool m_InfoBarShowStatus { get; private set; }

    public override bool IsInADraggableState => !MapMgr.Instance.isFriendMap && base.IsInADraggableState;
    public virtual bool CanShowMountEffect => true;

    public void SetInfoBarShowStatus(bool isShowing) => m_InfoBarShowStatus = isShowing;

    public override void OnDoubleClick()
    {
        if (!MapMgr.Instance.isFriendMap)
        {
            base.OnDoubleClick();
            ElfMgr.Instance.ClickTryAssignedElfGoWork(this);
        }
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        // The flag is read before it is reset below, and no event is fired during shutdown.
        if (!isShutdown && m_InfoBarShowStatus)
        {
            GameEntry.Event.Fire(this, SetInfoBarPanelStateEventArgs.Create(InfoBarState.Hidden, isForced: true));
        }

        m_InfoBarShowStatus = false;
        base.OnHide(isShutdown, userData);
    }

    protected override void OnItemInit(ItemEntityData data)
    {
        base.OnItemInit(data);
        // Comes after the base initialisation, because it reads Info, which is reached through
        // Ctrl.
        InitInteractiveElf();
    }

    protected override void OnReady()
    {
        if (CanShowMountEffect)
        {
            ShowMountEffect();
        }
    }

    /// <summary>Plays the effect that the item always has.</summary>
    protected void ShowMountEffect() => EntityAnim.ShowMountEffect("Item/{0}", ItemDef.MountEffects, this, AnimComponent.AnimTarget);
}
