namespace Vantry.Config;

/// <summary>The rules for the handbook of items and elves.</summary>
public static class HandbookRules
{
    /// <summary>The chain with which an item or an elf is listed; 0 if it isn't in the handbook.</summary>
    public static int ChainOf(Tables tables, int configId)
    {
        var chain = tables.GetConfigIdType(configId) switch
        {
            ConfigIdType.ItemId => tables.DTItemDef.GetOrDefault(configId)?.KeyChain_Ref,
            ConfigIdType.ElfId => tables.DTElfConfig.GetOrDefault(configId)?.KeyChain_Ref,
            _ => null,
        };
        return chain is { HandbookType: not (null or HandbookType.None) } ? chain.ID : 0;
    }

    public static int PointsOf(Tables tables, int configId) =>
        tables.GetConfigIdType(configId) switch
        {
            ConfigIdType.ItemId => tables.DTItemDef.GetOrDefault(configId)?.HandbookPoint ?? 0,
            ConfigIdType.ElfId => tables.DTElfConfig.GetOrDefault(configId)?.HandbookPoint ?? 0,
            _ => 0,
        };
}

/// <summary>The handbooks, as requests name them.</summary>
public static class HandbookKind
{
    public const int ThingsAndElves = 1;
    public const int Clothes = 2;
}
