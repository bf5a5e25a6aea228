/*
 * Decides what a gift of currency, experience or a reward group does to a player. The constructor
 * registers the handlers: reward groups are drawn and handed back to player.Give one reward at a
 * time, AddExp turns experience into levels, and other currencies without a handler of their own
 * go to GiveCurrency. That method changes the balance, keeps the maxima of power and comfort,
 * reports deeds, and notes the change in a RESOURCE that several gifts may share. IsFull and Spill
 * deal with gold and wood that no longer fit.
 */
using User;

namespace Vantry.Server;

/// <summary>Currencies, experience, and groups of rewards.</summary>
internal sealed class Purses : Feature
{
    private const int c_CopperForStudyPoint = 100;

    public Purses()
    {
        PushOnChange(
            static player => BaseCapacityOf(player, CurrencyType.Gold),
            static room => new S_UPDATE_GOLD_LIMIT { GoldLimit = room }
        );
        PushOnChange(
            static player => BaseCapacityOf(player, CurrencyType.Wood),
            static room => new S_UPDATE_WOOD_LIMIT { WoodLimit = room }
        );
        OnGive(ConfigIdType.CurrencyId, static (player, id, count, resource) => GiveCurrency(player, (CurrencyType)id, count, resource));
        OnGive(
            ConfigIdType.RewardGroupId,
            static (player, group, times, resource) =>
            {
                // A reward goes through player.Give again, so it may be of any kind that has a
                // handler. The draws are lazy: one reward is given before the next is drawn.
                foreach (var reward in DrawRewards(group, times))
                {
                    player.Give(reward.ID, reward.Num, resource);
                }
            }
        );
        OnGive(CurrencyType.Exp, AddExp);
        // An answer names one power of each kind, so what comes again joins the first.
        OnGive(
            CurrencyType.HealPower,
            static (player, _, count, resource) =>
            {
                resource.HealPowerId = resource.HealPowerId == "" ? player.NewId() : resource.HealPowerId;
                // Stores the total of this answer, not the last gift: 10 and then 5 leave 15 under
                // one id.
                player.Data.Heals[resource.HealPowerId] = resource.HealPower += count;
            }
        );
        OnGive(
            CurrencyType.ChargingPower,
            static (player, id, count, resource) =>
            {
                // The id of the charge and its prop are created together, so a prop that is found
                // means that ChargeId is already set.
                if (resource.ChangeProps.FirstOrDefault(prop => prop.PropId == id) is not { } power)
                {
                    resource.ChargeId = player.NewId();
                    resource.ChangeProps.Add(power = new PROP { PropId = id });
                }

                player.Data.Charges[resource.ChargeId] = power.Quantity += count;
            }
        );
        // Earlier versions gave study points, which nobody takes.
        Schedule(
            static player => player[CurrencyType.TechnologyPoint] > 0 ? 1 : 0,
            static player =>
            {
                // The number is read before the payment, because the letter needs it afterwards: 3
                // points are paid back as 300 copper. With no points left, the condition above
                // gives 0.
                int points = player[CurrencyType.TechnologyPoint];
                var taken = new RESOURCE();
                player.Pay(CurrencyType.TechnologyPoint, points, taken);
                player.Pushes.Add(new S_PUSH_RESOURCE { Resource = taken });
                Mail.Send(
                    player,
                    LetterId.StudyPoints,
                    [new Goods((int)CurrencyType.CopperCoin, points * c_CopperForStudyPoint)],
                    null,
                    points
                );
            }
        );
    }

    /// <summary>The room of a purse without rights and attributes. The client adds these itself.</summary>
    public static int BaseCapacityOf(Player player, CurrencyType type) =>
        PurseRules.BaseCapacity(
            World.Tables,
            type,
            player.Island.Items.Where(static item => item.Location == ItemLocation.OnLand).Select(static item => (int)item.ConfigId)
        );

