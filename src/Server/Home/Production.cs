using Home;

namespace Vantry.Server;

/// <summary>Houses where things are made.</summary>
internal sealed class Production() : Facility(BuildType.ProductBuild)
{
    public override void Describe(House house, BUILD_INFO info) => info.ProductBuildInfo.Add(new PRODUCT_BUILD
    {
        BuildItemId = house.Item.ItemId, ConfigId = house.Row.BuildID, Location = house.Item.Location, Level = house.Data.Level, ElfId = house.Data.ElfId,
        ProductQueueMax = house.Row.InitQueue
    });
}
