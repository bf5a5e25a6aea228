using Vantry.Config;

namespace Vantry.Tests.Config;

/// <summary>Whoever merges has more than before, whatever the things are for.</summary>
public sealed class BalanceTest
{
    private const int c_MergedPieces = 3;

    // Five things become two. So three that become one keep five sixths.
    private const double c_MinGrowth = 2.5;

    // What works for ever needs no whole threefold, for the others' places are free again. But it should be seen to work better.
    private const double c_ClearlyBetter = 1.08;
    private const double c_NotWorse = 1;

    // What things hold or give in all.
    private static readonly (string Use, Func<DRItemDef, double> Measure)[] s_Amounts =
    [
        ("pieces at its tap", static row => row.TapMaxThenDie ? PiecesIn(row.TapCreate) * row.TapCreationCount : 0),
        ("pieces for elves to pick", static row => PiecesIn(row.HarvestCreate) * row.HarvestMaxCount),
        ("pieces for elves to dig", static row => PiecesIn(row.CultivateCreate) * row.CultivateMaxCount),
        ("pieces for a charge", static row => PiecesIn(row.ChargingCreate)),
        ("room in a machine", static row => MachineRules.IsMachine(row.CustomFunction) ? row.InteractStorageCount : 0),
        ("room in a storehouse", static row => RoomFor(CurrencyType.Gold, row) + RoomFor(CurrencyType.Wood, row)),
        ("closeness to a friend", static row => GiftRules.ClosenessOf(row)),
        ("joy for an elf", static row => row.FavorPoint.FirstOrDefault()),
        ("comfort", static row => row.Comfort),
    ];

    // What they do in a while, again and again.
    private static readonly (string Use, double MinGrowth, Func<DRItemDef, double> Measure)[] s_Paces =
    [
        ("pieces for an elf's strength", c_NotWorse, static row => Share(PiecesIn(row.HarvestCreate), row.HarvestCostWorkCapacity)),
        ("naps a second", c_ClearlyBetter, static row => row.IsElfHouse ? Share(1, ElfRules.SleepTimeOf(row)) : 0),
        (
            "pieces a second by taps",
            c_ClearlyBetter,
            static row => Share(PiecesIn(row.TapCreate) * row.TapCreationCount, row.TapRechargeCD)
        ),
        (
            "pieces a second beside it",
            c_ClearlyBetter,
            static row => Share(PiecesIn(row.NearbyCreate) * row.NearbyCreationNum, row.NearbyCreateCD)
        ),
        ("pieces a second from play", c_ClearlyBetter, static row => Share(PiecesIn(row.InteractCreate), row.InteractTime)),
        (
            "pieces for an elf's care",
            c_ClearlyBetter,
            static row => row.CultivateMaxCount > 0 ? 0 : Share(PiecesIn(row.CultivateCreate), row.CultivateValueNeeded)
        ),
        ("catches a second", c_ClearlyBetter, static row => row.CustomFunction == Categories.TianQiJi ? Share(1, row.InteractTime) : 0),
    ];

    private static Tables Tables => Content.Tables;

    [Fact]
    public void What_is_made_of_three_things_is_worth_its_merge()
    {
        var uses = s_Amounts.Select(static amount => (amount.Use, MinGrowth: c_MinGrowth, amount.Measure)).Concat(s_Paces).ToArray();
        Assert.All(
            uses,
            static use => Assert.True(Tables.DTItemDef.DataList.Exists(row => use.Measure(row) > 0), $"Nothing has {use.Use}.")
        );
        AssertNone(
            from row in Tables.DTItemDef.DataList
            let next = Tables.DTItemDef.GetOrDefault(row.CombosObj1)
            where next != null
            from use in uses
            let before = use.Measure(row)
            let after = use.Measure(next)
            where after < before * use.MinGrowth
            select $"{row.ID} has {before:0.####} {use.Use}, and {next.ID} made of it {after:0.####}"
        );
    }

    /// <summary>In a home one elf sleeps at a time, and beginners have only a few. Later, when no more may stand, each merge shortens the naps.</summary>
    [Fact]
    public void The_first_better_home_rests_as_many_elves_as_the_three_in_it()
    {
        var home = Tables.DTItemDef[ThingId.ElfHouse];
        Assert.True(ElfRules.SleepTimeOf(Tables.DTItemDef[home.CombosObj1]) * c_MergedPieces <= ElfRules.SleepTimeOf(home));
    }

