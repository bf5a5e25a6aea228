/*
 * Draws one step of the road: up to two gifts, a glow if it is next and must be paid for, and a
 * line with the price or the word for received. The constructor derives the state from the step's
 * number and the current one, and passes it to the gifts with the callback for a tap. PriceOf also
 * serves the form's button.
 */
using Activity;

namespace Vantry.Game;

/// <summary>One step of an endless pack, with its rewards and its price.</summary>
internal sealed class UnlimitPackItem : UINode
{
    public const float Breadth = 118;
    private const int c_MaxGains = 2;

    /// <param name="index">The step's number, from 1 on.</param>
    /// <param name="curIndex">The number of the step that can be taken now.</param>
    /// <param name="take">Takes that step.</param>
    public UnlimitPackItem(int index, int source, ACTIVITY_UNLIMIT_REWARD data, int curIndex, Action take)
        : base(nameof(UnlimitPackItem), Breadth, 232)
    {
        bool isNext = index == curIndex;
        var progress = RewardState.Locked;
        if (isNext)
        {
            progress = UnlimitPackMgr.IsFreeOrAdvert(data.ProductId) ? RewardState.Claimable : RewardState.Open;
        }
        else if (index < curIndex || curIndex < 0)
        {
            progress = RewardState.Claimed;
        }

        if (isNext && progress == RewardState.Open)
        {
            Add(Ui.Glow(Breadth * 1.6f, Theme.Buy).CenteredAt(Breadth / 2, 78 + Breadth / 2));
        }

        var gains = GainsOf(source, data).Take(c_MaxGains).ToList();
        for (int i = 0; i < gains.Count; i++)
        {
            // The first gift is 118 wide and sits at 78. The second is 84 wide, centred above it
            // at the top.
            float size = Breadth - i * 34;
            Add(new GiftTap(gains[i], size, progress, take).FromTopLeft((Breadth - size) / 2, i == 0 ? 78 : 0, size));
        }

        Add(
            Ui.Text(progress == RewardState.Claimed ? Texts.Get("Common/Btn/Received") : PriceOf(data.ProductId), Role.Note, 0.5f)
                .FromTopLeft(-13, 200, Breadth + 26, 30)
        );
    }

    /// <summary>The price in words: free, an advert, diamonds, or money.</summary>
    public static string PriceOf(int product)
    {
        string free = Texts.Get("Common/Free");
        if (product == 0)
        {
            return free;
        }

        var row = GameEntry.ConfigTable.Tables.DTProduct.GetOrDefault(product);
        // A product id without a row gives no text, unlike id 0, which is free.
        return row?.PurchaseType switch
        {
            null => "",
            PurchaseType.AdsType => Texts.Get("Common/Btn/WatchADs"),
            PurchaseType.YuanType => Texts.Get("Common/YuanCount", row.Count),
            PurchaseType.ItemType => $"{row.Count} {GameResourceMgr.GetResourceName(row.CurrencyType)}",
            _ => free,
        };
    }

    /// <summary>
    /// In a pack from the table, a reward's id may name a group. Each entry of the group then gives
    /// its first draw, with the draw's own amount instead of the reward's quantity. Other ids are
    /// taken as the item itself.
    /// </summary>
    private static IEnumerable<CommonRewardInfo> GainsOf(int source, ACTIVITY_UNLIMIT_REWARD data) =>
        data.RewardConfigList.SelectMany(reward =>
            source == EndlessPackSource.Table && GameEntry.ConfigTable.Tables.DTRewardGroup.GetOrDefault(reward.ConfigId) is { } group
                ? group.RewardList.Select(static draw => new CommonRewardInfo(draw[0].ID, draw[0].Num))
                : [new CommonRewardInfo(reward.ConfigId, reward.Quantity)]
        );
}
