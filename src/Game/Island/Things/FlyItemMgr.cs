using CommonMap;

namespace Vantry.Game;

/// <summary>Things that float over the map.</summary>
public sealed class FlyItemMgr : SingLeton<FlyItemMgr>
{
    /// <param name="server">The server's record of it.</param>
    /// <param name="isInit">It was there before the map was built.</param>
    /// <param name="onShow">It has appeared.</param>
    public void CreateFlyItem(FLY_ITEM server, bool isInit, Action onShow) => onShow();

    public void UpdateFlyItem(FLY_ITEM server)
    {
    }

    public void RemoveFlyItem(string flyItemId)
    {
    }

    public void RemoveAllFlyItem()
    {
    }
}
