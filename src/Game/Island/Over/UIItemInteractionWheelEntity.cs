/*
 * Offers the actions for one selected item as a ring of buttons. OnInit wires each button once,
 * and OnShow stores the owner item and decides which buttons it gets. The handlers read
 * m_OwnerItem at the moment of the tap, so the same wiring serves one item after another. OnHide
 * clears that field, after which a tap has no effect. The bag, cancel and star actions also close
 * the item's selection UI when they are done.
 */
namespace Vantry.Game;

public sealed class UIItemInteractionWheelEntityData(
    int entityId,
    Vector3 position,
    Vector2 offset,
    int sortingLayerID,
    int sortingOrder,
    Quaternion? rotation = null
) : UIEntityData(entityId, position, offset, sortingLayerID, sortingOrder, rotation, true)
{
    public required ItemEntity OwnerItem { get; set; }
}

/// <summary>
/// The round buttons around a selected item: use the magnet, put it into the bag, let an elf play with it, raise its star.
/// </summary>
public sealed class UIItemInteractionWheelEntity : EntityUI
{
    private UINode m_BtnMagnet = null!;
    private UINode m_BtnBackpack = null!;
    private UINode m_BtnStarUp = null!;
    private UINode m_BtnElfInteract = null!;
    private UINode m_BtnCancelElfInteract = null!;
    private ItemEntity? m_OwnerItem;

    internal static UINode Build() =>
        EntityUITemplates.Widget(
            EntityUITemplates.Round("BtnMagnet", CurrencyType.Magnet.Picture, Theme.Calm, -140, 12.5f),
            EntityUITemplates.Round("BtnBackpack", "MainUI/Function/Backpack", Theme.Buy, 137.1f, 12.5f),
            EntityUITemplates.Round("BtnElfInteract", "PackageElfExpression/happy", Theme.Go, 70, -91.5f),
            EntityUITemplates.Round("BtnCancelElfInteract", "PackageElfExpression/sleepy", Theme.Stop, 70, -91.5f),
            EntityUITemplates.Round("BtnStarUp", CurrencyType.Exp.Picture, Theme.Title, -73, -91.5f)
        );

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        m_BtnMagnet = Find<UINode>("BtnMagnet");
        // The lambda reads the field when tapped and not now, when no item has been set yet. An
        // owner that is not a merge item is skipped.
        AddButton(m_BtnMagnet, () => m_OwnerItem?.AsMergeItem?.CheckUsePropInteractiveShowUI());
        m_BtnBackpack = Find<UINode>("BtnBackpack");
        AddButton(m_BtnBackpack, PutInBackpack);
        m_BtnElfInteract = Find<UINode>("BtnElfInteract");
        AddButton(m_BtnElfInteract, () => m_OwnerItem?.OnDoubleClick());
        m_BtnCancelElfInteract = Find<UINode>("BtnCancelElfInteract");
        AddButton(m_BtnCancelElfInteract, CancelElfInteract);
        m_BtnStarUp = Find<UINode>("BtnStarUp");
        AddButton(m_BtnStarUp, StarUp);
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var item = ((UIItemInteractionWheelEntityData)userData!).OwnerItem;
        m_OwnerItem = item;
        var info = item.Info;
        var row = item.ItemDef;
        var setting = SettingManager.Instance;
        // Picks between the two elf buttons for an item that can produce interactively. For other
        // items both stay hidden.
        bool isPlaying = info.CurInteractElfId != "";
        m_BtnElfInteract.ActiveSelf = row.CanProduceInteractive && !isPlaying;
        m_BtnCancelElfInteract.ActiveSelf = row.CanProduceInteractive && isPlaying;
        // Needs all four: the player setting, a merge item, a row that does not forbid the magnet,
        // and the unlocked function. The bag button below follows the same pattern, but asks the
        // item's info and not its row.
        m_BtnMagnet.ActiveSelf =
            setting.Magnet_BtnShowSetting && item.AsMergeItem != null && !row.CantMagnet && IsUnlocked(GameFunctionType.Magnet);
        m_BtnBackpack.ActiveSelf =
            setting.Backpack_BtnShowSetting && item.AsMergeItem != null && info.CanPutInBackpack && IsUnlocked(GameFunctionType.Backpack);
        m_BtnStarUp.ActiveSelf = item.Ctrl.StarUp != null;
        // The buttons are chosen only in OnShow, so a change to the item or the settings shows up
        // at the next show.
        UpdateUISize();
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        m_OwnerItem = null;
        base.OnHide(isShutdown, userData);
    }

    protected override void UpdateUISize() => Rescale(1.8f);

    private static bool IsUnlocked(GameFunctionType function) => FunctionUnlockMgr.Instance.IsUnlocked(function);

    private void PutInBackpack()
    {
        // The check comes first and may show a tip. If it refuses, the wheel stays open and the
        // item stays where it is. The local variable keeps the item at hand for both calls below,
        // even if the field is cleared in between.
        if (m_OwnerItem is { } item && ItemMgr.Instance.CanRemoveItem(item.Ctrl, showTip: true))
        {
            ItemMgr.Instance.PutInTravellingBag(item.Info.ItemId, showTips: true);
            item.InteractiveComponent?.HideSeletedInteractiveUI(true);
        }
    }

    private void CancelElfInteract()
    {
        // The field is read again on the next line, so if removing the worker already hid the
        // wheel, the second call is skipped.
        m_OwnerItem?.RemoveProductInteractiveWorker(true);
        m_OwnerItem?.InteractiveComponent?.HideSeletedInteractiveUI(true);
    }

    private void StarUp()
    {
        // The form is opened before the selection closes, because closing it can run OnHide and
        // clear the owner that this line needs.
        m_OwnerItem?.Ctrl.StarUp?.OpenStarUpForm();
        m_OwnerItem?.InteractiveComponent?.HideSeletedInteractiveUI(true);
    }
}
