using MergeElf;

namespace Vantry.Game;

/// <summary>The list of the player's elves and eggs, by their kinds.</summary>
public sealed class ElfListManager : SingLeton<ElfListManager>
{
    private const int c_UniversalEggs = 1, c_MysteryEggs = 2;

    private readonly Scope m_Scope = new("ElfListManager");
    private readonly List<int> m_JudgeNewElfFormShowByConfigIds = [];
    private bool m_isGetDataComplete;

    /// <summary>The marks of all elves hang below it.</summary>
    public RedDotNode RedDot { get; } = GameEntry.RedDot.GetOrAddNode(nameof(GameFunctionType.ElfList));

    public static int GetUniversalEggChainId => c_UniversalEggs;
    public static int GetMysteryEggChainId => c_MysteryEggs;

    /// <summary>The elves of each chain, the youngest first.</summary>
    public Dictionary<int, List<ElfInfo>> ElfDic { get; } = [];

    /// <summary>Eggs that could hatch now.</summary>
    public Dictionary<int, List<DRItemDef>> CommonEggDic { get; } = [];
    public Dictionary<Quality, List<DRItemDef>> UniversalEggDic { get; } = [];
    public Dictionary<Quality, List<DRItemDef>> MysteryEggDic { get; } = [];

    /// <summary>The chains of which there is an egg or an elf.</summary>
    public Dictionary<Quality, List<int>> EggAndElfQualityChainDic { get; } = [];

    /// <summary>The levels of each chain that the player has met.</summary>
    public Dictionary<int, List<int>> ChainOldElfLevelData { get; } = [];
    public Dictionary<int, ELF_SPECIES_INFO> ChainElfFavorServerData { get; } = [];

    /// <summary>The kind that the player looks at.</summary>
    public ELF_SPECIES_INFO CurrentInfo { get; private set; } = new();
    public int CurrentInfoMaxElfConfigId { get; private set; }

    public static int DailyGiftTimesLimit => GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.GiftTimesLimit
        + UserDataManager.Instance.GetEffectiveRightsValue((RightsType.AddGiftCount, 0));

    /// <summary>What the open list does when eggs or elves have changed.</summary>
    public Action? Changed { get; set; }

    public override void Init()
    {
        m_Scope.Handle<S_ELF_SPECIES_LIST>(OnGet_ELF_SPECIES_LIST);
        m_Scope.Handle<S_ELF_SPECIES_DATA>(push => Take(push.ElfSpeciesData, false));
        m_Scope.Subscribe<EggStatusUpdateEventArgs>(_ =>
        {
            if (m_isGetDataComplete)
            {
                UpdateData();
            }
        });
    }

    public override void Dispose()
    {
        m_Scope.End();
        base.Dispose();
    }

    /// <summary>Asks whom the player has met. Nobody waits for it.</summary>
    public void Initialization(Action onComplete)
    {
        GameEntry.WebSocket.SendAsync(new C_ELF_SPECIES_LIST { Token = UserDataManager.Instance.GetToken() });
        FunctionUnlockMgr.Instance.UnlockWhenMet(GameFunctionType.ElfList);
        FunctionUnlockMgr.Instance.UnlockWhenMet(GameFunctionType.Favor);
        onComplete();
    }

    /// <summary>How many elves a merge of this one takes; 0 when it can't merge.</summary>
    public int GetElfMergeCount(ElfInfo elf) => !elf.DRElf.Mergable ? 0
        : GetElfMergeCount(ElfMgr.Instance.GetElfsList(elf.DRElf.ID).Count(static each => each.ActionStatusValue == ElfAction.Idle));

    /// <summary>As many of them as merge at once.</summary>
    public static int GetElfMergeCount(int canMergeCount) =>
        ElfRules.MergeAmounts.LastOrDefault(amount => amount <= canMergeCount && (amount > 3 || !SettingManager.Instance.Elf_FiveMergerSetting));

    /// <summary>The next of its kind that arrives is shown when the merge has been.</summary>
    public void AddJudgeNewElfFormShowByConfigIds(int configId)
    {
        if (!m_JudgeNewElfFormShowByConfigIds.Contains(configId))
        {
            m_JudgeNewElfFormShowByConfigIds.Add(configId);
        }
    }

    public void ElfListFormRefresh(bool isAll, bool isFilterReset) => UpdateData();

    /// <summary>Other elves live here than before.</summary>
    public void UpdateElfAllList()
    {
        m_isGetDataComplete = true;
        UpdateData();
    }

    /// <summary>Counts eggs and elves anew.</summary>
    public void UpdateData()
    {
        GetElfAllList();
        RedDot.GetOrAddChild("Merge").ChangeValue(ElfDic.Values.SelectMany(static elves => elves).Any(elf => elf.IsCommonActionStatus && GetElfMergeCount(elf) > 0) ? 1 : 0);
        Changed?.Invoke();
    }

