using MergeElf;

namespace Vantry.Game;

// What each kind of elf thinks of the player, and of the others.
public partial class ElfListManager
{
    private const int c_AskAgain = 10;

    private int m_severCheckCount, m_refreshTime;
    private Action? m_OnInitComplete;
    private bool m_FunctionIsUnlocked, m_isInitComplete;

    /// <summary>Everything about friendship may have changed; whoever shows it looks again.</summary>
    public event Action? FriendsChanged;

    /// <summary>The list is open to the player, and all that it shows has arrived.</summary>
    public bool IsUnlocked => m_FunctionIsUnlocked && m_isInitComplete && m_isGetDataComplete;

    /// <summary>The levels of each chain that the player has met.</summary>
    public Dictionary<int, List<int>> ChainOldElfLevelData { get; } = [];
    public Dictionary<int, ELF_SPECIES_INFO> ChainElfFavorServerData { get; } = [];
    public Dictionary<int, ELF_RELATIONSHIP_INFO> ChainElfRelationshipServerData { get; } = [];

    /// <summary>The levels of friendship with each chain, the first one first.</summary>
    public Dictionary<int, List<DRElfFavorLevel>> ChainElfFavorLevelDicts { get; } = [];

    /// <summary>The kind that the player looks at.</summary>
    public ELF_SPECIES_INFO CurrentInfo { get; private set; } = new();
    public int CurrentInfoMaxElfConfigId { get; private set; }

    /// <summary>All elves together like the player enough for another level of the island.</summary>
    public bool CanUpgradeIslandLevel { get; private set; }

    public static int DailyGiftTimesLimit => GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.GiftTimesLimit
        + UserDataManager.Instance.GetEffectiveRightsValue((RightsType.AddGiftCount, 0));

    /// <summary>Asks whom the player has met, and when the list is open also who knows whom. The login waits for both.</summary>
    public void Initialization(Action onComplete)
    {
        CheckCanUpgradeIslandLevel();
        m_severCheckCount = 2;
        RequestSyncInfo_PreNeedGet(CheckInitComplete, CheckInitComplete);
        m_FunctionIsUnlocked = FunctionUnlockMgr.Instance.IsMeetUnlockCondition(GameFunctionType.ElfList);
        if (m_FunctionIsUnlocked)
        {
            m_OnInitComplete = onComplete;
            RequestSyncInfo();
            return;
        }
        onComplete();
        FunctionUnlockMgr.Instance.AddUnlockConditionMeetListener(GameFunctionType.ElfList, RequestSyncInfo);
    }

    /// <summary>Opens the page of the chosen kind, if the player has met it and one of it is there.</summary>
    public void OpenDetailForm()
    {
        if (LookAt(CurrentKeyID))
        {
            GameEntry.UI.OpenUIForm(UIFormId.ElfDetailForm);
        }
    }

    /// <summary>Forms about one kind tell of this one from now on; false when the player doesn't know it.</summary>
    public bool LookAt(int chainId)
    {
        if (!ChainElfFavorServerData.TryGetValue(chainId, out var species) || !ElfDic.TryGetValue(chainId, out var elves))
        {
            return false;
        }
        (CurrentInfo, CurrentInfoMaxElfConfigId) = (species, GetMaxConfigId(elves));
        return true;
    }

    /// <param name="level">From 1.</param>
    public DRElfFavorLevel? GetElfFavor(int level) => ChainElfFavorLevelDicts.GetValueOrDefault(CurrentInfo.KeyChain)?.ElementAtOrDefault(level - 1);

    public DRElfIntro? GetElfIntroItem() => GameEntry.ConfigTable.Tables.DTElfIntro.GetOrDefault(CurrentInfo.KeyChain);

    /// <summary>0 nobody of this level has come yet, 1 its story has a reward, 2 that is taken.</summary>
    public int GetCurrentInfoLevelStoryRewardStart(int keyChainId, int level) =>
        ChainElfFavorServerData.GetValueOrDefault(keyChainId)?.LevelStoryReward.FirstOrDefault(story => story.Level == level)?.RewardStart ?? 0;

    /// <summary>0 the level's story wasn't heard, 1 its reward waits, 2 that is taken.</summary>
    public static int GetFavorLevelRewardListStatusCheck(ELF_SPECIES_INFO info, int level) =>
        info.FavorLevelReward.FirstOrDefault(reward => reward.Level == level)?.Status ?? 0;

    /// <param name="slot">From 1 to 4.</param>
    public static int StateOf(ELF_RELATIONSHIP_INFO friends, int slot) => slot switch
    {
        1 => friends.TiedElf1, 2 => friends.TiedElf2, 3 => friends.TiedElf3, 4 => friends.TiedElf4, _ => 0
    };

    /// <summary>Asks what the player could give away.</summary>
    public void ELF_SPECIES_GIFT_LIST(Action<IEnumerable<S_ELF_SPECIES_GIFT_LIST_ITEM>> onReply) =>
        m_Scope.Ask(new C_ELF_SPECIES_GIFT_LIST(), (S_ELF_SPECIES_GIFT_LIST reply) => onReply(reply.List));

