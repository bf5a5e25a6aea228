using Home;

namespace Vantry.Server;

/// <summary>The money tree.</summary>
internal sealed class MoneyTree() : Facility(BuildType.YaoQianShu)
{
    public override void Describe(House house, BUILD_INFO info) => info.MoneyTreeInfo = new MONEY_TREE_INFO
    {
        BuildItemId = house.Item.ItemId, ConfigId = house.Row.BuildID, Location = house.Item.Location, Level = house.Data.Level, StartAt = World.Now
    };
}
