using CommonMap;
using Merge;

namespace Vantry.Game;

/// <summary>One thing on the board: its record, the tiles it stands on, what shows it, and its part in a merge.</summary>
public sealed class ItemCtrl(ItemInfo info)
{
    private readonly List<ItemCtrl> m_MergePartners = [], m_PushedAside = [];

    // Who has claimed it as a partner.
    private ItemCtrl? m_MergeRequestor;

    public ItemInfo Info => info;
    public ItemEntity? Entity { get; private set; }
    public MetaTile? MetaTile { get; private set; }

    /// <summary>Where it would come down now.</summary>
    public MetaTile? TargetMetaTile { get; private set; }
    public IReadOnlyList<ItemCtrl> MergePartners => m_MergePartners;

    /// <summary>Part of a merge that the server hasn't answered.</summary>
    public bool IsMerging { get; set; }

    /// <summary>A request of its own is under way: a tap, or its end.</summary>
    public bool IsBusy { get; set; }

    public bool IsInADraggableState => !info.Dead && !info.IsLock && !IsMerging && !IsBusy && !info.ItemDef.Unmovable;

    public void ShowEntity(Vector3? from = null)
    {
        Entity ??= MapMgr.Instance.Root.Add(new ItemEntity(this));
        if (from is { } start)
        {
            Entity.AppearFrom(start);
        }
        else
        {
            Entity.LocalPosition = MetaTile?.Center ?? Entity.LocalPosition;
        }
    }

    public void HideEntity()
    {
        Entity?.Destroy();
        Entity = null;
    }

    public void OccupyMetaTile(MetaTile metaTile)
    {
        MetaTile?.Vacate(this);
        (MetaTile, TargetMetaTile, info.CoordX, info.CoordY) = (metaTile, metaTile, metaTile.CoordXLowerLeft, metaTile.CoordYLowerLeft);
        metaTile.OccupyTile(this);
    }

    public void VacateMetaTile()
    {
        MetaTile?.Vacate(this);
        MetaTile = TargetMetaTile = null;
    }

    /// <summary>The land under it lives again.</summary>
    public void Revive()
    {
        if (info.Dead)
        {
            info.Dead = false;
            Entity?.Refresh();
            ItemMgr.Instance.TellCount(this);
        }
    }

    /// <summary>Moves there, and what it shows goes after it.</summary>
    public void OccupyAndMoveToTargetTile(int x, int y)
    {
        if (TileMgr.Instance.GetMetaTile(x, y, info.W, info.H) is { } metaTile)
        {
            OccupyMetaTile(metaTile);
            Entity?.BackToMetaTile();
        }
    }

    /// <summary>While it is dragged: the place under the finger, who would merge there, and who would make room.</summary>
    public void Aim(MetaTile? target)
    {
        if (target == null || target.IsSameAs(TargetMetaTile))
        {
            return;
        }
        ClearMergePartners();
        TargetMetaTile = target;
        if (!target.OccupantsCanBePushedOutAndOccupiedBy(this))
        {
            return;
        }
        if (!info.IsLock && info.ItemDef.Mergable && KindToMerge(target) is { } kind)
        {
            target.RecursiveFindMergePartners(kind, m_MergePartners, this);
        }
        if (EnoughMergePartners())
        {
            m_MergePartners.ForEach(partner => partner.Entity?.LeanTowards(target.Center));
            Entity?.ShowMergeCount(m_MergePartners.Count + 1);
            return;
        }
        ClearMergePartners();
        m_PushedAside.AddRange(target.GetOccupants().Where(item => item != this));
        m_PushedAside.ForEach(static item => item.Entity?.SlideAside());
    }

    public bool EnoughMergePartners() => m_MergePartners.Count >= (SettingManager.Instance.Five_MergerSetting ? 4 : 2);

    public bool TryClaimForMerge(ItemCtrl requestor)
    {
        if (requestor == this || info.IsLock || IsMerging || IsBusy || m_MergeRequestor != null)
        {
            return false;
        }
        m_MergeRequestor = requestor;
        return true;
    }

    public void ReleaseMergeReservation()
    {
        m_MergeRequestor = null;
        Entity?.Reform();
    }

    public void ClearMergePartners()
    {
        m_MergePartners.ForEach(static partner => partner.ReleaseMergeReservation());
        m_MergePartners.Clear();
        m_PushedAside.ForEach(static item => item.Entity?.Reform());
        m_PushedAside.Clear();
        Entity?.ShowMergeCount(0);
    }

