/*
 * Searches for main tasks that ask for an item players couldn't get again. It first collects what
 * can be reached from shop fields that open by level alone and from things that drift or fly by,
 * then follows NextTask from task 250001 and lists the tasks whose item isn't among them.
 */
using Vantry.Config;

namespace Vantry.Tests.Config;

/// <summary>Players can always continue the main tasks, whatever they have sold or used up.</summary>
public sealed class MainRoadTest
{
    private static Tables Tables => Content.Tables;

    [Fact]
    public void What_it_asks_for_can_be_made_from_what_is_sold_or_drifts_by()
    {
        HashSet<int> obtainable = [];
        Stack<int> open = new(Tables.DTStoreField.DataList.Where(static field => field.UnlockCondition.Condition == Condition.Level && field.UnlockConsume == 0)
            .Select(static field => Tables.DTStoreGoods.GetOrDefault(field.StoreItem)?.ItemID ?? 0)
            .Concat(Tables.DTFlotage.DataList.Select(static row => row.ClickOutput)).Concat(Tables.DTFlyItemDef.DataList.Select(static row => row.TapCreate)));
        // Add returns false for an id seen before, so things that make one another don't keep the
        // walk going. A reward group is replaced by its contents.
        while (open.TryPop(out int id))
        {
            if (Tables.DTRewardGroup.GetOrDefault(id) is { } group)
            {
                group.RewardList.ForEach(each => each.ForEach(one => open.Push(one.ID)));
            }
            else if (obtainable.Add(id) && Tables.DTItemDef.GetOrDefault(id) is { } row)
            {
                Array.ForEach((int[])[row.CombosObj1, row.TapCreate, row.HarvestCreate, row.NearbyCreate, row.ChargingCreate], open.Push);
            }
        }
        List<int> stuck = [];
        for (var row = Tables.DTChapterMission[250001]; row != null; row = Tables.DTChapterMission.GetOrDefault(row.NextTask))
        {
            // Only an A above 0 that names an item is judged, so tasks that count other things
            // pass.
            if (row.ID_Ref?.TaskCondition is { A: > 0 and var asked } && Tables.DTItemDef.GetOrDefault(asked) != null && !obtainable.Contains(asked))
            {
                stuck.Add(row.ID);
            }
        }
        Assert.Empty(stuck);
    }
}
