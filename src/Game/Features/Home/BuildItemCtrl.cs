using HomeBuild;

namespace Vantry.Game;

/// <summary>
/// Manages a building of Cloudrow: its level, its repair, the elf that works there, and its red dots. To add a new facility:
/// <list type="number">
/// <item>Its record derives from <see cref="BuildingInfo"/>, and changes only by the server's answers.</item>
/// <item>Its controller derives from this: <c>OpenBuildForm</c> handles taps, <c>BuildUpdate</c> runs each second. A <see cref="BuildItemEntity"/> shows it,
/// and <see cref="BuildKind"/> lists these three classes for its <c>BuildType</c>.</item>
/// <item>It sends requests with <c>BuildingMgr.Instance.Claim</c>. A file of <see cref="BuildingMgr"/> passes the answers to record and controller.</item>
/// <item>Its form derives from <see cref="BuildForm"/>.</item>
/// <item>On the server a <c>Facility</c> describes its houses and answers its requests. Rules that both sides use stand in <c>HomeRules</c>.</item>
/// </list>
/// </summary>
public partial class BuildItemCtrl : MockItemCtrl
{
    private const int c_NotChecked = -1;
    private const string c_LevelUp = "LevelUp";
    private const string c_WorkInBuildElf = "WorkInBuildElf";

    // One bit for each missing material, in the order of the row, and the next higher bit for missing currency.
    private int m_IsMeetLevelUpMaterialAndCurrency = c_NotChecked;
    private bool m_IsMeetLevelUpCondition;

    // Ends when the building gets its next level.
    private readonly Scope m_WhileAtLevel = new("Level");

    public BuildItemCtrl(ItemInfo info)
        : base(info)
    {
        var buildings = BuildingMgr.Instance;
        var known = MapMgr.Instance.isFriendMap ? buildings.GetFirendBuildingInfo(info.ItemId) : buildings.GetBuildingInfo(info.ItemId);
        BuildInfo = known ?? buildings.AddBuildingInfo(info);
    }

    /// <summary>Ends when the building leaves the map.</summary>
    protected Scope WhileUp { get; } = new("Building");

    public BuildingInfo BuildInfo { get; private set; }
    public DRBuildDef BuildDef => BuildInfo.BuildDef;
    public BuildItemEntity? BuildEntity { get; private set; }
    public RedDotNode? RedDot { get; private set; }

    /// <summary>The elf that works in the building; null if nobody does.</summary>
    public ElfInfo? WorkInBuildElfInfo { get; private set; }

    /// <summary>Whether a request to repair the building is on its way.</summary>
    public bool IsBuildRestoring { get; private set; }

    /// <summary>Whether something is being made in the building.</summary>
    public bool IsBuildWorking { get; protected set; }

    /// <summary>Whether the building has no next level.</summary>
    public bool CantLevelUpBuild => BuildInfo.DRBuildLevel == null || BuildInfo.Level >= BuildDef.MaxLevel;
    public bool CanLevelUp => !CantLevelUpBuild && m_IsMeetLevelUpCondition && m_IsMeetLevelUpMaterialAndCurrency == 0;

    public static BuildItemCtrl Create(ItemInfo info) => BuildKind.Of(info).Ctrl(info);

    /// <summary>Called when the server has sent the building's data again.</summary>
    public virtual void SetBuildInfo(BuildingInfo info)
    {
        bool hasSameLevel = info.Level == BuildInfo.Level;
        string? formerWorkerId = WorkInBuildElfInfo?.ElfServerId;
        BuildInfo = info;
        RefreshWorkInBuildElfInfo();
        RefreshLevelUp();
        if (WorkInBuildElfInfo?.ElfServerId != formerWorkerId)
        {
            RefreshWorkInBuildElfRedDot();
            GameEntry.Event.Fire(this, BuildWorkElfUpdateEventArgs.Create(this));
        }

        if (!hasSameLevel)
        {
            GameEntry.Event.Fire(this, BuildLevelUpdateEventArgs.Create(this));
        }
    }

    /// <summary>Opens the building's form after a tap, or the repair form if the building is a ruin.</summary>
    public virtual void OpenBuildForm() { }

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

    /// <summary>Runs once a second for facilities that set <see cref="ItemCtrl.NeedUpdate"/>, but not while the building is a ruin.</summary>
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
                new C_HOME_BUILD_UP_LEVEL { ItemId = Info.ItemId },
                BuildingMgr.Instance.OnHOME_BUILD_UP_LEVEL
            );
        }
    }

    /// <summary>Called after a level-up. The building's record already has the new level.</summary>
    public virtual void OnBuildLevelUp(int level) => RefreshLevelUp();

    /// <summary>Asks the server to repair the building.</summary>
    public void RestorationBuild()
    {
        if (IsBuildRestoring)
        {
            Log.Error("建筑修复中，请勿重复点击");
            return;
        }

        if (!Info.IsBuildingToBeRepaired)
        {
            Log.Error($"建筑 {Info} 不需要修复");
            return;
        }

        IsBuildRestoring = BuildingMgr.Instance.Claim<S_HOME_BUILD_MAKE>(
            new C_HOME_BUILD_MAKE { BuildItemId = Info.ItemId },
            BuildingMgr.Instance.OnHOME_BUILD_MAKE,
            () => IsBuildRestoring = false
        );
    }

    /// <summary>Assigns an elf to the building; an empty id removes the one that works there.</summary>
    public void ChangeWorkElf(string elfId) =>
        BuildingMgr.Instance.Claim<S_HOME_BUILD_SET_ELF>(
            new C_HOME_BUILD_SET_ELF { BuildItemId = Info.ItemId, ElfId = elfId },
            BuildingMgr.Instance.OnHOME_BUILD_SET_ELF
        );

    /// <summary>Called when another elf works in the building. The record already names it.</summary>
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

    /// <summary>Shows the red dot if the building has no worker and an idle elf could work there.</summary>
    public void RefreshWorkInBuildElfRedDot() =>
        RedDot
            ?.GetOrAddChild(c_WorkInBuildElf)
            .ChangeValue(!MapMgr.Instance.isFriendMap && BuildInfo.WorkInBuildElfId == "" && BuildDef.WorkElf.Exists(HasIdleElf) ? 1 : 0);

    public virtual void RefreshLevelUpRedDot() =>
        RedDot?.GetOrAddChild(c_LevelUp).ChangeValue(CanLevelUp && !MapMgr.Instance.isFriendMap ? 1 : 0);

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
        m_WhileAtLevel.End();
        WhileUp.End();
        BuildingMgr.Instance.RemoveBuild(this);
        if (RedDot != null)
        {
            GameEntry.RedDot.RemoveNode(RedDot.RelativePath);
        }

        RedDot = null;
        WorkInBuildElfInfo = null;
        BuildEntity = null;
        IsBuildRestoring = false;
        IsBuildWorking = false;
        base.Clear();
    }

    protected virtual void BuildUpdate(int now) { }

    protected virtual void InitRedDot()
    {
        RedDot = GameEntry.RedDot.GetOrAddNode($"BuildItem.{BuildDef.BuildID}");
        RefreshWorkInBuildElfRedDot();
    }

    private bool HasIdleElf(int chain) =>
        ConfigDataManager.Instance.ChainElfDefDicts.GetValueOrDefault(chain) is { } kinds
        && kinds.Exists(kind =>
            kind.WorkPlace == BuildDef.BuildID && ElfMgr.Instance.GetElfsList(kind.ID).Exists(static elf => elf.IsCommonActionStatus)
        );
}
