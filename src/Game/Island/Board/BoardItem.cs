namespace Vantry.Game;

/// <summary>An item on a board: its tiles, its moves, the entity that shows it, and its part in merges.</summary>
public abstract partial class BoardItem
{
    private BoardItemEntity? m_Entity;

    public abstract string ItemId { get; }
    public abstract IItemRow ItemDef { get; }

    /// <summary>What other items must have in common with this one to merge: see <see cref="MergeRules.KindOf"/>.</summary>
    public virtual int MergeKind => ItemDef.ID;

    public virtual int W => ItemDef.W;
    public virtual int H => ItemDef.H;
    public virtual bool IsFlip => false;

    /// <summary>Whether the item is locked, so that it can't be used.</summary>
    public virtual bool IsLock => false;

    /// <summary>Whether the item can never be moved.</summary>
    public virtual bool IsUnmovable => false;

    /// <summary>Whether the player can drag the item, or push it aside.</summary>
    public virtual bool IsInADraggableState => m_Entity?.IsInADraggableState == true;

    /// <summary>Whether the item is on the map. Replies and events may still refer to it afterwards.</summary>
    public bool Available { get; private set; }

    /// <summary>The position and the scale with which the item appears.</summary>
    public virtual Vector3 Pos { get; set; }
    public virtual Vector3 Scale { get; set; } = Vector3.One;

    /// <summary>The lower left tile of the item; <see cref="int.MaxValue"/> while it has no place.</summary>
    public int X => MetaTile?.CoordXLowerLeft ?? int.MaxValue;
    public int Y => MetaTile?.CoordYLowerLeft ?? int.MaxValue;
    public MetaTile? MetaTile { get; private set; }

    /// <summary>The place where the item would be dropped now.</summary>
    public MetaTile? TargetMetaTile { get; private set; }

    public Board Board => Merging.Board;

    /// <summary>The merges of the board on which the item stands.</summary>
    protected abstract Merging Merging { get; }

    public void SetMetaTile(MetaTile metaTile) => MetaTile = metaTile;

    public void SetTargetMetaTile(MetaTile metaTile) => TargetMetaTile = metaTile;

    public void SetNullMetaTile() => MetaTile = null;

    public virtual void OccupyMetaTile(MetaTile newMetaTile)
    {
        if (newMetaTile.Tiles.All(tile => tile.Occupant == this))
        {
            TargetMetaTile = newMetaTile;
            return;
        }

        VacateMetaTile();
        MetaTile = newMetaTile;
        TargetMetaTile = newMetaTile;
        newMetaTile.OccupyTile(this);
        Entity?.SetLoaclPosZ(newMetaTile.Center.Z);
        OnPlaced();
    }

    public void VacateMetaTile()
    {
        if (MetaTile == TargetMetaTile)
        {
            TargetMetaTile = null;
        }

        MetaTile?.Vacate(this);
        MetaTile = null;
    }

    /// <summary>Moves the item to a place, and lets its entity glide there.</summary>
    public void OccupyAndMoveToTargetTile(int x, int y)
    {
        if (Board.GetMetaTile(x, y, W, H) is not { } metaTile)
        {
            Log.Error($"目标位置[{x},{y}]放不下物品 {ItemDef.Name} ");
            return;
        }

        OccupyMetaTile(metaTile);
        Entity?.BackToMetaTile();
    }

    /// <summary>Moves the item to a place that the player has tapped, if it is free.</summary>
    public void ClickTargetTile(MetaTile? metaTile)
    {
        if (metaTile == null)
        {
            return;
        }

        TargetMetaTile = metaTile;
        if (!metaTile.CanBeOccupiedBy(this))
        {
            return;
        }

        if (metaTile.Equals(MetaTile))
        {
            Entity?.BackToMetaTile();
        }
        else
        {
            NotifyServerItemMove(metaTile);
        }
    }

    /// <summary>Moves the item to a place if everything there can be pushed aside.</summary>
    public virtual bool TryOccupyMetaTileByPushingOccupants(MetaTile? metaTile)
    {
        if (metaTile?.OccupantsCanBePushedOutAndOccupiedBy(this) != true)
        {
            return false;
        }

        NotifyServerItemMove(metaTile);
        return true;
    }

    public void TryOccupyMetaTileByPushingOccupantsOtherwiseReturnToOrigin(MetaTile? metaTile)
    {
        if (!TryOccupyMetaTileByPushingOccupants(metaTile))
        {
            Entity?.BackToMetaTile();
        }
    }

    /// <summary>Moves the item at once, pushes others aside, and tells the server.</summary>
    public virtual void NotifyServerItemMove(MetaTile? newMetaTile)
    {
        if (newMetaTile == null || MetaTile is not { } origin)
        {
            return;
        }

        // Items that are pushed aside may take the place that this one leaves.
        origin.Vacate(this);
        var pushed = PushOccupants(newMetaTile);
        MetaTile = null;
        OccupyMetaTile(newMetaTile);
        Entity?.BackToMetaTile();
        GameEntry.Sound.PlayUISound(pushed.Count > 0 ? SoundId.Push : SoundId.Put);
        SendMove(origin, newMetaTile, pushed);
    }

    /// <summary>Removes the item from its map, with everything that refers to it there.</summary>
    public void Release()
    {
        if (Available)
        {
            Clear();
        }
    }

    /// <summary>Call it when the item has come to the map.</summary>
    protected void MarkAvailable() => Available = true;

    protected virtual void Clear()
    {
        Available = false;
        HideEntity();
        m_MergeRequestor?.RemoveMergePartner(this);
        ClearMergePartners(true);
        OnClick = null;
        OnEntityShow = null;
        OnEntityHide = null;
        IsMerging = false;
        VacateMetaTile();
    }

    /// <summary>Called when the item has got another place.</summary>
    protected virtual void OnPlaced() { }

    /// <summary>Takes an item without a place off the board. The server returns it in a bubble.</summary>
    protected abstract void Leave();

    protected abstract void SendMove(MetaTile from, MetaTile to, IReadOnlyList<Pushed> pushed);

    // All items leave their places first, because one may move to where another one stood.
    private List<Pushed> PushOccupants(MetaTile target)
    {
        (BoardItem Item, MetaTile Place)[] occupants =
        [
            .. target.GetOccupants().Where(item => item != this).Select(static item => (item, item.MetaTile!)),
        ];
        List<Pushed> pushed = [];
        target.SubscribeMetaTile();
        foreach (var (item, _) in occupants)
        {
            item.VacateMetaTile();
        }

        foreach (var (item, place) in occupants)
        {
            var free = Board.GetNearbyEmptyMetaTile(target, -1, item.W, item.H);
            if (free != null)
            {
                item.OccupyMetaTile(free);
                item.Entity?.BackToMetaTile();
            }
            else
            {
                item.Leave();
            }

            pushed.Add(new Pushed(item, place, free));
        }

        target.UnsubscribeMetaTile();
        return pushed;
    }
}

/// <summary>An item that was pushed aside.</summary>
/// <param name="Item">The item.</param>
/// <param name="From">Its place before.</param>
/// <param name="To">Its new place; null if none was free.</param>
public sealed record Pushed(BoardItem Item, MetaTile From, MetaTile? To);
