namespace Vantry.Game;

/// <summary>How a thing is used and where it can be had.</summary>
public sealed record Channel(DRChannelList? UseChannel, List<int> GetChannel, List<OutputWays>? OutputList);

/// <param name="Mode">As <see cref="ItemAccessManager.GetMode"/> has just answered.</param>
/// <param name="RewardNum">The number on the picture.</param>
/// <param name="isShowExchange">Offers what is missing for diamonds.</param>
public sealed record ItemAccessFormParam(int ConfigId, int Mode, bool isShowExchange = false, int needCount = 0, int RewardNum = 0);

/// <summary>Finds out what can be told about a thing.</summary>
public sealed class ItemAccessManager : SingLeton<ItemAccessManager>
{
    /// <summary>What the last question was answered with.</summary>
    public Channel? channel { get; private set; }

    /// <summary>Prepares the channels, and answers how the form shows them: 1 with a use, 0 with ways to get it alone, 4 and 5 a chest to open.</summary>
    public int GetMode(int ConfigId, int ChildId, bool needChackChest)
    {
        var tables = GameEntry.ConfigTable.Tables;
        channel = tables.GetConfigIdType(ConfigId) switch
        {
            ConfigIdType.CurrencyId when tables.DTItemCurrencyDef.GetOrDefault(ConfigId) is { } row =>
                new Channel(row.UseChannel_Ref, row.GetChannel, null),
            ConfigIdType.ElfId when tables.DTElfConfig.GetOrDefault(ConfigId) is { } row => new Channel(null, row.GetChannel, null),
            ConfigIdType.ItemId when tables.DTItemDef.GetOrDefault(ConfigId) is { } row =>
                new Channel(row.UseChannel_Ref, row.GetChannel, row.OutputList),
            ConfigIdType.UserPersonalityId when tables.DTUserPersonality.GetOrDefault(ConfigId) is { } row =>
                new Channel(null, row.GetChannel, null),
            ConfigIdType.HomeItemId when tables.DTHomeItemDef.GetOrDefault(ConfigId) is { } row =>
                new Channel(null, row.AccessMethod, null),
            ConfigIdType.EmojiId when tables.DTEmoji.GetOrDefault(ConfigId) is { } row => new Channel(null, row.GetChannel, null),
            _ => new Channel(null, [], null)
        };
        return channel.UseChannel != null ? 1 : needChackChest ? ChestMode(ConfigId) : 0;
    }

    private static int ChestMode(int configId)
    {
        var kinds = GameEntry.ConfigTable.Tables.DTItemCurrencyDef.GetOrDefault(configId)?.Categories ?? [];
        return kinds.Contains(Categories.OptionalChest2) ? 5 : kinds.Contains(Categories.RandomChest) ? 4 : 0;
    }
}
