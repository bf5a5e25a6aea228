namespace Vantry.Game;

/// <summary>Fired when a building's batches have changed.</summary>
public sealed class ProductBuildUpdateEventArgs : GameEvent<ProductBuildUpdateEventArgs>
{
    public const int Retimed = 1, Started = 2, Reaped = 3, ReapedAll = 4, Enlarged = 5;

    public ProductBuildItemCtrl? BuildCtrl { get; private set; }
    public int Action { get; private set; }

    public static ProductBuildUpdateEventArgs Create(ProductBuildItemCtrl build, int action)
    {
        var e = Take();
        (e.BuildCtrl, e.Action) = (build, action);
        return e;
    }

    public override void Clear() => (BuildCtrl, Action) = (null, 0);
}

/// <summary>Fired when a batch is finished.</summary>
public sealed class ProductBuildProductionCompletionEventArgs : GameEvent<ProductBuildProductionCompletionEventArgs>
{
    public ProductBuildItemCtrl? BuildCtrl { get; private set; }
    public ProductQueueItem? ProductQueueItem { get; private set; }

    public static ProductBuildProductionCompletionEventArgs Create(ProductBuildItemCtrl build, ProductQueueItem batch)
    {
        var e = Take();
        (e.BuildCtrl, e.ProductQueueItem) = (build, batch);
        return e;
    }

    public override void Clear() => (BuildCtrl, ProductQueueItem) = (null, null);
}

/// <summary>Fired when products were collected.</summary>
public sealed class ProductBuildReapEventArgs : GameEvent<ProductBuildReapEventArgs>
{
    public ProductBuildItemCtrl? ProductBuildItemCtrl { get; private set; }
    public List<CommonRewardInfo> ProductInfos { get; private set; } = [];

    public static ProductBuildReapEventArgs Create(ProductBuildItemCtrl build, List<CommonRewardInfo> products)
    {
        var e = Take();
        (e.ProductBuildItemCtrl, e.ProductInfos) = (build, products);
        return e;
    }

    public override void Clear() => (ProductBuildItemCtrl, ProductInfos) = (null, []);
}

/// <summary>Fired when a progress reward of the production manual was taken, or when the server has sent all of them.</summary>
public sealed class ProductionManualReceiveRewardEventArgs : GameEvent<ProductionManualReceiveRewardEventArgs>
{
    public const int All = 0, Progress = 1, Task = 2;

    /// <summary>The building's id; 1 for the reward for all pages.</summary>
    public int BuildId { get; private set; }
    public int SortId { get; private set; }
    public int Type { get; private set; }

    public static ProductionManualReceiveRewardEventArgs Create(int buildId, int sortId, int type)
    {
        var e = Take();
        (e.BuildId, e.SortId, e.Type) = (buildId, sortId, type);
        return e;
    }

    public override void Clear() => (BuildId, SortId, Type) = (0, 0, 0);
}
