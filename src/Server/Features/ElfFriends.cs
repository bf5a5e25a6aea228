/*
 * Handles friendship between the player and kinds of elf, each kept as one species entry under its
 * KeyChain. Meet creates the entry and adds a waiting story for each new level, and the handlers
 * then list species, take gifts, sell extra gift times and pay story rewards. Handlers reach an
 * entry through Of, which refuses unknown kinds and resets the daily counts when the day has
 * changed. TakeGift turns an item from the island into favor and raises the level as far as the
 * table allows.
 */
using MergeElf;

namespace Vantry.Server;

/// <summary>Friendship with each kind of elf: who was met, what they were given, and what they tell.</summary>
internal sealed class ElfFriends : Feature
{
    /// <summary>
    /// A story's RewardStart goes from c_Waiting to c_Taken. c_Day is the length of a day in
    /// seconds, and c_LikedTimes multiplies the favor of a preferred gift.
    /// </summary>
    private const int c_Waiting = 1, c_Taken = 2, c_Day = 86400, c_LikedTimes = 2;

    public ElfFriends()
    {
        Answers<C_ELF_SPECIES_LIST, S_ELF_SPECIES_LIST>(static (player, _) =>
        {
            // Players from the days before anybody was introduced have met whoever lives with them.
            foreach (var elf in player.Data.Elfs)
            {
                // No push is needed, since the reply lists every species anyway. Levels that are
                // already recorded are left alone, so repeating the query adds nothing.
                Meet(player, World.Tables.DTElfConfig.Get(elf.ConfigId ?? 0), false);
            }
            return new S_ELF_SPECIES_LIST { ElfSpeciesList = { player.Of<ElvesData>().Species.Keys.Order().Select(chain => Of(player, chain)) } };
        });
        Answers<C_ELF_SPECIES_GIFT_LIST, S_ELF_SPECIES_GIFT_LIST>(static (player, _) => new S_ELF_SPECIES_GIFT_LIST
        {
            List = { GiftsOf(player).GroupBy(static item => item.ConfigId)
                .Select(static kind => new S_ELF_SPECIES_GIFT_LIST_ITEM { ItemConfigId = (int)kind.Key, Quantity = kind.Count() }) }
        });
        Answers<C_ELF_SPECIES_GIVE_GIFT, S_ELF_SPECIES_GIVE_GIFT>(TakeGift);
        Answers<C_ELF_SPECIES_ADD_GIVE_GIFT_COUNT, S_ELF_SPECIES_ADD_GIVE_GIFT_COUNT>(static (player, request) =>
        {
            // Calling Of first matters: it clears yesterday's count before the limit is tested.
            var (species, constants, resource) = (Of(player, request.KeyChain), World.Tables.DTGlobalConstant.Data, new RESOURCE());
            Refused.Unless(species.AddGiveGiftCount < constants.ExtraGiftTimes, Refused.NotNow, "That is enough for one day.");
            player.Pay(CurrencyType.Diamond, constants.ExtraGiftTimesPrize, resource);
            species.AddGiveGiftCount++;
            return new S_ELF_SPECIES_ADD_GIVE_GIFT_COUNT { KeyChain = request.KeyChain, AddGiveGiftCount = species.AddGiveGiftCount, Resource = resource };
        });
        Answers<C_SPECIES_GET_LEVEL_REWARD, S_SPECIES_GET_LEVEL_REWARD>(static (player, request) =>
        {
            var row = World.Tables.DTElfConfig.Get(request.ElfConfigId);
            // The requested elf gives both the chain and the level of the story. A level that
            // wasn't met and a reward that was taken both end in this refusal.
            var story = Of(player, row.KeyChain).LevelStoryReward.FirstOrDefault(story => story.Level == row.Level && story.RewardStart == c_Waiting)
                ?? throw new Refused(Refused.NotNow, $"Nothing waits for {row.ID}.");
            story.RewardStart = c_Taken;
            var reply = new S_SPECIES_GET_LEVEL_REWARD { ElfConfigId = row.ID, Resource = new RESOURCE() };
            player.Give(row.StoryReward.ID, row.StoryReward.Num, reply.Resource);
            return reply;
        });
    }

