/*
 * Handles what a player gains or spends as currency, experience, healing and charging power, and
 * what groups of rewards bring. The constructor registers one handler for each kind, and a group's
 * handler passes each drawn reward back to player.Give. Handlers change the player's data and also
 * write the gain into the RESOURCE they are given, so several gains can gather in one answer. Gold
 * and wood have a capacity, and what comes in while the purse is full goes to Spill. Power and
 * comfort also keep a highest value in Data.Maxima, which is pushed to the client when it rises.
 */
using User;

namespace Vantry.Server;

/// <summary>Currencies, experience, and groups of rewards.</summary>
internal sealed class Purses : Feature
{
    public Purses()
    {
        // Only items on land enter the calculation, so placing or removing one can change the
        // number that is pushed.
        PushOnChange(
            static player => BaseCapacityOf(player, CurrencyType.Gold),
            static capacity => new S_UPDATE_GOLD_LIMIT { GoldLimit = capacity }
        );
        PushOnChange(
            static player => BaseCapacityOf(player, CurrencyType.Wood),
            static capacity => new S_UPDATE_WOOD_LIMIT { WoodLimit = capacity }
        );
        OnGive(ConfigIdType.CurrencyId, static (player, id, count, resource) => GiveCurrency(player, (CurrencyType)id, count, resource));
        OnGive(
            ConfigIdType.RewardGroupId,
            static (player, group, times, resource) =>
            {
                foreach (var reward in DrawRewards(group, times))
                {
                    player.Give(reward.ID, reward.Num, resource);
                }
            }
        );
        OnGive(CurrencyType.Exp, AddExp);
        // An answer can name only one power of each kind, so further amounts are added to the first.
        OnGive(
            CurrencyType.HealPower,
            static (player, _, count, resource) =>
            {
                if (resource.HealPowerId == "")
                {
                    resource.HealPowerId = player.NewId();
                }

                resource.HealPower += count;
                // Stores the running total rather than adding to it, so the entry for this id
                // equals the amount in the answer. Gains of 3 and then 2 leave one entry of 5.
                player.Data.Heals[resource.HealPowerId] = resource.HealPower;
            }
        );
        OnGive(CurrencyType.ChargingPower, GiveChargingPower);
    }

    private static void GiveChargingPower(Player player, int id, int count, RESOURCE resource)
    {
        // The PROP in the answer shows whether charging power was already given there. Only the
        // first gain creates it together with a new ChargeId, and later gains find it and raise
        // the same entry.
        var power = resource.ChangeProps.FirstOrDefault(prop => prop.PropId == id);
        if (power == null)
        {
            power = new PROP { PropId = id };
            resource.ChangeProps.Add(power);
            resource.ChargeId = player.NewId();
        }

        power.Quantity += count;
        player.Data.Charges[resource.ChargeId] = power.Quantity;
    }

    /// <summary>The capacity of a purse without rights and attributes. The client adds these itself.</summary>
    public static int BaseCapacityOf(Player player, CurrencyType type) =>
        PurseRules.BaseCapacity(
            World.Tables,
            type,
            player.Island.Items.Where(static item => item.Location == ItemLocation.OnLand).Select(static item => (int)item.ConfigId)
        );

    public static bool IsFull(Player player, CurrencyType type)
    {
        // Only gold and wood have a limit, and usually they are far below it.
        if (type is not (CurrencyType.Gold or CurrencyType.Wood) || player[type] < PurseRules.InitialCapacity(type))
        {
            // Leaves before BaseCapacityOf has to go through the island's items. This relies on no
            // capacity being below the initial one.
            return false;
        }

        return player[type] >= PurseRules.Capacity(type, BaseCapacityOf(player, type), player.Bonuses);
    }

    /// <summary>The power of all elves together, with the bonuses of the handbook.</summary>
    public static int PowerOf(Player player) =>
        player[CurrencyType.Power] + (int)player.Bonuses.Of(AttrType.ElfPower).IncreaseOf(player[CurrencyType.Power]);

    /// <summary>Reports to tasks if the power has grown, after elves were added or bonuses raised.</summary>
    public static void RefreshPower(Player player)
    {
        // Only what exceeds the recorded maximum counts as growth. With a maximum of 1000 and a
        // power of 1200, a gain of 200 is reported and 1200 recorded. If power falls, nothing
        // happens until it passes 1200 again.
        int gain = PowerOf(player) - player.Data.Maxima.GetValueOrDefault((int)CurrencyType.Power);
        if (gain > 0)
        {
            player.ReportDeed(Condition.GetPower, 0, gain);
            SetMaximum(player, CurrencyType.Power, PowerOf(player));
        }
    }

    private static void SetMaximum(Player player, CurrencyType type, int most)
    {
        player.Data.Maxima[(int)type] = most;
        // The message carries both maxima, although only one has changed.
        player.Pushes.Add(
            new S_UPDATE_MAX { Power = player.HighestAmountOf(CurrencyType.Power), Comfort = player.HighestAmountOf(CurrencyType.Comfort) }
        );
    }

