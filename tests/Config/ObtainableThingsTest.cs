/*
 * Checks that what the tables ask of players can be got by the level where it is asked for. WaysTo
 * lists the ways to an id and IsOpen judges one of them at a player level. The HutLevelFor methods
 * measure houses and studies by the level of the hut instead, and call one another until they
 * arrive at the hut or at a condition that counts as 1. The remaining tests compare tables
 * directly: gifts with weather calls, collections with their sources, and packs of land with the
 * map.
 */
using Vantry.Config;

namespace Vantry.Tests.Config;

public sealed class ObtainableThingsTest
{
    /// <summary>
    /// Level by which fog, studies, orders, things for the home and tasks must have an open way.
    /// Balloons without an unlock condition count as sold from here, too.
    /// </summary>
    private const int c_Level = 25;

    private static Tables Tables => Content.Tables;

    /// <summary>
    /// Up to and including this level IsOpen rejects ways that lead to MockMainForm or
    /// RestaurantForm, so the costs of houses must have another one.
    /// </summary>
    private static int StreetLevel => LevelOf(GameFunctionType.OperateMap);

    /// <summary>
    /// What ruins, houses, recipes, guests, draws, fog and tasks ask for can be got at the level where they first do, and not only in a shop that is still
    /// closed. On Cloudrow the restaurant is a ruin then, too.
    /// </summary>
    [Fact]
    public void Whatever_is_asked_for_has_an_open_way()
    {
        (int Level, IEnumerable<int?> Things)[] asked =
        [
            (
                StreetLevel,
                Tables
                    .DTBuildDef.DataList.SelectMany(static row => row.ConsumedItem.Append(row.ConsumedCurrency).Concat(row.QueueCost))
                    .Concat(Tables.DTBuildLevel.DataList.SelectMany(static row => row.ConsumedItem.Append(row.ConsumedCurrency)))
                    .Select(static cost => cost?.ID)
            ),
            (LevelOf(GameFunctionType.DrawCard), Tables.DTPrizePool.DataList.Select(static row => (int?)row.Tickets)),
            (LevelOf(GameFunctionType.Travel), Tables.DTTravelLevel.DataList.Select(static row => (int?)row.ConsumedItem)),
            (
                c_Level,
                Tables
                    .DTHomeItemDef.DataList.SelectMany(static row => row.ProductNeeded)
                    .Concat(Tables.DTFogArea.DataList.SelectMany(static row => row.ConsumedItem.Append(row.ConsumedCoin)))
                    .Concat(Tables.DTTechTree.DataList.SelectMany(static row => row.LvUpItem))
                    .Select(static cost => cost?.ID)
                    .Concat(Tables.DTOrderDef.DataList.Select(static row => (int?)row.ItemID))
                    .Concat(
                        Tables
                            .DTTaskDef.DataList.Where(static row => row.JumpID == 0 || IsOpen(row.JumpID, c_Level))
                            .Select(static row => row.TaskCondition?.A)
                    )
            ),
        ];
        // OfType drops the costs that are null. An id for which WaysTo returns null is passed
        // over, while an empty list of ways is reported, because then no way is open.
        Assert.Empty(
            from each in asked
            from id in each.Things.OfType<int>().Distinct()
            where WaysTo(id) is { } ways && !ways.Exists(way => IsOpen(way, each.Level))
            select $"{id} at level {each.Level}"
        );
    }

