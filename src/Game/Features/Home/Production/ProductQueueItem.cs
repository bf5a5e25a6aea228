using Home;

namespace Vantry.Game;

/// <summary>One batch that is being made, or waits to be taken.</summary>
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

    /// <summary>Still to come for a batch that waits behind others.</summary>
    public int RequestTime { get; private set; }
    public int WaitTime { get; private set; }
    public int EndTime => RequestTime + WaitTime;

    /// <summary>Seen as done; the building looks once a second.</summary>
    public bool IsComplete { get; set; }

    /// <summary>The server is asked for it, and whoever asked hears what came.</summary>
    public bool IsReaping { get; set; }
    public Action<List<CommonRewardInfo>>? OnReap { get; set; }

    public void Refresh(HOME_ITEM_PRODUCT_QUEUE server) =>
        (ConfigId, ProductNum, RequestTime, WaitTime, IsComplete) = (server.ConfigId, server.ProductQuantity, server.RequestTime, server.WaitTime, false);
}