    /// <summary>It leaves the board: nobody counts on it any more.</summary>
    public void Release()
    {
        ClearMergePartners();
        if (m_MergeRequestor is { } requestor)
        {
            requestor.m_MergePartners.Remove(this);
            m_MergeRequestor = null;
            if (requestor.EnoughMergePartners())
            {
                requestor.Entity?.ShowMergeCount(requestor.m_MergePartners.Count + 1);
            }
            else
            {
                requestor.ClearMergePartners();
            }
        }
        HideEntity();
        VacateMetaTile();
    }

    /// <summary>Comes down on its target: merges, pushes others aside, or goes back.</summary>
    public void Drop()
    {
        // It may have begun to end, or to merge elsewhere, while it was in the player's hand.
        if (EnoughMergePartners() && IsInADraggableState)
        {
            ItemMgr.Instance.Merge(this);
            return;
        }
        ClearMergePartners();
        if (IsInADraggableState && TargetMetaTile is { } target && !target.IsSameAs(MetaTile) && target.OccupantsCanBePushedOutAndOccupiedBy(this))
        {
            NotifyServerItemMove(target);
        }
        else
        {
            TargetMetaTile = MetaTile;
            Entity?.BackToMetaTile();
        }
    }

    /// <summary>The player tapped another place.</summary>
    public void ClickTargetTile(MetaTile? metaTile)
    {
        if (metaTile != null && metaTile.CanBeOccupiedBy(this) && !metaTile.IsSameAs(MetaTile))
        {
            NotifyServerItemMove(metaTile);
        }
    }

    public override string ToString() => info.ToString();

    // A stand-in joins what it is put onto, if that is as good as itself. With the setting on, all things merge only where they are put onto their like.
    private int? KindToMerge(MetaTile target)
    {
        var occupants = target.GetOccupants();
        if (info.ItemDef.CustomFunction == Categories.UniversalMerge)
        {
            return occupants.Count > 0 && occupants.TrueForAll(item =>
                item != this && item.Info.ItemDef is { Mergable: true, CantUniversalSynthesis: false } row
                && row.Quality == info.ItemDef.Quality && row.IsEgg == info.ItemDef.IsEgg) ? occupants[0].Info.DefId : null;
        }
        bool mayMerge = !SettingManager.Instance.Cover_MergerSetting || occupants.Count > 0
            && occupants.TrueForAll(item => item != this && item.Info.DefId == info.DefId);
        return mayMerge ? info.DefId : null;
    }

    private void NotifyServerItemMove(MetaTile target)
    {
        if (MetaTile is not { } origin)
        {
            return;
        }
        var request = new C_MERGE_ITEM_MOVE
        {
            Token = UserDataManager.Instance.GetToken(),
            MoveItem = new C_MERGE_ITEM_MOVE_ITEM { BeforeCoord = Coord(origin), AfterCoord = Coord(target) }
        };
        origin.Vacate(this);
        ItemCtrl[] pushed = [.. target.GetOccupants().Where(item => item != this)];
        target.SubscribeMetaTile();
        var places = pushed.Select(item => item.MetaTile!).ToArray();
        foreach (var item in pushed)
        {
            item.VacateMetaTile();
        }
        for (int i = 0; i < pushed.Length; i++)
        {
            var forced = new C_MERGE_ITEM_MOVE_FORCED_ITEM { BeforeCoord = Coord(places[i]), Type = 2 };
            if (TileMgr.Instance.GetNearbyEmptyMetaTile(target, -1, pushed[i].Info.W, pushed[i].Info.H) is { } free)
            {
                pushed[i].OccupyMetaTile(free);
                pushed[i].Entity?.BackToMetaTile();
                (forced.Type, forced.AfterCoord) = (1, Coord(free));
            }
            else
            {
                // It comes back in a bubble.
                ItemMgr.Instance.RemoveItem(pushed[i].Info.ItemId, "");
                request.OperationCode ??= GameEntry.Operation.Keep(new BubbleStart(target.Center));
            }
            request.ForcedItem.Add(forced);
        }
        target.UnsubscribeMetaTile();
        MetaTile = null;
        OccupyMetaTile(target);
        Entity?.BackToMetaTile();
        GameEntry.Sound.PlayUISound(pushed.Length > 0 ? 20107 : 20106);
        ItemMgr.Tell(ProtoDef.MERGE_ITEM_MOVE, request);
    }

    private static COORD Coord(MetaTile metaTile) => new() { X = metaTile.CoordXLowerLeft, Y = metaTile.CoordYLowerLeft };
}

/// <summary>From where a bubble comes that a request brings.</summary>
public sealed record BubbleStart(Vector3 Position);
