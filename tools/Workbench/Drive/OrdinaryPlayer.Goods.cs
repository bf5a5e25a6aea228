using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

// What the houses of Cloudrow ask for, what that is made of, and what may be spent.
public sealed partial class OrdinaryPlayer
{
    private readonly Dictionary<int, int> m_Needs = [];

    private static Tables Rows => GameEntry.ConfigTable.Tables;

    // The hut comes first: what it will cost is put aside as soon as nothing else is missing.
    private static int Saved => BuildingMgr.Instance.PlayerHut is { CantLevelUpBuild: false, CanLevelUp: false, BuildInfo.DRBuildLevel: { } row }
        && ConditionMgr.Instance.IsMeetCondition(row.LvUpCondition) ? row.ConsumedCurrency?.Num ?? 0 : 0;

    private static bool HutWaitsForTrains => BuildingMgr.Instance.PlayerHut?.BuildInfo.DRBuildLevel?.LvUpCondition
        .Exists(static each => each.Condition == Condition.Train && !ConditionMgr.Instance.IsMeetCondition(each)) == true;

    private static IEnumerable<TrainOrder> WaitingTrains => Standing<TrainBuildItemCtrl>().SelectMany(static house => house.TrainInfo.Orders).Where(static order => !order.IsDepart);

    private void CountNeeds()
    {
        m_Needs.Clear();
        foreach (var item in Standing<RestaurantBuildItemCtrl>().SelectMany(static house => house.RestaurantInfo.Orders.Values)
            .Where(static order => !order.WaitRefreshing).SelectMany(static order => order.OrderItemInfos)
            .Concat(WaitingTrains.SelectMany(static order => order.OrderItemInfos)))
        {
            Need(item.ConfigId, item.RemainingNeedNum);
        }
        Need(Ruins.SelectMany(static house => house.BuildDef.ConsumedItem));
        Need(Standing<BuildItemCtrl>().Select(static house => house.BuildInfo.DRBuildLevel)
            .SelectMany(static row => row != null && ConditionMgr.Instance.IsMeetCondition(row.LvUpCondition) ? row.ConsumedItem : []));
        Need(FogMgr.Instance.FogAreaDic.Values.Where(static area => area.UIFogUnlockSignEntity != null).SelectMany(static area => area.DRFogArea.ConsumedItem));
        // Somebody has to practise, with what grows quickest.
        foreach (var kitchen in Standing<KitchenBuildItemCtrl>().Where(Practises))
        {
            Need(CookingMgr.Instance.Cookbooks.Values.Where(book => book.IsDevelopment && kitchen.KitchenInfo.FoodTypes.Contains(book.CookbookDef.FoodType))
                .MinBy(static book => book.HomeItemDef.ProductNeeded.Sum(static part => Rows.DTHomeItemDef[part.ID].ProductTime * part.Num))?.HomeItemDef.ProductNeeded ?? []);
        }
    }

    private void Need(IEnumerable<ItemNumGroup> items)
    {
        foreach (var item in items)
        {
            Need(item.ID, item.Num);
        }
    }

    // And all that it is made of, as far as there isn't enough.
    private void Need(int id, int count)
    {
        int lacking = Math.Min(count, Missing(id) + count);
        m_Needs[id] = m_Needs.GetValueOrDefault(id) + count;
        if (lacking > 0)
        {
            var recipe = CookingMgr.Instance.Cookbooks.Values.FirstOrDefault(book => book.CookbookDef.FoodID == id)?.HomeItemDef ?? Rows.DTHomeItemDef[id];
            recipe.ProductNeeded.ForEach(part => Need(part.ID, part.Num * lacking));
        }
    }

    /// <summary>How much more is asked for than there will be; below 0 for what is left over.</summary>
    private int Missing(int id) => m_Needs.GetValueOrDefault(id) - Coming(id);

    private bool IsLeftOver(List<ItemNumGroup> items) => items.TrueForAll(item => Missing(item.ID) <= -item.Num);

    // What there is, and what is being made.
    private static int Coming(int id) => GameResourceMgr.GetResourceNum(id) + Standing<ProductBuildItemCtrl>()
        .SelectMany(static house => house.ProductInfo.ProductQueue.Values).Where(batch => batch.ConfigId == id).Sum(static batch => batch.ProductNum);

    // Nobody else gets what ruins wait for, nor what trains lack while the hut waits for them.
    private static int Kept(int id) => Ruins.SelectMany(static house => house.BuildDef.ConsumedItem).Where(item => item.ID == id).Sum(static item => item.Num)
        + (HutWaitsForTrains ? WaitingTrains.SelectMany(static order => order.OrderItemInfos).Where(item => item.ConfigId == id).Sum(static item => item.RemainingNeedNum) : 0);

    private static bool CanSpare(int id, int count) => GameResourceMgr.GetResourceNum(id) - count >= Kept(id);

    private static bool CanSpend(IEnumerable<ItemNumGroup?> price) => price.OfType<ItemNumGroup>()
        .All(static each => each.ID == (int)CurrencyType.CopperCoin ? Count(CurrencyType.CopperCoin) - each.Num >= Saved : CanSpare(each.ID, each.Num));
}
