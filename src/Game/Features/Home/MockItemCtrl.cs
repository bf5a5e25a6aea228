namespace Vantry.Game;

/// <summary>A thing of the home island. While the street is rearranged it may lie over others.</summary>
public abstract class MockItemCtrl(ItemInfo info) : ItemCtrl(info)
{
    public MockItemEntity? MockItemEntity => Entity as MockItemEntity;

    public override Type GetEntityType() => typeof(MockItemEntity);

    /// <summary>Makes a place its own, above whatever stands there.</summary>
    /// <param name="isEdit">The player may take it back.</param>
    public void OccupyMetaTileOnEditMode(MetaTile? newMetaTile, bool isEdit)
    {
    }

    public void OccupyAndMoveToTargetTileOnEditMode(int coordX, int coordY, bool isEdit)
    {
    }

    public void OccupyAndMoveToTargetTileOnEditMode(MetaTile? metaTile, bool isEdit)
    {
    }

    /// <summary>Turns it the other way round.</summary>
    public void SetIsFlip(bool isFlip)
    {
    }
}

/// <summary>Everything on the street that is no building.</summary>
public sealed class DecorateItemCtrl(ItemInfo info) : MockItemCtrl(info)
{
    public override Type GetEntityType() => typeof(DecorateItemEntity);
}
