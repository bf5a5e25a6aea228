namespace Vantry.Game;

/// <summary>Buttons that lead to the sources of the currency that clears fog.</summary>
internal static class FogChannels
{
    /// <param name="parent">The node for the buttons. It isn't changed if the currency has no sources.</param>
    /// <param name="currency">The currency that the fog costs.</param>
    /// <param name="onClick">Gets the chosen source and its index.</param>
    public static void Fill(UINode parent, CurrencyType currency, Action<DRChannelList, int> onClick)
    {
        if (GameEntry.ConfigTable.Tables.DTItemCurrencyDef.GetOrDefault((int)currency)?.GetChannel_Ref is not { Count: > 0 } channels)
        {
            return;
        }

        parent.DestroyChildren();
        for (int i = 0; i < channels.Count; i++)
        {
            if (channels[i] is not { } channel)
            {
                continue;
            }

            int place = i;
            var button = parent.Add(new Button("BtnChannel").OnClicked(() => onClick(channel, place)).Sized(0, 66));
            button.Add(
                Ui.CardRow(
                        66,
                        Ui.Picture("MainUI/" + channel.ChannelIcon, 50),
                        Ui.Text(channel.Name).Flexible(),
                        new Surface("Arrow", Surfaces.Arrow, 4).Sized(40, 40)
                    )
                    .Stretched()
            );
        }
    }
}
