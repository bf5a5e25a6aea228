namespace Vantry.Config;

/// <summary>Things of all kinds share one range of ids. These methods tell the kind, the name and the quality of an id.</summary>
public sealed partial class Tables
{
    public ConfigIdType GetConfigIdType(int configId)
    {
        var constants = DTGlobalConstant;
        bool Lies(List<int> range) => range.Count > 1 && range[0] <= configId && configId <= range[1];
        // Some ranges overlap, so the order matters.
        return Lies(constants.CurrencyIdRange) ? ConfigIdType.CurrencyId
            : Lies(constants.ElfIdRange) ? ConfigIdType.ElfId
            : Lies(constants.ItemIdRange) ? ConfigIdType.ItemId
            : Lies(constants.RewardGroupIdRange) ? ConfigIdType.RewardGroupId
            : Lies(constants.UserPersonalityRange) ? ConfigIdType.UserPersonalityId
            : Lies(constants.FlyItemRange) ? ConfigIdType.FlyItemId
            : Lies(constants.HomeItemIdRange) ? ConfigIdType.HomeItemId
            : Lies(constants.ClothItemRange) ? ConfigIdType.ClothItemId
            : Lies(constants.ElfClothRange) ? ConfigIdType.ElfClothId
            : Lies(constants.StageItemIDRange) ? ConfigIdType.StageItemId
            : configId == constants.PlayerRoleId || configId == constants.MerchantRoleId ? ConfigIdType.RoleId
            : Lies(constants.ClothSuitRange) ? ConfigIdType.ClothSuitId
            : Lies(constants.EmojiRange) ? ConfigIdType.EmojiId
            : Lies(constants.PostCardIDRange) ? ConfigIdType.PostCardIDRange
            : Lies(constants.InnBuildItemIdRange) ? ConfigIdType.InnBuildItemId
            : Lies(constants.InnItemIdRange) ? ConfigIdType.InnItemId
            : ConfigIdType.None;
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
