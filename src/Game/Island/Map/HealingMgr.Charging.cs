using MergeItem;

namespace Vantry.Game;

public partial class HealingMgr
{
    public void ChargingItem(Vector2 startPos, int totalChargingPower, string chargingPowerId)
    {
        if (!IsOnIsland)
        {
            return;
        }

        List<ItemCtrl> needy = [.. ItemMgr.Instance.GetNeedChargeItems()];
        needy.ForEach(static item => item.Info.SetVirtualChargedValue(ItemMgr.GetMissingCharge(item)));
        var balls = PowerBall<ItemCtrl>.Split(needy, startPos, totalChargingPower, new ChargingNeeds());
        ItemMgr.SendOptimistic(
            new C_USE_CHARGE
            {
                ChargeId = chargingPowerId,
                OperationCode = GameEntry.Operation.Store(new ChargingInfo(balls)),
                ItemList =
                {
                    PowerBall<ItemCtrl>
                        .InStartOrder(balls)
                        .Select(static ball => new CHARGE_ITEM { ItemId = ball.Target.Info.ItemId, ChargeQuantity = ball.Power }),
                },
            }
        );
    }

    /// <summary>Lets the power fly to the items, and updates their meters.</summary>
    internal static void PlayChargingItemAnim(List<PowerBall<ItemCtrl>> balls) =>
        balls.ForEach(static ball =>
            PlayFlyingDrop(
                ball,
                "YueLu/YueLu_1",
                () =>
                {
                    (ball.Target.Entity as MergeItemEntity)?.UpdateCharge();
                    PlayChargingItemAnim(ball.Next);
                }
            )
        );

    private sealed class ChargingNeeds : PowerNeeds<ItemCtrl>
    {
        public override Vector2 PlaceOf(ItemCtrl item) => item.MetaTile!.Center.ToVector2();

        public override int NeedOf(ItemCtrl item) => item.Info.VirtualChargedValue;

        public override void ReservePower(ItemCtrl item, int power) => item.Info.SetVirtualChargedValue(NeedOf(item) - power);
    }
}

/// <summary>The balls of power that are shown when the server has replied.</summary>
internal sealed record ChargingInfo(List<PowerBall<ItemCtrl>> ChargingBallInfos);
