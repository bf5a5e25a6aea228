/*
 * Leads a player through packs whose steps are taken strictly in order. An offer holds the number
 * of steps taken, which is also the index of the next one in StepsOf, so NextStep needs no other
 * state. Free steps move on through ClaimStep, which also gives the reward, and paid ones through
 * the product functions registered in the constructor. GetPacks may start the offer of a requested
 * pack and then lists those that still have a step left.
 */
using Activity;

namespace Vantry.Server;

/// <summary>Packs with many steps, one after another. Some are free, others cost an advert, diamonds or money.</summary>
internal sealed class EndlessPacks : Feature
{
    public EndlessPacks()
    {
        OnQuery<C_ACTIVITY_UNLIMIT_INFO, S_ACTIVITY_UNLIMIT_INFO>(GetPacks);
        OnCommand<C_ACTIVITY_UNLIMIT_GET_REWARD, S_ACTIVITY_UNLIMIT_GET_REWARD>(ClaimStep);
        // A product counts as available only while its step is the next one, so paid steps can't
        // be bought out of order.
        AddProducts(
            ProductType.UnlimitPack,
            static (player, product) => StepOf(product) is { } step && NextStep(player, step.ListID) == step,
            static (player, product, _) =>
            {
                // The offer may have ended before the purchase is delivered, so this doesn't use NextStep, which only knows present offers.
                if (
                    StepOf(product) is { } step
                    && Offers.Find(player, step.ListID) is { } offer
                    && StepsOf(step.ListID).ElementAtOrDefault(offer.Steps) == step
                )
                {
                    // Reached only if the step is still the next one. With Steps at 2, delivering
                    // the third step makes it 3; delivering the same product again finds another
                    // step at index 3, or none, and changes nothing.
                    offer.Steps++;
                }
            },
            since: static (player, product) => Offers.Find(player, StepOf(product)?.ListID ?? 0)?.Start ?? 0
        );
    }

    private static S_ACTIVITY_UNLIMIT_INFO GetPacks(Player player, C_ACTIVITY_UNLIMIT_INFO request)
    {
        if (World.Tables.DTUnlimitPackList.GetOrDefault(request.PackId) is { } pack)
        {
            // Done before the list is built, so that an offer started now is already in this
            // reply. An unknown pack id is skipped without a refusal.
            Offers.StartIfPossible(player, Offers.PackOf(pack));
        }

        return new S_ACTIVITY_UNLIMIT_INFO
        {
            List =
            {
                World.Tables.DTUnlimitPackList.DataList.Where(row => NextStep(player, row.ID) != null).Select(row => Describe(player, row)),
            },
        };
    }

    private static S_ACTIVITY_UNLIMIT_GET_REWARD ClaimStep(Player player, C_ACTIVITY_UNLIMIT_GET_REWARD request)
    {
        var step = NextStep(player, request.PackId);
        // If there is no next step, the comparison of null with the id is false, and the request
        // is refused before ProductID is read. A ProductID of 0 marks a free step.
        Refused.Unless(
            step?.ID == request.RewardId && step.ProductID == 0,
            Refusal.NotNow,
            $"Step {request.RewardId} of pack {request.PackId} isn't the next one, or isn't free."
        );
        // The step was looked up before this line. Calling NextStep afterwards would give the one
        // that follows, and its reward.
        Offers.Find(player, request.PackId)!.Steps++;
        var reply = new S_ACTIVITY_UNLIMIT_GET_REWARD
        {
            PackId = request.PackId,
            Source = request.Source,
            RewardId = request.RewardId,
            Resource = new RESOURCE(),
        };
        player.Give(step!.Reward, 1, reply.Resource);
        return reply;
    }

    /// <summary>
    /// Takes the first match, so a product has to belong to a single step; a second step with the
    /// same product would never be found.
    /// </summary>
    private static DRUnlimitPackReward? StepOf(DRProduct product) =>
        World.Tables.DTUnlimitPackReward.DataList.FirstOrDefault(step => step.ProductID == product.ID);

    /// <summary>
    /// The order by Priority gives offer.Steps its meaning. Changing priorities or inserting a step
    /// in the table shifts what players with a running offer have taken.
    /// </summary>
    private static IEnumerable<DRUnlimitPackReward> StepsOf(int pack) =>
        World.Tables.DTUnlimitPackReward.DataList.Where(step => step.ListID == pack).OrderBy(static step => step.Priority);

    // The next step of a pack; null if all were taken, or the offer has ended.
    private static DRUnlimitPackReward? NextStep(Player player, int pack) =>
        Offers.Current(player, pack) is { } offer ? StepsOf(pack).ElementAtOrDefault(offer.Steps) : null;

    private static ACTIVITY_UNLIMIT Describe(Player player, DRUnlimitPackList row)
    {
        // Needs an offer to exist. GetPacks ensures this by passing only rows for which NextStep
        // found a step.
        var offer = Offers.Find(player, row.ID)!;
        // All steps are listed, not only those to come. With Steps at 2, those at index 0 and 1
        // are marked as taken, and index 2 is the next.
        return new ACTIVITY_UNLIMIT
        {
            PackId = row.ID,
            Source = EndlessPackSource.Table,
            StartAt = offer.Start,
            EndAt = offer.End,
            RewardList =
            {
                StepsOf(row.ID)
                    .Select(
                        (step, i) =>
                            new ACTIVITY_UNLIMIT_REWARD
                            {
                                RewardId = step.ID,
                                ProductId = step.ProductID,
                                IsGetReward = i < offer.Steps,
                                RewardConfigList =
                                {
                                    new ACTIVITY_UNLIMIT_REWARD_CONFIG { ConfigId = step.Reward, Quantity = 1 },
                                },
                            }
                    ),
            },
        };
    }
}
