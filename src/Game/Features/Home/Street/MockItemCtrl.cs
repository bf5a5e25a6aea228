namespace Vantry.Game;

/// <summary>An item of the home island. In edit mode it may overlap others.</summary>
public abstract class MockItemCtrl(ItemInfo info) : ItemCtrl(info)
{
    public MockItemEntity? MockItemEntity => Entity as MockItemEntity;

    protected override Merging Merging => BuildingMgr.Instance.Merging;

    public override Type GetEntityType() => typeof(MockItemEntity);

    /// <summary>Whether the item covers the same tiles when it is flipped.</summary>
    public bool IsSquare => ItemDef.W == ItemDef.H;

    /// <summary>Takes the item off its tiles. An item that overlapped it takes its place.</summary>
    public void VacateOnEditMode()
    {
        if (MetaTile is { } left)
        {
            left.Vacate(this, isShowError: false);
            SetNullMetaTile();
            PlaceOverlappingItems(left);
        }
    }

    /// <summary>Puts the item onto tiles, above whatever stands there.</summary>
    /// <param name="newMetaTile">The tiles.</param>
    /// <param name="isEdit">Whether the move is part of the edit and can be undone.</param>
    public void OccupyMetaTileOnEditMode(MetaTile? newMetaTile, bool isEdit)
    {
        if (newMetaTile == null)
        {
            Log.Error("传入 OccupyMetaTile 方法的 newMetaTile 参数为空");
            return;
        }

        if (newMetaTile.IsFullyOccupiedBy(this, requireSizeCheck: true, requireOverlapOccupiedCheck: true))
        {
            SetTargetMetaTile(newMetaTile);
            return;
        }

        VacateOnEditMode();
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

    /// <summary>Sets whether the item is flipped.</summary>
    public void SetIsFlip(bool isFlip)
    {
        Info.IsFlip = isFlip;
        MockItemEntity?.SetMirrorFlip(isFlip);
    }

    /// <summary>Moves the item if everything that stands on the tiles finds room nearby. Each of these moves is part of the edit and can be undone.</summary>
    public override bool TryOccupyMetaTileByPushingOccupants(MetaTile? metaTile)
    {
        if (metaTile?.OccupantsCanBePushedOutAndOccupiedBy(this) != true || MetaTile is not { } origin)
        {
            return false;
        }

        origin.Vacate(this, isShowError: false);
        (MockItemCtrl Item, MetaTile From)[] occupants =
        [
            .. metaTile.GetOccupants().OfType<MockItemCtrl>().Where(item => item != this).Select(static item => (item, item.MetaTile!)),
        ];
        foreach (var (item, from) in occupants)
        {
            from.Vacate(item, isShowError: false);
        }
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
            occupants[i].Item.OccupyAndMoveToTargetTileOnEditMode(hasRoom ? free[i] : occupants[i].From, isEdit: true);
        }

        OccupyAndMoveToTargetTileOnEditMode(hasRoom ? metaTile : origin, isEdit: true);
        return hasRoom;
    }

    /// <summary>Looks for partners only if the item is put onto others of its kind. Lying beside them isn't enough on the home island.</summary>
    protected override void CheckForMergePartners_TileBased()
    {
        if (
            (TargetMetaTile ?? MetaTile) is { Occupied: true } target
            && target.GetOccupants().TrueForAll(item => item != this && item.ItemDef.ID == ItemDef.ID)
        )
        {
            FindMergePartners(target, MergeKind);
        }
    }

    // Items that overlapped the one that left now own the tiles.
    private static void PlaceOverlappingItems(MetaTile left)
    {
        foreach (var above in left.Tiles.Select(static tile => tile.OverlapOccupant).OfType<MockItemCtrl>().Distinct().ToArray())
        {
            if (above.MetaTile is { Occupied: false } place)
            {
                place.Vacate(above, isShowError: false);
                place.OccupyTile(above);
                above.Entity?.RefreshHighlight();
            }
        }
    }
}

/// <summary>Any item of the street that isn't a building.</summary>
public sealed class DecorateItemCtrl(ItemInfo info) : MockItemCtrl(info)
{
    public override Type GetEntityType() => typeof(DecorateItemEntity);
}
