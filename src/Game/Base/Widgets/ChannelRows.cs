namespace Vantry.Game;

/// <summary>Rows for the ways to get or use an item.</summary>
public static class ChannelRows
{
    private const float c_Height = 66;

    /// <summary>Adds rows for the use of an item, and for the ways to get it.</summary>
    public static void Fill(Scope scope, UINode parent, int configId)
    {
        parent.DestroyChildren();
        ItemAccessManager.Instance.GetMode(configId, 0, needChackChest: false);
        var (use, channels, _) = ItemAccessManager.Instance.channel!;
        if (use != null)
        {
            Add(scope, parent, configId, use);
        }

        AddWays(scope, parent, configId, channels);
    }

    /// <param name="scope">The rows are closed with this scope.</param>
    /// <param name="parent">The node for the rows.</param>
    /// <param name="configId">The id of the item.</param>
    /// <param name="channels">The ways, in their order.</param>
    /// <param name="isShowExchange">Whether missing items are also offered for diamonds.</param>
    /// <param name="needCount">The number of missing items.</param>
    public static void AddWays(
        Scope scope,
        UINode parent,
        int configId,
        IReadOnlyCollection<int> channels,
        bool isShowExchange = false,
        int needCount = 0
    )
    {
        var tables = GameEntry.ConfigTable.Tables;
        foreach (int id in channels)
        {
            bool isShown = id switch
            {
                Way.Exchange => isShowExchange && needCount > 0 && FastBuy.UnitPriceOf(tables, configId) > 0,
                Way.OpenBox => ChannelListManager.FindOwnedChest(configId) != 0,
                _ => true,
            };
            if (isShown && tables.DTChannelList.GetOrDefault(id) is { } channel)
            {
                Add(scope, parent, configId, channel, needCount);
            }
        }

        if (channels.Count == 0 && tables.DTChannelList.GetOrDefault(Way.Nowhere) is { } nowhere)
        {
            Add(scope, parent, configId, nowhere);
        }
    }

    // The node is added at once, to keep the order. Its content opens in a later frame.
    public static void Add(Scope scope, UINode parent, int configId, DRChannelList channel, int needCount = 0)
    {
        var place = parent.Add(Ui.Column().Sized(0, c_Height));
        scope.OpenUISubView(UISubViewId.CommonChannelItem, new CommonChannelItemParam(place, configId, needCount, channel));
    }
}
