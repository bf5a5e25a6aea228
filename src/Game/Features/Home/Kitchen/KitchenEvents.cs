namespace Vantry.Game;

/// <summary>The base of events about a recipe.</summary>
public abstract class CookbookEvent<TSelf> : GameEvent<TSelf>
    where TSelf : CookbookEvent<TSelf>, new()
{
    public CookbookCtrl? CookbookCtrl { get; private set; }

    public static TSelf Create(CookbookCtrl cookbook)
    {
        var e = Acquire();
        e.CookbookCtrl = cookbook;
        return e;
    }

    public override void Clear() => CookbookCtrl = null;
}

/// <summary>Fired when the player has found out a recipe's ingredients.</summary>
public sealed class CookbookDevelopmentEventArgs : CookbookEvent<CookbookDevelopmentEventArgs>;

public sealed class CookbookStarUpEventArgs : CookbookEvent<CookbookStarUpEventArgs>;

public sealed class KitchenCookingLevelUpdateEventArgs : GameEvent<KitchenCookingLevelUpdateEventArgs>
{
    public BuildType KitchenType { get; private set; }
    public int Level { get; private set; }

    public static KitchenCookingLevelUpdateEventArgs Create(BuildType kitchenType, int level)
    {
        var e = Acquire();
        e.KitchenType = kitchenType;
        e.Level = level;
        return e;
    }

    public override void Clear()
    {
        KitchenType = BuildType.Kitchen;
        Level = 0;
    }
}

/// <summary>Fired when dishes were cooked.</summary>
public sealed class CookingCompleteEventArgs : GameEvent<CookingCompleteEventArgs>
{
    public KitchenBuildItemCtrl? Kitchen { get; private set; }
    public CookbookCtrl? Cookbook { get; private set; }
    public int Num { get; private set; }
    public bool IsPerfect { get; private set; }

    public static CookingCompleteEventArgs Create(KitchenBuildItemCtrl? kitchen, CookbookCtrl cookbook, int num, bool isPerfect)
    {
        var e = Acquire();
        e.Kitchen = kitchen;
        e.Cookbook = cookbook;
        e.Num = num;
        e.IsPerfect = isPerfect;
        return e;
    }

    public override void Clear()
    {
        Kitchen = null;
        Cookbook = null;
        Num = 0;
        IsPerfect = false;
    }
}
