namespace Vantry.Config;

/// <summary>The rules of machines: what they make, how fast, and how much they hold.</summary>
public static class MachineRules
{
    public static bool IsMachine(Categories kind) =>
        kind is Categories.CaiJiJi or Categories.ZhouWeiJi or Categories.DianJiJi or Categories.TianQiJi;

    /// <summary>What a machine makes from the item that was put into it; 0 if that doesn't fit.</summary>
    public static int ProductOf(Categories machine, DRItemDef main) =>
        machine switch
        {
            Categories.CaiJiJi => main.HarvestCreate,
            Categories.ZhouWeiJi => main.NearbyCreate,
            Categories.DianJiJi => main.TapCreate,
            _ => 0,
        };

    public static bool Takes(DRItemDef machine, DRItemDef main) =>
        machine.AutoMachineMainEntityChains?.Contains(main.KeyChain) == true && ProductOf(machine.CustomFunction, main) != 0;

    /// <summary>How many seconds the machine needs for each product. It is as fast as the item itself.</summary>
    public static int SecondsPerProduct(DRGlobalConstant constants, DRItemDef machine, DRItemDef? main) =>
        Math.Max(
            1,
            machine.CustomFunction switch
            {
                Categories.ZhouWeiJi => main?.NearbyCreateCD ?? 0,
                Categories.DianJiJi => main?.TapRechargeCD ?? 0,
                Categories.TianQiJi => machine.InteractTime > 0 ? machine.InteractTime : constants.TianQiJiHarvestCD,
                _ => constants.CaiJiJiHarvestCD,
            }
        );

    /// <summary>How many products are ready.</summary>
    /// <param name="counted">How many were ready at the beginning of the period.</param>
    /// <param name="seconds">The time since then.</param>
    public static int ReadyCount(int counted, double seconds, int period, int capacity) =>
        (int)Math.Min(capacity, counted + Math.Max(0, Math.Truncate(seconds / Math.Max(1, period))));

    /// <summary>What it costs to enlarge a machine: the currency, its amount, and the additional room.</summary>
    public static (CurrencyType Type, int Price, int Room) ExpansionOf(DRGlobalConstant constants, Categories machine) =>
        machine switch
        {
            Categories.CaiJiJi => (CurrencyType.CaiJiPing, constants.CaiJiJiExpansionCount, constants.CaiJiJiExpansionSpace),
            Categories.ZhouWeiJi => (CurrencyType.ShengChanPing, constants.ZhouWeiJiExpansionCount, constants.ZhouWeiJiExpansionSpace),
            Categories.DianJiJi => (CurrencyType.ShouJiPing, constants.DianJiJiExpansionCount, constants.DianJiJiExpansionSpace),
            Categories.TianQiJi => (CurrencyType.TianXiangPing, constants.TianQiJiExpansionCount, constants.TianQiJiExpansionSpace),
            _ => (CurrencyType.None, 0, 0),
        };
}

/// <summary>What the player takes out of a machine.</summary>
public static class MachineTaking
{
    public const int OneProduct = 1;
    public const int AllProducts = 2;
    public const int AllMerged = 3;
}
