namespace Vantry.Game;

/// <summary>A thing of the home island, as it is seen there.</summary>
public class MockItemEntity : ItemEntity
{
    public MockItemCtrl? MockItemCtrl => Ctrl as MockItemCtrl;
}

/// <summary>Whatever the player has put up beside the houses.</summary>
public sealed class DecorateItemEntity : MockItemEntity;
