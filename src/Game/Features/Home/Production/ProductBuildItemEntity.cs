namespace Vantry.Game;

/// <summary>A house where things are made: what is ready floats over it, and it dozes while there is nothing to do.</summary>
public sealed class ProductBuildItemEntity : BuildItemEntity
{
    private const int c_Reaped = 24003, c_MostDrops = 5;
    private const float c_BetweenDrops = 0.1f, c_BubbleHeight = 0.6f;

    private readonly EntityWidget<UIProductBubbleTipEntity> m_UIProductBubbleTip = new();
    private int m_BuildIdleEffectEntityId;

    public ProductBuildItemCtrl ProductBuild => (ProductBuildItemCtrl)Ctrl;

    /// <summary>None while nothing is ready.</summary>
    public UIProductBubbleTipEntity? ProductBubble => m_UIProductBubbleTip.Entity;

    /// <summary>Shows what is ready, each thing once.</summary>
    public void RefreshProductBubbleUI()
    {
        if (MapMgr.Instance.isFriendMap || BuildingMgr.Instance.IsProhibitShowAllBuildEntityUI || Info.IsBuildingToBeRepaired)
        {
            return;
        }
        int[] ready = [.. ProductBuild.ProductInfo.ProductQueue.Values.Where(static batch => batch.IsComplete).Select(static batch => batch.ConfigId).Distinct()];
        if (ready.Length == 0)
        {
            HideProductBubbleUI(false);
        }
        else if (ProductBubble is { } bubble)
        {
            bubble.RefreshItem(ready, OnBubbleClick);
        }
        else if (ProductBuild.MetaTile is { } place)
        {
            var above = new Vector2(0, (place.TopPoint.Y - place.Center.Y) * c_BubbleHeight);
            m_UIProductBubbleTip.Show("EntityUI/UIProductBubbleTip", id => new UIProductBubbleTipEntityData(id, Node.Position, above, SortingGroup.Layer, 9)
            {
                ConfigIds = ready, OnBubbleClick = OnBubbleClick
            });
        }
    }

    public void HideProductBubbleUI(bool isShutdown) => m_UIProductBubbleTip.Hide(isShutdown);

    public override void RefreshBuildEntityUI()
    {
        base.RefreshBuildEntityUI();
        RefreshProductBubbleUI();
    }

    public override void HideBuildEntityUI(bool isShutdown)
    {
        base.HideBuildEntityUI(isShutdown);
        HideProductBubbleUI(isShutdown);
    }

    public override void UpdateWorkStatus()
    {
        if (Info.IsBuildingToBeRepaired)
        {
            return;
        }
        base.UpdateWorkStatus();
        if (ProductBuild.IsBuildWorking)
        {
            HideIdleEffect(false);
        }
        else if (m_BuildIdleEffectEntityId == 0)
        {
            m_BuildIdleEffectEntityId = GameEntry.Entity.GenerateSerialId();
            GameEntry.Entity.ShowEntity<EffectEntity>("Effect/MockBuildIdleEff", "Effect", 100, new EffectEntityData(m_BuildIdleEffectEntityId, Node.Position)
            {
                IsNotChangeSortingLayer = true, ExistenceTime = 0, OnShow = OnShowIdleEffect
            });
        }
    }

    protected override void OnItemInit(ItemEntityData data)
    {
        base.OnItemInit(data);
        UpdateWorkStatus();
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        HideIdleEffect(isShutdown);
        base.OnHide(isShutdown, userData);
    }

    private void OnShowIdleEffect(EffectEntity effect)
    {
        GameEntry.Entity.AttachEntity(effect, this, AnimComponent.AnimTarget);
        (effect.Node.LocalPosition, effect.Node.LocalRotation, effect.Node.LocalScale) = (Vector3.Zero, Quaternion.Identity, Vector3.One);
    }

    private void HideIdleEffect(bool isShutdown)
    {
        GameEntry.Entity.TryHideEntity(m_BuildIdleEffectEntityId, null, isShutdown);
        m_BuildIdleEffectEntityId = 0;
    }

    private void OnBubbleClick()
    {
        var center = ProductBubble?.Center ?? Node.Position;
        GameEntry.Sound.PlayUISound(c_Reaped);
        ProductBuild.ReapAllProduct((products, count) =>
        {
            CurrencyOrPropAcquisitionEffectForm.Instance?.PlayIncomeAnim(Camera.Main.WorldToUI(center.ToVector2()), products);
            for (int i = 0; i < Math.Min(count, c_MostDrops); i++)
            {
                GameEntry.Event.Fire(this, ActivityDropEventArgs_Mock.Create(center, ActivityDropType.WeekRoutine_BackPack, i * c_BetweenDrops));
            }
        });
    }
}
