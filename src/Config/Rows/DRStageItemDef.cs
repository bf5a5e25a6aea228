/*
 * Gives a stage item its texts, its merge checks and the data packed into its parameter text. What
 * that text means depends on CustomFunction: chains for machines, or price and rewards for chests.
 * The parsed results are kept in the row, while merging is worked out at each read, because it
 * depends on the VIP level and the time of day.
 */
namespace Vantry.Config;

/// <summary>A kind of item in stages.</summary>
public sealed partial class DRStageItemDef
{
    private List<int>? m_AutoMachineMainEntityChains;
    private List<int>? m_MiniGameIds;
    private TreasureChestInfo? m_TreasureChestInfo;

    public string Name => ConfigEnv.Text(KeyName);
    public string Desc => ConfigEnv.Text(KeyDesc);

    public bool IsAdChest => CustomFunction == Config.Categories.AdChest;
    public bool CanBuild => CustomFunction == Config.Categories.ConstructionSite;
    public bool HasCombosObj1 => CombosObj1 != 0;
    public bool CheckExtraCombos => CombosObj2.Exists(ItemRewardGroupConditionCheck);
    public bool Mergable => StageRules.IsMergable(this, ConfigEnv.VipLevel(), ConfigEnv.IsDay());
    public int OccupiedTileCount => W * H;

    public CurrencyType OverflowCurrencyType =>
        CustomFunction switch
        {
            Config.Categories.SongMu_Overflow => CurrencyType.Wood,
            Config.Categories.ZhenZhu_Overflow => CurrencyType.Gold,
            _ => CurrencyType.None,
        };

    public List<int>? AutoMachineMainEntityChains => m_AutoMachineMainEntityChains ??= GetAutoMachineMainEntityChains();
    /// <summary>
    /// A chest without rewards gives null, which isn't kept, so each read parses again and reports
    /// the error again.
    /// </summary>
    public TreasureChestInfo? TreasureChestInfo => m_TreasureChestInfo ??= GetTreasureChestInfo();
    /// <summary>
    /// Unreadable parts keep their place as 0: "5;x;7" gives 5, 0, 7, but only 5, 7 as machine
    /// chains.
    /// </summary>
    public List<int> MiniGameIds => m_MiniGameIds ??= ParameterText.NumbersOrZero(CustomParameter);

    public List<int>? GetAutoMachineMainEntityChains() =>
        CustomFunction is Config.Categories.CaiJiJi or Config.Categories.ZhouWeiJi or Config.Categories.DianJiJi
            ? ParameterText.Numbers(CustomParameter)
            : null;

    public TreasureChestInfo? GetTreasureChestInfo() => TreasureChestInfo.Parse(ID, CustomFunction, CustomParameter);

    public bool ItemRewardGroupConditionCheck(ItemRewardGroupCondition condition) =>
        StageRules.CanBring(condition, ConfigEnv.VipLevel(), ConfigEnv.IsDay());
}
