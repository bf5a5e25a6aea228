/*
 * Turns the touch callbacks of an item into taps, long presses and drags, whose meaning depends on
 * the edit mode. Outside it, OnSelectStart counts presses and OnSelectOver acts on the count; a
 * long press of half a second switches the mode on and selects the item. In edit mode PickUp does
 * the counting and raises the item, and OnDeSelect undoes that and saves or cancels the step. A
 * drag runs from OnDragStart, which records where the item is held, through OnDrag to OnDragOver
 * or OnDragCanceled. The decoration class adds its info bar to this.
 */
namespace Vantry.Game;

/// <summary>
/// Handles touches on an item of the home island. A tap opens a house; a long press starts edit mode. Items can be moved only in edit mode, where the
/// selected item is drawn above all others until it is put down.
/// </summary>
public class MockItemEntityInteractive : ItemEntityInteractive
{
    private const float c_HoldSeconds = 0.5f;
    /// <summary>
    /// A coordinate that no drag reaches, so the first OnDrag is always treated as a change of
    /// tile.
    /// </summary>
    private static readonly (int X, int Y) s_Nowhere = (int.MaxValue, int.MaxValue);

    private (int X, int Y) m_LastMouseTileCoord;
    /// <summary>
    /// Which tile of the item is held, counted from Item.X and Item.Y.
    /// </summary>
    private (int X, int Y) m_SelectedOffsetCoord;
    private Vector2 m_SelectedOffset;
    /// <summary>
    /// The distance from the position of the pressed tile to the finger, used to judge tile
    /// changes. m_SelectedOffset is measured from the item's position instead and moves the
    /// picture.
    /// </summary>
    private Vector2 m_OffsetInTile;
    private Vector2 m_Pressed;
    private float m_EnabledEditTimer;
    /// <summary>
    /// Pairs each raise with one revert, since several paths put the item down.
    /// </summary>
    private bool m_IsRaised;
    private bool m_IsStillHeld;

    public MockItemEntity MockItemOwner => (MockItemEntity)Owner!;

