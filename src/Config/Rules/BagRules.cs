namespace Vantry.Config;

/// <summary>The size of the travelling bag.</summary>
public static class BagRules
{
    /// <param name="expansions">How often the player has enlarged the bag.</param>
    public static int BaseOf(Tables tables, int expansions)
    {
        var constants = tables.DTGlobalConstant.Data;
        return constants.InitialPackingSpace + expansions * constants.PackingExpansionSpace;
    }

    /// <param name="added">The places that rights and attributes add.</param>
    /// <param name="percent">The percentage that rights and attributes add.</param>
    public static int Capacity(int baseLimit, int added, float percent) => (int)MathF.Ceiling((100 + percent) * (baseLimit + added) / 100);
}
