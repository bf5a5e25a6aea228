namespace Vantry.Game;

public static partial class UIExtension
{
    /// <summary>A reward of any kind. A tap tells what it is.</summary>
    public static UINode Gift(CommonRewardInfo gain, float size, Progress progress = Progress.Open, bool showsOne = true)
    {
        string count = gain.Count > 1 || showsOne ? GameResourceMgr.GetResourceNumText(gain.configId, gain.Count) : "";
        var gift = Ui.Gift(GetUIEntityAssetName(gain.configId), count, (int)GameEntry.ConfigTable.Tables.GetItemQuality(gain.configId), size, progress);
        foreach (var slot in gift.Children.OfType<Slot>())
        {
            slot.Clicked += () => GameEntry.UI.OpenItemAccessForm(gain.configId);
        }
        return gift;
    }
}
