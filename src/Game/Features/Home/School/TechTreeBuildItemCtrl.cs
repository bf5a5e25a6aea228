using Home;
using HomeBuild;

namespace Vantry.Game;

/// <summary>
/// The school. The price of a technology's next level is paid when its study begins; when the time is over, the player has to confirm the result. Only one
/// technology is studied at a time.
/// </summary>
public sealed class TechTreeBuildItemCtrl(ItemInfo info) : BuildItemCtrl(info)
{
    private const string c_Studying = "Studying";
    private const string c_StudyEnd = "StudyEnd";

    // The materials that any next level takes.
    private readonly HashSet<int> m_TechLvUpMaterialConfigIds = [];
    private bool m_IsOpen;

    public TechTreeBuildingInfo TechTreeInfo => (TechTreeBuildingInfo)BuildInfo;

    /// <summary>The red dot of the school, with a child for each technology that can be studied.</summary>
    public RedDotNode? TechTreeRedDot { get; private set; }
    public RedDotNode? StudyingRedDot { get; private set; }
    public RedDotNode? StudyEndRedDot { get; private set; }

    private static bool IsOwnMap => !MapMgr.Instance.isFriendMap;

    public override void OpenBuildForm() => GameEntry.UI.OpenUIForm(UIFormId.TechTreeForm, this);

    public TechTreeNode? GetTechTreeNode(int techId) => TechTreeInfo.TechTreeNodes.GetValueOrDefault(techId);

    /// <summary>How long the study of a level takes here.</summary>
    public int GetStudySeconds(DRTechTree row) => HomeRules.StudySeconds(row.WaitTime, BuildInfo.Bonuses);

    /// <summary>Starts the study of a level, or confirms a study that is finished.</summary>
    public void Study(int techTreeId)
    {
        if (TechTreeInfo.StudyingTechTreeNode is { } studying && studying.TargetDRTechTree?.ID != techTreeId)
        {
            TipsForm.ShowMessage(Texts.Get("UI/TechDef/Tip/Studying"));
            return;
        }

        GameEntry.Sound.PlayUISound(SoundId.Study);
        BuildingMgr.Instance.Claim<S_HOME_TECH_TREE_STUDY>(
            new C_HOME_TECH_TREE_STUDY { BuildItemId = Info.ItemId, TechTreeId = techTreeId },
            BuildingMgr.Instance.OnHOME_TECH_TREE_STUDY
        );
    }

    /// <summary>Handles the server's answer. The record is already updated.</summary>
    /// <param name="study">The study that has begun; null if a level was reached.</param>
    public void OnStudy(int techTreeId, WAIT_UNLOCK_TECH_TREE_DATA? study)
    {
        if (GameEntry.ConfigTable.Tables.DTTechTree.GetOrDefault(techTreeId) is not { } row || GetTechTreeNode(row.TechID) is not { } node)
        {
            return;
        }

        if (study == null)
        {
            RefreshTechLvUpMaterialConfigId();
        }

        GameEntry.Sound.PlayUISound(study == null ? SoundId.StudyDone : SoundId.Study);
        TipsForm.ShowMessage(Texts.Get(study == null ? "UI/TechDef/Tip/LevelUp" : "UI/TechDef/Tip/Start", node.TechDef.Name, row.Level));
        RefreshStudyRedDot();
        RefreshTechTreeRedDot();
        GameEntry.Event.Fire(this, TechTreeUpdateEventArgs.Create(node));
    }

    public override void SetBuildInfo(BuildingInfo info)
    {
        TechTreeInfo.StopMonitoring();
        base.SetBuildInfo(info);
        RefreshTechLvUpMaterialConfigId();
        RefreshStudyRedDot();
        if (m_IsOpen)
        {
            CheckAndMonitorUnlock();
        }

        foreach (var node in TechTreeInfo.TechTreeNodes.Values)
        {
            GameEntry.Event.Fire(this, TechTreeUpdateEventArgs.Create(node));
        }
    }

