using MergeElf;

namespace Vantry.Game;

// Presents for elves, and the rewards for friendship.
public partial class ElfListManager
{
    /// <summary>How many presents this kind of elf still takes today.</summary>
    public static int GetPresentsLeft(ELF_SPECIES_INFO species) => DailyGiftTimesLimit + species.AddGiveGiftCount - species.GiveGiftCount;

    /// <summary>Whether this kind of elf can't be closer to the player.</summary>
    public static bool IsFull(ELF_SPECIES_INFO species) =>
        FavorRules.IsFull(GameEntry.ConfigTable.Tables, species.KeyChain, species.FavorLevel, species.Favor);

    /// <summary>This kind of elf if it still takes presents today, else another one that does.</summary>
    public int FindPresentTaker(int chainId) =>
        TakesPresents(chainId) ? chainId : ElfDic.Keys.Order().FirstOrDefault(TakesPresents, chainId);

    /// <summary>Asks the server which presents the player can give.</summary>
    public void ELF_SPECIES_GIFT_LIST(Action<IEnumerable<S_ELF_SPECIES_GIFT_LIST_ITEM>> onReply) =>
        m_Scope.Ask(new C_ELF_SPECIES_GIFT_LIST(), (S_ELF_SPECIES_GIFT_LIST reply) => onReply(reply.List));

    /// <summary>Gives an elf a present.</summary>
    /// <param name="keyChainId">The elf's kind.</param>
    /// <param name="itemConfigId">The present.</param>
    /// <param name="onGiven">Called after the present was given, with whether the elf likes it.</param>
    /// <param name="onRefused">Called if the present wasn't given.</param>
    public void ELF_SPECIES_GIVE_GIFT(int keyChainId, int itemConfigId, Action<bool> onGiven, Action onRefused) =>
        m_Scope.Claim(
            new C_ELF_SPECIES_GIVE_GIFT { KeyChain = keyChainId, ItemConfigId = itemConfigId },
            (S_ELF_SPECIES_GIVE_GIFT reply) =>
            {
                var species = ChainElfFavorServerData[keyChainId];
                species.GiveGiftCount = reply.GiveGiftCount;
                if (reply.AddLikeItemConfigId > 0)
                {
                    species.Like.Add(reply.AddLikeItemConfigId);
                }

                ItemMgr.Instance.RemoveItem(reply.DeleteItemId, GameActionType.None);
                BackpackMgr.Instance.RemoveTravellingBagItem(reply.DeleteItemId);
                SetElfFavor(keyChainId, reply.AllFavor, reply.FavorLevel);
                onGiven(species.Like.Contains(itemConfigId));
            },
            onRefused
        );

    private bool TakesPresents(int chainId) =>
        ElfDic.GetValueOrDefault(chainId) is { Count: > 0 }
        && ChainElfFavorServerData.TryGetValue(chainId, out var species)
        && GetPresentsLeft(species) > 0
        && !IsFull(species);

    /// <summary>Sets the friendship of a kind of elf, which presents and meals raise.</summary>
    public void SetElfFavor(int keyChainId, int favor, int favorLevel)
    {
        if (!ChainElfFavorServerData.TryGetValue(keyChainId, out var species))
        {
            ChainElfFavorServerData.Add(keyChainId, species = new ELF_SPECIES_INFO { KeyChain = keyChainId });
        }

        bool isLevel = species.FavorLevel != favorLevel;
        species.Favor = favor;
        species.FavorLevel = favorLevel;
        if (isLevel)
        {
            UpdateMainRedDot();
        }

        GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.ElfFavor));
        GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.CategoryElfFavor));
    }

    /// <summary>Buys one more present for today.</summary>
    public void ELF_SPECIES_ADD_GIVE_GIFT_COUNT(int keyChainId) =>
        m_Scope.Claim(
            new C_ELF_SPECIES_ADD_GIVE_GIFT_COUNT { KeyChain = keyChainId },
            (S_ELF_SPECIES_ADD_GIVE_GIFT_COUNT reply) =>
            {
                ChainElfFavorServerData.GetValueOrDefault(reply.KeyChain)?.AddGiveGiftCount = reply.AddGiveGiftCount;
                FriendsChanged?.Invoke();
            }
        );

    /// <summary>Claims the reward for reading an elf's story.</summary>
    /// <param name="onDone">Gets the reward, to show it later.</param>
    public void NotifySPECIES_GET_LEVEL_REWARD(DRElfConfig elf, Action<CommonMap.RESOURCE> onDone, Action onRefused) =>
        m_Scope.Claim(
            new C_SPECIES_GET_LEVEL_REWARD { ElfConfigId = elf.ID },
            (S_SPECIES_GET_LEVEL_REWARD reply) =>
            {
                ChainElfFavorServerData[elf.KeyChain]
                    .LevelStoryReward.FirstOrDefault(story => story.Level == elf.Level)
                    ?.RewardStart = FavorRules.Taken;
                SetRedDot(false, $"{elf.KeyChain}", Form, Story, $"{elf.ID}");
                onDone(reply.Resource);
            },
            onRefused,
            isShown: false
        );

    /// <summary>Marks the story of a level of friendship as read, or claims its reward.</summary>
    public void NotifySPECIES_GET_FAVOR_LEVEL_REWARD(int chainId, int level, Action onDone) =>
        m_Scope.Claim(
            new C_SPECIES_GET_FAVOR_LEVEL_REWARD { KeyChain = chainId, FavorLevel = level },
            (S_SPECIES_GET_FAVOR_LEVEL_REWARD reply) =>
            {
                var rewards = ChainElfFavorServerData[chainId].FavorLevelReward;
                if (rewards.FirstOrDefault(reward => reward.Level == level) is { } known)
                {
                    known.Status = reply.Status;
                }
                else
                {
                    rewards.Add(new FAVOR_LEVEL_REWARD_LIST { Level = level, Status = reply.Status });
                }

                UpdateMainRedDot();
                onDone();
            },
            onDone
        );

    /// <summary>Makes two kinds of elf friends, or claims the reward for it.</summary>
    /// <param name="index">The number of the friend, from 1; 0 for the reward of all friends together.</param>
    public void ELF_RELATIONSHIP_REWARD(int keyChainId, int index) =>
        m_Scope.Claim(
            new C_ELF_RELATIONSHIP_REWARD { MainElfId = keyChainId, SecondId = index },
            (S_ELF_RELATIONSHIP_REWARD reply) =>
            {
                foreach (var friends in reply.ElfRelationshipRewardList)
                {
                    ChainElfRelationshipServerData[friends.Id] = friends;
                }

                UpdateMainRedDot();
                FriendsChanged?.Invoke();
            }
        );

    /// <summary>Raises the level of friendship of the whole island.</summary>
    public void OnELF_UP_FAVOR_LEVEL() =>
        m_Scope.Claim(
            new C_ELF_UP_FAVOR_LEVEL(),
            (S_ELF_UP_FAVOR_LEVEL reply) =>
            {
                int before = UserDataManager.Instance.GetIslandElfFavorLevel();
                CheckFavor(reply);
                GameEntry.UI.OpenUIForm(UIFormId.ElfUpgradeForm, before);
            }
        );
}