    /// <summary>
    /// Less than the initial capacity is answered at once, without going through the items on the
    /// island. This relies on items and bonuses never making a purse smaller than it was at first.
    /// </summary>
    public static bool IsFull(Player player, CurrencyType type)
    {
        // Only gold and wood have a limit, and usually they are far below it.
        if (type is not (CurrencyType.Gold or CurrencyType.Wood) || player[type] < PurseRules.InitialCapacity(type))
        {
            return false;
        }

        // Unlike the limit sent to the client, this one includes the bonuses.
        return player[type] >= PurseRules.Capacity(type, BaseCapacityOf(player, type), player.Bonuses);
    }

    /// <summary>The power of all elves together, with the bonuses of the handbook.</summary>
    public static int PowerOf(Player player) =>
        player[CurrencyType.Power] + (int)player.Bonuses.Of(AttrType.ElfPower).IncreaseOf(player[CurrencyType.Power]);

    /// <summary>Reports to tasks if the power has grown, after elves were added or bonuses raised.</summary>
    public static void RefreshPower(Player player)
    {
        // Only growth beyond the stored maximum counts: with a maximum of 500 and a power of 530,
        // tasks get 30 and the maximum becomes 530. If power falls and comes back, nothing is
        // reported.
        if (PowerOf(player) - player.Data.Maxima.GetValueOrDefault((int)CurrencyType.Power) is > 0 and var gain)
        {
            player.ReportDeed(Condition.GetPower, 0, gain);
            SetMaximum(player, CurrencyType.Power, PowerOf(player));
        }
    }

    /// <summary>
    /// Writes without comparing, so callers must first make sure that the new value is higher.
    /// </summary>
    private static void SetMaximum(Player player, CurrencyType type, int most)
    {
        player.Data.Maxima[(int)type] = most;
        player.Pushes.Add(
            new S_UPDATE_MAX { Power = player.HighestAmountOf(CurrencyType.Power), Comfort = player.HighestAmountOf(CurrencyType.Comfort) }
        );
    }

    /// <summary>
    /// Handles gifts and, with a negative count, payments. A payment skips the check for a full
    /// purse.
    /// </summary>
    private static void GiveCurrency(Player player, CurrencyType type, int count, RESOURCE resource)
    {
        // If there is any room left, the whole amount is added. If the purse is full, it becomes an item on the island.
        if (count > 0 && IsFull(player, type))
        {
            // With room for 1000 and 990 in the purse, a gift of 50 makes 1040, and only the next
            // one gets here. The balance then stays as it is, and the answer shows a change of 0.
            Spill(player, type, count, resource);
            count = 0;
        }

        player[type] += count;
        if (type == CurrencyType.Power)
        {
            RefreshPower(player);
        }
        else if (type == CurrencyType.Comfort && player[type] > player.Data.Maxima.GetValueOrDefault((int)type))
        {
            SetMaximum(player, type, player[type]);
        }

        // The sign chooses the deed, and the amount is always positive: a count of -30 is reported
        // as 30 used.
        player.ReportDeed(count < 0 ? Condition.UseCurrency : Condition.Get, (int)type, Math.Abs(count));
        // These fields hold changes, not balances, and add up over the gifts that share this
        // resource: -30 and then 5 give -25.
        var change = resource.ChangeCurrency ??= new CURRENCY();
        switch (type)
        {
            case CurrencyType.Gold:
                change.Gold = (change.Gold ?? 0) + count;
                break;
            case CurrencyType.Wood:
                change.Wood = (change.Wood ?? 0) + count;
                break;
            case CurrencyType.Diamond:
                change.Diamond = (change.Diamond ?? 0) + count;
                break;
            case CurrencyType.Power:
                change.Power = (change.Power ?? 0) + count;
                break;
            case CurrencyType.Comfort:
                change.Comfort = (change.Comfort ?? 0) + count;
                break;
            case CurrencyType.HandbookPoint:
                change.HandbookPoint = (change.HandbookPoint ?? 0) + count;
                break;
            case CurrencyType.ClothbookPoint:
                change.DressHandbookPoint = (change.DressHandbookPoint ?? 0) + count;
                break;
            default:
                // Here each gift adds an entry of its own, even if the same currency is already
                // listed.
                resource.ChangeProps.Add(new PROP { PropId = (int)type, Quantity = count });
                break;
        }
    }

