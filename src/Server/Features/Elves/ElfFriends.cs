/*
 * Manages the friendship with kinds of elf, the introductions between them, and the friendship
 * level of the whole island. Meet opens a species entry and unlocks introductions; gifts then
 * raise its favor through AddFavor, and the sum of all species levels lets RaiseIsland go up.
 * State is kept in ElvesData, as Species and Ties, and in the player's island level. Code that
 * works on one species fetches it with GetSpecies, which also starts a new gift day, so even
 * queries can change data. Rewards are claimed by moving a stored state forward, which keeps them
 * from being paid twice.
 */
using MergeElf;

namespace Vantry.Server;

/// <summary>The player's friendship with each kind of elf: which were met, what gifts they got, and their stories.</summary>
internal sealed class ElfFriends : Feature
{
    /// <summary>
    /// Multiplies the favor of a gift that the kind of elf prefers.
    /// </summary>
    private const int c_LikedFactor = 2;
    /// <summary>
    /// Each row of DTElfTie has slots 1 to 4 for friends, and a slot whose Chain is 0 is unused.
    /// </summary>
    private const int c_FriendsOfAnElf = 4;

    public ElfFriends()
    {
        // Going through GetSpecies resets the gift counts if a day has passed, so the list shows
        // those of today.
        OnQuery<C_ELF_SPECIES_LIST, S_ELF_SPECIES_LIST>(
            static (player, _) =>
                new S_ELF_SPECIES_LIST
                {
                    ElfSpeciesList = { player.Get<ElvesData>().Species.Keys.Order().Select(chain => GetSpecies(player, chain)) },
                }
        );
        OnQuery<C_ELF_SPECIES_GIFT_LIST, S_ELF_SPECIES_GIFT_LIST>(
            static (player, _) =>
                new S_ELF_SPECIES_GIFT_LIST
                {
                    List =
                    {
                        GiftsOf(player)
                            .GroupBy(static item => item.ConfigId)
                            .Select(static kind => new S_ELF_SPECIES_GIFT_LIST_ITEM
                            {
                                ItemConfigId = (int)kind.Key,
                                Quantity = kind.Count(),
                            }),
                    },
                }
        );
        OnCommand<C_ELF_SPECIES_GIVE_GIFT, S_ELF_SPECIES_GIVE_GIFT>(GiveGift, GameFunctionType.Favor);
        OnCommand<C_ELF_SPECIES_ADD_GIVE_GIFT_COUNT, S_ELF_SPECIES_ADD_GIVE_GIFT_COUNT>(BuyGiftTimes, GameFunctionType.Favor);
        OnCommand<C_SPECIES_GET_FAVOR_LEVEL_REWARD, S_SPECIES_GET_FAVOR_LEVEL_REWARD>(ClaimFavorLevel, GameFunctionType.Favor);
        OnQuery<C_ELF_RELATIONSHIP_INFO, S_ELF_RELATIONSHIP_INFO>(
            static (player, _) =>
            {
                // Introductions that became possible earlier are unlocked before the list is
                // built. Pushes are left out because the reply holds all ties.
                UnlockIntroductions(player, isTold: false);
                return new S_ELF_RELATIONSHIP_INFO
                {
                    ElfRelationshipList = { World.Tables.DTElfTie.DataList.Select(row => TiesOf(player, row.ID)) },
                };
            }
        );
        OnCommand<C_ELF_RELATIONSHIP_REWARD, S_ELF_RELATIONSHIP_REWARD>(Introduce, GameFunctionType.ElfList);
        OnCommand<C_ELF_UP_FAVOR_LEVEL, S_ELF_UP_FAVOR_LEVEL>(RaiseIsland, GameFunctionType.Favor);
        // Counts the kinds at or above the asked level. With levels 2, 3 and 5 and an asked level
        // of 3 the result is 2; without an asked level it is 0.
        Conditions.AddMeasure(
            Condition.ElfFavor,
            static (player, asked) =>
                player.Get<ElvesData>().Species.Values.Count(species => asked.A is { } level && species.FavorLevel >= level)
        );
        // A kind that the player hasn't met measures 0, below the level 1 that a met kind starts
        // with.
        Conditions.AddMeasure(
            Condition.CategoryElfFavor,
            static (player, asked) => player.Get<ElvesData>().Species.GetValueOrDefault(asked.GetConditionParamA)?.FavorLevel ?? 0
        );
        Conditions.AddMeasure(Condition.IsFavor, static (player, _) => IslandLevelOf(player));
        OnCommand<C_SPECIES_GET_LEVEL_REWARD, S_SPECIES_GET_LEVEL_REWARD>(ClaimStoryReward, GameFunctionType.ElfList);
    }

