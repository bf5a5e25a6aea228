namespace Vantry.Game;

/// <summary>The player's elves and eggs, sorted by kinds, and the friendship of each kind with the player.</summary>
public sealed partial class ElfListManager : SingLeton<ElfListManager>
{
    private const int c_UniversalEggChain = 1;
    private const int c_MysteryEggChain = 2;

    private readonly Scope m_Scope = new("ElfListManager");
    private readonly List<int> m_JudgeNewElfFormShowByConfigIds = [];
    private bool m_isGetDataComplete;
    private bool m_IsChanging;
    private bool m_HasWelcomed;

    public static int GetUniversalEggChainId => c_UniversalEggChain;
    public static int GetMysteryEggChainId => c_MysteryEggChain;

    /// <summary>The elves of each chain, by rising level.</summary>
    public Dictionary<int, List<ElfInfo>> ElfDic { get; } = [];

    /// <summary>The eggs of each chain that can hatch, on the island and in the bag.</summary>
    public Dictionary<int, List<DRItemDef>> CommonEggDic { get; } = [];
    public Dictionary<Quality, List<DRItemDef>> UniversalEggDic { get; } = [];
    public Dictionary<Quality, List<DRItemDef>> MysteryEggDic { get; } = [];

    /// <summary>For each quality, the chains of which the player has an egg or an elf.</summary>
    public Dictionary<Quality, List<int>> EggAndElfQualityChainDic { get; } = [];

    /// <summary>
    /// The elves that the player has seen in the scene of a draw or a merge. They introduce themselves without interrupting the game.
    /// </summary>
    public HashSet<int> Shown { get; } = [];

    /// <summary>What the list shows: a quality, 0 for all, and a kind, -1 for all.</summary>
    public int CurrentQuality_Index { get; set; }
    public int CurrentKeyID { get; set; } = -1;

    /// <summary>Shows a quality and a kind in the open list.</summary>
    public Action<int, int>? ShowInList { get; set; }

    public override void Init()
    {
        InitFriends();
        m_Scope.Subscribe<EggStatusUpdateEventArgs>(_ => GetUpdateDataEvent());
    }

    public override void Dispose()
    {
        m_Scope.End();
        base.Dispose();
    }

    /// <summary>How many elves would merge with this one; 0 if it can't merge.</summary>
    public int GetElfMergeCount(ElfInfo elf)
    {
        if (elf.ActionStatusValue != ElfAction.Idle)
        {
            Log.Warning("试图获取旅游中或其他状态精灵的可合成数量");
        }

        return !elf.DRElf.Mergable ? 0 : GetElfMergeCount(ElfMgr.Instance.GetElfsList(elf.DRElf.ID).Count(static each => each.CanMerge));
    }

    /// <summary>The largest number of elves that can merge at once, out of those available.</summary>
    public static int GetElfMergeCount(int canMergeCount) =>
        ElfRules.MergeAmounts.LastOrDefault(amount =>
            amount <= canMergeCount && (amount > 3 || !SettingManager.Instance.Elf_FiveMergerSetting)
        );

    /// <summary>The id of the elf with the highest level; 0 if there are none.</summary>
    public static int GetMaxConfigId(IReadOnlyCollection<ElfInfo> elves)
    {
        if (elves.Count > 0)
        {
            return elves.MaxBy(static elf => elf.DRElf.Level)!.DRElf.ID;
        }

        Log.Error("列表为空，无法找到。");
        return 0;
    }

    /// <summary>Remembers a kind of elf, so that its next new elf is introduced to the player after the merge.</summary>
    public void AddJudgeNewElfFormShowByConfigIds(int configId)
    {
        if (!m_JudgeNewElfFormShowByConfigIds.Contains(configId))
        {
            m_JudgeNewElfFormShowByConfigIds.Add(configId);
        }
    }

    public bool CanRemoveJudgeNewElfFormShowByConfigIds(int configId) => m_JudgeNewElfFormShowByConfigIds.Remove(configId);

