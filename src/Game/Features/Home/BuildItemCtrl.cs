using HomeBuild;

namespace Vantry.Game;

/// <summary>
/// Looks after a building of Cloudrow: its level, its repair, who works there, and the marks that tell of all that. To build a new facility:
/// <list type="number">
/// <item>What is remembered of it derives from <see cref="BuildingInfo"/>, and changes only by the server's answers.</item>
/// <item>Its controller derives from this: <c>OpenBuildForm</c> answers a tap, <c>BuildUpdate</c> a second gone by. A <see cref="BuildItemEntity"/> shows it,
/// and <see cref="BuildKind"/> names the three for its <c>BuildType</c>.</item>
/// <item>It asks with <c>BuildingMgr.Instance.Claim</c>. A file of <see cref="BuildingMgr"/> takes the answers: first the record, then the controller.</item>
/// <item>Its form derives from <see cref="BuildForm"/>.</item>
/// <item>On the server a <c>Facility</c> describes its houses and answers its requests. What both sides reckon with stands in <c>HomeRules</c>.</item>
/// </list>
/// </summary>
public partial class BuildItemCtrl : MockItemCtrl
{
    private const int c_Fresh = -1;
    private const string c_LevelUp = "LevelUp", c_WorkInBuildElf = "WorkInBuildElf";

    // A bit for each material that is missing, in the order of the row, and one above them for the currency.
    private int m_IsMeetLevelUpMaterialAndCurrency = c_Fresh;
    private int m_LevelUpConditionListenerId;
    private bool m_IsMeetLevelUpCondition, m_IsListening;

    public BuildItemCtrl(ItemInfo info) : base(info) =>
        BuildInfo = (MapMgr.Instance.isFriendMap ? BuildingMgr.Instance.GetFirendBuildingInfo(info.ItemId) : BuildingMgr.Instance.GetBuildingInfo(info.ItemId))
            ?? BuildingMgr.Instance.AddBuildingInfo(info);

    public BuildingInfo BuildInfo { get; private set; }
    public DRBuildDef BuildDef => BuildInfo.BuildDef;
    public BuildItemEntity? BuildEntity { get; private set; }
    public RedDotNode? RedDot { get; private set; }

    /// <summary>None when nobody works there.</summary>
    public ElfInfo? WorkInBuildElfInfo { get; private set; }

    /// <summary>The server is asked to repair it.</summary>
    public bool IsBuildRestoring { get; private set; }

    /// <summary>Something is being made there.</summary>
    public bool IsBuildWorking { get; protected set; }

    /// <summary>There is no next level.</summary>
    public bool CantLevelUpBuild => BuildInfo.DRBuildLevel == null || BuildInfo.Level >= BuildDef.MaxLevel;
    public bool CanLevelUp => !CantLevelUpBuild && m_IsMeetLevelUpCondition && m_IsMeetLevelUpMaterialAndCurrency == 0;

    public static BuildItemCtrl Create(ItemInfo info) => BuildKind.Of(info).Ctrl(info);

    /// <summary>The server has told of it anew.</summary>
    public virtual void SetBuildInfo(BuildingInfo info)
    {
        bool isAsBefore = info.Level == BuildInfo.Level;
        BuildInfo = info;
        RefreshWorkInBuildElfInfo();
        RefreshLevelUp();
        if (!isAsBefore)
        {
            GameEntry.Event.Fire(this, BuildLevelUpdateEventArgs.Create(this));
        }
    }

    /// <summary>A tap on it. A ruin opens the form for its repair instead.</summary>
    public virtual void OpenBuildForm()
    {
    }

    public override Type GetEntityType() => BuildKind.Of(Info).Entity;

    protected override string TemplateName => $"BuildItem/{BuildDef.BuildID}{(Info.IsBuildingToBeRepaired ? "/ruin" : "")}";

    public override void SetEntity(BoardItemEntity? entity)
    {
        BuildEntity = entity as BuildItemEntity;
        base.SetEntity(entity);
    }

    public override void HideEntity()
    {
        BuildEntity = null;
        base.HideEntity();
    }

    /// <summary>Once a second for facilities that set <see cref="ItemCtrl.NeedUpdate"/>; never in a ruin.</summary>
    public sealed override void Update(int now)
    {
        if (!Info.IsBuildingToBeRepaired)
        {
            base.Update(now);
            BuildUpdate(now);
        }
    }

