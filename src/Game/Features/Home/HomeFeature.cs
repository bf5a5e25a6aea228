namespace Vantry.Game;

internal sealed class HomeFeature : Feature
{
    private const int c_Building = 2;

    public HomeFeature()
    {
        Counts(ConfigIdType.HomeItemId, static id => BuildingMgr.Instance.WarehouseInfo?.GetPropCount(id) ?? 0);
        Measures(static () => new TechTreeConditionItem(), static () => new MockBuildLevelConditionItem(), static () => new UnlockMockBuildConditionItem(),
            static () => new OrderConditionItem(), static () => new TrainConditionItem(), static () => new FoodDevelopConditionItem(),
            static () => new KitchenLevelConditionItem(Condition.KitchenLevel, BuildType.Kitchen),
            static () => new KitchenLevelConditionItem(Condition.KitchenLevel1, BuildType.CookieKitchen), static () => new GetCopperCoinConditionItem());
        Makes(MapType.Mock, static info => info.ItemDef.BelongsTo == c_Building ? BuildItemCtrl.Create(info) : new DecorateItemCtrl(info));
        Prepares(MapType.Mock, StreetScene.Prepare);
        Builds("Item/BuildItem/", HouseBody.Create);
        Takes(GainStep.Home, static all =>
        {
            if (all.Resource.ChangeHomeProps.Count > 0)
            {
                BuildingMgr.Instance.WarehouseInfo?.UpdateWarehouseProp(all.Resource.ChangeHomeProps);
            }
        });
    }
}
