using CommonMap;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    /// <summary>The house for each form about a house. These forms are drawn on Cloudrow.</summary>
    private static readonly Dictionary<UIFormId, int> s_Houses = new()
    {
        [UIFormId.BuildLevelUpForm] = 600012,
        [UIFormId.BuildingRestorationForm] = 600012,
        [UIFormId.BuildDispatchingElfForm] = 600009,
        [UIFormId.BuildCanDispatchedElfForm] = 600008,
        [UIFormId.PlayerHutForm] = 600001,
        [UIFormId.ProductForm] = 600012,
        [UIFormId.WarehouseForm] = 600006,
        [UIFormId.RestaurantForm] = 600003,
        [UIFormId.FeastForm] = 600003,
        [UIFormId.KitchenForm] = 600004,
        [UIFormId.KitchenCookingLevelUpForm] = 600004,
        [UIFormId.TrainForm] = 600002,
        [UIFormId.TechTreeForm] = 600007,
        [UIFormId.TechLevelUpForm] = 600007,
        [UIFormId.YaoQianShuForm] = 600011,
        [UIFormId.OperateMapEditorForm] = 600001,
        [UIFormId.OrderEntranceForm] = 600003,
        [UIFormId.MockDevelopEntranceForm] = 600007,
    };

    public static bool IsHouseForm(UIFormId form) => s_Houses.ContainsKey(form);

    /// <summary>Returns the house on the map, or creates an invisible one.</summary>
    public static BuildItemCtrl HouseOf(UIFormId form)
    {
        int id = s_Houses[form];
        return BuildingMgr.Instance.GetBuild(id)
            ?? BuildItemCtrl.Create(
                ItemMgr.AnalysisServerItemData(
                    new ITEM
                    {
                        ItemId = $"sample {id}",
                        ConfigId = (uint)id,
                        MapId = Map.Cloudrow,
                        Location = ItemLocation.OnLand,
                    }
                )!
            );
    }

    [Sample(UIFormId.BuildCongratulationLevelUpForm)]
    private static object Congratulation5() => GameEntry.ConfigTable.Tables.DTBuildLevel.Get(600012, 5)!;

    [Sample(UIFormId.TechLevelUpForm)]
    private static object Tech22() => ((TechTreeBuildItemCtrl)HouseOf(UIFormId.TechTreeForm)).GetTechTreeNode(22)!;

    [Sample(UIFormId.GuestTideSettlementForm)]
    private static object Tide7() =>
        new GuestTideSettlementFormParam(
            7,
            [new CommonRewardInfo((int)CurrencyType.CopperCoin, 340), new CommonRewardInfo(701001, 3)],
            null
        );

    [Sample(UIFormId.FeastDetailsForm)]
    private static object Feast() =>
        new FeastOrder(
            new RESTAURANT_ORDER_INFO
            {
                OrderId = 1,
                ElfConfigId = 100101,
                RestaurantOrderReward = new RESTAURANT_ORDER_REWARD { ConfigId = 2180001, Num = 1 },
                ItemList =
                {
                    new ORDER_ITEM_LIST { ProdId = 721001, Quantity = 2 },
                    new ORDER_ITEM_LIST { ProdId = 721003, Quantity = 3 },
                },
            }
        );
}
