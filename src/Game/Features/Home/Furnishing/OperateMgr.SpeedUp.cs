using HomeBuild;

namespace Vantry.Game;

// Spends speed-up time on production, trains and the clearing of fog.
public sealed partial class OperateMgr
{
    /// <summary>Speeds up a batch.</summary>
    /// <param name="isGuide">Whether a guide is showing it, in which case the first time is free.</param>
    public static void UseSpeedUp_Product(int speedUpTime, string itemId, int key, bool isGuide) =>
        Use(
            new C_HOME_ACCELERATE_TIME
            {
                ConsumeTime = speedUpTime,
                ConsumeType = SpeedUpTarget.Production,
                ItemId = itemId,
                Key = key,
                GuideFreeStatus = isGuide ? 1 : 0,
            }
        );

    /// <summary>Speeds up a train that is travelling.</summary>
    public static void UseSpeedUp_Train(int speedUpTime, string itemId, int orderId, Action? onFailure = null) =>
        Use(
            new C_HOME_ACCELERATE_TIME
            {
                ConsumeTime = speedUpTime,
                ConsumeType = SpeedUpTarget.Production,
                ItemId = itemId,
                OrderId = orderId,
            },
            onFailure
        );

    /// <summary>Speeds up the clearing of a fog area.</summary>
    public static void UseSpeedUp_FogUnlock(int speedUpTime, int fogAreaId, Action? onFailure = null) =>
        Use(
            new C_HOME_ACCELERATE_TIME
            {
                ConsumeTime = speedUpTime,
                ConsumeType = SpeedUpTarget.Fog,
                FogAreaId = fogAreaId,
            },
            onFailure
        );

    public static void OnHOME_ACCELERATE_TIME(S_HOME_ACCELERATE_TIME reply)
    {
        var buildings = BuildingMgr.Instance;
        if (reply.ConsumeType == SpeedUpTarget.Fog)
        {
            FogMgr.Instance.GetFogArea(reply.FogAreaId)?.OnSpeedUpTime(reply.WaitTime);
        }
        else if (reply.Key != 0)
        {
            // Forms read the new times from the record. A batch that is complete now is noticed with the next tick.
            buildings.GetBuildingInfo<ProductBuildingInfo>(reply.ItemId)?.UpdateQueue(reply.ProductQueue);
        }
        else if (reply.OrderId != 0)
        {
            buildings
                .GetBuildingInfo<TrainBuildingInfo>(reply.ItemId)
                ?.Orders.Find(order => order.Id == reply.OrderId)
                ?.SpeedUp(reply.WaitTime);
            buildings.GetBuild<TrainBuildItemCtrl>(reply.ItemId)?.OnSpeedUp(reply.OrderId);
        }
    }

    private static void Use(C_HOME_ACCELERATE_TIME request, Action? onFailure = null) =>
        BuildingMgr.Instance.Claim<S_HOME_ACCELERATE_TIME>(request, OnHOME_ACCELERATE_TIME, onFailure);
}
