/*
 * Compares the game's tables with each other, so that what is asked of a player can be got and
 * what can be collected is given somewhere. WaysTo finds the list of ways for an id by the kind of
 * that id, and IsOpen decides whether one way can be used at level c_Level. The tests only read
 * the shared Content.Tables.
 */
using Vantry.Config;

namespace Vantry.Tests.Config;

public sealed class WaysToGetTest
{
    private const int c_Level = 25;

    private static Tables Tables => Content.Tables;

    /// <summary>What houses, recipes, guests, fog and tasks ask for can be got at that level, and not only in a shop that is still closed.</summary>
    [Fact]
    public void Whatever_is_asked_for_has_an_open_way()
    {
        // A cost that is null counts as id 0, and so does a task without a condition. Tasks whose
        // own jump is still closed are left out, since they do not ask for anything yet at this
        // level.
        int[] asked =
        [
            .. (
                (IEnumerable<ItemNumGroup?>)
                    [
                        .. Tables.DTHomeItemDef.DataList.SelectMany(static row => row.ProductNeeded),
                        .. Tables.DTBuildDef.DataList.SelectMany(static row =>
                            row.ConsumedItem.Append(row.ConsumedCurrency).Concat(row.QueueCost)
                        ),
                        .. Tables.DTBuildLevel.DataList.SelectMany(static row => row.ConsumedItem.Append(row.ConsumedCurrency)),
                        .. Tables.DTFogArea.DataList.SelectMany(static row => row.ConsumedItem.Append(row.ConsumedCoin)),
                        .. Tables.DTTechTree.DataList.SelectMany(static row => row.LvUpItem),
                    ]
            ).Select(static cost => cost?.ID ?? 0),
            .. Tables.DTOrderDef.DataList.Select(static row => row.ItemID),
            .. Tables
                .DTTaskDef.DataList.Where(static row => row.JumpID == 0 || IsOpen(row.JumpID))
                .Select(static row => row.TaskCondition?.A ?? 0),
        ];
        // An id without a row, or of a kind that WaysTo does not know, gives null and passes. An
        // empty list of ways fails, because no open one exists in it.
        Assert.DoesNotContain(asked, static id => WaysTo(id) is { } ways && !ways.Exists(IsOpen));
    }

    /// <summary>Dresses, the own eggs of each kind of elf, and boxes. What only the server's lists bring names its event as the way.</summary>
    [Fact]
    public void Whatever_can_be_collected_is_given_somewhere()
    {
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
        // Except leaves the ids that are in no draw of a reward group and in neither of the two
        // shop tables, so a failure shows just what is missing.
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

    private static List<int>? WaysTo(int id) =>
        Tables.GetConfigIdType(id) switch
        {
            ConfigIdType.CurrencyId => Tables.DTItemCurrencyDef.GetOrDefault(id)?.GetChannel,
            ConfigIdType.ItemId => Tables.DTItemDef.GetOrDefault(id)?.GetChannel,
            ConfigIdType.ElfId => Tables.DTElfConfig.GetOrDefault(id)?.GetChannel,
            ConfigIdType.HomeItemId => Tables.DTHomeItemDef.GetOrDefault(id)?.AccessMethod,
            _ => null,
        };

    /// <summary>
    /// A way needs at least one JumpInterface. Its condition, if it has one, names a function in C,
    /// and that function must be free or ask for a level of at most 25. Level 26 or any other kind
    /// of condition counts as closed.
    /// </summary>
    private static bool IsOpen(int way) =>
        Tables.DTChannelList[way] is { JumpInterface.Count: > 0 } row
        && (
            row.UnlockCondition == null
            || Tables.DTFunctionUnlock[(GameFunctionType)row.UnlockCondition.C].UnlockCondition
                is null
                    or { Condition: Condition.Level, C: <= c_Level }
        );
}
