using CommonMap;
using MergeElf;

namespace Vantry.Game;

// Which elves are outside their houses, and how many.
public partial class ElfMgr
{
    private const float m_CreateELfInterval = 2;
    private const int c_DefaultOutsideLimit = 10;

    private Owned? m_DelayTryCreateELf;

    /// <summary>The elves that the player wants to see first, in this order, and their places in the server's data.</summary>
    public List<string> PrioritySpawnElfIds { get; } = [];
    public Dictionary<string, ELF_SORT_LIST> PrioritySpawnElfSortDicts { get; } = [];

    public static int m_WorkerElfLimitCount
    {
        get
        {
            var constants = GameEntry.ConfigTable.Tables.DTGlobalConstant.Data;
            return SettingManager.Elf_LimitCountSetting switch
            {
                0 => constants.WorkerElfLimitLow,
                1 => constants.WorkerElfLimitMid,
                2 => constants.WorkerElfLimitHigh,
                _ => c_DefaultOutsideLimit,
            };
        }
    }

    /// <summary>The number of elves that are outside. Those that play with items don't count.</summary>
    public int OutsideCount => m_PlayerElfDic.Count - InteractionElfDic.Count;

    public bool CanAddWorkerElf(bool needIgnorePreList) =>
        OutsideCount + (needIgnorePreList ? 0 : m_PlayerElfPreList.Count) < m_WorkerElfLimitCount;

    /// <summary>Whether somebody has to go home. New elves that the player hasn't seen yet don't count.</summary>
    /// <param name="needIgnoreGoHome">Whether elves on their way home still count.</param>
    /// <param name="elfLimitCount">The limit; 0 for the one in the player's settings.</param>
    public bool IsOverWorkerElf(bool needIgnoreGoHome, int elfLimitCount) =>
        OutsideCount
            - m_PlayerElfDic.Values.Count(static elf => elf is { IsNewcomer: true, ElfInfo.ActionStatusValue: not ElfAction.Interacting })
            - (needIgnoreGoHome ? 0 : GoHomeElfDic.Count)
        > (elfLimitCount > 0 ? elfLimitCount : m_WorkerElfLimitCount);

    /// <summary>Lets one elf come out or go home, if the number of elves outside isn't the one in the player's settings.</summary>
    public void ElfWorkerLimitCheck()
    {
        if (CanAddWorkerElf(true))
        {
            TryCreateELf(false);
        }
        else if (IsOverWorkerElf(needIgnoreGoHome: true, 0))
        {
            TryBackHome();
        }
        else
        {
            SpCheck(null, isNeedGoHome: true);
        }
    }

    /// <summary>Lets the next elf come out of its house, and others after it, until the limit is reached.</summary>
    /// <param name="isFirst">Whether the map has just been built. Elves then come out of any house.</param>
    public void TryCreateELf(bool isFirst)
    {
        if (m_AllElfDic.Count == 0 || !CanAddWorkerElf(false) || TryGetElfByPriority(m_AllElfDic.Values) is not { } elf)
        {
            return;
        }

        switch (MapMgr.Instance.MapDef?.MapType)
        {
            case MapType.Merge when m_AllELfHouseDicts.Count == 0:
                Log.Warning("没有精灵屋，考虑是否是特殊地图，创建的精灵位置应该放置在哪");
                return;
            case MapType.Merge:
                var house = isFirst ? GetRandomNormalElfHouseEntity() : GetElfHouse(elf);
                elf.Pos = house is { Available: true } ? house.Node.LocalPosition : TileMgr.Instance.GetRandomWalkablePos();
                break;
            case MapType.Mock:
                elf.Pos = PlayerHut()?.MetaTile?.Center ?? TileMgr.Instance.GetRandomWalkablePos();
                break;
        }

        CreateElfByHome(
            elf,
            _ =>
                m_DelayTryCreateELf ??= m_Events.Delay(
                    m_CreateELfInterval,
                    () =>
                    {
                        m_DelayTryCreateELf = null;
                        TryCreateELf(isFirst);
                    }
                )
        );
    }

    /// <summary>The elf that comes out next.</summary>
    public ElfInfo? TryGetElfByPriority(IEnumerable<ElfInfo> elfs) =>
        elfs.Where(elf =>
                elf.CanOutHouseToPlay && !m_PlayerElfDic.ContainsKey(elf.ElfServerId) && !m_PlayerElfPreList.Contains(elf.ElfServerId)
            )
            .Order(Comparer<ElfInfo>.Create(ElfPrioritySelectedComparison))
            .FirstOrDefault();

    public ElfHouseEntity? GetRandomNormalElfHouseEntity()
    {
        ElfHouseEntity[] homes = [.. m_AllELfHouseDicts.Values.Where(static house => house is { Available: true, Dead: false })];
        return homes.Length == 0 ? null : homes[Random.Shared.Next(homes.Length)];
    }

