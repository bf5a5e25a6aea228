using MergeElf;

namespace Vantry.Game;

// The friendship of each kind of elf with the player and with other kinds.
public partial class ElfListManager
{
    private const int c_RetrySeconds = 10;
    private const char c_LeftOnce = '+';

    // The ids of new elves that haven't introduced themselves yet.
    private readonly List<int> m_NotIntroduced = [];

    // The ids of elves whose gift was left once. Those that were left in this session aren't among the others until the next login.
    private readonly HashSet<int> m_LeftOnce = [];
    private int m_severCheckCount;
    private int m_refreshTime;
    private Action? m_OnInitComplete;
    private bool m_FunctionIsUnlocked;
    private bool m_isInitComplete;

    /// <summary>Raised when anything about friendship may have changed.</summary>
    public event Action? FriendsChanged;

    /// <summary>Whether the list of elves is unlocked, and all its data has arrived.</summary>
    public bool IsUnlocked => m_FunctionIsUnlocked && m_isInitComplete && m_isGetDataComplete;

    /// <summary>For each chain, the levels of elves that the player has met.</summary>
    public Dictionary<int, List<int>> ChainOldElfLevelData { get; } = [];
    public Dictionary<int, ELF_SPECIES_INFO> ChainElfFavorServerData { get; } = [];
    public Dictionary<int, ELF_RELATIONSHIP_INFO> ChainElfRelationshipServerData { get; } = [];

    /// <summary>The rows of each chain's levels of friendship, from the first one on.</summary>
    public Dictionary<int, List<DRElfFavorLevel>> ChainElfFavorLevelDicts { get; } = [];

    /// <summary>The kind of elf that the open form shows.</summary>
    public ELF_SPECIES_INFO CurrentInfo { get; private set; } = new();
    public int CurrentInfoMaxElfConfigId { get; private set; }

    /// <summary>Whether the elves' friendship is enough for the next level of the island.</summary>
    public bool CanUpgradeIslandLevel { get; private set; }

    public static int DailyGiftTimesLimit =>
        GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.GiftTimesLimit
        + UserDataManager.Instance.GetEffectiveRightsValue((RightsType.AddGiftCount, 0));

