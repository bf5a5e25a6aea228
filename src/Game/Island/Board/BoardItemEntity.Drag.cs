namespace Vantry.Game;

// What a dragged item shows: where it would be dropped, and what would happen there.
public abstract partial class BoardItemEntity
{
    private const int c_MinShownMergeCount = 5;
    private const int c_HighlightPriority = 90;
    private const float c_PushSeconds = 0.2f;
    private static readonly Vector2 s_PushedAside = new(-2, 0);
    private static readonly SKColor s_UnmergeableColor = new(140, 140, 140);
    private static readonly SKColor s_MergeableColor = new(212, 255, 183);

    private readonly List<BoardItemEntity> m_OverlapPushItemList = [];
    private readonly EntityWidget<UINumberEntity> m_UINumber_Merge = new();

    protected int m_HighlightEntityId { get; set; }
    protected HighlightEntity? m_HighlightEntity { get; set; }

    /// <summary>The equal items that are highlighted during the drag, because they could merge with this one.</summary>
    protected List<BoardItemEntity> m_HighlightMergableItems { get; } = [];

    /// <summary>Whether the place under the dragged item has something into which it can be put.</summary>
    public virtual bool HasReceiver => false;

    private SKColor HighlightColor => Ctrl.IsLock || !ItemDef.Mergable ? s_UnmergeableColor : s_MergeableColor;

    /// <summary>Called when the dragged item is over another place.</summary>
    public virtual void OnUpdateDrag(MetaTile? newTargetTile, bool isNeedCheck)
    {
        if (newTargetTile == null)
        {
            ClearOverlapPushItemList();
            return;
        }

        var ctrl = Ctrl;
        if (ctrl.TargetMetaTile == null)
        {
            Log.Error("在 UpdateDragOrClickTargetTile() 方法中，m_TargetMetaTile为空");
            return;
        }

        if (!newTargetTile.Equals(ctrl.TargetMetaTile))
        {
            SetDropTarget(newTargetTile.Equals(ctrl.MetaTile) ? ctrl.MetaTile : newTargetTile, isNeedCheck);
        }
    }

    /// <summary>Called when the dragged item is over an equal one with which it can merge from its own place.</summary>
    internal void OnHeldOverNeighbour() => SetDropTarget(Ctrl.MetaTile!, isNeedCheck: true);

    /// <summary>Moves the item to a tapped place, or puts it into what stands there.</summary>
    internal void MoveToTarget(MetaTile target)
    {
        if (TrySetReceiver(target))
        {
            PutIntoReceiver();
        }
        else
        {
            Ctrl.ClickTargetTile(target);
        }
    }

    /// <summary>The place under the finger that waits for this item.</summary>
    public virtual (int X, int Y)? FindReceiver(Vector2 finger) => null;

    /// <summary>Puts the item into what waits for it.</summary>
    public virtual void PutIntoReceiver() => BackToMetaTile();

    /// <summary>Ends the drag without an effect: the item returns to its tiles.</summary>
    public void CancelDrag()
    {
        ClearReceiver();
        Ctrl.ClearMergePartners(false);
        BackToMetaTile();
    }

    /// <summary>Leans towards the place where this item would merge with the dragged one.</summary>
    public virtual void AddVisualsAsAMergePartner(BoardItem requestor, MetaTile? targetMetaTile)
    {
        if ((targetMetaTile ?? requestor.MetaTile) is { } place)
        {
            AnimComponent.PlayPreMergeAnim((place.Center - Node.LocalPosition).ToVector2());
        }
    }

    public virtual void ShowHighlight(bool isShowToQuality, bool isForcedSetColor, SKColor forcedColor)
    {
        if (m_HighlightEntityId != 0)
        {
            return;
        }

        m_HighlightEntityId = GameEntry.Entity.GenerateSerialId();
        var color =
            isForcedSetColor ? forcedColor
            : isShowToQuality && HighlightColor == s_MergeableColor ? UIExtension.GetQualityColor((int)ItemDef.Quality)
            : HighlightColor;
        GameEntry.Entity.ShowEntity<HighlightEntity>(
            $"Tile/TileViewGrid{Ctrl.W}x{Ctrl.H}Entity",
            "Tile",
            c_HighlightPriority,
            new HighlightEntityData(m_HighlightEntityId, Node.LocalPosition)
            {
                Color = color,
                OnShow = highlight => m_HighlightEntity = highlight,
            }
        );
    }

    public virtual void RefreshHighlight() => SetHighlightColor(HighlightColor);

    public virtual void HideHighlight(bool isShutdown)
    {
        GameEntry.Entity.TryHideEntity(m_HighlightEntityId, null, isShutdown);
        m_HighlightEntityId = 0;
        m_HighlightEntity = null;
    }

    public void SetHighlightColor(SKColor color) => m_HighlightEntity?.SetColor(color);