    /// <summary>Sends the elf home that comes last in the player's order.</summary>
    public void TryBackHome()
    {
        if (!IsOverWorkerElf(needIgnoreGoHome: false, 0))
        {
            return;
        }

        var last = m_PlayerElfDic
            .Values.Where(CanGoHome)
            .Select(static elf => elf.ElfInfo)
            .Order(Comparer<ElfInfo>.Create(ElfPrioritySelectedComparison))
            .LastOrDefault();
        if (last != null)
        {
            GoHomeElfDic.Add(last.ElfServerId);
            m_PlayerElfDic[last.ElfServerId].ToMove_GoHome();
        }
    }

    /// <summary>Sends elves home if others that the player wants to see first are waiting there.</summary>
    /// <param name="elfEntity">An elf that has just finished something. If the result is true, the caller must send it home.</param>
    /// <param name="isNeedGoHome">Whether the others leave at once, and not only when they have finished what they are doing.</param>
    public bool SpCheck(ElfEntity? elfEntity, bool isNeedGoHome)
    {
        // Each elf that is on its way home already makes room for one of them.
        int waiting =
            PrioritySpawnElfIds.Count(id => !m_PlayerElfDic.ContainsKey(id) && GetElf(id) is { CanOutHouseToPlay: true })
            - GoHomeElfDic.Count;
        if (waiting <= 0)
        {
            return false;
        }

        ElfEntity[] candidates =
        [
            .. m_PlayerElfDic.Values.Where(elf => CanGoHome(elf) && !PrioritySpawnElfIds.Contains(elf.ElfInfo.ElfServerId)),
        ];
        bool isAsked = elfEntity != null && candidates.Contains(elfEntity);
        ElfEntity[] others = [.. candidates.Where(elf => elf != elfEntity).Take(waiting - (isAsked ? 1 : 0))];
        foreach (var elf in isAsked ? [elfEntity!, .. others] : others)
        {
            GoHomeElfDic.Add(elf.ElfInfo.ElfServerId);
            if (isNeedGoHome)
            {
                elf.ToMove_GoHome();
            }
        }

        return isAsked;
    }

    /// <summary>Puts elves with a higher level first, then those of a higher quality.</summary>
    public static int ElfCommonSelectedComparison(ElfInfo a, ElfInfo b) =>
        (b.DRElf.Level, b.DRElf.Quality, b.DRElf.ID).CompareTo((a.DRElf.Level, a.DRElf.Quality, a.DRElf.ID));

    public int ElfCommonSelectedComparison(string a, string b)
    {
        if (GetElf(a) is { } first && GetElf(b) is { } second)
        {
            return ElfCommonSelectedComparison(first, second);
        }

        Log.Error("ElfCommonSelectedComparisonByServerId have Error");
        return 0;
    }

    /// <summary>
    /// Puts elves first that can harvest what the player has asked for, then those that the player has chosen, then the better ones.
    /// </summary>
    public int ElfPrioritySelectedComparison(ElfInfo a, ElfInfo b)
    {
        if (SelectCollectionManager.Instance is { NeedDispatch: true } focus)
        {
            int byHarvest = b.DRElf.CanMatchHarvest(focus.FOCUS_ConfigId).CompareTo(a.DRElf.CanMatchHarvest(focus.FOCUS_ConfigId));
            if (byHarvest != 0)
            {
                return byHarvest;
            }
        }

        int byPlayersOrder = PlaceOf(a).CompareTo(PlaceOf(b));
        return byPlayersOrder != 0 ? byPlayersOrder : ElfCommonSelectedComparison(a, b);

        int PlaceOf(ElfInfo elf) => PrioritySpawnElfSortDicts.TryGetValue(elf.ElfServerId, out var sort) ? sort.SortId : int.MaxValue;
    }

    /// <summary>Changes which elves come out first.</summary>
    /// <param name="gone">The elves that were removed from the player's order.</param>
    public void NotifyELF_SET_PRIORITY_DISPLAY(IEnumerable<string> gone, IEnumerable<ELF_SORT_LIST> changed) =>
        m_Events.Ask(
            new C_ELF_SET_PRIORITY_DISPLAY { DelElfIds = { gone }, ElfSortList = { changed } },
            (S_ELF_SET_PRIORITY_DISPLAY reply) =>
            {
                SetPriority(reply.ElfPriorityDisplayElfIds);
                GameEntry.Event.Fire(this, PriorityElfUpdateEntityEventArgs.Create());
                ElfWorkerLimitCheck();
            }
        );

    private void SetPriority(IEnumerable<ELF_SORT_LIST> chosen)
    {
        PrioritySpawnElfIds.Clear();
        PrioritySpawnElfSortDicts.Clear();
        foreach (var entry in chosen.OrderBy(static entry => entry.SortId))
        {
            if (VerifyElf(entry.ElfId))
            {
                PrioritySpawnElfIds.Add(entry.ElfId);
                PrioritySpawnElfSortDicts[entry.ElfId] = entry;
            }
            else
            {
                Log.Error("PrioritySpawnElfIds have Error elfServerId");
            }
        }
    }

    private bool CanGoHome(ElfEntity elf) =>
        elf is { IsNewcomer: false, CanLeave: true, ElfInfo.IsCommonActionStatus: true } && !GoHomeElfDic.Contains(elf.ElfInfo.ElfServerId);
}
