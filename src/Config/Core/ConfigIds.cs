namespace Vantry.Config;

/// <summary>Things of all kinds share one range of ids. These methods find the kind, the name and the quality of an id.</summary>
public sealed partial class Tables
{
    public ConfigIdType GetConfigIdType(int configId)
    {
        var constants = DTGlobalConstant;
        bool IsIn(List<int> range) => range.Count > 1 && range[0] <= configId && configId <= range[1];

        // Some ranges overlap, so the order matters.
        return configId switch
        {
            _ when IsIn(constants.CurrencyIdRange) => ConfigIdType.CurrencyId,
            _ when IsIn(constants.ElfIdRange) => ConfigIdType.ElfId,
            _ when IsIn(constants.ItemIdRange) => ConfigIdType.ItemId,
            _ when IsIn(constants.RewardGroupIdRange) => ConfigIdType.RewardGroupId,
            _ when IsIn(constants.UserPersonalityRange) => ConfigIdType.UserPersonalityId,
            _ when IsIn(constants.FlyItemRange) => ConfigIdType.FlyItemId,
            _ when IsIn(constants.HomeItemIdRange) => ConfigIdType.HomeItemId,
            _ when IsIn(constants.ClothItemRange) => ConfigIdType.ClothItemId,
            _ when IsIn(constants.ElfClothRange) => ConfigIdType.ElfClothId,
            _ when IsIn(constants.StageItemIDRange) => ConfigIdType.StageItemId,
            _ when configId == constants.PlayerRoleId || configId == constants.MerchantRoleId => ConfigIdType.RoleId,
            _ when IsIn(constants.ClothSuitRange) => ConfigIdType.ClothSuitId,
            _ when IsIn(constants.EmojiRange) => ConfigIdType.EmojiId,
            _ when IsIn(constants.PostCardIDRange) => ConfigIdType.PostCardIDRange,
            _ when IsIn(constants.InnBuildItemIdRange) => ConfigIdType.InnBuildItemId,
            _ when IsIn(constants.InnItemIdRange) => ConfigIdType.InnItemId,
            _ => ConfigIdType.None,
        };
    }

    /// <summary>The row of a thing that merges on a board, on the island or in a stage.</summary>
    public IItemRow? GetItemRow(int configId) => DTItemDef.GetOrDefault(configId) as IItemRow ?? DTStageItemDef.GetOrDefault(configId);

    /// <summary>What the row of any thing says; null if no table has the id.</summary>
    public Thing? GetThing(int configId) =>
        GetConfigIdType(configId) switch
        {
            ConfigIdType.CurrencyId when DTItemCurrencyDef.GetOrDefault(configId) is { } row => new Thing(
                row.KeyName,
                row.Quality,
                row.GetChannel,
                row.UIScale
            )
            {
                AccessCurrency = (decimal)row.AccessCurrency,
                AccessChest = row.AccessChest,
            },
            ConfigIdType.ElfId when DTElfConfig.GetOrDefault(configId) is { } row => new Thing(
                row.KeyName,
                row.Quality,
                row.GetChannel,
                row.UIScale
            ),
            ConfigIdType.ItemId when DTItemDef.GetOrDefault(configId) is { } row => new Thing(
                row.KeyName,
                row.Quality,
                row.GetChannel,
                row.UIScale
            )
            {
                AccessCurrency = row.AccessCurrency,
                AccessChest = row.AccessChest,
            },
            ConfigIdType.UserPersonalityId when DTUserPersonality.GetOrDefault(configId) is { } row => new Thing(
                row.KeyName,
                row.Quality,
                row.GetChannel
            ),
            ConfigIdType.HomeItemId when DTHomeItemDef.GetOrDefault(configId) is { } row => new Thing(
                row.KeyName,
                row.Quality,
                row.AccessMethod,
                row.UIScale
            )
            {
                AccessCurrency = row.AccessCurrency,
                AccessChest = row.AccessChest,
            },
            ConfigIdType.StageItemId when DTStageItemDef.GetOrDefault(configId) is { } row => new Thing(row.KeyName, row.Quality, null),
            ConfigIdType.ClothItemId when DTClothItem.GetOrDefault(configId) is { } row => new Thing(
                row.KeyName,
                row.Quality,
                row.GetChannel
            ),
            ConfigIdType.ElfClothId when DTElfCloth.GetOrDefault(configId) is { } row => new Thing(
                row.ElfClothName,
                row.Quality,
                row.GetChannel,
                row.UIScale
            ),
            ConfigIdType.ClothSuitId when DTClothSuit.GetOrDefault(configId) is { } row => new Thing(
                row.SuitName,
                row.Quality,
                row.GetChannel
            ),
            ConfigIdType.EmojiId when DTEmoji.GetOrDefault(configId) is { } row => new Thing(row.KeyName, row.Quality, row.GetChannel),
            ConfigIdType.PostCardIDRange when DTPostcard.GetOrDefault(configId) is { } row => new Thing(
                row.PostCardName,
                (Quality)(row.Star - 1),
                row.GetChannel
            ),
            ConfigIdType.InnItemId when DTInnItemDef.GetOrDefault(configId) is { } row => new Thing(
                row.KeyName,
                row.Quality,
                row.AccessMethod,
                row.UIScale
            ),
            _ => null,
        };

    /// <summary>The name in the player's language; empty if the thing has none.</summary>
    public string GetItemName(int configId) => GetThing(configId) is { } thing ? ConfigEnv.Text(thing.KeyName) : "";

    public Quality GetItemQuality(int configId) => GetThing(configId)?.Quality ?? Quality.C;
}

/// <summary>What things of all kinds have in common.</summary>
/// <param name="GetChannel">The ways to get it; null if its stage decides.</param>
/// <param name="UIScale">The size of its picture; 0 for the usual one.</param>
public readonly record struct Thing(string KeyName, Quality Quality, List<int>? GetChannel, float UIScale = 0)
{
    /// <summary>Its price in diamonds; 0 if it isn't sold.</summary>
    public decimal AccessCurrency { get; init; }

    /// <summary>The chests that may contain it.</summary>
    public List<int>? AccessChest { get; init; }
}
