namespace Vantry.Game;

public sealed class UIItemInteractionWheelEntityData(
    int entityId, Vector3 position, Vector2 offset, int sortingLayerID, int sortingOrder, Quaternion? rotation = null)
    : UIEntityData(entityId, position, offset, sortingLayerID, sortingOrder, rotation, true)
{
    public ItemEntity? OwnerItem { get; set; }
}

/// <summary>The round buttons about a selected thing: gather its like, put it in the bag, let an elf play with it, raise its star.</summary>
public sealed class UIItemInteractionWheelEntity : EntityUI
{
    private const float c_Radius = 42;

    private static readonly Vector2 s_Magnet = new(-140, 12.5f), s_Backpack = new(137.1f, 12.5f), s_Elf = new(70, -91.5f), s_StarUp = new(-73, -91.5f);

    private UINode m_BtnMagnet = null!, m_BtnBackpack = null!, m_BtnElfInteract = null!, m_BtnCancelElfInteract = null!, m_BtnStarUp = null!;
    private ItemEntity? m_OwnerItem;

    internal static UINode Build() => EntityUITemplates.Widget(
        Round("BtnMagnet", "Item/Currency/32", Theme.Calm, s_Magnet), Round("BtnBackpack", "MainUI/Function/Backpack", Theme.Buy, s_Backpack),
        Round("BtnElfInteract", "PackageElfExpression/happy", Theme.Go, s_Elf), Round("BtnCancelElfInteract", "PackageElfExpression/sleepy", Theme.Stop, s_Elf),
        Round("BtnStarUp", "Item/Currency/7", Theme.Title, s_StarUp));

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        (m_BtnMagnet, m_BtnBackpack, m_BtnStarUp) = (Find<UINode>("BtnMagnet"), Find<UINode>("BtnBackpack"), Find<UINode>("BtnStarUp"));
        (m_BtnElfInteract, m_BtnCancelElfInteract) = (Find<UINode>("BtnElfInteract"), Find<UINode>("BtnCancelElfInteract"));
        foreach (var button in (ReadOnlySpan<UINode>)[m_BtnMagnet, m_BtnBackpack, m_BtnElfInteract, m_BtnCancelElfInteract, m_BtnStarUp])
        {
            AddButton(button);
        }
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var item = m_OwnerItem = ((UIItemInteractionWheelEntityData)userData!).OwnerItem;
        var info = item?.Ctrl?.Info;
        var setting = SettingManager.Instance;
        bool canPlay = info?.ItemDef.CanProduceInteractive == true, isPlaying = item?.InteractiveProduceWorker != null;
        m_BtnElfInteract.ActiveSelf = canPlay && !isPlaying;
        m_BtnCancelElfInteract.ActiveSelf = canPlay && isPlaying;
        m_BtnMagnet.ActiveSelf = setting.Magnet_BtnShowSetting && info?.ItemDef.CantMagnet == false && FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.Magnet);
        m_BtnBackpack.ActiveSelf = setting.Backpack_BtnShowSetting && info is { Dead: false, IsLock: false, ItemDef.CantStorage: false };
        m_BtnStarUp.ActiveSelf = false;
        UpdateUISize();
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        m_OwnerItem = null;
        base.OnHide(isShutdown, userData);
    }

    public override void OnClick()
    {
        if (m_OwnerItem is not { Ctrl: { } ctrl } item)
        {
            return;
        }
        var finger = Content.ToLocal(GameEntry.InputManager.WorldPosition);
        if (IsHit(m_BtnMagnet, s_Magnet))
        {
            item.AsMergeItem?.CheckUsePropInteractiveShowUI();
        }
        else if (IsHit(m_BtnBackpack, s_Backpack))
        {
            if (ItemMgr.Instance.CanRemoveItem(ctrl, true))
            {
                ItemMgr.Instance.PutInTravellingBag(ctrl.Info.ItemId, true);
                item.InteractiveComponent?.HideSeletedInteractiveUI(true);
            }
        }
        else if (IsHit(m_BtnElfInteract, s_Elf))
        {
            item.OnDoubleClick();
        }
        else if (IsHit(m_BtnCancelElfInteract, s_Elf))
        {
            item.RemoveProductInteractiveWorker(true);
            item.InteractiveComponent?.HideSeletedInteractiveUI(true);
        }

        bool IsHit(UINode button, Vector2 place) => button.ActiveSelf && GameUtility.IsPointInCircle(finger, place, c_Radius);
    }

    protected override void UpdateUISize() => Rescale(1.8f);

    private static Button Round(string name, string icon, SKColor color, Vector2 place)
    {
        var button = new Button(name).Sized(c_Radius * 2, c_Radius * 2).At(0.5f, 0.5f, place.X, place.Y);
        return button.With(new Surface("Round", PaintRound) { Color = color }.Over(), Ui.Picture(icon, 54).At(0.5f, 0.5f, 0, 2));
    }

    private static void PaintRound(SKCanvas canvas, SKRect rect, Baked.Key key)
    {
        canvas.Translate(rect.MidX, rect.MidY);
        canvas.Toy(Pen.Oval(0, 4, 39, 38), key.Color.Dark(0.25f), 2.5f, 0);
        canvas.Toy(Pen.Oval(0, -1, 38, 37), key.Color, 0, 4);
        canvas.DrawCircle(0, -1, 31, Pen.Fill(Theme.Paper));
    }
}
