namespace Vantry.Game;

public static partial class UIExtension
{
    /// <summary>A reward of any kind. A tap tells what it is.</summary>
    public static UINode Gift(CommonRewardInfo gain, float size, Progress progress = Progress.Open, bool showsOne = true)
    {
        string count = gain.Count > 1 || showsOne ? GameResourceMgr.GetResourceNumText(gain.configId, gain.Count) : "", picture = PictureOf(gain.configId);
        var figure = FigureOf(gain.configId, picture);
        var gift = Ui.Gift(figure == null ? picture : "", count, (int)GameEntry.ConfigTable.Tables.GetItemQuality(gain.configId), size, progress);
        foreach (var slot in gift.Children.OfType<Slot>())
        {
            if (figure != null)
            {
                slot.Picture.Add(figure.Over());
            }
            slot.Clicked += () => GameEntry.UI.OpenItemAccessForm(gain.configId);
        }
        return gift;
    }

    /// <summary>Whatever can be given, in a square.</summary>
    public static UINode Picture(int configId, float size) =>
        PictureOf(configId) is var picture && FigureOf(configId, picture) is { } figure ? Ui.Box(size, size, figure.Over()) : Ui.Picture(picture, size);

    // Clothes of the player have a picture each.
    private static string PictureOf(int configId) =>
        GameEntry.ConfigTable.Tables.DTClothItem.GetOrDefault(configId) is { } cloth ? $"ClothItem/{cloth.Icon}" : GetUIEntityAssetName(configId);

    // Elves are put together from parts, also in another dress: what fits into a tile is their head. So are suits, and what is worn around a head.
    private static UINode? FigureOf(int configId, string picture) => picture.StartsWith("Elf/", StringComparison.Ordinal) ? new Portrait(picture)
        : picture == Avatar ? new FigureView(AvatarBody.Create(AvatarBody.PartsOf(configId)))
        : picture.StartsWith("UserPersonality/", StringComparison.Ordinal) ? Templates.CreatePicture(picture) as UINode : null;
}