    public void BuildLevelUp()
    {
        if (CanLevelUp)
        {
            BuildingMgr.Instance.Claim<S_HOME_BUILD_UP_LEVEL>(
                new C_HOME_BUILD_UP_LEVEL { ItemId = Info.ItemId }, BuildingMgr.Instance.OnHOME_BUILD_UP_LEVEL);
        }
    }

    /// <summary>Its record has the new level already.</summary>
    public virtual void OnBuildLevelUp(int level) => RefreshLevelUp();

    /// <summary>Asks the server to repair it.</summary>
    public void RestorationBuild()
    {
        if (IsBuildRestoring || !Info.IsBuildingToBeRepaired)
        {
            Log.Error(IsBuildRestoring ? "建筑修复中，请勿重复点击" : $"建筑 {Info} 不需要修复");
            return;
        }
        IsBuildRestoring = BuildingMgr.Instance.Claim<S_HOME_BUILD_MAKE>(new C_HOME_BUILD_MAKE { BuildItemId = Info.ItemId },
            BuildingMgr.Instance.OnHOME_BUILD_MAKE, () => IsBuildRestoring = false);
    }

    /// <summary>Puts an elf to work there; none with an empty id.</summary>
    public void ChangeWorkElf(string elfId) => BuildingMgr.Instance.Claim<S_HOME_BUILD_SET_ELF>(
        new C_HOME_BUILD_SET_ELF { BuildItemId = Info.ItemId, ElfId = elfId },
        BuildingMgr.Instance.OnHOME_BUILD_SET_ELF);

    /// <summary>Its record knows the new elf already.</summary>
    public virtual void OnChangeWorkElf(S_HOME_BUILD_SET_ELF reply)
    {
        RefreshWorkInBuildElfInfo();
        RefreshWorkInBuildElfRedDot();
        GameEntry.Event.Fire(this, BuildWorkElfUpdateEventArgs.Create(this));
    }

    public void RefreshWorkInBuildElfInfo()
    {
        WorkInBuildElfInfo = BuildInfo.WorkInBuildElfId == "" ? null : ElfMgr.Instance.GetElf(BuildInfo.WorkInBuildElfId);
        BuildEntity?.RefreshWorkElf();
    }

    /// <summary>Somebody idle could work there.</summary>
    public void RefreshWorkInBuildElfRedDot() => RedDot?.GetOrAddChild(c_WorkInBuildElf).ChangeValue(
        !MapMgr.Instance.isFriendMap && BuildInfo.WorkInBuildElfId == "" && BuildDef.WorkElf.Exists(HasIdleElf) ? 1 : 0);

    public void RefreshLevelUpRedDot() => RedDot?.GetOrAddChild(c_LevelUp).ChangeValue(CanLevelUp && !MapMgr.Instance.isFriendMap ? 1 : 0);

    protected override void Init(bool notNew)
    {
        base.Init(notNew);
        BuildingMgr.Instance.OnCreateBuild(this);
        RefreshWorkInBuildElfInfo();
        InitRedDot();
        RefreshLevelUp();
    }

    protected override void Clear()
    {
        StopListening();
        BuildingMgr.Instance.RemoveBuild(this);
        if (RedDot != null)
        {
            GameEntry.RedDot.RemoveNode(RedDot.RelativePath);
        }
        (RedDot, WorkInBuildElfInfo, BuildEntity, IsBuildRestoring, IsBuildWorking) = (null, null, null, false, false);
        base.Clear();
    }

    protected virtual void BuildUpdate(int now)
    {
    }

    protected virtual void InitRedDot()
    {
        RedDot = GameEntry.RedDot.GetOrAddNode($"BuildItem.{BuildDef.BuildID}");
        RefreshWorkInBuildElfRedDot();
    }

    private bool HasIdleElf(int chain) => ConfigDataManager.Instance.ChainElfDefDicts.GetValueOrDefault(chain) is { } elves
        && elves.Exists(elf => elf.WorkPlace == BuildDef.BuildID && ElfMgr.Instance.GetElfsList(elf.ID).Exists(static each => each.IsCommonActionStatus));
}