    /// <summary>A house that makes it can stand by then, and have the level that it takes.</summary>
    [Fact]
    public void What_ruins_and_studies_ask_for_can_be_made_by_then()
    {
        // Maps an item to the hut levels at which houses can make it, one for each house level
        // that lists it. An item in two lists has two numbers.
        var made = Tables
            .DTBuildLevel.DataList.Where(static row => row.BuildID != HouseId.Hut)
            .SelectMany(static row => row.UnlockItem.Select(id => (id, Hut: HutLevelFor(row.BuildID, row.Level))))
            .ToLookup(static each => each.id, static each => each.Hut);
        // Pairs an ingredient with the hut level at which it is first needed. For a ruin that is
        // the one that unlocks the house, since level 1 has no lower levels to add.
        var asked = Tables
            .DTBuildDef.DataList.SelectMany(static row =>
                row.ConsumedItem.Select(item => ($"Ruin {row.BuildID}", item.ID, Hut: HutLevelFor(row.BuildID, 1)))
            )
            .Concat(
                Tables.DTTechTree.DataList.SelectMany(static row =>
                    row.LvUpItem.Select(item => ($"Study {row.ID}", item.ID, Hut: HutLevelFor(row)))
                )
            );
        // The earliest maker decides: with makers at hut 3 and 5, a ruin at hut 2 fails and one at
        // hut 3 passes. What no house makes has no entry, so DefaultIfEmpty yields 0 and it
        // passes.
        Assert.DoesNotContain(asked, each => made[each.ID].DefaultIfEmpty().Min() > each.Hut);
    }

    /// <summary>Whoever buys the first balloon can call each weather with it.</summary>
    [Fact]
    public void The_first_whistles_come_with_the_first_balloon()
    {
        // The lowest level at which such goods open. Min throws when there are none.
        int first = Tables
            .DTStoreGoods.DataList.Where(static goods =>
                Tables.DTItemDef.GetOrDefault(goods.ItemID)?.CustomFunction == Categories.TianQiZhaoHuan
            )
            .Min(static goods => goods.UnlockCondition?.C ?? c_Level);
        // Rewards up to and including that level count. Those that name no reward group add
        // nothing, so a whistle has to sit in a group.
        int[] given =
        [
            .. Tables
                .DTPlayerLevel.DataList.Where(row => row.PlayerLevel <= first)
                .SelectMany(static row => row.Reward)
                .SelectMany(static reward => Tables.DTRewardGroup.GetOrDefault(reward)?.RewardList ?? [])
                .SelectMany(static draw => draw)
                .Select(static one => one.ID),
        ];
        // Except leaves the ids that no reward has given, and these appear in the failure.
        Assert.Empty(Tables.DTWeatherCall.DataList.Select(static call => call.ConsumeItem.ID).Except(given));
    }

    /// <summary>Dresses, the own eggs of each kind of elf, and boxes. What only the server's lists bring names its event as the way.</summary>
    [Fact]
    public void Whatever_can_be_collected_is_given_somewhere()
    {
        // Three kinds of ids in one list: cloths, items marked as common eggs, and currencies in
        // one of two chest categories. Chests of another category aren't looked at unless it is
        // added here.
        int[] collected =
        [
            .. Tables.DTElfCloth.DataList.Where(static row => row.ClothPic != "Week").Select(static row => row.ElfClothID),
            .. Tables.DTItemDef.DataList.Where(static row => row.IsCommonEgg).Select(static row => row.ID),
            .. Tables
                .DTItemCurrencyDef.DataList.Where(static row =>
                    row.Categories.Exists(static kind => kind is Categories.OptionalChest2 or Categories.RandomChest)
                )
                .Select(static row => row.ID),
        ];
        // A place in a reward group, a product or a shop row is enough; at which level it opens
        // plays no part here.
        Assert.Empty(
            collected.Except([
                .. Tables
                    .DTRewardGroup.DataList.SelectMany(static row => row.RewardList)
                    .SelectMany(static draw => draw)
                    .Select(static gain => gain.ID),
                .. Tables.DTStoreProduct.DataList.Select(static row => row.ItemID),
                .. Tables.DTStoreGoods.DataList.Select(static row => row.ItemID),
            ])
        );
    }