    private static S_ELF_SPECIES_ADD_GIVE_GIFT_COUNT BuyGiftTimes(Player player, C_ELF_SPECIES_ADD_GIVE_GIFT_COUNT request)
    {
        // The species is fetched before the limit is tested, since GetSpecies may set yesterday's
        // purchases back to 0.
        var species = GetSpecies(player, request.KeyChain);
        var constants = World.Tables.DTGlobalConstant.Data;
        var resource = new RESOURCE();
        Refused.Unless(
            species.AddGiveGiftCount < constants.ExtraGiftTimes,
            Refusal.Tomorrow,
            $"More gifts: {species.AddGiveGiftCount} of {constants.ExtraGiftTimes} bought today."
        );
        // Checked before payment, so that no diamonds are spent on gifts that the elf wouldn't
        // take.
        RefuseIfFull(species);
        player.Pay(CurrencyType.Diamond, constants.ExtraGiftTimesPrize, resource);
        species.AddGiveGiftCount++;
        return new S_ELF_SPECIES_ADD_GIVE_GIFT_COUNT
        {
            KeyChain = request.KeyChain,
            AddGiveGiftCount = species.AddGiveGiftCount,
            Resource = resource,
        };
    }

    private static S_SPECIES_GET_LEVEL_REWARD ClaimStoryReward(Player player, C_SPECIES_GET_LEVEL_REWARD request)
    {
        var row =
            World.Tables.DTElfConfig.GetOrDefault(request.ElfConfigId)
            ?? throw new Refused(Refusal.Mismatch, $"There is no elf {request.ElfConfigId}.");
        // The story is searched by the level of the requested elf and must still be waiting. A
        // kind that was never met is already refused inside GetSpecies.
        var story =
            GetSpecies(player, row.KeyChain)
                .LevelStoryReward.FirstOrDefault(story => story.Level == row.Level && story.RewardStart == FavorRules.Waiting)
            ?? throw new Refused(Refusal.NotNow, $"The player hasn't met elf {row.ID}, or its reward was claimed.");
        // Marking the story as taken makes a repeated request fail the search above.
        story.RewardStart = FavorRules.Taken;
        var reply = new S_SPECIES_GET_LEVEL_REWARD { ElfConfigId = row.ID, Resource = new RESOURCE() };
        player.Give(row.StoryReward.ID, row.StoryReward.Num, reply.Resource);
        return reply;
    }

    /// <summary>The player's level of friendship with the whole island.</summary>
    public static int IslandLevelOf(Player player) => Math.Max(FavorRules.FirstIslandLevel, player.Data.IslandElfFavorLevel);

    /// <summary>The sum of the levels of all kinds of elves.</summary>
    public static int FavorOfAll(Player player) => player.Get<ElvesData>().Species.Values.Sum(static species => species.FavorLevel);

