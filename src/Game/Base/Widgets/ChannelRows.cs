namespace Vantry.Game;

/// <summary>The ways to get a thing, a row for each.</summary>
public static class ChannelRows
{
    private const float c_Height = 66;
    private const int c_Exchange = 10017, c_Chest = 10018, c_Nowhere = 90002;

    /// <summary>Where it is used, and where it comes from.</summary>
    public static void Fill(Scope scope, UINode parent, int configId)
    {
        parent.DestroyChildren();
        ItemAccessManager.Instance.GetMode(configId, 0, false);
        var (use, channels, _) = ItemAccessManager.Instance.channel!;
        if (use != null)
        {
            Add(scope, parent, configId, use);
        }
        AddWays(scope, parent, configId, channels);
    }

    /// <param name="scope">As long as they are shown.</param>
    /// <param name="parent">Where they stand.</param>
    /// <param name="configId">What they lead to.</param>
    /// <param name="channels">In this order.</param>
    /// <param name="isShowExchange">What is missing can be had for diamonds too.</param>
    /// <param name="needCount">How many are missing.</param>
    public static void AddWays(Scope scope, UINode parent, int configId, IReadOnlyCollection<int> channels, bool isShowExchange = false, int needCount = 0)
    {
        var tables = GameEntry.ConfigTable.Tables;
        foreach (int id in channels)
        {
            bool isShown = id switch
            {
                c_Exchange => isShowExchange && needCount > 0 && FastBuy.RateOf(tables, configId) > 0,
                c_Chest => ChannelListManager.OwnedChestWith(configId) != 0,
                _ => true
            };
            if (isShown && tables.DTChannelList.GetOrDefault(id) is { } channel)
            {
                Add(scope, parent, configId, channel, needCount);
            }
        }
        if (channels.Count == 0 && tables.DTChannelList.GetOrDefault(c_Nowhere) is { } nowhere)
        {
            Add(scope, parent, configId, nowhere);
        }
    }

    // The row comes in a later frame; its place is there at once.
    public static void Add(Scope scope, UINode parent, int configId, DRChannelList channel, int needCount = 0)
    {
        var place = parent.Add(Ui.Column().Sized(0, c_Height));
        scope.OpenUISubView(UISubViewId.CommonChannelItem, new CommonChannelItemParam(place, configId, needCount, channel));
    }
}
