/*
 * Shows four buttons around an item that is being edited and passes their taps on to OperateMgr.
 * Build lays out the nodes, OnInit finds them by path and connects them, and OnShow binds them to
 * one item and adapts them to its step. OnUpdate then moves them each frame, so that they stay
 * within the free part of the screen while the camera or the item moves. The handlers differ in
 * how much they end: the step, the whole edit or edit mode itself.
 */
namespace Vantry.Game;

/// <summary>
/// Carries the item to OnShow, and a callback that gets the finished widget once its buttons are
/// set up.
/// </summary>
public sealed class UIMockItemEditEntityData(
    int entityId,
    Vector3 position,
    Vector2 offset,
    int sortingLayerID,
    int sortingOrder,
    Quaternion? rotation = null
) : UIEntityData(entityId, position, offset, sortingLayerID, sortingOrder, rotation, true)
{
    public required MockItemEntity ItemEntity { get; set; }
    public Action<UIMockItemEditEntity>? OnShow { get; set; }
}

/// <summary>The buttons around an item in edit mode: cancel, store, flip and confirm.</summary>
public sealed class UIMockItemEditEntity : EntityUI
{
    private const float c_Margin = 10;

    // Of an item at the edge of the window, a narrower strip than this part of its width goes unnoticed.
    private const float c_Strip = 0.25f;

    private UINode m_Buttons = null!;
    private UINode m_BtnStorage = null!;
    private UINode m_BtnFlip = null!;
    private MockItemEntity m_ItemEntity = null!;