    /// <summary>
    /// Asks the server which elves the player has met and, if the list is unlocked, which of them are friends. The login waits for both.
    /// </summary>
    public void Initialization(Action onComplete)
    {
        CheckCanUpgradeIslandLevel();
        m_severCheckCount = 2;
        RequestSyncInfo_PreNeedGet(
            () =>
            {
                IntroduceSavedElves();
                CheckInitComplete();
            },
            CheckInitComplete
        );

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

    /// <summary>Opens the page of the chosen kind, if the player has met it and owns an elf of it.</summary>
    /// <param name="tab">The tab that is shown first.</param>
    public void OpenDetailForm(int tab = 0)
    {
        if (SelectChain(CurrentKeyID))
        {
            GameEntry.UI.OpenUIForm(UIFormId.ElfDetailForm, tab);
        }
    }

    /// <summary>Chooses the kind of elf that forms show. Returns false if the player hasn't met it.</summary>
    public bool SelectChain(int chainId)
    {
        if (!ChainElfFavorServerData.TryGetValue(chainId, out var species) || !ElfDic.TryGetValue(chainId, out var elves))
        {
            return false;
        }

        CurrentInfo = species;
        CurrentInfoMaxElfConfigId = GetMaxConfigId(elves);
        return true;
    }

    /// <summary>Whether the player has seen the elf before: in the scene of a draw or a merge, or at a lower level.</summary>
    public bool IsKnown(DRElfConfig elf) => elf.Level > 1 || Shown.Contains(elf.ID);

    /// <summary>
    /// The elves that introduce themselves together: the given one and, if the player has seen it before, all others waiting that the
    /// player has seen. New ones aren't mixed with those whose gift was left once.
    /// </summary>
    public List<DRElfConfig> GetIntroductionGroup(DRElfConfig elf) =>
        [
            elf,
            .. m_NotIntroduced
                .Select(static id => GameEntry.ConfigTable.Tables.DTElfConfig[id])
                .Where(other =>
                    other != elf && IsKnown(elf) && IsKnown(other) && m_LeftOnce.Contains(elf.ID) == m_LeftOnce.Contains(other.ID)
                ),
        ];

    /// <summary>Call it when elves have introduced themselves.</summary>
    public void MarkIntroduced(IEnumerable<DRElfConfig> elves)
    {
        m_NotIntroduced.RemoveAll(id => elves.Any(elf => elf.ID == id));
        m_LeftOnce.ExceptWith(elves.Select(static elf => elf.ID));
        SaveNewElves();
    }

    /// <summary>Call it when the player has left the gift for showing these elves. It is offered once more, after the next login.</summary>
    public void LeaveGift(IReadOnlyCollection<DRElfConfig> elves)
    {
        var left = elves.Select(static elf => elf.ID).Except(m_LeftOnce).ToList();
        MarkIntroduced(elves);
        m_LeftOnce.UnionWith(left);
        SaveNewElves();
    }

    /// <summary>Lets an elf introduce itself when its turn comes, unless it has done so.</summary>
    public void QueueIntroduction(DRElfConfig elf, bool isTryShowNext = false) =>
        GameEntry.UIPopupMgr.AddPopup(
            new UIPopupParams(UIFormId.DiscoverNewElfForm, elf.ID)
            {
                IsStillNeeded = () => m_NotIntroduced.Contains(elf.ID),
                IsLast = m_LeftOnce.Contains(elf.ID),
            },
            elf,
            isTryShowNext
        );

    /// <param name="level">The level of friendship, from 1.</param>
    public DRElfFavorLevel? GetElfFavor(int level) =>
        ChainElfFavorLevelDicts.GetValueOrDefault(CurrentInfo.KeyChain)?.ElementAtOrDefault(level - 1);

    public DRElfIntro? GetElfIntroItem() => GameEntry.ConfigTable.Tables.DTElfIntro.GetOrDefault(CurrentInfo.KeyChain);

    /// <summary>0 if the player hasn't met an elf of this level, 1 if its story has a reward to claim, 2 if that was claimed.</summary>
    public int GetCurrentInfoLevelStoryRewardStart(int keyChainId, int level) =>
        ChainElfFavorServerData.GetValueOrDefault(keyChainId)?.LevelStoryReward.FirstOrDefault(story => story.Level == level)?.RewardStart
        ?? 0;

    /// <summary>0 if the player hasn't read the level's story, 1 if its reward can be claimed, 2 if that was claimed.</summary>
    public static int GetFavorLevelRewardListStatusCheck(ELF_SPECIES_INFO info, int level) =>
        info.FavorLevelReward.FirstOrDefault(reward => reward.Level == level)?.Status ?? 0;

    /// <param name="slot">The number of the friend, from 1 to 4.</param>
    public static int StateOf(ELF_RELATIONSHIP_INFO friends, int slot) =>
        slot switch
        {
            1 => friends.TiedElf1,
            2 => friends.TiedElf2,
            3 => friends.TiedElf3,
            4 => friends.TiedElf4,
            _ => 0,
        };

    public void CheckCanUpgradeIslandLevel() =>
        CanUpgradeIslandLevel = FavorRules.CanRaiseIsland(
            GameEntry.ConfigTable.Tables,
            UserDataManager.Instance.GetIslandElfFavorLevel(),
            UserDataManager.Instance.GetElfFavorAllLevel()
        );

    private void InitFriends()
    {
        foreach (var row in GameEntry.ConfigTable.Tables.DTElfFavorLevel.DataList)
        {
            if (!ChainElfFavorLevelDicts.TryGetValue(row.ChainID, out var levels))
            {
                levels = [];
                ChainElfFavorLevelDicts.Add(row.ChainID, levels);
            }

            levels.Add(row);
        }

        m_Scope.Handle<S_ELF_SPECIES_DATA>(push =>
        {
            ApplySpecies(push.ElfSpeciesData, isInit: false);
            OnFriendsPush();
        });
        m_Scope.Handle<S_ELF_RELATIONSHIP_INFO_PUSH>(push =>
        {
            ChainElfRelationshipServerData[push.ElfRelationshipData.Id] = push.ElfRelationshipData;
            OnFriendsPush();
        });
        m_Scope.Handle<S_ELF_UP_FAVOR_LEVEL>(ProtoDef.ELF_UP_FAVOR_LEVEL_PUSH, CheckFavor);
        m_Scope.Subscribe<GameTimerTickingEventArgs>(_ => UpdateTimeUI());

        // Asked again after a reconnection, because a change may have been made whose reply was lost.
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

    private void RequestSyncInfo_PreNeedGet(Action onDone, Action? onRefused = null) =>
        m_Scope.Ask(
            new C_ELF_SPECIES_LIST(),
            (S_ELF_SPECIES_LIST reply) =>
            {
                ChainElfFavorServerData.Clear();
                foreach (var species in reply.ElfSpeciesList)
                {
                    ApplySpecies(species, !m_isInitComplete);
                }

                onDone();
            },
            onRefused
        );

    private void RequestSyncInfo()
    {
        m_FunctionIsUnlocked = true;
        RequestFriends(CheckInitComplete, CheckInitComplete);
        FunctionUnlockMgr.Instance.UnlockWhenMet(GameFunctionType.Favor, UpdateData);
    }

    private void RequestFriends(Action onDone, Action? onRefused = null) =>
        m_Scope.Ask(
            new C_ELF_RELATIONSHIP_INFO(),
            (S_ELF_RELATIONSHIP_INFO reply) =>
            {
                ChainElfRelationshipServerData.Clear();
                foreach (var friends in reply.ElfRelationshipList)
                {
                    ChainElfRelationshipServerData.Add(friends.Id, friends);
                }

                onDone();
            },
            onRefused
        );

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

    // At the time that the server has given, the daily limits of presents start again.
    private void UpdateTimeUI()
    {
        int now = (int)TimeUtility.GetClientEpochTimestamp();
        if (m_refreshTime != 0 && now >= m_refreshTime)
        {
            m_refreshTime = 0;
            RequestSyncInfo_PreNeedGet(() => FriendsChanged?.Invoke(), () => m_refreshTime = now + c_RetrySeconds);
        }
    }

    private void ApplySpecies(ELF_SPECIES_INFO species, bool isInit)
    {
        ChainElfFavorServerData[species.KeyChain] = species;
        if (CurrentInfo.KeyChain == species.KeyChain)
        {
            CurrentInfo = species;
        }

        if (species.RefreshDayAt > 0)
        {
            m_refreshTime = species.RefreshDayAt;
        }

        foreach (var story in species.LevelStoryReward.Where(static story => story.RewardStart > 0))
        {
            TryAddChainElfLevel(species.KeyChain, story.Level, isInit);
        }
    }

    // Shows the player an elf of a kind or level that is new.
    private void TryAddChainElfLevel(int chainId, int level, bool isInit)
    {
        if (!ChainOldElfLevelData.TryGetValue(chainId, out var levels))
        {
            levels = [];
            ChainOldElfLevelData.Add(chainId, levels);
        }

        if (levels.Contains(level))
        {
            return;
        }

        levels.Add(level);
        if (!isInit && ConfigDataManager.Instance.ChainElfDefDicts.GetValueOrDefault(chainId)?.Find(row => row.Level == level) is { } elf)
        {
            Introduce(elf, !CanRemoveJudgeNewElfFormShowByConfigIds(elf.ID));
        }
    }

    // Queues the introductions that were still waiting when the last session ended. Elves that this server doesn't know are left out,
    // because the player may have changed the server.
    private void IntroduceSavedElves()
    {
        foreach (string id in SettingManager.NewElves.Split('|'))
        {
            if (
                int.TryParse(id, out int elf)
                && GameEntry.ConfigTable.Tables.DTElfConfig.GetOrDefault(Math.Abs(elf)) is { } row
                && ChainOldElfLevelData.GetValueOrDefault(row.KeyChain)?.Contains(row.Level) == true
            )
            {
                if (elf > 0)
                {
                    Shown.Add(elf);
                }

                if (id[0] == c_LeftOnce)
                {
                    m_LeftOnce.Add(elf);
                }

                Introduce(row, isTryShowNext: true);
            }
        }
    }

    private void Introduce(DRElfConfig elf, bool isTryShowNext)
    {
        if (!m_NotIntroduced.Contains(elf.ID))
        {
            m_NotIntroduced.Add(elf.ID);
            SaveNewElves();
        }

        QueueIntroduction(elf, isTryShowNext);
    }

    // Elves that no draw or merge has shown yet are stored with a minus, those whose gift was left once with a plus.
    private void SaveNewElves() =>
        SettingManager.NewElves = string.Join(
            '|',
            m_NotIntroduced
                .Union(m_LeftOnce)
                .Select(id => m_LeftOnce.Contains(id) ? $"{c_LeftOnce}{id}" : $"{(Shown.Contains(id) ? id : -id)}")
        );
}