    /// <summary>Raises the friendship with a kind of elf. Returns null if the player hasn't met any of that kind.</summary>
    public static ELF_SPECIES_INFO? AddFavor(Player player, int chain, int favor)
    {
        // GetSpecies throws for an unknown kind, so this test is what lets callers get null
        // instead.
        if (!player.Get<ElvesData>().Species.ContainsKey(chain))
        {
            return null;
        }

        var species = GetSpecies(player, chain);
        int level = species.FavorLevel;
        // Favor is a running total that levels don't use up, so one large gift can raise several.
        // With totals of 10 and 30 for levels 1 and 2, a favor of 35 leads from level 1 to 3. The
        // loop stops where the next level has no row.
        species.Favor += favor;
        while (
            FavorRules.RowOf(World.Tables, chain, species.FavorLevel) is { } row
            && species.Favor >= row.Favor
            && FavorRules.RowOf(World.Tables, chain, species.FavorLevel + 1) != null
        )
        {
            species.FavorLevel++;
        }

        // The sum over all kinds depends on levels alone, so favor within a level needs no
        // message.
        if (species.FavorLevel != level)
        {
            TellFavorOfAll(player);
        }

        // The deed is reported for any favor, even if the level stayed the same.
        player.ReportDeed(Condition.ElfFavor, chain);
        return species;
    }

    /// <summary>Whether such an elf has ever come. It may have merged since.</summary>
    public static bool HasMet(Player player, int elf) =>
        World.Tables.DTElfConfig.GetOrDefault(elf) is { } row
        && player.Get<ElvesData>().Species.GetValueOrDefault(row.KeyChain)?.LevelStoryReward.Any(story => story.Level == row.Level) == true;

    /// <summary>Records that an elf has come. Each new level of its kind brings a story.</summary>
    public static void Meet(Player player, DRElfConfig row)
    {
        var all = player.Get<ElvesData>().Species;
        if (!all.TryGetValue(row.KeyChain, out var species))
        {
            // Friendship starts at level 1, so a new kind adds 1 to FavorOfAll at once.
            species = new ELF_SPECIES_INFO { KeyChain = row.KeyChain, FavorLevel = 1 };
            all.Add(row.KeyChain, species);
        }

        // Levels are recorded once. Another elf of a known level leaves stories, pushes and
        // introductions as they are.
        if (species.LevelStoryReward.Any(story => story.Level == row.Level))
        {
            return;
        }

        species.LevelStoryReward.Add(new ELF_LEVEL_STORY_REWARD { Level = row.Level, RewardStart = FavorRules.Waiting });
        species.MaxElfLevel = Math.Max(species.MaxElfLevel, row.Level);
        player.Pushes.Add(new S_ELF_SPECIES_DATA { ElfSpeciesData = GetSpecies(player, row.KeyChain) });
        // This has to follow the creation of the species entry, because introductions are unlocked
        // only between kinds found in Species.
        UnlockIntroductions(player, isTold: true);
        // A single story means that the kind itself is new, so the sum of levels has just grown.
        // Further levels of the same kind don't change it.
        if (species.LevelStoryReward.Count == 1)
        {
            TellFavorOfAll(player);
        }
    }

    private static void TellFavorOfAll(Player player)
    {
        // An earlier message of this type that still waits is dropped, so only the latest totals
        // are sent.
        player.Pushes.RemoveAll(static push => push is S_ELF_UP_FAVOR_LEVEL);
        player.Pushes.Add(new S_ELF_UP_FAVOR_LEVEL { IslandElfFavorLevel = IslandLevelOf(player), ElfFavorAll = FavorOfAll(player) });
    }

    /// <summary>
    /// A missing entry is created and stored before it is returned, so changes that callers make to
    /// it are kept.
    /// </summary>
    private static ELF_RELATIONSHIP_INFO TiesOf(Player player, int chain)
    {
        var all = player.Get<ElvesData>().Ties;
        if (!all.TryGetValue(chain, out var ties))
        {
            ties = new ELF_RELATIONSHIP_INFO { Id = chain };
            all.Add(chain, ties);
        }

        return ties;
    }

    /// <summary>
    /// Any slot other than 1, 2 or 3 is read as the fourth, and SetState follows the same rule.
    /// </summary>
    private static int StateOf(ELF_RELATIONSHIP_INFO ties, int slot) =>
        slot switch
        {
            1 => ties.TiedElf1,
            2 => ties.TiedElf2,
            3 => ties.TiedElf3,
            _ => ties.TiedElf4,
        };

