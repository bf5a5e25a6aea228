namespace Vantry.Config;

/// <summary>How much the travelling bag holds.</summary>
public static class BagRules
{
    /// <summary>Attributes to which rights add: places, and percents.</summary>
    public const int AddedRight = 2, PercentRight = 3;

    /// <param name="expansions">How often the player has made it larger.</param>
    public static int BaseOf(Tables tables, int expansions)
    {
        var constants = tables.DTGlobalConstant.Data;
        return constants.InitialPackingSpace + expansions * constants.PackingExpansionSpace;
    }

    /// <param name="added">Places that rights and attributes add.</param>
    /// <param name="percent">What they add to a hundred percent.</param>
    public static int Capacity(int baseLimit, int added, float percent) => (int)MathF.Ceiling((100 + percent) * (baseLimit + added) / 100);
}
