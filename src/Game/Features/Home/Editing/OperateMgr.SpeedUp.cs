using HomeBuild;

namespace Vantry.Game;

// Seconds of speed-up, spent on what takes time here.
public sealed partial class OperateMgr
{
    private const int c_Fog = 1, c_Product = 2;

    /// <summary>Spends them on a batch.</summary>
    /// <param name="isGuide">A guide shows it. The first time it costs nothing.</param>
    public static void UseSpeedUp_Product(int speedUpTime, string itemId, int key, bool isGuide) => Use(new C_HOME_ACCELERATE_TIME
    {
        ConsumeTime = speedUpTime, ConsumeType = c_Product, ItemId = itemId, Key = key, GuideFreeStatus = isGuide ? 1 : 0
    });

    /// <summary>Spends them on a train that is under way.</summary>
    public static void UseSpeedUp_Train(int speedUpTime, string itemId, int orderId, Action? onFailure = null) =>
        Use(new C_HOME_ACCELERATE_TIME { ConsumeTime = speedUpTime, ConsumeType = c_Product, ItemId = itemId, OrderId = orderId }, onFailure);

    /// <summary>Spends them on an area that is being cleared.</summary>
    public static void UseSpeedUp_FogUnlock(int speedUpTime, int fogAreaId, Action? onFailure = null) =>
        Use(new C_HOME_ACCELERATE_TIME { ConsumeTime = speedUpTime, ConsumeType = c_Fog, FogAreaId = fogAreaId }, onFailure);

    public static void OnHOME_ACCELERATE_TIME(S_HOME_ACCELERATE_TIME reply)
    {
        var buildings = BuildingMgr.Instance;
        if (reply.ConsumeType == c_Fog)
        {
            FogMgr.Instance.GetFogArea(reply.FogAreaId)?.OnSpeedUpTime(reply.WaitTime);
        }
        else if (reply.Key != 0)
        {
            // Whoever shows a batch follows its times; what is done by now is seen with the next second.
            buildings.GetBuildingInfo<ProductBuildingInfo>(reply.ItemId)?.UpdateQueue(reply.ProductQueue);
        }
        else if (reply.OrderId != 0)
        {
            buildings.GetBuildingInfo<TrainBuildingInfo>(reply.ItemId)?.Orders.Find(order => order.Id == reply.OrderId)?.SpeedUp(reply.WaitTime);
            buildings.GetBuild<TrainBuildItemCtrl>(reply.ItemId)?.OnSpeedUp(reply.OrderId);
        }
    }

    private static void Use(C_HOME_ACCELERATE_TIME request, Action? onFailure = null) =>
        BuildingMgr.Instance.Claim<S_HOME_ACCELERATE_TIME>(request, OnHOME_ACCELERATE_TIME, onFailure);
}