    private static void SetState(ELF_RELATIONSHIP_INFO ties, int slot, int state)
    {
        switch (slot)
        {
            case 1:
                ties.TiedElf1 = state;
                break;
            case 2:
                ties.TiedElf2 = state;
                break;
            case 3:
                ties.TiedElf3 = state;
                break;
            default:
                ties.TiedElf4 = state;
                break;
        }
    }

    // Two elves can be introduced to each other when the player has met both.
    private static void UnlockIntroductions(Player player, bool isTold)
    {
        // Only rows of elves that were met are visited. Two elves that list each other have
        // separate rows, so each side gets its own state.
        var met = player.Get<ElvesData>().Species;
        foreach (var row in World.Tables.DTElfTie.DataList.Where(row => met.ContainsKey(row.ID)))
        {
            var ties = TiesOf(player, row.ID);
            // Only state 0 qualifies, so introductions that are ready or finished aren't set back.
            // The slots are stored in an array because SetState changes the very state that the
            // filter tests, and the length is still needed afterwards.
            int[] slots =
            [
                .. Enumerable.Range(1, c_FriendsOfAnElf).Where(slot => met.ContainsKey(row[slot].Chain) && StateOf(ties, slot) == 0),
            ];
            Array.ForEach(slots, slot => SetState(ties, slot, FavorRules.ReadyToMeet));
            // One push per elf carries all its slots, and it is sent only if at least one of them
            // changed.
            if (slots.Length > 0 && isTold)
            {
                player.Pushes.Add(new S_ELF_RELATIONSHIP_INFO_PUSH { ElfRelationshipData = ties });
            }
        }
    }

    // The first request introduces two elves, the second one claims their reward. A request without a second elf claims the reward for all friends of the
    // first.
    private static S_ELF_RELATIONSHIP_REWARD Introduce(Player player, C_ELF_RELATIONSHIP_REWARD request)
    {
        var row =
            World.Tables.DTElfTie.GetOrDefault(request.MainElfId)
            ?? throw new Refused(Refusal.Mismatch, $"Elf {request.MainElfId} has no friends to be introduced to.");
        var ties = TiesOf(player, row.ID);
        // SecondId is the number of a slot in the row, not the ID of an elf; 0 asks for the reward
        // for all friends.
        int slot = request.SecondId;
        var reply = new S_ELF_RELATIONSHIP_REWARD { ElfRelationshipRewardList = { ties }, Resource = new RESOURCE() };
        if (slot == 0)
        {
            // TotalReward must be exactly Met: before that some friend is missing, and after the
            // claim it is Thanked.
            Refused.Unless(
                ties.TotalReward == FavorRules.Met,
                Refusal.NotNow,
                $"Elf {row.ID} hasn't met all its friends, or the reward was claimed."
            );
            ties.TotalReward = FavorRules.Thanked;
            player.Give(row.TotalReward, 1, reply.Resource);
            return reply;
        }

        // Only two states can move on. A slot that isn't unlocked, is already thanked or has no
        // friend is refused.
        Refused.Unless(
            row[slot].Chain > 0 && StateOf(ties, slot) is FavorRules.ReadyToMeet or FavorRules.Met,
            Refusal.NotNow,
            $"Elf {row.ID} can't meet friend {slot} now, or the reward was claimed."
        );
        // Adding one relies on ReadyToMeet, Met and Thanked being consecutive values in
        // FavorRules.
        SetState(ties, slot, StateOf(ties, slot) + 1);
        // The request that moves the slot from Met to Thanked is the one that pays.
        if (StateOf(ties, slot) == FavorRules.Thanked)
        {
            player.Give(row[slot].Reward, 1, reply.Resource);
        }
        else if (Enumerable.Range(1, c_FriendsOfAnElf).All(other => row[other].Chain == 0 || StateOf(ties, other) >= FavorRules.Met))
        {
            // Reached when the last used slot has just become Met; unused slots don't hold it up.
            // With friends in slots 1 and 2 only, the second introduction sets it. Each slot
            // becomes Met once, so a claimed total reward isn't opened again.
            ties.TotalReward = FavorRules.Met;
        }

        return reply;
    }

