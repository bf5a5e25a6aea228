using Home;

namespace Vantry.Game;

public sealed class TrainBuildingInfo : BuildingInfo
{
    public TrainBuildingInfo(TRAIN_INFO server) : base(server.BuildItemId, server.ConfigId, server.Level, server.ElfId, server.Location) => UpdateInfo(server);

    public TrainBuildingInfo(ItemInfo item) : base(item)
    {
    }

    /// <summary>By their tracks.</summary>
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

    /// <summary>There is one train to a track, however often the server was asked for it.</summary>
    public void SetOrder(TrainOrder order)
    {
        Orders.RemoveAll(each => each.Id == order.Id);
        Orders.Add(order);
        Orders.Sort(static (a, b) => a.Id.CompareTo(b.Id));
    }
}