    /// <summary>Shows the first elf that hatches during the first guide, even though the player has elves of its kind already.</summary>
    internal void WelcomeFirst(int configId)
    {
        if (!m_HasWelcomed && MapGuides.Instance.IsDue(GuideID.NewUser_6))
        {
            m_HasWelcomed = true;
            RewardInfoManager.OpenRewardInfo([new CommonRewardInfo(configId, 1)]);
        }
    }

    /// <summary>Updates the open list.</summary>
    public void ElfListFormRefresh(bool isNeedGetElfAllList, bool isNeedChangeQuality)
    {
        if (isNeedGetElfAllList)
        {
            GetElfAllList();
        }

        ShowInList?.Invoke(isNeedChangeQuality ? 0 : CurrentQuality_Index, CurrentKeyID);
    }

    /// <summary>Shows a kind of elf in the open list.</summary>
    public void OverviewFormJump(int chainId) => ShowInList?.Invoke(0, chainId);

    /// <summary>Call it when the player has got or lost elves.</summary>
    public void UpdateElfAllList()
    {
        GetElfAllList();
        m_isGetDataComplete = true;
        CheckGetDataComplete();
    }

    /// <summary>Sorts eggs and elves again, and updates the red dots.</summary>
    public void UpdateData()
    {
        GetElfAllList();
        UpdateMainRedDot();
    }

    public void GetElfAllList()
    {
        ElfDic.Clear();
        CommonEggDic.Clear();
        UniversalEggDic.Clear();
        MysteryEggDic.Clear();
        EggAndElfQualityChainDic.Clear();
        AddEggsOnMap(ItemMgr.Instance.UniversalEggChainDic, UniversalEggDic);
        AddEggsOnMap(ItemMgr.Instance.MysteryEggChainDic, MysteryEggDic);
        AddEggsOnMap(ItemMgr.Instance.CommonEggChainDic, CommonEggDic);
        foreach (var (row, packed) in BackpackMgr.Instance.TravellingBagItemDefDic)
        {
            if (!row.IsEgg || packed.Count == 0)
            {
                continue;
            }

            var eggs = Enumerable.Repeat(row, packed.Count);
            if (row.IsCommonEgg)
            {
                AddEggs(CommonEggDic, row.KeyChain, eggs);
            }
            else
            {
                AddEggs(row.IsUniversalEgg ? UniversalEggDic : MysteryEggDic, row.Quality, eggs);
            }
        }

        foreach (var (chain, eggs) in CommonEggDic)
        {
            AddChain(chain, eggs[0].Quality);
        }

        foreach (var (chain, elves) in ElfMgr.Instance.ElfChainDicts)
        {
            AddChain(chain, elves[0].DRElf.Quality);
            ElfDic.Add(chain, [.. elves.OrderBy(static elf => elf.DRElf.Level)]);
        }
    }

    private static void AddEggsOnMap<T>(Dictionary<T, List<ItemCtrl>> itemsOnMap, Dictionary<T, List<DRItemDef>> eggs)
        where T : notnull
    {
        foreach (var (key, items) in itemsOnMap)
        {
            AddEggs(eggs, key, items.Where(static item => item.Info.CanActiveMerge).Select(static item => item.Info.ItemDef));
        }
    }

    private static void AddEggs<T>(Dictionary<T, List<DRItemDef>> all, T key, IEnumerable<DRItemDef> eggs)
        where T : notnull
    {
        if (all.TryGetValue(key, out var known))
        {
            known.AddRange(eggs);
        }
        else if (eggs.Any())
        {
            all.Add(key, [.. eggs]);
        }
    }

    private void AddChain(int chain, Quality quality)
    {
        if (!EggAndElfQualityChainDic.TryGetValue(quality, out var chains))
        {
            chains = [];
            EggAndElfQualityChainDic.Add(quality, chains);
        }

        if (!chains.Contains(chain))
        {
            chains.Add(chain);
        }
    }

    // Delayed, because a merge changes many eggs at once.
    private void GetUpdateDataEvent()
    {
        if (m_isGetDataComplete && !m_IsChanging)
        {
            m_IsChanging = true;
            m_Scope.Delay(
                0,
                () =>
                {
                    m_IsChanging = false;
                    UpdateData();
                    ElfListFormRefresh(isNeedGetElfAllList: false, isNeedChangeQuality: false);
                }
            );
        }
    }
}
