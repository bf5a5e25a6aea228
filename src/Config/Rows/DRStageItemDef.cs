namespace Vantry.Config;

/// <summary>What the game asks of an item of the stages.</summary>
public sealed partial class DRStageItemDef
{
    private List<int>? m_AutoMachineMainEntityChains, m_MiniGameIds;
    private TreasureChestInfo? m_TreasureChestInfo;

    public string Name => ConfigEnv.Text(KeyName);
    public string Desc => ConfigEnv.Text(KeyDesc);

    public bool IsAdChest => CustomFunction == Config.Categories.AdChest;
    public bool CanBuild => CustomFunction == Config.Categories.ConstructionSite;
    public bool HasCombosObj1 => CombosObj1 != 0;
    public bool CheckExtraCombos => CombosObj2.Exists(ItemRewardGroupConditionCheck);
    public bool Mergable => HasCombosObj1 || CheckExtraCombos || CustomFunction == Config.Categories.UniversalMerge;
    public int OccupiedTileCount => W * H;

    public CurrencyType OverflowCurrencyType => CustomFunction switch
    {
        Config.Categories.SongMu_Overflow => CurrencyType.Wood,
        Config.Categories.ZhenZhu_Overflow => CurrencyType.Gold,
        _ => CurrencyType.None
    };

    public List<int>? AutoMachineMainEntityChains => m_AutoMachineMainEntityChains ??= GetAutoMachineMainEntityChains();
    public TreasureChestInfo? TreasureChestInfo => m_TreasureChestInfo ??= GetTreasureChestInfo();
    public List<int> MiniGameIds => m_MiniGameIds ??= ParameterText.NumbersOrZero(CustomParameter);

    public List<int>? GetAutoMachineMainEntityChains() =>
        CustomFunction is Config.Categories.CaiJiJi or Config.Categories.ZhouWeiJi or Config.Categories.DianJiJi
            ? ParameterText.Numbers(CustomParameter) : null;

    public TreasureChestInfo? GetTreasureChestInfo() => TreasureChestInfo.Parse(ID, CustomFunction, CustomParameter);

    /// <summary>Differs from the rule of other items: an entry without a parameter is closed, and the time of day stands in the id.</summary>
    public bool ItemRewardGroupConditionCheck(ItemRewardGroupCondition condition) => condition.Para is not (null or 0) && condition.Condition switch
    {
        IGPConditionType.Normal => true,
        IGPConditionType.VipLevel => ConfigEnv.VipLevel() >= condition.ID,
        IGPConditionType.DayorNight => ConfigEnv.IsDay() is { } isDay && condition.ID == (isDay ? 0 : 1),
        _ => false
    };
}