    /// <summary>
    /// Counts the cells of the map in fog areas that the pack sells. Pierced cells don't count, and
    /// a cell without an area has no BuyProduct to match. Whoever changes the map or moves an area
    /// to another pack has to adjust GroundNum.
    /// </summary>
    [Fact]
    public void Packs_of_land_tell_how_much_they_open() =>
        Assert.All(
            Tables.DTGroundPack.DataList,
            static pack =>
                Assert.Equal(
                    Tables.DTMap.DataList.Count(cell =>
                        !cell.IsPierced && Tables.DTFogArea.GetOrDefault(cell.FogAreaId)?.BuyProduct == pack.ID
                    ),
                    pack.GroundNum
                )
        );

    /// <summary>
    /// Reads C as a level, so it suits functions whose unlock condition asks for one. A function
    /// without a condition would throw here.
    /// </summary>
    private static int LevelOf(GameFunctionType function) => Tables.DTFunctionUnlock[function].UnlockCondition!.C;

    /// <summary>
    /// Null means that no ways are known, as for a reward group or an id without a row. Callers
    /// must keep it apart from an empty list.
    /// </summary>
    private static List<int>? WaysTo(int id) =>
        Tables.GetConfigIdType(id) switch
        {
            ConfigIdType.CurrencyId => Tables.DTItemCurrencyDef.GetOrDefault(id)?.GetChannel,
            ConfigIdType.ItemId => Tables.DTItemDef.GetOrDefault(id)?.GetChannel,
            ConfigIdType.ElfId => Tables.DTElfConfig.GetOrDefault(id)?.GetChannel,
            ConfigIdType.HomeItemId => Tables.DTHomeItemDef.GetOrDefault(id)?.AccessMethod,
            _ => null,
        };

    // Whoever asks for something on Cloudrow stands there already, and the restaurant brings nothing as long as it is a ruin.
    private static bool IsOpen(int way, int level) =>
        Tables.DTChannelList[way] is { JumpInterface.Count: > 0 } row
        && (level > StreetLevel || (UIFormId)row.JumpInterface[0] is not (UIFormId.MockMainForm or UIFormId.RestaurantForm))
        && (
            row.UnlockCondition == null
            || Tables.DTFunctionUnlock[(GameFunctionType)row.UnlockCondition.C].UnlockCondition is not { } asked
            || asked.Condition == Condition.Level && asked.C <= level
        );

    // The level of the hut at which a house can have this one.
    private static int HutLevelFor(int house, int level) =>
        house == HouseId.Hut
            ? level
            : Math.Max(
                HutLevelFor(Tables.DTBuildDef[house].UnlockCondition),
                Tables
                    .DTBuildLevel.DataList.Where(row => row.BuildID == house && row.Level < level)
                    .Select(static row => HutLevelFor(row.LvUpCondition))
                    .DefaultIfEmpty(1)
                    .Max()
            );

    // A study needs its own lower levels, and the school.
    private static int HutLevelFor(DRTechTree study) =>
        Math.Max(
            HutLevelFor(Tables.DTBuildDef.DataList.Find(static row => row.BuildType == BuildType.TechTree)!.BuildID, 1),
            HutLevelFor(
                Tables
                    .DTTechTree.DataList.Where(row => row.TechID == study.TechID && row.Level <= study.Level)
                    .SelectMany(static row => row.UnlockCondition)
            )
        );

    /// <summary>
    /// The strictest condition sets the level, and an empty list gives 1. MockBuildLevel leads to
    /// house A at level C, UnlockMockBuild to level 1 of the house in A or, without A, in C. A
    /// house that unlocks at hut 2 and whose step up from level 1 asks for hut 5 gives 2 for level
    /// 1, and max(2, 5) = 5 for level 2. The recursion ends only while houses don't wait for each
    /// other in a circle.
    /// </summary>
    private static int HutLevelFor(IEnumerable<ConditionParam> conditions) =>
        conditions
            .Select(static each =>
                each.Condition switch
                {
                    Condition.MockBuildLevel => HutLevelFor(each.A!.Value, each.C),
                    Condition.UnlockMockBuild => HutLevelFor(each.A ?? each.C, 1),
                    _ => 1,
                }
            )
            .DefaultIfEmpty(1)
            .Max();
}
