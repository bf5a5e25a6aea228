namespace Vantry.Game;

/// <summary>The ways to what clears the fog, a button with a picture for each.</summary>
internal static class FogChannels
{
    /// <param name="parent">Takes the buttons; without any way it stays as it is.</param>
    /// <param name="currency">What the fog asks for.</param>
    /// <param name="onClick">Is told the way, and its place among them.</param>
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
            button.Add(Ui.CardRow(66, Ui.Picture("MainUI/" + channel.ChannelIcon, 50), Ui.Text(channel.Name).Growing(),
                new Surface("Arrow", Surfaces.Arrow, 4).Sized(40, 40)).Over());
        }
    }
}
