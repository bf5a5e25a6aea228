using Home;

namespace Vantry.Game;

/// <summary>A kitchen rises by cooking, not by building.</summary>
public sealed class KitchenBuildingInfo : BuildingInfo
{
    public KitchenBuildingInfo(KITCHEN_COOKING_DATA server) : base(server.BuildItemId, server.ConfigId, 0, server.ElfId, server.Location) =>
        (CookingSkillLevel, Exp) = (server.Level, server.Exp);

    public KitchenBuildingInfo(ItemInfo item) : base(item)
    {
    }

    public int CookingSkillLevel { get; private set; } = 1;
    public int Exp { get; private set; }

    public IReadOnlySet<FoodType> FoodTypes => BuildDef.BuildType switch
    {
        BuildType.Kitchen => new HashSet<FoodType> { FoodType.Dishes },
        BuildType.CookieKitchen => new HashSet<FoodType> { FoodType.Cookies, FoodType.Drinks },
        _ => new HashSet<FoodType>()
    };

    public void SetCookingSkillLevel(int level)
    {
        if (level != CookingSkillLevel)
        {
            CookingSkillLevel = level;
            GameEntry.Event.Fire(this, KitchenCookingLevelUpdateEventArgs.Create(BuildDef.BuildType, level));
        }
    }

    public void SetExp(int exp) => Exp = exp;
}