    public override void OnRestorationBuild()
    {
        if (Info.BuildInfoJson != "")
        {
            TechTreeInfo.UpdateInfo(TECH_TREE_INFO.Parser.ParseJson(Info.BuildInfoJson));
        }

        base.OnRestorationBuild();
        Open();
    }

    public void RefreshTechTreeRedDot()
    {
        foreach (var node in TechTreeInfo.TechTreeNodes.Values)
        {
            RefreshTechTreeRedDot(node);
        }
    }

    public void RefreshStudyRedDot()
    {
        var studying = TechTreeInfo.StudyingTechTreeNode;
        StudyingRedDot?.ChangeValue(studying is { IsStudyEnd: false } ? 1 : 0);
        StudyEndRedDot?.ChangeValue(studying is { IsStudyEnd: true } ? 1 : 0);
        BuildEntity?.RefreshBuildEntityUI();
    }

    public void RefreshTechLvUpMaterialConfigId()
    {
        m_TechLvUpMaterialConfigIds.Clear();
        m_TechLvUpMaterialConfigIds.UnionWith(
            TechTreeInfo
                .TechTreeNodes.Values.SelectMany(static node => node.TargetDRTechTree?.LvUpItem ?? [])
                .Select(static item => item.ID)
        );
    }

    protected override void Init(bool notNew)
    {
        base.Init(notNew);
        if (!IsOwnMap)
        {
            return;
        }

        NeedUpdate = true;
        RefreshTechLvUpMaterialConfigId();
        if (!Info.IsBuildingToBeRepaired)
        {
            Open();
        }
    }

    protected override void Clear()
    {
        if (m_IsOpen)
        {
            FunctionUnlockMgr.Instance.LockFunction(GameFunctionType.TechTree);
            TechTreeInfo.StopMonitoring();
        }

        // The street's buttons go on listening to it.
        TechTreeRedDot?.ResetValue();
        m_IsOpen = false;
        TechTreeRedDot = null;
        StudyingRedDot = null;
        StudyEndRedDot = null;
        m_TechLvUpMaterialConfigIds.Clear();
        base.Clear();
    }

    protected override void InitRedDot()
    {
        base.InitRedDot();
        if (IsOwnMap)
        {
            TechTreeRedDot = GameEntry.RedDot.GetOrAddNode(nameof(GameFunctionType.TechTree));
            StudyingRedDot = RedDot!.GetOrAddChild(c_Studying);
            StudyEndRedDot = RedDot.GetOrAddChild(c_StudyEnd);
            RefreshStudyRedDot();
        }
    }

    protected override void BuildUpdate(int now)
    {
        base.BuildUpdate(now);
        if (TechTreeInfo.StudyingTechTreeNode is { IsStudying: true } node && now >= node.StudyEndTime)
        {
            node.IsStudyEnd = true;
            GameEntry.Event.Fire(this, TechTreeUpdateEventArgs.Create(node));
            RefreshStudyRedDot();
        }
    }

    // Called once the school is repaired and can be used.
    private void Open()
    {
        m_IsOpen = true;
        FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.TechTree);
        WhileUp.Subscribe<GameResourceUpdateEventArgs>(OnGameResourceUpdate);
        WhileUp.Subscribe<TechTreeNodeMeetLvUpConditionEventArgs>(e => RefreshTechTreeRedDot(e.TechTreeNode!));
        CheckAndMonitorUnlock();
    }

    private void CheckAndMonitorUnlock()
    {
        foreach (var node in TechTreeInfo.TechTreeNodes.Values)
        {
            node.CheckAndMonitorUnlock();
        }

        RefreshTechTreeRedDot();
    }

    private void RefreshTechTreeRedDot(TechTreeNode node) =>
        TechTreeRedDot
            ?.GetOrAddChild($"{node.TechDef.TechID}")
            .ChangeValue(!Info.IsBuildingToBeRepaired && TechTreeInfo.StudyingTechTreeNode == null && node.CanLevelUp ? 1 : 0);

    private void OnGameResourceUpdate(GameResourceUpdateEventArgs e)
    {
        if (m_TechLvUpMaterialConfigIds.Contains(e.ConfigId))
        {
            RefreshTechTreeRedDot();
        }
    }
}
