namespace Vantry.Game;

// Tracks whether the building can have its next level, updated by events so that the materials needn't be counted again each time.
public partial class BuildItemCtrl
{
    private void RefreshLevelUp()
    {
        m_WhileAtLevel.Restart();
        m_IsMeetLevelUpCondition = false;
        m_IsMeetLevelUpMaterialAndCurrency = c_NotChecked;
        if (!CantLevelUpBuild && !MapMgr.Instance.isFriendMap)
        {
            TryAddBuildLevelUpConditionListener();
            CheckLevelUpMaterialAndCurrency();
            m_WhileAtLevel.Subscribe<GameResourceUpdateEventArgs>(OnGameResourceUpdate);
        }

        RefreshLevelUpRedDot();
    }

    private void TryAddBuildLevelUpConditionListener()
    {
        var conditions = BuildInfo.DRBuildLevel!.LvUpCondition;
        m_IsMeetLevelUpCondition = ConditionMgr.Instance.IsMeetCondition(conditions);
        if (!m_IsMeetLevelUpCondition)
        {
            int id = ConditionMgr.Instance.AddListener(conditions, OnBuildLevelUpConditionMeet);
            m_WhileAtLevel.OnEnd(() => ConditionMgr.Instance.RemoveListener(id));
        }
    }

    private void OnBuildLevelUpConditionMeet()
    {
        m_IsMeetLevelUpCondition = true;
        RefreshLevelUpRedDot();
    }

    private void CheckLevelUpMaterialAndCurrency()
    {
        var row = BuildInfo.DRBuildLevel!;
        m_IsMeetLevelUpMaterialAndCurrency = 0;
        for (int i = 0; i < row.ConsumedItem.Count; i++)
        {
            SetMissing(i, !GameResourceMgr.SatisfyResourceNum(row.ConsumedItem[i]));
        }

        SetMissing(row.ConsumedItem.Count, !GameResourceMgr.SatisfyResourceNum(row.ConsumedCurrency));
    }

    private void OnGameResourceUpdate(GameResourceUpdateEventArgs e)
    {
        if (BuildInfo.DRBuildLevel is not { } row)
        {
            return;
        }

        int place = row.ConsumedItem.FindIndex(item => item.ID == e.ConfigId);
        if (place >= 0)
        {
            SetMissing(place, e.Num < row.ConsumedItem[place].Num);
            RefreshLevelUpRedDot();
        }

        if (row.ConsumedCurrency?.ID == e.ConfigId)
        {
            SetMissing(row.ConsumedItem.Count, e.Num < row.ConsumedCurrency.Num);
            RefreshLevelUpRedDot();
        }
    }

    private void SetMissing(int place, bool isMissing) =>
        m_IsMeetLevelUpMaterialAndCurrency = isMissing
            ? m_IsMeetLevelUpMaterialAndCurrency | 1 << place
            : m_IsMeetLevelUpMaterialAndCurrency & ~(1 << place);
}
