/*
 * Sells packs whose offers are kept by Offers. The client reports that a condition is met,
 * GetOffers lets Offers check it and start the offer, and the reply lists what can be bought now.
 */
using Pack;

namespace Vantry.Server;

/// <summary>Packs that are offered after something has happened, and match it.</summary>
internal sealed class TriggerPacks : Feature
{
    /// <summary>
    /// Delivery sets End to the present, which Offers.Current already treats as ended. This also
    /// matters for an offer without a limit: its End is 0, and Offers starts a pack again only if
    /// the last End is above 0.
    /// </summary>
    public TriggerPacks()
    {
        OnQuery<C_PACK_GET_TRIGGER_PACK_INFO, S_PACK_GET_TRIGGER_PACK_INFO>(GetOffers);
        // Buying the pack ends the offer, so it comes again after its usual pause.
        AddProducts(
            ProductType.TriggerPack,
            static (player, product) => Offers.Current(player, product.ID) != null,
            static (player, product, _) => Offers.Find(player, product.ID)?.End = World.Now,
            since: static (player, product) => Offers.Find(player, product.ID)?.Start ?? 0
        );
    }

    private static S_PACK_GET_TRIGGER_PACK_INFO GetOffers(Player player, C_PACK_GET_TRIGGER_PACK_INFO request)
    {
        // A request that fails these checks isn't refused; it just starts nothing and still gets
        // the list.
        if (
            request.Type == TriggerPackQuery.ConditionMet
            && World.Tables.DTTriggerPack.GetOrDefault(request.PackId) is { } pack
            && pack.UnlockCondition.TrueForAll(condition => Conditions.IsMet(player, condition))
        )
        {
            Offers.StartIfPossible(player, Offers.PackOf(pack));
        }

        // The list is built after the start above, so a new offer is already in this reply. A
        // CloseTime of 0 stands for an offer without an end.
        return new S_PACK_GET_TRIGGER_PACK_INFO
        {
            Type = request.Type,
            PackList =
            {
                World
                    .Tables.DTTriggerPack.DataList.Select(static row => World.Tables.DTProduct[row.ID])
                    .Where(product => Purchases.IsOffered(player, product))
                    .Select(product => new TRIGGER_PACK
                    {
                        ProductId = product.ID,
                        CloseTime = Offers.Find(player, product.ID)!.End,
                        Price = Purchases.PriceOf(player, product),
                    }),
            },
        };
    }
}