    public virtual void SetHighlightPos(Vector2 pos) => m_HighlightEntity?.MoveTo(pos);

    /// <summary>Highlights all items with which this one could merge.</summary>
    public virtual void ShowMergableItemHighlight()
    {
        if (!ItemDef.Mergable)
        {
            return;
        }

        foreach (var item in Ctrl.GetMergeableItems())
        {
            if (item is { IsLock: false, Entity: { AvailableForGeneralUse: true } entity })
            {
                entity.ShowHighlight(isShowToQuality: false, isForcedSetColor: false, default);
                m_HighlightMergableItems.Add(entity);
            }
        }
    }

    public void HideMergableItemHighlight(bool isShutdown)
    {
        m_HighlightMergableItems.ForEach(item => item.HideHighlight(isShutdown));
        m_HighlightMergableItems.Clear();
    }

    /// <param name="num">The number of items that would merge, including this one.</param>
    public void ShowMergerNumberUI(int num)
    {
        if (num < c_MinShownMergeCount || !SettingManager.Instance.Merger_NumSetting)
        {
            HideMergerNumberUI();
            return;
        }

        if (m_UINumber_Merge.Entity is { } label)
        {
            label.UpdateCount(num);
        }
        else if ((Ctrl.TargetMetaTile ?? Ctrl.MetaTile) is { } anchor)
        {
            m_UINumber_Merge.Show(
                "EntityUI/UINumber_Merge",
                id => new UINumberEntityData(id, anchor.TopPoint, Vector2.Zero, SortingLayers.Default, 1) { Number = num }
            );
        }
    }

    public void HideMergerNumberUI() => m_UINumber_Merge.Hide();

    /// <summary>Shifts the items under the dragged one aside, and moves back those that no longer are.</summary>
    public void UpdateOverlapPushItemList()
    {
        var occupants = Ctrl.TargetMetaTile!.GetOccupants();
        for (int i = m_OverlapPushItemList.Count - 1; i >= 0; i--)
        {
            if (m_OverlapPushItemList[i].Ctrl is not { } pushed || !occupants.Contains(pushed))
            {
                RemoveFromOverlapPushItemList(i);
            }
        }

        m_OverlapPushItemList.AddRange(
            occupants
                .Select(static item => item.Entity)
                .OfType<BoardItemEntity>()
                .Where(entity => entity != this && !m_OverlapPushItemList.Contains(entity))
        );

        PushOverlapPushItem();
    }

    public void PushOverlapPushItem()
    {
        foreach (var entity in m_OverlapPushItemList.Where(static entity => entity.Available))
        {
            entity.AnimComponent.PlayPushItemAnim(s_PushedAside);
        }
    }

    public void RemoveFromOverlapPushItemList(int index)
    {
        var entity = m_OverlapPushItemList[index];
        m_OverlapPushItemList.RemoveAt(index);
        if (entity.Available)
        {
            entity.AnimComponent.ReformedAnim(c_PushSeconds);
        }
    }

    public void ClearOverlapPushItemList()
    {
        for (int i = m_OverlapPushItemList.Count - 1; i >= 0; i--)
        {
            RemoveFromOverlapPushItemList(i);
        }
    }

    /// <summary>Whether something at a place can take the item in. If so, it shows that.</summary>
    protected virtual bool TrySetReceiver(MetaTile target) => false;

    protected virtual void ClearReceiver() { }

    private void SetDropTarget(MetaTile target, bool isNeedCheck)
    {
        var ctrl = Ctrl;
        ctrl.SetTargetMetaTile(target);
        ctrl.ClearMergePartners(false);
        ClearReceiver();
        if (isNeedCheck && !TrySetReceiver(target) && UpdateMergePartners(target))
        {
            UpdateOverlapPushItemList();
        }
        else
        {
            ClearOverlapPushItemList();
        }

        if (ctrl.EnoughMergePartners())
        {
            ctrl.AddVisualsToPotentialMergePartners();
        }
        else
        {
            ctrl.ClearMergePartners(false);
        }
    }

    // Returns whether items under the dragged one would be pushed aside by a drop.
    private bool UpdateMergePartners(MetaTile target)
    {
        var ctrl = Ctrl;
        if (target.CanBeOccupiedBy(ctrl))
        {
            ctrl.CheckForMergePartners();
            return false;
        }

        if (target.CanBeOverlapOccupiedBy(ctrl))
        {
            ctrl.CheckForMergePartners();
            if (ctrl.EnoughMergePartners())
            {
                return false;
            }

            ctrl.ClearMergePartners(false);
            return true;
        }

        if (target.OccupantsCanBePushedOutAndOccupiedBy(ctrl))
        {
            ctrl.CheckForMergePartners();
            return true;
        }

        return false;
    }
}