    private static void Spill(Player player, CurrencyType type, int count, RESOURCE resource)
    {
        var island = player.Island;
        // One that waits for its place may have come with the same answer.
        if (
            island.Items.FirstOrDefault(item =>
                item.Location is ItemLocation.OnLand or ItemLocation.Waiting && World.ItemDefOf(item.ConfigId).OverflowCurrencyType == type
            ) is
            { } pile
        )
        {
            // A pile that this answer already brings as a new item isn't listed as a changed one
            // too.
            if (!resource.WaitPlaceItems.Contains(pile))
            {
                resource.ChangeItems.Add(pile);
            }
        }
        else if (World.Tables.DTItemDef.DataList.FirstOrDefault(row => row.OverflowCurrencyType == type) is { } kind)
        {
            resource.WaitPlaceItems.Add(pile = island.Create(kind.ID));
        }
        else
        {
            return;
        }

        // Both a pile that was found and one just created get the amount here. If no kind of item
        // holds this currency, the method has already returned.
        pile.OverflowCurrencyQuantity += count;
    }

    /// <summary>Draws what a group of rewards brings.</summary>
    public static IEnumerable<ItemChanceReward> DrawRewards(int group, int times)
    {
        // An unknown group or a count of 0 brings nothing. The draws happen while the result is
        // read, so reading it twice draws twice.
        for (int i = 0; i < times; i++)
        {
            foreach (var draw in World.Tables.DTRewardGroup.GetOrDefault(group)?.RewardList ?? [])
            {
                // Chances are weights and needn't add up to 1. With weights 1 and 3 and a random
                // 0.5, place starts at 2, becomes 1 after the first reward and -2 after the
                // second, which is chosen. The last reward stands in if rounding leaves place just
                // above 0.
                double place = Random.Shared.NextDouble() * draw.Sum(static reward => reward.Chance);
                yield return draw.Find(reward => (place -= reward.Chance) <= 0) ?? draw[^1];
            }
        }
    }

    private static void AddExp(Player player, int _, int count, RESOURCE resource)
    {
        var data = player.Data;
        int exp = player[CurrencyType.Exp] + count;
        var ups = new S_USER_LEVEL_UP();
        // One gift can bring several levels, and the rest is carried over: 80 and 50 more, where
        // 100 are needed, leave 30. At the last level the loop stops and experience just piles up.
        while (
            World.Tables.DTPlayerLevel.GetOrDefault(data.Level) is { Exp: > 0 } row
            && exp >= row.Exp
            && World.Tables.DTPlayerLevel.GetOrDefault(data.Level + 1) is { } next
        )
        {
            exp -= row.Exp;
            // The message names the level that was left, while the rewards come from the row of
            // the level reached: going from 4 to 5 sends 4 with the rewards of 5.
            var one = new USER_LEVEL_UP_ONE { Level = data.Level++, Resource = new RESOURCE() };
            foreach (int reward in next.Reward)
            {
                player.Give(reward, 1, one.Resource);
            }

            ups.LevelUpList.Add(one);
        }

        // Experience is sent as the new balance, unlike the changes that GiveCurrency notes.
        player[CurrencyType.Exp] = ups.Exp = exp;
        (resource.AllCurrency ??= new CURRENCY()).Exp = exp;
        if (ups.LevelUpList.Count > 0)
        {
            player.Pushes.Add(ups);
            player.ReportDeed(Condition.Level, 0, ups.LevelUpList.Count);
        }
    }
}
