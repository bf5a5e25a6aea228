namespace Vantry.Game;

/// <summary>The controller, entity and record of each kind of building.</summary>
internal sealed record BuildKind(Func<ItemInfo, BuildItemCtrl> Ctrl, Type Entity, Func<ItemInfo, BuildingInfo> Record)
{
    private static readonly BuildKind s_Other = new(
        static item => new BuildItemCtrl(item),
        typeof(BuildItemEntity),
        static item => new BuildingInfo(item)
    );

    private static readonly BuildKind s_Kitchen = new(
        static item => new KitchenBuildItemCtrl(item),
        typeof(BuildItemEntity),
        static item => new KitchenBuildingInfo(item)
    );

    private static readonly Dictionary<BuildType, BuildKind> s_Kinds = new()
    {
        [BuildType.Home] = s_Other with
        {
            Ctrl = static item => new PlayerHutBuildItemCtrl(item),
            Entity = typeof(PlayerHutBuildItemEntity),
        },
        [BuildType.Train] = new(
            static item => new TrainBuildItemCtrl(item),
            typeof(TrainBuildItemEntity),
            static item => new TrainBuildingInfo(item)
        ),
        [BuildType.Restaurant] = new(
            static item => new RestaurantBuildItemCtrl(item),
            typeof(RestaurantBuildItemEntity),
            static item => new RestaurantBuildingInfo(item)
        ),
        [BuildType.Kitchen] = s_Kitchen,
        [BuildType.CookieKitchen] = s_Kitchen,
        [BuildType.Warehouse] = new(
            static item => new WarehouseBuildItemCtrl(item),
            typeof(BuildItemEntity),
            static item => new WarehouseBuildingInfo(item)
        ),
        [BuildType.TechTree] = new(
            static item => new TechTreeBuildItemCtrl(item),
            typeof(TechTreeBuildItemEntity),
            static item => new TechTreeBuildingInfo(item)
        ),
        [BuildType.ProductBuild] = new(
            static item => new ProductBuildItemCtrl(item),
            typeof(ProductBuildItemEntity),
            static item => new ProductBuildingInfo(item)
        ),
        [BuildType.YaoQianShu] = new(
            static item => new YaoQianShuBuildItemCtrl(item),
            typeof(YaoQianShuBuildItemEntity),
            static item => new YaoQianShuBuildingInfo(item)
        ),
    };

    public static BuildKind Of(ItemInfo item) =>
        s_Kinds.GetValueOrDefault(GameEntry.ConfigTable.Tables.DTBuildDef.GetOrDefault(item.ItemDef.ID)?.BuildType ?? default, s_Other);
}
