namespace Vantry.Game;

/// <summary>A building site. When elves have finished their work, the building replaces it.</summary>
public sealed class ConstructionSiteEntity : MergeItemEntity
{
    /// <summary>The seconds for which the meter stays visible after a change.</summary>
    public const float UIProgressMeterCommonEntityDelayHideTime = 3;

    private readonly EntityWidget<UIProgressMeterCommonEntity> m_UIProgressMeterCommon = new();

    public DRItemDef? PostConstructionItemDef { get; private set; }
    public int CurrBuildValue { get; private set; }

    private int BuildValueNeeded => PostConstructionItemDef?.BuildValueNeeded ?? 0;

    public override void UpdateInfo(bool isInit)
    {
        CurrBuildValue = Info.ConstructionSiteCurrBuildValue;
        PostConstructionItemDef = GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(Info.ConstructionSitePostConstructionItemConfigId);
        if (!isInit)
        {
            UpdateBuildValueUI(CurrBuildValue, onlyResetDelay: false);
        }

        base.UpdateInfo(isInit);
    }

    /// <param name="currentBuildValue">How much has been built.</param>
    /// <param name="onlyResetDelay">Whether the meter only stays visible for longer, because work goes on.</param>
    public void UpdateBuildValueUI(int currentBuildValue, bool onlyResetDelay)
    {
        if (BuildValueNeeded < 2 || m_UIProgressMeterCommon.IsLoading)
        {
            return;
        }

        if (m_UIProgressMeterCommon.Entity is { } meter)
        {
            meter.UpdateDelayHide();
            if (!onlyResetDelay)
            {
                meter.UpdateUIProgress_Value(currentBuildValue, BuildValueNeeded);
            }

            return;
        }

        var offset = GameUtility.GetEntityUIPosOffset(AnimComponent.AnimTarget, 0.5f, 1) + new Vector2(0, 1);
        m_UIProgressMeterCommon.Show(
            "EntityUI/UIProgressMeter_Common",
            id => new UIProgressMeterCommonEntityData(id, Node.LocalPosition, offset, SortingLayers.ItemAndElf, 8)
            {
                UIProgressMeterType = UIProgressMeterType.Building,
                NeedDelayHide = true,
                DelayHideTime = UIProgressMeterCommonEntityDelayHideTime,
                OnShow = shown => shown.UpdateUIProgress_Value(CurrBuildValue, BuildValueNeeded),
            }
        );
    }

    public override void JudgeAndShowSelectedUI(bool IsDelayHide)
    {
        UpdateBuildValueUI(CurrBuildValue, onlyResetDelay: false);
        base.JudgeAndShowSelectedUI(IsDelayHide);
    }

    public override void SetLoaclPos(Vector3 pos)
    {
        base.SetLoaclPos(pos);
        m_UIProgressMeterCommon.Entity?.UpdatePos(pos);
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        m_UIProgressMeterCommon.Hide(isShutdown);
        base.OnHide(isShutdown, userData);
    }
}