    public void GetElfAllList()
    {
        ElfDic.Clear();
        CommonEggDic.Clear();
        UniversalEggDic.Clear();
        MysteryEggDic.Clear();
        EggAndElfQualityChainDic.Clear();
        Collect(ItemMgr.Instance.UniversalEggChainDic, UniversalEggDic);
        Collect(ItemMgr.Instance.MysteryEggChainDic, MysteryEggDic);
        Collect(ItemMgr.Instance.CommonEggChainDic, CommonEggDic);
        foreach (var (chain, eggs) in CommonEggDic)
        {
            Name(chain, eggs[0].Quality);
        }
        foreach (var (chain, elves) in ElfMgr.Instance.ElfChainDicts)
        {
            Name(chain, elves[0].DRElf.Quality);
            ElfDic.Add(chain, [.. elves.OrderBy(static elf => elf.DRElf.Level)]);
        }

        static void Collect<T>(Dictionary<T, List<ItemCtrl>> lying, Dictionary<T, List<DRItemDef>> eggs) where T : notnull
        {
            foreach (var (key, items) in lying)
            {
                DRItemDef[] free = [.. items.Where(static item => item.Info.CanActiveMerge).Select(static item => item.Info.ItemDef)];
                if (free.Length > 0)
                {
                    eggs.Add(key, [.. free]);
                }
            }
        }

        void Name(int chain, Quality quality)
        {
            if (!EggAndElfQualityChainDic.TryGetValue(quality, out var chains))
            {
                EggAndElfQualityChainDic.Add(quality, chains = []);
            }
            if (!chains.Contains(chain))
            {
                chains.Add(chain);
            }
        }
    }

    /// <summary>Opens the page of a kind, if the player has met it and one of it is there.</summary>
    public void OpenDetailForm(int chainId)
    {
        if (ChainElfFavorServerData.TryGetValue(chainId, out var species) && ElfDic.TryGetValue(chainId, out var elves))
        {
            (CurrentInfo, CurrentInfoMaxElfConfigId) = (species, elves[^1].DRElf.ID);
            GameEntry.UI.OpenUIForm(UIFormId.ElfDetailForm);
        }
    }

    /// <summary>Gives an elf a present.</summary>
    /// <param name="keyChainId">Its kind.</param>
    /// <param name="itemConfigId">The present.</param>
    /// <param name="onGiven">Takes whether the elf likes it; nothing comes when the server refuses.</param>
    public void ELF_SPECIES_GIVE_GIFT(int keyChainId, int itemConfigId, Action<bool> onGiven) => m_Scope.Ask(
        new C_ELF_SPECIES_GIVE_GIFT { Token = UserDataManager.Instance.GetToken(), KeyChain = keyChainId, ItemConfigId = itemConfigId }, (S_ELF_SPECIES_GIVE_GIFT reply) =>
        {
            var species = ChainElfFavorServerData[keyChainId];
            (species.Favor, species.FavorLevel, species.GiveGiftCount) = (reply.AllFavor, reply.FavorLevel, reply.GiveGiftCount);
            if (reply.AddLikeItemConfigId > 0)
            {
                species.Like.Add(reply.AddLikeItemConfigId);
            }
            ItemMgr.Instance.RemoveItem(reply.DeleteItemId, GameActionType.None);
            onGiven(species.Like.Contains(itemConfigId));
            GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.ElfFavor));
            GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.CategoryElfFavor));
        });

    /// <summary>A kind of elf likes the player more than before.</summary>
    public void SetElfFavor(int keyChainId, int favor, int favorLevel)
    {
        if (ChainElfFavorServerData.TryGetValue(keyChainId, out var species))
        {
            (species.Favor, species.FavorLevel) = (favor, favorLevel);
            GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.ElfFavor));
            GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.CategoryElfFavor));
        }
    }

    /// <summary>Buys one more present for today.</summary>
    public void ELF_SPECIES_ADD_GIVE_GIFT_COUNT(int keyChainId, Action onDone) => m_Scope.Ask(
        new C_ELF_SPECIES_ADD_GIVE_GIFT_COUNT { Token = UserDataManager.Instance.GetToken(), KeyChain = keyChainId }, (S_ELF_SPECIES_ADD_GIVE_GIFT_COUNT reply) =>
        {
            ChainElfFavorServerData[reply.KeyChain].AddGiveGiftCount = reply.AddGiveGiftCount;
            AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource);
            onDone();
        });

    /// <summary>Takes what an elf gives to those who listen to its story.</summary>
    public void NotifySPECIES_GET_LEVEL_REWARD(DRElfConfig elf, Action onDone) => m_Scope.Ask(
        new C_SPECIES_GET_LEVEL_REWARD { Token = UserDataManager.Instance.GetToken(), ElfConfigId = elf.ID }, (S_SPECIES_GET_LEVEL_REWARD reply) =>
        {
            ChainElfFavorServerData[elf.KeyChain].LevelStoryReward.FirstOrDefault(story => story.Level == elf.Level)?.RewardStart = 2;
            AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource);
            RewardInfoManager.OpenRewardInfo(reply.Resource);
            onDone();
        });

    /// <summary>0 nobody of this level has come yet, 1 its story has a reward, 2 that is taken.</summary>
    public int GetCurrentInfoLevelStoryRewardStart(int keyChainId, int level) =>
        ChainElfFavorServerData.GetValueOrDefault(keyChainId)?.LevelStoryReward.FirstOrDefault(story => story.Level == level)?.RewardStart ?? 0;

    private void OnGet_ELF_SPECIES_LIST(S_ELF_SPECIES_LIST reply)
    {
        ChainOldElfLevelData.Clear();
        ChainElfFavorServerData.Clear();
        foreach (var species in reply.ElfSpeciesList)
        {
            Take(species, true);
        }
    }

    private void Take(ELF_SPECIES_INFO species, bool isInit)
    {
        ChainElfFavorServerData[species.KeyChain] = species;
        CurrentInfo = CurrentInfo.KeyChain == species.KeyChain ? species : CurrentInfo;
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
        if (!isInit && GameEntry.ConfigTable.Tables.DTElfConfig.DataList.Find(row => row.KeyChain == chainId && row.Level == level) is { } elf)
        {
            GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(UIFormId.DiscoverNewElfForm, elf.ID), elf, !m_JudgeNewElfFormShowByConfigIds.Remove(elf.ID));
        }
    }
}
