using CommonMap;
using User;

namespace Vantry.Game;

/// <summary>The elves of the present map, the entities of those that are visible, and their houses.</summary>
public sealed partial class ElfMgr : SingLeton<ElfMgr>
{
    private const float c_MaxScatter = 1;
    private const float c_SecondsBetweenMerges = 0.1f;
    private const float c_SelectedIdleSeconds = 15;

    private readonly Scope m_Listeners = new("ElfMgr");
    private readonly Scope m_Events = new("Elves");
    private readonly Dictionary<string, ElfInfo> m_AllElfDic = [];

    /// <summary>The entities of all visible elves, by the elf's id.</summary>
    private readonly Dictionary<string, ElfEntity> m_PlayerElfDic = [];

    // Elves whose entities are still loading.
    private readonly List<string> m_PlayerElfPreList = [];

    // Elves that the player has sent to work, and that are still coming out of their houses.
    private readonly List<string> m_ElfGoWorkPreList = [];
    private readonly Dictionary<string, ElfHouseEntity> m_AllELfHouseDicts = [];
    private readonly List<Action> m_CreateElfEntityCompleteActions = [];
    private readonly Dictionary<int, ElfEntityData> m_ElfEntityDataDic = [];
    private bool m_IsCreateElfEntityComplete;

    public Dictionary<string, ElfInfo> AllElfDic => m_AllElfDic;

    /// <summary>Elves that play with items. They don't count against the limit of elves outside.</summary>
    public List<string> InteractionElfDic { get; } = [];

    /// <summary>Elves that go home, at once or when they have finished what they are doing.</summary>
    public List<string> GoHomeElfDic { get; } = [];

    /// <summary>All elves of each chain.</summary>
    public Dictionary<int, List<ElfInfo>> ElfChainDicts { get; } = [];

    /// <summary>Whether a guide points at a new elf house.</summary>
    public bool isElfHouseGuiding { get; set; }

    /// <summary>Called when the elves were made to match the server's data.</summary>
    public event Action? Reconciled;

    /// <summary>Finds the item in which elves live on the home island. The home sets it.</summary>
    public static Func<ItemCtrl?> PlayerHut { get; set; } = static () => null;

    public override void Init()
    {
        m_Events.Subscribe<WeatherUpdateEventArgs>(OnWeatherUpdate);
        m_Events.Handle<S_INIT_USER_INFO>(_ => RemoveCountedPower());
    }

    public override void Dispose()
    {
        m_Listeners.End();
        m_Events.End();
        base.Dispose();
    }

    /// <summary>Updates an elf with the server's data, or creates it. Null if its kind isn't in the tables.</summary>
    public ElfInfo? AnalysisServerElfData(ELF severElfInfo)
    {
        var elf = GetElf(severElfInfo.ElfId);
        bool? couldMerge = elf?.CanMerge;
        int? strength = elf?.ElfWorkCapacityLeft;
        var change = (From: elf?.ActionStatusValue, To: severElfInfo.Action);
        if (elf != null && change is (ElfAction.Idle, ElfAction.Interacting) or (ElfAction.Interacting, ElfAction.Idle))
        {
            elf.ActionStatusValue = severElfInfo.Action;
            SetInteracting(elf);
            ElfWorkerLimitCheck();
        }

        if (GameEntry.ConfigTable.Tables.DTElfConfig.GetOrDefault(severElfInfo.ConfigId ?? 0) is not { } row)
        {
            Log.Error($"精灵配置表不存在配置id为 {severElfInfo.ConfigId} 的配置信息");
            return null;
        }

        elf ??= new ElfInfo { ElfServerId = severElfInfo.ElfId };
        elf.DRElf = row;
        elf.ElfWorkCapacityLeft = severElfInfo.Capacity ?? 0;
        elf.ActionStatusValue = severElfInfo.Action;
        elf.WorkBuildItemId = severElfInfo.BuildItemId;
        elf.ElfHouseId = severElfInfo.HouseItemId;
        elf.SpawnHomeId = severElfInfo.Home;
        elf.CurLocationId = severElfInfo.Position;
        elf.isFriendElf = MapMgr.Instance.isFriendMap;
        if (elf.isFriendElf)
        {
            elf.ElfDressId = severElfInfo.DressId;
        }

        if (strength is { } before && before != elf.ElfWorkCapacityLeft)
        {
            GameEntry.Event.Fire(this, ElfStrengthUpdateEventArgs.Create(elf, before));
        }

        if (couldMerge == !elf.CanMerge)
        {
            // Only the red dots are updated, so that the open list doesn't move.
            ElfListManager.Instance.UpdateMainRedDot();
        }

        return elf;
    }

