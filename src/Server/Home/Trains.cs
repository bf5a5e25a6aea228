using Home;

namespace Vantry.Server;

/// <summary>The trains of the snails.</summary>
internal sealed class Trains() : Facility(BuildType.Train)
{
    public override void Describe(House house, BUILD_INFO info) => info.TrainInfo = new TRAIN_INFO
    {
        BuildItemId = house.Item.ItemId, ConfigId = house.Row.BuildID, Location = house.Item.Location, Level = house.Data.Level, ElfId = house.Data.ElfId
    };
}
