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
    /// <param name="tab">Where it opens.</param>
    public void OpenDetailForm(int tab = 0)
    {
        if (LookAt(CurrentKeyID))
        {
            GameEntry.UI.OpenUIForm(UIFormId.ElfDetailForm, tab);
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
