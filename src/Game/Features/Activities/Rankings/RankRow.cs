namespace Vantry.Game;

/// <summary>A place in a list: who has it, with how much, and what it brings.</summary>
internal sealed class RankRow : UINode
{
    public const float c_Height = 112, c_Extra = 38;
    private const float c_Gift = 76;
    private const int c_Podium = 3, c_Gifts = 3;

    public RankRow() : base(nameof(RankRow))
    {
    }

    /// <param name="scoreIcon">Stands before the score; the score is left out when there is none.</param>
    /// <param name="header">A line above it: where other prizes begin.</param>
    public RankRow Show(RankInfo info, string scoreIcon, string score, string header = "", bool isOwn = false)
    {
        this.DestroyChildren();
        var card = Add(Ui.Card(isOwn).Over(0, 0, 0, header == "" ? 0 : c_Extra));
        if (header != "")
        {
            Add(Ui.Text(header, Role.Soft, 0.5f).Sized(640, 32).At(0.5f, 1));
        }
        card.With(Badge(info.Ranking).At(0, 0.5f, 10));
        if (info.UID > 0)
        {
            var head = new PlayerHead(80).Show(info.HeadId, info.HeadFrameId);
            head.Clicked += () => FriendManager.Instance.ShowCard((int)info.UID);
            var vip = new Image().Put(340, 58, 44, 34);
            var level = vip.Add(Ui.Text("", Role.Label, 0.5f).Over());
            card.With(head.At(0, 0.5f, 84), Ui.Text(Markup.Escape(info.NickName)).Put(176, 14, 236, 36), vip);
            ShopManager.ChangeVipHead(vip, level, info.VipLevel, isOwn, false);
            card.Add(Ui.Pill(scoreIcon, score, 40).Put(174, 56));
        }
        else
        {
            card.Add(Ui.Text(Texts.Get("UI/RankActivity/NoOne"), Role.Soft).Put(100, 38, 300, 36));
        }
        var gifts = info.DRRewardGroup is { } group ? RewardInfoManager.GetRewardInfoByRewardGroupId(group.ID) : [];
        for (int i = 0, shown = Math.Min(gifts.Count, c_Gifts); i < shown; i++)
        {
            card.Add(UIExtension.Gift(gifts[i], c_Gift).At(1, 0.5f, -12 - (shown - 1 - i) * (c_Gift + 8), 2));
        }
        return this;
    }

    /// <summary>A medal for the first three, a number for the others.</summary>
    public static UINode Badge(int place, float size = 66) => Ui.Box(size, size, Ui.Picture($"Rank/gg_pm_{(place is > 0 and <= c_Podium ? place : c_Podium + 1)}", size).Over(),
        Ui.Text(place > c_Podium ? $"{place}" : place < 1 ? "-" : "", Role.Heading, 0.5f).Over(0, 2));
}
