using Home;

namespace Vantry.Server;

/// <summary>Guests at the tables of the restaurant.</summary>
internal sealed class Restaurant() : Facility(BuildType.Restaurant)
{
    public override void Describe(House house, BUILD_INFO info) => info.RestaurantInfo = new RESTAURANT_INFO
    {
        BuildItemId = house.Item.ItemId, ConfigId = house.Row.BuildID, Location = house.Item.Location, Level = house.Data.Level, ElfId = house.Data.ElfId
    };
}
