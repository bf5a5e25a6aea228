namespace Vantry.Game;

public sealed class BuildLevelUpdateEventArgs : GameEvent<BuildLevelUpdateEventArgs>
{
    public static BuildLevelUpdateEventArgs Create() => Take();
}

/// <summary>A building was repaired.</summary>
public sealed class BuildUnlockEventArgs : GameEvent<BuildUnlockEventArgs>
{
    public static BuildUnlockEventArgs Create() => Take();
}

public sealed class TechTreeUpdateEventArgs : GameEvent<TechTreeUpdateEventArgs>
{
    public static TechTreeUpdateEventArgs Create() => Take();
}

/// <summary>A guest of the restaurant was served.</summary>
public sealed class RestaurantOrderCompleteEventArgs : GameEvent<RestaurantOrderCompleteEventArgs>
{
    public static RestaurantOrderCompleteEventArgs Create() => Take();
}

public sealed class TrainOrderCompleteEventArgs : GameEvent<TrainOrderCompleteEventArgs>
{
    public static TrainOrderCompleteEventArgs Create() => Take();
}

/// <summary>The player has found out a recipe.</summary>
public sealed class CookbookDevelopmentEventArgs : GameEvent<CookbookDevelopmentEventArgs>
{
    public static CookbookDevelopmentEventArgs Create() => Take();
}

public sealed class KitchenCookingLevelUpdateEventArgs : GameEvent<KitchenCookingLevelUpdateEventArgs>
{
    public BuildType KitchenType { get; private set; }
    public int Level { get; private set; }

    public static KitchenCookingLevelUpdateEventArgs Create(BuildType kitchenType, int level)
    {
        var e = Take();
        (e.KitchenType, e.Level) = (kitchenType, level);
        return e;
    }

    public override void Clear() => (KitchenType, Level) = (BuildType.Kitchen, 0);
}

/// <summary>The money tree has given coins; what it gave in all.</summary>
public sealed class YaoQianShuCopperCoinCumulativeValueUpdateEventArgs : GameEvent<YaoQianShuCopperCoinCumulativeValueUpdateEventArgs>
{
    public int CumulativeValue { get; private set; }

    public static YaoQianShuCopperCoinCumulativeValueUpdateEventArgs Create(int cumulativeValue)
    {
        var e = Take();
        e.CumulativeValue = cumulativeValue;
        return e;
    }

    public override void Clear() => CumulativeValue = 0;
}

/// <summary>The home's store has more or less of something; how much there is now.</summary>
public sealed class HomePropUpdateEventArgs : GameEvent<HomePropUpdateEventArgs>
{
    public DRHomeItemDef? HomeItemDef { get; private set; }
    public int Num { get; private set; }

    public static HomePropUpdateEventArgs Create(DRHomeItemDef homeItemDef, int num)
    {
        var e = Take();
        (e.HomeItemDef, e.Num) = (homeItemDef, num);
        return e;
    }

    public override void Clear() => (HomeItemDef, Num) = (null, 0);
}
