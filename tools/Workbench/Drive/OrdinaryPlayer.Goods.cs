using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

// The goods that houses of Cloudrow need, their ingredients, and what can be spent.
public sealed partial class OrdinaryPlayer
{
    private readonly Dictionary<int, int> m_Needs = [];

    private static Tables Rows => GameEntry.ConfigTable.Tables;

    // The copper to save: first for the hut, then for what the hut waits for, for ruins and for land, as soon as only the price is missing.
    private static int ReservedCopper =>
        BuildingMgr.Instance.PlayerHut is { CantLevelUpBuild: false, CanLevelUp: false, BuildInfo.DRBuildLevel: { } row }
        && ConditionMgr.Instance.IsMeetCondition(row.LvUpCondition)
            ? row.ConsumedCurrency?.Num ?? 0
            : RepairedHouses<BuildItemCtrl>()
                .Where(HutWaitsFor)
                .Select(static house => house.BuildInfo.DRBuildLevel?.ConsumedCurrency)
                .Concat(Ruins.Select(static house => house.BuildDef.ConsumedCurrency))
                .Append(NextArea?.ConsumedCoin)
                .Max(static price => price?.Num ?? 0);

    // The next area whose condition is met, so that only its price is missing.
    private static DRFogArea? NextArea =>
        FogMgr
            .Instance.FogAreaDic.Values.FirstOrDefault(static area =>
                area is { UIFogUnlockSignEntity: not null, UnlockStartTime: 0 } && area.FitsUnlockCondition()
            )
            ?.DRFogArea;

    private static bool HutWaitsFor(Condition condition, int what = 0) =>
        BuildingMgr.Instance.PlayerHut?.BuildInfo.DRBuildLevel?.LvUpCondition.Exists(each =>
            each.Condition == condition && (what == 0 || each.A == what) && !ConditionMgr.Instance.IsMeetCondition(each)
        ) == true;

    private static bool HutWaitsFor(BuildItemCtrl house) => HutWaitsFor(Condition.MockBuildLevel, house.BuildDef.BuildID);

    private static DRTechTree? NextStudy =>
        BuildingMgr
            .Instance.TechTreeInfo?.TechTreeNodes.Values.Where(static node => node.CanLevelUp)
            .Select(static node => node.TargetDRTechTree!)
            .MinBy(static row => row.LvUpItem.Sum(static item => item.Num));

    private static IEnumerable<TrainOrder> WaitingTrains =>
        RepairedHouses<TrainBuildItemCtrl>().SelectMany(static house => house.TrainInfo.Orders).Where(static order => !order.IsDepart);

    private static IEnumerable<OrderItemInfo> TrainItems => WaitingTrains.SelectMany(static order => order.OrderItemInfos);

    private void CountNeeds()
    {
        m_Needs.Clear();
        foreach (
            var item in RepairedHouses<RestaurantBuildItemCtrl>()
                .SelectMany(static house => house.RestaurantInfo.Orders.Values)
                .Where(static order => !order.WaitRefreshing)
                .SelectMany(static order => order.OrderItemInfos)
                .Concat(TrainItems)
        )
        {
            AddNeed(item.ConfigId, item.RemainingNeedNum);
        }

        AddNeed(Ruins.SelectMany(static house => house.BuildDef.ConsumedItem));
        AddNeed(
            RepairedHouses<BuildItemCtrl>()
                .Select(static house => house.BuildInfo.DRBuildLevel)
                .SelectMany(static row => row != null && ConditionMgr.Instance.IsMeetCondition(row.LvUpCondition) ? row.ConsumedItem : [])
        );
        AddNeed(
            FogMgr
                .Instance.FogAreaDic.Values.Where(static area => area.UIFogUnlockSignEntity != null)
                .SelectMany(static area => area.DRFogArea.ConsumedItem)
        );
        AddNeed(NextStudy?.LvUpItem ?? []);
        // A kitchen has to practise, with the recipe that teaches most for the time that its ingredients need.
        foreach (var kitchen in RepairedHouses<KitchenBuildItemCtrl>().Where(IsPracticeNeeded))
        {
            AddNeed(
                CookingMgr
                    .Instance.Cookbooks.Values.Where(book =>
                        book.IsDevelopment && kitchen.KitchenInfo.FoodTypes.Contains(book.CookbookDef.FoodType)
                    )
                    .MinBy(static book =>
                        book.HomeItemDef.ProductNeeded.Sum(static part => Rows.DTHomeItemDef[part.ID].ProductTime * part.Num)
                        / book.CookbookDef.KitchenExp
                    )
                    ?.HomeItemDef.ProductNeeded
                    ?? []
            );
        }
    }

    private void AddNeed(IEnumerable<ItemNumGroup> items)
    {
        foreach (var item in items)
        {
            AddNeed(item.ID, item.Num);
        }
    }

    // Adds the need for an item, and for its ingredients as far as there are too few.
    private void AddNeed(int id, int count)
    {
        int lacking = Math.Min(count, MissingCount(id) + count);
        m_Needs[id] = m_Needs.GetValueOrDefault(id) + count;
        if (lacking > 0)
        {
            var recipe =
                CookingMgr.Instance.Cookbooks.Values.FirstOrDefault(book => book.CookbookDef.FoodID == id)?.HomeItemDef
                ?? Rows.DTHomeItemDef[id];
            recipe.ProductNeeded.ForEach(part => AddNeed(part.ID, part.Num * lacking));
        }
    }

    /// <summary>How many more of an item are needed than there will be; negative if some are left over.</summary>
    private int MissingCount(int id) => m_Needs.GetValueOrDefault(id) - ExpectedCount(id);

    private bool IsLeftOver(List<ItemNumGroup> items) => items.TrueForAll(item => MissingCount(item.ID) <= -item.Num);

    // The items that exist or are being produced.
    private static int ExpectedCount(int id) =>
        GameResourceMgr.GetResourceNum(id)
        + RepairedHouses<ProductBuildItemCtrl>()
            .SelectMany(static house => house.ProductInfo.ProductQueue.Values)
            .Where(batch => batch.ConfigId == id)
            .Sum(static batch => batch.ProductNum);

    // The goods with priority: for ruins, land, houses that the hut waits for, and the next study.
    private static IEnumerable<ItemNumGroup> PriorityGoods =>
        Ruins
            .SelectMany(static house => house.BuildDef.ConsumedItem)
            .Concat(NextArea?.ConsumedItem ?? [])
            .Concat(NextStudy?.LvUpItem ?? [])
            .Concat(
                RepairedHouses<BuildItemCtrl>()
                    .Where(HutWaitsFor)
                    .SelectMany(static house => house.BuildInfo.DRBuildLevel?.ConsumedItem ?? [])
            );

    // How many of an item are reserved for these, and for trains unless the hut waits for guests.
    private static int ReservedCount(int id) =>
        PriorityGoods.Where(item => item.ID == id).Sum(static item => item.Num)
        + (HutWaitsFor(Condition.Order) ? 0 : TrainItems.Where(item => item.ConfigId == id).Sum(static item => item.RemainingNeedNum));

    private static bool CanSpare(int id, int count) => GameResourceMgr.GetResourceNum(id) - count >= ReservedCount(id);

    private static bool CanSpend(IEnumerable<ItemNumGroup?> price) =>
        price
            .OfType<ItemNumGroup>()
            .All(static each =>
                each.ID == (int)CurrencyType.CopperCoin
                    ? Count(CurrencyType.CopperCoin) - each.Num >= ReservedCopper
                    : CanSpare(each.ID, each.Num)
            );
}
