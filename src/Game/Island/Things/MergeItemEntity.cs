/*
 * Handles taps, locking and the show/hide cycle of an item on the merge map. A click tries to
 * generate something, while a double click goes through the virtual UseItem, which subclasses such
 * as MiniGameEntity and StageKeyEntity replace. OnInit fetches the look, OnItemInit sets up death
 * and generation, and OnHide takes the state down again. The lock lives in Info and the look is
 * refreshed from it, so a change there needs a refresh as well.
 */
using MergeItem;

namespace Vantry.Game;

/// <summary>The entity of an item on the merge map. Special kinds have classes of their own.</summary>
public partial class MergeItemEntity : ItemEntity
{
    /// <summary>
    /// Null until OnInit has run, so SetLock and SetLifted must not be called earlier.
    /// </summary>
    private ItemLook m_Look = null!;

    public MergeItemCtrl? MergeItemCtrl => Ctrl as MergeItemCtrl;
    public bool IsLock => Info.IsLock;

    /// <summary>
    /// A missing controller doesn't block dragging by itself: IsAboutToDie is then null, and null
    /// != true holds.
    /// </summary>
    public override bool IsInADraggableState =>
        base.IsInADraggableState && !Info.Dead && !IsLock && MergeItemCtrl?.IsAboutToDie != true && !IsClickGenerating;

    public override bool IsInASelectableState => base.IsInASelectableState && !Dead && MergeItemCtrl?.IsAboutToDie != true;

    /// <summary>
    /// Adds no test for the lock, unlike dragging, but click generation in progress blocks it,
    /// unlike selecting.
    /// </summary>
    public override bool AvailableForGeneralUse =>
        base.AvailableForGeneralUse && !Dead && MergeItemCtrl?.IsAboutToDie != true && !IsClickGenerating;

    public override bool CanShowMountEffect => !Dead;

    public override void OnClick()
    {
        base.OnClick();
        TryClickGeneration(isDoubleClick: false, isCanContinue: false);
    }

    public override void OnDoubleClick()
    {
        base.OnDoubleClick();
        UseItem();

        // The tap may have used the item up.
        if (Ctrl == null)
        {
            return;
        }

        if (ItemDef.CanHarvest)
        {
            AnimComponent.PlayResponseWorkAnim();
        }

        GameEntry.Sound.PlaySound(ItemDef.DoubleTapAudio, place: Node.Position.ToVector2());
    }

    /// <summary>If the item has nothing to give, it shakes.</summary>
    public override void PlayTapped()
    {
        // On a friend's map even an empty item gets the base reaction instead of the shake.
        if (HasNoStoredTaps && !IsClickGenerating && !MapMgr.Instance.isFriendMap)
        {
            AnimComponent.PlayRefusingAnim();
        }
        else
        {
            base.PlayTapped();
        }
    }

    public virtual void UseItem() => TryClickGeneration(isDoubleClick: true, isCanContinue: false);

    /// <summary>Sends an elf to the item.</summary>
    public virtual void HarvestItem() => ElfMgr.Instance.ClickTryAssignedElfGoWork(this);

    public void SetLock(bool isLock)
    {
        // Setting the present state again ends here, so it raises no events and sends no request.
        if (ItemDef.CantLock || IsLock == isLock)
        {
            return;
        }

        // Must come before the refresh and the events, because the look and the listeners would
        // otherwise still find the old lock.
        Info.IsLock = isLock;
        m_Look.Refresh(Info);
        ItemMgr.Instance.RaiseCountChanged(Ctrl!);
        if (ItemDef.IsEgg)
        {
            GameEntry.Event.Fire(this, EggStatusUpdateEventArgs.Create());
        }

        // Sent last: the item already shows its new lock without waiting for a reply.
        ItemMgr.SendOptimistic(new C_ITEM_LOCK { ItemId = ItemId, Lock = isLock });
    }

    /// <summary>Whether the item can be used up. If a padlock prevents it, the player is told.</summary>
    protected bool EnsureCanUseUp()
    {
        if (IsLock)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/Padlock"));
        }

        return !IsLock;
    }

    /// <summary>Sets whether the item is shown as dragged.</summary>
    internal void SetLifted(bool isLifted) => m_Look.SetLifted(isLifted);

    /// <summary>Shows how much more money the player can own with this building.</summary>
    public void UIPromptAfterCreationOrUnlocking()
    {
        // The order matters: for an unavailable item the second call is skipped, so nothing is
        // removed for it.
        if (!AvailableForGeneralUse || ItemMgr.Instance.TryRemoveNotNeedUIPromptAfterCreationOrUnlockingItem(ItemId))
        {
            return;
        }

        // A building kind without a case here gets the empty term, and so no message.
        string term = ItemDef.CustomFunction switch
        {
            Categories.ZhenZhuHouse => "Tips/ZhenZhuCapacity",
            Categories.SongMuHouse => "Tips/SongMuCapacity",
            _ => "",
        };
        if (term != "")
        {
            TipsForm.ShowMessage(Texts.Get(term, ItemDef.CustomParameter));
        }
    }

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        m_Look = Node.GetOrAdd<ItemLook>();
        FindMountPoints();
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        if (Ctrl == null)
        {
            return;
        }

        CheckChargeInteractiveShowUI(isClick: false, isShutdown: false);
        if (ItemDef.IsSpine)
        {
            Node.GetOrAdd<SpineItem>().OnRegisterItem(ItemDef.ID, ItemDef.InteractableCategories.Count > 0, "");
        }
    }

    protected override void OnItemInit(ItemEntityData data)
    {
        base.OnItemInit(data);
        TryAddDeathComponent();
        InitClickGeneration();
        InitNearbyGeneration();
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        // On shutdown the workers aren't untagged; the list is just emptied.
        if (!isShutdown)
        {
            m_Workers.ForEach(static worker => worker.UnTagWorkTarget());
        }

        m_Workers.Clear();
        // Without these resets the offsets would carry over to the next show of the same entity.
        m_ChargeInteractiveOffset = Vector2.Zero;
        m_ChargeInteractiveTimeOffset = Vector2.Zero;
        HideGeneration();
        ClearAutoMachineMainEntity();
        TryRemoveDeathComponent();
        HideWidgets();
        // Covers an item that is hidden while it is being dragged.
        SetLifted(false);
        base.OnHide(isShutdown, userData);
    }

    protected override void TryAddInteractiveComponent()
    {
        // A component that is already set is kept, but Init still runs again for it.
        InteractiveComponent ??= Node.GetOrAdd<MergeItemEntityInteractive>();
        InteractiveComponent.Init(this);
    }
}
