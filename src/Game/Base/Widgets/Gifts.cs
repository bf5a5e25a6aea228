namespace Vantry.Game;

public static partial class UIExtension
{
    /// <summary>A reward of any kind. A tap tells what it is.</summary>
    public static UINode Gift(CommonRewardInfo gain, float size, Progress progress = Progress.Open, bool showsOne = true)
    {
        string count = gain.Count > 1 || showsOne ? GameResourceMgr.GetResourceNumText(gain.configId, gain.Count) : "", picture = PictureOf(gain.configId);
        // Elves are put together from parts, also in another dress: what fits into a tile is their head.
        bool isElf = picture.StartsWith("Elf/", StringComparison.Ordinal), isSuit = picture == Avatar,
            isPainted = picture.StartsWith("UserPersonality/", StringComparison.Ordinal);
        var gift = Ui.Gift(isElf || isSuit || isPainted ? "" : picture, count, (int)GameEntry.ConfigTable.Tables.GetItemQuality(gain.configId), size, progress);
        foreach (var slot in gift.Children.OfType<Slot>())
        {
            if (isElf)
            {
                slot.Picture.Add(new Portrait(picture).Over());
            }
            else if (isPainted && Templates.CreatePicture(picture) is UINode painted)
            {
                slot.Picture.Add(painted.Over());
            }
            else if (isSuit)
            {
                slot.Picture.Add(new FigureView(AvatarBody.Create(AvatarBody.PartsOf(gain.configId))).Over());
            }
            slot.Clicked += () => GameEntry.UI.OpenItemAccessForm(gain.configId);
        }
        return gift;
    }

    // Clothes of the player have a picture each.
    private static string PictureOf(int configId) =>
        GameEntry.ConfigTable.Tables.DTClothItem.GetOrDefault(configId) is { } cloth ? $"ClothItem/{cloth.Icon}" : GetUIEntityAssetName(configId);
}
