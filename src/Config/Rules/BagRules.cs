namespace Vantry.Config;

/// <summary>The size of the travelling bag.</summary>
public static class BagRules
{
    /// <param name="expansions">How often the player has enlarged the bag.</param>
    public static int BaseCapacity(Tables tables, int expansions)
    {
        var constants = tables.DTGlobalConstant.Data;
        return constants.InitialPackingSpace + expansions * constants.PackingExpansionSpace;
    }

    public static int Capacity(int baseLimit, Bonuses bonuses) =>
        (int)Math.Ceiling(bonuses.WithRights(AttrType.BackpackCapacity, AttributeId.BagRoom, AttributeId.BagShare).ApplyTo(baseLimit));
}
