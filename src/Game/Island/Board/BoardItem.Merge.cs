namespace Vantry.Game;

// The partners with which a dragged item would merge.
public abstract partial class BoardItem
{
    private readonly List<BoardItem> m_MergePartners = [];

    // The dragged item that has reserved this one as a partner.
    private BoardItem? m_MergeRequestor;

    public IReadOnlyList<BoardItem> MergePartners => m_MergePartners;
    public bool IsReservedForMerge { get; private set; }

    /// <summary>Whether the item merges only if it is dropped onto an equal one. Otherwise it can also be dropped beside them.</summary>
    protected virtual bool MergesOnlyOntoLike => SettingManager.Instance.Cover_MergerSetting;

    /// <summary>Whether the item takes part in a merge that the server hasn't confirmed yet.</summary>
    public bool IsMerging { get; private set; }

    /// <summary>Whether enough equal items lie together for a merge, but there is no next level.</summary>
    internal bool IsAtLastLevel =>
        ItemDef is { Mergable: false, Level: > 1 }
        && (TargetMetaTile ?? MetaTile) is { Dead: false } place
        && Merging.IsEnough(FindPartners(place).Count);

    public void SetIsMerging(bool isMerging) => IsMerging = isMerging;

    public void SetMergeRequestor(BoardItem? requestor) => m_MergeRequestor = requestor;

    /// <summary>
    /// Where the item is dropped if the player holds it here. Equal items that touch only at a corner look like neighbours, so a player who
    /// holds this one over one of them means the place between them.
    /// </summary>
    internal MetaTile GetDropPlace(MetaTile held)
    {
        if (!ItemDef.Mergable || IsLock || MergesOnlyOntoLike || !MergesWith(held) || MergesAt(held))
        {
            return held;
        }

        (int X, int Y)[] corners = [(-W, -H), (-W, H), (W, -H), (W, H)];
        return corners
                .Where(corner => MergesWith(PlaceAt(corner.X, corner.Y)))
                .SelectMany(corner => (MetaTile?[])[PlaceAt(corner.X, 0), PlaceAt(0, corner.Y)])
                .OfType<MetaTile>()
                .Where(place => !place.Dead && place.OccupantsCanBePushedOutAndOccupiedBy(this) && MergesAt(place))
                .MinBy(static place => place.Occupied)
            ?? held;

        MetaTile? PlaceAt(int x, int y) => Board.GetMetaTile(held.CoordXLowerLeft + x, held.CoordYLowerLeft + y, W, H);
    }

    /// <summary>
    /// Where the item merges with equal ones on dead land if the player holds it over one of them: the nearest living place beside any of
    /// them. Null if there is none.
    /// </summary>
    internal MetaTile? FindDropBesideDead((int X, int Y) coord)
    {
        var alike = FindMergeableOnDeadLand(coord);
        return alike
            .SelectMany(other =>
                Board.GetMetaTileRing(other.X, other.Y, other.W, other.H, 1, W, H, allowOccupiedTile: true, allowDeadTile: false)
            )
            .Where(place => place.OccupantsCanBePushedOutAndOccupiedBy(this) && MergesWithAlike(place))
            .MinBy(place => Math.Abs(place.CoordXLowerLeft - coord.X) + Math.Abs(place.CoordYLowerLeft - coord.Y));

        bool MergesWithAlike(MetaTile place)
        {
            var partners = FindPartners(place);
            return Merging.IsEnough(partners.Count) && partners.Overlaps(alike);
        }
    }

    /// <summary>
    /// The equal items that lie together on dead land, if the player holds this one over one of them, and can merge it beside them.
    /// </summary>
    internal HashSet<BoardItem> FindMergeableOnDeadLand((int X, int Y) coord)
    {
        if (
            !ItemDef.Mergable
            || IsLock
            || MergesOnlyOntoLike
            || Board.GetMetaTile(coord.X, coord.Y, W, H) is not { Dead: true } held
            || !MergesWith(held)
        )
        {
            return [];
        }

        return [.. held.GetOccupants().Where(MergesWith), .. FindPartners(held)];
    }

    /// <summary>Whether the item merges if the player drops it here.</summary>
    internal bool MergesIfHeldAt((int X, int Y) coord)
    {
        if (FindDropBesideDead(coord) != null)
        {
            return true;
        }

        if (!ItemDef.Mergable || IsLock || Board.GetMetaTile(coord.X, coord.Y, W, H) is not { Dead: false } held)
        {
            return false;
        }

        var place = GetDropPlace(held);
        return (!MergesOnlyOntoLike || MergesWith(place)) && MergesAt(place);
    }

    public void CheckForMergePartners()
    {
        if (ItemDef.Mergable && !IsLock)
        {
            ClearMergePartners(false);
            CheckForMergePartners_TileBased();
        }
    }

