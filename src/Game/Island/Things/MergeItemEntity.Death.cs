namespace Vantry.Game;

// An item on dead land, which is grey and can't be used until the land is healed.
public partial class MergeItemEntity
{
    private const float c_MeterHeight = 1.2f;
    private const float c_RefreshedMeterHeight = 1.4f;

    private FilledWithDeath_Component? m_DeathComponent;

    public bool Dead => m_DeathComponent != null;

    public void TryAddDeathComponent()
    {
        if (m_DeathComponent != null || Ctrl?.MetaTile is not { } metaTile)
        {
            return;
        }

        int currHP = metaTile.GetTotalCurrDeathHP();
        if (currHP > 0)
        {
            m_DeathComponent = FilledWithDeath_Component.Create(this, currHP, metaTile.GetTotalMaxDeathHP(), isNeedSetAlignVisuals: true);
            Info.SetDead(true);
            m_Look.Refresh(Info);
        }
    }

    public void TryRemoveDeathComponent()
    {
        m_DeathComponent?.Release();
        m_DeathComponent = null;
    }

    public void ShowDeadProgressMeter() => m_DeathComponent?.ShowDeadProgressMeter(OffsetAbove(c_MeterHeight));

    /// <param name="onRefreshComplete">Called when the player has seen that the land is healed.</param>
    public void RefreshDeadProgressMeter(Action onRefreshComplete)
    {
        if (m_DeathComponent == null)
        {
            Log.Error($"{this} 不在死地上");
            return;
        }

        if (Ctrl?.MetaTile is not { } metaTile)
        {
            Log.Error($"{this} 未占用地块");
            return;
        }

        int displayedHP = metaTile.GetTotalDisplayedCurrDeathHP();
        if (displayedHP < m_DeathComponent.DisplayedCurrHP)
        {
            m_DeathComponent.SetDisplayedCurrHPAndRefreshProgressMeter(
                displayedHP,
                OffsetAbove(c_RefreshedMeterHeight),
                displayedHP <= 0 ? onRefreshComplete : null
            );
        }
    }

    /// <summary>Heals the item and the land below it at once.</summary>
    public void ImmediateHealingDeath()
    {
        if (!Dead)
        {
            return;
        }

        Ctrl.MetaTile?.ImmediateHealingDeath();
        TryRemoveDeathComponent();
        Ctrl.Revive();
        UpdateClickGenerationInfo();
        UIPromptAfterCreationOrUnlocking();
        if (ItemDef.IsCommonEgg)
        {
            GameEntry.Event.Fire(this, EggStatusUpdateEventArgs.Create());
        }

        GameEntry.Event.Fire(this, GameResourceUpdateEventArgs.Create(ItemDef.ID, GameResourceMgr.GetResourceNum(ItemDef.ID)));
        ShowMountEffect();
        m_Look.Refresh(Info);
    }
}
