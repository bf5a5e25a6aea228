using Home;

namespace Vantry.Game;

public sealed class TrainBuildingInfo : BuildingInfo
{
    public TrainBuildingInfo(TRAIN_INFO server)
        : base(server.BuildItemId, server.ConfigId, server.Level, server.ElfId, server.Location) => UpdateInfo(server);

    public TrainBuildingInfo(ItemInfo item)
        : base(item) { }

    /// <summary>The orders of the trains, by track.</summary>
    public List<TrainOrder> Orders { get; } = [];
    public int AllOrderCount { get; set; }

    public void UpdateInfo(TRAIN_INFO server)
    {
        AllOrderCount = server.AllOrderCount;
        Orders.Clear();
        foreach (var order in server.TradeOrderInfo)
        {
            SetOrder(new TrainOrder(order));
        }
    }

    /// <summary>Adds an order. Each track has only one, so an order on the same track is replaced.</summary>
    public void SetOrder(TrainOrder order)
    {
        Orders.RemoveAll(known => known.Id == order.Id);
        Orders.Add(order);
        Orders.Sort(static (a, b) => a.Id.CompareTo(b.Id));
    }
}
