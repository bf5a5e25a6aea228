namespace Vantry.Game;

// The entity that shows the item.
public abstract partial class BoardItem
{
    /// <summary>Null while the item isn't shown.</summary>
    public virtual BoardItemEntity? Entity => m_Entity;

    /// <summary>The id of the entity, known before it has loaded; 0 if there is none.</summary>
    public int EntityId { get; private set; }

    public Action? OnEntityShow { get; set; }
    public Action? OnEntityHide { get; set; }
    public Action? OnClick { get; set; }

    /// <summary>The template of the entity; null for the one of the item's row.</summary>
    protected virtual string? TemplateName => null;

    /// <summary>The class of the entity; null for items that are never shown.</summary>
    public virtual Type? GetEntityType() => null;

    /// <param name="isInit">Whether the item was there before. New ones appear with an animation.</param>
    /// <param name="onComplete">Called when the item is shown.</param>
    public virtual void ShowEntity(bool isInit, Action<BoardItemEntity>? onComplete = null)
    {
        if (EntityId != 0 || GetEntityType() is not { } type)
        {
            return;
        }

        EntityId = GameEntry.Entity.GenerateSerialId();
        GameEntry.Entity.ShowItemEntity(
            type,
            new ItemEntityData(EntityId, isInit && MetaTile != null ? MetaTile.Center : Pos)
            {
                Scale = Scale,
                ItemCtrl = this,
                IsAfterInitPlayGetAnim = PlaysWonEffect(isInit),
                OnShow = entity =>
                {
                    OnSeen(entity, isInit);
                    onComplete?.Invoke(entity);
                },
            },
            TemplateName
        );
    }

    public virtual void HideEntity()
    {
        OnEntityHide?.Invoke();
        GameEntry.Entity.TryHideEntity(EntityId);
        EntityId = 0;
        m_Entity = null;
    }

    public virtual void SetEntity(BoardItemEntity? entity) => m_Entity = entity;

    /// <summary>Whether the item appears with the effect for something that was won.</summary>
    protected virtual bool PlaysWonEffect(bool isInit) => !isInit;

    /// <summary>Plays the animation of an item that appears, at once or after it has glided to its tiles.</summary>
    protected virtual void OnSeen(BoardItemEntity entity, bool isInit)
    {
        if (MetaTile is not { } place || Vector3.DistanceSquared(entity.Node.LocalPosition, place.Center) < 1e-10f)
        {
            entity.IsAfterInitPlayAppearAnim = !isInit;
            entity.Node.LocalScale = Vector3.One;
            return;
        }

        entity.IsAfterInitPlayAppearAnim = false;
        entity.IsAfterSwoopingToTilePlayAppearAnim = true;
        entity.IsAfterSwoopingToTilePlayGetAnim = entity.IsAfterInitPlayGetAnim && !isInit && !place.Dead;
        entity.IsAfterInitPlayGetAnim = false;
        if (entity.Node.LocalScale != Vector3.One)
        {
            entity.Node.ScaleTo(1, 0.2f).SetEase(Eases.OutBack);
        }

        entity.BackToMetaTile();
    }
}
