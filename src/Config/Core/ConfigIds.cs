namespace Vantry.Config;

/// <summary>Things of all kinds share one range of ids. These methods tell the kind, the name and the quality of an id.</summary>
public sealed partial class Tables
{
    public ConfigIdType GetConfigIdType(int configId)
    {
        var constants = DTGlobalConstant;
        bool Lies(List<int> range) => range.Count > 1 && range[0] <= configId && configId <= range[1];
        // Some ranges overlap, so the order matters.
        return
            Lies(constants.CurrencyIdRange) ? ConfigIdType.CurrencyId :
            Lies(constants.ElfIdRange) ? ConfigIdType.ElfId :
            Lies(constants.ItemIdRange) ? ConfigIdType.ItemId :
            Lies(constants.RewardGroupIdRange) ? ConfigIdType.RewardGroupId :
            Lies(constants.UserPersonalityRange) ? ConfigIdType.UserPersonalityId :
            Lies(constants.FlyItemRange) ? ConfigIdType.FlyItemId :
            Lies(constants.HomeItemIdRange) ? ConfigIdType.HomeItemId :
            Lies(constants.ClothItemRange) ? ConfigIdType.ClothItemId :
            Lies(constants.ElfClothRange) ? ConfigIdType.ElfClothId :
            Lies(constants.StageItemIDRange) ? ConfigIdType.StageItemId :
            configId == constants.PlayerRoleId || configId == constants.MerchantRoleId ? ConfigIdType.RoleId :
            Lies(constants.ClothSuitRange) ? ConfigIdType.ClothSuitId :
            Lies(constants.EmojiRange) ? ConfigIdType.EmojiId :
            Lies(constants.PostCardIDRange) ? ConfigIdType.PostCardIDRange :
            Lies(constants.InnBuildItemIdRange) ? ConfigIdType.InnBuildItemId :
            Lies(constants.InnItemIdRange) ? ConfigIdType.InnItemId :
            ConfigIdType.None;
    }

    /// <summary>The row of a thing that merges on a board, on the island or in a stage.</summary>
    public IItemRow? GetItemRow(int configId) => DTItemDef.GetOrDefault(configId) as IItemRow ?? DTStageItemDef.GetOrDefault(configId);

    /// <summary>The name in the player's language; empty if the thing has none.</summary>
    public string GetItemName(int configId) => GetConfigIdType(configId) switch
    {
        ConfigIdType.CurrencyId => DTItemCurrencyDef.GetOrDefault(configId)?.KeyName,
        ConfigIdType.ElfId => DTElfConfig.GetOrDefault(configId)?.KeyName,
        ConfigIdType.ItemId => DTItemDef.GetOrDefault(configId)?.KeyName,
        ConfigIdType.UserPersonalityId => DTUserPersonality.GetOrDefault(configId)?.KeyName,
        ConfigIdType.HomeItemId => DTHomeItemDef.GetOrDefault(configId)?.KeyName,
        ConfigIdType.StageItemId => DTStageItemDef.GetOrDefault(configId)?.KeyName,
        ConfigIdType.ClothItemId => DTClothItem.GetOrDefault(configId)?.KeyName,
        ConfigIdType.ElfClothId => DTElfCloth.GetOrDefault(configId)?.ElfClothName,
        ConfigIdType.ClothSuitId => DTClothSuit.GetOrDefault(configId)?.SuitName,
        ConfigIdType.EmojiId => DTEmoji.GetOrDefault(configId)?.KeyName,
        ConfigIdType.PostCardIDRange => DTPostcard.GetOrDefault(configId)?.PostCardName,
        ConfigIdType.InnItemId => DTInnItemDef.GetOrDefault(configId)?.KeyName,
        _ => null
    } is { } term ? ConfigEnv.Text(term) : "";

    public Quality GetItemQuality(int configId) => GetConfigIdType(configId) switch
    {
        ConfigIdType.CurrencyId => DTItemCurrencyDef.GetOrDefault(configId)?.Quality,
        ConfigIdType.ElfId => DTElfConfig.GetOrDefault(configId)?.Quality,
        ConfigIdType.ItemId => DTItemDef.GetOrDefault(configId)?.Quality,
        ConfigIdType.UserPersonalityId => DTUserPersonality.GetOrDefault(configId)?.Quality,
        ConfigIdType.HomeItemId => DTHomeItemDef.GetOrDefault(configId)?.Quality,
        ConfigIdType.StageItemId => DTStageItemDef.GetOrDefault(configId)?.Quality,
        ConfigIdType.ClothItemId => DTClothItem.GetOrDefault(configId)?.Quality,
        ConfigIdType.ElfClothId => DTElfCloth.GetOrDefault(configId)?.Quality,
        ConfigIdType.ClothSuitId => DTClothSuit.GetOrDefault(configId)?.Quality,
        ConfigIdType.EmojiId => DTEmoji.GetOrDefault(configId)?.Quality,
        ConfigIdType.PostCardIDRange => (Quality?)(DTPostcard.GetOrDefault(configId)?.Star - 1),
        ConfigIdType.InnItemId => DTInnItemDef.GetOrDefault(configId)?.Quality,
        _ => null
    } ?? Quality.C;
}
