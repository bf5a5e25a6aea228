/*
 * Builds the season's part of the reply to the client's info query from the season's rows, the
 * product tables and the player's SeasonData. The first Describe fills the whole message and calls
 * the second for each pack, while the Text helpers turn numbers and goods into the strings that
 * the message carries. The handler in the constructor asks IsOn first and passes data from
 * RequireData, so data.Pass exists here. Tasks and level rewards come from the same TasksOf and
 * LevelRewardsOf that claiming uses, so what is shown and what is given agree.
 */
using Activity;

namespace Vantry.Server;

// How the server describes a season to the client.
internal sealed partial class SeasonPass
{
    /// <summary>
    /// Needs a current Run and a data.Pass that isn't null; neither is checked here.
    /// </summary>
    private ACTIVITY_BP1 Describe(Player player, SeasonData data)
    {
        var season = SeasonOf(data);
        var pass = data.Pass;
        var road = LevelRewardsOf(data);
        // Start and end come from the current run, but titles, packs and the last rewards from the
        // season stored in data.
        var run = Run!;
        // The reward list runs from 1 to MaxLevel, so its last entry has no SeasonLevel row and
        // shows the season's Last rewards. A ware that was never exchanged enters the adjustment
        // with a count of 0. The task lists leave out tasks whose front task isn't claimed yet.
        return new ACTIVITY_BP1
        {
            Bp1ActText = string.Join('|', season.KeyTitle.Select(term => player.Text(term))),
            Bp1EntranceStyle = Text(season.ID),
            Bp1StartAt = run.Start,
            Bp1EndAt = run.End,
            Bp1ShowElf = Text(season.ShowElf),
            Bp1ShowItem = string.Join(';', season.ShowItem),
            Bp1ShowItem1Text = player.Text(season.KeyItems[0]),
            Bp1ShowItem2Text = player.Text(season.KeyItems[1]),
            Bp1UpgradePackId = season.Upgrade.Product,
            Bp1LuxuryPackId = season.Luxury.Product,
            Bp1PriceDiffPackId = season.Luxury.PriceDiff,
            Bp1UpgradePackShowReward = Text(season.Upgrade.Show),
            Bp1UpgradePackWelfareText = string.Join('|', season.Upgrade.KeyWelfare),
            Bp1LuxuryPackShowReward = Text(season.Luxury.Show),
            Bp1LuxuryPackWelfare = string.Join('|', season.Luxury.KeyWelfare),
            Bp1ExtraReward = TextOf(season.Luxury.Product),
            Bp1Level = pass.Level,
            Bp1Exp = pass.Exp,
            Bp1PayType = pass.Tier,
            Bp1FreeRewardLevel = pass.FreeTaken,
            Bp1PayRewardLevel = pass.PaidTaken,
            Bp1RewardList =
            {
                Enumerable
                    .Range(1, MaxLevel)
                    .Select(level => new ACTIVITY_BP1_REWARD
                    {
                        Level = level,
                        RewardFree = Text(road(level, isPaid: false)),
                        RewardPay = Text(road(level, isPaid: true)),
                    }),
            },
            Bp1PackList = { season.Packs.Select(pack => Describe(player, pack)) },
            Bp1ShopList =
            {
                World
                    .Rows<SeasonWare>()
                    .Select(ware => new ACTIVITY_BP1_SHOP
                    {
                        Id = ware.ID,
                        ConfigId = ware.ConfigID,
                        Quantity = ware.Quantity,
                        Limit = ware.Limit,
                        PriceType = ware.PriceType,
                        Price = ware.Price,
                        BuyQuantity = Purchases.AdjustBoughtCount(
                            player,
                            ware.ConfigID,
                            ware.Limit,
                            data.Exchanged.GetValueOrDefault(ware.ID)
                        ),
                    }),
            },
            DayTaskList = { Passes.Describe(player, TasksOf(player, data, PassRules.Daily)) },
            ChallengeTaskList = { Passes.Describe(player, TasksOf(player, data, PassRules.Challenge)) },
        };
    }

    private static ACTIVITY_BP1_PACK Describe(Player player, SeasonPack pack)
    {
        var product = World.Tables.DTProduct[pack.Product];
        return new ACTIVITY_BP1_PACK
        {
            Id = product.ID,
            Name = player.Text(product.KeyName),
            Text = player.Text(product.KeyDesc),
            Image = pack.Image,
            Content = TextOf(product.ID),
            BuyCount = Purchases.ShownCountOf(player, product),
        };
    }

    /// <summary>
    /// The invariant culture keeps the text independent of the server's locale.
    /// </summary>
    private static string Text(int id) => id.ToString(CultureInfo.InvariantCulture);

    private static string Text(IEnumerable<Goods> gifts) => RewardText.Format(gifts.Select(static gift => (gift.ID, gift.Count)));

    /// <summary>
    /// Flattens the product's reward groups, their draws and the things in each draw into one list.
    /// Two groups with two draws of one thing each give four entries, and an ID that occurs twice
    /// is passed on twice, not summed.
    /// </summary>
    private static string TextOf(int product) =>
        RewardText.Format(
            World
                .Tables.DTProduct[product]
                .ItemReward.SelectMany(static group => World.Tables.DTRewardGroup[group].RewardList)
                .SelectMany(static draw => draw)
                .Select(static thing => (thing.ID, thing.Num))
        );
}
