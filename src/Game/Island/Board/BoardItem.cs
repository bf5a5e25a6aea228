using Merge;
using COORD = CommonMap.COORD;

namespace Vantry.Game;

// Where it stands, and how it gets elsewhere.
public abstract partial class ItemCtrl
{
    private const uint c_Pushed = 1, c_Packed = 2;

    /// <summary>The lower left of its tiles; the largest number while it has none.</summary>
    public int X => MetaTile?.CoordXLowerLeft ?? int.MaxValue;
    public int Y => MetaTile?.CoordYLowerLeft ?? int.MaxValue;
    public MetaTile? MetaTile { get; private set; }

    /// <summary>Where it would come down now.</summary>
    public MetaTile? TargetMetaTile { get; private set; }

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
        (info.CoordX, info.CoordY) = (X, Y);
        newMetaTile.OccupyTile(this);
        Entity?.SetLoaclPosZ(newMetaTile.Center.Z);
        Entity?.AsMergeItem?.TryAddDeathComponent();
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
        if (TileMgr.Instance.GetMetaTile(x, y, info.W, info.H) is not { } metaTile)
        {
            Log.Error($"目标位置[{x},{y}]放不下物品 {info.ItemDef.Name} ");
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

    /// <summary>Whether what stands there would make room.</summary>
    public virtual bool TryOccupyMetaTileByPushingOccupants(MetaTile? metaTile) =>
        metaTile?.OccupantsCanBePushedOutAndOccupiedBy(this) == true;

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
        var request = new C_MERGE_ITEM_MOVE
        {
            Token = UserDataManager.Instance.GetToken(),
            MoveItem = new C_MERGE_ITEM_MOVE_ITEM { BeforeCoord = CoordOf(origin), AfterCoord = CoordOf(newMetaTile) }
        };
        // Its own place is free for those that it pushes aside.
        origin.Vacate(this);
        PushOccupants(newMetaTile, request);
        MetaTile = null;
        OccupyMetaTile(newMetaTile);
        Entity?.BackToMetaTile();
        GameEntry.Sound.PlayUISound(request.ForcedItem.Count > 0 ? 20107 : 20106);
        if (request.ForcedItem.Any(static item => item.Type == c_Packed))
        {
            request.OperationCode = GameEntry.Operation.Keep(BubbleStart.Near(newMetaTile.Center));
        }
        ItemMgr.Tell(request);
    }

    private static COORD CoordOf(MetaTile metaTile) => new() { X = metaTile.CoordXLowerLeft, Y = metaTile.CoordYLowerLeft };

    // All leave first: each may take what another one left. What finds no place comes back in a bubble.
    private void PushOccupants(MetaTile target, C_MERGE_ITEM_MOVE request)
    {
        (ItemCtrl Item, MetaTile Place)[] pushed =
            [.. target.GetOccupants().Where(item => item != this).Select(static item => (item, item.MetaTile!))];
        target.SubscribeMetaTile();
        foreach (var (item, _) in pushed)
        {
            item.VacateMetaTile();
        }
        foreach (var (item, place) in pushed)
        {
            var forced = new C_MERGE_ITEM_MOVE_FORCED_ITEM { BeforeCoord = CoordOf(place), Type = c_Packed };
            if (TileMgr.Instance.GetNearbyEmptyMetaTile(target, -1, item.Info.W, item.Info.H) is { } free)
            {
                item.OccupyMetaTile(free);
                item.Entity?.BackToMetaTile();
                (forced.Type, forced.AfterCoord) = (c_Pushed, CoordOf(free));
            }
            else
            {
                ItemMgr.Instance.RemoveItem(item, GameActionType.ItemMove, true);
            }
            request.ForcedItem.Add(forced);
        }
        target.UnsubscribeMetaTile();
    }
}

/// <summary>From where a bubble comes that a request brings.</summary>
public sealed record BubbleStart(Vector3 Position)
{
    /// <summary>Several that come from one place don't hide each other.</summary>
    public static BubbleStart Near(Vector3 place) =>
        new(place + new Vector3(Random.Shared.NextSingle() - 0.5f, Random.Shared.NextSingle() - 0.5f, 0));
}
