namespace Vantry.Game;

/// <summary>The ways to get a currency, a row for each.</summary>
public static class ChannelRows
{
    public static void Fill(LinearBox parent, int currency)
    {
        parent.DestroyChildren();
        foreach (var channel in GameEntry.ConfigTable.Tables.DTItemCurrencyDef.GetOrDefault(currency)?.GetChannel_Ref ?? [])
        {
            if (channel != null)
            {
                parent.Add(Ui.CardRow(66, Ui.Text(channel.Name)));
            }
        }
    }
}
