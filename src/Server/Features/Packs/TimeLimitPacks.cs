/*
 * Lists and sells packs while a calendar run of their table row is on. It stores nothing for the
 * player: RunOf works out the run from the row's weeks each time it is called. The query and the
 * sale both check the function and IsOn, so they follow the same times.
 */
using Activity;

namespace Vantry.Server;

/// <summary>Packs that are offered for some days, by the calendar.</summary>
internal sealed class TimeLimitPacks : Feature
{
    public TimeLimitPacks()
    {
        OnQuery<C_ACTIVITY_TIME_LIMIT_PACK_INFO, S_ACTIVITY_TIME_LIMIT_PACK_INFO>(
            static (player, _) =>
                new S_ACTIVITY_TIME_LIMIT_PACK_INFO
                {
                    TlpList =
                    {
                        Conditions.IsOpen(player, GameFunctionType.TimeLimitPack)
                            ? World.Rows<TimeLimitPack>().Where(row => IsOn(player, RunOf(row))).Select(row => Describe(player, row))
                            : [],
                    },
                }
        );
        AddProducts(
            ProductType.TimeLimitPack,
            static (player, product) => Conditions.IsOpen(player, GameFunctionType.TimeLimitPack) && IsOn(player, RunOf(product)),
            since: static (_, product) => RunOf(product)?.Start ?? 0
        );
    }

    /// <summary>
    /// No run at all counts as off, which is how a product that stands in no row is kept from sale.
    /// </summary>
    private static bool IsOn(Player player, Run? run) => run is { IsOn: true } && !player.IsRunOver(run, 0);

    /// <summary>
    /// The first row that contains the product decides. A product listed in two rows would follow
    /// only the times of the earlier one.
    /// </summary>
    private static Run? RunOf(DRProduct product) =>
        World.Rows<TimeLimitPack>().FirstOrDefault(row => row.Products.Contains(product.ID)) is { } row ? RunOf(row) : null;

    private static Run? RunOf(TimeLimitPack row) => Calendar.Next(row.Weeks.Select(week => (week, row.Day, row.Days, row.Products)));

    private static TIME_LIMIT_PACK_INFO Describe(Player player, TimeLimitPack row)
    {
        // The run can't be null here, because the query passes only rows for which IsOn was true.
        // Another caller would have to check that first.
        var run = RunOf(row)!;
        // Product IDs without a row in DTProduct become null and are dropped by OfType. The text
        // about the content names the first draw of each reward, so a draw list must not be empty.
        return new TIME_LIMIT_PACK_INFO
        {
            ActivityId = row.ID,
            StartAt = run.Start,
            EndAt = run.End,
            TimeLimitPackType = row.Type,
            TimeLimitPackAutoShow = row.AutoShow ? 1 : 0,
            TlpEntranceStyle = row.EntranceStyle,
            TlpPackText = player.Text(row.KeyText),
            TlpPackImage = row.Image,
            TlpPackTitle = row.Title,
            TlpPackDressId = row.Dress,
            TlpPackList =
            {
                row
                    .Products.Select(World.Tables.DTProduct.GetOrDefault)
                    .OfType<DRProduct>()
                    .Select(product => new TIME_LIMIT_PACK_LIST
                    {
                        Id = product.ID,
                        BuyCount = Purchases.ShownCountOf(player, product),
                        Content = RewardText.Format(
                            product
                                .ItemReward.SelectMany(static group => World.Tables.DTRewardGroup[group].RewardList)
                                .Select(static draw => (draw[0].ID, draw[0].Num))
                        ),
                    }),
            },
        };
    }
}
