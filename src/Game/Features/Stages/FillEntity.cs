/*
 * Shows a mark on a tile together with a separate item entity, which it requests and hides itself.
 * TryUpdateShow reads the tile and either recolours the present item or requests another; the item
 * reports back through its OnShow callback, which fills fillStageItemEntity. Until then only
 * m_FillItemId identifies the request.
 */
namespace Vantry.Game;

/// <summary>Marks a tile of a stage that waits for an item, and shows the item.</summary>
public sealed class FillEntity : Entity
{
    private Node m_Mark = null!;
    private FillStageItemEntity? fillStageItemEntity;
    private int m_FillItemId;

    public Node? Picture => fillStageItemEntity?.Node;

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        m_Mark = Node.Find("Mark")!;
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        ((FillEntityData)userData!).OnShow?.Invoke(this);
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        HideItem(isShutdown);
        base.OnHide(isShutdown, userData);
    }

    /// <summary>Updates the mark when the state of the tile may have changed.</summary>
    public void TryUpdateShow(StageTileEntity tileEntity)
    {
        if (tileEntity.Ctrl is not { } tile)
        {
            return;
        }

        bool canFill = m_Mark.ActiveSelf = tile.CanFill;
        // An item that is still available is only recoloured; FillDef isn't read again for it.
        if (fillStageItemEntity is { Available: true } shown)
        {
            shown.UpdateEntityStatus(canFill);
            return;
        }

        // An earlier item may be requested but not reported yet, so it is withdrawn before a new
        // id replaces the one by which it can be found.
        HideItem(false);
        if (tile.FillDef is { } item)
        {
            m_FillItemId = GameEntry.Entity.GenerateSerialId();
            GameEntry.Entity.ShowEntity<FillStageItemEntity>(
                "Item/" + item.Prefab,
                "Item",
                110,
                new FillStageItemEntityData(m_FillItemId, Node.LocalPosition)
                {
                    IsGray = canFill,
                    OnShow = entity => fillStageItemEntity = entity,
                }
            );
        }
    }

    /// <summary>
    /// Hiding goes by id instead of by reference, which also covers an item whose OnShow hasn't
    /// run.
    /// </summary>
    private void HideItem(bool isShutdown)
    {
        GameEntry.Entity.TryHideEntity(m_FillItemId, null, isShutdown);
        m_FillItemId = 0;
        fillStageItemEntity = null;
    }
}

public sealed class FillEntityData(int entityId, Vector3 position, Quaternion? rotation = null) : EntityData(entityId, position, rotation)
{
    public Action<FillEntity>? OnShow { get; init; }
}