    /// <summary>An elf has come. With each new level there is a story to be told.</summary>
    public static void Meet(Player player, DRElfConfig row, bool isTold = true)
    {
        var all = player.Of<ElvesData>().Species;
        if (!all.TryGetValue(row.KeyChain, out var species))
        {
            all.Add(row.KeyChain, species = new ELF_SPECIES_INFO { KeyChain = row.KeyChain, FavorLevel = 1 });
        }
        // A second elf of a known level brings neither a new story nor a push.
        if (species.LevelStoryReward.Any(story => story.Level == row.Level))
        {
            return;
        }
        species.LevelStoryReward.Add(new ELF_LEVEL_STORY_REWARD { Level = row.Level, RewardStart = c_Waiting });
        species.MaxElfLevel = Math.Max(species.MaxElfLevel, row.Level);
        if (isTold)
        {
            player.Pushes.Add(new S_ELF_SPECIES_DATA { ElfSpeciesData = Of(player, row.KeyChain) });
        }
    }

    // Gifts are counted anew every day.
    private static ELF_SPECIES_INFO Of(Player player, int chain)
    {
        var species = player.Of<ElvesData>().Species.GetValueOrDefault(chain) ?? throw new Refused(Refused.Mismatch, $"Nobody has met {chain}.");
        // Integer division drops the part of the day that has passed. At 100000 seconds, 100000 /
        // 86400 is 1, so the next day starts at 2 * 86400 = 172800.
        int tomorrow = (World.Now / c_Day + 1) * c_Day;
        // A new entry doesn't hold this time yet, so it is set up here too. Each species keeps its
        // own day.
        if (species.RefreshDayAt != tomorrow)
        {
            (species.RefreshDayAt, species.GiveGiftCount, species.AddGiveGiftCount) = (tomorrow, 0, 0);
        }
        return species;
    }

    /// <summary>
    /// An item whose Lock is null counts as unlocked. The list pattern rejects an empty FavorPoint,
    /// so TakeGift can read its first element.
    /// </summary>
    private static IEnumerable<ITEM> GiftsOf(Player player) =>
        player.Island.Items.Where(static item => item is { Location: Board.OnLand, Lock: not true } && World.ItemOf(item.ConfigId).FavorPoint is [> 0, ..]);

    private static S_ELF_SPECIES_GIVE_GIFT TakeGift(Player player, C_ELF_SPECIES_GIVE_GIFT request)
    {
        var species = Of(player, request.KeyChain);
        Refused.Unless(species.GiveGiftCount < World.Tables.DTGlobalConstant.Data.GiftTimesLimit + species.AddGiveGiftCount, Refused.NotNow, "That is enough for one day.");
        var levels = World.Tables.DTElfFavorLevel.DataList.FindAll(row => row.ChainID == request.KeyChain);
        // A level's Favor is the total at which it is complete. At the last level a gift is
        // refused once that total is reached, and a level without a row is refused too.
        Refused.Unless(levels.Exists(row => row.ElfFavorLevel == species.FavorLevel && species.Favor < row.Favor), Refused.NotNow, "Nobody can be closer.");
        var gift = GiftsOf(player).FirstOrDefault(item => item.ConfigId == request.ItemConfigId)
            ?? throw new Refused(Refused.NotEnough, $"There is no {request.ItemConfigId} to give.");
        bool isLiked = World.Tables.DTElfIntro.GetOrDefault(request.KeyChain)?.Prefer.Contains(request.ItemConfigId) == true;
        // A gift worth 5 brings 10 if it is liked. The old level is kept to report how many levels
        // were gained.
        int favor = World.ItemOf(gift.ConfigId).FavorPoint[0] * (isLiked ? c_LikedTimes : 1), level = species.FavorLevel;
        player.Island.Remove(gift);
        species.GiveGiftCount++;
        species.Favor += favor;
        // Favor is a running total and isn't reduced by a new level. With totals of 10 and 30 for
        // levels 1 and 2, a favor of 35 leads from level 1 to 3, provided that level 3 has a row.
        while (levels.Exists(row => row.ElfFavorLevel == species.FavorLevel && species.Favor >= row.Favor) && levels.Exists(row => row.ElfFavorLevel == species.FavorLevel + 1))
        {
            species.FavorLevel++;
        }
        // This is decided before the gift is added to Like, because the reply names only newly
        // discovered preferences.
        bool isNews = isLiked && !species.Like.Contains(request.ItemConfigId);
        if (isNews)
        {
            species.Like.Add(request.ItemConfigId);
        }
        player.Did(Condition.ElfFavor, request.KeyChain);
        return new S_ELF_SPECIES_GIVE_GIFT
        {
            AddFavor = favor, AllFavor = species.Favor, FavorLevel = species.FavorLevel, AddFavorLevel = species.FavorLevel - level,
            GiveGiftCount = species.GiveGiftCount, DeleteItemId = gift.ItemId, AddLikeItemConfigId = isNews ? request.ItemConfigId : 0
        };
    }
}
