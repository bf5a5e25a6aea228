namespace Vantry.Game;

/// <summary>The ways to get a thing, a row for each.</summary>
public static class ChannelRows
{
    private const float c_Height = 66;
    private const int c_Exchange = 10017, c_Chest = 10018, c_Nowhere = 90002;

    /// <param name="isShowExchange">What is missing can be had for diamonds too.</param>
    public static void Fill(Scope scope, UINode parent, int configId, bool isShowExchange = false, int needCount = 0)
    {
        parent.DestroyChildren();
        var tables = GameEntry.ConfigTable.Tables;
        ItemAccessManager.Instance.GetMode(configId, 0, false);
        var (use, channels, _) = ItemAccessManager.Instance.channel!;
        if (use != null)
        {
            Add(use, 0);
        }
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
                Add(channel, needCount);
            }
        }
        if (channels.Count == 0 && tables.DTChannelList.GetOrDefault(c_Nowhere) is { } nowhere)
        {
            Add(nowhere, 0);
        }

        // The row comes in a later frame; its place is there at once.
        void Add(DRChannelList channel, int count)
        {
            var place = parent.Add(Ui.Column().Sized(0, c_Height));
            scope.OpenUISubView(UISubViewId.CommonChannelItem, new CommonChannelItemParam(place, configId, count, channel));
        }
    }
}