    /// <summary>What can be bought once only may be a bargain.</summary>
    [Fact]
    public void A_larger_pack_has_as_much_for_its_price_as_a_smaller_one_beside_it() =>
        AssertNone(
            from small in Tables.DTProduct.DataList
            where small is { Count: > 0, BuyLimit: not 1, ItemReward.Count: > 0 }
            from large in Tables.DTProduct.DataList
            where
                large.ItemReward.Count > 0
                && large.Count > small.Count
                && (large.Type, large.LimitType, large.PurchaseType, large.CurrencyType)
                    == (small.Type, small.LimitType, small.PurchaseType, small.CurrencyType)
            let most = MainGainOf(small)
            let more = MainGainOf(large)
            where
                most.ID == more.ID
                && Tables.GetConfigIdType(most.ID) == ConfigIdType.CurrencyId
                && (long)more.Num * small.Count < (long)most.Num * large.Count
            select $"Product {large.ID} has {more.Num} for {large.Count}, and {small.ID} {most.Num} for {small.Count}"
        );

    [Fact]
    public void A_bell_costs_no_more_than_the_nap_that_it_ends()
    {
        int nap = Tables
            .DTItemDef.DataList.Where(static row => row.IsElfHouse)
            .Min(static row => ElfRules.WakePriceOf(ElfRules.SleepTimeOf(row)));
        var offers = Tables
            .DTProduct.DataList.Where(static row =>
                row is { PurchaseType: PurchaseType.ItemType, CurrencyType: (int)CurrencyType.Diamond, ItemReward.Count: > 0 }
            )
            .Select(static row => (MainGainOf(row).ID, MainGainOf(row).Num, Price: row.Count))
            .Concat(
                Tables
                    .DTStoreGoods.DataList.Where(static row => row.CostCurrency == (int)CurrencyType.Diamond)
                    .Select(static row => (ID: row.ItemID, Num: row.BuyNum, Price: row.CostLimit))
            )
            .Where(static offer => offer.ID == (int)CurrencyType.ElfSleepSpeedUp)
            .ToArray();
        Assert.Equal(2, offers.Length);
        Assert.All(offers, offer => Assert.InRange(offer.Price, 1, nap * offer.Num));
    }

    [Fact]
    public void A_longer_card_costs_less_a_day() =>
        AssertNone(
            from brief in Tables.DTSubscribePack.DataList
            from lasting in Tables.DTSubscribePack.DataList
            where
                lasting.SubscribeID == brief.SubscribeID
                && lasting.SubscribeTime > brief.SubscribeTime
                && Tables.DTProduct[lasting.ID].Count * brief.SubscribeTime > Tables.DTProduct[brief.ID].Count * lasting.SubscribeTime
            select $"Product {lasting.ID} costs more a day than {brief.ID}"
        );

    [Fact]
    public void A_larger_chest_in_a_stall_is_worth_its_price() =>
        AssertNone(
            from small in Tables.DTStoreGoods.DataList
            from large in Tables.DTStoreGoods.DataList
            where small.StoreType == large.StoreType && small.CostCurrency == large.CostCurrency && small.CostFirst < large.CostFirst
            let less = Tables.DTItemDef.GetOrDefault(small.ItemID)
            let more = Tables.DTItemDef.GetOrDefault(large.ItemID)
            where less is { TapMaxThenDie: true } && more?.KeyChain == less.KeyChain
            where
                PiecesIn(more.TapCreate) * more.TapCreationCount * small.CostFirst
                < PiecesIn(less.TapCreate) * less.TapCreationCount * large.CostFirst
            select $"StoreGoods {large.ID} has less for its price than {small.ID}"
        );

    /// <summary>Coins, tins and the like give far more at a tap. Only what a full purse or healed land has no use for may have to go.</summary>
    [Fact]
    public void Nobody_sells_for_little_what_a_tap_turns_into_more() =>
        AssertNone(
            from row in Tables.DTItemDef.DataList
            where row is { TapMaxThenDie: true, CouldSell: true }
            where row.TapCreate is not ((int)CurrencyType.Wood or (int)CurrencyType.HealPower or (int)CurrencyType.ChargingPower)
            select $"{row.ID} sells for {row.SellValue}"
        );

    private static void AssertNone(IEnumerable<string> faults) => Assert.True(!faults.Any(), string.Join("\n", faults));

    private static ItemChanceReward MainGainOf(DRProduct product) => Tables.DTRewardGroup[product.ItemReward[0]].RewardList[0][0];

    private static double Share(double amount, int cost) => cost > 0 ? amount / cost : 0;

    private static int RoomFor(CurrencyType type, DRItemDef storehouse) =>
        PurseRules.BaseCapacity(Tables, type, [storehouse.ID]) - PurseRules.InitialCapacity(type);

    // How many things of the first level went into it, and on average into what is drawn from a group. What can't be merged counts as it is.
    private static double PiecesIn(int id) =>
        id == 0 ? 0
        : Tables.DTRewardGroup.GetOrDefault(id) is { } group
            ? group.RewardList.Sum(static draw =>
                draw.Sum(static one => one.Chance * one.Num * PiecesIn(one.ID)) / draw.Sum(static one => (double)one.Chance)
            )
        : Tables.DTItemDef.GetOrDefault(id) is { Level: > 1 } row ? Math.Pow(c_MergedPieces, row.Level - 1)
        : 1;
}
