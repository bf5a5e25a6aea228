/*
 * Keeps a production building's look on the map in step with its work: an idle effect hangs on it
 * while nothing is being made, and completed batches are offered as ready products.
 * UpdateWorkStatus shows or hides the effect, OnShowIdleEffect attaches it once it appears, and
 * OnHide takes it away together with the building. The effect's serial id is the state these
 * methods share. A tap on the bubble collects all finished products at once and plays the reward
 * animations.
 */
namespace Vantry.Game;

/// <summary>A building that makes goods: finished products float over it, and it sleeps while there is nothing to do.</summary>
public sealed class ProductBuildItemEntity : ReadyBuildItemEntity
{
    private const int c_MaxDrops = 5;
    private const float c_SecondsBetweenDrops = 0.1f;

    /// <summary>
    /// Zero means that no idle effect has been asked for. The id is stored before ShowEntity is
    /// called, so a second status update does not ask for another effect.
    /// </summary>
    private int m_BuildIdleEffectEntityId;

    public ProductBuildItemCtrl ProductBuild => (ProductBuildItemCtrl)Ctrl;

    public override void UpdateWorkStatus()
    {
        // During a repair the base update is skipped as well, and the idle effect stays as it was.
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
            GameEntry.Entity.ShowEntity<EffectEntity>(
                "Effect/MockBuildIdleEff",
                "Effect",
                100,
                new EffectEntityData(m_BuildIdleEffectEntityId, Node.Position)
                {
                    IsNotChangeSortingLayer = true,
                    ExistenceTime = 0,
                    OnShow = OnShowIdleEffect,
                }
            );
        }
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        HideIdleEffect(isShutdown);
        base.OnHide(isShutdown, userData);
    }

    private void OnShowIdleEffect(EffectEntity effect)
    {
        GameEntry.Entity.AttachEntity(effect, this, AnimComponent.AnimTarget);
        // Once attached, the effect is placed relative to AnimTarget, so the world position given
        // on creation no longer counts.
        effect.Node.LocalPosition = Vector3.Zero;
        effect.Node.LocalRotation = Quaternion.Identity;
        effect.Node.LocalScale = Vector3.One;
    }

    private void HideIdleEffect(bool isShutdown)
    {
        GameEntry.Entity.TryHideEntity(m_BuildIdleEffectEntityId, null, isShutdown);
        m_BuildIdleEffectEntityId = 0;
    }

    // Friends can't collect products.
    protected override int[] GetReadyProducts() =>
        MapMgr.Instance.isFriendMap
            ? []
            :
            [
                .. ProductBuild
                    .ProductInfo.ProductQueue.Values.Where(static batch => batch.IsComplete)
                    .Select(static batch => batch.ConfigId)
                    .Distinct(),
            ];

    protected override void OnBubbleClick()
    {
        // Taken before collecting, because the callback needs the place even if the bubble has
        // gone by then.
        var center = ProductBubble?.Center ?? Node.Position;
        GameEntry.Sound.PlayUISound(SoundId.Basket);
        ProductBuild.ReapAllProduct(
            (products, count) =>
            {
                CurrencyOrPropAcquisitionEffectForm.Instance?.PlayIncomeAnim(Camera.Main.WorldToUI(center.ToVector2()), products);
                // A count of 8 gives five drops, delayed by 0, 0.1, 0.2, 0.3 and 0.4; a count of 2
                // gives two.
                for (int i = 0; i < Math.Min(count, c_MaxDrops); i++)
                {
                    GameEntry.Event.Fire(
                        this,
                        ActivityDropEventArgs_Mock.Create(center, ActivityDropType.WeekRoutine_BackPack, i * c_SecondsBetweenDrops)
                    );
                }
            }
        );
    }
}