    protected virtual void CheckForMergePartners_TileBased()
    {
        if (
            (TargetMetaTile ?? MetaTile) is { } target
            && (
                !MergesOnlyOntoLike
                || target.Occupied && target.GetOccupants().TrueForAll(item => item != this && item.MergeKind == MergeKind)
            )
        )
        {
            FindMergePartners(target, MergeKind);
        }
    }

    /// <summary>All others on the board that merge with this one.</summary>
    internal IEnumerable<BoardItem> GetMergeableItems() => Board.GetItems(ItemDef.ID).Where(MergesWith);

    /// <summary>Whether another item that merges with this one stands there.</summary>
    internal bool MergesWith(MetaTile? place) => place?.GetOccupants().Exists(MergesWith) == true;

    private bool MergesWith(BoardItem other) => other != this && other.MergeKind == MergeKind;

    private bool MergesAt(MetaTile place) => Merging.IsEnough(FindPartners(place).Count);

    // The equal items that are connected with a place.
    private HashSet<BoardItem> FindPartners(MetaTile place)
    {
        HashSet<BoardItem> found = [this];
        Visit(place);
        found.Remove(this);
        return found;

        void Visit(MetaTile from)
        {
            foreach (var tile in from.Tiles.SelectMany(static tile => (BoardTile?[])[tile.Left, tile.Right, tile.Down, tile.Up]))
            {
                if (
                    !from.Tiles.Contains(tile)
                    && tile?.Occupant is { MetaTile: { } next, IsLock: false, IsMerging: false } other
                    && other.MergeKind == MergeKind
                    && found.Add(other)
                )
                {
                    Visit(next);
                }
            }
        }
    }

    protected void FindMergePartners(MetaTile target, int kind) => target.RecursiveFindMergePartners(kind, m_MergePartners, this);

    /// <summary>Makes the partners lean towards the place of the merge, and shows their number.</summary>
    public virtual void AddVisualsToPotentialMergePartners()
    {
        if ((TargetMetaTile ?? MetaTile) is { } target)
        {
            m_MergePartners.ForEach(partner => partner.Entity?.AddVisualsAsAMergePartner(this, target));
        }

        Entity?.ShowMergerNumberUI(m_MergePartners.Count + 1);
    }

    internal bool IsEnoughToMerge(int partners) => Merging.IsEnough(partners);

    public virtual bool EnoughMergePartners() => Merging.IsEnough(m_MergePartners.Count);

    public virtual bool TryClaimForMerge(BoardItem? requestor)
    {
        if (requestor == this || IsLock || IsMerging || IsReservedForMerge || Entity?.TryClaimForMerge(requestor) == false)
        {
            return false;
        }

        m_MergeRequestor = requestor;
        IsReservedForMerge = true;
        return true;
    }

    public void ReleaseMergeReservation()
    {
        if (!IsReservedForMerge)
        {
            Log.Error($" {this} 未被预定");
            return;
        }

        Entity?.AnimComponent.ReformedAnim(0.1f);
        IsReservedForMerge = false;
        m_MergeRequestor = null;
    }

    /// <summary>Removes a partner that has left the board. If the others are too few to merge, they are released.</summary>
    public void RemoveMergePartner(BoardItem partner)
    {
        if (m_MergePartners.Remove(partner))
        {
            partner.ReleaseMergeReservation();
        }

        if (EnoughMergePartners())
        {
            Entity?.ShowMergerNumberUI(m_MergePartners.Count + 1);
        }
        else
        {
            ClearMergePartners(false);
        }
    }

    public void ClearMergePartners(bool isHideHighlight)
    {
        if (m_MergePartners.Count == 0)
        {
            return;
        }

        foreach (var partner in m_MergePartners)
        {
            partner.ReleaseMergeReservation();
            if (isHideHighlight)
            {
                partner.Entity?.HideHighlight(false);
            }
        }

        m_MergePartners.Clear();
        Entity?.AnimComponent.ReformedAnim(0.1f);
        Entity?.HideMergerNumberUI();
    }

    /// <summary>Merges the item with its partners: makes the plan, shows the first step, and asks the server.</summary>
    public virtual void NotifyServerItemMergePrepare()
    {
        if (m_MergePartners.Count > 0 && (TargetMetaTile ?? MetaTile) is { } target)
        {
            var plan = Merging.PlanMerge(this, m_MergePartners, target);
            ClearMergePartners(false);
            Merging.Start(plan);
        }
    }

    /// <summary>Removes the item from all counts. It stays visible for the animation of the merge.</summary>
    public abstract void Unregister();

    /// <summary>Called when the animation of the merge begins to use the item.</summary>
    public virtual void OnMergeReached() { }
}
