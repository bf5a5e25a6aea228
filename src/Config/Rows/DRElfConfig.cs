/*
 * Gives an elf row its texts, figure name, emoji and top level, and tells which items the elf can
 * work on. The matches by id look the item up in the tables and pass it to the overload for rows,
 * which hands the elf's categories to the item's own check.
 */
namespace Vantry.Config;

/// <summary>A kind of elf.</summary>
public sealed partial class DRElfConfig
{
    public string Name => ConfigEnv.Text(KeyName);
    public string Desc => ConfigEnv.Text(KeyDesc);
    public bool Mergable => CombosObj1 > 0;

    /// <summary>The last level that elves of its kind reach.</summary>
    public int HighestLevel => ConfigDataManager.Instance.ChainElfDefDicts[KeyChain][^1].Level;

    /// <summary>The name of its figure, with the signs of its level.</summary>
    public string FigureName => $"{Prefab}-{Level}";

    public string RandomClickEmojiName => AnyOf(ClickEmoji);
    public string RandomRestEmojiName => AnyOf(RestEmoji);
    public string RandomWorkEmojiName => AnyOf(WorkEmoji);

    public bool CanMatchHarvest(int itemConfigId) => CanMatchHarvest(Item(itemConfigId));

    public bool CanMatchHarvest(DRItemDef? item) => item?.CanHarvestByElfCategories(Categories) == true;

    public bool CanMatchProduceInteractive(int itemConfigId) => CanMatchProduceInteractive(Item(itemConfigId));

    /// <summary>
    /// An item without interactable categories matches no elf here, while empty harvester or
    /// cultivator lists let every elf match.
    /// </summary>
    public bool CanMatchProduceInteractive(DRItemDef? item) => item?.CanProduceInteractiveByElfCategories(Categories) == true;

    public bool CanMatchCultivate(int itemConfigId) => CanMatchCultivate(Item(itemConfigId));

    public bool CanMatchCultivate(DRItemDef? item) => item?.CanCultivateByElfCategories(Categories) == true;

    /// <summary>
    /// Null if the tables are absent or the id is unknown; the matches then give false.
    /// </summary>
    private static DRItemDef? Item(int configId) => ConfigEnv.Tables()?.DTItemDef.GetOrDefault(configId);

    private static string AnyOf(List<string> emoji) => emoji.Count == 0 ? "" : emoji[ConfigEnv.Random(emoji.Count)];
}
