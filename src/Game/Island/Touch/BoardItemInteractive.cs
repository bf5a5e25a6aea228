namespace Vantry.Game;

/// <summary>The touch input of an item that can merge: taps use it, a drag moves it or merges it with equal ones.</summary>
public class BoardItemInteractive : ItemEntityInteractive
{
    private static readonly (int X, int Y) s_Nowhere = (int.MaxValue, int.MaxValue);

    private (int X, int Y) m_SelectedOffsetCoord;
    private Vector2 m_SelectedOffset;
    private bool m_IsUsed;

    /// <summary>The tile that was touched when the item was selected, and the lower left tile of the item during a drag.</summary>
    protected (int X, int Y) m_SelectedCoord { get; private set; }
    protected (int X, int Y) m_LastMouseTileCoord { get; private set; }

    /// <summary>Moves the selected item to a tile, and ends the selection.</summary>
    internal void MoveSelectedTo((int X, int Y) coord)
    {
        if (m_IsUsed || Owner is not { IsInADraggableState: true, Ctrl: var item })
        {
            HideSeletedInteractiveUI(true);
            return;
        }

        if (item.Board.GetMetaTile(coord.X, coord.Y, item.W, item.H) is { } target)
        {
            HideSeletedInteractiveUI(true);
            Owner.MoveToTarget(target);
        }
    }

    /// <summary>
    /// Called when the item has given something. The next tap may be meant to get more of it, so it doesn't move the item.
    /// </summary>
    internal void OnUsed() => m_IsUsed = true;

    protected override void OnSelectStart(Vector2 worldPos, bool previousCanShowInfoBarPanel)
    {
        m_IsUsed = false;
        m_SelectedNum++;
        m_SelectedCoord = GameUtility.GetCoordByTilePos(worldPos);
        var item = Owner!.Ctrl;
        bool isSmall = item is { W: 1, H: 1 };
        m_SelectedOffset = isSmall ? Vector2.Zero : worldPos - Owner.Node.LocalPosition.ToVector2();
        m_SelectedOffsetCoord = isSmall ? (0, 0) : (m_SelectedCoord.X - item.X, m_SelectedCoord.Y - item.Y);
        Owner.ShowHighlight(isShowToQuality: false, isForcedSetColor: false, default);
        ShowInfoBar(Owner, previousCanShowInfoBarPanel);
    }

    protected override void OnSelectOver(float selectTime)
    {
        if ((m_SelectedNum - m_IgnoreSelectNum) % 2 == 0)
        {
            OnSecondTap();
            return;
        }

        Owner!.OnClick();

        // The tap may have used the item up.
        if (Owner.Available)
        {
            OnFirstTap();
            Owner.CheckClickInteractiveShowUI();
            Owner.PlayTapped();
        }
    }

    protected virtual void OnFirstTap() { }

    protected virtual void OnSecondTap() => Owner!.OnDoubleClick();

    protected override void OnDeSelect(bool isNeedHideInfoBar, bool isNeedSaveEdit) => HideSeletedInteractiveUI(isNeedHideInfoBar);

    protected override void OnDragStart(Vector2 worldPos, Vector3 screenPos)
    {
        // The info bar could cover the place to which the item is carried.
        HideInfoBar();
        Owner!.ShowMergableItemHighlight();
        m_LastMouseTileCoord = s_Nowhere;
    }

    protected override void OnDrag(Vector2 worldPos, Vector3 screenPos)
    {
        Owner!.SetLoaclPosV2(worldPos - m_SelectedOffset);
        var (x, y) = GameUtility.GetCoordByTilePos(worldPos);
        (int X, int Y) anchor = (x - m_SelectedOffsetCoord.X, y - m_SelectedOffsetCoord.Y);
        var item = Owner.Ctrl;

        // Tall items cover the tile behind them. A finger over the upper half of one is meant for it, if it takes this item in or can merge
        // with it.
        if (Owner.FindReceiver(worldPos) is { } awaiting)
        {
            anchor = awaiting;
        }
        else if (
            Picking.FindEqual(item, worldPos) is { } equal
            && !item.MergesIfHeldAt(anchor)
            && (item.MergesIfHeldAt((equal.X, equal.Y)) || IsDead(anchor) && IsDead((equal.X, equal.Y)))
        )
        {
            anchor = (equal.X, equal.Y);
        }

        bool IsDead((int X, int Y) coord) => item.Board.GetTile(coord.X, coord.Y)?.Dead == true;

        anchor = FindMeantPlace(anchor);
        if (!CanBeHeldAt(anchor) || anchor == m_LastMouseTileCoord)
        {
            return;
        }

        m_LastMouseTileCoord = anchor;
        var held = item.Board.GetNearbyMetaTile(anchor.X, anchor.Y, 1, 1, -1, item.W, item.H, allowOccupiedTile: true, isFindNearest: true);
        var target = held == null ? null : item.FindDropBesideDead(anchor) ?? item.GetDropPlace(held);
        if (target?.Equals(item.MetaTile) == true && item.MergesWith(item.Board.GetMetaTile(anchor.X, anchor.Y, item.W, item.H)))
        {
            Owner.OnHeldOverNeighbour();
        }
        else
        {
            Owner.OnUpdateDrag(target, isNeedCheck: true);
        }

        if (target is { Dead: false })
        {
            Owner.SetHighlightPos(target.Center.ToVector2());
        }
    }

    protected override void OnDragOver(Vector2 worldPos)
    {
        if (Owner?.Ctrl is not { } item)
        {
            return;
        }

        EndDrag(Owner);
        OnDrop();
        if (Owner.HasReceiver)
        {
            Owner.PutIntoReceiver();
        }
        // The item may have been used up, or have merged elsewhere, during the drag.
        else if (item.EnoughMergePartners() && Owner.IsInADraggableState)
        {
            item.NotifyServerItemMergePrepare();
        }
        else if (item.TargetMetaTile is { } target && !target.Equals(item.MetaTile) && target.OccupantsCanBePushedOutAndOccupiedBy(item))
        {
            item.TryOccupyMetaTileByPushingOccupantsOtherwiseReturnToOrigin(target);
        }
        else
        {
            Owner.BackToMetaTile();
        }
    }

    protected override void OnDragCanceled(Vector2 worldPos)
    {
        if (Owner is { Ctrl: not null })
        {
            EndDrag(Owner);
            Owner.CancelDrag();
        }
    }

    /// <summary>Whether the item may be dragged to this place. A guide can restrict it to others.</summary>
    protected virtual bool CanBeHeldAt((int X, int Y) coord) => true;

    /// <summary>Where an item that is held here is dropped. A guide can lead it to the place that it shows.</summary>
    protected virtual (int X, int Y) FindMeantPlace((int X, int Y) coord) => coord;

    protected virtual void OnDrop() { }

    private void EndDrag(BoardItemEntity item)
    {
        item.EndClickInteractiveShowUI(false);
        item.HideHighlight(false);
        item.HideMergableItemHighlight(false);
        HideInfoBar();
        item.ClearOverlapPushItemList();
    }
}