    public List<ElfInfo> AnalysisServerElfData(IEnumerable<ELF>? servers) =>
        [.. (servers ?? []).Select(AnalysisServerElfData).OfType<ElfInfo>()];

    public void UpdateELF(ELF server) => AnalysisServerElfData(server);

    /// <summary>
    /// Adds the elves of a map that is being loaded, and the player's order. They are shown later, together with their houses.
    /// </summary>
    public void InitGetElfData(List<ElfInfo> elfs, List<ELF_SORT_LIST> prioritySpawnElfIds)
    {
        foreach (var elf in elfs)
        {
            elf.ElfDressId = UserDataManager.Instance.DicInfo.GetValueOrDefault(elf.ElfServerId, elf.ElfDressId);
            Register(elf);
        }

        SetPriority(prioritySpawnElfIds);
    }

    /// <summary>Makes the elves match the server's data, for cases in which earlier changes may have been lost.</summary>
    internal void Reconcile(IReadOnlyCollection<ELF> servers)
    {
        foreach (string id in m_AllElfDic.Keys.Except(servers.Select(static server => server.ElfId)).ToArray())
        {
            RemoveELF(id);
        }

        foreach (var server in servers)
        {
            if (AnalysisServerElfData(server) is not { } elf)
            {
                continue;
            }

            if (!VerifyElf(elf.ElfServerId))
            {
                elf.Pos = TileMgr.Instance.GetRandomWalkablePos();
                CreateNewElf(elf);
            }
            else if (elf is { IsCommonActionStatus: false, ActionStatusValue: not ElfAction.Interacting })
            {
                // The elf is on a stage or in a house now.
                HideElf(elf.ElfServerId);
            }
        }

        // Elves that have slept enough in the meantime come out.
        TryCreateELf(false);
        Reconciled?.Invoke();
    }

