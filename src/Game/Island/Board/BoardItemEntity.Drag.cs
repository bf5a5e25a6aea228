namespace Vantry.Game;

// In the player's hand: where it would come down, and what would come of it.
public abstract partial class BoardItemEntity
{
    private const int c_ShownNumber = 5, c_HighlightPriority = 90;
    private const float c_PushTime = 0.2f;
    private static readonly Vector2 s_PushedAside = new(-2, 0);
    private static readonly SKColor s_Barred = new(140, 140, 140), s_Free = new(212, 255, 183);

    private readonly List<BoardItemEntity> m_OverlapPushItemList = [];
    private readonly EntityWidget<UINumberEntity> m_UINumber_Merge = new();

    protected int m_HighlightEntityId { get; set; }
    protected HighlightEntity? m_HighlightEntity { get; set; }

    /// <summary>Its like, while they show that they could merge with it.</summary>
    protected List<BoardItemEntity> m_HighlightMergableItems { get; } = [];

    /// <summary>Something where it is held waits for it: a drop would put it in.</summary>
    public virtual bool IsAwaited => false;

    private SKColor HighlightColor => Ctrl.IsLock || !ItemDef.Mergable ? s_Barred : s_Free;

    /// <summary>It is held over other tiles.</summary>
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
        if (newTargetTile.Equals(ctrl.TargetMetaTile))
        {
            return;
        }
        var target = newTargetTile.Equals(ctrl.MetaTile) ? ctrl.MetaTile : newTargetTile;
        ctrl.SetTargetMetaTile(target);
        ctrl.ClearMergePartners(false);
        StopAwaiting();
        if (isNeedCheck && !TryBeAwaited(target) && FindPartners(target))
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

    /// <summary>The player tapped another place: it goes there, or into what waits for it there.</summary>
    public void GoTo(MetaTile target)
    {
        if (TryBeAwaited(target))
        {
            PutIntoAwaiting();
        }
        else
        {
            Ctrl.ClickTargetTile(target);
        }
    }

    /// <summary>It was put onto what waits for it.</summary>
    public virtual void PutIntoAwaiting() => BackToMetaTile();

    /// <summary>Back to its tiles, and nobody there waits for it any more.</summary>
    public void GiveDragUp()
    {
        StopAwaiting();
        Ctrl.ClearMergePartners(false);
        BackToMetaTile();
    }

    /// <summary>It would merge where the requestor is held: it leans towards that place.</summary>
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
        var color = isForcedSetColor ? forcedColor
            : isShowToQuality && HighlightColor == s_Free ? UIExtension.GetQualityColor((int)ItemDef.Quality)
            : HighlightColor;
        GameEntry.Entity.ShowEntity<HighlightEntity>($"Tile/TileViewGrid{Ctrl.W}x{Ctrl.H}Entity", "Tile", c_HighlightPriority,
            new HighlightEntityData(m_HighlightEntityId, Node.LocalPosition)
            {
                Color = color, OnShow = highlight => m_HighlightEntity = highlight
            });
    }

    public virtual void RefreshHighlight() => SetHighlightColor(HighlightColor);

    public virtual void HideHighlight(bool isShutdown)
    {
        GameEntry.Entity.TryHideEntity(m_HighlightEntityId, null, isShutdown);
        (m_HighlightEntityId, m_HighlightEntity) = (0, null);
    }

    public void SetHighlightColor(SKColor color) => m_HighlightEntity?.SetColor(color);

    public virtual void SetHighlightPos(Vector2 pos) => m_HighlightEntity?.MoveTo(pos);

    /// <summary>Everything of its kind shows where it stands.</summary>
    public virtual void ShowMergableItemHighlight()
    {
        if (!ItemDef.Mergable)
        {
            return;
        }
        foreach (var item in Ctrl.Board.GetItems(ItemDef.ID))
        {
            if (item is { IsLock: false, Entity: { AvailableForGeneralUse: true } entity } && entity != this)
            {
                entity.ShowHighlight(false, false, default);
                m_HighlightMergableItems.Add(entity);
            }
        }
    }

    public void HideMergableItemHighlight(bool isShutdown)
    {
        m_HighlightMergableItems.ForEach(item => item.HideHighlight(isShutdown));
        m_HighlightMergableItems.Clear();
    }

    /// <param name="num">All that would merge, itself too.</param>
    public void ShowMergerNumberUI(int num)
    {
        if (num < c_ShownNumber || !SettingManager.Instance.Merger_NumSetting)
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
            m_UINumber_Merge.Show("EntityUI/UINumber_Merge",
                id => new UINumberEntityData(id, anchor.TopPoint, Vector2.Zero, SortingLayers.Default, 1) { Number = num });
        }
    }

    public void HideMergerNumberUI() => m_UINumber_Merge.Hide();

    /// <summary>Whatever stands where it is held slides aside; what no longer does slides back.</summary>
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
        m_OverlapPushItemList.AddRange(occupants.Select(static item => item.Entity).OfType<BoardItemEntity>()
            .Where(entity => entity != this && !m_OverlapPushItemList.Contains(entity)));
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
            entity.AnimComponent.ReformedAnim(c_PushTime);
        }
    }

    public void ClearOverlapPushItemList()
    {
        for (int i = m_OverlapPushItemList.Count - 1; i >= 0; i--)
        {
            RemoveFromOverlapPushItemList(i);
        }
    }

    /// <summary>Looks there for something that waits for it.</summary>
    protected virtual bool TryBeAwaited(MetaTile target) => false;

    protected virtual void StopAwaiting()
    {
    }

    // Whether a drop would push aside what stands there.
    private bool FindPartners(MetaTile target)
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
