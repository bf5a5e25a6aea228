using Home;

namespace Vantry.Game;

/// <summary>One batch that is being made, or waits to be collected.</summary>
public sealed class ProductQueueItem
{
    public ProductQueueItem(HOME_ITEM_PRODUCT_QUEUE server)
    {
        Key = server.Key;
        Refresh(server);
        IsComplete = TimeUtility.GetClientEpochTimestamp() >= EndTime;
    }

    public int Key { get; }
    public int ConfigId { get; private set; }
    public int ProductNum { get; private set; }

    /// <summary>When the batch starts; in the future while it waits for others.</summary>
    public int RequestTime { get; private set; }
    public int WaitTime { get; private set; }
    public int EndTime => RequestTime + WaitTime;

    /// <summary>Whether the building has noticed that the batch is finished. It looks once a second.</summary>
    public bool IsComplete { get; set; }

    /// <summary>Whether a request to collect the batch is on its way.</summary>
    public bool IsReaping { get; set; }
    public Action<List<CommonRewardInfo>>? OnReap { get; set; }

    public void Refresh(HOME_ITEM_PRODUCT_QUEUE server)
    {
        ConfigId = server.ConfigId;
        ProductNum = server.ProductQuantity;
        RequestTime = server.RequestTime;
        WaitTime = server.WaitTime;
        IsComplete = false;
    }
}