    /// <summary>Adds an elf that the player has got.</summary>
    /// <param name="elfInfo">The elf, with the position at which it appears.</param>
    /// <param name="onComplete">Called when the elf is visible.</param>
    public void CreateNewElf(ElfInfo elfInfo, Action<ElfEntity>? onComplete = null)
    {
        if (elfInfo.DRElf == null)
        {
            Log.Error("传入CreateElf方法里的elfInfo参数的DRElf变量为空");
            return;
        }

        if (VerifyElf(elfInfo.ElfServerId))
        {
            Log.Error("试图添加一个已经存在的精灵数据");
            return;
        }

        Register(elfInfo);
        ThinkingAnalyticsMgr.SetElfNum(m_AllElfDic.Count);
        GameEntry.Event.Fire(this, EggStatusUpdateEventArgs.Create());
        CreateElfEntity(elfInfo.ElfServerId, elfInfo.Pos, onComplete, ElfEntityData.New);
        GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.Have));
        // Its power is added before, when tasks for the power of its kind don't see it yet.
        GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.Power));
    }

    /// <summary>Lets an elf come out of its house.</summary>
    public void CreateElfByHome(ElfInfo elfInfo, Action<ElfEntity?>? onComplete = null)
    {
        if (!VerifyElf(elfInfo.ElfServerId))
        {
            onComplete?.Invoke(null);
            return;
        }

        Log.Info("精灵外出3");
        CreateElfEntity(elfInfo.ElfServerId, elfInfo.Pos, onComplete, ElfEntityData.FromHome);
    }

    /// <summary>Shows an elf near a position.</summary>
    /// <param name="elfServerId">The id of the elf.</param>
    /// <param name="startPos">The position. Elves appear at random distances from it, so that they don't hide each other.</param>
    /// <param name="onShow">Called when the elf is visible.</param>
    /// <param name="creationReason">One of the constants in <see cref="ElfEntityData"/>.</param>
    public void CreateElfEntity(string elfServerId, Vector3 startPos, Action<ElfEntity>? onShow, int creationReason)
    {
        if (GetElf(elfServerId) is not { } elf)
        {
            Log.Error("试图创建一个不存在的精灵");
            return;
        }

        if (m_PlayerElfDic.ContainsKey(elfServerId))
        {
            Log.Error("试图创建一个已经创建的精灵");
            return;
        }

        if (m_PlayerElfPreList.Contains(elfServerId))
        {
            return;
        }

        m_PlayerElfPreList.Add(elfServerId);
        var pos = startPos.ToVector2() + new Vector2(Scatter(), Scatter());
        var (x, y) = GameUtility.FindCoordByTilePos(pos);
        elf.Pos = new Vector3(pos, GameUtility.GetTileV3PosByCoord(x, y, needPrecise: true).Z);
        int id = GameEntry.Entity.GenerateSerialId();
        var data = new ElfEntityData(id, elf.Pos)
        {
            ElfInfo = elf,
            onComplete = onShow,
            CreatReason = creationReason,
            OnShow = OnShowCallback,
        };

        m_ElfEntityDataDic[id] = data;
        GameEntry.Entity.ShowElfEntity(data);

        static float Scatter() => Random.Shared.NextSingle() * 2 * c_MaxScatter - c_MaxScatter;
    }

    /// <summary>Removes an elf that the player no longer has.</summary>
    public void RemoveELF(string elfId)
    {
        if (m_AllElfDic.Remove(elfId, out var elf))
        {
            if (ElfChainDicts.TryGetValue(elf.DRElf.KeyChain, out var chain) && chain.Remove(elf) && chain.Count == 0)
            {
                ElfChainDicts.Remove(elf.DRElf.KeyChain);
            }

            GameEntry.Event.Fire(this, EggStatusUpdateEventArgs.Create());
        }

        HideElf(elfId);
        if (PrioritySpawnElfIds.Remove(elfId))
        {
            PrioritySpawnElfSortDicts.Remove(elfId);
        }
    }

    /// <summary>Removes all elves, because the map is left.</summary>
    public void RemoveAllElf()
    {
        SaveInterruptedWork();
        m_DelayTryCreateELf?.End();
        m_DelayTryCreateELf = null;
        foreach (var data in m_ElfEntityDataDic.Values)
        {
            data.OnShow = null;
            GameEntry.Entity.TryHideEntity(data.Id);
        }

        m_ElfEntityDataDic.Clear();

        AddPowerOfWaitingMerges();

        ElfEntity[] shown = [.. m_PlayerElfDic.Values.Reverse()];
        m_AllElfDic.Clear();
        m_PlayerElfDic.Clear();
        Array.ForEach(shown, static elf => GameEntry.Entity.TryHideEntity(elf));

        InteractionElfDic.Clear();
        GoHomeElfDic.Clear();
        ElfChainDicts.Clear();
        m_ElfGoWorkPreList.Clear();
        m_PlayerElfPreList.Clear();

        m_IsCreateElfEntityComplete = false;
        m_CreateElfEntityCompleteActions.Clear();

        m_AllELfHouseDicts.Clear();
        PrioritySpawnElfIds.Clear();
        PrioritySpawnElfSortDicts.Clear();
    }

    public void SetElfToTravel(string elfId)
    {
        GetElf(elfId)?.ActionStatusValue = ElfAction.Travelling;
        HideElf(elfId);
    }

    /// <summary>Hides an elf, to show it again in other clothes.</summary>
    public void SetElfEntityDelToChangeSkin(string elfId) => HideElf(elfId);

    /// <summary>Lets an elf into the house that it has reached.</summary>
    public void SetElfToBackHome(ElfEntity? elfEntity)
    {
        if (elfEntity?.ElfInfo is not { } elf)
        {
            return;
        }

        if (elf.ElfWorkCapacityLeft == 0)
        {
            NotifyServerElfSleep(elf.ElfServerId);
        }

        RemoveFromVisible(elf.ElfServerId);
        elfEntity.DisappearThroughDoor();
        ElfWorkerLimitCheck();
    }

    public void TryRemovePlayerElfDic(string elfId) => GoHomeElfDic.Remove(elfId);

    public void UpdateElfDress(int dressId, string elfId) => GetElf(elfId)?.ElfDressId = dressId;

    public void ResetElfDress(int dressId, string elfId) => GetElf(elfId)?.ElfDressId = 0;

    public void AddElfHouse(ElfHouseEntity house) => m_AllELfHouseDicts[house.ItemId] = house;

    /// <summary>The elves that were in the house come out where it stood.</summary>
    public void RemoveElfHouse(ElfHouseEntity house, bool isShutdown)
    {
        if (isShutdown || house.Ctrl == null || !m_AllELfHouseDicts.Remove(house.ItemId))
        {
            return;
        }

        foreach (string id in house.ElfHouseAllElfs)
        {
            if (GetElf(id) is { IsCommonActionStatus: true } elf && !m_PlayerElfDic.ContainsKey(id))
            {
                elf.Pos = house.Node.LocalPosition;
                CreateElfByHome(elf);
            }
        }
    }

    public ElfHouseEntity? GetElfHouse(string elfId) => m_AllELfHouseDicts.Values.FirstOrDefault(house => house.CheckElf(elfId));

    /// <summary>The house of the elf, or any other if it has none.</summary>
    public ElfHouseEntity? GetElfHouse(ElfInfo elfInfo) =>
        m_AllELfHouseDicts.GetValueOrDefault(elfInfo.ElfHouseId) ?? GetElfHouse(elfInfo.ElfServerId) ?? GetRandomNormalElfHouseEntity();

    /// <summary>Tells the elves of a house that they live there.</summary>
    public void CheckUpdateElfInfoByElfHouse(ElfHouseEntity house)
    {
        foreach (string id in house.ElfHouseAllElfs)
        {
            GetElf(id)?.ElfHouseId = house.ItemId;
        }
    }

    public ElfInfo? GetElf(string elfId) => m_AllElfDic.GetValueOrDefault(elfId);

    public bool VerifyElf(string elfId) => m_AllElfDic.ContainsKey(elfId);

    public int GetElfsCount(DRElfConfig elf) => m_AllElfDic.Values.Count(each => each.DRElf == elf);

    public int GetElfsCount(Categories category) => m_AllElfDic.Values.Count(each => each.DRElf.Categories.Contains(category));

    public int GetTotalElfsCount() => m_AllElfDic.Count;

    public int GetElfsPower(int configId) => GetElfsList(configId).Sum(static elf => elf.DRElf.Power);

    public int GetElfsPower(Categories category) => GetElfsList(category).Sum(static elf => elf.DRElf.Power);

    public List<ElfInfo> GetElfsList(int configId) => [.. m_AllElfDic.Values.Where(elf => elf.DRElf.ID == configId)];

    public List<ElfInfo> GetElfsList(Categories category) => [.. m_AllElfDic.Values.Where(elf => elf.DRElf.Categories.Contains(category))];

    /// <summary>Null while the elf is in its house, on a journey, or still loading.</summary>
    public ElfEntity? GetElfEntity(string elfId) => m_PlayerElfDic.GetValueOrDefault(elfId);

    private void Register(ElfInfo elf)
    {
        m_AllElfDic.Add(elf.ElfServerId, elf);
        if (!ElfChainDicts.TryGetValue(elf.DRElf.KeyChain, out var chain))
        {
            chain = [];
            ElfChainDicts.Add(elf.DRElf.KeyChain, chain);
        }

        chain.Add(elf);
    }

    private void SetInteracting(ElfInfo elf)
    {
        InteractionElfDic.Remove(elf.ElfServerId);
        if (elf.ActionStatusValue == ElfAction.Interacting)
        {
            InteractionElfDic.Add(elf.ElfServerId);
        }
    }

    private void HideElf(string elfId)
    {
        GetElfEntity(elfId)?.StopInteracting();
        GameEntry.Entity.TryHideEntity(RemoveFromVisible(elfId));
    }

    // Removes a hidden elf from all lists of visible ones.
    private ElfEntity? RemoveFromVisible(string elfId)
    {
        GoHomeElfDic.Remove(elfId);
        InteractionElfDic.Remove(elfId);
        return m_PlayerElfDic.Remove(elfId, out var entity) ? entity : null;
    }

    private void OnShowCallback(ElfEntity entity, Action<ElfEntity>? onComplete)
    {
        var elf = entity.ElfInfo;
        int reason = 0;
        if (m_ElfEntityDataDic.Remove(entity.Id, out var data))
        {
            data.OnShow = null;
            reason = data.CreatReason;
        }

        m_PlayerElfPreList.Remove(elf.ElfServerId);
        if (!VerifyElf(elf.ElfServerId) || elf.ActionStatusValue == ElfAction.Travelling)
        {
            // The elf was removed or sent on a journey while its entity was loading.
            GameEntry.Entity.TryHideEntity(entity);
            return;
        }

        if (!m_PlayerElfDic.TryAdd(elf.ElfServerId, entity))
        {
            Log.Error("重复加载精灵");
        }

        SetInteracting(elf);
        SetCreateElfEntityComplete();
        GameEntry.Event.Fire(this, CreatElfDefEventArgs.Create(entity));
        onComplete?.Invoke(entity);
        if (entity.IsWorking || entity.IsElfWorkState)
        {
            return;
        }

        if (elf.ElfWorkCapacityLeft < 1)
        {
            entity.ToMove_GoHome();
        }
        else if (SelectCollectionManager.Instance.NeedDispatch)
        {
            TrySelectCollectionTargetToWorkByElf(entity);
        }

        if (reason == ElfEntityData.New)
        {
            ElfWorkerLimitCheck();
        }
    }
}