    private static void GiveCurrency(Player player, CurrencyType type, int count, RESOURCE resource)
    {
        // If there is any room left, the whole amount is added. If the purse is full, it becomes an item on the island.
        if (count > 0 && IsFull(player, type))
        {
            Spill(player, type, count, resource);
            // The rest of the method still runs with 0, so the answer shows no change of the
            // purse, and Tasks.CountDeed ignores a deed with a count of 0.
            count = 0;
        }

        // A negative count spends. The purse has to change before RefreshPower, which reads the
        // new amount through PowerOf.
        player[type] += count;
        if (type == CurrencyType.Power)
        {
            RefreshPower(player);
        }
        else if (type == CurrencyType.Comfort && player[type] > player.Data.Maxima.GetValueOrDefault((int)type))
        {
            // Comfort may fall later without lowering its maximum. With a maximum of 80, a change
            // to 75 isn't recorded, but one to 90 is.
            SetMaximum(player, type, player[type]);
        }

        // Deeds carry positive amounts, so a count of -30 is reported as UseCurrency with 30.
        player.ReportDeed(count < 0 ? Condition.UseCurrency : Condition.Get, (int)type, Math.Abs(count));
        // These fields hold the sum of changes within one answer, not the new balance: +50 and
        // then -20 give 30.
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
                // Other currencies have no field of their own here, so each change is added as a
                // separate entry.
                resource.ChangeProps.Add(new PROP { PropId = (int)type, Quantity = count });
                break;
        }
    }

    // Adds the amount to the item on the island that holds what had no room in the purse. Creates the item if there is none.
    private static void Spill(Player player, CurrencyType type, int count, RESOURCE resource)
    {
        // An item still waiting to be placed is also filled, so a second overflow doesn't create
        // another one.
        var pile = player.Island.Items.FirstOrDefault(item =>
            item.Location is ItemLocation.OnLand or ItemLocation.Waiting && World.ItemDefOf(item.ConfigId).OverflowCurrencyType == type
        );
        if (pile == null)
        {
            var row = World.Tables.DTItemDef.DataList.FirstOrDefault(row => row.OverflowCurrencyType == type);
            if (row == null)
            {
                return;
            }

            pile = player.Island.Create(row.ID);
            resource.WaitPlaceItems.Add(pile);
        }
        else if (!resource.WaitPlaceItems.Contains(pile))
        {
            // It is listed as changed, unless the same answer contains it as a new item.
            resource.ChangeItems.Add(pile);
        }

        // The item is already in the answer's list, but that list holds the same object, so the
        // answer shows the raised quantity.
        pile.OverflowCurrencyQuantity += count;
    }

    /// <summary>Draws what a group of rewards brings.</summary>
    public static IEnumerable<ItemChanceReward> DrawRewards(int group, int times)
    {
        // The draws are made while the caller enumerates, so enumerating the result again draws
        // anew. Each inner list yields one reward: a group with 3 lists and 2 times yields 6. An
        // unknown group yields none.
        for (int i = 0; i < times; i++)
        {
            foreach (var draw in World.Tables.DTRewardGroup.GetOrDefault(group)?.RewardList ?? [])
            {
                yield return PickReward(draw);
            }
        }
    }

    // The larger a reward's chance, the more likely it is.
    private static ItemChanceReward PickReward(List<ItemChanceReward> draw)
    {
        // With chances of 30 and 70, a point of 45 becomes 15 after the first reward and -55 after
        // the second, which is picked.
        double point = Random.Shared.NextDouble() * draw.Sum(static reward => reward.Chance);
        foreach (var reward in draw)
        {
            point -= reward.Chance;
            if (point <= 0)
            {
                return reward;
            }
        }

        // Reached if rounding leaves the point just above 0. The list must have at least one
        // entry.
        return draw[^1];
    }

    private static void AddExp(Player player, int _, int count, RESOURCE resource)
    {
        var data = player.Data;
        int exp = player[CurrencyType.Exp] + count;
        var ups = new S_USER_LEVEL_UP();
        while (
            World.Tables.DTPlayerLevel.GetOrDefault(data.Level) is { Exp: > 0 } row
            && exp >= row.Exp
            && World.Tables.DTPlayerLevel.GetOrDefault(data.Level + 1) is { } next
        )
        {
            // Each level uses up its own Exp, and the remainder carries over. If levels 1 and 2
            // need 100 and 200, then 350 at level 1 leads to level 3 with 50 left. Without a next
            // level the loop stops and experience just accumulates.
            exp -= row.Exp;
            // Level is the one being left, while the rewards come from the row of the level
            // reached. They go into this entry's own RESOURCE and so appear in the level-up
            // message, not in the answer.
            var one = new USER_LEVEL_UP_ONE { Level = data.Level, Resource = new RESOURCE() };
            data.Level++;
            foreach (int reward in next.Reward)
            {
                player.Give(reward, 1, one.Resource);
            }

            ups.LevelUpList.Add(one);
        }

        player[CurrencyType.Exp] = exp;
        ups.Exp = exp;
        resource.AllCurrency ??= new CURRENCY();
        // AllCurrency takes the new balance, unlike ChangeCurrency, which takes differences.
        resource.AllCurrency.Exp = exp;
        if (ups.LevelUpList.Count > 0)
        {
            player.Pushes.Add(ups);
            player.ReportDeed(Condition.Level, 0, ups.LevelUpList.Count);
        }
    }
}
