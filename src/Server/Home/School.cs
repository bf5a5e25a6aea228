using Home;

namespace Vantry.Server;

/// <summary>Studies.</summary>
internal sealed class School() : Facility(BuildType.TechTree)
{
    public override void Describe(House house, BUILD_INFO info) => info.TechTreeInfo = new TECH_TREE_INFO
    {
        BuildItemId = house.Item.ItemId, ConfigId = house.Row.BuildID, Location = house.Item.Location, Level = house.Data.Level, ElfId = house.Data.ElfId
    };
}
