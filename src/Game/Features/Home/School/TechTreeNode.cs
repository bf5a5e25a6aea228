namespace Vantry.Game;

/// <summary>A technology, which is studied level by level.</summary>
public sealed class TechTreeNode
{
    private int m_LvUpConditionListenerId;

    public TechTreeNode(DRTechDef techDef, DRTechTree? current)
    {
        TechDef = techDef;
        CurrDRTechTree = current;
        TargetDRTechTree = GetNextLevel();
        IsMeetLvUpCondition = TargetDRTechTree?.UnlockCondition is not { Count: > 0 };
    }

    public DRTechDef TechDef { get; }

    /// <summary>The row of the current level; null at the beginning.</summary>
    public DRTechTree? CurrDRTechTree { get; private set; }

    /// <summary>The row of the next level; null if there is none.</summary>
    public DRTechTree? TargetDRTechTree { get; private set; }
    public bool IsMeetLvUpCondition { get; private set; }
    public int StudyStartTime { get; private set; }
    public int StudyWaitTime { get; private set; }

    /// <summary>Whether the study is finished and only has to be confirmed.</summary>
    public bool IsStudyEnd { get; set; }

    public int Level => CurrDRTechTree?.Level ?? 0;
    public int StudyEndTime => StudyStartTime + StudyWaitTime;
    public bool IsStudying => StudyEndTime >= 1 && !IsStudyEnd;

    public bool CanLevelUp =>
        IsMeetLvUpCondition
        && TargetDRTechTree != null
        && StudyEndTime < 1
        && GameResourceMgr.SatisfyResourceNum(TargetDRTechTree.LvUpItem);

    public void UpdateInfo(DRTechTree? row)
    {
        if (row != null && (row.TechID != TechDef.TechID || row.Level <= Level))
        {
            Log.Error("TechTreeNode.UpdateInfo方法报错，传入的drTechTree不正确");
            return;
        }

        CurrDRTechTree = row;
        TargetDRTechTree = GetNextLevel();
        CheckAndMonitorUnlock();
        GameEntry.Event.Fire(this, TechTreeUpdateEventArgs.Create(this));
    }

    public void StartStudy(int startTime, int waitTime)
    {
        StudyStartTime = startTime;
        StudyWaitTime = waitTime;
        IsStudyEnd = TimeUtility.GetClientEpochTimestamp() >= StudyEndTime;
    }

    public void CompleteStudy(DRTechTree row)
    {
        IsStudyEnd = false;
        StudyStartTime = 0;
        StudyWaitTime = 0;
        UpdateInfo(row);
    }

    /// <summary>Checks the conditions of the next level, and watches them if they aren't met.</summary>
    public void CheckAndMonitorUnlock()
    {
        StopMonitoring();
        var conditions = TargetDRTechTree?.UnlockCondition;
        IsMeetLvUpCondition = conditions is not { Count: > 0 } || ConditionMgr.Instance.IsMeetCondition(conditions);
        if (!IsMeetLvUpCondition)
        {
            m_LvUpConditionListenerId = ConditionMgr.Instance.AddListener(conditions, OnConditionMeet);
        }
    }

    public void StopMonitoring()
    {
        ConditionMgr.Instance.RemoveListener(m_LvUpConditionListenerId);
        m_LvUpConditionListenerId = 0;
    }

    private void OnConditionMeet()
    {
        IsMeetLvUpCondition = true;
        m_LvUpConditionListenerId = 0;
        GameEntry.Event.Fire(this, TechTreeNodeMeetLvUpConditionEventArgs.Create(this));
    }

    private DRTechTree? GetNextLevel() =>
        Level < TechDef.MaxLevel ? GameEntry.ConfigTable.Tables.DTTechTree.Get(TechDef.TechID, Level + 1) : null;
}