    /// <summary>
    /// Items that are not editable can still be tapped outside edit mode, but not selected within
    /// it.
    /// </summary>
    public override bool IsInASelectableState => base.IsInASelectableState && (!Editor.EnabledEditMode || MockItemOwner.Info.Editable);
    /// <summary>
    /// An item must be selected first; a drag that begins on an unselected one does not move it.
    /// </summary>
    public override bool IsInADraggableState => base.IsInADraggableState && Editor.EnabledEditMode && IsSelectedStatus;
    public override bool IsInALongPressableState =>
        !Editor.EnabledEditMode
        && !MapMgr.Instance.isFriendMap
        && MockItemOwner.Info.Editable
        && FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.Edit);
    public override bool IsClearSeletedNumAfterDragOver => !Editor.EnabledEditMode;
    public override bool IsCanShowInfoBarPanel => !Editor.EnabledEditMode;

    private static OperateMgr Editor => OperateMgr.Instance;

    private MockItemCtrl Item => MockItemOwner.MockItemCtrl!;

    /// <summary>Draws the item above all others. In edit mode it stays there until it is put down, not only while it is dragged.</summary>
    public override void OnSortingToTop()
    {
        if (!Editor.EnabledEditMode)
        {
            base.OnSortingToTop();
        }
    }

    public override void OnSortingRevert()
    {
        if (!Editor.EnabledEditMode)
        {
            base.OnSortingRevert();
        }
    }

    /// <summary>Called when the player taps a free tile while this item is selected.</summary>
    public virtual void OnLandTapped(int x, int y)
    {
        // The draggable state already requires this item to be selected. With several selected, a
        // tapped tile moves nothing.
        if (Editor is not { EnabledEditMode: true, EnabledMultiSelect: false } || !IsInADraggableState)
        {
            return;
        }

        if (TileMgr.Instance.GetMetaTile(x, y, Item.W, Item.H) is not { } place)
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.NoRoomHere);
            return;
        }

        Item.OccupyAndMoveToTargetTileOnEditMode(place, isEdit: true);
        // The highlight is a separate entity that SetLoaclPos does not move, so it is sent to the
        // new place here.
        MockItemOwner.SetHighlightPos(place.Center.ToVector2());
        GameEntry.Sound.PlayUISound(SoundId.Put);
    }

    protected override void OnDisable()
    {
        // Both flags describe a touch or selection that ends here; left set, they would make the
        // next one skip its raise or its first tap.
        m_IsRaised = m_IsStillHeld = false;
        if (OperateMgr.HasInstance && Owner is MockItemEntity entity)
        {
            Editor.RemoveMultiSelectItem(entity);
        }

        base.OnDisable();
    }

    protected override void OnSelectStart(Vector2 worldPos, bool previousCanShowInfoBarPanel)
    {
        m_Pressed = worldPos;
        // Counting at the press makes OnSelectOver see 1 after the first tap and 2 after the
        // second, which is the double click. In edit mode PickUp counts instead.
        if (!Editor.EnabledEditMode)
        {
            m_SelectedNum++;
            Owner!.ShowHighlight(isShowToQuality: false, isForcedSetColor: false, default);
        }
    }

    protected override void OnSelectStartFinish()
    {
        // A house is lit only while it is pressed. What is selected in edit mode stays so.
        if (!Editor.EnabledEditMode && Owner is BuildItemEntity house)
        {
            house.HideHighlight(false);
        }
    }

    protected override void OnSelectOver(float selectTime)
    {
        if (m_IsStillHeld)
        {
            // The finger that selected the item is still down, so lifting it isn't another tap.
            m_IsStillHeld = false;
        }
        else if (Editor.EnabledEditMode)
        {
            PickUp();
        }
        else if (m_SelectedNum % 2 == 0)
        {
            HideSeletedInteractiveUI(true);
            Owner!.OnDoubleClick();
        }
        else
        {
            Owner!.CheckClickInteractiveShowUI();
            Owner.OnClick();
        }
    }

    protected override void OnDeSelect(bool isNeedHideInfoBar, bool isNeedSaveEdit)
    {
        if (!Editor.EnabledEditMode)
        {
            HideSeletedInteractiveUI(isNeedHideInfoBar);
            return;
        }

        // Must run before the item is left, because OnSortingRevert does nothing in edit mode.
        RestoreSorting();
        if (Editor.EnabledMultiSelect)
        {
            Editor.RemoveMultiSelectItem(MockItemOwner);
        }

        MockItemOwner.HideHighlight(false);
        MockItemOwner.HideEditUI();
        if (Editor.EnabledFoundation)
        {
            // The item is covered again only after its highlight and buttons are gone. PickUp does
            // the reverse.
            MockItemOwner.ShowFoundation();
        }

        // The step is cancelled when no save is wanted or when SaveEdit returns false. During
        // multi-selection and paving, deselecting one item neither saves nor cancels.
        if (Editor is { EnabledMultiSelect: false, EnabledPaving: false } && !(isNeedSaveEdit && Editor.SaveEdit(null)))
        {
            Editor.CancelEditStep();
        }
    }

    protected override void OnDragStart(Vector2 worldPos, Vector3 screenPos)
    {
        m_IsStillHeld = false;
        // The finger may be on the next tile already.
        var (x, y) = GameUtility.GetCoordByTilePos(m_Pressed);
        // For an item at (4, 7) pressed on tile (5, 7) this is (1, 0).
        m_SelectedOffsetCoord = (x - Item.X, y - Item.Y);
        // What is held by its foot comes where the finger is. All else goes as far as the finger does.
        bool isHeldByFoot = !Editor.EnabledMultiSelect && Item is { W: 1, H: 1 } && m_SelectedOffsetCoord == (0, 0);
        // Keeps the picture at the same distance from the finger, so that it does not jump when
        // the drag starts. It is zero only for a single 1x1 item pressed on its own tile.
        m_SelectedOffset = isHeldByFoot ? Vector2.Zero : m_Pressed - MockItemOwner.Node.LocalPosition.ToVector2();
        m_OffsetInTile = isHeldByFoot ? Vector2.Zero : m_Pressed - GameUtility.GetTileV2PosByCoord(x, y);
        m_LastMouseTileCoord = s_Nowhere;
        if (Editor.EnabledMultiSelect)
        {
            Editor.OnMultiSelectItemDragStart(m_Pressed);
        }
    }

    protected override void OnDrag(Vector2 worldPos, Vector3 screenPos)
    {
        if (Editor.EnabledMultiSelect)
        {
            Editor.SetMultiSelectItemLocalPos(worldPos);
        }
        else
        {
            MockItemOwner.SetLoaclPosV2(worldPos - m_SelectedOffset);
        }

        // Taking off the offset within the tile makes the item change tiles after a full tile of
        // movement, wherever in the tile it was pressed. With a held tile of (1, 0), a finger on
        // (8, 9) gives the anchor (7, 9).
        var (x, y) = GameUtility.GetCoordByTilePos(worldPos - m_OffsetInTile);
        (int X, int Y) anchor = (x - m_SelectedOffsetCoord.X, y - m_SelectedOffsetCoord.Y);
        // The picture follows the finger on every call, but the search for a place below is made
        // only when the anchor changes.
        if (anchor == m_LastMouseTileCoord)
        {
            return;
        }

        m_LastMouseTileCoord = anchor;
        if (Editor.EnabledMultiSelect)
        {
            Editor.OnMultiSelectItemDrag(worldPos - m_OffsetInTile);
            return;
        }

        // Occupied tiles are accepted, so the item may lie over others while it is dragged.
        var target = TileMgr.Instance.GetNearbyMetaTile(
            anchor.X,
            anchor.Y,
            Item.W,
            Item.H,
            -1,
            Item.W,
            Item.H,
            allowOccupiedTile: true,
            isFindNearest: true
        );
        if (Editor.EnabledMerge)
        {
            // Called before the null check, so that it also learns when there is no target.
            MockItemOwner.OnUpdateDrag(target, isNeedCheck: true);
        }

        if (target == null)
        {
            return;
        }

        // With merging on, the drag does not take tiles as it goes; PushAside takes the target at
        // the end.
        if (!Editor.EnabledMerge)
        {
            Item.OccupyMetaTileOnEditMode(target, isEdit: true);
        }

        MockItemOwner.SetHighlightPos(target.Center.ToVector2());
    }

    protected override void OnDragOver(Vector2 worldPos)
    {
        if (Editor.EnabledMultiSelect)
        {
            Editor.OnMultiSelectItemDragOver();
        }
        else if (Editor.EnabledMerge)
        {
            if (TryMerge())
            {
                // TryMerge has already cleared the selection, so neither the sound nor the new
                // count below applies.
                return;
            }

            PushAside();
        }
        else
        {
            MockItemOwner.BackToMetaTile();
        }

        GameEntry.Sound.PlayUISound(SoundId.Put);
        // A count of 1 marks the item as still selected, so the next tap does not pick it up
        // again. Outside edit mode counting starts afresh.
        m_SelectedNum = Editor.EnabledEditMode ? 1 : 0;
    }

    protected override void OnDragCanceled(Vector2 worldPos)
    {
        if (Editor.EnabledMerge)
        {
            MockItemOwner.ClearOverlapPushItemList();
            MockItemOwner.CancelDrag();
        }
        else
        {
            // Without merging, a cancelled drag ends like a finished one: the item stays on the
            // last tile it took.
            OnDragOver(worldPos);
        }
    }

    protected override void OnLongPressStart()
    {
        m_EnabledEditTimer = 0;
        MockItemOwner.ShowUIProgressMeterEnabledEdit();
    }

    protected override void OnLongPress()
    {
        m_EnabledEditTimer += Clock.Delta;
        // The meter gets a fraction: 0.2 seconds of holding give 0.2 / 0.5 = 0.4. On the last call
        // it can pass 1.
        MockItemOwner.RefreshUIProgressMeterEnabledEdit(m_EnabledEditTimer / c_HoldSeconds);
        if (m_EnabledEditTimer < c_HoldSeconds)
        {
            return;
        }

        // Removes the highlight of the normal mode first, because ShowHighlight in edit mode
        // returns early while a highlight id is set.
        MockItemOwner.HideHighlight(false);
        var mover = GameEntry.GameEntityMoverManager;
        mover.MockLongPressOver();
        Editor.SetQuickEditEnabled(enabled: true, fireEvent: true);
        // The flag for the held finger is set only after this call; set earlier, it would swallow
        // an OnSelectOver that the selection leads to.
        mover.Select(this, m_EnabledEditTimer);
        // The finger is still down, and can drag the item at once.
        m_IsStillHeld = true;
        mover.ToMockSelectState(this);
        GameEntry.UI.OpenUIForm(UIFormId.OperateMapEditorForm);
        GameEntry.CameraManager.ToIdelState();
    }

    protected override void OnLongPressOver() => MockItemOwner.HideUIProgressMeterEnabledEdit();

    private void PickUp()
    {
        // Only the first tap passes. Later taps on the selected item just raise the count, until
        // ClearSeletedNum lets it be picked up anew.
        if (m_SelectedNum++ != 0)
        {
            return;
        }

        // The && binds first: quick storage takes in any item, while dismantling leaves out
        // houses, which go on to be selected.
        if (Editor.EnabledQuickStorage || Editor.IsDismantling && Item is not BuildItemCtrl)
        {
            // After a refusal for lack of room, the next tap may try again.
            ClearSeletedNum();
            Editor.ItemStorage(Item);
        }
        else
        {
            BringToFront();
            // AddMultiSelectItem can refuse. The raise and the count are then taken back, as
            // though the tap had not happened.
            if (Editor.EnabledMultiSelect && !Editor.AddMultiSelectItem(MockItemOwner))
            {
                RestoreSorting();
                ClearSeletedNum();
                return;
            }

            MockItemOwner.PlayTapped();
            MockItemOwner.ShowHighlight(isShowToQuality: false, isForcedSetColor: false, default);
            if (!Editor.EnabledMultiSelect)
            {
                MockItemOwner.ShowEditUI();
            }

            if (Editor.EnabledFoundation)
            {
                MockItemOwner.HideFoundation();
            }
        }

        // Reached after storing as well as after selecting, but not after a refused
        // multi-selection.
        Editor.SelectedStorageItem = null;
    }

    // The server can merge only items whose places it knows.
    private bool TryMerge()
    {
        MockItemOwner.ClearOverlapPushItemList();
        // Saving is tried only if there are enough partners. Either failure returns false, and
        // OnDragOver then pushes the occupants aside.
        if (!Item.EnoughMergePartners() || !Editor.SaveEdit(Item.NotifyServerItemMergePrepare))
        {
            return false;
        }

        // The item is put down by hand here, in the same way as in OnDeSelect but without its save
        // or cancel.
        RestoreSorting();
        MockItemOwner.HideEditUI();
        MockItemOwner.HideHighlight(false);
        ClearSeletedNum();
        return true;
    }

    private void PushAside()
    {
        var item = Item;
        item.ClearMergePartners(false);
        // The target must be occupied before BackToMetaTile, which brings the picture to the
        // item's tile. The highlight then goes to that tile, which has to exist.
        item.TryOccupyMetaTileByPushingOccupants(item.TargetMetaTile);
        MockItemOwner.BackToMetaTile();
        MockItemOwner.SetHighlightPos(item.MetaTile!.Center.ToVector2());
    }

    private void BringToFront()
    {
        if (!m_IsRaised)
        {
            m_IsRaised = true;
            // Calls the base directly, because this class's own override does nothing in edit
            // mode.
            base.OnSortingToTop();
        }
    }

    private void RestoreSorting()
    {
        if (m_IsRaised)
        {
            m_IsRaised = false;
            base.OnSortingRevert();
        }
    }
}

/// <summary>Handles touches on a decoration, which shows its description when it is tapped.</summary>
public sealed class DecorateItemEntityIntreractive : MockItemEntityInteractive
{
    public override void OnLandTapped(int x, int y)
    {
        if (OperateMgr.Instance.EnabledEditMode)
        {
            base.OnLandTapped(x, y);
        }
        else
        {
            // Outside edit mode, a tap on free land closes what the decoration's tap has opened.
            HideSeletedInteractiveUI(true);
        }
    }

    protected override void OnSelectStart(Vector2 worldPos, bool previousCanShowInfoBarPanel)
    {
        base.OnSelectStart(worldPos, previousCanShowInfoBarPanel);
        if (!OperateMgr.Instance.EnabledEditMode)
        {
            ShowInfoBar(Owner!, previousCanShowInfoBarPanel);
        }
    }

    protected override void OnDeSelect(bool isNeedHideInfoBar, bool isNeedSaveEdit)
    {
        base.OnDeSelect(isNeedHideInfoBar, isNeedSaveEdit);
        // The base method closes this only outside edit mode; a decoration needs it closed in both
        // modes.
        HideSeletedInteractiveUI(isNeedHideInfoBar);
    }
}
