using CommonMap;

namespace Vantry.Game;

/// <summary>An item that a guest has ordered, or the load of a carriage of a train.</summary>
public sealed class OrderItemInfo
{
    public OrderItemInfo(ORDER_ITEM_LIST server) => Refresh(server);

    /// <summary>The item's number within the order.</summary>
    public int Id { get; private set; }
    public int ConfigId { get; private set; }
    public int NeedNum { get; private set; }
    public int InstalledNum { get; set; }

    /// <summary>The number of the carriage of the same train that friends were asked to fill; 0 for none.</summary>
    public int allFriendCanLadingStatusProdId { get; set; }

    /// <summary>Whether a request to load the carriage is on its way.</summary>
    public bool IsLading { get; set; }
    public List<CHAT_HELP_DATA> chatData { get; } = [];

    public int RemainingNeedNum => NeedNum - InstalledNum;
    public int CurrNum => GameResourceMgr.GetResourceNum(ConfigId);
    public bool Filled => InstalledNum >= NeedNum;
    public bool IsMeet => Filled || CanFilled;
    public bool CanFilled => !Filled && GameResourceMgr.SatisfyResourceNum(ConfigId, RemainingNeedNum);
    public bool IsTrainCallHelp => allFriendCanLadingStatusProdId >= 1 && allFriendCanLadingStatusProdId != Id;
    public bool IsCallHelp => allFriendCanLadingStatusProdId == Id && !IsLading;

    /// <summary>Updates a list from the server. Objects that stay in their places are kept, since forms and entities hold them.</summary>
    public static void Refresh(List<OrderItemInfo> items, IReadOnlyList<ORDER_ITEM_LIST> serverItems)
    {
        if (items.Count > serverItems.Count)
        {
            items.RemoveRange(serverItems.Count, items.Count - serverItems.Count);
        }

        for (int i = 0; i < serverItems.Count; i++)
        {
            if (i < items.Count)
            {
                items[i].Refresh(serverItems[i]);
            }
            else
            {
                items.Add(new OrderItemInfo(serverItems[i]));
            }
        }
    }

    public void Refresh(ORDER_ITEM_LIST server)
    {
        Id = server.ProdId;
        ConfigId = server.ItemId;
        NeedNum = server.Quantity;
        InstalledNum = server.InstalledNum;
        IsLading = false;
        chatData.Clear();
        chatData.AddRange(server.ChatHelpData);
    }
}
