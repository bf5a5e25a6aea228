/*
 * Reports the player's hut to the client and leaves all other facility behaviour to the base
 * class.
 */
using Home;

namespace Vantry.Server;

/// <summary>The player's own hut.</summary>
internal sealed class Hut() : Facility(BuildType.Home)
{
    /// <summary>
    /// Sends the stored level, even for a ruin.
    /// </summary>
    public override void Describe(House house, BUILD_INFO info) =>
        info.HomeInfo = new HOME_INTO
        {
            BuildItemId = house.Item.ItemId,
            ConfigId = house.Row.BuildID,
            Location = house.Item.Location,
            Level = house.Data.Level,
        };
}
