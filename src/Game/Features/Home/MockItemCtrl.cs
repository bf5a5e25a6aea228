namespace Vantry.Game;

/// <summary>A thing of the home island.</summary>
public abstract class MockItemCtrl(ItemInfo info) : ItemCtrl(info);

public sealed class DecorateItemCtrl(ItemInfo info) : MockItemCtrl(info);

/// <summary>A building, which has a kind of its own.</summary>
public class BuildItemCtrl(ItemInfo info) : MockItemCtrl(info)
{
    public static BuildItemCtrl Create(ItemInfo info) => new(info);
}