    /// <summary>
    /// The names form the paths that OnInit looks up, so both have to change together.
    /// </summary>
    internal static UINode Build() =>
        EntityUITemplates.Widget(
            Ui.Stack(
                    EntityUITemplates.Round("[IgnoreUGUIClick]BtnClose", "EntityUI/edit_close", Theme.Stop, -132, 0),
                    EntityUITemplates.Round("[IgnoreUGUIClick]BtnStorage", "MainUI/Function/Warehouse", Theme.Buy, -45, -26),
                    EntityUITemplates.Round("[IgnoreUGUIClick]BtnFlip", "EntityUI/edit_flip", Theme.Calm, 45, -26),
                    EntityUITemplates.Round("[IgnoreUGUIClick]BtnConfirm", "EntityUI/edit_confirm", Theme.Go, 132, 0)
                )
                .Named("Btns")
        );

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        m_Buttons = Find<UINode>("Btns");
        m_BtnStorage = Find<UINode>("Btns/[IgnoreUGUIClick]BtnStorage");
        m_BtnFlip = Find<UINode>("Btns/[IgnoreUGUIClick]BtnFlip");
        AddButton(Find<UINode>("Btns/[IgnoreUGUIClick]BtnClose"), OnBtnClose);
        AddButton(m_BtnStorage, OnBtnStorage);
        AddButton(m_BtnFlip, OnBtnFlip);
        AddButton(Find<UINode>("Btns/[IgnoreUGUIClick]BtnConfirm"), OnBtnConfirm);
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (UIMockItemEditEntityData)userData!;
        m_ItemEntity = data.ItemEntity;
        var step = OperateMgr.Instance.GetEditItemStepInfo(m_ItemEntity.Info.ItemId);
        // With the stores open, an item that its step has put in place gets no store button.
        m_BtnStorage.ActiveSelf = !OperateMgr.Instance.EnabledStorage || step is not { InPlace: true };
        // The flip button mirrors the store button, at 45 for -45, or moves to the middle at 0 if
        // that one is hidden.
        m_BtnFlip.AnchoredPosition = m_BtnFlip.AnchoredPosition with { X = m_BtnStorage.ActiveSelf ? -m_BtnStorage.AnchoredPosition.X : 0 };
        UpdateUISize();
        data.OnShow?.Invoke(this);
    }

    protected override void UpdateUISize() => Rescale(2.5f);

    // The buttons stay in the part of the street that is free: above the item if its foot is out of sight. If all of it is, they would seem to
    // belong to another one.
    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        // While the map changes, the item may go first.
        if (!m_ItemEntity.Available)
        {
            return;
        }

        var form = GameEntry.UI.GetUIForm(UIFormId.OperateMapEditorForm) as OperateMapEditorForm;
        var (bottom, top) = form?.FreeHeight ?? (0, Screen.Height);
        // The middle half of the picture's width at its full height. If a picture 200 pixels wide
        // starts at -160, its strip ends at -10 and the buttons hide, although 40 pixels can still
        // be seen.
        var (from, to) = (ScreenPointOfItem(c_Strip, 0), ScreenPointOfItem(1 - c_Strip, 1));
        // Without the tools there is no other way out.
        m_Buttons.ActiveSelf =
            OperateMgr.Instance.EnabledQuickEdit || from.X < Screen.Width && to.X > 0 && from.Y < Screen.Height && to.Y > bottom;
        // Screen pixels per unit of the layout. The limits below are in pixels, so the result is
        // divided by this again.
        float unit = GetScreenRect(Content).Width / Content.Rect.Width;
        var place = m_Buttons.Children.OfType<UINode>().Select(GetScreenRect).Aggregate(SKRect.Union);
        // Takes out the shift of the last frame. Otherwise the new one would be measured from
        // buttons already moved, and they would jump to and fro.
        place.Offset(-m_Buttons.AnchoredPosition.X * unit, -m_Buttons.AnchoredPosition.Y * unit);
        place.Inflate(c_Margin, c_Margin);
        // Screen heights count upwards, so Top is the lower edge here. With bottom at 300, Top at
        // 250 and the item's upper end at 500, the buttons rise by 250 and stand right above the
        // item. The limits below cap this at the upper edge of the free part; if there isn't room
        // for both, the lower and left edges win.
        float rise = place.Top < bottom ? to.Y - place.Top : 0;
        m_Buttons.AnchoredPosition =
            new Vector2(
                MathF.Max(-place.Left, MathF.Min(0, Screen.Width - place.Right)),
                MathF.Max(bottom - place.Top, MathF.Min(rise, top - place.Bottom))
            ) / unit;
    }

    // (0, 0) is the lower left corner of the picture, (1, 1) the upper right one.
    private Vector2 ScreenPointOfItem(float x, float y) =>
        Camera.Main.WorldToScreen(
            m_ItemEntity.Node.Position.ToVector2() + GameUtility.GetEntityUIPosOffset(m_ItemEntity.AnimComponent.AnimTarget, x, y)
        );

    private static void LeaveQuickEdit()
    {
        if (OperateMgr.Instance.EnabledQuickEdit)
        {
            // This also cancels whatever hasn't been saved, so a handler has to save before it
            // calls this method.
            OperateMgr.Instance.SetEditModeEnabled(enabled: false, fireEvent: true);
        }
    }

    private static void OnBtnClose()
    {
        OperateMgr.Instance.CancelEditStep();
        GameEntry.GameEntityMoverManager.DeSelect();
        LeaveQuickEdit();
    }

    private void OnBtnStorage()
    {
        // Must come before ItemStorage: it creates the lists to which the item is added, and
        // without them adding would throw.
        OperateMgr.Instance.SetStorageEnabled(enabled: true, fireEvent: true);
        GameEntry.GameEntityMoverManager.DeSelect();
        OperateMgr.Instance.ItemStorage(m_ItemEntity.MockItemCtrl);
        if (OperateMgr.Instance.EnabledQuickEdit)
        {
            // Only the quick edit ends, unlike in LeaveQuickEdit. Edit mode goes on with the
            // stores open, and the item that was put away isn't cancelled.
            OperateMgr.Instance.SetQuickEditEnabled(enabled: false, fireEvent: true);
        }
    }

    private void OnBtnFlip() => OperateMgr.Instance.ItemMirrorFlip(m_ItemEntity.MockItemCtrl);

    private void OnBtnConfirm()
    {
        // The item must have tiles and hold all of them by itself; one that overlaps another is
        // refused.
        if (m_ItemEntity.Ctrl is { MetaTile: { } place } item && place.IsFullyOccupiedBy(item, requireSizeCheck: true))
        {
            // With the stores open only the step is confirmed, so that more items can follow.
            // Otherwise the whole edit is saved.
            if (OperateMgr.Instance.EnabledStorage)
            {
                OperateMgr.Instance.SaveEditStep();
            }
            else
            {
                OperateMgr.Instance.SaveEdit(null);
            }

            GameEntry.GameEntityMoverManager.DeSelect();
        }
        else
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.NoRoomHere);
        }

        // Reached after a refusal too: a quick edit then ends and the move is cancelled, while in
        // normal edit mode the item stays selected.
        LeaveQuickEdit();
    }
}
