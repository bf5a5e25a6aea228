namespace Vantry.Game;

/// <summary>The texts that describe anything with a configuration id.</summary>
/// <param name="Count">The line with the number that the player has.</param>
/// <param name="Num">That number.</param>
/// <param name="Note">An additional line.</param>
public sealed record ThingFacts(string Name, string Desc, string Count = "", int Num = 0, string Note = "")
{
    private static Tables Tables => GameEntry.ConfigTable.Tables;

    /// <summary>Returns null if the tables don't have the id.</summary>
    /// <param name="configId">The configuration id.</param>
    /// <param name="childId">For the player's figure, the dress that is described.</param>
    /// <param name="points">The points of a dress in the catalogue of clothes.</param>
    public static ThingFacts? Of(int configId, int childId = 0, int points = 0)
    {
        var kind = Tables.GetConfigIdType(configId);
        int id = kind == ConfigIdType.RoleId ? childId : configId;
        var facts = kind switch
        {
            ConfigIdType.CurrencyId => Tables.DTItemCurrencyDef.GetOrDefault(id) is { } row ? OfCurrency(row) : null,
            ConfigIdType.ElfId => Tables.DTElfConfig.GetOrDefault(id) is { } row
                ? Counted($"{row.Name} {Texts.Get("Common/Level1", row.Level)}", row.Desc, id)
                : null,
            ConfigIdType.ItemId => Tables.DTItemDef.GetOrDefault(id) is { } row
                ? Counted($"{row.Name} {(row.Level > 0 ? Texts.Get("Common/Level1", row.Level) : "")}", row.Desc, id)
                : null,
            ConfigIdType.UserPersonalityId => Tables.DTUserPersonality.GetOrDefault(id) is { } row
                ? Owned(row.Name, row.Desc, UserDataManager.Instance.GetUnlockedUserPersonalityInfo(id) != null)
                : null,
            ConfigIdType.HomeItemId => Tables.DTHomeItemDef.GetOrDefault(id) is { } row
                ? Counted(row.Name, row.Desc, id) with
                {
                    Note = RecipeOf(id),
                }
                : null,
            ConfigIdType.RoleId => Tables.DTClothItem.GetOrDefault(id) is { } row
                ? new ThingFacts(Texts.Get(row.KeyName), Texts.Get(row.KeyDes))
                : null,
            ConfigIdType.ClothItemId => Tables.DTClothItem.GetOrDefault(id) is { } row
                ? new ThingFacts(
                    Texts.Get(row.KeyName),
                    Texts.Get(row.KeyDes),
                    Texts.Get("UI/ClothType/Type", Texts.Get(row.ClothType_Ref?.Name)),
                    Note: points > 0 ? Texts.Get("Common/NameAndValue", Texts.Get("ItemCurrency/Name/33"), points) : ""
                )
                : null,
            ConfigIdType.ElfClothId => Tables.DTElfCloth.GetOrDefault(id) is { } row
                ? new ThingFacts(Texts.Get(row.ElfClothName), Texts.Get(row.ElfClothDesc), WearersOf(row))
                : null,
            ConfigIdType.ClothSuitId => Tables.DTClothSuit.GetOrDefault(id) is { } row
                ? new ThingFacts(Texts.Get(row.SuitName), Texts.Get(row.SuitDesc), Texts.Get("UI/ClothType/Suit"))
                : null,
            ConfigIdType.EmojiId => Tables.DTEmoji.GetOrDefault(id) is { } row ? OfEmoji(row) : null,
            ConfigIdType.PostCardIDRange => Tables.DTPostcard.GetOrDefault(id) is { } row
                ? Owned(Texts.Get(row.PostCardName), Texts.Get(row.PostCardDesc), GameResourceMgr.GetResourceNum(id) > 0)
                : null,
            ConfigIdType.StageItemId => Tables.DTStageItemDef.GetOrDefault(id) is { } row
                ? new ThingFacts($"{row.Name} {(row.Level > 0 ? Texts.Get("Common/Level1", row.Level) : "")}", row.Desc)
                : null,
            _ => new ThingFacts(Tables.GetItemName(id), ""),
        };
        if (facts == null)
        {
            Log.Error($"{NameOf(kind)}表不存在配置id为 {id} 的数据");
        }

        return facts;
    }

    /// <summary>The elves that a dress fits.</summary>
    public static string WearersOf(DRElfCloth dress) =>
        Texts.Get("UI/ClothType/ElfCloth", Texts.Get(dress.ElfChainID_Ref?.ChainName), DressRules.MinElfLevel);

    private static ThingFacts OfCurrency(DRItemCurrencyDef row) =>
        row.UnshowNum ? new ThingFacts(row.Name, row.Desc) : Counted(row.Name, row.Desc, row.ID);

    // The description of a locked sticker tells how to get it.
    private static ThingFacts OfEmoji(DREmoji row)
    {
        bool isOwned = UserDataManager.Instance.isUnlockEmoji(row.ID);
        return Owned(Tables.GetItemName(row.ID), Texts.Get(isOwned ? row.KeyDesc : row.KeyUnlockDesc), isOwned);
    }

    private static ThingFacts Counted(string name, string desc, int id)
    {
        int count = GameResourceMgr.GetResourceNum(id);
        return new ThingFacts(name, desc, Texts.Get("Common/HaveCount", GameResourceMgr.GetResourceNumText(id, count)), count);
    }

    private static ThingFacts Owned(string name, string desc, bool isOwned) =>
        new(name, desc, Texts.Get(isOwned ? "Common/Have" : "Common/NotHave"), isOwned ? 1 : 0);

    private static string RecipeOf(int id) =>
        Tables.DTCookbook.GetByCookbookID(id) is { } recipe
            ? Texts.Get("Common/Type") + Texts.Get("Common/Type/CookBook", recipe.Level)
            : "";

    private static string NameOf(ConfigIdType kind) =>
        kind switch
        {
            ConfigIdType.CurrencyId => "货币",
            ConfigIdType.ElfId => "精灵",
            ConfigIdType.ItemId => "物品",
            ConfigIdType.UserPersonalityId => "用户个性",
            ConfigIdType.HomeItemId => "模拟经营物品",
            ConfigIdType.ElfClothId => "精灵时装",
            ConfigIdType.ClothSuitId => "时装套装",
            ConfigIdType.EmojiId => "用户表情",
            ConfigIdType.PostCardIDRange => "明信片",
            _ => "时装",
        };
}
