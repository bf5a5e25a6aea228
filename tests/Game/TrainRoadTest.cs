/*
 * Loads every carriage of order 1, sees the train leave, skips an hour and takes the reward. The
 * order and the snail are fetched once and then watched throughout, so the checks follow the same
 * objects through departure, return and reset.
 */
using System.Numerics;
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>A snail train, from the tap on its station to the presents that it brings.</summary>
public sealed class TrainRoadTest : PlayTest
{
    private const int c_Halt = 600002;

    private static TrainBuildItemCtrl Halt => BuildingMgr.Instance.GetBuild<TrainBuildItemCtrl>(c_Halt)!;

    [Fact]
    public void A_train_is_loaded_leaves_the_street_and_comes_back_with_presents()
    {
        EnterAfter(static player => Furnished.Street(player, 1));
        Hand.GoTo(MapMgr.HomeMapId);
        Hand.WaitFor("the station", static () => Halt.TrainEntity != null);
        var order = Halt.GetOrderInfo(1)!;
        var snail = Halt.TrainEntity!.Node.Find("AnimTarget/Track1/Train/Snail")!;
        GameEntry.CameraManager.SetCamera(Halt.TrainEntity.Node.Position.ToVector2());
        Hand.Wait(1);
        // Taps 3 units above the station's position, which the camera was centred on just before.
        Hand.TapAt(Camera.Main.WorldToScreen(Halt.TrainEntity.Node.Position.ToVector2() + new Vector2(0, 3)));
        Hand.Get(nameof(TrainForm));
        Hand.Wait(1);
        for (int i = 1; i <= order.OrderItemInfos.Count; i++)
        {
            // Checked before each load, so the train may leave only after the last carriage.
            // Carriages count from 1 and the list from 0.
            Assert.False(order.IsDepart);
            Hand.Tap($"Train1/Rails/Carriage{i}");
            Hand.Tap("BtnLading");
            Hand.WaitFor("the load", () => order.OrderItemInfos[i - 1].Filled);
        }
        Assert.True(order.IsDepart);
        Hand.WaitFor("the departure", () => !snail.Active);
        Hand.Tap("BtnClose");
        Hand.WaitFor("the street", static () => GameEntry.UI.GetUIForm(UIFormId.TrainForm) == null);
        WallClock.Skip(TimeSpan.FromHours(1));
        Hand.WaitFor("the return", () => order.IsComplete && snail.Active);
        // Read before the reward is taken, since only the rise is checked and not an amount.
        int copper = UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.CopperCoin);
        Halt.OpenBuildForm();
        Hand.Wait(1);
        Hand.Tap("BtnReward");
        Hand.WaitFor("the copper", () => UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.CopperCoin) > copper);
        // The reward counts one finished order and makes the same order ready to be loaded again.
        Assert.Equal((1, false, false), (Halt.TrainInfo.AllOrderCount, order.IsDepart, order.OrderItemInfos[0].Filled));
        Assert.Empty(Errors);
    }
}
