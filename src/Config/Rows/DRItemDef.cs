using System.Numerics;

namespace Vantry.Config;

/// <summary>A kind of item.</summary>
public sealed partial class DRItemDef
{
    private List<int>? m_AutoMachineMainEntityChains;
    private List<int>? m_MiniGameIds;
    private TreasureChestInfo? m_TreasureChestInfo;
    private string? m_InteractElfSpine;
    private Vector3 m_InteractElfOffset;

    public string Name => ConfigEnv.Text(KeyName);

    /// <summary>What it is for in plain words, if it has them, and the sentence about it in the next line. {0} stands for its comfort.</summary>
    public string Desc => ConfigEnv.Describe(KeyUse, KeyDesc).Replace("{0}", $"{Comfort}", StringComparison.Ordinal);

    public bool IsElfHouse => CustomFunction == Config.Categories.ElfHouse;
    public bool IsAdChest => CustomFunction == Config.Categories.AdChest;
    public bool CanBuild => CustomFunction == Config.Categories.ConstructionSite;

    /// <summary>If the item holds currency that didn't fit into the purse, its type.</summary>
    public CurrencyType OverflowCurrencyType =>
        CustomFunction switch
        {
            Config.Categories.SongMu_Overflow => CurrencyType.Wood,
            Config.Categories.ZhenZhu_Overflow => CurrencyType.Gold,
            _ => CurrencyType.None,
        };

    public bool HasCombosObj1 => CombosObj1 != 0;
    public int GetNormalCombo2 => CombosObj2.Count > 0 ? CombosObj2[0].ID : 0;
    public bool CheckExtraCombos => CombosObj2.Exists(ItemRewardGroupConditionCheck);
    public bool Mergable => MergeRules.IsMergable(this, ConfigEnv.VipLevel(), ConfigEnv.IsDay());

    public bool IsCommonEgg => IsEgg && KeyChain_Ref != null;
    public bool IsUniversalEgg => IsEgg && KeyChain == 0 && CustomFunction == Config.Categories.UniversalMerge;
    public bool IsMysteryEgg => IsEgg && KeyChain == 0 && CustomFunction != Config.Categories.UniversalMerge;

    public bool CanHarvest => HarvestCreate != 0;
    public bool CanProduceInteractive => InteractableCategories.Count > 0;
    public bool HaveInteractiveProduce => InteractCreate != 0;
    public bool CanCultivate => CultivateCreate != 0;
    public bool CanCharge => ChargingRequire != 0;
    public bool ClickableGeneration => TapCreate != 0;
    public bool CanNearbyGeneration => NearbyCreate != 0;
    public bool CouldSell => SellValue > 0;
    public bool UpgradeableStar => StarObj != 0;
    public int OccupiedTileCount => W * H;
    public HandbookType HandbookType => KeyChain_Ref?.HandbookType ?? HandbookType.Others;

    /// <summary>The chains that an automatic machine works on; null for other items.</summary>
    public List<int>? AutoMachineMainEntityChains =>
        CustomFunction is Config.Categories.CaiJiJi or Config.Categories.ZhouWeiJi or Config.Categories.DianJiJi
            ? m_AutoMachineMainEntityChains ??= ParameterText.Numbers(CustomParameter)
            : null;

    public TreasureChestInfo? TreasureChestInfo => m_TreasureChestInfo ??= TreasureChestInfo.Parse(ID, CustomFunction, CustomParameter);

    public List<int> MiniGameIds => m_MiniGameIds ??= ParameterText.NumbersOrZero(CustomParameter);

    public int TapRechargeCDTime => ReducedSeconds(TapRechargeCD, RightsType.ReduceTapCreateCD);

    public int NearbyCreateCDTime => ReducedSeconds(NearbyCreateCD, RightsType.ReduceNearbyCreateCD);

    /// <summary>The skeleton of an elf that works with the item, and where it stands.</summary>
    public string? InteractElfSpine => m_InteractElfSpine ??= InteractElfParam == "" ? null : InteractElfParam.Split(';')[0];

    public Vector3 InteractElfOffset
    {
        get
        {
            if (
                m_InteractElfOffset == default
                && InteractElfParam.Split(';') is [_, var place, ..]
                && place.Split(',') is [var x, var y, ..]
            )
            {
                m_InteractElfOffset = new Vector3(ParameterText.Decimal(x), ParameterText.Decimal(y), 0);
            }

            return m_InteractElfOffset;
        }
    }

    /// <summary>The highest level of the first kind of elf that can work with the item.</summary>
    public DRElfConfig? InteractElfDRElf =>
        InteractableCategories.Count == 0
            ? null
            : ConfigDataManager
                .Instance.ChainElfDefDicts.Values.Select(chain => chain[^1])
                .FirstOrDefault(elf => CanProduceInteractiveByElfCategories(elf.Categories));

    /// <summary>Whether the next tap uses the item up.</summary>
    /// <param name="left">The taps that are left in all.</param>
    public bool IsLastTap(int left) => TapMaxCount > 0 && TapMaxThenDie && left <= 1;

    public bool ItemRewardGroupConditionCheck(ItemRewardGroupCondition condition) =>
        MergeRules.CanBring(condition, ConfigEnv.VipLevel(), ConfigEnv.IsDay());

    public bool CanHarvestByElfCategories(List<Categories> elf) =>
        HarvesterCategories.Count == 0 || elf.Exists(HarvesterCategories.Contains);

    public bool CanProduceInteractiveByElfCategories(List<Categories> elf) => elf.Exists(InteractableCategories.Contains);

    public bool CanCultivateByElfCategories(List<Categories> elf) =>
        CultivatorCategories.Count == 0 || elf.Exists(CultivatorCategories.Contains);

    /// <param name="percent">By how many percent a right shortens the time.</param>
    public static int ReducedSeconds(int seconds, float percent) => (int)MathF.Ceiling(seconds * (100 - percent) / 100);

    private static int ReducedSeconds(int seconds, RightsType right) => ReducedSeconds(seconds, ConfigEnv.RightsValue(right, 0));
}
