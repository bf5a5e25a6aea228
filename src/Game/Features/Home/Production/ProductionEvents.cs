/*
 * Carries news of production changes to listeners as event arguments. The static Create methods
 * take an instance with Acquire, fill its properties and return it, and Clear puts the defaults
 * back so that a finished event keeps no building or batch alive. Property setters are private, so
 * the values change only inside these classes.
 */
namespace Vantry.Game;

/// <summary>Fired when a building's batches have changed.</summary>
public sealed class ProductBuildUpdateEventArgs : GameEvent<ProductBuildUpdateEventArgs>
{
    /// <summary>
    /// The codes start at 1 because Clear sets Action to 0, so a cleared instance matches none of
    /// them.
    /// </summary>
    public const int Retimed = 1;
    public const int Started = 2;
    public const int Reaped = 3;
    public const int ReapedAll = 4;
    public const int Enlarged = 5;

    public ProductBuildItemCtrl? BuildCtrl { get; private set; }
    public int Action { get; private set; }

    public static ProductBuildUpdateEventArgs Create(ProductBuildItemCtrl build, int action)
    {
        var e = Acquire();
        e.BuildCtrl = build;
        e.Action = action;
        return e;
    }

    public override void Clear()
    {
        BuildCtrl = null;
        Action = 0;
    }
}

/// <summary>Fired when a batch is finished.</summary>
public sealed class ProductBuildProductionCompletionEventArgs : GameEvent<ProductBuildProductionCompletionEventArgs>
{
    public ProductBuildItemCtrl? BuildCtrl { get; private set; }
    public ProductQueueItem? ProductQueueItem { get; private set; }

    public static ProductBuildProductionCompletionEventArgs Create(ProductBuildItemCtrl build, ProductQueueItem batch)
    {
        var e = Acquire();
        e.BuildCtrl = build;
        e.ProductQueueItem = batch;
        return e;
    }

    public override void Clear()
    {
        BuildCtrl = null;
        ProductQueueItem = null;
    }
}

/// <summary>Fired when products were collected.</summary>
public sealed class ProductBuildReapEventArgs : GameEvent<ProductBuildReapEventArgs>
{
    public ProductBuildItemCtrl? ProductBuildItemCtrl { get; private set; }
    public List<CommonRewardInfo> ProductInfos { get; private set; } = [];

    public static ProductBuildReapEventArgs Create(ProductBuildItemCtrl build, List<CommonRewardInfo> products)
    {
        var e = Acquire();
        e.ProductBuildItemCtrl = build;
        // The list is kept as passed, not copied, so a later change by the caller also shows in
        // the event.
        e.ProductInfos = products;
        return e;
    }

    public override void Clear()
    {
        ProductBuildItemCtrl = null;
        // A new list is assigned instead of emptying the old one, which the caller of Create may
        // still hold. It also keeps the property from being null.
        ProductInfos = [];
    }
}

/// <summary>Fired when a progress reward of the production manual was taken, or when the server has sent all of them.</summary>
public sealed class ProductionManualReceiveRewardEventArgs : GameEvent<ProductionManualReceiveRewardEventArgs>
{
    /// <summary>
    /// Zero is a real value here, so a cleared instance reads as All.
    /// </summary>
    public const int All = 0;
    public const int Progress = 1;
    public const int Task = 2;

    /// <summary>The building's id; 1 for the reward for all pages.</summary>
    public int BuildId { get; private set; }
    public int SortId { get; private set; }
    public int Type { get; private set; }

    public static ProductionManualReceiveRewardEventArgs Create(int buildId, int sortId, int type)
    {
        var e = Acquire();
        e.BuildId = buildId;
        e.SortId = sortId;
        e.Type = type;
        return e;
    }

    public override void Clear()
    {
        BuildId = 0;
        SortId = 0;
        Type = 0;
    }
}
