using Home;

namespace Vantry.Game;

/// <summary>The record of a kitchen, which gains levels by cooking and not with materials.</summary>
public sealed class KitchenBuildingInfo : BuildingInfo
{
    public KitchenBuildingInfo(KITCHEN_COOKING_DATA server)
        : base(server.BuildItemId, server.ConfigId, 0, server.ElfId, server.Location)
    {
        CookingSkillLevel = server.Level;
        Exp = server.Exp;
    }

    public KitchenBuildingInfo(ItemInfo item)
        : base(item) { }

    public int CookingSkillLevel { get; private set; } = 1;
    public int Exp { get; private set; }

    public IReadOnlyCollection<FoodType> FoodTypes => KitchenRules.FoodTypesOf(BuildDef.BuildType);

    /// <summary>The row of a cooking level; null beyond the end of the table.</summary>
    public CookingLevel? LevelRow(int level) => KitchenRules.LevelOf(GameEntry.ConfigTable.Tables, BuildDef.BuildType, level);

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
