namespace Vantry.Game;

/// <summary>A place in a list, with the player, the score and the prize.</summary>
internal sealed class RankRow : UINode
{
    public const float c_Height = 112;
    public const float c_HeaderHeight = 38;
    private const float c_GiftSize = 76;
    private const float c_BadgeSize = 66;
    private const float c_MaxNameWidth = 184;
    private const int c_PodiumPlaces = 3;
    private const int c_VisibleGifts = 3;

    public RankRow()
        : base(nameof(RankRow)) { }

    /// <summary>The text for a player who has no place.</summary>
    public string NoPlace { get; init; } = "-";

    /// <param name="scoreIcon">The icon in front of the score.</param>
    /// <param name="header">The text above the row where a new group of prizes begins; "" for none.</param>
    /// <param name="neededScore">The score that the place needs; 0 for none.</param>
    public RankRow Show(RankInfo info, string scoreIcon, string score, string header = "", bool isOwn = false, int neededScore = 0)
    {
        this.DestroyChildren();
        var card = Add(Ui.Card(isOwn).Stretched(0, 0, 0, header == "" ? 0 : c_HeaderHeight));
        if (header != "")
        {
            var line = Add(Ui.Row(Ui.Text(header, Role.Soft)).Sized(640, 32).AtAnchor(0.5f, 1));
            if (neededScore > 0)
            {
                line.With(Ui.Picture(scoreIcon, 30), Ui.Text($"{neededScore}", Role.Soft));
            }

            line.MainAlign = Align.Center;
        }

        card.With(Badge(info.Ranking, NoPlace).AtAnchor(0, 0.5f, 10));
        if (info.UID > 0)
        {
            var head = new PlayerHead(80).Show(info.HeadId, info.HeadFrameId);
            head.Clicked += () => FriendManager.Instance.ShowCard((int)info.UID);
            var name = Ui.Text(Markup.Escape(info.NickName));
            name.Sized(MathF.Min(name.Measure(float.PositiveInfinity).X, c_MaxNameWidth), 36);
            card.With(head.AtAnchor(0, 0.5f, 84), Ui.Row(name, new VipBadge().Show(info.VipLevel)).FromTopLeft(176, 14, 236, 36));
            card.Add(Ui.Pill(scoreIcon, score, 40).FromTopLeft(174, 56));
        }
        else
        {
            card.Add(
                Ui.Text(Texts.Get(neededScore > 0 ? "UI/RankActivity/NeedToMeet" : "UI/RankActivity/NoOne"), Role.Soft)
                    .FromTopLeft(100, neededScore > 0 ? 14 : 38, 300, 36)
            );
            if (neededScore > 0)
            {
                card.Add(Ui.Pill(scoreIcon, $"{neededScore}", 40).FromTopLeft(98, 56));
            }
        }

        var gifts = info.DRRewardGroup is { } group ? RewardInfoManager.GetRewardInfoByRewardGroupId(group.ID) : [];
        var strip = new LinearBox(true) { Gap = 8 }.With([.. gifts.Select(static gift => UIExtension.Gift(gift, c_GiftSize))]);
        float width = Math.Min(gifts.Count, c_VisibleGifts) * (c_GiftSize + 8) - 8;
        if (gifts.Count > c_VisibleGifts)
        {
            // If there are more prizes than fit, they can be scrolled.
            var scroll = new ScrollView(false) { ShowsBar = false };
            ((LinearBox)scroll.Content).Add(strip);
            card.Add(scroll.Sized(width, c_GiftSize + 4).AtAnchor(1, 0.5f, -12, 2));
        }
        else if (gifts.Count > 0)
        {
            card.Add(strip.Sized(width, c_GiftSize).AtAnchor(1, 0.5f, -12, 2));
        }

        return this;
    }

    /// <summary>A medal for the first three places, a number for the others.</summary>
    private static UINode Badge(int place, string noPlace) =>
        Ui.Box(
            c_BadgeSize,
            c_BadgeSize,
            Ui.Picture($"Rank/gg_pm_{(place is > 0 and <= c_PodiumPlaces ? place : c_PodiumPlaces + 1)}", c_BadgeSize).Stretched(),
            Ui.Text(
                    place > c_PodiumPlaces ? $"{place}"
                        : place < 1 ? noPlace
                        : "",
                    Role.Heading,
                    0.5f
                )
                .Stretched(0, 2)
        );
}
