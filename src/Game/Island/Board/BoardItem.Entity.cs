namespace Vantry.Game;

// What shows it.
public abstract partial class BoardItem
{
    /// <summary>None while it isn't seen.</summary>
    public virtual BoardItemEntity? Entity => m_Entity;

    /// <summary>From the moment when it is asked for; 0 without one.</summary>
    public int EntityId { get; private set; }

    public Action? OnEntityShow { get; set; }
    public Action? OnEntityHide { get; set; }
    public Action? OnClick { get; set; }

    /// <summary>None for what nothing shows.</summary>
    public virtual Type? GetEntityType() => null;

    /// <param name="isInit">It was there before; what is new shows that it came.</param>
    /// <param name="onComplete">When it is seen.</param>
    public virtual void ShowEntity(bool isInit, Action<BoardItemEntity>? onComplete = null)
    {
        if (EntityId != 0 || GetEntityType() is not { } type)
        {
            return;
        }
        EntityId = GameEntry.Entity.GenerateSerialId();
        GameEntry.Entity.ShowItemEntity(type, new ItemEntityData(EntityId, isInit && MetaTile != null ? MetaTile.Center : Pos)
        {
            Scale = Scale, ItemCtrl = this, IsAfterInitPlayGetAnim = IsWon(isInit),
            OnShow = entity =>
            {
                OnSeen(entity, isInit);
                onComplete?.Invoke(entity);
            }
        }, TemplateName);
    }

    public virtual void HideEntity()
    {
        OnEntityHide?.Invoke();
        GameEntry.Entity.TryHideEntity(EntityId);
        (EntityId, m_Entity) = (0, null);
    }

    public virtual void SetEntity(BoardItemEntity? entity) => m_Entity = entity;

    /// <summary>What it looks like, if not as its row says.</summary>
    protected virtual string? TemplateName => null;

    /// <summary>It shines as something that was just won.</summary>
    protected virtual bool IsWon(bool isInit) => !isInit;

    /// <summary>It grows when it is there, or when it has reached its tiles.</summary>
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
