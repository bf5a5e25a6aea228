namespace Vantry.Config;

/// <summary>What stands in the handbook of things and elves.</summary>
public static class HandbookRules
{
    /// <summary>The chain on whose page a thing or an elf stands; 0 for what isn't in the handbook.</summary>
    public static int ChainOf(Tables tables, int configId) => (tables.GetConfigIdType(configId) switch
    {
        ConfigIdType.ItemId => tables.DTItemDef.GetOrDefault(configId)?.KeyChain_Ref,
        ConfigIdType.ElfId => tables.DTElfConfig.GetOrDefault(configId)?.KeyChain_Ref,
        _ => null
    }) is { HandbookType: not (null or HandbookType.None) } chain ? chain.ID : 0;

    public static int PointsOf(Tables tables, int configId) => tables.GetConfigIdType(configId) switch
    {
        ConfigIdType.ItemId => tables.DTItemDef.GetOrDefault(configId)?.HandbookPoint ?? 0,
        ConfigIdType.ElfId => tables.DTElfConfig.GetOrDefault(configId)?.HandbookPoint ?? 0,
        _ => 0
    };
}
