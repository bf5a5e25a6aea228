namespace Vantry.Game;

/// <summary>A thing of the home island. While the street is rearranged it may lie over others.</summary>
public abstract class MockItemCtrl(ItemInfo info) : ItemCtrl(info)
{
    public MockItemEntity? MockItemEntity => Entity as MockItemEntity;

    protected override Merging Merging => BuildingMgr.Instance.Merging;

    public override Type GetEntityType() => typeof(MockItemEntity);

    /// <summary>Turned round, it covers the same land.</summary>
    public bool IsSquare => ItemDef.W == ItemDef.H;

    /// <summary>It stands nowhere; what lay over it comes down.</summary>
    public void LeaveOnEditMode()
    {
        if (MetaTile is { } left)
        {
            left.Vacate(this, false);
            SetNullMetaTile();
            ComeDown(left);
        }
    }

    /// <summary>Makes a place its own, above whatever stands there.</summary>
    /// <param name="newMetaTile">The place.</param>
    /// <param name="isEdit">The player may take it back.</param>
    public void OccupyMetaTileOnEditMode(MetaTile? newMetaTile, bool isEdit)
    {
        if (newMetaTile == null)
        {
            Log.Error("传入 OccupyMetaTile 方法的 newMetaTile 参数为空");
            return;
        }
        if (newMetaTile.IsFullyOccupiedBy(this, true, true))
        {
            SetTargetMetaTile(newMetaTile);
            return;
        }
        LeaveOnEditMode();
        SetMetaTile(newMetaTile);
        SetTargetMetaTile(newMetaTile);
        if (newMetaTile.Occupied)
        {
            newMetaTile.OverlapOccupyTile(this);
        }
        else
        {
            newMetaTile.OccupyTile(this);
        }
        if (isEdit)
        {
            OperateMgr.Instance.ItemMove(this, newMetaTile.CoordXLowerLeft, newMetaTile.CoordYLowerLeft);
        }
        Entity?.RefreshHighlight();
        Entity?.SetLoaclPosZ(newMetaTile.Center.Z);
    }

    public void OccupyAndMoveToTargetTileOnEditMode(int coordX, int coordY, bool isEdit)
    {
        if (Board.GetMetaTile(coordX, coordY, W, H) is { } metaTile)
        {
            OccupyAndMoveToTargetTileOnEditMode(metaTile, isEdit);
        }
        else
        {
            Log.Error($"OccupyAndMoveToTargetTileOnEditMode方法：目标位置[{coordX},{coordY}]放不下物品 {ItemDef.Name} ");
        }
    }

    public void OccupyAndMoveToTargetTileOnEditMode(MetaTile? metaTile, bool isEdit)
    {
        if (metaTile == null)
        {
            Log.Error("OccupyAndMoveToTargetTileOnEditMode方法传入的metaTile为空");
            return;
        }
        OccupyMetaTileOnEditMode(metaTile, isEdit);
        Entity?.BackToMetaTile();
    }

    /// <summary>Turns it the other way round.</summary>
    public void SetIsFlip(bool isFlip)
    {
        Info.IsFlip = isFlip;
        MockItemEntity?.SetMirrorFlip(isFlip);
    }

    /// <summary>Moves there if all that stands there finds room nearby. Each move counts as the player's own, which can be taken back.</summary>
    public override bool TryOccupyMetaTileByPushingOccupants(MetaTile? metaTile)
    {
        if (metaTile?.OccupantsCanBePushedOutAndOccupiedBy(this) != true || MetaTile is not { } origin)
        {
            return false;
        }
        origin.Vacate(this, false);
        (MockItemCtrl Item, MetaTile From)[] occupants =
            [.. metaTile.GetOccupants().OfType<MockItemCtrl>().Where(item => item != this).Select(static item => (item, item.MetaTile!))];
        Array.ForEach(occupants, static each => each.From.Vacate(each.Item, false));
        metaTile.SubscribeMetaTile();
        List<MetaTile> free = [];
        foreach (var (item, _) in occupants)
        {
            if (Board.GetNearbyEmptyMetaTile(metaTile, -1, item.W, item.H) is not { } place)
            {
                break;
            }
            place.SubscribeMetaTile();
            free.Add(place);
        }
        free.ForEach(static place => place.UnsubscribeMetaTile());
        metaTile.UnsubscribeMetaTile();
        bool hasRoom = free.Count == occupants.Length;
        for (int i = 0; i < occupants.Length; i++)
        {
            occupants[i].Item.OccupyAndMoveToTargetTileOnEditMode(hasRoom ? free[i] : occupants[i].From, true);
        }
        OccupyAndMoveToTargetTileOnEditMode(hasRoom ? metaTile : origin, true);
        return hasRoom;
    }

    /// <summary>It merges only where it is put onto its like.</summary>
    protected override void CheckForMergePartners_TileBased()
    {
        if ((TargetMetaTile ?? MetaTile) is { Occupied: true } target && target.GetOccupants().TrueForAll(item => item != this && item.ItemDef.ID == ItemDef.ID))
        {
            FindMergePartners(target, ItemDef.ID);
        }
    }

    // What lay over it stands on the ground now.
    private static void ComeDown(MetaTile left)
    {
        foreach (var above in left.Tiles.Select(static tile => tile.OverlapOccupant).OfType<MockItemCtrl>().Distinct().ToArray())
        {
            if (above.MetaTile is { Occupied: false } place)
            {
                place.Vacate(above, false);
                place.OccupyTile(above);
                above.Entity?.RefreshHighlight();
            }
        }
    }
}

/// <summary>Everything on the street that is no building.</summary>
public sealed class DecorateItemCtrl(ItemInfo info) : MockItemCtrl(info)
{
    public override Type GetEntityType() => typeof(DecorateItemEntity);
}
