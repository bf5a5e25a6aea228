/*
 * Prepares the forms about elves: merging, discovery, sleep in a house, and friendship. Simple
 * samples only return a parameter or a config row, while Sleeper and Friend write invented server
 * data into the managers first. The other friendship samples build on Friend, so a change to its
 * data shows in several forms.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    [Sample(UIFormId.ElfMergeForm)]
    private static object Merged() => new ElfMergeFormParam([100502, 100502], static () => { });

    [Sample(UIFormId.DiscoverNewElfForm)]
    private static object NewElf() => GameEntry.ConfigTable.Tables.DTElfConfig[101701];

    /// <summary>An elf sleeps in the first house.</summary>
    [Sample(UIFormId.ElfHouseSpeedForm)]
    private static object? Sleeper()
    {
        const string id = "sleeper";
        // Needs at least one elf house in the loaded map.
        var home = ItemMgr.Instance.GetAllElfHouseItems(true)[0];
        // The link is set on both sides under the same id: the elf names its house here, and the
        // update below names the elf in the house.
        ElfMgr.Instance.AllElfDic[id] = new ElfInfo
        {
            ElfServerId = id,
            DRElf = GameEntry.ConfigTable.Tables.DTElfConfig[100501],
            ElfHouseId = home.Info.ItemId,
        };
        // Map and location are copied from the present item, so that the update changes who sleeps
        // there and leaves the house where it stands.
        ItemMgr.Instance.UpdateItem(
            new CommonMap.ITEM
            {
                ItemId = home.Info.ItemId,
                MapId = home.Info.MapId,
                Location = home.Info.Location,
                ElfIds = { id },
                SleepElfCount = 1,
                FirstRecoverElfId = id,
                StartSleepTime = (uint)TimeUtility.GetClientEpochTimestamp(),
            }
        );
        return home.Entity;
    }

    [Sample(UIFormId.ElfDetailForm)]
    private static object? Friend()
    {
        // The key for all three dictionaries and for the selection, so the elves, their favour and
        // their relationship are found together.
        const int petalpip = 1005;
        var elves = ElfListManager.Instance;
        elves.ElfDic[petalpip] = [new ElfInfo { ElfServerId = "friend", DRElf = GameEntry.ConfigTable.Tables.DTElfConfig[100503] }];
        elves.ChainElfFavorServerData[petalpip] = new MergeElf.ELF_SPECIES_INFO
        {
            KeyChain = petalpip,
            FavorLevel = 2,
            Favor = 110,
            Like = { 330301, 330102 },
            GiveGiftCount = 1,
            FavorLevelReward =
            {
                new MergeElf.FAVOR_LEVEL_REWARD_LIST { Level = 1, Status = 1 },
            },
            LevelStoryReward =
            {
                new MergeElf.ELF_LEVEL_STORY_REWARD { Level = 1, RewardStart = 2 },
                new MergeElf.ELF_LEVEL_STORY_REWARD { Level = 2, RewardStart = 1 },
                new MergeElf.ELF_LEVEL_STORY_REWARD { Level = 3, RewardStart = 1 },
            },
        };
        elves.ChainElfRelationshipServerData[petalpip] = new MergeElf.ELF_RELATIONSHIP_INFO
        {
            Id = petalpip,
            TiedElf1 = 2,
            TiedElf2 = 1,
        };
        // Selected last, when the data for this chain is complete.
        elves.SelectChain(petalpip);
        return null;
    }

    [Sample(UIFormId.FavorabilityLevelForm)]
    private static object? FriendLevels() => Friend();

    [Sample(UIFormId.ElfRelationshipMessageForm)]
    private static object FriendLetter()
    {
        // Called only for the state it sets up; its result is null and is not needed.
        Friend();
        return new ElfRelationshipMessageFormParam(GameEntry.ConfigTable.Tables.DTElfTie[1005], 0, 2);
    }

    [Sample(UIFormId.ElfUpgradeForm)]
    private static object Liked()
    {
        // The form reads the level from the user data, so it has to be set before the sample
        // returns.
        UserDataManager.Instance.SetIslandElfFavorLevel(2);
        return 1;
    }
}
