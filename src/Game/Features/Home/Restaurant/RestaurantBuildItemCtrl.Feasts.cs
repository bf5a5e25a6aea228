using CommonMap;
using HomeBuild;

namespace Vantry.Game;

// Feasts, for which guests order dishes.
public sealed partial class RestaurantBuildItemCtrl
{
    /// <summary>The feasts are known.</summary>
    public void OnFeastInfo()
    {
    }

    public void RefreshFeastOrder(int orderId)
    {
    }

    public void SubmitFeastOrder(int orderId, IEnumerable<FETE_RECEPTION_ITEM> itemList)
    {
    }

    public void FeastOrderRefreshSpeedUp(int orderId)
    {
    }

    public void AddFeastNum(int num, Action? onAddFeastNum)
    {
    }

    // What the server answered. The record knows it already.
    public void OnSubmitFeastOrder(S_HOME_FETE_RECEPTION reply)
    {
    }

    public void OnRefreshFeastOrder(RESTAURANT_ORDER_INFO newOrderInfo)
    {
    }

    public void OnFeastOrderRefreshSpeedUp(int orderId, int speedUpTime)
    {
    }

    public void OnAddFeastNum(int num)
    {
    }
}
