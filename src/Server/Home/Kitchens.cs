using Home;
using HomeBuild;

namespace Vantry.Server;

/// <summary>Kitchens, and the recipes that are cooked there.</summary>
internal sealed class Kitchens : Facility
{
    public Kitchens() : base(BuildType.Kitchen, BuildType.CookieKitchen) =>
        Answers<C_HOME_BOOK_INFO, S_HOME_BOOK_INFO>(static (_, _) => new S_HOME_BOOK_INFO());

    /// <summary>What the player knows how to cook.</summary>
    public static IEnumerable<DRCookbook> RecipesOf(Player player) => [];

    public override void Describe(House house, BUILD_INFO info) => info.KitchenCookingData.Add(new KITCHEN_COOKING_DATA
    {
        BuildItemId = house.Item.ItemId, ConfigId = house.Row.BuildID, Location = house.Item.Location, ElfId = house.Data.ElfId, Level = 1
    });
}