    // The first request tells the story of a level, the second one claims its reward.
    private static S_SPECIES_GET_FAVOR_LEVEL_REWARD ClaimFavorLevel(Player player, C_SPECIES_GET_FAVOR_LEVEL_REWARD request)
    {
        var species = GetSpecies(player, request.KeyChain);
        var row = FavorRules.RowOf(World.Tables, request.KeyChain, request.FavorLevel);
        // Null means that this level hasn't been asked for yet, which the check below accepts.
        var level = species.FavorLevelReward.FirstOrDefault(each => each.Level == request.FavorLevel);
        // The level needs a row in the table, must be reached, and mustn't be taken. Lower levels
        // can still be claimed later, in any order.
        Refused.Unless(
            row != null && species.FavorLevel >= request.FavorLevel && level?.Status != FavorRules.Taken,
            Refusal.NotNow,
            $"Level {request.FavorLevel} isn't reached, or its reward was claimed."
        );
        if (level == null)
        {
            // The new entry is stored in the species, so the second request finds the status that
            // the first one left.
            level = new FAVOR_LEVEL_REWARD_LIST { Level = request.FavorLevel };
            species.FavorLevelReward.Add(level);
        }

        level.Status++;
        var reply = new S_SPECIES_GET_FAVOR_LEVEL_REWARD
        {
            KeyChain = request.KeyChain,
            FavorLevel = level.Level,
            Status = level.Status,
            Resource = new RESOURCE(),
        };
        // A level without a RewardItem still ends as taken, with an empty resource. The row can't
        // be null here, since that was refused above.
        if (level.Status == FavorRules.Taken && row!.RewardItem is { } reward)
        {
            player.Give(reward.ID, reward.Num, reply.Resource);
        }

        return reply;
    }

    private static S_ELF_UP_FAVOR_LEVEL RaiseIsland(Player player, C_ELF_UP_FAVOR_LEVEL request)
    {
        // IslandLevelOf never returns less than the first level, so raising also works for a
        // player with no stored level.
        int level = IslandLevelOf(player);
        Refused.Unless(
            FavorRules.CanRaiseIsland(World.Tables, level, FavorOfAll(player)),
            Refusal.NotNow,
            $"The island's level {level} can't be raised with {FavorOfAll(player)} levels of elves."
        );
        level++;
        player.Data.IslandElfFavorLevel = level;
        // The bonus belongs to the level just reached, not the one left behind. Power is
        // recalculated only if the row brings an attribute.
        if (World.Tables.DTIsFavorLevel[level].RewardAttr is { } bonus)
        {
            player.RaiseAttributes([(bonus.Attr, bonus.Num)]);
            Purses.RefreshPower(player);
        }

        player.ReportDeed(Condition.IsFavor, 0, level);
        // The reply has the same type as the message in TellFavorOfAll, so it brings the new level
        // together with the current sum.
        return new S_ELF_UP_FAVOR_LEVEL { IslandElfFavorLevel = level, ElfFavorAll = FavorOfAll(player) };
    }

    // The limit of gifts is reset every day.
    private static ELF_SPECIES_INFO GetSpecies(Player player, int chain)
    {
        var data = player.Get<ElvesData>();
        // An unknown kind is refused before the day is touched, so a failed call resets nothing.
        var species =
            data.Species.GetValueOrDefault(chain) ?? throw new Refused(Refusal.Mismatch, $"The player hasn't met elves of kind {chain}.");
        // GiftDay is shared by all kinds, so every species is reset together. Resetting only the
        // requested one would leave yesterday's counts on the others, because the day is then
        // already marked as begun.
        if (player.IsDayOver(data.GiftDay))
        {
            data.GiftDay = player.Today;
            foreach (var other in data.Species.Values)
            {
                other.GiveGiftCount = 0;
                other.AddGiveGiftCount = 0;
            }
        }

        // Set on every call, so the entry tells the time of the next reset even if it was created
        // today.
        species.RefreshDayAt = player.NextDailyTime(player.Today);
        return species;
    }

