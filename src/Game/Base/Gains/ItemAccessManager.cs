namespace Vantry.Game;

/// <summary>Where an item is used, where to get it, and what produces it.</summary>
public sealed record Channel(DRChannelList? UseChannel, List<int> GetChannel, List<OutputWays>? OutputList)
{
    public static readonly Channel None = new(null, [], null);
}

/// <param name="Mode">The result of <see cref="ItemAccessManager.GetMode"/>, which must be called just before.</param>
/// <param name="isShowExchange">Whether missing items are offered for diamonds.</param>
/// <param name="RewardNum">The number on the picture.</param>
/// <param name="ChildId">For the player's figure, the id of the piece of clothes.</param>
/// <param name="RewardPoint">The points that a dress gives in the book of dresses.</param>
/// <param name="UIEnumType">The kind of picture.</param>
public sealed record ItemAccessFormParam(
    int ConfigId,
    int Mode,
    bool isShowExchange = false,
    int needCount = 0,
    int RewardNum = 0,
    int ChildId = 0,
    int RewardPoint = 0,
    UIEnumType UIEnumType = UIEnumType.UIEntity
);

/// <summary>Finds out what the form about an item shows.</summary>
public sealed class ItemAccessManager : SingLeton<ItemAccessManager>
{
    /// <summary>What the form shows: only ways to get the item, or also its use, its producers, an elf's gain for its work, or a chest's content.</summary>
    public const int Ways = 0;
    public const int Use = 1;
    public const int Output = 2;
    public const int Work = 3;
    public const int RandomChest = 4;
    public const int OptionalChest = 5;

    private static Tables Tables => GameEntry.ConfigTable.Tables;

    /// <summary>The result of the last call of <see cref="GetMode"/>.</summary>
    public Channel? channel { get; private set; }

    /// <summary>What an elf gives to the building in which it works.</summary>
    public List<AttrNumGroup> AttrNumGroups { get; } = [];

    /// <summary>Finds the ways to an item, and returns how the form shows them.</summary>
    /// <param name="ConfigId">The id of the item.</param>
    /// <param name="ChildId">For the player's figure, the id of the piece of clothes.</param>
    /// <param name="needChackChest">Whether a chest can be opened in the form.</param>
    public int GetMode(int ConfigId, int ChildId, bool needChackChest)
    {
        AttrNumGroups.Clear();
        channel = Find(ConfigId, ChildId) ?? Channel.None;
        if (channel.OutputList is { Count: > 0 })
        {
            return Output;
        }

        if (channel.UseChannel != null)
        {
            return Use;
        }

        if (AttrNumGroups.Count > 0)
        {
            return Work;
        }

        return needChackChest ? ChestMode(ConfigId) : Ways;
    }

    public static string GetEnumStr(OutputType ways) =>
        ways is >= OutputType.SurroundOutput and <= OutputType.InteractOutput ? Texts.Get($"InfoBarPanel/Tag/{ways}") : "";

    public static string GetSpritePath(OutputType ways) =>
        "Common/cctb_"
        + ways switch
        {
            OutputType.SurroundOutput => 3,
            OutputType.HarvestOutput => 2,
            OutputType.CultivateOutput => 4,
            OutputType.ChargeOutput => 5,
            OutputType.InteractOutput => 6,
            _ => 1,
        };

    private Channel? Find(int id, int childId)
    {
        switch (Tables.GetConfigIdType(id))
        {
            case ConfigIdType.CurrencyId when Tables.DTItemCurrencyDef.GetOrDefault(id) is { } row:
                return new Channel(row.UseChannel_Ref, row.GetChannel, null);
            case ConfigIdType.ElfId when Tables.DTElfConfig.GetOrDefault(id) is { } row:
                AttrNumGroups.AddRange(row.WorkAttr);
                break;
            case ConfigIdType.ItemId when Tables.DTItemDef.GetOrDefault(id) is { } row:
                return new Channel(row.UseChannel_Ref, row.GetChannel, row.OutputList);
            case ConfigIdType.StageItemId when Tables.DTStageItemDef.GetOrDefault(id) is { } row:
                return new Channel(null, StageRules.ChannelsFor(Tables, row), null);
            case ConfigIdType.RoleId:
                id = childId;
                break;
        }

        return Tables.GetThing(id)?.GetChannel is { } ways ? new Channel(null, ways, null) : null;
    }

    private static int ChestMode(int configId)
    {
        var categories = Tables.DTItemCurrencyDef.GetOrDefault(configId)?.Categories ?? [];
        if (categories.Contains(Categories.OptionalChest2))
        {
            return OptionalChest;
        }

        return categories.Contains(Categories.RandomChest) ? RandomChest : Ways;
    }
}
