/*
 * Opens chests that are held as currency and chests that lie on the island. Both currency handlers
 * go through Open, which checks the request, takes the chests as payment and reads the reward list
 * from the currency's table row. One handler then gives the chosen entry, the other draws by
 * weight. Chests on land are found through the island instead, and may also cost an advert or
 * diamonds before their rewards are given.
 */
using MergeItem;

namespace Vantry.Server;

/// <summary>Chests, from which the player gets either a chosen thing or a random one.</summary>
internal sealed class Chests : Feature
{
    /// <summary>
    /// Upper limit for one request. OpenRandomChests draws once per chest, so this also bounds its
    /// loop.
    /// </summary>
    private const int c_MaxChests = 1000;

    public Chests()
    {
        OnCommand<C_USE_CURRENCY_OPTIONAL_CHEST, S_USE_CURRENCY_OPTIONAL_CHEST>(OpenOptionalChest);
        OnCommand<C_USE_CURRENCY_RANDOM_CHEST, S_USE_CURRENCY_RANDOM_CHEST>(OpenRandomChests);
        OnCommand<C_ITEM_CHEST, S_ITEM_CHEST>(OpenOnLand);
    }

    private static S_USE_CURRENCY_OPTIONAL_CHEST OpenOptionalChest(Player player, C_USE_CURRENCY_OPTIONAL_CHEST request)
    {
        var reply = new S_USE_CURRENCY_OPTIONAL_CHEST { Resource = new RESOURCE() };
        var rewards = Open(player, request.CurrencyId, request.Count, Categories.OptionalChest2, reply.Resource);
        Refused.Unless(
            request.OptionalIndexId >= 0 && request.OptionalIndexId < rewards.Count,
            Refusal.Mismatch,
            $"The chest has {rewards.Count} rewards, and none at {request.OptionalIndexId}."
        );
        // One choice holds for the whole request: 3 chests with a chosen reward of 5 pieces give
        // 15 pieces of it.
        player.Give(rewards[request.OptionalIndexId].Id, rewards[request.OptionalIndexId].Count * request.Count, reply.Resource);
        return reply;
    }

    private static S_USE_CURRENCY_RANDOM_CHEST OpenRandomChests(Player player, C_USE_CURRENCY_RANDOM_CHEST request)
    {
        var reply = new S_USE_CURRENCY_RANDOM_CHEST { Resource = new RESOURCE() };
        var rewards = Open(player, request.CurrencyId, request.Count, Categories.RandomChest, reply.Resource);
        for (int i = 0; i < request.Count; i++)
        {
            // The weights are subtracted in turn until the random number is used up. With weights
            // 30 and 70, a place of 20 falls to -10 at the first reward, while 45 falls to 15 and
            // then to -55 at the second.
            double place = Random.Shared.NextDouble() * rewards.Sum(static reward => reward.Weight);
            int chosen = Math.Max(0, rewards.FindIndex(reward => (place -= reward.Weight) <= 0));
            player.Give(rewards[chosen].Id, rewards[chosen].Count, reply.Resource);
        }

        return reply;
    }

    private static S_ITEM_CHEST OpenOnLand(Player player, C_ITEM_CHEST request)
    {
        var item = player.Island.Get(request.ItemId);
        var row = World.ItemDefOf(item.ConfigId);
        var chest = row.TreasureChestInfo ?? throw new Refused(Refusal.Mismatch, $"{item} isn't a chest.");
        Refused.Unless(
            item is { Location: ItemLocation.OnLand, Lock: not true },
            Refusal.NotNow,
            $"{item} is locked, or isn't on living land."
        );
        // From a chest without a choice the player gets everything.
        bool isOptional = row.CustomFunction == Categories.OptionalChest;
        // Indexes that the chest doesn't have simply find nothing here, so the next check compares
        // the counts.
        var chosen = chest.RewardInfos.FindAll(reward => !isOptional || request.Index.Contains(reward.Index));
        // Both counts must fit, which rules out repeated and unknown indexes. For a choice of 2,
        // the request [1, 1] finds one reward, and [1, 2, 9] finds two but has three entries.
        Refused.Unless(
            !isOptional || chosen.Count == chest.OptionalNum && request.Index.Count == chosen.Count,
            Refusal.Mismatch,
            $"The chest asks for a choice of {chest.OptionalNum} rewards, not {request.Index.Count}."
        );
        var reply = new S_ITEM_CHEST
        {
            OperationCode = request.OperationCode,
            Resource = new RESOURCE { DeleteItemIds = { item.ItemId } },
        };
        // An optional chest that opens neither for an advert nor for diamonds passes both branches
        // and costs nothing more.
        if (row.IsAdChest || isOptional && chest.OpenType == ChestOpening.ForAdvert)
        {
            Adverts.ConsumeView(player);
        }
        else if (!isOptional || chest.OpenType == ChestOpening.ForDiamonds)
        {
            player.Pay(CurrencyType.Diamond, chest.Price, reply.Resource);
        }

        player.Island.Remove(item);
        foreach (var reward in chosen)
        {
            player.Give(reward.ConfigId, reward.Num, reply.Resource);
        }

        player.ReportDeed(Condition.Use, row.ID);
        return reply;
    }

    /// <summary>
    /// Takes the chests as payment and returns their possible rewards. The text "101,2,30|102,1"
    /// becomes (101, 2, 30) and (102, 1, 0), because a missing weight counts as 0.
    /// </summary>
    private static List<(int Id, int Count, int Weight)> Open(Player player, int currencyId, int count, Categories kind, RESOURCE resource)
    {
        // An unknown currency gives null, which the check below refuses. The row can therefore be
        // used without another test after it.
        var row = World.Tables.DTItemCurrencyDef.GetOrDefault(currencyId);
        Refused.Unless(
            count is > 0 and <= c_MaxChests && row?.Categories.Contains(kind) == true,
            Refusal.Mismatch,
            $"{count} chests {currencyId} of kind {kind} can't be opened."
        );
        player.Pay((CurrencyType)currencyId, count, resource);
        // Each entry has the id of a thing, its number, and its weight.
        return
        [
            .. row!
                .CustomParameter.Split('|')
                .Select(static text => text.Split(',').Select(static number => int.Parse(number, CultureInfo.InvariantCulture)).ToArray())
                .Select(static numbers => (numbers[0], numbers[1], numbers.ElementAtOrDefault(2))),
        ];
    }
}