    /// <summary>
    /// The list pattern rejects an empty FavorPoint as well as a first value of 0, so GiveGift can
    /// read the first element.
    /// </summary>
    private static IEnumerable<ITEM> GiftsOf(Player player) =>
        Bag.UsableItems(player).Where(static item => World.ItemDefOf(item.ConfigId).FavorPoint is [> 0, ..]);

    /// <summary>Whether no elf that the player knows takes presents any more.</summary>
    public static bool IsCloseToAll(Player player) => player.Get<ElvesData>().Species.Values is { Count: > 0 } met && met.All(IsFull);

    private static bool IsFull(ELF_SPECIES_INFO species) =>
        FavorRules.IsFull(World.Tables, species.KeyChain, species.FavorLevel, species.Favor);

    /// <summary>
    /// Buying gift times and giving gifts share this check, so both stop at the same point.
    /// </summary>
    private static void RefuseIfFull(ELF_SPECIES_INFO species) =>
        Refused.Unless(!IsFull(species), Refusal.NotNow, $"The friendship with {species.KeyChain} can't grow any more.");

    private static S_ELF_SPECIES_GIVE_GIFT GiveGift(Player player, C_ELF_SPECIES_GIVE_GIFT request)
    {
        var species = GetSpecies(player, request.KeyChain);
        // The limit adds the common number, the player's rights and the times bought today for
        // this kind: 5 + 1 + 2 allows 8 gifts.
        int most =
            World.Tables.DTGlobalConstant.Data.GiftTimesLimit + Rights.ValueOf(player, RightsType.AddGiftCount) + species.AddGiveGiftCount;
        Refused.Unless(species.GiveGiftCount < most, Refusal.Tomorrow, $"Gifts: {species.GiveGiftCount} of {most} today.");
        // Kept from before AddFavor, so the reply can tell how many levels this gift brought.
        int level = species.FavorLevel;
        RefuseIfFull(species);
        // The item is looked up among usable gifts only, so one that brings no favor is refused
        // like one the player doesn't have.
        var gift =
            GiftsOf(player).FirstOrDefault(item => item.ConfigId == request.ItemConfigId)
            ?? throw new Refused(Refusal.NotEnough, $"The player has no {request.ItemConfigId} to give.");
        // A kind without an intro row has no preferences, and the comparison with true turns that
        // null into false.
        bool isLiked = World.Tables.DTElfIntro.GetOrDefault(request.KeyChain)?.Prefer.Contains(request.ItemConfigId) == true;
        // A gift worth 5 brings 10 if it is liked.
        int favor = World.ItemDefOf(gift.ConfigId).FavorPoint[0] * (isLiked ? c_LikedFactor : 1);
        Bag.Use(player, gift);
        species.GiveGiftCount++;
        // Decided before the item joins Like; otherwise the reply could never name a newly found
        // preference.
        bool isNews = isLiked && !species.Like.Contains(request.ItemConfigId);
        if (isNews)
        {
            species.Like.Add(request.ItemConfigId);
        }

        // AddFavor works on the same species entry, so the reply below reads the favor and level
        // after the gift.
        AddFavor(player, request.KeyChain, favor);
        player.ReportDeed(Condition.Gift, request.ItemConfigId);
        return new S_ELF_SPECIES_GIVE_GIFT
        {
            AddFavor = favor,
            AllFavor = species.Favor,
            FavorLevel = species.FavorLevel,
            AddFavorLevel = species.FavorLevel - level,
            GiveGiftCount = species.GiveGiftCount,
            DeleteItemId = gift.ItemId,
            AddLikeItemConfigId = isNews ? request.ItemConfigId : 0,
        };
    }
}
