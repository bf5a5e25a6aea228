namespace Vantry.Game;

/// <summary>One thing on a board: the tiles it stands on, how it gets to others, what shows it, and its part in a merge.</summary>
public abstract partial class BoardItem
{
    private BoardItemEntity? m_Entity;

    public abstract string ItemId { get; }
    public abstract IItemRow ItemDef { get; }
    public virtual int W => ItemDef.W;
    public virtual int H => ItemDef.H;
    public virtual bool IsFlip => false;

    /// <summary>Nobody may touch it.</summary>
    public virtual bool IsLock => false;

    /// <summary>It stays where it is, whatever comes.</summary>
    public virtual bool IsUnmovable => false;

    /// <summary>The player could take it, or push it aside.</summary>
    public virtual bool IsInADraggableState => m_Entity?.IsInADraggableState == true;

    /// <summary>Until it leaves the map. Replies and events may still hold it after that.</summary>
    public bool Available { get; private set; }

    /// <summary>Where it is first seen, and how large.</summary>
    public virtual Vector3 Pos { get; set; }
    public virtual Vector3 Scale { get; set; } = Vector3.One;

    /// <summary>The lower left of its tiles; the largest number while it has none.</summary>
    public int X => MetaTile?.CoordXLowerLeft ?? int.MaxValue;
    public int Y => MetaTile?.CoordYLowerLeft ?? int.MaxValue;
    public MetaTile? MetaTile { get; private set; }

    /// <summary>Where it would come down now.</summary>
    public MetaTile? TargetMetaTile { get; private set; }

    public Board Board => Merging.Board;

    /// <summary>How things merge where it stands.</summary>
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
        (MetaTile, TargetMetaTile) = (newMetaTile, newMetaTile);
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

    /// <summary>Moves there, and what shows it goes after it.</summary>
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

    /// <summary>The player tapped another place.</summary>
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

    /// <summary>Moves there if what stands there makes room.</summary>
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

    /// <summary>Moves at once, pushes aside what stands there, and tells the server.</summary>
    public virtual void NotifyServerItemMove(MetaTile? newMetaTile)
    {
        if (newMetaTile == null || MetaTile is not { } origin)
        {
            return;
        }
        // Its own place is free for those that it pushes aside.
        origin.Vacate(this);
        var pushed = PushOccupants(newMetaTile);
        MetaTile = null;
        OccupyMetaTile(newMetaTile);
        Entity?.BackToMetaTile();
        GameEntry.Sound.PlayUISound(pushed.Count > 0 ? 20107 : 20106);
        TellMoved(origin, newMetaTile, pushed);
    }

    /// <summary>It leaves its map: nobody counts on it any more.</summary>
    public void Release()
    {
        if (Available)
        {
            Clear();
        }
    }

    /// <summary>It is on the map from now on.</summary>
    protected void Arrive() => Available = true;

    protected virtual void Clear()
    {
        Available = false;
        HideEntity();
        m_MergeRequestor?.RemoveMergePartner(this);
        ClearMergePartners(true);
        (OnClick, OnEntityShow, OnEntityHide) = (null, null, null);
        IsMerging = false;
        VacateMetaTile();
    }

    /// <summary>It stands somewhere else.</summary>
    protected virtual void OnPlaced()
    {
    }

    /// <summary>There was no place for it any more: it comes back in a bubble.</summary>
    protected abstract void Leave();

    protected abstract void TellMoved(MetaTile from, MetaTile to, IReadOnlyList<Pushed> pushed);

    // All leave first: each may take what another one left.
    private List<Pushed> PushOccupants(MetaTile target)
    {
        (BoardItem Item, MetaTile Place)[] occupants =
            [.. target.GetOccupants().Where(item => item != this).Select(static item => (item, item.MetaTile!))];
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

/// <summary>A thing that made room.</summary>
/// <param name="Item">The thing.</param>
/// <param name="From">Where it stood.</param>
/// <param name="To">None when there was no place for it.</param>
public sealed record Pushed(BoardItem Item, MetaTile From, MetaTile? To);
