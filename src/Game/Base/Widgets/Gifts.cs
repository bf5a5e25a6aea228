namespace Vantry.Game;

public static partial class UIExtension
{
    // The height of a figure with the tallest hat, in its own pixels.
    private const float c_HeightWithHat = 230;

    /// <summary>A reward of any kind. A tap opens its description.</summary>
    public static UINode Gift(CommonRewardInfo gain, float size, RewardState progress = RewardState.Open, bool showsOne = true)
    {
        string count = gain.Count > 1 || showsOne ? GameResourceMgr.GetResourceNumText(gain.configId, gain.Count) : "";
        string picture = PictureOf(gain.configId);
        var figure = FigureOf(gain.configId, picture);
        var gift = Ui.RewardSlot(
            figure == null ? picture : "",
            count,
            (int)GameEntry.ConfigTable.Tables.GetItemQuality(gain.configId),
            size,
            progress
        );
        foreach (var slot in gift.Children.OfType<Slot>())
        {
            if (figure != null)
            {
                slot.Picture.Add(figure.Stretched());
            }

            slot.Clicked += () =>
            {
                if (ClaimStreak.IsOver)
                {
                    GameEntry.UI.OpenItemAccessForm(gain.configId, rewardNum: gain.Count);
                }
            };
        }

        return gift;
    }

    /// <summary>A square picture for any configuration id.</summary>
    public static UINode ItemPicture(int configId, float size)
    {
        string picture = PictureOf(configId);
        return FigureOf(configId, picture) is { } figure ? Ui.Box(size, size, figure.Stretched()) : Ui.Picture(picture, size);
    }

    // Each piece of clothes has a picture.
    private static string PictureOf(int configId) =>
        GameEntry.ConfigTable.Tables.DTClothItem.GetOrDefault(configId) is { } cloth
            ? $"ClothItem/{cloth.Icon}"
            : GetUIEntityAssetName(configId);

    // Elves, suits and frames are drawn from parts. Of elves only the head is shown, because there is no room for more.
    private static UINode? FigureOf(int configId, string picture)
    {
        if (picture.StartsWith("Elf/", StringComparison.Ordinal))
        {
            return new Portrait(picture);
        }

        if (picture == Avatar)
        {
            return new FigureView(AvatarBody.Create(AvatarBody.PartsOf(configId))) { FigureHeight = c_HeightWithHat };
        }

        return picture.StartsWith("UserPersonality/", StringComparison.Ordinal) ? Templates.CreatePicture(picture) as UINode : null;
    }
}