    /// <summary>Gives an elf a present.</summary>
    /// <param name="keyChainId">Its kind.</param>
    /// <param name="itemConfigId">The present.</param>
    /// <param name="onGiven">Takes whether the elf likes it.</param>
    /// <param name="onRefused">Nothing was given.</param>
    public void ELF_SPECIES_GIVE_GIFT(int keyChainId, int itemConfigId, Action<bool> onGiven, Action onRefused) => m_Scope.Claim(
        new C_ELF_SPECIES_GIVE_GIFT { KeyChain = keyChainId, ItemConfigId = itemConfigId }, (S_ELF_SPECIES_GIVE_GIFT reply) =>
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
        }, onRefused);

    /// <summary>A kind of elf likes the player more, for a present or for a meal.</summary>
    public void SetElfFavor(int keyChainId, int favor, int favorLevel)
    {
        if (!ChainElfFavorServerData.TryGetValue(keyChainId, out var species))
        {
            ChainElfFavorServerData.Add(keyChainId, species = new ELF_SPECIES_INFO { KeyChain = keyChainId });
        }
        bool isLevel = species.FavorLevel != favorLevel;
        (species.Favor, species.FavorLevel) = (favor, favorLevel);
        if (isLevel)
        {
            UpdateMainRedDot();
        }
        GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.ElfFavor));
        GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.CategoryElfFavor));
    }

    /// <summary>Buys one more present for today.</summary>
    public void ELF_SPECIES_ADD_GIVE_GIFT_COUNT(int keyChainId) => m_Scope.Claim(
        new C_ELF_SPECIES_ADD_GIVE_GIFT_COUNT { KeyChain = keyChainId }, (S_ELF_SPECIES_ADD_GIVE_GIFT_COUNT reply) =>
        {
            ChainElfFavorServerData.GetValueOrDefault(reply.KeyChain)?.AddGiveGiftCount = reply.AddGiveGiftCount;
            FriendsChanged?.Invoke();
        });

    /// <summary>Takes what an elf gives to those who listen to its story.</summary>
    /// <param name="onDone">Shows the reward when it thinks fit.</param>
    public void NotifySPECIES_GET_LEVEL_REWARD(DRElfConfig elf, Action<CommonMap.RESOURCE> onDone, Action onRefused) => m_Scope.Claim(
        new C_SPECIES_GET_LEVEL_REWARD { ElfConfigId = elf.ID }, (S_SPECIES_GET_LEVEL_REWARD reply) =>
        {
            ChainElfFavorServerData[elf.KeyChain].LevelStoryReward.FirstOrDefault(story => story.Level == elf.Level)?.RewardStart = FavorRules.Taken;
            SetRedDot(false, $"{elf.KeyChain}", Form, Story, $"{elf.ID}");
            onDone(reply.Resource);
        }, onRefused, isShown: false);

    /// <summary>The story of a level of friendship was heard, or its reward is taken.</summary>
    public void NotifySPECIES_GET_FAVOR_LEVEL_REWARD(int chainId, int level, Action onDone) => m_Scope.Claim(
        new C_SPECIES_GET_FAVOR_LEVEL_REWARD { KeyChain = chainId, FavorLevel = level }, (S_SPECIES_GET_FAVOR_LEVEL_REWARD reply) =>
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
        }, onDone);

    /// <summary>Introduces two elves, or takes what they thank with.</summary>
    /// <param name="index">The friend, from 1; 0 for what all of them give together.</param>
    public void ELF_RELATIONSHIP_REWARD(int keyChainId, int index) => m_Scope.Claim(
        new C_ELF_RELATIONSHIP_REWARD { MainElfId = keyChainId, SecondId = index }, (S_ELF_RELATIONSHIP_REWARD reply) =>
        {
            foreach (var friends in reply.ElfRelationshipRewardList)
            {
                ChainElfRelationshipServerData[friends.Id] = friends;
            }
            UpdateMainRedDot();
            FriendsChanged?.Invoke();
        });

    /// <summary>Raises the friendship of the whole island.</summary>
    public void OnELF_UP_FAVOR_LEVEL() => m_Scope.Claim(new C_ELF_UP_FAVOR_LEVEL(), (S_ELF_UP_FAVOR_LEVEL reply) =>
    {
        int before = UserDataManager.Instance.GetIslandElfFavorLevel();
        CheckFavor(reply);
        GameEntry.UI.OpenUIForm(UIFormId.ElfUpgradeForm, before);
    });

    public void CheckCanUpgradeIslandLevel() => CanUpgradeIslandLevel = FavorRules.CanRaiseIsland(GameEntry.ConfigTable.Tables,
        UserDataManager.Instance.GetIslandElfFavorLevel(), UserDataManager.Instance.GetElfFavorAllLevel());

    private void InitFriends()
    {
        foreach (var row in GameEntry.ConfigTable.Tables.DTElfFavorLevel.DataList)
        {
            if (!ChainElfFavorLevelDicts.TryGetValue(row.ChainID, out var levels))
            {
                ChainElfFavorLevelDicts.Add(row.ChainID, levels = []);
            }
            levels.Add(row);
        }
        m_Scope.Handle<S_ELF_SPECIES_DATA>(push =>
        {
            Take(push.ElfSpeciesData, false);
            OnFriendsPush();
        });
        m_Scope.Handle<S_ELF_RELATIONSHIP_INFO_PUSH>(push =>
        {
            ChainElfRelationshipServerData[push.ElfRelationshipData.Id] = push.ElfRelationshipData;
            OnFriendsPush();
        });
        m_Scope.Handle<S_ELF_UP_FAVOR_LEVEL>(ProtoDef.ELF_UP_FAVOR_LEVEL_PUSH, CheckFavor);
        m_Scope.Subscribe<GameTimerTickingEventArgs>(_ => UpdateTimeUI());
        // An answer that was lost with the connection has changed something all the same.
        m_Scope.Subscribe<WebSocketConnectSuccessEventArgs>(_ =>
        {
            if (m_isInitComplete)
            {
                RequestSyncInfo_PreNeedGet(OnFriendsPush);
                RequestFriends(OnFriendsPush);
            }
        });
    }

    private void OnFriendsPush()
    {
        if (IsUnlocked)
        {
            UpdateData();
        }
        FriendsChanged?.Invoke();
    }

    private void RequestSyncInfo_PreNeedGet(Action onDone, Action? onRefused = null) => m_Scope.Ask(new C_ELF_SPECIES_LIST(), (S_ELF_SPECIES_LIST reply) =>
    {
        ChainElfFavorServerData.Clear();
        foreach (var species in reply.ElfSpeciesList)
        {
            Take(species, !m_isInitComplete);
        }
        onDone();
    }, onRefused);

    private void RequestSyncInfo()
    {
        m_FunctionIsUnlocked = true;
        RequestFriends(CheckInitComplete, CheckInitComplete);
        FunctionUnlockMgr.Instance.UnlockWhenMet(GameFunctionType.Favor, UpdateData);
    }

    private void RequestFriends(Action onDone, Action? onRefused = null) => m_Scope.Ask(new C_ELF_RELATIONSHIP_INFO(), (S_ELF_RELATIONSHIP_INFO reply) =>
    {
        ChainElfRelationshipServerData.Clear();
        foreach (var friends in reply.ElfRelationshipList)
        {
            ChainElfRelationshipServerData.Add(friends.Id, friends);
        }
        onDone();
    }, onRefused);

    private void CheckInitComplete()
    {
        if (--m_severCheckCount == 0)
        {
            m_isInitComplete = true;
            var onComplete = m_OnInitComplete;
            m_OnInitComplete = null;
            onComplete?.Invoke();
            CheckGetDataComplete();
        }
    }

    private void CheckGetDataComplete()
    {
        if (IsUnlocked)
        {
            FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.ElfList);
            UpdateMainRedDot();
        }
    }

    private void CheckFavor(S_ELF_UP_FAVOR_LEVEL favor)
    {
        UserDataManager.Instance.SetIslandElfFavorLevel(favor.IslandElfFavorLevel);
        UserDataManager.Instance.SetElfFavorAllLevel(favor.ElfFavorAll);
        CheckCanUpgradeIslandLevel();
        UpdateMainRedDot();
        FriendsChanged?.Invoke();
    }

    // Tomorrow they take presents again.
    private void UpdateTimeUI()
    {
        int now = (int)TimeUtility.GetClientEpochTimestamp();
        if (m_refreshTime != 0 && now >= m_refreshTime)
        {
            m_refreshTime = 0;
            RequestSyncInfo_PreNeedGet(() => FriendsChanged?.Invoke(), () => m_refreshTime = now + c_AskAgain);
        }
    }

    private void Take(ELF_SPECIES_INFO species, bool isInit)
    {
        ChainElfFavorServerData[species.KeyChain] = species;
        CurrentInfo = CurrentInfo.KeyChain == species.KeyChain ? species : CurrentInfo;
        m_refreshTime = species.RefreshDayAt > 0 ? species.RefreshDayAt : m_refreshTime;
        foreach (var story in species.LevelStoryReward.Where(static story => story.RewardStart > 0))
        {
            TryAddChainElfLevel(species.KeyChain, story.Level, isInit);
        }
    }

    // Whoever comes for the first time is introduced to the player.
    private void TryAddChainElfLevel(int chainId, int level, bool isInit)
    {
        if (!ChainOldElfLevelData.TryGetValue(chainId, out var levels))
        {
            ChainOldElfLevelData.Add(chainId, levels = []);
        }
        if (levels.Contains(level))
        {
            return;
        }
        levels.Add(level);
        if (!isInit && ConfigDataManager.Instance.ChainElfDefDicts.GetValueOrDefault(chainId)?.Find(row => row.Level == level) is { } elf)
        {
            GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(UIFormId.DiscoverNewElfForm, elf.ID), elf, !CanRemoveJudgeNewElfFormShowByConfigIds(elf.ID));
        }
    }
}
