/*
 * Decides which mall products are on offer, builds the mall's page and passes purchases on to
 * Purchases. The constructor registers an offer rule for normal packs, and one for Yubi packs
 * together with their extra gifts. The page goes from labels that pass IsListed, grouped by mall,
 * to Describe, which fills in the packs of a label and, for a fund label, the fund from Funds.
 * IsUnlocked serves both the offer rule and the page, so a pack shown as locked isn't offered
 * through that entry.
 */
using Activity;

namespace Vantry.Server;

/// <summary>The mall: what it offers to a player, and purchases with currencies and adverts.</summary>
internal sealed class Shops : Feature
{
    public Shops()
    {
        // One matching pack is enough if a product is in several. A pack whose label doesn't exist
        // is passed over.
        AddProducts(
            ProductType.Normal,
            static (player, product) =>
                Conditions.IsOpen(player, GameFunctionType.Shop)
                && World.Tables.DTMallPack.DataList.Any(pack =>
                    pack.ProductID == product.ID
                    && IsUnlocked(player, pack)
                    && World.Tables.DTMallLabel.GetOrDefault(pack.MallLabelID) is { } label
                    && Conditions.IsMet(player, label.UnlockCondition)
                )
        );
        // The extra gifts depend on whether this is the first purchase. The test for 1 fits only
        // if the count already includes the purchase being delivered; Describe, which looks before
        // a purchase, tests for 0.
        AddProducts(
            ProductType.YubiPack,
            static (_, product) => World.Tables.DTYubiPack.GetOrDefault(product.ID) != null,
            static (player, product, resource) =>
                ShopRules
                    .ExtraOf(World.Tables.DTYubiPack[product.ID], product, Purchases.CountOf(player, product) == 1)
                    .ForEach(reward => player.Give(reward, 1, resource))
        );
        OnQuery<C_ACTIVITY_MALL_INFO, S_ACTIVITY_MALL_INFO>(
            static (player, _) =>
                new S_ACTIVITY_MALL_INFO
                {
                    List =
                    {
                        World
                            .Tables.DTMallLabel.DataList.Where(label => IsListed(player, label))
                            .GroupBy(static label => label.Mall)
                            .Select(type => new ACTIVITY_TYPE
                            {
                                TypeId = type.Key,
                                LabelList = { type.Select(label => Describe(player, label)) },
                            }),
                    },
                }
        );
        OnCommand<C_ACTIVITY_MALL_BUY_PRODUCT, S_ACTIVITY_MALL_BUY_PRODUCT>(
            static (player, request) =>
            {
                var reply = new S_ACTIVITY_MALL_BUY_PRODUCT { ProductId = request.ProductId, Resource = new RESOURCE() };
                // Buy gets the reply's own resource to fill in, so the resource must exist before
                // this call.
                reply.BuyCount = Purchases.Buy(player, request.ProductId, request.Count, reply.Resource);
                return reply;
            }
        );
    }

    /// <summary>
    /// Hides labels whose feature isn't open to the player yet. A label's UnlockCondition plays no
    /// part here; the offer rule for normal packs tests it.
    /// </summary>
    private static bool IsListed(Player player, DRMallLabel label) =>
        label.LabelType switch
        {
            ShopType.Subscribe => Conditions.IsOpen(player, GameFunctionType.MonthCard),
            ShopType.Fund => Conditions.IsOpen(player, GameFunctionType.Fund),
            ShopType.VIP => Conditions.IsOpen(player, GameFunctionType.VIP),
            _ => true,
        };

    /// <summary>
    /// A pack without conditions is unlocked.
    /// </summary>
    private static bool IsUnlocked(Player player, DRMallPack pack) =>
        pack.UnlockCondition.TrueForAll(condition => Conditions.IsMet(player, condition));

    private static ACTIVITY_LABEL Describe(Player player, DRMallLabel label)
    {
        var tables = World.Tables;
        var shown = new ACTIVITY_LABEL { LabelId = label.ID };
        // A ReCharge label shows all rows of DTYubiPack, whichever label it is, and these are
        // never locked. Other labels show only the packs that name them.
        shown.PackList.AddRange(
            label.LabelType == ShopType.ReCharge
                ? tables.DTYubiPack.DataList.Select(row => new ACTIVITY_PACK
                {
                    Product = Purchases.Describe(player, tables.DTProduct[row.ID]),
                    IsUnLock = true,
                    IsFirstDouble = row.FirstDouble && Purchases.CountOf(player, tables.DTProduct[row.ID]) == 0,
                })
                : tables
                    .DTMallPack.DataList.Where(pack => pack.MallLabelID == label.ID)
                    .Select(pack => new ACTIVITY_PACK
                    {
                        Product = Purchases.Describe(player, tables.DTProduct[pack.ProductID]),
                        PackId = pack.ID,
                        IsUnLock = IsUnlocked(player, pack),
                    })
        );
        // The first parameter of a fund label is the id of a row in DTFundPack, so such a label
        // needs at least one parameter. The type is tested first, so other labels may have none.
        // If the row doesn't exist, GrowthFund stays unset.
        if (label.LabelType == ShopType.Fund && tables.DTFundPack.GetOrDefault(label.LabelPara[0]) is { } fund)
        {
            shown.GrowthFund = Funds.Describe(player, fund);
        }

        return shown;
    }
}
