using GameExpand;

namespace Vantry.Game;

public sealed partial class ItemMgr
{
    /// <summary>Takes it off the map and into the travelling bag.</summary>
    public void PutInTravellingBag(string itemId, bool showTips)
    {
        if (GetItem(itemId) is { Info.ItemDef.CantStorage: false })
        {
            GameEntry.WebSocket.SendAsync(ProtoDef.MAP_ITEM_ADD_PACK, new C_MAP_ITEM_ADD_PACK { Token = UserDataManager.Instance.GetToken(), ItemId = itemId });
        }
    }
}
